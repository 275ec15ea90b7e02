#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"

namespace Engine {
class Collider;
class ParticleSystem;
class Renderer;
}  // namespace Engine

namespace Vornholt::Game::Core {

class WorldObjectPoolManager;

/// Lets an object end gracefully: its particles finish where they are, then it goes.
class WorldObjectDisconnector : public Component {
public:
    std::vector<Ref<SceneObject>> ObjectsToDeactivate;
    std::vector<Ref<Engine::ParticleSystem>> ParticleSystems;
    float delayedDestructionTime = 0;  // seconds; infinity keeps the object
    bool DontDecouple = false;         // stays below its parent

    void Disconnect();
    /// Returns any object to its pool; one without this component is destroyed at once.
    static void Disconnect(SceneObject* object);

    /// Now when the delay is not above 0.
    virtual void InternDestroy(float delay);

    static void Fields(auto&& f) {
        f(Member<&WorldObjectDisconnector::ObjectsToDeactivate>);
        f(Member<&WorldObjectDisconnector::ParticleSystems>);
        f(Member<&WorldObjectDisconnector::delayedDestructionTime>);
        f(Member<&WorldObjectDisconnector::DontDecouple>);
    }
};

/// Goes back to the pool that it came from instead of being destroyed, and is as new when it is taken again.
class PoolableWorldObject : public WorldObjectDisconnector {
public:
    bool UsePool = true;
    // What is switched on again; else only what is listed.
    bool EnableAllRenderer = true;
    std::vector<Ref<Engine::Renderer>> RenderersToEnable;
    bool EnableAllColliders = false;
    std::vector<Ref<Engine::Collider>> CollidersToEnable;
    // What was added while it was in use.
    bool DestroyAllChildren = false;
    bool DestroyAllComponents = false;
    std::vector<Ref<Component>> DestroyComponentExceptions;
    /// Puts everything below it back to where it was in the beginning.
    bool SaveChildTransforms = false;
    std::vector<Ref<SceneObject>> HighQualityOnlyObjects;

    // Set by the pool.
    Ref<SceneObject> ObjectTemplate;
    Ref<WorldObjectPoolManager> PoolManager;

    /// When it is taken from the pool.
    virtual void PoolAwake();
    /// When it goes back.
    virtual void OnPoolDestroy();
    void PoolDestroy();
    void InternDestroy(float delay) override;

    void OnWake() override;

    static void Fields(auto&& f) {
        f(Engine::Extends<PoolableWorldObject, WorldObjectDisconnector>);
        f(Member<&PoolableWorldObject::UsePool>);
        f(Member<&PoolableWorldObject::EnableAllRenderer>);
        f(Member<&PoolableWorldObject::RenderersToEnable>);
        f(Member<&PoolableWorldObject::EnableAllColliders>);
        f(Member<&PoolableWorldObject::CollidersToEnable>);
        f(Member<&PoolableWorldObject::DestroyAllChildren>);
        f(Member<&PoolableWorldObject::DestroyAllComponents>);
        f(Member<&PoolableWorldObject::DestroyComponentExceptions>);
        f(Member<&PoolableWorldObject::SaveChildTransforms>);
        f(Member<&PoolableWorldObject::HighQualityOnlyObjects>);
    }

private:
    struct SavedChildTransform {
        Ref<SceneObject> Child;
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale;
        bool Active;
    };

    Engine::Routine DelayedPoolDestroy(float delay);

    std::vector<SavedChildTransform> savedChildTransforms_;
    bool gettingDestroyed_ = false;
};

}  // namespace Vornholt::Game::Core
