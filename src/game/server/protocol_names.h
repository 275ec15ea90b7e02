#pragma once

#include <memory>

// Short names for the four directions that a game server speaks.
namespace Vornholt::GameServerGameClientProtocol {
namespace GameClientToGameServer {
struct BaseMessage;
}
namespace GameServerToGameClient {
struct BaseMessage;
}
}  // namespace Vornholt::GameServerGameClientProtocol

namespace Vornholt::LobbyCoreGameServerProtocol {
namespace GameServerToLobbyCore {
struct MatchResult;
}
namespace LobbyCoreToGameServer {
struct BeginMatch;
}
}  // namespace Vornholt::LobbyCoreGameServerProtocol

namespace Vornholt::Game::Server {

namespace FromClient = GameServerGameClientProtocol::GameClientToGameServer;
namespace ToClient = GameServerGameClientProtocol::GameServerToGameClient;
namespace FromLobbyCore = LobbyCoreGameServerProtocol::LobbyCoreToGameServer;
namespace ToLobbyCore = LobbyCoreGameServerProtocol::GameServerToLobbyCore;

/// Never changes once it is sent: all receivers share it.
using MessageToClient = std::shared_ptr<const ToClient::BaseMessage>;

}  // namespace Vornholt::Game::Server
