/*
 * Makes a button stand for one value of a filter: a click writes the value, and the bound filter
 * decides how the button looks.
 */
#include "ui/framework/filter_controls.h"

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/ui/button.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<FilterButtonControl, FilterControl>);
}

void FilterButtonControl::CreateBindings() {
    Bind(Filter, [this](int32_t chosen) { ShowChoice(chosen); });
    Keep(Engine::Require(Object()->GetComponent<Engine::Button>()).Click.Subscribe([this] {
        WriteBack(Filter, Value);
    }));
}

// With a Value of 2, a chosen 2 marks and disables the button, and 0 frees it.
void FilterButtonControl::ShowChoice(int32_t chosen) {
    Object()->GetComponent<Engine::Button>()->SetInteractable(chosen != Value);
    if (Mark) Mark->SetActive(chosen == Value);
}

}  // namespace Vornholt::UI
