#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/ref.h"
#include "engine/core/type.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"

namespace Engine {

class Scene;

enum class Keep { World, Local };
enum class Include { Active, Inactive };

/// Is told at once when the world placement of an object that it watches changes, its layer, its activity, or when the
/// object or one of its components is destroyed. Placement changes are told once until the placement is read again. A
/// watcher only takes note; it changes nothing in the scene.
class PlacementWatcher {
public:
    virtual void OnPlacementChanged(SceneObject& object) = 0;

protected:
    ~PlacementWatcher() = default;
};

/// A thing in the world: a name, a place below its parent, and components that make it do something.
///
/// Searches match the exact type, derived types and interfaces, and see only objects active in the scene unless told to
/// include the inactive ones. Their order: self first, parents before children, siblings and components in order.
class SceneObject final : public Referable {
public:
    /// A new object at the end of its parent's children, or at the root of the active scene.
    static SceneObject* Create(std::string_view name = {}, SceneObject* parent = nullptr);

    const std::string& Name() const { return name_; }
    void SetName(std::string_view name) { name_ = name; }
    const std::string& Tag() const { return tag_; }
    void SetTag(std::string_view tag) { tag_ = tag; }
    /// 0 to 31; see layers.h.
    int Layer() const { return layer_; }
    void SetLayer(int layer);

    bool ActiveSelf() const { return activeSelf_; }
    /// Itself and all its ancestors are active.
    bool IsActive() const { return active_; }
    void SetActive(bool active);
    /// Part of a template: an asset whose components never wake.
    bool IsTemplate() const { return template_; }

    SceneObject* Parent() const { return parent_; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);
    const std::vector<SceneObject*>& Children() const { return children_; }
    SceneObject* Root() const { return root_; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    Engine::Scene* Scene() const;

    // Every write is seen by all later reads and physics queries.
    const Vector3& LocalPosition() const { return localPosition_; }
    const Quaternion& LocalRotation() const { return localRotation_; }
    const Vector3& LocalScale() const { return localScale_; }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);
    const Vector3& Position() const { return World().Position; }
    const Quaternion& Rotation() const { return World().Rotation; }
    /// The product of all scales above; exact while rotated objects scale evenly.
    const Vector3& WorldScale() const { return World().Scale; }
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void SetPlacement(const Vector3& position, const Quaternion& rotation);
    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 ToWorld(const Vector3& localPoint) const;
    Vector3 ToLocal(const Vector3& worldPoint) const;

    void Watch(PlacementWatcher* watcher);
    void Unwatch(PlacementWatcher* watcher);

    template <class T>
    T* AddComponent() {
        return static_cast<T*>(AddComponent(TypeOf<T>()));
    }
    Component* AddComponent(const Type& type);
    const std::vector<Component*>& Components() const { return components_; }

    /// On this object, whether active or not.
    template <class T>
    T* GetComponent() const {
        for (Component* component : components_) {
            if (T* found = As<T>(component)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetComponents() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }
    /// On this object or below it.
    template <class T>
    T* GetComponentInChildren(Include include = Include::Active) const {
        if (include == Include::Active && !active_) return nullptr;
        if (T* found = GetComponent<T>()) return found;
        for (const SceneObject* child : children_) {
            if (T* found = child->GetComponentInChildren<T>(include)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetComponentsInChildren(Include include = Include::Active) const {
        std::vector<T*> found;
        CollectBelow(found, include);
        return found;
    }
    /// On this object or above it.
    template <class T>
    T* GetComponentInParent(Include include = Include::Active) const {
        for (const SceneObject* object = this; object; object = object->parent_) {
            if (include == Include::Active && !object->active_) continue;
            if (T* found = object->GetComponent<T>()) return found;
        }
        return nullptr;
    }

    /// A direct child, inactive ones included.
    SceneObject* FindChild(std::string_view name) const;
    /// Depth first, each child before its subtree, inactive ones included.
    SceneObject* FindDescendant(std::string_view name) const;

    // Over all loaded scenes, active objects only, the oldest first.
    static SceneObject* Find(std::string_view name);
    static std::vector<SceneObject*> FindWithTag(std::string_view tag);
    template <class T>
    static T* FindComponent(Include include = Include::Active) {
        T* found = nullptr;
        VisitComponents(include, [&](Component* component) { return (found = As<T>(component)) != nullptr; });
        return found;
    }
    template <class T>
    static std::vector<T*> FindComponents(Include include = Include::Active) {
        std::vector<T*> found;
        VisitComponents(include, [&](Component* component) {
            if (T* match = As<T>(component)) found.push_back(match);
            return false;
        });
        return found;
    }

private:
    friend struct SceneObjectAccess;  // scene_object_access.h
    template <class T>
    friend class ByAge;

    struct Placement {
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale{1, 1, 1};
    };

    SceneObject() = default;
    ~SceneObject() override;

    template <class T>
    static T* As(Component* component) {
        if constexpr (std::is_final_v<T>) {
            return &component->GetType() == &TypeOf<T>() ? static_cast<T*>(component) : nullptr;
        } else {
            return dynamic_cast<T*>(component);
        }
    }
    template <class T>
    void Collect(std::vector<T*>& found) const {
        for (Component* component : components_) {
            if (T* match = As<T>(component)) found.push_back(match);
        }
    }
    template <class T>
    void CollectBelow(std::vector<T*>& found, Include include) const {
        if (include == Include::Active && !active_) return;
        Collect(found);
        for (const SceneObject* child : children_) child->CollectBelow(found, include);
    }
    /// Oldest first; stops when the visitor answers true.
    static void VisitComponents(Include include, const std::function<bool(Component*)>& visit);

    const Placement& World() const {
        if (stale_) UpdateWorld();
        return world_;
    }
    void UpdateWorld() const;
    void PlacementChanged();
    void TellWatchers();

    /// The list in which this object stands: its parent's children or the roots of its scene; none for the root of a
    /// template and for what is still being built.
    std::vector<SceneObject*>* Siblings() const;
    void Attach(SceneObject* parent, Engine::Scene* scene);
    void Detach();
    void UpdateRoot(SceneObject* root);
    /// Brings `active_` of this object and all below it up to date; notes the components that this concerns.
    void UpdateActivity(std::vector<Component*>& concerned);
    void ApplyActivity();
    /// No handle and no search finds this object or anything below it from now on.
    void ExpireAll(std::vector<Component*>& components);

    std::string name_, tag_;
    int layer_ = 0;
    bool activeSelf_ = true;
    bool active_ = false;
    bool template_ = false;
    mutable bool stale_ = true;
    SceneObject* parent_ = nullptr;
    SceneObject* root_ = this;
    Engine::Scene* scene_ = nullptr;  // of the root
    std::vector<SceneObject*> children_;
    std::vector<Component*> components_;
    std::vector<PlacementWatcher*> watchers_;
    uint64_t age_ = 0;
    SceneObject *older_ = nullptr, *younger_ = nullptr;
    Vector3 localPosition_, localScale_{1, 1, 1};
    Quaternion localRotation_;
    mutable Placement world_;
};

/// Copies a template (or a living object) with all below it. The copy is named original + "(Clone)". Owned records are
/// copied with it, assets stay shared, references into the copied tree point into the copy.
SceneObject* Instantiate(const SceneObject& original, const Vector3& position, const Quaternion& rotation);
/// Under a parent, with the original's local placement, as its last child.
SceneObject* Instantiate(const SceneObject& original, SceneObject* parent = nullptr);

/// From the call on handles read none and searches skip it; `OnDisable` and `OnDestroy` follow at the end of the frame.
/// Memory is released at the end of the frame in every case. Destroying twice is harmless.
void Destroy(SceneObject* object);
void Destroy(Component* component);
void Destroy(SceneObject* object, float seconds);
void Destroy(Component* component, float seconds);
/// Destroys with the last hooks inside the call.
void DestroyNow(SceneObject* object);
void DestroyNow(Component* component);

}  // namespace Engine
