#pragma once

#include "game/core/motors/projectile_flight.h"
#include "game/server/objects/server_destructible_object.h"
#include "game/server/skills/flight_target.h"

namespace Engine {
struct CastHit;
}

namespace Vornholt::Game::Server {

/// Flies to its target and reports all that it touches, whatever its team. Its task decides what a hit does, and ends
/// it.
class ServerProjectile final : public ServerDestructibleObject {
public:
    ServerProjectile(const Core::ProjectileSpecification& specification, const ObjectOrigin& origin);

    /// In each tick, for each collider touched.
    Engine::Event<ServerProjectile&, ServerMapObject&, const Engine::CastHit&> OnCollision;
    /// In each tick in which it is at its target.
    Engine::Event<ServerProjectile&> OnTargetReached;

    float Velocity() const;
    float TurnSpeed() const;
    /// The flight begins anew from where the projectile is.
    void SetTarget(FlightTarget target);

private:
    void OnTick() override;
    void OnNetworkSync() override;
    void OnVisibilityChanged(Clients clients, bool visible) override;
    bool SendCreateInstantly(Common::Team) const override { return false; }
    void Sweep(const Core::ProjectileFlight::Step& step);

    const Core::ProjectileSpecification& specification_;
    Guidance guidance_{*this};
    std::optional<Core::ProjectileFlight> flight_;
};

}  // namespace Vornholt::Game::Server
