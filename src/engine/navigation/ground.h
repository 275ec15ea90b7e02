#pragma once

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourTileCacheBuilder.h>

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/geometry.h"

namespace Engine {

/// Who drives, and where.
struct GroundSettings {
    Bounds Area;
    float AgentRadius = 1.6f, AgentHeight = 3.2f;  // metres
    float MaxClimb = 0.4f;                         // metres
    float MaxSlope = 10;                           // degrees

    bool operator==(const GroundSettings&) const = default;
};

/// Surfaces in world space. One can stand on a triangle when Cross(b - a, c - a) points upwards.
struct GroundGeometry {
    std::vector<Vector3> Vertices;
    std::vector<int> Triangles;  // three indices each
};

/// A circle that is expensive to cross.
struct Footprint {
    Vector3 Center;  // of its underside
    float Radius = 0, Height = 0;
};

struct DetourDelete {
    void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
    void operator()(unsigned char* data) const { dtFree(data); }
};
using DetourMesh = std::unique_ptr<dtNavMesh, DetourDelete>;

/// The drivable ground of a map, cut into square tiles. It never changes after it was built, so all matches on the map
/// share it.
///
/// Pockets are no ground: roofs, the insides of rocks, whatever is cut off from the rest and small.
class Ground {
public:
    static constexpr float CellSize = 0.4f, CellHeight = 0.1f;
    static constexpr int TileCells = 48;
    enum Area : uint8_t { Free = 1, Occupied = 2 };

    /// Returns one object for equal content: a server loads the same few maps match after match.
    static std::shared_ptr<const Ground> Of(const GroundGeometry& geometry, const GroundSettings& settings);

    Ground(const GroundGeometry& geometry, const GroundSettings& settings);

    const GroundSettings& Settings() const { return settings_; }
    /// The flags of a polygon are the number of its island: no path leads from one island to another.
    const dtNavMesh& Mesh() const { return *mesh_; }

    /// Another mesh of the same tiles, with the same references.
    DetourMesh CopyMesh() const;
    /// Puts a tile, as a reference names it, into such a mesh anew, with expensive circles.
    void Rebuild(dtNavMesh& mesh, int tile, std::span<const Footprint> footprints) const;
    int TileCount() const { return int(tiles_.size()); }
    Bounds TileBounds(int tile) const;

private:
    struct TileMesh {
        std::unique_ptr<unsigned char, DetourDelete> Data;
        int Size = 0;
    };
    struct Tile {
        dtTileCacheLayerHeader Header{};
        std::vector<uint8_t> Heights, Areas, Connections;  // of the cells
        std::vector<uint8_t> Regions, PolygonRegions;      // while the ground is being built
        std::vector<uint8_t> Mesh;                         // as built without footprints
    };

    void BuildTiles(const GroundGeometry& geometry);
    void BuildTile(int x, int z, const GroundGeometry& geometry, std::span<const int> triangles);
    TileMesh BuildMesh(const Tile& tile, std::span<const Footprint> footprints, Tile* regions = nullptr) const;
    /// Numbers the islands; true when small ones were taken out of the cells.
    bool SinkSmallIslands();

    GroundSettings settings_;
    Vector3 origin_;
    std::vector<Tile> tiles_;
    DetourMesh mesh_;
};

}  // namespace Engine
