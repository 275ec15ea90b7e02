/*
 * Works out what one player may see of another and sends it to the clients that are ready. A
 * record is built for a pair of viewer and player, from the accounts, the groups, the wishes and
 * the match maker, so two viewers can get different records of one player. `Announce` just
 * collects ids, and `SendNews` later passes them through `TellOthers`, `Knows` and `TellOne`.
 */
#include "dev/devlobby/community.h"

#include <algorithm>

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/match_maker.h"

namespace Vornholt::Dev {

using Common::GameMode;

bool Contains(const std::vector<int64_t>& accountIds, int64_t accountId) {
    return std::ranges::find(accountIds, accountId) != accountIds.end();
}

Community::Community(const AccountStore& accounts, Sessions& clients, MatchMaker& matches)
    : accounts_(accounts), clients_(clients), matches_(matches) {}

// Goes through the accounts one by one. The result points into the account store, so it must not
// be kept past the removal of that account.
const Account* Community::Find(const std::optional<std::string>& fullName) const {
    for (const auto& [id, account] : accounts_.All())
        if (account.FullName() == fullName) return &account;
    return nullptr;
}

bool Community::IsOnline(int64_t accountId) const {
    const Session* session = clients_.Find(accountId);
    return session && session->IsReady;
}

bool Community::Knows(const Account& viewer, const Account& player) const {
    // A player's group lists him too, so without this line the last test below would make him
    // known to himself.
    if (viewer.Id == player.Id) return false;
    const Group* group = GroupOf(viewer.Id);
    // A friend request counts from both sides, but ignoring counts from one: if 7 ignores 9, that
    // alone makes 9 known to 7, not 7 to 9.
    return Contains(viewer.Friends, player.Id) || Contains(viewer.FriendRequests, player.Id) ||
           Contains(player.FriendRequests, viewer.Id) || Contains(viewer.Ignored, player.Id) ||
           (group && Contains(group->Members, player.Id));
}

ToClient::UserData Community::UserDataOf(const Account& player, const Account& viewer) const {
    const Group* group = GroupOf(player.Id);
    const Wishes wishes = CurrentWishesOf(player.Id);
    ToClient::UserData data;
    data.Username = player.FullName();
    if (group) data.ActiveGroupId = group->Id;
    data.IsGroupBoss = group && group->Members.front() == player.Id;
    const bool isOnline = IsOnline(player.Id);
    data.OnlineStatus = isOnline ? Common::UserOnlineStatus::Online : Common::UserOnlineStatus::Offline;
    // A request lies with the account that was asked. When 7 has asked 9, 9 holds the id 7, so 7
    // sees 9 as invitee and 9 sees 7 as inviter.
    data.IsFriendInvitee = Contains(player.FriendRequests, viewer.Id);
    data.IsFriendInviter = Contains(viewer.FriendRequests, player.Id);
    data.IsFriend = Contains(viewer.Friends, player.Id);
    // Whoever is offline is shown as not busy, even while the match maker still has him.
    data.IsInQueueOrMatch = isOnline && matches_.IsBusy(player.Id);
    data.ActiveTankId = wishes.TankId;
    data.IsReadyForMatch = matches_.HasAsked(player.Id);
    data.IsIgnored = Contains(viewer.Ignored, player.Id);
    data.IsInGroupSelectionProcess = wishes.IsChoosingTeam;
    data.ProfileLevel = player.Profile.Level;
    data.CountryCode = player.Country;
    data.ActiveGameMode = wishes.GameMode;
    return data;
}

ToClient::PlayerSocialData Community::SocialDataOf(const Account& viewer) const {
    ToClient::PlayerSocialData data;
    data.CanManageFriends = data.CanChangeName = true;
    for (const auto& [id, player] : accounts_.All())
        if (Knows(viewer, player)) data.KnownPlayers.push_back(UserDataOf(player, viewer));
    // Without one the client would leave its group.
    data.GroupStatus = Share(GroupStatusOf(viewer.Id));
    return data;
}

ToClient::GroupStatus Community::GroupStatusOf(int64_t accountId) const {
    ToClient::GroupStatus status;
    status.MaxNumMembersPerGroup = int32_t(MaxGroupMembers);
    status.BossGameMode = GameMode::None;
    const Group* group = GroupOf(accountId);
    // A player without group still gets a status, with the size limit and no game mode, and it
    // tells his client that he is in none.
    if (!group) return status;
    status.GroupId = group->Id;
    status.BossGameMode = CurrentWishesOf(group->Members.front()).GameMode;
    // Keeps the order of the members, so the first name is the leader's.
    for (const int64_t member : group->Members) status.GroupMembers.push_back(accounts_.Get(member).FullName());
    status.Bossname = status.GroupMembers.front();
    // The client takes it for the player's own mark.
    status.IsReadyForGroupMatch = matches_.HasAsked(accountId);
    return status;
}

void Community::Introduce(int64_t oneId, int64_t otherId) {
    const Account &one = accounts_.Get(oneId), &other = accounts_.Get(otherId);
    TellOne(one, other);
    TellOne(other, one);
}

void Community::TellOthers(const Account& player, const std::string& oldName) {
    for (const int64_t viewerId : clients_.Ready())
        if (const Account& viewer = accounts_.Get(viewerId); Knows(viewer, player)) TellOne(viewer, player, oldName);
}

// Each member gets a status of his own, because the ready mark in it differs from one to the next.
void Community::TellGroupOf(int64_t accountId) {
    if (const Group* group = GroupOf(accountId))
        for (const int64_t member : group->Members) clients_.Notify(member, Share(GroupStatusOf(member)));
}

void Community::SendNews() {
    // The set is emptied before anything is sent, so an id announced meanwhile waits for the next
    // call. An id announced twice goes out once, and one whose account is gone is skipped.
    for (const int64_t accountId : std::exchange(changed_, {}))
        if (accounts_.All().contains(accountId)) TellOthers(accounts_.Get(accountId));
}

void Community::TellOne(const Account& viewer, const Account& player, const std::string& oldName) {
    // Whoever is not ready yet will get all that he knows at once.
    if (!IsOnline(viewer.Id)) return;
    ToClient::UserDataUpdate update;
    if (!oldName.empty()) update.OldUsername = oldName;
    update.User = UserDataOf(player, viewer);
    clients_.Notify(viewer.Id, Share(update));
}

// Takes the first group that lists the player, so he must be in one at most. The pointer leads
// into `Groups` and is void once that vector grows or shrinks.
const Group* Community::GroupOf(int64_t accountId) const {
    const auto found =
        std::ranges::find_if(Groups, [&](const Group& group) { return Contains(group.Members, accountId); });
    return found == Groups.end() ? nullptr : &*found;
}

// Looks without adding an entry; a player who has set nothing gets the defaults, such as `Coop`.
Community::Wishes Community::CurrentWishesOf(int64_t accountId) const {
    const auto found = WishesOf.find(accountId);
    return found == WishesOf.end() ? Wishes() : found->second;
}

}  // namespace Vornholt::Dev
