/*
 * Answers lookups on the records of a map's objectives and preloads what they refer to. Capture
 * speed is chosen by level, and a control point's special values by game mode. A preload runs from
 * a spot to its modifier or power-ups, and from a power-up to its own modifier and model.
 */
#include "game/core/records/objective_specifications.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/sprite.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/effect_specifications.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/preload_pass.h"
#include "game/core/scene/callback_handlers.h"
#include "game/core/scene/scene_map_object_spawner.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<ControlPointSpecification>);
static_assert(Engine::Registered<ObserverSpotSpecification>);
static_assert(Engine::Registered<ResearchStationSpecification>);
static_assert(Engine::Registered<ResearchSpotSpecification>);
static_assert(Engine::Registered<PowerUpSpecification>);
static_assert(Engine::Registered<PowerUpSpotSpecification>);
static_assert(Engine::Registered<HideoutSpecification>);
static_assert(Engine::Registered<BaseSpecification>);
static_assert(Engine::Registered<BaseBarrierSpecification>);
static_assert(Engine::Registered<DestructibleBuildingSpecification>);
static_assert(Engine::Registered<CreepCampSpecification>);
}  // namespace

float CaptureableObjectSpecification::CapturePointsPerSecondPerTank(int level) const {
    const auto& levels = CapturePointsPerSecondPerTankLevels;
    // Must come before the clamp: with an empty list size() - 1 would wrap around, and a negative
    // level cast to size_t would pick the last entry.
    if (level < 0 || levels.empty()) return 0;
    // With the levels {1, 2, 4}, level 1 gives 2 and level 7 is clamped to index 2, which gives 4.
    return levels[std::min<size_t>(level, levels.size() - 1)];
}

const ControlPointSpecification::GameModeSpecification* ControlPointSpecification::GetGameModeSpecification(
    Common::GameMode mode) const {
    // If a mode is listed twice, the first entry counts.
    const auto found = std::ranges::find(GameModeSpecifications, mode, &GameModeSpecification::GameMode);
    return found == GameModeSpecifications.end() ? nullptr : &*found;
}

void ObserverSpotSpecification::InternPreload(PreloadPass& pass) const {
    // The override hides the inherited preload, so without this call the model and the triggered
    // skills would be left out.
    CaptureableObjectSpecification::InternPreload(pass);
    if (TriggerModifier) TriggerModifier->Preload(pass);
}

void PowerUpSpecification::InternPreload(PreloadPass& pass) const {
    if (Modifier) {
        // Preloads the record that the loader returns for the id, and does nothing if it returns
        // none.
        if (const auto* modifier = pass.Loader.GetModifierSpecification(Modifier->Id)) modifier->Preload(pass);
    }
    // A power-up is no map object, so no base pools its model for it.
    pass.PoolObject(Model);
}

void PowerUpSpotSpecification::InternPreload(PreloadPass& pass) const {
    MapObjectSpecification::InternPreload(pass);
    for (const auto& powerUp : PowerUps) {
        if (powerUp) powerUp->Preload(pass);
    }
}

}  // namespace Vornholt::Game::Core
