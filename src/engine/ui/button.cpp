/*
 * Passes a pointer's click on to the listeners while the button is interactable.
 */
#include "engine/ui/button.h"

#include "engine/core/field_table.h"

namespace Engine {

namespace {
static_assert(Registered<Button>);
}

void Button::OnPointerClick(PointerEvent&) {
    if (Interactable()) Click.Raise();
}

}  // namespace Engine
