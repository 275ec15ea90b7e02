/*
 * Turns a target (object, skeleton point, position or mere direction) into displacement, heading
 * and distance, measures angles between directions, and looks for standing room near a place.
 * `GetDirection` alone decides which part of a target counts, so a change there reaches the other
 * direction and distance functions. `FindFreeSpot` works apart from them: it walks rings of
 * candidates around the target and tests them against reach, navigation mesh and colliders.
 */
#include "game/core/motors/movement_helper.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/core/models/model_components.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/motors/i_movement_motor.h"
#include "game/core/objects/i_unit.h"

namespace Vornholt::Game::Core {

namespace {

/// The place of a skeleton point; none when the object has no such point.
std::optional<Vector3> PointOf(IMapObject& object, const std::optional<Common::SkeletonPointType>& type) {
    // Empty when no point is asked for, the object is not modifiable, or the point is unknown or
    // linked to nothing. `GetDirection` then falls back to the object's own position.
    IModifiableObject* modifiable = type ? object.AsModifiable() : nullptr;
    const SkeletonPoint* point = modifiable ? modifiable->FindSkeletonPoint(*type) : nullptr;
    if (!point || !point->LinkedWorldObject) return {};
    return point->LinkedWorldObject->Position();
}

// Half the longer horizontal side of the collider's bounds: 3 by 5 gives 2.5. Throws without a
// movement collider, so searches for such objects must set `SpotRadius`.
float SpotRadiusOf(IMapObject& mapObject) {
    IUnit* unit = mapObject.AsUnit();
    const IMovementMotor* motor = unit ? unit->MovementMotor() : nullptr;
    const Engine::Collider* collider = motor ? motor->MovementCollider() : nullptr;
    if (!collider) throw std::logic_error("An object without movement collider needs a spot radius");
    const Vector3 size = collider->WorldBounds().Size();
    return std::max(size.X, size.Z) * 0.5f;
}

bool IsTaken(const Vector3& spot, float radius, const SceneObject* source) {
    static std::vector<Engine::Collider*> colliders;  // keeps its memory
    // Triggers do not block a spot. With a `source`, neither do colliders under that root, so a
    // unit does not stand in its own way.
    Engine::Physics::OverlapSphere(spot, radius, CommonStatics::UnitMovementLayerMask, colliders,
                                   [&](const Engine::Collider& collider) {
                                       return !collider.IsTrigger() && !(source && collider.Object()->Root() == source);
                                   });
    return !colliders.empty();
}

}  // namespace

Vector3 MovementHelper::GetDirection(const Vector3& sourcePos, const MovementTarget& target, bool ignoreXZRotation) {
    Vector3 direction;
    if (target.MapObject) {
        if (const auto point = PointOf(*target.MapObject, target.MapObjectPoint)) return *point - sourcePos;
        direction = target.MapObject->Position() - sourcePos;
    } else if (target.Position) {
        direction = *target.Position - sourcePos;
    } else if (target.Direction) {
        direction = *target.Direction;
    }
    return ignoreXZRotation ? direction.Flat() : direction;
}

Vector3 MovementHelper::GetNormalizedDirection(const Vector3& sourcePos, const MovementTarget& target,
                                               bool ignoreXZRotation) {
    return GetDirection(sourcePos, target, ignoreXZRotation).Normalized();
}

float MovementHelper::GetDistance(const Vector3& sourcePos, const MovementTarget& target, bool ignoreXZRotation) {
    return GetNormalizedDirectionAndDistance(sourcePos, target, ignoreXZRotation).Distance;
}

MovementHelper::DirectionAndDistance MovementHelper::GetNormalizedDirectionAndDistance(const Vector3& sourcePos,
                                                                                       const MovementTarget& target,
                                                                                       bool ignoreXZRotation,
                                                                                       float maxDistance) {
    const Vector3 direction = GetDirection(sourcePos, target, ignoreXZRotation);
    // False only for a target with nothing but a direction. An entirely empty target counts as a
    // place with zero displacement, so it is 0 away, not `maxDistance`.
    const bool hasPlace = target.MapObject || target.Position || !target.Direction;
    return {direction.Normalized(), hasPlace ? direction.Magnitude() : maxDistance};
}

// Projecting both onto the plane across the axis drops any tilt along it: around the up axis only
// yaw counts.
float MovementHelper::AngleAroundAxis(const Vector3& dirA, const Vector3& dirB, const Vector3& axis) {
    return SignedAngle(ProjectOnPlane(dirA, axis), ProjectOnPlane(dirB, axis), axis);
}

Quaternion MovementHelper::GetDeltaQuaternion(const Vector3& from, const Vector3& to) {
    return Quaternion::LookRotation(to) * Quaternion::LookRotation(from).Inverse();
}

float MovementHelper::GetYRotation(const Vector3& from, const Vector3& to) {
    const float yaw = GetDeltaQuaternion(from, to).EulerAngles().Y;
    // Folds the far half of the circle back: a yaw of 270 becomes 90, and the side of the turn is
    // lost.
    return yaw > 180 ? 360 - yaw : yaw;
}

bool MovementHelper::FindFreeSpot(IMapObject& mapObject, const Vector3& targetPosition, const FreeSpotSearch& search,
                                  Vector3& freeSpotPosition) {
    const Vector3 source = mapObject.Position();
    Vector3 direction = (targetPosition - source).Normalized();
    // An object already on the target has no heading. A zero one would put the candidates of all
    // rings on the centre.
    if (direction == Vector3::Zero) direction = Vector3::Forward;

    const float spot = std::max(search.SpotRadius ? *search.SpotRadius : SpotRadiusOf(mapObject), 0.5f);
    // Rings lie one spot radius apart: a search radius of 6 with a spot of 2 gives rings 0 to 3,
    // at most 25 candidates. A radius of 0 tests the target alone.
    const int rings = Engine::RoundToInt(search.SearchRadius / spot);
    const auto isInReach = [&](const Vector3& position) {
        return std::isinf(search.MaxDistance) ||
               (position - source).SqrMagnitude() <= search.MaxDistance * search.MaxDistance;
    };

    std::optional<Vector3> firstTaken;
    for (int i = 0; i <= rings; ++i) {
        const int ring = search.SearchDirectionInversed ? rings - i : i;
        for (int side = 0; side < (ring == 0 ? 1 : 8); ++side) {
            const Quaternion turn = Quaternion::AngleAxis(float(side) * 45, Vector3::Up);
            // Subtracted because `direction` points from the source to the target: side 0 faces
            // the source, and each further side is 45 degrees on.
            Vector3 candidate = targetPosition - turn * direction * float(ring) * spot;
            if (!isInReach(candidate)) continue;
            if (!search.IgnoreTerrain) {
                const auto ground = Engine::Navigation::Sample(candidate, spot, NavMeshLayerMask::DefaultLayerMask);
                // The sampled point can differ from the candidate, so reach is tested again. Only
                // its X and Z are taken over; the height stays the candidate's.
                if (!ground || !isInReach(*ground)) continue;
                candidate = {ground->X, candidate.Y, ground->Z};
            }
            if (search.IgnoreUnits ||
                !IsTaken(candidate, spot, search.IgnoreSource ? mapObject.UnitObject() : nullptr)) {
                freeSpotPosition = candidate;
                return true;
            }
            if (!firstTaken) firstTaken = candidate;
        }
    }
    // True here means that a spot within reach was found, not that it is free.
    freeSpotPosition = firstTaken.value_or(targetPosition);
    return firstTaken.has_value();
}

}  // namespace Vornholt::Game::Core
