/*
 * Moves objects at once instead of driving them, and searches for free places to put them. The
 * plain teleport shortens its way in two steps, first before other units and then at the edge of
 * the navigation mesh, while the extended one goes straight to its target and snaps only driving
 * units to the ground. Both set position and rotation before they announce the placement, and both
 * end by checking the unit's driving order against the jump. The search moves nothing; it leaves
 * its result in variables for later tasks of the graph.
 */
#include "engine/physics/character_controller.h"
#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/motors/movement_helper.h"
#include "game/server/objects/server_unit.h"
#include "game/server/skills/placement.h"
#include "game/server/skills/server_script.h"

namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;

// A character controller states its radius itself; for other colliders it is worked out from the
// shape.
float RadiusOf(const ServerUnit& unit) {
    const Engine::Collider* collider = Engine::Require(unit.MovementMotor()).MovementCollider();
    const auto* controller = dynamic_cast<const Engine::CharacterController*>(collider);
    return controller ? controller->Radius() : Core::GeometryUtil::GetColliderRadius(collider);
}

/// The target, drawn back until no other unit stands on the way there.
Vector3 StopShortOfUnits(const ServerUnit& unit, Vector3 target) {
    constexpr int maxRounds = 16;  // between two close neighbours it would swing to and fro for ever
    const Vector3 start = unit.Position();
    for (int round = 0; round < maxRounds; ++round) {
        // Computed anew in each round, because drawing the target back can put it behind the start
        // and turn the direction round.
        const Vector3 direction = (target - start).Normalized();
        // The ray begins inside the unit's own collider, so hits on the unit itself have to be
        // filtered out, or it would block its own way.
        const auto hit = Engine::Physics::RayNearest(
            start, direction, Distance(start, target), Core::CommonStatics::UnitMovementLayerMask,
            [&](Engine::Collider& collider) { return GetServerMapObject(collider) != &unit; });
        if (!hit) return target;
        // Leaves room for the unit's own body. On a way of 10 with a hit at 6 and a radius of 1
        // the target becomes 5, and the next, shorter ray finds nothing. With a hit at 0.4 it
        // becomes -0.6, behind the start, so the next round must check the other side.
        target = hit->Point - direction * RadiusOf(unit);
    }
    // No round gave a clear way, so the unit stays where it is.
    return start;
}

Vector3 StopAtEdgeOfGround(const Vector3& start, const Vector3& target) {
    // A tank that touches a wall stands a little beside the navigation mesh, where every ray stops at once.
    const auto hit =
        Engine::Navigation::Raycast(NearestDrivablePoint(start), target, Core::NavMeshLayerMask::DefaultLayerMask);
    // Only the horizontal place comes from the hit; the height stays that of the target. A target
    // of (10, 2, 0) with the edge at x = 7 gives (7, 2, 0).
    return hit.Stopped ? Vector3{hit.Point.X, target.Y, hit.Point.Z} : target;
}

/// A jump along a line, which ends before other units and at the edge of the drivable ground.
struct SkillTeleportUnitTaskSpecification final : UninterruptedTaskSpecification {
    MapObjectVariable sourceMapObject;
    Variable<Vector3> targetPosition;
    Variable<Quaternion> targetRotation;
    Variable<std::optional<Vector3>> followUpWayPoint;  // not read
    bool ignoreObstacles = false;                       // passes walls, but does not end in one

    void Run(SkillTask& task) const override {
        const auto unit = RequireObject<ServerUnit>(task, sourceMapObject,
                                                    "Teleportation exception: supplied unit must be a IServerUnit.");
        // An anchored unit is neither moved nor turned, but its placement is still announced. The
        // extended teleport returns without a word in that case.
        if (unit->Anchored()) return AnnouncePlacement(*unit);
        const Vector3 start = unit->Position();
        // Units are dealt with before the ground, and regardless of `ignoreObstacles`: that flag
        // lets a jump pass walls, not other units. A zero target is an ordinary point here, unlike
        // in the extended teleport.
        const Vector3 target = StopShortOfUnits(*unit, task.GetVariableValue(targetPosition, {}));
        const Quaternion rotation = task.GetVariableValue(targetRotation, unit->Rotation());
        unit->ApplyMovementForce(nullptr);  // who jumps is free of it
        // Without the flag the ray runs from the old position, so it must be cast before the unit
        // moves; `start` was saved for this and for the comparison below.
        unit->SetPosition(ignoreObstacles ? NearestDrivablePoint(target) : StopAtEdgeOfGround(start, target));
        unit->SetRotation(rotation);
        AnnouncePlacement(*unit);
        // Uses the way really covered, not the one asked for. If 10 were requested, a unit cut it
        // to 5 and the edge to 4, the order is compared with a jump of 4.
        DrivingOrder(*unit).CancelUnlessAlong(*unit, unit->Position() - start);
    }

    static void Fields(auto&& f) {
        using Self = SkillTeleportUnitTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::sourceMapObject>);
        f(Member<&Self::targetPosition>);
        f(Member<&Self::targetRotation>);
        f(Member<&Self::followUpWayPoint>);
        f(Member<&Self::ignoreObstacles>);
    }
};
static_assert(Registered<SkillTeleportUnitTaskSpecification>);

/// Puts any object anywhere; one that drives, onto the nearest drivable ground.
struct SkillExtendedTeleportTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable SourceMapObject;
    Variable<Vector3> TargetPosition;  // zero: only turn
    Variable<Quaternion> TargetRotation;
    bool LookAtTarget = false;  // without a rotation: along the jump

    void Run(SkillTask& task) const override {
        const auto object = RequireObject<ServerMapObject>(
            task, SourceMapObject, "Teleportation exception: supplied unit must be a IServerMapObject.");
        auto* destructible = object->As<ServerDestructibleObject>();
        // Stands before the rotation is applied, so such an object is not even turned. Objects
        // that are not destructible skip this check.
        if (destructible && (destructible->Anchored() || destructible->Unmoveable())) return;
        Vector3 target = task.GetVariableValue(TargetPosition);
        const std::optional<Quaternion> rotation = ReadOptional(task, TargetRotation);
        // Applied before the test for a zero target, because turning on the spot leaves through
        // that branch.
        if (rotation) object->SetRotation(*rotation);
        if (target == Vector3()) {
            // Without a rotation nothing has changed, so there is nothing to announce.
            if (rotation) AnnouncePlacement(*object);
            return;
        }

        const auto* unit = object->As<ServerUnit>();
        // Units without a motor and all other objects keep the exact target, even off the drivable
        // ground.
        if (unit && unit->MovementMotor()) target = NearestDrivablePoint(target);
        // Taken after the snap, so it is the real way, and before `SetPosition`, after which the
        // difference would be zero.
        const Vector3 jump = target - object->Position();
        // False when the snapped target is where the object already stands. There is then no
        // direction to look along and no reason to touch the driving order, but the force is still
        // dropped and the placement announced.
        const bool moves = jump != Vector3();
        if (moves && !rotation && LookAtTarget) {
            object->SetRotation(Core::MovementHelper::GetDeltaQuaternion(Vector3::Forward, jump));
        }
        if (destructible) destructible->ApplyMovementForce(nullptr);  // who jumps is free of it
        object->SetPosition(target);
        AnnouncePlacement(*object);
        if (moves && unit) DrivingOrder(*unit).CancelUnlessAlong(*unit, jump);
    }

    static void Fields(auto&& f) {
        using Self = SkillExtendedTeleportTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::SourceMapObject>);
        f(Member<&Self::TargetPosition>);
        f(Member<&Self::TargetRotation>);
        f(Member<&Self::LookAtTarget>);
    }
};
static_assert(Registered<SkillExtendedTeleportTaskSpecification>);

/// See `MovementHelper::FindFreeSpot`.
struct SkillFindFreeSpotTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Variable<Vector3> TargetPosition;
    Variable<float> MaxDistance, SearchRadius, SpotRadius;
    bool IgnoreTerrain = false, IgnoreUnits = false, IgnoreSource = true;
    Variable<Vector3> ResultPosition;  // written only when a spot was found
    Variable<bool> Found;

    void Run(SkillTask& task) const override {
        const auto object = RequireObject<ServerMapObject>(task, MapObject, "MapObject holds no object");
        const Vector3 target = task.GetVariableValue(TargetPosition, {});
        // A distance left out means no limit. `SpotRadius` is passed on as an optional, so the
        // search can tell a missing radius from a given one.
        const Core::MovementHelper::FreeSpotSearch search{
            .MaxDistance = task.GetVariableValue(MaxDistance, std::numeric_limits<float>::infinity()),
            .SearchRadius = task.GetVariableValue(SearchRadius, 100),
            .SpotRadius = ReadOptional(task, SpotRadius),
            .IgnoreSource = IgnoreSource,
            .IgnoreTerrain = IgnoreTerrain,
            .IgnoreUnits = IgnoreUnits};
        Vector3 spot;
        const bool found = Core::MovementHelper::FindFreeSpot(*object, target, search, spot);
        // After a failure `ResultPosition` keeps whatever it held before, perhaps the spot of an
        // earlier run. `Found` is written in every run, so a graph should test it before it uses
        // the position.
        if (found) task.SetVariableValue(ResultPosition, spot);
        task.SetVariableValue(Found, found);
    }

    static void Fields(auto&& f) {
        using Self = SkillFindFreeSpotTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::TargetPosition>);
        f(Member<&Self::MaxDistance>);
        f(Member<&Self::SearchRadius>);
        f(Member<&Self::SpotRadius>);
        f(Member<&Self::IgnoreTerrain>);
        f(Member<&Self::IgnoreUnits>);
        f(Member<&Self::IgnoreSource>);
        f(Member<&Self::ResultPosition>);
        f(Member<&Self::Found>);
    }
};
static_assert(Registered<SkillFindFreeSpotTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
