/*
 * Joins the tag tables into one list for each direction and builds a serializer from each list.
 * The two directions stay apart, so a tag has to be unique only within its own.
 */
#include "protocol/lobby/base_message.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {
// Tables defined with constinit are ready before this vector is filled at startup, whatever the
// order of the source files. Inside this namespace the plain names mean the client's tables.
static const std::vector<Net::MessageRows> rows = {connectionRows,      loginRows,
                                                   accountLinkRows,     accountInformationRows,
                                                   accountSettingsRows, chatRows,
                                                   socialRows,          groupRows,
                                                   matchMakingRows,     matchResultRows,
                                                   localMatchRows,      shopRows,
                                                   tanksRows,           developerRequestsRows,
                                                   garageRows,          acquisitionsRows,
                                                   missionsRows,        profileRows,
                                                   rewardsRows,         leaderboardsRows};
}

namespace LobbyAgentToGameClient {
// A table that is declared in rows.h but not listed here does not reach the serializer.
static const std::vector<Net::MessageRows> rows = {
    connectionRows,  loginRows,  accountLinkRows,  accountInformationRows, accountSettingsRows, chatRows,
    socialRows,      groupRows,  matchMakingRows,  matchResultRows,        localMatchRows,      shopRows,
    tanksRows,       garageRows, acquisitionsRows, missionsRows,           profileRows,         rewardsRows,
    leaderboardsRows};
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol

namespace Vornholt {

using namespace LobbyAgentGameClientProtocol;

// Must stay below the vectors, since objects of one source file are initialized from top to
// bottom. Startup code of other files can't count on either serializer being ready.
const Net::Serializer VornholtGameClientToLobbyAgentProtocolSerializer =
    Net::SerializerOf<GameClientToLobbyAgent::BaseMessage>(GameClientToLobbyAgent::rows);

const Net::Serializer VornholtLobbyAgentToGameClientProtocolSerializer =
    Net::SerializerOf<LobbyAgentToGameClient::BaseMessage>(LobbyAgentToGameClient::rows);

}  // namespace Vornholt
