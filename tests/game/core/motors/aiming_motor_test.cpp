#include "game/core/motors/aiming_motor.h"

#include "engine/test_world.h"
#include "game/core/motors/animation_overwriter.h"
#include "game/core/motors/driving_ground.h"

namespace Vornholt::Game::Core {

using Common::TargetingSystem;

namespace {

struct Gunner final : IUnitTargetingController {
    int Finished = 0, Failed = 0;

    void OnTargetingMotorAcquired(UnitTargetingMotor&) override {}
    void OnTargetingMotorLost(UnitTargetingMotor&) override {}
    void OnTargetingMotorTargetingFailed(UnitTargetingMotor&) override { ++Failed; }
    void OnTargetingMotorTargetingFinished(UnitTargetingMotor&) override { ++Finished; }
};

class AimingMotorTest : public Engine::TestWorld {
protected:
    AimingMotorTest() {
        motor.TryToActivateController(gunner, true);
        none.TryToActivateController(gunner, true);
        unit->Now.TraverseSpeedDPS = unit->Now.TurnSpeed = 90;
    }

    ArenaMatch match;
    Gunner gunner;
    std::shared_ptr<ArenaUnit> unit = PutUnit(match, {}), target = PutUnit(match, {20, 0, 0});
    TankTurretMotor& motor = static_cast<TankTurretMotor&>(unit->Motor(TargetingSystem::Main));
    TankNoneMotor& none = static_cast<TankNoneMotor&>(unit->Motor(TargetingSystem::None));
};

TEST_F(AimingMotorTest, TurnsToItsTargetAndBackToTheFront) {
    motor.SetTargetUnit(*target);
    motor.Simulate(1, 0.5f);
    EXPECT_NEAR(motor.Rotation(), 45, 1e-3f);
    EXPECT_EQ(gunner.Finished, 0);
    motor.Simulate(2, 0.6f);
    motor.Simulate(3, 0.1f);
    EXPECT_NEAR(motor.Rotation(), 90, 1e-3f);
    EXPECT_EQ(gunner.Finished, 2) << "in every tick on target";
    EXPECT_FALSE(motor.Finished());

    motor.SetTargetNone();
    motor.Simulate(4, 0.9f);
    EXPECT_NEAR(motor.Rotation(), 9, 1e-3f);
    motor.SetTargetDirection(Quaternion::Euler(0, 350, 0) * Vector3::Forward);
    motor.Simulate(5, 1);
    motor.SetTargetNone();
    motor.Simulate(6, 0.05f);
    EXPECT_NEAR(motor.Rotation(), 354.5f, 1e-3f) << "the short way";
}

TEST_F(AimingMotorTest, FiresOnlyWithinRange) {
    const struct {
        std::optional<float> range;
        float attackRange, radius;
        bool fires;
    } cases[] = {{{}, 10, 2, false}, {{}, 18, 2, true}, {19.f, 50, 2, false}, {20.f, 0, 0, true}};
    for (const auto& c : cases) {
        unit->Now.AttackRange = c.attackRange;
        target->Now.AttackableRadius = c.radius;
        for (UnitTargetingMotor* each : {(UnitTargetingMotor*)&motor, (UnitTargetingMotor*)&none}) {
            gunner.Finished = 0;
            each->SetTargetUnit(*target, {}, c.range, {}, true);
            each->SimulateNextTick(1);
            EXPECT_EQ(gunner.Finished, c.fires) << c.attackRange;
        }
    }
}

TEST_F(AimingMotorTest, GivesUpATargetThatIsLost) {
    const auto isLost = [&](auto&& happens) {
        target->Now = unit->Now = {};
        motor.SetTargetUnit(*target);
        motor.Simulate(1, 0.01f);
        EXPECT_FALSE(motor.Finished());
        happens();
        gunner.Failed = 0;
        motor.Simulate(2, 0.01f);
        return motor.Finished() && gunner.Failed == 1;
    };
    EXPECT_TRUE(isLost([&] { target->Now.IsVisible = false; }));
    EXPECT_TRUE(isLost([&] { target->Now.IsDead = true; }));
    EXPECT_TRUE(isLost([&] { unit->Now.IsDead = true; }));
}

TEST_F(AimingMotorTest, StopsASecondAfterItsControllerHasGone) {
    for (UnitTargetingMotor* each : {(UnitTargetingMotor*)&motor, (UnitTargetingMotor*)&none}) {
        each->SetTargetDirection(Vector3::Right);
        each->RemoveController(gunner);
        const uint32_t start = match.CurrentTick();
        while (!each->Finished()) match.Step();
        EXPECT_EQ(match.CurrentTick(), start + 32);

        each->TryToActivateController(gunner, true);
        each->RemoveController(gunner);
        each->SetTargetDirection(Vector3::Right);
        for (int i = 0; i < 40; ++i) match.Step();
        EXPECT_FALSE(each->Finished()) << "a new command ends the deadline";
    }
}

TEST_F(AimingMotorTest, WithoutTurretTheHullMustFaceTheTarget) {
    none.SetTargetPoint({10, 0, 0});
    none.Simulate(1, 0.1f);
    EXPECT_EQ(gunner.Finished, 0);
    unit->SetRotation(Quaternion::Euler(0, 82, 0));
    none.Simulate(1, 0.1f);
    EXPECT_EQ(gunner.Finished, 1) << "within one tick's turn";
}

TEST_F(AimingMotorTest, MeasuresTurnsTheShortWay) {
    const float cases[][3] = {{10, 350, 20}, {350, 10, -20}, {180, 0, 180}, {0, 180, 180}};
    for (const auto& [to, from, delta] : cases) EXPECT_EQ(AimingMotor::GetDeltaYRotation(to, from), delta);
}

TEST_F(AimingMotorTest, KeepsTheTurretWhereAnimationsMoveItsBone) {
    SceneObject& turret = *unit->UnitObject()->Children()[0];
    auto* overwriter = unit->UnitObject()->AddComponent<AnimationOverwriter>();
    overwriter->overrideTransform = &turret;
    overwriter->Type = AnimationOverwriter::OverwriteType::YLocalRotation;
    unit->UnitObject()->GetComponent<TankTurretMotorSpecificationLink>()->TurretAnimationOverwrite = overwriter;
    unit->SetUpMotors(*unit->UnitObject(), match);
    auto& motor = static_cast<TankTurretMotor&>(unit->Motor(TargetingSystem::Main));
    motor.SetTargetUnit(*target);
    motor.Simulate(1, 1);

    turret.SetLocalRotation(Quaternion::Euler(10, 0, 5));  // the animation's work
    Step();
    const Vector3 angles = turret.LocalRotation().EulerAngles();
    EXPECT_NEAR(angles.X, 10, 1e-3f);
    EXPECT_NEAR(angles.Y, 90, 1e-3f);
    EXPECT_NEAR(angles.Z, 5, 1e-3f);
    motor.Reset();
    Step();
    EXPECT_NEAR(motor.Rotation(), 0, 1e-3f);
}

}  // namespace

}  // namespace Vornholt::Game::Core
