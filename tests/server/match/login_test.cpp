#include <gmock/gmock.h>

#include <set>

#include "engine/core/scene_object.h"
#include "engine/utility_ai/utility_ai.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "protocol/match/server_to_client/units.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {
namespace {

using Common::GameMode;
using Common::Team;
using testing::ElementsAre;

size_t AIsOf(const ServerTank& tank) {
    return tank.UnitObject()->GetComponentsInChildren<Engine::IAIContextProvider>().size();
}

struct Login : testing::Test {
    Login() { match.KeepOnlyMapObjects(); }

    MatchHarness match;
    ScriptedClient& anna = match.AddPlayer(Team::Team01);
};

TEST_F(Login, IsAnsweredInTheOrderThatTheClientNeeds) {
    match.AddPlayer(Team::Team02);
    match.Start();
    anna.Login();
    std::vector<std::string> names;
    for (const auto& message : anna.Messages) names.push_back(Net::ShortName(Net::TypeOf(*message)));
    ASSERT_GT(names.size(), 5u);
    EXPECT_THAT(std::vector(names.begin(), names.begin() + 4),
                ElementsAre("LoginResult", "Preload", "StartPhase", "PlayerLoadingState"));
    EXPECT_THAT(names, testing::Contains("ReconnectFinished"));
    EXPECT_EQ(anna.Last<ToClient::CreateUnit>(anna.TankId()).OwnerId, anna.Last<ToClient::LoginResult>().PlayerId);
    EXPECT_THAT(anna.Last<ToClient::PlayerLoadingState>().LoadedPlayers, ElementsAre("Player1"));
}

TEST_F(Login, WithoutAGoodTokenCostsTheConnectionAndTellsNothing) {
    match.AddBot(Team::Team02).OneTimeToken = "";
    match.Start();
    for (const char* token : {"", "guess"}) {
        for (const bool asSpectator : {false, true}) {
            ScriptedClient& intruder = match.AddClient(token);
            intruder.Login(asSpectator);
            EXPECT_FALSE(intruder.IsConnected());
            EXPECT_TRUE(intruder.Messages.empty());
        }
    }
    ScriptedClient& hasty = match.AddClient(anna.Token);
    hasty.Connect();
    hasty.Send(FromClient::TimeSyncRequest());
    match.Step();
    EXPECT_FALSE(hasty.IsConnected());
}

TEST_F(Login, SilentConnectionsMakeRoomAndEndAfterTenSeconds) {
    match.Start();
    std::vector<ScriptedClient*> silent;
    for (int count = 0; count < 70; ++count) silent.emplace_back(&match.AddClient(""))->Connect();
    EXPECT_FALSE(silent.front()->IsConnected());
    anna.Login();
    match.Run(9);
    EXPECT_TRUE(silent.back()->IsConnected());
    match.Run(1.5);
    EXPECT_FALSE(silent.back()->IsConnected());
    EXPECT_TRUE(anna.IsConnected());
}

TEST_F(Login, ANameOfTheClientsOwnIsCutBetweenCharacters) {
    match.Setup.Players[0].Name.reset();
    match.Start();
    anna.Connect();
    FromClient::Login login;
    login.OneTimeToken = anna.Token;
    login.playerName = std::string(63, 'a') + "я" + std::string(1'000'000, 'b');
    anna.Send(login);
    match.Step();
    EXPECT_EQ(anna.Last<ToClient::CreateUnit>(anna.TankId()).PlayerName, std::string(63, 'a'));
}

TEST_F(Login, ThatFailsIsAnsweredWithAnErrorAndLeavesNoPlayer) {
    match.Setup.Players[0].TankId.reset();
    match.ExpectError("No TankID specified");
    match.Start();
    anna.Login();
    EXPECT_EQ(anna.Last<ToClient::Error>().error, "error while processing game client message Login");
    anna.Send(FromClient::EmotePing());
    match.Step();
    EXPECT_TRUE(match.Service().ConnectedPlayers().empty());
}

TEST_F(Login, ABotDrivesWhileThePlayerIsAwayAndGivesTheTankBack) {
    match.Play();
    const int32_t tankId = anna.TankId();
    anna.Disconnect();
    match.Step(2);
    EXPECT_EQ(AIsOf(anna.Tank()), 1u);
    EXPECT_FALSE(anna.Tank().PlayerIsConnected());

    anna.Clear();
    anna.Login();
    EXPECT_EQ(anna.TankId(), tankId);
    EXPECT_EQ(AIsOf(anna.Tank()), 0u);
    EXPECT_FALSE(anna.Tank().IsAIControlled);
    EXPECT_GE(anna.Received<ToClient::SetSkillSlotSkill>().size(), 4u);

    ScriptedClient& secondPhone = match.AddClient(anna.Token);
    secondPhone.Login();
    EXPECT_FALSE(anna.IsConnected());
    EXPECT_EQ(secondPhone.Received<ToClient::CreateUnit>(tankId).size(), 1u);
}

TEST(Returning, ATankRollsOutAndDoesNotDriveBackToWhereItsBotLeft) {
    MatchHarness match;
    ScriptedClient& anna = match.AddPlayer(Team::Team01);
    match.Play();
    anna.Disconnect();
    match.Step(320);
    const Vector3 left = anna.Tank().Position(), velocity = anna.Tank().MovementMotor()->Velocity();
    ASSERT_GT(velocity.Magnitude(), 0.1f);
    anna.Login();
    match.Step(96);
    EXPECT_GT(Dot(anna.Tank().Position() - left, velocity.Normalized()), 0.1f);
}

TEST_F(Login, ATankThatIsSimulatedNeverHasTwoBots) {
    match.Setup.Players[0].SimulateAsBot = true;
    match.Play();
    anna.Disconnect();
    anna.Login();
    EXPECT_EQ(AIsOf(anna.Tank()), 1u);
}

TEST_F(Login, ALatePlayerTakesOverTheBotThatSatInForHim) {
    ScriptedClient& late = match.AddPlayer(Team::Team02);
    match.Setup.Players[1].SupplyId = "Supply001";
    match.Setup.Players[1].AvailableDrones = {{"Buzz", std::nullopt, {"Module001"}, 0}};
    match.Configuration.WaitingForPlayersTimeout = 1;
    match.Start();
    anna.Login();
    std::vector<const ServerMapPlayer*> joined;  // for whom the towers stand up
    const auto joining = match.Service().OnPlayerJoined.Subscribe([&](auto& player) { joined.push_back(&player); });
    match.Run(1.5);
    ASSERT_EQ(match.Service().GameState(), Common::ServerMapState::PreparationPhase);
    EXPECT_TRUE(late.Tank().IsAIControlled);
    EXPECT_FALSE(late.Tank().PlayerIsConnected());
    late.Login();
    EXPECT_FALSE(late.Tank().IsAIControlled);
    EXPECT_TRUE(late.Tank().PlayerIsConnected());
    EXPECT_TRUE(late.Tank().Supply().Skill());
    EXPECT_EQ(late.Last<ToClient::TankConfiguration>(late.TankId()).DroneName, "Buzz");
    EXPECT_EQ(match.Service().Tanks().size(), 2u);
    EXPECT_THAT(joined, testing::ElementsAre(&late.Player()));
}

TEST_F(Login, WhoDropsOutWhileTheMatchLoadsIsNoStrangerToTheOthers) {
    ScriptedClient& boris = match.AddPlayer(Team::Team02);
    match.Start();
    anna.Login();
    const int32_t tankId = anna.TankId();
    anna.Disconnect();
    boris.Login();
    match.Run(1);
    EXPECT_EQ(boris.Received<ToClient::TankConfiguration>(tankId).size(), 1u);
}

TEST_F(Login, ASpectatorSeesAsTheTeamOfItsTokenAndEachTokenHasOne) {
    ScriptedClient& boris = match.AddPlayer(Team::Team02);
    match.Play();
    ScriptedClient &first = match.AddClient(boris.Token), &second = match.AddClient(boris.Token);
    first.Login(true);
    second.Login(true);
    EXPECT_FALSE(first.IsConnected());
    EXPECT_TRUE(boris.IsConnected());
    EXPECT_EQ(second.Last<ToClient::LoginResult>().TeamId, static_cast<int32_t>(Team::Team02));

    anna.Send(FromClient::EmotePing());
    boris.Send(FromClient::EmotePing());
    second.Send(FromClient::GameClientConnectionStats());
    match.Step();
    EXPECT_EQ(second.Received<ToClient::EmotePing>().size(), 1u);
    second.Disconnect();
    match.Step();
    EXPECT_EQ(match.Service().Clients().size(), 2u);
}

TEST_F(Login, ATankObeysOnlyItsOwner) {
    ScriptedClient& boris = match.AddPlayer(Team::Team01);
    match.Play();
    FromClient::SetAutobuyShopItems wish;
    wish.InstanceId = anna.TankId();
    wish.Autobuy = true;
    boris.Send(wish);
    match.Step();
    EXPECT_FALSE(anna.Tank().AutobuyShopItems);
    anna.Send(wish);
    match.Step();
    EXPECT_TRUE(anna.Tank().AutobuyShopItems);
}

TEST_F(Login, ATeamSeesNoMoreEmotesThanAClientAllows) {
    ScriptedClient& boris = match.AddPlayer(Team::Team01);
    match.Play();
    for (int tick = 0; tick < 64; ++tick) {
        anna.Send(FromClient::EmotePing());
        match.Step();
    }
    match.Step();
    EXPECT_EQ(boris.Received<ToClient::EmotePing>().size(), 5u);
}

TEST_F(Login, TheChosenDroneIsHandedOutOnceAndReported) {
    ScriptedClient& boris = match.AddPlayer(Team::Team02);
    match.Setup.Players[0].ModuleSlotCount = 1;
    match.Setup.Players[0].AvailableDrones = {{"Buzz", std::nullopt, {"Module001"}, 0}};
    match.Start();
    anna.Login();
    ASSERT_EQ(anna.Last<ToClient::LoginResult>().AvailableDrones.size(), 1u);
    for (const int32_t drone : {-1, 1, 0, 0}) {
        FromClient::PlayerSelectDrone choice;
        choice.Drone = drone;
        anna.Send(choice);
    }
    boris.Login();
    match.Run(1);

    const auto configurations = boris.Received<ToClient::TankConfiguration>(anna.TankId());
    ASSERT_EQ(configurations.size(), 1u);
    EXPECT_EQ(configurations[0]->DroneName, "Buzz");
    match.Service().FinishMatch(Common::MatchEndReason::Forced);
    EXPECT_EQ(match.Service().MatchResult()->PlayerResults.at(0).Module1Id, "Module001");
}

TEST_F(Login, ADroneThatIsChosenLateDoesNotRefillTheSupply) {
    match.Setup.Players[0].SupplyId = "Supply001";
    match.Setup.Players[0].AvailableDrones.emplace_back();
    match.Play();
    anna.Tank().Supply().Skill()->Activate({});
    match.Run(1);
    FromClient::PlayerSelectDrone choice;
    choice.Drone = 0;
    anna.Send(choice);
    match.Run(1);

    EXPECT_NE(anna.Last<ToClient::TankConfiguration>().DroneModelId, "");
    match.Service().FinishMatch(Common::MatchEndReason::Forced);
    EXPECT_EQ(match.Service().MatchResult()->PlayerResults.at(0).ConsumedSupplyId, "Supply001");
}

TEST_F(Login, ABotWithMoreSlotsThanThereAreModulesTakesEachOnce) {
    match.AddBot(Team::Team02).ModuleSlotCount = 1000;
    match.Start();
    const auto& modules = match.Service().ConnectedPlayers().at(0)->Configuration->Modules;
    EXPECT_FALSE(modules.empty());
    EXPECT_EQ(std::set(modules.begin(), modules.end()).size(), modules.size());
}

TEST_F(Login, BotsFillTheTeamsWithOtherRolesAndThePlayersStrength) {
    match.Setup.GameMode = GameMode::Coop;
    match.Setup.Players[0].TankLevel = 11;
    match.Setup.Players[0].SkillLevels = {2, 1, 1, 0};
    match.Play();
    std::set<std::string> tokens;
    for (const Team team : Common::Teams::PlayerTeams) {
        std::set<Common::TankRole> roles;
        for (const ServerMapPlayer* player : match.Service().GetPlayersOfTeam(team)) {
            roles.insert(player->Tank->TankRole());
            tokens.insert(player->OneTimeToken);
            EXPECT_EQ(player->Tank->Level(), 11);
            EXPECT_EQ(player->Tank->IsAIControlled, player->IsBot());
        }
        EXPECT_EQ(roles.size(), 4u);
    }
    EXPECT_EQ(tokens.size(), 8u);
    EXPECT_TRUE(match.Service().IsBotsOnlyTeam(Team::Team02));
    EXPECT_FALSE(match.Service().IsBotsOnlyTeam(Team::Team01));
}

}  // namespace
}  // namespace Vornholt::Game::Server
