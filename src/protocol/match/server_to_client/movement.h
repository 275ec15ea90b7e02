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
        f(1, "InstanceId", &MapObjectPosition::InstanceId);
        f(2, "Position", &MapObjectPosition::Position);
        f(3, "Rotation", &MapObjectPosition::Rotation);
        f(4, "serverTick", &MapObjectPosition::serverTick);
    }
};

/// A jump or a sudden turn. What is absent stays as it is.
struct ChangeMapObjectPositionRotation : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    std::optional<Engine::Vector3> Position;
    std::optional<Engine::Quaternion> Rotation;

    static void Fields(auto&& f) {
        f(1, "ServerTick", &ChangeMapObjectPositionRotation::ServerTick);
        f(2, "Position", &ChangeMapObjectPositionRotation::Position);
        f(3, "Rotation", &ChangeMapObjectPositionRotation::Rotation);
        f(4, "InstanceId", &ChangeMapObjectPositionRotation::InstanceId);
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
        f(1, "InstanceId", &ApplyMovementForce::InstanceId);
        f(2, "StartTick", &ApplyMovementForce::StartTick);
        f(3, "CompletionTick", &ApplyMovementForce::CompletionTick);
        f(4, "ForceType", &ApplyMovementForce::ForceType);
        f(5, "TargetObject", &ApplyMovementForce::TargetObject);
        f(6, "TargetObjectPoint", &ApplyMovementForce::TargetObjectPoint);
        f(7, "MovementForceTarget", &ApplyMovementForce::MovementForceTarget);
        f(8, "MovementForceTargetRotation", &ApplyMovementForce::MovementForceTargetRotation);
        f(9, "MovementSpeed", &ApplyMovementForce::MovementSpeed);
        f(10, "RotationSpeed", &ApplyMovementForce::RotationSpeed);
        f(11, "RotateToTarget", &ApplyMovementForce::RotateToTarget);
        f(12, "CollidesWithTerrain", &ApplyMovementForce::CollidesWithTerrain);
        f(13, "CollidesWithUnits", &ApplyMovementForce::CollidesWithUnits);
        f(14, "Interruptable", &ApplyMovementForce::Interruptable);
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
        f(1, "ServerTick", &UnitMovementState::ServerTick);
        f(2, "InstanceId", &UnitMovementState::InstanceId);
        f(3, "Position", &UnitMovementState::Position);
        f(4, "Rotation", &UnitMovementState::Rotation);
        f(5, "Velocity", &UnitMovementState::Velocity);
        f(6, "AngularVelocity", &UnitMovementState::AngularVelocity);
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
        f(1, "ServerTick", &UnitForcedMovement::ServerTick);
        f(2, "Position", &UnitForcedMovement::Position);
        f(3, "Rotation", &UnitForcedMovement::Rotation);
        f(4, "InstanceId", &UnitForcedMovement::InstanceId);
        f(5, "StartTick", &UnitForcedMovement::StartTick);
        f(6, "CompletionTick", &UnitForcedMovement::CompletionTick);
        f(7, "Velocity", &UnitForcedMovement::Velocity);
        f(8, "AdjustRotation", &UnitForcedMovement::AdjustRotation);
    }
    std::string ToString() const override;
};

struct UnitStopMovement : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;

    static void Fields(auto&& f) {
        f(1, "ServerTick", &UnitStopMovement::ServerTick);
        f(2, "InstanceId", &UnitStopMovement::InstanceId);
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
        f(1, "ServerTick", &UnitForcedRotation::ServerTick);
        f(2, "InstanceId", &UnitForcedRotation::InstanceId);
        f(3, "StartTick", &UnitForcedRotation::StartTick);
        f(4, "CompletionTick", &UnitForcedRotation::CompletionTick);
        f(5, "StartRotation", &UnitForcedRotation::StartRotation);
        f(6, "TargetRotation", &UnitForcedRotation::TargetRotation);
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
        f(1, "ServerTick", &UnitMoveToPosition::ServerTick);
        f(2, "InstanceId", &UnitMoveToPosition::InstanceId);
        f(3, "Position", &UnitMoveToPosition::Position);
        f(4, "NextWaypoint", &UnitMoveToPosition::NextWaypoint);
        f(5, "TargetThreshold", &UnitMoveToPosition::TargetThreshold);
        f(6, "AllowReverseDriving", &UnitMoveToPosition::AllowReverseDriving);
    }
    std::string ToString() const override;
};

struct UnitMoveInDirection : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;
    Engine::Vector3 Direction;

    static void Fields(auto&& f) {
        f(1, "ServerTick", &UnitMoveInDirection::ServerTick);
        f(2, "InstanceId", &UnitMoveInDirection::InstanceId);
        f(3, "Direction", &UnitMoveInDirection::Direction);
    }
    std::string ToString() const override;
};

struct UnitRestoreLastPathfinding : BaseMessage, IInstanceMessage {
    uint32_t ServerTick = 0;

    static void Fields(auto&& f) {
        f(1, "ServerTick", &UnitRestoreLastPathfinding::ServerTick);
        f(2, "InstanceId", &UnitRestoreLastPathfinding::InstanceId);
    }
    std::string ToString() const override;
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
