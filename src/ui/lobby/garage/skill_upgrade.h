#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "net/common/tank.h"

namespace Vornholt::UI {

/// What the player can still spend on the skills of a tank. Each level of the tank brings some.
int32_t AvailableAbilityPoints(std::string_view tankId);

/// In Battle Points. None, with an error in the log, when the lobby does not sell that level.
std::optional<int32_t> PriceOfSkillLevel(Common::AbilityIndex skill, Common::AbilityLevelIndex level);

}  // namespace Vornholt::UI
