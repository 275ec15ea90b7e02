/*
 * Ties the messages about finished matches to their tags. It includes profile.h because the header
 * only declares ProfileLevel, which MatchFinished points to.
 */
#include "protocol/lobby/match_result.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::matchResultRows = {
    Tag<MatchFinishedAck>(216),
    Tag<PurchasePostBattleBoostRequest>(246),
    Tag<RequestMatchDetails>(252),
};

constinit const Net::MessageRows LobbyAgentToGameClient::matchResultRows = {
    Tag<MatchFinished>(109),
    Tag<PurchasePostBattleBoostResponse>(153),
    Tag<MatchDetails>(154),
};

// Shows the outcome alone; rewards and ids are left out.
std::string LobbyAgentToGameClient::MatchFinished::ToString() const {
    return Engine::Format("MatchFinishedResult: {0}", Result);
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
