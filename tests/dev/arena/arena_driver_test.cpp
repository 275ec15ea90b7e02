#include "dev/arena/arena_driver.h"

#include "engine/audio/music_engine.h"
#include "engine/core/scenes.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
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

TEST_F(ArenaDriverTest, StopsAtAnotherTankAndAtTheEdge) {
    Vornholt::Game::Core::ArenaUnit& tank = player->GetComponent<ArenaTank>()->Unit();
    const Vector3 rival = SceneObject::Find("Rival")->Position();
    tank.SetPosition({rival.X, 0, rival.Z - 10});
    Input::SetKey("W", true);
    Step(100);
    EXPECT_NEAR(player->Position().Z, rival.Z - 3.2f, 0.1f);

    tank.SetPosition({0, 0, 35});
    Step(150);
    EXPECT_GT(player->Position().Z, 48);
    EXPECT_LT(player->Position().Z, 54);
}

TEST_F(ArenaDriverTest, ABetterEngineMakesItFaster) {
    const auto ride = [&](const char* key) {
        Input::SetKey(key, true);
        Step(60);
        const Vector3 from = player->Position();
        Step(16);
        Input::SetKey(key, false);
        return Distance(player->Position(), from);
    };
    const float before = ride("D");
    for (int level = 0; level < 4; ++level) player->GetComponent<ArenaDriver>()->Upgrade();
    EXPECT_GT(ride("A"), before * 1.1f);
}

TEST_F(ArenaDriverTest, AShotFlashesAndIsGone) {
    Input::SetKey("F", true);
    Step();
    ASSERT_EQ(Light::All().size(), 2u);
    EXPECT_GT(MusicEngine::Current().Intensity(), 0);
    Step(80);
    EXPECT_EQ(Light::All().size(), 1u);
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
