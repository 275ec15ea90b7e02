/*
 * Gives the reward messages their wire tags; the lobby agent's table needs just RewardStatus,
 * which carries its entries nested inside it.
 */
#include "protocol/lobby/rewards.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::rewardsRows = {
    Tag<RequestRewardStatus>(275),
    Tag<ClaimReward>(276),
};

constinit const Net::MessageRows LobbyAgentToGameClient::rewardsRows = {
    Tag<RewardStatus>(181),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
