// The match maker's dealings with game servers.

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/settings.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/transport/address.h"

namespace Vornholt::Dev {

namespace {

using Engine::Clock;
using Engine::Format;

const Engine::Logger coreLog = Engine::Logger::Get("LobbyCore");

/// For a game server that has lost its link in mid-match; it tries every five seconds.
constexpr double comebackSeconds = 30;
/// A game server says every two seconds that it is there. One whose machine has lost its power never says goodbye.
constexpr int64_t longestSilenceMs = 30'000;
/// Then nobody expects the result of a match any more whose game server stays away.
constexpr double lateResultSeconds = 24 * 3600;
/// How long a player who has not come to his match waits behind the others for the next one.
constexpr double missedSeconds = 300;
/// For a client to answer that its player comes. It does so before it loads the map, which may take a minute.
constexpr double answerSeconds = 15;
/// By then the game server has ended a match to which nobody has come. One that goes on has players, even if the link
/// on which they would have answered was lost.
constexpr double arrivalSeconds = 60;

/// A server that tells only the name of its machine is where its link comes from. On the lobby's own machine it needs
/// no address: its players have found the way there, through whatever routers.
Net::EndPoint AddressForPlayers(const FromServer::RegisterGameServer& message, const Net::Connection& link) {
    const std::string told = message.IPAddress.value_or(""), origin = link.RemoteEndPoint().Address;
    if (Net::KindOfAddress(told) == Net::AddressKind::Ordinary) return {told, message.Port};
    return {origin == link.LocalEndPoint().Address ? "" : origin, message.Port};
}

std::string PlaceText(const Net::EndPoint& address) {
    return address.Address.empty() ? Format("port {0} of the lobby's machine", address.Port) : address.ToString();
}

}  // namespace

void MatchMaker::OpenCore() {
    coreActions_.SetAction<FromServer::RegisterGameServer>(
        [this](const auto& server, const auto& message) { Register(server, message); });
    coreActions_.SetAction<FromServer::LauncherReady>(
        [this](const auto& server, const auto&) { OnLauncherReady(server); });
    coreActions_.SetAction<FromServer::MatchReady>([this](const auto& server, const auto&) { OnMatchReady(server); });
    coreActions_.SetAction<FromServer::MatchResult>(
        [this](const auto& server, const auto& result) { OnMatchResult(server, result); });
    coreActions_.SetAction<FromServer::Alive>(
        [this](const auto& server, const auto&) { core_.Send(server, std::make_shared<ToServer::AliveResponse>()); });
    coreActions_.SetAction<FromServer::PlayerTimeout>(
        [this](const auto&, const auto& timeout) { NoteMissed(timeout.AccountId); });

    subscriptions_.push_back(core_.OnClientMessageReceived.Subscribe([this](const auto& server, const auto& message) {
        Engine::Guarded([&] { coreActions_.ProcessEvent(server, *message); });
    }));
    subscriptions_.push_back(core_.OnClientLost.Subscribe([this](const auto& server, const auto&) { Forget(server); }));

    core_.Timeout = longestSilenceMs;
    core_.Start({settings_.CoreAddress, settings_.CorePort});
    ExpectListening(core_);
}

void MatchMaker::Register(const Core::Client& server, const FromServer::RegisterGameServer& message) {
    const Net::EndPoint address = AddressForPlayers(message, *core_.LinkOf(server));
    const std::string instance = message.InstanceID.value_or("");
    // Players could not tell them apart. It will try again, in case the other one is dead and has not been missed yet.
    const auto holder = std::ranges::find(servers_, address, &GameServer::Address);
    if (holder != servers_.end() && *holder != server) {
        const std::string refusal = Format("Game server {0} is sent away, since {1} has {2}.", instance,
                                           (*holder)->Instance, PlaceText(address));
        if (std::exchange(lastRefusal_, refusal) != refusal) coreLog.Warn(refusal);
        core_.Send(server, Share(With(&ToServer::StatusMessage::message, refusal)));
        return Forget(server);
    }

    // A server may change its port between two matches.
    if (Match* match = std::ranges::count(servers_, server) ? MatchAt(server->Address) : nullptr) {
        match->Server = address;
        Keep(*match);
    }
    server->Address = address;
    server->Instance = instance;
    coreLog.Info(Format("Game server {0} has registered: players find it at {1}.", instance, PlaceText(address)));
    if (!std::ranges::count(servers_, server)) servers_.push_back(server);
    if (Match* match = MatchAt(server->Address); match && match->IsRunning) match->Deadline.reset();
}

void MatchMaker::OnLauncherReady(const Core::Client& server) {
    if (Match* match = MatchAt(server->Address)) GiveUp(*match);
    server->IsFree = true;
}

void MatchMaker::OnMatchReady(const Core::Client& server) {
    Match* match = MatchAt(server->Address);
    if (!match) return;
    if (std::exchange(match->IsRunning, true)) return TakePlayersBack(*match);
    match->Deadline.reset();
    match->UnansweredSince = Clock::Steady();
    Keep(*match);
    for (Seat& seat : match->Seats) SendInto(*match, seat);
}

void MatchMaker::OnMatchResult(const Core::Client& server, const FromServer::MatchResult& result) {
    const auto reported = std::ranges::find_if(matches_, [&](const Match& match) {
        return match.Server && std::ranges::any_of(result.PlayerResults, [&](const auto& player) {
                   return match.Setup->FindPlayer(player.PlayerToken) != nullptr;
               });
    });
    if (reported != matches_.end()) {
        // Who leaves a match to itself has kept its game server for nothing, too.
        for (const FromServer::PlayerResult& player : result.PlayerResults) {
            const auto* entry = reported->Setup->FindPlayer(player.PlayerToken);
            const bool isGone = !player.WasConnectedAtMatchEnd || player.WasAfk;
            if (result.EndReason == Common::MatchEndReason::AbortMatch && entry && entry->AccountId && isGone)
                NoteMissed(*entry->AccountId);
        }
        reported->IsRunning ? Finish(*reported, result.PlayerResults) : GiveUp(*reported);
        accounts_.Save();
    } else {
        coreLog.Info(Format("Game server {0} reports a match that is over or unknown.", server->Instance));
    }

    // The server waits for this, also when it repeats itself, and then forgets the result.
    Reset(server);
}

void MatchMaker::Reset(const Core::Client& server) {
    ToServer::ResetMatch reset;
    reset.ShutdownGameServer = settings_.ShutdownAfterMatch;
    core_.Send(server, Share(reset));
}

void MatchMaker::Forget(const Core::Client& server) {
    core_.RemoveClient(server);
    if (!std::erase(servers_, server)) return;
    coreLog.Info(Format("Game server {0} has gone: {1}", server->Instance, PlaceText(server->Address)));
    if (Match* match = MatchAt(server->Address)) {
        match->Deadline = Clock::Steady() + comebackSeconds;
        for (Seat& seat : match->Seats) WithdrawOffer(seat);
    }
}

MatchMaker::Match* MatchMaker::MatchAt(const Net::EndPoint& server) {
    const auto found = std::ranges::find(matches_, server, &Match::Server);
    return found == matches_.end() ? nullptr : &*found;
}

void MatchMaker::GiveUp(Match& match) {
    coreLog.Warn(Format("Match {0} is lost with its game server.", match.Setup->MatchId.ToString()));
    const std::vector<Seat> waiting = match.IsRunning ? std::vector<Seat>() : std::exchange(match.Seats, {});
    for (const Seat& seat : waiting) Answer(seat.AccountId(), Response(Status::FAILURE, match, seat));
    Finish(match, {});
    for (const Seat& seat : waiting) OnChanged.Raise(seat.AccountId());
}

void MatchMaker::LetPlayersGo(Match& match) {
    coreLog.Warn(Format("The game server of match {0} stays away.", match.Setup->MatchId.ToString()));
    match.IsLost = true;
    match.Deadline = Clock::Steady() + lateResultSeconds;
    match.FormerSeats.insert(match.FormerSeats.end(), match.Seats.begin(), match.Seats.end());
    const std::vector<Seat> seats = std::exchange(match.Seats, {});
    Keep(match);
    for (const Seat& seat : seats) BookFor(seat, match, {.PlayerState = Common::MatchPlayerState::Aborted});
}

void MatchMaker::TakePlayersBack(Match& match) {
    match.IsLost = false;
    for (const Seat& seat : std::exchange(match.FormerSeats, {})) {
        const bool isElsewhere = HasAsked(seat.AccountId());
        (isElsewhere ? match.FormerSeats : match.Seats).push_back(seat);
        if (!isElsewhere) OnChanged.Raise(seat.AccountId());
    }
    Keep(match);
}

void MatchMaker::GiveUpOverdueMatches() {
    for (auto next = matches_.begin(); next != matches_.end();) {
        Match& match = *next++;
        if (!match.Deadline || Clock::Steady() < *match.Deadline) continue;
        if (!match.Server || match.IsLost) {
            Drop(match);
            continue;
        }
        if (match.IsRunning) {
            LetPlayersGo(match);
            continue;
        }
        const auto server = std::ranges::find(servers_, match.Server, &GameServer::Address);
        GiveUp(match);
        if (server != servers_.end()) Forget(Core::Client(*server));
    }
}

void MatchMaker::EndDesertedMatches() {
    if (!IsServerWanted()) return;
    for (auto next = matches_.begin(); next != matches_.end();) {
        Match& match = *next++;
        const auto server = std::ranges::find(servers_, match.Server, &GameServer::Address);
        if (!match.IsRunning || server == servers_.end()) continue;
        const double silence = match.UnansweredSince ? Clock::Steady() - *match.UnansweredSince : 0;
        const bool haveAllGone = match.Seats.empty() && match.FormerSeats.empty();
        if (!haveAllGone && (silence < answerSeconds || silence > arrivalSeconds)) continue;
        for (const Seat& seat : match.Seats) NoteMissed(seat.AccountId());
        Finish(match, {});
        Reset(*server);
    }
}

void MatchMaker::NoteMissed(int64_t accountId) {
    if (!HasMissed(accountId)) coreLog.Info(Format("Account {0} has kept a game server for nothing.", accountId));
    missedUntil_[accountId] = Clock::Steady() + missedSeconds;
    const auto address = addresses_.find(accountId);
    if (address != addresses_.end()) missedUntil_[address->second] = Clock::Steady() + missedSeconds;
}

}  // namespace Vornholt::Dev
