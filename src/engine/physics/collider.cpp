#include "engine/physics/collider.h"

#include <cmath>

#include "engine/core/scene_object.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/collision_mesh.h"
#include "engine/physics/contacts.h"
#include "engine/physics/mesh_tree.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigid_body.h"

namespace Engine {

namespace {

Vector3 SizesOf(const SceneObject& object) {
    const Vector3& scale = object.WorldScale();
    return {std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z)};
}

float Largest(const Vector3& v) { return std::max({v.X, v.Y, v.Z}); }

/// A height below the two radii makes a sphere.
Capsule Upright(const Vector3& center, const Vector3& axis, float radius, float height) {
    const Vector3 half = axis * std::max(height * 0.5f - radius, 0.f);
    return {center - half, center + half, radius};
}

}  // namespace

Collider::Collider() : entry_(std::make_unique<ColliderEntry>(*this)) {}
Collider::~Collider() = default;

void Collider::OnEnable() {
    Object()->Watch(entry_.get());
    entry_->TakePart(true);
}

void Collider::OnDisable() {
    Object()->Unwatch(entry_.get());
    entry_->TakePart(false);
}

void Collider::OnDestroy() { Contacts::End(*this); }

void Collider::Changed() { entry_->Refresh(); }

RigidBody* Collider::Body() const {
    for (const SceneObject* object = Object(); object; object = object->Parent()) {
        if (auto* body = object->GetComponent<RigidBody>()) return body;
    }
    return nullptr;
}

Bounds Collider::WorldBounds() const { return BoundsOf(Place()); }

WorldShape SphereCollider::Place() const {
    const Vector3 center = Object()->ToWorld(Center());
    return Capsule{center, center, radius_ * Largest(SizesOf(*Object()))};
}

WorldShape CapsuleCollider::Place() const {
    Vector3 sizes = SizesOf(*Object()), axis;
    float* const size[]{&sizes.X, &sizes.Y, &sizes.Z};
    float* const part[]{&axis.X, &axis.Y, &axis.Z};
    const int direction = std::clamp(direction_, 0, 2);
    const float height = height_ * *size[direction];
    *part[direction] = 1;
    *size[direction] = 0;
    return Upright(Object()->ToWorld(Center()), Object()->Rotation() * axis, radius_ * Largest(sizes), height);
}

WorldShape BoxCollider::Place() const {
    return TurnedBox(Object()->ToWorld(Center()), Object()->Rotation(), Scale(SizesOf(*Object()), size_) * 0.5f);
}

void MeshCollider::SetMesh(const Ref<CollisionMesh>& mesh) {
    if (mesh) mesh->Tree();  // a faulty one fails here, not in somebody's query
    Change(mesh_, mesh);
}

WorldShape MeshCollider::Place() const {
    static const CollisionMesh nothing;
    const auto notFlat = [](float size) { return std::abs(size) > 1e-6f ? size : 1e-6f; };
    const Vector3& scale = Object()->WorldScale();
    return PlacedMesh{(mesh_ ? *mesh_ : nothing).Tree(),
                      Object()->ToWorld(Center()),
                      {notFlat(scale.X), notFlat(scale.Y), notFlat(scale.Z)},
                      Object()->Rotation()};
}

WorldShape CharacterController::Place() const {
    const Vector3 sizes = SizesOf(*Object());
    return Upright(Object()->ToWorld(Center()), Vector3::Up, radius_ * std::max(sizes.X, sizes.Z), height_ * sizes.Y);
}

}  // namespace Engine
