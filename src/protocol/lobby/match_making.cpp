/*
 * Ties the match making messages of each direction to their tags. It also holds the longer bodies
 * that the header leaves out: the full constructor of MatchMakeResponse and the readable texts of
 * two answers.
 */
#include "protocol/lobby/match_making.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::matchMakingRows = {
    Tag<RequestMatch>(202),
    Tag<AbortMatchMaking>(205),
    Tag<ReconnectMatch>(251),
    Tag<RequestActiveMatchData>(299),
};

constinit const Net::MessageRows LobbyAgentToGameClient::matchMakingRows = {
    Tag<MatchMakeResponse>(103),  Tag<MatchAcceptResponse>(110), Tag<MatchMakingDelay>(179),
    Tag<ReconnectMatchData>(197), Tag<ActiveMatchData>(201),
};

// Fills nine members. Status, MatchedPlayers, PlayMode and both wait times keep their defaults, so
// the caller has to set Status itself before the response says anything about success.
LobbyAgentToGameClient::MatchMakeResponse::MatchMakeResponse(Text ipAddress, int32_t port, Text hostName,
                                                             Text oneTimeToken, Common::Team teamIn,
                                                             Common::GameMode gameMode, int32_t neededPlayers,
                                                             bool runLocal, bool useUdp)
    : IPAddress(std::move(ipAddress)),
      Port(port),
      HostName(std::move(hostName)),
      OneTimeToken(std::move(oneTimeToken)),
      Team(teamIn),
      GameMode(gameMode),
      NeededPlayers(neededPlayers),
      RunLocal(runLocal),
      UseUdp(useUdp) {}

// The stars take the place of OneTimeToken, which must not reach a log. Keep them if you extend
// the text. Of the matched players only the number is shown.
std::string LobbyAgentToGameClient::MatchMakeResponse::ToString() const {
    return Engine::Format("MatchMakeResponse = {{ Token: {0}, Team: {1}, Status: {2}, matched players count : {3} }}",
                          "***", Team, Status, MatchedPlayers.size());
}

std::string LobbyAgentToGameClient::MatchAcceptResponse::ToString() const {
    return Engine::Format("MatchAcceptResponse = {{ NumAccepts: {0}, NumDeclines: {1} }}", NumAccepts, NumDeclines);
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
