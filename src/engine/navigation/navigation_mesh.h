#pragma once

#include <recastnavigation/DetourNavMeshQuery.h>

#include <memory>
#include <optional>
#include <vector>

#include "engine/navigation/ground.h"
#include "engine/navigation/navigation.h"

namespace Engine {

/// The ground of one loaded map with the obstacles that stand on it now. Points and rays see the bare ground; paths are
/// sought on a second mesh, in which the footprints of obstacles are expensive.
class NavigationMesh {
public:
    explicit NavigationMesh(std::shared_ptr<const Ground> ground);

    std::optional<Vector3> Sample(const Vector3& point, float distance) const;
    Navigation::RayHit Raycast(const Vector3& from, const Vector3& to) const;
    bool Path(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners) const;

    /// Footprints are told apart by their address.
    void Add(const Footprint& footprint) { Change(footprint, true); }
    void Remove(const Footprint& footprint) { Change(footprint, false); }
    /// Brings so many tiles up to date; obstacles count for paths only after it.
    void Update(int tiles);

    const dtNavMesh& PathMesh() const { return *pathMesh_; }

private:
    struct Spot {
        dtPolyRef Polygon = 0;
        int Island = 0;
        Vector3 Point;
    };
    class NearestSpot;
    struct TileState {
        std::vector<const Footprint*> Footprints;
        bool Waiting = false;
        bool Rebuilt = false;  // its references differ from those of the bare ground
    };

    enum class Heights { Count, DoNotMatter };
    std::optional<Spot> Nearest(const Vector3& point, float distance, Heights heights, int island = 0) const;
    Navigation::RayHit Cast(const Vector3& from, const Vector3& to) const;
    dtPolyRef OnPathMesh(const Spot& spot) const;
    /// The cost of a straight path; none when it leaves the mesh.
    std::optional<float> StraightCost(dtPolyRef polygon, const Vector3& from, const Vector3& to) const;
    void Change(const Footprint& footprint, bool add);

    std::shared_ptr<const Ground> ground_;
    DetourMesh pathMesh_;
    dtNavMeshQuery groundQuery_, pathQuery_;
    dtQueryFilter allGround_, costs_;
    std::vector<TileState> tiles_;
    std::vector<int> waiting_;
    std::vector<Footprint> footprints_;        // of the tile at work
    mutable std::vector<dtPolyRef> corridor_;  // reused by all calls
    mutable std::vector<Vector3> straight_;
    mutable std::vector<dtPolyRef> entered_;
};

}  // namespace Engine
