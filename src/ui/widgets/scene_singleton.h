#pragma once

#include <string_view>

#include "engine/core/require.h"
#include "engine/core/scene_object.h"

namespace Vornholt::UI {

/// The component on the active object of that name, or below it; null when there is none. It is searched again only
/// after it was destroyed.
template <class T>
T* FindSceneSingleton(std::string_view objectName) {
    static Engine::Ref<T> cached;
    if (!cached) {
        const Engine::SceneObject* object = Engine::SceneObject::Find(objectName);
        cached = object ? object->GetComponentInChildren<T>() : nullptr;
    }
    return cached.Get();
}

/// Also finds one that is hidden. Fails with a null-reference error when there is none.
template <class T>
T& RequireSceneSingleton(T* found, const char* error) {
    if (!found) found = Engine::SceneObject::FindComponent<T>(Engine::Include::Inactive);
    if (!found) throw Engine::NullReferenceError(error);
    return *found;
}

}  // namespace Vornholt::UI
