// A unit's motors: who directs them, and how the clients follow them.
#include "engine/core/log_throttle.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "game/core/motors/motor_command_check.h"
#include "game/core/motors/motor_links.h"
#include "game/core/motors/motor_messages.h"
#include "game/server/i_server_map_service.h"
#include "game/server/motors/server_motors.h"
#include "game/server/objects/server_unit.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/motors.h"

namespace Vornholt::Game::Server {

using Common::TargetingSystem;

namespace {

const Logger motorLog = Logger::Get("ServerUnit");
Engine::LogThrottle wrongCommands;

/// None for no command, and for a player's own aiming: of that the others get only the turret's angle.
MessageToClient TargetMessage(const Core::MotorCommandPtr& command) {
    if (!command || (command->IsExternCommand && command->System != TargetingSystem::Movement)) return nullptr;
    return Core::ToTargetMessage(*command);
}

}  // namespace

struct ServerUnit::MotorSlot {
    std::shared_ptr<IServerUnitTargetingMotor> Server;
    Core::UnitTargetingMotor& Motor;
    Engine::Subscription NextCommands{};
    /// From outside; it waits until the unit has become the motor's controller.
    Core::MotorCommandPtr Pending{};
    /// The clients hear of one command in each tick: of the first at once, of the last of those that follow a tick
    /// later.
    uint32_t ToldTick = 0;
    MessageToClient Untold{};
};

std::shared_ptr<ServerUnit::MotorSlot> ServerUnit::FindMotor(TargetingSystem system) const {
    const auto found = std::ranges::find(motors_, system, [](const auto& slot) { return slot->Motor.SystemType; });
    return found == motors_.end() ? nullptr : *found;
}

std::shared_ptr<Core::UnitTargetingMotor> ServerUnit::TargetingMotor(TargetingSystem system) const {
    const auto slot = FindMotor(system);
    return slot ? std::shared_ptr<Core::UnitTargetingMotor>(slot->Server, &slot->Motor) : nullptr;
}

void ServerUnit::BuildMotors() {
    if (!ModelObject()) return;
    for (const auto* link : ModelObject()->GetComponentsInChildren<Core::UnitTargetingMotorSpecificationLink>()) {
        AddMotor(link->CreateServerTargetingMotor(*this));
    }
    if (!FindMotor(TargetingSystem::None)) AddMotor(CreateServerTankNoneMotor(*this));
    movementMotor_ = dynamic_cast<Core::IMovementMotor*>(TargetingMotor(TargetingSystem::Movement).get());
    if (movementMotor_) movementMotor_->Attach();
}

void ServerUnit::AddMotor(std::shared_ptr<IServerUnitTargetingMotor> motor) {
    const TargetingSystem system = motor->Motor().SystemType;
    if (FindMotor(system)) {
        throw std::invalid_argument(
            Engine::Format("the model of {0} has two motors of the system {1}", SpecificationId(), system));
    }
    const auto& slot = motors_.emplace_back(std::make_shared<MotorSlot>(motor, motor->Motor()));
    slot->NextCommands = slot->Motor.OnNextTargetChanged.Subscribe([this](Core::UnitTargetingMotor& changed) {
        const auto message = TargetMessage(changed.NextCommand());
        const auto slot = message ? FindMotor(changed.SystemType) : nullptr;
        if (!slot) return;
        if (slot->ToldTick == CurrentTick()) {
            slot->Untold = message;
        } else {
            slot->ToldTick = CurrentTick();
            slot->Untold = nullptr;
            SendTo(ServerPlayerPredicate::IsNetworkVisible, message);
        }
    });
}

void ServerUnit::DropMotors() {
    if (auto* motor = std::exchange(movementMotor_, nullptr)) motor->Detach();
    motors_.clear();
}

// What a motor reports may change the unit's model or end the unit, so these loops hold the motor and trust no end.

void ServerUnit::StepMotors() {
    for (size_t i = 0; i < motors_.size() && IsAlive(); ++i) {
        const auto slot = motors_[i];
        if (slot->Untold && slot->ToldTick != CurrentTick()) {
            slot->ToldTick = CurrentTick();
            SendTo(ServerPlayerPredicate::IsNetworkVisible, std::exchange(slot->Untold, nullptr));
        }
        slot->Motor.SimulateNextTick(CurrentTick());
    }
}

void ServerUnit::ResetMotors() {
    for (const auto& slot : std::vector(motors_)) {
        slot->Pending = nullptr;
        slot->Untold = nullptr;
        slot->Motor.Reset();
    }
}

void ServerUnit::RaiseMove() {
    if (!movementMotor_ || !movementMotor_->IsMoving() || !OnMove.HasListeners()) return;
    const Core::IMovementMotor& motor = *movementMotor_;
    if (motor.Velocity().SqrMagnitude() <= 0.01f) {
        OnMove.Raise(*this, motor.AngularVelocity().EulerAngles().Y <= 180 ? 0.25f : -0.25f);
    } else {
        OnMove.Raise(*this, (motor.IsDriving() ? 1 : 0.5f) * (motor.IsMovingForward() ? 1.f : -1.f));
    }
}

// --- Commands from the player

void ServerUnit::OnUnhandledMessage(ServerMapPlayer&, const FromClient::BaseMessage& message) {
    const auto* received = dynamic_cast<const FromClient::UnitTargetingMotorCommand*>(&message);
    if (!received) return;
    Core::MotorCommandPtr command = Core::ReadMotorCommand(*received);
    if (!Core::CanBeCarriedOut(*command)) {
        wrongCommands.Log(motorLog, Engine::LogLevel::Warn,
                          Name() + " was sent a motor command that cannot be carried out");
        return;
    }
    command->TraverseSpeed.reset();  // a player's turret turns as fast as his tank allows
    command->TargetUnit = KnownToTeam(command->TargetUnit);
    command->FinalTargetUnit = KnownToTeam(command->FinalTargetUnit);
    if (command->TargetingType == Common::TargetingType::Unit && !command->TargetUnit)
        command->TargetingType = Common::TargetingType::None;
    TryToSetExternTargetingCommand(std::move(command));
}

void ServerUnit::TryToSetExternTargetingCommand(Core::MotorCommandPtr command) {
    const auto slot = FindMotor(command->System);
    // What was on its way when the unit died must not drive it off after its respawn.
    if (!slot || IsDead()) return;
    slot->Pending = std::move(command);
    slot->Motor.TryToActivateController(*this, true);
}

void ServerUnit::OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) {
    const auto slot = FindMotor(motor.SystemType);
    if (slot && slot->Pending) motor.SetExternTarget(std::exchange(slot->Pending, nullptr));
}

void ServerUnit::OnTargetingMotorLost(Core::UnitTargetingMotor& motor) {
    if (const auto slot = FindMotor(motor.SystemType)) slot->Pending = nullptr;
}

// --- Keeping the clients up to date

void ServerUnit::SyncMotors() {
    // A tank that has died in this tick still counts as seen, but already stands where it will respawn.
    if (IsDead()) return;
    for (const auto& slot : motors_) {
        if (!slot->Server->SynchronizationMessageChanged()) continue;
        SendTo(ServerPlayerPredicate::IsNetworkVisible, slot->Server->GetSynchronizationMessage(false));
    }
}

void ServerUnit::OnNetworkVisibilityChanged(Clients clients, bool networkVisible) {
    ServerDestructibleObject::OnNetworkVisibilityChanged(clients, networkVisible);
    if (!networkVisible || Destroyed()) return;
    for (const auto& slot : motors_) {
        // The first command of a new unit still waits when it is seen.
        const Core::MotorCommandPtr current = slot->Motor.CurrentCommand(), next = slot->Motor.NextCommand();
        if (const auto command = TargetMessage(current)) MapService().SendTo(clients, command);
        if (const auto state = slot->Server->GetSynchronizationMessage(true)) MapService().SendTo(clients, state);
        if (const auto command = next != current ? TargetMessage(next) : nullptr) MapService().SendTo(clients, command);
    }
}

}  // namespace Vornholt::Game::Server
