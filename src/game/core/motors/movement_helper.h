#pragma once

#include <limits>
#include <optional>

#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Core {

struct IMapObject;

/// What to move to or aim at. An object comes before a position, that before a mere direction.
struct MovementTarget {
    IMapObject* MapObject = nullptr;
    std::optional<Common::SkeletonPointType> MapObjectPoint;  // a point of the object's model
    std::optional<Vector3> Position, Direction;
};

/// The vector operations behind all movement and aiming. Client and server reach the same bits from the same places.
struct MovementHelper {
    /// The displacement from the source to the target; zero without one. `ignoreXZRotation` leaves its height out,
    /// except on the way to a skeleton point.
    static Vector3 GetDirection(const Vector3& sourcePos, const MovementTarget& target, bool ignoreXZRotation);
    static Vector3 GetNormalizedDirection(const Vector3& sourcePos, const MovementTarget& target,
                                          bool ignoreXZRotation);
    /// Infinite for a mere direction.
    static float GetDistance(const Vector3& sourcePos, const MovementTarget& target, bool ignoreXZRotation);

    struct DirectionAndDistance {
        Vector3 Direction;  // normalised
        float Distance = 0;
    };
    /// A mere direction is `maxDistance` away.
    static DirectionAndDistance GetNormalizedDirectionAndDistance(
        const Vector3& sourcePos, const MovementTarget& target, bool ignoreXZRotation,
        float maxDistance = std::numeric_limits<float>::infinity());

    /// Degrees from a to b, -180 to 180.
    static float AngleAroundAxis(const Vector3& dirA, const Vector3& dirB, const Vector3& axis);
    /// Turns one direction to the other, both held upright.
    static Quaternion GetDeltaQuaternion(const Vector3& from, const Vector3& to);
    /// Degrees, 0 to 180, to whichever side.
    static float GetYRotation(const Vector3& from, const Vector3& to);

    struct FreeSpotSearch {
        float MaxDistance = std::numeric_limits<float>::infinity();  // from the searching object
        float SearchRadius = 0;                                      // around the target
        std::optional<float> SpotRadius;  // else that of the unit's movement collider; at least 0.5
        bool IgnoreSource = false;        // its own collider takes no place
        bool IgnoreTerrain = false, IgnoreUnits = false;
        bool SearchDirectionInversed = false;  // from the outside inwards
    };
    /// The first spot around the target within reach, on the ground and free of units, nearest rings first and in each
    /// the side of the searching object first. If all are taken, the first one taken; if there is none at all, false
    /// and the target itself.
    static bool FindFreeSpot(IMapObject& mapObject, const Vector3& targetPosition, const FreeSpotSearch& search,
                             Vector3& freeSpotPosition);
};

}  // namespace Vornholt::Game::Core
