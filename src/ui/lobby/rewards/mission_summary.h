#pragma once

#include <string>

#include "client/context/lobby_messages.h"
#include "game/core/engine_names.h"
#include "net/common/rewards.h"
#include "protocol/lobby/missions.h"

namespace Engine {
class Sprite;
}

// How missions and their rewards are shown. What this client does not know is logged and gives nothing.
namespace Vornholt::UI {

/// What there is to do, without the number.
std::string MissionSummaryOf(const FromLobby::MissionStatus& mission);
Ref<Engine::Sprite> IconOf(const FromLobby::MissionStatus& mission);
/// "2/5"
std::string ProgressLabelOf(const FromLobby::MissionStatus& mission);
Ref<Engine::Sprite> RewardTypeIcon(Common::RewardType type, const std::string& itemId);

}  // namespace Vornholt::UI
