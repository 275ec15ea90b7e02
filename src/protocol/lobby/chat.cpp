/*
 * Assigns wire numbers to the chat messages. The two ChatMessage types are distinct: 201 goes to
 * the agent, 101 to the client.
 */
#include "protocol/lobby/chat.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::chatRows = {
    Tag<ChatMessage>(201),
};

constinit const Net::MessageRows LobbyAgentToGameClient::chatRows = {
    Tag<ChatMessage>(101),
    Tag<OfflineMessageLimitReached>(164),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
