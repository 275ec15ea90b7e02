#include "dev/devlobby/match_maker.h"

#include <cmath>
#include <ranges>

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/free_tanks.h"
#include "dev/devlobby/results.h"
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

/// For a game server to set a match up.
constexpr double setUpSeconds = 60;
/// No local match is won or lost sooner.
constexpr double shortestMatchSeconds = 120;
/// A client that was sent into a match has left its main screen by then.
constexpr double leavingSeconds = 5;
/// To see the rewards of the last match and to ask for the next one.
constexpr float returnSeconds = 60;

/// Others of the group have not asked yet.
bool IsWaiting(const std::vector<Ticket>& party) { return party.size() < party.front().GroupSize; }

/// As many as there is room for, dealt to two teams. Who comes first is seated first.
std::vector<Ticket> DealToTeams(const std::vector<const std::vector<Ticket>*>& parties, size_t teamSize) {
    std::vector<Ticket> players;
    size_t people[2] = {};
    for (const auto* party : parties) {
        const size_t team = people[1] < people[0];
        if (people[team] + party->size() > teamSize) continue;
        people[team] += party->size();
        for (Ticket ticket : *party) {
            ticket.Team = Common::Teams::PlayerTeams[team];
            players.push_back(std::move(ticket));
        }
    }
    return players;
}

}  // namespace

MatchMaker::MatchMaker(const DevLobbySettings& settings, const Catalogue& catalogue, AccountStore& accounts,
                       Sessions& sessions)
    : settings_(settings),
      catalogue_(catalogue),
      accounts_(accounts),
      sessions_(sessions),
      core_({FromServer::BaseMessage::Protocol, ToServer::BaseMessage::Protocol, GameServerFrameLimit}) {
    TakeUpMatches();
    OpenCore();
}

void MatchMaker::Step() {
    core_.ProcessEvents();
    GiveUpOverdueMatches();
    BeginDueMatches();
    EndDesertedMatches();
}

bool MatchMaker::Request(int64_t accountId, const FromClient::RequestMatch& request, const Group* group) {
    Ticket ticket{accountId, request, Clock::Steady()};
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
    if (const Session* session = sessions_.Find(accountId)) addresses_[accountId] = session->ClientAddress;
    Enqueue(ticket);
    TellParty(accountId);
    return true;
}

void MatchMaker::Enqueue(const Ticket& ticket) {
    Party party;
    const auto others = std::ranges::find_if(queue_, [&](const Party& open) { return ticket.IsWith(open.front()); });
    if (others != queue_.end()) {
        party = std::move(*others);
        queue_.erase(others);
    }
    for (Ticket& other : party) {
        // Their boss may have chosen another mode since.
        other.Request.SelectedGameMode = ticket.GameMode();
        other.Since = ticket.Since;
    }
    party.push_back(ticket);
    queue_.push_back(std::move(party));
}

void MatchMaker::TellParty(int64_t accountId) {
    const Party party = PartyOf(accountId);
    for (const Ticket& ticket : party) OnChanged.Raise(ticket.AccountId);
    // This answer opens the wait screen, which the tutorial has no use for.
    if (party.empty() || party.front().GameMode() == GameMode::Tutorial1) return;
    const WaitsFor waitsFor = waitsFor_[accountId];
    const Status status = IsWaiting(party)                ? Status::READYFORGROUP
                          : waitsFor != WaitsFor::Nothing ? Status::RETRY
                                                          : Status::INPROGRESS;
    auto response = Response(status, party.front().GameMode());
    if (waitsFor == WaitsFor::ReturningPlayers) {
        response.estimatedWaitTime = response.maxWaitTime =
            int32_t(std::ceil(std::max(returningUntil_ - Clock::Steady(), 1.)));
    } else if (waitsFor == WaitsFor::Server ||
               (NeedsServer(party) && std::ranges::none_of(servers_, &GameServer::IsFree))) {
        // Nobody knows when a running match will be over.
        response.estimatedWaitTime = response.maxWaitTime = 0;
    }
    for (const Ticket& ticket : party) {
        const Account& account = accounts_.Get(ticket.AccountId);
        const std::string& tankId = *ticket.Request.TankId;
        response.MatchedPlayers.push_back(
            {account.FullName(), tankId, account.TankOf(tankId).Experience.Level, response.Team, account.Country});
    }
    for (const Ticket& ticket : party) Answer(ticket.AccountId, response);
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
    for (const Party& party : queue_)
        for (const Ticket& other : party)
            if (other.IsWith(ticket) && other.AccountId != ticket.AccountId &&
                other.Request.TankId == ticket.Request.TankId)
                return Status::DOUBLETANKSINGROUP;
    return {};
}

void MatchMaker::Abort(int64_t accountId) {
    const Party party = OpenRequestsWith(accountId);
    if (party.empty()) return;
    Cancel({accountId});
    OnChanged.Raise(accountId);
    for (const Ticket& ticket : party) {
        if (ticket.AccountId == accountId) continue;
        Leave(ticket.AccountId);
        Enqueue(ticket);
    }
    for (const Ticket& ticket : party)
        if (ticket.AccountId != accountId) return TellParty(ticket.AccountId);
}

void MatchMaker::Cancel(const std::vector<int64_t>& accountIds) {
    for (const int64_t accountId : accountIds) {
        const Party party = OpenRequestsWith(accountId);
        if (party.empty()) continue;
        Answer(accountId, Response(Status::CANCELLED, party.front().GameMode()));
        Leave(accountId);
    }
}

void MatchMaker::Reconnect(int64_t accountId) {
    if (!HasRunningMatch(accountId)) return Answer(accountId, Response(Status::FAILURE, GameMode::None));
    const auto [match, seat] = PlaceOf(accountId);
    Answer(accountId, Response(Status::INPROGRESS, *match, *seat));
    SendInto(*match, *seat);
}

void MatchMaker::TakeLocalResult(int64_t accountId, const FromServer::MatchResult& result) {
    const auto [match, seat] = PlaceOf(accountId);
    if (!match || match->Server) return;
    const double seconds = Clock::Steady() - seat->SentAt;
    const bool isTutorial = match->Setup->GameMode == GameMode::Tutorial1;
    // Whoever leaves so early has aborted it.
    if (!settings_.ShortMatches && !isTutorial && seconds < shortestMatchSeconds) return Finish(*match, {});

    const auto& players = result.PlayerResults;
    const auto own = std::ranges::find(players, seat->Entry.OneTimeToken, &FromServer::PlayerResult::PlayerToken);
    const double minutes = settings_.ShortMatches ? INFINITY : seconds / 60;
    if (own != players.end() && IsPlausible(*own, match->Setup->GameMode, minutes, catalogue_))
        return Finish(*match, players);
    if (sessions_.MayLog(*sessions_.Find(accountId)))
        matchMakerLog.Warn(Format("Account {0} reports a result that no match can have.", accountId));
    Finish(*match, {});
}

void MatchMaker::NotePing(int64_t accountId) {
    const auto [match, seat] = PlaceOf(accountId);
    if (match) match->UnansweredSince.reset();
    if (!HasRunningMatch(accountId)) return;
    if (Clock::Steady() - seat->SentAt <= leavingSeconds || std::exchange(seat->ReconnectOffered, true)) return;
    ToClient::ReconnectMatchData offer;
    offer.TankIdInMatch = seat->Entry.TankId;
    sessions_.Notify(accountId, Share(offer));
}

void MatchMaker::NoteLoggedOut(int64_t accountId) {
    LeaveQueue(accountId);
    const auto [match, seat] = PlaceOf(accountId);
    if (!match) return;
    seat->ReconnectOffered = false;
    if (!match->Server) match->Deadline = Clock::Steady() + longestAbsenceSeconds;
}

bool MatchMaker::HasRunningMatch(int64_t accountId) {
    const Match* match = PlaceOf(accountId).Match;
    return match && match->Server && match->IsRunning && !match->HasLostServer();
}

bool MatchMaker::IsPlaying(int64_t accountId) {
    const Match* match = PlaceOf(accountId).Match;
    return match && (match->Server || !match->Deadline);
}

bool MatchMaker::IsBusy(int64_t accountId) {
    const Party party = PartyOf(accountId);
    return (!party.empty() && !IsWaiting(party)) || IsPlaying(accountId);
}

bool MatchMaker::HasAsked(int64_t accountId) { return !PartyOf(accountId).empty() || IsPlaying(accountId); }

MatchMaker::Place MatchMaker::PlaceOf(int64_t accountId) {
    for (Match& match : matches_)
        for (Seat& seat : match.Seats)
            if (seat.AccountId() == accountId) return {&match, &seat};
    return {};
}

void MatchMaker::Leave(int64_t accountId) {
    LeaveQueue(accountId);
    const auto [match, seat] = PlaceOf(accountId);
    if (!match) return;
    if (match->HasLostServer()) match->FormerSeats.push_back(*seat);
    match->Seats.erase(match->Seats.begin() + (seat - match->Seats.data()));
    !match->Server && match->Seats.empty() ? Drop(*match) : Keep(*match);
}

void MatchMaker::LeaveQueue(int64_t accountId) {
    waitsFor_.erase(accountId);
    for (Party& party : queue_)
        std::erase_if(party, [&](const Ticket& ticket) { return ticket.AccountId == accountId; });
    std::erase_if(queue_, [](const Party& party) { return party.empty(); });
}

MatchMaker::Party MatchMaker::PartyOf(int64_t accountId) const {
    for (const Party& party : queue_)
        if (std::ranges::count(party, accountId, &Ticket::AccountId) > 0) return party;
    return {};
}

MatchMaker::Party MatchMaker::OpenRequestsWith(int64_t accountId) {
    const auto [match, seat] = PlaceOf(accountId);
    if (!match || match->IsRunning) return PartyOf(accountId);
    Party party;
    for (const Seat& other : match->Seats)
        if (&other == seat || other.Request.IsWith(seat->Request)) party.push_back(other.Request);
    return party;
}

MatchMaker::LineUp MatchMaker::LineUpWith(const Party& first, const std::map<int64_t, WaitsFor>& others) const {
    const GameMode mode = first.front().GameMode();
    std::vector<const Party*> parties;
    for (const Party& party : queue_)
        if (!IsWaiting(party) && !others.contains(party.front().AccountId) &&
            (IsPvp(mode) ? party.front().GameMode() == mode : &party == &first))
            parties.push_back(&party);
    // The small ones fill the gaps that the large ones leave.
    std::ranges::stable_sort(parties, {},
                             [this](const Party* party) { return std::pair(RankOf(*party), -std::ssize(*party)); });
    std::vector<Ticket> players = DealToTeams(parties, size_t(settings_.TeamSize));
    if (!std::ranges::count(players, first.front().AccountId, &Ticket::AccountId)) {
        // It is their turn, or two large groups could keep a small one out for ever.
        std::ranges::stable_partition(parties, [&](const Party* party) { return party == &first; });
        players = DealToTeams(parties, size_t(settings_.TeamSize));
    }

    double earliest = INFINITY, latest = 0;
    for (const Ticket& ticket : players) {
        earliest = std::min(earliest, ticket.Since);
        latest = std::max(latest, ticket.Since);
    }
    double begin = latest + (mode == GameMode::Tutorial1 ? 0 : settings_.MatchDelaySec);
    const bool isFull = !IsPvp(mode) || players.size() == 2 * size_t(settings_.TeamSize);
    // Each who comes starts the wait anew, but he who asks again and again shall not keep the others from their match.
    if (!isFull) begin = std::min(latest + settings_.PvpWaitSec, earliest + 3 * settings_.PvpWaitSec);
    // Bots of a ranked match would stand still, so it waits for people however long it takes.
    if (!isFull && mode == GameMode::RankedPvp) begin = INFINITY;
    return {std::move(players), begin};
}

bool MatchMaker::LeaveOthersBehind(const std::vector<Ticket>& players) {
    if (players.front().GameMode() != GameMode::NormalPvp || players.size() == 2 * size_t(settings_.TeamSize) ||
        returningUntil_ <= Clock::Steady())
        return false;
    return std::ranges::any_of(returning_, [this](int64_t accountId) {
        return sessions_.Find(accountId) && !HasAsked(accountId) && !HasMissed(accountId);
    });
}

bool MatchMaker::HasMissed(const ActivityLimits::Doer& who) const {
    const auto found = missedUntil_.find(who);
    return found != missedUntil_.end() && Clock::Steady() < found->second;
}

int32_t MatchMaker::RankOf(const Party& party) const {
    int32_t rank = 0;
    for (const Ticket& ticket : party) {
        const auto address = addresses_.find(ticket.AccountId);
        if (address != addresses_.end() && HasMissed(address->second)) rank = std::max(rank, 1);
        if (HasMissed(ticket.AccountId)) rank = 2;
    }
    return rank;
}

bool MatchMaker::NeedsServer(const Party& party) const {
    const GameMode mode = party.front().GameMode();
    return IsPvp(mode) || party.size() > 1 || (settings_.Matches == "dedicated" && !NeedsClient(mode));
}

void MatchMaker::BeginDueMatches() {
    std::ranges::stable_sort(queue_, {}, [this](const Party& party) { return RankOf(party); });
    std::vector<Core::Client> freeServers;
    std::ranges::copy_if(servers_, std::back_inserter(freeServers), &GameServer::IsFree);
    // Of those who must wait on; with nothing for whom it is too early.
    std::map<int64_t, WaitsFor> waitsFor;
    for (size_t next = 0; next < queue_.size();) {
        const Party& party = queue_[next];
        if (IsWaiting(party) || waitsFor.contains(party.front().AccountId)) {
            ++next;
            continue;
        }
        const auto [players, begin] = LineUpWith(party, waitsFor);
        const bool isEarly = Clock::Steady() < begin, needsServer = NeedsServer(party);
        Core::Client server;
        // Whose turn it is keeps one even while he waits for others. For a ranked match he may wait for ever.
        if (needsServer && !freeServers.empty() && (!isEarly || party.front().GameMode() == GameMode::NormalPvp)) {
            server = freeServers.front();
            freeServers.erase(freeServers.begin());
        }
        const bool lacksServer = needsServer && !server;
        const WaitsFor reason = lacksServer                  ? (isEarly ? WaitsFor::Nothing : WaitsFor::Server)
                                : LeaveOthersBehind(players) ? WaitsFor::ReturningPlayers
                                                             : WaitsFor::Nothing;
        if (!isEarly && reason == WaitsFor::Nothing) {
            Begin(players, server);
        } else {
            for (const Ticket& ticket : players) waitsFor[ticket.AccountId] = reason;
        }
    }

    const bool wasServerWanted = IsServerWanted();
    std::map<int64_t, WaitsFor> before = std::exchange(waitsFor_, std::move(waitsFor));
    if (IsServerWanted() && !wasServerWanted)
        serverWarnings_.Log(matchMakerLog, Engine::LogLevel::Warn, "A match waits for a free game server.");
    for (const Party& party : std::vector(queue_)) {
        const int64_t accountId = party.front().AccountId;
        if (before[accountId] != waitsFor_[accountId]) TellParty(accountId);
    }
}

bool MatchMaker::IsServerWanted() const {
    return std::ranges::count(waitsFor_ | std::views::values, WaitsFor::Server) > 0;
}

void MatchMaker::Begin(const std::vector<Ticket>& players, const Core::Client& server) {
    for (const Ticket& ticket : players) Leave(ticket.AccountId);
    const auto setup = Share(SetUpMatch(players, !server, settings_, catalogue_, accounts_));
    Match& match = matches_.emplace_back();
    match.Id = accounts_.NewMatchId();
    match.Setup = setup;
    for (size_t i = 0; i < players.size(); ++i) match.Seats.push_back({setup->Players[i], players[i]});
    matchMakerLog.Debug(Format("Match {0} begins: {1}, {2} human, {3}", setup->MatchId.ToString(), setup->GameMode,
                               players.size(), server ? server->Address.ToString() : "local"));

    if (server) match.Server = server->Address;
    match.IsRunning = !server;
    Keep(match);
    if (players.front().GameMode() != GameMode::Tutorial1)
        for (const Seat& seat : match.Seats) Answer(seat.AccountId(), Response(Status::FOUND, match, seat));
    if (server) {
        server->IsFree = false;
        match.Deadline = Clock::Steady() + setUpSeconds;
        core_.Send(server, setup);
    } else {
        SendInto(match, match.Seats.front());
    }
}

void MatchMaker::SendInto(const Match& match, Seat& seat) {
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

ToClient::MatchMakeResponse MatchMaker::Response(Status status, GameMode mode) const {
    ToClient::MatchMakeResponse response;
    response.Status = status;
    response.GameMode = mode;
    response.PlayMode = Common::GamePlayMode::Skirmish;
    response.Team = Common::Team::Team01;
    response.NeededPlayers = 2 * settings_.TeamSize;
    // As `LineUpWith` has it. A ranked match waits until it is full, so nobody knows how long.
    const double wait = mode == GameMode::RankedPvp ? 0 : IsPvp(mode) ? settings_.PvpWaitSec : settings_.MatchDelaySec;
    response.estimatedWaitTime = int32_t(std::ceil(wait));
    response.maxWaitTime = int32_t(std::ceil(IsPvp(mode) ? 3 * wait : wait));
    return response;
}

ToClient::MatchMakeResponse MatchMaker::Response(Status status, const Match& match, const Seat& seat) const {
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

void MatchMaker::Finish(Match& open, std::span<const FromServer::PlayerResult> results) {
    Match match = open;
    Drop(open);
    matchMakerLog.Debug(Format("Match {0} has ended.", match.Setup->MatchId.ToString()));
    if (match.Server) ExpectBack(match);

    // The player of a local match has ended it himself.
    const FromServer::PlayerResult aborted{.PlayerState = Common::MatchPlayerState::Aborted,
                                           .WasConnectedAtMatchEnd = !match.Server};
    const auto resultOf = [&](const Seat& seat) {
        const auto own = std::ranges::find(results, seat.Entry.OneTimeToken, &FromServer::PlayerResult::PlayerToken);
        return own == results.end() ? aborted : *own;
    };
    for (Seat& seat : match.Seats) {
        WithdrawOffer(seat);
        BookFor(seat, match, resultOf(seat));
    }
    // They know already that it is lost.
    for (const Seat& seat : match.FormerSeats)
        if (const auto result = resultOf(seat); result.PlayerState != aborted.PlayerState) BookFor(seat, match, result);
}

void MatchMaker::ExpectBack(const Match& match) {
    // While another game server is free, nobody keeps them from a match of their own.
    if (returningUntil_ <= Clock::Steady()) {
        returning_.clear();
        if (std::ranges::any_of(servers_, &GameServer::IsFree)) return;
        returningUntil_ = Clock::Steady() + std::min(returnSeconds, 3 * settings_.PvpWaitSec);
    }
    for (const Seat& seat : match.Seats) returning_.insert(seat.AccountId());
}

void MatchMaker::BookFor(const Seat& seat, const Match& match, const FromServer::PlayerResult& result) {
    const int64_t accountId = seat.AccountId();
    const auto seconds = int64_t(Clock::Steady() - match.BegunAt);
    const Outcome outcome{match.Id, match.Setup->GameMode, seconds, accounts_.CurrentSeason().Id, seat.Entry, result};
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

void MatchMaker::Drop(const Match& match) {
    accounts_.ForgetMatch(match.Id);
    matches_.remove_if([&](const Match& listed) { return &listed == &match; });
}

}  // namespace Vornholt::Dev
