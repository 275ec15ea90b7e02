#include "dev/devlobby/account_store.h"
#include "dev/devlobby/lobby_agent.h"

namespace Vornholt::Dev {

namespace {

using FriendResult = ToClient::InviteToFriendsListResponseResult;

constexpr size_t mostFriends = 100, mostIgnored = 100;
/// How many requests a player can leave open.
constexpr int64_t mostRequests = 20;
/// How many can wait for one player's answer.
constexpr size_t mostRequestsToOne = 100;

void MakeFriends(LobbyAgent& agent, int64_t oneId, int64_t otherId) {
    for (const auto& [id, friendId] : {std::pair(oneId, otherId), std::pair(otherId, oneId)}) {
        Account& account = agent.Accounts.Edit(id);
        std::erase(account.FriendRequests, friendId);
        account.Friends.push_back(friendId);
    }
}

bool HasRoom(const Account& one, const Account& other) {
    return one.Friends.size() < mostFriends && other.Friends.size() < mostFriends;
}

FriendResult AskToBeFriends(LobbyAgent& agent, const Account& account, const Account* other) {
    if (!other || other->Id == account.Id) return FriendResult::InvitationFailed;
    if (Contains(account.Friends, other->Id) || Contains(other->FriendRequests, account.Id))
        return FriendResult::Success;
    if (Contains(other->Ignored, account.Id)) return FriendResult::Blacklisted;
    if (!HasRoom(account, *other)) return FriendResult::InvitationLimitReached;
    if (Contains(account.FriendRequests, other->Id)) {
        MakeFriends(agent, account.Id, other->Id);
        agent.People.Announce(account.Id);
        return FriendResult::Success;
    }
    const auto hasAsked = [&](const auto& entry) { return Contains(entry.second.FriendRequests, account.Id); };
    if (std::ranges::count_if(agent.Accounts.All(), hasAsked) >= mostRequests ||
        agent.People.Limits.IsReached(Deed::DeclineFriend, other->Id, account.Id) ||
        !agent.People.Limits.Take(Deed::AskFriend, account.Id, other->Id))
        return FriendResult::InvitationLimitReached;
    std::vector<int64_t>& requests = agent.Accounts.Edit(other->Id).FriendRequests;
    requests.push_back(account.Id);
    agent.People.TellOne(*other, account);
    if (requests.size() > mostRequestsToOne) {
        const int64_t oldest = requests.front();
        requests.erase(requests.begin());
        agent.People.Introduce(oldest, other->Id);
    }
    agent.Clients.Notify(other->Id, Share(With(&ToClient::FriendInviteNotification::Username, account.FullName())));
    return FriendResult::Success;
}

void AnswerFriendRequest(LobbyAgent& agent, Session& session, const Account* other, bool accept) {
    const Account& account = agent.AccountOf(session);
    if (!other || !Contains(account.FriendRequests, other->Id)) return;
    if (!accept) {
        std::erase(agent.Accounts.Edit(account.Id).FriendRequests, other->Id);
        agent.People.Limits.Take(Deed::DeclineFriend, account.Id, other->Id);
    } else if (HasRoom(account, *other)) {
        MakeFriends(agent, account.Id, other->Id);
    } else {
        // The request stays: he can accept it when there is room.
        agent.Clients.Send(session,
                           With(&ToClient::InviteToFriendsListResponse::Result, FriendResult::InvitationLimitReached));
    }
    agent.People.Introduce(account.Id, other->Id);
}

void EndFriendship(LobbyAgent& agent, int64_t accountId, int64_t otherId) {
    std::erase(agent.Accounts.Edit(accountId).Friends, otherId);
    Account& other = agent.Accounts.Edit(otherId);
    std::erase(other.Friends, accountId);
    std::erase(other.FriendRequests, accountId);
    agent.People.Introduce(accountId, otherId);
}

void Ignore(LobbyAgent& agent, Session& session, const std::optional<std::string>& name, bool ignore) {
    const Account* other = agent.People.Find(name);
    if (!other || other->Id == session.AccountId) return;
    std::vector<int64_t>& ignored = agent.Edit(session).Ignored;
    std::erase(ignored, other->Id);
    if (ignore && ignored.size() < mostIgnored) ignored.push_back(other->Id);
    agent.People.TellOne(agent.AccountOf(session), *other);
}

}  // namespace

void AnswerFriendRequests(LobbyAgent& agent) {
    agent.On<FromClient::InviteToFriendsListRequest>(
        [&agent](Session& session, const auto& request) {
            const Account& account = agent.AccountOf(session);
            const Account* other = agent.People.Find(request.FullUserName);
            ToClient::InviteToFriendsListResponse response;
            response.Result = AskToBeFriends(agent, account, other);
            if (response.Result == FriendResult::Success)
                response.PlayerData = agent.People.UserDataOf(*other, account);
            agent.Clients.Send(session, response);
        },
        std::make_shared<ToClient::InviteToFriendsListResponse>());
    agent.On<FromClient::InvitationAcceptDecline>([&agent](Session& session, const auto& answer) {
        if (answer.InvitationType == Common::InvitationType::FriendList)
            AnswerFriendRequest(agent, session, agent.People.Find(answer.Playername), answer.Accept);
        else if (answer.InvitationType == Common::InvitationType::Group)
            AnswerGroupInvitation(agent, session, answer);
    });
    agent.On<FromClient::UninviteUserRequest>([&agent](Session& session, const auto& request) {
        const Account* other = agent.People.Find(request.Username);
        if (other &&
            (Contains(other->Friends, *session.AccountId) || Contains(other->FriendRequests, *session.AccountId)))
            EndFriendship(agent, *session.AccountId, other->Id);
    });
    agent.On<FromClient::IgnoreUser>(
        [&agent](Session& session, const auto& request) { Ignore(agent, session, request.Username, true); });
    agent.On<FromClient::UnignoreUser>(
        [&agent](Session& session, const auto& request) { Ignore(agent, session, request.Username, false); });
}

}  // namespace Vornholt::Dev
