/*
 * Moves a unit by simple Newtonian steps, under orders given by calls or by messages. An order
 * stores its data and sets the state; Update lets that state choose an acceleration, integrates
 * velocity and position, has the result constrained, and finally moves on to the next waypoint or
 * goes idle. Derived motors supply the acceleration toward a target and may change how velocity is
 * applied. The steps share velocity, target, path and state, so their order matters: forced orders
 * act before the integration, waypoints after it.
 */
#include "game/core/physics_motors/unit_movement_motor.h"

#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/debug_draw.h"
#include "game/core/common_statics.h"
#include "game/core/objects/i_unit.h"
#include "protocol/match/server_to_client/movement.h"

namespace Vornholt::Game::Core {

UnitMovementMotor::UnitMovementMotor(Engine::RigidBody& rootObject, IUnit& unit,
                                     const IUnitMovementMotorSpecification& specification, LayerMasks masks)
    : unit_(unit), rootObject_(&rootObject), specification_(specification), masks_(masks) {}

// --- Orders

void UnitMovementMotor::SetState(MotorState state) {
    if (std::exchange(state_, state) != state) MotorStateChanged.Raise(state);
}

void UnitMovementMotor::MoveToTargetPosition(const Vector3& targetPosition, float targetThreshold,
                                             bool allowReverseDriving) {
    MoveToTargetPosition(targetPosition, {}, targetThreshold, allowReverseDriving);
}

// The path holds what comes after the target: for target A and path B, C the motor drives to A,
// then B, then C, and stops.
void UnitMovementMotor::MoveToTargetPosition(const Vector3& targetPosition, const std::vector<Vector3>& path,
                                             float targetThreshold, bool allowReverseDriving) {
    SetState(MotorState::MoveToTargetPosition);
    TargetPosition = targetPosition.Flat();
    path_ = path;
    // Arrival is judged by the distance to a body kept at height zero, so a waypoint's height
    // would falsify it.
    for (Vector3& waypoint : path_) waypoint.Y = 0;
    TargetThreshold = targetThreshold;
    AllowReverseDriving = allowReverseDriving;
    // A leftover fixed direction would take precedence in TargetDirection.
    fixedTargetDirection_.reset();
}

void UnitMovementMotor::MoveInTargetDirection(const Vector3& targetDirection) {
    path_.clear();
    // A zero direction is an order to stop; the velocity is then braked away in the idle state.
    const bool stops = targetDirection == Vector3::Zero;
    fixedTargetDirection_ = stops ? Vector3::Zero : targetDirection;
    SetState(stops ? MotorState::Idle : MotorState::MoveInTargetDirection);
}

// Leaves the velocity alone, so the unit still rolls out under the idle state's braking.
void UnitMovementMotor::StopMovement() {
    path_.clear();
    Acceleration = {};
    SetState(MotorState::Idle);
}

void UnitMovementMotor::ForcedMovement(ForcedMovementOrder order) {
    SetState(MotorState::ForcedMovement);
    forcedMovement_ = std::move(order);
}

void UnitMovementMotor::ForcedRotation(const ForcedRotationOrder& order) {
    SetState(MotorState::ForcedRotation);
    forcedRotation_ = order;
}

// --- What others ask

SceneObject& UnitMovementMotor::Body() const { return *rootObject_->Object(); }
Vector3 UnitMovementMotor::Position() const { return unit_.Position(); }
void UnitMovementMotor::SetPosition(const Vector3& position) { unit_.SetPosition(position); }
Quaternion UnitMovementMotor::Rotation() const { return unit_.Rotation(); }
void UnitMovementMotor::SetRotation(const Quaternion& rotation) { unit_.SetRotation(rotation); }

std::optional<Vector3> UnitMovementMotor::NextWaypoint() const {
    if (path_.empty()) return {};
    return path_.front();
}

Vector3 UnitMovementMotor::TargetDirection() const {
    if (fixedTargetDirection_) return *fixedTargetDirection_;
    const bool isThere = Distance(TargetPosition, Position()) < TargetThreshold;
    // Within the threshold the next waypoint takes over; with none left there is no direction and
    // the result is zero.
    if (isThere && path_.empty()) return {};
    return ((isThere ? path_.front() : TargetPosition) - Position()).Normalized();
}

// A forced movement carries an immobilized unit along; being anchored stops even that.
bool UnitMovementMotor::IsImmobilized() const { return !IsForcedMovement() && unit_.Immobilized(); }
bool UnitMovementMotor::IsAnchored() const { return unit_.Anchored(); }

bool UnitMovementMotor::IsMoving() const {
    return Velocity.Magnitude() >= CommonStatics::IsMovingVelocityMagnitudeMeterPerSec;
}

bool UnitMovementMotor::IsMovingForward() const { return Dot(Velocity, Body().Forward()) > 0; }

// Can exceed 1 in a forced movement, which the drive speed does not cap.
float UnitMovementMotor::NormVelocityMagnitude() const {
    const float driveSpeed = unit_.DriveSpeed();
    return driveSpeed > 0 ? Velocity.Magnitude() / driveSpeed : 0;
}

// Gives the cosine between velocity and acceleration, not a size: 1 when speeding up straight
// ahead, -1 when braking, 0 once the drive speed caps the velocity.
float UnitMovementMotor::NormAccelerationMagnitude() const {
    return hasMaxVelocity_ ? 0 : Dot(Velocity.Normalized(), Acceleration.Normalized());
}

float UnitMovementMotor::TurnSpeedDegreePerSecond() const { return unit_.TurnSpeed(); }

bool UnitMovementMotor::IsAtPosition(const Vector3& position) const {
    return Distance(Body().Position(), position) < TargetThreshold;
}

// --- The tick

void UnitMovementMotor::Update(uint32_t currentServerTick, float deltaTime) {
    if (!rootObject_) return;  // the model is gone
    // State and target are kept, so a unit on its way drives on when it is free again.
    if (!unit_.IsAlive() || IsImmobilized() || IsAnchored()) {
        Velocity = {};
        return;
    }
    UpdateForcedMovement(currentServerTick);
    UpdateForcedRotation(currentServerTick);
    UpdateNewtonWithConstraints(deltaTime);
    CheckForForcedMovementCollisions(deltaTime);
    UpdateMovementState();
}

void UnitMovementMotor::UpdateForcedMovement(uint32_t tick) {
    if (state_ != MotorState::ForcedMovement) return;
    Velocity = forcedMovement_.Velocity;
    const Vector3 direction = Velocity.Normalized();
    if (forcedMovement_.AdjustRotation && !(direction == Vector3::Zero)) {
        SetRotation(Quaternion::LookRotation(direction));
    }
    // Ending here leaves the forced velocity in place, but the state is idle by the time of the
    // integration, so this very tick already brakes.
    if (tick >= forcedMovement_.CompletionTick) StopMovement();
}

void UnitMovementMotor::UpdateForcedRotation(uint32_t tick) {
    if (state_ != MotorState::ForcedRotation) return;
    const auto& [start, completion, from, to] = forcedRotation_;
    // Ticks wrap, so their differences are taken as signed numbers.
    const float gone = float(int32_t(tick - start)), whole = float(int32_t(completion - start));
    // Equal start and completion ticks would divide by zero, so such a turn is complete as soon as
    // it starts. From tick 100 to 120, tick 105 gives a quarter.
    SetRotation(Slerp(from, to, whole == 0 ? float(gone >= 0) : gone / whole));
    if (tick >= completion) StopMovement();
}

void UnitMovementMotor::UpdateNewtonWithConstraints(float deltaTime) {
    // Asked again because a forced movement may have ended since Update asked, and an immobilized
    // unit loses its exemption with it.
    if (IsImmobilized() || IsAnchored()) Velocity = {};
    if (state_ != MotorState::ForcedMovement) Velocity *= specification_.DampingFactorPerTick();
    if (Engine::Collider* collider = MovementCollider()) collider->SetEnabled(!unit_.IgnoreUnitCollisions());

    const Vector3 startPosition = Position();
    const Quaternion startRotation = Rotation();
    Acceleration = CalculateAcceleration(deltaTime);
    // The new velocity already moves the unit in this tick, so a halt that cancels it leaves the
    // unit where it is.
    Velocity += Acceleration * deltaTime;
    SetPosition(ApplyVelocity(deltaTime, Velocity));
    if (!ResolveConstraints(deltaTime)) {
        // An overlap that could not be resolved cancels the move, and the next tick starts at rest
        // from the old place.
        Body().SetPlacement(startPosition, startRotation);
        Velocity = {};
        AngularVelocity = {};
        return;
    }
    const Vector3 actual = (Position() - startPosition) / deltaTime;
    if (Velocity.SqrMagnitude() < actual.SqrMagnitude()) Velocity = actual.Normalized() * Velocity.Magnitude();
    AngularVelocity = Slerp({}, Rotation() * startRotation.Inverse(), 1 / deltaTime);
}

// Stores the velocity, capped, but just returns the new position for the caller to set. At a drive
// speed of 8, (6, 0, 8) with its length of 10 becomes (4.8, 0, 6.4).
Vector3 UnitMovementMotor::ApplyVelocity(float deltaTime, const Vector3& velocity) {
    Velocity = velocity;
    hasMaxVelocity_ = state_ != MotorState::ForcedMovement && Velocity.Magnitude() > unit_.DriveSpeed();
    if (hasMaxVelocity_) Velocity = Velocity.Normalized() * unit_.DriveSpeed();
    return Body().Position() + Velocity * deltaTime;
}

void UnitMovementMotor::UpdateMovementState() {
    if (state_ != MotorState::MoveToTargetPosition || !IsAtPosition(TargetPosition)) return;
    if (path_.empty()) {
        StopMovement();
    } else {
        // Copied because the call takes references and overwrites path_.
        const std::vector<Vector3> path = path_;
        MoveToTargetPosition(path.front(), {path.begin() + 1, path.end()}, TargetThreshold, AllowReverseDriving);
    }
}

// --- Accelerations

Vector3 UnitMovementMotor::CalculateAcceleration(float deltaTime) {
    switch (state_) {
        case MotorState::Idle:
            return CalculateAccelerationHaltVehicle(deltaTime);
        case MotorState::MoveToTargetPosition:
            return CalculateAccelerationMoveToTargetPosition(deltaTime);
        case MotorState::MoveInTargetDirection:
            // A point 5 metres ahead, renewed with each call, stands in for the direction, so
            // derived motors need just the one method. Off the mesh, the nearest ground replaces
            // it.
            TargetPosition = FindNearestGround(Position() + TargetDirection() * 5);
            return CalculateAccelerationMoveToTargetPosition(deltaTime);
        default:
            return {};
    }
}

Vector3 UnitMovementMotor::CalculateAccelerationHaltVehicle(float deltaTime) const {
    // A speed below one tick of full braking is cancelled exactly, or it would swing to the other
    // side: at 0.2 metres per second, a limit of 10 and 0.05 seconds, braking could take 0.5, so
    // -4 is used instead of -10.
    const bool comesToRest = Velocity.Magnitude() < unit_.MaxDecelerationMagnitudeMoS2() * deltaTime;
    return comesToRest ? -Velocity / deltaTime : FullBrake();
}

Vector3 UnitMovementMotor::FullBrake() const { return -Velocity.Normalized() * unit_.MaxDecelerationMagnitudeMoS2(); }

Vector3 UnitMovementMotor::StoppingPoint() const {
    // At 10 metres per second and a deceleration of 5 it takes 2 seconds, and 20 less 10 gives a
    // stopping distance of 10 metres.
    const float seconds = Velocity.Magnitude() / unit_.MaxDecelerationMagnitudeMoS2();
    const Vector3 point = Position() + Velocity * seconds + FullBrake() * (0.5f * seconds * seconds);
    Engine::DebugDraw::Line(Position(), point, {1, 0, 0}, 2);
    return point;
}

bool UnitMovementMotor::IsEnRoute(const Vector3& stoppingPoint) const {
    // Measured to the next waypoint if there is one, so the motor need not brake for a corner on
    // the way. Needing 10 metres to stop, it goes on with 12 left and brakes with 10.
    const Vector3 goal = NextWaypoint().value_or(TargetPosition);
    return Distance(stoppingPoint, Position()) < Distance(goal, Position());
}

// --- Messages

namespace {
template <class Message>
Message NewMessage(const IUnit& unit, uint32_t serverTick) {
    Message message;
    message.InstanceId = unit.InstanceId();
    message.ServerTick = serverTick;
    return message;
}
}  // namespace

Messages::UnitMoveToPosition UnitMovementMotor::StateToUnitMoveToPosition(uint32_t serverTick) const {
    auto message = NewMessage<Messages::UnitMoveToPosition>(unit_, serverTick);
    message.Position = TargetPosition;
    // Just one waypoint goes along, not the rest of the path.
    message.NextWaypoint = NextWaypoint();
    message.TargetThreshold = TargetThreshold;
    return message;
}

Messages::UnitMoveInDirection UnitMovementMotor::StateToUnitMoveInDirection(uint32_t serverTick) const {
    auto message = NewMessage<Messages::UnitMoveInDirection>(unit_, serverTick);
    message.Direction = TargetDirection();
    return message;
}

Messages::UnitStopMovement UnitMovementMotor::StateToUnitStopMovement(uint32_t serverTick) const {
    return NewMessage<Messages::UnitStopMovement>(unit_, serverTick);
}

Messages::UnitForcedMovement UnitMovementMotor::StateToUnitForcedMovement(uint32_t serverTick) const {
    auto message = NewMessage<Messages::UnitForcedMovement>(unit_, serverTick);
    // The present place is sent too, so that the receiver can start from it.
    message.Position = Position();
    message.Rotation = Rotation();
    message.StartTick = forcedMovement_.StartTick;
    message.CompletionTick = forcedMovement_.CompletionTick;
    message.Velocity = forcedMovement_.Velocity;
    message.AdjustRotation = forcedMovement_.AdjustRotation;
    return message;
}

Messages::UnitForcedRotation UnitMovementMotor::StateToUnitForcedRotation(uint32_t serverTick) const {
    auto message = NewMessage<Messages::UnitForcedRotation>(unit_, serverTick);
    message.StartTick = forcedRotation_.StartTick;
    message.CompletionTick = forcedRotation_.CompletionTick;
    message.StartRotation = forcedRotation_.StartRotation;
    message.TargetRotation = forcedRotation_.TargetRotation;
    return message;
}

void UnitMovementMotor::UpdateState(const Messages::UnitForcedMovement& package, bool updateTransform) {
    SetState(MotorState::ForcedMovement);
    if (updateTransform) SetPosition(package.Position);
    SetRotation(package.Rotation);
    forcedMovement_.StartTick = package.StartTick;
    forcedMovement_.CompletionTick = package.CompletionTick;
    forcedMovement_.Velocity = package.Velocity;
    forcedMovement_.AdjustRotation = package.AdjustRotation;
}

void UnitMovementMotor::UpdateState(const Messages::UnitForcedRotation& package) {
    ForcedRotation({package.StartTick, package.CompletionTick, package.StartRotation, package.TargetRotation});
}

}  // namespace Vornholt::Game::Core
