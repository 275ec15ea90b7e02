#pragma once

#include <deque>
#include <limits>
#include <unordered_map>

#include "engine/core/ref.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

class PoolableWorldObject;

/// Makes a sound; a pool without sounds removes it.
struct ISoundEffect {
    virtual ~ISoundEffect() = default;
};

/// Keeps scene objects that come and go often, instead of destroying them: free ones lie inactive below the root and
/// are taken again, the oldest first.
class WorldObjectPoolManager : public Engine::Referable {
public:
    explicit WorldObjectPoolManager(SceneObject* poolRoot = nullptr) : poolRoot_(poolRoot) {}

    /// Free objects of one template; applied before another one is added.
    int MaxPoolElements = std::numeric_limits<int>::max();
    bool RemoveAnimators = false;
    bool RemoveAudioSources = false;

    /// An active instance in the scene, or below the parent with its own local placement.
    SceneObject* GetFreeObject(SceneObject& objectTemplate, const Vector3& position, const Quaternion& rotation);
    SceneObject* GetFreeObject(SceneObject& objectTemplate, SceneObject* parent);
    /// Lets one lie ready.
    void PreloadObject(SceneObject& objectTemplate);
    /// Nothing for one that is free already.
    void ReturnObject(const Ref<SceneObject>& objectTemplate, SceneObject* object);
    void ReturnObject(PoolableWorldObject& poolable);
    /// Destroys the free ones. Those in use come back into a new list.
    void ClearCache();

private:
    SceneObject* TakeFree(SceneObject& objectTemplate);
    SceneObject* CreateObject(SceneObject& objectTemplate, const Vector3& position, const Quaternion& rotation);

    std::unordered_map<Ref<SceneObject>, std::deque<Ref<SceneObject>>> freeObjects_;
    Ref<SceneObject> poolRoot_;
};

}  // namespace Vornholt::Game::Core
