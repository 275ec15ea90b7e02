/*
 * Works out how tracked and hovering units accelerate and turn toward their target. The base class
 * asks for the acceleration within its tick, after damping and before it integrates the velocity;
 * the hull is turned as a side effect of that call. A tracked unit loses its sideways speed when
 * the velocity is applied, whereas a hovering one can thrust where its hull does not point. The
 * specifications build the motor for client or server, which differ in their collision layers.
 */
#include "game/core/physics_motors/track_and_hover_motors.h"

#include <cmath>
#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/common_statics.h"
#include "game/core/objects/i_unit.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<TrackMovementMotorSpecificationLink>);
static_assert(Engine::Registered<HoverMovementMotorSpecificationLink>);

// The first mask picks what a unit is pushed out of, the second what a forced movement can hit.
constexpr UnitMovementMotor::LayerMasks serverMasks{CommonStatics::UnitMovementLayerMask,
                                                    CommonStatics::UnitHitLayerMask};
constexpr UnitMovementMotor::LayerMasks clientMasks{CommonStatics::ClientUnitLayerMask,
                                                    CommonStatics::ClientUnitHitLayerMask};

float CosDeg(float degrees) { return std::cos(degrees * 0.017453292f); }

}  // namespace

// --- Tracks

Engine::Collider* TrackMovementMotorSpecification::MovementCollider() const { return movementCollider_.Get(); }

// A null collider throws as well, since the cast yields null; the former collider then stays in
// place.
void TrackMovementMotorSpecification::SetMovementCollider(Engine::Collider* collider) {
    auto* sphere = dynamic_cast<Engine::SphereCollider*>(collider);
    if (!sphere) throw std::logic_error("UnitMovementMotors only support sphere colliders for now.");
    movementCollider_ = sphere;
}

std::shared_ptr<UnitMovementMotor> TrackMovementMotorSpecification::CreateClientMovementMotor(
    Engine::RigidBody& rootObject, IUnit& unit) const {
    return std::make_shared<TrackMovementMotor>(rootObject, unit, *this, clientMasks);
}

std::shared_ptr<UnitMovementMotor> TrackMovementMotorSpecification::CreateServerMovementMotor(
    Engine::RigidBody& rootObject, IUnit& unit) const {
    return std::make_shared<ServerTrackMovementMotor>(rootObject, unit, *this);
}

// Keeps the part along the hull, so with the hull facing Z a velocity of (3, 0, 4) becomes (0, 0,
// 4). A forced movement may push the tracks sideways.
Vector3 TrackMovementMotor::ApplyVelocity(float deltaTime, const Vector3& velocity) {
    const Vector3 forward = Body().Forward();
    return UnitMovementMotor::ApplyVelocity(deltaTime,
                                            IsForcedMovement() ? velocity : forward * Dot(velocity, forward));
}

Vector3 TrackMovementMotor::CalculateAccelerationMoveToTargetPosition(float deltaTime) {
    if (!IsEnRoute(StoppingPoint())) return FullBrake();
    if (AllowReverseDriving) return CalculateAccelerationMoveInTargetDirection(deltaTime);

    // Within the threshold of the target it already steers for the next waypoint, if there is one.
    const Vector3 goal = IsAtPosition(TargetPosition) ? NextWaypoint().value_or(TargetPosition) : TargetPosition;
    const Vector3 direction = (goal - Position()).Normalized();
    RotateHullTowards(direction, deltaTime);
    // Outside the arc it brakes while the hull turns: at 60 degrees off, the product is 0.5 and
    // misses the 0.707 of a 45 degree arc.
    return IsDirectionInForwardArc(direction) ? unit_.Forward() * unit_.MaxAccelerationMagnitudeMoS2() : FullBrake();
}

Vector3 TrackMovementMotor::CalculateAccelerationMoveInTargetDirection(float deltaTime) {
    const Vector3 direction = TargetDirection();
    if (IsDirectionInForwardArc(direction)) {
        RotateHullTowards(direction, deltaTime);
        return unit_.Forward() * unit_.MaxAccelerationMagnitudeMoS2();
    }
    if (IsDirectionInBackwardsArc()) {
        // While it still rolls forward, the pull to the rear acts as a brake and takes that limit.
        const bool stillRollsForward = Dot(Velocity, Body().Forward()) >= 0;
        // Facing away from the target brings the rear round to it.
        RotateHullTowards(-direction, deltaTime);
        return -Body().Forward() *
               (stillRollsForward ? unit_.MaxDecelerationMagnitudeMoS2() : unit_.MaxAccelerationMagnitudeMoS2());
    }
    // Between the arcs it comes to rest and turns meanwhile. With the default arcs a zero
    // direction ends up here too, which turns nothing and just halts.
    RotateHullTowards(direction, deltaTime);
    return IsMoving() ? CalculateAccelerationHaltVehicle(deltaTime) : Vector3();
}

bool TrackMovementMotor::IsDirectionInForwardArc(const Vector3& direction) const {
    return Dot(direction, Body().Forward()) > CosDeg(specification_.ForwardArcDeg);
}

bool TrackMovementMotor::IsDirectionInBackwardsArc() const {
    // With 45 degrees the limit is the cosine of 135, about -0.707; a target 170 degrees off gives
    // -0.985 and lies inside.
    return Dot(TargetDirection(), Body().Forward()) < CosDeg(180 - specification_.BackwardsArcDeg);
}

void TrackMovementMotor::RotateHullTowards(const Vector3& direction, float deltaTime) {
    if (direction == Vector3::Zero) return;
    const Quaternion target = Quaternion::LookRotation(direction, Body().Up());
    // At 90 degrees per second and a tick of 0.05 seconds, the hull turns by at most 4.5 degrees.
    SetRotation(RotateTowards(Rotation(), target, unit_.TurnSpeed() * deltaTime));
}

// The hull is turned into the slide because ApplyVelocity discards speed that runs across it.
Vector3 TrackMovementMotor::HandleCollision(const Vector3& position, const Engine::Collider& other, float deltaTime) {
    const Vector3 moved = UnitMovementMotor::HandleCollision(position, other, deltaTime);
    // Along the slide, with the end that is nearer.
    const Vector3 back = (position - moved).Normalized();
    RotateHullTowards(Dot(unit_.Forward(), back) < 0 ? -back : back, deltaTime);
    return moved;
}

// --- Hover

std::shared_ptr<UnitMovementMotor> HoverMovementMotorSpecification::CreateClientMovementMotor(
    Engine::RigidBody& rootObject, IUnit& unit) const {
    return std::make_shared<HoverMovementMotor>(rootObject, unit, *this, clientMasks);
}

std::shared_ptr<UnitMovementMotor> HoverMovementMotorSpecification::CreateServerMovementMotor(
    Engine::RigidBody& rootObject, IUnit& unit) const {
    return std::make_shared<ServerHoverMovementMotor>(rootObject, unit, *this);
}

Vector3 HoverMovementMotor::Thrust(const Vector3& direction) const {
    // Blends the two limits by course: with deceleration 12 and acceleration 6, the thrust is 6
    // along the course, 9 across it and 12 against it.
    const float agreement = Dot(Velocity.Normalized(), direction);
    return direction * Engine::Lerp(unit_.MaxDecelerationMagnitudeMoS2(), unit_.MaxAccelerationMagnitudeMoS2(),
                                    0.5f * agreement + 0.5f);
}

Vector3 HoverMovementMotor::CalculateAccelerationMoveToTargetPosition(float deltaTime) {
    RotateHullTowardsTargetPosition(deltaTime);
    const Vector3 stop = StoppingPoint();
    // Aims from the stopping point, not the position, so a sideways drift is corrected along with
    // the approach.
    return IsEnRoute(stop) ? Thrust((TargetPosition - stop).Normalized()) : FullBrake();
}

Vector3 HoverMovementMotor::CalculateAccelerationMoveInTargetDirection(float deltaTime) {
    const Vector3 direction = TargetDirection();
    // With 10 degrees the limit is about 0.985, so a direction 5 degrees off straight behind, at
    // 0.996, leaves the hull as it is.
    const bool isBehind = Dot(-Body().Forward(), direction) >= CosDeg(specification_.StraveBackwardsThresholdDeg);
    if (!isBehind) RotateHullTowardsTargetPosition(deltaTime);
    return Thrust(direction);
}

void HoverMovementMotor::RotateHullTowardsTargetPosition(float deltaTime) {
    const Vector3 direction = TargetDirection();
    if (direction == Vector3::Zero) return;
    const Quaternion target = Quaternion::LookRotation(direction, Body().Up());
    Body().SetRotation(RotateTowards(Body().Rotation(), target, unit_.TurnSpeed() * deltaTime));
}

// --- On the server

ServerTrackMovementMotor::ServerTrackMovementMotor(Engine::RigidBody& rootObject, IUnit& unit,
                                                   const TrackMovementMotorSpecification& specification)
    : TrackMovementMotor(rootObject, unit, specification, serverMasks) {}

ServerHoverMovementMotor::ServerHoverMovementMotor(Engine::RigidBody& rootObject, IUnit& unit,
                                                   const HoverMovementMotorSpecification& specification)
    : HoverMovementMotor(rootObject, unit, specification, serverMasks) {}

void ServerHoverMovementMotor::Update(uint32_t currentServerTick, float deltaTime) {
    HoverMovementMotor::Update(currentServerTick, deltaTime);
    const bool isThere = Distance(TargetPosition, Position()) < TargetThreshold;
    // Runs again in later ticks at rest, but SetState raises its event just on a change.
    if (isThere && !IsMoving() && !NextWaypoint()) StopMovement();
}

}  // namespace Vornholt::Game::Core
