#include "ui/widgets/tooltips.h"

#include <regex>

#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"
#include "ui/framework/layout_world.h"
#include "ui/widgets/tooltip_formatter.h"

namespace Vornholt::UI {

using Game::Core::UserTriggeredSkillSpecification;

class SkillTooltipsTest : public LayoutWorld {
protected:
    std::string DescriptionOf(const UserTriggeredSkillSpecification& skill,
                              const Game::Core::TankSpecification* tank = nullptr) {
        if (!tooltip_) {
            tooltip_ = Show(R"(<object template="UserInterface/Tooltips/SkillTooltip"/>)")
                           .GetComponentInChildren<SkillTooltip>();
        }
        tooltip_->PopulateUI(SkillTooltip::SkillTooltipData{0, &skill, tank});
        return tooltip_->Description->Content();
    }

private:
    Ref<SkillTooltip> tooltip_;
};

TEST_F(SkillTooltipsTest, EveryDescriptionIsFilledInInEveryLanguage) {
    int described = 0;
    for (const auto& language : NLS::NLSDefinitions::GetAvailableLanguages()) {
        NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode(language.LanguageCode);
        for (const std::string& id : Engine::Resources::Store().Ids("GameData/Skills/")) {
            const auto* skill = Engine::Resources::Load<UserTriggeredSkillSpecification>(id);
            if (!skill || skill->Descriptions.empty()) continue;
            const std::string description = DescriptionOf(*skill);
            EXPECT_EQ(description.find_first_of("{}"), description.npos) << id << ": " << description;
            EXPECT_THAT(TooltipFormatter::RemoveColorTags(description),
                        testing::Not(testing::ContainsRegex("\\(SEC\\): [0-9.]+s")))
                << "the label has the unit";
            ++described;
        }
    }
    EXPECT_GT(described, 0);
}

TEST_F(SkillTooltipsTest, TheAbilitiesOfItemsAreFilledInToo) {
    int described = 0;
    for (const auto& language : NLS::NLSDefinitions::GetAvailableLanguages()) {
        NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode(language.LanguageCode);
        for (const std::string& id : Engine::Resources::Store().Ids("GameData/Modifiers/")) {
            const auto* level = Engine::Resources::Load<Game::Core::ItemLevelSpecification>(id);
            if (!level || !level->Description) continue;
            const std::string description = level->DescriptionString();
            EXPECT_EQ(description.find_first_of("{}"), description.npos) << id << ": " << description;
            ++described;
        }
    }
    EXPECT_GT(described, 0);
}

TEST_F(SkillTooltipsTest, TheFirestartersSkillsTellWhetherTheyCostEnergyOrHeat) {
    const auto* tank = Engine::Resources::Load<Game::Core::TankSpecification>("GameData/MapObjects/Tank008");
    for (const auto& [id, cost] : {std::pair{"Tank008FireWall", "ENERGY COST"}, {"Tank008Firestorm", "HEAT COST"}}) {
        const auto& skill = Engine::Require(
            Engine::Resources::Load<UserTriggeredSkillSpecification>("GameData/Skills/" + std::string(id)));
        EXPECT_THAT(DescriptionOf(skill, tank), testing::HasSubstr(cost)) << id;
    }
}

TEST_F(SkillTooltipsTest, ANumberChangedInTheRecordShowsInTheTooltip) {
    const std::string record = Engine::Resources::Store().ReadAuthored("GameData/Skills/Tank024Barrage").Text;
    const auto* changed = AddRecord<UserTriggeredSkillSpecification>(
        "Test/Barrage",
        std::regex_replace(record, std::regex(R"(Id="Damage" Value="\d+)"), R"(Id="Damage" Value="4711)"));
    EXPECT_THAT(DescriptionOf(*changed), testing::ContainsRegex("deals [^ ]*4711.*PROJECTILE: [^ ]*4711"));
}

}  // namespace Vornholt::UI
