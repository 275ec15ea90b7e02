/*
 * Pins down the vector, angle and free-spot helpers that motors steer by, along with the collider
 * geometry beneath them. The first fixture strips one MovementTarget step by step to show which of
 * its fields wins. FreeSpotTest adds ground and a navigation surface, then reads the place that a
 * search wrote into spot. The geometry tests at the end compare plain values, or colliders on a
 * turned object, with results worked out by hand.
 */
#include "game/core/motors/movement_helper.h"

#include "engine/navigation/navigation_surface.h"
#include "engine/test_world.h"
#include "game/core/motors/driving_ground.h"
#include "game/core/motors/geometry_util.h"

namespace Vornholt::Game::Core {

namespace {

class MovementHelperTest : public Engine::TestWorld {
protected:
    ArenaMatch match;
    std::shared_ptr<ArenaUnit> unit = PutUnit(match, {0, 0, 0});
};

TEST_F(MovementHelperTest, TakesTheFirstTargetThatThereIs) {
    const Vector3 from{1, 0, 0}, place{5, 3, 0}, direction{0, 0, 5};
    // No skeleton point is known yet, so the unit's own position counts: (1, 2, 2) minus (1, 0,
    // 0), with the height dropped because the last argument is true.
    unit->SetPosition({1, 2, 2});
    MovementTarget target{unit.get(), Common::SkeletonPointType::Turret, place, direction};
    EXPECT_EQ(MovementHelper::GetDirection(from, target, true), (Vector3{0, 0, 2}));

    unit->Skeleton = {{Common::SkeletonPointType::Turret, unit->UnitObject()->Children()[0]}};
    EXPECT_EQ(MovementHelper::GetDirection(from, target, true), (Vector3{0, 3.8f, 2})) << "points keep their height";

    // Without a unit the position is next: (5, 3, 0) minus (1, 0, 0) is (4, 3, 0), which is 4 long
    // on the plane and 5 with its height.
    target.MapObject = nullptr;
    EXPECT_EQ(MovementHelper::GetDistance(from, target, true), 4);
    EXPECT_EQ(MovementHelper::GetDistance(from, target, false), 5);
    // Only the direction is left. It has no end, so the distance is infinite unless the caller
    // passes a limit such as 12; a target with nothing set gives 0 instead.
    target.Position.reset();
    EXPECT_EQ(MovementHelper::GetNormalizedDirection(from, target, true), Vector3::Forward);
    EXPECT_EQ(MovementHelper::GetDistance(from, target, true), INFINITY);
    EXPECT_EQ(MovementHelper::GetNormalizedDirectionAndDistance(from, target, true, 12).Distance, 12);
    EXPECT_EQ(MovementHelper::GetDistance(from, {}, true), 0);
}

TEST(MovementHelper, TurnsThePositiveWayFromForwardToRight) {
    const Vector3 forward = Vector3::Forward, right = Vector3::Right, up = Vector3::Up;
    EXPECT_FLOAT_EQ(MovementHelper::AngleAroundAxis(forward, right, up), 90);
    // Only the part across the axis counts, so the added up * 3 does not change the angle.
    EXPECT_FLOAT_EQ(MovementHelper::AngleAroundAxis(right, forward + up * 3, up), -90);
    // The first vector lies along the axis and has no part across it; the result must still be a
    // number.
    EXPECT_FLOAT_EQ(MovementHelper::AngleAroundAxis(up, right, up), 90);
    EXPECT_NEAR(MovementHelper::GetYRotation(forward, right), 90, 1e-4f);
    EXPECT_NEAR(MovementHelper::GetYRotation(forward, -right), 90, 1e-4f) << "to whichever side";
    EXPECT_EQ(MovementHelper::GetDeltaQuaternion(forward, right) * forward, right);
}

class FreeSpotTest : public MovementHelperTest {
protected:
    FreeSpotTest() {
        // The box is 1 m high with its centre at -0.5, so the ground's surface is at y = 0 and its
        // edges are 30 m from the middle.
        PutBox({0, -0.5f, 0}, {60, 1, 60});
        SceneObject::Create()->AddComponent<Engine::NavigationSurface>()->Size = {60, 10, 60};
        Step();
        unit->SetPosition({0, 0, -10});
        match.Step();  // on its layer
    }

    /// Which candidates it tried, told by what it found.
    bool Find(const Vector3& target, const MovementHelper::FreeSpotSearch& search) {
        return MovementHelper::FindFreeSpot(*unit, target, search, spot);
    }

    Vector3 spot;
};

TEST_F(FreeSpotTest, TakesTheNearestSpotThatIsFree) {
    EXPECT_TRUE(Find({0, 1, 10}, {.SearchRadius = 6, .SpotRadius = 2}));
    EXPECT_EQ(spot, (Vector3{0, 1, 10})) << "with the height that was asked for";

    const auto rival = PutUnit(match, {0, 0, 10});
    match.Step();
    // The rival stands on the target itself. The spot found is 4 m away, twice SpotRadius, on the
    // side of the searching unit at z = -10.
    EXPECT_TRUE(Find({0, 0, 10}, {.SearchRadius = 6, .SpotRadius = 2}));
    EXPECT_NEAR(Distance(spot, {0, 0, 6}), 0, 0.1f) << "the first ring is too narrow, the second begins on our side";
    EXPECT_TRUE(Find({0, 0, 10}, {.SearchRadius = 6, .SpotRadius = 2, .IgnoreUnits = true}));
    EXPECT_NEAR(spot.Z, 10, 0.01f);

    EXPECT_TRUE(Find({0, 0, 10}, {.SearchRadius = 0.2f, .SpotRadius = 0.1f}));
    EXPECT_NEAR(spot.Z, 10, 0.01f) << "all are taken: the first one taken";

    EXPECT_TRUE(Find({0, 0, -10}, {.SearchRadius = 1}));
    // The unit stands on the spot it asks for. With a search radius of 0 there is no other
    // candidate, so it must not count itself as an obstacle.
    EXPECT_TRUE(Find({0, 0, -10}, {.SearchRadius = 0, .IgnoreSource = true}));
    EXPECT_EQ(spot.Flat(), (Vector3{0, 0, -10}));
}

TEST_F(FreeSpotTest, FindsNoneBeyondReachAndBesideTheGround) {
    // The target is 20 m from the unit and MaxDistance is 5. A failed search still writes the
    // target into spot, so callers have to go by the return value.
    EXPECT_FALSE(Find({0, 0, 10}, {.MaxDistance = 5, .SearchRadius = 6, .SpotRadius = 2}));
    EXPECT_EQ(spot, (Vector3{0, 0, 10}));
    // The ground ends at x = 30, and a radius of 6 around x = 80 gets no nearer than 74.
    EXPECT_FALSE(Find({80, 0, 0}, {.SearchRadius = 6, .SpotRadius = 2}));
    EXPECT_TRUE(Find({80, 0, 0}, {.SearchRadius = 6, .SpotRadius = 2, .IgnoreTerrain = true}));

    // A unit without motors is a caller's error and throws; it is not reported as "no spot found".
    unit->DropMotors();
    EXPECT_THROW(Find({0, 0, 10}, {.SearchRadius = 6}), std::logic_error);
}

TEST(GeometryUtil, ComparesDirections) {
    EXPECT_TRUE(GeometryUtil::TestArcDeg(Vector3::Forward, Vector3::Right, 90)) << "90 degrees are a little more";
    EXPECT_FALSE(GeometryUtil::TestArcDeg(Vector3::Forward, Vector3::Right, 60));
    EXPECT_TRUE(GeometryUtil::Vector3AlmostEqual({1, 2, 3}, {1, 2, 3}));
    EXPECT_FALSE(GeometryUtil::Vector3AlmostEqual({0, 0, 0}, {0, 1e-6f, 0})) << "stricter than ==";
    EXPECT_FALSE(GeometryUtil::QuaternionAlmostEqual({}, Quaternion::Euler(0, 0.1f, 0)));
    EXPECT_TRUE(GeometryUtil::QuaternionAlmostEqual({}, {}));
}

TEST(GeometryUtil, ShiftsOnTheGroundPlane) {
    // The point is 1 m from the origin on the plane and is moved out to 2 m, losing its height.
    // One that is far enough away comes back untouched, height included, and one straight above
    // the origin has no direction to go and ends up on it.
    EXPECT_EQ(GeometryUtil::ShiftToMinDistance({1, 5, 0}, {}, 2), (Vector3{2, 0, 0}));
    EXPECT_EQ(GeometryUtil::ShiftToMinDistance({3, 5, 0}, {}, 2), (Vector3{3, 5, 0}));
    EXPECT_EQ(GeometryUtil::ShiftToMinDistance({0, 5, 0}, {}, 2), (Vector3{}));
}

class ColliderGeometryTest : public Engine::TestWorld {};

TEST_F(ColliderGeometryTest, ReadsCollidersInTheWorld) {
    SceneObject& object = *SceneObject::Create();
    // The turn by 90 degrees lays the object's Z axis along the world's X axis, so the two sphere
    // centres of a capsule with direction 2 differ in X only.
    object.SetPlacement({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    auto* capsule = object.AddComponent<Engine::CapsuleCollider>();
    capsule->SetHeight(4);
    capsule->SetRadius(1);
    capsule->SetDirection(2);
    const auto [front, back] = GeometryUtil::CapsuleColliderToSpheresWorldSpace(*capsule);
    EXPECT_EQ(front, (Vector3{11.5f, 0, 0}));
    EXPECT_EQ(back, (Vector3{8.5f, 0, 0}));
    capsule->SetDirection(3);
    EXPECT_THROW(GeometryUtil::CapsuleColliderToSpheresWorldSpace(*capsule), std::out_of_range);
    EXPECT_THROW(GeometryUtil::GetColliderRadius(capsule), std::logic_error);
    EXPECT_THROW(GeometryUtil::GetColliderRadius(nullptr), std::logic_error);

    auto* box = object.AddComponent<Engine::BoxCollider>();
    // The long side of 8 also lies along world X, from 6 to 14. So x = 13.9 is inside with y = 1
    // just on the face, while z = 2 is beyond the half width of 1.
    box->SetSize({2, 2, 8});
    EXPECT_TRUE(GeometryUtil::IsInsideBoxCollider({13.9f, 1, 0}, *box)) << "a face counts as inside";
    EXPECT_FALSE(GeometryUtil::IsInsideBoxCollider({10, 0, 2}, *box));
}

}  // namespace

}  // namespace Vornholt::Game::Core
