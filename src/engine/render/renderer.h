#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/math/curve.h"
#include "engine/math/geometry.h"
#include "engine/render/active_list.h"
#include "engine/render/material.h"

// What there is to see in a scene. All of it is plain state, complete without a device; a device walks
// `Renderer::All()`, which holds exactly those that are switched on.
namespace Engine {

/// What a device keeps of a renderer from one frame to the next: particles in the air, the points of a trail.
struct RendererMemory {
    virtual ~RendererMemory() = default;
};

/// Anything that shows materials. A disabled one is not drawn.
class Renderer : public Component, public ActiveList<Renderer> {
public:
    /// The materials as authored, or as last set; other renderers may use the same ones.
    const std::vector<Ref<Material>>& SharedMaterials() const { return materials_; }
    Ref<Material> SharedMaterial() const { return materials_.empty() ? nullptr : materials_.front().Get(); }
    /// For this renderer alone: the first access copies those that are shared.
    const std::vector<Ref<Material>>& OwnMaterials();
    Ref<Material> OwnMaterial();

    void SetMaterials(std::vector<Ref<Material>> materials) { materials_ = std::move(materials); }
    /// The first one.
    void SetMaterial(Ref<Material> material);
    /// Ends the copies made for this renderer, which else live as long as it does. It shows the shared ones again.
    void DestroyOwnMaterials();

    /// Around what is drawn, in the world.
    virtual Engine::Bounds Bounds() const;

    /// For the device alone.
    std::unique_ptr<RendererMemory> Memory;

    void OnEnable() override { Add(this); }
    void OnDisable() override { Remove(this); }

    static void Fields(auto&& f) {
        f("Material", &Renderer::SharedMaterial, &Renderer::SetMaterial);
        f(Member<&Renderer::materials_>);
    }

protected:
    /// The bounds of a box in the object's own space.
    Engine::Bounds ToWorld(const Engine::Bounds& local) const;

private:
    struct Copy {
        std::unique_ptr<Material> Own;
        Ref<Material> Original;
    };
    std::vector<Ref<Material>> materials_;
    std::vector<Copy> copies_;
};

/// A solid: one of the simple shapes, or a model file.
class MeshRenderer : public Renderer {
public:
    CLASS_ENUM(Form, int32_t, Box, Sphere, Cylinder, Capsule, Cone, Plane, Ring, File);

    Form Shape = Form::Box;
    Vector3 Center;
    Vector3 Size{1, 1, 1};  // a plane lies flat, a ring too; a file is scaled by it
    float Hole = 0.9f;      // of a ring: the inner radius as a share of the outer one
    std::string File;       // below assets/

    Engine::Bounds Bounds() const override;

    static void Fields(auto&& f) {
        f(Extends<MeshRenderer, Renderer>);
        f(Member<&MeshRenderer::Shape>);
        f(Member<&MeshRenderer::Center>);
        f(Member<&MeshRenderer::Size>);
        f(Member<&MeshRenderer::Hole>);
        f(Member<&MeshRenderer::File>);
    }
};

/// A mesh that could follow bones; ours are rigid.
class SkinnedMeshRenderer final : public MeshRenderer {
public:
    static void Fields(auto&& f) { f(Extends<SkinnedMeshRenderer, MeshRenderer>); }
};

/// A band along points.
class LineRenderer final : public Renderer {
public:
    std::vector<Vector3> Points;
    bool InWorld = true;  // else the points are in the object's own space
    Color StartColor, EndColor;
    float StartWidth = 1, EndWidth = 1;

    Engine::Bounds Bounds() const override;

    static void Fields(auto&& f) {
        f(Extends<LineRenderer, Renderer>);
        f(Member<&LineRenderer::Points>);
        f(Member<&LineRenderer::InWorld>);
        f(Member<&LineRenderer::StartColor>);
        f(Member<&LineRenderer::EndColor>);
        f(Member<&LineRenderer::StartWidth>);
        f(Member<&LineRenderer::EndWidth>);
    }
};

/// A band along the path that the object came.
class TrailRenderer final : public Renderer {
public:
    float Time = 1;  // seconds until a piece of it is gone
    Color StartColor, EndColor{1, 1, 1, 0};
    float StartWidth = 1, EndWidth = 1;

    static void Fields(auto&& f) {
        f(Extends<TrailRenderer, Renderer>);
        f(Member<&TrailRenderer::Time>);
        f(Member<&TrailRenderer::StartColor>);
        f(Member<&TrailRenderer::EndColor>);
        f(Member<&TrailRenderer::StartWidth>);
        f(Member<&TrailRenderer::EndWidth>);
    }
};

/// Text that stands in the world.
class TextMesh final : public Renderer {
public:
    std::string Text;
    Engine::Color Color;
    float Size = 1;  // height of a line, in metres

    Engine::Bounds Bounds() const override;

    static void Fields(auto&& f) {
        f(Extends<TextMesh, Renderer>);
        f(Member<&TextMesh::Text>);
        f(Member<&TextMesh::Color>);
        f(Member<&TextMesh::Size>);
    }
};

/// A soft dark spot below a unit, where real shadows would cost too much.
class BlobShadow final : public Renderer {
public:
    float Radius = 2;

    Engine::Bounds Bounds() const override;

    static void Fields(auto&& f) {
        f(Extends<BlobShadow, Renderer>);
        f(Member<&BlobShadow::Radius>);
    }
};

}  // namespace Engine
