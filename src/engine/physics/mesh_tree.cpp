/*
 * Copies the triangles of a collision mesh, builds a Bullet bounding volume tree over them and
 * answers rays and inside tests. The constructor checks the indices first, then finds out whether
 * the surface is closed and which way it is wound. Nearest needs both to tell whether a ray leaves
 * the mesh, and Enter and Contains are built on it. The tree stays in the mesh's own space; the
 * placement comes with each query, so one tree can serve several placements.
 */
#include "engine/physics/mesh_tree.h"

#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>
#include <tuple>

#include "engine/physics/collision_mesh.h"

namespace Engine {

namespace {

/// Each edge is used as often in one direction as in the other. Vertices count as one when they stand at the same
/// place.
bool HasNoHoles(const std::vector<Triangle>& triangles) {
    using Corner = std::array<float, 3>;
    std::vector<std::tuple<Corner, Corner, int>> edges;
    edges.reserve(triangles.size() * 3);
    // The two ends are stored in sorted order with the direction as a sign. An edge from (0, 0, 0)
    // to (1, 0, 0) gives 1, the neighbour that runs back gives -1, and after sorting they stand
    // together and add up to 0.
    const auto add = [&](const Vector3& from, const Vector3& to) {
        const Corner a{from.X, from.Y, from.Z}, b{to.X, to.Y, to.Z};
        edges.emplace_back(std::min(a, b), std::max(a, b), a < b ? 1 : -1);
    };
    for (const Triangle& t : triangles) {
        add(t.A, t.B);
        add(t.B, t.C);
        add(t.C, t.A);
    }
    std::sort(edges.begin(), edges.end());
    int balance = 0;
    for (size_t i = 0; i < edges.size(); ++i) {
        const auto& [a, b, direction] = edges[i];
        balance += direction;
        const bool isLast =
            i + 1 == edges.size() || std::tie(a, b) != std::tie(std::get<0>(edges[i + 1]), std::get<1>(edges[i + 1]));
        // The balance needs no reset: the loop goes on to the next edge only when it is 0.
        if (isLast && balance != 0) return false;
    }
    return !edges.empty();
}

// Adds up signed tetrahedra between the origin and each triangle; positive when the faces look
// outwards. The triangle (1, 0, 0), (0, 1, 0), (0, 0, 1) adds 1 to the sum, so 1/6. For an open
// mesh the result means nothing, and inwards_ is read only together with closed_.
float Volume(const std::vector<Triangle>& triangles) {
    float sixfold = 0;
    for (const Triangle& t : triangles) sixfold += Dot(t.A, Cross(t.B, t.C));
    return sixfold / 6;
}

}  // namespace

MeshTree::MeshTree(const CollisionMesh& mesh) {
    const auto& corners = mesh.Triangles;
    if (corners.size() % 3 != 0) throw std::invalid_argument("Triangles has no three indices for each triangle");
    for (const int32_t corner : corners) {
        if (corner < 0 || size_t(corner) >= mesh.Vertices.size()) {
            throw std::invalid_argument("Triangles names vertex " + std::to_string(corner) + " of " +
                                        std::to_string(mesh.Vertices.size()));
        }
    }
    for (size_t i = 0; i < corners.size(); i += 3) {
        triangles_.push_back({mesh.Vertices[corners[i]], mesh.Vertices[corners[i + 1]], mesh.Vertices[corners[i + 2]]});
    }
    if (!mesh.Vertices.empty()) around_ = {mesh.Vertices[0], mesh.Vertices[0]};
    for (const Vector3& vertex : mesh.Vertices) around_.Include(vertex);
    // The tree stays unbuilt here, so a search has to return early when there are no triangles.
    if (triangles_.empty()) return;

    // The library reads the vertices as plain rows of btScalar, so padding or another number type
    // would garble them.
    static_assert(sizeof(Vector3) == 3 * sizeof(btScalar));
    btTriangleIndexVertexArray source(int(triangles_.size()), const_cast<int*>(corners.data()), 3 * sizeof(int),
                                      int(mesh.Vertices.size()), const_cast<float*>(&mesh.Vertices[0].X),
                                      sizeof(Vector3));
    // With true, node bounds are stored compressed, relative to the given box, which therefore has
    // to enclose the whole mesh. The source points into the mesh's arrays and is needed only for
    // this build.
    tree_.build(&source, true, ToLibrary(around_.Min), ToLibrary(around_.Max));
    closed_ = HasNoHoles(triangles_);
    inwards_ = Volume(triangles_) < 0;
}

MeshTree::Crossing MeshTree::Nearest(const Vector3& from, const Vector3& motion, float length) const {
    if (triangles_.empty()) return {};
    // No farther than the mesh reaches: the tree calculates with both ends.
    const float reach = Distance(from, around_.Center()) + around_.Size().Magnitude();
    // Distance counts in lengths of motion: with a reach of 30 and a motion of length 2 the limit
    // is 15.
    Crossing nearest{nullptr, std::min(length, reach / motion.Magnitude())};
    const auto test = [&](const Triangle& t) {
        const Vector3 ab = t.B - t.A, ac = t.C - t.A, offset = from - t.A;
        const Vector3 across = Cross(motion, ac), up = Cross(offset, ab);
        const float size = Dot(ab, across);
        // The ray runs parallel to the triangle, or the triangle has no area.
        if (size == 0) return;
        const float b = Dot(offset, across) / size, c = Dot(motion, up) / size, distance = Dot(ac, up) / size;
        constexpr float seam = 1e-5f;  // no ray slips through between two triangles
        if (b < -seam || c < -seam || b + c > 1 + seam || distance < 0 || distance > nearest.Distance) return;
        // A negative size means that the ray goes the way Cross(ab, ac) points, which is outwards
        // unless the mesh is wound inwards. The shorter distance becomes the limit for the
        // triangles that follow.
        nearest = {&t, distance, closed_ && (size < 0) != inwards_};
    };
    Reporter<decltype(test)> reporter(triangles_, test);
    tree_.reportRayOverlappingNodex(&reporter, ToLibrary(from), ToLibrary(from + motion * nearest.Distance));
    return nearest;
}

std::optional<RayEntry> MeshTree::Enter(const Ray& ray, float length, const PlacedMesh& place) const {
    // Distances stay as they are, since the way keeps the length that it has in the mesh's own space.
    const Crossing crossing = Nearest(place.ToLocal(ray.Origin), place.VectorToLocal(ray.Direction), length);
    // If the first face is crossed from the inside, the ray started within the mesh, and that is
    // not an entry.
    if (!crossing.Face || crossing.Leaves) return {};
    const auto& [a, b, c] = *crossing.Face;
    // Made from edges in world space, since a normal turned directly would tilt under uneven
    // scaling. It is then flipped against the ray, as both sides are solid.
    const Vector3 normal = Cross(place.VectorToWorld(b - a), place.VectorToWorld(c - a)).Normalized();
    return RayEntry{crossing.Distance, Dot(normal, ray.Direction) > 0 ? -normal : normal};
}

// One crossing is enough: from inside a closed mesh the nearest face is left, from outside it is
// entered or there is none.
bool MeshTree::Contains(const Vector3& point, const PlacedMesh& place) const {
    // Not straight up, where authors put their edges.
    return closed_ && Nearest(place.ToLocal(point), {0.0123f, 1, 0.0071f}, 1e6f).Leaves;
}

}  // namespace Engine
