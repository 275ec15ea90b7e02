#include "game/core/motors/hull_motor.h"

#include "engine/navigation/navigation_obstacle.h"
#include "engine/physics/character_controller.h"
#include "engine/test_world.h"
#include "game/core/models/model_components.h"
#include "game/core/motors/driving_ground.h"
#include "game/core/motors/movement_force.h"

namespace Vornholt::Game::Core {

using Common::MovementDirection;
using Common::MovementForceType;
using Common::MovementState;

namespace {

class HullMotorTest : public Engine::TestWorld {
protected:
    HullMotorTest() { PutBox({0, -0.5f, 0}, {400, 1, 400}); }

    template <class Link = TankMovementSpecificationLink>
    HullMotor& Put(const Vector3& position = {}, float yaw = 0) {
        unit = PutUnit<Link>(match, position, yaw);
        return static_cast<HullMotor&>(*unit->MovementMotor());
    }
    /// Without character controller: it moves exactly as it is told.
    template <class Link = TankMovementSpecificationLink>
    HullMotor& PutFree() {
        Put<Link>();
        Settings().UseCharacterController = false;
        unit->SetUpMotors(*unit->UnitObject(), match);
        return static_cast<HullMotor&>(*unit->MovementMotor());
    }
    TankMovementSpecificationLink& Settings() const {
        return *unit->UnitObject()->GetComponent<TankMovementSpecificationLink>();
    }
    void Run(int ticks) {
        for (int i = 0; i < ticks; ++i) match.Step();
    }
    std::shared_ptr<MovementForce> Force(MovementForceType type, uint32_t startTick) {
        auto force = std::make_shared<MovementForce>();
        force->ForceType = type;
        force->StartTick = startTick;
        unit->Now.MovementForce = force;
        return force;
    }

    ArenaMatch match;
    std::shared_ptr<ArenaUnit> unit;
};

TEST_F(HullMotorTest, DrivesToAPointAndStopsThere) {
    HullMotor& motor = Put();
    motor.SetTargetPoint({0, 10, 40});  // height does not count
    Run(40);
    EXPECT_TRUE(motor.IsDriving());
    EXPECT_EQ(motor.State.CurrentVelocity, 12);
    Run(200);
    EXPECT_TRUE(motor.Finished());
    EXPECT_EQ(motor.State.MovementState, MovementState::Idle);
    EXPECT_NEAR(unit->Position().Z, 40, 0.5f);
    EXPECT_NEAR(unit->Position().X, 0, 1e-3f);
}

TEST_F(HullMotorTest, KeepsItsSpeedAtTheCornersOfAWay) {
    HullMotor& motor = Put();
    motor.SetTargetPoint({0, 0, 30});
    motor.CurrentCommand()->Movement->ExactStop = false;
    while (!motor.Finished()) Run(1);
    EXPECT_EQ(motor.State.CurrentVelocity, 12);
    EXPECT_NEAR(unit->Position().Z, 30, 0.9f);
    Run(40);
    EXPECT_EQ(motor.State.MovementState, MovementState::Idle) << "without a new command it rolls to a stop";
    EXPECT_NEAR(unit->Position().Z, 33, 1);
}

TEST_F(HullMotorTest, ReversesToWhatLiesBehind) {
    HullMotor& motor = Put();
    motor.SetTargetDirection(Vector3::Forward);
    Run(40);
    const float turningPoint = unit->Position().Z;
    motor.SetTargetDirection({0.2f, 0, -1});
    Run(5);
    EXPECT_GT(unit->Position().Z, turningPoint) << "it rolls on while it brakes";
    EXPECT_TRUE(motor.IsMovingForward());
    Run(60);
    EXPECT_EQ(motor.State.MovementDirection, MovementDirection::Backward);
    EXPECT_LT(unit->Position().Z, turningPoint);
    EXPECT_GT(unit->Forward().Z, 0.9f) << "it has not turned round";

    motor.SetTargetDirection({0.2f, 0, -1});
    motor.CurrentCommand()->Movement->OnlyForward = true;
    Run(100);
    EXPECT_TRUE(motor.IsMovingForward());
    EXPECT_LT(unit->Forward().Z, -0.9f);
}

TEST_F(HullMotorTest, SlowsDownInTurns) {
    HullMotor& motor = Put();
    motor.SetTargetDirection(Vector3::Forward);
    Run(40);
    motor.SetTargetDirection(Vector3::Right);
    motor.Simulate(1000, 0.02f);
    // The curve keeps 0.3 of the speed for so wide an angle; a step takes half of what is too much.
    EXPECT_NEAR(motor.State.CurrentVelocity, 12 - 0.7f * 12 * 0.5f, 1e-3f);
    EXPECT_NEAR(motor.State.AccelerationState, motor.State.CurrentVelocity / 12, 1e-5f);
    EXPECT_TRUE(motor.IsAccelerating());
}

TEST_F(HullMotorTest, StopsAtWallsAndAtOtherTanksButNotAtGhosts) {
    PutBox({0, 2, 20}, {20, 4, 1});
    HullMotor& motor = Put();
    motor.SetTargetPoint({0, 0, 30});
    Run(100);
    EXPECT_NEAR(unit->Position().Z, 19.5f - 1.6f, 0.01f);

    const auto rival = unit;
    HullMotor& second = Put({0, 0, 5});
    second.SetTargetUnit(*rival);
    Run(100);
    EXPECT_NEAR(Distance(unit->Position(), rival->Position()), 3.2f, 0.01f);
    EXPECT_TRUE(unit->UnitObject()->GetComponent<Engine::NavigationObstacle>()->Enabled());

    unit->Now.IgnoreUnitCollisions = true;
    Run(100);
    EXPECT_LT(Distance(unit->Position(), rival->Position()), 0.6f);
    EXPECT_TRUE(second.IgnoreUnitCollisions());
    EXPECT_FALSE(unit->UnitObject()->GetComponent<Engine::NavigationObstacle>()->Enabled());
}

TEST_F(HullMotorTest, LeavesStandstillBeforeItFinishes) {
    HullMotor& motor = PutFree();
    motor.SetTargetPoint({0, 0, 4}, 5.f);  // already within range
    Run(1);
    EXPECT_FALSE(motor.Finished());
    EXPECT_GT(unit->Position().Z, 0);
    Run(1);
    EXPECT_TRUE(motor.Finished());
}

TEST_F(HullMotorTest, CannotBeMovedWhileAnchored) {
    HullMotor& motor = Put();
    motor.SetTargetDirection(Vector3::Forward);
    Run(10);
    const float speed = motor.State.CurrentVelocity;
    const Vector3 place = unit->Position();
    unit->Now.Anchored = true;
    Force(MovementForceType::Direction, match.CurrentTick())->MovementForceTarget = Vector3::Right * 10;
    Run(5);
    EXPECT_EQ(unit->Position(), place);
    EXPECT_EQ(motor.State.CurrentVelocity, speed) << "it drives on when it gets free";
    motor.SetTargetNone();
    Run(1);
    EXPECT_EQ(motor.State.CurrentVelocity, 0);
}

TEST_F(HullMotorTest, CatchesUpWithAForceOnce) {
    HullMotor& motor = PutFree();
    const auto force = Force(MovementForceType::Direction, 997);
    force->MovementForceTarget = Vector3::Right * 2;
    force->MovementSpeed = 3;
    motor.Simulate(1000, 0.5f);
    const float tick = match.SecondsPerTick();
    EXPECT_NEAR(unit->Position().X, 6 * (3 * tick + 0.5f), 1e-4f);
    motor.Simulate(1001, 0.5f);
    EXPECT_NEAR(unit->Position().X, 6 * (3 * tick + 1), 1e-4f);

    force->CompletionTick = 1002;
    motor.SetTargetDirection(Vector3::Forward);
    motor.Simulate(1002, tick);
    EXPECT_GT(unit->Position().Z, 0) << "it drives again";
}

TEST_F(HullMotorTest, ComesToRestWhereAForceWantsIt) {
    HullMotor& motor = PutFree();
    const auto force = Force(MovementForceType::Position, 998);
    force->MovementForceTarget = Vector3{0, 0, 0.25f};
    force->MovementSpeed = 0.2f / match.SecondsPerTick();
    motor.Simulate(1000, match.SecondsPerTick());
    EXPECT_EQ(unit->Position(), (Vector3{0, 0, 0.25f}));
    EXPECT_EQ(force->CompletionTick, 999u);
}

TEST_F(HullMotorTest, DrivesUntilAForceBegins) {
    HullMotor& motor = PutFree();
    Force(MovementForceType::Direction, 1002)->MovementForceTarget = Vector3::Right;
    unit->Now.MovementForce->MovementSpeed = 1;
    motor.SetTargetDirection(Vector3::Forward);
    motor.Simulate(1000, 0.1f);
    EXPECT_GT(unit->Position().Z, 0);
    EXPECT_EQ(unit->Position().X, 0);
    motor.Simulate(1003, 0.1f);
    EXPECT_NEAR(unit->Position().X, 0.1f, 1e-6f) << "known before it began: nothing to catch up with";
}

TEST_F(HullMotorTest, TurnsByForce) {
    HullMotor& motor = PutFree();
    const auto force = Force(MovementForceType::Rotation, 1000);
    force->MovementForceTargetRotation = Quaternion::Euler(0, 90, 0);
    force->RotationSpeed = 90;
    motor.Simulate(1000, 0.1f);
    EXPECT_NEAR(unit->Rotation().EulerAngles().Y, 8.33f, 0.01f);
}

TEST_F(HullMotorTest, IsPushedAgainstWallsButNotThroughThem) {
    PutBox({10, 2, 0}, {1, 4, 20});
    Put();
    const auto force = Force(MovementForceType::Direction, match.CurrentTick() + 1);
    force->CompletionTick = force->StartTick + 20;
    force->MovementForceTarget = Vector3::Right;
    force->MovementSpeed = 40;
    force->CollidesWithTerrain = true;
    Run(30);
    EXPECT_NEAR(unit->Position().X, 9.5f - 1.6f, 0.01f);
    EXPECT_NEAR(unit->Position().Y, -0.1f, 0.01f);
}

TEST_F(HullMotorTest, DronesClimbAlongTheirNose) {
    HullMotor& drone = PutFree<AtlasDroneMovementSpecificationLink>();
    drone.SetTargetPoint({0, 10, 10});
    EXPECT_FLOAT_EQ(drone.MovementTargetDistance(), 10) << "told on the ground plane";
    Run(200);
    EXPECT_TRUE(drone.Finished());
    EXPECT_LT(Distance(unit->Position(), {0, 10, 10}), 1);

    drone.SetTargetDirection(Vector3::Right);
    Run(5);
    EXPECT_GT(Dot(drone.Velocity().Normalized(), unit->Forward()), 0.999f) << "it flies an arc";
}

TEST_F(HullMotorTest, ADroneThatBacksUpReachesItsTarget) {
    HullMotor& drone = PutFree<AtlasDroneMovementSpecificationLink>();
    drone.SetTargetPoint({0, 0, -10});
    Run(200);
    EXPECT_GT(unit->Forward().Z, 0.9f);
    EXPECT_LT(Distance(unit->Position(), {0, 0, -10}), 1);
}

TEST_F(HullMotorTest, ReplacesWhatAnEarlierMotorLeft) {
    Put();
    unit->SetUpMotors(*unit->UnitObject(), match);
    EXPECT_EQ(unit->UnitObject()->GetComponents<Engine::CharacterController>().size(), 1u);
    Step();  // the end of the frame removes the old ones for good
    EXPECT_EQ(unit->UnitObject()->GetComponents<Engine::CharacterController>().size(), 1u);
    EXPECT_EQ(unit->MovementMotor()->MovementCollider(), unit->UnitObject()->GetComponent<Engine::Collider>());
}

TEST_F(HullMotorTest, StaysUprightWhenSentToItsOwnGun) {
    Put();
    SceneObject* gun = SceneObject::Create("gun", unit->UnitObject());
    gun->SetLocalPosition({0, 2, 1});
    gun->SetLocalRotation(Quaternion::Euler(-30, 40, 0));
    unit->UnitObject()->AddComponent<UnitSkeletonSpecificationLink>()->GunCenterSpawnPoint = gun;
    unit->SetUpMotors(*unit->UnitObject(), match);
    unit->MovementMotor()->SetTargetUnit(*unit, Common::SkeletonPointType::GunCenterSpawnPoint);
    Run(32);
    EXPECT_NEAR(unit->UnitObject()->Up().Y, 1, 1e-4f);
}

}  // namespace

}  // namespace Vornholt::Game::Core
