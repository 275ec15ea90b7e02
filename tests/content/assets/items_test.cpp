/*
 * Checks the balance and completeness of the items in the shared resources. A loader built on
 * those resources supplies the items, components, modules and tanks. The tests hold the structure
 * of the upgrades, an upper bound for the reduced cooldowns and the recommendations of each tank
 * against fixed rules.
 */
#include <gmock/gmock.h>

#include <map>
#include <set>

#include "engine/assets/resources.h"
#include "engine/test_world.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/records/tank_specification.h"

namespace Vornholt::Game::Core {

class ItemsTest : public Engine::TestWorld {
protected:
    CachedResourceLoader loader_{Engine::Resources::Load<SharedResources>("SharedResources"), nullptr};
};

TEST_F(ItemsTest, UpgradesHaveThreeComponentsAndThenAnAbility) {
    for (const ItemConfigurationSpecification* item : loader_.DefaultItemConfigurations()) {
        SCOPED_TRACE(item->Id);
        ASSERT_EQ(item->Levels.size(), item->IsEditable() ? 4u : 1u);
        for (const auto& level : item->Levels) {
            EXPECT_GT(level.Price, 0);
            // The clients hear of it by its id.
            ASSERT_TRUE(level.ItemSpecification);
            // The lookup by id must lead to the very same object, or a client would resolve the id
            // to something else.
            EXPECT_EQ(level.ItemSpecification.Get(), loader_.GetModifierSpecification(level.ItemSpecification->Id));
            EXPECT_EQ(bool(level.ComponentSpecification), item->IsEditable() && level.Level < 3);
        }
        EXPECT_TRUE(item->Levels.back().ItemSpecification->Description);
    }
}

TEST_F(ItemsTest, NoBuildTakesMoreThanHalfOffTheCooldowns) {
    const auto reductionBy = [](const PermanentModifierSpecification& modifier) {
        float sum = 0;
        for (const auto& entry : modifier.FloatAttributeModifiers)
            if (entry.Attribute == AttributeType::CooldownReduction) sum += entry.FixValue;
        return sum;
    };
    // Only the strongest component and module count, as the test seeks a bound and not a real
    // build.
    float bestComponent = 0, bestModule = 0;
    for (const auto* component : loader_.Components()) bestComponent = std::max(bestComponent, reductionBy(*component));
    for (const auto* module : loader_.Modules()) bestModule = std::max(bestModule, reductionBy(*module));
    EXPECT_GT(bestComponent, 0);
    EXPECT_GT(bestModule, 0);

    std::map<Common::ItemType, float> bestItems;  // a tank has one of each type
    for (const ItemConfigurationSpecification* item : loader_.DefaultItemConfigurations()) {
        // Each level with a component is taken to hold the best one. With 0.05 for that and 0.1
        // from the item's own levels, an editable item comes to 3 * 0.05 + 0.1 = 0.25.
        float sum = 0;
        for (const auto& level : item->Levels)
            sum += reductionBy(*level.ItemSpecification) + (level.ComponentSpecification ? bestComponent : 0);
        bestItems[item->Type] = std::max(bestItems[item->Type], sum);
    }
    // Three modules, each taken to be the best, even if a build could not repeat it.
    float total = 3 * bestModule;
    for (const auto& [type, best] : bestItems) total += best;
    EXPECT_LE(total, 0.5f);
}

TEST_F(ItemsTest, TanksHaveAnItemOfEachTypeToRecommend) {
    for (const TankSpecification* tank : loader_.Tanks()) {
        std::set<Common::ItemType> types;
        for (const auto& item : tank->RecommendedItems) types.insert(item->Type);
        // Six different types among exactly six items mean that no type comes twice.
        EXPECT_EQ(types.size(), 6u) << tank->Id;
        EXPECT_EQ(tank->RecommendedItems.size(), 6u) << tank->Id;
        EXPECT_FALSE(types.contains(Common::ItemType::Consumable)) << tank->Id;
    }
}

}  // namespace Vornholt::Game::Core
