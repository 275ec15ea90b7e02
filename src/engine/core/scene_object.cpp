/*
 * Keeps the tree of scene objects with their activity, placement, components and destruction. Only
 * a root stores its scene; everything below reaches it through the cached `root_`. Activity is
 * settled in two steps: flags change over the whole subtree first, then the concerned components
 * are refreshed. World placements are computed on demand: a change marks the subtree stale and
 * tells watchers, and the next reading recomputes from the ancestors down. Destruction expires
 * objects and components at once, while `LifeCycle` is handed the finishing and the release.
 * Templates use the same tree but stay out of the lists that searches walk.
 */
#include "engine/core/scene_object.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/life_cycle.h"
#include "engine/core/scene_object_access.h"
#include "engine/core/scenes.h"

namespace Engine {

namespace {

ByAge<SceneObject>& Objects() {
    static auto& objects = *new ByAge<SceneObject>;
    return objects;
}

/// Written rotations often come from long chains of products; what is off by more than rounding would grow.
Quaternion Unit(const Quaternion& rotation) {
    // The dot product is the squared length: 1.000001 is left as it is, 1.0001 is normalized.
    return std::abs(Dot(rotation, rotation) - 1) < 1e-5f ? rotation : rotation.Normalized();
}

// An axis scaled to zero cannot be undone; it yields 0 instead of an infinity.
float Quotient(float a, float b) { return b == 0 ? 0 : a / b; }

}  // namespace

// ---- Tree ----

SceneObject* SceneObjectAccess::CreateDetached(std::string_view name) {
    auto* object = new SceneObject;
    object->name_ = name;
    Objects().Add(*object);
    return object;
}

SceneObject* SceneObjectAccess::CreateTemplate(std::string_view name) {
    auto* object = new SceneObject;
    object->name_ = name;
    object->template_ = true;
    // A root template with its own flag set counts as active anyway, so `ApplyActivity` finds no
    // change and refreshes none of its components.
    object->active_ = true;
    return object;
}

void SceneObjectAccess::Attach(SceneObject& object, SceneObject* parent) {
    object.Attach(parent, parent ? nullptr : Scenes::Home());
    object.ApplyActivity();
}

SceneObject* SceneObject::Create(std::string_view name, SceneObject* parent) {
    const bool isTemplate = parent && parent->template_;
    SceneObject* object =
        isTemplate ? SceneObjectAccess::CreateTemplate(name) : SceneObjectAccess::CreateDetached(name);
    SceneObjectAccess::Attach(*object, parent);
    return object;
}

SceneObject::~SceneObject() {
    for (Component* component : components_) delete component;
    for (SceneObject* child : children_) delete child;
}

std::vector<SceneObject*>* SceneObject::Siblings() const {
    if (parent_) return &parent_->children_;
    return scene_ ? &scene_->roots_ : nullptr;
}

void SceneObject::Attach(SceneObject* parent, Engine::Scene* scene) {
    // Both checks come before `Detach`, so a refused move leaves the tree as it was. With B below
    // A, attaching A to B climbs from B to A and throws.
    for (const SceneObject* above = parent; above; above = above->parent_) {
        if (above == this) throw std::invalid_argument("\"" + name_ + "\" cannot become a child of itself");
    }
    if (parent && parent->template_ != template_) {
        throw std::invalid_argument("\"" + name_ + "\" cannot move between a template and a scene");
    }
    Detach();
    parent_ = parent;
    scene_ = scene;
    UpdateRoot(parent ? parent->root_ : this);
    if (auto* siblings = Siblings()) siblings->push_back(this);
    if (parent && parent->IsExpired()) Destroy(this);  // what is created below a dying object dies with it
}

void SceneObject::Detach() {
    if (auto* siblings = Siblings()) std::erase(*siblings, this);
}

void SceneObject::UpdateRoot(SceneObject* root) {
    root_ = root;
    for (SceneObject* child : children_) child->UpdateRoot(root);
}

Scene* SceneObject::Scene() const { return root_->scene_; }

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == parent_ || IsExpired()) return;
    // A copy from under the old parent; after `Attach` it could no longer be computed.
    const Placement world = World();
    Attach(parent, parent ? nullptr : Scene());
    if (keep == Keep::World) {
        const Vector3 above = parent ? parent->WorldScale() : Vector3::One;
        // World scale 6 below a parent of scale 2 gives 3. No notice is needed here, since
        // `SetPlacement` marks the subtree stale.
        localScale_ = {Quotient(world.Scale.X, above.X), Quotient(world.Scale.Y, above.Y),
                       Quotient(world.Scale.Z, above.Z)};
        SetPlacement(world.Position, world.Rotation);
    } else {
        PlacementChanged();
    }
    ApplyActivity();
}

int SceneObject::SiblingIndex() const {
    const auto* siblings = Siblings();
    if (!siblings) return 0;
    return static_cast<int>(std::find(siblings->begin(), siblings->end(), this) - siblings->begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto* siblings = Siblings();
    // An object already detached by `Destroy` is in no list and must not be put back.
    if (!siblings || std::erase(*siblings, this) == 0) return;
    // The object is out of the list by now: of four siblings three remain, so 9 becomes 3, the
    // end, and -1 becomes 0.
    siblings->insert(siblings->begin() + std::clamp<int>(index, 0, static_cast<int>(siblings->size())), this);
}

// Activity is not updated here; `Wake` does that for the roots it is given.
void SceneObjectAccess::Move(SceneObject& root, Scene& scene) { root.Attach(nullptr, &scene); }

// ---- Activity ----

void SceneObject::SetActive(bool active) {
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    ApplyActivity();
}

void SceneObject::UpdateActivity(std::vector<Component*>& concerned) {
    const bool placed = parent_ ? parent_->active_ : template_ || (scene_ && !scene_->asleep_);
    const bool active = activeSelf_ && placed && !IsExpired();
    // What lies below depends only on this flag, so an unchanged one ends the descent.
    if (active == active_) return;
    active_ = active;
    TellWatchers();
    concerned.insert(concerned.end(), components_.begin(), components_.end());
    for (SceneObject* child : children_) child->UpdateActivity(concerned);
}

void SceneObject::ApplyActivity() { SceneObjectAccess::Wake({this}); }

void SceneObjectAccess::Wake(const std::vector<SceneObject*>& roots) {
    std::vector<Component*> concerned;
    // All roots get their flags before the first component is refreshed, so that none is refreshed
    // in a half-updated tree.
    for (SceneObject* root : roots) root->UpdateActivity(concerned);
    for (Component* component : concerned) LifeCycle::Refresh(*component);
}

void SceneObject::SetLayer(int layer) {
    if (layer < 0 || layer > 31) throw std::out_of_range("Layer " + std::to_string(layer));
    layer_ = layer;
    TellWatchers();
}

// ---- Placement ----

void SceneObject::UpdateWorld() const {
    if (parent_) {
        // Brings stale ancestors up to date first. With a parent at X 10, scale 2 and no rotation,
        // local X 1 becomes 12.
        const Placement& above = parent_->World();
        world_.Position = above.Position + above.Rotation * Engine::Scale(above.Scale, localPosition_);
        world_.Rotation = above.Rotation * localRotation_;
        world_.Scale = Engine::Scale(above.Scale, localScale_);
    } else {
        world_ = {localPosition_, localRotation_, localScale_};
    }
    stale_ = false;
}

void SceneObject::PlacementChanged() {
    if (stale_) return;  // then all below is stale too, and everybody knows
    // Set before the watchers are told, so that one that asks for the world placement gets the new
    // one. Until somebody reads it, further changes tell nobody.
    stale_ = true;
    TellWatchers();
    for (SceneObject* child : children_) child->PlacementChanged();
}

void SceneObject::TellWatchers() {
    // Also called for activity, layer and destruction. A watcher must not call `Watch` or
    // `Unwatch` on this object from here, as that changes the list being walked.
    for (PlacementWatcher* watcher : watchers_) watcher->OnPlacementChanged(*this);
}

void SceneObject::SetLocalPosition(const Vector3& position) {
    localPosition_ = position;
    PlacementChanged();
}

void SceneObject::SetLocalRotation(const Quaternion& rotation) {
    localRotation_ = Unit(rotation);
    PlacementChanged();
}

void SceneObject::SetLocalScale(const Vector3& scale) {
    localScale_ = scale;
    PlacementChanged();
}

void SceneObject::SetPosition(const Vector3& position) {
    SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
    if (!parent_) return;
    // Clears the stale mark; otherwise the next reading would compute over the exact position
    // written below.
    World();
    world_.Position = position;  // not what is left of it after the way down and up again
}

void SceneObject::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}

void SceneObject::SetPlacement(const Vector3& position, const Quaternion& rotation) {
    // Rotation first: setting it marks the placement stale, which would discard the exact position
    // that `SetPosition` stores.
    SetRotation(rotation);
    SetPosition(position);
}

Vector3 SceneObject::ToWorld(const Vector3& localPoint) const {
    const Placement& world = World();
    return world.Position + world.Rotation * Engine::Scale(world.Scale, localPoint);
}

Vector3 SceneObject::ToLocal(const Vector3& worldPoint) const {
    const Placement& world = World();
    // Undoes `ToWorld` in reverse order: for an unrotated object at X 10 with scale 2, world X 12
    // becomes 2 and then 1.
    const Vector3 turned = world.Rotation.Inverse() * (worldPoint - world.Position);
    return {Quotient(turned.X, world.Scale.X), Quotient(turned.Y, world.Scale.Y), Quotient(turned.Z, world.Scale.Z)};
}

void SceneObject::Watch(PlacementWatcher* watcher) { watchers_.push_back(watcher); }

void SceneObject::Unwatch(PlacementWatcher* watcher) { std::erase(watchers_, watcher); }

// ---- Components ----

Component* SceneObject::AddComponent(const Type& type) {
    if (!type.IsComponent || !type.New) {
        throw std::invalid_argument(std::string(type.Name) + " is no component that can be created");
    }
    auto* component = static_cast<Component*>(type.New());
    // Set only after construction, so a component's constructor cannot use its object or type yet.
    component->object_ = this;
    component->type_ = &type;
    components_.push_back(component);
    if (template_) return component;
    LifeCycle::Components().Add(*component);
    if (IsExpired()) LifeCycle::Expire(*component);
    LifeCycle::Refresh(*component);
    return component;
}

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    LifeCycle::Refresh(*this);
}

std::string Describe(const Component& component) {
    return std::string(component.GetType().Name) + " of \"" + component.Object()->Name() + "\"";
}

bool Component::IsActive() const { return enabled_ && object_->IsActive() && !IsExpired(); }

// ---- Searches ----

SceneObject* SceneObject::FindChild(std::string_view name) const {
    for (SceneObject* child : children_) {
        if (child->name_ == name) return child;
    }
    return nullptr;
}

SceneObject* SceneObject::FindDescendant(std::string_view name) const {
    // Depth first: a match deep below the first child wins over the second child itself.
    for (SceneObject* child : children_) {
        if (child->name_ == name) return child;
        if (SceneObject* found = child->FindDescendant(name)) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::Find(std::string_view name) {
    for (SceneObject* object = Objects().Oldest(); object; object = object->younger_) {
        if (object->active_ && object->name_ == name) return object;
    }
    return nullptr;
}

std::vector<SceneObject*> SceneObject::FindWithTag(std::string_view tag) {
    std::vector<SceneObject*> found;
    for (SceneObject* object = Objects().Oldest(); object; object = object->younger_) {
        if (object->active_ && object->tag_ == tag) found.push_back(object);
    }
    return found;
}

void SceneObject::VisitComponents(Include include, const std::function<bool(Component*)>& visit) {
    for (Component* component = LifeCycle::Components().Oldest(); component; component = component->younger_) {
        // Asks for the activity of the object only; a disabled component is still visited.
        if (include == Include::Active && !component->object_->active_) continue;
        if (visit(component)) return;
    }
}

// ---- Destruction ----

void SceneObject::ExpireAll(std::vector<Component*>& components) {
    // Collected even when already expired, so that `DestroyNow` after `Destroy` still has the
    // components to finish.
    for (Component* component : components_) {
        LifeCycle::Expire(*component);
        components.push_back(component);
    }
    if (!IsExpired()) {
        Expire();
        active_ = false;
        if (!template_) Objects().Remove(*this);
        TellWatchers();
    }
    for (SceneObject* child : children_) child->ExpireAll(components);
}

std::vector<Component*> SceneObjectAccess::Expire(SceneObject& object) {
    if (!object.IsExpired()) {
        // Only the top leaves its siblings and is queued for release; the rest stays attached and
        // is deleted by its destructor.
        object.Detach();
        LifeCycle::ReleaseLater(&object);
    }
    std::vector<Component*> components;
    object.ExpireAll(components);
    return components;
}

std::vector<Component*> SceneObjectAccess::Expire(Component& component) {
    if (!component.IsExpired()) {
        // Taken out so that the object's destructor does not delete it as well.
        std::erase(component.Object()->components_, &component);
        LifeCycle::Expire(component);
        LifeCycle::ReleaseLater(&component);
        component.Object()->TellWatchers();
    }
    return {&component};
}

void Destroy(SceneObject* object) {
    if (object && !object->IsExpired()) LifeCycle::FinishLater(SceneObjectAccess::Expire(*object));
}

void Destroy(Component* component) {
    if (component && !component->IsExpired()) LifeCycle::FinishLater(SceneObjectAccess::Expire(*component));
}

void Destroy(SceneObject* object, float seconds) {
    // The reference reads none if the object is destroyed earlier, and `Destroy` then does
    // nothing.
    After(seconds, [object = Ref<SceneObject>(object)] { Destroy(object.Get()); });
}

void Destroy(Component* component, float seconds) {
    After(seconds, [component = Ref<Component>(component)] { Destroy(component.Get()); });
}

void DestroyNow(SceneObject* object) {
    if (object) LifeCycle::Finish(SceneObjectAccess::Expire(*object));
}

void DestroyNow(Component* component) {
    if (component) LifeCycle::Finish(SceneObjectAccess::Expire(*component));
}

}  // namespace Engine
