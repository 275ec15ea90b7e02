#include "ui/lobby/matchmaking/tank_info_screen.h"

#include "game/core/skill/skill_specification.h"
#include "nls/nls_string_resource.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/widgets/tooltip_formatter.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<TankSkillViewModel>);
}

std::string TankSkillViewModel::Name() const { return NLS::Localize(Skill->Name); }

std::string TankSkillViewModel::Description() const {
    return TooltipFormatter::Describe(NLS::Localize(Skill->GetDescription(Level)),
                                      TooltipFormatter::GetVariables(Level, Skill.Get()));
}

Ref<Sprite> TankSkillViewModel::Icon() const { return Skill->Icon; }

std::shared_ptr<TankSkillViewModel> TankInfoScreen::SkillAt(size_t index) {
    const auto entry = SelectedTank();
    const auto* record = dynamic_cast<const Game::Core::UserTriggeredSkillSpecification*>(
        entry ? Records().GetSkillSpecification(entry->TankId(), int32_t(index)) : nullptr);
    if (!record) return nullptr;

    const auto skill = std::make_shared<TankSkillViewModel>();
    skill->Skill = record;
    skill->Level = index < entry->SkillLevels.size() ? int32_t(entry->SkillLevels[index]) : 0;
    skill->Number = int32_t(index) + 1;
    skill->Select =
        MakeCommand([this, index] { SelectSkill(selectedSkill_ == index ? std::optional<size_t>() : index); });
    return skill;
}

std::vector<std::shared_ptr<TankSkillViewModel>> TankInfoScreen::SelectedTankSkills() {
    std::vector<std::shared_ptr<TankSkillViewModel>> skills;
    while (auto skill = SkillAt(skills.size())) skills.push_back(std::move(skill));
    return skills;
}

std::shared_ptr<TankSkillViewModel> TankInfoScreen::SelectedTankSkill() {
    return selectedSkill_ ? SkillAt(*selectedSkill_) : nullptr;
}

int32_t TankInfoScreen::SelectedTankSkillLevel() {
    const auto skill = SelectedTankSkill();
    return skill ? skill->Level : 0;
}

void TankInfoScreen::SelectSkill(std::optional<size_t> index) {
    if (std::exchange(selectedSkill_, index) != index) NotifyViewModelChanged();
}

void TankInfoScreen::SetShowTankInfo(bool show) {
    if (std::exchange(showTankInfo_, show) != show) NotifyViewModelChanged();
}

Command TankInfoScreen::OnHideTankInfo() {
    return MakeCommand([this] { SetShowTankInfo(false); });
}

Command TankInfoScreen::OnHideTankSkillInfo() {
    return MakeCommand([this] { SelectSkill({}); });
}

}  // namespace Vornholt::UI
