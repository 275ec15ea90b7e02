#pragma once

#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {

/// Two teams of four bots, one of each role, drawn from the seed. One of them is a client's, as a match needs
/// one; that client is returned.
ScriptedClient& AddEightBots(MatchHarness& match, int32_t seed);

/// Scatters marching creeps of both teams over the middle of the map, until the match has so many objects.
void AddCreepsUpTo(MatchHarness& match, size_t objects);

}  // namespace Vornholt::Game::Server
