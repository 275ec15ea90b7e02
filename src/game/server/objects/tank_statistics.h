#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/server/objects/object_kinds.h"

namespace Vornholt::Game::Core {
struct AchievementSpecification;
}

namespace Vornholt::Game::Server {

/// For missions: the units that a tank has destroyed beside tanks. An assist counts as a fraction.
struct NpcKillStats {
    float CreepsKilled = 0;  // marching creeps
    float MaraudersKilled = 0, ReapersKilled = 0, SentinelsKilled = 0;
    float TowersDestroyed = 0;

    /// Other victims count nothing.
    void NpcKilled(const ServerDestructibleObject& victim, float share);
    std::string ToString() const;
};

/// For missions: what a tank has bought.
struct UpgradeAcquisitionStats {
    static constexpr int32_t MaxUpgradeLevel = 3;

    uint32_t CreditsSpent = 0, UpgradesCompleted = 0, UpgradesExecuted = 0;

    void BoughtUpgrade(uint32_t price, int32_t level);
    std::string ToString() const;
};

/// What a tank has done in its match, for the score board, the result and its rewards.
struct TankStatistics {
    int32_t Kills = 0, Deaths = 0, Assists = 0;
    int32_t KillStreak = 0;  // since its last death
    int32_t BiggestKillStreak = 0;
    // A streak has reached 3, 4, 5, 6.
    bool TripleKill = false, QuadKill = false, PentaKill = false, MultiKill = false;
    /// The tank ids of its victims, each once.
    std::vector<std::string> VictimTankIds;
    /// The instance id of the tank that killed it last; 0 for none.
    int32_t LastKiller = 0;

    bool FirstStrike = false, FirstTowerDestroyed = false, ReaperKilled = false;
    bool Revenge = false;
    /// It stayed alive for a while after its hull had nearly gone.
    bool Survivor = false;
    int32_t TowersDestroyedByTeam = 0;          // its own ones are in `NpcKills`
    int32_t PlayerRepairedSummedHitpoints = 0;  // on other tanks
    int32_t PlayerCleansed = 0;

    // All credits that it has earned, and three parts of them.
    float AccumulatedCredits = 0;
    float KillCredits = 0, KillAssistCredits = 0, ControlPointDefenseCredits = 0;

    std::vector<const Core::AchievementSpecification*> ReceivedAchievements;
    NpcKillStats NpcKills;
    UpgradeAcquisitionStats Upgrades;
};

}  // namespace Vornholt::Game::Server
