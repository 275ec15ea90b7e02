/*
 * Corrects a motor's position after it has moved: the unit is first pushed out of colliders it
 * overlaps, then brought back onto the navigation mesh, then set upright at height zero. The
 * result tells the motor's tick whether the move may stand. A separate step reports what a forced
 * movement runs into, and two overlapping motors can be parted directly.
 */
#include <algorithm>
#include <stdexcept>

#include "engine/core/engine_log.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/objects/i_unit.h"
#include "game/core/physics_motors/unit_movement_motor.h"

// What keeps a unit with a physics motor on the ground and out of others.
namespace Vornholt::Game::Core {

namespace {
const Logger& MotorLog() {
    static const Logger log = Logger::Get("UnitMovementMotor");
    return log;
}
}  // namespace

// Doubles the search radius from 1 up to 4096, so ground 3 metres away is found at the third try,
// with radius 4. Without any ground the position comes back unchanged, and the caller cannot tell
// this from standing on ground.
Vector3 FindNearestGround(const Vector3& position) {
    constexpr float farthest = 4096;  // metres; larger than any map
    for (float distance = 1; distance <= farthest; distance *= 2) {
        const auto ground = Engine::Navigation::Sample(position, distance, NavMeshLayerMask::DefaultLayerMask);
        if (ground) return *ground;
    }
    MotorLog().Warn("There is no ground to move on.");
    return position;
}

// False means that an overlap remains, on which UpdateNewtonWithConstraints takes the whole move
// back. The mesh comes after the collisions because a push can carry the unit off it.
bool UnitMovementMotor::ResolveConstraints(float deltaTime) {
    const bool resolved = unit_.IgnoreUnitCollisions() || ResolveCollisions(deltaTime);
    ConstrainToNavMesh();
    Body().SetPlacement(Body().Position().Flat(), Quaternion::Euler(0, Body().Rotation().EulerAngles().Y, 0));
    return resolved;
}

bool UnitMovementMotor::ResolveCollisions(float deltaTime) {
    if (!IsMoving()) return true;
    const auto* own = dynamic_cast<const Engine::SphereCollider*>(MovementCollider());
    if (!own) throw std::logic_error("UnitMovementMotor can only handlde Capsule and ShpereColliders.");

    const auto isOther = [own](const Engine::Collider& collider) { return &collider != own; };
    const Vector3 start = GeometryUtil::SphereColliderToSphereWorldSpace(*own);
    std::vector<Engine::Collider*> others;
    Engine::Physics::OverlapSphere(start, own->Radius(), masks_.Movement, others, isOther);
    Vector3 sphere = start;
    // Against a single neighbour the unit slides along it first; between several it is just pushed
    // out.
    if (others.size() == 1) sphere = HandleCollision(sphere, *others.front(), deltaTime);
    // Each push starts from where the last one left the sphere, so a later one can bring back an
    // earlier overlap; the second query below looks for that.
    for (const Engine::Collider* other : others) PushOutOf(*other, sphere, own->Radius());
    // The collider may sit off the body's origin, so its shift is carried over, not its position.
    Body().SetPosition(Body().Position() + sphere - start);

    // A tenth of the radius is tolerated: with radius 2, others may reach in 0.2 deep.
    Engine::Physics::OverlapSphere(sphere, own->Radius() * 0.9f, masks_.Movement, others, isOther);
    return others.empty();
}

void UnitMovementMotor::PushOutOf(const Engine::Collider& other, Vector3& sphere, float radius) const {
    if (const auto* ball = dynamic_cast<const Engine::SphereCollider*>(&other)) {
        const Vector3 center = GeometryUtil::SphereColliderToSphereWorldSpace(*ball);
        sphere = GeometryUtil::ShiftToMinDistance(sphere, center, ball->Radius() + radius);
    } else if (dynamic_cast<const Engine::MeshCollider*>(&other)) {
        const Vector3 direction = (other.Object()->Position() - Position()).Normalized();
        const auto hit = Engine::Physics::RayCollider(other, Position(), direction, radius);
        if (hit) sphere = GeometryUtil::ShiftToMinDistance(sphere, hit->Point, radius);
    } else {
        Engine::EngineLog::Write(Engine::EngineLogType::Warning,
                                 "Only Sphere <--> Sphere collisions are resolved at the moment");
    }
}

// Drops the part of the velocity that points at the other object but keeps the full speed: with
// the other along X, (3, 0, 4) becomes (0, 0, 5).
Vector3 UnitMovementMotor::HandleCollision(const Vector3& position, const Engine::Collider& other, float deltaTime) {
    const Engine::Plane contact((other.Object()->Position() - Position()).Normalized(), Position());
    const Vector3 slide = GeometryUtil::ProjectToPlane(Velocity, contact).Normalized() * Velocity.Magnitude();
    return position + slide * deltaTime;
}

void UnitMovementMotor::ConstrainToNavMesh() {
    if (!IsMoving()) return;
    const Vector3 position = Body().Position(), ground = FindNearestGround(position);
    // A little farther than its edge, or the next tick begins beside it.
    if (!GeometryUtil::Vector3AlmostEqual(ground, position)) {
        Body().SetPosition(position + (ground - position) * 1.1f);
    }
}

void UnitMovementMotor::CheckForForcedMovementCollisions(float deltaTime) {
    if (!IsForcedMovement() || !forcedMovement_.CollisionCallback) return;
    if (!dynamic_cast<const Engine::SphereCollider*>(MovementCollider())) {
        MotorLog().Error("UnitMovementMotor does only support Sphere Colliders for forced movement interaction.");
        return;
    }
    const ForcedMovementOrder forced = forcedMovement_;  // a callback may give another order
    std::vector<Engine::CastHit> hits;
    // Looks ahead from the place just reached, by the distance covered in one tick.
    Engine::Physics::SweepSphereAll(Position(), forced.CollisionRadius, unit_.Forward(),
                                    Velocity.Magnitude() * deltaTime, masks_.Hits, hits);
    std::ranges::stable_sort(hits, {}, &Engine::CastHit::Distance);
    for (const Engine::CastHit& hit : hits) forced.CollisionCallback(hit);
}

bool GeometryUtil::ResolveCollisionIntersection(UnitMovementMotor& one, UnitMovementMotor& other) {
    const float apart = GetColliderRadius(one.MovementCollider()) + GetColliderRadius(other.MovementCollider());
    const float distance = Distance(one.Position(), other.Position());
    // Motors at the same spot have no direction to part in, so they are left alone. With radii 1
    // and 2 and 2 metres between them, each ends 1.5 from the middle.
    if (!(distance > 0) || !(distance < apart)) return false;
    const Vector3 middle = (one.Position() + other.Position()) * 0.5f;
    for (UnitMovementMotor* motor : {&one, &other}) {
        motor->SetPosition(middle + (motor->Position() - middle).Normalized() * (apart * 0.5f));
    }
    return true;
}

}  // namespace Vornholt::Game::Core
