#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/geometry.h"
#include "engine/math/vector.h"

namespace Engine {

class RigidBody;
struct CollisionMesh;
struct WorldShape;

/// A shape that queries, moves and contacts find while it is active. Its sizes are local and follow the world scale.
class Collider : public Component {
public:
    Collider();
    ~Collider() override;

    /// Reports what touches it and blocks nothing.
    bool IsTrigger() const { return isTrigger_; }
    void SetTrigger(bool isTrigger) { Change(isTrigger_, isTrigger); }
    /// Relative to the object.
    const Vector3& Center() const { return center_; }
    void SetCenter(const Vector3& center) { Change(center_, center); }

    /// The box around the collider at its present placement.
    Bounds WorldBounds() const;
    /// The nearest body at or above the object. Colliders of one body never touch each other.
    RigidBody* Body() const;
    /// Adds the surface in world space, three indices for each triangle, their normals outwards. Round shapes get a few
    /// flat sides, around the round ones.
    void AppendTriangles(std::vector<Vector3>& vertices, std::vector<int>& triangles) const;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    static void Fields(auto&& f) {
        f(Member<&Collider::isTrigger_>);
        f(Member<&Collider::center_>);
    }

protected:
    template <class T>
    void Change(T& setting, const T& value) {
        setting = value;
        Changed();
    }

private:
    friend class PhysicsWorld;

    /// The shape in world space.
    virtual WorldShape Place() const = 0;
    void Changed();

    bool isTrigger_ = false;
    Vector3 center_;
    std::unique_ptr<class ColliderEntry> entry_;  // its part in the physics world
};

class SphereCollider final : public Collider {
public:
    float Radius() const { return radius_; }
    void SetRadius(float radius) { Change(radius_, radius); }

    static void Fields(auto&& f) {
        f(Extends<SphereCollider, Collider>);
        f(Member<&SphereCollider::radius_>);
    }

private:
    WorldShape Place() const override;
    float radius_ = 0.5f;
};

class CapsuleCollider final : public Collider {
public:
    float Radius() const { return radius_; }
    void SetRadius(float radius) { Change(radius_, radius); }
    /// With both round ends.
    float Height() const { return height_; }
    void SetHeight(float height) { Change(height_, height); }
    /// The axis it lies along: 0 is x, 1 is y, 2 is z.
    int Direction() const { return direction_; }
    void SetDirection(int direction) { Change(direction_, direction); }

    static void Fields(auto&& f) {
        f(Extends<CapsuleCollider, Collider>);
        f(Member<&CapsuleCollider::radius_>);
        f(Member<&CapsuleCollider::height_>);
        f(Member<&CapsuleCollider::direction_>);
    }

private:
    WorldShape Place() const override;
    float radius_ = 0.5f, height_ = 1;
    int direction_ = 1;
};

class BoxCollider final : public Collider {
public:
    const Vector3& Size() const { return size_; }
    void SetSize(const Vector3& size) { Change(size_, size); }

    static void Fields(auto&& f) {
        f(Extends<BoxCollider, Collider>);
        f(Member<&BoxCollider::size_>);
    }

private:
    WorldShape Place() const override;
    Vector3 size_{1, 1, 1};
};

class MeshCollider final : public Collider {
public:
    CollisionMesh* Mesh() const { return mesh_.Get(); }
    void SetMesh(const Ref<CollisionMesh>& mesh);

    void OnEnable() override;

    static void Fields(auto&& f) {
        f(Extends<MeshCollider, Collider>);
        f(Member<&MeshCollider::mesh_>);
    }

private:
    WorldShape Place() const override;
    Ref<CollisionMesh> mesh_;
};

}  // namespace Engine
