/*
 * Gathers the triangles of a scene's fixed colliders and makes a navigation mesh of them on the
 * first call of `Mesh`. Later calls return that same mesh, so sizes changed or scenery added
 * afterwards do not enter it. Enabled surfaces queue in a shared list whose front is the current
 * one; disabling takes a surface out but keeps its mesh.
 */
#include "engine/navigation/navigation_surface.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/layers.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/physics/collider.h"

namespace Engine {

namespace {

static_assert(Registered<NavigationSurface>);

std::vector<NavigationSurface*> surfaces;

/// What stands on the layers of the environment and belongs to no body.
GroundGeometry SceneryOf(const Scene& scene) {
    constexpr uint32_t solid = Layers::Mask(Layers::EnvironmentOpaque, Layers::EnvironmentTransparent);
    GroundGeometry scenery;
    for (const SceneObject* root : scene.Roots()) {
        for (const Collider* collider : root->GetComponentsInChildren<Collider>()) {
            if (!collider->Enabled() || collider->IsTrigger() || collider->Body()) continue;
            // The shift brings the bit of the collider's layer to the lowest place: layer 3 passes
            // when bit 3 of the mask is set.
            if (!(solid >> collider->Object()->Layer() & 1)) continue;
            // Marks where this collider's indices begin, so that the loop below turns only its own
            // triangles and not those gathered before.
            const size_t first = scenery.Triangles.size();
            collider->AppendTriangles(scenery.Vertices, scenery.Triangles);
            if (!dynamic_cast<const MeshCollider*>(collider)) continue;
            // One can stand on both sides of a mesh, whichever way its triangles are written.
            for (size_t i = first; i + 2 < scenery.Triangles.size(); i += 3) {
                int* corner = &scenery.Triangles[i];
                const Vector3& a = scenery.Vertices[corner[0]];
                // A negative Y means the triangle faces down; swapping two corners turns it over.
                // Corners (0,0,0), (1,0,0), (0,0,1) give -1 and after the swap +1.
                if (Cross(scenery.Vertices[corner[1]] - a, scenery.Vertices[corner[2]] - a).Y < 0) {
                    std::swap(corner[1], corner[2]);
                }
            }
        }
    }
    return scenery;
}

}  // namespace

NavigationSurface::NavigationSurface() = default;
NavigationSurface::~NavigationSurface() = default;

NavigationMesh& NavigationSurface::Mesh() {
    if (!mesh_) {
        const GroundSettings settings{.Area = Bounds::Around(Object()->Position(), Size),
                                      .AgentRadius = AgentRadius,
                                      .AgentHeight = AgentHeight,
                                      .MaxClimb = MaxClimb,
                                      .MaxSlope = MaxSlope};
        mesh_ = std::make_unique<NavigationMesh>(Ground::Of(SceneryOf(*Object()->Scene()), settings));
    }
    return *mesh_;
}

// A surface that is switched off and on again goes to the back of the queue.
NavigationSurface* NavigationSurface::Current() { return surfaces.empty() ? nullptr : surfaces.front(); }

void NavigationSurface::OnEnable() { surfaces.push_back(this); }

void NavigationSurface::OnDisable() { std::erase(surfaces, this); }

}  // namespace Engine
