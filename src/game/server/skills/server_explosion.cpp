/*
 * Moves and grows an explosion tick by tick and raises an event for what it touches. `OnTick`
 * moves first, then enlarges the scale, then reports, so the hits belong to the new place and
 * size. An explosion without a target stays where it is but grows all the same.
 */
#include "game/server/skills/server_explosion.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/core/records/effect_specifications.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_destructible_object.h"

namespace Vornholt::Game::Server {

namespace {

const ServerObjectEntry<ServerExplosion, Core::ExplosionSpecification> explosionEntry;

std::vector<Engine::Collider*> HitCollidersWithin(const Vector3& center, float radius) {
    std::vector<Engine::Collider*> colliders;
    Engine::Physics::OverlapSphere(center, radius, Core::CommonStatics::UnitHitLayerMask, colliders);
    return colliders;
}

}  // namespace

ServerExplosion::ServerExplosion(const Core::ExplosionSpecification& specification, const ObjectOrigin& origin)
    : ServerMapObject(specification, origin), specification_(specification) {
    AddKind<ServerExplosion>();
}

void ServerExplosion::SetTarget(FlightTarget target) {
    // `DirectionDistance` is measured from here, so a new target starts the measurement afresh.
    startPosition_ = Position();
    guidance_.SetTarget(std::move(target));
}

void ServerExplosion::OnTick() {
    ServerMapObject::OnTick();
    // The base tick may have destroyed the object, and then it must not report once more.
    if (Destroyed()) return;
    const float seconds = MapService().SecondsPerTick();
    if (guidance_.Target()) Move(seconds);
    // At speed 2 and 0.1 seconds per tick the scale goes from 1 to 1.2, and a radius of 4 becomes
    // 4.8. The maximum caps it.
    scale_ = std::min(specification_.MaxExplosionRadiusScale, scale_ + specification_.ExplosionSpeed * seconds);
    ReportObjectsInside();
}

void ServerExplosion::Move(float seconds) {
    const auto followed = guidance_.Target()->Object;
    // When the followed object is lost, the present position becomes the target. The explosion
    // halts there, and the clients are told through the same call.
    if (followed && (followed->IsDead() || followed->ProjectileDisjointing())) SetTarget({.Position = Position()});

    // Bound after the possible `SetTarget` above, which replaces the stored target.
    const FlightTarget& target = *guidance_.Target();
    if (target.DirectionDistance && Distance(Position(), startPosition_) >= *target.DirectionDistance) return;
    const auto [aim, remaining] = Core::MovementHelper::GetNormalizedDirectionAndDistance(
        Position(), target.ForMovement(), specification_.FreezeY);
    // Limited by the remaining way so as not to overshoot: velocity 20 over 0.1 seconds allows 2,
    // but with 1.5 left the step is 1.5.
    const Vector3 step = aim * std::min(remaining, specification_.Velocity * seconds);
    if (step.SqrMagnitude() == 0) return;

    const float angle = AngleTo(aim);
    // `copysign` restores the side after limiting the size: for an angle of -50 and a turn speed
    // of 90, a tick of 0.1 seconds turns by -9. The step follows `aim`, not the facing, so a slow
    // turn does not bend the path.
    const float turn = std::copysign(std::min(std::abs(angle), specification_.TurnSpeed * seconds), angle);
    SetRotation(Rotation() * Quaternion::AngleAxis(turn, Vector3::Up));
    SetPosition(Position() + step);
}

void ServerExplosion::ReportObjectsInside() {
    const Vector3 center = Position();
    const float innerRadius = specification_.InitialInnerExplosionRadius * scale_;
    // Colliders that touch the inner sphere are spared even if they reach beyond it. This goes by
    // collider: an object with another one outside the core is still reported.
    std::vector<Engine::Collider*> spared;
    if (innerRadius > 0) spared = HitCollidersWithin(center, innerRadius);

    for (const Engine::Collider* collider :
         HitCollidersWithin(center, specification_.InitialExplosionRadius * scale_)) {
        ServerMapObject* object = GetServerMapObject(*collider);
        if (!object || object == this || std::ranges::count(spared, collider) > 0) continue;
        const float halfWidth = specification_.ExplosionAngle;
        // The angle counts to either side of forward, so 45 covers a sector of 90 degrees, and
        // from 180 on the test is skipped. It is the object's position that must lie in the
        // sector, not the collider's.
        if (halfWidth >= 180 || std::abs(AngleTo(object->Position() - center)) <= halfWidth) {
            OnCollision.Raise(*this, *object->Shared());
        }
    }
}

float ServerExplosion::AngleTo(const Vector3& direction) const {
    return Core::MovementHelper::AngleAroundAxis(Forward(), direction, Vector3::Up);
}

void ServerExplosion::OnVisibilityChanged(Clients clients, bool visible) {
    ServerMapObject::OnVisibilityChanged(clients, visible);
    guidance_.OnVisibilityChanged(clients, visible);
}

}  // namespace Vornholt::Game::Server
