#include <sstream>

#include "engine/core/text.h"
#include "game/server/motors/i_server_unit_targeting_motor.h"
#include "game/server/objects/battle_fixture.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/motors.h"

namespace Vornholt::Game::Server {

using Common::TargetingSystem;
using Common::TargetingType;
using ToClient::UnitTargetingMotorTarget;

class ServerMotorsTest : public BattleTest {
protected:
    ServerMotorsTest() {
        match.Play();
        tank = &anna.Tank();
        tank->SetPosition(Yard(0));
        match.Step(12);
        anna.Clear();
    }

    /// The x of the point to which the tank is ordered, as `Yard` counts it.
    static float Goal(const auto& command) { return command->TargetPoint.value().X - Yard(0).X; }

    FromClient::UnitTargetingMotorCommand AimAlong(const Vector3& direction) const {
        FromClient::UnitTargetingMotorCommand command;
        command.System = TargetingSystem::Main;
        command.TargetingType = TargetingType::Direction;
        command.TargetDirection = direction;
        return command;
    }

    ServerTank* tank;
};

TEST_F(ServerMotorsTest, CommandsWaitForTheirTicksInTwoSlotsAndAreToldWhenTheyComeFirst) {
    const uint32_t now = match.Service().CurrentTick();
    for (const auto& [goal, delay] : {std::pair(1.f, 6), {2.f, 9}, {3.f, 8}, {4.f, 5}}) {
        auto command = DriveTo(Yard(goal));
        command.StartTick = now + delay;
        anna.Command(command);
    }
    match.Step(6);
    EXPECT_EQ(Goal(tank->MovementMotor()->CurrentCommand()), 4);
    match.Step(3);
    EXPECT_EQ(Goal(tank->MovementMotor()->CurrentCommand()), 3);

    std::vector<float> told;
    for (const auto* command : anna.Received<UnitTargetingMotorTarget>()) {
        told.push_back(Goal(command));
        EXPECT_TRUE(command->IsExternCommand);
    }
    EXPECT_THAT(told, testing::ElementsAre(1, 4, 3));
}

TEST_F(ServerMotorsTest, AFloodOfCommandsIsToldOnceATickWithItsLastOne) {
    for (int tick = 0; tick < 8; ++tick) {
        for (const float goal : {1.f, 2.f, 3.f}) anna.Command(DriveTo(Yard(goal)));
        match.Step();
    }
    match.Step(2);
    const auto told = anna.Received<UnitTargetingMotorTarget>();
    EXPECT_LE(told.size(), 9u);
    EXPECT_EQ(Goal(told.back()), 3);
}

TEST_F(ServerMotorsTest, APlayersTurretTurnsNoFasterThanHisTank) {
    auto command = AimAlong({0, 0, -1});
    command.TraverseSpeed = 1e6f;
    anna.Command(command);
    match.Step(4);
    EXPECT_LT(anna.Last<ToClient::TankTurretMotorSynchronization>().RotationY, 90);
}

TEST_F(ServerMotorsTest, OnlyWhatChangesIsSynchronisedAndAPlayersAimingIsNeverPassedOn) {
    match.Run(1);
    EXPECT_THAT(anna.Received<ToClient::UnitTargetingMotorSynchronization>(), testing::IsEmpty());
    anna.Command(AimAlong({1, 0, 0}));
    match.Run(1.5);
    EXPECT_NEAR(anna.Last<ToClient::TankTurretMotorSynchronization>().RotationY, 90, 0.1);
    EXPECT_THAT(anna.Received<ToClient::TankMovementMotorSynchronization>(), testing::IsEmpty());
    EXPECT_THAT(anna.Received<UnitTargetingMotorTarget>(), testing::IsEmpty());
}

TEST_F(ServerMotorsTest, ACommandWaitsWhileASkillHasLockedTheMotor) {
    struct Skill final : Core::IUnitTargetingController {
        void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override { motor.LockActiveController(true); }
        void OnTargetingMotorLost(Core::UnitTargetingMotor&) override {}
        void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor&) override {}
        void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor&) override {}
    } skill;
    tank->MovementMotor()->TryToActivateController(skill, true);
    anna.Command(DriveTo(Yard(-10)));
    anna.Command(DriveTo(Yard(10)));
    match.Run(1);
    EXPECT_FALSE(tank->MovementMotor()->IsMoving());
    tank->MovementMotor()->ReleaseActiveController();
    match.Run(4);
    EXPECT_LT(Distance(tank->Position(), Yard(10)), 1);
}

TEST_F(ServerMotorsTest, ATraceTellsOfEachCommandAndTick) {
    auto& motor = dynamic_cast<IServerUnitTargetingMotor&>(*tank->MovementMotor());
    std::ostringstream trace;
    const uint32_t now = match.Service().CurrentTick();
    motor.syncFile = &trace;
    anna.Command(DriveTo(Yard(10)));
    match.Step(2);
    motor.syncFile = nullptr;
    EXPECT_THAT(trace.str(), testing::StartsWith(Engine::Format("enqueue Point for {0}\ntick {1} ", now + 1, now)));
    EXPECT_THAT(trace.str(), testing::EndsWith(Engine::Format("tick {0} finished False\n", now + 1)));
}

TEST_F(ServerMotorsTest, ATankDoesNotDriveOffAfterItsRespawn) {
    auto ahead = DriveTo(Yard(30));
    ahead.StartTick += 5;
    anna.Command(ahead);
    match.Step(2);
    Kill(bert.Tank(), *tank);
    anna.Command(DriveTo(Yard(-30)));
    const Vector3 spawn = tank->Position();
    ASSERT_TRUE(match.RunUntil([&] { return tank->IsAlive(); }, 20));
    match.Run(1);
    EXPECT_LT(Distance(tank->Position(), spawn), 0.2);
}

// --- What a changed client may send

TEST_F(ServerMotorsTest, NumbersThatAreNotFiniteAreDropped) {
    anna.Command(DriveTo({NAN, 0, 0}));
    anna.Command(AimAlong({INFINITY, 0, 0}));
    FromClient::ActivateUnitSkill cast;
    cast.SkillId = tank->Specification().SkillIds.at(0);
    cast.TargetDirection = Vector3{NAN, 0, 1};
    anna.Command(cast);
    match.Run(1);
    EXPECT_LT(Distance(tank->Position(), Yard(0)), 0.2);
    EXPECT_EQ(tank->EnergyPoints(), tank->MaxEnergyPoints());
    EXPECT_EQ(match.Warnings().size(), 2u) << "motor commands share one in a second";
}

TEST_F(ServerMotorsTest, NoTankFollowsAnEnemyThatItsTeamDoesNotKnowOf) {
    ServerTank& enemy = bert.Tank();
    const Vector3 farAway = enemy.Position();
    auto follow = DriveTo({});
    follow.TargetingType = TargetingType::Unit;
    follow.TargetUnit = enemy.InstanceId();
    anna.Command(follow);
    match.Run(2);
    EXPECT_LT(Distance(tank->Position(), Yard(0)), 0.2);

    enemy.SetPosition(Yard(30));
    match.Step();
    anna.Command(follow);
    match.Run(1);
    EXPECT_TRUE(tank->MovementMotor()->IsMoving());
    enemy.SetPosition(farAway);
    match.Step(2);
    EXPECT_FALSE(tank->MovementMotor()->IsMoving());
}

TEST_F(ServerMotorsTest, ACommandThatHasWaitedDoesNotPointAtAnEnemyWhoHasLeftMeanwhile) {
    ServerTank& enemy = bert.Tank();
    const Vector3 farAway = enemy.Position();
    enemy.SetPosition(Yard(20));
    tank->SetRotation(Quaternion::LookRotation(Vector3::Right));
    match.Step();
    auto follow = DriveTo({});
    follow.TargetingType = TargetingType::Unit;
    follow.TargetUnit = enemy.InstanceId();
    follow.StartTick += 10;
    anna.Command(follow);
    match.Step(2);
    enemy.SetPosition(farAway);
    match.Run(1);
    EXPECT_LT(Distance(tank->Forward(), Vector3::Right), 1e-4);
}

TEST_F(ServerMotorsTest, AnAimingCommandDoesNotLetTheAutomaticAttackFireOutOfRange) {
    ServerTank& enemy = bert.Tank();
    enemy.AddModifier(NewModifier({}, {Core::BoolAttributedModifierEntry::Uncovered}), enemy);
    match.Step();
    int shots = 0;
    const auto listener = tank->OnAutoAttack.Subscribe([&](auto&, auto&, auto&) { ++shots; });
    for (int attempt = 0; attempt < 60; ++attempt) {
        auto aim = AimAlong({0, 0, 1});
        aim.IgnoreRotation = true;
        anna.Command(aim);
        anna.Command(Attack(enemy));
        match.Step();
    }
    EXPECT_TRUE(tank->AutoAttack()->AutoAttackEnabled());
    EXPECT_EQ(shots, 0);
}

TEST_F(ServerMotorsTest, NobodyCommandsTheOtherTeamsTanks) {
    int ownOrders = 0, foreignOrders = 0;
    const auto own = tank->OnCommanderOrder.Subscribe([&](auto&, auto*, float) { ++ownOrders; });
    const auto foreign = bert.Tank().OnCommanderOrder.Subscribe([&](auto&, auto*, float) { ++foreignOrders; });
    FromClient::SetCommanderOrder order;
    anna.Command(order);
    order.MapObjectId = bert.TankId();
    anna.Command(order);
    order.MapObjectId = anna.TankId();
    order.Value = NAN;
    anna.Command(order);
    match.Step(2);
    EXPECT_EQ(ownOrders, 1);
    EXPECT_EQ(foreignOrders, 0);
}

TEST_F(ServerMotorsTest, AnInhibitedTankIsToldSoAndDoesNothing) {
    using enum Core::BoolAttributedModifierEntry;
    tank->AddModifier(NewModifier({}, {CastsDisabled, AutoAttacksDisabled, RecallDisabled, MovementUserInputDisabled}),
                      *tank);
    FromClient::ActivateUnitSkill cast, recall;
    cast.SkillId = tank->Specification().SkillIds.at(0);
    recall.SkillId = tank->Specification().RecallSkillId;
    anna.Command(cast);
    cast.TargetDirection = Vector3::Forward;
    anna.Command(cast);
    anna.Command(recall);
    anna.Command(Attack(bert.Tank()));
    anna.Command(DriveTo(Yard(10)));
    match.Run(1);

    using enum ToClient::SystemMessage;
    std::vector<ToClient::SystemMessage> answers;
    for (const auto* answer : anna.Received<ToClient::ShowSystemMessage>()) answers.push_back(answer->Message);
    EXPECT_THAT(answers, testing::ElementsAre(NoTarget, Inhibited, Inhibited, Inhibited));
    EXPECT_LT(Distance(tank->Position(), Yard(0)), 0.2);
}

TEST_F(ServerMotorsTest, ADeadTankIsNotToldToChooseATarget) {
    FromClient::ActivateUnitSkill cast;
    cast.SkillId = tank->Specification().SkillIds.at(0);
    tank->SetHullPoints(0);
    anna.Command(cast);
    match.Run(1);
    EXPECT_TRUE(anna.Received<ToClient::ShowSystemMessage>().empty());
}

}  // namespace Vornholt::Game::Server
