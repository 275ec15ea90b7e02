#include "game/core/loading/i_resource_loader.h"

#include "game/core/loading/shared_resources.h"
#include "game/core/records/tank_specification.h"

namespace Vornholt::Game::Core {

namespace {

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

}  // namespace Vornholt::Game::Core
