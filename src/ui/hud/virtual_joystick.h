#pragma once

#include <optional>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/ui/pointer_event.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// The stick under the left thumb, on the object "VirtualJoystick", whose rectangle is the area that takes drags. It is
/// active only for the control type `Thumb`.
class VirtualJoystick final : public Component,
                              public Engine::PointerClickHandler,
                              public Engine::BeginDragHandler,
                              public Engine::DragHandler,
                              public Engine::EndDragHandler {
public:
    Ref<Engine::Rectangle> Background, Joystick, Deadzone;
    Ref<Engine::CanvasGroup> CanvasGroup;
    float Transparency = 0.3f;  // alpha of the idle stick

    /// On the ground plane, of length 1 or zero.
    Engine::Event<const Vector3&> OnDirectionChanged;

    /// The joystick of the HUD, even while its object is inactive.
    static VirtualJoystick& Current();
    static bool IsInstantiated();

    const Vector3& Direction() const { return direction_; }
    void FixJoystick(bool fixedJoystick);
    /// Only moves the knob, to show a direction that came from keys.
    void SetJoystickDirection(const Vector3& direction);
    void ShowJoystick(Vector2 position);
    void HideJoystick();

    void OnPointerClick(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnWake() override;
    void OnStart() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Member<&VirtualJoystick::Background>);
        f(Member<&VirtualJoystick::Joystick>);
        f(Member<&VirtualJoystick::Deadzone>);
        f(Member<&VirtualJoystick::CanvasGroup>);
        f(Member<&VirtualJoystick::Transparency>);
    }

private:
    void SetDirection(const Vector3& direction);
    void GiveTo(const Engine::PointerEvent& event);
    float TravelOf(const Engine::PointerEvent& event) const;

    Vector3 direction_;
    Vector2 initialPosition_;
    std::optional<int> thumb_;  // the pointer that drags it
    std::optional<int> rival_;  // another one that began to drag beside it
    float longestTravel_ = 0;   // the thumb's
};

}  // namespace Vornholt::UI
