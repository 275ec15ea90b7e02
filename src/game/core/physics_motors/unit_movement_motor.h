#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "net/common/movement.h"

namespace Engine {
class Collider;
class RigidBody;
class SphereCollider;
struct CastHit;
}  // namespace Engine

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct UnitForcedMovement;
struct UnitForcedRotation;
struct UnitMoveInDirection;
struct UnitMoveToPosition;
struct UnitStopMovement;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

// A second family of movement motors: they know forces and speeds instead of commands and curves. No unit is made with
// one.
namespace Vornholt::Game::Core {

namespace Messages = GameServerGameClientProtocol::GameServerToGameClient;

class UnitMovementMotor;
struct IMapObject;
struct IUnit;

struct IUnitMovementMotorSpecification {
    virtual ~IUnitMovementMotorSpecification() = default;
    /// Stands for the unit when it collides; a sphere, or the motor fails as soon as it moves.
    virtual Engine::Collider* MovementCollider() const = 0;
    /// What is left of the speed after each tick.
    virtual float DampingFactorPerTick() const = 0;
    virtual std::shared_ptr<UnitMovementMotor> CreateClientMovementMotor(Engine::RigidBody& rootObject,
                                                                         IUnit& unit) const = 0;
    virtual std::shared_ptr<UnitMovementMotor> CreateServerMovementMotor(Engine::RigidBody& rootObject,
                                                                         IUnit& unit) const = 0;
};

/// Each tick it accelerates the unit, moves it, and sees to it that the unit stays on the ground, on the navigation
/// mesh and out of others. What accelerates, and how the hull turns, is up to the kind.
class UnitMovementMotor {
public:
    using MotorState = Common::UnitMovementMotorState;
    struct LayerMasks {
        uint32_t Movement = 0, Hits = 0;
    };

    UnitMovementMotor(Engine::RigidBody& rootObject, IUnit& unit, const IUnitMovementMotorSpecification& specification,
                      LayerMasks masks);
    UnitMovementMotor(const UnitMovementMotor&) = delete;
    UnitMovementMotor& operator=(const UnitMovementMotor&) = delete;
    virtual ~UnitMovementMotor() = default;

    Engine::Event<UnitMovementMotor&> OnTargetReached, OnTargetLost;  // raised by the owner
    Engine::Event<MotorState> MotorStateChanged;

    Vector3 TargetPosition;
    float TargetThreshold = 0;  // metres; nearer than this the target is reached
    bool AllowReverseDriving = false;
    Vector3 Velocity, Acceleration;  // metres per second, and per second squared
    Quaternion AngularVelocity;      // the turn of the last tick

    // Kept for the owner.
    float ReverseDrivingThreshold = 0, AnglePerSecondNormalized = 0;
    uint32_t ForcedMovementStateTimeoutTick = 0;
    std::shared_ptr<IMapObject> TargetUnit;

    // Orders. Each replaces the one before, in every state.
    void MoveToTargetPosition(const Vector3& targetPosition, float targetThreshold, bool allowReverseDriving);
    virtual void MoveToTargetPosition(const Vector3& targetPosition, const std::vector<Vector3>& path,
                                      float targetThreshold, bool allowReverseDriving);
    /// Without end; zero stops.
    virtual void MoveInTargetDirection(const Vector3& targetDirection);
    void StopMovement();

    /// The unit moves at this velocity whatever it wants, and reports what is ahead of it.
    struct ForcedMovementOrder {
        uint32_t StartTick = 0, CompletionTick = 0;
        Vector3 Velocity;
        bool AdjustRotation = false;
        float CollisionRadius = 0;
        std::function<void(const Engine::CastHit&)> CollisionCallback;  // the nearest first, in every tick
    };
    void ForcedMovement(ForcedMovementOrder order);
    struct ForcedRotationOrder {
        uint32_t StartTick = 0, CompletionTick = 0;
        Quaternion StartRotation, TargetRotation;
    };
    void ForcedRotation(const ForcedRotationOrder& order);

    /// One tick.
    virtual void Update(uint32_t currentServerTick, float deltaTime);

    MotorState State() const { return state_; }
    void SetState(MotorState state);
    const IUnitMovementMotorSpecification& Specification() const { return specification_; }
    Engine::Collider* MovementCollider() const { return specification_.MovementCollider(); }
    Vector3 Position() const;
    void SetPosition(const Vector3& position);
    Quaternion Rotation() const;
    void SetRotation(const Quaternion& rotation);
    void SetPathfindingPath(std::vector<Vector3> path) { path_ = std::move(path); }
    std::optional<Vector3> NextWaypoint() const;
    Vector3 TargetDirection() const;
    void SetTargetDirection(const Vector3& direction) { fixedTargetDirection_ = direction; }

    bool IsForcedMovement() const {
        return state_ == MotorState::ForcedMovement || state_ == MotorState::ForcedRotation;
    }
    bool IsImmobilized() const;
    bool IsAnchored() const;
    bool IsMoving() const;
    bool IsMovingForward() const;
    bool IsAccelerating() const { return !hasMaxVelocity_ && Dot(Velocity, Acceleration) > 0; }
    bool IsDecelerating() const { return !hasMaxVelocity_ && Dot(Velocity, Acceleration) < 0; }
    float NormVelocityMagnitude() const;
    float NormAccelerationMagnitude() const;
    float AccelerationSpeedFactor() const { return 1; }
    float TurnSpeedDegreePerSecond() const;

    // The state as messages, and forced states taken from them.
    Messages::UnitMoveToPosition StateToUnitMoveToPosition(uint32_t serverTick) const;
    Messages::UnitMoveInDirection StateToUnitMoveInDirection(uint32_t serverTick) const;
    Messages::UnitStopMovement StateToUnitStopMovement(uint32_t serverTick) const;
    Messages::UnitForcedMovement StateToUnitForcedMovement(uint32_t serverTick) const;
    Messages::UnitForcedRotation StateToUnitForcedRotation(uint32_t serverTick) const;
    void UpdateState(const Messages::UnitForcedMovement& package, bool updateTransform);
    void UpdateState(const Messages::UnitForcedRotation& package);

protected:
    /// For this tick; may turn the hull.
    virtual Vector3 CalculateAcceleration(float deltaTime);
    /// Caps the speed and answers where it leads.
    virtual Vector3 ApplyVelocity(float deltaTime, const Vector3& velocity);
    /// Where the centre of the sphere slides along a collider in a tick.
    virtual Vector3 HandleCollision(const Vector3& position, const Engine::Collider& other, float deltaTime);

    virtual Vector3 CalculateAccelerationMoveToTargetPosition(float deltaTime) = 0;
    /// To rest, within the tick where that is possible.
    Vector3 CalculateAccelerationHaltVehicle(float deltaTime) const;
    /// With all power.
    Vector3 FullBrake() const;
    /// Where the unit would come to rest if it braked from now on.
    Vector3 StoppingPoint() const;
    /// That point is nearer than where the unit wants to go next.
    bool IsEnRoute(const Vector3& stoppingPoint) const;
    bool IsAtPosition(const Vector3& position) const;

    SceneObject& Body() const;

    IUnit& unit_;

private:
    void UpdateForcedMovement(uint32_t tick);
    void UpdateForcedRotation(uint32_t tick);
    void UpdateNewtonWithConstraints(float deltaTime);
    void UpdateMovementState();

    // movement_constraints.cpp
    /// False when the unit is still stuck in something: the tick is undone.
    bool ResolveConstraints(float deltaTime);
    bool ResolveCollisions(float deltaTime);
    void PushOutOf(const Engine::Collider& other, Vector3& sphere, float radius) const;
    void ConstrainToNavMesh();
    void CheckForForcedMovementCollisions(float deltaTime);

    const Engine::Ref<Engine::RigidBody> rootObject_;
    const IUnitMovementMotorSpecification& specification_;
    const LayerMasks masks_;
    MotorState state_ = MotorState::Idle;
    bool hasMaxVelocity_ = false;
    std::optional<Vector3> fixedTargetDirection_;
    std::vector<Vector3> path_;  // behind the target, the next one first
    ForcedMovementOrder forcedMovement_;
    ForcedRotationOrder forcedRotation_;
};

/// The nearest point of the navigation mesh, however far; the position itself, with a warning, where there is none.
Vector3 FindNearestGround(const Vector3& position);

}  // namespace Vornholt::Game::Core
