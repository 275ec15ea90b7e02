#include "engine/core/scene_object.h"
#include "engine/core/scene_object_access.h"

namespace Engine {

namespace {

/// Copies what belongs to the object itself, its components and all below it. Nothing wakes, as `copy` has no scene
/// yet.
void CopyTree(const SceneObject& original, SceneObject& copy) {
    copy.SetTag(original.Tag());
    copy.SetLayer(original.Layer());
    copy.SetLocalPosition(original.LocalPosition());
    copy.SetLocalRotation(original.LocalRotation());
    copy.SetLocalScale(original.LocalScale());
    copy.SetActive(original.ActiveSelf());
    for (const Component* component : original.Components()) {
        copy.AddComponent(component->GetType())->SetEnabled(component->Enabled());
    }
    for (const SceneObject* child : original.Children()) {
        CopyTree(*child, *SceneObject::Create(child->Name(), &copy));
    }
}

SceneObject* Copy(const SceneObject& original) {
    SceneObject* copy = SceneObjectAccess::CreateDetached(original.Name() + "(Clone)");
    CopyTree(original, *copy);
    return copy;
}

}  // namespace

SceneObject* Instantiate(const SceneObject& original, const Vector3& position, const Quaternion& rotation) {
    SceneObject* copy = Copy(original);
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
