#pragma once

#include "client/context/lobby_messages.h"
#include "net/common/match.h"
#include "net/common/shop.h"
#include "ui/framework/pending_request.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"

namespace Engine {
struct Material;
}

namespace Vornholt::UI {

/// One of the buttons that narrow the list of tanks.
struct RoleFilterViewModel final : GenericViewModel {
    UI::Role Role{};
    bool Selected = false;
    Command Select;

    std::string Name() const { return std::string(Engine::NameOf(Role)) + "FilterButton"; }
    Ref<Engine::Sprite> Icon() const { return IconOfRole(Role); }

    static void Fields(auto&& f) {
        f(Extends<RoleFilterViewModel, GenericViewModel>);
        f(Member<&RoleFilterViewModel::Selected>);
        f(Member<&RoleFilterViewModel::Select>);
        f(Member<&RoleFilterViewModel::Name>);
        f(Member<&RoleFilterViewModel::Icon>);
    }
};

/// One of the two places beside the player in his group.
struct TeamMemberViewModel final : GenericViewModel {
    bool SlotFilled = false;
    std::string Name;
    Ref<const Game::Core::TankSpecification> Tank;
    Ref<Engine::Sprite> TankIcon;
    /// Grey for one who is invited and has not joined.
    Ref<Engine::Material> Material;
    Command OnOpenGroupInviteOrKickPopup;
    /// Somebody is in it, or can be invited into it.
    bool Show = false;

    static void Fields(auto&& f) {
        f(Extends<TeamMemberViewModel, GenericViewModel>);
        f(Member<&TeamMemberViewModel::SlotFilled>);
        f(Member<&TeamMemberViewModel::Name>);
        f(Member<&TeamMemberViewModel::Tank>);
        f(Member<&TeamMemberViewModel::TankIcon>);
        f(Member<&TeamMemberViewModel::Material>);
        f(Member<&TeamMemberViewModel::OnOpenGroupInviteOrKickPopup>);
        f(Member<&TeamMemberViewModel::Show>);
    }
};

/// The last screen before match making: the player chooses a tank for one game mode, and asks for a match.
class TankPickingViewModel final : public Screen<ScreenId::TankPickingScreen, TankInfoScreen> {
public:
    using TankList = std::vector<std::shared_ptr<TankEntryViewModel>>;

    TankPickingViewModel(Common::GameMode gameMode, Role filter) : SelectedGameMode(gameMode), filter_(filter) {}

    std::string Title() const override;

    /// In a group it follows that of the boss.
    Common::GameMode SelectedGameMode;
    Ref<Engine::Sprite> SelectedGameModeIcon() const;

    // The list

    Role Filter() const { return filter_; }
    void SetFilter(Role filter);
    Engine::Event<> FilterChanged;
    std::string FilterString() const;
    std::vector<std::shared_ptr<RoleFilterViewModel>> Filters();
    /// The tanks of the chosen role that the player has or can get.
    TankList FilteredTanks() const;

    // The choice

    std::shared_ptr<TankEntryViewModel> SelectedTank() const override;
    void SelectTankById(std::string_view tankId);
    std::string SelectedTankId() const;
    std::string SelectedTankName() const;
    int32_t SelectedTankLevel() const;
    std::string SelectedTankLevelString() const;
    Ref<Engine::Sprite> LevelIcon() const;
    std::string SelectedTankDesignId() const;
    /// For a tank that the player cannot drive yet; null for others and for one that is not sold.
    Command BuyTankCommand() const;
    int32_t TankPrice() const;
    Common::ShopCurrency TankCurrency() const;

    Ref<const Game::Core::SupplySpecification> SelectedSupply;
    Ref<Engine::Sprite> SelectedSupplySprite() const;
    /// Opens the selection screen with the supplies in stock.
    Command ChangeSupply();

    Command OnPlay();

    // What stands in the way of a match: one box at a time.

    bool NoSelectedTankButCanPlay() const { return !HasSelectedTank() && CanGroupPlayActiveGameMode(); }
    bool ShowNoTankInfoBox() const { return NoSelectedTankButCanPlay(); }
    bool ShowLockedTankInfoBox() const;
    bool ShowGroupCannotPlayInfoBox() const { return !ShowLockedTankInfoBox() && !CanGroupPlayActiveGameMode(); }
    bool ShowPendingInvitationsInfoBox() const;

    // The group

    std::vector<std::shared_ptr<TeamMemberViewModel>> TeamMembers();
    bool HasTeam() const;
    bool IsGroupBoss() const;
    bool IsInGroupAndNotBoss() const { return HasTeam() && !IsGroupBoss(); }
    bool IsGroupBossOrHasPendingInvitations() const;
    bool CanPlayWithFriends() const;
    bool CanGroupPlayActiveGameMode() const;
    std::string CannotPlayActiveGameModeText() const;
    std::string CannotPlayActiveGameModeShortText() const;
    Command OnLeaveGroup();
    /// Before a friend has come there is only his invitation to end.
    std::string LeaveGroupLabel() const;
    Command OpenChatOverlayCommand() const;

    static void Fields(auto&& f) {
        using Self = TankPickingViewModel;
        f(Extends<Self, TankInfoScreen>);
        f(Member<&Self::SelectedGameModeIcon>);
        f(Member<&Self::Filter>, &Self::SetFilter);
        f(Member<&Self::FilterString>);
        f(Member<&Self::Filters>);
        f(Member<&Self::FilteredTanks>);
        f(Member<&Self::SelectedTankId>);
        f(Member<&Self::SelectedTankName>);
        f(Member<&Self::SelectedTankLevel>);
        f(Member<&Self::SelectedTankLevelString>);
        f(Member<&Self::LevelIcon>);
        f(Member<&Self::SelectedTankDesignId>);
        f(Member<&Self::BuyTankCommand>);
        f(Member<&Self::TankPrice>);
        f(Member<&Self::TankCurrency>);
        f(Member<&Self::SelectedSupplySprite>);
        f(Member<&Self::ChangeSupply>);
        f(Member<&Self::OnPlay>);
        f(Member<&Self::NoSelectedTankButCanPlay>);
        f(Member<&Self::ShowNoTankInfoBox>);
        f(Member<&Self::ShowLockedTankInfoBox>);
        f(Member<&Self::ShowGroupCannotPlayInfoBox>);
        f(Member<&Self::ShowPendingInvitationsInfoBox>);
        f(Member<&Self::TeamMembers>);
        f(Member<&Self::HasTeam>);
        f(Member<&Self::IsGroupBoss>);
        f(Member<&Self::IsInGroupAndNotBoss>);
        f(Member<&Self::IsGroupBossOrHasPendingInvitations>);
        f(Member<&Self::CanPlayWithFriends>);
        f(Member<&Self::CanGroupPlayActiveGameMode>);
        f(Member<&Self::CannotPlayActiveGameModeText>);
        f(Member<&Self::CannotPlayActiveGameModeShortText>);
        f(Member<&Self::OnLeaveGroup>);
        f(Member<&Self::LeaveGroupLabel>);
        f(Member<&Self::OpenChatOverlayCommand>);
    }

private:
    void OnActivate() override;
    void OnDeactivate() override;

    void UpdateUserTanks();
    void OnTankLoaded();
    void OnTankSelection(const TankEntryViewModel& entry);
    void Play();
    void OnAnswer(const FromLobby::MatchMakeResponse& response);

    // tank_picking_supply.cpp
    void UpdateSupply();

    // tank_picking_group.cpp
    void FollowGroup();
    void OnGroupStatusChanged();

    Role filter_;
    TankList tanks_;
    /// The one that Play was pressed with.
    std::shared_ptr<TankEntryViewModel> playTank_;
    bool requestPending_ = false;
    int32_t pendingTanks_ = 0;
    PendingRequest loading_{*this};
};

}  // namespace Vornholt::UI
