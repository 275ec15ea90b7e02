// A match outlasts the lobby's process: its result must find its players.

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/services/json.h"
#include "net/wire/serializer.h"

namespace Vornholt::Dev {

namespace {

using Engine::Clock;

const Engine::Logger keptMatchLog = Engine::Logger::Get("MatchMaker");

/// For a game server to come back to a lobby that was started anew.
constexpr double serverComebackSeconds = 60;

struct KeptMatch {
    /// The `BeginMatch` as it travels, in hexadecimal digits.
    std::string Setup;
    /// The accounts that still belong to the match.
    std::vector<int64_t> AccountIds;
    /// Those for whom only a late result counts.
    std::vector<int64_t> FormerAccountIds;
    std::string ServerAddress;
    /// 0 for a local match.
    int32_t ServerPort = 0;
    bool IsRunning = false;
    int64_t Begin = 0;

    static void Fields(auto&& f) {
        f("setup", &KeptMatch::Setup);
        f("accounts", &KeptMatch::AccountIds);
        f("formerAccounts", &KeptMatch::FormerAccountIds);
        f("serverAddress", &KeptMatch::ServerAddress);
        f("serverPort", &KeptMatch::ServerPort);
        f("isRunning", &KeptMatch::IsRunning);
        f("begin", &KeptMatch::Begin);
    }
};

}  // namespace

void MatchMaker::Keep(const Match& match) {
    KeptMatch kept;
    kept.Setup = ToHex(ToServer::BaseMessage::Protocol.Encode(*match.Setup)->Root());
    for (const Seat& seat : match.Seats) kept.AccountIds.push_back(seat.AccountId());
    for (const Seat& seat : match.FormerSeats) kept.FormerAccountIds.push_back(seat.AccountId());
    if (match.Server)
        std::tie(kept.ServerAddress, kept.ServerPort) = std::tie(match.Server->Address, match.Server->Port);
    kept.IsRunning = match.IsRunning;
    kept.Begin = UnixNow() - int64_t(Clock::Steady() - match.BegunAt);
    accounts_.KeepMatch(match.Id, Engine::ToJson(kept));
}

void MatchMaker::TakeUpMatches() {
    for (const auto& [id, data] : std::map(accounts_.OpenMatches()))
        if (!Engine::Guarded([&] { matches_.push_back(Restored(id, data)); })) accounts_.ForgetMatch(id);
    if (!matches_.empty())
        keptMatchLog.Info(Engine::Format("Matches that were open when the lobby ended: {0}", matches_.size()));
}

MatchMaker::Match MatchMaker::Restored(int64_t id, const std::string& data) const {
    KeptMatch kept;
    Engine::FromJson(data, kept);
    Match match;
    match.Id = id;
    match.Setup =
        std::dynamic_pointer_cast<ToServer::BeginMatch>(ToServer::BaseMessage::Protocol.Decode(FromHex(kept.Setup)));
    // Only the clock on the wall outlasts a process. It may have been set back meanwhile.
    const double begin = Clock::Steady() - double(std::max<int64_t>(UnixNow() - kept.Begin, 0));
    for (const auto& entry : Engine::Require(match.Setup).Players) {
        if (!entry.AccountId) continue;
        const bool isFormer = Contains(kept.FormerAccountIds, *entry.AccountId);
        if (!isFormer && !Contains(kept.AccountIds, *entry.AccountId)) continue;
        Ticket request{*entry.AccountId, FromClient::RequestMatch(entry.TankId, entry.TeamId), begin};
        request.Request.SelectedGameMode = match.Setup->GameMode;
        (isFormer ? match.FormerSeats : match.Seats).push_back({entry, request, begin});
    }
    if (kept.ServerPort != 0) match.Server = {kept.ServerAddress, kept.ServerPort};
    match.IsRunning = kept.IsRunning;
    match.BegunAt = begin;
    match.Deadline = Clock::Steady() + (match.Server ? serverComebackSeconds : longestAbsenceSeconds);
    return match;
}

}  // namespace Vornholt::Dev
