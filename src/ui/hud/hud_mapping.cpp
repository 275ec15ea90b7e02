/*
 * Finds the scene object of a HUD element by a linear search, in which the first entry of a type
 * wins.
 */
#include "ui/hud/hud_mapping.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<HudMapping>);
}

SceneObject* HudMapping::Resolve(HudElementType elementType) const {
    const auto entry = std::ranges::find(Mappings, elementType, &HudMappingEntry::ElementType);
    return entry == Mappings.end() ? nullptr : entry->WorldObject.Get();
}

}  // namespace Vornholt::UI
