#pragma once

#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "game/server/objects/object_kinds.h"

namespace Vornholt::Game::Server {

struct IServerMapService;

class HideoutManager {
public:
    /// Finds the hideout of every object of the match that can hide, and keeps the hideout's modifier on it while no
    /// team has unhidden it. Once per tick, before the spotting pass.
    static void UpdateData(IServerMapService& mapService);
    /// None outside of all hideouts.
    static ServerHideout* FindActiveHideout(const Vector3& position);
};

}  // namespace Vornholt::Game::Server
