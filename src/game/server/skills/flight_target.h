#pragma once

#include <optional>

#include "game/core/motors/movement_helper.h"
#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Server {

/// Where a projectile or an explosion goes. Only one of object, direction and position is set.
struct FlightTarget {
    std::shared_ptr<ServerDestructibleObject> Object{};
    Common::SkeletonPointType ObjectPoint = Common::SkeletonPointType::None;
    std::optional<Vector3> Direction{};
    std::optional<float> DirectionDistance{};  // with a direction
    std::optional<Vector3> Position{};

    Core::MovementTarget ForMovement() const;
};

/// Keeps the target of a flying object, and tells it to the clients, which fly their copies by themselves.
class Guidance {
public:
    explicit Guidance(const ServerMapObject& guided) : guided_(guided) {}

    /// None until one is set.
    const std::optional<FlightTarget>& Target() const { return target_; }
    void SetTarget(FlightTarget target);

    void OnVisibilityChanged(ServerMapObject::Clients clients, bool visible) const;
    /// Sends the position while an object is followed: a client that does not see that object cannot follow it.
    void OnNetworkSync() const;

private:
    const ServerMapObject& guided_;
    std::optional<FlightTarget> target_;
    MessageToClient message_;
};

}  // namespace Vornholt::Game::Server
