#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <variant>

#include "engine/math/geometry.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"

// The shapes of colliders in world space, and the two questions that everything in this folder is made of: where does a
// ray enter a shape, and how far is a capsule from it.
namespace Engine {

class MeshTree;

/// A line with a radius; a sphere when both ends are the same point.
struct Capsule {
    Vector3 A, B;
    float Radius = 0;

    Capsule MovedBy(const Vector3& motion) const { return {A + motion, B + motion, Radius}; }
};

/// A box at any angle.
struct TurnedBox {
    Vector3 Center;
    Vector3 Axes[3];
    Vector3 Half;

    TurnedBox(const Vector3& center, const Quaternion& rotation, const Vector3& half)
        : Center(center),
          Axes{rotation * Vector3::Right, rotation * Vector3::Up, rotation * Vector3::Forward},
          Half(half) {}

    Vector3 Turned(const Vector3& local) const { return Axes[0] * local.X + Axes[1] * local.Y + Axes[2] * local.Z; }
    Vector3 TurnedBack(const Vector3& motion) const {
        return {Dot(Axes[0], motion), Dot(Axes[1], motion), Dot(Axes[2], motion)};
    }
};

struct Triangle {
    Vector3 A, B, C;
};

/// The triangles of a collision mesh where its collider stands.
struct PlacedMesh {
    std::shared_ptr<const MeshTree> Tree;
    Vector3 Origin, Scale;
    Quaternion Rotation;

    Vector3 VectorToWorld(const Vector3& motion) const { return Rotation * Engine::Scale(Scale, motion); }
    Vector3 ToWorld(const Vector3& point) const { return Origin + VectorToWorld(point); }
    Vector3 VectorToLocal(const Vector3& motion) const;
    Vector3 ToLocal(const Vector3& point) const { return VectorToLocal(point - Origin); }
    Bounds ToLocal(const Bounds& region) const;
};

struct WorldShape : std::variant<Capsule, TurnedBox, PlacedMesh> {
    using variant::variant;
};

Bounds BoundsOf(const Capsule& capsule);
Bounds BoundsOf(const TurnedBox& box);
Bounds BoundsOf(const Triangle& triangle);
Bounds BoundsOf(const PlacedMesh& mesh);
Bounds BoundsOf(const WorldShape& shape);

struct RayEntry {
    float Distance = 0;
    Vector3 Normal;
};

/// Where the ray enters the shape: none when that is farther than the length, or when the ray starts inside.
std::optional<RayEntry> Enter(const Ray& ray, float length, const WorldShape& shape);

/// How a capsule stands to a convex shape.
struct Separation {
    float Distance = 0;  // negative when they overlap: how far along the normal the capsule must move to be free
    Vector3 Normal;      // from the shape to the capsule; zero when their middles are the same
    Vector3 Point;       // of the shape, nearest to the capsule
    bool OnFace = true;  // the point lies on a face or a round surface, not on an edge or a corner
};

Separation Separate(const Capsule& capsule, const Capsule& other);
Separation Separate(const Capsule& capsule, const TurnedBox& box);
Separation Separate(const Capsule& capsule, const Triangle& triangle);

struct SweepEntry {
    float Time = 0;  // the part of the sweep done, 0 to 1
    Separation At;
};

/// Two shapes this near touch: rounding takes and gives more than that far from the origin.
inline constexpr float nearEnough = 5e-5f;

/// Moves a capsule towards a convex shape until only the gap is left; none when it does not come that near by
/// `maxTime`.
///
/// All of the shape lies behind the plane through its nearest point. So the capsule may go straight to that plane and
/// look again, and once it moves away from the plane, or along it, it can never touch.
template <class Convex>
std::optional<SweepEntry> Sweep(const Capsule& capsule, const Vector3& motion, const Convex& shape, float gap = 0,
                                float maxTime = 1) {
    constexpr int maxLooks = 24;  // only a grazing approach takes more than a few
    const float parallel = 1e-5f * motion.Magnitude();
    float time = 0;
    for (int look = 1;; ++look) {
        const Separation at = Separate(capsule.MovedBy(motion * time), shape);
        const float approach = -Dot(at.Normal, motion);
        if (approach <= parallel) return {};
        if (at.Distance <= gap + nearEnough || look == maxLooks) return SweepEntry{time, at};
        time += (at.Distance - gap) / approach;
        if (time > maxTime) return {};
    }
}

}  // namespace Engine
