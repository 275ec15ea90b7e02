#pragma once

namespace Vornholt::Game::Server {

struct IServerMapService;

/// Decides for every object of the match which teams see it, and tells their clients what has changed. Once per tick,
/// after the hideouts.
void UpdateSpotting(IServerMapService& mapService);

}  // namespace Vornholt::Game::Server
