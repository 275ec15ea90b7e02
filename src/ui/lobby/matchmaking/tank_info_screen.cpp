/*
 * Presents one tank with its skills, and keeps track of which skill is selected and whether the
 * tank panel is open. TankInfoScreen stores only the index of the skill; SkillAt builds a new view
 * model from the records and the selected entry whenever one is asked for. Each skill turns its
 * record into figures, functions from level to text, and Attributes evaluates them at the present
 * and the next level. Changes of selection or panel are announced, so that the view reads again.
 */
#include "ui/lobby/matchmaking/tank_info_screen.h"

#include "game/core/skill/skill_specification.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "nls/skill_value_texts.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/widgets/tooltip_formatter.h"
#include "ui/widgets/tooltips.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<TankSkillViewModel, TankSkillInfoAttribute>);

using TargetingIcons = Game::Client::SkillTargetingTypeIconSettings;
/// By `SkillTargetingType`.
constexpr Ref<Sprite> TargetingIcons::*targetingIcons[] = {
    &TargetingIcons::PassiveIcon, &TargetingIcons::DirectIcon,        &TargetingIcons::UnitIcon,
    &TargetingIcons::AreaIcon,    &TargetingIcons::AreaRangeOnlyIcon, &TargetingIcons::DirectionIcon};

}  // namespace

std::shared_ptr<TankSkillViewModel> TankSkillViewModel::Make(std::string_view tankId, size_t index,
                                                             const std::vector<Common::AbilityLevelIndex>& levels) {
    // The cast gives null both for a missing record and for a skill that is not user-triggered.
    // The caller sees the same null for either.
    const auto* record = dynamic_cast<const Game::Core::UserTriggeredSkillSpecification*>(
        Records().GetSkillSpecification(tankId, int32_t(index)));
    if (!record) return nullptr;
    const auto skill = std::make_shared<TankSkillViewModel>();
    skill->Skill = record;
    // With levels {2, 1}, index 1 gets level 1, shown as "2", and Number 2. Index 2 lies past the
    // end and gets level 0.
    skill->Level = index < levels.size() ? int32_t(levels[index]) : 0;
    skill->Number = int32_t(index) + 1;
    // Kept from here because Figures needs it later and the view model does not store the tank.
    skill->resource_ = SkillTooltip::GetResourceText(*record, Records().GetTankSpecification(tankId));
    return skill;
}

// Skill is used unchecked here and in the methods below; Make sets it before it hands a view model
// out.
std::string TankSkillViewModel::Name() const { return NLS::Localize(Skill->Name); }

std::string TankSkillViewModel::Description() const {
    return TooltipFormatter::Describe(NLS::Localize(Skill->GetDescription(Level)),
                                      TooltipFormatter::GetVariables(Level, Skill.Get()));
}

Ref<Sprite> TankSkillViewModel::Icon() const { return Skill->Icon; }
std::string TankSkillViewModel::TargetingType() const {
    return SkillTooltip::GetTargetingTypeText(Skill->TargetingType);
}

Ref<Sprite> TankSkillViewModel::TargetingTypeIcon() const {
    // The targeting type serves as index, so the icon table must keep the order of that enum.
    return UserInterfaceResources::Instance()->SkillTargetingTypeIcons.*
           Engine::At(targetingIcons, int32_t(Skill->TargetingType));
}

// Yields functions, not finished texts, so that one figure can be evaluated at several levels. The
// values from the tooltip come first, then cost, cooldown, range and impact radius.
std::vector<TankSkillViewModel::Figure> TankSkillViewModel::Figures() const {
    std::vector<Figure> figures;
    const auto addNumber = [&](const std::string& name, auto numberAt, const std::string& format = "{0}") {
        // The inner function owns copies of what it needs, because it outlives this call and a
        // reference to format would dangle.
        figures.push_back({Engine::ToUpperLocal(name), [skill = Skill, numberAt, format](int32_t level) -> std::string {
                               const float number = ((*skill).*numberAt)(level);
                               // Infinity has to be caught before formatting, and reads as global.
                               if (std::isinf(number)) return Strings::SkillRangeGlobal();
                               // Zero gives an empty text, which makes Attributes drop the row.
                               // The sign is lost, so -30 reads like 30.
                               return number == 0 ? "" : Engine::FormatLocal(format, std::abs(number));
                           }});
    };
    if (const auto* values = dynamic_cast<const Game::Core::ToolTipSkillValues*>(Skill->SkillValues.Get())) {
        for (const auto& [name, value] : NLS::StringValues(values->skillValues)) {
            figures.push_back({name, [skill = Skill, value](int32_t level) {
                                   return TooltipFormatter::RemoveColorTags(TooltipFormatter::Describe(
                                       value, TooltipFormatter::GetVariables(level, skill.Get())));
                               }});
        }
    }
    using Record = Game::Core::UserTriggeredSkillSpecification;
    addNumber(Strings::SkillUpgradeResourceCostFormatTokenName(resource_), &Record::GetCosts);
    addNumber(Strings::SkillValueCooldown(), &Record::GetCooldownSec, NLS::Localize("ui.skill.seconds"));
    addNumber(Strings::SkillValueRange(), &Record::GetRange);
    addNumber(Strings::SkillValueImpactRadius(), &Record::GetImpactRadius);
    return figures;
}

std::vector<std::shared_ptr<TankSkillInfoAttribute>> TankSkillViewModel::Attributes() const {
    std::vector<std::shared_ptr<TankSkillInfoAttribute>> rows;
    for (const Figure& figure : Figures()) {
        const std::string value = figure.ValueAt(Level);
        // The present level decides: a figure that only begins at the next level has no row yet.
        if (value.empty()) continue;
        TankSkillInfoAttribute& row = *rows.emplace_back(std::make_shared<TankSkillInfoAttribute>());
        row.Name = figure.Name;
        row.CurrentValue = value;
        // Capped at the highest level: level 1 compares with 2, but level 3 with itself, so
        // Changes() is false there.
        row.NextValue = figure.ValueAt(std::min(Level + 1, HighestLevel));
    }
    return rows;
}

std::shared_ptr<TankSkillViewModel> TankInfoScreen::SkillAt(size_t index) {
    const auto entry = SelectedTank();
    const auto skill = entry ? TankSkillViewModel::Make(entry->TankId(), index, entry->SkillLevels) : nullptr;
    if (skill) {
        // Works as a toggle, judged on execution: with skill 2 selected, choosing 2 clears the
        // selection and choosing 1 moves it.
        skill->Select =
            MakeCommand([this, index] { SelectSkill(selectedSkill_ == index ? std::optional<size_t>() : index); });
    }
    return skill;
}

std::vector<std::shared_ptr<TankSkillViewModel>> TankInfoScreen::SelectedTankSkills() {
    // The size of the list is the next index to try, so the list ends at the first index without a
    // user-triggered skill. Without a selected tank it stays empty.
    std::vector<std::shared_ptr<TankSkillViewModel>> skills;
    while (auto skill = SkillAt(skills.size())) skills.push_back(std::move(skill));
    return skills;
}

std::shared_ptr<TankSkillViewModel> TankInfoScreen::SelectedTankSkill() {
    // The index is kept when another tank is selected, so the skill at the same place of the new
    // tank is then shown.
    return selectedSkill_ ? SkillAt(*selectedSkill_) : nullptr;
}

int32_t TankInfoScreen::SelectedTankSkillLevel() {
    const auto skill = SelectedTankSkill();
    // 0 is also the lowest real level, so it does not tell whether a skill is selected.
    return skill ? skill->Level : 0;
}

void TankInfoScreen::SelectSkill(std::optional<size_t> index) {
    // The exchange returns the old value, so selecting what is already selected announces nothing.
    if (std::exchange(selectedSkill_, index) != index) NotifyViewModelChanged();
}

void TankInfoScreen::SetShowTankInfo(bool show) {
    // Fields names this as the setter, so a view that writes back an unchanged value causes no new
    // notification.
    if (std::exchange(showTankInfo_, show) != show) NotifyViewModelChanged();
}

Command TankInfoScreen::OnHideTankInfo() {
    return MakeCommand([this] { SetShowTankInfo(false); });
}

Command TankInfoScreen::OnHideTankSkillInfo() {
    // The empty braces mean no selection; index 0 would be the first skill.
    return MakeCommand([this] { SelectSkill({}); });
}

}  // namespace Vornholt::UI
