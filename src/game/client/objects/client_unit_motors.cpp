/*
 * Runs the unit's motors, which are made from the links on its model and looked up by targeting
 * system. Server commands arrive in OnMotorTarget and reach a motor through SetExternTarget, while
 * commands made on this side leave through SendNextCommand. The simulation tick steps the motors
 * and feeds the animation. For drawing, BeginFixedStep must run before a fixed step to record the
 * old pose, so that ShowBetweenSteps can place the model between that pose and the new one; the
 * simulated position stays untouched.
 */
#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/client/client_map_service.h"
#include "game/client/motors/client_motors.h"
#include "game/client/objects/client_unit.h"
#include "game/core/motors/motor_command_check.h"
#include "game/core/motors/motor_links.h"
#include "game/core/motors/motor_messages.h"
#include "game/core/visuals/unit_behaviours.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/motors.h"

namespace Vornholt::Game::Client {

using Common::TargetingSystem;

// --- Which motors it has

void ClientUnit::CreateMotors() {
    for (const auto* link : modelObject_->GetComponentsInChildren<Core::UnitTargetingMotorSpecificationLink>()) {
        // Messages name a motor by its system alone, so a second motor for the same system could
        // not be addressed.
        if (FindMotor(link->System)) {
            throw std::invalid_argument(
                Engine::Format("The model of {0} has two motors for {1}", Name(), link->System));
        }
        MotorEntry& entry = motors_.emplace_back(link->CreateClientTargetingMotor(*this));
        Core::UnitTargetingMotor& motor = entry.Motor->Motor();
        entry.NextTargetChanged =
            motor.OnNextTargetChanged.Subscribe(std::bind_front(&ClientUnit::SendNextCommand, this));
        if (auto* movement = dynamic_cast<Core::IMovementMotor*>(&motor)) {
            movementMotor_ = movement;
            movement->Attach();
        }
    }
    // Guarantees that a lookup for None succeeds once the motors are built, even if the model has
    // no link for it.
    if (!FindMotor(TargetingSystem::None)) {
        motors_.emplace_back(std::make_shared<ClientTankNoneMotor>(TargetingSystem::None, *this, mapService_));
    }
}

void ClientUnit::DropMotors() {
    // The pointer is emptied before Detach runs, and both happen while motors_ still holds the
    // motor.
    if (movementMotor_) std::exchange(movementMotor_, nullptr)->Detach();
    motors_.clear();
}

// The result points into the vector, so it must not be kept across CreateMotors or DropMotors.
ClientUnit::MotorEntry* ClientUnit::FindMotor(TargetingSystem system) {
    const auto found =
        std::ranges::find(motors_, system, [](const MotorEntry& entry) { return entry.Motor->Motor().SystemType; });
    return found == motors_.end() ? nullptr : &*found;
}

Core::UnitTargetingMotor* ClientUnit::TargetingMotor(TargetingSystem system) const {
    const MotorEntry* entry = const_cast<ClientUnit*>(this)->FindMotor(system);
    return entry ? &entry->Motor->Motor() : nullptr;
}

void ClientUnit::InternOnDeathEvent() {
    // Motors are reset before the base class handles the death.
    for (const MotorEntry& entry : motors_) entry.Motor->Motor().Reset();
    ClientDestructibleObject::InternOnDeathEvent();
}

// --- Commands

void ClientUnit::MoveToDirection(const Vector3& direction) {
    if (movementMotor_) movementMotor_->SetTargetDirection(direction);
}

void ClientUnit::StopMovement() {
    if (movementMotor_) movementMotor_->SetTargetNone();
}

void ClientUnit::SendNextCommand(Core::UnitTargetingMotor& motor) {
    const Core::MotorCommandPtr command = motor.NextCommand();
    // Only commands that began on this side are sent. Without the origin check, a command set from
    // the server's message could be sent back to it.
    if (command && command->Origin == Core::MotorCommandOrigin::Local)
        mapService_.Send(Core::ToCommandMessage(*command));
}

void ClientUnit::HandleMotorMessages() {
    const auto onTarget = std::bind_front(&ClientUnit::OnMotorTarget, this);
    MessageActions.SetAction<FromServer::UnitTargetingMotorTarget>(onTarget);
    MessageActions.SetAction<FromServer::UnitMovementMotorTarget>(onTarget);
    const auto onSynchronization = std::bind_front(&ClientUnit::OnMotorSynchronization, this);
    // Both message types share one handler, which picks the motor by the System they carry.
    MessageActions.SetAction<FromServer::TankTurretMotorSynchronization>(onSynchronization);
    MessageActions.SetAction<FromServer::TankMovementMotorSynchronization>(onSynchronization);
}

void ClientUnit::OnMotorSynchronization(const FromServer::UnitTargetingMotorSynchronization& message) {
    if (MotorEntry* entry = FindMotor(message.System)) entry->Motor->OnSynchronize(message);
}

void ClientUnit::OnMotorTarget(const FromServer::UnitTargetingMotorTarget& message) {
    MotorEntry* entry = FindMotor(message.System);
    if (!entry) return;
    Core::MotorCommandPtr command = Core::ReadMotorCommand(message);
    if (!Core::CanBeCarriedOut(*command))
        throw std::invalid_argument("A command for " + Name() + " cannot be carried out");

    // The echo of the player's own command must not take the motor from the controller that gave it.
    if (Mine() && message.IsExternCommand) return entry->Motor->Motor().SetExternTarget(std::move(command));
    // Stored before control is requested, so that OnTargetingMotorAcquired finds it even when
    // called from within that request. A newer command replaces one that is still waiting.
    entry->PendingCommand = std::move(command);
    entry->Motor->Motor().TryToActivateController(*this, true);
}

void ClientUnit::OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) {
    MotorEntry* entry = FindMotor(motor.SystemType);
    // The exchange empties the slot, so a command is handed over once and not repeated when the
    // motor is acquired again.
    if (entry && entry->PendingCommand) motor.SetExternTarget(std::exchange(entry->PendingCommand, nullptr));
}

// --- The tick

void ClientUnit::OnSimulationTick() {
    // Motors stand still while the server does not show the unit. Animation has its own
    // conditions, and the check for a movement motor here is what lets Animate dereference it.
    if (serverNetworkVisible_) {
        for (const MotorEntry& entry : motors_) {
            entry.Motor->SimulateNextFrame(mapService_.EstimatedTick(), mapService_.SecondsPerTick());
        }
    }
    if (IsAlive() && Visible() && movementMotor_) Animate();
}

void ClientUnit::Animate() {
    const Core::IMovementMotor& motor = *movementMotor_;
    const float leftTurn = -Core::AimingMotor::GetDeltaYRotation(motor.AngularVelocity().EulerAngles().Y, 0);
    const float speed = motor.NormVelocityMagnitude();
    if (trackAnimator_) {
        // Tracks take direction as a sign, the animator as a flag: reversing at 0.5 gives the
        // tracks -0.5, but the animator 0.5 with IsMovingForward false. Likewise only the tracks'
        // turn is clamped, so 3 becomes 1 for them.
        trackAnimator_->normalizedMovementSpeed = motor.IsMovingForward() ? speed : -speed;
        trackAnimator_->normalizedTurnSpeed = std::clamp(leftTurn, -1.f, 1.f);
    }
    if (!animator_) return;
    animator_->SetFloat("AngularVelocity", leftTurn);
    animator_->SetFloat("NormVelocity", speed);
    animator_->SetBool("IsMovingForward", motor.IsMovingForward());
    animator_->SetBool("IsAccelerating", motor.IsAccelerating());
    animator_->SetBool("IsDecelerating", motor.IsDecelerating());
    if (const auto* state = animator_->CurrentState(); state && state->Tag == "Move") {
        Engine::Random& random = Engine::Random::Effects();
        // Drawn anew on each tick spent in a "Move" state. With a probability of 0.25, a roll of
        // 0.1 picks a variant and a roll of 0.6 gives index 0.
        const bool varies = random.Range(0.f, 1.f) <= specification_.PlayMoveAnimationProbability;
        animator_->SetInt("MovementIndex", varies ? random.Range(1, 4) : 0);
    }
}

void ClientUnit::ShowStanding() const {
    // Lasts until Animate next writes the speeds; the animator's flags keep their values.
    if (trackAnimator_) trackAnimator_->normalizedMovementSpeed = trackAnimator_->normalizedTurnSpeed = 0;
    if (!animator_) return;
    for (const char* speed : {"AngularVelocity", "NormVelocity"}) animator_->SetFloat(speed, 0);
}

// --- Between the ticks

void ClientUnit::RestModel() {
    shownOffset_ = {};
    // The local pose is written only if ShowBetweenSteps had moved the model, and the flag is
    // cleared even when there is no model.
    if (!std::exchange(isShownElsewhere_, false) || !modelObject_) return;
    modelObject_->SetLocalPosition(modelPositionAtRest_);
    modelObject_->SetLocalRotation(modelRotationAtRest_);
}

void ClientUnit::BeginFixedStep() {
    // Resting comes first, so the step starts with the model at the simulated pose and no offset
    // left over from drawing.
    RestModel();
    positionBeforeStep_ = Position();
    rotationBeforeStep_ = Rotation();
    for (const MotorEntry& entry : motors_) entry.Motor->BeginFixedStep();
}

void ClientUnit::ShowBetweenSteps(float share) {
    if (!IsDrawn() || !modelObject_) return;
    for (const MotorEntry& entry : motors_) entry.Motor->ShowBetweenSteps(share);

    constexpr float longestStep = 5;  // metres; farther is a jump, as at a respawn
    const Vector3 step = Position() - positionBeforeStep_;
    const bool stands = step == Vector3::Zero && Rotation() == rotationBeforeStep_;
    // In both cases the model stays at the simulated pose, where RestModel put it before the step.
    // A jump is thus shown at once, not as a slide across the map.
    if (stands || step.Magnitude() > longestStep) return;
    // Counted back from the new position: for a step from 10 to 12 at share 0.25, the offset is 2
    // * -0.75 = -1.5, so the model is shown at 10.5.
    shownOffset_ = step * (share - 1);
    const Quaternion rotation = Nlerp(rotationBeforeStep_, Rotation(), share);
    // The rest pose is relative to the unit object, so it is turned by the blended rotation to
    // give a world placement.
    modelObject_->SetPlacement(ShownPosition() + rotation * modelPositionAtRest_, rotation * modelRotationAtRest_);
    isShownElsewhere_ = true;
}

}  // namespace Vornholt::Game::Client
