#pragma once

#include "protocol/lobby/base_message.h"
#include "protocol/lobbycore/messages.h"

// The four directions, as the lobby sees them.
namespace Vornholt::Dev {

namespace FromClient = LobbyAgentGameClientProtocol::GameClientToLobbyAgent;
namespace ToClient = LobbyAgentGameClientProtocol::LobbyAgentToGameClient;
namespace FromServer = LobbyCoreGameServerProtocol::GameServerToLobbyCore;
namespace ToServer = LobbyCoreGameServerProtocol::LobbyCoreToGameServer;

/// No honest peer sends a longer frame.
inline constexpr size_t FrameLimit = 1 << 20;

template <class T>
std::shared_ptr<T> Share(T message) {
    return std::make_shared<T>(std::move(message));
}

}  // namespace Vornholt::Dev
