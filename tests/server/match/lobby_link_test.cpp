#include "engine/core/log_outputs.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "net/link/intern_connection.h"
#include "server/match/server_map_main.h"
#include "server/match/server_map_service.h"
#include "support/match/scripted_lobby_core.h"

namespace Vornholt::Game::Server {
namespace {

using Common::Team;

/// A dedicated match whose lobby core is in this process, so that seconds pass as fast as steps.
struct LobbyLink : testing::Test {
    LobbyLink() {
        ServerContext& context = ServerContext::Current();
        context.LocalServer = false;
        context.GameServerLocalIP = "127.0.0.1";
        context.GameServerPort = 0;
        context.GameServerLobbyPort = lobby.Port();
        LobbyCoreClient::Shared(std::make_shared<Net::InternConnection>(LobbyCoreClient::Protocol));
        match.AfterStep = [this] { lobby.ProcessEvents(); };
        match.KeepOnlyMapObjects();
    }

    ScriptedLobbyCore lobby;
    MatchHarness match;
    ScriptedClient& anna = match.AddPlayer(Team::Team01);
};

TEST_F(LobbyLink, ALobbyCoreThatWasAwayGetsTheResultOnce) {
    match.Play();
    lobby.Stop();
    match.Run(1);
    match.Service().FinishMatch(Common::MatchEndReason::EndMatch);
    match.Run(12);
    lobby.Clear();
    lobby.StartAgain();
    match.Run(11);
    EXPECT_EQ(lobby.Received<ToLobbyCore::RegisterGameServer>().size(), 1u);
    EXPECT_EQ(lobby.Received<ToLobbyCore::MatchResult>().size(), 1u);
    EXPECT_TRUE(lobby.Received<ToLobbyCore::MatchReady>().empty());
}

TEST_F(LobbyLink, AResultThatWasAcknowledgedIsNotSentAgain) {
    match.Play();
    ServerMapMain& host = ServerMapMain::Current();
    host.MapService()->OnServerReset.Clear();  // so that the match outlasts a reconnect
    host.SimulateRegularEndMatch();
    match.Run(1);
    lobby.Send(FromLobbyCore::ResetMatch());
    match.Run(1);
    lobby.Stop();
    lobby.StartAgain();
    match.Run(6);
    EXPECT_EQ(lobby.Received<ToLobbyCore::RegisterGameServer>().size(), 2u);
    EXPECT_EQ(lobby.Received<ToLobbyCore::MatchResult>().size(), 1u);
}

TEST_F(LobbyLink, AResetThatCrossesTheEndOfTheMatchDoesNotCostItsResult) {
    match.Play();
    match.Service().FinishMatch(Common::MatchEndReason::EndMatch);
    lobby.Send(FromLobbyCore::ResetMatch());
    lobby.Stop();  // the server has stalled for so long that its link is lost, too
    lobby.StartAgain();
    match.Run(6);
    EXPECT_EQ(lobby.Received<ToLobbyCore::MatchResult>().size(), 1u);
}

TEST_F(LobbyLink, ARunningMatchIsAnnouncedAgainAfterAReconnect) {
    match.Play();
    lobby.Stop();
    lobby.Clear();
    lobby.StartAgain();
    match.Run(4.5);
    EXPECT_TRUE(lobby.Messages.empty());
    match.Run(5);
    EXPECT_EQ(lobby.Received<ToLobbyCore::MatchReady>().size(), 1u);
    EXPECT_GE(lobby.Received<ToLobbyCore::Alive>().size(), 2u);
}

TEST_F(LobbyLink, WhyTheLobbyCoreSendsItAwayIsLoggedOnceAndWhenItDoesNotAnyMore) {
    match.Configuration.LobbyCoreAliveRequestIntervalMs = -1;  // else the lobby core would answer
    match.Play();
    FromLobbyCore::StatusMessage refusal;
    refusal.message = "Your port is taken.";
    for (int attempt = 0; attempt < 3; ++attempt) {
        lobby.Send(refusal);
        match.Step(2);
        lobby.Stop();
        lobby.StartAgain();
        match.Run(6);
    }
    const std::vector<std::string> warnings = match.Warnings();
    EXPECT_EQ(
        std::ranges::count_if(warnings, [](const auto& line) { return line.find("Your port is taken.") != line.npos; }),
        1);

    std::vector<std::string> lines;
    Engine::AddLogOutput({.Layout = "%message", .Write = [&](const auto& line) { lines.push_back(line); }},
                         "LobbyCoreClient");
    for (int answer = 0; answer < 2; ++answer) lobby.Send(FromLobbyCore::AliveResponse());
    match.Step(2);
    Engine::ResetLogOutputs();
    EXPECT_EQ(lines, std::vector<std::string>{"connection to lobby core established"});
}

TEST_F(LobbyLink, OnlyMissingHumansAreReported) {
    match.AddPlayer(Team::Team02);
    match.AddBot(Team::Team02, "NoTank");
    match.ExpectError("couldn't load MapObjectSpecification NoTank");
    match.Configuration.WaitingForPlayersTimeout = 1;
    match.Start();
    anna.Login();
    match.Run(2);
    ASSERT_EQ(lobby.Received<ToLobbyCore::PlayerTimeout>().size(), 1u);
    EXPECT_EQ(lobby.Last<ToLobbyCore::PlayerTimeout>().AccountId, 2);
}

TEST_F(LobbyLink, WhoLeavesAMatchToNobodyIsReportedToo) {
    match.Configuration.WaitingForPlayersTimeout = 1;
    match.Start();
    match.Run(2);
    EXPECT_EQ(lobby.Last<ToLobbyCore::PlayerTimeout>().AccountId, 1);
}

TEST_F(LobbyLink, AKickedPlayerStaysOutAndABotDrivesForHim) {
    match.Play();
    FromLobbyCore::KickPlayer kick;
    kick.OneTimeToken = anna.Token;
    lobby.Send(kick);
    match.Step(2);
    EXPECT_FALSE(anna.IsConnected());
    for (const bool asSpectator : {false, true}) {
        anna.Login(asSpectator);
        EXPECT_FALSE(anna.IsConnected());
    }
    EXPECT_TRUE(anna.Tank().IsAIControlled);
}

TEST_F(LobbyLink, NobodyWaitsForAPlayerWhoWasKickedBeforeHeCame) {
    const ScriptedClient& ben = match.AddPlayer(Team::Team02);
    match.Start();
    anna.Login();
    match.Run(1);
    EXPECT_EQ(match.Service().GameState(), Common::ServerMapState::WaitingForPlayers);
    FromLobbyCore::KickPlayer kick;
    kick.OneTimeToken = ben.Token;
    lobby.Send(kick);
    match.Run(1);
    EXPECT_EQ(match.Service().GameState(), Common::ServerMapState::PreparationPhase);
}

}  // namespace
}  // namespace Vornholt::Game::Server
