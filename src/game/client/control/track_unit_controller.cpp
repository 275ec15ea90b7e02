#include "game/client/control/track_unit_controller.h"

#include <algorithm>

#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/core/layers.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "game/client/control/aiming_button.h"
#include "game/client/control/tank_player_controller.h"
#include "game/client/objects/client_tank.h"
#include "game/core/common_statics.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::Game::Client {

namespace {

/// Attaches the camera to the player's tank when that is created, and brings it back at every revive.
class OnPlayerReviveController final : public ClientBehaviour {
public:
    Ref<TrackUnitController> trackUnitController;

    static void Fields(auto&& f) { f(Member<&OnPlayerReviveController::trackUnitController>); }

private:
    void OnPlayerTankCreated() override {
        trackUnitController->SetTrackedUnit(PlayerTank(), true, 0);
        PlayerTank()->OnRevive.Add(this, &OnPlayerReviveController::OnRevive);
    }
    void OnRevive(ClientDestructibleObject& tank) { trackUnitController->SetTrackedUnit(Shared(tank), true); }
};

static_assert(Engine::Registered<CameraTarget, TrackUnitController, OnPlayerReviveController>);

}  // namespace

TrackUnitController& TrackUnitController::Current() {
    return UI::RequireSceneSingleton(UI::FindSceneSingleton<TrackUnitController>("MainCameraController"),
                                     "No TrackUnitController found");
}

// --- Coming back to the player's tank

void TrackUnitController::OnStart() {
    ClientBehaviour::OnStart();
    const auto listen = [this](auto& event) {
        subscriptions_.push_back(event.Subscribe([this](auto&&...) { OnPlayerOrder(); }));
    };
    TankPlayerController& player = TankPlayerController::Current();
    listen(player.OnMoveInDirection);
    listen(player.OnMoveToPosition);
    listen(player.OnAutoAttackActivated);
    for (const auto& button : player.SkillButtons) listen(button->OnSkillActivated);
}

void TrackUnitController::OnPlayerOrder() {
    // The free camera stays with the unit that it follows. From a place without one nothing else would bring it back.
    if (!CachedPrefs::Controls::AdvancedCameraEnabled() || !trackedUnit_) SetTrackedUnit(PlayerTank(), true);
}

// --- What is tracked

void TrackUnitController::SetTrackedUnit(const std::shared_ptr<ClientMapObject>& unit, bool stickToTarget,
                                         float trackTimeSec) {
    if (unit != trackedUnit_) StartTracking(unit, stickToTarget, trackTimeSec);
}

void TrackUnitController::RetrackCurrent(float trackTimeSec) { StartTracking(trackedUnit_, true, trackTimeSec); }

void TrackUnitController::SetCameraTarget(CameraTarget* target) {
    trackingCameraTarget = target;
    RetrackCurrent(0);
}

void TrackUnitController::SetFixedCameraPosition(SceneObject* target, bool zoomIn, float trackTimeSec) {
    if (zoomIn) zoomPosition_ = ZoomedPosition;
    fixedPosition_ = target;
    BeginShift(trackTimeSec);
}

void TrackUnitController::ClearFixedCameraPosition() {
    RetrackCurrent(defaultTrackTimeSec);
    zoomPosition_ = fixedPosition_ = nullptr;
}

Vector3 TrackUnitController::ClampCameraCoordinatesToMap(const Vector3& coord) {
    constexpr uint32_t mask = Engine::Layers::Mask(Engine::Layers::CameraArea);
    constexpr float farthest = 10'000;  // metres
    std::vector<Engine::Collider*> touched;
    Engine::Physics::OverlapSphere(coord, 0.01f, mask, touched);
    if (!touched.empty()) return lastCoord_ = coord;
    float nearest = farthest;
    for (const Vector3& direction : {Vector3::Forward, -Vector3::Right, -Vector3::Forward, Vector3::Right}) {
        const auto hit = Engine::Physics::RayNearest(coord, direction, farthest, mask);
        if (!hit || hit->Distance >= nearest) continue;
        nearest = hit->Distance;
        lastCoord_ = hit->Point;
    }
    return lastCoord_;
}

void TrackUnitController::StartTracking(std::shared_ptr<ClientMapObject> unit, bool stickToTarget, float trackTimeSec) {
    using enum TrackingState;
    if (!unit || !trackingCameraTarget) {
        state_ = Detached;
    } else {
        if (!fixedPosition_) BeginShift(trackTimeSec);
        state_ = trackTimeSec == 0 ? AttachedToTargetUnit
                 : stickToTarget   ? ShiftToTargetUnitAndStick
                                   : ShiftToTargetUnit;
    }
    StoreTrackedUnit(std::move(unit));
}

void TrackUnitController::StoreTrackedUnit(std::shared_ptr<ClientMapObject> unit) {
    if (unit == trackedUnit_) return;
    trackedUnit_ = std::move(unit);
    // The camera stays where the player's tank died.
    trackedUnitDied_.Reset();
    if (const auto tank = PlayerTank(); tank && tank == trackedUnit_) {
        trackedUnitDied_ = tank->OnDeath.Subscribe([this](auto&) { ClearTrackedUnit(); });
    }
    TrackedUnitChanged.Raise(trackedUnit_.get(), state_ >= TrackingState::ShiftToTargetUnitAndStick);
}

// --- Moving

void TrackUnitController::BeginShift(float trackTimeSec) {
    shiftStart_ = trackingCameraTarget->Object()->Position();
    shiftDurationSec_ = trackTimeSec;
    shiftedSec_ = 0;
}

bool TrackUnitController::ShiftTowards(const Vector3& position) {
    shiftedSec_ += Engine::Time::FrameTime();
    const float share = shiftedSec_ < shiftDurationSec_ ? shiftedSec_ / shiftDurationSec_ : 1;
    trackingCameraTarget->Object()->SetPosition(Lerp(shiftStart_, position, Engine::SmoothStep(0, 1, share)));
    return share < 1;
}

void TrackUnitController::EaseCameraPose() {
    constexpr float sharePerSecond = 5;
    const SceneObject& pose = *(zoomPosition_ ? zoomPosition_ : OverheadPosition);
    SceneObject& camera = *trackingCameraTarget->Camera->Object();
    const float share = Engine::Time::FrameTime() * sharePerSecond;
    camera.SetLocalPosition(Lerp(camera.LocalPosition(), pose.LocalPosition(), share));
    camera.SetLocalRotation(Nlerp(camera.LocalRotation(), pose.LocalRotation(), share));
}

void TrackUnitController::OnFrame() {
    using enum TrackingState;
    if (!trackingCameraTarget) return;
    EaseCameraPose();
    if (fixedPosition_) {
        ShiftTowards(fixedPosition_->Position());
        return;
    }
    if (!Core::CommonStatics::IsValidMapObject(trackedUnit_.get())) return ClearTrackedUnit();
    if (!trackedUnit_->Visible()) SetTrackedUnit(PlayerTank(), true);

    if (state_ == AttachedToTargetUnit) {
        trackingCameraTarget->Object()->SetPosition(trackedUnit_->ShownPosition());
        OnTrackedUnitReached.Raise(*this);
    } else if (state_ != Detached && !ShiftTowards(trackedUnit_->ShownPosition())) {
        if (state_ == ShiftToTargetUnit) return ClearTrackedUnit();
        state_ = AttachedToTargetUnit;
    }
}

}  // namespace Vornholt::Game::Client
