#include "dev/arena/arena_driver.h"

#include "engine/core/scenes.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/test_world.h"

namespace Dev {

using namespace Engine;

class ArenaDriverTest : public TestWorld {
protected:
    ArenaDriverTest() {
        Scenes::Load("TestArena");
        Step(2);
        player = SceneObject::Find("Player");
    }
    ~ArenaDriverTest() override { Input::ReleaseAll(); }

    static void Point(const Vector3& place, bool held) {
        const Vector3 screen = Camera::Main()->WorldToScreen(place);
        Input::SetPointer(Input::Mouse, {screen.X, screen.Y}, held);
    }

    SceneObject* player = nullptr;
};

TEST_F(ArenaDriverTest, DrivesByKeysAndByTap) {
    Input::SetKey("D", true);
    Step(50);
    EXPECT_GT(player->Position().X, 4);
    Input::SetKey("D", false);
    Step(40);
    const Vector3 rest = player->Position();
    Step(5);
    EXPECT_EQ(player->Position(), rest);

    const Vector3 behindTheWall{-13, 0, -2};
    Point(behindTheWall, true);
    Step();
    Point(behindTheWall, false);
    Step(250);
    EXPECT_LT(Distance(player->Position(), behindTheWall), 1);
}

TEST_F(ArenaDriverTest, AimsAtThePointerAndIsPushedAwayFromIt) {
    Point({8, 0, 8}, false);
    Step(40);
    const SceneObject* muzzle = player->FindDescendant("muzzle");
    EXPECT_GT(Dot(muzzle->Forward(), Vector3{1, 0, 1}.Normalized()), 0.99f);

    Input::SetKey("Space", true);
    Step(20);
    EXPECT_LT(player->Position().X, -3);
    EXPECT_LT(player->Position().Z, -3);
}

TEST_F(ArenaDriverTest, ChangesItsTankOnTheWay) {
    Input::SetKey("W", true);
    Step(20);
    Input::SetKey("2", true);
    Step(20);
    EXPECT_TRUE(player->FindDescendant("plough"));
    EXPECT_EQ(player->Children().size(), 1u);
    const float before = player->Position().Z;
    Step(20);
    EXPECT_GT(player->Position().Z, before + 1);
}

}  // namespace Dev
