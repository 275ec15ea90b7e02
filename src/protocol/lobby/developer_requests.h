#pragma once

#include "protocol/lobby/base_message.h"

// Changes to the player's own account. The agent grants them only to accounts with development rights.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct RequestResetMissions : BaseMessage {
    /// Grant all missions instead of resetting the daily ones.
    bool GrantAllMissionsOnly = false;
    bool ResetWeeklyActivityPoints = false;

    static void Fields(auto&& f) {
        f(1, Member<&RequestResetMissions::GrantAllMissionsOnly>);
        f(2, Member<&RequestResetMissions::ResetWeeklyActivityPoints>);
    }
};

/// 10,000 BraskPoints.
struct Request10kBrP : EmptyMessage {};

/// 10,000 BattlePoints.
struct Request10kBP : EmptyMessage {};

struct RequestMaxProfileLevel : EmptyMessage {};

struct RequestRookieRewards : EmptyMessage {};

struct RequestMaxOutTanks : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

}  // namespace Vornholt::LobbyAgentGameClientProtocol
