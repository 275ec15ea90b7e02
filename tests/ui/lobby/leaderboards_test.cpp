// The season's leaderboards, from the real lobby.
#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/leaderboards.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

// Fills the season of accounts inside the lobby and then reads what the screens make of it. Rivals
// have to be recorded before the boards are opened. Tests that depend on time move the engine's
// clock instead of waiting.
class Leaderboards : public testing::Test {
protected:
    // The clock is global, so a time set by one test would reach the next. This body runs before
    // `player` is destroyed.
    ~Leaderboards() override { Engine::Clock::SetUtc({}); }

    /// Another player, who has won solo in so many seconds and so many matches against people.
    void AddRival(const char* name, int64_t bestSoloSeconds, int32_t pvpWins, const char* tankId) {
        auto& accounts = player.Lobby().Accounts();
        Record(accounts.Edit(accounts.Create(name).Id), name, bestSoloSeconds, pvpWins, tankId);
    }
    // Invents a season from two figures. Of the two solo wins the slower took a minute longer than
    // the best, so 481 s gives 1022 s in all. Matches are twice the wins, which makes the win rate
    // 50 % for any `pvpWins` above zero. The suffix is overwritten too, even for the player's own
    // account.
    void Record(Dev::Account& account, const char* name, int64_t bestSoloSeconds, int32_t pvpWins, const char* tankId) {
        account.Prefix = name;
        account.Suffix = "7";
        account.Season = {.SeasonId = player.Lobby().Accounts().CurrentSeason().Id,
                          .SoloWins = 2,
                          .BestSoloSeconds = bestSoloSeconds,
                          .AllSoloSeconds = 2 * bestSoloSeconds + 60,
                          .PvpMatches = 2 * pvpWins,
                          .PvpWins = pvpWins,
                          .SoloTankId = tankId,
                          .PvpTankId = tankId};
    }
    void OpenBoards() {
        player.Tap("LeaderboardButton");
        player.WaitFor("SoloLeague/Rank");
    }
    /// On the cover.
    std::string Countdown() {
        player.Wait(1.1f);
        return player.TextOf("FooterTimeSpanText");
    }

    LobbyPlayer player;
};

TEST_F(Leaderboards, ShowTheFirstTenOfBothLeaguesAndThePlayersOwnPlace) {
    AddRival("Ada", 481, 9, "Tank007");
    AddRival("Bob", 615, 2, "Tank002");
    AddRival("Wilhelmina", 702, 4, "Tank009");
    Dev::Account& own = player.Account();
    // With 521 s the player stands between Ada (481) and Bob (615), so he is second with 08:41.
    // With 3 wins he comes after 9 and 4 and before 2, so he is third.
    Record(own, own.Prefix.c_str(), 521, 3, "Tank024");
    // Record has set the suffix to "7". The one the client was told at login is put back, so that
    // lobby and client agree on the player's full name again.
    own.Suffix = Data().AccountInformation->UsernameSuffix.value_or("");
    OpenBoards();
    player.Wait(0.3f);
    player.Picture("leaderboards");
    EXPECT_EQ(player.TextOf("SoloLeague/Own"), "2 08:41");
    EXPECT_EQ(player.TextOf("PvpLeague/Own"), "3 3");
    EXPECT_THAT(player.TextOf("SoloLeague/TopRanks"), testing::StartsWith("Ada 08:01"));
    // Four players cannot fill ten places, so some must be shown as vacant.
    EXPECT_TRUE(player.Reads("Vacant"));

    player.Tap("SoloButton");
    player.WaitFor("LeaderboardSoloScreen");
    player.Wait(0.3f);
    player.Picture("league_solo");
    EXPECT_EQ(player.TextOf("OwnReward"), "1000");
    player.Tap("RewardRanksButton");
    player.WaitForText("Ranks 2–3");
    player.Picture("reward_ranks");
    player.Tap("CloseButton");
    // Back to the page with both leagues, as only there is the button of the other one.
    player.Tap("NavigationBackButton");
    player.Tap("PvpButton");
    player.WaitFor("LeaderboardPvpScreen");
    player.Wait(0.3f);
    player.Picture("league_pvp");
    EXPECT_THAT(player.TextOf("TopRanks"), testing::StartsWith("Ada 9 50.00%"));
}

TEST_F(Leaderboards, CountNoVictoryAsNone) {
    // Fields left out are value-initialised, so he has three matches and no win. He is still
    // ranked, first of one, with 0 as his result.
    player.Account().Season = {.SeasonId = player.Lobby().Accounts().CurrentSeason().Id, .PvpMatches = 3};
    OpenBoards();
    EXPECT_EQ(player.TextOf("PvpLeague/Own"), "1 0");
}

TEST_F(Leaderboards, CountDownAndAskOnceWhenTheLobbyHasCountedAnew) {
    const Engine::DateTime now = Engine::Clock::UtcNow();
    // Later times are reckoned from this one `now`, so what the test itself spends on waiting does
    // not shift them.
    Engine::Clock::SetUtc(now);
    int answers = 0;
    // Subscribed before the boards open, so that the first answer is counted as well.
    const auto listening = Data().LeaderboardData.Subscribe([&](const auto&) { ++answers; });
    OpenBoards();
    EXPECT_EQ(Countdown(), "30d");
    EXPECT_EQ(player.TextOf("NextUpdateText"), "Next update in 60 min");
    // Thirty seconds before the hour is full the text changes from minutes to seconds. The pattern
    // takes 20 to 39, since some seconds pass before it is read.
    Engine::Clock::SetUtc(now.AddSeconds(59 * 60 + 30));
    player.Wait(3);
    EXPECT_THAT(player.TextOf("NextUpdateText"), testing::ContainsRegex("in [23][0-9] s"));
    EXPECT_EQ(answers, 1);
    // One second past the hour a single further answer is due. Five seconds of waiting would
    // reveal a client that keeps asking.
    Engine::Clock::SetUtc(now.AddSeconds(60 * 60 + 1));
    player.Wait(5);
    EXPECT_EQ(answers, 2);
}

TEST_F(Leaderboards, WhatARankHasBroughtCanBeClaimedWhenTheSeasonIsOver) {
    AddRival("Ada", 481, 1, "Tank007");
    Dev::Account& own = player.Account();
    own.Season = {.SeasonId = player.Lobby().Accounts().CurrentSeason().Id,
                  .SoloWins = 1,
                  .BestSoloSeconds = 400,
                  .AllSoloSeconds = 400,
                  .SoloTankId = "Tank024"};
    const int32_t before = own.BattlePoints;
    // A season lasts 30 days, which is 720 hours, so 721 puts the clock an hour past its end.
    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(721 * 3600));
    player.Tap("SupplyDropCloseButton");  // of another day
    OpenBoards();
    player.WaitUntil([&] { return player.TextOf("SoloLeague").find("Vacant") != std::string::npos; });
    player.Tap("NavigationBackButton");
    player.Tap("RewardsButton");
    player.WaitForText("Season reward");
    player.Picture("season_reward");
    player.Tap("ClaimButton");
    // The player's 400 s beat Ada's 481, so this is the reward of the first rank. The balance is
    // read from the lobby's account, not from the screen.
    player.WaitUntil([&] { return player.Account().BattlePoints == before + 2'000; });
}

TEST_F(Leaderboards, TellHowFarTheSeasonIs) {
    OpenBoards();
    // Puts made-up data straight into the client and returns the text it leads to. The remaining
    // time and the offset of the next season get the same value, so one argument serves both
    // running and finished seasons.
    const auto show = [&](double begunHoursAgo, double remainingHours, bool isActive) {
        const auto data = std::make_shared<FromLobby::LeaderboardData>();
        data->SeasonActive = isActive;
        data->CurrentSeasonStartDate.Utc = Engine::Clock::UtcNow().AddSeconds(-3600 * begunHoursAgo);
        data->CurrentSeasonRemainingHours = remainingHours;
        data->NextSeasonStartOffsetHours = remainingHours;
        data->NextLeaderboardUpdateHours = 1;
        Data().LeaderboardData.Set(data);
        return player.TextOf("Season");
    };
    Engine::Clock::SetUtc(Engine::Clock::UtcNow());
    // Times are rounded up: 36 hours are a day and a half and become 2d, and 23.67 hours become
    // 24h. Below a day the text counts in hours.
    EXPECT_THAT(show(60, 36, true), testing::HasSubstr("Season ends in 2d"));
    EXPECT_THAT(show(60, 23.67, true), testing::HasSubstr("Season ends in 24h"));
    EXPECT_THAT(show(0, 0, true), testing::HasSubstr("Updating…")) << "a season without length";
    // Exactly 30 days ahead is still announced. One hour more counts as no season at all.
    EXPECT_THAT(show(720, 30 * 24, false), testing::HasSubstr("Next season starts in 30d"));
    EXPECT_THAT(show(720, 30 * 24 + 1, false), testing::HasSubstr("No season is scheduled"));
}

}  // namespace
}  // namespace Vornholt::UI
