#pragma once

#include <list>

#include "dev/devlobby/community.h"
#include "dev/devlobby/game_servers.h"
#include "dev/devlobby/match_queue.h"
#include "dev/devlobby/open_match.h"
#include "dev/devlobby/sessions.h"
#include "engine/core/log_throttle.h"

namespace Vornholt::Dev {

struct Catalogue;

/// Takes a player from his request through a match to its result: from the queue, which knows when and with whom he
/// goes, to a seat in an open match. This class tells both of what clients and game servers do, and those of what
/// becomes of it.
class MatchMaker {
public:
    /// Throws when the core's port cannot be opened.
    MatchMaker(const DevLobbySettings& settings, const Catalogue& catalogue, AccountStore& accounts,
               Sessions& sessions);

    int32_t CorePort() const { return servers_.Port(); }
    size_t RegisteredGameServers() const { return servers_.Count(); }
    /// Hears the game servers, gives up what is overdue, and begins the matches that can begin.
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

    /// A player's match and his seat in it; both null for a player without match.
    struct Place {
        OpenMatch* Match = nullptr;
        Dev::Seat* Seat = nullptr;
    };
    Place PlaceOf(int64_t accountId);
    OpenMatch* MatchAt(const Net::EndPoint& server);

    // From a request to its match: match_maker.cpp
    std::optional<Status> RefusalOf(const Ticket& ticket) const;
    /// The mode of the match that he waits for, also while it is being set up.
    std::optional<Common::GameMode> AwaitedMode(int64_t accountId);
    /// Takes him out of the queue and of his match. The others of his group wait for him again, unless theirs runs.
    void Leave(int64_t accountId);
    /// Whether its result may be on the way while its game server cannot be heard.
    bool MayBeOver(const OpenMatch& match) const;
    void BeginDueMatches();
    void Begin(const MatchQueue::LineUp& lineUp);
    void SendInto(const OpenMatch& match, Seat& seat);
    /// Tells the players in the queue what they wait for, when that has changed.
    void TellNews();
    ToClient::MatchMakeResponse Response(Status status, Common::GameMode mode) const;
    ToClient::MatchMakeResponse Response(const Party& party) const;
    ToClient::MatchMakeResponse Response(Status status, const OpenMatch& match, const Seat& seat) const;
    void Answer(int64_t accountId, ToClient::MatchMakeResponse response);

    // From there to its result: match_course.cpp
    /// Those that an earlier process has left.
    void TakeUpMatches();
    void HearGameServers();
    void OnServerRegistered(const GameServer& server, const Net::EndPoint& formerAddress);
    void OnServerLost(const GameServer& server);
    void OnLauncherReady(GameServer& server);
    void OnMatchReady(GameServer& server);
    void OnMatchResult(GameServer& server, const FromServer::MatchResult& result);
    void EndOverdueStates();
    /// Its game server stays away. The match counts as aborted for its players until a result comes all the same.
    void LetPlayersGo(OpenMatch& match);
    /// Its game server is there again, and so are the players who have not asked for another match meanwhile.
    void TakePlayersBack(OpenMatch& match);
    /// Those to which nobody is on his way, while others wait for a game server.
    void EndDesertedMatches();
    void NoteMissed(const Seat& seat);
    /// Its game server has not got it going, or has begun anew.
    void GiveUp(OpenMatch& match);
    /// Those of a match that is not set up yet may ask for another one.
    void RefusePlayers(OpenMatch& match);
    /// Books the match for its players and forgets it. For a player without result it counts as aborted.
    void Finish(OpenMatch& match, const FromServer::MatchResult& result);
    void BookFor(const Seat& seat, const OpenMatch& match, const FromServer::MatchResult& result);
    void WithdrawOffer(Seat& seat);
    /// To be called after each change that must outlast the process.
    void Keep(const OpenMatch& match);
    /// Without a word to anybody.
    void Drop(const OpenMatch& match);

    const DevLobbySettings& settings_;
    const Catalogue& catalogue_;
    AccountStore& accounts_;
    Sessions& sessions_;
    GameServers servers_;
    MatchQueue queue_;
    std::list<OpenMatch> matches_;
    Engine::LogThrottle serverWarnings_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Dev
