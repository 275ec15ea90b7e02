#include "ui/hud/virtual_joystick.h"

#include <algorithm>
#include <utility>

#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "game/client/control/tank_player_controller.h"
#include "ui/hud/world_raycast.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<VirtualJoystick>);

// A search by name would miss a stick that the control type has switched off.
Ref<VirtualJoystick> current;

}  // namespace

VirtualJoystick& VirtualJoystick::Current() {
    return RequireSceneSingleton(current.Get(), "No virtual joystick found");
}

bool VirtualJoystick::IsInstantiated() { return current != nullptr; }

void VirtualJoystick::OnWake() {
    current = this;
    initialPosition_ = Background->AnchoredPosition();
    Background->Object()->SetActive(true);
    HideJoystick();
    Object()->SetActive(CachedPrefs::Controls::ControlType() == Game::Client::ControlType::Thumb);
}

void VirtualJoystick::OnStart() {
    using Game::Client::TankPlayerController;
    OnDirectionChanged.Add(&TankPlayerController::Current(), &TankPlayerController::SteerByStick);
}

/// A stick that is switched off during a drag hears nothing of its end, and the tank would drive on.
void VirtualJoystick::OnDisable() {
    thumb_ = rival_ = std::nullopt;
    if (Joystick) HideJoystick();
}

void VirtualJoystick::FixJoystick(bool fixedJoystick) {
    if (!fixedJoystick) return HideJoystick();
    CanvasGroup->SetAlpha(1);
    Background->SetAnchoredPosition(initialPosition_);  // a thumb may hold it elsewhere
}

void VirtualJoystick::SetJoystickDirection(const Vector3& direction) {
    Joystick->SetAnchoredPosition(Vector2{direction.X, direction.Z} * (Background->Size().X / 2));
}

void VirtualJoystick::ShowJoystick(Vector2 position) {
    CanvasGroup->SetAlpha(1);
    if (!CachedPrefs::Controls::VirtualJoystickFixed())
        Background->Object()->SetLocalPosition({position.X, position.Y, 0});
}

void VirtualJoystick::HideJoystick() {
    SetDirection(Vector3::Zero);
    Joystick->SetAnchoredPosition({});
    if (CachedPrefs::Controls::VirtualJoystickFixed()) return;
    CanvasGroup->SetAlpha(Transparency);
    Background->SetAnchoredPosition(initialPosition_);
}

void VirtualJoystick::SetDirection(const Vector3& direction) {
    if (direction == direction_) return;
    direction_ = direction;
    OnDirectionChanged.Raise(direction);
}

/// A palm may come down before the thumb or after it, and it slides a little. So of two pointers the one that has moved
/// farther steers, and one that has been at the rim keeps the stick, even while it rests in the middle.
void VirtualJoystick::OnBeginDrag(Engine::PointerEvent& event) {
    if (thumb_) {
        rival_ = event.Id;
    } else {
        longestTravel_ = 0;
        GiveTo(event);
    }
}

void VirtualJoystick::GiveTo(const Engine::PointerEvent& event) {
    rival_ = std::exchange(thumb_, event.Id);
    if (const auto point = Engine::Rectangle::Of(*Object()).ToLocal(event.Position, event.PressCamera.Get())) {
        ShowJoystick(*point);
    }
}

/// From where it came down, in units, and at most to the rim.
float VirtualJoystick::TravelOf(const Engine::PointerEvent& event) const {
    const auto pointAt = [&](Vector2 pixel) {
        return Background->ToLocal(pixel, event.PressCamera.Get()).value_or(Vector2());
    };
    return std::min((pointAt(event.Position) - pointAt(event.PressPosition)).Magnitude(), Background->Size().X / 2);
}

void VirtualJoystick::OnDrag(Engine::PointerEvent& event) {
    if (event.Id == rival_ && TravelOf(event) > longestTravel_) GiveTo(event);
    if (event.Id != thumb_) return;
    longestTravel_ = std::max(longestTravel_, TravelOf(event));
    const Vector2 point = Background->ToLocal(event.Position, event.PressCamera.Get()).value_or(Vector2());
    const Vector2 direction = point.Normalized();
    const float deflection = point.Magnitude();
    Joystick->SetAnchoredPosition(direction * std::min(deflection, Background->Size().X / 2));
    SetDirection(deflection >= Deadzone->Size().X / 2 ? Vector3{direction.X, 0, direction.Y} : Vector3::Zero);
}

/// What still lies there has moved less, and drives no tank before it moves farther.
void VirtualJoystick::OnEndDrag(Engine::PointerEvent& event) {
    if (event.Id != thumb_) return;
    thumb_.reset();
    HideJoystick();
}

void VirtualJoystick::OnPointerClick(Engine::PointerEvent& event) {
    if (event.Dragging) return;
    const auto hits = RaycastWorld(event);
    if (hits.empty()) return;
    event.Hit = hits.front();
    Engine::EventSystem::Execute(event.Hit.Object.Get(), &PointerClickHandler::OnPointerClick, event);
}

}  // namespace Vornholt::UI
