/*
 * Moves a unit's body towards the goal of its movement command. Attach builds the physics
 * components from the specification and has to run before the first step, because it also sums the
 * deceleration curve. Each step first clears the reported velocities, then lets a movement force
 * take the tick, and drives by command only if there is none. Driving picks the leading end, turns
 * the hull, updates State through GatherSpeed, Brake and SlowDownInTurn, and hands the
 * displacement to Move. State and lastMovementDirection_ carry speed and course from one tick to
 * the next.
 */
#include "game/core/motors/hull_motor.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/scene_object.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/core/common_statics.h"
#include "game/core/map_service.h"
#include "game/core/motors/motor_links.h"
#include "game/core/motors/movement_force.h"
#include "game/core/objects/i_unit.h"

namespace Vornholt::Game::Core {

using Common::MovementDirection;
using Common::MovementState;
using Common::TargetingType;

namespace {

// GatherSpeed finishes the command at this distance; the hull need not hit the goal exactly.
constexpr float goalDistance = 0.5f;  // metres
/// How many times per second a turn would take away the speed that is too much.
constexpr float turnBrake = 25;
/// How many points of the deceleration curve the estimate of the braking distance takes.
constexpr int decelerationSamples = 10;

// The part of a phase that one tick covers: 0.1 of 2 seconds is 0.05. A duration of zero completes
// the phase in a single tick and avoids the division.
float ShareOf(float seconds, float duration) { return duration > 0 ? seconds / duration : 1; }

/// A new one in place of what the model or an earlier motor has left.
template <class T>
T* Renew(SceneObject& object) {
    // Destroyed at once, before the new component of the same type is added.
    if (T* old = object.GetComponent<T>()) Engine::DestroyNow(old);
    return object.AddComponent<T>();
}

}  // namespace

// Refers to the link instead of copying it; Simulate does nothing once that reference tests false.
HullMotor::HullMotor(const TankMovementSpecificationLink& link, IUnit& unit, IMapService& mapService,
                     Locomotion locomotion)
    : IMovementMotor(unit, Common::TargetingSystem::Movement, mapService),
      unit_(unit),
      specification_(&link),
      locomotion_(locomotion) {}

// Flying makes the body kinematic, keeps the height in the direction to the goal and moves the
// unit along its nose instead of straight at the goal.
AtlasDroneMovementMotor::AtlasDroneMovementMotor(const AtlasDroneMovementSpecificationLink& link, IUnit& unit,
                                                 IMapService& mapService)
    : HullMotor(link, unit, mapService, Locomotion::Flies) {}

// --- What belongs to the unit's object

void HullMotor::Attach() {
    const TankMovementSpecificationLink& settings = *specification_;
    SceneObject& object = *unit_.UnitObject();
    if (settings.UseCharacterController) {
        auto* controller = Renew<Engine::CharacterController>(object);
        controller->SetSlopeLimit(settings.SlopeLimit);
        controller->SetStepOffset(settings.StepOffset);
        controller->SetSkinWidth(settings.SkinWidth);
        controller->SetCenter(settings.Center);
        controller->SetRadius(settings.Radius);
        controller->SetHeight(settings.Height);
        controller->SetDetectCollisions(false);
        characterController_ = controller;
    }

    auto* body = Renew<Engine::RigidBody>(object);
    body->IsKinematic = settings.IsKinematic || locomotion_ == Locomotion::Flies;
    body->UseGravity = settings.UseGravity;
    if (locomotion_ == Locomotion::Drives) {
        body->Drag = settings.Drag;
        body->Constraints = 0x74;  // it neither falls nor topples
    }
    rigidbody_ = body;

    // Starts from zero so that attaching again does not add to the old sum. The samples lie at 0,
    // 0.1 and so on up to 0.9; RemainingDecelerationDistance divides by their number, which makes
    // the sum an average.
    decelerationDistance_ = 0;
    for (int i = 0; i < decelerationSamples; ++i) {
        decelerationDistance_ += settings.DecelerationCurve.Evaluate(float(i) / decelerationSamples);
    }

    if (auto* old = object.GetComponent<Engine::NavigationObstacle>()) Engine::DestroyNow(old);
    // Cleared before the early return, so that no reference to the destroyed obstacle stays
    // behind.
    navMeshObstacle_ = nullptr;
    if (!settings.EnableNavmeshCarving || !characterController_) return;
    auto* obstacle = object.AddComponent<Engine::NavigationObstacle>();
    obstacle->SetEnabled(false);  // the first step switches it on
    obstacle->Radius = settings.Radius;
    obstacle->Height = settings.Height;
    obstacle->Center = settings.Center;
    navMeshObstacle_ = obstacle;
}

void HullMotor::Detach() {
    Engine::Destroy(navMeshObstacle_.Get());
    Engine::Destroy(characterController_.Get());
    Engine::Destroy(rigidbody_.Get());
}

// Null when the specification does not use a character controller.
Engine::Collider* HullMotor::MovementCollider() const { return characterController_.Get(); }

bool HullMotor::IgnoreUnitCollisions() const {
    // Without a controller there is nothing that could bump into units, so this counts as ignoring
    // them.
    return !characterController_ || characterController_->Object()->Layer() == CommonStatics::GhostUnitLayer;
}

void HullMotor::SetIgnoreUnitCollisions(bool ignore) {
    if (!characterController_) return;
    SceneObject& object = *characterController_->Object();
    const int layer = ignore ? CommonStatics::GhostUnitLayer : CommonStatics::UnitLayer;
    if (object.Layer() != layer) object.SetLayer(layer);
    // A unit that others can pass through does not block the navigation mesh either.
    if (navMeshObstacle_) navMeshObstacle_->SetEnabled(!ignore);
}

// --- What others ask

MotorCommandPtr HullMotor::NewCommand(TargetingType type) const {
    MotorCommandPtr command = IMovementMotor::NewCommand(type);
    // States outright what ExactStop() also assumes for a command without movement options, so
    // callers can change single options.
    command->Movement = MotorCommand::MovementOptions{.ExactStop = true};
    return command;
}

float HullMotor::NormVelocityMagnitude() const {
    // A share of the present drive speed, 3 of 6 giving 0.5. The check below keeps a unit without
    // drive speed from dividing by zero.
    const float driveSpeed = unit_.DriveSpeed();
    return driveSpeed > 0 ? State.CurrentVelocity / driveSpeed : 0;
}

// Asks for an open command and not for speed: a hull that is still coasting to a stop answers
// false.
bool HullMotor::IsMoving() const { return Command().TargetingType != TargetingType::None && !Finished(); }

Vector3 HullMotor::MovementTargetDirection() const { return Finished() ? Vector3() : FindGoal(true).Direction; }

float HullMotor::MovementTargetDistance() const { return Finished() ? 0 : FindGoal(true).Distance; }

Vector3 HullMotor::CurrentMovementDirection() const {
    if (State.MovementDirection == MovementDirection::None) return {};
    return IsMovingForward() ? unit_.Forward() : -unit_.Forward();
}

// The target object is passed in either case; a point or a direction is added only when the
// command is of that type.
MovementHelper::DirectionAndDistance HullMotor::FindGoal(bool flat) const {
    const MotorCommand& command = Command();
    MovementTarget target{TargetObject().get(), command.TargetUnitPoint};
    if (command.TargetingType == TargetingType::Point) target.Position = command.TargetPoint;
    if (command.TargetingType == TargetingType::Direction) target.Direction = command.TargetDirection;
    auto course = MovementHelper::GetNormalizedDirectionAndDistance(unit_.Position(), target, flat);
    // Some skeleton points answer a direction with height, which would tip the hull over.
    if (flat && course.Direction.Y != 0)
        course.Direction = Vector3(course.Direction.X, 0, course.Direction.Z).Normalized();
    return course;
}

bool HullMotor::ExactStop() const { return !Command().Movement || Command().Movement->ExactStop; }

bool HullMotor::OnlyForward() const { return Command().Movement && Command().Movement->OnlyForward; }

// Blends two settings by the speed share: 60 at standstill and 20 at full speed give 40 at a share
// of 0.5.
float HullMotor::AtPresentSpeed(float standstill, float fullSpeed) const {
    return standstill + (fullSpeed - standstill) * State.AccelerationState;
}

float HullMotor::MaxBackwardAngle() const {
    return AtPresentSpeed(specification_->MaxBackwardAngle, specification_->MaxBackwardAngleFullSpeed);
}

float HullMotor::RemainingDecelerationDistance() const {
    // At full share, with samples adding up to 5, a drive speed of 10 and a duration of 2 seconds,
    // this is 1 * 5 * 10 * 2 / 10 = 10.
    return State.AccelerationState * decelerationDistance_ * unit_.DriveSpeed() *
           specification_->DecelerationDurationS / decelerationSamples;
}

// --- The step

void HullMotor::SimulateNextTick(uint32_t currentTick) { Simulate(currentTick, mapService_.SecondsPerTick()); }

// The order decides what wins: anchored or unmoveable stops even forces, while an immobilized unit
// can still be pushed and merely does not drive. The velocities are cleared first, so an early
// return leaves them at zero.
void HullMotor::Simulate(uint32_t tick, float seconds) {
    if (!specification_) return;  // the model is gone
    ReplaceDeadController();
    velocity_ = {};
    angularVelocity_ = {};
    SetIgnoreUnitCollisions(unit_.IgnoreUnitCollisions());
    if (unit_.Anchored() || unit_.Unmoveable()) {
        // Otherwise State is kept, and the unit goes on with its former speed share once it is
        // free.
        if (CurrentCommand() && Command().TargetingType == TargetingType::None) State = {};
        return;
    }
    if (ApplyForce(tick, seconds) || unit_.Immobilized()) return;
    Drive(seconds);
}

bool HullMotor::ApplyForce(uint32_t tick, float seconds) {
    const std::shared_ptr<MovementForce> force = unit_.MovementForce();
    // The completion tick is exclusive here: a force completed at tick 50 no longer acts when the
    // step for tick 50 begins.
    if (!force || (force->CompletionTick && *force->CompletionTick <= tick)) return false;

    // One that is new here has perhaps begun some ticks ago: it is caught up with, once.
    const bool isNew = force != lastMovementForce_;
    lastMovementForce_ = force;
    // A force that started at tick 100 and is first seen at 103 runs for 100, 101, 102 and 103
    // now, and from then on for one tick per step.
    const uint64_t first = isNew ? force->StartTick : tick;  // 64 bits: the loop ends also at the last tick there is
    if (first < force->StartTick || first > tick) return false;
    for (uint64_t t = first; t <= tick && t <= force->CompletionTick.value_or(tick); ++t) {
        // Ticks caught up with last a full tick; the present one lasts as long as the caller says.
        const bool reached = ApplyForceTick(*force, t == tick ? seconds : mapService_.SecondsPerTick());
        // Written to the force shared with the unit. It ends this loop and makes later steps skip
        // the force; a completion tick that was set beforehand is kept.
        if (reached && !force->CompletionTick) force->CompletionTick = uint32_t(t);
    }
    return true;
}

bool HullMotor::ApplyForceTick(const MovementForce& force, float seconds) {
    Quaternion turn;
    Vector3 displacement;
    bool reached = false;
    switch (force.ForceType) {
        case Common::MovementForceType::None:
            reached = true;
            break;
        case Common::MovementForceType::Rotation: {
            const Quaternion rest = force.MovementForceTargetRotation.value() * unit_.Rotation().Inverse();
            const float angle = rest.Angle();
            // The share of the remaining turn: 90 degrees per second for 0.1 seconds out of 45
            // gives 0.2. A rotation does not report that it is reached, so it holds the unit until
            // its completion tick.
            turn = Nlerp({}, rest, angle == 0 ? 1 : seconds * force.RotationSpeed / angle);
            break;
        }
        case Common::MovementForceType::Direction:
            // The target serves as a direction here and is not normalized, so its length scales
            // the speed.
            displacement = force.MovementForceTarget.value() * force.MovementSpeed * seconds;
            break;
        case Common::MovementForceType::Position: {
            const Vector3 rest = force.MovementForceTarget.value() - unit_.Position();
            displacement = rest.Normalized() * force.MovementSpeed * seconds;
            // Compares squares, which needs no root. If 0.3 is left and the step would be 0.5, the
            // unit moves 0.3 and does not overshoot.
            reached = rest.SqrMagnitude() <= displacement.SqrMagnitude();
            if (reached) displacement = rest;
            break;
        }
        default:
            break;
    }

    const bool passesThroughUnits = IgnoreUnitCollisions();
    // Lifted just for this move; the former setting is put back below, so the force leaves no
    // trace in the layer.
    if (!force.CollidesWithUnits && !passesThroughUnits) SetIgnoreUnitCollisions(true);
    if (!(turn == Quaternion::Identity)) unit_.SetRotation(turn * unit_.Rotation());
    // Gravity for a whole second: whoever is thrown comes down at once.
    if (!(displacement == Vector3::Zero)) Move(displacement, Engine::Physics::Gravity, force.CollidesWithTerrain);
    if (IgnoreUnitCollisions() != passesThroughUnits) SetIgnoreUnitCollisions(passesThroughUnits);
    return reached;
}

void HullMotor::Drive(float seconds) {
    MovementHelper::DirectionAndDistance goal;
    if (!Finished()) {
        goal = FindGoal(locomotion_ == Locomotion::Drives);
        // The range shortens the way: 12 to the target with a range of 10 leaves 2 to drive, and
        // inside the range it is 0.
        if (Command().Range) goal.Distance = std::max(0.f, goal.Distance - *Command().Range);
    } else if (State.AccelerationState > 0) {
        // The command is finished but there is speed left: the hull brakes along its last course
        // instead of stopping dead.
        State.MovementState = MovementState::Decelerating;
        goal.Direction = lastMovementDirection_;
    }
    // An open command without a direction has nowhere to go and is finished. Any speed left is
    // braked away from the next tick on.
    if (goal.Direction == Vector3::Zero) {
        if (!Finished()) FinishCommand();
        return;
    }

    const Vector3 forward = unit_.Forward();
    // With a backward angle of 60 the hull reverses towards goals more than 120 degrees off its
    // front.
    const bool backward =
        !OnlyForward() && MovementHelper::GetYRotation(forward, goal.Direction) > 180 - MaxBackwardAngle();
    const MovementDirection wanted = backward ? MovementDirection::Backward : MovementDirection::Forward;
    // Before the other end can lead, the hull comes to a stop.
    const bool reverses = State.MovementDirection != wanted && State.MovementDirection != MovementDirection::None &&
                          State.AccelerationState > 0;
    if (reverses) State.MovementState = MovementState::Decelerating;

    // This is the angle before the turn, which SlowDownInTurn needs to judge how sharp the turn
    // is.
    const float angle = Turn(backward ? -forward : forward, goal.Direction, seconds);
    // While the hull reverses, its old direction stays in State until Brake has taken the speed
    // away; changing it earlier would flip the motion at full speed.
    if (!Finished() && !reverses) {
        State.MovementDirection = wanted;
        GatherSpeed(goal.Distance, seconds);
    }
    // Comes after GatherSpeed, so braking that was decided there takes effect in the same tick.
    if (State.MovementState == MovementState::Decelerating) Brake(seconds);
    SlowDownInTurn(angle, reverses, seconds);

    // A hull that is about to reverse still rolls the old way, away from the goal.
    const Vector3 direction = reverses ? -goal.Direction : goal.Direction;
    Vector3 course = direction;
    if (locomotion_ == Locomotion::Flies) {
        const bool leadsBackward = State.MovementDirection == MovementDirection::Backward;
        course = leadsBackward ? -unit_.Forward() : unit_.Forward();
    }
    // The displacement of this tick and not a speed per second: 10 for 0.1 seconds is 1.
    velocity_ = course * (State.CurrentVelocity * seconds);
    // Cleared at standstill, so the coasting branch above finds no direction and the step ends
    // early.
    lastMovementDirection_ = velocity_ == Vector3::Zero ? Vector3() : direction;
    Move(velocity_ * MovementMultiplier(), Engine::Physics::Gravity * seconds);
}

float HullMotor::Turn(const Vector3& leadingEnd, const Vector3& direction, float seconds) {
    const Quaternion rest = MovementHelper::GetDeltaQuaternion(leadingEnd, direction);
    const float angle = rest.Angle();
    // The part of the remaining angle that this tick covers: 180 degrees per second over 0.05
    // seconds are 9, which is 0.1 of 90. At angle zero the division is avoided.
    const float share = angle == 0 ? 1 : unit_.TurnSpeed() * seconds / angle;
    angularVelocity_ = Nlerp({}, rest, share * MovementMultiplier());
    unit_.SetRotation(angularVelocity_ * unit_.Rotation());
    return angle;
}

void HullMotor::GatherSpeed(float distance, float seconds) {
    // Braking is called off when the goal lies beyond the braking distance again, for instance
    // after a new command.
    if (State.MovementState == MovementState::Decelerating && distance > RemainingDecelerationDistance()) {
        State.MovementState = MovementState::Accelerating;
    }
    // A start from standstill skips the checks for braking and arrival, so even a goal close by
    // gets one tick of motion before it is finished.
    if (State.MovementState == MovementState::Idle) {
        State.AccelerationState = 0;
        State.MovementState = MovementState::Accelerating;
    } else {
        if (ExactStop() && distance <= RemainingDecelerationDistance()) {
            State.MovementState = MovementState::Decelerating;
        }
        // Leaves State alone: the speed still there is braked by the coasting branch of Drive in
        // the ticks that follow.
        if (distance <= goalDistance) FinishCommand();
    }

    if (State.MovementState == MovementState::Accelerating) {
        const float gained = ShareOf(seconds, specification_->AccelerationDurationS);
        // The share runs from 0 to 1 and is also the place on the acceleration curve; at exactly 1
        // the phase ends and the drive speed applies directly.
        State.AccelerationState = std::clamp(State.AccelerationState + gained, 0.f, 1.f);
        if (State.AccelerationState == 1) State.MovementState = MovementState::Driving;
        State.CurrentVelocity =
            specification_->AccelerationCurve.Evaluate(State.AccelerationState) * unit_.DriveSpeed();
    }
    // The speed of this moment: what speeds the unit up or slows it down acts at once.
    if (State.MovementState == MovementState::Driving) State.CurrentVelocity = unit_.DriveSpeed();
}

void HullMotor::Brake(float seconds) {
    const float lost = ShareOf(seconds, specification_->DecelerationDurationS);
    State.AccelerationState = std::clamp(State.AccelerationState - lost, 0.f, 1.f);
    if (State.AccelerationState == 0) {
        // Clears the whole state, direction included, so the next start may lead with either end.
        State = {};
    } else {
        // The curve runs over the part already braked: a share of 0.75 is read at 0.25.
        const float braked = specification_->DecelerationCurve.Evaluate(1 - State.AccelerationState);
        State.CurrentVelocity = braked * unit_.DriveSpeed();
    }
}

void HullMotor::SlowDownInTurn(float angle, bool reverses, float seconds) {
    const TankMovementSpecificationLink& settings = *specification_;
    const bool backward = State.MovementDirection == MovementDirection::Backward;
    const float widest =
        backward ? MaxBackwardAngle() : AtPresentSpeed(settings.MaxForwardAngle, settings.MaxForwardAngleFullSpeed);
    // How much of the widest allowed angle the turn takes up, capped at 1. A widest angle of zero
    // counts as no turn and avoids the division.
    const float share = widest == 0 ? 0 : std::clamp(angle / widest, 0.f, 1.f);
    const float kept = backward ? AtPresentSpeed(settings.BackwardAngleSpeedMultiplierCurve.Evaluate(share),
                                                 settings.BackwardAngleSpeedMultiplierCurveFullSpeed.Evaluate(share))
                                : AtPresentSpeed(settings.ForwardAngleSpeedMultiplierCurve.Evaluate(share),
                                                 settings.ForwardAngleSpeedMultiplierCurveFullSpeed.Evaluate(share));
    float& velocity = State.CurrentVelocity;
    // Takes away a part of the excess each tick. At speed 10, with 0.6 kept and a tick of 0.02
    // seconds, it is 0.4 * 10 * 0.02 * 25 = 2, leaving 8. The clamp keeps the speed from turning
    // negative.
    velocity -= std::clamp((1 - kept) * velocity * seconds * turnBrake, 0.f, std::max(velocity, 0.f));
    if (kept >= 1 || reverses || Finished()) return;

    const float driveSpeed = unit_.DriveSpeed();
    // Brings the share in line with the slowed speed, 8 of 10 giving 0.8, so that the hull speeds
    // up again from there.
    State.AccelerationState = driveSpeed > 0 ? std::clamp(velocity / driveSpeed, 0.f, 1.f) : 1;
    // In the Driving state GatherSpeed would set the full drive speed again in the next tick and
    // undo the loss.
    if (State.AccelerationState < 1) State.MovementState = MovementState::Accelerating;
}

// Gravity is added as a displacement, so callers scale it themselves. It acts only through the
// controller; setting the position directly ignores it along with collisions.
void HullMotor::Move(const Vector3& displacement, const Vector3& gravity, bool collides) {
    if (collides && characterController_ && characterController_->Enabled()) {
        characterController_->Move(displacement + gravity);
    } else {
        unit_.SetPosition(unit_.Position() + displacement);
    }
}

}  // namespace Vornholt::Game::Core
