/*
 * Turns lists of ids into lists of records. Each list method takes its ids from the loader's
 * shared resources, or from the caller, and passes them with the matching single getter to one
 * helper, which looks them up one by one through the virtual Find. Nothing is kept between calls,
 * so each call builds a new vector, while the records stay with the loader.
 */
#include "game/core/loading/i_resource_loader.h"

#include "game/core/loading/shared_resources.h"
#include "game/core/records/tank_specification.h"

namespace Vornholt::Game::Core {

namespace {

// T follows from the getter that is passed in, so list and getter can't disagree on the class. The
// result has the length and order of the ids: a repeated id is looked up again, and an empty one
// leaves a null in its place.
template <class T>
std::vector<const T*> GetAll(IResourceLoader& loader, const std::vector<std::string>& ids,
                             const T* (IResourceLoader::*get)(std::string_view id)) {
    std::vector<const T*> all;
    for (const std::string& id : ids) all.push_back((loader.*get)(id));
    return all;
}

}  // namespace

std::vector<const SkillSpecification*> IResourceLoader::GetSkillSpecifications(const std::vector<std::string>& ids) {
    return GetAll(*this, ids, &IResourceLoader::GetSkillSpecification);
}

std::vector<const ItemConfigurationSpecification*> IResourceLoader::DefaultItemConfigurations() {
    return GetAll(*this, SharedResources().DefaultItemConfigurationsIds, &IResourceLoader::GetItemConfiguration);
}

std::vector<const ModuleSpecification*> IResourceLoader::Modules() {
    return GetAll(*this, SharedResources().ModuleIds, &IResourceLoader::GetModuleSpecification);
}

std::vector<const TankSpecification*> IResourceLoader::Tanks() {
    std::vector<const TankSpecification*> tanks;
    for (const auto* object : GetAll(*this, SharedResources().TankIds, &IResourceLoader::GetMapObjectSpecification)) {
        // The ids only promise map objects, so the class is checked here. Another kind gives null
        // but keeps its place, so index i still belongs to TankIds[i]: a tank, a wall and a tank
        // give tank, null, tank.
        tanks.push_back(dynamic_cast<const TankSpecification*>(object));
    }
    return tanks;
}

std::vector<const TankDesignSpecification*> IResourceLoader::TankDesigns() {
    return GetAll(*this, SharedResources().TankDesignIds, &IResourceLoader::GetTankDesignSpecification);
}

std::vector<const ComponentSpecification*> IResourceLoader::Components() {
    return GetAll(*this, SharedResources().ComponentIds, &IResourceLoader::GetComponentSpecification);
}

std::vector<const TankDroneSpecification*> IResourceLoader::TankDrones() {
    return GetAll(*this, SharedResources().TankDroneIds, &IResourceLoader::GetTankDroneSpecification);
}

std::vector<const MapObjectSpecification*> IResourceLoader::MapObjects() {
    return GetAll(*this, SharedResources().MapObjectIds, &IResourceLoader::GetMapObjectSpecification);
}

std::vector<const SkillSpecification*> IResourceLoader::Skills() {
    return GetAll(*this, SharedResources().SkillIds, &IResourceLoader::GetSkillSpecification);
}

std::vector<const SupplySpecification*> IResourceLoader::Supplies() {
    return GetAll(*this, SharedResources().SupplyIds, &IResourceLoader::GetSupplySpecification);
}

std::vector<const IModifierSpecification*> IResourceLoader::Modifiers() {
    return GetAll(*this, SharedResources().ModifiersIds, &IResourceLoader::GetModifierSpecification);
}

}  // namespace Vornholt::Game::Core
