#pragma once

#include <ostream>
#include <utility>

#include "engine/core/text.h"
#include "game/server/motors/i_server_unit_targeting_motor.h"

namespace Vornholt::Game::Server {

/// Lets the commands of a motor wait for their start tick, in two slots. The clients are told of a command when it
/// enters the first slot, so they usually start it in the same tick as the server.
template <class Base>
class QueuedMotor : public Base, public IServerUnitTargetingMotor {
public:
    using Base::Base;

    Core::UnitTargetingMotor& Motor() override { return *this; }
    Core::MotorCommandPtr NextCommand() const override { return first_ ? first_ : this->CurrentCommand(); }

    /// A command that starts later than the first one waits behind it; any other replaces it.
    void SetTarget(Core::MotorCommandPtr command) override {
        if (!command) return;
        if (syncFile) *syncFile << Engine::Format("enqueue {0} for {1}\n", command->TargetingType, command->StartTick);
        if (first_ && command->StartTick > first_->StartTick) {
            second_ = std::move(command);
        } else {
            first_ = std::move(command);
            this->OnNextTargetChanged.Raise(*this);
        }
    }

    void SetExternTarget(Core::MotorCommandPtr command) override {
        if (!command) return;
        command->IsExternCommand = true;
        SetTarget(std::move(command));
    }

    /// At most one command starts in a tick.
    void SimulateNextTick(uint32_t currentTick) override {
        if (first_ && first_->StartTick <= currentTick) this->SetCurrentCommand(Dequeue());
        Base::SimulateNextTick(currentTick);
        if (syncFile) *syncFile << Engine::Format("tick {0} finished {1}\n", currentTick, this->Finished());
    }

    void Reset() override {
        ClearNextCommands();
        Base::Reset();
    }

protected:
    void OnCurrentCommandChanged() override { this->OnTargetChanged.Raise(*this); }

    void ClearNextCommands() { first_ = second_ = nullptr; }

    void DropExternCommands() {
        if (second_ && second_->IsExternCommand) second_ = nullptr;
        if (first_ && first_->IsExternCommand) Dequeue();
    }

private:
    Core::MotorCommandPtr Dequeue() {
        auto command = std::exchange(first_, std::exchange(second_, nullptr));
        if (first_) this->OnNextTargetChanged.Raise(*this);
        return command;
    }

    Core::MotorCommandPtr first_, second_;
};

}  // namespace Vornholt::Game::Server
