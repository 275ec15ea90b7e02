/*
 * Assigns wire numbers to the messages that add a sign-in method to an account or move it away
 * from another, one table per direction.
 */
#include "protocol/lobby/account_link.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::accountLinkRows = {
    Tag<RequestLink>(305),
    Tag<RequestOverrideAccount>(306),
};

constinit const Net::MessageRows LobbyAgentToGameClient::accountLinkRows = {
    Tag<RequestLinkResponse>(204),
    Tag<RequestOverrideAccountResponse>(205),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
