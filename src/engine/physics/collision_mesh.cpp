/*
 * Builds the search tree of a mesh at the first request and keeps it, so later changes to the
 * triangles do not reach it.
 */
#include "engine/physics/collision_mesh.h"

#include "engine/physics/mesh_tree.h"

namespace Engine {

const std::shared_ptr<const MeshTree>& CollisionMesh::Tree() const {
    if (!tree_) tree_ = std::make_shared<MeshTree>(*this);
    return tree_;
}

}  // namespace Engine
