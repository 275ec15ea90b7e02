#pragma once

#include <set>

#include "dev/devlobby/limits.h"
#include "dev/devlobby/protocols.h"
#include "engine/core/time.h"
#include "protocol/lobby/group.h"

namespace Vornholt::Dev {

struct Account;
class AccountStore;
class MatchMaker;
class Sessions;

/// Players who go into their matches side by side.
struct Group {
    Net::Guid Id;
    /// The first one leads it. At least two.
    std::vector<int64_t> Members;
};

struct GroupInvitation {
    int64_t From = 0, To = 0;
    /// On the steady clock.
    double End = 0;
};

/// What players know of each other, and how they hear of changes. Each has his own view of another one, and never gets
/// one of himself: he would stand twice in his lists.
class Community {
public:
    static constexpr size_t MaxGroupMembers = 3;

    Community(const AccountStore& accounts, Sessions& clients, MatchMaker& matches);

    /// By the full name; null when nobody has it.
    const Account* Find(const std::optional<std::string>& fullName) const;
    bool IsOnline(int64_t accountId) const;
    /// Whether the viewer's client keeps a record of the player.
    bool Knows(const Account& viewer, const Account& player) const;

    ToClient::UserData UserDataOf(const Account& player, const Account& viewer) const;
    ToClient::PlayerSocialData SocialDataOf(const Account& viewer) const;
    ToClient::GroupStatus GroupStatusOf(int64_t accountId) const;

    /// Sends the viewer the player's record.
    void TellOne(const Account& viewer, const Account& player, const std::string& oldName = "");
    /// Sends each of the two the other's record.
    void Introduce(int64_t oneId, int64_t otherId);
    /// Sends the player's record to all who know him, with his old name if he has a new one.
    void TellOthers(const Account& player, const std::string& oldName = "");
    /// Sends the members what their group is now.
    void TellGroupOf(int64_t accountId);
    /// The next `SendNews` tells all who know him what has changed of him.
    void Announce(int64_t accountId) { changed_.insert(accountId); }
    /// At the end of each step, or sooner where the order counts.
    void SendNews();

    ActivityLimits Limits;
    /// The time of the newest line of chat. Clients sort by it, so none is earlier, even when the clock is set back.
    Engine::DateTime LastLineTime;

    // Lasts as long as the login.

    struct Wishes {
        /// One that groups play.
        Common::GameMode GameMode = Common::GameMode::Coop;
        std::string TankId;
        bool IsChoosingTeam = false;
    };
    std::map<int64_t, Wishes> WishesOf;
    std::vector<Group> Groups;
    std::vector<GroupInvitation> Invitations;

    /// Null for a player without group.
    const Group* GroupOf(int64_t accountId) const;

private:
    Wishes CurrentWishesOf(int64_t accountId) const;

    const AccountStore& accounts_;
    Sessions& clients_;
    MatchMaker& matches_;
    std::set<int64_t> changed_;
};

bool Contains(const std::vector<int64_t>& accountIds, int64_t accountId);

}  // namespace Vornholt::Dev
