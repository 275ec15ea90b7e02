/*
 * Manages the materials of a renderer and computes the world bounds of several kinds. Slots hold
 * either shared materials or copies made on demand, and copies_ remembers which original each copy
 * replaced. Most bounds are built as a box in the object's space and then passed through ToWorld.
 */
#include "engine/render/renderer.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/silhouette.h"

namespace Engine {

namespace {
static_assert(
    Registered<MeshRenderer, SkinnedMeshRenderer, LineRenderer, TrailRenderer, TextMesh, BlobShadow, Silhouette>);
}  // namespace

const std::vector<Ref<Material>>& Renderer::OwnMaterials() {
    for (Ref<Material>& material : materials_) {
        // A slot that already shows a copy is kept, so repeated calls copy nothing new. Two slots
        // with the same shared material get a copy each.
        const bool own = std::ranges::any_of(copies_, [&](const Copy& copy) { return material == copy.Own.get(); });
        if (own || !material) continue;
        copies_.push_back({std::make_unique<Material>(*material), material});
        material = copies_.back().Own.get();
    }
    return materials_;
}

Ref<Material> Renderer::OwnMaterial() { return OwnMaterials().empty() ? nullptr : materials_.front(); }

void Renderer::SetMaterial(Ref<Material> material) {
    // Makes sure that a first slot exists; further slots keep their materials.
    materials_.resize(std::max<size_t>(materials_.size(), 1));
    materials_.front() = std::move(material);
}

// Slots go back to the originals before the copies are freed, else they would still refer to
// deleted materials.
void Renderer::DestroyOwnMaterials() {
    for (Ref<Material>& material : materials_) {
        for (const Copy& copy : copies_) {
            if (material == copy.Own.get()) material = copy.Original;
        }
    }
    copies_.clear();
}

Bounds Renderer::Bounds() const { return {Object()->Position(), Object()->Position()}; }

Bounds Renderer::ToWorld(const Engine::Bounds& local) const {
    const Vector3 center = Object()->ToWorld(local.Center()), half = Scale(local.Size() * 0.5f, Object()->WorldScale());
    // The half lengths of the turned box along the world's axes.
    const Quaternion& rotation = Object()->Rotation();
    const Vector3 x = rotation * Vector3{half.X, 0, 0}, y = rotation * Vector3{0, half.Y, 0},
                  z = rotation * Vector3{0, 0, half.Z};
    // The absolute parts add up to the upright box around the turned one: half lengths 1, 1, 1
    // turned by 45 degrees about y reach 1.41, 1, 1.41.
    const Vector3 reach{std::abs(x.X) + std::abs(y.X) + std::abs(z.X), std::abs(x.Y) + std::abs(y.Y) + std::abs(z.Y),
                        std::abs(x.Z) + std::abs(y.Z) + std::abs(z.Z)};
    return {center - reach, center + reach};
}

Bounds MeshRenderer::Bounds() const { return ToWorld(Bounds::Around(Center, Size)); }

Bounds LineRenderer::Bounds() const {
    if (Points.empty()) return Renderer::Bounds();
    Engine::Bounds bounds{Points.front(), Points.front()};
    for (const Vector3& point : Points) bounds.Include(point);
    const float half = std::max(StartWidth, EndWidth) * 0.5f;
    // Widened before ToWorld, so for points in the object's space its scale applies to the width
    // too.
    bounds = {bounds.Min - Vector3::One * half, bounds.Max + Vector3::One * half};
    return InWorld ? bounds : ToWorld(bounds);
}

Bounds TextMesh::Bounds() const {
    // The glyphs are the device's: a square for each character surely holds them.
    return ToWorld(Bounds::Around({}, {Size * float(Text.size()), Size, 0}));
}

Bounds BlobShadow::Bounds() const { return ToWorld(Bounds::Around({}, {2 * Radius, 0, 2 * Radius})); }

}  // namespace Engine
