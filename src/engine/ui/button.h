/*
 * Declares a control that turns pointer clicks into an event, which is listed among its fields
 * beside those of Control.
 */
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/widget_event.h"

namespace Engine {

class Button : public Control, public PointerClickHandler {
public:
    /// Only while it is interactable.
    WidgetEvent<> Click;

    void OnPointerClick(PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Extends<Button, Control>);
        f(Member<&Button::Click>);
    }
};

}  // namespace Engine
