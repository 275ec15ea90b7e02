/*
 * Looks up the picture and texts of drones and skins when they are asked for, through the shared
 * context and `Localized`.
 */
#include "game/core/records/tank_equipment.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "game/core/items/i_modifier_texts.h"
#include "game/core/loading/common_context.h"
#include "game/core/records/tank_specification.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<TankDroneSpecification>);
static_assert(Engine::Registered<TankDesignSpecification>);
}  // namespace

Ref<Engine::Sprite> TankDroneSpecification::Icon() const { return CommonContext::Current().GetSpriteFromBundle(icon); }

std::string TankDroneSpecification::NameString() const {
    // The resource comes from the configuration, the text within it from the name of the drone.
    return Localized({Configuration.NameResource.ResourceId, DroneName});
}
std::string TankDroneSpecification::DescriptionString() const { return Localized(UnlockMessage); }

std::string TankDesignSpecification::NameString() const {
    // The one id fills both parts of the key; the unlock title follows after a space.
    return Localized({Name, Name}) + " " + Localized(UnlockTitel);
}
std::string TankDesignSpecification::DescriptionString() const { return Localized(UnlockMessage); }

}  // namespace Vornholt::Game::Core
