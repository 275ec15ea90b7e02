#include "dev/devlobby/match_maker.h"

#include <cmath>

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/free_tanks.h"
#include "dev/devlobby/match_setup.h"
#include "dev/devlobby/settings.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "protocol/lobby/local_match.h"

namespace Vornholt::Dev {

namespace {

using Common::GameMode;
using Engine::Clock;
using Engine::Format;

const Engine::Logger matchMakerLog = Engine::Logger::Get("MatchMaker");

/// A client that was sent into a match has left its main screen by then.
constexpr double leavingSeconds = 5;

/// How long they wait in all, since their screens count the seconds from the beginning: 0 while nobody knows.
int32_t SecondsOfWait(const Party& party, double end) {
    return std::isfinite(end) ? int32_t(std::ceil(end - party.AskedAt)) : 0;
}

}  // namespace

MatchMaker::MatchMaker(const DevLobbySettings& settings, const Catalogue& catalogue, AccountStore& accounts,
                       Sessions& sessions)
    : settings_(settings),
      catalogue_(catalogue),
      accounts_(accounts),
      sessions_(sessions),
      servers_(settings),
      queue_(settings) {
    TakeUpMatches();
    HearGameServers();
}

void MatchMaker::Step() {
    servers_.Step();
    EndOverdueStates();
    BeginDueMatches();
    TellNews();
    EndDesertedMatches();
}

bool MatchMaker::Request(int64_t accountId, const FromClient::RequestMatch& request, const Group* group) {
    Ticket ticket{accountId, request};
    if (const Session* session = sessions_.Find(accountId)) ticket.ClientAddress = session->ClientAddress;
    if (group) {
        ticket.GroupId = group->Id;
        ticket.GroupSize = group->Members.size();
    }
    const bool isTutorial = ticket.GameMode() == GameMode::Tutorial1;
    if (isTutorial && request.TankId.value_or("").empty()) ticket.Request.TankId = FirstTankId;
    if (request.SelelectedSupply == "") ticket.Request.SelelectedSupply.reset();
    if (ticket.GameMode() != GameMode::Simulated) ticket.Request.SimulateAsBot = false;
    if (const auto refusal = RefusalOf(ticket)) {
        Answer(accountId, Response(*refusal, ticket.GameMode()));
        return false;
    }

    Leave(accountId);
    queue_.Add(ticket, Clock::Steady());
    TellNews();
    return true;
}

std::optional<MatchMaker::Status> MatchMaker::RefusalOf(const Ticket& ticket) const {
    const Account& account = accounts_.Get(ticket.AccountId);
    const GameMode mode = ticket.GameMode();
    const bool maySimulate =
        Common::DevelopmentRightsExtension::Contains(account.Rights, Common::DevelopmentRights::EnableSimulatedMatches);
    const bool isOffered = IsPvp(mode) || mode == GameMode::Tutorial1 || mode == GameMode::Solo ||
                           mode == GameMode::Coop || (mode == GameMode::Simulated && maySimulate);
    if (!isOffered) return Status::FAILURE;
    if (!MayDrive(account, ticket.Request.TankId.value_or(""), settings_, catalogue_))
        return Status::USER_DOES_NOT_OWN_TANK;
    const auto& supply = ticket.Request.SelelectedSupply;
    if (supply && account.Supplies.CountOf(*supply) <= 0) return Status::USER_DOES_NOT_OWN_SUPPLY;
    if (ticket.GroupSize > size_t(settings_.TeamSize)) return Status::FAILURE;
    const Party* group = queue_.FindGroupOf(ticket);
    const auto hasSameTank = [&](const Ticket& other) {
        return other.AccountId != ticket.AccountId && other.Request.TankId == ticket.Request.TankId;
    };
    if (group && std::ranges::any_of(group->Tickets, hasSameTank)) return Status::DOUBLETANKSINGROUP;
    return {};
}

void MatchMaker::Abort(int64_t accountId) {
    if (!AwaitedMode(accountId)) return;
    Cancel({accountId});
    OnChanged.Raise(accountId);
    TellNews();
}

void MatchMaker::Cancel(const std::vector<int64_t>& accountIds) {
    for (const int64_t accountId : accountIds) {
        const auto mode = AwaitedMode(accountId);
        if (!mode) continue;
        Answer(accountId, Response(Status::CANCELLED, *mode));
        Leave(accountId);
    }
}

std::optional<GameMode> MatchMaker::AwaitedMode(int64_t accountId) {
    if (const Party* party = queue_.Find(accountId)) return party->GameMode();
    const OpenMatch* match = PlaceOf(accountId).Match;
    return match && match->State == MatchState::SettingUp ? std::optional(match->Setup->GameMode) : std::nullopt;
}

void MatchMaker::Leave(int64_t accountId) {
    queue_.Remove(accountId);
    const auto [match, seat] = PlaceOf(accountId);
    if (!match) return;
    const Seat own = *seat;
    match->Seats.erase(match->Seats.begin() + (seat - match->Seats.data()));
    if (MayBeOver(*match)) match->FormerSeats.push_back(own);
    if (match->State == MatchState::SettingUp) {
        const auto isWithHim = [&](const Seat& other) { return other.Ticket.IsWith(own.Ticket); };
        for (const Seat& other : match->Seats)
            if (isWithHim(other)) queue_.Add(other.Ticket, Clock::Steady());
        std::erase_if(match->Seats, isWithHim);
    }
    !match->Server && match->Seats.empty() ? Drop(*match) : Keep(*match);
}

bool MatchMaker::MayBeOver(const OpenMatch& match) const {
    const GameServer* server = servers_.Find(match.Server);
    return match.Server && match.State != MatchState::SettingUp && (!server || server->IsSilent());
}

void MatchMaker::BeginDueMatches() {
    const auto isIdle = [this](int64_t accountId) { return !sessions_.HasLeft(accountId) && !IsPlaying(accountId); };
    const bool wasServerWanted = queue_.IsServerWanted();
    for (const MatchQueue::LineUp& lineUp : queue_.TakeDue(Clock::Steady(), servers_.Free().size(), isIdle))
        Begin(lineUp);
    if (queue_.IsServerWanted() && !wasServerWanted)
        serverWarnings_.Log(matchMakerLog, Engine::LogLevel::Warn, "A match waits for a free game server.");
}

void MatchMaker::Begin(const MatchQueue::LineUp& lineUp) {
    // A silent one may hang, and is taken only if there is no other.
    GameServer* server = lineUp.NeedsServer ? std::ranges::min(servers_.Free(), {}, &GameServer::IsSilent) : nullptr;
    const auto setup = Share(SetUpMatch(lineUp.Players, !server, settings_, catalogue_, accounts_));
    OpenMatch& match = matches_.emplace_back();
    match.Id = accounts_.NewMatchId();
    match.Setup = setup;
    for (size_t i = 0; i < lineUp.Players.size(); ++i) match.Seats.push_back({setup->Players[i], lineUp.Players[i]});
    if (server) {
        match.Server = server->Address;
    } else {
        match.Become(MatchState::Running);
    }
    matchMakerLog.Debug(Format("Match {0} begins: {1}, {2} human, {3}", setup->MatchId.ToString(), setup->GameMode,
                               lineUp.Players.size(), server ? server->Address.ToString() : "local"));
    Keep(match);

    if (setup->GameMode != GameMode::Tutorial1)
        for (const Seat& seat : match.Seats) Answer(seat.AccountId(), Response(Status::FOUND, match, seat));
    server ? servers_.Begin(*server, setup) : SendInto(match, match.Seats.front());
}

void MatchMaker::SendInto(const OpenMatch& match, Seat& seat) {
    Session* session = sessions_.Find(seat.AccountId());
    if (!session) return;
    seat.SentAt = Clock::Steady();
    seat.ReconnectOffered = false;
    sessions_.Send(*session, Response(Status::START, match, seat));

    auto success = Response(Status::SUCCESS, match, seat);
    success.OneTimeToken = seat.Entry.OneTimeToken;
    if (match.Server) {
        success.IPAddress = match.Server->Address;
        success.Port = match.Server->Port;
    } else {
        // After the last answer the client is in its match and would keep this for later.
        ToClient::LocalBeginMatch begin;
        begin.BeginMatch = match.Setup;
        sessions_.Send(*session, begin);
    }
    sessions_.Send(*session, success);
}

void MatchMaker::Reconnect(int64_t accountId) {
    if (!HasRunningMatch(accountId)) return Answer(accountId, Response(Status::FAILURE, GameMode::None));
    const auto [match, seat] = PlaceOf(accountId);
    Answer(accountId, Response(Status::INPROGRESS, *match, *seat));
    SendInto(*match, *seat);
}

void MatchMaker::NotePing(int64_t accountId) {
    const auto [match, seat] = PlaceOf(accountId);
    if (match && match->State == MatchState::PlayersCalled) match->Become(MatchState::Running);
    if (!HasRunningMatch(accountId)) return;
    if (Clock::Steady() - seat->SentAt <= leavingSeconds || std::exchange(seat->ReconnectOffered, true)) return;
    ToClient::ReconnectMatchData offer;
    offer.TankIdInMatch = seat->Entry.TankId;
    sessions_.Notify(accountId, Share(offer));
}

void MatchMaker::NoteLoggedOut(int64_t accountId) {
    queue_.Remove(accountId);
    const auto [match, seat] = PlaceOf(accountId);
    if (!match) return;
    seat->ReconnectOffered = false;
    if (!match->Server) match->Become(MatchState::PlayerAway);
}

bool MatchMaker::HasRunningMatch(int64_t accountId) {
    const OpenMatch* match = PlaceOf(accountId).Match;
    return match && match->IsOpen();
}

bool MatchMaker::IsPlaying(int64_t accountId) {
    const OpenMatch* match = PlaceOf(accountId).Match;
    return match && match->State != MatchState::PlayerAway;
}

bool MatchMaker::IsBusy(int64_t accountId) {
    const Party* party = queue_.Find(accountId);
    return (party && party->IsComplete()) || IsPlaying(accountId);
}

bool MatchMaker::HasAsked(int64_t accountId) { return queue_.Find(accountId) || IsPlaying(accountId); }

MatchMaker::Place MatchMaker::PlaceOf(int64_t accountId) {
    for (OpenMatch& match : matches_)
        for (Seat& seat : match.Seats)
            if (seat.AccountId() == accountId) return {&match, &seat};
    return {};
}

void MatchMaker::TellNews() {
    for (const Party& party : queue_.TakeNews()) {
        for (const Ticket& ticket : party.Tickets) OnChanged.Raise(ticket.AccountId);
        // This answer opens the wait screen, which the tutorial has no use for.
        if (party.GameMode() == GameMode::Tutorial1) continue;
        for (const Ticket& ticket : party.Tickets) Answer(ticket.AccountId, Response(party));
    }
}

ToClient::MatchMakeResponse MatchMaker::Response(Status status, GameMode mode) const {
    ToClient::MatchMakeResponse response;
    response.Status = status;
    response.GameMode = mode;
    response.PlayMode = Common::GamePlayMode::Skirmish;
    response.Team = Common::Team::Team01;
    response.NeededPlayers = 2 * settings_.TeamSize;
    return response;
}

ToClient::MatchMakeResponse MatchMaker::Response(const Party& party) const {
    const Status status = party.Wait.For == WaitsFor::Group     ? Status::READYFORGROUP
                          : party.Wait.For == WaitsFor::Players ? Status::INPROGRESS
                                                                : Status::RETRY;
    auto response = Response(status, party.GameMode());
    response.estimatedWaitTime = SecondsOfWait(party, party.Wait.End);
    response.maxWaitTime = SecondsOfWait(party, party.Wait.LatestEnd);
    for (const Ticket& ticket : party.Tickets) {
        const Account& account = accounts_.Get(ticket.AccountId);
        const std::string& tankId = *ticket.Request.TankId;
        response.MatchedPlayers.push_back(
            {account.FullName(), tankId, account.TankOf(tankId).Experience.Level, response.Team, account.Country});
    }
    return response;
}

ToClient::MatchMakeResponse MatchMaker::Response(Status status, const OpenMatch& match, const Seat& seat) const {
    auto response = Response(status, match.Setup->GameMode);
    response.Team = seat.Entry.TeamId;
    response.NeededPlayers = 2 * match.Setup->TeamSize;
    response.RunLocal = !match.Server;
    response.UseUdp = match.Setup->UseUdp;
    for (const auto& entry : match.Setup->Players)
        response.MatchedPlayers.push_back({entry.Name, entry.TankId, entry.TankLevel, entry.TeamId, entry.CountryCode});
    return response;
}

void MatchMaker::Answer(int64_t accountId, ToClient::MatchMakeResponse response) {
    if (Session* session = sessions_.Find(accountId)) sessions_.Send(*session, std::move(response));
}

}  // namespace Vornholt::Dev
