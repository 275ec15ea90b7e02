#include "engine/navigation/ground.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace Engine {

namespace {

template <auto Free>
struct FreeWith {
    void operator()(auto* object) const { Free(object); }
};
using Heightfield = std::unique_ptr<rcHeightfield, FreeWith<rcFreeHeightField>>;
using CompactHeightfield = std::unique_ptr<rcCompactHeightfield, FreeWith<rcFreeCompactHeightfield>>;
using LayerSet = std::unique_ptr<rcHeightfieldLayerSet, FreeWith<rcFreeHeightfieldLayerSet>>;

dtTileCacheAlloc detourMemory;
void FreeContours(dtTileCacheContourSet* contours) { dtFreeTileCacheContourSet(&detourMemory, contours); }
void FreePolygons(dtTileCachePolyMesh* polygons) { dtFreeTileCachePolyMesh(&detourMemory, polygons); }
using Contours = std::unique_ptr<dtTileCacheContourSet, FreeWith<FreeContours>>;
using Polygons = std::unique_ptr<dtTileCachePolyMesh, FreeWith<FreePolygons>>;

constexpr float tileSize = Ground::TileCells * Ground::CellSize;
constexpr float simplification = 1.3f;  // cells that an edge may stray from the exact outline
constexpr float smallestIsland = 0.1f;  // as a share of the biggest

void Require(bool done, const char* step) {
    if (!done) throw std::runtime_error(std::string("The navigation mesh cannot be built: ") + step + " failed.");
}

int InCells(float length, float cell) { return std::max(int(length / cell), 0); }

/// Where most of the flat ground lies. Heights are whole steps; so that of a level map comes out exactly.
float MainHeight(const GroundGeometry& geometry) {
    std::map<float, float> areas;
    for (size_t i = 0; i + 2 < geometry.Triangles.size(); i += 3) {
        const Vector3 &a = geometry.Vertices[geometry.Triangles[i]], &b = geometry.Vertices[geometry.Triangles[i + 1]],
                      &c = geometry.Vertices[geometry.Triangles[i + 2]];
        if (a.Y == b.Y && b.Y == c.Y) areas[a.Y] += Cross(b - a, c - a).Y;
    }
    const auto biggest = std::ranges::max_element(areas, {}, [](const auto& entry) { return entry.second; });
    return biggest == areas.end() ? 0 : biggest->first;
}

DetourMesh NewMesh(const Vector3& origin, size_t tiles) {
    DetourMesh mesh(dtAllocNavMesh());
    dtNavMeshParams params{};
    std::memcpy(params.orig, &origin, sizeof params.orig);
    params.tileWidth = params.tileHeight = tileSize;
    params.maxTiles = int(std::max<size_t>(tiles, 1));
    params.maxPolys = 1 << 10;
    Require(mesh && dtStatusSucceed(mesh->init(&params)), "setting up the tiles");
    return mesh;
}

}  // namespace

std::shared_ptr<const Ground> Ground::Of(const GroundGeometry& geometry, const GroundSettings& settings) {
    struct Entry {
        size_t Hash;
        std::shared_ptr<const Ground> Built;
    };
    constexpr size_t kept = 4;
    static std::vector<Entry> latest;  // the last one used at the end

    const auto bytes = [](const void* data, size_t size) {
        return std::hash<std::string_view>()({static_cast<const char*>(data), size});
    };
    size_t hash = bytes(&settings, sizeof settings);
    hash = hash * 31 + bytes(geometry.Vertices.data(), geometry.Vertices.size() * sizeof(Vector3));
    hash = hash * 31 + bytes(geometry.Triangles.data(), geometry.Triangles.size() * sizeof(int));

    const auto known = std::ranges::find(latest, hash, &Entry::Hash);
    if (known != latest.end()) {
        std::rotate(known, known + 1, latest.end());
    } else {
        latest.push_back({hash, std::make_shared<const Ground>(geometry, settings)});
        if (latest.size() > kept) latest.erase(latest.begin());
    }
    return latest.back().Built;
}

Ground::Ground(const GroundGeometry& geometry, const GroundSettings& settings) : settings_(settings) {
    const float main = MainHeight(geometry);
    const float below = std::ceil(std::max(main - settings.Area.Min.Y, 0.f) / CellHeight) + 1;
    // A little above the step, so that rounding never lifts the ground by a whole one.
    origin_ = {settings.Area.Min.X, main - (below - 0.001f) * CellHeight, settings.Area.Min.Z};
    BuildTiles(geometry);
    do {
        mesh_ = CopyMesh();
    } while (SinkSmallIslands());
}

void Ground::BuildTiles(const GroundGeometry& geometry) {
    const Vector3 size = settings_.Area.Size();
    const int width = int(std::ceil(size.X / tileSize)), depth = int(std::ceil(size.Z / tileSize));
    const float border = settings_.AgentRadius + 4 * CellSize;
    std::vector<std::vector<int>> trianglesOf(size_t(width) * depth);
    for (size_t i = 0; i + 2 < geometry.Triangles.size(); i += 3) {
        Bounds bounds{geometry.Vertices[geometry.Triangles[i]], geometry.Vertices[geometry.Triangles[i]]};
        bounds.Include(geometry.Vertices[geometry.Triangles[i + 1]]);
        bounds.Include(geometry.Vertices[geometry.Triangles[i + 2]]);
        const auto tileAt = [&](float place, int count) {
            return int(std::clamp(std::floor(place / tileSize), -1.f, float(count)));
        };
        const int lastX = std::min(tileAt(bounds.Max.X - origin_.X + border, width), width - 1);
        const int lastZ = std::min(tileAt(bounds.Max.Z - origin_.Z + border, depth), depth - 1);
        for (int z = std::max(tileAt(bounds.Min.Z - origin_.Z - border, depth), 0); z <= lastZ; ++z) {
            for (int x = std::max(tileAt(bounds.Min.X - origin_.X - border, width), 0); x <= lastX; ++x) {
                auto& triangles = trianglesOf[size_t(z) * width + x];
                triangles.insert(triangles.end(), &geometry.Triangles[i], &geometry.Triangles[i] + 3);
            }
        }
    }
    for (int z = 0; z < depth; ++z) {
        for (int x = 0; x < width; ++x) BuildTile(x, z, geometry, trianglesOf[size_t(z) * width + x]);
    }
}

void Ground::BuildTile(int x, int z, const GroundGeometry& geometry, std::span<const int> triangles) {
    if (triangles.empty()) return;
    rcContext context(false);
    const int height = InCells(settings_.AgentHeight, CellHeight), climb = InCells(settings_.MaxClimb, CellHeight);
    // Rounded down: who touches a wall still stands on the mesh.
    const int radius = InCells(settings_.AgentRadius, CellSize);
    const int border = radius + 3, cells = TileCells + 2 * border;
    const float top = std::max(settings_.Area.Max.Y, origin_.Y + CellHeight);
    const float min[3] = {origin_.X + x * tileSize - border * CellSize, origin_.Y,
                          origin_.Z + z * tileSize - border * CellSize};
    const float max[3] = {min[0] + cells * CellSize, top, min[2] + cells * CellSize};

    const Heightfield solid(rcAllocHeightfield());
    Require(solid && rcCreateHeightfield(&context, *solid, cells, cells, min, max, CellSize, CellHeight),
            "setting up the heights");
    const float* vertices = &geometry.Vertices.front().X;
    const int vertexCount = int(geometry.Vertices.size()), triangleCount = int(triangles.size() / 3);
    std::vector<unsigned char> areas(triangleCount);
    rcMarkWalkableTriangles(&context, settings_.MaxSlope, vertices, vertexCount, triangles.data(), triangleCount,
                            areas.data());
    Require(rcRasterizeTriangles(&context, vertices, vertexCount, triangles.data(), areas.data(), triangleCount, *solid,
                                 climb),
            "drawing the triangles");
    rcFilterLowHangingWalkableObstacles(&context, climb, *solid);
    rcFilterLedgeSpans(&context, height, climb, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);

    const CompactHeightfield open(rcAllocCompactHeightfield());
    const LayerSet layers(rcAllocHeightfieldLayerSet());
    Require(open && rcBuildCompactHeightfield(&context, height, climb, *solid, *open), "finding the open space");
    if (open->spanCount == 0) return;
    Require(rcErodeWalkableArea(&context, radius, *open), "keeping away from walls");
    Require(layers && rcBuildHeightfieldLayers(&context, *open, border, height, *layers), "dividing the levels");

    for (int i = 0; i < layers->nlayers; ++i) {
        const rcHeightfieldLayer& layer = layers->layers[i];
        const size_t size = size_t(layer.width) * layer.height;
        Tile tile;
        dtTileCacheLayerHeader& header = tile.Header;
        header.tx = x, header.ty = z, header.tlayer = i;
        std::memcpy(header.bmin, layer.bmin, sizeof header.bmin);
        std::memcpy(header.bmax, layer.bmax, sizeof header.bmax);
        header.width = uint8_t(layer.width), header.height = uint8_t(layer.height);
        header.minx = uint8_t(layer.minx), header.maxx = uint8_t(layer.maxx);
        header.miny = uint8_t(layer.miny), header.maxy = uint8_t(layer.maxy);
        header.hmin = uint16_t(layer.hmin), header.hmax = uint16_t(layer.hmax);
        tile.Heights.assign(layer.heights, layer.heights + size);
        tile.Connections.assign(layer.cons, layer.cons + size);
        for (size_t cell = 0; cell < size; ++cell) tile.Areas.push_back(layer.areas[cell] ? Free : 0);
        const TileMesh mesh = BuildMesh(tile, {}, &tile);
        if (!mesh.Data) continue;
        tile.Mesh.assign(mesh.Data.get(), mesh.Data.get() + mesh.Size);
        tiles_.push_back(std::move(tile));
    }
}

Ground::TileMesh Ground::BuildMesh(const Tile& tile, std::span<const Footprint> footprints, Tile* regions) const {
    static std::vector<uint8_t> areas, regionOf;  // reused: obstacles come and go all the time
    dtTileCacheLayerHeader header = tile.Header;
    areas = tile.Areas;
    for (const Footprint& footprint : footprints) {
        const float x = (footprint.Center.X - header.bmin[0]) / CellSize - 0.5f;
        const float z = (footprint.Center.Z - header.bmin[2]) / CellSize - 0.5f;
        const float radius = footprint.Radius / CellSize;
        const float low = footprint.Center.Y - settings_.AgentHeight, high = footprint.Center.Y + footprint.Height;
        for (int row = std::max(int(z - radius), 0); row < header.height && row <= z + radius; ++row) {
            for (int column = std::max(int(x - radius), 0); column < header.width && column <= x + radius; ++column) {
                const size_t cell = size_t(row) * header.width + column;
                const float height = header.bmin[1] + tile.Heights[cell] * CellHeight;
                const float dx = column - x, dz = row - z;
                if (!areas[cell] || dx * dx + dz * dz > radius * radius || height < low || height > high) continue;
                areas[cell] = Occupied;
            }
        }
    }
    regionOf.assign(areas.size(), 0);
    dtTileCacheLayer cells{&header,
                           0,
                           const_cast<uint8_t*>(tile.Heights.data()),
                           areas.data(),
                           const_cast<uint8_t*>(tile.Connections.data()),
                           regionOf.data()};
    const int climb = InCells(settings_.MaxClimb, CellHeight);
    const Contours contours(dtAllocTileCacheContourSet(&detourMemory));
    const Polygons polygons(dtAllocTileCachePolyMesh(&detourMemory));
    if (dtStatusFailed(dtBuildTileCacheRegions(&detourMemory, cells, climb))) return {};
    if (regions) {
        // A polygon takes over the area of its cells: for once that tells which region it covers.
        regions->Regions = regionOf;
        for (size_t i = 0; i < areas.size(); ++i) areas[i] = areas[i] ? regionOf[i] : 0;
    }
    if (dtStatusFailed(dtBuildTileCacheContours(&detourMemory, cells, climb, simplification, *contours)) ||
        dtStatusFailed(dtBuildTileCachePolyMesh(&detourMemory, *contours, *polygons)) || polygons->npolys == 0) {
        return {};
    }
    if (regions) {
        regions->PolygonRegions.assign(polygons->areas, polygons->areas + polygons->npolys);
        std::fill_n(polygons->areas, polygons->npolys, uint8_t(Free));
    }
    std::fill_n(polygons->flags, polygons->npolys, uint16_t(1));

    dtNavMeshCreateParams params{};
    params.verts = polygons->verts, params.vertCount = polygons->nverts;
    params.polys = polygons->polys, params.polyCount = polygons->npolys;
    params.polyAreas = polygons->areas, params.polyFlags = polygons->flags;
    params.nvp = DT_VERTS_PER_POLYGON;
    params.walkableHeight = settings_.AgentHeight;
    params.walkableRadius = settings_.AgentRadius;
    params.walkableClimb = settings_.MaxClimb;
    params.tileX = header.tx, params.tileY = header.ty, params.tileLayer = header.tlayer;
    params.cs = CellSize, params.ch = CellHeight;
    params.buildBvTree = true;
    std::memcpy(params.bmin, header.bmin, sizeof params.bmin);
    std::memcpy(params.bmax, header.bmax, sizeof params.bmax);
    TileMesh mesh;
    unsigned char* data = nullptr;
    if (dtCreateNavMeshData(&params, &data, &mesh.Size)) mesh.Data.reset(data);
    return mesh;
}

DetourMesh Ground::CopyMesh() const {
    DetourMesh mesh = NewMesh(origin_, tiles_.size());
    for (const Tile& tile : tiles_) {
        auto* data = static_cast<unsigned char*>(dtAlloc(tile.Mesh.size(), DT_ALLOC_PERM));
        std::memcpy(data, tile.Mesh.data(), tile.Mesh.size());
        Require(dtStatusSucceed(mesh->addTile(data, int(tile.Mesh.size()), DT_TILE_FREE_DATA, 0, nullptr)),
                "joining the tiles");
    }
    return mesh;
}

void Ground::Rebuild(dtNavMesh& mesh, int number, std::span<const Footprint> footprints) const {
    const Tile& tile = tiles_[number];
    TileMesh built = BuildMesh(tile, footprints);
    if (!built.Data) return;  // too jagged: the old one serves as well
    const dtTileCacheLayerHeader& header = tile.Header;
    mesh.removeTile(mesh.getTileRefAt(header.tx, header.ty, header.tlayer), nullptr, nullptr);
    // The place that has just become free is the next to be filled: the tile keeps its number.
    if (dtStatusSucceed(mesh.addTile(built.Data.get(), built.Size, DT_TILE_FREE_DATA, 0, nullptr))) {
        built.Data.release();
    }
}

Bounds Ground::TileBounds(int tile) const {
    const dtTileCacheLayerHeader& header = tiles_[tile].Header;
    return {{header.bmin[0], header.bmin[1], header.bmin[2]}, {header.bmax[0], header.bmax[1], header.bmax[2]}};
}

bool Ground::SinkSmallIslands() {
    struct Polygon {
        int Tile, Number;
    };
    const dtNavMesh& mesh = *mesh_;
    std::vector<std::vector<int>> islandOf(tiles_.size());
    for (size_t i = 0; i < tiles_.size(); ++i) islandOf[i].assign(mesh.getTile(int(i))->header->polyCount, -1);
    std::vector<float> sizes;
    std::vector<Polygon> front;
    for (size_t i = 0; i < tiles_.size(); ++i) {
        for (size_t start = 0; start < islandOf[i].size(); ++start) {
            if (islandOf[i][start] >= 0) continue;
            const int island = int(sizes.size());
            sizes.push_back(0);
            islandOf[i][start] = island;
            front.push_back({int(i), int(start)});
            while (!front.empty()) {
                const Polygon at = front.back();
                front.pop_back();
                const dtMeshTile& tile = *mesh.getTile(at.Tile);
                const dtPoly& polygon = tile.polys[at.Number];
                const auto vertex = [&](int corner) { return &tile.verts[polygon.verts[corner] * 3]; };
                for (int corner = 2; corner < polygon.vertCount; ++corner) {
                    sizes[island] += std::abs(dtTriArea2D(vertex(0), vertex(corner - 1), vertex(corner)));
                }
                for (unsigned link = polygon.firstLink; link != DT_NULL_LINK; link = tile.links[link].next) {
                    unsigned salt, next, number;
                    mesh.decodePolyId(tile.links[link].ref, salt, next, number);
                    if (std::exchange(islandOf[next][number], island) != island) {
                        front.push_back({int(next), int(number)});
                    }
                }
            }
        }
    }
    const float smallest = sizes.empty() ? 0 : smallestIsland * *std::ranges::max_element(sizes);
    bool sunk = false;
    for (size_t i = 0; i < tiles_.size(); ++i) {
        Tile& tile = tiles_[i];
        const dtPolyRef first = mesh.getPolyRefBase(mesh.getTile(int(i)));
        bool changed = false;
        for (size_t number = 0; number < islandOf[i].size(); ++number) {
            const int island = islandOf[i][number];
            mesh_->setPolyFlags(first | dtPolyRef(number), uint16_t(island + 1));
            if (sizes[island] >= smallest) continue;
            for (size_t cell = 0; cell < tile.Areas.size(); ++cell) {
                if (tile.Regions[cell] == tile.PolygonRegions[number]) tile.Areas[cell] = 0;
            }
            changed = true;
        }
        if (!changed) continue;
        sunk = true;
        const TileMesh rebuilt = BuildMesh(tile, {}, &tile);
        tile.Mesh.assign(rebuilt.Data.get(), rebuilt.Data.get() + (rebuilt.Data ? rebuilt.Size : 0));
    }
    std::erase_if(tiles_, [](const Tile& tile) { return tile.Mesh.empty(); });
    return sunk;
}

}  // namespace Engine
