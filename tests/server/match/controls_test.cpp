#include <gmock/gmock.h>

#include "engine/core/log_outputs.h"
#include "engine/core/random.h"
#include "game/server/objects/server_tank.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "server/match/server_map_main.h"
#include "server/match/server_map_service.h"
#include "support/match/match_harness.h"

// What a host or a developer may do to a match, beside its regular course.
namespace Vornholt::Game::Server {
namespace {

using Common::MatchEndReason;
using Common::Team;
using testing::Contains;
using testing::HasSubstr;

struct Controls : testing::Test {
    Controls() {
        match.KeepOnlyMapObjects();
        match.AddBot(Team::Team02, "Tank001", Common::BotMode::UtilityAI);
    }
    ~Controls() override { Engine::ResetLogOutputs(); }

    static ServerMapMain& Host() { return ServerMapMain::Current(); }
    static ServerMapService& Service() { return *Host().MapService(); }
    /// All lines from now on, each behind its context.
    void Listen() {
        Engine::AddLogOutput({"%ndc|%message", {}, [this](const auto& line) { lines.push_back(line); }});
    }

    std::vector<std::string> lines;
    MatchHarness match;
    ScriptedClient& anna = match.AddPlayer(Team::Team01);
    ScriptedClient& bert = match.AddPlayer(Team::Team02);
};

TEST_F(Controls, ALogoutTakesThePlayerOutAndLeavesHisTank) {
    match.Play();
    const auto tank = anna.Player().Tank;
    Service().OnPlayerLogout(anna.Player().Connection);
    anna.Clear();
    match.Run(1);
    EXPECT_EQ(Service().ConnectedPlayers().size(), 2u);
    EXPECT_TRUE(anna.Messages.empty());
    EXPECT_EQ(tank->Owner()->PlayerName, "Player1");

    anna.Send(FromClient::TimeSyncRequest());
    match.Step(2);
    EXPECT_FALSE(anna.IsConnected()) << "she is a stranger now";
    EXPECT_TRUE(bert.IsConnected());
}

TEST_F(Controls, AResetIsRefusedUntilAllAreKicked) {
    ScriptedClient &spectator = match.AddClient(anna.Token), &stranger = match.AddClient("");
    match.Play();
    spectator.Login(true);
    stranger.Connect();
    Service().TryServerReset();
    match.Step(2);
    ASSERT_TRUE(ServerMapMain::IsHostingMatch());

    Service().KickPlayers();
    match.Run(2);  // the bot drives on
    EXPECT_TRUE(Service().Clients().empty());
    for (const auto* client : {&anna, &bert, &spectator, &stranger}) EXPECT_FALSE(client->IsConnected());

    Listen();
    Service().TryServerReset();
    match.Step(2);
    EXPECT_FALSE(ServerMapMain::IsHostingMatch());
    EXPECT_THAT(lines, Contains(HasSubstr("got server reset signal")));
}

TEST_F(Controls, WhatIsLoggedForAClientsMessageNamesTheClient) {
    match.Setup.GameMode = Common::GameMode::Solo;
    match.Start();
    Listen();
    anna.Login();
    anna.Send(FromClient::AbortMatchRequest());
    match.Step();
    EXPECT_THAT(lines, Contains(HasSubstr("player: null|on player login")));
    EXPECT_THAT(lines, Contains(HasSubstr("player: " + std::to_string(anna.Player().ClientId) + "|Match finished")));
}

TEST_F(Controls, OrdersThatHoldNoNumberTakeOneLineOfTheLog) {
    match.Play();
    Listen();
    FromClient::ActivateUnitSkill cast;
    cast.TargetPosition = {NAN, 0, 0};
    for (int i = 0; i < 50; ++i) anna.Command(cast);
    match.Run(0.5);
    EXPECT_THAT(lines, testing::ElementsAre(HasSubstr("not finite")));
}

TEST_F(Controls, ATankReturnsToASampleOfItsHistory) {
    match.Play();
    match.Run(1);
    ServerTank& tank = anna.Tank();
    const ServerMapPlayerHistoricData sample = Service().GetHistoricalDataOfPlayer(anna.Player().ClientId)->back();
    tank.SetHullPoints(10);
    tank.SetEnergyPoints(0);
    tank.SetPosition({250, 0, 200});
    anna.Player().RestoreHistoricalData(sample);
    EXPECT_EQ(tank.HullPoints(), tank.MaxHullPoints());
    EXPECT_EQ(tank.EnergyPoints(), tank.MaxEnergyPoints());
    EXPECT_EQ(tank.Position(), sample.position);
}

TEST_F(Controls, ADeveloperStartsAMatchRunsItFasterAndForcesItsEnd) {
    match.Prepare();
    Host().FakeStartMatch();
    Host().sessionDumpPlaybackSpeed = 3;
    match.Step(2);
    EXPECT_EQ(Service().CurrentTick() - Service().InMatchStartTick(), 6u);
    Host().FakeEndMatch();
    EXPECT_EQ(Service().MatchResult()->EndReason, MatchEndReason::Forced);
}

TEST_F(Controls, AFailureInOnePlayersRewardsCostsNeitherTheOthersTheirsNorTheClientsTheEnd) {
    // Only the bonus for a first match opens this container, which has no content.
    MatchRewardData& rules = match.Configuration.MatchRewardData;
    rules.FirstCombat.XP = 1'000'000;
    rules.gameModeUnrankedPVP.RewardContainers = {{1, 1'000'000, nullptr}};
    match.Setup.Players[0].IsFirstMatch = true;
    match.ExpectError("null reference");
    match.Play();
    bert.Clear();
    Host().SimulateRegularEndMatch();
    match.Step();
    const auto& results = Service().MatchResult()->PlayerResults;
    ASSERT_EQ(results.size(), 3u);
    EXPECT_GT(results[1].GainedExperiencePoints, 0);
    EXPECT_EQ(bert.Last<ToClient::StartPhase>().Phase, Common::ServerMapState::MatchFinished);
}

TEST_F(Controls, AnAddedBotIsOnlyAnEntryWithATokenThatNoSeedTells) {
    match.Play();
    for (int bot = 0; bot < 2; ++bot) {
        Engine::Random::Game().SetSeed(1);
        Service().AddBot("Tank002", Team::Team01, 5, {1, 1, 1, 1}, 1, Common::BotMode::UtilityAI);
    }
    const auto& entries = Service().BeginMatch().Players;
    EXPECT_TRUE(entries.at(4).IsBot());
    EXPECT_NE(entries[3].OneTimeToken, entries[4].OneTimeToken);
    EXPECT_EQ(Service().Tanks().size(), 3u);
}

TEST_F(Controls, ResearchIsAtItsHighestLevelWhenTheListIsBought) {
    match.Play();
    EXPECT_FALSE(Service().IsResearchMaxLevel(Team::Team01));
    Service().AddResearchPoints(Team::Team01, 1e6f, ResearchPointsChangeContext::BaseRate);
    match.Run(1);
    EXPECT_TRUE(Service().IsResearchMaxLevel(Team::Team01));
    EXPECT_FALSE(Service().IsResearchMaxLevel(Team::Team02));
}

TEST_F(Controls, OneSendGivesEachClientOneOfTwoMessages) {
    using enum ToClient::SystemMessage;
    match.Play();
    Service().SendToAllIfElse(std::make_shared<ToClient::ShowSystemMessage>(NoTarget),
                              std::make_shared<ToClient::ShowSystemMessage>(Inhibited),
                              [](const ServerMapClient& client) { return client.Team() == Team::Team01; });
    match.Step();
    EXPECT_EQ(anna.Last<ToClient::ShowSystemMessage>().Message, NoTarget);
    EXPECT_EQ(bert.Last<ToClient::ShowSystemMessage>().Message, Inhibited);
}

}  // namespace
}  // namespace Vornholt::Game::Server
