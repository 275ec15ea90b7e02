/*
 * Stops the build unless `Engine::Registered` holds for the developer's configuration and for the
 * reward asset.
 */
#include "game/core/configuration/developer_override_configuration.h"
#include "engine/core/field_table.h"
#include "game/core/configuration/reward_container.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {
// Evaluated by the compiler, so a failure shows while building and not when an asset is loaded.
static_assert(Engine::Registered<DeveloperOverrideConfiguration>);
static_assert(Engine::Registered<ComponentReward>);
}  // namespace

}  // namespace Vornholt::Game::Core
