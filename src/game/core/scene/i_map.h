#pragma once

#include "game/core/loading/i_resource_loader.h"

namespace Vornholt::Game::Core {

/// The loaded map: its own record, and the records of the game with those that stand on the map before all others.
struct IMap : IResourceLoader {
    virtual const Core::MapSpecification& MapSpecification() const = 0;
};

}  // namespace Vornholt::Game::Core
