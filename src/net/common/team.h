#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

/// Side of every map object and player. The number is also the index into arrays of four entries, one per team.
ENUM(Team, int32_t, TeamInvalid = -1, TeamNeutral, TeamAI, Team01, Team02);

struct Teams {
    static constexpr std::array AllTeams{Team::Team01, Team::Team02, Team::TeamAI, Team::TeamNeutral};
    static constexpr std::array PlayerTeams{Team::Team01, Team::Team02};

    static constexpr bool IsPlayerTeam(Team team) { return team == Team::Team01 || team == Team::Team02; }
};

struct TeamExtensions {
    static constexpr Team ToTeam(int32_t index) { return static_cast<Team>(index); }
    static constexpr int32_t ToTeamIndex(Team team) { return static_cast<int32_t>(team); }

    static constexpr bool IsEnemyPlayerTeam(Team team, Team other) {
        return team != other && Teams::IsPlayerTeam(team) && Teams::IsPlayerTeam(other);
    }
    /// The other player team; TeamInvalid for a team that is no player team.
    static constexpr Team GetEnemyTeam(Team team) {
        if (team == Team::Team01) return Team::Team02;
        if (team == Team::Team02) return Team::Team01;
        return Team::TeamInvalid;
    }
};

}  // namespace Vornholt::Common
