#pragma once

#include <optional>

#include "engine/math/vector.h"
#include "net/common/combat.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::GameServerGameClientProtocol {

/// What the messages of both directions say of a command for a targeting motor. Their field numbers differ.
struct IUnitTargetingMotorCommand {
    Common::TargetingSystem System{};
    Common::TargetingType TargetingType{};
    std::optional<Engine::Vector3> TargetDirection;
    std::optional<Engine::Vector3> TargetPoint;
    std::optional<int32_t> TargetUnit;
    std::optional<Common::SkeletonPointType> TargetUnitPoint;
    /// How far from the target the goal counts as reached.
    std::optional<float> Range;
    /// In place of the unit's own turn speed.
    std::optional<float> TraverseSpeed;
    bool IgnoreRotation = false;
    bool IsNewCommand = false;
    /// The end of the way on which `TargetPoint` is the next waypoint.
    std::optional<Engine::Vector3> FinalTargetPoint;
    std::optional<int32_t> FinalTargetUnit;
    /// The simulation tick from which the command applies.
    uint32_t StartTick = 0;
};

/// What commands for a movement motor have beside that.
struct IUnitMovementMotorCommand {
    /// The vehicle brakes early enough to stop on the goal.
    bool ExactStop = false;
    /// The vehicle never reverses towards a goal behind it.
    bool OnlyForward = false;
};

}  // namespace Vornholt::GameServerGameClientProtocol
