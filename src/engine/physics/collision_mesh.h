#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"

namespace Engine {

/// Triangles to drive on and to bump into: terrain, ramps, walls of odd shapes. Both sides of a triangle are solid.
struct CollisionMesh : Asset {
    std::vector<Vector3> Vertices;
    std::vector<int32_t> Triangles;  // three indices each

    static void Fields(auto&& f) {
        f("Vertices", &CollisionMesh::Vertices);
        f("Triangles", &CollisionMesh::Triangles);
    }
};

}  // namespace Engine
