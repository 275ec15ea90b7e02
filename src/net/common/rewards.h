#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

ENUM(RewardType, int32_t, None, BattlePoints, BraskPoints, Components, Supplies, Tanks, DroneModels, ProfilePoints,
     TankDesigns, ActivityPoints, PremiumDays);

/// Why an account was rewarded.
ENUM(RewardClass, int32_t, Mission = 1, RookieBonus, PlayerLevelUp, Leaderboard, Activity);

/// Title of an entry of the rewards after a match.
ENUM(RewardTitle, int32_t, FirstStrike = 1, FirstControlpointCaptured, MostDamageDealt, MostDamageReceived,
     MostKillsOnTeam, MostAssistsOnTeam, FewestDeathsOnTeam, PerfectMatch, TeamWipe, Survivor, Revenge, TankKills,
     KillAssists, TripleKills, QuadKills, PentaKills, MultiKills, PlayerRepairedSummedHitpoints, PlayerCleansed,
     ControlpointsCaptured, ControlpointsDefended, ObserverspotsCaptured, ResearchstationsCaptured, CloseDefeat,
     SuperiorWin, MatchPlayed, MatchWon, FirstCombat, DamageTaken, FirstTowerDestroyed, TowersDestroyed, ReaperKilled,
     Killstreak);

/// What a mission counts.
ENUM(MissionType, int32_t, None, LogIns, KillsOrAssists, MatchesPlayed, MatchesWon, TowersDestroyed,
     MarchingCreepsDestroyed, SentinelsDestroyed, CreditsSpent, DamageDealt, ItemFullyUpgraded, MaraudersDestroyed,
     HullPointsHealed, ReaperDestroyed);

/// The kind of match in which a mission counts.
ENUM(MissionMode, int32_t, Any, BotMatch, Pvp);

}  // namespace Vornholt::Common
