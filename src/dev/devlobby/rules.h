#pragma once

#include <string>
#include <vector>

#include "net/common/ability_points.h"

// The numbers of a player's career. Levels count from 0.
namespace Vornholt::Dev {

/// Every account owns it.
inline const std::string FirstTankId = "Tank024";
/// The guided tutorial of the components builds one into this item.
inline const std::string FirstItemId = "MaterialExtractor";

inline constexpr int32_t SkillsPerTank = 4;
inline constexpr int32_t HighestSkillLevel = 3;
inline constexpr int32_t ModuleSlots = 3;
/// How many drone slots each tank has, the first one included.
inline constexpr int32_t DroneSlots = 10;
inline constexpr int32_t MaxProfileLevel = 30;
/// From then on items can be changed; a guided tour shows how.
inline constexpr int32_t ItemCustomizationProfileLevel = 3;
/// By tier: the tank level that a component needs.
inline const std::vector<int32_t> ComponentTankLevelRequirements{0, 2, 5, 8, 11, 14};
/// What a tank's levels earn, and what its skills cost.
inline const Common::AbilityPointsCalculator AbilityPointRules{
    .AbilityPointsPerTankLevel = 1,
    .SkillLevelUpCost = std::vector<Common::SkillLevelUpCost>(SkillsPerTank, {1, 2, 3}),
    .DroneLevelThresholds = {3, 6, 9}};

/// The pieces of tier 1 that each higher tier of a component takes, and gives back when it is removed.
inline constexpr int32_t PiecesPerUpgrade = 2;

/// From this level to the next.
constexpr int64_t ExperienceForTankLevel(int32_t level) { return 300 * (int64_t{level} + 1); }
constexpr int64_t PointsForProfileLevel(int32_t level) { return 300 * (int64_t{level} + 1); }

}  // namespace Vornholt::Dev
