#pragma once

#include "engine/math/quaternion.h"
#include "net/common/movement.h"
#include "net/common/skeleton_point_type.h"
#include "protocol/match/server_to_client/base_message.h"

// Movement beside the targeting motors.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// Where a projectile or an explosion is, again and again while it follows a target. It counts for clients that do not
/// see the target.
struct MapObjectPosition : BaseMessage, IInstanceMessage {
    Engine::Vector3 Position;
    Engine::Quaternion Rotation;
    uint32_t serverTick = 0;

    MapObjectPosition() = default;
    MapObjectPosition(int32_t id, const Engine::Vector3& position, const Engine::Quaternion& rotation, uint32_t tick)
        : IInstanceMessage{id}, Position(position), Rotation(rotation), serverTick(tick) {}

    static void Fields(auto&& f) {
        f(1, Member<&MapObjectPosition::InstanceId>);
        f(2, Member<&MapObjectPosition::Position>);
        f(3, Member<&MapObjectPosition::Rotation>);
        f(4, Member<&MapObjectPosition::serverTick>);
    }
};

/// A jump or a sudden turn. What is absent stays as it is.
struct ChangeMapObjectPositionRotation : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    std::optional<Engine::Vector3> Position;
    std::optional<Engine::Quaternion> Rotation;

    static void Fields(auto&& f) {
        f(1, Member<&ChangeMapObjectPositionRotation::ServerTick>);
        f(2, Member<&ChangeMapObjectPositionRotation::Position>);
        f(3, Member<&ChangeMapObjectPositionRotation::Rotation>);
        f(4, Member<&ChangeMapObjectPositionRotation::InstanceId>);
    }
    std::string ToString() const override;
};

/// The force that pushes, pulls or turns an object from now on. None at all is `ForceType` None with `CompletionTick` 0
/// and `Interruptable`.
struct ApplyMovementForce : BaseMessage, IInstanceMessage {
    uint32_t StartTick = 0;
    /// The first tick without the force. Absent: until it arrives or another force replaces it.
    std::optional<uint32_t> CompletionTick;
    Common::MovementForceType ForceType{};
    std::optional<int32_t> TargetObject;
    Common::SkeletonPointType TargetObjectPoint{};
    /// A direction or a position, as `ForceType` says.
    std::optional<Engine::Vector3> MovementForceTarget;
    std::optional<Engine::Quaternion> MovementForceTargetRotation;
    /// Metres per second.
    float MovementSpeed = 0;
    /// Degrees per second.
    float RotationSpeed = 0;
    bool RotateToTarget = false;
    bool CollidesWithTerrain = false;
    bool CollidesWithUnits = false;
    /// Another force may replace it before it completes.
    bool Interruptable = false;

    static void Fields(auto&& f) {
        f(1, Member<&ApplyMovementForce::InstanceId>);
        f(2, Member<&ApplyMovementForce::StartTick>);
        f(3, Member<&ApplyMovementForce::CompletionTick>);
        f(4, Member<&ApplyMovementForce::ForceType>);
        f(5, Member<&ApplyMovementForce::TargetObject>);
        f(6, Member<&ApplyMovementForce::TargetObjectPoint>);
        f(7, Member<&ApplyMovementForce::MovementForceTarget>);
        f(8, Member<&ApplyMovementForce::MovementForceTargetRotation>);
        f(9, Member<&ApplyMovementForce::MovementSpeed>);
        f(10, Member<&ApplyMovementForce::RotationSpeed>);
        f(11, Member<&ApplyMovementForce::RotateToTarget>);
        f(12, Member<&ApplyMovementForce::CollidesWithTerrain>);
        f(13, Member<&ApplyMovementForce::CollidesWithUnits>);
        f(14, Member<&ApplyMovementForce::Interruptable>);
    }
    std::string ToString() const override;
};

// Nobody sends or handles the messages below: units move by the commands of motors.h.

struct UnitMovementState : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    Engine::Vector3 Position;
    Engine::Quaternion Rotation;
    Engine::Vector3 Velocity;
    Engine::Quaternion AngularVelocity;

    static void Fields(auto&& f) {
        f(1, Member<&UnitMovementState::ServerTick>);
        f(2, Member<&UnitMovementState::InstanceId>);
        f(3, Member<&UnitMovementState::Position>);
        f(4, Member<&UnitMovementState::Rotation>);
        f(5, Member<&UnitMovementState::Velocity>);
        f(6, Member<&UnitMovementState::AngularVelocity>);
    }
    std::string ToString() const override;
};

/// The unit is pushed along `Velocity` until `CompletionTick`.
struct UnitForcedMovement : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    Engine::Vector3 Position;
    Engine::Quaternion Rotation;
    uint32_t StartTick = 0;
    uint32_t CompletionTick = 0;
    Engine::Vector3 Velocity;
    /// The unit turns to face along `Velocity`.
    bool AdjustRotation = false;

    static void Fields(auto&& f) {
        f(1, Member<&UnitForcedMovement::ServerTick>);
        f(2, Member<&UnitForcedMovement::Position>);
        f(3, Member<&UnitForcedMovement::Rotation>);
        f(4, Member<&UnitForcedMovement::InstanceId>);
        f(5, Member<&UnitForcedMovement::StartTick>);
        f(6, Member<&UnitForcedMovement::CompletionTick>);
        f(7, Member<&UnitForcedMovement::Velocity>);
        f(8, Member<&UnitForcedMovement::AdjustRotation>);
    }
    std::string ToString() const override;
};

struct UnitStopMovement : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UnitStopMovement::ServerTick>);
        f(2, Member<&UnitStopMovement::InstanceId>);
    }
    std::string ToString() const override;
};

/// The unit turns from one rotation to the other, the short way.
struct UnitForcedRotation : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    uint32_t StartTick = 0;
    uint32_t CompletionTick = 0;
    Engine::Quaternion StartRotation;
    Engine::Quaternion TargetRotation;

    static void Fields(auto&& f) {
        f(1, Member<&UnitForcedRotation::ServerTick>);
        f(2, Member<&UnitForcedRotation::InstanceId>);
        f(3, Member<&UnitForcedRotation::StartTick>);
        f(4, Member<&UnitForcedRotation::CompletionTick>);
        f(5, Member<&UnitForcedRotation::StartRotation>);
        f(6, Member<&UnitForcedRotation::TargetRotation>);
    }
    std::string ToString() const override;
};

struct UnitMoveToPosition : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    Engine::Vector3 Position;
    /// On the way to `Position`.
    std::optional<Engine::Vector3> NextWaypoint;
    /// The unit has arrived when it is nearer than this.
    float TargetThreshold = 0;
    bool AllowReverseDriving = false;

    static void Fields(auto&& f) {
        f(1, Member<&UnitMoveToPosition::ServerTick>);
        f(2, Member<&UnitMoveToPosition::InstanceId>);
        f(3, Member<&UnitMoveToPosition::Position>);
        f(4, Member<&UnitMoveToPosition::NextWaypoint>);
        f(5, Member<&UnitMoveToPosition::TargetThreshold>);
        f(6, Member<&UnitMoveToPosition::AllowReverseDriving>);
    }
    std::string ToString() const override;
};

struct UnitMoveInDirection : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    Engine::Vector3 Direction;

    static void Fields(auto&& f) {
        f(1, Member<&UnitMoveInDirection::ServerTick>);
        f(2, Member<&UnitMoveInDirection::InstanceId>);
        f(3, Member<&UnitMoveInDirection::Direction>);
    }
    std::string ToString() const override;
};

struct UnitRestoreLastPathfinding : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UnitRestoreLastPathfinding::ServerTick>);
        f(2, Member<&UnitRestoreLastPathfinding::InstanceId>);
    }
    std::string ToString() const override;
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
