#include <cmath>

#include "dev/devlobby/lobby_fixture.h"
#include "dev/devlobby/rewards.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/profile.h"

namespace Vornholt::Dev {
namespace {

using Common::RewardClass;
using FromServer::PlayerResult;

size_t Claimable(const Account& account, RewardClass rewardClass) {
    return std::ranges::count_if(
        account.Rewards, [&](const Reward& reward) { return reward.Class == rewardClass && reward.CanBeClaimed(); });
}

TEST_F(DevLobbyTest, BooksAMatchOnTheTankThatWasAskedFor) {
    ScriptedClient client(Lobby());
    PlayerResult result = client.LogIn().BeginLocalMatch("Tank001");
    result.TankId = "Tank024";
    result.WasPremium = true;  // the account has none
    result.GainedExperiencePoints = 1000;
    result.BoostExperiencePoints = result.BoostBattlePoints = 999;
    result.GainedBattlePoints = 250;
    result.GainedProfilePoints = 950;
    result.GainedComponentIds = {{"ComponentTier01Variant03", 1}};
    result.RewardList = {{.RewardTitleId = Common::RewardTitle::MatchWon}};
    client.Report(result);
    client.Report(result);

    const auto finished = client.ExpectFinished(true);
    client.ExpectNothing();
    EXPECT_EQ(finished.UpdatedTank->TankId, "Tank001");
    EXPECT_EQ(finished.UpdatedTank->TankLevel, 2);
    EXPECT_EQ(finished.UpdatedTank->ExperiencePointsSinceTankLevelUp, 100);
    EXPECT_EQ(finished.ProfileData->Level, 2);
    EXPECT_EQ(finished.ProfileData->NewProfilePointsSinceLastProfileLevelUp, 50);
    EXPECT_EQ(finished.MatchRewardEntries.size(), 1);
    EXPECT_EQ(finished.MissionStatusBeforeMatch, finished.MissionStatusAfterMatch);
    EXPECT_EQ(client.Stored().BattlePoints, settings_.StartBattlePoints + 250);
    EXPECT_EQ(client.Stored().Components.CountOf("ComponentTier01Variant03"), 1);
    EXPECT_EQ(Claimable(client.Stored(), RewardClass::PlayerLevelUp), 2);
}

TEST_F(DevLobbyTest, AResultThatNoMatchCanHaveCountsAsAborted) {
    void (*const forgeries[])(PlayerResult&) = {
        [](PlayerResult& result) { result.GainedBattlePoints = 1'501; },
        [](PlayerResult& result) { result.GainedExperiencePoints = -1; },
        [](PlayerResult& result) {
            result.GainedComponentIds = {{"Gold", 1}};
        },
        [](PlayerResult& result) {
            result.GainedComponentIds = {{"ComponentTier01Variant01", 2}};
        },
        [](PlayerResult& result) {
            result.GainedComponentIds = {{"ComponentTier05Variant01", 1}};
        },
        [](PlayerResult& result) { result.MissionResults.DamageDealt = NAN; },
        [](PlayerResult& result) { result.PlayerToken = "another"; },
    };
    ScriptedClient client(Lobby());
    client.LogIn();
    for (const auto forge : forgeries) {
        PlayerResult result = client.BeginLocalMatch();
        result.GainedBattlePoints = 10;
        forge(result);
        client.Report(result);
        EXPECT_EQ(client.ExpectFinished().Result, ToClient::MatchFinishedResult::Abort);
    }
    EXPECT_EQ(client.Stored().BattlePoints, settings_.StartBattlePoints);
}

TEST_F(DevLobbyTest, ALocalMatchBringsNoMoreThanItsMinutes) {
    Lobby().Settings().ShortMatches = false;
    ScriptedClient client(Lobby());
    client.LogIn();
    const struct {
        double Seconds;
        int64_t BattlePoints;
        bool Counts;
    } cases[] = {{119, 10, false}, {120, 300, true}, {120, 301, false}, {3600, 1500, true}, {3600, 1501, false}};
    for (const auto& [seconds, battlePoints, counts] : cases) {
        const int32_t before = client.Stored().BattlePoints;
        PlayerResult result = client.BeginLocalMatch();
        result.GainedBattlePoints = battlePoints;
        for (double left = seconds; left > 0; left -= 50) {
            Pass(std::min(left, 50.));
            client.ExpectNothing();
        }
        client.Report(result);
        EXPECT_EQ(client.ExpectFinished().Result == ToClient::MatchFinishedResult::Victory, counts) << battlePoints;
        EXPECT_EQ(client.Stored().BattlePoints - before, counts ? battlePoints : 0);
    }
}

TEST_F(DevLobbyTest, OnlyWhoCouldNotSeeTheEndIsToldThatThereIsNoResult) {
    using enum ToClient::MatchFinishedResult;
    ScriptedClient client(Lobby());
    client.LogIn();
    const struct {
        bool WasConnected, WasAfk;
        ToClient::MatchFinishedResult Expected;
    } cases[] = {{true, false, Abort}, {false, true, Abort}, {false, false, Invalid}};
    for (const auto& row : cases) {
        PlayerResult result = client.BeginLocalMatch();
        result.PlayerState = Common::MatchPlayerState::Aborted;
        result.WasConnectedAtMatchEnd = row.WasConnected;
        result.WasAfk = row.WasAfk;
        client.Report(result);
        EXPECT_EQ(client.ExpectFinished().Result, row.Expected);
    }
}

TEST_F(DevLobbyTest, ALocalMatchSurvivesALostLink) {
    std::optional<ScriptedClient> client(Lobby());
    const PlayerResult result = client->LogIn().BeginLocalMatch();
    const std::string token = client->Token;
    client.emplace(Lobby()).LogIn(token).Send(FromClient::RequestActiveMatchData());
    EXPECT_FALSE(client->Expect<ToClient::ActiveMatchData>().AccountIsInActiveMatch);
    client->Report(result);
    EXPECT_EQ(client->ExpectFinished().Result, ToClient::MatchFinishedResult::Victory);
}

TEST_F(DevLobbyTest, ALocalMatchSurvivesARestartOfTheLobby) {
    std::optional<ScriptedClient> client(Lobby());
    const PlayerResult result = client->LogIn().BeginLocalMatch();
    const std::string token = client->Token;
    Restart();
    client.emplace(Lobby()).LogIn(token).Report(result);
    EXPECT_EQ(client->ExpectFinished().Result, ToClient::MatchFinishedResult::Victory);
    Restart();
    EXPECT_TRUE(Lobby().Accounts().OpenMatches().empty());
}

TEST_F(DevLobbyTest, ALocalMatchSurvivesANightInWhichItsPlayersMachineSlept) {
    std::optional<ScriptedClient> client(Lobby());
    const PlayerResult result = client->LogIn().BeginLocalMatch();
    const std::string token = client->Token;
    client.reset();
    for (const bool restarts : {false, true}) {
        Pass(9 * 60 * 60);
        if (restarts) Restart();
    }
    client.emplace(Lobby()).LogIn(token).Report(result);
    EXPECT_EQ(client->ExpectFinished().Result, ToClient::MatchFinishedResult::Victory);
}

TEST_F(DevLobbyTest, ABestTimeIsMeasuredWhateverTheClockOnTheWallShows) {
    ScriptedClient client(Lobby());
    const PlayerResult result = client.LogIn().BeginLocalMatch();
    Pass(20);
    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(-3600));
    client.Report(result);
    client.ExpectFinished();
    EXPECT_EQ(client.Stored().Season.BestSoloSeconds, 20);
    EXPECT_EQ(client.Stored().History.front().End - client.Stored().History.front().Begin, 20);
}

TEST_F(DevLobbyTest, ABestTimeIsTheTimePlayedAndNoneThatCannotBe) {
    Lobby().Settings().ShortMatches = false;
    ScriptedClient client(Lobby());
    client.LogIn();
    const struct {
        double Told;
        int64_t Best;
        const char* Case;
    } cases[] = {{140, 140, "the machine has slept for a minute"},
                 {300, 200, "it cannot have played so long"},
                 {0, 200, "it does not say"},
                 {110, 0, "nobody wins so fast"}};
    for (const auto& [told, best, text] : cases) {
        Lobby().Accounts().Edit(client.AccountId).Season = {};
        const PlayerResult result = client.BeginLocalMatch();
        for (int part = 0; part < 4; ++part) {
            Pass(50);
            client.ExpectNothing();
        }
        client.Report(result, told);
        client.ExpectFinished();
        EXPECT_EQ(client.Stored().Season.BestSoloSeconds, best) << text;
    }
}

TEST_F(DevLobbyTest, AClockThatWasAheadOnceHoldsUpNeitherMissionsNorSeason) {
    constexpr double month = 30 * 24 * 60 * 60;
    Account account;
    const auto now = Engine::Clock::UtcNow();
    Engine::Clock::SetUtc(now.AddSeconds(3 * month));
    BeginDay(account);
    Lobby().Step();
    ASSERT_GT(Lobby().Accounts().CurrentSeason().Begin, UnixNow() - 1.1 * month);

    Engine::Clock::SetUtc(now);
    EXPECT_TRUE(BeginDay(account));
    Engine::Clock::SetUtc(now.AddSeconds(-24 * 60 * 60));
    EXPECT_FALSE(BeginDay(account)) << "a clock may go back a little around midnight";
    Engine::Clock::SetUtc(now);
    Lobby().Step();
    EXPECT_EQ(Lobby().Accounts().CurrentSeason().Begin, UnixNow());
}

TEST_F(DevLobbyTest, TheTutorialPaysNothing) {
    ScriptedClient client(Lobby());
    client.LogIn().RequestMatch(Common::GameMode::Tutorial1);
    client.ExpectStatus({Status::START});
    client.Expect<ToClient::LocalBeginMatch>();
    client.Report({.PlayerToken = client.ExpectStatus({Status::SUCCESS}).OneTimeToken,
                   .PlayerState = Common::MatchPlayerState::Won,
                   .GainedBattlePoints = 100});
    client.ExpectFinished();
    EXPECT_EQ(client.Stored().BattlePoints, settings_.StartBattlePoints);
}

TEST_F(DevLobbyTest, ASeasonRewardsTheFastestAndTheNextOneBeginsEmpty) {
    ScriptedClient slow(Lobby()), fast(Lobby());
    for (const auto& [client, seconds] : {std::pair(&slow, 20), std::pair(&fast, 10)}) {
        client->LogIn();
        const PlayerResult result = client->BeginLocalMatch();
        Pass(seconds);
        client->Report(result);
        client->ExpectFinished();
    }
    slow.Send(FromClient::RequestLeaderboardData());
    const auto board = slow.ExpectLast<ToClient::LeaderboardData>();
    ASSERT_EQ(board.SoloLeagueData.size(), 10);
    EXPECT_EQ(board.SoloLeagueData[0].AccountName, fast.Stored().FullName());
    EXPECT_EQ(board.SoloPlayerRank, 2);
    EXPECT_TRUE(board.SoloLeagueData[2].IsPlaceholder);
    EXPECT_FALSE(board.IsParticipatingPvp);
    EXPECT_GT(board.NextLeaderboardUpdateHours, 0);

    Lobby().Accounts().BeginSeason({board.SeasonId, UnixNow() - int64_t{settings_.SeasonHours} * 60 * 60});
    slow.Expect<ToClient::SeasonClosed>();
    EXPECT_EQ(Claimable(fast.Stored(), RewardClass::Leaderboard), 1);
    slow.Send(FromClient::RequestLeaderboardData());
    const auto next = slow.ExpectLast<ToClient::LeaderboardData>();
    EXPECT_EQ(next.SeasonId, board.SeasonId + 1);
    EXPECT_EQ(next.SoloPlayerRank, 0);
}

TEST_F(DevLobbyTest, AResultStaysPendingOverARestartUntilItIsAcknowledged) {
    std::optional<ScriptedClient> client(Lobby());
    PlayerResult result = client->LogIn().BeginLocalMatch();
    result.GainedExperiencePoints = 123;
    client->Report(result);
    const auto finished = client->ExpectFinished();
    const std::string token = client->Token;
    const auto missions = OpenMissionsOf(client->Stored());
    Restart();

    const auto pendingAfterAck = [&](int64_t matchId) {
        FromClient::MatchFinishedAck ack;
        ack.AccountId = finished.AccountId;
        ack.MatchId = matchId;
        client->Send(ack);
        client->Send(FromClient::RequestAccountInformation());
        return client->Expect<ToClient::AccountInformation>().PendingFinishedMatch;
    };
    client.emplace(Lobby()).LogIn(token);
    EXPECT_EQ(pendingAfterAck(finished.MatchId + 1)->GainedExperiencePoints, 123);
    EXPECT_FALSE(pendingAfterAck(finished.MatchId));
    EXPECT_EQ(client->Stored().TankOf("Tank024").Experience.Points, 123);
    EXPECT_EQ(OpenMissionsOf(client->Stored()), missions);
}

TEST_F(DevLobbyTest, SellsTheBoostOnceAtThePriceThatItHasNamed) {
    using Response = ToClient::PurchasePostBattleBoostResponse;
    using enum Response::ResultType;
    ScriptedClient client(Lobby());
    PlayerResult result = client.LogIn().BeginLocalMatch();
    result.GainedExperiencePoints = result.GainedBattlePoints = 200;
    client.Report(result);
    client.ExpectFinished();

    FromClient::PurchasePostBattleBoostRequest request;
    request.PurchaseConfirmed = true;
    client.Send(request);
    const auto offer = client.Expect<Response>();
    EXPECT_EQ(offer.Result, ConfirmationPending);
    request.ExpectedPriceBraskPoints = offer.PriceBraskPoints;

    Lobby().Accounts().Edit(client.AccountId).BraskPoints = offer.PriceBraskPoints - 1;
    client.Send(request);
    EXPECT_EQ(client.Expect<Response>().Result, InsufficientBalance);

    Lobby().Accounts().Edit(client.AccountId).BraskPoints = offer.PriceBraskPoints;
    client.Send(request);
    client.Send(request);
    client.Expect<ToClient::UserTanks>();
    const auto balances = client.Expect<ToClient::UserAcquisitionClientData>();
    EXPECT_EQ(balances.BraskPoints, 0);
    EXPECT_EQ(balances.BattlePoints, settings_.StartBattlePoints + 300);
    EXPECT_EQ(client.Expect<Response>().Result, Success);
    EXPECT_EQ(client.Expect<Response>().Result, ServiceNotAvailable);
}

TEST_F(DevLobbyTest, SellsNoBoostForATankThatHasReachedTheHighestLevel) {
    ScriptedClient client(Lobby());
    PlayerResult result = client.LogIn().BeginLocalMatch();
    constexpr int32_t lastStep = Common::GlobalStatics::MaxTankLevel - 1;
    Lobby().Accounts().Edit(client.AccountId).EditTank("Tank024").Experience = {lastStep,
                                                                                ExperienceForTankLevel(lastStep) - 1};
    result.GainedExperiencePoints = result.GainedBattlePoints = 200;
    client.Report(result);
    EXPECT_FALSE(client.ExpectFinished().PostMatchBoostEnabled);
    EXPECT_FALSE(client.Stored().Boost);
}

TEST_F(DevLobbyTest, PaysAMissionOnceWhenItIsComplete) {
    ScriptedClient client(Lobby());
    client.LogIn();
    Reward& reward = Lobby().Accounts().Edit(client.AccountId).Rewards.front();
    reward.Mission = {0, 5, Common::MissionMode::BotMatch, Common::TankRole::Predator,
                      Common::MissionType::KillsOrAssists};
    reward.EarnedAt.reset();
    FromClient::ClaimMissionReward claim;
    claim.MissionRewardId = reward.Id;

    const auto progressWith = [&](const std::string& tankId) {
        PlayerResult result = client.BeginLocalMatch(tankId);
        result.Kills = result.Assists = 2;
        client.Report(result);
        return client.ExpectFinished().MissionStatusAfterMatch.front().Progress;
    };
    EXPECT_EQ(progressWith("Tank024"), 4);
    EXPECT_EQ(progressWith("Tank002"), 4);
    client.Send(claim);
    EXPECT_FALSE(client.Expect<ToClient::RewardStatus>().AccountRewards.front().Claimed);

    EXPECT_EQ(progressWith("Tank024"), 5);
    client.Send(claim);
    client.Send(claim);
    EXPECT_GT(client.Expect<ToClient::UserAcquisitionClientData>().BattlePoints, settings_.StartBattlePoints);
    EXPECT_EQ(client.Expect<ToClient::RewardStatus>().DailyActivityPoints, 10);
    EXPECT_EQ(client.Expect<ToClient::RewardStatus>().DailyActivityPoints, 10);
    EXPECT_EQ(Claimable(client.Stored(), RewardClass::Activity), 1);
}

TEST_F(DevLobbyTest, EachDayBringsThreeMissionsAndARookieBonusAndLosesNothingEarned) {
    Account account;
    for (size_t day = 1; day <= 60; ++day, Pass(24 * 60 * 60)) {
        const int32_t battlePoints = account.BattlePoints;
        const bool hasCompleted = Claimable(account, RewardClass::Mission) > 0;
        EXPECT_TRUE(BeginDay(account));
        EXPECT_FALSE(BeginDay(account));
        EXPECT_EQ(account.BattlePoints > battlePoints, hasCompleted);
        EXPECT_EQ(Claimable(account, RewardClass::RookieBonus), std::min<size_t>(day, 7));
        EXPECT_EQ(account.DailyActivity, 0);
        if (Engine::Clock::UtcNow().Split().DayOfWeek == 1) {
            EXPECT_EQ(account.WeeklyActivity, 0);
        }
        const auto missions = OpenMissionsOf(account);
        EXPECT_EQ(missions.size(), 3);
        for (const auto& mission : missions) EXPECT_EQ(std::ranges::count(missions, mission), 1);
    }
    EXPECT_GT(account.BattlePoints, 0);
}

}  // namespace
}  // namespace Vornholt::Dev
