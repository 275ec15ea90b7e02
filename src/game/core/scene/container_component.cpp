/*
 * Finds a container by the name of its scene object, and makes what is missing on request.
 */
#include "game/core/scene/container_component.h"

#include "engine/core/scene_object.h"

namespace Vornholt::Game::Core {

ContainerComponent* ContainerComponent::Get(std::string_view name, bool create) {
    Engine::SceneObject* object = Engine::SceneObject::Find(name);
    if (!object && create) object = Engine::SceneObject::Create(name);
    if (!object) return nullptr;
    auto* container = object->GetComponent<ContainerComponent>();
    // An object without a container gets one only if `create` is set.
    return container || !create ? container : object->AddComponent<ContainerComponent>();
}

}  // namespace Vornholt::Game::Core
