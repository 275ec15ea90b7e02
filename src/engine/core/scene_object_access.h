#pragma once

#include <string_view>
#include <vector>

namespace Engine {

class Component;
class SceneObject;

/// For the engine's own layers: how templates and scenes come to be.
struct SceneObjectAccess {
    /// The root of a new template. What is created below it with `SceneObject::Create` belongs to the template too, and
    /// none of its components ever wakes. `DestroyNow` frees it.
    static SceneObject* CreateTemplate(std::string_view name);

    /// Not in any scene yet, so nothing on it wakes until it is attached.
    static SceneObject* CreateDetached(std::string_view name);
    /// Attaches as last child, or as a root of the scene where new objects go; wakes what is active.
    static void Attach(SceneObject& object, SceneObject* parent);
    static void Move(SceneObject& root, Scene& scene);
    /// Brings activity up to date: all flags first, then the hooks, in order.
    static void Wake(const std::vector<SceneObject*>& roots);

    /// The first half of destroying, harmless when repeated: no handle and no search finds it any more. Answers the
    /// components whose last hooks are to come.
    static std::vector<Component*> Expire(SceneObject& object);
    static std::vector<Component*> Expire(Component& component);
};

}  // namespace Engine
