#pragma once

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/render/sprite.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer_event.h"

namespace Engine {

/// What players press: it looks different while they do, and when they cannot.
class Control : public Component,
                public PointerDownHandler,
                public PointerUpHandler,
                public PointerEnterHandler,
                public PointerExitHandler {
public:
    CLASS_ENUM(LookState, int32_t, Normal, Highlighted, Pressed, Disabled);

    bool Interactable() const { return interactable_; }
    void SetInteractable(bool interactable);
    LookState State() const { return state_; }

    /// What changes its look; none: the graphic of the object.
    Ref<Engine::Graphic> Target;
    /// What is written on it, and takes the same tint.
    Ref<Engine::Graphic> Label;
    /// The tint in each state.
    Color NormalColor, HighlightedColor, PressedColor, DisabledColor{1, 1, 1, 0.4f};
    /// Shown by an image in place of its own; none: its own.
    Ref<Sprite> HighlightedSprite, PressedSprite, DisabledSprite;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Member<&Control::interactable_>);
        f(Member<&Control::Target>);
        f(Member<&Control::Label>);
        f(Member<&Control::NormalColor>);
        f(Member<&Control::HighlightedColor>);
        f(Member<&Control::PressedColor>);
        f(Member<&Control::DisabledColor>);
        f(Member<&Control::HighlightedSprite>);
        f(Member<&Control::PressedSprite>);
        f(Member<&Control::DisabledSprite>);
    }

protected:
    /// Shows the state. An own version may add to it or replace it.
    virtual void ShowState(LookState state);

private:
    void UpdateState();

    bool interactable_ = true, isPressed_ = false, isInside_ = false;
    LookState state_ = LookState::Normal;
};

}  // namespace Engine
