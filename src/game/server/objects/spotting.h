#pragma once

namespace Vornholt::Game::Server {

struct IServerMapService;

/// Decides for every object of the match which teams see it, and tells their clients what has changed. Runs in every
/// tick after the hideouts, and again when a skill has put a unit somewhere else.
void UpdateSpotting(IServerMapService& mapService);

}  // namespace Vornholt::Game::Server
