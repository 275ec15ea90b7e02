/*
 * Keeps the client's picture of other users up to date and carries the player's actions on them:
 * search, invite, remove, comment, report and ignore. UserData is the shared record, sent in
 * search results, in answers to invitations and in updates. PlayerSocialData brings the full set
 * of known users, and UserDataUpdate then changes a single one. Users are named by their user name
 * and not by an id, so a change of name needs the old name as well.
 */
#pragma once

#include "net/common/match.h"
#include "net/common/social.h"
#include "protocol/lobby/base_message.h"

// Every user name in these messages is a full one: "name.suffix".
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct InvitationAcceptDecline : BaseMessage {
    Text Playername;
    // False by default, so a message in which this was not set declines the invitation.
    bool Accept = false;
    // Tells which kind of invitation is answered, as the name of the player alone doesn't;
    // HandleInvitationRespose carries the type back.
    Common::InvitationType InvitationType{};

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&InvitationAcceptDecline::Playername>);
        f(2, Member<&InvitationAcceptDecline::Accept>);
        f(3, Member<&InvitationAcceptDecline::InvitationType>);
    }
};

struct SearchUserRequest : BaseMessage {
    /// The search term.
    Text Match;
    // 0 asks from the start of the matches. The response has an Offset too, by which its part of
    // the list can be placed.
    int32_t Offset = 0;

    static void Fields(auto&& f) {
        f(1, Member<&SearchUserRequest::Match>);
        f(2, Member<&SearchUserRequest::Offset>);
    }
};

struct InviteToFriendsListRequest : BaseMessage {
    Text FullUserName;

    static void Fields(auto&& f) { f(1, Member<&InviteToFriendsListRequest::FullUserName>); }
};

/// Removes a friend, or withdraws the invitation of one.
struct UninviteUserRequest : BaseMessage {
    Text Username;

    std::string ToString() const override;

    static void Fields(auto&& f) { f(1, Member<&UninviteUserRequest::Username>); }
};

struct UpdateUserComment : BaseMessage {
    Text Username;
    // Text can be unset as well as empty, so the two are different values here. The comment comes
    // back in UserData::Comment.
    Text Comment;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&UpdateUserComment::Username>);
        f(2, Member<&UpdateUserComment::Comment>);
    }
};

struct ReportUser : BaseMessage {
    // Belongs to reports of behaviour; a bad name has its own message, ReportNameViolation, which
    // needs no reason.
    CLASS_ENUM(ReportReason, int32_t, Insults, Botting, Spam);

    Text Membername;
    ReportReason Reason{};

    static void Fields(auto&& f) {
        f(1, Member<&ReportUser::Membername>);
        f(2, Member<&ReportUser::Reason>);
    }
};

struct ReportNameViolation : BaseMessage {
    // Not repeated in ReportNameViolationResponse, so a sender who needs it later must remember
    // it.
    Text ReportedName;

    static void Fields(auto&& f) { f(1, Member<&ReportNameViolation::ReportedName>); }
};

// Sets a state that UnignoreUser takes back and that UserData shows as IsIgnored.
struct IgnoreUser : BaseMessage {
    Text Username;

    static void Fields(auto&& f) { f(1, Member<&IgnoreUser::Username>); }
};

struct UnignoreUser : BaseMessage {
    Text Username;

    static void Fields(auto&& f) { f(1, Member<&UnignoreUser::Username>); }
};

struct RequestSocialData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// A forward declaration is enough for the shared_ptr in PlayerSocialData. Code that goes into the
// group's members needs the full type from group.h, which social.cpp includes.
struct GroupStatus;

// Success is neither first nor last here, and stands first in some other result enums of this
// header. Compare with the name, not with zero or by order.
ENUM(InviteToFriendsListResponseResult, int32_t, InternalError, ServiceNotAvailable, InvitationFailed,
     InvitationLimitReached, Success, Blacklisted);

/// What the client knows of a user. The user name is the key.
struct UserData {
    // The key, yet it is a Text and can be unset, so check it before using it for a lookup.
    Text Username;
    /// Zero: in no group.
    Net::Guid ActiveGroupId;
    /// Whether the user leads his active group.
    bool IsGroupBoss = false;
    Text Comment;
    Text AvatarImageKey;
    Common::UserOnlineStatus OnlineStatus{};
    /// Invited by the local player; the invitation is open.
    bool IsFriendInvitee = false;
    /// Has invited the local player; the invitation is open.
    bool IsFriendInviter = false;
    // Separate from the two invitation flags above: an open invitation, in either direction, is
    // not yet a friendship.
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

    // The numbers start at 2, one above the member's place in the list. A new member needs a
    // number not in use, and the present ones must stay, or the two sides would read different
    // members.
    static void Fields(auto&& f) {
        f(2, Member<&UserData::Username>);
        f(3, Member<&UserData::ActiveGroupId>);
        f(4, Member<&UserData::IsGroupBoss>);
        f(5, Member<&UserData::Comment>);
        f(6, Member<&UserData::AvatarImageKey>);
        f(7, Member<&UserData::OnlineStatus>);
        f(8, Member<&UserData::IsFriendInvitee>);
        f(9, Member<&UserData::IsFriendInviter>);
        f(10, Member<&UserData::IsFriend>);
        f(11, Member<&UserData::IsInQueueOrMatch>);
        f(12, Member<&UserData::ActiveTankId>);
        f(13, Member<&UserData::IsReadyForMatch>);
        f(14, Member<&UserData::IsIgnored>);
        f(15, Member<&UserData::IsInGroupSelectionProcess>);
        f(16, Member<&UserData::ProfileLevel>);
        f(17, Member<&UserData::CountryCode>);
        f(18, Member<&UserData::ActiveGameMode>);
    }
};

struct SearchUserResponse : BaseMessage {
    // Success stands last, so a default Result must not be taken for a good one.
    CLASS_ENUM(ResponseResult, int32_t, InternalError, ServiceNotAvailable, InvalidRequest, Forbidden, Success);

    ResponseResult Result{};
    // Can be empty, also with a good result when nobody matches, so Result has to be read first.
    std::vector<UserData> PlayerData;
    int32_t Offset = 0;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&SearchUserResponse::Result>);
        f(2, Member<&SearchUserResponse::PlayerData>);
        f(3, Member<&SearchUserResponse::Offset>);
    }
};

struct InviteToFriendsListResponse : BaseMessage {
    InviteToFriendsListResponseResult Result{};
    // Can be missing, so test it before use, whatever Result says.
    std::optional<UserData> PlayerData;

    static void Fields(auto&& f) {
        f(1, Member<&InviteToFriendsListResponse::Result>);
        f(2, Member<&InviteToFriendsListResponse::PlayerData>);
    }
};

// A full picture and not a change: a user missing from KnownPlayers is no longer known, and an
// empty list clears them all.
struct PlayerSocialData : BaseMessage {
    bool CanManageFriends = false;
    bool CanChangeName = false;
    /// Replaces all users known before.
    std::vector<UserData> KnownPlayers;
    // A null pointer stands for no group status, so check it before use. The type is qualified
    // because the member hides its name.
    std::shared_ptr<LobbyAgentToGameClient::GroupStatus> GroupStatus;

    static void Fields(auto&& f) {
        f(1, Member<&PlayerSocialData::CanManageFriends>);
        f(2, Member<&PlayerSocialData::CanChangeName>);
        f(3, Member<&PlayerSocialData::KnownPlayers>);
        f(4, Member<&PlayerSocialData::GroupStatus>);
    }
};

struct HandleInvitationRespose : BaseMessage {
    CLASS_ENUM(ResultType, int32_t, Success, Failure, InvitationExpired, GroupIsFull, CanNotJoinDuringMatch);

    ResultType Result{};
    Common::InvitationType InvitationType{};
    /// The user whose invitation was answered.
    std::optional<UserData> User;

    // The numbers run 1, 3, 4; number 2 is not used, and the later ones must not move up to fill
    // it.
    static void Fields(auto&& f) {
        f(1, Member<&HandleInvitationRespose::Result>);
        f(3, Member<&HandleInvitationRespose::InvitationType>);
        f(4, Member<&HandleInvitationRespose::User>);
    }
};

struct UserDataUpdate : BaseMessage {
    /// Set when the user has changed the name.
    Text OldUsername;
    // Holds the new state, with the new name. After a change from "old.1" to "new.1" the record
    // must be found under OldUsername and then kept under the new name, or the user would be there
    // twice.
    std::optional<UserData> User;

    static void Fields(auto&& f) {
        f(1, Member<&UserDataUpdate::OldUsername>);
        f(2, Member<&UserDataUpdate::User>);
    }
};

struct UninviteUserResponse : BaseMessage {
    CLASS_ENUM(ResultCode, int32_t, Success, FailureInvalidUsername, Forbidden);

    // The message doesn't say which user was removed; the name is in the request alone.
    ResultCode Result{};

    std::string ToString() const override;

    static void Fields(auto&& f) { f(1, Member<&UninviteUserResponse::Result>); }
};

struct FriendInviteNotification : BaseMessage {
    // Just the name and no UserData, so the other details of the user have to come from elsewhere.
    Text Username;

    static void Fields(auto&& f) { f(1, Member<&FriendInviteNotification::Username>); }
};

struct ReportNameViolationResponse : BaseMessage {
    // Named in full, unlike the ResultType of other messages; Success comes first here.
    CLASS_ENUM(ReportNameViolationResult, int32_t, Success, InvalidUser, Unknown);

    ReportNameViolationResult Result{};

    static void Fields(auto&& f) { f(1, Member<&ReportNameViolationResponse::Result>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
