#include <limits>

#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/motors.h"
#include "protocol/match/server_to_client/movement.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "protocol/match/server_to_client/tutorial.h"
#include "protocol/match/server_to_client/units.h"
#include "support/player/client_fixture.h"

namespace Vornholt::Game::Client {
namespace {

using namespace FromServer;

using MessagesTest = ClientFixture;

TEST_F(MessagesTest, AWrongOneCostsNothingButItself) {
    PlayInPeace();
    player.ExpectError("");
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    const size_t objects = Match().MapObjects().size();

    Tell<CreateUnit>([](auto& m) { m.InstanceId = 9000, m.UnitId = "Nothing"; });
    Tell<CreateUnit>([](auto& m) { m.InstanceId = 9001, m.UnitId = "Tank001", m.Team = 77; });
    Tell<CreateUnit>([](auto& m) { m.InstanceId = 9002, m.UnitId = "Tank001", m.Position.X = nan; });
    Tell<CreateUnit>([](auto& m) { m.InstanceId = Tank().InstanceId(), m.UnitId = "Tank001"; });
    Tell<DestroyUnit>([](auto& m) { m.InstanceId = -5; });
    Tell<LoginResult>([](auto& m) { m.Result = true, m.TeamId = 77; });
    Tell<Preload>([](auto& m) { m.MapObjects = {"Nothing"}; });
    Tell<DominationState>([](auto& m) { m.dominationPoints = {1}; });
    Tell<PlayerKilled>([](auto& m) { m.KillerId = m.VictimId = 9000, m.KillerTeam = Common::Team(77); });
    Tell<KillStreakMessage>([](auto& m) { m.Player = 9000, m.KillStreak = -1; });
    Tell<ShowSystemMessage>([](auto& m) { m.Message = SystemMessage(77); });
    Tell<EmotePing>([](auto& m) { m.EmoteType = 77; });
    Tell<MapObjectState>([](auto& m) { m.InstanceId = 9000; });
    Tell<ControlPointState>([](auto& m) { m.AnimateHatch = 77; });
    Tell<ChangeUnitModel>([](auto& m) { m.ModelId = "Nothing"; });
    Tell<PlayUnitAnimation>([](auto& m) { m.AnimatorType = 77; });
    Tell<PlaySoundEffect>([](auto& m) { m.SoundEffectId = "Nothing"; });
    Tell<AddUnitEffect>([](auto& m) { m.EffectId = "Flash", m.SystemId = Common::SkeletonPointType(777); });
    Tell<CombatInfo>([](auto& m) { m.MessageType = CombatMessageType(77), m.Value = nan; });
    Tell<DestructibleObjectState>([](auto& m) { m.HullPoints = nan; });
    Tell<ChangeMapObjectPositionRotation>([](auto& m) { m.Position = Vector3{nan, 0, 0}; });
    Tell<TankMovementMotorSynchronization>(
        [](auto& m) { m.System = Common::TargetingSystem::Movement, m.Position.X = nan; });
    Tell<TankTurretMotorSynchronization>([](auto& m) { m.System = Common::TargetingSystem::Movement; });
    Tell<UnitTargetingMotorTarget>([](auto& m) { m.System = Common::TargetingSystem(77); });
    Tell<ApplyMovementForce>([](auto& m) { m.ForceType = Common::MovementForceType(77); });
    Tell<UnitModifierUpdate>([](auto& m) { m.ModifierId = "Nothing"; });
    Tell<UnitModifierUpdate>([](auto& m) { m.ModifierId = "Slowed", m.Operation = decltype(m.Operation)(77); });
    Tell<SetSkillSlotSkill>([](auto& m) { m.SlotIndex = -1; });
    Tell<UnitAutoAttack>([](auto& m) { m.TargetInstanceId = 9000, m.EnableAutoAttacks = true; });
    Tell<TankItems>([](auto& m) { m.Inventory[Common::ItemType(77)].resize(9); });
    Tell<TutorialEvent>([](auto& m) { m.InteractionScriptId = "Recall"; });

    player.PressKey("S", 2);
    player.Wait(1);
    EXPECT_EQ(Match().MapObjects().size(), objects);
    EXPECT_LT(HostTank().Position().Z, square.Z - 5);
    EXPECT_LT(Distance(Tank().Position(), HostTank().Position()), 0.2f);
    ExpectSameAsOnServer();
}

TEST_F(MessagesTest, AModifiersEffectIsShownOnceAndOutlivesTheModel) {
    PlayInPeace();
    player.ExpectError("");
    const auto parts = [] { return Tank().UnitObject()->GetComponentsInChildren<Component>().size(); };
    const auto effect = [] { return Engine::Require(Tank().FindModifier("DugIn")).Effects.at(0).second; };
    Tell<UnitModifiers>([](auto& m) {
        for (const char* id : {"Nothing", "DugIn"})
            m.Modifiers.push_back({.CurrentStacks = 1, .ModifierId = id, .Source{}});
    });
    ASSERT_TRUE(effect());

    const size_t withEffect = parts();
    Tell<UnitModifierUpdate>([](auto& m) { m.ModifierId = "DugIn", m.CurrentStacks = 1; });
    EXPECT_EQ(parts(), withEffect);

    Tank().ChangeModel(Match().Map().GetMapObjectSpecification("Tank001")->Model.Get());
    player.Wait(0.1f);
    EXPECT_EQ(ClientHelper::GetClientMapObject(*effect()), &Tank());
}

TEST_F(MessagesTest, AnEffectTurnsFromTheDirectionOfItsPoint) {
    PlayInPeace();
    const auto point = Common::SkeletonPointType::ImpactPoint;
    SceneObject& parent = *Tank().GetEffectParent(point);
    parent.SetRotation(Quaternion::AngleAxis(90, Vector3::Up));
    const Quaternion offset = Quaternion::AngleAxis(90, {1, 0, 0});
    Tell<AddUnitEffect>(
        [&](auto& m) { m.EffectId = "Flash", m.SystemId = point, m.RotationOffset = offset, m.FollowUnit = true; });
    EXPECT_LT((parent.Children().back()->LocalRotation() * offset.Inverse()).Angle(), 1);
}

TEST_F(MessagesTest, AnOldTargetsDeathDoesNotEndTheAttackOnTheNewOne) {
    PlayInPeace(2);
    const auto enemies = Host().GetTanksOfTeam(HostEnemy().Team());
    Put(*enemies[0], square + Vector3{-20, 0, 0});
    Put(*enemies[1], square + Vector3{-20, 0, 8});
    for (const size_t target : {0, 0, 1})
        Tell<UnitAutoAttack>(
            [&](auto& m) { m.TargetInstanceId = enemies[target]->InstanceId(), m.EnableAutoAttacks = true; });
    enemies[0]->SetHullPoints(0);
    player.Wait(0.5f);
    EXPECT_EQ(Controller().AttackedUnit().get(), &OnClient(*enemies[1]));
}

}  // namespace
}  // namespace Vornholt::Game::Client
