#pragma once

#include "engine/math/color.h"

namespace Vornholt::Game::Client::NamedColors {

inline constexpr Engine::Color White{1, 1, 1}, Gray{0.5f, 0.5f, 0.5f}, Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1},
    Cyan{0, 1, 1}, Magenta{1, 0, 1}, Yellow{1, 235 / 255.f, 4 / 255.f};

}  // namespace Vornholt::Game::Client::NamedColors
