#pragma once

#include <BulletCollision/CollisionShapes/btOptimizedBvh.h>

#include <optional>
#include <vector>

#include "engine/physics/shapes.h"

namespace Engine {

struct CollisionMesh;

/// The triangles of a collision mesh, in its own space, ready to be searched.
class MeshTree {
public:
    /// Throws when the mesh names vertices that it does not have.
    explicit MeshTree(const CollisionMesh& mesh);

    const Bounds& Around() const { return around_; }

    std::optional<RayEntry> Enter(const Ray& ray, float length, const PlacedMesh& place) const;
    /// Only a mesh without holes, wound the same way all over, has an inside.
    bool Contains(const Vector3& point, const PlacedMesh& place) const;

    /// Calls with the triangles that come near the region, in world space and in a fixed order.
    template <class Visit>
    void VisitTriangles(const Bounds& region, const PlacedMesh& place, Visit&& visit) const {
        if (triangles_.empty()) return;
        const Bounds local = place.ToLocal(region);
        const auto report = [&](const Triangle& t) {
            const Triangle triangle{place.ToWorld(t.A), place.ToWorld(t.B), place.ToWorld(t.C)};
            if (BoundsOf(triangle).Intersects(region)) visit(triangle);
        };
        Reporter<decltype(report)> reporter(triangles_, report);
        tree_.reportAabbOverlappingNodex(&reporter, ToLibrary(local.Min), ToLibrary(local.Max));
    }

private:
    struct Crossing {
        const Triangle* Face = nullptr;
        float Distance = 0;
        bool Leaves = false;  // from the inside to the outside
    };
    Crossing Nearest(const Vector3& from, const Vector3& motion, float length) const;

    template <class Report>
    struct Reporter final : btNodeOverlapCallback {
        Reporter(const std::vector<Triangle>& triangles, const Report& report) : Triangles(triangles), Call(report) {}
        void processNode(int, int triangle) override { Call(Triangles[triangle]); }

        const std::vector<Triangle>& Triangles;
        const Report& Call;
    };
    static btVector3 ToLibrary(const Vector3& v) { return {v.X, v.Y, v.Z}; }

    std::vector<Triangle> triangles_;
    btOptimizedBvh tree_;
    Bounds around_;
    bool closed_ = false;
    bool inwards_ = false;  // closed, but wound so that the faces look inside
};

/// Calls with the convex parts of a shape that come near the region.
template <class Visit>
void VisitParts(const WorldShape& shape, const Bounds& region, Visit&& visit) {
    if (const auto* mesh = std::get_if<PlacedMesh>(&shape)) {
        mesh->Tree->VisitTriangles(region, *mesh, visit);
    } else if (const auto* box = std::get_if<TurnedBox>(&shape)) {
        visit(*box);
    } else {
        visit(std::get<Capsule>(shape));
    }
}

}  // namespace Engine
