/*
 * Works out what skill levels cost, how many ability points a tank has left and which drone level
 * it has reached. Nothing is stored: the points left follow each time from the tank level and the
 * current skill levels. The functions at the end accept enum values and pass them on as integers.
 */
#include "net/common/ability_points.h"

#include <algorithm>
#include <stdexcept>

namespace Vornholt::Common {

// The price of the single step that reaches `level`. Levels count from 0 but the fields from 1, so
// reaching level 1 costs `Level02`. Level 0 is free.
int32_t SkillLevelUpCost::GetCostForLevel(int32_t level) const {
    switch (level) {
        case 0:
            return 0;
        case 1:
            return Level02;
        case 2:
            return Level03;
        case 3:
            return Level04;
        default:
            throw std::logic_error("Skill level must be in range [0,3]");
    }
}

int32_t SkillLevelUpCost::GetTotalCostForLevel(int32_t level) const {
    // Adds up the steps downwards: level 2 costs `Level03` + `Level02` + 0. A level outside 0 to 3
    // throws on this first call, before the loop.
    int32_t total = GetCostForLevel(level);
    while (level > 0) total += GetCostForLevel(--level);
    return total;
}

int32_t AbilityPointsCalculator::CalculateAvailableAbilityPoints(int32_t tankLevel,
                                                                 std::span<const int32_t> skillLevels) const {
    // Starts with all points earned so far and subtracts the full price of each skill. `at` throws
    // if there are more skills than cost entries.
    int32_t points = tankLevel * AbilityPointsPerTankLevel;
    for (size_t skill = 0; skill < skillLevels.size(); ++skill)
        points -= SkillLevelUpCost.at(skill).GetTotalCostForLevel(skillLevels[skill]);
    return points;
}

bool AbilityPointsCalculator::IsSkillLevelUpAvailable(int32_t tankLevel, std::span<const int32_t> skillLevels,
                                                      int32_t skillIndex) const {
    // A negative index becomes a huge unsigned number, so the one comparison below rejects it too.
    const auto skill = static_cast<size_t>(skillIndex);
    if (skill >= skillLevels.size()) throw std::out_of_range("skill index");
    const int32_t level = skillLevels[skill];
    // The level test must come first: at level 3 the cost of level 4 would throw. Having exactly
    // the price is enough.
    return level <= 2 && CalculateAvailableAbilityPoints(tankLevel, skillLevels) >=
                             SkillLevelUpCost.at(skill).GetCostForLevel(level + 1);
}

int32_t AbilityPointsCalculator::CalculateDroneLevel(int32_t tankLevel) const {
    // The drone level is the number of thresholds reached, whatever their order. With thresholds
    // 3, 6 and 9, tank level 6 would give 2.
    return static_cast<int32_t>(
        std::ranges::count_if(DroneLevelThresholds, [&](int32_t threshold) { return tankLevel >= threshold; }));
}

std::vector<int32_t> VHServiceExtensions::ToIntArray(std::span<const AbilityLevelIndex> levels) {
    std::vector<int32_t> numbers;
    for (AbilityLevelIndex level : levels) numbers.push_back(static_cast<int32_t>(level));
    return numbers;
}

bool VHServiceExtensions::IsSkillLevelUpAvailable(const AbilityPointsCalculator& calculator, int32_t tankLevel,
                                                  std::span<const AbilityLevelIndex> levels, AbilityIndex skill) {
    return calculator.IsSkillLevelUpAvailable(tankLevel, ToIntArray(levels), static_cast<int32_t>(skill));
}

}  // namespace Vornholt::Common
