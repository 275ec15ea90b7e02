#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/context/social/user_data_item.h"
#include "engine/core/event.h"
#include "engine/math/color.h"
#include "game/core/engine_names.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {
class IPopUpViewModel;
}

namespace Vornholt::Game::Client {

/// The player's social world: the users that the lobby has told of, his group, and the invitations in both directions.
/// All names are full user names.
class SocialServiceClientContext {
public:
    using User = std::shared_ptr<UserDataItem>;
    using UserList = std::vector<User>;

    /// The one of the data context.
    static SocialServiceClientContext& Instance();

    /// With the changed record, or empty when several have changed or one is gone.
    Engine::Event<const User&> OnUserDataChanged;
    Engine::Event<> OnGroupStatusChanged;
    Engine::Event<const UserList&> OnSearchUserResultReceived;
    Engine::Event<const std::string&> OnIncomingFriendInvitation, OnIncomingGroupInvitation;

    // Users, in the order of their names

    /// Empty for an unknown name.
    User GetUserByName(std::string_view userName) const;
    UserList Users() const;
    std::vector<std::string> Usernames() const;
    /// With those that the player has asked to be friends.
    UserList Friends() const;
    std::vector<std::string> FriendNames() const;
    /// The users who ask the player to be friends.
    UserList Invitations() const;

    /// A friend into the group, anybody else to be a friend.
    void InviteUser(const UserDataItem& user);
    void InviteUserByName(const std::string& userName);
    void UninviteUser(const UserDataItem& user);
    void UninviteUserByName(const std::string& userName);
    /// Does nothing unless the user has made that kind of invitation.
    void AcceptInvitation(const UserDataItem& user, Common::InvitationType type);
    void DeclineInvitation(const UserDataItem& user, Common::InvitationType type);
    void ReportUser(const UserDataItem& user);
    void PromoteUser(const UserDataItem& user);
    void IgnoreUser(const UserDataItem& user);
    void UnignoreUser(const UserDataItem& user);
    bool TestCanManageFriends() const;
    void NotifyCanNotManageFriends() const;

    const auto& PendingFriendInviteNotifications() const { return pendingFriendInviteNotifications_; }
    void ClearPendingIncomingFriendInviteNotifications() { pendingFriendInviteNotifications_.clear(); }

    // Search

    std::string LastSuccessfullGlobalSearchTerm, LastSuccessfullFriendsSearchTerm;
    float SearchRequestDelaySec() const;
    /// Long enough, and no beginning of the names of all guests.
    bool ValidateSearchTermInput(std::string_view term) const;
    void SendSearchUserRequest(const std::string& term);

    // The group

    /// The tank that the player has picked for it.
    std::string ActiveTankId;

    bool IsInGroup() const { return ActiveGroupId() != Net::Guid{}; }
    Net::Guid ActiveGroupId() const;
    bool IsUserBossOfGroup() const;
    bool IsReadyForGroupMatch() const;
    bool GroupIsFull() const;
    Common::GameMode GroupGameMode() const;
    /// In a group: members and invitees, and last the player. In none: inviters and invitees.
    UserList Group() const;
    /// Counts from 1 through `Group`, without the player.
    User GetUserByMemberId(int32_t memberId) const;
    bool CanGroupPlayGameMode(Common::GameMode mode) const;
    bool IsTankAlreadySelectedInGroup(std::string_view tankId) const;

    /// Who has invited the player and waits for the answer.
    const std::vector<std::string>& GroupInviters() const { return groupInviters_; }
    void RemoveGroupInvitation(const std::string& userName);
    /// For the lobby's screens when they have come up: shows the invitation that was there before them.
    void OfferGroupInvitation();
    /// The same for the end of his group, which a lost link has taken from him. False when there is nothing to tell.
    bool TellOfLostGroup();
    bool IsUserInvitedToGroup(std::string_view userName) const;
    /// Somebody that the player has invited has not joined yet.
    bool HasPendingGroupInvitations() const;
    void ResetSentGroupInvitations();
    /// Those in both directions.
    void EndGroupInvitations();
    /// Removes a member from the group, or withdraws his invitation.
    void KickUserFromGroup(const UserDataItem& user);
    void LeaveGroup();

    // How users are shown

    Ref<Engine::Sprite> GetTankIcon(std::string_view tankId) const;
    /// Into the friend status icons of the lobby's resources.
    static int32_t UserOnlineStatusToIconIndex(const UserDataItem& user);
    static std::string UserOnlineStatusToTranslatedString(const UserDataItem& user);
    static Color UserOnlineStatusToColor(const UserDataItem& user);

    // From the interface settings
    static Color ActiveTabBorderColor();
    static Color ActiveTabIconColor();
    static Color IdleTabBorderColor();
    static Color IdleTabIconColor();
    static Color DisabledBorderColor();
    static Color DisabledIconColor();
    static Color OfflineUsernameColor();
    static Color OnlineUsernameColor();
    static Color SelfUsernameColor();
    static Color OnlineFriendUsernameColor();

    // What the lobby says

    void UpdateUserData(const FromLobby::UserData& data);
    void RemoveUser(const std::string& userName);
    void ClearUserData();
    void HandlePlayerSocialData(const FromLobby::PlayerSocialData& data);
    void HandleUserDataUpdate(const FromLobby::UserDataUpdate& update);
    void HandleSearchUserResult(const FromLobby::SearchUserResponse& response);
    void HandleFriendInviteNotification(const std::shared_ptr<FromLobby::FriendInviteNotification>& notification);
    void HandleGroupStatusChanged(const std::shared_ptr<FromLobby::GroupStatus>& status);
    void HandleGroupInviteNotification(const FromLobby::GroupInviteNotification& notification);
    void HandleInviteToGroupResponse(const FromLobby::InviteToGroupResponse& response);
    void HandleGroupInvitationResponse(const FromLobby::HandleInvitationRespose& response);
    void HandleKickFromGroupNotification(const FromLobby::KickFromGroupNotification& notification);
    void HandleLeaveGroupNotification(const FromLobby::LeaveGroupNotification& notification);

    /// For another account. Listeners stay, and hear nothing of it.
    void Reset();

private:
    UserList UsersWhere(bool (*test)(const UserDataItem&)) const;
    /// True when a flag has changed.
    bool UpdateGroupFlags(UserDataItem& user) const;
    void UpdateGroupFlags(const std::string& userName);
    void UpdateAllGroupFlags();
    void RemoveSentGroupInvitation(const std::string& userName);
    void ForgetChatOfLeftGroup() const;
    /// Closes the pop-up that offers this user's invitation, and tells the player if he has seen it. False when there
    /// is none.
    bool WithdrawOfferedInvitation(const std::string& inviter);

    std::map<std::string, User, std::less<>> userCache_;
    std::vector<std::shared_ptr<FromLobby::FriendInviteNotification>> pendingFriendInviteNotifications_;
    std::vector<std::string> groupInviters_, sentGroupInvitations_;
    std::weak_ptr<UI::IPopUpViewModel> offeredInvitation_;  // shown, or waiting for its turn
    std::shared_ptr<FromLobby::GroupStatus> groupStatus_;
    bool hasLostGroup_ = false;
};

}  // namespace Vornholt::Game::Client
