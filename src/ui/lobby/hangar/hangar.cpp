/*
 * Turns an object around a target frame by frame, and puts one model at a time into a hangar.
 * Tanks and drones share one current id and one instance, so showing either replaces the other.
 * Each goes through the id check, the template lookup, and then the swap of the model and the
 * camera's pose. The orbit keeps no angle of its own: it turns whatever placement its object has.
 */
#include "ui/lobby/hangar/hangar.h"

#include <cmath>

#include "engine/core/layers.h"
#include "engine/input/input.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<Hangar, SmoothOrbitCam>);

void MoveToHangarLayer(SceneObject& object) {
    object.SetLayer(Engine::Layers::Hangar);
    for (SceneObject* child : object.Children()) MoveToHangarLayer(*child);
}

}  // namespace

std::optional<float> SmoothOrbitCam::PointerPlace() const {
    if (!EnableOrbiting) return {};
    for (const Engine::Input::Pointer& pointer : Engine::Input::Pointers()) {
        // With the space bar the first pointer counts even if it is not pressed; otherwise the
        // first one held does.
        if (OrbitInput == Input::Pointer ? pointer.Held : Engine::Input::IsHeld("Space"))
            return pointer.Position.X / float(Engine::Screen::Width);
    }
    return {};
}

void SmoothOrbitCam::OnLateFrame() {
    const float seconds = Engine::Time::FrameTime();
    if (seconds <= 0) return;
    const std::optional<float> place = PointerPlace();
    if (place && lastPlace_) {
        // A move of 0.01 screens in 0.02 s gives 0.01 * 300 / 0.02 = 150 degrees per second, hence
        // 3 degrees in this frame.
        speed_ = (*place - *lastPlace_) * DegreesPerScreen / seconds;
    } else {
        // The exponential makes the decay independent of the frame rate: with Damping 3, about 5%
        // of the difference to the resting speed is left after one second.
        speed_ = Engine::Lerp(AutoOrbit ? AutoOrbitSpeed : 0, speed_, std::exp(-Damping * seconds));
    }
    lastPlace_ = place;

    const Quaternion turn = Quaternion::AngleAxis(speed_ * seconds, Vector3::Up);
    const Vector3 centre = Target->Position();
    // Normalizing keeps rounding errors from adding up over many frames.
    Object()->SetPlacement(centre + turn * (Object()->Position() - centre), (turn * Object()->Rotation()).Normalized());
}

Vector3 Hangar::FocusPoint() const { return hangarFocusPoint->Position(); }

// The id is stored before the template lookup, so repeating an id that failed does nothing. An
// empty id leaves the stored one alone.
bool Hangar::IsNew(const std::string& id) { return !id.empty() && std::exchange(currentInstanceId_, id) != id; }

void Hangar::ShowTank(const std::string& skinId) {
    if (!IsNew(skinId)) return;
    const Ref<SceneObject> model = Records().GetTankObjectTemplate(skinId);
    if (!model) throw std::invalid_argument("Failed to access object template for Tank using skinId " + skinId);
    Show(*model, *tankPlaceholder, *tankCameraTransform);
    // The skin goes on the new instance, so it has to follow Show.
    Records().ApplySkin(*hangarContentInstance_, skinId);
}

void Hangar::ShowDrone(const std::string& droneId) {
    if (!IsNew(droneId)) return;
    const Ref<SceneObject> model = Records().GetDroneObjectTemplate(droneId);
    if (!model) throw std::invalid_argument("Failed to access object template for Drone using droneId " + droneId);
    Show(*model, *dronePlaceholder, *droneCameraTransform);
}

void Hangar::Show(const SceneObject& model, SceneObject& placeholder, const SceneObject& cameraPose) {
    Destroy(hangarContentInstance_.Get());
    hangarContentInstance_ = Instantiate(model, &placeholder);
    MoveToHangarLayer(*hangarContentInstance_);
    // A world pose taken as a local one: in a hangar that was moved aside, the model is seen off the middle.
    hangarCamera->Object()->SetLocalPosition(cameraPose.Position());
    hangarCamera->Object()->SetLocalRotation(cameraPose.Rotation());
}

}  // namespace Vornholt::UI
