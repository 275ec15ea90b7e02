/*
 * Numbers the leaderboard messages for both directions and orders ranking entries by rating.
 */
#include "protocol/lobby/leaderboards.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::leaderboardsRows = {
    Tag<RequestRanking>(255),
    Tag<RequestRankingMetaInfo>(261),
    Tag<RequestLeaderboardData>(282),
};

constinit const Net::MessageRows LobbyAgentToGameClient::leaderboardsRows = {
    Tag<RankingList>(160),  Tag<RankingMetaInfo>(167), Tag<LeaderboardData>(187),
    Tag<SeasonClosed>(193), Tag<SeasonData>(196),
};

int32_t LobbyAgentToGameClient::RankInfo::CompareTo(const RankInfo* other) const {
    if (!other) return 1;
    // Each comparison counts as 0 or 1: 1500 against 1200 gives 1 - 0 = 1, the reverse 0 - 1 = -1.
    // Subtracting the ratings instead could overflow int32_t.
    return (Rating > other->Rating) - (Rating < other->Rating);
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
