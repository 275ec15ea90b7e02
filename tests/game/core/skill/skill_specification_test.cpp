#include "game/core/skill/skill_specification.h"

#include <gmock/gmock.h>

#include "engine/assets/memory_store.h"
#include "engine/render/sprite.h"
#include "engine/test_world.h"
#include "game/core/objects/object_kinds.h"
#include "game/core/skill/variable_export.h"
#include "support/arena/plain_objects.h"

namespace Vornholt::Game::Core {

namespace {

using Common::Team;
using Engine::MemoryStore;
using testing::ElementsAre;

class SkillSpecificationTest : public Engine::TestWorld {};

auto Files(std::map<std::string, std::string> files) { return std::make_shared<MemoryStore>(std::move(files)); }

TEST_F(SkillSpecificationTest, TheLastLevelHoldsForAllBeyond) {
    const auto store = Files({{"Dig.xml", R"(
        <ResearchSkillSpecification RangeLevels="10 12 14">
          <Icon><Sprite id="icon"/></Icon>
          <Descriptions>
            <NLSStaticStringResource Id="Dig.0" Text="Digs"/>
            <NLSStaticStringResource Id="Dig.1" Text="Digs deeper"/>
          </Descriptions>
        </ResearchSkillSpecification>)"}});
    const auto& skill = *store->Load<ResearchSkillSpecification>("Dig");
    EXPECT_EQ(skill.GetRange(-1), 0);
    EXPECT_EQ(skill.GetRange(0), 10);
    EXPECT_EQ(skill.GetRange(5), 14);
    EXPECT_EQ(skill.GetCosts(5), 0);
    EXPECT_EQ(skill.GetDescription(3).ResourceString, "Digs deeper");
    EXPECT_EQ(skill.GetLevelIcon(7), skill.Icon.Get());
}

TEST_F(SkillSpecificationTest, ASkillNeedsADescriptionOnlyWhereItIsShown) {
    const auto store = Files({{"Dig.xml", "<RecallSkillSpecification/>"}});
    try {
        store->Load<SkillSpecification>("Dig")->GetDescription(0);
        FAIL();
    } catch (const std::logic_error& error) {
        EXPECT_STREQ(error.what(), "missing descriptions for Skill Dig.");
    }
}

TEST_F(SkillSpecificationTest, ExportsItsNumbersByName) {
    const auto store = Files({{"Dig.xml", R"(
        <VariableExportSpecification>
          <ModifierExportItem Id="Dust" ModifierId="DustCloud"/>
          <FloatArrayVariableExportItem Id="Damage" Value="10 20 30"/>
          <FloatVariableExportItem Id="Radius" Value="4"/>
        </VariableExportSpecification>)"},
                              {"Twice.xml", R"(
        <VariableExportSpecification>
          <FloatVariableExportItem Id="Radius"/>
          <ModifierExportItem Id="Radius"/>
        </VariableExportSpecification>)"}});
    std::vector<std::string> ids;
    for (const auto* item : store->Load<VariableExportSpecification>("Dig")->Items()) ids.push_back(item->Id);
    EXPECT_THAT(ids, ElementsAre("Radius", "Damage", "Dust"));
    EXPECT_THAT(store->MistakesIn("Twice"), ElementsAre("Twice.xml:2: \"Radius\" is exported twice"));
}

TEST(SkillUnitTargetingFilter, AdmitsKindsAndSides) {
    struct Sentry : PlainUnit, ISentry {};
    struct Creep : PlainUnit, ICreep {};
    struct Building : PlainDestructibleObject, IDestructibleBuilding {};
    struct TankAndSentry : PlainTank, ISentry {};
    PlainTank source;
    source.SetTeam(Team::Team01);
    const auto isValid = [&](const SkillUnitTargetingFilter& filter, auto&& target, Team team) {
        target.SetTeam(team);
        return filter.IsValidTarget(source, target);
    };
    const SkillUnitTargetingFilter none;
    EXPECT_FALSE(isValid(none, Sentry(), Team::Team01));
    EXPECT_FALSE(isValid(none, Building(), Team::Team02));
    EXPECT_FALSE(isValid(none, Creep(), Team::TeamNeutral)) << "whoever is of another team is an enemy";
    EXPECT_TRUE(isValid(none, Creep(), Team::Team01));
    EXPECT_TRUE(isValid(none, PlainMapObject(), Team::Team02));

    const SkillUnitTargetingFilter enemyTanks{.EnemyTanks = true};
    EXPECT_TRUE(isValid(enemyTanks, PlainTank(), Team::Team02));
    EXPECT_FALSE(isValid(enemyTanks, PlainTank(), Team::Team01));
    EXPECT_FALSE(isValid(enemyTanks, TankAndSentry(), Team::Team02));

    EXPECT_FALSE(SkillUnitTargetingFilter{.FriendlyTanks = true}.IsValidTarget(source, source));
    EXPECT_TRUE(SkillUnitTargetingFilter{.Self = true}.IsValidTarget(source, source));
}

}  // namespace

}  // namespace Vornholt::Game::Core
