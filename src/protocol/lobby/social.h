#pragma once

#include "net/common/match.h"
#include "net/common/social.h"
#include "protocol/lobby/base_message.h"

// Every user name in these messages is a full one: "name.suffix".
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct InvitationAcceptDecline : BaseMessage {
    Text Playername;
    bool Accept = false;
    Common::InvitationType InvitationType{};

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, "Playername", &InvitationAcceptDecline::Playername);
        f(2, "Accept", &InvitationAcceptDecline::Accept);
        f(3, "InvitationType", &InvitationAcceptDecline::InvitationType);
    }
};

struct SearchUserRequest : BaseMessage {
    /// The search term.
    Text Match;
    int32_t Offset = 0;

    static void Fields(auto&& f) {
        f(1, "Match", &SearchUserRequest::Match);
        f(2, "Offset", &SearchUserRequest::Offset);
    }
};

struct InviteToFriendsListRequest : BaseMessage {
    Text FullUserName;

    static void Fields(auto&& f) { f(1, "FullUserName", &InviteToFriendsListRequest::FullUserName); }
};

/// Removes a friend, or withdraws the invitation of one.
struct UninviteUserRequest : BaseMessage {
    Text Username;

    std::string ToString() const override;

    static void Fields(auto&& f) { f(1, "Username", &UninviteUserRequest::Username); }
};

struct UpdateUserComment : BaseMessage {
    Text Username;
    Text Comment;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, "Username", &UpdateUserComment::Username);
        f(2, "Comment", &UpdateUserComment::Comment);
    }
};

struct ReportUser : BaseMessage {
    CLASS_ENUM(ReportReason, int32_t, Insults, Botting, Spam);

    Text Membername;
    ReportReason Reason{};

    static void Fields(auto&& f) {
        f(1, "Membername", &ReportUser::Membername);
        f(2, "Reason", &ReportUser::Reason);
    }
};

struct ReportNameViolation : BaseMessage {
    Text ReportedName;

    static void Fields(auto&& f) { f(1, "ReportedName", &ReportNameViolation::ReportedName); }
};

struct IgnoreUser : BaseMessage {
    Text Username;

    static void Fields(auto&& f) { f(1, "Username", &IgnoreUser::Username); }
};

struct UnignoreUser : BaseMessage {
    Text Username;

    static void Fields(auto&& f) { f(1, "Username", &UnignoreUser::Username); }
};

struct RequestSocialData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct GroupStatus;

ENUM(InviteToFriendsListResponseResult, int32_t, InternalError, ServiceNotAvailable, InvitationFailed,
     InvitationLimitReached, Success, Blacklisted);

/// What the client knows of a user. The user name is the key.
struct UserData {
    Text Username;
    /// Zero: in no group.
    Net::Guid ActiveGroupId;
    /// Of that group.
    bool IsGroupBoss = false;
    Text Comment;
    Text AvatarImageKey;
    Common::UserOnlineStatus OnlineStatus{};
    /// Invited by the local player; the invitation is open.
    bool IsFriendInvitee = false;
    /// Has invited the local player; the invitation is open.
    bool IsFriendInviter = false;
    bool IsFriend = false;
    bool IsInQueueOrMatch = false;
    Text ActiveTankId;
    bool IsReadyForMatch = false;
    bool IsIgnored = false;
    /// Takes part in the selection of a group before a match.
    bool IsInGroupSelectionProcess = false;
    int32_t ProfileLevel = 0;
    Text CountryCode;
    Common::GameMode ActiveGameMode{};

    static void Fields(auto&& f) {
        f(2, "Username", &UserData::Username);
        f(3, "ActiveGroupId", &UserData::ActiveGroupId);
        f(4, "IsGroupBoss", &UserData::IsGroupBoss);
        f(5, "Comment", &UserData::Comment);
        f(6, "AvatarImageKey", &UserData::AvatarImageKey);
        f(7, "OnlineStatus", &UserData::OnlineStatus);
        f(8, "IsFriendInvitee", &UserData::IsFriendInvitee);
        f(9, "IsFriendInviter", &UserData::IsFriendInviter);
        f(10, "IsFriend", &UserData::IsFriend);
        f(11, "IsInQueueOrMatch", &UserData::IsInQueueOrMatch);
        f(12, "ActiveTankId", &UserData::ActiveTankId);
        f(13, "IsReadyForMatch", &UserData::IsReadyForMatch);
        f(14, "IsIgnored", &UserData::IsIgnored);
        f(15, "IsInGroupSelectionProcess", &UserData::IsInGroupSelectionProcess);
        f(16, "ProfileLevel", &UserData::ProfileLevel);
        f(17, "CountryCode", &UserData::CountryCode);
        f(18, "ActiveGameMode", &UserData::ActiveGameMode);
    }
};

struct SearchUserResponse : BaseMessage {
    CLASS_ENUM(ResponseResult, int32_t, InternalError, ServiceNotAvailable, InvalidRequest, Forbidden, Success);

    ResponseResult Result{};
    std::vector<UserData> PlayerData;
    int32_t Offset = 0;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, "Result", &SearchUserResponse::Result);
        f(2, "PlayerData", &SearchUserResponse::PlayerData);
        f(3, "Offset", &SearchUserResponse::Offset);
    }
};

struct InviteToFriendsListResponse : BaseMessage {
    InviteToFriendsListResponseResult Result{};
    std::optional<UserData> PlayerData;

    static void Fields(auto&& f) {
        f(1, "Result", &InviteToFriendsListResponse::Result);
        f(2, "PlayerData", &InviteToFriendsListResponse::PlayerData);
    }
};

struct PlayerSocialData : BaseMessage {
    bool CanManageFriends = false;
    bool CanChangeName = false;
    /// Replaces all users known before.
    std::vector<UserData> KnownPlayers;
    std::shared_ptr<LobbyAgentToGameClient::GroupStatus> GroupStatus;

    static void Fields(auto&& f) {
        f(1, "CanManageFriends", &PlayerSocialData::CanManageFriends);
        f(2, "CanChangeName", &PlayerSocialData::CanChangeName);
        f(3, "KnownPlayers", &PlayerSocialData::KnownPlayers);
        f(4, "GroupStatus", &PlayerSocialData::GroupStatus);
    }
};

struct HandleInvitationRespose : BaseMessage {
    CLASS_ENUM(ResultType, int32_t, Success, Failure, InvitationExpired, GroupIsFull, CanNotJoinDuringMatch);

    ResultType Result{};
    Common::InvitationType InvitationType{};
    /// The user whose invitation was answered.
    std::optional<UserData> User;

    static void Fields(auto&& f) {
        f(1, "Result", &HandleInvitationRespose::Result);
        f(3, "InvitationType", &HandleInvitationRespose::InvitationType);
        f(4, "User", &HandleInvitationRespose::User);
    }
};

struct UserDataUpdate : BaseMessage {
    /// Set when the user has changed the name.
    Text OldUsername;
    std::optional<UserData> User;

    static void Fields(auto&& f) {
        f(1, "OldUsername", &UserDataUpdate::OldUsername);
        f(2, "User", &UserDataUpdate::User);
    }
};

struct UninviteUserResponse : BaseMessage {
    CLASS_ENUM(ResultCode, int32_t, Success, FailureInvalidUsername, Forbidden);

    ResultCode Result{};

    std::string ToString() const override;

    static void Fields(auto&& f) { f(1, "Result", &UninviteUserResponse::Result); }
};

struct FriendInviteNotification : BaseMessage {
    Text Username;

    static void Fields(auto&& f) { f(1, "Username", &FriendInviteNotification::Username); }
};

struct ReportNameViolationResponse : BaseMessage {
    CLASS_ENUM(ReportNameViolationResult, int32_t, Success, InvalidUser, Unknown);

    ReportNameViolationResult Result{};

    static void Fields(auto&& f) { f(1, "Result", &ReportNameViolationResponse::Result); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
