/*
 * Builds a darkened copy of a model below the wreck's own object and removes it when the component
 * is disabled. CopyFrom walks the model's nodes recursively through CopyCharred, then overrides
 * the pose of the topmost copy. It has to run once for each activation, since OnDisable destroys
 * just the copy remembered last.
 */
#include "game/core/visuals/wreck.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"

namespace Vornholt::Game::Core {

using Engine::MeshRenderer;

namespace {

static_assert(Engine::Registered<Wreck>);

constexpr Color soot{0.13f, 0.115f, 0.105f, 1};
constexpr float sootShare = 0.8f;

/// Lamps, rings on the ground and the shells of modifiers are left out.
bool IsSolid(const MeshRenderer& renderer) {
    // A renderer without a material counts as not solid.
    const auto material = renderer.SharedMaterial();
    return material && material->ShaderName() == "Lit";
}

SceneObject& CopyCharred(const SceneObject& original, SceneObject& parent) {
    SceneObject& copy = *SceneObject::Create(original.Name(), &parent);
    copy.SetLocalPosition(original.LocalPosition());
    copy.SetLocalRotation(original.LocalRotation());
    copy.SetLocalScale(original.LocalScale());
    for (const MeshRenderer* part : original.GetComponents<MeshRenderer>()) {
        if (!IsSolid(*part)) continue;
        auto& charred = *copy.AddComponent<MeshRenderer>();
        charred.Shape = part->Shape;
        charred.Center = part->Center;
        charred.Size = part->Size;
        charred.Hole = part->Hole;
        charred.File = part->File;
        charred.SetMaterial(part->SharedMaterial());
        Color& color = charred.OwnMaterial()->Color;
        // Keeps a fifth of the original colour: a red of 1 becomes 0.2 * 1 + 0.8 * 0.13 = 0.304.
        color = Lerp(color, soot, sootShare);
    }
    for (const SceneObject* child : original.Children()) {
        // Skips hidden branches and those without any mesh renderer. Nodes that merely lead to one
        // are copied, because their transforms place what lies below.
        if (child->ActiveSelf() && child->GetComponentInChildren<MeshRenderer>(Engine::Include::Inactive))
            CopyCharred(*child, copy);
    }
    return copy;
}

}  // namespace

void Wreck::CopyFrom(const SceneObject& model) {
    copy_ = &CopyCharred(model, *Object());
    const SceneObject& effect = *Object()->Parent();  // this object may still be where its last animation left it
    // Replaces the local pose taken over from the model, which was relative to another parent. It
    // is computed against the parent of this object, which must therefore exist.
    copy_->SetLocalPosition(effect.ToLocal(model.Position()));
    copy_->SetLocalRotation(effect.Rotation().Inverse() * model.Rotation());
}

void Wreck::OnDisable() {
    if (copy_) Engine::Destroy(copy_.Get());
}

}  // namespace Vornholt::Game::Core
