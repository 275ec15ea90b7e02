/*
 * Looks for missing icons in the game data. Each kind of record gets its own rule, and one helper
 * walks all ids, applies the rule to the records of that kind and names the ids that fail.
 */
#include <gtest/gtest.h>

#include "engine/assets/asset_store.h"
#include "engine/assets/resources.h"
#include "engine/test_world.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {
namespace {

template <class Record>
void ExpectOfEvery(const auto& hasItsIcons) {
    int checked = 0;
    for (const std::string& id : Engine::Resources::Store().Ids("GameData/")) {
        // Ids of another kind load as null and are passed over.
        if (const auto* record = Engine::Resources::Load<Record>(id)) {
            EXPECT_TRUE(hasItsIcons(*record)) << id << " lacks an icon";
            ++checked;
        }
    }
    // Without this a test that found no record at all would pass.
    EXPECT_GT(checked, 0);
}

using IconsTest = Engine::TestWorld;

TEST_F(IconsTest, EveryRecordThatPlayersSeeHasOne) {
    ExpectOfEvery<UserTriggeredSkillSpecification>([](auto& skill) { return skill.Icon && skill.TooltipIcon(); });
    // A modifier that stays out of the info frames needs no icon.
    ExpectOfEvery<ModifierSpecification>([](auto& modifier) { return modifier.Icon || !modifier.ShowInInfoFrames(); });
    ExpectOfEvery<PermanentModifierSpecification>([](auto& equipment) { return bool(equipment.Icon); });
    ExpectOfEvery<ItemConfigurationSpecification>([](auto& item) { return bool(item.icon); });
    ExpectOfEvery<TankDroneSpecification>([](auto& drone) { return bool(drone.icon); });
    // A token icon is needed only where the tank can have tokens, that is, where MaxTokens is not
    // 0.
    ExpectOfEvery<TankSpecification>([](auto& tank) { return tank.Icon() && (tank.TokenIcon || tank.MaxTokens == 0); });
}

}  // namespace
}  // namespace Vornholt::Game::Core
