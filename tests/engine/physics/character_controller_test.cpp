/*
 * Drives tanks over flat ground, hills, steps, walls and against other tanks and compares where
 * they end up. Move acts at once, so the tests call it in a row without stepping the loop, often
 * through Drive, which adds one tick's fall to each way. Expected positions follow from the tank's
 * radius of 1.6 m and from pace times the number of ticks. Many are compared exactly, since a
 * controller at rest must not creep.
 */
#include "engine/physics/character_controller.h"

#include <cstring>

#include "engine/physics/rigid_body.h"
#include "engine/physics/scenery.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

constexpr float pace = 0.25f;  // 8 m/s at 32 ticks per second
const Vector3 fall = Physics::Gravity * 0.03125f;
const Vector3 forcedFall = Physics::Gravity;  // what a forced move adds in one tick

class ControllerTest : public TestWorld {
protected:
    static Vector3 Drive(CharacterController* tank, const Vector3& way, int ticks) {
        for (int i = 0; i < ticks; ++i) tank->Move(way + fall);
        return tank->Object()->Position();
    }
    static BoxCollider* PutGround() { return PutBox({0, -0.5f, 0}, {500, 1, 500}); }
};

// Rises by at most 4 / 15, about 15 degrees, far below the slope a tank can climb.
float Hills(float x, float z) { return 4 * std::sin(x / 20) * std::cos(z / 15); }

}  // namespace

TEST_F(ControllerTest, StandsOnAnyGroundAsLongAsYouLike) {
    const std::pair<const char*, std::function<void()>> grounds[] = {
        {"box", [] { PutGround(); }},
        {"tiles",
         [] {
             // Tiles 20 m wide meet edge to edge, so the tank crosses seams that must not catch
             // it.
             for (int i = -10; i <= 10; ++i) PutBox({i * 20.f, -0.5f, 0}, {20, 1, 500});
         }},
        {"plane", [] { PutMesh(MakeTerrain(500, 1, [](float, float) { return 0.f; })); }},
        {"terrain", [] { PutMesh(MakeTerrain(500, 100, [](float, float) { return 0.f; })); }},
    };
    for (const auto& [name, put] : grounds) {
        SCOPED_TRACE(name);
        put();
        CharacterController* tank = PutTank({-3.3f, 0.5f, 7.7f});
        Drive(tank, {}, 5);
        for (int tick = 0; tick < 10000; ++tick) {
            // Turns back every 400 ticks. Two ticks out of three move along X, so one leg covers
            // about 267 * 0.25 = 67 m and the tank stays on each of the grounds.
            const float direction = tick / 400 % 2 ? -pace : pace;
            const Vector3 before = tank->Object()->Position(), way{tick % 3 ? direction : 0, 0, direction / 3};
            // A push 32 times as strong may neither sink the tank nor shift it sideways.
            tank->Move(way + (tick % 2 ? forcedFall : fall));
            const Vector3& after = tank->Object()->Position();
            ASSERT_NEAR(after.Y, 0, 1e-4f) << tick;
            ASSERT_LT(Distance(after.Flat(), before.Flat() + way), 1e-4f) << tick;
        }
        Loop::Reset();
    }
}

TEST_F(ControllerTest, NeitherSinksNorSlidesOnASlope) {
    PutMesh(MakeTerrain(200, 100, Hills));
    for (const Vector3& place : {Vector3(3, 9, 5), Vector3(-40, 9, 11), Vector3(31, 9, -24)}) {
        CharacterController* tank = PutTank(place);
        Drive(tank, {}, 60);
        const Vector3 rest = tank->Object()->Position();
        EXPECT_NEAR(rest.Y, Hills(rest.X, rest.Z), 0.1f);
        for (int i = 0; i < 10000; ++i) tank->Move(forcedFall);
        // Exactly equal: the smallest creep per move would add up over 10000 of them.
        EXPECT_EQ(tank->Object()->Position(), rest);
        EXPECT_EQ(rest.Flat(), place.Flat());
    }
}

TEST_F(ControllerTest, DrivesOverHillsAtItsPace) {
    PutMesh(MakeTerrain(500, 250, Hills));
    CharacterController* tank = PutTank({-200, 5, -150});
    Drive(tank, {}, 60);
    for (int tick = 0; tick < 1500; ++tick) {
        const Vector3 before = tank->Object()->Position(), way{pace, 0, 0.2f};
        const Vector3 after = Drive(tank, way, 1);
        ASSERT_LT(Distance(after.Flat(), before.Flat() + way), 1e-3f) << tick;
        ASSERT_NEAR(after.Y, Hills(after.X, after.Z), 0.15f) << tick;
    }
}

TEST_F(ControllerTest, ClimbsStepsAndSlopesUpToItsLimits) {
    PutGround();
    const struct {
        float Step, Slope;
        bool Climbs;
    } cases[] = {{0.1f, 0, true}, {0.3f, 0, true}, {0.31f, 0, false}, {0.6f, 0, false}, {2, 0, false},
                 {10, 10, true},  {10, 44, true},  {10, 46, false},   {10, 70, false}};
    for (const auto& [step, slope, climbs] : cases) {
        SCOPED_TRACE(testing::Message() << step << " m, " << slope << " degrees");
        const auto turn = Quaternion::AngleAxis(slope, Vector3::Forward);
        // For a step the box is centred at height 0 and twice as high, so its top lies at the
        // step's height and its face at X 0. For a slope it is a plate 0.5 m thick, tilted and
        // sunk into the ground, and the Step column does not shape it.
        const Vector3 size{40, slope > 0 ? 0.5f : step * 2, 10}, center{slope > 0 ? 10.f : 20.f, 0, 0};
        BoxCollider* obstacle = PutBox(center, size, Layers::EnvironmentOpaque, turn);
        CharacterController* tank = PutTank({-10, 0, 0});
        const Vector3 end = Drive(tank, {pace, 0, 0}, 110);
        if (climbs) {
            // 110 ticks of 0.25 m lead from -10 to 17.5, so climbing must not cost any pace.
            EXPECT_NEAR(end.X, 17.5f, 1e-3f);
            EXPECT_GT(end.Y, 0.05f);
        } else {
            EXPECT_LT(end.X, 10);
            EXPECT_NEAR(end.Y, 0, 1e-4f);
        }
        for (Collider* collider : {static_cast<Collider*>(obstacle), static_cast<Collider*>(tank)}) {
            DestroyNow(collider->Object());
        }
    }
}

TEST_F(ControllerTest, ClimbsStairs) {
    PutGround();
    // Box i begins at X i * 0.5 and its top is at i * 0.3, which makes treads of 0.5 m and risers
    // of exactly the 0.3 m that can be climbed. The last one tops out at 3 m.
    for (int i = 1; i <= 10; ++i) PutBox({10 + i * 0.5f, i * 0.15f, 0}, {20, i * 0.3f, 10});
    CharacterController* tank = PutTank({-10, 0, 0});
    EXPECT_EQ(Drive(tank, {pace, 0, 0}, 80), Vector3(10, 3, 0));
    EXPECT_EQ(Drive(tank, {-pace, 0, 0}, 80), Vector3(-10, 0, 0));
}

TEST_F(ControllerTest, SlidesAlongWallsAndStopsInCorners) {
    PutGround();
    PutBox({10, 2, 0}, {1, 4, 60});
    PutBox({0, 2, 20}, {60, 4, 1});
    CharacterController* tank = PutTank({0, 0, 0});
    // The wall's face is at 9.5, so the tank stops at 9.5 - 1.6 = 7.9 while Z still gains 100 *
    // 0.1 = 10.
    EXPECT_LT(Distance(Drive(tank, {pace, 0, 0.1f}, 100), {7.9f, 0, 10}), 0.01f);
    const Vector3 corner = Drive(tank, {pace, 0, 0.1f}, 200);
    EXPECT_LT(Distance(corner, {7.9f, 0, 17.9f}), 0.01f);
    EXPECT_EQ(Drive(tank, {pace, 0, pace}, 1000), corner) << "it does not tremble there";
    EXPECT_LT(Distance(Drive(tank, {-pace, 0, 0}, 20), corner - Vector3(5, 0, 0)), 0.01f) << "and gets out again";
}

TEST_F(ControllerTest, FitsThroughGapsOfItsWidthOnly) {
    PutGround();
    for (const auto& [width, fits] : {std::pair(3.1f, false), std::pair(3.21f, true)}) {
        // The inner faces lie at half the width on each side. A tank is 3.2 m wide, so 3.21 m
        // leaves 5 mm a side.
        BoxCollider* walls[]{PutBox({0, 2, width / 2 + 5}, {20, 4, 10}), PutBox({0, 2, -width / 2 - 5}, {20, 4, 10})};
        for (const float aside : {0.f, 0.3f, -0.9f}) {
            CharacterController* tank = PutTank({-20, 0, aside});
            const float end = Drive(tank, {pace, 0, 0.01f}, 300).X;
            EXPECT_TRUE(fits ? end > 40 : end < -10) << width << " m, " << aside << " m aside: " << end;
            DestroyNow(tank->Object());
        }
        for (BoxCollider* wall : walls) DestroyNow(wall->Object());
    }
}

TEST_F(ControllerTest, NoSpeedLeadsThroughAThinWallOrTheGround) {
    PutMesh(MakeTerrain(500, 10, [](float, float) { return 0.f; }));
    PutBox({10, 2, 0}, {0.001f, 4, 100});
    CharacterController* tank = PutTank({0, 50, 0});
    // The straight line of this one move passes ground level at X 5, after 50 m of fall. What is
    // left leads along the ground and ends at the wall, at 10 - 1.6 = 8.4.
    tank->Move({100, -1000, 0});
    EXPECT_LT(Distance(tank->Object()->Position(), {8.4f, 0, 0}), 0.01f);
}

TEST_F(ControllerTest, MovesFollowTheTableOfLayers) {
    using namespace Layers;
    const std::pair<int, int> touching[] = {
        {Unit, Unit},
        {Unit, EnvironmentOpaque},
        {Unit, EnvironmentTransparent},
        {Unit, SkillTrigger},
        {Unit, CaptureArea},
        {GhostUnit, EnvironmentOpaque},
        {GhostUnit, EnvironmentTransparent},
        {GhostUnit, SkillTrigger},
        {GhostUnit, CaptureArea},
        {ClientUnit, ClientUnit},
        {ClientUnit, EnvironmentOpaque},
        {ClientUnit, EnvironmentTransparent},
        {ClientGhostUnit, EnvironmentOpaque},
        {ClientGhostUnit, EnvironmentTransparent},
    };
    const auto touch = [&](int a, int b) {
        return std::any_of(std::begin(touching), std::end(touching),
                           [&](const auto& pair) { return pair == std::pair(a, b) || pair == std::pair(b, a); });
    };
    BoxCollider* wall = PutBox({4, 0, 0}, {1, 4, 4});
    // There is no ground here, so the wall is all that can stop it: at 3.5 - 1.6 = 1.9 when the
    // layers touch, otherwise it gets to 10.
    CharacterController* tank = PutTank({0, -1.6f, 0});
    for (int moving = 0; moving < 32; ++moving) {
        for (int standing = 0; standing < 32; ++standing) {
            wall->Object()->SetLayer(standing);
            tank->Object()->SetLayer(moving);
            tank->Object()->SetPosition({0, -1.6f, 0});
            tank->Move({10, 0, 0});
            EXPECT_EQ(tank->Object()->Position().X < 5, touch(moving, standing)) << moving << " and " << standing;
        }
    }
}

TEST_F(ControllerTest, TanksBlockEachOtherAndGhostsPass) {
    PutGround();
    PutBox({30, 2, 0}, {1, 4, 20});
    CharacterController* tank = PutTank({0, 0, 0});
    CharacterController* other = PutTank({10, 0, 0});
    // Two radii keep the centres 3.2 m apart: 10 - 3.2 = 6.8.
    EXPECT_NEAR(Drive(tank, {pace, 0, 0}, 100).X, 6.8f, 0.01f);
    EXPECT_EQ(other->Object()->Position(), Vector3(10, 0, 0));
    tank->Object()->SetLayer(Layers::GhostUnit);
    EXPECT_NEAR(Drive(tank, {pace, 0, 0}, 200).X, 27.9f, 0.01f) << "but walls still stop it";
}

TEST_F(ControllerTest, LeavesAnOverlapButNeverDeepensIt) {
    PutGround();
    PutTank({0, 0, 0});
    CharacterController* tank = PutTank({1, 0, 0});
    // The centres are 1 m apart, less than 3.2, so a way towards the other is refused in full and
    // one away from it is free.
    EXPECT_EQ(Drive(tank, {-pace, 0, 0}, 10), Vector3(1, 0, 0));
    EXPECT_EQ(Drive(tank, {pace, 0, 0}, 20), Vector3(6, 0, 0));
    tank->Object()->SetPosition({0, 0, 0});
    EXPECT_EQ(Drive(tank, {0, 0, pace}, 20), Vector3(0, 0, 5)) << "from exactly the same spot any way leads out";
}

TEST_F(ControllerTest, StaysPutAmongOthersThatEncloseIt) {
    PutGround();
    CharacterController* tank = PutTank({0, 0, 0});
    std::vector<CharacterController*> others;
    // Neighbours in the ring stand 3.3 m apart, too close to let a tank of 3.2 m through, and the
    // one in the middle has 0.1 m of play.
    for (int i = 0; i < 6; ++i)
        others.push_back(PutTank(Quaternion::AngleAxis(i * 60.f, Vector3::Up) * Vector3(3.3f, 0, 0)));
    for (int i = 0; i < 3600; ++i) {
        const Vector3& position = Drive(tank, Quaternion::AngleAxis(float(i), Vector3::Up) * Vector3(pace, 0, 0), 1);
        ASSERT_LT(position.Magnitude(), 0.25f);
        for (const CharacterController* other : others) {
            ASSERT_GT(Distance(other->Object()->Position(), position), 3.1999f) << i;
        }
    }
    // Takes away the tanks at 0 and 60 degrees, so that 30 degrees leads out between them.
    DestroyNow(others[0]);
    DestroyNow(others[1]);
    EXPECT_GT(Drive(tank, Quaternion::AngleAxis(30, Vector3::Up) * Vector3(pace, 0, 0), 40).Magnitude(), 5);
}

TEST_F(ControllerTest, TriggersAndItsOwnPartsNeverBlock) {
    PutGround();
    PutBox({5, 2, 0}, {2, 4, 10})->SetTrigger(true);
    CharacterController* tank = PutTank({0, 0, 0});
    SceneObject* turret = SceneObject::Create("turret", tank->Object());
    turret->SetLayer(Layers::Unit);
    turret->SetLocalPosition({1, 1, 0});
    // Lies within the tank on a layer that blocks units, so only belonging to the same object lets
    // it pass.
    turret->AddComponent<BoxCollider>();
    tank->Object()->AddComponent<RigidBody>();
    EXPECT_EQ(Drive(tank, {pace, 0, 0}, 80), Vector3(20, 0, 0));
}

TEST_F(ControllerTest, ComesUpOutOfTheGround) {
    PutMesh(MakeTerrain(100, 20, [](float, float) { return 0.f; }));
    CharacterController* tank = PutTank({0, -1, 0});
    EXPECT_EQ(Drive(tank, {}, 1), Vector3(0, 0, 0));
}

/// Client and server hold the same scenery, but their units came and went in other orders.
TEST_F(ControllerTest, TheSameMovesGiveTheSameBitsOnBothSides) {
    PutMesh(MakeTerrain(120, 40, Hills));
    for (int i = 0; i < 30; ++i) {
        const Vector3 place{float(i * 37 % 100) - 50, 0, float(i * 61 % 100) - 50};
        PutBox(place, {4, 12, 3}, Layers::EnvironmentOpaque, Quaternion::AngleAxis(i * 17.f, Vector3::Up));
    }
    std::vector<CharacterController*> servers, clients;
    const auto place = [](int i) { return Vector3(float(i % 5) * 9 - 20, 12, float(i / 5) * 9 - 20); };
    for (int i = 0; i < 20; ++i) servers.push_back(PutTank(place(i), Layers::Unit));
    // Built from the last to the first but kept in the order of places, so that clients[i] starts
    // where servers[i] does. The two layers do not touch, and so both can stand on one spot.
    for (int i = 19; i >= 0; --i) clients.insert(clients.begin(), PutTank(place(i), Layers::ClientUnit));
    DestroyNow(PutTank({0, 0, 0}, Layers::ClientUnit)->Object());

    for (int tick = 0; tick < 2000; ++tick) {
        for (int i = 0; i < 20; ++i) {
            const float turn = float(i * 40 + tick / 50 * 77);
            const Vector3 way = Quaternion::AngleAxis(turn, Vector3::Up) * Vector3(pace, 0, 0) + fall;
            servers[i]->Move(way);
            clients[i]->Move(way);
            const Vector3 &server = servers[i]->Object()->Position(), &client = clients[i]->Object()->Position();
            // Compares bytes, which also tells 0 from -0, where == would not.
            ASSERT_EQ(std::memcmp(&server, &client, sizeof server), 0) << "tank " << i << " in tick " << tick;
        }
    }
}

TEST_F(ControllerTest, DoesNotClimbOntoATankThatItWasPutInto) {
    PutGround();
    PutTank({});
    // Falls for 64 ticks inside the other tank and must stay near the ground rather than settle on
    // top of it.
    EXPECT_LT(Drive(PutTank({0, 0.05f, 0}), {}, 64).Y, 0.1f);
}

}  // namespace Engine
