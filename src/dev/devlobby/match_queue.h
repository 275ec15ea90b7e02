#pragma once

#include <functional>
#include <limits>
#include <map>
#include <set>
#include <vector>

#include "dev/devlobby/limits.h"
#include "dev/devlobby/protocols.h"
#include "protocol/lobby/match_making.h"

namespace Vornholt::Dev {

struct DevLobbySettings;

/// A request for a match that has passed the checks.
struct Ticket {
    int64_t AccountId = 0;
    FromClient::RequestMatch Request;
    /// From where it has come. Empty after a restart of the lobby.
    std::string ClientAddress;
    /// Players with the same group, `GroupSize` of them, go into the match together and into one team.
    Net::Guid GroupId;
    size_t GroupSize = 1;
    Common::Team Team = Common::Team::Team01;

    Common::GameMode GameMode() const { return Request.SelectedGameMode; }
    bool IsWith(const Ticket& other) const { return GroupSize > 1 && GroupId == other.GroupId; }
};

enum class WaitsFor {
    /// Others of the group have not asked yet.
    Group,
    /// More players. A match that needs no more of them begins after a short pause all the same.
    Players,
    GameServer,
    /// Who comes out of the last match, so that friends who share a game server play together.
    ReturningPlayers
};

struct Wait {
    WaitsFor For = WaitsFor::Group;
    /// When it is over if nobody else comes, and at the latest. Infinite while nobody knows.
    double End = std::numeric_limits<double>::infinity(), LatestEnd = End;
};

/// Players who go into a match together: a group, or a single one.
struct Party {
    /// Never empty.
    std::vector<Ticket> Tickets;
    Dev::Wait Wait;
    /// When the last of them has asked.
    double AskedAt = 0;
    /// Since when they wait for nothing but more players. The time without a game server does not count: else they
    /// would go at once when there is one, without the friend who asks a second later.
    double WaitsForPlayersSince = 0;
    /// The lower ones have their turn first.
    int32_t Rank = 0;
    /// The players have not been told yet what they wait for.
    bool IsNews = true;

    Common::GameMode GameMode() const { return Tickets.front().GameMode(); }
    bool IsComplete() const { return Tickets.size() == Tickets.front().GroupSize; }
};

/// Those who wait for a match, and the rules of the wait: who goes together, whose turn it is, and how long it takes.
/// It knows neither clients nor game servers. All times are on the steady clock.
class MatchQueue {
public:
    explicit MatchQueue(const DevLobbySettings& settings) : settings_(settings) {}

    /// The ticket joins those of its group.
    void Add(const Ticket& ticket, double now);
    /// The others of his group wait for him again.
    void Remove(int64_t accountId);
    /// Null for a player who is not in the queue.
    const Party* Find(int64_t accountId) const;
    /// Those of the ticket's group who have asked already. Null when there are none.
    const Party* FindGroupOf(const Ticket& ticket) const;

    /// Players who begin a match together, dealt to the teams.
    struct LineUp {
        std::vector<Ticket> Players;
        bool NeedsServer = false;
    };
    /// Decides what each party waits for now. Those who need not wait any longer leave the queue. `isIdle` tells of an
    /// account whether its player is there, and in no match.
    std::vector<LineUp> TakeDue(double now, size_t freeServers, const std::function<bool(int64_t)>& isIdle);
    /// The parties whose players have to be told what they wait for.
    std::vector<Party> TakeNews();
    bool IsServerWanted() const;

    /// He has come out of a match, and may ask for the next one.
    void ExpectBack(int64_t accountId, double now);
    /// He has kept a game server for nothing. For a while he waits behind all others, and the players of his address
    /// before him: anybody can have many accounts. False when that was known already.
    bool NoteMissed(const Ticket& ticket, double now);

private:
    /// All who would go into a match with the first of these parties, whose turn it is.
    std::vector<Party*> PartiesWith(Party& first, std::vector<Party*> others) const;
    /// Takes a game server for them, if they need one.
    Wait WaitOf(const std::vector<Party*>& together, double now, size_t& freeServers,
                const std::function<bool(int64_t)>& isIdle) const;
    Wait WaitForPlayers(const std::vector<Party*>& together) const;
    /// Whether their match has no room for more people, or needs none.
    bool IsFull(const std::vector<Party*>& together) const;
    bool NeedsServer(const Party& party) const;
    bool AreOthersExpected(double now, const std::function<bool(int64_t)>& isIdle) const;
    bool HasMissed(const ActivityLimits::Doer& who, double now) const;
    int32_t RankOf(const Party& party, double now) const;

    const DevLobbySettings& settings_;
    /// By rank, and then the oldest first.
    std::vector<Party> parties_;
    /// Accounts and addresses, and until when it counts.
    std::map<ActivityLimits::Doer, double> missedUntil_;
    /// Who has come out of a match and not set out again, and until when the next one waits for him.
    std::set<int64_t> returning_;
    double returningUntil_ = 0;
};

}  // namespace Vornholt::Dev
