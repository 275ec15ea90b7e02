#include <gmock/gmock.h>

#include "engine/core/text.h"
#include "server/ai/match_report.h"

namespace Vornholt::Game::Server {
namespace {

using Common::GamePlayMode;
using Engine::Format;

void ExpectACleanEnd(const MatchReport& match) {
    EXPECT_EQ(match.EndReason, Common::MatchEndReason::EndMatch);
    EXPECT_TRUE(Common::Teams::IsPlayerTeam(match.Winner));
    for (const MatchReport::Tank& tank : match.Tanks) {
        EXPECT_LT(tank.LongestStuckSec, 20) << tank.Id << " at " << tank.StuckAt;
        EXPECT_GT(tank.Purchases, 0u) << tank.Id;
    }
}

TEST(Bots, PlayASkirmishToItsEnd) {
    const MatchReport match = PlayBotMatch(1);
    SCOPED_TRACE(match.ToString());
    ExpectACleanEnd(match);
    EXPECT_THAT(match.Warnings, testing::IsEmpty());
    EXPECT_GT(match.TowersDestroyed, 0);
}

/// Sums over all matches for one kind of tank.
struct TankRecord {
    float Matches = 0, Won = 0, Kills = 0, Deaths = 0, Damage = 0, Recalls = 0;
    std::map<size_t, float> Casts;  // by slot

    void Add(const MatchReport::Tank& tank, Common::Team winner) {
        ++Matches;
        Won += tank.Team == winner;
        Kills += static_cast<float>(tank.Kills);
        Deaths += static_cast<float>(tank.Deaths);
        Damage += tank.Damage;
        Recalls += static_cast<float>(tank.Recalls);
        for (size_t slot = 0; slot < tank.Casts.size(); ++slot) {
            if (tank.Casts[slot]) Casts[slot] += static_cast<float>(*tank.Casts[slot]);
        }
    }
    std::string ToString() const {
        std::string text = Format(
            "won {0:F0} % of {1}; per match: kills {2:F1}, deaths {3:F1}, damage {4:F0}, recalls {5:F1}, casts",
            100 * Won / Matches, Matches, Kills / Matches, Deaths / Matches, Damage / Matches, Recalls / Matches);
        for (const auto& [slot, casts] : Casts) text += Format(" {0:F1}", casts / Matches);
        return text;
    }
};

// FIRST_SEED and SEEDS choose other matches, for tuning.
TEST(LongBots, SkirmishesAreFairAndOfAGoodLength) {
    const auto setting = [](const char* name, int32_t otherwise) {
        return getenv(name) ? atoi(getenv(name)) : otherwise;
    };
    const int32_t firstSeed = setting("FIRST_SEED", 1), seeds = setting("SEEDS", 40);
    std::map<std::string, TankRecord> tanks;
    int32_t wonByFirstTeam = 0, ofGoodLength = 0, captures = 0, outerCaptures = 0, researches = 0, powerUps = 0,
            bosses = 0;
    for (int32_t seed = firstSeed; seed < firstSeed + seeds; ++seed) {
        const MatchReport match = PlayBotMatch(seed);
        std::cout << "seed " << seed << ": " << match.ToString() << std::endl;
        ExpectACleanEnd(match);
        EXPECT_THAT(match.Warnings, testing::IsEmpty());
        for (const MatchReport::Tank& tank : match.Tanks) tanks[tank.Id].Add(tank, match.Winner);
        wonByFirstTeam += match.Winner == Common::Team::Team01;
        ofGoodLength += 8 <= match.Minutes && match.Minutes <= 14;
        captures += match.Captures;
        outerCaptures += match.OuterCaptures;
        researches += match.Researches;
        powerUps += match.PowerUpsTaken;
        bosses += match.BossesKilled;
    }

    for (const auto& [id, tank] : tanks) {
        std::cout << id << ": " << tank.ToString() << '\n';
        EXPECT_NEAR(tank.Won / tank.Matches, 0.5, 0.25) << id;
        EXPECT_GE(tank.Recalls / tank.Matches, 1) << id;
        for (const auto& [slot, casts] : tank.Casts) EXPECT_GE(casts / tank.Matches, 1) << id << ", skill " << slot + 1;
    }
    std::cout << "Team01 won " << wonByFirstTeam << " of " << seeds << "; " << ofGoodLength
              << " took 8 to 14 minutes\n";
    EXPECT_NEAR(wonByFirstTeam, seeds / 2.0, seeds * 0.15);
    EXPECT_GE(ofGoodLength, seeds * 0.85);
    EXPECT_GT(std::min({captures, outerCaptures, researches, powerUps, bosses}), 0);
}

TEST(LongBots, DominationEndsByItsPoints) {
    for (int32_t seed = 1; seed <= 4; ++seed) {
        const MatchReport match = PlayBotMatch(seed, GamePlayMode::Domination);
        std::cout << "seed " << seed << ": " << match.ToString() << std::endl;
        ExpectACleanEnd(match);
        EXPECT_GT(match.Captures, 3);
    }
}

TEST(LongBots, TheSameSeedGivesTheSameMatch) {
    const auto fingerprint = [](const MatchReport& match) {
        std::string text = match.ToString();
        for (const MatchReport::Tank& tank : match.Tanks) text += Format(" {0:F3}", tank.Damage);
        return text;
    };
    const std::string first = fingerprint(PlayBotMatch(7));
    EXPECT_NE(fingerprint(PlayBotMatch(8, GamePlayMode::Skirmish, 2)), first);
    EXPECT_EQ(fingerprint(PlayBotMatch(7)), first);
}

}  // namespace
}  // namespace Vornholt::Game::Server
