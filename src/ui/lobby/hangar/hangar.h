#pragma once

#include <optional>
#include <string>

#include "client/context/generic_view_model.h"
#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"

namespace Engine {
class Camera;
}

namespace Vornholt::UI {

/// Carries its object around the upright axis through a target, so the target stays where it is in the picture.
class SmoothOrbitCam final : public Component {
public:
    /// While it is held, the orbit follows the pointer.
    enum class Input { SpaceBar, Pointer };

    Ref<SceneObject> Target;
    float DegreesPerScreen = 300;  // for a drag across the whole width
    float AutoOrbitSpeed = 4;      // degrees per second
    float Damping = 3;             // how fast a flick dies away, per second

    Input OrbitInput = Input::SpaceBar;
    bool EnableOrbiting = false, AutoOrbit = false;

    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&SmoothOrbitCam::Target>);
        f(Member<&SmoothOrbitCam::DegreesPerScreen>);
        f(Member<&SmoothOrbitCam::AutoOrbitSpeed>);
        f(Member<&SmoothOrbitCam::Damping>);
    }

private:
    /// In shares of the screen's width; none while the orbit does not follow it.
    std::optional<float> PointerPlace() const;

    std::optional<float> lastPlace_;
    float speed_ = 0;  // degrees per second
};

/// A small scene of its own in which one tank or drone is shown. Only its own camera sees it.
class Hangar final : public Component {
public:
    Ref<SceneObject> tankPlaceholder, dronePlaceholder;
    Ref<SceneObject> tankCameraTransform, droneCameraTransform;
    Ref<SceneObject> hangarFocusPoint;
    Ref<Engine::Camera> hangarCamera;
    Ref<SmoothOrbitCam> orbitCam;

    Vector3 FocusPoint() const;

    // An empty id, or the one that was asked for last, changes nothing. One without model fails.
    void ShowTank(const std::string& skinId);
    void ShowDrone(const std::string& droneId);

    static void Fields(auto&& f) {
        f(Member<&Hangar::tankPlaceholder>);
        f(Member<&Hangar::dronePlaceholder>);
        f(Member<&Hangar::tankCameraTransform>);
        f(Member<&Hangar::droneCameraTransform>);
        f(Member<&Hangar::hangarFocusPoint>);
        f(Member<&Hangar::hangarCamera>);
        f(Member<&Hangar::orbitCam>);
    }

private:
    bool IsNew(const std::string& id);
    void Show(const SceneObject& model, SceneObject& placeholder, const SceneObject& cameraPose);

    std::string currentInstanceId_;
    Ref<SceneObject> hangarContentInstance_;
};

/// The data context of an `OldHangarControl`.
struct HangarControlViewModel final : GenericViewModel {
    std::string SkinId;

    static void Fields(auto&& f) {
        f(Extends<HangarControlViewModel, GenericViewModel>);
        f(Member<&HangarControlViewModel::SkinId>);
    }
};

}  // namespace Vornholt::UI
