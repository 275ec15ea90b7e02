/*
 * Keeps the triangles of whatever is visible in a rectangle and rebuilds them only when something
 * they depend on differs. Setters mark a graphic as changed; the next call of `Mesh` then clears
 * the old triangles, lets the derived class fill them through `Build` and runs the active effects
 * over them. The bounds are measured last, so that they include what the effects add.
 */
#include "engine/ui/graphic.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"

namespace Engine {

namespace {
static_assert(Registered<Shadow>);

constexpr float infinity = std::numeric_limits<float>::infinity();
}  // namespace

void GraphicMesh::Clear() {
    Vertices.clear();
    Indices.clear();
    Texture = nullptr;
    IsOpaque = false;
}

// Corners go round from the lower left over the upper left. Indices count from the vertices
// already there, so quads can share a mesh: a second one gets 4, 5, 6, 6, 7, 4.
void GraphicMesh::AddQuad(const Rect& place, const Rect& uv, Pixel color) {
    const auto first = static_cast<uint32_t>(Vertices.size());
    const float right = place.X + place.Width, top = place.Y + place.Height;
    Vertices.push_back({{place.X, place.Y, 0}, {uv.X, uv.Y}, color});
    Vertices.push_back({{place.X, top, 0}, {uv.X, uv.Y + uv.Height}, color});
    Vertices.push_back({{right, top, 0}, {uv.X + uv.Width, uv.Y + uv.Height}, color});
    Vertices.push_back({{right, place.Y, 0}, {uv.X + uv.Width, uv.Y}, color});
    for (const uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) Indices.push_back(first + corner);
}

void Graphic::SetColor(const Engine::Color& color) { Change(color_, color); }

void Graphic::SetMaterial(const Ref<Engine::Material>& material) { Change(material_, material); }

void Graphic::SetTint(const Engine::Color& tint) {
    if (tint_ == tint) return;
    tint_ = tint;
    if (IsActive()) Own().Touch();  // the mesh stays
}

void Graphic::MarkChanged() {
    changed_ = true;
    if (IsActive()) Own().Touch();
}

const GraphicMesh& Graphic::Mesh(const Canvas& canvas) {
    const Rect rect = Own().Fitted();
    const uint64_t source = Source();
    if (!changed_ && source == source_ && rect == builtRect_ && canvas.ScaleFactor() == builtScale_) return mesh_;
    mesh_.Clear();
    // Reset before `Build`, so a change that is marked while building leads to another build at
    // the next call.
    changed_ = false;
    source_ = source;
    builtRect_ = rect;
    builtScale_ = canvas.ScaleFactor();
    Build(canvas, rect, mesh_);
    ApplyEffects();

    Vector2 min{infinity, infinity}, max{-infinity, -infinity};
    for (const DrawList::Vertex& vertex : mesh_.Vertices) {
        const Vector3& p = vertex.Position;
        min = {std::min(min.X, p.X), std::min(min.Y, p.Y)};
        max = {std::max(max.X, p.X), std::max(max.Y, p.Y)};
    }
    mesh_.Bounds = {min.X, min.Y, max.X - min.X, max.Y - min.Y};
    return mesh_;
}

void Graphic::ApplyEffects() {
    std::vector<MeshEffect*> effects = Object()->GetComponents<MeshEffect>();
    std::erase_if(effects, [](const MeshEffect* effect) { return !effect->IsActive(); });
    if (effects.empty()) return;
    // Effects get separate vertices for each triangle: a quad of 4 vertices and 6 indices becomes
    // 6 vertices. Without active effects the shared ones stay.
    std::vector<DrawList::Vertex> triangles;
    triangles.reserve(mesh_.Indices.size());
    for (const uint32_t index : mesh_.Indices) triangles.push_back(mesh_.Vertices[index]);
    for (MeshEffect* effect : effects) {
        Guarded([&] { effect->ModifyMesh(triangles); });
    }
    mesh_.Vertices = std::move(triangles);
    mesh_.Indices.resize(mesh_.Vertices.size());
    std::iota(mesh_.Indices.begin(), mesh_.Indices.end(), 0u);
}

void Graphic::OnEnable() {
    const Graphic* other = Own().Roles().Graphic;
    // A second graphic is only reported; it enters the role all the same.
    if (other && other != this) {
        Logger::Get("UI").Error(Describe(*this) + " hides the " + std::string(other->GetType().Name) +
                                " on the same object");
    }
    Own().Enter(&RectangleRoles::Graphic, this);
}

void Graphic::OnDisable() { Own().Leave(&RectangleRoles::Graphic, this); }

void MeshEffect::MarkChanged() {
    if (auto* graphic = Object()->GetComponent<Graphic>()) graphic->MarkChanged();
}

void Shadow::ModifyMesh(std::vector<DrawList::Vertex>& triangles) {
    const size_t count = triangles.size();
    triangles.insert(triangles.end(), triangles.begin(), triangles.end());
    // Triangles are drawn in order, so the first half becomes the shadow and the copy at the end
    // lies over it. The shadow fades with the graphic: a vertex alpha of 51 and a shadow alpha of
    // 0.5 give 0.1.
    for (size_t i = 0; i < count; ++i) {
        DrawList::Vertex& vertex = triangles[i];
        vertex.Position += {distance_.X, distance_.Y, 0};
        Engine::Color color = color_;
        color.A *= static_cast<float>(vertex.Color.A) / 255;
        vertex.Color = Pixel::Of(color);
    }
}

}  // namespace Engine
