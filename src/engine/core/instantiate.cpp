/*
 * Clones a scene object with its components and children. The tree is first built detached while
 * one FieldCopy gathers each pair of original and copy, then references are settled, and attaching
 * comes last, so what wakes then finds its fields filled.
 */
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/scene_object_access.h"

namespace Engine {

namespace {

/// Copies what belongs to the object itself, its components and all below it. Nothing wakes, as `copy` has no scene
/// yet.
void CopyTree(const SceneObject& original, SceneObject& copy, FieldCopy& fields) {
    fields.Add(original, copy);
    copy.SetTag(original.Tag());
    copy.SetLayer(original.Layer());
    copy.SetLocalPosition(original.LocalPosition());
    copy.SetLocalRotation(original.LocalRotation());
    copy.SetLocalScale(original.LocalScale());
    copy.SetActive(original.ActiveSelf());
    for (const Component* component : original.Components()) {
        Component* added = copy.AddComponent(component->GetType());
        added->SetEnabled(component->Enabled());
        fields.Add(*component, *added, component->GetType());
    }
    // Children keep their names: "Tank" with a child "Turret" becomes "Tank(Clone)" with a child
    // "Turret".
    for (const SceneObject* child : original.Children()) {
        CopyTree(*child, *SceneObject::Create(child->Name(), &copy), fields);
    }
}

SceneObject* Copy(const SceneObject& original) {
    SceneObject* copy = SceneObjectAccess::CreateDetached(original.Name() + "(Clone)");
    FieldCopy fields;
    CopyTree(original, *copy, fields);
    // Has to wait for the whole tree, since a field may refer to an object or component that is
    // copied later.
    fields.Finish();
    return copy;
}

}  // namespace

SceneObject* Instantiate(const SceneObject& original, const Vector3& position, const Quaternion& rotation) {
    SceneObject* copy = Copy(original);
    // Placed before attaching, so that hooks run by the attaching see the final position.
    copy->SetPlacement(position, rotation);
    SceneObjectAccess::Attach(*copy, nullptr);
    return copy;
}

SceneObject* Instantiate(const SceneObject& original, SceneObject* parent) {
    SceneObject* copy = Copy(original);
    SceneObjectAccess::Attach(*copy, parent);
    return copy;
}

}  // namespace Engine
