/*
 * Builds scene objects with colliders in a single call each. Put makes the object with its layer
 * and placement, and the other Put functions add one collider to it and return that collider. The
 * object can be reached through the collider's Object(). Meshes come from MakeTerrain or the
 * caller and are handed to PutMesh, which ties their life to the object.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/core/layers.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/collider.h"
#include "engine/physics/collision_mesh.h"
#include "engine/physics/physics.h"

// Short ways to set up a world for tests and benchmarks.
namespace Engine {

inline SceneObject* Put(const Vector3& position, int layer, const Quaternion& rotation = {}) {
    SceneObject* object = SceneObject::Create();
    object->SetLayer(layer);
    object->SetPlacement(position, rotation);
    return object;
}

inline BoxCollider* PutBox(const Vector3& center, const Vector3& size, int layer = Layers::EnvironmentOpaque,
                           const Quaternion& rotation = {}) {
    auto* box = Put(center, layer, rotation)->AddComponent<BoxCollider>();
    box->SetSize(size);
    return box;
}

inline SphereCollider* PutSphere(const Vector3& center, float radius, int layer) {
    auto* sphere = Put(center, layer)->AddComponent<SphereCollider>();
    sphere->SetRadius(radius);
    return sphere;
}

/// A tank of 3.2 m in each direction that stands on its position.
inline CharacterController* PutTank(const Vector3& position, int layer = Layers::Unit) {
    auto* tank = Put(position, layer)->AddComponent<CharacterController>();
    // The height is twice the radius, so the capsule has no straight part and is a sphere whose
    // lowest point is the position.
    tank->SetCenter({0, 1.6f, 0});
    tank->SetRadius(1.6f);
    tank->SetHeight(3.2f);
    tank->SetDetectCollisions(false);
    return tank;
}

/// A square of ground around the origin, `cells` by `cells`, with the given height at each corner.
template <class Height>
std::unique_ptr<CollisionMesh> MakeTerrain(float size, int cells, Height&& height) {
    auto mesh = std::make_unique<CollisionMesh>();
    const float cell = size / float(cells);
    for (int z = 0; z <= cells; ++z) {
        for (int x = 0; x <= cells; ++x) {
            // Half the size is taken off to centre the square: size 100 with 2 cells gives corners
            // at -50, 0 and 50.
            const float worldX = float(x) * cell - size / 2, worldZ = float(z) * cell - size / 2;
            mesh->Vertices.push_back({worldX, height(worldX, worldZ), worldZ});
        }
    }
    for (int z = 0; z < cells; ++z) {
        for (int x = 0; x < cells; ++x) {
            // A row holds cells + 1 corners, so `next` is the same corner one row further along z.
            // With 2 cells, the first cell gives triangles 0, 3, 1 and 1, 3, 4, both wound to face
            // up.
            const int corner = z * (cells + 1) + x, next = corner + cells + 1;
            mesh->Triangles.insert(mesh->Triangles.end(), {corner, next, corner + 1, corner + 1, next, next + 1});
        }
    }
    return mesh;
}

// Keeps a mesh alive as long as the object, since the collider gets only a plain pointer.
struct MeshOwner : Component {
    std::unique_ptr<CollisionMesh> Mesh;
};

inline MeshCollider* PutMesh(std::unique_ptr<CollisionMesh> mesh, int layer = Layers::EnvironmentOpaque,
                             const Vector3& position = {}, const Quaternion& rotation = {}) {
    SceneObject* object = Put(position, layer, rotation);
    auto* collider = object->AddComponent<MeshCollider>();
    // The pointer must be taken before the move below empties `mesh`; the mesh itself stays where
    // it is.
    collider->SetMesh(mesh.get());
    object->AddComponent<MeshOwner>()->Mesh = std::move(mesh);
    return collider;
}

}  // namespace Engine
