#pragma once

#include <memory>

#include "game/core/motors/motor_command.h"

namespace Vornholt::GameServerGameClientProtocol {
namespace GameClientToGameServer {
struct UnitTargetingMotorCommand;
}
namespace GameServerToGameClient {
struct UnitTargetingMotorTarget;
}
}  // namespace Vornholt::GameServerGameClientProtocol

// Between the motors' commands and the messages in which they travel. A command with `Movement` options travels as the
// movement subtype of its message.
namespace Vornholt::Game::Core {

using MotorCommandMessage = GameServerGameClientProtocol::GameClientToGameServer::UnitTargetingMotorCommand;
using MotorTargetMessage = GameServerGameClientProtocol::GameServerToGameClient::UnitTargetingMotorTarget;

/// What a client has sent. Test it with `CanBeCarriedOut`.
MotorCommandPtr ReadMotorCommand(const MotorCommandMessage& message);
/// What the server has sent.
MotorCommandPtr ReadMotorCommand(const MotorTargetMessage& message);

/// For a client to send.
std::shared_ptr<MotorCommandMessage> ToCommandMessage(const MotorCommand& command);
/// For the server to send. A command that came from a client is marked as extern.
std::shared_ptr<MotorTargetMessage> ToTargetMessage(const MotorCommand& command);

}  // namespace Vornholt::Game::Core
