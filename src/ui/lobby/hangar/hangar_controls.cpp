// The controls that put a hangar into a picture on a screen.

#include <cmath>
#include <numbers>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_event.h"
#include "ui/framework/view.h"
#include "ui/lobby/hangar/hangar.h"

namespace Vornholt::UI {

using Engine::PointerEvent;

/// Owns a hangar, and the texture that its camera draws into.
class HangarPicture : public ViewControl {
public:
    Ref<SceneObject> hangarObjectTemplate;
    Ref<Engine::RawImage> hangarRenderTarget;
    bool enableRotation = true;

    void OnWake() override {
        hangar_ = Instantiate(*hangarObjectTemplate);
        hangarInstance_ = hangar_->GetComponent<Hangar>();
        if (!hangarInstance_) throw std::invalid_argument("Hangar object template must contain a Hangar component.");
        hangarInstance_->hangarCamera->SetEnabled(false);  // without a target it would draw on the screen
    }
    void OnLateFrame() override { FitRenderTarget(); }
    /// The next screen's hangar stands in the same place within this frame.
    void DestroySignal() override {
        ViewControl::DestroySignal();
        RemoveHangar();
    }
    void OnDestroy() override {
        ViewControl::OnDestroy();
        RemoveHangar();
    }

    static void Fields(auto&& f) {
        f(Extends<HangarPicture, ViewControl>);
        f(Member<&HangarPicture::hangarObjectTemplate>);
        f(Member<&HangarPicture::hangarRenderTarget>);
        f(Member<&HangarPicture::enableRotation>);
    }

protected:
    /// One pixel of the texture for each pixel of the screen that the control covers.
    void FitRenderTarget() {
        const Engine::Canvas* canvas = Engine::Canvas::RootOf(*Object());
        const Vector2 size = Engine::Rectangle::Of(*Object()).Size() * (canvas ? canvas->ScaleFactor() : 1);
        const int width = Engine::RoundToInt(size.X), height = Engine::RoundToInt(size.Y);
        if (!hangarInstance_ || width <= 0 || height <= 0) return;
        if (texture_ && texture_->Width() == width && texture_->Height() == height) return;
        // Without file and without pixels: the picture exists only on the device that draws it.
        texture_ = std::make_unique<Engine::Texture>("Hangar", width, height, std::string());
        hangarRenderTarget->SetTexture(texture_.get());
        hangarInstance_->hangarCamera->Target = texture_.get();
        hangarInstance_->hangarCamera->SetEnabled(true);
    }

    Ref<Hangar> hangarInstance_;

private:
    void RemoveHangar() {
        if (hangar_) hangar_->SetActive(false);
        Destroy(hangar_.Get());
    }

    Ref<SceneObject> hangar_;
    std::unique_ptr<Engine::Texture> texture_;
};

/// Shows the tank design or the drone that its bindings name. The view turns by itself, and with the player's finger.
class HangarControl final : public HangarPicture,
                            public Engine::BeginDragHandler,
                            public Engine::DragHandler,
                            public Engine::EndDragHandler {
public:
    Bound<std::string> TankSkinIdBinding, DroneIdBinding;
    /// Metres sideways.
    Bound<int32_t> OffsetBinding;

    void CreateBindings() override {
        FitRenderTarget();
        hangarInstance_->orbitCam->EnableOrbiting = hangarInstance_->orbitCam->AutoOrbit = enableRotation;
        Bind(OffsetBinding, [this](int32_t x) {
            SceneObject& hangar = *hangarInstance_->Object();
            hangar.SetPosition({float(x), hangar.Position().Y, hangar.Position().Z});
        });
        Bind(TankSkinIdBinding, [this](const std::string& id) { hangarInstance_->ShowTank(id); });
        Bind(DroneIdBinding, [this](const std::string& id) { hangarInstance_->ShowDrone(id); });
    }

    void OnBeginDrag(PointerEvent&) override { hangarInstance_->orbitCam->OrbitInput = SmoothOrbitCam::Input::Pointer; }
    void OnDrag(PointerEvent&) override {}
    void OnEndDrag(PointerEvent&) override { hangarInstance_->orbitCam->OrbitInput = SmoothOrbitCam::Input::SpaceBar; }

    static void Fields(auto&& f) {
        f(Extends<HangarControl, HangarPicture>);
        f(Member<&HangarControl::TankSkinIdBinding>);
        f(Member<&HangarControl::DroneIdBinding>);
        f(Member<&HangarControl::OffsetBinding>);
    }
};

/// Shows the design of a `HangarControlViewModel`. A drag moves the camera itself, on a sphere around the focus point.
class OldHangarControl final : public HangarPicture, public Engine::DragHandler {
public:
    float cameraDistance = 15, rotationSpeed = 1;

    void CreateBindings() override {
        FitRenderTarget();
        Bind<std::string>("SkinId", [this](const std::string& id) { hangarInstance_->ShowTank(id); });
    }

    void OnDrag(PointerEvent& event) override {
        if (!enableRotation) return;
        SceneObject& camera = *hangarInstance_->hangarCamera->Object();
        const Vector3 focus = hangarInstance_->FocusPoint();
        const Vector2 step = event.Step * (rotationSpeed * Engine::Time::FrameTime());
        const Vector3 moved = camera.Position() + camera.Right() * step.X + camera.Up() * step.Y - focus;

        // The limits hold for the place on the sphere: applied before, they would let a long drag creep to the pole.
        const float highest = cameraDistance / std::numbers::sqrt2_v<float>;
        const float rise = std::max(1.f, std::min(focus.Y + moved.Normalized().Y * cameraDistance, highest)) - focus.Y;
        const float radius = std::sqrt(std::max(0.f, cameraDistance * cameraDistance - rise * rise));
        const Vector3 offset = Vector3{moved.X, 0, moved.Z}.Normalized() * radius + Vector3::Up * rise;
        camera.SetPlacement(focus + offset, Quaternion::LookRotation(-offset));
    }

    static void Fields(auto&& f) {
        f(Extends<OldHangarControl, HangarPicture>);
        f(Member<&OldHangarControl::cameraDistance>);
        f(Member<&OldHangarControl::rotationSpeed>);
    }
};

namespace {
static_assert(Engine::Registered<HangarControl, OldHangarControl, HangarControlViewModel>);
}

}  // namespace Vornholt::UI
