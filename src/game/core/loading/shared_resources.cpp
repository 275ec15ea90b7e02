#include "game/core/loading/shared_resources.h"

#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {
const Engine::Register<SharedResources> registered;
}

}  // namespace Vornholt::Game::Core
