/*
 * Drives a match through its phases in simulated time and checks what the clients are told and
 * what the lobby gets as the result. The fixture adds Anna to Team01 and strips the map to its
 * base targets. A test then sets timeouts or rights, begins with Start, Prepare or Play, and moves
 * time on with calls such as Run, Step or Ends. Limits can therefore be tested from both sides
 * with a few tenths of a second to spare. Entries in the result follow the order in which the
 * players were added.
 */
#include <gmock/gmock.h>

#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objects/server_tank.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/research.h"
#include "protocol/match/server_to_client/units.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {
namespace {

using Common::GameMode;
using Common::MatchEndReason;
using Common::MatchPlayerState;
using Common::Team;
using enum Common::ServerMapState;
using testing::ElementsAre;

bool IsBaseTarget(const Core::MapObjectSpecification& record) {
    return dynamic_cast<const Core::BaseTargetSpecification*>(&record);
}

struct Phases : testing::Test {
    Phases() { match.KeepOnlyMapObjects(IsBaseTarget); }

    // Runs the match on until a result exists, at most for the given time. Time spent on a false
    // answer counts: Ends(1.9) false and then Ends(0.5) true puts the end between 1.9 and 2.4
    // seconds.
    bool Ends(double seconds) {
        return match.RunUntil([&] { return match.Service().MatchResult() != nullptr; }, seconds);
    }
    // Valid only once the match has ended, since the pointer is null before; ask Ends first or
    // call FinishMatch.
    const ToLobbyCore::MatchResult& Result() const { return *match.Service().MatchResult(); }

    MatchHarness match;
    // Needs match to be declared before it, because members are initialised in that order. Anna is
    // the first player added and so the first entry in the results.
    ScriptedClient& anna = match.AddPlayer(Team::Team01);
};

TEST_F(Phases, AMatchGoesThroughItsPhasesAndEndsWithABaseTarget) {
    ScriptedClient& boris = match.AddPlayer(Team::Team02);
    match.Configuration.PreparationPhaseTimeout = 3;
    match.Prepare();
    EXPECT_EQ(anna.Last<ToClient::StartPhase>().PhaseDurationSec, 3);
    EXPECT_EQ(anna.Tank().Credits(), match.Service().Map().MapSpecification().InitialCredits);
    match.Run(2.8);
    EXPECT_EQ(match.Service().GameState(), PreparationPhase);
    // 2.8 + 0.5 = 3.3 seconds pass the timeout of 3, so about 0.3 seconds of the match itself are
    // already played here. With the two seconds below that makes the 2.3 checked further down.
    match.Run(0.5);
    EXPECT_EQ(match.Service().GameState(), InMatch);

    match.Run(2);
    match.Service().AllOfTeam<ServerBaseTarget>(Team::Team01).at(0)->SetHullPoints(0);
    ASSERT_TRUE(Ends(1));
    std::vector<Common::ServerMapState> phases;
    for (const auto* phase : anna.Received<ToClient::StartPhase>()) phases.push_back(phase->Phase);
    EXPECT_THAT(phases, ElementsAre(WaitingForPlayers, PreparationPhase, InMatch, MatchFinished));
    EXPECT_EQ(boris.Last<ToClient::StartPhase>().WinningTeam, Team::Team02);
    EXPECT_EQ(Result().PlayerResults.at(0).PlayerState, MatchPlayerState::Lost);
    EXPECT_EQ(Result().PlayerResults.at(1).PlayerState, MatchPlayerState::Won);

    match.Run(1);
    boris.Login();
    EXPECT_EQ(boris.Last<ToClient::StartPhase>().WinningTeam, Team::Team02) << "who comes back hears of it, too";
    EXPECT_GT(Result().PlayerResults[1].GainedExperiencePoints, Result().PlayerResults[0].GainedExperiencePoints);
    EXPECT_NEAR(Result().EndUtc.SecondsSince(Result().BeginUtc), 2.3, 0.3) << "the match clock moves with the steps";

    const uint32_t lastTick = match.Service().CurrentTick();
    // The service no longer counts ticks after the end, even though the harness goes on running.
    match.Run(1);
    EXPECT_EQ(match.Service().CurrentTick(), lastTick);
}

TEST_F(Phases, AFinishedMatchCannotBeStartedAgain) {
    match.Play();
    match.Service().FinishMatch(Common::MatchEndReason::Forced);
    match.Service().StartPreparationPhase();
    match.Service().StartMatch();
    EXPECT_EQ(match.Service().GameState(), Common::ServerMapState::MatchFinished);
}

TEST_F(Phases, WithoutAnyHumanTheMatchIsAbortedAfterTheWait) {
    match.Configuration.WaitingForPlayersTimeout = 2;
    // Start logs nobody in, so the wait of two seconds runs out with Anna missing.
    match.Start();
    EXPECT_FALSE(Ends(1.9));
    ASSERT_TRUE(Ends(0.5));
    EXPECT_EQ(Result().EndReason, MatchEndReason::AbortMatch);
    EXPECT_EQ(Result().PlayerResults.at(0).PlayerState, MatchPlayerState::Aborted);
}

TEST_F(Phases, TooLongAMatchEndsWithoutWinnerOrRewards) {
    match.Configuration.MaxMatchLengthSec = 2;
    match.Play();
    ASSERT_TRUE(Ends(2.5));
    EXPECT_EQ(Result().EndReason, MatchEndReason::GrandTimeout);
    EXPECT_EQ(Result().WinningTeam, Team::TeamInvalid);
    EXPECT_TRUE(Result().PlayerResults.at(0).RewardList.empty());
}

TEST_F(Phases, AModeWithoutRewardsStillTellsItsClientsAndReportsItsPlayers) {
    match.Setup.GameMode = GameMode::Events;
    match.ExpectError("game mode not supported");
    match.Play();
    match.Service().FinishMatch(MatchEndReason::EndMatch);
    match.Step();
    EXPECT_EQ(anna.Last<ToClient::StartPhase>().Phase, MatchFinished);
    EXPECT_EQ(Result().PlayerResults.size(), 1u);
}

TEST_F(Phases, OnlyAPlayerWithTheRightMayEndTheMatch) {
    // The spectator shares Anna's token, so the refusal below depends on his being a spectator and
    // not on the token.
    ScriptedClient& spectator = match.AddClient(anna.Token);
    match.Setup.DevelopmentRights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
    match.Play();
    spectator.Login(true);
    FromClient::InstantMatchFinishRequest request;
    request.MatchEndReason = MatchEndReason::EndMatch;
    request.WinningTeam = Team::Team02;

    spectator.Send(request);
    anna.Send(FromClient::AbortMatchRequest());  // for solo matches only
    EXPECT_FALSE(Ends(0.5));
    anna.Send(request);
    ASSERT_TRUE(Ends(0.1));
    EXPECT_EQ(Result().WinningTeam, Team::Team02);
}

TEST_F(Phases, DevelopersRequestsDoNothingWithoutTheRight) {
    match.Play();
    anna.Send(FromClient::RequestWipeTanks());
    anna.Send(FromClient::InstantMatchFinishRequest());
    EXPECT_FALSE(Ends(0.5));
    EXPECT_TRUE(anna.Tank().IsAlive());
}

TEST_F(Phases, AnIdlePlayerIsWarnedThenReplacedAndEarnsNothing) {
    ScriptedClient& boris = match.AddPlayer(Team::Team02);
    match.Configuration.AfkTimeoutWarning = 2;
    match.Configuration.AfkTimeout = 4;
    match.Play();
    // Boris's ping counts as a sign of life and Anna's time request does not, or neither the
    // warning nor the replacement would come. The first three seconds lie between the warning at 2
    // and the timeout at 4; two more pass it.
    const auto playOn = [&](int seconds) {
        for (int second = 0; second < seconds; ++second) {
            boris.Send(FromClient::Ping());            // he reads the shop
            anna.Send(FromClient::TimeSyncRequest());  // clients send it by themselves
            match.Run(1);
        }
    };
    playOn(3);
    EXPECT_EQ(anna.Last<ToClient::ShowSystemMessage>().Message, ToClient::SystemMessage::AfkWarning);
    EXPECT_TRUE(anna.IsConnected());
    playOn(2);
    EXPECT_FALSE(anna.IsConnected());
    EXPECT_TRUE(anna.Tank().IsAIControlled);
    anna.Tank().SetHullPoints(0);
    playOn(8);
    EXPECT_TRUE(anna.Tank().IsAlive());
    EXPECT_TRUE(match.Service().IsGameAbandoned()) << "the next life of the bot in his seat is none of his";
    EXPECT_TRUE(boris.Received<ToClient::ShowSystemMessage>().empty());

    match.Service().FinishMatch(MatchEndReason::EndMatch);
    EXPECT_TRUE(Result().PlayerResults.at(0).WasAfk);
    EXPECT_EQ(Result().PlayerResults[0].GainedExperiencePoints, 0);
    EXPECT_GT(Result().PlayerResults[1].GainedExperiencePoints, 0);
}

TEST_F(Phases, NobodyIdlesWhileHeIsDead) {
    match.Configuration.AfkTimeout = 2;
    match.Play();
    match.Run(1.5);
    anna.Tank().SetHullPoints(0);
    // Idle time starts afresh with the new life. Were the 1.5 seconds before death still counted,
    // the match would end 0.5 seconds after the return; instead it lasts beyond 1.5 and ends
    // before 2.5.
    ASSERT_TRUE(match.RunUntil([&] { return anna.Tank().IsAlive(); }, 10));
    EXPECT_FALSE(Ends(1.5));
    EXPECT_TRUE(Ends(1));
}

TEST_F(Phases, AMatchWhoseHumansStayAwayIsAborted) {
    match.Configuration.DisconnectedTimeout = 2;
    match.Play();
    anna.Disconnect();
    match.Run(1.5);
    anna.Login();
    // The short visit matters: without it the absence would reach 1.5 + 1.9 = 3.4 seconds in the
    // next check, well over the limit of 2.
    anna.Disconnect();
    EXPECT_FALSE(Ends(1.9)) << "coming back starts the time anew";
    ASSERT_TRUE(Ends(0.5));
    EXPECT_EQ(Result().EndReason, MatchEndReason::AbortMatch);
}

TEST_F(Phases, AMatchEndsWhenEachHumanIsIdleOrGoneAndTheIdleOneIsTold) {
    ScriptedClient& boris = match.AddPlayer(Team::Team02);
    match.Configuration.DisconnectedTimeout = 2;
    match.Configuration.AfkTimeout = 3;
    match.Play();
    anna.Disconnect();
    // Anna counts as gone after 2 seconds and Boris as idle after 3, so the end comes with the
    // later of the two. As the match ends with him, Boris stays connected and can still be told.
    ASSERT_TRUE(Ends(4));
    match.Step();
    EXPECT_EQ(boris.Last<ToClient::StartPhase>().Phase, MatchFinished);
    EXPECT_TRUE(boris.IsConnected());
}

TEST_F(Phases, WhoNeverComesHoldsUpNobodyAndGetsNothing) {
    match.AddPlayer(Team::Team02);
    // Index 1 is the player just added. The supply has to be in the set-up before Start, and it
    // must not be reported as used by someone who never came.
    match.Setup.Players[1].SupplyId = "Supply001";
    match.Configuration.WaitingForPlayersTimeout = match.Configuration.DisconnectedTimeout = 1;
    match.Start();
    anna.Login();
    match.Run(1.5);
    match.Service().StartMatch();
    anna.Disconnect();
    ASSERT_TRUE(Ends(2));
    const ToLobbyCore::PlayerResult& absent = Result().PlayerResults.at(1);
    EXPECT_EQ(absent.PlayerState, MatchPlayerState::Unconnected);
    EXPECT_FALSE(absent.WasConnectedAtMatchEnd);
    EXPECT_EQ(absent.ConsumedSupplyId, std::nullopt);
}

TEST_F(Phases, TeamAndLobbyHearWhoIsThereWhoIsIdleAndWhoHasGone) {
    // The order of the AddPlayer calls fixes the order of the results, and the rows below must
    // follow it.
    ScriptedClient &late = match.AddPlayer(Team::Team01), &dropsOut = match.AddPlayer(Team::Team01);
    ScriptedClient &idles = match.AddPlayer(Team::Team01), &leaves = match.AddPlayer(Team::Team01);
    match.Configuration.WaitingForPlayersTimeout = 1;
    match.Configuration.AfkTimeout = 2;
    match.Start();
    for (ScriptedClient* player : {&anna, &dropsOut, &idles, &leaves}) player->Login();
    // He goes before the match begins, while the one called leaves goes after; both still count as
    // winners with experience and not as idle.
    dropsOut.Disconnect();
    match.Run(1.5);
    match.Service().StartMatch();
    late.Login();
    leaves.Disconnect();
    for (int second = 0; second < 3; ++second) {
        // A command a second keeps these two below the idle limit of 2 seconds; the silent one
        // passes it.
        for (ScriptedClient* player : {&anna, &late}) player->Command(FromClient::UnitStopMovement());
        match.Run(1);
    }

    match.Service().AllOfTeam<ServerBaseTarget>(Team::Team02).at(0)->SetHullPoints(0);
    ASSERT_TRUE(Ends(1));
    const std::pair<const ScriptedClient*, bool> rows[] = {
        {&anna, true}, {&late, true}, {&dropsOut, false}, {&idles, false}, {&leaves, false}};
    for (size_t index = 0; index < std::size(rows); ++index) {
        SCOPED_TRACE(index);
        const auto& [player, isThere] = rows[index];
        const ToLobbyCore::PlayerResult& result = Result().PlayerResults.at(index);
        EXPECT_EQ(anna.Last<ToClient::GlobalTankAttributes>(player->TankId()).Connected, isThere);
        EXPECT_EQ(result.WasConnectedAtMatchEnd, isThere);
        EXPECT_EQ(result.WasAfk, player == &idles);
        EXPECT_EQ(result.PlayerState, MatchPlayerState::Won);
        EXPECT_EQ(result.GainedExperiencePoints > 0, player != &idles);
    }
}

TEST_F(Phases, ATankBuysForItsPlayerWhoWishesIt) {
    ScriptedClient& boris = match.AddPlayer(Team::Team02);
    match.Play();
    anna.Tank().AutobuyShopItems = true;
    // Half a second more than one income interval, so that credits come in at least once per run.
    const double interval = match.Service().Map().MapSpecification().IntervalDurationS + 0.5;
    FromClient::ShopStatus shop;
    shop.IsOpen = true;
    anna.Command(shop);
    match.Run(interval);
    EXPECT_TRUE(anna.Tank().Inventory().GetOwnedItems().empty()) << "in the shop she chooses herself";
    shop.IsOpen = false;
    anna.Command(shop);
    match.Run(interval);
    EXPECT_FALSE(anna.Tank().Inventory().GetOwnedItems().empty());
    EXPECT_TRUE(boris.Tank().Inventory().GetOwnedItems().empty());
}

TEST_F(Phases, ASyncCallbackThatFailsLeavesTheOthersRunning) {
    struct Listener : std::enable_shared_from_this<Listener> {
        int Calls = 0;
        void Fail() { throw std::runtime_error("broken"); }
        void Count() { ++Calls; }
    };
    match.ExpectError("exception in OnNetworkSync");
    match.Play();
    const auto listener = std::make_shared<Listener>();
    // Fail is added first so that its exception comes before Count has its turn. Three calls in 30
    // steps mean one sync in ten steps.
    match.Service().OnNetworkSync.Add(listener.get(), &Listener::Fail);
    match.Service().OnNetworkSync.Add(listener.get(), &Listener::Count);
    match.Step(30);
    EXPECT_EQ(listener->Calls, 3);
}

TEST_F(Phases, CreditsAndResearchPointsComeAtTheMapsRatesFromTheStartOfTheMatch) {
    match.Prepare();
    const Core::MapSpecification& map = match.Service().Map().MapSpecification();
    match.Service().AddResearchPoints(Team::Team01, 50, ResearchPointsChangeContext::KillReward);
    match.Run(1);
    EXPECT_EQ(anna.Last<ToClient::ResearchState>().ResearchPoints, 0);

    match.Service().StartMatch();
    // Credits are paid at the start and after each interval, three times here, the bonus growing
    // by one multiplier per payment. The research total fits one payment a second from second 0:
    // with an interval of 10 seconds, 20.5 seconds would hold 21 of them.
    match.Run(2 * map.IntervalDurationS + 0.5);
    EXPECT_FLOAT_EQ(anna.Tank().Credits(),
                    map.InitialCredits + 3 * map.CreditsPerInterval + (0 + 1 + 2) * map.CreditsIntervalMultiplicator);
    EXPECT_NEAR(anna.Last<ToClient::ResearchState>().ResearchPoints,
                map.ResearchPointsPerS * (2 * map.IntervalDurationS + 1), 0.001);
    EXPECT_EQ(match.Service().GetDominationPoints(Team::TeamInvalid), 0);
}

TEST_F(Phases, ATeamWhoseTanksAreDeadGetsItsResearchWhenOneIsBack) {
    match.Play();
    IServerMapService& service = match.Service();
    const auto& research = *match.Configuration.ResearchAutoBuyList.at(0);
    const int32_t before = service.GetCurrentNumUpgrade(research.Type, Team::Team01);
    anna.Tank().SetHullPoints(0);
    // The 0.1 lifts the team above the price. Anna's is the only tank of Team01, so the purchase
    // has to wait for her return.
    service.AddResearchPoints(Team::Team01, research.Price() + 0.1f, ResearchPointsChangeContext::KillReward);
    ASSERT_TRUE(match.RunUntil([&] { return anna.Tank().IsAlive(); }, 20));
    match.Step(2);
    EXPECT_EQ(service.GetCurrentNumUpgrade(research.Type, Team::Team01), before + 1);
}

TEST_F(Phases, ATeamDoesNotPayAgainForWhatItHasResearchedToTheEnd) {
    match.Play();
    IServerMapService& service = match.Service();
    const auto& list = match.Configuration.ResearchAutoBuyList;
    ASSERT_EQ(list.at(0)->Type, Common::ResearchType::UpgradeSentryCount);
    // Brings the sentry count to its maximum without any research. The points given next are
    // measured by the first entry's price, so the test holds only while the second entry costs no
    // more than they cover.
    service.AddSentryCount(Team::Team01, list[0]->MaxNumUpgrades - service.GetSentryCount(Team::Team01));
    service.AddResearchPoints(Team::Team01, list[0]->Price() + 0.1f, ResearchPointsChangeContext::KillReward);
    match.Step(2);
    EXPECT_EQ(service.GetCurrentNumUpgrade(list[1]->Type, Team::Team01), 1);
}

TEST_F(Phases, ATeamBuysItsNextResearchWhenItHasMoreThanThePriceAndATank) {
    match.Play();
    const auto& research = *match.Configuration.ResearchAutoBuyList.at(0);
    for (const Team team : Common::Teams::PlayerTeams) {
        // Both teams get exactly the price, and the regular income of the next steps lifts them
        // above it. Team02 has no tank and therefore keeps its points.
        match.Service().AddResearchPoints(team, research.Price(), ResearchPointsChangeContext::KillReward);
    }
    match.Step(10);
    EXPECT_EQ(anna.Last<ToClient::ResearchExecuted>().Type, research.Type);
    EXPECT_EQ(anna.Last<ToClient::ResearchState>().ResearchProgressLevel, "1");
    EXPECT_LT(match.Service().GetResearchPoints(Team::Team01), 1);
    EXPECT_GT(match.Service().GetResearchPoints(Team::Team02), research.Price());
}

}  // namespace
}  // namespace Vornholt::Game::Server
