#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/render/draw_list.h"
#include "engine/render/material.h"
#include "engine/ui/rectangle.h"

namespace Engine {

class Canvas;

/// The triangles of a graphic, in the coordinates of its rectangle.
struct GraphicMesh {
    std::vector<DrawList::Vertex> Vertices;
    std::vector<uint32_t> Indices;
    Rect Bounds;
    Engine::Texture* Texture = nullptr;  // none: white
    bool OnWholePixels = false;          // texts: else their glyphs blur
    bool IsOpaque = false;               // nothing below its bounds can be seen

    void Clear();
    void AddQuad(const Rect& place, const Rect& uv, Pixel color);
};

/// Something visible in a rectangle. One object carries one graphic.
class Graphic : public Component {
public:
    /// Whether pointers hit it; else they go on to what lies behind.
    bool TakesHits = true;

    const Engine::Color& Color() const { return color_; }
    void SetColor(const Engine::Color& color);
    /// None: blended by alpha.
    const Ref<Engine::Material>& Material() const { return material_; }
    void SetMaterial(const Ref<Engine::Material>& material);
    /// Multiplied with the colour: the look that a button gives it.
    const Engine::Color& Tint() const { return tint_; }
    void SetTint(const Engine::Color& tint);

    /// Its mesh is built anew before the next picture.
    void MarkChanged();

    /// For layout groups; negative: the size of the rectangle.
    virtual float PreferredSize(Axis) const { return -1; }

    /// Up to date, with all mesh effects, for the latest fit of the rectangle.
    const GraphicMesh& Mesh(const Canvas& canvas);
    /// Changes with what the mesh shows but does not own, such as a texture that arrives later.
    virtual uint64_t Source() const { return 0; }

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Member<&Graphic::color_>);
        f(Member<&Graphic::material_>);
        f(Member<&Graphic::TakesHits>);
    }
    using Requires = Rectangle;

protected:
    virtual void Build(const Canvas& canvas, const Rect& place, GraphicMesh& mesh) = 0;
    Rectangle& Own() const { return Rectangle::Of(*Object()); }

    template <class T>
    void Change(T& setting, const T& value) {
        if (setting == value) return;
        setting = value;
        MarkChanged();
    }

private:
    void ApplyEffects();

    Engine::Color color_, tint_;
    Ref<Engine::Material> material_;
    GraphicMesh mesh_;
    bool changed_ = true;
    uint64_t source_ = 0;
    Rect builtRect_;
    float builtScale_ = 0;
};

/// Changes the triangles of the graphic beside it whenever they are built.
class MeshEffect : public Component {
public:
    /// Three vertices for each triangle, drawn in this order.
    virtual void ModifyMesh(std::vector<DrawList::Vertex>& triangles) = 0;

    void OnEnable() override { MarkChanged(); }
    void OnDisable() override { MarkChanged(); }

protected:
    void MarkChanged();
};

/// A copy behind the graphic.
class Shadow final : public MeshEffect {
public:
    void ModifyMesh(std::vector<DrawList::Vertex>& triangles) override;

    static void Fields(auto&& f) {
        f(Member<&Shadow::color_>);
        f(Member<&Shadow::distance_>);
    }

private:
    Color color_{0, 0, 0, 0.5f};
    Vector2 distance_{1, -1};
};

}  // namespace Engine
