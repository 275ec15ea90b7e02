#pragma once

#include "client/context/generic_view_model.h"
#include "client/context/navigation.h"
#include "game/core/records/tank_specification.h"
#include "net/common/tank.h"

namespace Vornholt::UI {

using Role = Game::Core::UnitSpecification::Role;

/// In the player's language; `None` stands for all roles.
std::string NameOfRole(Role role);
std::string DescriptionOfRole(Role role);
Ref<Engine::Sprite> IconOfRole(Role role);

/// A tank with what the player has made of it. Whoever changes it announces that.
class TankEntryViewModel : public GenericViewModel {
public:
    TankEntryViewModel() = default;
    /// Loads the record at once, and reads the account.
    explicit TankEntryViewModel(std::string_view tankId);
    /// What the lobby has told of the player's tank of this id.
    void ReadAccount(std::string_view tankId);

    /// Empty until the record has loaded.
    Ref<const Game::Core::TankSpecification> Tank;
    int32_t Level = 0;
    std::vector<Common::AbilityLevelIndex> SkillLevels;
    bool Selected = false, Owned = false, FreeToPlay = false;
    std::function<void(const std::shared_ptr<TankEntryViewModel>&)> SelectCallback;

    bool Locked() const { return !Owned && !FreeToPlay; }
    std::string TankId() const { return Tank ? Tank->Id : ""; }
    std::string Name() const;
    std::string Description() const;
    std::string RoleName() const { return Tank ? NameOfRole(Tank->UnitRole) : ""; }
    Ref<Engine::Sprite> RoleIcon() const { return IconOfRole(Tank ? Tank->UnitRole : Role::None); }
    Ref<Engine::Sprite> Icon() const { return Tank ? Tank->IconTexture : Ref<Engine::Sprite>(); }
    Ref<Engine::Sprite> TankLevelIcon() const;
    std::string LevelString() const { return std::to_string(Level + 1); }
    Command OnSelect();

    static void Fields(auto&& f) {
        using Self = TankEntryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Tank>);
        f(Member<&Self::Selected>);
        f(Member<&Self::Owned>);
        f(Member<&Self::FreeToPlay>);
        f(Member<&Self::Locked>);
        f(Member<&Self::TankId>);
        f(Member<&Self::Name>);
        f(Member<&Self::Description>);
        f(Member<&Self::RoleName>);
        f(Member<&Self::RoleIcon>);
        f(Member<&Self::Icon>);
        f(Member<&Self::TankLevelIcon>);
        f(Member<&Self::LevelString>);
        f(Member<&Self::OnSelect>);
    }
};

/// For a screen on which the player works on a tank. The week in which that is free may end meanwhile.
void LeaveLockedTank(const IScreenViewModel& screen, std::string_view tankId);

/// For a stable sort: owned tanks first, then free ones, then locked ones; among each the higher level.
struct TankPickingComparer {
    bool operator()(const std::shared_ptr<TankEntryViewModel>& a, const std::shared_ptr<TankEntryViewModel>& b) const {
        return std::tuple(a->Owned, !a->Locked(), a->Level) > std::tuple(b->Owned, !b->Locked(), b->Level);
    }
};

}  // namespace Vornholt::UI
