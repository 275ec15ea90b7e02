#pragma once

#include <map>
#include <span>
#include <string>

#include "game/server/match_reward_data.h"
#include "game/server/protocol_names.h"
#include "protocol/lobbycore/messages.h"

namespace Vornholt::Game::Server {

/// What one player did in a match, as far as rewards ask.
struct Performance {
    Common::Team Team = Common::Team::TeamInvalid;
    bool IsFirstMatch = false;
    int32_t Kills = 0, Deaths = 0, Assists = 0, BiggestKillStreak = 0;
    int32_t TowersDestroyedByTeam = 0;
    float DamageDealt = 0, DamageReceived = 0;
    int32_t HitpointsRepaired = 0, PlayersCleansed = 0;
    /// How many different tanks he destroyed.
    size_t Victims = 0;
    bool FirstStrike = false, ReaperKilled = false, Survivor = false, Revenge = false, FirstTowerDestroyed = false;
};

/// The rewards of one match that was played to its end.
struct MatchRewards {
    const MatchRewardData& Rules;
    const GameModeRewards& Mode;
    /// All who compete for the best figures, in the order of the set-up: idle players do not.
    std::span<const Performance> Players;
    /// Places in the match, taken or not.
    size_t Places = 0;
    Common::Team WinningTeam = Common::Team::TeamInvalid;
    double DurationSec = 0;
    /// A flat bonus takes the place of all that would have to be earned.
    bool IsSimulated = false;

    /// Adds the rewards and component drops of one of `Players` to his result.
    void Give(const Performance& player, ToLobbyCore::PlayerResult& result) const;
};

/// The factors and drops of a game mode; none for a mode in which nothing can be earned.
std::optional<GameModeRewards> RewardsOfGameMode(const MatchRewardData& rules, Common::GameMode mode, size_t humans);

/// Draws from each container that the experience opens: amounts by component id.
std::map<std::string, int32_t> CalculateRewards(int64_t experience, std::span<const Core::RewardContainer> containers);

}  // namespace Vornholt::Game::Server
