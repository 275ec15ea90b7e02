// The users that the social service knows: friends, requests, search, and how they are shown.
#include <algorithm>

#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "client/context/i_lobby.h"
#include "client/context/interface_settings.h"
#include "client/context/lobby_shell.h"
#include "client/context/social/chat_service.h"
#include "client/context/social/social_service.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/render/sprite.h"
#include "game/core/records/tank_specification.h"
#include "net/common/global_statics.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/group.h"

namespace Vornholt::Game::Client {

using Common::InvitationType;
using Service = SocialServiceClientContext;

namespace {

// The message type follows from the field: passing `&ToLobby::ReportUser::Membername` builds and
// sends a `ReportUser`. The text need not be a user name; the tank id and the search term go this
// way too. Other fields keep their defaults.
template <class Message>
void SendAbout(std::optional<std::string> Message::*field, const std::string& userName) {
    Message message;
    message.*field = userName;
    SendToLobby(std::move(message));
}

// One message serves both kinds of invitation. The lists and records are left to the callers.
void AnswerInvitation(const UserDataItem& inviter, InvitationType type, bool accept) {
    ToLobby::InvitationAcceptDecline answer;
    answer.Playername = inviter.Username();
    answer.InvitationType = type;
    answer.Accept = accept;
    SendToLobby(std::move(answer));
}

// A type that is neither group nor friend list gives false, so such an invitation is not answered
// at all.
bool HasInvited(const UserDataItem& user, InvitationType type) {
    return type == InvitationType::Group ? user.IsGroupInviter()
                                         : type == InvitationType::FriendList && user.IsFriendInviter();
}

std::vector<std::string> NamesOf(const Service::UserList& users) {
    std::vector<std::string> names;
    for (const auto& user : users) names.push_back(user->Username());
    return names;
}

/// There is no conversation any more in which the player could see the line.
void ForgetChatBadge(const std::string& userName) {
    // The key is made from the full name: for "abc" it is "Chat/Friends/abc". It has to match the
    // key under which the notification was added.
    ClientContext::Current().NotificationManager.RemoveNotification("Chat/Friends/" + userName);
}

const InterfaceSettings& Interface() { return LobbyShell::Current().Interface(); }

// `Text` is called when the status is shown, which is when the translated string is fetched.
struct StatusLook {
    NLS::StaticString Text;
    Engine::Color Color;
};

/// By the index of their icons.
constexpr StatusLook statusLooks[] = {
    {StaticStringResource::FriendsStatusOffline, {0.56f, 0.64f, 0.68f}},  // like muted words in the layouts
    {StaticStringResource::FriendsStatusOnline, NamedColors::Green},
    {StaticStringResource::FriendsStatusPlaying, NamedColors::Yellow},
    {StaticStringResource::FriendsStatusInvited, {0.42f, 0.76f, 0.93f}},  // like information
};

// Membership in another group is tested first and overrides the rest, but for text and colour
// only: the icon still follows the index. That index must stay within the four entries of
// `statusLooks`.
StatusLook LookOf(const UserDataItem& user) {
    if (user.IsInGroupSelectionProcess() && !user.IsInOwnGroup())
        return {StaticStringResource::FriendsStatusInOtherGroup, NamedColors::Magenta};
    return statusLooks[Service::UserOnlineStatusToIconIndex(user)];
}

}  // namespace

bool UserDataItem::IsSelf() const { return Username() == Client::Data().FullUsername(); }

// The first test matters when neither has a group: both ids are then zero and would compare equal.
bool UserDataItem::IsInOwnGroup() const { return service_.IsInGroup() && ActiveGroupId() == service_.ActiveGroupId(); }

// Filled afresh from the current state at each call, since the player's own data does not come
// from a user record of the lobby. The result refers to one shared object, which the next call
// overwrites.
const FromLobby::UserData& SelfUserDataItem::Data() const {
    const DataContext& data = Client::Data();
    present_.Username = data.FullUsername();
    present_.ProfileLevel = data.GetPlayerProfileLevel();
    present_.CountryCode = CachedPrefs::Lobby::CountryCode();
    present_.OnlineStatus = Common::UserOnlineStatus::Online;
    present_.ActiveTankId = service_.ActiveTankId;
    present_.ActiveGroupId = service_.ActiveGroupId();
    present_.ActiveGameMode = service_.GroupGameMode();
    present_.IsGroupBoss = service_.IsUserBossOfGroup();
    present_.IsReadyForMatch = service_.IsReadyForGroupMatch();
    return present_;
}

Service& Service::Instance() { return Data().SocialService(); }

// The map's comparator accepts a `string_view`, so no string is built for the search. A caller may
// keep the result, but an update puts a new record into the cache and leaves the kept one as it
// was.
Service::User Service::GetUserByName(std::string_view userName) const {
    const auto found = userCache_.find(userName);
    return found != userCache_.end() ? found->second : nullptr;
}

// Takes a plain function pointer, so a lambda passed here cannot capture anything. The result
// follows the map and is sorted by name.
Service::UserList Service::UsersWhere(bool (*test)(const UserDataItem&)) const {
    UserList users;
    for (const auto& [name, user] : userCache_)
        if (test(*user)) users.push_back(user);
    return users;
}

Service::UserList Service::Users() const {
    return UsersWhere([](const UserDataItem&) { return true; });
}

Service::UserList Service::Friends() const {
    return UsersWhere([](const UserDataItem& user) { return user.IsFriend() || user.IsFriendInvitee(); });
}

Service::UserList Service::Invitations() const {
    return UsersWhere([](const UserDataItem& user) { return user.IsFriendInviter(); });
}

std::vector<std::string> Service::Usernames() const { return NamesOf(Users()); }
std::vector<std::string> Service::FriendNames() const { return NamesOf(Friends()); }

void Service::InviteUser(const UserDataItem& user) {
    if (!user.IsFriend()) return InviteUserByName(user.Username());
    // Nothing is sent for a friend who is offline.
    if (user.IsOnline()) SendAbout(&ToLobby::InviteToGroupRequest::FullUserName, user.Username());
}

void Service::InviteUserByName(const std::string& userName) {
    SendAbout(&ToLobby::InviteToFriendsListRequest::FullUserName, userName);
}

void Service::UninviteUser(const UserDataItem& user) {
    if (user.IsFriend() || user.IsFriendInvitee()) UninviteUserByName(user.Username());
}

// Takes names without a record as well. The record goes at once, without waiting for the lobby,
// and `OnUserDataChanged` is not raised here.
void Service::UninviteUserByName(const std::string& userName) {
    SendAbout(&ToLobby::UninviteUserRequest::Username, userName);
    userCache_.erase(userName);
    ForgetChatBadge(userName);
}

void Service::AcceptInvitation(const UserDataItem& user, InvitationType type) {
    if (!HasInvited(user, type)) return;
    // The tank goes out ahead of the acceptance, so that the choice is sent before the player
    // joins. The inviter stays in the list until a group status or a failure arrives.
    if (type == InvitationType::Group) SendAbout(&ToLobby::ChangeGroupTankSelection::SelectedTankId, ActiveTankId);
    AnswerInvitation(user, type, true);
}

void Service::DeclineInvitation(const UserDataItem& user, InvitationType type) {
    if (!HasInvited(user, type)) return;
    AnswerInvitation(user, type, false);
    // Comes after the answer and clears the inviter flag, so a second call for the same user finds
    // no invitation and sends nothing. A friend request keeps its flag until the lobby sends new
    // data.
    if (type == InvitationType::Group) RemoveGroupInvitation(user.Username());
}

void Service::ReportUser(const UserDataItem& user) { SendAbout(&ToLobby::ReportUser::Membername, user.Username()); }
void Service::PromoteUser(const UserDataItem& user) { SendAbout(&ToLobby::PromoteUser::Username, user.Username()); }
void Service::IgnoreUser(const UserDataItem& user) { SendAbout(&ToLobby::IgnoreUser::Username, user.Username()); }
void Service::UnignoreUser(const UserDataItem& user) { SendAbout(&ToLobby::UnignoreUser::Username, user.Username()); }

bool Service::TestCanManageFriends() const { return ClientContext::Current().CanManageFriends; }

void Service::NotifyCanNotManageFriends() const {
    // Without a handler set by the shell nothing is shown.
    if (const auto& show = LobbyShell::Current().ShowModalFailure) show(StaticStringResource::ForbiddenManageFriends());
}

float Service::SearchRequestDelaySec() const { return Configuration().SearchRequestDelaySec; }

bool Service::ValidateSearchTermInput(std::string_view term) const {
    // Counts characters, not bytes: in UTF-8 each byte of the form 10xxxxxx continues a character
    // and is left out. "Zoé" has four bytes, the last of them such a byte, and counts as 3.
    const auto characters = std::ranges::count_if(term, [](char byte) { return (byte & 0xC0) != 0x80; });
    // Case is ignored. A term that goes on beyond the guest text passes, while an empty one is
    // refused whatever the minimum, because each string starts with it.
    return characters >= Configuration().MinSearchCharacterCount &&
           !Engine::ToLower(Common::GlobalStatics::IgnoredGuestUsernameMatch).starts_with(Engine::ToLower(term));
}

// The term is kept when it is sent, before any result is known. It is not checked here, so callers
// use `ValidateSearchTermInput` first.
void Service::SendSearchUserRequest(const std::string& term) {
    LastSuccessfullGlobalSearchTerm = term;
    SendAbout(&ToLobby::SearchUserRequest::Match, term);
}

// Null for an empty id and for a tank that the data does not know.
Ref<Engine::Sprite> Service::GetTankIcon(std::string_view tankId) const {
    if (tankId.empty()) return nullptr;
    const auto* tank = ClientContext::Current().DataServices().GetTankSpecification(tankId);
    return tank ? tank->IconTexture : nullptr;
}

// The order decides: an open friend request comes before playing, and playing before online. A
// user who is asked to be a friend and is in a match gives 3, not 2. The numbers are also the
// places in `statusLooks`.
int32_t Service::UserOnlineStatusToIconIndex(const UserDataItem& user) {
    if (user.IsFriendInvitee()) return 3;
    if (user.IsInQueueOrMatch()) return 2;
    return user.IsOnline() ? 1 : 0;
}

std::string Service::UserOnlineStatusToTranslatedString(const UserDataItem& user) { return LookOf(user).Text(); }
Color Service::UserOnlineStatusToColor(const UserDataItem& user) { return LookOf(user).Color; }

Color Service::ActiveTabBorderColor() { return Interface().Pushed; }
Color Service::ActiveTabIconColor() { return Interface().Pushed; }
Color Service::IdleTabBorderColor() { return Interface().Idle; }
Color Service::IdleTabIconColor() { return Interface().InactiveTabColor; }
Color Service::DisabledBorderColor() { return Interface().Disabled; }
Color Service::DisabledIconColor() { return Interface().Disabled; }
Color Service::OfflineUsernameColor() { return Interface().OfflineUsernameColor; }
Color Service::OnlineUsernameColor() { return Interface().OnlineUsernameColor; }
Color Service::SelfUsernameColor() { return Interface().SelfUsernameColor; }
Color Service::OnlineFriendUsernameColor() { return Interface().OnlineFriendUsernameColor; }

void Service::UpdateUserData(const FromLobby::UserData& data) {
    // The old record is replaced, not altered, so whoever holds it does not see the change and has
    // to take the one from the event.
    const auto user = std::make_shared<UserDataItem>(*this, data);
    // The new record knows nothing of group invitations. Its flags are set from the lists before
    // listeners can see it.
    UpdateGroupFlags(*user);
    userCache_[user->Username()] = user;
    // Covers somebody who has just stopped being a friend as well as users who were none before.
    if (!user->IsFriend()) ForgetChatBadge(user->Username());
    OnUserDataChanged.Raise(user);
}

void Service::RemoveUser(const std::string& userName) {
    userCache_.erase(userName);
    // Raised without a record, which tells listeners to read the users again. This happens for an
    // unknown name too.
    OnUserDataChanged.Raise(nullptr);
}

void Service::ClearUserData() {
    userCache_.clear();
    OnUserDataChanged.Raise(nullptr);
}

void Service::HandlePlayerSocialData(const FromLobby::PlayerSocialData& data) {
    // Taken before the records are cleared; the names are needed at the end to find the users who
    // are gone.
    const std::vector<std::string> knownBefore = Usernames();
    ClearUserData();
    ClientContext::Current().CanChangeName = data.CanChangeName;
    ClientContext::Current().CanManageFriends = data.CanManageFriends;
    const bool wasInGroup = IsInGroup();
    // Runs while no users are cached. The lists are settled by the time the records are made
    // below, so these get the right flags.
    HandleGroupStatusChanged(data.GroupStatus);
    // `|=` keeps a loss that has not been told yet. If the first data after it arrives before the
    // pop-ups exist, the next sees no group before or after, and the flag still stands.
    hasLostGroup_ |= wasInGroup && !IsInGroup();
    for (const FromLobby::UserData& user : data.KnownPlayers) UpdateUserData(user);
    // Users whom the lobby no longer names have no record, so `UpdateUserData` did not remove
    // their chat notifications.
    for (const std::string& name : knownBefore)
        if (!GetUserByName(name)) ForgetChatBadge(name);
    TellOfLostGroup();
}

void Service::HandleUserDataUpdate(const FromLobby::UserDataUpdate& update) {
    const FromLobby::UserData& user = Engine::Require(update.User);
    const std::string name = user.Username.value_or(""), oldName = update.OldUsername.value_or("");
    if (!oldName.empty()) {
        // The lists are renamed before the new record is made, since the flags are found by name.
        // Otherwise an open invitation would be lost with the old name.
        std::ranges::replace(groupInviters_, oldName, name);
        std::ranges::replace(sentGroupInvitations_, oldName, name);
        Data().HandleUserRename(oldName, name);
        RemoveUser(oldName);
    }
    if (user.OnlineStatus == Common::UserOnlineStatus::Offline) {
        if (std::ranges::count(groupInviters_, name) > 0) {
            // The list comes first, as for a kick: closing the pop-up would decline the
            // invitation, and without the inviter flag `DeclineInvitation` sends nothing.
            RemoveGroupInvitation(name);
            WithdrawOfferedInvitation(name);
        }
        // An invitee who goes offline no longer counts as pending, so he does not keep new
        // invitations from being offered.
        RemoveSentGroupInvitation(name);
    }
    // Last, so that the new record takes its flags from the lists as they now stand.
    UpdateUserData(user);
}

void Service::HandleSearchUserResult(const FromLobby::SearchUserResponse& response) {
    // A failed search raises no event, whereas a successful one without matches raises it with an
    // empty list.
    if (response.Result != FromLobby::SearchUserResponse::ResponseResult::Success) return;
    UserList found;
    for (const FromLobby::UserData& data : response.PlayerData) {
        // Found strangers join the known users, so `Users` contains them from now on. The list for
        // the event takes the records from the cache, which have the group flags.
        UpdateUserData(data);
        if (User user = GetUserByName(data.Username.value_or(""))) found.push_back(std::move(user));
    }
    OnSearchUserResultReceived.Raise(found);
}

void Service::HandleFriendInviteNotification(const std::shared_ptr<FromLobby::FriendInviteNotification>& notification) {
    // Compares the pointers, not the contents: the same object is taken once, but two messages
    // about one user are both kept.
    if (std::ranges::count(pendingFriendInviteNotifications_, notification) > 0) return;
    // Stored before the event, so that a listener already finds it among the pending ones.
    pendingFriendInviteNotifications_.push_back(notification);
    OnIncomingFriendInvitation.Raise(notification->Username.value_or(""));
}

void Service::Reset() {
    // Cleared directly and not through `ClearUserData`, which would raise an event.
    userCache_.clear();
    pendingFriendInviteNotifications_.clear();
    groupInviters_.clear();
    sentGroupInvitations_.clear();
    groupStatus_ = nullptr;
    hasLostGroup_ = false;
    ActiveTankId.clear();
}

}  // namespace Vornholt::Game::Client
