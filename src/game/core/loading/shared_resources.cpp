/*
 * Fills the id lists that are empty after loading with the ids of the stored records under each
 * list's path.
 */
#include "game/core/loading/shared_resources.h"

#include "engine/assets/resources.h"
#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<SharedResources>);
}

void SharedResources::OnLoaded() {
    const struct {
        std::vector<std::string>& Ids;
        std::string_view Files;
    } lists[] = {
        {ModifiersIds, "GameData/Modifiers/"},
        {MapObjectIds, "GameData/MapObjects/"},
        {TankIds, "GameData/MapObjects/Tank"},
        {MapObjectEffectIds, "GameData/MapObjectEffects/"},
        {ModelIds, "GameData/Models/"},
        {ModuleIds, "GameData/Modules/"},
        {SupplyIds, "GameData/Supplies/"},
        {TankDroneIds, "GameData/TankDrones/"},
        {TankDesignIds, "GameData/TankDesigns/"},
        {SkillIds, "GameData/Skills/"},
        {ComponentIds, "GameData/Components/"},
        {DefaultItemConfigurationsIds, "GameData/DefaultItemConfigurations/"},
        {ResearchIds, "GameData/Research/"},
        {SoundEffects, "GameData/SoundEffects/"},
        {Maps, "GameData/Maps/"},
    };
    for (const auto& [ids, files] : lists) {
        // An empty list in the file counts as left out; a filled one is kept as it is, with
        // nothing merged in.
        if (!ids.empty()) continue;
        for (const std::string& path : Engine::Resources::Store().Ids(files)) {
            // Cuts after the prefix's last slash, not after the whole prefix:
            // "GameData/MapObjects/TankA" found by "GameData/MapObjects/Tank" gives "TankA", not
            // "A".
            ids.push_back(path.substr(files.rfind('/') + 1));
        }
    }
}

}  // namespace Vornholt::Game::Core
