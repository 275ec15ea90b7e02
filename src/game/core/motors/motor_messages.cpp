/*
 * Converts motor commands to and from the messages of the two directions. `Read` and `Write` do
 * the common work on one shared list of fields, and the four public functions add the origin and
 * the fields that only messages to the client have. Each conversion builds a new object, so later
 * changes to a command do not reach a message already made.
 */
#include "game/core/motors/motor_messages.h"

#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/motors.h"

namespace Vornholt::Game::Core {

namespace {

namespace Protocol = GameServerGameClientProtocol;

// Serves reading and writing alike, so a field missing here is lost both ways. `Origin`,
// `Movement`, `IsExternCommand` and `FinishedTick` are left to the callers.
void CopySharedFields(const auto& from, auto& to) {
    to.InstanceId = from.InstanceId;
    to.System = from.System;
    to.TargetingType = from.TargetingType;
    to.TargetDirection = from.TargetDirection;
    to.TargetPoint = from.TargetPoint;
    to.TargetUnit = from.TargetUnit;
    to.TargetUnitPoint = from.TargetUnitPoint;
    to.Range = from.Range;
    to.TraverseSpeed = from.TraverseSpeed;
    to.IgnoreRotation = from.IgnoreRotation;
    to.IsNewCommand = from.IsNewCommand;
    to.FinalTargetPoint = from.FinalTargetPoint;
    to.FinalTargetUnit = from.FinalTargetUnit;
    to.StartTick = from.StartTick;
}

MotorCommandPtr Read(const auto& message, MotorCommandOrigin origin) {
    auto command = std::make_shared<MotorCommand>();
    command->Origin = origin;
    CopySharedFields(message, *command);
    // Only movement messages have these options, so the message's dynamic type decides. For others
    // `Movement` stays empty, which a hull takes as an exact stop.
    if (const auto* movement = dynamic_cast<const Protocol::IUnitMovementMotorCommand*>(&message)) {
        command->Movement = MotorCommand::MovementOptions{movement->ExactStop, movement->OnlyForward};
    }
    return command;
}

template <class Message, class MovementMessage>
std::shared_ptr<Message> Write(const MotorCommand& command) {
    std::shared_ptr<Message> message;
    // The choice of class itself tells the reader whether there are movement options, even when
    // both are false.
    if (command.Movement) {
        auto movement = std::make_shared<MovementMessage>();
        movement->ExactStop = command.Movement->ExactStop;
        movement->OnlyForward = command.Movement->OnlyForward;
        message = std::move(movement);
    } else {
        message = std::make_shared<Message>();
    }
    CopySharedFields(command, *message);
    return message;
}

}  // namespace

// `FinishedTick` and `IsExternCommand` keep their defaults, so a client's command always arrives
// unfinished.
MotorCommandPtr ReadMotorCommand(const MotorCommandMessage& message) {
    return Read(message, MotorCommandOrigin::Client);
}

MotorCommandPtr ReadMotorCommand(const MotorTargetMessage& message) {
    MotorCommandPtr command = Read(message, MotorCommandOrigin::Server);
    command->IsExternCommand = message.IsExternCommand;
    command->FinishedTick = message.FinishedTick;
    return command;
}

std::shared_ptr<MotorCommandMessage> ToCommandMessage(const MotorCommand& command) {
    return Write<MotorCommandMessage, Protocol::GameClientToGameServer::UnitMovementMotorCommand>(command);
}

std::shared_ptr<MotorTargetMessage> ToTargetMessage(const MotorCommand& command) {
    auto message = Write<MotorTargetMessage, Protocol::GameServerToGameClient::UnitMovementMotorTarget>(command);
    // A command read from a client has origin `Client` and the flag still false; it goes out as
    // true. Read at the other end, its origin is `Server`, and the flag alone keeps that
    // knowledge.
    message->IsExternCommand = command.IsExternCommand || command.Origin == MotorCommandOrigin::Client;
    message->FinishedTick = command.FinishedTick;
    return message;
}

}  // namespace Vornholt::Game::Core
