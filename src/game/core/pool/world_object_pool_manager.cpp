/*
 * Hands out instances of templates and takes them back into one queue for each template.
 * GetFreeObject takes from the front of the queue or has CreateObject make a new instance, and
 * both ways end in PoolAwake. CreateObject notes the template and this manager on the instance,
 * which is how PoolableWorldObject finds its way back to ReturnObject.
 */
#include "game/core/pool/world_object_pool_manager.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/core/scene_object.h"
#include "game/core/pool/poolable_world_object.h"

namespace Vornholt::Game::Core {

using Engine::Keep;

namespace {

// ISoundEffect is no Component by itself, so the cast has to cross over at run time to the
// component that implements it.
template <class T>
void DestroyAll(SceneObject& object) {
    for (T* component : object.GetComponentsInChildren<T>()) Engine::Destroy(dynamic_cast<Component*>(component));
}

SceneObject* Awake(SceneObject* object) {
    if (auto* poolable = object->GetComponent<PoolableWorldObject>()) poolable->PoolAwake();
    return object;
}

}  // namespace

// Null means that the template has no queue yet or that no living object is left in it; the
// callers then create one. Dead references are dropped on the way.
SceneObject* WorldObjectPoolManager::TakeFree(SceneObject& objectTemplate) {
    const auto known = freeObjects_.find(&objectTemplate);
    if (known == freeObjects_.end()) return nullptr;
    auto& queue = known->second;
    while (!queue.empty()) {
        const Ref<SceneObject> object = std::move(queue.front());
        queue.pop_front();
        if (object) return object.Get();  // it may have been destroyed meanwhile
    }
    return nullptr;
}

SceneObject* WorldObjectPoolManager::GetFreeObject(SceneObject& objectTemplate, const Vector3& position,
                                                   const Quaternion& rotation) {
    SceneObject* object = TakeFree(objectTemplate);
    if (object) {
        object->SetParent(nullptr, Keep::Local);
        object->SetPlacement(position, rotation);
        // The last user may have changed the scale, so it is taken from the template again.
        object->SetLocalScale(objectTemplate.LocalScale());
        object->SetActive(true);
    } else {
        object = CreateObject(objectTemplate, position, rotation);
    }
    // Woken last, when the object is already active and in its place.
    return Awake(object);
}

SceneObject* WorldObjectPoolManager::GetFreeObject(SceneObject& objectTemplate, SceneObject* parent) {
    SceneObject* object = TakeFree(objectTemplate);
    if (!object) object = CreateObject(objectTemplate, {}, {});
    object->SetParent(parent, Keep::Local);
    object->SetActive(true);
    return Awake(object);
}

SceneObject* WorldObjectPoolManager::CreateObject(SceneObject& objectTemplate, const Vector3& position,
                                                  const Quaternion& rotation) {
    SceneObject* object = Engine::Instantiate(objectTemplate, position, rotation);
    // Stripped once, when the instance is made: changing the flags later does not touch instances
    // that exist.
    if (RemoveAnimators) DestroyAll<Engine::Animator>(*object);
    if (RemoveAudioSources) {
        DestroyAll<ISoundEffect>(*object);
        DestroyAll<Engine::AudioSource>(*object);
    }
    auto* poolable = object->GetComponent<PoolableWorldObject>();
    // Without this component an instance could be neither reset nor sent home, so a template that
    // lacks it gets one here.
    if (!poolable) poolable = object->AddComponent<PoolableWorldObject>();
    poolable->ObjectTemplate = &objectTemplate;
    poolable->PoolManager = this;
    return object;
}

void WorldObjectPoolManager::PreloadObject(SceneObject& objectTemplate) {
    // Makes a new instance even if free ones lie ready, so three calls add three. PoolAwake waits
    // until one is taken.
    ReturnObject(&objectTemplate, CreateObject(objectTemplate, {}, {}));
}

void WorldObjectPoolManager::ReturnObject(PoolableWorldObject& poolable) {
    ReturnObject(poolable.ObjectTemplate, poolable.Object());
}

void WorldObjectPoolManager::ReturnObject(const Ref<SceneObject>& objectTemplate, SceneObject* object) {
    auto& queue = freeObjects_[objectTemplate];
    // Checked before anything is dropped: an object queued twice could be given to two users at
    // once.
    const bool isFree = std::ranges::find(queue, Ref<SceneObject>(object)) != queue.end();
    // A negative limit counts as 0, since the cast would turn it into a huge number. Trimming
    // precedes adding: with a limit of 2, a third object still goes in, and the fourth pushes out
    // the oldest.
    while (!isFree && queue.size() > static_cast<size_t>(std::max(MaxPoolElements, 0))) {
        Engine::Destroy(queue.front().Get());
        queue.pop_front();
    }
    object->SetActive(false);
    object->SetParent(poolRoot_.Get(), Keep::Local);
    if (!isFree) queue.emplace_back(object);
}

void WorldObjectPoolManager::ClearCache() {
    // The map is emptied before the loop, so an object that returns during the destruction lands
    // in the new map and not in the one being walked.
    for (auto& [objectTemplate, queue] : std::exchange(freeObjects_, {})) {
        for (const Ref<SceneObject>& object : queue) Engine::Destroy(object.Get());
    }
}

}  // namespace Vornholt::Game::Core
