#pragma once

#include "engine/core/fields.h"
#include "engine/math/vector.h"
#include "game/client/client_behaviour.h"

namespace Engine {
class Camera;
}

namespace Vornholt::Game::Client {

/// The point on the ground that the match camera looks at. The camera is its child.
class CameraTarget final : public Component {
public:
    Ref<Engine::Camera> Camera;

    static void Fields(auto&& f) { f(Member<&CameraTarget::Camera>); }
};

/// Moves the camera target: over to a unit, along with it, or to a fixed place. It stands on the object
/// "MainCameraController".
class TrackUnitController final : public ClientBehaviour {
public:
    /// After the units have taken their poses, and before the HUD projects anything.
    static constexpr int Order = -50;

    /// Fails when the scene has none.
    static TrackUnitController& Current();

    /// The unit or none, and whether the camera will stay with it.
    Engine::Event<ClientMapObject*, bool> TrackedUnitChanged;
    /// In every frame in which the camera is attached to its unit.
    Engine::Event<TrackUnitController&> OnTrackedUnitReached;

    float defaultTrackTimeSec = 1;
    Ref<CameraTarget> trackingCameraTarget;
    /// Their local placements are the two poses of the camera below its target.
    Ref<SceneObject> OverheadPosition, ZoomedPosition;

    const std::shared_ptr<ClientMapObject>& TrackedUnit() const { return trackedUnit_; }
    /// Shifts to the unit within the time, then stays with it or lets go. The unit that is tracked already changes
    /// nothing.
    void SetTrackedUnit(const std::shared_ptr<ClientMapObject>& unit, bool stickToTarget, float trackTimeSec);
    void SetTrackedUnit(const std::shared_ptr<ClientMapObject>& unit, bool stickToTarget) {
        SetTrackedUnit(unit, stickToTarget, defaultTrackTimeSec);
    }
    void ClearTrackedUnit() { SetTrackedUnit(nullptr, false, 0); }
    /// Shifts back to the tracked unit and stays with it.
    void RetrackCurrent(float trackTimeSec);

    /// Holds over all tracking until it is cleared.
    void SetFixedCameraPosition(SceneObject* target, bool zoomIn, float trackTimeSec);
    void SetFixedCameraPosition(SceneObject* target, bool zoomIn) {
        SetFixedCameraPosition(target, zoomIn, defaultTrackTimeSec);
    }
    void ClearFixedCameraPosition();
    /// The nearest place along the world's axes at which the camera may be.
    Vector3 ClampCameraCoordinatesToMap(const Vector3& coord);
    void SetCameraTarget(CameraTarget* target);

    void OnStart() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&TrackUnitController::defaultTrackTimeSec>);
        f(Member<&TrackUnitController::trackingCameraTarget>);
        f(Member<&TrackUnitController::OverheadPosition>);
        f(Member<&TrackUnitController::ZoomedPosition>);
    }

private:
    enum class TrackingState { Detached, ShiftToTargetUnit, ShiftToTargetUnitAndStick, AttachedToTargetUnit };

    void OnPlayerOrder();
    void StartTracking(std::shared_ptr<ClientMapObject> unit, bool stickToTarget, float trackTimeSec);
    void StoreTrackedUnit(std::shared_ptr<ClientMapObject> unit);
    void BeginShift(float trackTimeSec);
    /// One frame of the shift; false when its time is over.
    bool ShiftTowards(const Vector3& position);
    void EaseCameraPose();

    std::shared_ptr<ClientMapObject> trackedUnit_;
    Engine::Subscription trackedUnitDied_;
    TrackingState state_ = TrackingState::Detached;
    Vector3 shiftStart_;
    float shiftedSec_ = 0, shiftDurationSec_ = 0;
    Ref<SceneObject> zoomPosition_, fixedPosition_;
    Vector3 lastCoord_;  // on the map
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Game::Client
