#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "game/client/client_fwd.h"

namespace Vornholt::Game::Client {

/// Owns the client's map objects, by instance id. Its lists are in the order of registration, and change only while a
/// message of the server is handled.
class ClientNetworkInstanceManager {
public:
    template <class T>
    using List = std::vector<std::shared_ptr<T>>;

    ClientNetworkInstanceManager() = default;
    ClientNetworkInstanceManager(const ClientNetworkInstanceManager&) = delete;
    ClientNetworkInstanceManager& operator=(const ClientNetworkInstanceManager&) = delete;
    ~ClientNetworkInstanceManager();

    /// Fails for an id that is registered.
    void AddNetworkInstance(const std::shared_ptr<ClientMapObject>& instance, int32_t instanceId, int32_t owner);
    /// Does nothing for an id that is not registered.
    void RemoveNetworkInstance(int32_t instanceId);
    std::shared_ptr<ClientMapObject> Find(int32_t instanceId) const;
    /// False when the id is not registered.
    bool ForwardMessage(int32_t instanceId, const FromServer::BaseMessage& message) const;

    const List<ClientMapObject>& MapObjects() const { return mapObjects_; }
    const List<ClientUnit>& AllUnits() const { return units_; }
    const List<ClientTank>& AllTanks() const { return tanks_; }
    const List<ClientCaptureableObject>& AllCapturableObjects() const { return capturableObjects_; }
    const List<ClientControlPoint>& AllControlPoints() const { return controlPoints_; }

private:
    void ForEachList(const auto& visit);

    std::unordered_map<int32_t, std::shared_ptr<ClientMapObject>> byId_;
    List<ClientMapObject> mapObjects_;
    List<ClientUnit> units_;
    List<ClientTank> tanks_;
    List<ClientCaptureableObject> capturableObjects_;
    List<ClientControlPoint> controlPoints_;
};

}  // namespace Vornholt::Game::Client
