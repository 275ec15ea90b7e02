/*
 * Holds the parts of a match's interface that can be built from its virtual methods: lookups among
 * participants, ways to address messages, creation and listing of objects, and readings of the map
 * and the economy. The sending helpers select the recipients and leave delivery to the virtual
 * SendTo for one client. Objects pass through `instances`, which registers them and answers the
 * typed lists. A process-wide pointer, set and cleared by constructor and destructor, gives access
 * to code that was not handed its match.
 */
#include "game/server/i_server_map_service.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/text.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/objects/server_tank.h"

namespace Vornholt::Game::Server {

using Common::CapturableObjectType;
using Common::ResearchType;
using Common::Team;

namespace {

// Does not own the match; it is null before the first one is constructed and after the current one
// is destroyed.
IServerMapService* current = nullptr;

}  // namespace

IServerMapService::IServerMapService() { current = this; }

IServerMapService::~IServerMapService() {
    // If a newer match has been constructed meanwhile, the pointer is already that one's and must
    // survive the end of this one.
    if (current == this) current = nullptr;
}

IServerMapService& IServerMapService::Current() {
    if (!current) throw std::runtime_error("no match is hosted in this process");
    return *current;
}

// Participants

Team ServerMapPlayer::Team() const { return Tank ? Tank->Team() : BeginMatchEntry.TeamId; }

void ServerMapPlayer::RestoreHistoricalData(const ServerMapPlayerHistoricData& data) const {
    // The player must have a tank already: it is used here without a test.
    Tank->SetHullPoints(data.hullPoints);
    Tank->SetEnergyPoints(data.energyPoints);
    Tank->SetTokens(data.tokens);
    Tank->SetPosition(data.position);
}

std::vector<ServerMapPlayer*> IServerMapService::GetPlayersOfTeam(Team team) const {
    // Works on a copy, so the service's own list stays whole and the order of the players is kept.
    std::vector<ServerMapPlayer*> players = ConnectedPlayers();
    std::erase_if(players, [&](const ServerMapPlayer* player) { return player->Team() != team; });
    return players;
}

std::vector<ServerMapClient*> IServerMapService::GetClientsOfTeam(Team team) const {
    std::vector<ServerMapClient*> clients;
    for (const auto& client : Clients()) {
        // Spectators can be in the result as well, unlike in GetPlayersOfTeam. The pointers remain
        // owned by the service.
        if (client->Team() == team) clients.push_back(client.get());
    }
    return clients;
}

ServerMapPlayer* IServerMapService::FindPlayerById(int32_t clientId) const {
    const auto found = std::ranges::find(Clients(), clientId, &ServerMapClient::ClientId);
    // An unknown id is an error here, whereas GetHistoricalDataOfPlayer answers it with null.
    if (found == Clients().end()) throw std::out_of_range(Engine::Format("no client has the id {0}", clientId));
    return (*found)->AsPlayer();
}

bool IServerMapService::IsBotsOnlyTeam(Team team) const {
    // A team without players counts as bots only too, since all_of is true for an empty list. A
    // human whose connection is lost is still in the list and makes the answer false.
    return !Common::Teams::IsPlayerTeam(team) || std::ranges::all_of(GetPlayersOfTeam(team), &ServerMapPlayer::IsBot);
}

const std::deque<ServerMapPlayerHistoricData>* IServerMapService::GetHistoricalDataOfPlayer(int32_t clientId) const {
    const auto found = std::ranges::find(ConnectedPlayers(), clientId, &ServerMapPlayer::ClientId);
    // Points into the player's own record, so it is no longer valid once the player is gone.
    return found == ConnectedPlayers().end() ? nullptr : &(*found)->History;
}

std::string IServerMapService::GetPlayersAfkStatusString() const {
    std::string text;
    for (const ServerMapPlayer* player : ConnectedPlayers()) {
        // Bots get no line. A human's line reads like "Player1:afk/sent warning".
        if (player->IsBot()) continue;
        text += Engine::Format("{0}:{1}/{2}\n", player->PlayerName, player->AfkStatus.IsAfk ? "afk" : "online",
                               player->AfkStatus.SentAfkWarning ? "sent warning" : "no warning");
    }
    return text;
}

// Sending

void IServerMapService::SendTo(Team team, const MessageToClient& message) {
    for (const auto& client : Clients()) {
        if (client->Connection && client->Team() == team) SendTo(client.get(), message);
    }
}

void IServerMapService::SendTo(std::span<ServerMapClient* const> clients, const MessageToClient& message) {
    // No client equals a null `self`, so nobody is left out. An empty entry in the span does equal
    // it and is skipped.
    SendToOthers(nullptr, clients, message);
}

void IServerMapService::SendToAll(const MessageToClient& message) { SendToOthers(nullptr, message); }

void IServerMapService::SendToAllIf(const MessageToClient& message, const ClientFilter& predicate) {
    SendToOthersIf(nullptr, message, predicate);
}

void IServerMapService::SendToAllIfElse(const MessageToClient& messageIf, const MessageToClient& messageElse,
                                        const ClientFilter& predicate) {
    for (const auto& client : Clients()) {
        // Each connected client gets exactly one of the two messages, and the predicate is asked
        // once for each.
        if (client->Connection) SendTo(client.get(), predicate(*client) ? messageIf : messageElse);
    }
}

void IServerMapService::SendToOthers(const ServerMapClient* self, const MessageToClient& message) {
    for (const auto& client : Clients()) {
        // The connection is not tested here, because the virtual SendTo sends nothing to clients
        // without one.
        if (client.get() != self) SendTo(client.get(), message);
    }
}

void IServerMapService::SendToOthers(const ServerMapClient* self, std::span<ServerMapClient* const> clients,
                                     const MessageToClient& message) {
    for (const ServerMapClient* client : clients) {
        if (client != self) SendTo(client, message);
    }
}

void IServerMapService::SendToOthersIf(const ServerMapClient* self, const MessageToClient& message,
                                       const ClientFilter& predicate) {
    for (const auto& client : Clients()) {
        // The order of the conditions matters: the predicate is asked only about clients that have
        // a connection and are not `self`.
        if (client.get() != self && client->Connection && predicate(*client)) SendTo(client.get(), message);
    }
}

// Objects

std::shared_ptr<ServerMapObject> IServerMapService::CreateObject(ServerMapPlayer* owner,
                                                                 const Core::MapObjectSpecification* specification,
                                                                 const std::string& name, const Vector3& position,
                                                                 const Quaternion& rotation, Team team,
                                                                 const std::shared_ptr<ServerMapObject>& creator) {
    if (!specification) throw std::logic_error("Can not create an object without specification.");
    // The specification decides which class of object is made; a null result is treated as an
    // error rather than passed on to the caller.
    const auto object = specification->CreateServerMapObject(*this, {name, team, position, rotation}, creator);
    if (!object) throw std::logic_error("Failed to create server map object.");
    // Registration comes before the map's modifier, so the object is already known to the match
    // when the modifier is added.
    instances.AddNetworkInstance(object, *this, owner);

    const auto* mapModifier = Map().MapSpecification().MapModifier.Get();
    auto* modifiable = object->As<ServerModifiableObject>();
    // The object is passed as the second argument too, not its creator. Maps without a modifier
    // and objects that cannot carry one skip this step.
    if (mapModifier && modifiable) modifiable->AddModifier(*mapModifier, *object);
    return object;
}

std::shared_ptr<ServerMapObject> IServerMapService::CreateObject(ServerMapPlayer* owner,
                                                                 const std::string& specificationId,
                                                                 const std::string& name, const Vector3& position,
                                                                 const Quaternion& rotation, Team team,
                                                                 const std::shared_ptr<ServerMapObject>& creator) {
    // If the lookup yields null for the id, the other overload throws.
    return CreateObject(owner, Map().GetMapObjectSpecification(specificationId), name, position, rotation, team,
                        creator);
}

void IServerMapService::AddMapObject(const std::shared_ptr<ServerMapObject>& object, ServerMapPlayer* owner) {
    // Unlike CreateObject, this does not add the map's modifier; a caller that needs it has to add
    // it.
    instances.AddNetworkInstance(object, *this, owner);
}

void IServerMapService::RemoveObject(const ServerMapObject* object) {
    // Null is accepted and ignored. The object is found by its id, so a caller should not touch
    // the pointer afterwards unless it holds a reference of its own.
    if (object) instances.RemoveNetworkInstance(object->InstanceId());
}

std::shared_ptr<Core::IGenericNetworkInstance> IServerMapService::FindInstance(int32_t instanceId) const {
    return instances.Find(instanceId);
}

ObjectList<ServerMapObject> IServerMapService::MapObjects() const { return All<ServerMapObject>(); }
ObjectList<ServerDestructibleObject> IServerMapService::DestructibleObjects() const {
    return All<ServerDestructibleObject>();
}
ObjectList<ServerUnit> IServerMapService::Units() const { return All<ServerUnit>(); }
ObjectList<ServerTank> IServerMapService::Tanks() const { return All<ServerTank>(); }

std::vector<std::shared_ptr<ServerTank>> IServerMapService::GetTanksOfTeam(Team team) const {
    // The result is a new vector of shared pointers: its tanks stay alive while a caller goes
    // through it, even if they are removed from the match meanwhile.
    return AllOfTeam<ServerTank>(team);
}

std::vector<std::shared_ptr<ServerMarchingCreep>> IServerMapService::GetCreepsOfTeam(Team team) const {
    return AllOfTeam<ServerMarchingCreep>(team);
}

ObjectList<ServerControlPoint> IServerMapService::GetControlPoints() const { return All<ServerControlPoint>(); }
ObjectList<ServerPowerUpSpot> IServerMapService::PowerUpSpots() const { return All<ServerPowerUpSpot>(); }

// The map

const Core::ComponentSpecification* IServerMapService::FindComponentSpecification(std::string_view componentId) const {
    return Map().GetComponentSpecification(componentId);
}

const Core::UnitEffectLink* IServerMapService::FindUnitEffectLink(std::string_view effectId) const {
    return Map().GetUnitEffectLink(effectId);
}

float IServerMapService::GlobalMaxAttackSpeed() const { return Map().MapSpecification().GlobalMaxAttackSpeed; }

bool IServerMapService::UseDominationPointPool() const {
    const auto* mode = Map().MapSpecification().GetGameModeSpecification(GameMode());
    // A game mode that the map does not specify uses the pools; in AutoBuyDisabled the same gap
    // means that automatic buying stays on.
    return !mode || mode->UseDominationPointPools;
}

bool IServerMapService::AutoBuyDisabled() const {
    const auto* mode = Map().MapSpecification().GetGameModeSpecification(GameMode());
    return mode && mode->DisableAutoBuy;
}

// Maps a research type to the current value that it raises. A new type that raises a count or
// level needs a case of its own, or it falls to -1, which differs from the 0 of a team that has
// nothing yet.
int32_t IServerMapService::GetCurrentNumUpgrade(ResearchType type, Team team) const {
    switch (type) {
        case ResearchType::UpgradeSentryCount:
            return GetSentryCount(team);
        case ResearchType::UpgradeSentryLevel:
            return GetSentryLevel(team);
        case ResearchType::UpgradeControlPoints:
            return GetCapturableObjectLevel(CapturableObjectType::ControlPoint, team);
        case ResearchType::UpgradeObserverSpots:
            return GetCapturableObjectLevel(CapturableObjectType::ObserverSpot, team);
        case ResearchType::UpgradeResearchStations:
            return GetCapturableObjectLevel(CapturableObjectType::ResearchStation, team);
        default:
            return -1;
    }
}

}  // namespace Vornholt::Game::Server
