#pragma once

#include <list>
#include <map>
#include <set>

#include "dev/devlobby/community.h"
#include "dev/devlobby/match_setup.h"
#include "dev/devlobby/sessions.h"
#include "engine/core/log_throttle.h"
#include "engine/core/time.h"

namespace Vornholt::Dev {

/// Takes a player from his request through a match to its result. Towards game servers it is the lobby core.
class MatchMaker {
public:
    /// Throws when the core's port cannot be opened.
    MatchMaker(const DevLobbySettings& settings, const Catalogue& catalogue, AccountStore& accounts,
               Sessions& sessions);

    int32_t CorePort() const { return core_.LocalEndPoint().Port; }
    size_t RegisteredGameServers() const { return servers_.size(); }
    /// Hears the game servers, gives up on those that are overdue, and begins the matches that can begin.
    void Step();

    /// With an account whose `IsBusy` or `HasAsked` may have changed, before the players concerned are answered.
    Engine::Event<int64_t> OnChanged;

    // What the client of an account asks for and tells.
    /// With the player's group, its match begins when the last member has asked. False when it was refused.
    bool Request(int64_t accountId, const FromClient::RequestMatch& request, const Group* group = nullptr);
    /// The others of his group wait for him again.
    void Abort(int64_t accountId);
    /// Ends what these players have asked for, unless their match runs.
    void Cancel(const std::vector<int64_t>& accountIds);
    void Reconnect(int64_t accountId);
    void TakeLocalResult(int64_t accountId, const FromServer::MatchResult& result);
    /// A client pings when it is sent to a game server, and again and again on its main screen. There the player's
    /// match is offered to him, if it still runs.
    void NotePing(int64_t accountId);
    /// A request ends with the login; matches go on.
    void NoteLoggedOut(int64_t accountId);

    /// True also while the match is being set up, and after a lost link.
    bool IsInMatch(int64_t accountId) { return PlaceOf(accountId).Match != nullptr; }
    /// Not when he has left a local match that is only kept for its result.
    bool IsPlaying(int64_t accountId);
    /// In the queue, with all whom he waits for, or in a match.
    bool IsBusy(int64_t accountId);
    /// Whether he is ready for his next match, or still in the last one.
    bool HasAsked(int64_t accountId);
    /// Whether a game server runs a match that the player can go back to; not while nobody knows what has become of it.
    bool HasRunningMatch(int64_t accountId);

private:
    using Status = ToClient::MatchMakeResponse::MMStatus;

    struct GameServer {
        /// For players; without an address it is where they have found the lobby. No port until it has registered.
        Net::EndPoint Address;
        std::string Instance;
        bool IsFree = false;
    };
    using Core = Net::GenericServer<GameServer>;

    /// What a party lacks when its time has come.
    enum class WaitsFor { Nothing, Server, ReturningPlayers };

    /// Players who go into a match together: a group, or a single one. Never empty in the queue.
    using Party = std::vector<Ticket>;

    /// All who go into the next match of a party's mode, with their teams, and when it begins, on the steady clock.
    struct LineUp {
        std::vector<Ticket> Players;
        double Begin = 0;
    };

    /// A person's place in a match.
    struct Seat {
        ToServer::BeginMatch::PlayerEntry Entry;
        /// What has brought him here.
        Ticket Request;
        /// When the client was last sent into the match, on the steady clock.
        double SentAt = 0;
        bool ReconnectOffered = false;

        int64_t AccountId() const { return *Entry.AccountId; }
    };

    struct Match {
        /// A running number, by which the players' clients know it.
        int64_t Id = 0;
        std::shared_ptr<ToServer::BeginMatch> Setup;
        /// The seats of those who still belong to the match.
        std::vector<Seat> Seats;
        /// Of those who have gone on while its server was away. A result that comes late still counts for them.
        std::vector<Seat> FormerSeats;
        /// None for a local match.
        std::optional<Net::EndPoint> Server;
        bool IsRunning = false;
        /// Its game server has stayed away so long that the players were let go.
        bool IsLost = false;
        /// On the steady clock.
        double BegunAt = Engine::Clock::Steady();
        /// While its server has not set it up, or its server or its only player has no link: when it is given up, on
        /// the steady clock.
        std::optional<double> Deadline;
        /// Since when the players can come, until a client has answered that its player does. On the steady clock.
        std::optional<double> UnansweredSince;

        bool HasLostServer() const { return Server && IsRunning && Deadline; }
    };

    /// A player's match and his seat in it; both null for a player without match.
    struct Place {
        MatchMaker::Match* Match = nullptr;
        MatchMaker::Seat* Seat = nullptr;
    };

    // Players: match_maker.cpp
    std::optional<Status> RefusalOf(const Ticket& ticket) const;
    Place PlaceOf(int64_t accountId);
    void Leave(int64_t accountId);
    void LeaveQueue(int64_t accountId);
    /// Joins it to the requests of its group.
    void Enqueue(const Ticket& ticket);
    /// Empty for a player who is not in the queue.
    Party PartyOf(int64_t accountId) const;
    /// His and those of his group, also while their match is being set up.
    Party OpenRequestsWith(int64_t accountId);
    /// Tells the player and his group what they wait for.
    void TellParty(int64_t accountId);
    /// The lower ones come first. Who did not come to his last match has held a game server for nothing, so he waits
    /// behind all others, and the players of his address before him: anybody can have many accounts.
    int32_t RankOf(const Party& party) const;
    bool HasMissed(const ActivityLimits::Doer& who) const;
    bool NeedsServer(const Party& party) const;
    void BeginDueMatches();
    bool IsServerWanted() const;
    /// Without those who are in another one.
    LineUp LineUpWith(const Party& first, const std::map<int64_t, WaitsFor>& others) const;
    /// Whether these would go into a match that is not full without those who come out of the last one.
    bool LeaveOthersBehind(const std::vector<Ticket>& players);
    void Begin(const std::vector<Ticket>& players, const Core::Client& server);
    void SendInto(const Match& match, Seat& seat);
    ToClient::MatchMakeResponse Response(Status status, Common::GameMode mode) const;
    ToClient::MatchMakeResponse Response(Status status, const Match& match, const Seat& seat) const;
    void Answer(int64_t accountId, ToClient::MatchMakeResponse response);
    /// Books the match for its players and forgets it. For a player without result it counts as aborted.
    void Finish(Match& match, std::span<const FromServer::PlayerResult> results);
    void ExpectBack(const Match& match);
    void BookFor(const Seat& seat, const Match& match, const FromServer::PlayerResult& result);
    void WithdrawOffer(Seat& seat);
    /// Without a word to anybody.
    void Drop(const Match& match);

    // In the database: kept_matches.cpp
    /// To be called after each change that must outlast the process.
    void Keep(const Match& match);
    /// A local match goes on without its link to the lobby, and its result comes after the next login. The player's
    /// machine may have slept for a night meanwhile.
    static constexpr double longestAbsenceSeconds = 24 * 3600;
    /// The matches that an earlier process has left.
    void TakeUpMatches();
    Match Restored(int64_t id, const std::string& data) const;

    // Game servers: lobby_core.cpp
    void OpenCore();
    void Register(const Core::Client& server, const FromServer::RegisterGameServer& message);
    void OnLauncherReady(const Core::Client& server);
    void OnMatchReady(const Core::Client& server);
    void OnMatchResult(const Core::Client& server, const FromServer::MatchResult& result);
    /// Ends its match, if it still has one. It will say when it is free.
    void Reset(const Core::Client& server);
    void Forget(const Core::Client& server);
    Match* MatchAt(const Net::EndPoint& server);
    void GiveUp(Match& match);
    /// Its game server stays away. The match counts as aborted for its players until a result comes all the same.
    void LetPlayersGo(Match& match);
    /// Its game server is there again, and so are the players who have not asked for another match meanwhile.
    void TakePlayersBack(Match& match);
    void GiveUpOverdueMatches();
    /// Those to which nobody is on his way, while others wait for a game server.
    void EndDesertedMatches();
    /// He has kept a game server for nothing.
    void NoteMissed(int64_t accountId);

    const DevLobbySettings& settings_;
    const Catalogue& catalogue_;
    AccountStore& accounts_;
    Sessions& sessions_;

    /// By rank, and then the oldest first.
    std::vector<Party> queue_;
    /// The accounts that have not come to a match, and their addresses. On the steady clock.
    std::map<ActivityLimits::Doer, double> missedUntil_;
    /// From where each account has asked for its last match.
    std::map<int64_t, std::string> addresses_;
    std::list<Match> matches_;
    /// By account. They know it.
    std::map<int64_t, WaitsFor> waitsFor_;
    /// Who has come out of a match when no other game server was free, and until when the next one waits for him. On
    /// the steady clock.
    std::set<int64_t> returning_;
    double returningUntil_ = 0;
    Engine::LogThrottle serverWarnings_;

    Core core_;
    Net::ActionSwitch<Net::Message, const Core::Client> coreActions_;
    /// The game servers that have registered.
    std::vector<Core::Client> servers_;
    /// The same again is no news, and is not logged.
    std::string lastRefusal_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Dev
