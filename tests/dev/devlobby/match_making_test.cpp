#include <gmock/gmock.h>
#include <sqlite3.h>

#include <set>

#include "dev/devlobby/lobby_fixture.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/local_match.h"

namespace Vornholt::Dev {
namespace {

using Common::GameMode;
using ToClient::MatchFinishedResult;
using enum Status;

/// A player who has been sent into a match on a game server.
struct DedicatedMatchTest : DevLobbyTest {
    std::optional<ScriptedGameServer> server{Lobby()};
    std::optional<ScriptedClient> client{Lobby()};
    ToServer::BeginMatch match;
    ToClient::MatchMakeResponse success;

    DedicatedMatchTest() {
        Lobby().Settings().Matches = "dedicated";
        server->Send(FromServer::LauncherReady());
        client->LogIn().RequestMatch(GameMode::Solo);
        match = server->Expect<ToServer::BeginMatch>();
        server->Send(FromServer::MatchReady());
        success = client->ExpectStatus({INPROGRESS, FOUND, START, SUCCESS});
    }

    void LoseServer() {
        server->Send(Oversized());
        server->WaitUntilClosed();
        // The socket closes before the lobby hears of it, and the time for a comeback counts from then.
        client->StepUntil([&] { return Lobby().RegisteredGameServers() == 0; }, "the lobby to miss its server");
    }
    /// The player waits for the next match, so the rewards are not shown to him.
    void ExpectPaidInTheQueue() {
        client->Expect<ToClient::UserTanks>();
        client->Expect<ToClient::UserAcquisitionClientData>();
        client->Expect<ToClient::RewardStatus>();
        client->ExpectNothing();
        EXPECT_EQ(client->Stored().BattlePoints, settings_.StartBattlePoints + 100);
    }
    /// When the match is over, and its server gets ready for the next one.
    void ExpectOthersToComeFirst() {
        client->ExpectFinished();
        client->RequestMatch(GameMode::Solo);
        client->ExpectStatus({INPROGRESS});
        ScriptedClient other(Lobby());
        other.LogIn().RequestMatch(GameMode::Solo);
        other.ExpectStatus({INPROGRESS});
        server->Send(FromServer::LauncherReady());
        EXPECT_EQ(server->Expect<ToServer::BeginMatch>().Players.at(0).AccountId, other.AccountId);
    }
    static FromServer::Chat Oversized() {
        FromServer::Chat chat;
        chat.message = std::string(GameServerFrameLimit, ' ');
        return chat;
    }
};

TEST_F(DevLobbyTest, HandsALocalMatchOverBeforeTheLastAnswer) {
    Lobby().Settings().MatchDelaySec = 2;
    ScriptedClient client(Lobby());
    client.LogIn().RequestMatch(GameMode::Coop, "Tank001");
    client.ExpectStatus({INPROGRESS});
    client.ExpectNothing();
    Pass(2);
    EXPECT_EQ(client.ExpectStatus({FOUND, START}).PlayMode, Common::GamePlayMode::Skirmish);
    const auto match = client.Expect<ToClient::LocalBeginMatch>().BeginMatch;
    const auto success = client.ExpectStatus({SUCCESS});

    EXPECT_TRUE(success.RunLocal);
    ASSERT_EQ(match->Players.size(), 1);
    EXPECT_EQ(match->FindPlayer(success.OneTimeToken)->TankId, "Tank001");
    EXPECT_EQ(match->Players[0].SkillLevels.size(), 4);
    EXPECT_EQ(match->Players[0].AvailableDrones.at(0).DroneModelId, "DroneModel003");
    EXPECT_EQ(success.MatchedPlayers.at(0).PlayerName, client.Stored().FullName());
}

TEST_F(DevLobbyTest, BeginsTheTutorialWithoutAWaitAndAlwaysInTheClient) {
    Lobby().Settings().MatchDelaySec = 2;
    Lobby().Settings().Matches = "dedicated";
    ScriptedClient client(Lobby());
    client.LogIn().RequestMatch(GameMode::Tutorial1, "");
    client.ExpectStatus({START});
    const auto match = client.Expect<ToClient::LocalBeginMatch>().BeginMatch;
    EXPECT_EQ(match->TeamSize, 1);
    EXPECT_EQ(match->Players.at(0).TankId, "Tank024");
    client.Report(
        {.PlayerToken = client.ExpectStatus({SUCCESS}).OneTimeToken, .PlayerState = Common::MatchPlayerState::Lost});
    client.ExpectFinished();
    EXPECT_TRUE(client.Stored().TutorialCompleted);
    EXPECT_EQ(client.Stored().TotalMatches, 0);
}

TEST_F(DevLobbyTest, RefusesARequestWithOneAnswer) {
    const struct {
        GameMode Mode;
        const char* Tank;
        const char* Supply;
        Status Refusal;
    } cases[] = {
        {GameMode::Solo, "Tank022", "", USER_DOES_NOT_OWN_TANK},
        {GameMode::Solo, "", "", USER_DOES_NOT_OWN_TANK},
        {GameMode::Solo, "Tank024", "Supply001", USER_DOES_NOT_OWN_SUPPLY},
        {GameMode::Simulated, "Tank024", "", FAILURE},
        {GameMode::Custom, "Tank024", "", FAILURE},
    };
    ScriptedClient client(Lobby());
    client.LogIn();
    for (const auto& [mode, tank, supply, refusal] : cases) {
        FromClient::RequestMatch request(tank, Common::Team::Team01);
        request.SelectedGameMode = mode;
        request.SelelectedSupply = supply;
        client.Send(request);
        client.ExpectStatus({refusal});
        client.ExpectNothing();
    }
}

TEST_F(DevLobbyTest, CancelsOnlyARequestThatIsOpen) {
    ScriptedClient client(Lobby());
    client.LogIn().RequestMatch(GameMode::NormalPvp);
    client.ExpectStatus({INPROGRESS, RETRY});
    client.Send(FromClient::AbortMatchMaking());
    client.ExpectStatus({CANCELLED});

    const auto result = client.BeginLocalMatch();
    client.Send(FromClient::AbortMatchMaking());
    client.Report(result);
    EXPECT_EQ(client.ExpectFinished().Result, MatchFinishedResult::Victory);
}

TEST_F(DevLobbyTest, TwoPlayersMeetAsOpponentsAmongBots) {
    ScriptedGameServer server(Lobby(), 7777);
    ScriptedClient first(Lobby()), second(Lobby());
    server.Send(FromServer::LauncherReady());
    first.LogIn().RequestMatch(GameMode::NormalPvp);
    first.ExpectStatus({INPROGRESS});
    Pass(15);
    Lobby().Accounts().Edit(second.LogIn().AccountId).EditTank("Tank001").Experience.Level = 7;
    second.RequestMatch(GameMode::NormalPvp, "Tank001");
    second.ExpectStatus({INPROGRESS});
    Pass(19);
    server.ExpectNothing();
    Pass(1);

    const auto match = server.Expect<ToServer::BeginMatch>();
    std::set<std::pair<Common::Team, std::string>> tanks;
    std::set<std::string> tokens;
    for (const auto& entry : match.Players) {
        tanks.emplace(entry.TeamId, *entry.TankId);
        tokens.insert(*entry.OneTimeToken);
        if (!entry.IsBot()) continue;
        EXPECT_EQ(entry.BotLevel, Common::BotMode::UtilityAI);
        EXPECT_EQ(entry.TankLevel, 7);
    }
    EXPECT_EQ(tanks.size(), 8);
    EXPECT_EQ(tokens.size(), 8);

    first.ExpectStatus({FOUND});
    first.ExpectNothing();
    server.Send(FromServer::MatchReady());
    server.Send(FromServer::MatchReady());
    const auto success = first.ExpectStatus({START, SUCCESS});
    EXPECT_EQ(success.IPAddress, "") << "it is where the client has found the lobby";
    EXPECT_EQ(success.Port, 7777);
    EXPECT_NE(second.ExpectStatus({FOUND, START, SUCCESS}).Team, success.Team);

    server.Report(match);
    EXPECT_EQ(first.ExpectFinished().Result, MatchFinishedResult::Victory);
    EXPECT_EQ(second.ExpectFinished().Result, MatchFinishedResult::Defeat);
}

TEST_F(DevLobbyTest, ARankedMatchWaitsUntilItIsFullAndAServerIsFree) {
    Lobby().Settings().TeamSize = 1;
    ScriptedGameServer server(Lobby()), other(Lobby(), 7101);
    ScriptedClient first(Lobby()), second(Lobby());
    first.LogIn().RequestMatch(GameMode::RankedPvp);
    first.ExpectStatus({INPROGRESS});
    other.Send(FromServer::LauncherReady());
    Pass(50);
    other.ExpectNothing();
    second.LogIn().RequestMatch(GameMode::RankedPvp);
    EXPECT_EQ(other.Expect<ToServer::BeginMatch>().Players.size(), 2);

    // Asking anew leaves that match; the next one has no server yet.
    first.RequestMatch(GameMode::RankedPvp);
    second.RequestMatch(GameMode::RankedPvp);
    first.ExpectStatus({FOUND, INPROGRESS});
    EXPECT_EQ(first.ExpectStatus({RETRY}).maxWaitTime, 0) << "nobody knows when a server will be free";
    second.ExpectStatus({INPROGRESS, FOUND, INPROGRESS, RETRY});
    server.ExpectNothing();
    server.Send(FromServer::LauncherReady());
    server.Expect<ToServer::BeginMatch>();
}

TEST_F(DevLobbyTest, WhoAsksAgainAndAgainKeepsNobodyFromHisMatch) {
    ScriptedGameServer server(Lobby());
    ScriptedClient player(Lobby()), pest(Lobby());
    server.Send(FromServer::LauncherReady());
    player.LogIn().RequestMatch(GameMode::NormalPvp);
    player.ExpectStatus({INPROGRESS});
    pest.LogIn();
    for (int i = 0; i < 4; ++i) {
        pest.RequestMatch(GameMode::NormalPvp, "Tank001");
        pest.ExpectStatus({INPROGRESS});
        player.ExpectNothing();
        Pass(15);
    }
    player.ExpectStatus({FOUND});
}

/// A host has one game server. Two friends play there, and the third one comes late.
struct LateFriendTest : DevLobbyTest {
    ScriptedGameServer server{Lobby()};
    ScriptedClient ann{Lobby()}, late{Lobby()};
    std::optional<ScriptedClient> ben{Lobby()};

    LateFriendTest() {
        server.Send(FromServer::LauncherReady());
        for (ScriptedClient* player : {&ann, &*ben}) player->LogIn().RequestMatch(GameMode::NormalPvp);
        for (ScriptedClient* player : {&ann, &*ben}) player->ExpectStatus({INPROGRESS});
        Pass(20);
        const auto match = server.Expect<ToServer::BeginMatch>();
        server.Send(FromServer::MatchReady());
        for (ScriptedClient* player : {&ann, &*ben}) {
            player->ExpectStatus({FOUND, START, SUCCESS});
            player->Send(FromClient::LobbyPing());  // they are on their way
            player->Expect<ToClient::LobbyPingResponse>();
        }

        late.LogIn().RequestMatch(GameMode::NormalPvp);
        late.ExpectStatus({INPROGRESS});
        Pass(20);
        EXPECT_EQ(late.ExpectStatus({RETRY}).maxWaitTime, 0) << "nobody knows when the match will be over";
        server.Report(match);
        for (ScriptedClient* player : {&ann, &*ben}) player->ExpectFinished();
        server.Send(FromServer::LauncherReady());
        server.ExpectNothing();
        EXPECT_EQ(late.ExpectStatus({RETRY}).maxWaitTime, 20 + 120) << "his screen counts from his request";
    }

    void PassOnline(double seconds) {
        Pass(seconds);
        for (ScriptedClient* player : {&ann, &*ben, &late}) player->ExpectNothing();
    }
    int64_t PeopleInNextMatch() {
        return std::ranges::count_if(server.Expect<ToServer::BeginMatch>().Players,
                                     [](const auto& entry) { return !entry.IsBot(); });
    }
};

TEST_F(LateFriendTest, PlaysTheNextMatchWithTheOthers) {
    PassOnline(25);
    ann.RequestMatch(GameMode::NormalPvp);
    ann.ExpectStatus({INPROGRESS, RETRY});
    Lobby().Settings().Matches = "dedicated";
    ScriptedClient other(Lobby());
    other.LogIn().RequestMatch(GameMode::Solo);
    other.ExpectStatus({INPROGRESS, RETRY});
    server.ExpectNothing();
    ben->RequestMatch(GameMode::NormalPvp);
    ben->ExpectStatus({INPROGRESS});
    Pass(20);
    EXPECT_EQ(PeopleInNextMatch(), 3);
}

TEST_F(LateFriendTest, WaitsForNobodyWhoHasLeftOrPlaysSomethingElse) {
    ann.BeginLocalMatch();
    server.ExpectNothing();
    ben.reset();
    server.ExpectNothing();
    Pass(15);
    EXPECT_EQ(PeopleInNextMatch(), 1);
}

TEST_F(LateFriendTest, WaitsForOneWhoseClientBeginsAnew) {
    const std::string token = ben->Token;
    ben.reset();
    Pass(5);
    ben.emplace(Lobby()).LogIn(token);
    PassOnline(30);
    server.ExpectNothing();
}

TEST_F(LateFriendTest, WaitsNoLongerThanTwoMinutes) {
    for (const double seconds : {30, 30, 30, 29}) PassOnline(seconds);
    server.ExpectNothing();
    Pass(1);
    EXPECT_EQ(PeopleInNextMatch(), 1);
}

TEST_F(DevLobbyTest, PlayersAreSentToTheAddressThatAServerTells) {
    Lobby().Settings().Matches = "dedicated";
    ScriptedGameServer server(Lobby(), 7201, "203.0.113.7");
    ScriptedClient client(Lobby());
    server.Send(FromServer::LauncherReady());
    client.LogIn().RequestMatch(GameMode::Solo);
    server.Expect<ToServer::BeginMatch>();
    server.Send(FromServer::MatchReady());
    EXPECT_EQ(client.ExpectStatus({INPROGRESS, FOUND, START, SUCCESS}).IPAddress, "203.0.113.7");
}

TEST_F(DedicatedMatchTest, GoesOnWhenAnotherServerClaimsItsPort) {
    ScriptedGameServer other(Lobby());
    EXPECT_THAT(*other.Expect<ToServer::StatusMessage>().message, testing::HasSubstr("is sent away"));
    other.WaitUntilClosed();
    ScriptedGameServer(Lobby(), 7101).ExpectNothing();
    server->Report(match);
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Victory);
}

TEST_F(DedicatedMatchTest, WhoDoesNotComeWaitsBehindTheOthersForTheNextOne) {
    FromServer::PlayerTimeout timeout;
    timeout.AccountId = client->AccountId;
    server->Send(timeout);
    server->Report(match);
    ExpectOthersToComeFirst();
}

TEST_F(DevLobbyTest, WhoCancelsAtTheLastMomentHasNotKeptAServerForNothing) {
    Lobby().Settings().Matches = "dedicated";
    ScriptedGameServer server(Lobby());
    ScriptedClient player(Lobby()), other(Lobby());
    server.Send(FromServer::LauncherReady());
    player.LogIn().RequestMatch(GameMode::Solo);
    const auto match = server.Expect<ToServer::BeginMatch>();
    player.Send(FromClient::AbortMatchMaking());
    player.ExpectStatus({INPROGRESS, FOUND, CANCELLED});
    server.Send(FromServer::MatchReady());
    EXPECT_EQ(server.Expect<ToServer::KickPlayer>().OneTimeToken, match.Players.at(0).OneTimeToken)
        << "the others would wait for him";
    FromServer::PlayerTimeout timeout;
    timeout.AccountId = player.AccountId;
    server.Send(timeout);
    server.Report(match);

    player.RequestMatch(GameMode::Solo);
    player.ExpectStatus({INPROGRESS, RETRY});
    other.LogIn().RequestMatch(GameMode::Solo);
    other.ExpectStatus({INPROGRESS, RETRY});
    server.Send(FromServer::LauncherReady());
    EXPECT_EQ(server.Expect<ToServer::BeginMatch>().Players.at(0).AccountId, player.AccountId);
}

TEST_F(DedicatedMatchTest, SoDoesWhoLeavesItToItself) {
    FromServer::MatchResult result;
    result.EndReason = Common::MatchEndReason::AbortMatch;
    result.PlayerResults = {{.PlayerToken = success.OneTimeToken, .PlayerState = Common::MatchPlayerState::Aborted}};
    server->Send(result);
    server->Expect<ToServer::ResetMatch>();
    ExpectOthersToComeFirst();
}

TEST_F(DedicatedMatchTest, EndsForTheSakeOfOthersWhenAllHaveAskedForAnotherOne) {
    client->RequestMatch(GameMode::Solo);
    client->ExpectStatus({INPROGRESS, RETRY});
    server->Expect<ToServer::ResetMatch>();
}

TEST_F(DedicatedMatchTest, EndsWhenItsPlayerHasAskedForAnotherOneWhileItsServerStalled) {
    for (const bool isLinkLost : {false, true}) {
        SCOPED_TRACE(isLinkLost);
        isLinkLost ? LoseServer() : Pass(5);
        client->RequestMatch(GameMode::Solo);
        client->ExpectStatus({INPROGRESS, RETRY});
        if (isLinkLost) server.emplace(Lobby()).Send(FromServer::MatchReady());
        server->Expect<ToServer::ResetMatch>();
        server->Send(FromServer::LauncherReady());
        server->ExpectLast<ToServer::BeginMatch>();  // a server that comes back may be reset twice
        server->Send(FromServer::MatchReady());
        client->ExpectStatus({FOUND, START, SUCCESS});
    }
}

TEST_F(DedicatedMatchTest, GivesItsServerToOthersWhenNoClientAnswers) {
    ScriptedClient other(Lobby());
    other.LogIn().RequestMatch(GameMode::Solo);
    other.ExpectStatus({INPROGRESS, RETRY});
    Pass(14);
    server->ExpectNothing();
    Pass(1);
    server->Expect<ToServer::ResetMatch>();
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Invalid);
    client->RequestMatch(GameMode::Solo);
    client->ExpectStatus({INPROGRESS});

    server->Send(FromServer::LauncherReady());
    EXPECT_EQ(server->Expect<ToServer::BeginMatch>().Players.at(0).AccountId, other.AccountId);
}

TEST_F(DedicatedMatchTest, WaitsForAPlayerWhoIsOnHisWayHoweverLongHeLoads) {
    client->Send(FromClient::LobbyPing());
    client->Expect<ToClient::LobbyPingResponse>();
    ScriptedClient other(Lobby());
    other.LogIn().RequestMatch(GameMode::Solo);
    other.ExpectStatus({INPROGRESS, RETRY});
    Pass(20);
    server->ExpectNothing();
}

TEST_F(DevLobbyTest, GivesUpOnAServerThatDoesNotSetItsMatchUp) {
    Lobby().Settings().Matches = "dedicated";
    ScriptedGameServer server(Lobby());
    ScriptedClient client(Lobby());
    server.Send(FromServer::LauncherReady());
    client.LogIn().RequestMatch(GameMode::Solo);
    client.ExpectStatus({INPROGRESS, FOUND});
    Pass(60);
    client.ExpectStatus({FAILURE});
    server.WaitUntilClosed();

    ScriptedGameServer late(Lobby());
    late.Send(FromServer::MatchReady());
    late.Expect<ToServer::ResetMatch>();
    late.Send(FromServer::LauncherReady());
    client.RequestMatch(GameMode::Solo);
    late.Expect<ToServer::BeginMatch>();
    late.Send(FromServer::MatchReady());
    client.ExpectStatus({INPROGRESS, FOUND, START, SUCCESS});
}

TEST_F(DevLobbyTest, OfTwoFreeServersTheOneThatHangsGetsNoMatch) {
    Lobby().Settings().Matches = "dedicated";
    ScriptedGameServer hanging(Lobby()), other(Lobby(), 7101);
    for (ScriptedGameServer* server : {&hanging, &other}) {
        server->Send(FromServer::LauncherReady());
        server->ExpectNothing();
    }
    Pass(5);
    other.ExpectNothing();
    ScriptedClient client(Lobby());
    client.LogIn().RequestMatch(GameMode::Solo);
    other.Expect<ToServer::BeginMatch>();
}

TEST_F(DedicatedMatchTest, ARepeatedResultIsAnsweredAndBookedOnce) {
    server->Report(match);
    server->Report(match);
    client->ExpectFinished();
    client->ExpectNothing();
    EXPECT_EQ(client->Stored().BattlePoints, settings_.StartBattlePoints + 100);
}

TEST_F(DedicatedMatchTest, ItsPlayerCannotReportIt) {
    client->Report({.PlayerToken = success.OneTimeToken, .PlayerState = Common::MatchPlayerState::Won});
    client->ExpectNothing();
}

TEST_F(DedicatedMatchTest, GoesOnWhenItsServerComesBack) {
    LoseServer();
    Pass(25);
    server.emplace(Lobby()).ExpectNothing();
    Pass(25);
    server->Report(match);
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Victory);
}

TEST_F(DedicatedMatchTest, GoesOnInACopyOfTheAccountsThatWasMadeMeanwhile) {
    const std::string copy = folder_ + "/backup.db", token = client->Token;
    sqlite3* reader = nullptr;
    ASSERT_EQ(sqlite3_open_v2(settings_.DataFile.c_str(), &reader, SQLITE_OPEN_READONLY, nullptr), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(reader, ("VACUUM INTO '" + copy + "'").c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(reader);
    settings_.DataFile = copy;
    Restart();

    client.emplace(Lobby()).LogIn(token);
    server.emplace(Lobby()).ExpectNothing();
    client->Send(FromClient::ReconnectMatch());
    EXPECT_EQ(client->ExpectStatus({INPROGRESS, START, SUCCESS}).OneTimeToken, success.OneTimeToken);
    server->Report(match);
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Victory);
    EXPECT_EQ(client->Stored().BattlePoints, settings_.StartBattlePoints + 100);
}

TEST_F(DedicatedMatchTest, ItsPlayersAreExpectedBackByALobbyThatHasBegunMeanwhile) {
    Restart();
    server.emplace(Lobby());
    ScriptedClient late(Lobby());
    late.LogIn().RequestMatch(GameMode::NormalPvp);
    late.ExpectStatus({INPROGRESS, RETRY});
    server->Report(match);
    server->Send(FromServer::LauncherReady());
    EXPECT_EQ(late.ExpectStatus({RETRY}).maxWaitTime, 120);
}

TEST_F(DedicatedMatchTest, IsAbortedWhenItsServerStaysAway) {
    LoseServer();
    Pass(30);
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Invalid);
}

TEST_F(DedicatedMatchTest, CountsAllTheSameWhenItsResultComesLate) {
    LoseServer();
    Pass(30);
    client->ExpectFinished();
    const std::string token = client->Token;
    Restart();
    client.emplace(Lobby()).LogIn(token);
    for (int wait = 0; wait < 2; ++wait) {
        Pass(40);
        client->ExpectNothing();
    }
    server.emplace(Lobby()).Report(match);
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Victory);
}

TEST_F(DedicatedMatchTest, IsPaidToOneWhoWaitsForTheNextMatchWithoutTakingHimAway) {
    LoseServer();
    client->RequestMatch(GameMode::NormalPvp);
    client->ExpectStatus({INPROGRESS, RETRY});
    server.emplace(Lobby()).Report(match);
    ExpectPaidInTheQueue();
}

TEST_F(DedicatedMatchTest, IsPaidThoughItsServerHasDroppedOffTheNetworkWithoutAWord) {
    Pass(5);
    client->RequestMatch(GameMode::NormalPvp);
    client->ExpectStatus({INPROGRESS, RETRY});
    server->Report(match);
    ExpectPaidInTheQueue();
}

TEST_F(DedicatedMatchTest, TakesNobodyBackWhoHasALocalMatchMeanwhile) {
    LoseServer();
    Lobby().Settings().Matches = "auto";
    const auto victory = client->BeginLocalMatch();
    const std::string token = client->Token;
    client.emplace(Lobby());
    server.emplace(Lobby()).Send(FromServer::MatchReady());
    server->ExpectNothing();
    client->LogIn(token).Report(victory);
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Victory);
}

TEST_F(DevLobbyTest, AMatchCountsForTheOthersWhenAnAccountHasGivenWayToANewcomer) {
    ScriptedGameServer server(Lobby());
    std::optional<ScriptedClient> gone(Lobby());
    ScriptedClient player(Lobby());
    server.Send(FromServer::LauncherReady());
    for (ScriptedClient* client : {&*gone, &player}) client->LogIn().RequestMatch(GameMode::NormalPvp);
    player.ExpectStatus({INPROGRESS});
    Pass(20);
    const auto match = server.Expect<ToServer::BeginMatch>();
    server.Send(FromServer::MatchReady());
    player.ExpectStatus({FOUND, START, SUCCESS});
    const int64_t goneId = gone->AccountId;
    gone.reset();
    player.ExpectNothing();
    Lobby().Accounts().Remove(goneId);
    server.Report(match);
    EXPECT_EQ(player.ExpectFinished().Result, MatchFinishedResult::Defeat);
}

TEST_F(DedicatedMatchTest, IsAbortedWhenItsServerHasStartedAnew) {
    LoseServer();
    server.emplace(Lobby()).Send(FromServer::LauncherReady());
    EXPECT_EQ(client->ExpectFinished().Result, MatchFinishedResult::Invalid);
}

TEST_F(DedicatedMatchTest, AClientThatHasStartedAnewComesBackWithItsToken) {
    Lobby().Settings().Tutorial = true;
    const std::string token = client->Token;
    client.emplace(Lobby()).LogIn(token);
    client->Send(FromClient::RequestGlobalServerData());
    EXPECT_TRUE(client->Expect<ToClient::GlobalServerData>().DisableTutorial);
    client->Send(FromClient::RequestActiveMatchData());
    EXPECT_TRUE(client->Expect<ToClient::ActiveMatchData>().AccountIsInActiveMatch);
    client->Send(FromClient::ReconnectMatch());
    EXPECT_EQ(client->ExpectStatus({INPROGRESS, START, SUCCESS}).OneTimeToken, success.OneTimeToken);
}

TEST_F(DedicatedMatchTest, IsOfferedOnceToAPlayerOnTheMainScreenAndWithdrawnAtItsEnd) {
    for (const double seconds : {4, 2, 1}) {
        Pass(seconds);
        client->Send(FromClient::LobbyPing());
        client->Expect<ToClient::LobbyPingResponse>();
        if (seconds == 2) {
            EXPECT_EQ(client->Expect<ToClient::ReconnectMatchData>().TankIdInMatch, "Tank024");
        }
    }
    server->Report(match);
    EXPECT_FALSE(client->Expect<ToClient::ReconnectMatchData>().TankIdInMatch);
    client->ExpectFinished();
    client->Send(FromClient::ReconnectMatch());
    client->ExpectStatus({FAILURE});
}

}  // namespace
}  // namespace Vornholt::Dev
