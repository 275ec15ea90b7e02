/*
 * Looks up what a game mode changes on a map, and passes preloading on to the map's general
 * modifier, its shop modifier and its sentries.
 */
#include "game/core/records/map_specification.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/preload_pass.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<MapSpecification>);
}

const MapSpecification::GameModeSpecification* MapSpecification::GetGameModeSpecification(Common::GameMode mode) const {
    // The first entry for a mode wins; later duplicates are ignored. The result points into the
    // vector, so it must not outlive the record.
    const auto found = std::ranges::find(GameModeSpecifications, mode, &GameModeSpecification::GameMode);
    return found == GameModeSpecifications.end() ? nullptr : &*found;
}

void MapSpecification::InternPreload(PreloadPass& pass) const {
    // The loop runs over addresses, hence the double dereference; either link may be empty.
    for (const auto* modifier : {&MapModifier, &ShopOpenModifier}) {
        if (*modifier) (*modifier)->Preload(pass);
    }
    for (const SentrySpecificationLink& sentry : SentryObjectTemplates) {
        if (sentry) sentry->Preload(pass);
    }
}

}  // namespace Vornholt::Game::Core
