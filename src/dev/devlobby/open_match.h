#pragma once

#include "dev/devlobby/match_queue.h"
#include "engine/core/time.h"
#include "net/transport/end_point.h"

namespace Vornholt::Dev {

/// How a match stands. On a game server:
///
///     SettingUp -> PlayersCalled -> Running <-> ServerAway -> GivenUp (-> Running, if the server comes back all the
///     same)
///
/// One that its server does not set up in time is given up, too, and so is one that all its players have left, as soon
/// as somebody else needs its server.
///
/// In a player's client: Running -> PlayerAway.
enum class MatchState {
    /// The game server has got it, and is not ready yet.
    SettingUp,
    /// The players were sent into it, and no client has answered yet that its player comes.
    PlayersCalled,
    Running,
    /// The game server has no link to the lobby.
    ServerAway,
    /// The players were let go, since it has stayed away so long, or have all gone on to something else. A result that
    /// comes late counts all the same.
    GivenUp,
    /// The player's link was lost or he has left. His client may still report the result.
    PlayerAway
};

/// A person's place in a match.
struct Seat {
    ToServer::BeginMatch::PlayerEntry Entry;
    /// What has brought him here.
    Dev::Ticket Ticket;
    /// When the client was last sent into the match, on the steady clock.
    double SentAt = 0;
    bool ReconnectOffered = false;

    int64_t AccountId() const { return *Entry.AccountId; }
};

/// A match from its set-up to its result.
struct OpenMatch {
    /// A running number, by which the players' clients know it.
    int64_t Id = 0;
    std::shared_ptr<ToServer::BeginMatch> Setup;
    /// None for a local match.
    std::optional<Net::EndPoint> Server;
    /// The seats of those who belong to the match.
    std::vector<Seat> Seats;
    /// Of those who have gone on while its game server was away. Only a result still counts for them.
    std::vector<Seat> FormerSeats;
    /// On the steady clock.
    double BegunAt = Engine::Clock::Steady();
    MatchState State = MatchState::SettingUp;
    /// When that began, on the steady clock.
    double Since = BegunAt;

    /// Whether its players can go into it, or back.
    bool IsOpen() const { return State == MatchState::PlayersCalled || (State == MatchState::Running && Server); }
    void Become(MatchState state) {
        State = state;
        Since = Engine::Clock::Steady();
    }
    /// Whether it has been in its state for as long as it can be.
    bool IsOverdue() const;

    /// The match as the database keeps it, since it outlasts the lobby's process: its result must find its players.
    std::string ToText() const;
    /// As the next process takes it up.
    static OpenMatch FromText(int64_t id, const std::string& text);
};

}  // namespace Vornholt::Dev
