// The player's group, and the invitations to one.
#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/lobby_shell.h"
#include "client/context/navigation.h"
#include "client/context/social/social_service.h"
#include "engine/core/require.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/group.h"

namespace Vornholt::Game::Client {

using Common::GameMode;
using Service = SocialServiceClientContext;
namespace Texts = StaticStringResource;

namespace {

// Null before there is a pop-up manager. The result is compared by identity with the offered
// pop-up, to tell whether the player has that one in front of him.
std::shared_ptr<UI::IPopUpViewModel> ActivePopUp() {
    const auto& popUps = ClientContext::Current().PopUpManager;
    return popUps ? popUps->GetActivePopup() : nullptr;
}

void ShowInfo(std::string title, std::string text) {
    LobbyShell::Current().ShowMessage(std::move(title), std::move(text), false);
}

void ShowFailure(std::string text) {
    LobbyShell::Current().ShowMessage(Texts::GroupInvitationTitle(), std::move(text), true);
}

// The same message removes a member and withdraws an invitation. It changes no local state, so the
// callers adjust the cached record and the lists themselves.
void SendKick(const std::string& userName) {
    ToLobby::KickFromGroup kick;
    kick.Membername = userName;
    SendToLobby(std::move(kick));
}

/// None for a mode that groups do not play.
std::optional<int32_t> ProfileLevelForGroups(GameMode mode) {
    const auto& rules = Engine::Require(Data().GlobalServerData);
    if (mode == GameMode::Coop) return rules.CoopProfileLevelRequirement;
    if (mode == GameMode::NormalPvp) return rules.RegularPvpProfileLevelRequirement;
    if (mode == GameMode::RankedPvp) return rules.RankedPvpProfileLevelRequirement;
    return {};
}

}  // namespace

// The zero id stands for no group. A status object may be present without a group, so callers ask
// `IsInGroup` instead of testing the pointer.
Net::Guid Service::ActiveGroupId() const { return groupStatus_ ? groupStatus_->GroupId : Net::Guid{}; }

// `IsInGroup` is true only with a status whose id is not zero, so the pointer may be followed
// after it.
bool Service::IsUserBossOfGroup() const { return IsInGroup() && groupStatus_->Bossname == Data().FullUsername(); }

bool Service::IsReadyForGroupMatch() const { return groupStatus_ && groupStatus_->IsReadyForGroupMatch; }

// A status without members does not count as full, even when the maximum is 0.
bool Service::GroupIsFull() const {
    return groupStatus_ && !groupStatus_->GroupMembers.empty() &&
           groupStatus_->MaxNumMembersPerGroup == std::ssize(groupStatus_->GroupMembers);
}

GameMode Service::GroupGameMode() const { return groupStatus_ ? groupStatus_->BossGameMode : GameMode::None; }

Service::UserList Service::Group() const {
    if (!IsInGroup())
        return UsersWhere([](const UserDataItem& user) { return user.IsGroupInviter() || user.IsGroupInvitee(); });
    // Invitees are listed beside the members, so the checks that walk through `Group` cover them
    // too.
    UserList group = UsersWhere([](const UserDataItem& user) { return user.IsInOwnGroup() || user.IsGroupInvitee(); });
    // The player's own item is made anew at each call, so it must not be compared by pointer
    // between two calls. `IsSelf` compares the name.
    group.push_back(std::make_shared<SelfUserDataItem>(*this));
    return group;
}

// The player's own item is skipped before the count goes down. With 2, the first other user lowers
// it to 1, the second to 0 and is returned. Zero, a negative number and one beyond the list give
// null.
Service::User Service::GetUserByMemberId(int32_t memberId) const {
    for (const User& user : Group())
        if (!user->IsSelf() && memberId > 0 && --memberId == 0) return user;
    return nullptr;
}

// Outside a group this restricts nothing, not even modes without a group level. Inside one, such a
// mode is refused, and the player and the invitees must reach the level as well: with a
// requirement of 5, levels 7, 6 and 4 give false.
bool Service::CanGroupPlayGameMode(GameMode mode) const {
    if (!IsInGroup()) return true;
    const auto level = ProfileLevelForGroups(mode);
    return level && std::ranges::all_of(Group(), [&](const User& user) { return user->ProfileLevel() >= *level; });
}

// The player's own choice does not count against him, but that of an invitee who has not joined
// yet does. An empty id matches nobody.
bool Service::IsTankAlreadySelectedInGroup(std::string_view tankId) const {
    const auto hasIt = [&](const User& user) { return !user->IsSelf() && user->ActiveTankId() == tankId; };
    return IsInGroup() && !tankId.empty() && std::ranges::any_of(Group(), hasIt);
}

// The flags are derived from the two name lists, so a list has to be changed before this runs. It
// raises no event; the caller decides whether one is due.
bool Service::UpdateGroupFlags(UserDataItem& user) const {
    const auto before = std::pair(user.isGroupInviter_, user.isGroupInvitee_);
    user.isGroupInviter_ = std::ranges::count(groupInviters_, user.Username()) > 0;
    user.isGroupInvitee_ = IsUserInvitedToGroup(user.Username());
    return before != std::pair(user.isGroupInviter_, user.isGroupInvitee_);
}

// Raises the event for a known user even when his flags stay as they were. An unknown name is
// ignored.
void Service::UpdateGroupFlags(const std::string& userName) {
    const User user = GetUserByName(userName);
    if (!user) return;
    UpdateGroupFlags(*user);
    OnUserDataChanged.Raise(user);
}

void Service::UpdateAllGroupFlags() {
    bool changed = false;
    // `|=` does not stop at the first change, so each record is refreshed. Listeners then get a
    // single event without a record instead of one for each user.
    for (const auto& [name, user] : userCache_) changed |= UpdateGroupFlags(*user);
    if (changed) OnUserDataChanged.Raise(nullptr);
}

// Tells the lobby nothing. `DeclineInvitation` sends the answer first and then comes here.
void Service::RemoveGroupInvitation(const std::string& userName) {
    const std::string name = userName;  // it may stand in the list
    std::erase(groupInviters_, name);
    UpdateGroupFlags(name);
}

bool Service::TellOfLostGroup() {
    // The manager is tested first, so that the flag survives until a message can be shown. The
    // exchange then clears it, and the same loss is not told twice.
    if (!ClientContext::Current().PopUpManager || !std::exchange(hasLostGroup_, false)) return false;
    ShowInfo(Texts::PopUpConnectingLostHeader(), NLS::Localize("ui.lost.squad"));
    return true;
}

bool Service::IsUserInvitedToGroup(std::string_view userName) const {
    return std::ranges::count(sentGroupInvitations_, userName) > 0;
}

// A name stays in the list after its user has accepted, so the list alone does not tell who is
// still missing; the group in his record does. A user without a record counts as still missing.
bool Service::HasPendingGroupInvitations() const {
    return std::ranges::any_of(sentGroupInvitations_, [this](const std::string& name) {
        const User user = GetUserByName(name);
        return !user || !user->IsInOwnGroup();
    });
}

// The name must not refer into the list itself, because it is used again after the erase. No event
// is raised when nothing was removed.
void Service::RemoveSentGroupInvitation(const std::string& userName) {
    if (std::erase(sentGroupInvitations_, userName) > 0) UpdateGroupFlags(userName);
}

// Sends nothing. Whoever wants the invitees to lose their invitations at the lobby must send that
// before the list is emptied, as `LeaveGroup` does.
void Service::ResetSentGroupInvitations() {
    sentGroupInvitations_.clear();
    UpdateAllGroupFlags();
}

void Service::EndGroupInvitations() {
    // Goes first, because the refresh of the flags in the next call covers both lists.
    groupInviters_.clear();
    ResetSentGroupInvitations();
}

void Service::KickUserFromGroup(const UserDataItem& user) {
    const std::string name = user.Username();
    if (IsUserBossOfGroup() && user.IsInOwnGroup()) {
        SendKick(name);
        // The cached record loses its group at once, so `IsInOwnGroup` is false for him before the
        // lobby sends new data. It is looked up by name because the caller may hold an older
        // record that the cache has replaced.
        if (const User known = GetUserByName(name)) known->data_.ActiveGroupId = {};
    } else if (IsUserInvitedToGroup(name)) {
        SendKick(name);
    }
    // Needed for a member as well: his name may still be in the list from the time he was invited,
    // and `Group` would go on showing him as an invitee.
    RemoveSentGroupInvitation(name);
}

// The status is left as it is, so `IsInGroup` changes when the lobby sends a new one.
void Service::LeaveGroup() {
    if (IsInGroup()) SendToLobby(ToLobby::LeaveGroup());
    for (const std::string& name : sentGroupInvitations_) {
        const User invitee = GetUserByName(name);
        // An invitee whose record shows a group is not sent a kick. One without a record gets it,
        // since nothing tells that he has joined.
        if (!invitee || invitee->ActiveGroupId() == Net::Guid{}) SendKick(name);
    }
    ResetSentGroupInvitations();
}

bool Service::WithdrawOfferedInvitation(const std::string& inviter) {
    const auto popUp = offeredInvitation_.lock();
    // The cast gives null for a null pointer too, so this covers an offer that was never made and
    // one whose pop-up is gone.
    const auto* offer = dynamic_cast<IGroupInvitationPopUp*>(popUp.get());
    if (!offer || offer->Inviter() != inviter) return false;
    offeredInvitation_.reset();
    // Must be read while the pop-up is still open. One that was waiting for its turn is closed
    // without a word, as the player knows nothing of it.
    const bool wasSeen = popUp == ActivePopUp();
    popUp->Close();
    if (wasSeen)
        ShowInfo(Texts::GroupInvitationCancelledTitleNotification(),
                 Texts::GroupInvitationCancelledTextFormatNotification(inviter));
    return true;
}

void Service::ForgetChatOfLeftGroup() const {
    if (!IsInGroup()) ClientContext::Current().NotificationManager.RemoveNotification("Chat/Group");
}

void Service::HandleGroupStatusChanged(const std::shared_ptr<FromLobby::GroupStatus>& status) {
    // Has to be read before the status is replaced, because `IsInGroup` looks at that very status.
    const bool wasInGroup = IsInGroup();
    groupStatus_ = status;
    if (IsInGroup()) {
        const auto invitation = std::exchange(offeredInvitation_, {}).lock();
        if (invitation && invitation != ActivePopUp()) invitation->Close();  // its turn must not come any more
        // Joining a group ends the offers from others, but the player's own invitations stay open.
        groupInviters_.clear();
        UpdateAllGroupFlags();
    } else if (wasInGroup) {
        // A status may come without a group and still carry a mode, which `GroupGameMode` would
        // report.
        if (groupStatus_) groupStatus_->BossGameMode = GameMode::None;
        ResetSentGroupInvitations();
    }
    ForgetChatOfLeftGroup();
    // Raised last, so that listeners find the lists and flags in line with the new status.
    OnGroupStatusChanged.Raise();
}

void Service::HandleGroupInviteNotification(const FromLobby::GroupInviteNotification& notification) {
    const FromLobby::UserData& inviter = Engine::Require(notification.User);
    const std::string name = inviter.Username.value_or("");
    if (std::ranges::count(groupInviters_, name) > 0) return;

    // One invitation is offered at a time, and none while the player's own ones are open.
    const bool isBusy = !groupInviters_.empty() || HasPendingGroupInvitations();
    // The name goes into the list before the record is made, so that the record carries the
    // inviter flag. Without it `DeclineInvitation` would return without answering.
    groupInviters_.push_back(name);
    UpdateUserData(inviter);
    if (isBusy) return DeclineInvitation(Engine::Require(GetUserByName(name)), Common::InvitationType::Group);
    OnIncomingGroupInvitation.Raise(name);
    OfferGroupInvitation();
}

// Before the lobby's screens are up this returns, but the name stays in the list, and a later call
// can still offer it.
void Service::OfferGroupInvitation() {
    const auto popUps = ClientContext::Current().PopUpManager;
    const auto& newPopUp = LobbyShell::Current().GroupInvitationPopUp;
    if (!popUps || !newPopUp || groupInviters_.empty()) return;
    const auto popUp = newPopUp(groupInviters_.front());
    offeredInvitation_ = popUp;
    popUps->ShowNotice(popUp);
}

void Service::HandleInviteToGroupResponse(const FromLobby::InviteToGroupResponse& response) {
    using enum FromLobby::InviteToGroupResponseResult;
    const std::string name = response.Username.value_or("");
    // An answer about a user without a record is dropped, failures included.
    if (name.empty() || !GetUserByName(name)) return;
    if (response.Result == Success) {
        // A repeated success must not enter the name twice.
        if (!IsUserInvitedToGroup(name)) sentGroupInvitations_.push_back(name);
        UpdateGroupFlags(name);
    } else if (response.Result == Rejected) {
        RemoveSentGroupInvitation(name);
    } else if (response.Result != Accepted) {
        // Inside this function `GroupIsFull` is the enumerator, which hides the method of that
        // name. Results without a text of their own get the general one, and Accepted needs no
        // step here.
        const auto& reason = response.Result == GroupIsFull              ? Texts::FailureGroupIdFull
                             : response.Result == InvitationLimitReached ? Texts::FailureInvitationLimitReached
                                                                         : Texts::FailureInvitationFailed;
        ShowFailure(reason());
    }
}

void Service::HandleGroupInvitationResponse(const FromLobby::HandleInvitationRespose& response) {
    using Result = FromLobby::HandleInvitationRespose::ResultType;
    if (response.InvitationType != Common::InvitationType::Group) return;
    const FromLobby::UserData& inviter = Engine::Require(response.User);
    const LobbyShell& shell = LobbyShell::Current();

    // The inviter stays in the list here; the group status that the lobby sends on joining clears
    // it.
    if (response.Result == Result::Success) {
        UI::IScreenSwitcher* screens = ClientContext::Current().ScreenSwitcher;
        if (!screens) return;
        // His friend waits. A guided tutorial comes again at the next visit.
        ClientContext::Current().HighlightManager.ClearHighlights();
        screens->Home();
        if (shell.OpenTankPicking) shell.OpenTankPicking(inviter.ActiveGameMode);
        return;
    }
    const auto& reason = response.Result == Result::GroupIsFull             ? Texts::FailureGroupIdFull
                         : response.Result == Result::CanNotJoinDuringMatch ? Texts::FailureCanNotJoinDuringMatch
                         : response.Result == Result::InvitationExpired     ? Texts::FailureInvitationExpired
                                                                            : Texts::FailureHandleInvitation;
    ShowFailure(reason());
    // A name left behind would make `HandleGroupInviteNotification` decline the next invitation as
    // busy.
    RemoveGroupInvitation(inviter.Username.value_or(""));
}

// Serves two cases. If the kicker's invitation is on offer, it has been withdrawn and its pop-up
// goes; otherwise a player in a group has been removed from it.
void Service::HandleKickFromGroupNotification(const FromLobby::KickFromGroupNotification& notification) {
    const std::string kicker = notification.KickerName.value_or("");
    RemoveGroupInvitation(kicker);  // closing its pop-up would decline it
    if (!WithdrawOfferedInvitation(kicker) && IsInGroup()) {
        ShowInfo(Texts::GroupKickTitleNotification(), Texts::GroupKickTextFormatNotification());
        // Makes `IsInGroup` false, which the next call needs in order to remove the chat
        // notification.
        groupStatus_->GroupId = {};
        ForgetChatOfLeftGroup();
    }
}

void Service::HandleLeaveGroupNotification(const FromLobby::LeaveGroupNotification& notification) {
    const std::string name = notification.UserName.value_or("");
    if (GetUserByName(name))
        ShowInfo(Texts::GroupLeftTitleNotification(), Texts::GroupLeftTextFormatNotification(name));
    // Someone who joined by invitation is still in the list, and without this he would count as an
    // invitee who has yet to come.
    RemoveSentGroupInvitation(name);
}

}  // namespace Vornholt::Game::Client
