/*
 * Turns a weapon towards the target of the current command and reports when it may fire. Each tick
 * replaces a dead controller first and then runs the Simulate of the concrete motor. Both motors
 * drop a command that is overdue or has lost its target, compare the remaining angle with what can
 * be turned in this tick, and end in FireIfInRange. The deadline in stopTargetingTick_ is set when
 * the controller disconnects and cleared when the target changes.
 */
#include "game/core/motors/aiming_motor.h"

#include <cmath>
#include <limits>

#include "engine/core/scene_object.h"
#include "game/core/common_statics.h"
#include "game/core/map_service.h"
#include "game/core/models/model_components.h"
#include "game/core/motors/animation_overwriter.h"
#include "game/core/motors/movement_helper.h"
#include "game/core/objects/i_unit.h"

namespace Vornholt::Game::Core {

using Common::TargetingType;

AimingMotor::AimingMotor(Common::TargetingSystem system, IUnit& source, IMapService& mapService)
    : UnitTargetingMotor(source, system, mapService),
      source_(source),
      newCommandEndsDeadline_(OnTargetChanged.Subscribe([this](UnitTargetingMotor&) { stopTargetingTick_ = 0; })) {}

void AimingMotor::SimulateNextTick(uint32_t currentTick) {
    ReplaceDeadController();
    Simulate(currentTick, mapService_.SecondsPerTick());
}

// From 350 to 10 the plain difference is -340, and one added turn makes it 20, the short way
// round. A difference of exactly -180 becomes 180. The angles must be finite for the loops to end.
float AimingMotor::GetDeltaYRotation(float rotationEuler2, float rotationEuler1) {
    float delta = rotationEuler2 - rotationEuler1;
    while (delta <= -180) delta += 360;
    while (delta > 180) delta -= 360;
    return delta;
}

void AimingMotor::OnControllerDisconnected() {
    // If a second is 30 ticks and the controller goes at tick 300, IsOverdue holds from tick 330
    // on.
    stopTargetingTick_ = mapService_.CurrentTick() + mapService_.ConvertSecondsToTicksUnsigned(1);
}

void AimingMotor::InterruptIfLost() {
    bool isLost = source_.IsDead();
    // Commands for a point or a direction have no object to lose, so they end here only with the
    // death of the unit itself.
    if (!isLost && Command().TargetingType == TargetingType::Unit) {
        IMapObject* target = TargetObject().get();
        IDestructibleObject* destructible = target ? target->AsDestructible() : nullptr;
        isLost = !target || !target->IsVisible(source_.Team()) || (destructible && destructible->IsDead());
    }
    if (isLost) InterruptCommand();
}

// The zero vector means that there is no direction, for example because the target is out of
// sight. A command must carry the field that belongs to its type, since value() throws on an empty
// optional.
Vector3 AimingMotor::GetMovementDirection(const Vector3& sourcePos) const {
    const MotorCommand& command = Command();
    switch (command.TargetingType) {
        case TargetingType::Direction:
            return command.TargetDirection.value().Normalized();
        case TargetingType::Point:
            return (command.TargetPoint.value() - sourcePos).Normalized();
        case TargetingType::Unit: {
            IMapObject* target = TargetObject().get();
            if (!CommonStatics::IsValidMapObject(target) || !target->IsVisible(source_.Team())) return {};
            // The point on the target is passed on for units only; other objects are aimed at as a
            // whole.
            const auto point = target->AsUnit() ? command.TargetUnitPoint : std::nullopt;
            return MovementHelper::GetNormalizedDirection(sourcePos, {target, point}, false);
        }
        default:
            return {};
    }
}

float AimingMotor::GetMovementDistance(const Vector3& refPos) const {
    switch (Command().TargetingType) {
        case TargetingType::Direction:
            // A direction has no end point. FireIfInRange therefore skips the range check for it,
            // as infinity would fail any finite limit.
            return std::numeric_limits<float>::infinity();
        case TargetingType::Point:
            return Distance(Command().TargetPoint.value(), refPos);
        case TargetingType::Unit:
            return TargetObject() ? Distance(TargetObject()->Position(), refPos) : 0;
        default:
            return 0;
    }
}

float AimingMotor::AngleToTarget(const Vector3& position, const Vector3& forward) const {
    const Vector3 direction = GetMovementDirection(position);
    // Straight above or below there is nothing to turn to.
    if (forward.Flat() == Vector3::Zero || direction.Flat() == Vector3::Zero) return 0;
    return MovementHelper::AngleAroundAxis(forward, direction, Vector3::Up);
}

void AimingMotor::FireIfInRange() {
    const MotorCommand& command = Command();
    if (command.TargetingType != TargetingType::Direction) {
        IDestructibleObject* target = TargetObject() ? TargetObject()->AsDestructible() : nullptr;
        const float radius = target ? target->AttackableRadius() : 0;
        // A range in the command replaces the whole sum: with radius 2 and attack range 10 the
        // limit is 12, but a command range of 8 makes it 8.
        const float limit = command.Range.value_or(radius + source_.AttackRange());
        // Written as a negated comparison so that a distance that is not a number does not fire
        // either.
        if (!(GetMovementDistance(source_.Position()) <= limit)) return;
    }
    FireTargetingFinished();
}

// --- With a turret

TankTurretMotor::TankTurretMotor(Common::TargetingSystem system, AnimationOverwriter* animationOverwriter,
                                 IUnit& sourceUnit, SceneObject& sourceTurret, IMapService& mapService)
    : AimingMotor(system, sourceUnit, mapService), turret_(&sourceTurret), animationOverwriter_(animationOverwriter) {}

float TankTurretMotor::Rotation() const { return turret_ ? turret_->LocalRotation().EulerAngles().Y : 0; }

void TankTurretMotor::SetTurretRotation(const Quaternion& localRotation) {
    if (!turret_) return;
    turret_->SetLocalRotation(localRotation);
    // The overwriter puts this yaw back on the bone after each animation frame; without it the
    // animation would win over the motor.
    if (animationOverwriter_) animationOverwriter_->OverwriteRotation = turret_->LocalRotation();
}

void TankTurretMotor::Reset() {
    AimingMotor::Reset();
    SetTurretRotation({});
}

void TankTurretMotor::Simulate(uint32_t tick, float seconds) {
    if (!turret_) return;  // the model is gone
    if (IsOverdue(tick)) {
        // Cleared before the interrupt, so the deadline acts once.
        stopTargetingTick_ = 0;
        InterruptCommand();
    }
    InterruptIfLost();

    bool isOnTarget = HasTarget();
    float turn = 0;
    if (isOnTarget) {
        turn = AngleToTarget(turret_->Position(), turret_->Forward());
    } else {
        const float yaw = Rotation();
        // Near the front there is nothing left to turn. At a yaw of 350 the line below yields 10,
        // so the turret goes on over 360 instead of all the way back.
        if (yaw <= 0.1f) return;
        turn = GetDeltaYRotation(0, yaw);
    }
    // With IgnoreRotation the turret stays where it is and still counts as on target, so only the
    // range decides.
    if (turn != 0 && !Command().IgnoreRotation) {
        // At 90 degrees per second and a tick of 0.1 seconds this is 9. A rest of -30 turns by -9
        // and does not fire yet; a rest of 5 is completed and may fire in the same tick.
        const float most = Command().TraverseSpeed.value_or(source_.TraverseSpeedDPS()) * seconds;
        if (std::abs(turn) > most) {
            turn = std::copysign(most, turn);
            isOnTarget = false;
        }
        SetTurretRotation(turret_->LocalRotation() * Quaternion::AngleAxis(turn, Vector3::Up));
    }
    if (isOnTarget) FireIfInRange();
}

// --- Without

void TankNoneMotor::Simulate(uint32_t, float seconds) {
    // The deadline stands until there is a new command: it interrupts in every tick.
    if (IsOverdue(mapService_.CurrentTick())) InterruptCommand();
    InterruptIfLost();
    if (!HasTarget()) return;
    if (!Command().IgnoreRotation) {
        // What the hull could turn in this tick counts as facing the target: 60 degrees per second
        // over 0.05 seconds allow 3 degrees.
        const float most = Command().TraverseSpeed.value_or(source_.TurnSpeed()) * seconds;
        if (std::abs(AngleToTarget(source_.Position(), source_.Forward())) > most) return;
    }
    FireIfInRange();
}

}  // namespace Vornholt::Game::Core
