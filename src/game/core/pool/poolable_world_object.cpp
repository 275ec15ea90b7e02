/*
 * Ends scene objects and makes pooled ones fit for reuse. Disconnect quiets and detaches an
 * object, then calls the virtual InternDestroy, which destroys a plain one and sends a pooled one
 * through PoolDestroy to its manager. OnWake records the state of the children, and PoolAwake puts
 * it back at each taking, undoing what Disconnect switched off. OnPoolDestroy has to run before
 * the object is handed over, because it sorts out what hangs below it.
 */
#include "game/core/pool/poolable_world_object.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "engine/render/quality.h"
#include "game/core/common_statics.h"
#include "game/core/pool/world_object_pool_manager.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<WorldObjectDisconnector>);
static_assert(Engine::Registered<PoolableWorldObject>);

/// All of a kind on the object and below, or only those listed.
template <class T>
void Enable(const SceneObject& object, bool all, const std::vector<Ref<T>>& listed) {
    // With `all` set the list is ignored. PoolableWorldObject's defaults take this way for
    // renderers and the other for colliders, so an unlisted collider stays as it is.
    if (all) {
        for (T* component : object.GetComponentsInChildren<T>()) component->SetEnabled(true);
    } else {
        for (const Ref<T>& component : listed) {
            if (component) component->SetEnabled(true);
        }
    }
}

void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (const Ref<SceneObject>& object : objects) {
        if (object) object->SetActive(active);
    }
}

}  // namespace

// ---- WorldObjectDisconnector ----

void WorldObjectDisconnector::Disconnect() {
    SetActive(ObjectsToDeactivate, false);
    for (const auto& particles : ParticleSystems) {
        if (particles) particles->Emission = false;
    }
    // Detached before the end is scheduled, so that the fading object no longer shares the fate of
    // its parent during the delay.
    if (!DontDecouple) Object()->SetParent(nullptr);
    if (!std::isinf(delayedDestructionTime)) InternDestroy(delayedDestructionTime);
}

void WorldObjectDisconnector::Disconnect(SceneObject* object) {
    if (!object) return;
    if (auto* disconnector = object->GetComponent<WorldObjectDisconnector>()) {
        disconnector->Disconnect();
    } else {
        Engine::Destroy(object);
    }
}

void WorldObjectDisconnector::InternDestroy(float delay) {
    delay > 0 ? Engine::Destroy(Object(), delay) : Engine::Destroy(Object());
}

// ---- PoolableWorldObject ----

void PoolableWorldObject::OnWake() {
    // Done before the transforms are saved; an entry whose child is gone by the time of PoolAwake
    // is skipped there.
    if (Engine::Quality::Level() < int(CommonStatics::ClientFantastic)) {
        for (const Ref<SceneObject>& object : HighQualityOnlyObjects) Engine::Destroy(object.Get());
    }
    if (!SaveChildTransforms) return;
    // The lambda gets itself as an argument because it has no name to call itself by. It saves
    // local values, parents before their children; the object itself is left out, since the pool
    // places it.
    const auto save = [this](const auto& self, const SceneObject& parent) -> void {
        for (SceneObject* child : parent.Children()) {
            savedChildTransforms_.push_back(
                {child, child->LocalPosition(), child->LocalRotation(), child->LocalScale(), child->ActiveSelf()});
            self(self, *child);
        }
    };
    save(save, *Object());
}

void PoolableWorldObject::PoolAwake() {
    // Goes before the saved states, which have the last word: a child listed here but saved as
    // inactive ends up inactive.
    SetActive(ObjectsToDeactivate, true);
    for (const SavedChildTransform& saved : savedChildTransforms_) {
        if (!saved.Child) continue;
        saved.Child->SetLocalPosition(saved.Position);
        saved.Child->SetLocalRotation(saved.Rotation);
        saved.Child->SetLocalScale(saved.Scale);
        saved.Child->SetActive(saved.Active);
    }
    for (const auto& particles : ParticleSystems) {
        if (!particles) continue;
        particles->SetPlaybackTime(0);
        particles->Emission = true;
    }
    Enable(*Object(), EnableAllRenderer, RenderersToEnable);
    Enable(*Object(), EnableAllColliders, CollidersToEnable);
}

void PoolableWorldObject::OnPoolDestroy() {
    gettingDestroyed_ = true;
    // What is pooled below goes home by itself instead of being carried along.
    for (PoolableWorldObject* inner : Object()->GetComponentsInChildren<PoolableWorldObject>()) {
        // The object itself is in the list too and has to be passed over, or it would end itself
        // again from within. One without a manager has no pool to go to and stays below.
        if (inner->Object() != Object() && !inner->gettingDestroyed_ && inner->PoolManager) inner->PoolDestroy();
    }
    // Comes after the pooled ones have left, or they would be destroyed with the other children.
    if (DestroyAllChildren) {
        const auto children = Object()->Children();
        for (SceneObject* child : children) Engine::Destroy(child);
    }
    if (DestroyAllComponents) {
        const auto components = Object()->Components();
        for (Component* component : components) {
            const bool spared = std::ranges::find(DestroyComponentExceptions, Ref<Component>(component)) !=
                                DestroyComponentExceptions.end();
            // This component survives because it knows the template and the manager, which
            // PoolDestroy needs right after this.
            if (component != this && !spared) Engine::Destroy(component);
        }
    }
}

void PoolableWorldObject::PoolDestroy() {
    OnPoolDestroy();
    // Cancels a delayed return that is still waiting; otherwise it could strike after the object
    // has been taken again.
    StopRoutines();
    gettingDestroyed_ = false;
    if (PoolManager) {
        PoolManager->ReturnObject(*this);
    } else {  // it ended while the object waited
        Engine::Destroy(Object());
    }
}

Engine::Routine PoolableWorldObject::DelayedPoolDestroy(float delay) {
    co_await Engine::Seconds(delay);
    PoolDestroy();
}

void PoolableWorldObject::InternDestroy(float delay) {
    if (!PoolManager || !UsePool) {
        // With UsePool off, even an object that has a manager is really destroyed.
        WorldObjectDisconnector::InternDestroy(delay);
    } else if (delay > 0 && Object()->IsActive()) {
        // A delay of 2 lets an active object go home after two seconds; an inactive one goes at
        // once.
        StartRoutine(DelayedPoolDestroy(delay));
    } else {
        PoolDestroy();
    }
}

}  // namespace Vornholt::Game::Core
