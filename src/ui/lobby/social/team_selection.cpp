// The friends whom the player can invite into his group, behind an empty place of tank picking.
#include "client/context/client_configuration.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/group.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/social/friend_entry.h"

namespace Vornholt::UI {

using Common::UserOnlineStatus;
using Game::Client::UserDataItem;

namespace {

// Decides who is listed at all; whether he can be invited at this moment is left to InviteCommand.
// Someone who is playing may thus be listed with a grey button.
bool CanPlayNow(const UserDataItem& user) {
    const auto& rules = Data().GlobalServerData;
    const bool isThere =
        user.OnlineStatus() == UserOnlineStatus::Online || user.OnlineStatus() == UserOnlineStatus::Playing;
    // A default Guid stands for no group. The rules are tested before they are read, so until they
    // arrive nobody qualifies. The required level itself is enough: with a requirement of 3, level
    // 3 passes and 2 does not.
    return isThere && user.ActiveGroupId() == Net::Guid() && rules &&
           user.ProfileLevel() >= rules->PlayWithFriendsProfileLevelRequirement;
}

}  // namespace

/// The lobby marks the player as busy while it is open.
class TeamSelectionPopupViewModel final : public PopUp<PopUpId::TeamSelection> {
public:
    std::vector<std::shared_ptr<FriendEntryViewModel>> Friends() {
        std::vector<std::shared_ptr<FriendEntryViewModel>> friends;
        for (const auto& user : Social().Friends()) {
            if (user->IsFriendInvitee() || !CanPlayNow(*user)) continue;
            friends.push_back(std::make_shared<FriendEntryViewModel>(user));
            friends.back()->InviteToGroupCommand = InviteCommand(user);
        }
        // Stable, so rows that ComesFirst holds equal keep the order of the friends list.
        std::ranges::stable_sort(friends, ComesFirst);
        return friends;
    }
    /// Two are with the player already.
    bool GroupIsFull() const {
        const auto group = Social().Group();
        // The player himself may be in the list and is left out. He and one friend give 1, which
        // leaves a place; with two friends it is 2, and the group is full.
        return std::ranges::count_if(group, [](const auto& user) { return !user->IsSelf(); }) > 1;
    }
    bool ShowNoFriendsInfoBox() { return Friends().empty(); }
    std::string NoFriendsInfoBoxText() const {
        // Tells a player without any friends from one whose friends cannot play now.
        return Social().Friends().empty() ? Strings::FriendListAllEmptyInfo() : Strings::FriendListOnlineEmptyInfo();
    }

    static void Fields(auto&& f) {
        using Self = TeamSelectionPopupViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::Friends>);
        f(Member<&Self::GroupIsFull>);
        f(Member<&Self::ShowNoFriendsInfoBox>);
        f(Member<&Self::NoFriendsInfoBoxText>);
    }

private:
    Command InviteCommand(const std::shared_ptr<UserDataItem>& user) {
        // Looks at the present state whenever it is asked, so a row made earlier still turns grey
        // once the friend joins a queue or the group fills up.
        const auto canInvite = [this, user] {
            return user->IsOnline() && !user->IsInGroupSelectionProcess() && !user->IsInQueueOrMatch() &&
                   !Social().IsUserInvitedToGroup(user->Username()) && !GroupIsFull();
        };
        const auto invite = [this, user] {
            // The player's active tank is sent ahead of the invitation, and the pop-up closes only
            // after both.
            ToLobby::ChangeGroupTankSelection choice;
            choice.SelectedTankId = Social().ActiveTankId;
            SendToLobby(choice);
            Social().InviteUser(*user);
            Close();
        };
        return MakeCommand(invite, canInvite);
    }

    void OnActivate() override {
        // Who can be invited depends on the friends, their status and the group, so a change in
        // these has to rebuild the rows.
        RefreshOn(Data().PlayerSocialData, Data().UserDataUpdate, Social().OnUserDataChanged);
        TellLobby(true);
    }
    // Takes back what OnActivate told the lobby, however the pop-up is closed; without it the
    // player would go on being marked as busy.
    void OnDeactivate() override { TellLobby(false); }
    static void TellLobby(bool isSelecting) {
        ToLobby::TeamSelectionStatus status;
        status.IsInTeamSelection = isSelecting;
        SendToLobby(status);
    }
};

static_assert(PopUpEntry<TeamSelectionPopupViewModel>);

}  // namespace Vornholt::UI
