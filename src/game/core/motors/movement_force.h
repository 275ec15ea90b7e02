#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "net/common/movement.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Core {

struct IMapObject;

/// Moves a unit whatever it wants itself: a push, a pull, a dash, a turn. It comes before all driving.
struct MovementForce {
    uint32_t StartTick = 0;
    /// The last tick. Without one the force acts until it reaches its goal; the motor then fills it in.
    std::optional<uint32_t> CompletionTick;
    Common::MovementForceType ForceType = Common::MovementForceType::None;
    std::shared_ptr<IMapObject> TargetObject;  // for the task that made the force
    Common::SkeletonPointType TargetObjectPoint = Common::SkeletonPointType::None;
    std::optional<Vector3> MovementForceTarget;             // a direction, or the place to reach
    std::optional<Quaternion> MovementForceTargetRotation;  // in the world
    float MovementSpeed = 0;                                // metres per second
    float RotationSpeed = 0;                                // degrees per second
    bool RotateToTarget = false;
    /// Stops at walls; otherwise it puts the unit there.
    bool CollidesWithTerrain = false;
    bool CollidesWithUnits = false;
    bool Interruptable = false;
};

}  // namespace Vornholt::Game::Core
