#include "game/core/modifiers/modifier_specification.h"

#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {
const Engine::Register<ModifierSpecification> registered;
}

}  // namespace Vornholt::Game::Core
