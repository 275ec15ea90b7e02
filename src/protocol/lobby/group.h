/*
 * Lets players form and manage a group. The client's requests name other players by text; the
 * agent replies with result codes, notices and GroupStatus. Since GroupStatus holds the full state
 * and not a difference, the client can replace what it knew before, while the responses and
 * notifications tell why something happened or failed.
 */
#pragma once

#include "net/common/match.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/social.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct InviteToGroupRequest : BaseMessage {
    Text FullUserName;

    static void Fields(auto&& f) { f(1, Member<&InviteToGroupRequest::FullUserName>); }
};

/// Removes a member, or withdraws an invitation.
struct KickFromGroup : BaseMessage {
    Text Membername;

    static void Fields(auto&& f) { f(1, Member<&KickFromGroup::Membername>); }
};

struct PromoteUser : BaseMessage {
    Text Username;

    static void Fields(auto&& f) { f(1, Member<&PromoteUser::Username>); }
};

struct ChangeDesiredGameMode : BaseMessage {
    Common::GameMode SelectedGameMode{};

    static void Fields(auto&& f) { f(1, Member<&ChangeDesiredGameMode::SelectedGameMode>); }
};

struct TeamSelectionStatus : BaseMessage {
    /// The pop-up from which friends are invited is open.
    bool IsInTeamSelection = false;

    static void Fields(auto&& f) { f(1, Member<&TeamSelectionStatus::IsInTeamSelection>); }
};

struct ChangeGroupTankSelection : BaseMessage {
    Text SelectedTankId;

    static void Fields(auto&& f) { f(1, Member<&ChangeGroupTankSelection::SelectedTankId>); }
};

/// Not sent by the client: groups come into being through invitations.
struct CreateGroup : EmptyMessage {};

struct LeaveGroup : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// Success and Accepted differ: Success, like InviteeOffline or GroupIsFull, concerns the
// invitation itself, while Accepted and Rejected are the invitee's answer. The names carry no
// explicit values, so add new ones at the end; one in the middle would shift those after it.
ENUM(InviteToGroupResponseResult, int32_t, InternalError, InvitationLimitReached, ServiceNotAvailable, InviteeOffline,
     InviteeIsInMatch, GroupIsFull, Success, Accepted, Rejected);

/// The whole state of the group, sent at every change.
struct GroupStatus : BaseMessage {
    /// Zero: the player is in no group.
    Net::Guid GroupId;
    Text Bossname;
    // Plain strings, so a member's name can be empty but not absent, unlike Bossname.
    std::vector<std::string> GroupMembers;
    int32_t MaxNumMembersPerGroup = 0;
    Common::GameMode BossGameMode{};
    bool IsReadyForGroupMatch = false;

    static void Fields(auto&& f) {
        f(1, Member<&GroupStatus::GroupId>);
        f(2, Member<&GroupStatus::Bossname>);
        f(3, Member<&GroupStatus::GroupMembers>);
        f(4, Member<&GroupStatus::MaxNumMembersPerGroup>);
        f(5, Member<&GroupStatus::BossGameMode>);
        f(6, Member<&GroupStatus::IsReadyForGroupMatch>);
    }
};

struct InviteToGroupResponse : BaseMessage {
    InviteToGroupResponseResult Result{};
    Text Username;

    static void Fields(auto&& f) {
        f(1, Member<&InviteToGroupResponse::Result>);
        f(2, Member<&InviteToGroupResponse::Username>);
    }
};

struct GroupInviteNotification : BaseMessage {
    std::optional<UserData> User;

    // The single entry has number 2, and the number identifies it, not its position, so it must
    // stay 2. User is optional: test it before reading.
    static void Fields(auto&& f) { f(2, Member<&GroupInviteNotification::User>); }
};

struct KickFromGroupNotification : BaseMessage {
    /// Who removed the receiver, or withdrew an invitation to the receiver.
    Text KickerName;

    static void Fields(auto&& f) { f(1, Member<&KickFromGroupNotification::KickerName>); }
};

// The enum names no success. A removal that worked shows in the next GroupStatus, where the name
// is gone from GroupMembers.
struct KickFromGroupResponse : BaseMessage {
    CLASS_ENUM(ResponseResult, int32_t, InvalidRequest);

    ResponseResult Result{};

    static void Fields(auto&& f) { f(1, Member<&KickFromGroupResponse::Result>); }
};

struct PromoteUserResponse : BaseMessage {
    CLASS_ENUM(PromoteUserResponseResult, int32_t, Success, InvalidUser, NotBossOfGroup, PromoteeOffline);

    PromoteUserResponseResult Result{};

    static void Fields(auto&& f) { f(1, Member<&PromoteUserResponse::Result>); }
};

struct LeaveGroupNotification : BaseMessage {
    CLASS_ENUM(LeaveReason, int32_t, Leave, GroupDissolve, Kick);

    Text UserName;
    LeaveReason Reason{};

    static void Fields(auto&& f) {
        f(1, Member<&LeaveGroupNotification::UserName>);
        f(2, Member<&LeaveGroupNotification::Reason>);
    }
};

// Gives no reason, whereas LeaveGroupNotification tells leaving, dissolving and kicking apart.
struct PlayerLeftNotification : BaseMessage {
    Text Username;

    static void Fields(auto&& f) { f(1, Member<&PlayerLeftNotification::Username>); }
};

// Names nobody; who leads the group can be read from Bossname in GroupStatus.
struct PromotionNotification : EmptyMessage {};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
