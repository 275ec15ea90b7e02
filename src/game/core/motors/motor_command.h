#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "net/common/combat.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Core {

/// Where a command was made: in this process, or at the other end of the link, from where a message brought it.
enum class MotorCommandOrigin : uint8_t { Local, Client, Server };

/// What a targeting motor carries out: turn or drive towards a direction, a point or a unit, or stand still. A plain
/// value of the motors' own: messages are made from it when it travels and read into it when it arrives, so a motor
/// that stamps `FinishedTick` never touches what a send still encodes.
struct MotorCommand {
    MotorCommandOrigin Origin = MotorCommandOrigin::Local;
    int32_t InstanceId = 0;  // the unit whose motor is meant
    Common::TargetingSystem System{};
    Common::TargetingType TargetingType{};
    std::optional<Vector3> TargetDirection;  // need not be normalised
    std::optional<Vector3> TargetPoint;
    std::optional<int32_t> TargetUnit;  // instance id
    std::optional<Common::SkeletonPointType> TargetUnitPoint;
    std::optional<float> Range;          // metres
    std::optional<float> TraverseSpeed;  // degrees per second
    bool IgnoreRotation = false;
    uint32_t StartTick = 0;
    std::optional<uint32_t> FinishedTick;
    bool IsNewCommand = false;
    std::optional<Vector3> FinalTargetPoint;
    std::optional<int32_t> FinalTargetUnit;
    /// Sent by a client and passed on by the server.
    bool IsExternCommand = false;

    /// Movement motors only; a command for turrets has none of it, and a hull that gets one stops exactly.
    struct MovementOptions {
        bool ExactStop = false;
        bool OnlyForward = false;
    };
    std::optional<MovementOptions> Movement;

    bool Finished() const { return FinishedTick.has_value(); }
};

using MotorCommandPtr = std::shared_ptr<MotorCommand>;

}  // namespace Vornholt::Game::Core
