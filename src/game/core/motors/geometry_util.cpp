/*
 * Small stateless helpers for angles, collider shapes and distances. Those for colliders first
 * bring the local centre or the point into the right space through the position and rotation of
 * the object, then compute on plain vectors. Unsupported shapes and axes throw instead of yielding
 * a guess.
 */
#include "game/core/motors/geometry_util.h"

#include <stdexcept>

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"

namespace Vornholt::Game::Core {

namespace {
/// The root of the smallest float above zero.
constexpr float epsilonSqrt = 3.74339207e-23f;

Vector3 ToWorld(const Engine::Collider& collider, const Vector3& local) {
    return collider.Object()->Position() + collider.Object()->Rotation() * local;
}
}  // namespace

bool GeometryUtil::TestArcRad(const Vector3& one, const Vector3& other, float arcRad) {
    // The cosine falls as the angle grows, so a larger dot product means a smaller angle. With an
    // arc of 90 degrees, directions 60 apart pass (0.5 > 0) and those exactly 90 apart do not.
    // This holds for arcs from 0 to half a turn.
    return Dot(one.Normalized(), other.Normalized()) > std::cos(arcRad);
}

bool GeometryUtil::TestArcDeg(const Vector3& one, const Vector3& other, float arcDeg) {
    return TestArcRad(one, other, arcDeg * 0.017453292f);
}

CapsuleSphereCenters GeometryUtil::CapsuleColliderToSpheresWorldSpace(const Engine::CapsuleCollider& capsule) {
    constexpr Vector3 axes[]{Vector3::Right, Vector3::Up, Vector3::Forward};
    const int direction = capsule.Direction();
    // Checked before it is used as an index into the axes.
    if (direction < 0 || direction > 2) throw std::out_of_range("A capsule lies along axis 0, 1 or 2");
    const Vector3 offset = axes[direction] * ((capsule.Height() - capsule.Radius()) * 0.5f);
    return {ToWorld(capsule, capsule.Center() + offset), ToWorld(capsule, capsule.Center() - offset)};
}

Vector3 GeometryUtil::SphereColliderToSphereWorldSpace(const Engine::SphereCollider& sphere) {
    return ToWorld(sphere, sphere.Center());
}

float GeometryUtil::GetColliderRadius(const Engine::Collider* collider) {
    const auto* sphere = dynamic_cast<const Engine::SphereCollider*>(collider);
    // A null collider ends here as well, because the cast of null yields null.
    if (!sphere) throw std::logic_error("The collider type does not support a Radius Property");
    return sphere->Radius();
}

bool GeometryUtil::IsInsideBoxCollider(const Vector3& point, const Engine::BoxCollider& box) {
    const Vector3 center = box.Object()->Position() + box.Center(), half = box.Size() * 0.5f;
    // Turning the point back by the rotation of the box lets each axis be compared by itself. A
    // point on the surface counts as inside.
    const Vector3 local = box.Object()->Rotation().Inverse() * (point - center);
    return std::abs(local.X) <= half.X && std::abs(local.Y) <= half.Y && std::abs(local.Z) <= half.Z;
}

Vector3 GeometryUtil::ShiftToMinDistance(const Vector3& mobile, const Vector3& pivot, float minDistance) {
    const Vector3 flat = (mobile - pivot).Flat();
    // With the pivot at the origin and a distance of 3, (1, 2, 0) becomes (3, 0, 0). A point far
    // enough away is returned unchanged, its height included.
    return flat.Magnitude() < minDistance ? pivot + flat.Normalized() * minDistance : mobile;
}

Vector3 GeometryUtil::ProjectToPlane(const Vector3& vector, const Engine::Plane& plane) {
    return ProjectOnPlane(vector, plane.Normal);
}

bool GeometryUtil::Vector3AlmostEqual(const Vector3& one, const Vector3& other) {
    // The squared distance is compared: points 1e-11 apart give 1e-22 and already count as
    // different.
    return (one - other).SqrMagnitude() < epsilonSqrt;
}

bool GeometryUtil::QuaternionAlmostEqual(const Quaternion& one, const Quaternion& other) {
    return Angle(one, other) < epsilonSqrt;
}

}  // namespace Vornholt::Game::Core
