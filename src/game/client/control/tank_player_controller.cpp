#include "game/client/control/tank_player_controller.h"

#include <numbers>

#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/client/control/aiming_button.h"
#include "game/client/control/touch_input_controller.h"
#include "game/client/objects/client_tank.h"
#include "game/core/motors/i_movement_motor.h"
#include "game/core/visuals/development_aids.h"
#include "ui/widgets/scene_singleton.h"
#include "ui/widgets/small_behaviours.h"

namespace Vornholt::Game::Client {

using Common::TargetingType;
using Core::CommonStatics;

namespace {

static_assert(Engine::Registered<TankPlayerController>);

constexpr float directionMarkerDistance = 8;  // metres ahead
/// A held key orders its direction in every frame. The server hears it again only after so many ticks, in case it had
/// to refuse the first order.
constexpr uint32_t directionRepeatTicks = 8;

/// The client hears within so many ticks that the server had locked the steering when an order arrived.
constexpr uint32_t longestRoundTripTicks = 16;

void PlaceMarker(SceneObject& marker, const Vector3& place) {
    marker.SetPosition({place.X, marker.Position().Y, place.Z});
}

void ShowRing(SceneObject& marker, const ClientDestructibleObject* unit) {
    marker.SetActive(unit != nullptr);
    if (!unit) return;
    PlaceMarker(marker, unit->ShownPosition());
    marker.SetLocalScale(unit->IndicatorScaleValue());
}

/// None when the tank has nothing to do.
const Core::MotorCommand* RunningCommand(const ClientTank* tank) {
    const Core::IMovementMotor* motor = tank ? tank->MovementMotor() : nullptr;
    return motor && !motor->Finished() ? motor->CurrentCommand().get() : nullptr;
}

}  // namespace

TankPlayerController& TankPlayerController::Current() {
    return UI::RequireSceneSingleton(UI::FindSceneSingleton<TankPlayerController>("TankPlayerController"),
                                     "No TankPlayerController found");
}

void TankPlayerController::OnPlayerTankCreated() {
    const auto tank = PlayerTank();
    path_.SetTank(tank);
    tank->OnDeath.Add(this, &TankPlayerController::OnPlayerTankDied);
    tank->OnRevive.Add(this, &TankPlayerController::OnPlayerTankRevived);
    tank->OnRemoteAutoAttackTargetChanged.Add(this, &TankPlayerController::OnRemoteAutoAttackTargetChanged);
}

void TankPlayerController::OnPlayerTankDied(ClientDestructibleObject&) {
    StopMovement();
    StopAttacking();
    SetSelectedUnit(nullptr);
    followedUnit_ = nullptr;
    ForceEndDrag();
    DeactivateSkillButtons();
}

void TankPlayerController::SteerByStick(const Vector3& direction) {
    stickDirection_ = direction;
    MoveInDirection(direction);
}

void TankPlayerController::ObeyHeldStick() {
    if (!(stickDirection_ == Vector3::Zero)) MoveInDirection(stickDirection_);
}

void TankPlayerController::OnDestroy() {
    ClientBehaviour::OnDestroy();
    path_.Clear();
    attackedUnitDied_.Reset();
}

void TankPlayerController::OnFixedStep() {
    const auto tank = PlayerTank();
    if (!CommonStatics::IsValidMapObject(tank.get())) return;
    DropLostTargets();
    RepeatRefusedSteering(*tank);
    Follow(*tank);
    path_.WatchHeadway();
}

void TankPlayerController::OnFrame() {
    if (Engine::Input::WasPressed("P") && !Engine::Input::IsTextWanted()) Core::DevelopmentPause::Toggle();
    ShowMarkers();
}

// --- Driving

void TankPlayerController::MoveInDirection(const Vector3& direction) {
    const auto tank = PlayerTank();
    if (!tank || tank->IsDead()) return;
    const uint32_t tick = ClientMapService().EstimatedTick();
    lastSteering_ = {direction, tick};
    if (tank->MovementUserInputDisabled()) return;
    path_.Clear();
    followedUnit_ = nullptr;

    if (!(direction == orderedDirection_) || tick >= repeatDirectionAt_) {
        orderedDirection_ = direction;
        repeatDirectionAt_ = tick + directionRepeatTicks;
        direction == Vector3::Zero ? tank->StopMovement() : tank->MoveToDirection(direction);
    }
    OnMoveInDirection.Raise(direction);
}

/// A key or a finger says only once that it lets go. If that is refused, the tank would drive on by itself.
void TankPlayerController::RepeatRefusedSteering(const ClientTank& tank) {
    if (!lastSteering_) return;
    if (tank.MovementUserInputDisabled()) {
        lastSteering_->WasRefused = true;
    } else if (lastSteering_->WasRefused) {
        repeatDirectionAt_ = 0;
        MoveInDirection(Vector3(lastSteering_->Direction));
    } else if (ClientMapService().EstimatedTick() > lastSteering_->Tick + longestRoundTripTicks) {
        lastSteering_.reset();
    }
}

bool TankPlayerController::IsAtPathfindingTargetLocation() const {
    const float threshold = Configuration().NetworkSyncConfiguration.EqualPositionThresholdMeter;
    return !TravelPath().empty() && Distance(PlayerTank()->Position(), TravelPath().back()) < threshold;
}

void TankPlayerController::StopMovement() {
    lastSteering_.reset();
    repeatDirectionAt_ = 0;
    path_.Stop();
}

void TankPlayerController::MoveToPosition(const Vector3& position, bool showMarker) {
    followedUnit_ = nullptr;
    MoveTo({.Position = position}, true, showMarker);
}

void TankPlayerController::MoveTo(const PathFollower::Destination& destination, bool isNewCommand, bool showMarker) {
    const auto tank = PlayerTank();
    if (!tank || tank->IsDead()) return;
    showPositionMarker_ = showMarker;
    PlaceMarker(*PositionMarker, destination.Point());
    for (auto* animation :
         PositionMarker->GetComponentsInChildren<UI::PositionMarkerAnimator>(Engine::Include::Inactive)) {
        animation->Reset();
    }
    lastSteering_.reset();
    repeatDirectionAt_ = 0;
    path_.Start(destination, isNewCommand);
    if (destination.Position) OnMoveToPosition.Raise(*destination.Position);
}

void TankPlayerController::FollowUnit(Target unit, float followRange) {
    followedUnit_ = std::move(unit);
    followRange_ = followRange;
}

void TankPlayerController::Follow(const ClientTank& tank) {
    if (!CommonStatics::IsValidMapObject(followedUnit_.get()) || followedUnit_->IsDead() ||
        Distance(tank.Position(), followedUnit_->Position()) < followRange_) {
        followedUnit_ = nullptr;
        return;
    }
    const bool isNew = std::exchange(lastFollowedUnit_, followedUnit_).lock() != followedUnit_;
    const double now = Engine::Time::FixedTime();
    if (!isNew && now <= nextPathfindingUpdate_) return;
    nextPathfindingUpdate_ = now + Configuration().PathfindingUpdateIntervalSec;
    MoveTo({.Unit = followedUnit_, .Range = followRange_ - CommonStatics::MoveInRangeOvershoot}, isNew, false);
}

// --- Markers

void TankPlayerController::ShowMarkers() {
    using Controls = CachedPrefs::Controls;
    SelectionMarkerImage->SetEnabled(Controls::ControlType() == ControlType::Thumb ||
                                     Controls::AttackDoubleTapEnabled());
    ShowRing(*SelectionMarker, selectedUnit_.get());
    ShowRing(*AttackMarker, attackedUnit_.get());

    const auto tank = PlayerTank();
    const Core::MotorCommand* command = RunningCommand(tank.get());
    const TargetingType type = command && tank->IsAlive() ? command->TargetingType : TargetingType::None;
    PositionMarker->SetActive(type == TargetingType::Point && showPositionMarker_);
    DirectionMarker->SetActive(type == TargetingType::Direction);
    if (type != TargetingType::Direction) return;
    const Vector3 direction = command->TargetDirection.value();
    PlaceMarker(*DirectionMarker, tank->ShownPosition() + direction * directionMarkerDistance);
    const float degrees = std::atan2(direction.Z, direction.X) * 180 / std::numbers::pi_v<float>;
    DirectionMarker->SetLocalRotation(Quaternion::AngleAxis(degrees, Vector3::Forward));
}

// --- Skill buttons

AimingButton* TankPlayerController::GetActiveSkillButton() const {
    for (const auto& button : SkillButtons) {
        if (button && button->TargetModeActive()) return button.Get();
    }
    return nullptr;
}

void TankPlayerController::DeactivateSkillButtons() {
    for (const auto& button : SkillButtons) {
        if (button) button->SetTargetModeActive(false);
    }
}

void TankPlayerController::ForceEndDrag() {
    if (draggingPointerId_) EndOwnDrag();
    for (const auto& button : SkillButtons) {
        if (button) button->ForceEndDrag();
    }
}

}  // namespace Vornholt::Game::Client
