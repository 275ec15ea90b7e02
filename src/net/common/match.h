#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

ENUM(GameMode, int32_t, Tutorial1, Tutorial2, Tutorial3, Solo, Coop, RankedPvp, NormalPvp, Custom, Events, Simulated,
     TestMatch, None);

struct GameModeExtensions {
    static constexpr bool IsTutorial(GameMode mode) {
        return GameMode::Tutorial1 <= mode && mode <= GameMode::Tutorial3;
    }
};

/// Rule set of a match.
ENUM(GamePlayMode, int32_t, Domination, Skirmish);

/// Groups of game modes, as the lobby's main screen shows them.
ENUM(GameServerMode, int32_t, Solo, Coop, Pvp, All);

/// Phase of a match on the game server, mirrored by the client.
ENUM(ServerMapState, int32_t, InitPhase, WaitingForPlayers, PreparationPhase, InMatch, MatchFinished,
     ResultsTransmitted, ResultsAcknowledged);

ENUM(MatchEndReason, int32_t, Forced, EndMatch, AbortMatch, Surrender, MissingPlayers, GrandTimeout);

/// Outcome of a match for one player.
ENUM(MatchPlayerState, int32_t, Unconnected, Disconnected, Aborted, Won, Lost);

/// Who plays a player slot: a person, or a bot.
ENUM(BotMode, int32_t, None, UtilityAI);

/// The player's answer to a step of a tutorial.
ENUM(TutorialResponseEventType, int32_t, None, Ok);

}  // namespace Vornholt::Common
