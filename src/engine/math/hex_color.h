#pragma once

#include <optional>
#include <string_view>

#include "engine/math/color.h"

namespace Engine {

/// "#rrggbb" or "#rrggbbaa"; none for any other text.
std::optional<Color> ParseHexColor(std::string_view text);

}  // namespace Engine
