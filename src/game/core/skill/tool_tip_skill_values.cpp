/*
 * Checks at compile time that the tooltip asset is registered.
 */
#include "game/core/skill/tool_tip_skill_values.h"

#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<ToolTipSkillValues>);
}

}  // namespace Vornholt::Game::Core
