/*
 * Keeps map objects under their instance id and also in a list for each kind that their dynamic
 * type matches, so that a tank stands among the tanks and among all map objects. An object hears
 * of its registration once it can be found, and of its removal while it still can be.
 */
#include "game/client/client_network_instance_manager.h"

#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_tank.h"
#include "protocol/match/server_to_client/base_message.h"

namespace Vornholt::Game::Client {

ClientNetworkInstanceManager::~ClientNetworkInstanceManager() {
    for (const auto& object : mapObjects_) object->DropReferences();
}

void ClientNetworkInstanceManager::ForEachList(const auto& visit) {
    visit(mapObjects_);
    visit(units_);
    visit(tanks_);
    visit(capturableObjects_);
    visit(controlPoints_);
}

void ClientNetworkInstanceManager::AddNetworkInstance(const std::shared_ptr<ClientMapObject>& instance,
                                                      int32_t instanceId, int32_t owner) {
    // An id that is taken leaves the map as it was, and the throw comes before a list has changed.
    if (!byId_.emplace(instanceId, instance).second) {
        throw std::invalid_argument("The instance id " + std::to_string(instanceId) + " is taken");
    }
    ForEachList([&]<class T>(List<T>& list) {
        if (auto ofThisKind = std::dynamic_pointer_cast<T>(instance)) list.push_back(std::move(ofThisKind));
    });
    instance->OnNetworkInstanceInitialized(instanceId, owner);
}

void ClientNetworkInstanceManager::RemoveNetworkInstance(int32_t instanceId) {
    // This copy keeps the object alive until the lists have let go of it too.
    const std::shared_ptr<ClientMapObject> instance = Find(instanceId);
    if (!instance) return;
    Engine::Guarded([&] { instance->OnNetworkInstanceRemoved(); });
    byId_.erase(instanceId);
    ForEachList([&](auto& list) { std::erase(list, instance); });
}

std::shared_ptr<ClientMapObject> ClientNetworkInstanceManager::Find(int32_t instanceId) const {
    const auto found = byId_.find(instanceId);
    return found == byId_.end() ? nullptr : found->second;
}

bool ClientNetworkInstanceManager::ForwardMessage(int32_t instanceId, const FromServer::BaseMessage& message) const {
    // Held by a copy, the object outlives a handler that removes it.
    const std::shared_ptr<ClientMapObject> instance = Find(instanceId);
    if (instance) instance->MessageActions.ProcessEvent(message);
    return instance != nullptr;
}

}  // namespace Vornholt::Game::Client
