// The scene "effects": tanks, explosions, light and camera, with a button for each setting.
#include <cmath>

#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/physics/contact.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/ui/text.h"
#include "game/core/visuals/wreck.h"

namespace Vornholt::Dev {

using Engine::Member;

/// How much of the screen the camera fills, and how near it seems.
class TestSceneCameraControllerResizeable final : public Component {
public:
    Ref<Engine::Camera> ControlledCamera;
    Ref<Engine::Text> Info;
    // These are fields of view, so the smaller number looks nearer: 60 is the closest view and 100
    // the widest.
    float MinZoomLevel = 60, MaxZoomLevel = 100;  // degrees
    // Shares of the screen
    float ViewPortWidth = 1, MinViewPortWidth = 0.49f, MaxViewPortWidth = 1;
    // The lower limit lies just below a half, so that the step from 0.75 to 0.5 is allowed and the
    // next one, to 0.25, is not.
    float ViewPortHeight = 1, MinViewPortHeight = 0.49f, MaxViewPortHeight = 1;

    void OnStart() override { UpdateScreenInfo(); }

    // `factor` is an amount to add, not a multiplier, and may be negative. Only the field changes;
    // the camera follows with the next `ChangeViewPort`.
    void SetViewPortWidth(float factor) { Change(ViewPortWidth, factor, MinViewPortWidth, MaxViewPortWidth); }
    void SetViewPortHeight(float factor) { Change(ViewPortHeight, factor, MinViewPortHeight, MaxViewPortHeight); }
    // Hands the current shares to the camera, with the view's origin staying at 0, 0, and
    // refreshes the text even without a camera.
    void ChangeViewPort() {
        if (ControlledCamera) ControlledCamera->Viewport = {0, 0, ViewPortWidth, ViewPortHeight};
        UpdateScreenInfo();
    }
    void RestoreViewPort() {
        // Without a camera nothing changes at all, neither the shares nor the text.
        if (!ControlledCamera) return;
        ViewPortWidth = ViewPortHeight = 1;
        // Restoring also undoes the zoom, back to the nearest view.
        ControlledCamera->FieldOfView = MinZoomLevel;
        ChangeViewPort();
    }
    /// A quarter of the screen less; after the smallest one it is whole again.
    void NextViewPort() {
        // Repeated calls go from 1 to 0.75 and 0.5. The next step would give 0.25, which `Change`
        // refuses, so the view returns to 1.
        constexpr float step = -0.25f;
        const float before = ViewPortWidth;
        SetViewPortWidth(step);
        SetViewPortHeight(step);
        // Comparing floats for equality works here because a refused step leaves the width
        // untouched. The width alone decides, so the limits of width and height should allow the
        // same steps.
        ViewPortWidth == before ? RestoreViewPort() : ChangeViewPort();
    }
    void ZoomIn() {
        // The limit is tested before the step. With the default limits the steps of 5 degrees land
        // on 60 exactly; limits and starting angles that do not fit the step can end slightly
        // beyond it.
        if (ControlledCamera->FieldOfView > MinZoomLevel) ControlledCamera->FieldOfView -= ZoomStep();
    }
    void ZoomOut() {
        if (ControlledCamera->FieldOfView < MaxZoomLevel) ControlledCamera->FieldOfView += ZoomStep();
    }

    static void Fields(auto&& f) {
        using Self = TestSceneCameraControllerResizeable;
        f(Member<&Self::ControlledCamera>);
        f(Member<&Self::Info>);
        f(Member<&Self::MinZoomLevel>);
        f(Member<&Self::MaxZoomLevel>);
        f(Member<&Self::MinViewPortWidth>);
        f(Member<&Self::MaxViewPortWidth>);
        f(Member<&Self::MinViewPortHeight>);
        f(Member<&Self::MaxViewPortHeight>);
    }

private:
    // A step that would cross the limit is dropped whole, not shortened to reach it: 0.5 less 0.25
    // stays 0.5 when the smallest is 0.49. Only the limit in the direction of the step is tested,
    // and a step of zero changes nothing.
    static void Change(float& size, float by, float smallest, float largest) {
        const float changed = size + by;
        if ((by < 0 && changed >= smallest) || (by > 0 && changed <= largest)) size = changed;
    }
    // An eighth of the range, so with 60 and 100 each step is 5 degrees, and eight steps lead from
    // one end to the other.
    float ZoomStep() const { return (MaxZoomLevel - MinZoomLevel) / 8; }
    void UpdateScreenInfo() {
        // The mean of both shares. Rounding happens before halving, so halves can appear: 0.75 and
        // 0.5 give 125 / 2, shown as 62.5.
        const float percent = std::nearbyint(ViewPortWidth * 100 + ViewPortHeight * 100) / 2;
        if (Info) Info->SetContent(Engine::Format("View {0}%", percent));
    }
};

class TestSceneQualityManager final : public Component {
public:
    Ref<Engine::Text> Info;
    // The maximum is itself a valid setting, so the defaults allow six, from 0 to 5.
    int32_t CurrentSetting = 0, MaxSetting = 5;

    void OnWake() override { Engine::Loop::SetTargetFrameRate(60); }
    void OnStart() override { UpdateScreenInfo(); }
    // Counts up and starts over at 0 after the maximum. The engine's level is set only here;
    // `OnStart` merely shows the name of the current setting.
    void ToogleQualityLevel() {
        CurrentSetting = CurrentSetting < MaxSetting ? CurrentSetting + 1 : 0;
        Engine::Quality::SetLevel(CurrentSetting);
        UpdateScreenInfo();
    }

    static void Fields(auto&& f) {
        f(Member<&TestSceneQualityManager::Info>);
        f(Member<&TestSceneQualityManager::CurrentSetting>);
        f(Member<&TestSceneQualityManager::MaxSetting>);
    }

private:
    void UpdateScreenInfo() {
        if (Info) Info->SetContent(std::string(Engine::Quality::Name(CurrentSetting)));
    }
};

class TestSceneExplosionQualitySettings final : public Component {
public:
    Ref<Engine::Text> Info;
    // Counts from 0 to the maximum inclusive. `TestSceneTankManager` uses the number as an index
    // into its explosions.
    int32_t ExplosionQualitySettings = 0, ExplosionQualitySettingsMax = 4;

    void OnStart() override { UpdateScreenInfo(); }
    // Stores the choice without any visible effect but the text; the next `DestroyTestTanks` reads
    // it.
    void ToogleQualitySettings() {
        ExplosionQualitySettings =
            ExplosionQualitySettings < ExplosionQualitySettingsMax ? ExplosionQualitySettings + 1 : 0;
        UpdateScreenInfo();
    }

    static void Fields(auto&& f) {
        f(Member<&TestSceneExplosionQualitySettings::Info>);
        f(Member<&TestSceneExplosionQualitySettings::ExplosionQualitySettings>);
        f(Member<&TestSceneExplosionQualitySettings::ExplosionQualitySettingsMax>);
    }

private:
    void UpdateScreenInfo() {
        // Shown counting from one: setting 0 reads "E1" and setting 4 reads "E5".
        if (Info) Info->SetContent(Engine::Format("E{0}", ExplosionQualitySettings + 1));
    }
};

/// One strong light, or two.
struct TestSceneLightManager final : Component {
    Ref<Engine::Light> PrimaryLight;
    Ref<SceneObject> SecondaryLight;

    void ToogleLightQuality() {
        // The second light's own state serves as the switch, so no separate flag can disagree with
        // it. The primary light is brighter while it shines alone, 1.75 against 1.2.
        const bool hasTwo = SecondaryLight->ActiveSelf();
        PrimaryLight->Intensity = hasTwo ? 1.75f : 1.2f;
        SecondaryLight->SetActive(!hasTwo);
    }

    static void Fields(auto&& f) {
        f(Member<&TestSceneLightManager::PrimaryLight>);
        f(Member<&TestSceneLightManager::SecondaryLight>);
    }
};

/// Blows the tanks up and puts them back.
class TestSceneTankManager final : public Component {
public:
    /// One for each setting of `TestSceneExplosionQualitySettings`.
    std::vector<Ref<SceneObject>> Explosions;
    std::vector<Ref<SceneObject>> TankList;

    // Looked up by name, so the object in the scene must keep this one. If it is missing,
    // `DestroyTestTanks` uses setting 0.
    void OnWake() override { qualitySettings_ = SceneObject::Find("ExplosionQualitySettings"); }

    // The tanks are only hidden, which is what lets `SetTanks` bring the same objects back.
    void DestroyTestTanks() {
        const auto* settings =
            qualitySettings_ ? qualitySettings_->GetComponent<TestSceneExplosionQualitySettings>() : nullptr;
        const auto setting = size_t(settings ? settings->ExplosionQualitySettings : 0);
        // A setting without an explosion of its own falls back to the first: with three in the
        // list, setting 4 takes index 0. A negative setting becomes a huge `size_t` and ends there
        // too. With an empty list the tanks vanish without an explosion.
        const SceneObject* explosion =
            Explosions.empty() ? nullptr : Explosions[setting < Explosions.size() ? setting : 0].Get();
        for (const auto& tank : TankList) {
            // Has to come before the tank is hidden, since a hidden tank is skipped. That is also
            // why a second press does not blow up the same tanks again.
            if (explosion && tank->ActiveSelf()) Explode(*explosion, *tank);
            tank->SetActive(false);
        }
    }
    void SetTanks() {
        for (const auto& tank : TankList) tank->SetActive(true);
    }

    static void Fields(auto&& f) {
        f(Member<&TestSceneTankManager::Explosions>);
        f(Member<&TestSceneTankManager::TankList>);
    }

private:
    static void Explode(const SceneObject& original, const SceneObject& tank) {
        constexpr float seconds = 15;
        // Each tank gets a copy of its own at its place, so the original stays available for the
        // next round.
        SceneObject* explosion = Engine::Instantiate(original, tank.Position(), tank.Rotation());
        // Makes the copy visible even when the original is kept inactive in the scene.
        explosion->SetActive(true);
        if (auto* wreck = explosion->GetComponentInChildren<Game::Core::Wreck>()) wreck->CopyFrom(tank);
        // Removes the copy after the delay, so that repeated explosions do not pile up in the
        // scene.
        Engine::Destroy(explosion, seconds);
    }

    Ref<SceneObject> qualitySettings_;
};

/// Shows some objects while something stands in its trigger.
struct TestSceneSpawnEffects final : Component {
    std::vector<Ref<SceneObject>> TestObjects;

    void OnContact(const Engine::Contact& contact) override {
        for (const auto& object : TestObjects) object->SetActive(contact.Phase != Engine::ContactPhase::Exit);
    }
    // Each object flips by its own state, so a list that is partly shown swaps its halves instead
    // of becoming uniform.
    void ToggleTestObjects() {
        for (const auto& object : TestObjects) object->SetActive(!object->ActiveSelf());
    }

    static void Fields(auto&& f) { f(Member<&TestSceneSpawnEffects::TestObjects>); }
};

struct TestSceneBaseManager final : Component {
    /// Hides it, or shows it again.
    void DisableBase(SceneObject& base) { base.SetActive(!base.ActiveSelf()); }
    static void Fields(auto&&) {}
};

struct TestSceneDynamicUI final : Component {
    Ref<SceneObject> UIExplosionButton;

    void ToogleButton(bool isShown) { UIExplosionButton->SetActive(isShown); }
    static void Fields(auto&& f) { f(Member<&TestSceneDynamicUI::UIExplosionButton>); }
};

/// Goes to the marker `end` in four seconds, and back in the next four.
class TestMove final : public Component {
public:
    Ref<SceneObject> end;

    void OnStart() override {
        // Position and time together are the zero point of the movement; `OnFrame` computes
        // everything from them.
        start_ = Object()->Position();
        startTime_ = Engine::Time::GameTime();
    }
    void OnFrame() override {
        // `way` counts legs of four seconds and `passed` the finished ones. After 6 seconds they
        // are 1.5 and 1: the odd number means the way back, and the share is 1 - 0.5. After 10
        // seconds they are 2.5 and 2, so the object is halfway out again.
        const float way = (Engine::Time::GameTime() - startTime_) / 4, passed = std::floor(way);
        const float share = std::fmod(passed, 2.f) == 1 ? 1 - (way - passed) : way - passed;
        // Computed from the start each time rather than added up, so uneven frames cause no drift.
        // The marker is read each frame, so moving it shifts the path at once.
        Object()->SetPosition(start_ + (end->Position() - start_) * share);
    }

    static void Fields(auto&& f) { f(Member<&TestMove::end>); }

private:
    Vector3 start_;
    // A double, so that the subtraction keeps its precision in a long session; only the short
    // quotient is narrowed to float.
    double startTime_ = 0;
};

namespace {

static_assert(Engine::Registered<TestSceneCameraControllerResizeable, TestSceneQualityManager,
                                 TestSceneExplosionQualitySettings, TestSceneLightManager, TestSceneTankManager,
                                 TestSceneSpawnEffects, TestSceneBaseManager, TestSceneDynamicUI, TestMove>);

using Engine::AnimationOperation;
using CameraController = TestSceneCameraControllerResizeable;

// What the buttons call.
const AnimationOperation operations[] = {
    {"NextViewPort", &CameraController::NextViewPort},
    {"RestoreViewPort", &CameraController::RestoreViewPort},
    {"ZoomIn", &CameraController::ZoomIn},
    {"ZoomOut", &CameraController::ZoomOut},
    {"ToogleQualityLevel", &TestSceneQualityManager::ToogleQualityLevel},
    {"ToogleQualitySettings", &TestSceneExplosionQualitySettings::ToogleQualitySettings},
    {"ToogleLightQuality", &TestSceneLightManager::ToogleLightQuality},
    {"DestroyTestTanks", &TestSceneTankManager::DestroyTestTanks},
    {"SetTanks", &TestSceneTankManager::SetTanks},
    {"ToggleTestObjects", &TestSceneSpawnEffects::ToggleTestObjects},
};

}  // namespace

}  // namespace Vornholt::Dev
