/*
 * Checks the rendered hangar at two levels. The fixture tests lay out a picture with
 * `HangarControl` or `OldHangarControl` in it, find the `Hangar` that this brings into the scene
 * and inspect its camera, placeholders and render target, moving time on by single steps. The last
 * test enters the real lobby and looks at the hangar behind the main screen. In both, the hangar
 * is found by its component type, so one left over from earlier would be mistaken for the one
 * under test.
 */
#include "ui/lobby/hangar/hangar.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "game/core/loading/common_context.h"
#include "support/player/lobby_player.h"
#include "ui/framework/layout_world.h"

namespace Vornholt::UI {
namespace {

class HangarControls : public LayoutWorld {
protected:
    // The flag sits in the current CommonContext and not in the fixture. It has to be set before a
    // control is laid out, hence in the constructor.
    HangarControls() { Game::Core::CommonContext::Current().SetAssetBundlesLoaded(true); }

    // `control` is pasted right after the opening bracket, so it begins with the element's name
    // and may go on with attributes, as in "OldHangarControl rotationSpeed='8'". The picture has
    // the id that `#self` refers to, and `size` is width and height in one string.
    Hangar& ShowHangar(const std::string& control, const std::string& size = "800 400",
                       const BindingSource& context = {}) {
        Show("<object name='Picture' id='self'><Rectangle Size='" + size + "'/><RawImage/><" + control +
                 " hangarObjectTemplate='Hangar/Hall' hangarRenderTarget='#self'/></object>",
             context);
        return Engine::Require(SceneObject::FindComponent<Hangar>());
    }
    // Twenty touches make nineteen steps of movement, since frame 0 only puts the finger down: a
    // step of {10, 0} ends at x = 690. Lifting ends the drag, so that the next one starts afresh.
    static void Drag(Vector2 step) {
        for (int frame = 0; frame < 20; ++frame) Touch(Vector2{500, 250} + step * float(frame));
        Lift();
    }
    static std::shared_ptr<HangarControlViewModel> Design(const char* skinId) {
        const auto design = std::make_shared<HangarControlViewModel>();
        design->SkinId = skinId;
        return design;
    }
};

TEST_F(HangarControls, TheTextureFollowsTheSizeAndTheReplacedOneIsReleased) {
    for (const char* control : {"HangarControl", "OldHangarControl"}) {
        const Engine::Camera& camera = *ShowHangar(control, "0 400", Design("")).hangarCamera;
        // With a width of 0 there is nothing to render into, so the camera has to stay off until
        // the picture gets a size.
        EXPECT_FALSE(camera.Target || camera.Enabled()) << control;
        Engine::Rectangle::Of(Named("Picture")).SetSizeDelta({800, 400});
        Step();
        const Ref<Engine::Texture> first = camera.Target;
        EXPECT_EQ(first->Width(), 800);
        EXPECT_TRUE(first->Pixels().empty());
        Engine::Rectangle::Of(Named("Picture")).SetSizeDelta({640, 400});
        Step();
        EXPECT_EQ(camera.Target->Width(), 640);
        // A Ref tests false once its object is destroyed. This is how the test sees that the
        // texture 800 wide was released and not just replaced.
        EXPECT_FALSE(first);
        // The whole layout goes before the second control is shown. Otherwise ShowHangar could
        // find the hangar of the first pass.
        Destroy(Named("Picture").Parent());
        Step(2);
    }
}

TEST_F(HangarControls, ADroneTakesThePlaceOfTheTankAndIsSeenFromNearer) {
    const auto design = Design("Tank002Tier01Design01");
    Hangar& hangar = ShowHangar("HangarControl TankSkinIdBinding='SkinId' enableRotation='false'", "800 400", design);
    const SceneObject& camera = *hangar.hangarCamera->Object();
    const Ref<SceneObject> tank = hangar.tankPlaceholder->Children().at(0);
    // The notice comes without a new SkinId. The tank must then remain the same object, which the
    // Ref taken above proves, and with rotation disabled the drag must leave the camera at its
    // place.
    design->NotifyViewModelChanged();
    Drag({10, 0});
    EXPECT_TRUE(tank);
    EXPECT_LT(Distance(camera.Position(), hangar.tankCameraTransform->Position()), 0.01f);

    hangar.ShowDrone("DroneModel001");
    Step();
    EXPECT_FALSE(tank);
    EXPECT_EQ(hangar.dronePlaceholder->Children().at(0)->Layer(), hangar.Object()->Layer());
    EXPECT_LT(Distance(camera.Position(), hangar.droneCameraTransform->Position()), 0.01f);
    EXPECT_THROW(hangar.ShowDrone("Unknown"), std::invalid_argument);
}

TEST_F(HangarControls, TheOldOneMovesItsCameraOnASphereAboveTheFloor) {
    const Hangar& hangar = ShowHangar("OldHangarControl rotationSpeed='8'", "800 400", Design("Tank002Tier01Design01"));
    EXPECT_EQ(hangar.tankPlaceholder->Children().size(), 1);
    const SceneObject& camera = *hangar.hangarCamera->Object();
    const struct {
        Vector2 Step;
        // The drags follow each other on one camera, so the second starts at the height of 10.6
        // that the first has reached. Both move 2 to the side per frame, which is why X grows each
        // time.
        float Height;
    } drags[] = {{{2, 8}, 10.6f}, {{2, -8}, 1}};
    for (const auto& [step, height] : drags) {
        const float before = camera.Position().X;
        Drag(step);
        EXPECT_GT(camera.Position().X, before);
        EXPECT_NEAR(camera.Position().Y, height, 0.01f);
        // Fifteen units straight ahead lies the focus point. So the camera has kept its distance
        // and still looks at the centre.
        EXPECT_LT(Distance(camera.Position() + camera.Forward() * 15, hangar.FocusPoint()), 0.01f);
    }
}

TEST(Hangar, ThereIsOneAsLargeAsTheScreenAndADragTurnsIt) {
    LobbyPlayer player;
    player.Tap("PlaySoloButton");
    player.WaitFor("Tanks");
    player.Tap("NavigationBackButton");
    player.WaitFor("MainScreen");
    player.Wait(0.1f);
    // Going to the tanks and back has shown the main screen twice, and still there may be only one
    // hangar.
    const auto hangars = SceneObject::FindComponents<Hangar>();
    ASSERT_EQ(hangars.size(), 1);
    const Engine::Camera& camera = *hangars[0]->hangarCamera;
    EXPECT_EQ(camera.Target->Width(), Engine::Screen::Width);
    EXPECT_EQ(camera.Target->Height(), Engine::Screen::Height);

    const Vector3 focus = hangars[0]->FocusPoint();
    const Vector3 seenAt = camera.WorldToViewport(focus);
    const Quaternion before = camera.Object()->Rotation();
    player.Drag("HangarPicture", {300, 0});
    EXPECT_GT(Angle(before, camera.Object()->Rotation()), 30);
    // The camera has turned by more than 30 degrees, yet the focus keeps its horizontal place in
    // the view: it circles the focus and does not merely pan.
    EXPECT_NEAR(camera.WorldToViewport(focus).X, seenAt.X, 0.001f);
    player.Picture("hangar_turned");

    EXPECT_THROW(hangars[0]->ShowTank("Unknown"), std::invalid_argument);
    // A refused id must leave the present tank standing.
    EXPECT_EQ(hangars[0]->tankPlaceholder->Children().size(), 1);
}

}  // namespace
}  // namespace Vornholt::UI
