#pragma once

#include <cstdint>
#include <string_view>

#include "engine/core/enum.h"
#include "engine/core/log_outputs.h"
#include "game/server/objects/object_kinds.h"
#include "net/common/team.h"

// A record of every change of credits and research points, for those who balance the game: one line of fields that are
// separated by semicolons, on a logger of its own.
namespace Vornholt::Game::Server {

ENUM(CurrencyLogType, int32_t, Credits, ResearchPoints);
ENUM(CreditsChangeContext, int32_t, Kill, KillAssist, ControlPointDefense, ControlPointCapture, Skill, Interval,
     Miscellaneous, Creep, SkillUnit, Sentry, InitialCredits);

struct CurrencyChange {
    CurrencyLogType Type;
    uint32_t Tick;
    const ServerTank* Tank;  // that earned it; may be none
    Common::Team Team;
    float Amount, Total;
    std::string_view Context, Comment;
};

/// Nothing unless the server's `EnableCreditsLog` is on.
void LogCurrencyChange(const CurrencyChange& change);

/// `PassThrough` lets only currency lines into an output, `NotPassThrough` keeps them out.
enum class CurrencyFilterOption { PassThrough, NotPassThrough };
Engine::LogFilter CurrencyLogFilter(CurrencyFilterOption option);

}  // namespace Vornholt::Game::Server
