/*
 * Checks at compile time that the configuration types are registered, and looks up the priority of
 * a status message.
 */
#include "client/context/client_configuration.h"

#include <algorithm>

#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "game/core/records/sound_effect_specification.h"

namespace Vornholt::Game::Client {

namespace {
static_assert(Engine::Registered<ClientConfiguration, ClientConfigurationMatch>);
}

int32_t StatusMessageTypePriorities::Priority(StatusMessageType type) const {
    const auto found = std::ranges::find(Priorities, type, &StatusMessageTypePriority::Type);
    // The first entry of a type counts; a type without an entry has priority 0.
    return found != Priorities.end() ? found->Priority : 0;
}

}  // namespace Vornholt::Game::Client
