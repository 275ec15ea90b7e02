/*
 * Checks what a player earns at the end of a match, with no server or running match behind it. A
 * test sets the rules, the mode's factors and the players' performances, has MatchRewards fill an
 * empty result, and reads totals or single reward entries from it. The last test leaves the
 * fixture's data aside and calls the component drops directly.
 */
#include "server/match/match_rewards.h"

#include <gmock/gmock.h>

#include "engine/assets/resources.h"
#include "game/core/items/permanent_modifier_specification.h"

namespace Vornholt::Game::Server {
namespace {

using Common::RewardTitle;
using Common::Team;

struct Rewards : testing::Test {
    ToLobbyCore::PlayerResult Of(size_t player) const {
        ToLobbyCore::PlayerResult result;
        // The calculator is built anew in this call, so rules and performances changed between two
        // calls take effect. Team01 is the winner.
        MatchRewards{rules, mode, players, 8, Team::Team01, 900, false}.Give(players[player], result);
        return result;
    }
    /// The counter of that reward; none when the player does not get it.
    std::optional<int32_t> Earned(size_t player, RewardTitle title) const {
        for (const auto& entry : Of(player).RewardList) {
            if (entry.RewardTitleId == title) return entry.GenericCounter;
        }
        return std::nullopt;
    }

    MatchRewardData rules;
    GameModeRewards mode;
    std::vector<Performance> players{{.Team = Team::Team01}, {.Team = Team::Team01}, {.Team = Team::Team02}};
};

// Experience is 101 * 1.5 = 151.5, up to 152, plus five counted kills, 5 * 3 * 1.5 = 22.5, up to
// 23; the 10 for the first match stays as it is. Profile points are 1 * 0.5, up to 1, plus 10.
TEST_F(Rewards, EachIsScaledAndRoundedUpButTheFirstMatchBonusIsNot) {
    rules.Base = {101, 1, 0, 7};
    rules.Victory = {};
    rules.FirstCombat = {10, 10, 10, 10};
    rules.PerKill = {3, 0, 0, 0};
    rules.PerKillCap = 5;
    mode = {1.5f, 0.5f, 1, 1};
    players[0].IsFirstMatch = true;
    players[0].Kills = 7;
    EXPECT_EQ(Of(0).GainedExperiencePoints, 152 + 10 + 23);
    EXPECT_EQ(Of(0).GainedProfilePoints, 1 + 10);
    EXPECT_EQ(Of(0).GainedRatingPoints, 10);
    EXPECT_EQ(Earned(0, RewardTitle::TankKills), 5);
}

TEST_F(Rewards, RepairsCountInStacks) {
    // The first stack takes 100 hitpoints, each further one 50, up to three: 250 would make four
    // and gives three.
    rules.DamageRepairedStacks = {100, 50, 3};
    const std::pair<int32_t, std::optional<int32_t>> cases[] = {{99, {}}, {100, 1}, {149, 1},
                                                                {150, 2}, {250, 3}, {9000, 3}};
    for (const auto& [repaired, stacks] : cases) {
        players[0].HitpointsRepaired = repaired;
        EXPECT_EQ(Earned(0, RewardTitle::PlayerRepairedSummedHitpoints), stacks) << repaired;
    }
}

TEST_F(Rewards, EqualKillsRewardAllOfATeamEqualDamageOnlyTheLast) {
    for (Performance& player : players) player.Kills = 2, player.DamageDealt = 500;
    // One kill is enough for the third player, who is alone in his team. Nobody has assists, so
    // nobody gets that reward.
    players[2].Kills = 1;
    for (size_t player = 0; player < 3; ++player) {
        EXPECT_TRUE(Earned(player, RewardTitle::MostKillsOnTeam));
        EXPECT_FALSE(Earned(player, RewardTitle::MostAssistsOnTeam));
        EXPECT_EQ(Earned(player, RewardTitle::MostDamageDealt).has_value(), player == 2);
    }
}

TEST_F(Rewards, TowersDecideOnCloseDefeatAndSuperiorWin) {
    rules.SuperiorWinTimeLimitInSeconds = 900;
    players[0].TowersDestroyedByTeam = players[1].TowersDestroyedByTeam = 2;
    EXPECT_TRUE(Earned(0, RewardTitle::SuperiorWin));
    EXPECT_FALSE(Earned(2, RewardTitle::CloseDefeat));
    players[2].TowersDestroyedByTeam = 2;
    EXPECT_FALSE(Earned(0, RewardTitle::SuperiorWin));
    EXPECT_FALSE(Earned(0, RewardTitle::CloseDefeat));
    EXPECT_TRUE(Earned(2, RewardTitle::CloseDefeat));
}

TEST_F(Rewards, ComponentsDropByWeightFromContainersThatTheExperienceOpens) {
    const auto component = [](const std::string& id) {
        return Engine::Resources::Load<Core::ComponentSpecification>("GameData/Components/" + id);
    };
    Core::ComponentReward reward;
    // The entry with weight 0 is not drawn. 200 experience reaches both thresholds, which gives 2
    // * 2 = 4 pieces; the container whose first number is 0 adds nothing.
    reward.RewardList = {{0, 1, {component("ComponentTier05Variant01")}},
                         {3, 2, {component("ComponentTier00Variant01")}}};
    const std::vector<Core::RewardContainer> containers{{1, 100, &reward}, {1, 200, &reward}, {0, 0, &reward}};
    EXPECT_TRUE(CalculateRewards(99, containers).empty());
    EXPECT_THAT(CalculateRewards(200, containers), testing::ElementsAre(testing::Pair("ComponentTier00Variant01", 4)));
}

}  // namespace
}  // namespace Vornholt::Game::Server
