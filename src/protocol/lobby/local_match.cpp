/*
 * Gives the messages about local matches their numbers: a result from the client, and from the
 * agent the start of a match and an acknowledgement.
 */
#include "protocol/lobby/local_match.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"
#include "protocol/lobbycore/messages.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::localMatchRows = {
    Tag<LocalMatchResult>(262),
};

constinit const Net::MessageRows LobbyAgentToGameClient::localMatchRows = {
    Tag<LocalBeginMatch>(168),
    Tag<LocalMatchAcknowledge>(169),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
