#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "net/common/tank.h"

namespace Vornholt::Common {

/// Ability points that one skill costs. Skill levels count from 0 to 3; the names count them as the player sees them.
struct SkillLevelUpCost {
    int32_t Level02 = 0;
    int32_t Level03 = 0;
    int32_t Level04 = 0;

    /// The price of the step to this level from the one below.
    int32_t GetCostForLevel(int32_t level) const;
    int32_t GetTotalCostForLevel(int32_t level) const;
};

/// What a tank's level earns and its skills cost. The lobby sends the numbers.
struct AbilityPointsCalculator {
    int32_t AbilityPointsPerTankLevel = 0;
    /// One per skill of the tank, by AbilityIndex.
    std::vector<Common::SkillLevelUpCost> SkillLevelUpCost;
    /// Tank levels at which the drone gains a level.
    std::vector<int32_t> DroneLevelThresholds;

    /// Earned less spent points; may be negative.
    int32_t CalculateAvailableAbilityPoints(int32_t tankLevel, std::span<const int32_t> skillLevels) const;
    bool IsSkillLevelUpAvailable(int32_t tankLevel, std::span<const int32_t> skillLevels, int32_t skillIndex) const;
    int32_t CalculateDroneLevel(int32_t tankLevel) const;
};

struct VHServiceExtensions {
    /// Ask IsMaxLevel first.
    static constexpr AbilityLevelIndex Next(AbilityLevelIndex level) { return AbilityLevelIndex(int32_t(level) + 1); }
    static constexpr bool IsMaxLevel(AbilityLevelIndex level) { return level == AbilityLevelIndex::AbilityLevel03; }
    static std::vector<int32_t> ToIntArray(std::span<const AbilityLevelIndex> levels);
    static bool IsSkillLevelUpAvailable(const AbilityPointsCalculator& calculator, int32_t tankLevel,
                                        std::span<const AbilityLevelIndex> levels, AbilityIndex skill);
};

}  // namespace Vornholt::Common
