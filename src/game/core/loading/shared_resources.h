#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"

namespace Vornholt::Game::Core {

/// The ids of the records that screens and bots choose from. A list that the file leaves out has all built-in records
/// of its kind.
struct SharedResources final : Engine::Asset {
    std::vector<std::string> ModifiersIds, MapObjectIds, TankIds, MapObjectEffectIds, ModelIds, ModuleIds, SupplyIds,
        TankDroneIds, TankDesignIds, SkillIds, ComponentIds, DefaultItemConfigurationsIds, ResearchIds, SoundEffects,
        Maps;

    void OnLoaded() override;

    static void Fields(auto&& f) {
        f("ModifiersIds", &SharedResources::ModifiersIds);
        f("MapObjectIds", &SharedResources::MapObjectIds);
        f("TankIds", &SharedResources::TankIds);
        f("MapObjectEffectIds", &SharedResources::MapObjectEffectIds);
        f("ModelIds", &SharedResources::ModelIds);
        f("ModuleIds", &SharedResources::ModuleIds);
        f("SupplyIds", &SharedResources::SupplyIds);
        f("TankDroneIds", &SharedResources::TankDroneIds);
        f("TankDesignIds", &SharedResources::TankDesignIds);
        f("SkillIds", &SharedResources::SkillIds);
        f("ComponentIds", &SharedResources::ComponentIds);
        f("DefaultItemConfigurationsIds", &SharedResources::DefaultItemConfigurationsIds);
        f("ResearchIds", &SharedResources::ResearchIds);
        f("SoundEffects", &SharedResources::SoundEffects);
        f("Maps", &SharedResources::Maps);
    }
};

}  // namespace Vornholt::Game::Core
