/*
 * Turns the local sizes of each kind of collider into a shape in world space and ties colliders to
 * the physics world. `Place` is the centre of it: bounds and triangles are derived from its
 * result, so they follow the object's present placement. Setters go through `Change`, which
 * refreshes the entry; enabling and disabling let that entry take part or withdraw. Disabling
 * interrupts contacts, while destruction ends them.
 */
#include "engine/physics/collider.h"

#include <cmath>
#include <tuple>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/collision_mesh.h"
#include "engine/physics/contacts.h"
#include "engine/physics/mesh_tree.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigid_body.h"

namespace Engine {

namespace {

static_assert(Registered<SphereCollider, CapsuleCollider, BoxCollider, MeshCollider, CharacterController, RigidBody,
                         CollisionMesh>);

// Mirrored objects have negative scales; sizes must stay positive.
Vector3 SizesOf(const SceneObject& object) {
    const Vector3& scale = object.WorldScale();
    return {std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z)};
}

float Largest(const Vector3& v) { return std::max({v.X, v.Y, v.Z}); }

/// A height below the two radii makes a sphere.
Capsule Upright(const Vector3& center, const Vector3& axis, float radius, float height) {
    // Height 2 with radius 0.5 puts the two centres 0.5 from the middle, and the round ends make
    // up the rest. Height 0.5 with the same radius gives 0, so both centres coincide.
    const Vector3 half = axis * std::max(height * 0.5f - radius, 0.f);
    return {center - half, center + half, radius};
}

}  // namespace

// The entry exists from construction on, because setters refresh it even before the collider is
// enabled.
Collider::Collider() : entry_(std::make_unique<ColliderEntry>(*this)) {}
Collider::~Collider() = default;

void Collider::OnEnable() {
    Object()->Watch(entry_.get());
    entry_->TakePart(true);
}

void Collider::OnDisable() {
    Object()->Unwatch(entry_.get());
    entry_->TakePart(false);
    Contacts::Interrupt(*this);
}

void Collider::OnDestroy() { Contacts::End(*this); }

void Collider::Changed() { entry_->Refresh(); }

RigidBody* Collider::Body() const {
    // Starts at the collider's own object, so a body there wins over one on a parent.
    for (const SceneObject* object = Object(); object; object = object->Parent()) {
        if (auto* body = object->GetComponent<RigidBody>()) return body;
    }
    return nullptr;
}

Bounds Collider::WorldBounds() const { return BoundsOf(Place()); }

void Collider::AppendTriangles(std::vector<Vector3>& vertices, std::vector<int>& triangles) const {
    const auto append = [&](const Vector3& a, const Vector3& b, const Vector3& c) {
        for (const Vector3& corner : {a, b, c}) {
            // Each corner gets a vertex of its own, numbered by the present size of the list; so
            // the lists may already hold other colliders' geometry.
            triangles.push_back(int(vertices.size()));
            vertices.push_back(corner);
        }
    };
    // The four corners must go round the side in order, since it is split along the line from `a`
    // to `c`.
    const auto appendSide = [&](const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
        append(a, b, c);
        append(a, c, d);
    };
    const WorldShape shape = Place();
    if (const auto* mesh = std::get_if<PlacedMesh>(&shape)) {
        const Bounds bounds = BoundsOf(*mesh);
        const Bounds all{bounds.Min - Vector3::One, bounds.Max + Vector3::One};  // even ground has no height of its own
        mesh->Tree->VisitTriangles(all, *mesh, [&](const Triangle& t) { append(t.A, t.B, t.C); });
    } else if (const auto* box = std::get_if<TurnedBox>(&shape)) {
        const Vector3 x = box->Axes[0] * box->Half.X, y = box->Axes[1] * box->Half.Y, z = box->Axes[2] * box->Half.Z;
        // The axes rotate cyclically, so that `up` cross `aside` points along `out` each time. The
        // back sides take their corners in the opposite order to face outwards too.
        for (const auto& [out, up, aside] : {std::tuple(x, y, z), std::tuple(y, z, x), std::tuple(z, x, y)}) {
            const Vector3 front = box->Center + out, back = box->Center - out;
            appendSide(front - up - aside, front + up - aside, front + up + aside, front - up + aside);
            appendSide(back - up - aside, back - up + aside, back + up + aside, back + up - aside);
        }
    } else {
        // Eight sides around it, and rings at its ends, at half the way up each dome, and at its tips.
        const auto& [a, b, radius] = std::get<Capsule>(shape);
        // A sphere has both centres in one place and thus no direction to turn to.
        const Quaternion turn = Quaternion::FromTo(Vector3::Up, a == b ? Vector3::Up : b - a);
        const auto onRing = [&](int ring, int side) {
            // Rings 0 to 5 lie at -90, -45, 0, 0, 45 and 90 degrees; the two at 0 belong to
            // different centres and enclose the straight part. Dividing by the cosine of half a
            // side's angle moves the corners out until the flat sides touch the circle: radius 1
            // becomes about 1.082.
            const float height = (ring < 3 ? ring - 2 : ring - 3) * 45.f, out = radius / std::cos(0.3926991f);
            const Vector3 tip = Quaternion::Euler(-height, side * 45.f, 0) * Vector3::Forward;
            return (ring < 3 ? a : b) + turn * Vector3(tip.X * out, tip.Y * radius, tip.Z * out);
        };
        for (int ring = 0; ring < 5; ++ring) {
            for (int side = 0; side < 8; ++side) {
                // At the tips a ring shrinks to a point, so one of the two triangles there has no
                // area. Side 8 is side 0 again and closes the ring.
                appendSide(onRing(ring, side), onRing(ring, side + 1), onRing(ring + 1, side + 1),
                           onRing(ring + 1, side));
            }
        }
    }
}

WorldShape SphereCollider::Place() const {
    const Vector3 center = Object()->ToWorld(Center());
    // A sphere stays round under uneven scale: radius 0.5 at scale (1, 2, 3) becomes 1.5.
    return Capsule{center, center, radius_ * Largest(SizesOf(*Object()))};
}

WorldShape CapsuleCollider::Place() const {
    Vector3 sizes = SizesOf(*Object()), axis;
    float* const size[]{&sizes.X, &sizes.Y, &sizes.Z};
    float* const part[]{&axis.X, &axis.Y, &axis.Z};
    // The setter takes any number, and this one is used as an index.
    const int direction = std::clamp(direction_, 0, 2);
    // Read before the scale along the axis is zeroed, which leaves only the crosswise scales to
    // choose the radius from. Along y at scale (1, 3, 2), height 1 becomes 3 and radius 0.5
    // becomes 1.
    const float height = height_ * *size[direction];
    *part[direction] = 1;
    *size[direction] = 0;
    return Upright(Object()->ToWorld(Center()), Object()->Rotation() * axis, radius_ * Largest(sizes), height);
}

WorldShape BoxCollider::Place() const {
    return TurnedBox(Object()->ToWorld(Center()), Object()->Rotation(), Scale(SizesOf(*Object()), size_) * 0.5f);
}

// A faulty mesh fails in these two, not in somebody's query.
void MeshCollider::OnEnable() {
    if (mesh_) mesh_->Tree();
    Collider::OnEnable();
}

void MeshCollider::SetMesh(const Ref<CollisionMesh>& mesh) {
    // Comes before the change, so that a mesh that throws here leaves the old one in place.
    if (mesh) mesh->Tree();
    Change(mesh_, mesh);
}

WorldShape MeshCollider::Place() const {
    // Gives a tree to place when no mesh is set.
    static const CollisionMesh nothing;
    // No axis comes out as zero, and larger negative scales keep their sign, so a mirrored mesh
    // stays mirrored.
    const auto notFlat = [](float size) { return std::abs(size) > 1e-6f ? size : 1e-6f; };
    const Vector3& scale = Object()->WorldScale();
    return PlacedMesh{(mesh_ ? *mesh_ : nothing).Tree(),
                      Object()->ToWorld(Center()),
                      {notFlat(scale.X), notFlat(scale.Y), notFlat(scale.Z)},
                      Object()->Rotation()};
}

// The object's rotation moves the centre but never tilts the capsule. `Move` relies on getting a
// `Capsule` from here.
WorldShape CharacterController::Place() const {
    const Vector3 sizes = SizesOf(*Object());
    return Upright(Object()->ToWorld(Center()), Vector3::Up, radius_ * std::max(sizes.X, sizes.Z), height_ * sizes.Y);
}

}  // namespace Engine
