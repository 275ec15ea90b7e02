#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "game/client/control/touch_input_controller.h"
#include "game/client/control/track_unit_controller.h"

namespace Vornholt::Game::Client {

namespace {

/// With the advanced camera, two fingers drag the ground below the camera. When they let go, the camera returns to the
/// unit that it tracks. It stands on the surface that catches the pointers.
class TwoFingerSwipeController final : public Component, public Engine::DragHandler, public Engine::EndDragHandler {
public:
    Ref<CameraTarget> mainCameraTarget;
    Ref<TrackUnitController> trackUnitController;
    Ref<TouchInputController> touchInputController;

    void OnStart() override {
        if (!mainCameraTarget) FailWithout("mainCameraTarget");
        if (!trackUnitController) FailWithout("TrackUnitController");
        trackUnitController->TrackedUnitChanged.Add(this, &TwoFingerSwipeController::OnTrackedUnitChanged);
        if (!touchInputController) FailWithout("TouchInputController");
    }

    void OnDrag(Engine::PointerEvent& event) override {
        const auto& touches = touchInputController->Touches();
        if (!CachedPrefs::Controls::AdvancedCameraEnabled() || !touchInputController->IsTwoFingerTouch() ||
            touches.empty() || touches.front() != &event) {
            return;
        }
        SceneObject& target = *mainCameraTarget->Object();
        if (!grabbedPoint_) {
            grabbedPoint_ = GroundUnder(event);
            trackUnitController->SetEnabled(false);
        }
        const Vector3 moved = target.Position() + *grabbedPoint_ - GroundUnder(event);
        target.SetPosition(trackUnitController->ClampCameraCoordinatesToMap(moved));
    }

    void OnEndDrag(Engine::PointerEvent&) override {
        if (!grabbedPoint_) return;
        LetGo();
        trackUnitController->RetrackCurrent(0);
    }

    static void Fields(auto&& f) {
        f(Member<&TwoFingerSwipeController::mainCameraTarget>);
        f(Member<&TwoFingerSwipeController::trackUnitController>);
        f(Member<&TwoFingerSwipeController::touchInputController>);
    }

private:
    [[noreturn]] static void FailWithout(const std::string& part) {
        throw std::logic_error("TwoFingerSwipeController needs a " + part + " to work with.");
    }

    Vector3 GroundUnder(const Engine::PointerEvent& event) const {
        const Engine::Ray ray = mainCameraTarget->Camera->ScreenRay(event.Position);
        const std::optional<float> distance = ray.Hit(Engine::Plane());
        return distance ? ray.At(*distance) : Vector3();
    }

    void OnTrackedUnitChanged(ClientMapObject* unit, bool) {
        if (!unit) LetGo();  // once switched off, it would never hear the end of the drag
        SetEnabled(unit != nullptr);
    }

    void LetGo() {
        grabbedPoint_.reset();
        trackUnitController->SetEnabled(true);
    }

    std::optional<Vector3> grabbedPoint_;  // on the ground; it stays under the finger
};

static_assert(Engine::Registered<TwoFingerSwipeController>);

}  // namespace

}  // namespace Vornholt::Game::Client
