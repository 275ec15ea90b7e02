#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/enum.h"
#include "game/core/loading/loader_request.h"

namespace Vornholt::Game::Core {

struct SharedResources;

/// What the catalogue can be asked for.
ENUM(RecordKind, int32_t, TankDrone, TankDesign, Modifier, Module, MapObject, ItemConfiguration, Component, Supply,
     SoundEffect, Skill, UnitEffect, Model, Achievement, Map);

/// Where all code finds the records of the game, by id. Loaded ones are shared and constant.
///
/// An empty id gives none. A missing one fails with "couldn't load ", the class and the id. An id of a modifier may
/// also name a component or a module, one of a skill also a supply or a research.
///
/// `Get…Async` answers a request; only map objects take their time, all others are there at once.
struct IResourceLoader {
    virtual ~IResourceLoader() = default;

    const TankDroneSpecification* GetTankDroneSpecification(std::string_view id) {
        return Get<TankDroneSpecification>(RecordKind::TankDrone, id);
    }
    const TankDesignSpecification* GetTankDesignSpecification(std::string_view id) {
        return Get<TankDesignSpecification>(RecordKind::TankDesign, id);
    }
    const IModifierSpecification* GetModifierSpecification(std::string_view id) {
        return Get<IModifierSpecification>(RecordKind::Modifier, id);
    }
    const ModuleSpecification* GetModuleSpecification(std::string_view id) {
        return Get<ModuleSpecification>(RecordKind::Module, id);
    }
    const MapObjectSpecification* GetMapObjectSpecification(std::string_view id) {
        return Get<MapObjectSpecification>(RecordKind::MapObject, id);
    }
    const ItemConfigurationSpecification* GetItemConfiguration(std::string_view id) {
        return Get<ItemConfigurationSpecification>(RecordKind::ItemConfiguration, id);
    }
    const ComponentSpecification* GetComponentSpecification(std::string_view id) {
        return Get<ComponentSpecification>(RecordKind::Component, id);
    }
    const SupplySpecification* GetSupplySpecification(std::string_view id) {
        return Get<SupplySpecification>(RecordKind::Supply, id);
    }
    const SoundEffectSpecification* GetSoundEffectSpecification(std::string_view id) {
        return Get<SoundEffectSpecification>(RecordKind::SoundEffect, id);
    }
    const SkillSpecification* GetSkillSpecification(std::string_view id) {
        return Get<SkillSpecification>(RecordKind::Skill, id);
    }
    const UnitEffectLink* GetUnitEffectLink(std::string_view id) {
        return Get<UnitEffectLink>(RecordKind::UnitEffect, id);
    }
    const ModelLink* GetModel(std::string_view id) { return Get<ModelLink>(RecordKind::Model, id); }
    const AchievementSpecification* GetAchievement(std::string_view id) {
        return Get<AchievementSpecification>(RecordKind::Achievement, id);
    }
    const MapSpecification* GetMapSpecification(std::string_view id) {
        return Get<MapSpecification>(RecordKind::Map, id);
    }

    LoaderRequest<TankDroneSpecification> GetTankDroneSpecificationAsync(std::string_view id) {
        return GetAsync<TankDroneSpecification>(RecordKind::TankDrone, id);
    }
    LoaderRequest<TankDesignSpecification> GetTankDesignSpecificationAsync(std::string_view id) {
        return GetAsync<TankDesignSpecification>(RecordKind::TankDesign, id);
    }
    LoaderRequest<IModifierSpecification> GetModifierSpecificationAsync(std::string_view id) {
        return GetAsync<IModifierSpecification>(RecordKind::Modifier, id);
    }
    LoaderRequest<ModuleSpecification> GetModuleSpecificationAsync(std::string_view id) {
        return GetAsync<ModuleSpecification>(RecordKind::Module, id);
    }
    LoaderRequest<MapObjectSpecification> GetMapObjectSpecificationAsync(std::string_view id) {
        return GetAsync<MapObjectSpecification>(RecordKind::MapObject, id);
    }
    LoaderRequest<ItemConfigurationSpecification> GetItemConfigurationAsync(std::string_view id) {
        return GetAsync<ItemConfigurationSpecification>(RecordKind::ItemConfiguration, id);
    }
    LoaderRequest<ComponentSpecification> GetComponentSpecificationAsync(std::string_view id) {
        return GetAsync<ComponentSpecification>(RecordKind::Component, id);
    }
    LoaderRequest<SupplySpecification> GetSupplySpecificationAsync(std::string_view id) {
        return GetAsync<SupplySpecification>(RecordKind::Supply, id);
    }
    LoaderRequest<SoundEffectSpecification> GetSoundEffectSpecificationAsync(std::string_view id) {
        return GetAsync<SoundEffectSpecification>(RecordKind::SoundEffect, id);
    }
    LoaderRequest<SkillSpecification> GetSkillSpecificationAsync(std::string_view id) {
        return GetAsync<SkillSpecification>(RecordKind::Skill, id);
    }
    LoaderRequest<UnitEffectLink> GetUnitEffectLinkAsync(std::string_view id) {
        return GetAsync<UnitEffectLink>(RecordKind::UnitEffect, id);
    }
    LoaderRequest<ModelLink> GetModelAsync(std::string_view id) { return GetAsync<ModelLink>(RecordKind::Model, id); }
    LoaderRequest<AchievementSpecification> GetAchievementAsync(std::string_view id) {
        return GetAsync<AchievementSpecification>(RecordKind::Achievement, id);
    }
    LoaderRequest<MapSpecification> GetMapSpecificationAsync(std::string_view id) {
        return GetAsync<MapSpecification>(RecordKind::Map, id);
    }

    /// One for each id, in their order.
    std::vector<const SkillSpecification*> GetSkillSpecifications(const std::vector<std::string>& ids);

    // All that are listed in the shared resources.
    std::vector<const ItemConfigurationSpecification*> DefaultItemConfigurations();
    std::vector<const ModuleSpecification*> Modules();
    /// None in the place of an id that names another map object.
    std::vector<const TankSpecification*> Tanks();
    std::vector<const TankDesignSpecification*> TankDesigns();
    std::vector<const ComponentSpecification*> Components();
    std::vector<const TankDroneSpecification*> TankDrones();
    std::vector<const MapObjectSpecification*> MapObjects();
    std::vector<const SkillSpecification*> Skills();
    std::vector<const SupplySpecification*> Supplies();
    std::vector<const IModifierSpecification*> Modifiers();

    // What a loader has to do. The result points to an object of the kind's class.
    virtual void* Find(RecordKind kind, std::string_view id) = 0;
    virtual std::shared_ptr<LoadState> FindAsync(RecordKind kind, std::string_view id) = 0;
    virtual const Core::SharedResources& SharedResources() const = 0;

private:
    template <class T>
    const T* Get(RecordKind kind, std::string_view id) {
        return static_cast<const T*>(Find(kind, id));
    }
    template <class T>
    LoaderRequest<T> GetAsync(RecordKind kind, std::string_view id) {
        return LoaderRequest<T>(FindAsync(kind, id));
    }
};

}  // namespace Vornholt::Game::Core
