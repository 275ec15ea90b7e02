#pragma once

#include "protocol/lobby/base_message.h"
#include "protocol/lobbycore/messages.h"

// The four directions, as the lobby sees them.
namespace Vornholt::Dev {

namespace FromClient = LobbyAgentGameClientProtocol::GameClientToLobbyAgent;
namespace ToClient = LobbyAgentGameClientProtocol::LobbyAgentToGameClient;
namespace FromServer = LobbyCoreGameServerProtocol::GameServerToLobbyCore;
namespace ToServer = LobbyCoreGameServerProtocol::LobbyCoreToGameServer;

// Longer frames are sent by no honest peer.
inline constexpr size_t ClientFrameLimit = 64 * 1024;
inline constexpr size_t GameServerFrameLimit = 1 << 20;

template <class T>
std::shared_ptr<T> Share(T message) {
    return std::make_shared<T>(std::move(message));
}

/// A message with one field set.
template <class TMessage, class TValue>
TMessage With(TValue TMessage::*field, std::type_identity_t<TValue> value) {
    TMessage message;
    message.*field = std::move(value);
    return message;
}

}  // namespace Vornholt::Dev
