#pragma once

namespace Vornholt::Game::Server {

struct IServerMapService;
class ServerMapObject;

/// Decides for every object of the match which teams see it, and tells their clients what has changed. Runs in every
/// tick after the hideouts.
void UpdateSpotting(IServerMapService& mapService);
/// Updates who sees one object, which a skill has put somewhere else in the middle of a tick.
void UpdateSpottingOf(ServerMapObject& object);

}  // namespace Vornholt::Game::Server
