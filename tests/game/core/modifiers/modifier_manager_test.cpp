#include "game/core/modifiers/modifier_manager.h"

#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "engine/test_world.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/unit_specification.h"
#include "support/arena/arena_unit.h"

namespace Vornholt::Game::Core {

namespace {

using enum AttributeType;
using Flag = BoolAttributedModifierEntry;

class ModifierManagerTest : public Engine::TestWorld {
protected:
    void Carry(int32_t stacks, const FloatAttributeModifierEntry& entry, std::shared_ptr<IMapObject> source = nullptr) {
        Carry(stacks, source).FloatAttributeModifiersLevels = {{{entry}}};
    }
    void Carry(int32_t stacks, std::vector<Flag> flags) {
        Carry(stacks, std::shared_ptr<IMapObject>()).BoolAttributeModifiersLevels = {{flags}};
    }
    template <class Specification = UnitSpecification>
    UnitAttributeModifier Sum() {
        Specification object;
        object.SightRadius = 40;
        if constexpr (requires { object.Armor; }) object.Armor = 100, object.Ricochet = 0.2f;
        return ModifierManager::DetermineUnitAttributeModifier(object, active_);
    }

    ModifierSpecification& Carry(int32_t stacks, std::shared_ptr<IMapObject> source) {
        const auto& specification = specifications_.emplace_back(std::make_unique<ModifierSpecification>());
        active_.push_back(std::make_shared<ModifierAttributes>(*specification, source, 0, stacks));
        return *specification;
    }

    std::vector<std::shared_ptr<ModifierAttributes>> active_;

private:
    std::vector<std::unique_ptr<ModifierSpecification>> specifications_;
};

}  // namespace

TEST_F(ModifierManagerTest, AddsFixedChangesForEachStack) {
    EXPECT_EQ(Sum().InreasedArmor, 0);
    Carry(2, {Armor, 5});
    Carry(1, {Armor, -3});
    Carry(0, {Armor, 50});
    Carry(1, {AutoAttackVulnerabilityMultiplier, 0.25f});
    const UnitAttributeModifier sum = Sum();
    EXPECT_EQ(sum.InreasedArmor, 7);
    EXPECT_EQ(sum.AutoAttackVulnerabilityMultiplier, 0.25f);
}

TEST_F(ModifierManagerTest, ChancesToRicochetNeverReachCertainty) {
    Carry(1, {Ricochet, 0.2f});
    Carry(1, {Ricochet, 0.5f});
    EXPECT_FLOAT_EQ(Sum().InreasedRicochet, 0.6f);
    Carry(1, {Damage, 0, false, {{1, Ricochet}}});
    EXPECT_FLOAT_EQ(Sum().InreasedDamage, 1 - 0.8f * 0.4f) << "what the object has of itself counts as well";
    Carry(1, {Ricochet, 0, false, {{0.005f, Armor}}});
    EXPECT_FLOAT_EQ(Sum().InreasedRicochet, 1 - 0.4f * 0.5f);
}

TEST_F(ModifierManagerTest, MultipliersScaleWhatTheObjectHasButNotEachOther) {
    Carry(1, {Armor, 20});
    Carry(2, {Damage, 0, false, {{0.1f, Armor}}});
    Carry(1, {HullPoints, 1, false, {{0.5f, BasicDamageVulnerabilityMultiplier}, {10, Damage}, {1, SightRadius}}});
    const UnitAttributeModifier tank = Sum();
    EXPECT_EQ(tank.InreasedArmor, 20);
    EXPECT_EQ(tank.InreasedDamage, 24);
    EXPECT_EQ(tank.InreasedHullPoints, 1 + 0.5f + 0 + 40);
    // What a lesser kind of object has not gives nothing.
    EXPECT_EQ(Sum<DestructibleObjectSpecification>().InreasedHullPoints, 1 + 0.5f + 40);
    const UnitAttributeModifier effect = Sum<ModifiableObjectSpecification>();
    EXPECT_EQ(effect.InreasedDamage, 0);
    EXPECT_EQ(effect.InreasedHullPoints, 1 + 40);
}

TEST_F(ModifierManagerTest, RemembersWhoRepairs) {
    const auto friendly = std::make_shared<ArenaUnit>(*SceneObject::Create());
    Carry(3, {HullRepair, 2}, friendly);
    Carry(1, {HullRepair, 5});
    Carry(1, {HullRepair, 1, false, {{0.01f, Armor}}}, friendly);
    const UnitAttributeModifier sum = Sum();
    EXPECT_EQ(sum.InreasedHullRepair, 13);
    EXPECT_THAT(sum.IncreasedHullRepairMapObjectsWithValue, testing::ElementsAre(testing::Pair(friendly, 8)));
}

TEST_F(ModifierManagerTest, FlagsNeedNoStacksAndSomeStandForSeveral) {
    Carry(0, {Flag::Disabled, Flag::IgnoreEnemyRicochet, Flag::UnhiddenAI});
    UnitAttributeModifier sum = Sum();
    EXPECT_TRUE(sum.CastsDisabled && sum.Immobilized && sum.InterruptRecall && sum.IgnoreEnemyRicochet);
    EXPECT_FALSE(sum.InterruptAccessories || sum.Anchored || sum.PreventEnemyUnitSkills || sum.UncoveredTeam1);
    EXPECT_TRUE(sum.IsUnhidden(Common::Team::TeamAI));
    EXPECT_FALSE(sum.IsUnhidden(Common::Team::Team01));

    Carry(1, {Flag::InterruptAll, Flag::Unhidden, Flag::UncoveredTeam2});
    sum = Sum();
    EXPECT_TRUE(sum.InterruptAccessories);
    for (const auto team : {Common::Team::TeamNeutral, Common::Team::Team01, Common::Team::Team02}) {
        EXPECT_TRUE(sum.IsUnhidden(team));
        EXPECT_EQ(sum.IsUncovered(team), team == Common::Team::Team02);
    }
    EXPECT_FALSE(sum.IsUnhidden(Common::Team::TeamInvalid));
}

TEST_F(ModifierManagerTest, RefusesWhatItDoesNotKnow) {
    const auto message = [&]() -> std::string {
        try {
            Sum();
        } catch (const std::exception& error) {
            return error.what();
        }
        return {};
    };
    Carry(1, {AttributeType(26), 1});
    EXPECT_EQ(message(), "float modifier not supported: 26");
    Carry(1, {Flag(41)});
    std::swap(active_[0], active_[1]);
    EXPECT_EQ(message(), "bool modifier not supported: 41");
}

}  // namespace Vornholt::Game::Core
