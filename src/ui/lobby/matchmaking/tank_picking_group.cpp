// What the tank picking screen knows of the player's group.

#include "client/context/client_statics.h"
#include "engine/render/material.h"
#include "nls/nls_adapter.h"
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/matchmaking/tank_picking_view_model.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/social/chat_overlay.h"

namespace Vornholt::UI {

using Common::GameMode;

namespace {

constexpr int32_t teamMemberSlots = 2;  // beside the player

// Asks before it kicks. The popup may stay open for a while, so the callback keeps a copy of the
// name and looks the user up again on accept; if he is no longer found, nothing is sent.
void AskToRemove(const Game::Client::UserDataItem& member) {
    const auto remove = [name = member.Username()](GenericMessagePopUpViewModel& popUp) {
        popUp.Close();
        if (const auto user = Social().GetUserByName(name)) Social().KickUserFromGroup(*user);
    };
    ShowPopUp(std::make_shared<GenericMessagePopUpViewModel>(
        Strings::GroupKickTitleRequest(), Strings::GroupKickTextFormatRequest(member.Username()), Strings::uiAccept(),
        remove, Strings::uiReject(), GenericMessagePopUpViewModel::ClosePopUp));
}

}  // namespace

// Called last in OnActivate. The three subscriptions hold while the screen is active, and the
// direct call at the end takes in the group as it stands already, for which no event need come.
void TankPickingViewModel::FollowGroup() {
    WhileActive(Data().UserDataUpdate, [this] { OnGroupStatusChanged(); });
    WhileActive(Social().OnGroupStatusChanged, [this] { OnGroupStatusChanged(); });
    WhileActive(Social().OnUserDataChanged, [this](const auto& user) {
        // A change to a user of another group is ignored unless he is an invitee. A null user
        // names nobody, so it counts as a possible change to the group.
        if (!user || user->ActiveGroupId() == Social().ActiveGroupId() || user->IsGroupInvitee())
            OnGroupStatusChanged();
    });
    OnGroupStatusChanged();
}

void TankPickingViewModel::OnGroupStatusChanged() {
    FollowGroupMode(SelectedGameMode);
    // The tank recorded for the player in his group wins over the one marked in the list.
    // SelectTankById ignores an id that the list does not hold, so this does nothing while the
    // list is empty.
    for (const auto& member : Social().Group())
        if (member->IsSelf() && !member->ActiveTankId().empty()) SelectTankById(member->ActiveTankId());
    RefreshOnceAFrame();
}

// Builds new slots on each call, so nothing may keep one for later changes. Member ids 1 and 2 are
// asked for, and an id without a user gives an empty slot.
std::vector<std::shared_ptr<TeamMemberViewModel>> TankPickingViewModel::TeamMembers() {
    const auto resources = UserInterfaceResources::Instance();
    std::vector<std::shared_ptr<TeamMemberViewModel>> slots;
    for (int32_t number = 1; number <= teamMemberSlots; ++number) {
        const auto member = Social().GetUserByMemberId(number);
        // An empty group id means that he is in no group. An invited friend without a group fails
        // both tests and gets the generic avatar in grey; one who is still in another group passes
        // the first only, so his tank is shown, but in grey.
        const bool isInSomeGroup = member && HasTeam() && member->ActiveGroupId() != Net::Guid();
        const bool hasJoined = isInSomeGroup && member->ActiveGroupId() == Social().ActiveGroupId();

        TeamMemberViewModel& slot = *slots.emplace_back(std::make_shared<TeamMemberViewModel>());
        slot.SlotFilled = member != nullptr;
        if (member) {
            slot.Name = Game::Client::ClientStatics::RemoveSuffix(member->Username());
            slot.Tank = Records().GetTankSpecification(member->ActiveTankId());
        }
        // The specification can be null even for a member, so both conditions are needed before
        // its icon is read.
        slot.TankIcon = isInSomeGroup && slot.Tank ? slot.Tank->IconTexture : resources->GenericAvatarSprite;
        slot.Material =
            member && !hasJoined ? resources->Interface.GrayscaleMaterial : resources->Interface.DefaultMaterial;
        // Only the boss, or a player without a group, may change the slots: a filled one offers
        // the kick, an empty one the invitation.
        if (IsInGroupAndNotBoss()) {
            slot.OnOpenGroupInviteOrKickPopup = std::make_shared<NotAvailableCommand>();
        } else {
            slot.OnOpenGroupInviteOrKickPopup =
                member ? MakeCommand([member] { AskToRemove(*member); }) : OpenPopUp(PopUpId::TeamSelection);
        }
        // Must come after the command is set, because an empty slot asks it whether it can run.
        slot.Show = member || (CanPlayWithFriends() && slot.OnOpenGroupInviteOrKickPopup->CanExecute());
    }
    return slots;
}

bool TankPickingViewModel::HasTeam() const { return Social().IsInGroup(); }
bool TankPickingViewModel::IsGroupBoss() const { return Social().IsUserBossOfGroup(); }

bool TankPickingViewModel::IsGroupBossOrHasPendingInvitations() const {
    return IsGroupBoss() || Social().HasPendingGroupInvitations();
}

bool TankPickingViewModel::CanPlayWithFriends() const {
    return !Data().IsPlayWithFriendsLocked() && SelectedGameMode != GameMode::Solo;
}

// Judges the mode of the group, not SelectedGameMode. A player without a group is never held back
// here.
bool TankPickingViewModel::CanGroupPlayActiveGameMode() const {
    return !HasTeam() || Social().CanGroupPlayGameMode(Social().GroupGameMode());
}

// Comes last in precedence. With no tank chosen and a group that cannot play the mode,
// ShowNoTankInfoBox is false and the group box is true, so this one stays hidden even if
// invitations are pending.
bool TankPickingViewModel::ShowPendingInvitationsInfoBox() const {
    return !ShowNoTankInfoBox() && !ShowLockedTankInfoBox() && !ShowGroupCannotPlayInfoBox() &&
           Social().HasPendingGroupInvitations();
}

std::string TankPickingViewModel::CannotPlayActiveGameModeText() const {
    return HasTeam() ? GroupCannotPlayText(Social().GroupGameMode(), false) : "";
}

std::string TankPickingViewModel::CannotPlayActiveGameModeShortText() const {
    return HasTeam() ? GroupCannotPlayText(Social().GroupGameMode(), true) : "";
}

// Serves both for leaving a group and for withdrawing invitations, so it can run in either state;
// LeaveGroupLabel picks the matching word.
Command TankPickingViewModel::OnLeaveGroup() {
    return MakeCommand(
        [this] {
            Social().LeaveGroup();
            NotifyViewModelChanged();
        },
        [this] { return HasTeam() || Social().HasPendingGroupInvitations(); });
}

std::string TankPickingViewModel::LeaveGroupLabel() const {
    return NLS::Localize(HasTeam() ? "ui.picking.leave" : "ui.picking.withdraw");
}

Command TankPickingViewModel::OpenChatOverlayCommand() const { return OpenFriendsChatOverlayCommand(); }

}  // namespace Vornholt::UI
