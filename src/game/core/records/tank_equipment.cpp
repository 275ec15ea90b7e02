#include "game/core/records/tank_equipment.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "game/core/loading/common_context.h"
#include "game/core/records/tank_specification.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<TankDroneSpecification>);
static_assert(Engine::Registered<TankDesignSpecification>);
}  // namespace

Ref<Engine::Sprite> TankDroneSpecification::Icon() const { return CommonContext::Current().GetSpriteFromBundle(icon); }

}  // namespace Vornholt::Game::Core
