#pragma once

#include "engine/core/enum.h"

namespace Vornholt::UI::MatchReward {

/// The distinctions that a player can earn in a match.
ENUM(BadgeType, int32_t, None, VictoryBronze, VictorySilver, VictoryGold, PerfectMatch, MostDamageDealt,
     MostDamageReceived, MostKills, MostAssists, FewestDeaths, Survivor, TeamWipe, KillsBronze, KillsSilver, KillsGold,
     AssistsBronze, AssistsSilver, AssistsGold, RepairedAllyBronze, RepairedAllySilver, RepairedAllyGold, Triple, Quad,
     Penta, MultiKills, CleansedBronze, CleansedSilver, CleansedGold, FirstStrike, Revenge, FirstControlPointCaptured,
     FirstCombat, TowersDestroyedBronze, TowersDestroyedSilver, FirstTowerDestroyed, ReaperKilled, DamageTakenBronze,
     DamageTakenSilver, DamageTakenGold, KillStreakBronze, KillStreakSilver, KillStreakGold);

}  // namespace Vornholt::UI::MatchReward
