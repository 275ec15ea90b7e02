#include "dev/devlobby/match_queue.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "dev/devlobby/match_setup.h"
#include "dev/devlobby/settings.h"

namespace Vornholt::Dev {

namespace {

using Common::GameMode;

/// For those who come out of a match to see their rewards, to be led through a guided tutorial, which nobody can leave,
/// and to ask for the next one.
constexpr float longestReturnSeconds = 120;
/// How long a player who has not come to his match waits behind the others for the next one.
constexpr double missedSeconds = 300;

/// Deals as many as there is room for to two teams. Who comes first is seated first.
std::vector<Party*> DealToTeams(const std::vector<Party*>& parties, size_t teamSize) {
    std::vector<Party*> seated;
    size_t people[2] = {};
    for (Party* party : parties) {
        const size_t team = people[1] < people[0];
        if (people[team] + party->Tickets.size() > teamSize) continue;
        people[team] += party->Tickets.size();
        for (Ticket& ticket : party->Tickets) ticket.Team = Common::Teams::PlayerTeams[team];
        seated.push_back(party);
    }
    return seated;
}

}  // namespace

void MatchQueue::Add(const Ticket& ticket, double now) {
    Party party;
    if (const Party* group = FindGroupOf(ticket)) {
        party = *group;
        parties_.erase(parties_.begin() + (group - parties_.data()));
    }
    // Their boss may have chosen another mode since.
    for (Ticket& other : party.Tickets) other.Request.SelectedGameMode = ticket.GameMode();
    party.Tickets.push_back(ticket);
    party.AskedAt = party.WaitsForPlayersSince = now;
    party.Wait = party.IsComplete() ? WaitForPlayers({&party}) : Wait();
    party.IsNews = true;
    parties_.push_back(std::move(party));
}

void MatchQueue::Remove(int64_t accountId) {
    for (Party& party : parties_) {
        if (std::erase_if(party.Tickets, [&](const Ticket& ticket) { return ticket.AccountId == accountId; }) == 0)
            continue;
        party.Wait = {};
        party.IsNews = true;
    }
    std::erase_if(parties_, [](const Party& party) { return party.Tickets.empty(); });
}

const Party* MatchQueue::Find(int64_t accountId) const {
    for (const Party& party : parties_)
        if (std::ranges::count(party.Tickets, accountId, &Ticket::AccountId) > 0) return &party;
    return nullptr;
}

const Party* MatchQueue::FindGroupOf(const Ticket& ticket) const {
    for (const Party& party : parties_)
        if (ticket.IsWith(party.Tickets.front())) return &party;
    return nullptr;
}

std::vector<MatchQueue::LineUp> MatchQueue::TakeDue(double now, size_t freeServers,
                                                    const std::function<bool(int64_t)>& isIdle) {
    for (Party& party : parties_) party.Rank = RankOf(party, now);
    std::ranges::stable_sort(parties_, {}, [](const Party& party) { return std::pair(party.Rank, party.AskedAt); });
    std::vector<Party*> undecided;
    for (Party& party : parties_)
        if (party.IsComplete()) undecided.push_back(&party);

    std::vector<LineUp> due;
    while (!undecided.empty()) {
        const std::vector<Party*> together = PartiesWith(*undecided.front(), undecided);
        std::erase_if(undecided, [&](Party* party) { return std::ranges::count(together, party) > 0; });
        const Wait wait = WaitOf(together, now, freeServers, isIdle);
        if (wait.End > now) {
            for (Party* party : together) {
                party->IsNews |= party->Wait.For != wait.For;
                party->Wait = wait;
                if (wait.For != WaitsFor::Players) party->WaitsForPlayersSince = now;
            }
            continue;
        }
        LineUp& lineUp = due.emplace_back(LineUp{.NeedsServer = NeedsServer(*together.front())});
        for (Party* party : together) {
            for (const Ticket& ticket : party->Tickets) returning_.erase(ticket.AccountId);
            std::ranges::move(std::exchange(party->Tickets, {}), std::back_inserter(lineUp.Players));
        }
    }
    std::erase_if(parties_, [](const Party& party) { return party.Tickets.empty(); });
    return due;
}

std::vector<Party*> MatchQueue::PartiesWith(Party& first, std::vector<Party*> others) const {
    const size_t teamSize = size_t(settings_.TeamSize);
    if (!IsPvp(first.GameMode())) return DealToTeams({&first}, teamSize);
    std::erase_if(others, [&](const Party* party) { return party->GameMode() != first.GameMode(); });
    // The small ones fill the gaps that the large ones leave.
    std::ranges::stable_sort(others, {},
                             [](const Party* party) { return std::pair(party->Rank, -std::ssize(party->Tickets)); });
    const std::vector<Party*> together = DealToTeams(others, teamSize);
    if (std::ranges::count(together, &first) > 0) return together;
    // It is their turn, or two large groups could keep a small one out for ever.
    std::ranges::stable_partition(others, [&](const Party* party) { return party == &first; });
    return DealToTeams(others, teamSize);
}

Wait MatchQueue::WaitOf(const std::vector<Party*>& together, double now, size_t& freeServers,
                        const std::function<bool(int64_t)>& isIdle) const {
    const Wait forPlayers = WaitForPlayers(together);
    // Whose turn it is keeps a server even while he waits for others, but not if that may take for ever.
    if (NeedsServer(*together.front()) && std::isfinite(forPlayers.End)) {
        if (freeServers == 0) return {WaitsFor::GameServer};
        --freeServers;
    }
    if (together.front()->GameMode() == GameMode::NormalPvp && !IsFull(together) && AreOthersExpected(now, isIdle))
        return {WaitsFor::ReturningPlayers, returningUntil_, returningUntil_};
    return forPlayers;
}

Wait MatchQueue::WaitForPlayers(const std::vector<Party*>& together) const {
    double earliest = std::numeric_limits<double>::infinity(), latest = 0;
    for (const Party* party : together) {
        earliest = std::min(earliest, party->WaitsForPlayersSince);
        latest = std::max(latest, party->AskedAt);
    }
    const GameMode mode = together.front()->GameMode();
    if (IsFull(together)) {
        const double end = latest + (mode == GameMode::Tutorial1 ? 0 : settings_.MatchDelaySec);
        return {WaitsFor::Players, end, end};
    }
    // Bots of a ranked match would stand still, so it waits for people however long it takes.
    if (mode == GameMode::RankedPvp) return {WaitsFor::Players};
    // Each who comes starts the wait anew, but he who asks again and again shall not keep the others from their match.
    const double latestEnd = earliest + 3 * settings_.PvpWaitSec;
    return {WaitsFor::Players, std::min<double>(latest + settings_.PvpWaitSec, latestEnd), latestEnd};
}

bool MatchQueue::IsFull(const std::vector<Party*>& together) const {
    size_t players = 0;
    for (const Party* party : together) players += party->Tickets.size();
    return !IsPvp(together.front()->GameMode()) || players == 2 * size_t(settings_.TeamSize);
}

bool MatchQueue::NeedsServer(const Party& party) const {
    const GameMode mode = party.GameMode();
    return IsPvp(mode) || party.Tickets.size() > 1 || (settings_.Matches == "dedicated" && !NeedsClient(mode));
}

std::vector<Party> MatchQueue::TakeNews() {
    std::vector<Party> news;
    for (Party& party : parties_)
        if (std::exchange(party.IsNews, false)) news.push_back(party);
    return news;
}

bool MatchQueue::IsServerWanted() const {
    return std::ranges::any_of(parties_, [](const Party& party) { return party.Wait.For == WaitsFor::GameServer; });
}

void MatchQueue::ExpectBack(int64_t accountId, double now) {
    // Who comes out of another match meanwhile makes nobody wait any longer.
    if (returningUntil_ <= now || returning_.empty()) {
        returning_.clear();
        returningUntil_ = now + std::min(longestReturnSeconds, 6 * settings_.PvpWaitSec);
    }
    returning_.insert(accountId);
}

bool MatchQueue::AreOthersExpected(double now, const std::function<bool(int64_t)>& isIdle) const {
    const auto isExpected = [&](int64_t accountId) {
        // Who waits for his group is not back yet.
        const Party* party = Find(accountId);
        return isIdle(accountId) && !(party && party->IsComplete()) && !HasMissed(accountId, now);
    };
    return now < returningUntil_ && std::ranges::any_of(returning_, isExpected);
}

bool MatchQueue::NoteMissed(const Ticket& ticket, double now) {
    const bool isNews = !HasMissed(ticket.AccountId, now);
    missedUntil_[ticket.AccountId] = now + missedSeconds;
    if (!ticket.ClientAddress.empty()) missedUntil_[ticket.ClientAddress] = now + missedSeconds;
    return isNews;
}

bool MatchQueue::HasMissed(const ActivityLimits::Doer& who, double now) const {
    const auto found = missedUntil_.find(who);
    return found != missedUntil_.end() && now < found->second;
}

int32_t MatchQueue::RankOf(const Party& party, double now) const {
    int32_t rank = 0;
    for (const Ticket& ticket : party.Tickets) {
        if (HasMissed(ticket.ClientAddress, now)) rank = std::max(rank, 1);
        if (HasMissed(ticket.AccountId, now)) rank = 2;
    }
    return rank;
}

}  // namespace Vornholt::Dev
