/*
 * Turns the server's announcements of units into client objects. A table pairs specification types
 * with the client classes made for them; OnCreateUnit finds the record, has it create the object,
 * registers that under its instance id, colours it and raises the events. Ids in unannounced_ are
 * struck off as their objects are announced again, and RemoveUnannouncedInstances then drops the
 * objects whose ids are left. The other methods search the objects that exist.
 */
#include "client/context/client_configuration.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_npcs.h"
#include "game/client/objects/client_objectives.h"
#include "game/client/objects/client_skill_objects.h"
#include "game/client/objects/client_tank.h"
#include "game/core/models/unit_material_manager.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Client {

namespace {

const Logger creationLog = Logger::Get("ClientMapService");

// The default initialiser of Entry holds the whole factory, so naming a record type and an object
// type is enough to get one.
template <class Record, class Object>
struct Makes {
    Core::ClientMapObjects::Entry<Record> Entry = [](const Record& record, ClientMapService& mapService,
                                                     const Core::MapObjectSetup& setup) {
        const std::shared_ptr<ClientMapObject> object = std::make_shared<Object>(mapService, record);
        // Create runs after the constructor, when a shared_ptr owns the object and virtual calls
        // reach the most derived class.
        object->Create(setup);
        return object;
    };
};

using namespace Core;
// Constructing the tuple constructs one Entry for each row, while statics are initialised. A new
// pair of record and client class needs a row here.
const std::tuple<
    // clang-format off
    Makes<BaseBarrierSpecification,          ClientBaseBarrier>,
    Makes<BaseDefenseSpecification,          ClientBaseDefense>,
    Makes<BaseSpecification,                 ClientBase>,
    Makes<BaseTargetSpecification,           ClientBaseTarget>,
    Makes<ControlPointSpecification,         ClientControlPoint>,
    Makes<ControlTowerSpecification,         ClientControlTower>,
    Makes<CreepCampSpecification,            ClientCreepCamp>,
    Makes<CreepSpecification,                ClientCreep>,
    Makes<DestructibleBuildingSpecification, ClientDestructibleBuilding>,
    Makes<ExplosionSpecification,            ClientExplosion>,
    Makes<HideoutSpecification,              ClientHideout>,
    Makes<MapEffectSpecification,            ClientEffect>,
    Makes<MapLinkedEffectSpecification,      ClientLinkedEffect>,
    Makes<MarchingCreepSpecification,        ClientMarchingCreep>,
    Makes<ObserverSpotSpecification,         ClientObserverSpot>,
    Makes<PowerUpSpotSpecification,          ClientPowerUpSpot>,
    Makes<ProjectileSpecification,           ClientProjectile>,
    Makes<ResearchSpotSpecification,         ClientResearchSpot>,
    Makes<ResearchStationSpecification,      ClientResearchStation>,
    Makes<SentrySpecification,               ClientSentry>,
    Makes<SkillUnitSpecification,            ClientSkillUnit>,
    Makes<TankSpecification,                 ClientTank>,
    Makes<UnitSpecification,                 ClientUnit>>
    // clang-format on
    clientObjects;

void Paint(Engine::Renderer& renderer, const Color& color) {
    const Ref<Engine::Material> material = renderer.OwnMaterial();
    if (material) material->Color = {color.R, color.G, color.B, material->Color.A};  // as transparent as authored
}

/// Tanks keep their own paint.
void GiveTeamColor(ClientMapObject& object, bool isOwnTeam) {
    if (object.AsTank()) return;
    const ClientConfiguration& colors = Configuration();
    const Color color = isOwnTeam ? colors.MyTeamColorMapObjects : colors.OtherTeamColorMapObjects;
    const SceneObject& root = *object.UnitObject();

    UnitMaterialManager::Changes changes;
    changes.MainColor = color;
    for (auto* materials : root.GetComponentsInChildren<UnitMaterialManager>()) materials->ChangeMaterials(changes);
    // For a barrier every mesh renderer is painted. For a base it is only the renderers on the
    // descendant with the name below, and a base without that descendant is left as it is.
    if (dynamic_cast<ClientBaseBarrier*>(&object)) {
        for (auto* renderer : root.GetComponentsInChildren<Engine::MeshRenderer>()) Paint(*renderer, color);
    } else if (const SceneObject* flag =
                   dynamic_cast<ClientBase*>(&object) ? root.FindDescendant("TeamColorObject") : nullptr) {
        for (auto* renderer : flag->GetComponents<Engine::Renderer>()) Paint(*renderer, color);
    }
}

}  // namespace

void ClientMapService::OnCreateUnit(const FromServer::CreateUnit& message) {
    // The server announces all its objects at every login.
    if (const auto known = instances_.Find(message.InstanceId)) {
        // erase tells whether the id was still awaited, so a repeated announcement calls
        // OnAnnouncedAgain only once. The rest of the message is ignored for a known object.
        if (unannounced_.erase(message.InstanceId)) known->OnAnnouncedAgain();
        return;
    }
    const Common::Team team = Common::TeamExtensions::ToTeam(message.Team);
    // The team is a converted number and may match no declared value. The checks come before
    // anything is created or registered, so a rejected message leaves no half-made unit behind.
    if (!Engine::IsDeclared(team) || !message.Position.IsFinite() || !message.Rotation.IsFinite()) {
        throw std::invalid_argument(Engine::Format("The team or the place of the new {0} is invalid", message.UnitId));
    }
    const auto& record = Engine::Require(map_.GetMapObjectSpecification(message.UnitId.value_or("")));
    const std::shared_ptr<ClientMapObject> object =
        record.CreateClientMapObject(*this, {message.Name.value_or(""), team, message.Position, message.Rotation});
    // Registered before the events below are raised, so that their listeners can already find the
    // object by its id.
    instances_.AddNetworkInstance(object, message.InstanceId, message.OwnerId);
    // The objects that a player's skills make have his owner id, and no name.
    std::string& ownerName = playerNames_[message.OwnerId];
    // A message without a name must not erase one that an earlier message stored for the same
    // owner.
    if (message.PlayerName && !message.PlayerName->empty()) ownerName = *message.PlayerName;
    GiveTeamColor(*object, team == playerTeam_);

    if (const auto tank = std::dynamic_pointer_cast<ClientTank>(object)) {
        creationLog.Debug(Engine::Format("Instantiated a tank for team: {0}, own team: {1}", team, playerTeam_));
        if (tank->Mine()) {
            // Set before the event, so that a listener that asks for the player's tank gets this
            // one.
            playerTank_ = tank;
            OnPlayerTankCreated.RaiseGuarded(*this, *tank);
        }
    }
    // Raised for every new object, not just for tanks. A control tower joins controlTowers_ only
    // afterwards, so listeners do not find it there yet.
    OnTankInstantiateNotification.RaiseGuarded(*object, message.InstanceId);
    if (auto tower = std::dynamic_pointer_cast<ClientControlTower>(object)) controlTowers_.push_back(std::move(tower));
}

ClientMapService::List<ClientMapObject> ClientMapService::ThemeIntensityMagnifiers() const {
    // Control points count whichever team holds them; of the units, only base defences that are
    // not of the player's team are added, after the points.
    List<ClientMapObject> found(AllControlPoints().begin(), AllControlPoints().end());
    std::ranges::copy_if(AllUnits(), std::back_inserter(found), [this](const auto& unit) {
        return dynamic_cast<ClientBaseDefense*>(unit.get()) && unit->Team() != playerTeam_;
    });
    return found;
}

std::shared_ptr<ClientMapObject> ClientMapService::ClientInstance(const Core::MapObjectSpecification& record) const {
    // Compares addresses, not contents: the caller must pass the very record that the object was
    // made from. The search runs backwards, so of several objects with one record the last in the
    // list is returned.
    const auto found = std::find_if(MapObjects().rbegin(), MapObjects().rend(),
                                    [&](const auto& object) { return &object->Specification() == &record; });
    return found == MapObjects().rend() ? nullptr : *found;
}

void ClientMapService::RemoveUnannouncedInstances() {
    // The set is emptied before the loop, which runs over the old content. Removing an instance
    // can thus not disturb the iteration, and a second call finds nothing to do.
    for (const int32_t instanceId : std::exchange(unannounced_, {})) instances_.RemoveNetworkInstance(instanceId);
}

}  // namespace Vornholt::Game::Client
