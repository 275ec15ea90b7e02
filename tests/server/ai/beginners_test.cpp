#include "engine/core/text.h"
#include "game/server/objects/server_tank.h"
#include "support/match/middling_player.h"

namespace Vornholt::Game::Server {
namespace {

using Common::Team;

struct FirstMatch {
    bool Won = false;
    float Minutes = 0;
    int32_t Kills = 0, TeamsKills = 0;
};

/// Alone among bots, with the tank that every account begins with.
FirstMatch PlayFirstMatch(int32_t seed, int32_t profileLevel, bool isClumsy) {
    MatchHarness match(seed);
    match.Setup.GameMode = Common::GameMode::Coop;
    MiddlingPlayer player(match.AddPlayer(Team::Team01, "Tank024"));
    player.IsClumsy = isClumsy;
    match.Setup.Players[0].ProfileLevel = profileLevel;
    match.Play();

    const IServerMapService& service = match.Service();
    FirstMatch result;
    const bool ended = match.RunUntil(
        [&] {
            if (service.MatchResult()) return true;
            if (service.CurrentTick() % ScriptedPerson::ThoughtTicks != 0) return false;
            player.Think();
            player.Client().Clear();
            result.Minutes = service.CurrentPhaseTimeSec() / 60;
            return false;
        },
        30 * 60);
    EXPECT_TRUE(ended) << "seed " << seed;
    result.Won = ended && service.MatchResult()->WinningTeam == Team::Team01;
    result.Kills = player.Tank().Kills();
    for (const auto& tank : service.GetTanksOfTeam(Team::Team01)) result.TeamsKills += tank->Kills();
    std::cout << Engine::Format("seed {0}: {1} after {2:F1} min, kills {3} of {4}", seed, result.Won ? "won" : "lost",
                                result.Minutes, result.Kills, result.TeamsKills)
              << std::endl;
    return result;
}

/// FIRST_SEED, SEEDS and PROFILE_LEVEL choose other matches, for tuning.
void ExpectToWinHalf(int32_t profileLevel, bool isClumsy) {
    const auto setting = [](const char* name, int32_t otherwise) {
        return getenv(name) ? atoi(getenv(name)) : otherwise;
    };
    const int32_t firstSeed = setting("FIRST_SEED", 1), seeds = setting("SEEDS", 40);
    int32_t won = 0, kills = 0, teamsKills = 0;
    for (int32_t seed = firstSeed; seed < firstSeed + seeds; ++seed) {
        const FirstMatch match = PlayFirstMatch(seed, setting("PROFILE_LEVEL", profileLevel), isClumsy);
        EXPECT_GT(match.Minutes, 6);
        won += match.Won;
        kills += match.Kills;
        teamsKills += match.TeamsKills;
    }
    std::cout << "Won " << won << " of " << seeds << ", with " << kills << " of the team's " << teamsKills
              << " kills\n";
    // Chance alone moves the share of forty matches by eight points, twice that now and then.
    EXPECT_NEAR(won, seeds * 0.5, seeds * 0.2);
    if (!isClumsy) {
        EXPECT_GT(kills, teamsKills / 4) << "his share in a team of four";
    }
}

TEST(LongBeginners, WinHalfOfTheirMatchesByTheirOwnDeeds) { ExpectToWinHalf(4, false); }

TEST(LongBeginners, WinHalfOfTheirVeryFirstMatchesThoughTheyDoMostThingsWrong) { ExpectToWinHalf(0, true); }

}  // namespace
}  // namespace Vornholt::Game::Server
