/*
 * Switches objects, components and particles according to where the player's tank or the camera
 * is, what touches a trigger, or the quality level. The classes are independent of each other and
 * share only ForEach, which applies an action to a list of references. Those that follow distance,
 * view or contact can switch back and forth while the game runs. The two that go by quality level
 * decide once, at their start, and destroy, so a later change of level brings nothing back.
 */
#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "engine/render/quality.h"
#include "game/core/common_statics.h"
#include "game/core/visuals/viewer.h"

// What is switched on and off by distance, view, contact or quality level.
namespace Vornholt::Game::Core {

namespace {

// Passes over empty references, so the actions can take a plain reference and need no check.
template <class T>
void ForEach(const std::vector<Ref<T>>& entries, const auto& act) {
    for (const Ref<T>& entry : entries) {
        if (entry) act(*entry);
    }
}

/// Shows an object while the player's tank is near.
class ProximityEnabler final : public Component {
public:
    float EnableDistance = 0;
    Ref<SceneObject> TargetWorldObject;

    void OnStart() override {
        // Looks for the word anywhere in the root's name, with that capital. A match switches off
        // the object of this component, not the target.
        if (Object()->Root()->Name().find("Server") != std::string::npos) Object()->SetActive(false);
    }
    void OnFrame() override {
        // Without a viewer or a tank the target stays as it was last set, instead of being hidden.
        const std::optional<Vector3> tank = Viewer::Current ? Viewer::Current->TankPosition() : std::nullopt;
        // Measured from this object, which need not be where the target is. A tank at exactly
        // EnableDistance still counts as near.
        if (tank && TargetWorldObject)
            TargetWorldObject->SetActive(Distance(*tank, Object()->Position()) <= EnableDistance);
    }

    static void Fields(auto&& f) {
        f(Member<&ProximityEnabler::EnableDistance>);
        f(Member<&ProximityEnabler::TargetWorldObject>);
    }
};

/// Shows objects from when a collider enters its trigger until one leaves.
class SpawnParticleOnCollision final : public Component {
public:
    std::vector<Ref<SceneObject>> TestObjects;

    void ToggleTestObjects() {
        ForEach(TestObjects, [](SceneObject& object) { object.SetActive(!object.ActiveSelf()); });
    }
    void OnContact(const Engine::Contact& contact) override {
        using enum Engine::ContactPhase;
        // Stay is left out because it changes nothing; what remains is entering, which shows the
        // objects, and leaving, which hides them.
        if (contact.Kind != Engine::ContactKind::Trigger || contact.Phase == Stay) return;
        // Colliders are not counted. If two are inside and one leaves, the objects vanish although
        // the other is still there, until the next one enters.
        ForEach(TestObjects, [&](SceneObject& object) { object.SetActive(contact.Phase == Enter); });
    }

    static void Fields(auto&& f) { f(Member<&SpawnParticleOnCollision::TestObjects>); }
};

/// Switches things off while the main camera does not see a collider.
class ComponentFrustumCuller final : public Component {
public:
    Ref<Engine::Collider> frustumCheckCollider;
    std::vector<Ref<Component>> behaviors;
    std::vector<Ref<Engine::Renderer>> renderers;
    std::vector<Ref<Engine::ParticleSystem>> particleEmitters;
    std::vector<Ref<SceneObject>> worldObjects;

    // Tests the view only when something has moved, and then sets every listed thing, whether or
    // not the answer has changed. Without a main camera or a collider all stays as it is.
    void OnFrame() override {
        const Engine::Camera* camera = Engine::Camera::Main();
        if (!camera || !frustumCheckCollider) return;
        const SceneObject &eye = *camera->Object(), &subject = *frustumCheckCollider->Object();
        const Placements placements{eye.Position(), eye.Rotation(), subject.Position(), subject.Rotation()};
        // Stores the new placements and compares them with the old in one step. At first there are
        // none, so the first frame always tests. Only the position and rotation of the two objects
        // count: a collider that merely changes its size is not tested again until one of them
        // moves.
        if (std::exchange(tested_, placements) == placements) return;

        const bool isSeen = Engine::Camera::Sees(camera->Planes(), frustumCheckCollider->WorldBounds());
        // Particle systems lose only their emission, whereas objects are deactivated and
        // components and renderers disabled.
        ForEach(particleEmitters, [&](auto& particles) { particles.Emission = isSeen; });
        ForEach(worldObjects, [&](auto& object) { object.SetActive(isSeen); });
        ForEach(behaviors, [&](auto& behavior) { behavior.SetEnabled(isSeen); });
        ForEach(renderers, [&](auto& renderer) { renderer.SetEnabled(isSeen); });
    }

    static void Fields(auto&& f) {
        f(Member<&ComponentFrustumCuller::frustumCheckCollider>);
        f(Member<&ComponentFrustumCuller::behaviors>);
        f(Member<&ComponentFrustumCuller::renderers>);
        f(Member<&ComponentFrustumCuller::particleEmitters>);
        f(Member<&ComponentFrustumCuller::worldObjects>);
    }

private:
    using Placements = std::tuple<Vector3, Quaternion, Vector3, Quaternion>;
    std::optional<Placements> tested_;
};

// One group: its objects go if the current level is among its levels. A group without levels never
// applies.
struct ComponentRemoveEntry {
    std::vector<int32_t> QualityLevels;
    std::vector<Ref<Engine::Referable>> ObjectsToRemove;  // scene objects and components

    static void Fields(auto&& f) {
        f(Member<&ComponentRemoveEntry::QualityLevels>);
        f(Member<&ComponentRemoveEntry::ObjectsToRemove>);
    }
};

/// Destroys what some quality levels do without.
class ComponentRemover final : public Component {
public:
    std::vector<ComponentRemoveEntry> ComponentRemoveGroups;

    void OnStart() override {
        for (const ComponentRemoveEntry& group : ComponentRemoveGroups) {
            // A level that is listed twice does no harm, since only a count of zero matters.
            if (std::ranges::count(group.QualityLevels, Engine::Quality::Level()) == 0) continue;
            ForEach(group.ObjectsToRemove, [](Engine::Referable& entry) {
                // An entry is either a scene object or a component, so one of these two casts
                // yields null, and Destroy has to accept that.
                Engine::Destroy(dynamic_cast<SceneObject*>(&entry));
                Engine::Destroy(dynamic_cast<Component*>(&entry));
            });
        }
    }

    static void Fields(auto&& f) { f(Member<&ComponentRemover::ComponentRemoveGroups>); }
};

/// Destroys its object at the quality levels that are set.
class DisableOnQualityLevel final : public Component {
public:
    bool ClientFastest = false, ClientFantastic = false, Server = false;

    void OnStart() override {
        // The cast takes for granted that the engine numbers its quality levels as CommonStatics
        // does. If either order changes, the flags below pick the wrong level.
        const auto level = static_cast<CommonStatics::QualitySettingsLevel>(Engine::Quality::Level());
        // Several flags may be set together. At a level other than these three the object stays,
        // whatever the flags.
        if ((ClientFastest && level == CommonStatics::ClientFastest) ||
            (ClientFantastic && level == CommonStatics::ClientFantastic) ||
            (Server && level == CommonStatics::Server)) {
            Engine::Destroy(Object());
        }
    }

    static void Fields(auto&& f) {
        f(Member<&DisableOnQualityLevel::ClientFastest>);
        f(Member<&DisableOnQualityLevel::ClientFantastic>);
        f(Member<&DisableOnQualityLevel::Server>);
    }
};

static_assert(Engine::Registered<ProximityEnabler, SpawnParticleOnCollision, ComponentFrustumCuller, ComponentRemover,
                                 DisableOnQualityLevel>);

}  // namespace

}  // namespace Vornholt::Game::Core
