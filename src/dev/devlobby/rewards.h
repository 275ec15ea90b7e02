#pragma once

#include "dev/devlobby/account.h"

// Missions, and all else that a player earns first and claims later.
namespace Vornholt::Dev {

/// At the first sign of life on a day of UTC: new missions, empty activity tracks, the next rookie bonus. False when
/// the day had begun already.
bool BeginDay(Account& account);

/// Advances the missions that a won or lost match counts for.
void CountMatch(Account& account, const FromServer::PlayerResult& result, Common::GameMode mode, Common::TankRole role);
/// The missions whose reward is not yet claimed.
std::vector<ToClient::MissionStatus> OpenMissionsOf(const Account& account);

/// Gives a reward for each level that they bring.
void AddProfilePoints(Account& account, int64_t points);

/// For the rank at the end of a season.
void AddLeaderboardReward(Account& account, int32_t rank, int32_t battlePoints);

/// Credits a reward. False when the account has not earned it, or has claimed it before.
bool Claim(Account& account, int64_t rewardId);

ToClient::RewardStatus RewardStatusOf(const Account& account);

// For developers

/// The day's missions and its activity begin anew.
void RestartMissions(Account& account);
/// One mission of each type, in place of the day's.
void AddAllMissions(Account& account);
/// All rookie bonuses can be claimed, once more.
void UnlockAllRookieBonuses(Account& account);

}  // namespace Vornholt::Dev
