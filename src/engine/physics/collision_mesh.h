#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"

namespace Engine {

class MeshTree;

/// Triangles to drive on and to bump into: terrain, ramps, walls of odd shapes. Both sides of a triangle are solid.
/// Without holes and wound the same way all over, it also has an inside, which an area needs. Fill it before a collider
/// uses it.
struct CollisionMesh : Asset {
    std::vector<Vector3> Vertices;
    std::vector<int32_t> Triangles;  // three indices each

    static void Fields(auto&& f) {
        f(Member<&CollisionMesh::Vertices>);
        f(Member<&CollisionMesh::Triangles>);
    }
    void OnLoaded() override { Tree(); }

    /// For the physics, which keeps it also when the asset is gone. Throws when the triangles name vertices that do not
    /// exist.
    const std::shared_ptr<const MeshTree>& Tree() const;

private:
    mutable std::shared_ptr<const MeshTree> tree_;
};

}  // namespace Engine
