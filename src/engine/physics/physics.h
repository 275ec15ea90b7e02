#pragma once

#include <cstdint>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/core/layers.h"
#include "engine/math/vector.h"

namespace Engine {

class Collider;

/// What a ray or a sweep has met.
struct CastHit {
    Engine::Collider* Collider = nullptr;
    Vector3 Point;
    Vector3 Normal;  // of the surface, towards the start
    float Distance = 0;
};

/// Answers whether a collider counts. It refers to the given function, which must outlive the call it is passed to.
class ColliderFilter {
public:
    ColliderFilter() = default;
    template <class F>
    requires std::is_invocable_r_v<bool, const F&, Collider&> ColliderFilter(const F& accepts)
        : target_(&accepts), call_([](const void* target, Collider& collider) -> bool {
              return (*static_cast<const F*>(target))(collider);
          }) {}

    bool Accepts(Collider& collider) const { return !call_ || call_(target_, collider); }

private:
    const void* target_ = nullptr;
    bool (*call_)(const void*, Collider&) = nullptr;
};

/// Questions to the world as it stands at the moment of the call. They find active colliders on the layers of the mask,
/// triggers included, and write them into the caller's buffer in a stable order: the oldest collider first.
///
/// Numbers that are not finite find nothing; the first such call is logged. Only a length may be infinite.
class Physics {
public:
    /// Metres per second squared. Nothing falls by itself: a motor adds it to its moves.
    static constexpr Vector3 Gravity{0, -9.81f, 0};

    /// Each collider once, where the ray enters it: at exactly the length still counts, one that contains the start
    /// does not. The direction need not be of length 1.
    static void RayAll(const Vector3& from, const Vector3& direction, float length, uint32_t mask,
                       std::vector<CastHit>& hits, const ColliderFilter& filter = {});
    static std::optional<CastHit> RayNearest(const Vector3& from, const Vector3& direction, float length, uint32_t mask,
                                             const ColliderFilter& filter = {});
    /// Casts a ray against this collider alone, whatever its layer.
    static std::optional<CastHit> RayCollider(const Collider& collider, const Vector3& from, const Vector3& direction,
                                              float length);

    /// What a sphere touches in a sweep. What it overlaps at the start is reported with distance 0 and point (0, 0, 0);
    /// without direction or length only that.
    static void SweepSphereAll(const Vector3& from, float radius, const Vector3& direction, float length, uint32_t mask,
                               std::vector<CastHit>& hits, const ColliderFilter& filter = {});

    /// Radius 0 tests a point.
    static void OverlapSphere(const Vector3& center, float radius, uint32_t mask, std::vector<Collider*>& colliders,
                              const ColliderFilter& filter = {});
};

}  // namespace Engine
