/*
 * Answers questions about points, rays and paths by first moving their input onto the bare ground
 * with Nearest. Sample returns that spot, Cast sends a ray from it, and Path carries both ends
 * over to the path mesh through OnPathMesh and searches there. Change only notes which tiles a
 * footprint touches; Update rebuilds them a few at a time. The queries are const but share their
 * buffers, so two threads must not ask one object at once.
 */
#include "engine/navigation/navigation_mesh.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace Engine {

namespace {

constexpr float heightTolerance = 0.5f;
// Tanks that stand at a wall may be this far beside the mesh: it has whole cells and straightened edges.
constexpr float tolerance = 2 * Ground::CellSize;
constexpr float endReach = 10;
// A metre through a footprint counts like 20 m of free ground, so a detour wins as long as it is
// shorter than that.
constexpr float obstacleCost = 20;
constexpr int maxCorridor = 2048, maxCorners = 256;

// The library reads and writes plain floats, so X, Y and Z must lie next to each other with
// nothing after them: straight_ is filled as one long row.
const float* Raw(const Vector3& v) { return &v.X; }
float* Raw(Vector3& v) { return &v.X; }

}  // namespace

/// Finds the spot nearest to a point among all polygons that a search box touches.
class NavigationMesh::NearestSpot final : public dtPolyQuery {
public:
    // The limit starts at the squared distance, so spots farther away never count. Island 0 admits
    // all islands.
    NearestSpot(const dtNavMeshQuery& query, const Vector3& point, float distance, Heights heights, int island)
        : query_(query), point_(point), heights_(heights), island_(island), best_(distance * distance) {}

    void process(const dtMeshTile*, dtPoly** polygons, dtPolyRef* references, int count) override {
        for (int i = 0; i < count; ++i) {
            if (island_ && polygons[i]->flags != island_) continue;
            Vector3 closest;
            if (dtStatusFailed(query_.closestPointOnPoly(references[i], Raw(point_), Raw(closest), nullptr))) continue;
            const float height = std::abs(closest.Y - point_.Y);
            const bool heightCounts = heights_ == Heights::Count && height > heightTolerance;
            // With heights counting, a spot 1 m aside and 0.3 m lower scores 1, and one 1 m aside
            // and 2 m lower scores 1 + 4 = 5.
            const float distance = (closest - point_).Flat().SqrMagnitude() + (heightCounts ? height * height : 0);
            // Among spots equally far away, such as ground above ground, the one nearest in height
            // wins. As height_ starts at infinity, a first spot exactly at the limit is still
            // taken.
            if (distance > best_ || (distance == best_ && height >= height_)) continue;
            best_ = distance;
            height_ = height;
            Found = Spot{references[i], polygons[i]->flags, closest};
        }
    }

    std::optional<Spot> Found;

private:
    const dtNavMeshQuery& query_;
    const Vector3 point_;
    const Heights heights_;
    const int island_;
    float best_, height_ = std::numeric_limits<float>::infinity();
};

NavigationMesh::NavigationMesh(std::shared_ptr<const Ground> ground)
    : ground_(std::move(ground)),
      pathMesh_(ground_->CopyMesh()),
      tiles_(ground_->TileCount()),
      straight_(maxCorners),
      entered_(maxCorners) {
    int polygons = 0;
    for (int i = 0; i < ground_->TileCount(); ++i) polygons += ground_->Mesh().getTile(i)->header->polyCount;
    // One search node will do, because the bare ground is only asked for boxes, closest points and
    // rays, never for a path.
    groundQuery_.init(&ground_->Mesh(), 1);
    // Room for the whole mesh: a search ends for want of ways, never for want of memory.
    pathQuery_.init(pathMesh_.get(), std::clamp(2 * polygons, 1024, 65535));
    costs_.setAreaCost(Ground::Occupied, obstacleCost);
    corridor_.resize(maxCorridor);
}

std::optional<NavigationMesh::Spot> NavigationMesh::Nearest(const Vector3& point, float distance, Heights heights,
                                                            int island) const {
    const Bounds& area = ground_->Settings().Area;
    // Mostly the point is on the mesh, and a small box finds it.
    for (float reach : {tolerance, distance}) {
        // An infinite reach upwards is cut to the height of the area below, which keeps the box
        // finite.
        const float up =
            heights == Heights::Count ? std::max(reach, heightTolerance) : std::numeric_limits<float>::infinity();
        const Vector3 min{std::max(point.X - reach, area.Min.X), std::max(point.Y - up, area.Min.Y - 1),
                          std::max(point.Z - reach, area.Min.Z)};
        const Vector3 max{std::min(point.X + reach, area.Max.X), std::min(point.Y + up, area.Max.Y + 1),
                          std::min(point.Z + reach, area.Max.Z)};
        // A point farther outside the area than its reach turns the box inside out, and there is
        // nothing to find.
        if (!(min.X <= max.X && min.Y <= max.Y && min.Z <= max.Z)) continue;
        const Vector3 center = (min + max) * 0.5f, half = (max - min) * 0.5f;
        NearestSpot nearest(groundQuery_, point, reach, heights, island);
        groundQuery_.queryPolygons(Raw(center), Raw(half), &allGround_, &nearest);
        // A find in the small box is final: whatever scores better would lie in that box too.
        if (nearest.Found || reach >= distance) return nearest.Found;
    }
    return {};
}

std::optional<Vector3> NavigationMesh::Sample(const Vector3& point, float distance) const {
    const auto spot = Nearest(point, std::max(distance, tolerance), Heights::Count);
    return spot ? std::optional(spot->Point) : std::nullopt;
}

Navigation::RayHit NavigationMesh::Raycast(const Vector3& from, const Vector3& to) const {
    const Navigation::RayHit hit = Cast(from, to);
    if (!hit.Stopped) return hit;
    // The library loses a ray that goes exactly through a corner of its polygons, as some between round coordinates do.
    const Vector3 aside = Cross(Vector3::Up, to - from).Normalized() * 0.01f;
    const Navigation::RayHit beside = Cast(from + aside, to + aside);
    const auto way = [&](const Vector3& point) { return Distance(from.Flat(), point.Flat()); };
    // The second ray counts only if it gets over 10 cm farther; otherwise the shift itself could
    // change the answer at a slanting edge.
    return way(beside.Point) > way(hit.Point) + 0.1f ? beside : hit;
}

Navigation::RayHit NavigationMesh::Cast(const Vector3& from, const Vector3& to) const {
    const auto start = Nearest(from, tolerance, Heights::Count);
    if (!start) return {true, from};
    dtRaycastHit hit{};
    hit.path = corridor_.data();
    hit.maxPath = maxCorridor;
    groundQuery_.raycast(start->Polygon, Raw(start->Point), Raw(to), &allGround_, 0, &hit);
    // On its last centimetre it only stops at the edge of a polygon on which the target lies.
    const bool stopped = (1 - hit.t) * Distance(start->Point.Flat(), to.Flat()) > 0.01f;
    const Vector3 end = stopped ? start->Point + (to - start->Point) * hit.t : to;
    Vector3 onMesh = end;
    if (hit.pathCount > 0) {
        // The ray is followed in plan only, so the height comes from the last polygon it reached.
        groundQuery_.closestPointOnPoly(corridor_[hit.pathCount - 1], Raw(end), Raw(onMesh), nullptr);
    }
    return {stopped, onMesh};
}

dtPolyRef NavigationMesh::OnPathMesh(const Spot& spot) const {
    unsigned salt, tile, polygon;
    pathMesh_->decodePolyId(spot.Polygon, salt, tile, polygon);
    // An untouched tile still has the references of the bare ground. In a rebuilt one the polygon
    // must be found again by its place, in boxes reaching 0.2, 0.8 and then 3.2 m. If all are
    // empty the result is 0, with which the search fails.
    if (!tiles_[tile].Rebuilt) return spot.Polygon;
    dtPolyRef found = 0;
    for (float reach = tolerance / 4; !found && reach <= 4 * tolerance; reach *= 4) {
        const float half[3] = {reach, heightTolerance, reach};
        pathQuery_.findNearestPoly(Raw(spot.Point), half, &allGround_, &found, nullptr);
    }
    return found;
}

bool NavigationMesh::Path(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners) const {
    corners.clear();
    const auto start = Nearest(from, endReach, Heights::DoNotMatter);
    // The end is sought on the island of the start only, so a nearer spot that cannot be reached
    // does not spoil the path.
    const auto end = start ? Nearest(to, endReach, Heights::DoNotMatter, start->Island) : std::nullopt;
    if (!end) return false;
    if (start->Point == end->Point) {
        corners.push_back(start->Point);
        return true;
    }
    const dtPolyRef first = OnPathMesh(*start), last = OnPathMesh(*end);
    int length = 0, count = 0;
    pathQuery_.findPath(first, last, Raw(start->Point), Raw(end->Point), &costs_, corridor_.data(), &length,
                        maxCorridor);
    // When the target cannot be reached, the library returns a way to the polygon nearest to it,
    // which does not count as a path here.
    if (length == 0 || corridor_[length - 1] != last) return false;
    pathQuery_.findStraightPath(Raw(start->Point), Raw(end->Point), corridor_.data(), length, Raw(straight_.front()),
                                nullptr, entered_.data(), &count, maxCorners);
    // The search goes from tile to tile through the middle of their edges: on open ground that leaves needless corners.
    corners.push_back(straight_[0]);
    dtPolyRef polygon = entered_[0];
    for (int i = 1; i < count; ++i) {
        // A corner goes when the straight line past it costs no more than the way over it. Legs of
        // 10 + 10 give way to a direct 14; if 5 m of that line cross a footprint, it costs 9 + 5 *
        // 20 = 109 and the corner stays. The last corner has no successor and is always kept.
        const auto direct = i + 1 < count ? StraightCost(polygon, corners.back(), straight_[i + 1]) : std::nullopt;
        if (direct) {
            const auto to = StraightCost(polygon, corners.back(), straight_[i]);
            const auto on = StraightCost(entered_[i], straight_[i], straight_[i + 1]);
            if (to && on && *direct <= *to + *on) continue;
        }
        corners.push_back(straight_[i]);
        polygon = entered_[i];
    }
    return true;
}

std::optional<float> NavigationMesh::StraightCost(dtPolyRef polygon, const Vector3& from, const Vector3& to) const {
    dtRaycastHit hit{};
    pathQuery_.raycast(polygon, Raw(from), Raw(to), &costs_, DT_RAYCAST_USE_COSTS, &hit);
    // Only a ray that arrives has t above 1; one that meets an edge has no usable cost.
    return hit.t > 1 ? std::optional(hit.pathCost) : std::nullopt;
}

// The tiles keep the address, and Update reads through it, so a footprint must outlive its stay
// here. Its centre and radius must be the same on removal as on adding, because they select the
// tiles to search.
void NavigationMesh::Change(const Footprint& footprint, bool add) {
    for (int i = 0; i < int(tiles_.size()); ++i) {
        const Bounds tile = ground_->TileBounds(i);
        const Vector3& center = footprint.Center;
        if (center.X + footprint.Radius < tile.Min.X || center.X - footprint.Radius > tile.Max.X ||
            center.Z + footprint.Radius < tile.Min.Z || center.Z - footprint.Radius > tile.Max.Z) {
            continue;
        }
        TileState& state = tiles_[i];
        if (add) {
            state.Footprints.push_back(&footprint);
        } else if (std::erase(state.Footprints, &footprint) == 0) {
            continue;
        }
        // A tile waits only once, however many changes it gets before its turn.
        if (!std::exchange(state.Waiting, true)) waiting_.push_back(i);
    }
}

void NavigationMesh::Update(int count) {
    // The longest waiting tiles come first: with five waiting, a count of 2 leaves three for later
    // calls.
    count = std::min(count, int(waiting_.size()));
    for (int i = 0; i < count; ++i) {
        TileState& state = tiles_[waiting_[i]];
        footprints_.clear();
        for (const Footprint* footprint : state.Footprints) footprints_.push_back(*footprint);
        ground_->Rebuild(*pathMesh_, waiting_[i], footprints_);
        // This stays set even after the last footprint is gone, as the references do not return to
        // those of the bare ground.
        state.Rebuilt = true;
        state.Waiting = false;
    }
    waiting_.erase(waiting_.begin(), waiting_.begin() + count);
}

}  // namespace Engine
