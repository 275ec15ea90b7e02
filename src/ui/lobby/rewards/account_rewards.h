#pragma once

#include <span>

#include "client/context/lobby_messages.h"
#include "protocol/lobby/rewards.h"
#include "ui/framework/pending_request.h"

// What the account has earned, as the lobby has last told it.
namespace Vornholt::UI {

using AccountReward = FromLobby::RewardStatus::AccountReward;

/// Empty while the lobby has told nothing.
std::span<const AccountReward> AccountRewards();

inline bool IsClaimable(const AccountReward& reward) { return reward.Unlocked && !reward.Claimed; }
inline bool IsOpenMission(const AccountReward& reward) {
    return reward.Class == Common::RewardClass::Mission && !reward.Claimed;
}
/// The latest reward for a profile level that can be claimed; null when there is none.
const AccountReward* FindLevelUpReward();

/// Asks the lobby what there is to claim, and opens the rewards screen with its answer.
void OpenRewardsScreen(PendingRequest& request);

}  // namespace Vornholt::UI
