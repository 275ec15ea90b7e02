#pragma once

#include "engine/math/quaternion.h"
#include "game/core/motors/unit_targeting_motor.h"

namespace Engine {
class Collider;
}

namespace Vornholt::Game::Core {

/// Moves a unit.
struct IMovementMotor : UnitTargetingMotor {
    using UnitTargetingMotor::UnitTargetingMotor;

    /// Speed as a share of the unit's drive speed.
    virtual float NormVelocityMagnitude() const = 0;
    /// Whether the unit has somewhere to go. One that only rolls to a stop is not moving.
    virtual bool IsMoving() const = 0;
    virtual bool IsMovingForward() const = 0;
    virtual bool IsAccelerating() const = 0;
    virtual bool IsDriving() const = 0;
    virtual bool IsDecelerating() const = 0;
    // On the ground plane; zero without a target.
    virtual Vector3 MovementTargetDirection() const = 0;
    virtual float MovementTargetDistance() const = 0;
    /// Where the leading end looks; zero while the unit stands.
    virtual Vector3 CurrentMovementDirection() const = 0;
    // What the last tick moved and turned.
    virtual Vector3 Velocity() const = 0;
    virtual Quaternion AngularVelocity() const = 0;
    virtual Engine::Collider* MovementCollider() const = 0;

    /// Adds to the unit's object what it needs to move and to be in the way; removes it again.
    virtual void Attach() = 0;
    virtual void Detach() = 0;
};

}  // namespace Vornholt::Game::Core
