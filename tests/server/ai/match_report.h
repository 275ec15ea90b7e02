#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "net/common/match.h"
#include "net/common/team.h"

namespace Vornholt::Game::Server {

/// What happened in a match of eight bots.
struct MatchReport {
    struct Tank {
        std::string Id;
        Common::Team Team{};
        int32_t Kills = 0, Deaths = 0;
        float Damage = 0;
        uint32_t Purchases = 0;
        int32_t Recalls = 0;
        /// By slot; none for a passive skill.
        std::vector<std::optional<int32_t>> Casts;
        /// The longest time in which it wanted to drive and stayed within a few metres.
        float LongestStuckSec = 0;
        std::string StuckAt;
    };

    float Minutes = 0;
    Common::MatchEndReason EndReason{};
    Common::Team Winner{};
    std::vector<Tank> Tanks;
    int32_t TowersDestroyed = 0, Researches = 0, PowerUpsTaken = 0, BossesKilled = 0;
    int32_t Captures = 0, OuterCaptures = 0;  // of control points; of the research station and the observer's spot
    std::vector<std::string> Warnings;

    /// One line.
    std::string ToString() const;
};

/// Plays until the match ends, or for so many minutes.
MatchReport PlayBotMatch(int32_t seed, Common::GamePlayMode playMode = Common::GamePlayMode::Skirmish,
                         double minutes = 25);

}  // namespace Vornholt::Game::Server
