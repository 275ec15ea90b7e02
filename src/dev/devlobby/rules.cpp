#include "dev/devlobby/rules.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/resources.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "net/common/tank_meta_data.h"

namespace Vornholt::Dev {

Catalogue Catalogue::Load() {
    const auto shared = Engine::Resources::Load<Game::Core::SharedResources>("SharedResources");
    if (!shared) throw std::runtime_error("The game's assets were not found.");

    Game::Core::CachedResourceLoader records(shared, nullptr);
    Catalogue catalogue{{}, shared->ComponentIds, shared->SupplyIds};
    for (const Common::TankMetaData& tank : Common::TankMetaData::AllTanks()) {
        if (tank.IsDeveloperTank || !std::ranges::count(shared->TankIds, tank.TankId)) continue;
        const auto role = Engine::FromName<Common::TankRole>(tank.TankRole);
        const auto* record =
            dynamic_cast<const Game::Core::TankSpecification*>(records.GetMapObjectSpecification(tank.TankId));
        catalogue.Tanks.push_back(
            {std::string(tank.TankId), role.value(), tank.BotTank, record && record->Drone ? record->Drone->Id : ""});
    }
    return catalogue;
}

const Catalogue::Tank* Catalogue::FindTank(std::string_view id) const {
    const auto found = std::ranges::find(Tanks, id, &Tank::Id);
    return found == Tanks.end() ? nullptr : &*found;
}

}  // namespace Vornholt::Dev
