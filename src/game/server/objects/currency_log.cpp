/*
 * Writes currency changes as lines of eleven fields to a named logger, and builds the filters that
 * separate these lines from the rest of the log. Writer and filter are tied together only by the
 * logger's name, so both use the same constant.
 */
#include "game/server/objects/currency_log.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/server_map_player.h"

namespace Vornholt::Game::Server {

using Engine::LogDecision;

namespace {

constexpr std::string_view loggerName = "currency";

/// Players choose their names, and must not be able to shift fields or forge lines with them.
std::string Field(std::string_view text) {
    // Each such character becomes one space, so "a;b" turns into "a b" and the number of fields
    // stays the same.
    std::string field(text);
    std::ranges::replace_if(
        field, [](char c) { return c == ';' || c == '\r' || c == '\n'; }, ' ');
    return field;
}

}  // namespace

void LogCurrencyChange(const CurrencyChange& change) {
    static const Logger log = Logger::Get(loggerName);
    const ServerContext& context = ServerContext::Current();
    if (!context.EnableCreditsLog()) return;
    // The tank, its owner or both may be missing. Their fields are then written empty or as 0
    // rather than left out, which keeps the later columns in place.
    const ServerMapPlayer* player = change.Tank ? change.Tank->Owner() : nullptr;
    log.Info(Engine::Format("{0};{1};{2};{3};{4};{5};{6};{7};{8};{9};{10}", context.MatchId.ToString(), change.Type,
                            change.Tick, Field(player ? player->PlayerName : ""), player ? player->ClientId : 0,
                            change.Team, Field(change.Tank ? change.Tank->SpecificationName() : ""), change.Amount,
                            change.Total, change.Context, Field(change.Comment)));
}

Engine::LogFilter CurrencyLogFilter(CurrencyFilterOption option) {
    return [option](const Engine::LogEvent& event) {
        const bool isCurrency = event.Logger == loggerName;
        if (option == CurrencyFilterOption::PassThrough) return isCurrency ? LogDecision::Accept : LogDecision::Deny;
        // Other lines get Neutral here, not Accept: this filter only rejects currency lines and
        // does not itself vouch for the rest.
        return isCurrency ? LogDecision::Deny : LogDecision::Neutral;
    };
}

}  // namespace Vornholt::Game::Server
