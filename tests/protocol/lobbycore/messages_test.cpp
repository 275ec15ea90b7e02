#include "protocol/lobbycore/messages.h"

#include "net/wire/hex.h"
#include "net/wire/round_trip.h"

namespace Vornholt::LobbyCoreGameServerProtocol {
namespace {

TEST(LobbyCore, RoundTrips) {
    using namespace GameServerToLobbyCore;
    Net::ExpectRoundTrips<RegisterGameServer, Chat, MatchResult, LauncherReady, Alive, AliveResponse, MatchReady,
                          PlayerTimeout>(VornholtGameServerToLobbyCoreProtocolSerializer);
}

TEST(LobbyCore, RoundTripsTowardsTheGameServer) {
    using namespace LobbyCoreToGameServer;
    Net::ExpectRoundTrips<StatusMessage, ChatServer, BeginMatch, ResetMatch, KickPlayer, Alive, AliveResponse>(
        VornholtLobbyCoreToGameServerProtocolSerializer);
}

}  // namespace
}  // namespace Vornholt::LobbyCoreGameServerProtocol
