#pragma once

#include "client/context/navigation.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"

namespace Vornholt::UI {

/// A skill of the tank that a screen presents.
struct TankSkillViewModel final : GenericViewModel {
    Ref<const Game::Core::UserTriggeredSkillSpecification> Skill;
    int32_t Level = 0;
    /// The key that fires it in a match, counted from 1.
    int32_t Number = 0;
    Command Select;

    std::string Name() const;
    /// With the figures of the level.
    std::string Description() const;
    Ref<Engine::Sprite> Icon() const;

    static void Fields(auto&& f) {
        f(Extends<TankSkillViewModel, GenericViewModel>);
        f(Member<&TankSkillViewModel::Name>);
        f(Member<&TankSkillViewModel::Description>);
        f(Member<&TankSkillViewModel::Icon>);
        f(Member<&TankSkillViewModel::Number>);
        f(Member<&TankSkillViewModel::Select>);
    }
};

/// A screen that presents one tank, with panels that tell more of it and of one of its skills.
class TankInfoScreen : public IScreenViewModel {
public:
    /// Null while there is none.
    virtual std::shared_ptr<TankEntryViewModel> SelectedTank() const = 0;
    bool HasSelectedTank() const { return SelectedTank() != nullptr; }
    std::vector<std::shared_ptr<TankSkillViewModel>> SelectedTankSkills();

    bool ShowTankInfo() const { return showTankInfo_; }
    void SetShowTankInfo(bool show);
    Command OnHideTankInfo();

    /// The selected skill at the level that the player has of it.
    std::shared_ptr<TankSkillViewModel> SelectedTankSkill();
    int32_t SelectedTankSkillLevel();
    Command OnHideTankSkillInfo();

    static void Fields(auto&& f) {
        using Self = TankInfoScreen;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::SelectedTank>);
        f(Member<&Self::HasSelectedTank>);
        f(Member<&Self::SelectedTankSkills>);
        f(Member<&Self::ShowTankInfo>, &Self::SetShowTankInfo);
        f(Member<&Self::OnHideTankInfo>);
        f(Member<&Self::SelectedTankSkill>);
        f(Member<&Self::SelectedTankSkillLevel>);
        f(Member<&Self::OnHideTankSkillInfo>);
    }

private:
    /// Null when the tank has no such skill.
    std::shared_ptr<TankSkillViewModel> SkillAt(size_t index);
    void SelectSkill(std::optional<size_t> index);

    bool showTankInfo_ = false;
    std::optional<size_t> selectedSkill_;
};

}  // namespace Vornholt::UI
