#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

/// The ids of the records that screens and bots choose from. A list that the file leaves out has all built-in records
/// of its kind.
struct SharedResources final : Engine::Asset {
    std::vector<std::string> ModifiersIds, MapObjectIds, TankIds, MapObjectEffectIds, ModelIds, ModuleIds, SupplyIds,
        TankDroneIds, TankDesignIds, SkillIds, ComponentIds, DefaultItemConfigurationsIds, ResearchIds, SoundEffects,
        Maps;

    void OnLoaded() override;

    static void Fields(auto&& f) {
        f(Member<&SharedResources::ModifiersIds>);
        f(Member<&SharedResources::MapObjectIds>);
        f(Member<&SharedResources::TankIds>);
        f(Member<&SharedResources::MapObjectEffectIds>);
        f(Member<&SharedResources::ModelIds>);
        f(Member<&SharedResources::ModuleIds>);
        f(Member<&SharedResources::SupplyIds>);
        f(Member<&SharedResources::TankDroneIds>);
        f(Member<&SharedResources::TankDesignIds>);
        f(Member<&SharedResources::SkillIds>);
        f(Member<&SharedResources::ComponentIds>);
        f(Member<&SharedResources::DefaultItemConfigurationsIds>);
        f(Member<&SharedResources::ResearchIds>);
        f(Member<&SharedResources::SoundEffects>);
        f(Member<&SharedResources::Maps>);
    }
};

}  // namespace Vornholt::Game::Core
