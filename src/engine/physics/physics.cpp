/*
 * Answers ray, sweep and overlap questions in two stages. A public method first checks its
 * numbers, then PhysicsWorld offers the colliders whose bounds come near, and the exact shape test
 * and the caller's filter decide. RayCollider skips the search and tests one entry. Lists are
 * cleared at the start and sorted by age at the end, so the order in which the world visits
 * colliders does not show.
 */
#include "engine/physics/physics.h"

#include <algorithm>

#include "engine/physics/mesh_tree.h"
#include "engine/physics/physics_world.h"

namespace Engine {

namespace {

/// A ray hits at exactly its length, whatever rounding makes of it.
constexpr float tolerance = 0.001f;
/// Farther than any world reaches; stands for an infinite length.
constexpr float farthest = 1e6f;

/// A ray or sweep with a direction of length 1; none when it goes nowhere.
struct Cast {
    // Its direction has length 1, so a distance along it is one in the world.
    Ray Moved;
    float Length = 0;

    static std::optional<Cast> Of(const Vector3& from, const Vector3& direction, float length) {
        // An infinite length becomes 1e6 before the check for finite numbers and so passes it; a
        // length that is not a number stays one and is refused.
        const float reach = std::min(length, farthest);
        if (!PhysicsWorld::IsFinite(from, direction, reach)) return {};
        const Vector3 motion = direction.Normalized();
        if (reach <= 0 || motion.SqrMagnitude() == 0) return {};
        return Cast{{from, motion}, reach};
    }

    std::optional<CastHit> Hit(const ColliderEntry& entry) const {
        // A hit may therefore lie slightly past the requested length: with length 10, one at
        // 10.0005 still counts and keeps that distance.
        const auto entered = Enter(Moved, Length + tolerance, entry.Shape);
        if (!entered) return {};
        return CastHit{&entry.Owner, Moved.At(entered->Distance), entered->Normal, entered->Distance};
    }
};

bool IsOlder(const Collider* a, const Collider* b) { return PhysicsWorld::AgeOf(*a) < PhysicsWorld::AgeOf(*b); }

void SortByAge(std::vector<CastHit>& hits) {
    std::sort(hits.begin(), hits.end(),
              [](const CastHit& a, const CastHit& b) { return IsOlder(a.Collider, b.Collider); });
}

// The sphere is a capsule with both ends at one point. One that floats inside a closed mesh meets
// no triangle, so its centre is tested first. Just touching, at distance 0, counts as overlap.
bool Overlaps(const Capsule& sphere, const WorldShape& shape) {
    const auto* mesh = std::get_if<PlacedMesh>(&shape);
    if (mesh && mesh->Tree->Contains(sphere.A, *mesh)) return true;
    bool overlaps = false;
    VisitParts(shape, BoundsOf(sphere),
               [&](const auto& part) { overlaps = overlaps || Separate(sphere, part).Distance <= 0; });
    return overlaps;
}

}  // namespace

void Physics::RayAll(const Vector3& from, const Vector3& direction, float length, uint32_t mask,
                     std::vector<CastHit>& hits, const ColliderFilter& filter) {
    hits.clear();
    const auto cast = Cast::Of(from, direction, length);
    if (!cast) return;
    // The search uses the same extra tolerance as the exact test, or it could leave out colliders
    // that are hit at the very end.
    PhysicsWorld::VisitAlong(mask, BoundsProbe(cast->Moved, cast->Length + tolerance), [&](const ColliderEntry& entry) {
        const auto hit = cast->Hit(entry);
        // The filter is asked last, so the caller's function sees only colliders that the ray
        // really hits.
        if (hit && filter.Accepts(entry.Owner)) hits.push_back(*hit);
    });
    SortByAge(hits);
}

std::optional<CastHit> Physics::RayNearest(const Vector3& from, const Vector3& direction, float length, uint32_t mask,
                                           const ColliderFilter& filter) {
    std::optional<CastHit> nearest;
    const auto cast = Cast::Of(from, direction, length);
    if (!cast) return nearest;
    PhysicsWorld::VisitAlong(mask, BoundsProbe(cast->Moved, cast->Length + tolerance), [&](const ColliderEntry& entry) {
        const auto hit = cast->Hit(entry);
        if (!hit || !filter.Accepts(entry.Owner)) return;
        // At equal distance the older collider wins: of two hits at 5 with ages 3 and 7, the one
        // with age 3 is returned whichever is visited first.
        if (nearest && (nearest->Distance < hit->Distance ||
                        (nearest->Distance == hit->Distance && IsOlder(nearest->Collider, hit->Collider)))) {
            return;
        }
        nearest = hit;
    });
    return nearest;
}

std::optional<CastHit> Physics::RayCollider(const Collider& collider, const Vector3& from, const Vector3& direction,
                                            float length) {
    const auto cast = Cast::Of(from, direction, length);
    // Activity is checked before EntryOf, so the entry of an inactive collider is not asked for.
    if (!cast || !collider.IsActive()) return {};
    return cast->Hit(PhysicsWorld::EntryOf(collider));
}

void Physics::SweepSphereAll(const Vector3& from, float radius, const Vector3& direction, float length, uint32_t mask,
                             std::vector<CastHit>& hits, const ColliderFilter& filter) {
    hits.clear();
    // Checked here as well, because Cast::Of returns nothing both for bad numbers and for a sweep
    // that goes nowhere, and the second still has to report overlaps.
    if (!PhysicsWorld::IsFinite(from, radius, direction, std::min(length, farthest))) return;
    // A sweep without direction or length becomes one of length 0. Forward merely fills the
    // direction; overlaps then get its opposite as their normal.
    const auto cast = Cast::Of(from, direction, length).value_or(Cast{{from, Vector3::Forward}, 0});
    const Capsule sphere{from, from, std::max(radius, 0.f)};
    const Vector3 motion = cast.Moved.Direction * cast.Length;
    Bounds swept = BoundsOf(sphere);
    // Stretches the start box over the whole way: radius 1 at the origin with motion (5, 0, 0)
    // covers x from -1 to 6.
    for (const Vector3& corner : {swept.Min + motion, swept.Max + motion}) swept.Include(corner);

    PhysicsWorld::VisitAlong(
        mask, BoundsProbe(cast.Moved, cast.Length, sphere.Radius), [&](const ColliderEntry& entry) {
            std::optional<CastHit> hit;
            if (Overlaps(sphere, entry.Shape)) {
                hit = CastHit{&entry.Owner, {}, -cast.Moved.Direction, 0};
            } else if (cast.Length > 0) {
                // The part of the motion done at the earliest touch so far. The hit is overwritten
                // without a comparison, so this relies on Sweep reporting nothing later than
                // first. A touch at 0.25 of a length of 8 gives distance 2.
                float first = 1;
                VisitParts(entry.Shape, swept, [&](const auto& part) {
                    const auto touch = Sweep(sphere, motion, part, 0, first);
                    if (!touch) return;
                    first = touch->Time;
                    hit = CastHit{&entry.Owner, touch->At.Point, touch->At.Normal, touch->Time * cast.Length};
                });
            }
            if (hit && filter.Accepts(entry.Owner)) hits.push_back(*hit);
        });
    SortByAge(hits);
}

void Physics::OverlapSphere(const Vector3& center, float radius, uint32_t mask, std::vector<Collider*>& colliders,
                            const ColliderFilter& filter) {
    colliders.clear();
    if (!PhysicsWorld::IsFinite(center, radius)) return;
    // A negative radius is treated as 0.
    const Capsule sphere{center, center, std::max(radius, 0.f)};
    PhysicsWorld::VisitRegion(mask, BoundsOf(sphere), [&](const ColliderEntry& entry) {
        if (Overlaps(sphere, entry.Shape) && filter.Accepts(entry.Owner)) colliders.push_back(&entry.Owner);
    });
    // Colliders are visited once each, so sorting by age gives one fixed order.
    std::sort(colliders.begin(), colliders.end(), IsOlder);
}

}  // namespace Engine
