/*
 * Derives one of four looks from the pointer events and the interactable flag, and paints it on a
 * graphic and a label. The pointer handlers only set a flag and leave the choice to UpdateState,
 * which calls ShowState when the result differs from the look last shown.
 */
#include "engine/ui/control.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/image.h"

namespace Engine {

void Control::SetInteractable(bool interactable) {
    interactable_ = interactable;
    UpdateState();
}

void Control::UpdateState() {
    // The first match wins. A held press that leaves the control looks normal, and pressed again
    // on return.
    const LookState state = !interactable_            ? LookState::Disabled
                            : isPressed_ && isInside_ ? LookState::Pressed
                            : isInside_               ? LookState::Highlighted
                                                      : LookState::Normal;
    if (state == state_ || !IsActive()) return;
    state_ = state;
    ShowState(state);
}

void Control::ShowState(LookState state) {
    // LookState is the index, so the rows must keep its order: Pressed is 2, the third row.
    const struct {
        const Color& Tint;
        Ref<Sprite> Shown;
    } looks[] = {{NormalColor, nullptr},
                 {HighlightedColor, HighlightedSprite},
                 {PressedColor, PressedSprite},
                 {DisabledColor, DisabledSprite}};
    const auto& look = looks[static_cast<int>(state)];
    if (Label) Label->SetTint(look.Tint);
    Engine::Graphic* graphic = Target ? Target.Get() : Object()->GetComponent<Engine::Graphic>();
    if (graphic) graphic->SetTint(look.Tint);
    // A null goes out too, and so ends the override of the state before.
    if (auto* image = dynamic_cast<Image*>(graphic)) image->SetOverrideSprite(look.Shown);
}

void Control::OnPointerDown(PointerEvent&) {
    isPressed_ = true;
    UpdateState();
}

void Control::OnPointerUp(PointerEvent&) {
    isPressed_ = false;
    UpdateState();
}

void Control::OnPointerEnter(PointerEvent&) {
    isInside_ = true;
    UpdateState();
}

void Control::OnPointerExit(PointerEvent&) {
    isInside_ = false;
    UpdateState();
}

void Control::OnEnable() {
    state_ = interactable_ ? LookState::Normal : LookState::Disabled;
    ShowState(state_);
}

void Control::OnDisable() { isPressed_ = isInside_ = false; }

}  // namespace Engine
