#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "game/client/control/aiming_button.h"
#include "game/client/control/selection_controller.h"
#include "game/client/control/tank_player_controller.h"
#include "game/client/control/touch_input_controller.h"
#include "game/client/objects/client_tank.h"

// Pointers on the ground and on units.
namespace Vornholt::Game::Client {

using Engine::PointerEvent;
using Controls = CachedPrefs::Controls;

namespace {

static_assert(Engine::Registered<SelectionController>);

/// With the other control types the ground itself steers.
bool SteersByJoystick() { return Controls::ControlType() == ControlType::Thumb; }

}  // namespace

// --- The ground

bool TankPlayerController::IsTwoFingerTouch() const { return touchInputController->IsTwoFingerTouch(); }

void TankPlayerController::OnPointerClick(PointerEvent& event) {
    AimingButton* aiming = GetActiveSkillButton();
    OnGroundTapped.Raise();
    if (IsTwoFingerTouch() || event.Dragging) return;
    if (aiming) return aiming->OnEndDrag(event);
    if (!PlayerTank() || SteersByJoystick()) return;
    MoveToPosition(event.Hit.WorldPosition, true);

    if (!Controls::MovementDoubleTapEnabled()) return;
    const double now = Engine::Time::GameTime();
    const bool isSecondTap = lastTapTime_ && now - *lastTapTime_ <= Configuration().DoubleTapDelaySeconds;
    lastTapTime_ = isSecondTap ? std::nullopt : std::optional(now);
    if (isSecondTap) StopAttacking();
}

void TankPlayerController::OnBeginDrag(PointerEvent& event) {
    if (AimingButton* aiming = GetActiveSkillButton()) return aiming->OnBeginDrag(event);
    draggingPointerId_ = event.Id;
}

void TankPlayerController::OnDrag(PointerEvent& event) {
    if (IsTwoFingerTouch()) return StopForTwoFingers();
    if (AimingButton* aiming = GetActiveSkillButton(); aiming && event.Id != draggingPointerId_)
        return aiming->OnDrag(event);
    const auto tank = PlayerTank();
    const Engine::Camera* camera = Engine::Camera::Main();
    if (SteersByJoystick() || !tank || !camera) return;

    // The tank follows the finger even while it passes over a button of the HUD.
    const Engine::Ray ray = camera->ScreenRay(event.Position);
    if (const auto distance = ray.Hit(Engine::Plane()))
        MoveInDirection((ray.At(*distance) - tank->Position()).Flat().Normalized());
}

void TankPlayerController::OnEndDrag(PointerEvent& event) {
    AimingButton* aiming = GetActiveSkillButton();
    if (event.Id == draggingPointerId_) return EndOwnDrag();
    if (IsTwoFingerTouch()) return StopForTwoFingers();
    if (aiming) return aiming->OnEndDrag(event);
    if (!SteersByJoystick()) MoveInDirection({});
}

void TankPlayerController::EndOwnDrag() {
    draggingPointerId_.reset();
    if (IsTwoFingerTouch()) {
        StopForTwoFingers();
    } else if (!SteersByJoystick()) {
        MoveInDirection({});
    }
}

/// Two fingers move the camera, so the one that has steered does no longer. A tank on its way to a place drives on.
void TankPlayerController::StopForTwoFingers() {
    if (!IsMovingToPositionOrUnit() && !SteersByJoystick()) MoveInDirection({});
}

// --- Units

void SelectionController::OnBeginDrag(PointerEvent& event) {
    if (AimingButton* aiming = TankPlayerController::Current().GetActiveSkillButton()) aiming->OnBeginDrag(event);
}

void SelectionController::OnDrag(PointerEvent& event) {
    if (AimingButton* aiming = TankPlayerController::Current().GetActiveSkillButton()) aiming->OnDrag(event);
}

void SelectionController::OnEndDrag(PointerEvent& event) {
    if (AimingButton* aiming = TankPlayerController::Current().GetActiveSkillButton()) aiming->OnEndDrag(event);
}

void SelectionController::OnPointerClick(PointerEvent& event) {
    if (event.Dragging) return;
    TankPlayerController& player = TankPlayerController::Current();
    if (AimingButton* aiming = player.GetActiveSkillButton()) return aiming->OnEndDrag(event);

    ClientMapObject* object = ClientHelper::GetClientMapObject(*Object());
    if (!object)
        throw std::logic_error("Clicked Unit doesnt have a ClientMapObjectLink. Perhaps a server unit was clicked?");
    const auto unit = std::dynamic_pointer_cast<ClientDestructibleObject>(Shared(*object));
    if (!unit) return;

    const bool wasSelected = player.SelectedUnit() == unit;
    player.SetSelectedUnit(unit);
    if (player.SelectedUnit() != unit || unit->Team() == player.PlayerTeam()) return;
    const bool isChosen = wasSelected || !Controls::AttackDoubleTapEnabled();
    if (isChosen && player.AttackedUnit() != unit) player.AttackSelectedUnit();
}

}  // namespace Vornholt::Game::Client
