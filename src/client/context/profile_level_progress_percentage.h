#pragma once

namespace Vornholt::Game::Client {

/// How far the player is on his way to the next profile level, 0 to 100. While the lobby has not told it, what the
/// device remembers.
float CalculateProfileLevelPercentage();

}  // namespace Vornholt::Game::Client
