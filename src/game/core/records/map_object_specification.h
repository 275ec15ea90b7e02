#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/factory_table.h"
#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"
#include "net/common/team.h"

namespace Vornholt::Game::Server {
class ServerMapObject;
struct IServerMapService;
}  // namespace Vornholt::Game::Server

namespace Vornholt::Game::Client {
class ClientMapObject;
class ClientMapService;
}  // namespace Vornholt::Game::Client

namespace Vornholt::Game::Core {

/// How a map object comes into the world.
struct MapObjectSetup {
    std::string Name;
    Common::Team Team = Common::Team::TeamNeutral;
    Vector3 Position;
    Quaternion Rotation;
};

/// What a kind of map object is, for both sides. The values are those it starts with; modifiers add to them.
struct MapObjectSpecification : CatalogueRecord {
    Ref<SceneObject> Model;
    /// The server takes `ServerModel` instead, even if there is none.
    bool UseServerModel = false;
    Ref<SceneObject> ServerModel;
    float SightRadius = 0;                                       // metres
    float LifeTimeSec = std::numeric_limits<float>::infinity();  // unlimited
    /// Seen by every team although it is cloaked.
    bool Uncovered = false;
    bool Cloaked = false;
    bool Detector = false;
    /// Seen by every team wherever it stands.
    bool Unhidden = false;
    bool HideIfNotVisible = true;
    /// Entries may be empty.
    std::vector<EventTriggeredSkillSpecificationLink> EventTriggeredSkills;

    /// Made by the layer that has the server's class for this record, see `ServerMapObjects`.
    std::shared_ptr<Server::ServerMapObject> CreateServerMapObject(
        Server::IServerMapService& mapService, const MapObjectSetup& setup,
        const std::shared_ptr<Server::ServerMapObject>& creator = nullptr) const;
    /// The caller registers it with its instance id and owner.
    std::shared_ptr<Client::ClientMapObject> CreateClientMapObject(Client::ClientMapService& mapService,
                                                                   const MapObjectSetup& setup) const;

    static void Fields(auto&& f) {
        f(Extends<MapObjectSpecification, CatalogueRecord>);
        f(Member<&MapObjectSpecification::Model>);
        f(Member<&MapObjectSpecification::UseServerModel>);
        f(Member<&MapObjectSpecification::ServerModel>);
        f(Member<&MapObjectSpecification::SightRadius>);
        f(Member<&MapObjectSpecification::LifeTimeSec>);
        f(Member<&MapObjectSpecification::Uncovered>);
        f(Member<&MapObjectSpecification::Cloaked>);
        f(Member<&MapObjectSpecification::Detector>);
        f(Member<&MapObjectSpecification::Unhidden>);
        f(Member<&MapObjectSpecification::HideIfNotVisible>);
        f(Member<&MapObjectSpecification::EventTriggeredSkills>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
    virtual void InternPreloadModel(PreloadPass& pass) const;
};

// Filled by the layers of the two sides, one entry for each class of records that has map objects.
using ServerMapObjects =
    FactoryTable<MapObjectSpecification, std::shared_ptr<Server::ServerMapObject>, Server::IServerMapService&,
                 const MapObjectSetup&, const std::shared_ptr<Server::ServerMapObject>&>;
using ClientMapObjects = FactoryTable<MapObjectSpecification, std::shared_ptr<Client::ClientMapObject>,
                                      Client::ClientMapService&, const MapObjectSetup&>;

}  // namespace Vornholt::Game::Core
