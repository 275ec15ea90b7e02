#pragma once

#include "engine/math/geometry.h"
#include "engine/math/quaternion.h"
#include "engine/navigation/navigation.h"
#include "game/core/engine_names.h"

namespace Engine {
class BoxCollider;
class CapsuleCollider;
class Collider;
class SphereCollider;
}  // namespace Engine

namespace Vornholt::Game::Core {

class UnitMovementMotor;

struct NavMeshLayerMask {
    /// What every question to the navigation mesh passes on.
    static inline const int DefaultLayerMask = Engine::Navigation::AreaMask("default");
};

struct CapsuleSphereCenters {
    Vector3 frontCenter, backCenter;
};

/// Geometry that client and server compute alike. Colliders are taken as they are authored: the scale of their objects
/// does not count.
struct GeometryUtil {
    /// The two directions lie less than the arc apart.
    static bool TestArcRad(const Vector3& one, const Vector3& other, float arcRad);
    static bool TestArcDeg(const Vector3& one, const Vector3& other, float arcDeg);

    static CapsuleSphereCenters CapsuleColliderToSpheresWorldSpace(const Engine::CapsuleCollider& capsule);
    static Vector3 SphereColliderToSphereWorldSpace(const Engine::SphereCollider& sphere);
    /// The radius of a sphere collider; throws for other shapes.
    static float GetColliderRadius(const Engine::Collider* collider);
    /// The centre offset does not turn with the box: author it as zero.
    static bool IsInsideBoxCollider(const Vector3& point, const Engine::BoxCollider& box);

    /// Pushed away from the pivot on the ground plane, to the pivot's height, when it is nearer than the distance.
    static Vector3 ShiftToMinDistance(const Vector3& mobile, const Vector3& pivot, float minDistance);
    /// Pushes both apart when they overlap; true when it did.
    static bool ResolveCollisionIntersection(UnitMovementMotor& one, UnitMovementMotor& other);
    static Vector3 ProjectToPlane(const Vector3& vector, const Engine::Plane& plane);

    // Next to nothing: these are stricter than ==.
    static bool Vector3AlmostEqual(const Vector3& one, const Vector3& other);
    static bool QuaternionAlmostEqual(const Quaternion& one, const Quaternion& other);
};

}  // namespace Vornholt::Game::Core
