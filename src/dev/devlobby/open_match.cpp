#include "dev/devlobby/open_match.h"

#include "dev/devlobby/account.h"
#include "dev/devlobby/community.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/require.h"
#include "engine/services/json.h"
#include "net/wire/serializer.h"

namespace Vornholt::Dev {

namespace {

using Engine::Clock;

constexpr double day = 24 * 60 * 60;

/// In seconds.
constexpr double LongestTimeIn(MatchState state) {
    switch (state) {
        case MatchState::SettingUp:
            return 60;
        case MatchState::PlayersCalled:
            // By then the game server has ended a match to which nobody has come. One that goes on has players, even if
            // the link on which they would have answered was lost.
            return 60;
        case MatchState::ServerAway:
            // It tries to come back every five seconds.
            return 30;
        case MatchState::GivenUp:
        case MatchState::PlayerAway:
            // The player's machine may sleep for a night.
            return day;
        case MatchState::Running:
            break;
    }
    return std::numeric_limits<double>::infinity();
}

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
    /// Its game server was ready once.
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

bool OpenMatch::IsOverdue() const { return Clock::Steady() >= Since + LongestTimeIn(State); }

std::string OpenMatch::ToText() const {
    KeptMatch kept;
    kept.Setup = ToHex(ToServer::BaseMessage::Protocol.Encode(*Setup)->Root());
    for (const Seat& seat : Seats) kept.AccountIds.push_back(seat.AccountId());
    for (const Seat& seat : FormerSeats) kept.FormerAccountIds.push_back(seat.AccountId());
    if (Server) std::tie(kept.ServerAddress, kept.ServerPort) = std::tie(Server->Address, Server->Port);
    kept.IsRunning = State != MatchState::SettingUp;
    kept.Begin = UnixNow() - int64_t(Clock::Steady() - BegunAt);
    return Engine::ToJson(kept);
}

OpenMatch OpenMatch::FromText(int64_t id, const std::string& text) {
    KeptMatch kept;
    Engine::FromJson(text, kept);
    OpenMatch match;
    match.Id = id;
    match.Setup =
        std::dynamic_pointer_cast<ToServer::BeginMatch>(ToServer::BaseMessage::Protocol.Decode(FromHex(kept.Setup)));
    // Only the clock on the wall outlasts a process. It may have been set back meanwhile.
    match.BegunAt = Clock::Steady() - double(std::max<int64_t>(UnixNow() - kept.Begin, 0));
    for (const auto& entry : Engine::Require(match.Setup).Players) {
        if (!entry.AccountId) continue;
        const bool isFormer = Contains(kept.FormerAccountIds, *entry.AccountId);
        if (!isFormer && !Contains(kept.AccountIds, *entry.AccountId)) continue;
        Ticket ticket{*entry.AccountId, FromClient::RequestMatch(entry.TankId, entry.TeamId)};
        ticket.Request.SelectedGameMode = match.Setup->GameMode;
        (isFormer ? match.FormerSeats : match.Seats).push_back({entry, ticket, match.BegunAt});
    }

    if (kept.ServerPort != 0) match.Server = {kept.ServerAddress, kept.ServerPort};
    if (match.Server && !match.Seats.empty()) {
        match.Become(kept.IsRunning ? MatchState::ServerAway : MatchState::SettingUp);
    } else {
        match.State = match.Server ? MatchState::GivenUp : MatchState::PlayerAway;
        match.Since = match.BegunAt;
    }
    return match;
}

}  // namespace Vornholt::Dev
