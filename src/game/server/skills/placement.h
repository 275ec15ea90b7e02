#pragma once

#include "game/core/motors/motor_command.h"
#include "game/server/objects/server_map_object.h"

// Where objects are, and what follows when a skill moves them.
namespace Vornholt::Game::Server {

/// What things attach to at that point of the object; none once the object has left the scene.
SceneObject* AnchorOf(const ServerMapObject& object, Common::SkeletonPointType point);

/// For moves that ignore the terrain: the nearest place where a tank can stand, at the same height.
Vector3 NearestDrivablePoint(const Vector3& point);

/// Tells those who see the object that it has jumped, or only turned.
void AnnouncePlacement(ServerMapObject& object, bool withPosition = true);

/// The order that a unit was driving by when a skill began to move it.
class DrivingOrder {
public:
    DrivingOrder() = default;
    explicit DrivingOrder(const ServerUnit& unit);

    /// Stops the unit if it still has this order and was moved another way than the order leads.
    void CancelUnlessAlong(const ServerUnit& unit, const Vector3& displacement) const;

private:
    Core::MotorCommandPtr command_;
};

}  // namespace Vornholt::Game::Server
