#include "game/server/skills/server_projectile.h"

#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/core/records/effect_specifications.h"
#include "game/server/i_server_map_service.h"

namespace Vornholt::Game::Server {

namespace {
const ServerObjectEntry<ServerProjectile, Core::ProjectileSpecification> projectileEntry;
}

ServerProjectile::ServerProjectile(const Core::ProjectileSpecification& specification, const ObjectOrigin& origin)
    : ServerDestructibleObject(specification, origin), specification_(specification) {
    AddKind<ServerProjectile>();
}

float ServerProjectile::Velocity() const { return specification_.Velocity + mod_.InreasedDriveSpeed; }
float ServerProjectile::TurnSpeed() const { return specification_.TurnSpeed + mod_.InreasedTurnSpeed; }

void ServerProjectile::SetTarget(FlightTarget target) {
    flight_.emplace(specification_, Position(), target.DirectionDistance);
    guidance_.SetTarget(std::move(target));
}

void ServerProjectile::OnTick() {
    ServerDestructibleObject::OnTick();
    if (!flight_ || Destroyed()) return;
    if (const auto followed = guidance_.Target()->Object) {
        if (followed->IsDead()) return Destroy();
        if (followed->ProjectileDisjointing()) SetTarget({.Position = followed->Position()});
    }

    const auto step = flight_->Advance(*this, guidance_.Target()->ForMovement(), Velocity(), TurnSpeed(),
                                       MapService().SecondsPerTick());
    SetRotation(step.Rotation);
    Sweep(step);
    SetPosition(Position() + step.Displacement);
    if (step.ReachesTarget) OnTargetReached.Raise(*this);
}

/// Along the aim, not along the bent path, and at least a metre ahead.
void ServerProjectile::Sweep(const Core::ProjectileFlight::Step& step) {
    std::vector<Engine::CastHit> hits;
    Engine::Physics::SweepSphereAll(Position(), specification_.CollisionRadius, step.Aim,
                                    std::max(1.f, step.Displacement.Magnitude()), Core::CommonStatics::UnitHitLayerMask,
                                    hits);
    for (const Engine::CastHit& hit : hits) {
        ServerMapObject* object = GetServerMapObject(*hit.Collider);
        if (object && object != this) OnCollision.Raise(*this, *object->Shared(), hit);
    }
}

void ServerProjectile::OnNetworkSync() {
    ServerDestructibleObject::OnNetworkSync();
    guidance_.OnNetworkSync();
}

void ServerProjectile::OnVisibilityChanged(Clients clients, bool visible) {
    ServerDestructibleObject::OnVisibilityChanged(clients, visible);
    guidance_.OnVisibilityChanged(clients, visible);
}

}  // namespace Vornholt::Game::Server
