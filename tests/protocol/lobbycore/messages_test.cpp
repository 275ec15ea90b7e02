#include "protocol/lobbycore/messages.h"

#include "net/wire/hex.h"
#include "net/wire/round_trip.h"

namespace Vornholt::LobbyCoreGameServerProtocol {
namespace {

using namespace Common;

std::string Frame(const auto& message) { return Net::ToHex(message.Protocol.Encode(message)->Frame); }

// The dates of a new `MatchResult`, which are always written.
const std::string noDates = "1A 04 08 01 10 0F 22 04 08 01 10 0F";

TEST(GameServerToLobbyCore, RoundTrips) {
    using namespace GameServerToLobbyCore;
    Net::ExpectRoundTrips<RegisterGameServer, Chat, MatchResult, LauncherReady, Alive, AliveResponse, MatchReady,
                          PlayerTimeout>(VornholtGameServerToLobbyCoreProtocolSerializer);
}

TEST(GameServerToLobbyCore, WritesTheBytesThatTheLobbyCoreKnows) {
    using namespace GameServerToLobbyCore;
    MatchResult result;
    EXPECT_EQ(Frame(result), "0F B2 06 0C " + noDates);
    result.WinningTeam = Team::TeamInvalid;
    EXPECT_EQ(Frame(result), "1A B2 06 17 08 FF FF FF FF FF FF FF FF FF 01 " + noDates);

    result.WinningTeam = {};
    PlayerResult& player = result.PlayerResults.emplace_back();
    EXPECT_EQ(Frame(result), "14 B2 06 11 " + noDates + " 2A 03 F2 01 00") << "the mission results of a new player";
    player.AccountId = 0;
    player.GainedComponentIds["a"] = 0;
    player.ItemConfigurationData[ItemType::None];
    player.RewardList.emplace_back();
    EXPECT_EQ(Frame(result),
              "28 B2 06 25 " + noDates + " 2A 17 10 00 82 01 05 0A 01 61 10 00 CA 01 00 D2 01 04 08 00 12 00 F2 01 00");

    EXPECT_EQ(Frame(BaseMessage()), "00");
    EXPECT_EQ(Frame(LauncherReady()), "03 BA 06 00");
}

TEST(GameServerToLobbyCore, RefusesRewardsWithoutTitle) {
    const auto decode = [](const std::string& reward) {
        return VornholtGameServerToLobbyCoreProtocolSerializer.Decode(
            Net::FromHex("B2 06 07 2A 05 CA 01 02 10 " + reward));
    };
    EXPECT_NO_THROW(decode("21"));
    EXPECT_THROW(decode("00"), Net::WireError);
    EXPECT_THROW(decode("22"), Net::WireError);
}

TEST(GameServerToLobbyCore, HidesTokensInLogs) {
    using namespace GameServerToLobbyCore;
    MatchResult result;
    result.BeginUtc = Engine::DateTime::FromDate(2026, 2, 3, 4, 5, 6);
    result.PlayerResults.resize(2);
    result.PlayerResults[0].PlayerToken = "secret";
    result.PlayerResults[0].AccountId = 7;
    const std::string text = result.ToString();
    EXPECT_EQ(text.find("secret"), text.npos);
    EXPECT_NE(text.find("PlayerToken: ***, AccountId: 7, PlayerTeam: TeamNeutral, "), text.npos) << text;
    EXPECT_NE(text.find(" }, PlayerResult = { PlayerToken: , AccountId: , "), text.npos) << text;

    PlayerTimeout timeout;
    timeout.PlayerToken = "secret";
    EXPECT_EQ(timeout.ToString(), "PlayerTimeout = { PlayerToken: ***, AccountId: 0 }");
}

TEST(LobbyCoreToGameServer, RoundTrips) {
    using namespace LobbyCoreToGameServer;
    Net::ExpectRoundTrips<StatusMessage, ChatServer, BeginMatch, ResetMatch, KickPlayer, Alive, AliveResponse>(
        VornholtLobbyCoreToGameServerProtocolSerializer);
}

TEST(LobbyCoreToGameServer, WritesTheBytesThatGameServersKnow) {
    using namespace LobbyCoreToGameServer;
    BeginMatch match;
    EXPECT_EQ(Frame(match), "03 B2 06 00");
    match.ComponentTankLevelRequirements.resize(3);
    match.DevelopmentRights = static_cast<DevelopmentRights>(17);
    match.Players.emplace_back().TeamId = Team::TeamInvalid;
    EXPECT_EQ(Frame(match), "18 B2 06 15 1A 0B 18 FF FF FF FF FF FF FF FF FF 01 28 11 38 00 38 00 38 00");
}

TEST(LobbyCoreToGameServer, FindsPlayersByToken) {
    LobbyCoreToGameServer::BeginMatch match;
    match.Players.resize(4);
    match.Players[1].OneTimeToken = "";
    match.Players[2].OneTimeToken = match.Players[3].OneTimeToken = "token";
    EXPECT_EQ(match.FindPlayer("token"), &match.Players[2]);
    EXPECT_EQ(match.FindPlayer("other"), nullptr);
    EXPECT_EQ(match.FindPlayer(""), nullptr) << "an empty token belongs to nobody";
    EXPECT_EQ(match.FindPlayer({}), nullptr);
}

}  // namespace
}  // namespace Vornholt::LobbyCoreGameServerProtocol
