#pragma once

#include "engine/math/quaternion.h"
#include "net/common/movement.h"
#include "protocol/match/motor_command.h"
#include "protocol/match/server_to_client/base_message.h"

// Targeting motors step on the server and on every client alike; these messages keep them in line.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

struct UnitMovementMotorTarget;

/// The next command of one of the unit's motors.
struct UnitTargetingMotorTarget : BaseMessage, IInstanceMessage, IUnitTargetingMotorCommand {
    /// The owner's own command, passed on: for the owner it is an echo.
    bool IsExternCommand = false;
    /// Absent while the command runs.
    std::optional<uint32_t> FinishedTick;

    static void Fields(auto&& f) {
        f(100, Net::Subtype<UnitMovementMotorTarget>);
        f(1, Member<&UnitTargetingMotorTarget::InstanceId>);
        f(2, Member<&UnitTargetingMotorTarget::System>);
        f(4, Member<&UnitTargetingMotorTarget::TargetingType>);
        f(5, Member<&UnitTargetingMotorTarget::TargetDirection>);
        f(6, Member<&UnitTargetingMotorTarget::TargetPoint>);
        f(7, Member<&UnitTargetingMotorTarget::TargetUnit>);
        f(8, Member<&UnitTargetingMotorTarget::TargetUnitPoint>);
        f(9, Member<&UnitTargetingMotorTarget::Range>);
        f(10, Member<&UnitTargetingMotorTarget::TraverseSpeed>);
        f(11, Member<&UnitTargetingMotorTarget::IgnoreRotation>);
        f(12, Member<&UnitTargetingMotorTarget::IsExternCommand>);
        f(14, Member<&UnitTargetingMotorTarget::FinishedTick>);
        f(15, Member<&UnitTargetingMotorTarget::IsNewCommand>);
        f(16, Member<&UnitTargetingMotorTarget::FinalTargetPoint>);
        f(17, Member<&UnitTargetingMotorTarget::FinalTargetUnit>);
        f(18, Member<&UnitTargetingMotorTarget::StartTick>);
    }
};

struct UnitMovementMotorTarget : UnitTargetingMotorTarget, IUnitMovementMotorCommand {
    static void Fields(auto&& f) {
        f(Engine::Extends<UnitMovementMotorTarget, UnitTargetingMotorTarget>);
        f(1, Member<&UnitMovementMotorTarget::ExactStop>);
        f(2, Member<&UnitMovementMotorTarget::OnlyForward>);
    }
};

struct TankTurretMotorSynchronization;
struct TankMovementMotorSynchronization;

/// State of a motor at a tick, against which a client corrects its prediction. Only the subtypes are ever sent.
struct UnitTargetingMotorSynchronization : BaseMessage, IInstanceMessage {
    Common::TargetingSystem System{};
    uint32_t Tick = 0;
    /// Absent while a command runs, and when there has been none.
    std::optional<uint32_t> FinishedTick;
    /// The receiver has just begun to see the unit: it places the unit at once.
    bool NewPosition = false;

    bool Finished() const { return FinishedTick.has_value(); }

    static void Fields(auto&& f) {
        f(110, Net::Subtype<TankTurretMotorSynchronization>);
        f(111, Net::Subtype<TankMovementMotorSynchronization>);
        f(1, Member<&UnitTargetingMotorSynchronization::InstanceId>);
        f(2, Member<&UnitTargetingMotorSynchronization::System>);
        f(3, Member<&UnitTargetingMotorSynchronization::Tick>);
        f(4, Member<&UnitTargetingMotorSynchronization::FinishedTick>);
        f(5, Member<&UnitTargetingMotorSynchronization::NewPosition>);
    }
};

struct TankTurretMotorSynchronization : UnitTargetingMotorSynchronization {
    /// Relative to the hull, 0 to 360 degrees.
    float RotationY = 0;

    static void Fields(auto&& f) {
        f(Engine::Extends<TankTurretMotorSynchronization, UnitTargetingMotorSynchronization>);
        f(1, Member<&TankTurretMotorSynchronization::RotationY>);
    }
};

struct TankMovementMotorSynchronization : UnitTargetingMotorSynchronization {
    Engine::Vector3 Position;
    Engine::Quaternion Rotation;
    /// From 0, standing, to 1, full drive speed.
    float AccelerationState = 0;
    Common::MovementState MovementState{};
    Common::MovementDirection MovementDirection{};
    float CurrentVelocity = 0;

    static void Fields(auto&& f) {
        f(Engine::Extends<TankMovementMotorSynchronization, UnitTargetingMotorSynchronization>);
        f(1, Member<&TankMovementMotorSynchronization::Position>);
        f(2, Member<&TankMovementMotorSynchronization::Rotation>);
        f(3, Member<&TankMovementMotorSynchronization::AccelerationState>);
        f(4, Member<&TankMovementMotorSynchronization::MovementState>);
        f(5, Member<&TankMovementMotorSynchronization::MovementDirection>);
        f(6, Member<&TankMovementMotorSynchronization::CurrentVelocity>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
