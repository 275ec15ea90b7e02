#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

/// Movement imposed on a unit.
ENUM(MovementForceType, int32_t, None, Rotation, Direction, Position, Unit, Linked);

ENUM(UnitMovementMotorState, int32_t, Idle, MoveToTargetPosition, MoveInTargetDirection, ForcedMovement,
     ForcedRotation);

/// Drive state of a tank or drone.
ENUM(MovementState, int32_t, Idle, Accelerating, Driving, Decelerating);

/// The end that leads while a tank or drone drives.
ENUM(MovementDirection, int32_t, None, Forward, Backward);

}  // namespace Vornholt::Common
