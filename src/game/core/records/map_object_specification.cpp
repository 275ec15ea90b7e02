/*
 * Turns a record into live objects through the factory tables of the two sides, and gets ready
 * what such an object needs: its template, its model and the skills it triggers.
 */
#include "game/core/records/map_object_specification.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/records/preload_pass.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

std::shared_ptr<Server::ServerMapObject> MapObjectSpecification::CreateServerMapObject(
    Server::IServerMapService& mapService, const MapObjectSetup& setup,
    const std::shared_ptr<Server::ServerMapObject>& creator) const {
    return ServerMapObjects::Create(*this, mapService, setup, creator);
}

std::shared_ptr<Client::ClientMapObject> MapObjectSpecification::CreateClientMapObject(
    Client::ClientMapService& mapService, const MapObjectSetup& setup) const {
    return ClientMapObjects::Create(*this, mapService, setup);
}

void MapObjectSpecification::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetMapObjectSpecification(Id);  // from now on the loader has it at hand
    pass.PoolObject(pass.MapObjectObjectTemplate);
    // Virtual, so a derived record can pool something else here and keep the other steps of the
    // preload.
    InternPreloadModel(pass);
    for (const EventTriggeredSkillSpecificationLink& skill : EventTriggeredSkills) {
        if (skill) skill->Preload(pass);
    }
}

void MapObjectSpecification::InternPreloadModel(PreloadPass& pass) const {
    // Both conditions must hold for ServerModel; a pass that is not the server's takes Model
    // whatever the flag says.
    pass.PoolObject(pass.Server && UseServerModel ? ServerModel : Model);
}

}  // namespace Vornholt::Game::Core
