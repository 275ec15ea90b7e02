/*
 * Binds the development requests to their message numbers; they run from the client to the agent,
 * so there is one table and none for answers.
 */
#include "protocol/lobby/developer_requests.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::developerRequestsRows = {
    Tag<Request10kBrP>(247),        Tag<Request10kBP>(248),       Tag<RequestMaxProfileLevel>(257),
    Tag<RequestRookieRewards>(278), Tag<RequestMaxOutTanks>(279), Tag<RequestResetMissions>(291),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
