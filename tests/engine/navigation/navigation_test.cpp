/*
 * Tests the Navigation calls against a live scene. The fixture builds ground and walls from
 * colliders and lays one surface over them. The tests then step the loop so that a tank's obstacle
 * enters and leaves the mesh, or steer a controller along the corners of a path. The last test has
 * no surface at all.
 */
#include "engine/navigation/navigation.h"

#include "engine/core/time.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/navigation/navigation_surface.h"
#include "engine/physics/scenery.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

/// A field of 100 by 100 m around the origin, its ground at height 0, with a wall in the middle.
class NavigationTest : public TestWorld {
protected:
    NavigationTest() {
        PutBox({0, -10, 0}, {100, 20, 100});
        PutBox({0, 1, 0}, {40, 2, 2}, Layers::EnvironmentTransparent);
        // Spans the whole field, yet a ray crosses it below: scenery of this layer is not part of
        // the mesh.
        PutBox({0, 1, -30}, {100, 2, 2}, Layers::Hideout);
        SceneObject::Create("Ground")->AddComponent<NavigationSurface>()->Size = {100, 30, 100};
    }
    static constexpr int all = -1;
    std::vector<Vector3> corners_;
};

}  // namespace

TEST_F(NavigationTest, SeesTheSolidSceneryOfTheScene) {
    ASSERT_EQ(Navigation::AreaMask("default"), all);
    const auto spot = Navigation::Sample({0, 0.2f, -20}, 0, all);
    ASSERT_TRUE(spot);
    EXPECT_NEAR(spot->Y, 0, 1e-3f);
    EXPECT_TRUE(Navigation::Raycast({0, 0, -20}, {0, 0, 20}, all).Stopped);
    EXPECT_FALSE(Navigation::Raycast({0, 0, -20}, {0, 0, -40}, all).Stopped);
    EXPECT_FALSE(Navigation::Sample({0, 0, -20}, 0, Navigation::AreaMask("water")));
}

TEST_F(NavigationTest, ATankStandsOnTheMeshUnderItsOwnObstacle) {
    CharacterController* tank = PutTank({0, 0, 10});
    auto* obstacle = tank->Object()->AddComponent<NavigationObstacle>();
    obstacle->Radius = 1.6f;
    obstacle->Height = 3.2f;
    obstacle->Center = {0, 1.6f, 0};
    const auto isAvoided = [&] {
        EXPECT_TRUE(Navigation::Sample(tank->Object()->Position(), 0, all));
        EXPECT_TRUE(Navigation::Path({-20, 0, 10}, {20, 0, 10}, all, corners_));
        return corners_.size() > 2;
    };
    // A tank must rest a while before it is avoided: not yet after 15 steps, but after 25. A shift
    // of 5 cm keeps its place in the mesh, 20 cm takes it out until it has rested again.
    Step(15);
    EXPECT_FALSE(isAvoided());
    Step(10);
    EXPECT_TRUE(isAvoided());
    tank->Object()->SetPosition({0, 0, 10.05f});
    Step(2);
    EXPECT_TRUE(isAvoided());
    tank->Object()->SetPosition({0, 0, 10.2f});
    Step(10);
    EXPECT_FALSE(isAvoided());
    Step(20);
    EXPECT_TRUE(isAvoided());
    tank->Object()->SetActive(false);
    Step(10);
    EXPECT_FALSE(isAvoided());
}

TEST_F(NavigationTest, AControllerDrivesRoundTheWallAlongAPath) {
    CharacterController* tank = PutTank({2, 0, -20});
    ASSERT_TRUE(Navigation::Path(tank->Object()->Position(), {2, 0, 20}, all, corners_));
    ASSERT_GT(corners_.size(), 2u);
    // Corner 0 is the start itself. Round the wall's end it is about 58 m, some 230 ticks of 0.25
    // m, so 1000 ticks leave ample room and still end the loop if the tank is stuck.
    size_t next = 1;
    for (int tick = 0; tick < 1000 && next < corners_.size(); ++tick) {
        const Vector3 way = (corners_[next] - tank->Object()->Position()).Flat();
        // Goes no further than the corner, so it cannot overshoot, and presses down to stay on the
        // ground.
        tank->Move(way.Normalized() * std::min(way.Magnitude(), 0.25f) + Vector3(0, -0.3f, 0));
        if (way.Magnitude() < 0.3f) ++next;
        Step();
    }
    EXPECT_LT(Distance(tank->Object()->Position(), {2, 0, 20}), 0.5f);
}

TEST_F(NavigationTest, NumbersThatAreNotFiniteFindNothing) {
    const Vector3 nowhere{NAN, 0, 0};
    EXPECT_FALSE(Navigation::Sample(nowhere, 1, all));
    EXPECT_FALSE(Navigation::Sample({}, INFINITY, all));
    EXPECT_TRUE(Navigation::Raycast({0, 0, 10}, nowhere, all).Stopped);
    EXPECT_FALSE(Navigation::Path({0, 0, 10}, nowhere, all, corners_));
}

TEST(NavigationWithoutMapTest, FindsNothing) {
    std::vector<Vector3> corners;
    EXPECT_FALSE(Navigation::Sample({}, 1, -1));
    // Without a surface a ray counts as stopped, which a caller cannot mistake for a free way.
    EXPECT_TRUE(Navigation::Raycast({}, {1, 0, 0}, -1).Stopped);
    EXPECT_FALSE(Navigation::Path({}, {1, 0, 0}, -1, corners));
}

}  // namespace Engine
