#include "engine/core/engine_log.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/device/window_fixture.h"
#include "engine/input/input.h"
#include "engine/render/quality.h"

namespace Engine {

class ArenaTest : public WindowTest {
protected:
    ArenaTest() {
        Scenes::Load("TestArena");
        Step(2);
    }
    ~ArenaTest() override { Input::ReleaseAll(); }
};

TEST_F(ArenaTest, ShowsTheTankOnItsRoad) {
    for (const int quality : {7, 8}) {
        Quality::SetLevel(quality);
        Step(2);
        const Picture picture = Capture("arena" + std::to_string(quality));
        const Color muzzle = ColorAt(picture, {0.5f, 0.583f}), road = ColorAt(picture, {0.5f, 0.15f});
        EXPECT_GT(muzzle.R, muzzle.B + 0.3f) << "amber paint";
        EXPECT_LT(std::abs(road.R - road.B), 0.12f) << "grey stone";
        EXPECT_LT(Window::DrawCalls(), 60);
    }
}

TEST_F(ArenaTest, DrivesByKeysWithTheCameraBehind) {
    const SceneObject& tank = *SceneObject::Find("Player");
    const SceneObject& camera = *SceneObject::Find("Main Camera");
    const Vector3 start = tank.Position(), view = camera.Position();
    Input::SetKey("W", true);
    Step(64);
    EXPECT_GT(tank.Position().Z, start.Z + 8);
    EXPECT_GT(camera.Position().Z, view.Z + 4);
    EXPECT_NEAR(tank.Position().Y, 0, 0.1f);
}

}  // namespace Engine
