#pragma once

#include "game/server/skills/flight_target.h"

namespace Vornholt::Game::Server {

/// A growing sphere, perhaps hollow or narrowed to a sector, that may travel. It reports all that is inside, whatever
/// its team, until its life time is over.
class ServerExplosion final : public ServerMapObject {
public:
    ServerExplosion(const Core::ExplosionSpecification& specification, const ObjectOrigin& origin);

    /// In each tick, for each collider inside.
    Engine::Event<ServerExplosion&, ServerMapObject&> OnCollision;

    void SetTarget(FlightTarget target);

private:
    void OnTick() override;
    void OnNetworkSync() override { guidance_.OnNetworkSync(); }
    void OnVisibilityChanged(Clients clients, bool visible) override;
    bool SendCreateInstantly(Common::Team) const override { return false; }
    void Move(float seconds);
    void ReportObjectsInside();
    float AngleTo(const Vector3& direction) const;

    const Core::ExplosionSpecification& specification_;
    Guidance guidance_{*this};
    Vector3 startPosition_;
    float scale_ = 1;
};

}  // namespace Vornholt::Game::Server
