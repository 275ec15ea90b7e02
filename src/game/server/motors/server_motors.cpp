/*
 * Gives tanks, drones and turrets their motors on the server, which take commands from players and
 * from the server itself and report their state to the clients. Commands pass through the two
 * slots of `QueuedMotor` and start in `SimulateNextTick`; the variants here add what differs, such
 * as giving up a target out of sight or letting server commands go first. For the way out, hull
 * and turret remember what they last told everyone, and `SynchronizationMessageChanged` compares
 * that with the present state. At the end, `Entry` ties a link type to the motor made for it.
 */
#include "game/server/motors/server_motors.h"

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "game/core/motors/aiming_motor.h"
#include "game/core/motors/animation_overwriter.h"
#include "game/core/motors/hull_motor.h"
#include "game/core/motors/motor_links.h"
#include "game/server/i_server_map_service.h"
#include "game/server/motors/queued_motor.h"
#include "game/server/objects/server_unit.h"
#include "protocol/match/server_to_client/motors.h"

namespace Vornholt::Game::Server {

using Core::MotorCommandPtr;

namespace {

// Fills the fields that the messages of hull and turret share; the caller adds its own. `Tick` is
// the map's tick at the moment of the call, so build the message in the tick whose state it
// describes.
template <class Message>
std::shared_ptr<Message> NewSynchronization(const ServerUnit& unit, const Core::UnitTargetingMotor& motor,
                                            bool newPosition) {
    auto message = unit.NewMessage<Message>();
    message->System = motor.SystemType;
    message->Tick = unit.MapService().CurrentTick();
    message->FinishedTick = motor.FinishedTick;
    message->NewPosition = newPosition;
    return message;
}

/// Drives a tank or flies a drone.
template <class Hull>
class ServerMovementMotor final : public QueuedMotor<Hull> {
    using Queued = QueuedMotor<Hull>;
    using Synchronization = ToClient::TankMovementMotorSynchronization;

public:
    ServerMovementMotor(const auto& link, ServerUnit& unit) : Queued(link, unit, unit.MapService()), unit_(unit) {}

    // The unit's own id and system replace whatever the command brought, so it names the motor
    // that will run it. `IsExternCommand` is set further down, in `QueuedMotor`.
    void SetExternTarget(MotorCommandPtr command) override {
        if (!command) return;
        command->InstanceId = unit_.InstanceId();
        command->System = this->SystemType;
        // A command without a movement is turned into a stop, so whatever enters the queue from
        // here has `Movement` set.
        if (!command->Movement) {
            command->Movement = {.ExactStop = true};
            command->IsNewCommand = true;
        }
        Queued::SetExternTarget(std::move(command));
    }

    // The check comes first, so that a hull whose target has just gone out of sight does not
    // follow it for another tick.
    void SimulateNextTick(uint32_t currentTick) override {
        InterruptIfTargetIsUnknown();
        Queued::SimulateNextTick(currentTick);
    }

    void Reset() override {
        Queued::Reset();
        // `last_` outlives the reset: the next comparison still runs against what the clients were
        // told, and the cleared state shows as a change where it differs.
        this->State = {};
    }

    /// A change of the velocity alone is none.
    bool SynchronizationMessageChanged() const override {
        const Core::DriveState& state = this->State;
        // True until a first message for everyone was built. After that the comparison is exact,
        // so even a tiny shift of the position counts.
        return !last_ || last_->FinishedTick != this->FinishedTick || last_->Position != unit_.Position() ||
               last_->Rotation != unit_.Rotation() || last_->AccelerationState != state.AccelerationState ||
               last_->MovementState != state.MovementState || last_->MovementDirection != state.MovementDirection;
    }

    MessageToClient GetSynchronizationMessage(bool newPosition) override {
        auto message = NewSynchronization<Synchronization>(unit_, *this, newPosition);
        message->Position = unit_.Position();
        message->Rotation = unit_.Rotation();
        message->AccelerationState = this->State.AccelerationState;
        message->MovementState = this->State.MovementState;
        message->MovementDirection = this->State.MovementDirection;
        message->CurrentVelocity = this->State.CurrentVelocity;
        // A message for newcomers alone does not bring the others up to date.
        if (!newPosition) last_ = message;
        // `last_` may hold this very object, so changing it after the return would falsify the
        // next comparison.
        return message;
    }

private:
    void OnCurrentCommandChanged() override {
        Queued::OnCurrentCommandChanged();
        InterruptIfTargetIsUnknown();  // the command may have waited long
    }

    /// A player's tank that followed an enemy out of its team's sight would show him the way.
    void InterruptIfTargetIsUnknown() {
        // Only an unfinished command from outside is cut short. One that the server gave goes on
        // following a target which its team cannot see.
        const auto* target = As<ServerMapObject>(this->TargetObject().get());
        if (target && this->Command().IsExternCommand && !this->Finished() && !target->IsNetworkVisible(unit_.Team()))
            this->InterruptCommand();
    }

    ServerUnit& unit_;
    std::shared_ptr<const Synchronization> last_;
};

class ServerTankTurretMotor final : public QueuedMotor<Core::TankTurretMotor> {
public:
    // `turretObject` is dereferenced here, so the link must have it set.
    ServerTankTurretMotor(const Core::TankTurretMotorSpecificationLink& link, ServerUnit& unit)
        : QueuedMotor(link.System, link.TurretAnimationOverwrite.Get(), unit, *link.turretObject, unit.MapService()),
          unit_(unit) {}

    /// A command of the server starts at once. An older one ahead of it would run for a tick, and the controller would
    /// take the report of its aim and range for its own.
    void SetTarget(MotorCommandPtr command) override {
        // Say a player's command waits for tick 100 and the server's is for 101. Without the
        // clearing the latter would go into the second slot, and in tick 101 the older one would
        // start first. With both slots empty it takes the first and starts in 101.
        if (command && !command->IsExternCommand) ClearNextCommands();
        QueuedMotor::SetTarget(std::move(command));
    }

    bool SynchronizationMessageChanged() const override {
        return FinishedTick != sentFinishedTick_ || Rotation() != sentRotation_;
    }

    MessageToClient GetSynchronizationMessage(bool newPosition) override {
        auto message = NewSynchronization<ToClient::TankTurretMotorSynchronization>(unit_, *this, newPosition);
        message->RotationY = Rotation();
        // If the turret turns from 10 to 15 and a newcomer gets a message with 15, `sentRotation_`
        // stays at 10, so the turn is still reported to the others.
        if (!newPosition) {
            sentFinishedTick_ = FinishedTick;
            sentRotation_ = message->RotationY;
        }
        return message;
    }

private:
    MotorCommandPtr NewCommand(Common::TargetingType type) const override {
        MotorCommandPtr command = QueuedMotor::NewCommand(type);
        // Makes the command due at once, since the queue starts whatever has a `StartTick` not
        // after the current tick.
        command->StartTick = mapService_.CurrentTick();
        return command;
    }

    /// The next controller would take the end of the player's command for the end of its own.
    void OnControllerDisconnected() override {
        QueuedMotor::OnControllerDisconnected();
        // A waiting command of the server survives this, and moves up if a player's command stood
        // before it. This call does not touch a command that already runs.
        DropExternCommands();
    }

    ServerUnit& unit_;
    std::optional<uint32_t> sentFinishedTick_;
    float sentRotation_ = 0;
};

/// Takes every command at once, and has nothing to synchronise.
class ServerTankNoneMotor final : public Core::TankNoneMotor, public IServerUnitTargetingMotor {
public:
    explicit ServerTankNoneMotor(ServerUnit& unit)
        : TankNoneMotor(Common::TargetingSystem::None, unit, unit.MapService()) {}

    Core::UnitTargetingMotor& Motor() override { return *this; }
    bool SynchronizationMessageChanged() const override { return false; }
    MessageToClient GetSynchronizationMessage(bool) override { return nullptr; }

    // Null is passed on as the current command here, whereas the queued motors ignore it.
    void SetExternTarget(MotorCommandPtr command) override {
        if (command) command->IsExternCommand = true;
        SetCurrentCommand(std::move(command));
    }

private:
    MotorCommandPtr NewCommand(Common::TargetingType type) const override {
        MotorCommandPtr command = TankNoneMotor::NewCommand(type);
        // The end equals the start, so whoever waits for this command has nothing to wait for.
        command->FinishedTick = command->StartTick;
        return command;
    }
};

// Makes a function that builds a `Motor` from a link and its object. The object must be a
// `ServerUnit`, which `Require` insists on.
template <class Link, class Motor>
const Core::ServerTargetingMotors::Entry<Link> Entry() {
    return [](const Link& link, ServerMapObject& object) {
        return std::make_shared<Motor>(link, Engine::Require(object.As<ServerUnit>()));
    };
}

// Tanks and drones share `ServerMovementMotor`; just the hull motor beneath it differs.
const auto tank = Entry<Core::TankMovementSpecificationLink, ServerMovementMotor<Core::TankMovementMotor>>();
const auto drone =
    Entry<Core::AtlasDroneMovementSpecificationLink, ServerMovementMotor<Core::AtlasDroneMovementMotor>>();
const auto turret = Entry<Core::TankTurretMotorSpecificationLink, ServerTankTurretMotor>();

}  // namespace

std::shared_ptr<IServerUnitTargetingMotor> CreateServerTankNoneMotor(ServerUnit& unit) {
    return std::make_shared<ServerTankNoneMotor>(unit);
}

}  // namespace Vornholt::Game::Server
