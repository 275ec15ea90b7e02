#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/skill/i_tooltip_provider.h"
#include "game/core/skill/skill_specification.h"
#include "game/core/skill/variable_export.h"
#include "ui/framework/layout_world.h"
#include "ui/widgets/tooltip_anchor.h"
#include "ui/widgets/tooltip_formatter.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {
namespace {

using Game::Core::AttributeType;
using testing::HasSubstr;
using TooltipsTest = LayoutWorld;

std::string Plain(const std::string& text) { return TooltipFormatter::RemoveColorTags(text); }

TEST_F(TooltipsTest, DescriptionsTakeVariablesAndFormulas) {
    const TooltipFormatter::Variables variables = {
        {"Name", "Ram"}, {"Damage", 12.5f}, {"Shots", 3}, {"PerCent", 0.15f * 100}};
    const std::pair<const char*, const char*> rows[] = {
        {"{Name} and {Name}", "Ram and Ram"},
        {"{Unknown} {} {", "{Unknown} {} {"},
        {"!{1 + 2}", "3"},
        {"!{Damage * Shots} in {Shots} shots", "37.5 in 3 shots"},
        {"!{0.1 + 0.2}", "0.3"},
        {"!{PerCent * 5}%", "75%"},
    };
    for (const auto& [text, expected] : rows) EXPECT_EQ(Plain(TooltipFormatter::Describe(text, variables)), expected);

    for (const char* bad : {"!{1 + 2} and !{1 +}", "!{Name * 2}", "!{Unknown}"})
        EXPECT_EQ(TooltipFormatter::Calculate(bad, variables), bad);
}

TEST_F(TooltipsTest, AttributesReadAsPlayersCountThem) {
    const struct {
        AttributeType Type;
        float Value;
        const char* Line;
    } rows[] = {
        {AttributeType::Armor, 0, "ARMOR: +0"},
        {AttributeType::Armor, -4, "ARMOR: -4"},
        {AttributeType::AttackSpeed, 0.15f, "ATTACK SPEED: +15%"},
        {AttributeType::BasicDamageVulnerabilityMultiplier, -0.2f, "BASIC DAMAGE REDUCTION: +20%"},
        {AttributeType::AbilityDamageVulnerabilityMultiplier, -0.2f, "SKILL DAMAGE REDUCTION: -20%"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(Plain(UserInterfaceHelper::FloatAttributeModifierToLocalizedString(row.Type, row.Value, false)),
                  row.Line);
    EXPECT_FLOAT_EQ(UserInterfaceHelper::FloatAttributeModifierCalculatePercentage(AttributeType::DriveSpeed, 6, 5),
                    120);

    const float levels[] = {0.1f, 0.2f};
    EXPECT_EQ(Plain(TooltipFormatter::FloatArrayToString(levels, 1, AttributeType::CriticalDamage, true)), "+20%");
    EXPECT_EQ(TooltipFormatter::FloatArrayToString(levels, 2, AttributeType::CriticalDamage, true), "");
}

TEST_F(TooltipsTest, AShareOfAnotherAttributeNamesWhatItRaisesFirst) {
    Game::Core::ItemLevelSpecification item;
    item.FloatAttributeModifiers = {{AttributeType::Damage, 0, false, {{0.2f, AttributeType::HullPoints}}}};
    EXPECT_EQ(Plain(item.MultiplierValues()), "ATTACK DAMAGE per HULL POINTS: +20%\n");
}

TEST_F(TooltipsTest, ASkillsTooltipFollowsItsRecord) {
    Game::Core::UserTriggeredSkillSpecification skill;
    Game::Core::VariableExportSpecification exports;
    skill.Id = "Ram";
    skill.VariableExport = &exports;
    const auto describe = [&] {
        return Plain(TooltipFormatter::Describe("{RamCooldown}", TooltipFormatter::GetVariables(0, &skill)));
    };
    skill.CooldownSecLevels = {12};
    EXPECT_THAT(describe(), HasSubstr("12"));
    skill.CooldownSecLevels = {7};
    EXPECT_THAT(describe(), HasSubstr("7"));
}

TEST_F(TooltipsTest, APanelShowsWhileTheFingerRestsLongEnough) {
    struct : ITooltipProvider {
        Engine::Sprite* TooltipIcon() const override { return nullptr; }
        std::string NameString() const override { return "Ram"; }
        std::string DescriptionString() const override { return "Hits hard."; }
    } provider;
    Show(R"(<object name="Thing"><Rectangle Size="80 80"/><Image/>
              <TooltipAnchor ObjectTemplate="UserInterface/Tooltips/SimpleTooltip"/></object>
            <object name="Tooltip"><Rectangle style="fill"/><TooltipPresenterControl/></object>)");
    auto& anchor = The<TooltipAnchor>("Thing");
    anchor.SetProvider(&provider);
    for (const auto& [seconds, isShown] : {std::pair{0.9, false}, {1.1, true}}) {
        Touch(MiddleOf(Named("Thing")));
        Engine::Loop::Frame(0);
        for (int i = 0; i < 10; ++i) Engine::Loop::Frame(seconds / 10);
        EXPECT_EQ(WordsOn(*Canvas->Object()).size(), isShown ? 2u : 0u);
        if (isShown) {
            const auto panel = Engine::Rectangle::Of(Named("SimpleTooltip(Clone)")).WorldCorners();
            const auto thing = Engine::Rectangle::Of(Named("Thing")).WorldCorners();
            EXPECT_NEAR(panel[0].Y, thing[1].Y, 1) << "it lies on the thing or far from it";
        }
        Lift();
        Step();
        EXPECT_EQ(anchor.LongPressTriggered(), isShown);
        EXPECT_THAT(WordsOn(*Canvas->Object()), testing::IsEmpty());
    }
}

}  // namespace

}  // namespace Vornholt::UI
