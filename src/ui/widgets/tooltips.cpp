/*
 * Fills the tooltip panels with text and icons and fits their height to it. PopulateUI takes an
 * any and looks for the one type its panel understands; the skill panel writes its value fields
 * first and then builds the description, which reads some of them back. Both versions end by
 * starting FitPanel, which resizes the panel once the frame has laid out the new text.
 */
#include "ui/widgets/tooltips.h"

#include <algorithm>
#include <cmath>

#include "client/context/client_configuration.h"
#include "client/context/levels.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"
#include "net/common/global_statics.h"
#include "nls/nls_string_resource.h"
#include "nls/skill_value_texts.h"
#include "nls/static_string_resource.h"
#include "ui/widgets/show_icon.h"
#include "ui/widgets/tooltip_formatter.h"

namespace Vornholt::UI {

namespace {

using namespace Game::Core;

static_assert(Engine::Registered<SimpleTooltip, SkillTooltip, FixedTooltip, ProfileLevelTooltip>);

struct PanelHeight {
    float BesideText, Minimum, Maximum;
};

// The arguments are taken by value, because the routine goes on after its caller has returned.
Engine::Routine FitPanel(Ref<Engine::Rectangle> panel, Ref<Engine::Rectangle> text, PanelHeight height) {
    co_await Engine::EndOfFrame();
    panel->SetSize(Engine::Axis::Vertical,
                   std::clamp(text->Size().Y + height.BesideText, height.Minimum, height.Maximum));
}

/// A tank with tokens has energy too, and skills that cost it.
bool CostsTokens(const UserTriggeredSkillSpecification& skill) { return skill.CostType == ResourceType::Tokens; }

std::string NumberOrDash(float value) { return value == 0 ? "-" : Engine::FormatLocal("{0}", value); }

}  // namespace

void SimpleTooltip::PopulateUI(const std::any& data) {
    // The cast matches the exact pointer type that TooltipAnchor::SetProvider stores. Other data
    // leaves the texts as they are, and the panel is still fitted.
    if (const auto* given = std::any_cast<const ITooltipProvider*>(&data)) {
        const ITooltipProvider& provider = Engine::Require(*given);
        if (Icon) ShowIcon(*Icon, provider.TooltipIcon());
        // Without an icon its box would leave a gap, so the name moves into that space.
        if (Icon && !provider.TooltipIcon()) {
            IconBox->SetActive(false);
            Engine::Rectangle::Of(*Name->Object()).SetLowerLeftOffset({8, 8});
        }
        Name->SetContent(provider.NameString());
        Description->SetContent(provider.DescriptionString());
    }
    // A text 200 high needs 270 and gets the minimum of 308, one of 400 gets 470, and one of 800
    // stops at 754.
    StartRoutine(FitPanel(TooltipRect, TextRect, {70, 308, 754}));
}

std::string SkillTooltip::GetTargetingTypeText(SkillTargetingType type) {
    switch (type) {
        case SkillTargetingType::Passive:
            return StaticStringResource::TargetingTypePassive();
        case SkillTargetingType::Direct:
            return StaticStringResource::TargetingTypeDirect();
        case SkillTargetingType::Unit:
            return StaticStringResource::TargetingTypeUnit();
        case SkillTargetingType::Area:
        case SkillTargetingType::AreaRangeOnly:
            return StaticStringResource::TargetingTypeArea();
        case SkillTargetingType::Direction:
            return StaticStringResource::TargetingTypeDirection();
    }
    return {};
}

std::string SkillTooltip::GetResourceText(const UserTriggeredSkillSpecification& skill, const TankSpecification* tank) {
    // Energy is the answer as soon as one condition fails, so the tank may be null.
    return CostsTokens(skill) && tank && tank->TokenName ? NLS::Localize(tank->TokenName)
                                                         : StaticStringResource::ResourceTypeEnergy();
}

void SkillTooltip::PopulateUI(const std::any& data) {
    const auto* given = std::any_cast<SkillTooltipData>(&data);
    // Unlike the simple tooltip, this one can't show anything without its data.
    if (!given) throw std::invalid_argument("Skill tooltip received improper data");
    const UserTriggeredSkillSpecification& skill = Engine::Require(given->SkillSpecification);
    const TankSpecification* tank = given->TankSpecification;
    const int32_t level = given->SkillLevel;
    const auto variables = TooltipFormatter::GetVariables(level, &skill);
    const auto tokenCost = variables.find("TokenCost");
    const float range = skill.GetRange(level);

    ShowIcon(*Icon, skill.Icon);
    Name->SetContent(NLS::Localize(skill.Name));
    TargetingType->SetColor(Configuration().AttributeValueCurrentLevel);
    TargetingType->SetContent(GetTargetingTypeText(skill.TargetingType));
    Level->SetContent(Engine::ToText(Common::GlobalStatics::DisplayedTankSkillLevel(level)));
    // A variable named TokenCost takes precedence over the costs of the skill. It must hold a
    // float, as std::get throws for any other type.
    CostValue->SetContent(
        NumberOrDash(tokenCost != variables.end() ? std::get<float>(tokenCost->second) : skill.GetCosts(level)));
    CooldownValue->SetContent(NumberOrDash(skill.GetCooldownSec(level)));
    // An infinite range has a word of its own, and NumberOrDash shows a zero as a dash.
    RangeValue->SetContent(std::isinf(range) ? StaticStringResource::SkillRangeGlobal() : NumberOrDash(range));
    RadiusValue->SetContent(NumberOrDash(skill.GetImpactRadius(level)));
    ShowIcon(*CostIcon, CostsTokens(skill) && tank && tank->TokenIcon ? tank->TokenIcon : DefaultCostIcon);

    // Must follow the value fields above, because DescriptionOf copies their contents into its
    // rows.
    std::string description = TooltipFormatter::Describe(DescriptionOf(*given), variables);
    // Line breaks at the end would make the panel taller. If the text has nothing else, the find
    // gives npos, npos + 1 is 0 and the whole text goes.
    description.erase(description.find_last_not_of("\r\n") + 1);
    Description->SetContent(description);
    StartRoutine(FitPanel(TooltipRect, TextRect, {90, 178, 684}));
}

std::string SkillTooltip::DescriptionOf(const SkillTooltipData& data) const {
    const NLSStaticStringResource& description = data.SkillSpecification->GetDescription(data.SkillLevel);
    if (!description) return "DESCRIPTION MISSING!";
    const auto* rows = dynamic_cast<const ToolTipSkillValues*>(data.SkillSpecification->SkillValues.Get());
    // A skill without such rows shows its localized text alone.
    if (!rows) return NLS::Localize(description);

    using enum SkillDescriptionValueType;
    const std::string resource = GetResourceText(*data.SkillSpecification, data.TankSpecification);
    const SkillDescriptionData commonRows[] = {{Range, RangeValue->Content()},
                                               {Radius, RadiusValue->Content()},
                                               {Cooldown, CooldownValue->Content()},
                                               {ResourceCost, CostValue->Content(), resource}};
    // The rows of the skill follow the common ones in the same string, so Describe fills variables
    // and formulas in them too.
    return NLS::Localize(description) + "\n\n" + NLS::ToString(commonRows) + NLS::ToString(rows->skillValues);
}

void ProfileLevelTooltip::OnStart() {
    // The text shows one more than the requirement: 9 reads as 10.
    TooltipText->SetContent(
        StaticStringResource::TooltipAvailableAtProfileLevel(ItemCustomizationProfileLevelRequirement() + 1));
}

}  // namespace Vornholt::UI
