#pragma once

#include <cstdint>

namespace Vornholt::Game::Client {

class TestPlayer;

/// Taps, drags and types for so many seconds, as the monkey of the tests does.
void PlayAtRandom(TestPlayer& player, int32_t seed, float seconds);

}  // namespace Vornholt::Game::Client
