#pragma once

#include <string>
#include <vector>

#include "net/common/tank.h"

// The numbers of a player's career, and the ids that they speak of. Levels count from 0.
namespace Vornholt::Dev {

/// Every account owns it.
inline const std::string FirstTankId = "Tank024";

inline constexpr int32_t SkillsPerTank = 4;
inline constexpr int32_t MaxProfileLevel = 30;
/// By tier: the tank level that a component needs.
inline const std::vector<int32_t> ComponentTankLevelRequirements{0, 2, 5, 8, 11, 14};
inline const std::vector<int32_t> DroneLevelUpThresholds{3, 6, 9};

/// From this level to the next.
constexpr int64_t ExperienceForTankLevel(int32_t level) { return 500 * (int64_t{level} + 1); }
constexpr int64_t PointsForProfileLevel(int32_t level) { return 300 * (int64_t{level} + 1); }

/// What the game has records of.
struct Catalogue {
    struct Tank {
        std::string Id;
        Common::TankRole Role{};
        bool ForBots = false;
        /// Of the drone that it comes with; empty when it has none.
        std::string DroneModelId;
    };
    /// Those that players may drive.
    std::vector<Tank> Tanks;
    std::vector<std::string> ComponentIds, SupplyIds;

    /// From the game's assets. Throws when they are not there.
    static Catalogue Load();
    /// Null when there is none.
    const Tank* FindTank(std::string_view id) const;
};

}  // namespace Vornholt::Dev
