/*
 * Holds the tuning values of tracked and hovering units and the motors that run by them. A link
 * component carries a specification, which in turn creates a client or server motor for a rigid
 * body and a unit. From then on the motor refers back to the specification, so the component that
 * holds it has to outlive the motor. The server variants pass their own collision masks to the
 * shared motor classes.
 */
#pragma once

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/physics_motors/unit_movement_motor.h"

namespace Vornholt::Game::Core {

struct TrackMovementMotorSpecification final : IUnitMovementMotorSpecification {
    // With the defaults, the forward arc covers 0 to 45 degrees off the hull and the backward one
    // 135 to 180.
    float ForwardArcDeg = 45, BackwardsArcDeg = 45;  // to each side; beyond them it turns on the spot
    // Multiplies the velocity once per tick, whatever the tick's length: 10 metres per second
    // become 9.75 before the acceleration is added. A forced movement is not damped.
    float IntegrationStepDampingFactor = 0.975f;

    Engine::Collider* MovementCollider() const override;
    /// Throws for anything but a sphere.
    void SetMovementCollider(Engine::Collider* collider);
    float DampingFactorPerTick() const override { return IntegrationStepDampingFactor; }
    std::shared_ptr<UnitMovementMotor> CreateClientMovementMotor(Engine::RigidBody& rootObject,
                                                                 IUnit& unit) const override;
    std::shared_ptr<UnitMovementMotor> CreateServerMovementMotor(Engine::RigidBody& rootObject,
                                                                 IUnit& unit) const override;

    static void Fields(auto&& f) {
        f(Member<&TrackMovementMotorSpecification::ForwardArcDeg>);
        f(Member<&TrackMovementMotorSpecification::BackwardsArcDeg>);
        f(Member<&TrackMovementMotorSpecification::IntegrationStepDampingFactor>);
        f("movementCollider", &TrackMovementMotorSpecification::movementCollider_);
    }

private:
    // The type keeps it to a sphere, also where Fields hands it out without SetMovementCollider.
    Ref<Engine::SphereCollider> movementCollider_;
};

struct HoverMovementMotorSpecification final : IUnitMovementMotorSpecification {
    float dampingFactorPerTick = 0.99f;
    float StraveBackwardsThresholdDeg = 10;  // around straight behind it backs off without turning
    // Has to be a sphere although the type is wider: ResolveCollisions throws for another or a
    // missing collider once the unit moves and does not ignore collisions.
    Ref<Engine::Collider> movementCollider;

    Engine::Collider* MovementCollider() const override { return movementCollider.Get(); }
    float DampingFactorPerTick() const override { return dampingFactorPerTick; }
    std::shared_ptr<UnitMovementMotor> CreateClientMovementMotor(Engine::RigidBody& rootObject,
                                                                 IUnit& unit) const override;
    std::shared_ptr<UnitMovementMotor> CreateServerMovementMotor(Engine::RigidBody& rootObject,
                                                                 IUnit& unit) const override;

    static void Fields(auto&& f) {
        f(Member<&HoverMovementMotorSpecification::dampingFactorPerTick>);
        f(Member<&HoverMovementMotorSpecification::StraveBackwardsThresholdDeg>);
        f(Member<&HoverMovementMotorSpecification::movementCollider>);
    }
};

// Lets code that holds the component reach the specification without knowing the kind of motor.
class UnitMovementMotorSpecificationLink : public Component {
public:
    virtual const IUnitMovementMotorSpecification& Specification() const = 0;
};

class TrackMovementMotorSpecificationLink final : public UnitMovementMotorSpecificationLink {
public:
    TrackMovementMotorSpecification specification;

    // The narrower return type gives callers of the concrete link the concrete values without a
    // cast.
    const TrackMovementMotorSpecification& Specification() const override { return specification; }

    static void Fields(auto&& f) { f(Member<&TrackMovementMotorSpecificationLink::specification>); }
};

class HoverMovementMotorSpecificationLink final : public UnitMovementMotorSpecificationLink {
public:
    HoverMovementMotorSpecification specification;

    const HoverMovementMotorSpecification& Specification() const override { return specification; }

    static void Fields(auto&& f) { f(Member<&HoverMovementMotorSpecificationLink::specification>); }
};

/// Moves along its hull alone and turns that to where it wants to go, the rear first where it may.
class TrackMovementMotor : public UnitMovementMotor {
public:
    TrackMovementMotor(Engine::RigidBody& rootObject, IUnit& unit, const TrackMovementMotorSpecification& specification,
                       LayerMasks masks)
        : UnitMovementMotor(rootObject, unit, specification, masks), specification_(specification) {}

protected:
    Vector3 ApplyVelocity(float deltaTime, const Vector3& velocity) override;
    Vector3 HandleCollision(const Vector3& position, const Engine::Collider& other, float deltaTime) override;
    // Called by the base for a target position and also for a fixed direction, for which the base
    // first sets a target ahead.
    Vector3 CalculateAccelerationMoveToTargetPosition(float deltaTime) override;

private:
    // Serves a target position too, when reverse driving is allowed.
    Vector3 CalculateAccelerationMoveInTargetDirection(float deltaTime);
    bool IsDirectionInForwardArc(const Vector3& direction) const;
    bool IsDirectionInBackwardsArc() const;
    void RotateHullTowards(const Vector3& direction, float deltaTime);

    // The same object the base refers to, kept in its concrete type for the arcs.
    const TrackMovementMotorSpecification& specification_;
};

/// Moves to any side, and turns its hull meanwhile.
class HoverMovementMotor : public UnitMovementMotor {
public:
    HoverMovementMotor(Engine::RigidBody& rootObject, IUnit& unit, const HoverMovementMotorSpecification& specification,
                       LayerMasks masks)
        : UnitMovementMotor(rootObject, unit, specification, masks), specification_(specification) {}

    /// For a fixed direction instead of a place.
    Vector3 CalculateAccelerationMoveInTargetDirection(float deltaTime);

protected:
    Vector3 CalculateAccelerationMoveToTargetPosition(float deltaTime) override;

private:
    /// The more, the better the present course agrees with the direction.
    Vector3 Thrust(const Vector3& direction) const;
    // Turns nothing within the threshold of the last target, as TargetDirection is zero there
    // unless a fixed direction is set.
    void RotateHullTowardsTargetPosition(float deltaTime);

    const HoverMovementMotorSpecification& specification_;
};

/// Collides with the server's units.
class ServerTrackMovementMotor final : public TrackMovementMotor {
public:
    ServerTrackMovementMotor(Engine::RigidBody& rootObject, IUnit& unit,
                             const TrackMovementMotorSpecification& specification);
};

/// Collides with the server's units, and becomes idle by itself once it rests at its target.
class ServerHoverMovementMotor final : public HoverMovementMotor {
public:
    ServerHoverMovementMotor(Engine::RigidBody& rootObject, IUnit& unit,
                             const HoverMovementMotorSpecification& specification);

    // The base tick runs first, so the check for rest sees the velocity and position after the
    // move.
    void Update(uint32_t currentServerTick, float deltaTime) override;
};

}  // namespace Vornholt::Game::Core
