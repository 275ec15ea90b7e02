#include "engine/ui/button.h"

#include "engine/core/field_table.h"

namespace Engine {

namespace {
const Register<Button> registered;
}

void Button::OnPointerClick(PointerEvent&) {
    if (Interactable()) Click.Raise();
}

}  // namespace Engine
