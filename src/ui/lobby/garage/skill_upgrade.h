#pragma once

#include <cstdint>
#include <string_view>

namespace Vornholt::UI {

/// What the player can still spend on the skills of a tank. Each level of the tank brings some.
int32_t AvailableAbilityPoints(std::string_view tankId);

}  // namespace Vornholt::UI
