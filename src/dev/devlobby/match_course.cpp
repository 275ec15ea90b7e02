// What becomes of a match that has begun.

#include <cmath>

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/results.h"
#include "dev/devlobby/settings.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Vornholt::Dev {

namespace {

using Engine::Clock;
using Engine::Format;

const Engine::Logger matchCourseLog = Engine::Logger::Get("MatchMaker");

/// No local match is won or lost sooner.
constexpr double shortestMatchSeconds = 120;
/// For a client to answer that its player comes. It does so before it loads the map, which may take a minute.
constexpr double answerSeconds = 15;

/// Who is not in it has got no result. The player of a local match has ended it himself then.
FromServer::PlayerResult ResultOf(const OpenMatch& match, const Seat& seat, const FromServer::MatchResult& result) {
    const auto& players = result.PlayerResults;
    const auto own = std::ranges::find(players, seat.Entry.OneTimeToken, &FromServer::PlayerResult::PlayerToken);
    if (own != players.end()) return *own;
    return {.PlayerState = Common::MatchPlayerState::Aborted, .WasConnectedAtMatchEnd = !match.Server};
}

/// How long the match was played, by its own steps: a machine that sleeps does not play. In a local match nobody can
/// have played for longer than the lobby's clock says.
double SecondsPlayed(const OpenMatch& match, const FromServer::MatchResult& result) {
    const double passed = Clock::Steady() - match.BegunAt, told = result.EndUtc.SecondsSince(result.BeginUtc);
    return told > 0 && (match.Server || told < passed) ? told : passed;
}

}  // namespace

void MatchMaker::TakeUpMatches() {
    for (const auto& [id, text] : std::map(accounts_.OpenMatches()))
        if (!Engine::Guarded([&] { matches_.push_back(OpenMatch::FromText(id, text)); })) accounts_.ForgetMatch(id);
    if (!matches_.empty())
        matchCourseLog.Info(Format("Matches that were open when the lobby ended: {0}", matches_.size()));
}

void MatchMaker::HearGameServers() {
    subscriptions_.push_back(servers_.OnRegistered.Subscribe(
        [this](const GameServer& server, const auto& former) { OnServerRegistered(server, former); }));
    subscriptions_.push_back(servers_.OnLost.Subscribe([this](const GameServer& server) { OnServerLost(server); }));
    servers_.On<FromServer::LauncherReady>([this](GameServer& server, const auto&) { OnLauncherReady(server); });
    servers_.On<FromServer::MatchReady>([this](GameServer& server, const auto&) { OnMatchReady(server); });
    servers_.On<FromServer::MatchResult>(
        [this](GameServer& server, const auto& result) { OnMatchResult(server, result); });
    servers_.On<FromServer::PlayerTimeout>([this](GameServer& server, const auto& timeout) {
        // Who has cancelled it, or gone on to another one, has not kept this server waiting.
        const auto [match, seat] = PlaceOf(timeout.AccountId);
        if (match && match == MatchAt(server.Address)) NoteMissed(*seat);
    });
}

void MatchMaker::OnServerRegistered(const GameServer& server, const Net::EndPoint& formerAddress) {
    // A server may change its port between two matches.
    if (OpenMatch* match = MatchAt(formerAddress)) {
        match->Server = server.Address;
        Keep(*match);
    }
    OpenMatch* match = MatchAt(server.Address);
    if (match && match->State == MatchState::ServerAway) match->Become(MatchState::Running);
}

void MatchMaker::OnServerLost(const GameServer& server) {
    OpenMatch* match = MatchAt(server.Address);
    if (!match || !match->IsOpen()) return;
    match->Become(MatchState::ServerAway);
    for (Seat& seat : match->Seats) WithdrawOffer(seat);
}

void MatchMaker::OnLauncherReady(GameServer& server) {
    if (OpenMatch* match = MatchAt(server.Address)) GiveUp(*match);
    server.IsFree = true;
}

void MatchMaker::OnMatchReady(GameServer& server) {
    OpenMatch* match = MatchAt(server.Address);
    if (!match) return;
    // Nobody comes back to it, and nobody waits for its result.
    if (match->State == MatchState::GivenUp && match->FormerSeats.empty()) return servers_.Reset(server);
    // It says so again after each connect.
    if (match->State != MatchState::SettingUp) return TakePlayersBack(*match);
    match->Become(MatchState::PlayersCalled);
    Keep(*match);
    for (Seat& seat : match->Seats) SendInto(*match, seat);
    // The others need not wait for a player who has cancelled meanwhile.
    for (const auto& entry : match->Setup->Players)
        if (entry.AccountId && !std::ranges::count(match->Seats, *entry.AccountId, &Seat::AccountId))
            servers_.Kick(server, entry.OneTimeToken);
}

void MatchMaker::OnMatchResult(GameServer& server, const FromServer::MatchResult& result) {
    const auto reported = std::ranges::find_if(matches_, [&](const OpenMatch& match) {
        return match.Server && std::ranges::any_of(result.PlayerResults, [&](const auto& player) {
                   return match.Setup->FindPlayer(player.PlayerToken) != nullptr;
               });
    });
    if (reported != matches_.end()) {
        // Who leaves a match to itself has kept its game server for nothing, too.
        for (const Seat& seat : reported->Seats) {
            const FromServer::PlayerResult own = ResultOf(*reported, seat, result);
            const bool isGone = !own.WasConnectedAtMatchEnd || own.WasAfk;
            if (result.EndReason == Common::MatchEndReason::AbortMatch && isGone) NoteMissed(seat);
        }
        reported->State == MatchState::SettingUp ? GiveUp(*reported) : Finish(*reported, result);
        accounts_.Save();
    } else {
        matchCourseLog.Info(Format("Game server {0} reports a match that is over or unknown.", server.Instance));
    }

    // The server waits for this, also when it repeats itself, and then forgets the result.
    servers_.Reset(server);
}

void MatchMaker::TakeLocalResult(int64_t accountId, const FromServer::MatchResult& result) {
    const auto [match, seat] = PlaceOf(accountId);
    if (!match || match->Server) return;
    const double seconds = SecondsPlayed(*match, result);
    const bool isTutorial = match->Setup->GameMode == Common::GameMode::Tutorial1;
    // Whoever leaves so early has aborted it.
    if (!settings_.ShortMatches && !isTutorial && seconds < shortestMatchSeconds) return Finish(*match, {});

    const double minutes = settings_.ShortMatches ? INFINITY : seconds / 60;
    const FromServer::PlayerResult own = ResultOf(*match, *seat, result);
    if (own.PlayerToken && IsPlausible(own, match->Setup->GameMode, minutes, catalogue_)) return Finish(*match, result);
    if (sessions_.MayLog(*sessions_.Find(accountId)))
        matchCourseLog.Warn(Format("Account {0} reports a result that no match can have.", accountId));
    Finish(*match, {});
}

void MatchMaker::EndOverdueStates() {
    for (auto next = matches_.begin(); next != matches_.end();) {
        OpenMatch& match = *next++;
        if (!match.IsOverdue()) continue;
        switch (match.State) {
            case MatchState::SettingUp: {
                GameServer* server = servers_.Find(match.Server);
                RefusePlayers(match);
                LetPlayersGo(match);
                if (server) servers_.Remove(*server);
                break;
            }
            case MatchState::PlayersCalled:
                match.Become(MatchState::Running);
                break;
            case MatchState::ServerAway:
                LetPlayersGo(match);
                break;
            case MatchState::GivenUp:
            case MatchState::PlayerAway:
                Drop(match);
                break;
            case MatchState::Running:
                break;
        }
    }
}

void MatchMaker::LetPlayersGo(OpenMatch& match) {
    matchCourseLog.Warn(Format("The game server of match {0} stays away.", match.Setup->MatchId.ToString()));
    match.Become(MatchState::GivenUp);
    const std::vector<Seat> seats = std::exchange(match.Seats, {});
    match.FormerSeats.insert(match.FormerSeats.end(), seats.begin(), seats.end());
    Keep(match);
    for (const Seat& seat : seats) BookFor(seat, match, {});
}

void MatchMaker::TakePlayersBack(OpenMatch& match) {
    match.Become(MatchState::Running);
    for (const Seat& seat : std::exchange(match.FormerSeats, {})) {
        const bool isElsewhere = queue_.Find(seat.AccountId()) || IsInMatch(seat.AccountId());
        (isElsewhere ? match.FormerSeats : match.Seats).push_back(seat);
        if (!isElsewhere) OnChanged.Raise(seat.AccountId());
    }
    Keep(match);
}

void MatchMaker::EndDesertedMatches() {
    if (!queue_.IsServerWanted()) return;
    for (auto next = matches_.begin(); next != matches_.end();) {
        OpenMatch& match = *next++;
        GameServer* server = servers_.Find(match.Server);
        if (!server || !match.IsOpen()) continue;
        const bool hasNobodyAnswered =
            match.State == MatchState::PlayersCalled && Clock::Steady() >= match.Since + answerSeconds;
        if (match.Seats.empty()) {
            // A result that is on its way still counts. It arrives before the server says that it is free.
            match.Become(MatchState::GivenUp);
        } else if (hasNobodyAnswered) {
            for (const Seat& seat : match.Seats) NoteMissed(seat);
            Finish(match, {});
        } else {
            continue;
        }
        servers_.Reset(*server);
    }
}

void MatchMaker::NoteMissed(const Seat& seat) {
    if (queue_.NoteMissed(seat.Ticket, Clock::Steady()))
        matchCourseLog.Info(Format("Account {0} has kept a game server for nothing.", seat.AccountId()));
}

void MatchMaker::GiveUp(OpenMatch& match) {
    if (!match.Seats.empty())
        matchCourseLog.Warn(Format("Match {0} is lost with its game server.", match.Setup->MatchId.ToString()));
    if (match.State == MatchState::SettingUp) RefusePlayers(match);
    Finish(match, {});
}

void MatchMaker::RefusePlayers(OpenMatch& match) {
    const std::vector<Seat> seats = std::exchange(match.Seats, {});
    for (const Seat& seat : seats) Answer(seat.AccountId(), Response(Status::FAILURE, match, seat));
    for (const Seat& seat : seats) OnChanged.Raise(seat.AccountId());
}

void MatchMaker::Finish(OpenMatch& open, const FromServer::MatchResult& result) {
    OpenMatch match = open;
    Drop(open);
    matchCourseLog.Debug(Format("Match {0} has ended.", match.Setup->MatchId.ToString()));
    // While another game server is free, nobody keeps them from a match of their own.
    if (match.Server && servers_.Free().empty())
        for (const Seat& seat : match.Seats) queue_.ExpectBack(seat.AccountId(), Clock::Steady());

    for (Seat& seat : match.Seats) {
        WithdrawOffer(seat);
        BookFor(seat, match, result);
    }
    // Who has gone on knows already that it is lost.
    for (const Seat& seat : match.FormerSeats)
        if (ResultOf(match, seat, result).PlayerState != Common::MatchPlayerState::Aborted)
            BookFor(seat, match, result);
}

void MatchMaker::BookFor(const Seat& seat, const OpenMatch& match, const FromServer::MatchResult& result) {
    const int64_t accountId = seat.AccountId();
    if (!accounts_.All().contains(accountId)) return;  // it has given way to a newcomer meanwhile
    const FromServer::PlayerResult own = ResultOf(match, seat, result);
    const auto seconds = int64_t(SecondsPlayed(match, result));
    const Outcome outcome{match.Id, match.Setup->GameMode, seconds, accounts_.CurrentSeason().Id, seat.Entry, own};
    auto messages = Book(accounts_.Edit(accountId), outcome, catalogue_);
    // The last one shows his rewards, and would take him away from the match that he waits for.
    if (HasAsked(accountId)) messages.pop_back();
    for (auto& message : messages) sessions_.Notify(accountId, std::move(message));
    OnChanged.Raise(accountId);
}

void MatchMaker::WithdrawOffer(Seat& seat) {
    // An offer without tank takes the earlier one back.
    if (std::exchange(seat.ReconnectOffered, false))
        sessions_.Notify(seat.AccountId(), std::make_shared<ToClient::ReconnectMatchData>());
}

OpenMatch* MatchMaker::MatchAt(const Net::EndPoint& server) {
    const auto found = std::ranges::find(matches_, server, &OpenMatch::Server);
    return found == matches_.end() ? nullptr : &*found;
}

void MatchMaker::Keep(const OpenMatch& match) { accounts_.KeepMatch(match.Id, match.ToText()); }

void MatchMaker::Drop(const OpenMatch& match) {
    accounts_.ForgetMatch(match.Id);
    matches_.remove_if([&](const OpenMatch& listed) { return &listed == &match; });
}

}  // namespace Vornholt::Dev
