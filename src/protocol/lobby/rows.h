/*
 * Declares the tag tables, so that the message files can define them and serializers.cpp can
 * gather them by direction.
 */
#pragma once

#include "net/wire/serializer.h"

// The messages of each source file, by tag.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {
// A new table needs its name here, its definition in a source file and an entry in the vector in
// serializers.cpp.
extern const Net::MessageRows connectionRows, loginRows, accountLinkRows, accountInformationRows, accountSettingsRows,
    chatRows, socialRows, groupRows, matchMakingRows, matchResultRows, localMatchRows, shopRows, tanksRows,
    developerRequestsRows, garageRows, acquisitionsRows, missionsRows, profileRows, rewardsRows, leaderboardsRows;
}

namespace LobbyAgentToGameClient {
// There is no developerRequestsRows in this direction.
extern const Net::MessageRows connectionRows, loginRows, accountLinkRows, accountInformationRows, accountSettingsRows,
    chatRows, socialRows, groupRows, matchMakingRows, matchResultRows, localMatchRows, shopRows, tanksRows, garageRows,
    acquisitionsRows, missionsRows, profileRows, rewardsRows, leaderboardsRows;
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
