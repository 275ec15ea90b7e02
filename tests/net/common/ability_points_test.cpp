/*
 * Checks the arithmetic of ability points, drone levels and skill costs against small tables whose
 * results can be worked out by hand.
 */
#include "net/common/ability_points.h"

#include <gmock/gmock.h>

#include <array>

namespace Vornholt::Common {
namespace {

// One point per tank level, costs of 1, 2 and 3 for the levels of each skill, and drone thresholds
// at 3, 6 and 9.
const AbilityPointsCalculator calculator{1, {{1, 2, 3}, {1, 2, 3}, {1, 2, 3}, {1, 2, 3}}, {3, 6, 9}};

TEST(AbilityPointsCalculator, ASkillRisesWhileItsNextLevelCanBePaid) {
    // In the first row 5 points less 1 and 1 leave 3, enough for the 2 of the next level. In the
    // second, 5 - (1 + 2) - 1 = 1 does not pay 3. The third has 8 left, but level 3 is the last.
    const struct {
        int32_t tankLevel;
        std::array<int32_t, 4> skillLevels;
        int32_t points;
        bool firstSkillRises;
    } cases[] = {{5, {1, 1, 0, 0}, 3, true},
                 {5, {2, 1, 0, 0}, 1, false},
                 {14, {3, 0, 0, 0}, 8, false},
                 {0, {0, 0, 0, 0}, 0, false},
                 {0, {1, 0, 0, 0}, -1, false}};
    for (const auto& c : cases) {
        EXPECT_EQ(calculator.CalculateAvailableAbilityPoints(c.tankLevel, c.skillLevels), c.points);
        EXPECT_EQ(calculator.IsSkillLevelUpAvailable(c.tankLevel, c.skillLevels, 0), c.firstSkillRises);
    }
}

TEST(AbilityPointsCalculator, TheDroneRisesAtItsThresholds) {
    EXPECT_EQ(calculator.CalculateDroneLevel(2), 0);
    // Reaching a threshold exactly is enough.
    EXPECT_EQ(calculator.CalculateDroneLevel(3), 1);
    EXPECT_EQ(calculator.CalculateDroneLevel(9), 3);
}

TEST(SkillLevelUpCost, KnowsTheLevelsZeroToThree) {
    const SkillLevelUpCost cost{1, 2, 3};
    // The total adds up the steps: 1 + 2 + 3 = 6.
    EXPECT_EQ(cost.GetTotalCostForLevel(3), 6);
    const auto message = testing::ThrowsMessage<std::logic_error>("Skill level must be in range [0,3]");
    EXPECT_THAT([&] { cost.GetTotalCostForLevel(4); }, message);
    EXPECT_THAT([&] { cost.GetCostForLevel(-1); }, message);
}

}  // namespace
}  // namespace Vornholt::Common
