#pragma once

#include <functional>

#include "client/context/navigation.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"

namespace Vornholt::UI {

/// A figure of a skill at the player's level of it, and at the next.
struct TankSkillInfoAttribute final : GenericViewModel {
    std::string Name, CurrentValue, NextValue;
    bool Changes() const { return NextValue != CurrentValue; }

    static void Fields(auto&& f) {
        f(Extends<TankSkillInfoAttribute, GenericViewModel>);
        f(Member<&TankSkillInfoAttribute::Name>);
        f(Member<&TankSkillInfoAttribute::CurrentValue>);
        f(Member<&TankSkillInfoAttribute::NextValue>);
        f(Member<&TankSkillInfoAttribute::Changes>);
    }
};

/// A skill of the tank that a screen presents.
struct TankSkillViewModel final : GenericViewModel {
    static constexpr int32_t HighestLevel = 3;
    struct Figure {
        /// In capitals.
        std::string Name;
        /// Empty at a level that has none.
        std::function<std::string(int32_t level)> ValueAt;
    };

    /// Null when the tank has no such skill. Levels that are not told are the lowest.
    static std::shared_ptr<TankSkillViewModel> Make(std::string_view tankId, size_t index,
                                                    const std::vector<Common::AbilityLevelIndex>& levels);

    Ref<const Game::Core::UserTriggeredSkillSpecification> Skill;
    int32_t Level = 0;
    /// The key that fires it in a match, counted from 1.
    int32_t Number = 0;
    /// Badges. Only screens on which the player can do something about the skill set them.
    int32_t Notifications = 0;
    Command Select;

    std::string Name() const;
    /// With the figures of the level.
    std::string Description() const;
    Ref<Engine::Sprite> Icon() const;
    std::string LevelString() const { return std::to_string(Level + 1); }
    /// How it is aimed.
    std::string TargetingType() const;
    Ref<Engine::Sprite> TargetingTypeIcon() const;
    std::vector<Figure> Figures() const;
    std::vector<std::shared_ptr<TankSkillInfoAttribute>> Attributes() const;

    static void Fields(auto&& f) {
        f(Extends<TankSkillViewModel, GenericViewModel>);
        f(Member<&TankSkillViewModel::Name>);
        f(Member<&TankSkillViewModel::Description>);
        f(Member<&TankSkillViewModel::Icon>);
        f(Member<&TankSkillViewModel::LevelString>);
        f(Member<&TankSkillViewModel::Number>);
        f(Member<&TankSkillViewModel::Notifications>);
        f(Member<&TankSkillViewModel::TargetingType>);
        f(Member<&TankSkillViewModel::TargetingTypeIcon>);
        f(Member<&TankSkillViewModel::Attributes>);
        f(Member<&TankSkillViewModel::Select>);
    }

private:
    /// What it is paid with.
    std::string resource_;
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
