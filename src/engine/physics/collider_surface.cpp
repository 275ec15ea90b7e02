/*
 * Turns a collider's shape in the world into triangles and appends them to the caller's two
 * buffers. AppendTriangles places the collider and sends boxes and capsules through Surface, which
 * makes up corners for them, while a mesh collider's own triangles are copied and moved into the
 * world. New indices are offset by the vertices already there, so several colliders can share one
 * pair of buffers.
 */
#include <cmath>

#include "engine/physics/collider.h"
#include "engine/physics/collision_mesh.h"
#include "engine/physics/shapes.h"

namespace Engine {

namespace {

struct Surface {
    std::vector<Vector3>& Vertices;
    std::vector<int>& Triangles;

    void Add(std::initializer_list<int> corners, int first) {
        for (int corner : corners) Triangles.push_back(first + corner);
    }

    void operator()(const TurnedBox& box) {
        const int first = int(Vertices.size());
        // The three bits of the number choose the sides: corner 5, binary 101, is (1, -1, 1). The
        // index lists below rely on this numbering and wind each face so that Cross(B - A, C - A)
        // points out of the box.
        for (int corner = 0; corner < 8; ++corner) {
            const Vector3 side{corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 4 ? 1.f : -1.f};
            Vertices.push_back(box.Center + box.Turned(Scale(side, box.Half)));
        }
        Add({0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5}, first);  // -x, +x
        Add({0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7}, first);  // -y, +y
        Add({0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6}, first);  // -z, +z
    }

    /// Rings of corners from one end to the other; the two in the middle are as far apart as the ends.
    void operator()(const Capsule& capsule) {
        constexpr int around = 12, rings = 8;
        const Vector3 way = capsule.B - capsule.A;
        // Ends at the same place give no direction, so such a capsule, a sphere, keeps Up as its
        // axis.
        const Quaternion turn = Quaternion::FromTo(Vector3::Up, way == Vector3{} ? Vector3::Up : way);
        const int first = int(Vertices.size());
        for (int ring = 0; ring < rings; ++ring) {
            // Rings 0 to 3 go from -90 to 0 degrees around A, rings 4 to 7 from 0 to 90 around B.
            // Latitude 0 comes twice, and the strip between those two rings is the straight wall.
            const float latitude = 3.1415927f * (float(ring < rings / 2 ? ring : ring - 1) / (rings - 2) - 0.5f);
            for (int i = 0; i < around; ++i) {
                const float longitude = 2 * 3.1415927f * float(i) / around;
                const Vector3 out{std::cos(latitude) * std::cos(longitude), std::sin(latitude),
                                  std::cos(latitude) * std::sin(longitude)};
                Vertices.push_back((ring < rings / 2 ? capsule.A : capsule.B) + turn * out * capsule.Radius);
            }
        }
        for (int ring = 0; ring + 1 < rings; ++ring) {
            for (int i = 0; i < around; ++i) {
                // The remainder closes the ring: after i = 11 comes 0 again.
                const int a = ring * around + i, b = ring * around + (i + 1) % around;
                Add({a, a + around, b, b, a + around, b + around}, first);
            }
        }
    }

    // std::visit needs an overload for this alternative too; a placed mesh that gets here adds
    // nothing.
    void operator()(const PlacedMesh&) {}
};

}  // namespace

void Collider::AppendTriangles(std::vector<Vector3>& vertices, std::vector<int>& triangles) const {
    const WorldShape shape = Place();
    const auto* placed = std::get_if<PlacedMesh>(&shape);
    const auto* collider = dynamic_cast<const MeshCollider*>(this);
    if (!placed || !collider)
        return std::visit(Surface{vertices, triangles}, static_cast<const WorldShape::variant&>(shape));
    if (!collider->Mesh()) return;
    const int first = int(vertices.size());
    for (const Vector3& vertex : collider->Mesh()->Vertices) vertices.push_back(placed->ToWorld(vertex));
    for (int corner : collider->Mesh()->Triangles) triangles.push_back(first + corner);
}

}  // namespace Engine
