/*
 * Registers map objects under rising ids, tells them when they enter, leave or meet a returning
 * client, and keeps the indexes by kind in step with the registry. Additions and removals go to
 * the indexes that exist; `AddKind` fills a later one from the registry.
 */
#include "game/server/server_network_instance_manager.h"

#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Server {

void ServerNetworkInstanceManager::AddNetworkInstance(const std::shared_ptr<ServerMapObject>& instance,
                                                      IServerMapService& service, ServerMapPlayer* owner) {
    const int32_t instanceId = ++serverInstanceId_;
    networkInstances_[instanceId].Object = instance;
    for (const auto& kind : kinds_) {
        if (kind) kind->Offer(instanceId, instance);
    }
    try {
        instance->OnNetworkInstanceInitialized(service, instanceId, owner);
    } catch (...) {
        // Half an object would fail in every tick, and its owner may not outlive the failure.
        RemoveNetworkInstance(instanceId);
        throw;
    }
}

void ServerNetworkInstanceManager::RemoveNetworkInstance(int32_t instanceId) {
    const auto found = networkInstances_.find(instanceId);
    // `Leaving` is set in the same step, so a second call for this id, say from the object's own
    // callback, returns at once.
    if (found == networkInstances_.end() || std::exchange(found->second.Leaving, true)) return;
    // Keeps the object alive until the indexes have let go of it, even if the registry held the
    // last reference.
    const std::shared_ptr<ServerMapObject> instance = found->second.Object;
    Engine::Guarded([&] { instance->OnNetworkInstanceRemoved(); });
    networkInstances_.erase(instanceId);
    for (const auto& kind : kinds_) {
        if (kind) kind->Remove(instanceId);
    }
}

void ServerNetworkInstanceManager::ReconnectNetworkInstances(ServerMapClient& client) const {
    for (const auto& instance : All<ServerMapObject>()) instance->OnNetworkInstanceReconnect(client);
}

// Looks up the highest id anew each round, because a callback may remove or add others.
void ServerNetworkInstanceManager::RemoveAll() {
    // The youngest first: a projectile or a sentry goes before what made it.
    while (!networkInstances_.empty()) RemoveNetworkInstance(networkInstances_.rbegin()->first);
}

std::shared_ptr<ServerMapObject> ServerNetworkInstanceManager::Find(int32_t instanceId) const {
    const auto found = networkInstances_.find(instanceId);
    return found == networkInstances_.end() ? nullptr : found->second.Object;
}

size_t ServerNetworkInstanceManager::NewKindIndex() {
    static size_t kinds = 0;
    return kinds++;
}

void ServerNetworkInstanceManager::AddKind(size_t index, std::unique_ptr<Kind> kind) const {
    for (const auto& [instanceId, entry] : networkInstances_) kind->Offer(instanceId, entry.Object);
    // Indexes are counted process-wide, so a manager may skip some: at size 1, index 3 makes the
    // size 4 and leaves 1 and 2 null, hence the null checks above.
    if (index >= kinds_.size()) kinds_.resize(index + 1);
    kinds_[index] = std::move(kind);
}

}  // namespace Vornholt::Game::Server
