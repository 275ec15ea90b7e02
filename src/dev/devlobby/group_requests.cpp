#include "dev/devlobby/account_store.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/match_setup.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/time.h"

namespace Vornholt::Dev {

namespace {

using InvitationResult = ToClient::InviteToGroupResponseResult;
using Engine::Clock;
using LeaveReason = ToClient::LeaveGroupNotification::LeaveReason;

/// A friend who is away must not keep the inviter from his match.
constexpr double invitationSeconds = 60;

bool IsForGroups(Common::GameMode mode) { return mode == Common::GameMode::Coop || IsPvp(mode); }

void TellInviter(LobbyAgent& agent, int64_t inviter, int64_t invitee, InvitationResult result) {
    auto response = With(&ToClient::InviteToGroupResponse::Result, result);
    response.Username = agent.Accounts.Get(invitee).FullName();
    agent.Clients.Notify(inviter, Share(response));
}

void TellOfKick(LobbyAgent& agent, int64_t accountId, int64_t kicker) {
    const std::string name = agent.Accounts.Get(kicker).FullName();
    agent.Clients.Notify(accountId, Share(With(&ToClient::KickFromGroupNotification::KickerName, name)));
}

/// Takes the invitations out that fit.
std::vector<GroupInvitation> TakeInvitations(LobbyAgent& agent, const auto& isWanted) {
    std::vector<GroupInvitation> taken;
    std::ranges::copy_if(agent.People.Invitations, std::back_inserter(taken), isWanted);
    std::erase_if(agent.People.Invitations, isWanted);
    return taken;
}

void EndInvitations(LobbyAgent& agent, const auto& isOver) {
    for (const GroupInvitation& invitation : TakeInvitations(agent, isOver)) {
        TellInviter(agent, invitation.From, invitation.To, InvitationResult::Rejected);
        TellOfKick(agent, invitation.To, invitation.From);
    }
}

/// After a change of members.
void TellMembers(LobbyAgent& agent, const std::vector<int64_t>& members) {
    for (const int64_t member : members) agent.Clients.Notify(member, Share(agent.People.GroupStatusOf(member)));
    // They need not be friends, so the news for friends would not reach all of them.
    for (const int64_t member : members) {
        for (const int64_t other : members)
            if (other != member) agent.People.TellOne(agent.Accounts.Get(member), agent.Accounts.Get(other));
        agent.People.Announce(member);
    }
}

void RemoveMember(LobbyAgent& agent, int64_t accountId, LeaveReason reason) {
    const Group* group = agent.People.GroupOf(accountId);
    if (!group) return;
    const std::vector<int64_t> members = group->Members;
    // He who waits for his group must not go into a match alone.
    agent.Matches.Cancel(members);
    // The next boss may have wished for another mode before he joined.
    if (members.front() == accountId)
        agent.People.WishesOf[members.at(1)].GameMode = agent.People.GroupStatusOf(accountId).BossGameMode;
    std::erase_if(agent.People.Groups, [&](Group& changed) {
        return std::erase(changed.Members, accountId) > 0 && changed.Members.size() < 2;
    });

    ToClient::LeaveGroupNotification notice;
    notice.UserName = agent.Accounts.Get(accountId).FullName();
    notice.Reason = reason;
    const int64_t boss = members.front();
    const bool isKick = reason == LeaveReason::Kick;
    if (isKick) TellOfKick(agent, accountId, boss);
    for (const int64_t member : members)
        if (member != accountId && !(isKick && member == boss)) agent.Clients.Notify(member, Share(notice));
    TellMembers(agent, members);
}

InvitationResult Invite(LobbyAgent& agent, const Account& account, const Account* invitee) {
    Community& people = agent.People;
    const Group* group = people.GroupOf(account.Id);
    if (!invitee || !Contains(account.Friends, invitee->Id) || (group && group->Members.front() != account.Id))
        return InvitationResult::InternalError;
    if (!people.IsOnline(invitee->Id) || Contains(invitee->Ignored, account.Id))
        return InvitationResult::InviteeOffline;
    if (people.GroupOf(invitee->Id) || agent.Matches.IsBusy(invitee->Id)) return InvitationResult::InviteeIsInMatch;

    const auto isOfPair = [&](const GroupInvitation& open) {
        return std::minmax(open.From, open.To) == std::minmax(account.Id, invitee->Id);
    };
    if (std::ranges::any_of(people.Invitations, isOfPair) ||
        people.Limits.IsReached(Deed::DeclineGroup, invitee->Id, account.Id))
        return InvitationResult::InvitationLimitReached;
    const auto open = std::ranges::count(people.Invitations, account.Id, &GroupInvitation::From);
    if ((group ? group->Members.size() : 1) + size_t(open) >= Community::MaxGroupMembers)
        return InvitationResult::GroupIsFull;
    // Who withdraws and repeats it could fill the friend's screen.
    if (!people.Limits.Take(Deed::InviteToGroup, account.Id, invitee->Id))
        return InvitationResult::InvitationLimitReached;

    people.Invitations.push_back({account.Id, invitee->Id, Clock::Steady() + invitationSeconds});
    ToClient::GroupInviteNotification notice;
    notice.User = people.UserDataOf(account, *invitee);
    agent.Clients.Notify(invitee->Id, Share(notice));
    return InvitationResult::Success;
}

/// Checks all again, since a minute may have passed.
ToClient::HandleInvitationRespose::ResultType Join(LobbyAgent& agent, int64_t accountId, int64_t inviter) {
    using enum ToClient::HandleInvitationRespose::ResultType;
    Community& people = agent.People;
    const Group* group = people.GroupOf(inviter);
    const std::vector<int64_t> members = group ? group->Members : std::vector{inviter};
    if (!people.IsOnline(inviter) || members.front() != inviter || people.GroupOf(accountId)) return InvitationExpired;
    if (members.size() >= Community::MaxGroupMembers) return GroupIsFull;
    const auto isInMatch = [&](int64_t player) { return agent.Matches.IsPlaying(player); };
    if (isInMatch(accountId) || std::ranges::any_of(members, isInMatch)) return CanNotJoinDuringMatch;

    agent.Matches.Cancel(members);
    agent.Matches.Cancel({accountId});
    // Before they are in a group: their clients would take these notices for the end of it.
    EndInvitations(agent, [&](const GroupInvitation& other) {
        return other.To == accountId || other.To == inviter || other.From == accountId;
    });
    if (!group) people.Groups.push_back({NewGuid(), members});
    for (Group& joined : people.Groups)
        if (joined.Members.front() == inviter) joined.Members.push_back(accountId);
    return Success;
}

}  // namespace

void AnswerGroupInvitation(LobbyAgent& agent, Session& session, const FromClient::InvitationAcceptDecline& answer) {
    using Response = ToClient::HandleInvitationRespose;
    const int64_t accountId = *session.AccountId;
    const Account* inviter = agent.People.Find(answer.Playername);
    const auto isAnswered = [&](const GroupInvitation& open) {
        return inviter && open.From == inviter->Id && open.To == accountId;
    };
    const bool isOpen = !TakeInvitations(agent, isAnswered).empty();
    if (!answer.Accept) {
        if (!isOpen) return;
        agent.People.Limits.Take(Deed::DeclineGroup, accountId, inviter->Id);
        return TellInviter(agent, inviter->Id, accountId, InvitationResult::Rejected);
    }

    Response response;
    response.InvitationType = Common::InvitationType::Group;
    response.Result = isOpen ? Join(agent, accountId, inviter->Id) : Response::ResultType::InvitationExpired;
    const bool hasJoined = response.Result == Response::ResultType::Success;
    if (isOpen)
        TellInviter(agent, inviter->Id, accountId, hasJoined ? InvitationResult::Accepted : InvitationResult::Rejected);
    if (hasJoined) TellMembers(agent, agent.People.GroupOf(accountId)->Members);
    if (inviter) {
        response.User = agent.People.UserDataOf(*inviter, agent.AccountOf(session));
    } else {
        response.User.emplace().Username = answer.Playername;
    }
    // The last one: it takes the client to the choice of tanks.
    agent.Clients.Send(session, response);
}

void EndOldInvitations(LobbyAgent& agent) {
    EndInvitations(agent, [](const GroupInvitation& open) { return open.End <= Clock::Steady(); });
}

void LeaveGroups(LobbyAgent& agent, int64_t accountId) {
    RemoveMember(agent, accountId, LeaveReason::Leave);
    // The others' clients drop them when they hear that he is offline.
    TakeInvitations(agent, [&](const GroupInvitation& open) { return open.From == accountId || open.To == accountId; });
}

void AnswerGroupRequests(LobbyAgent& agent) {
    agent.On<FromClient::InviteToGroupRequest>([&agent](Session& session, const auto& request) {
        auto response = With(&ToClient::InviteToGroupResponse::Username, request.FullUserName);
        response.Result = Invite(agent, agent.AccountOf(session), agent.People.Find(request.FullUserName));
        agent.Clients.Send(session, response);
    });
    agent.On<FromClient::KickFromGroup>([&agent](Session& session, const auto& request) {
        const Account* other = agent.People.Find(request.Membername);
        const int64_t accountId = *session.AccountId;
        if (!other || other->Id == accountId) return;
        const auto isWithdrawn = [&](const GroupInvitation& open) {
            return open.From == accountId && open.To == other->Id;
        };
        if (!TakeInvitations(agent, isWithdrawn).empty()) return TellOfKick(agent, other->Id, accountId);
        const Group* group = agent.People.GroupOf(other->Id);
        if (group && group->Members.front() == accountId) RemoveMember(agent, other->Id, LeaveReason::Kick);
    });
    agent.On<FromClient::LeaveGroup>(
        [&agent](Session& session, const auto&) { RemoveMember(agent, *session.AccountId, LeaveReason::Leave); });

    agent.On<FromClient::ChangeDesiredGameMode>([&agent](Session& session, const auto& request) {
        if (!IsForGroups(request.SelectedGameMode)) return;
        agent.People.WishesOf[*session.AccountId].GameMode = request.SelectedGameMode;
        agent.People.Announce(*session.AccountId);
        const Group* group = agent.People.GroupOf(*session.AccountId);
        if (group && group->Members.front() == session.AccountId) agent.People.TellGroupOf(*session.AccountId);
    });
    agent.On<FromClient::ChangeGroupTankSelection>([&agent](Session& session, const auto& request) {
        const std::string tankId = request.SelectedTankId.value_or("");
        if (!tankId.empty() && !agent.Records.FindTank(tankId)) return;
        agent.People.WishesOf[*session.AccountId].TankId = tankId;
        agent.People.Announce(*session.AccountId);
    });
    agent.On<FromClient::TeamSelectionStatus>([&agent](Session& session, const auto& request) {
        agent.People.WishesOf[*session.AccountId].IsChoosingTeam = request.IsInTeamSelection;
        agent.People.Announce(*session.AccountId);
    });
}

}  // namespace Vornholt::Dev
