#pragma once

#include "net/wire/fields.h"

// The lobby protocol, between the client and the lobby agent. Each header has the messages of one subject, both
// directions in it. Names travel into logs and bindings, so the misspelt ones stay; numbers of fields are those that
// the agent knows.
namespace Vornholt {

extern const Net::Serializer VornholtGameClientToLobbyAgentProtocolSerializer;
extern const Net::Serializer VornholtLobbyAgentToGameClientProtocolSerializer;

}  // namespace Vornholt

namespace Vornholt::LobbyAgentGameClientProtocol {

/// A text that can be absent, which is not the same as empty.
using Text = std::optional<std::string>;

namespace GameClientToLobbyAgent {

struct BaseMessage : Net::Message {
    static constexpr const Net::Serializer& Protocol = VornholtGameClientToLobbyAgentProtocolSerializer;
};

struct EmptyMessage : BaseMessage {
    static void Fields(auto&&) {}
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct BaseMessage : Net::Message {
    static constexpr const Net::Serializer& Protocol = VornholtLobbyAgentToGameClientProtocolSerializer;
};

struct EmptyMessage : BaseMessage {
    static void Fields(auto&&) {}
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
