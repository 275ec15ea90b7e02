#pragma once

#include <stdexcept>

#include "engine/core/scene_object.h"
#include "ui/framework/layout_controls.h"

namespace Vornholt::UI {

/// The control that a placeholder has put in its place; fails with these words when its template has none.
template <class Control>
Control& ControlIn(const GenericPlaceholder& placeholder, const char* error) {
    Control* control = placeholder.Substitute() ? placeholder.Substitute()->GetComponent<Control>() : nullptr;
    if (!control) throw std::logic_error(error);
    return *control;
}

}  // namespace Vornholt::UI
