#include "client/context/client_context.h"
#include "engine/render/renderer.h"
#include "game/client/client_behaviour.h"
#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_npcs.h"
#include "game/client/objects/client_objectives.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/motors/aiming_motor.h"
#include "game/core/motors/i_movement_motor.h"
#include "game/core/records/effect_specifications.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/motors.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "protocol/match/server_to_client/units.h"
#include "support/player/client_fixture.h"

namespace Vornholt::Game::Client {
namespace {

using namespace FromServer;
using Engine::Renderer;

class ObjectsTest : public ClientFixture {
protected:
    ObjectsTest() { PlayInPeace(); }

    /// On the client alone, and in plain view.
    ClientMapObject& Create(const std::string& recordId, const Vector3& position) {
        const int32_t id = ++lastId_;
        Tell<CreateUnit>([&](auto& m) { m.InstanceId = id, m.UnitId = recordId, m.Position = position; });
        Tell<MapObjectState>([&](auto& m) { m.InstanceId = id, m.Visible = true; });
        return Engine::Require(Match().Find<ClientMapObject>(id));
    }
    static void ChangeModel() { Tank().ChangeModel(Match().Map().GetMapObjectSpecification("Tank001")->Model.Get()); }

private:
    int32_t lastId_ = 9000;
};

TEST_F(ObjectsTest, ADestroyedBehaviourHearsOfNoTankWhateverSceneIsActive) {
    static int heard;
    struct Listener final : ClientBehaviour {
        void OnPlayerTankCreated() override { ++heard; }
    };
    heard = 0;
    SceneObject* object = SceneObject::Create();
    object->AddComponent<Listener>();
    player.Wait(0.1f);
    const auto announce = [](ClientMapObject& tank) { Match().OnTankInstantiateNotification.Raise(tank, 0); };
    announce(OnClient(HostEnemy()));
    announce(Tank());
    EXPECT_EQ(heard, 1);

    Engine::DestroyNow(object);  // its memory stays until the end of the frame
    announce(Tank());
    EXPECT_EQ(heard, 1);
}

TEST_F(ObjectsTest, AControlPointShowsItsPoolsWhateverElseInItsStateIsWrong) {
    ClientControlPoint& point = *Match().AllControlPoints().at(0);
    const DataContext& data = ClientContext::Current().DataContext;
    const auto progress = [&] {
        return data.ControlPointOwnProgressA + data.ControlPointOwnProgressB + data.ControlPointOwnProgressC;
    };
    float drained = 0;
    for (const int32_t hatch : {0, 77, -1}) {
        if (hatch == -1) point.ChangeModel(nullptr);  // no hatches at all
        drained += 0.25f;
        Tell<ControlPointState>([&](auto& m) {
            m.InstanceId = point.InstanceId();
            m.NumActivatedHatches = 3, m.AnimateHatch = hatch, m.SentryInstanceId = 9999, m.Activated = true;
            m.Team1DominationPointPool = m.Team2DominationPointPool = point.DominationPoolPerTeam() * (1 - drained);
        });
        EXPECT_NEAR(progress(), drained, 1e-4) << hatch;
    }
}

TEST_F(ObjectsTest, LeavingAResearchSpotDoesNotUndoEnteringTheNext) {
    std::vector<ClientResearchSpot*> spots;
    for (const auto& object : Match().MapObjects()) {
        auto* spot = dynamic_cast<ClientResearchSpot*>(object.get());
        if (!spot || !spot->CapturableObject()) continue;
        spots.push_back(spot);
        Tell<CaptureableObjectState>(
            [&](auto& m) { m.InstanceId = spot->CapturableObject()->InstanceId(), m.Team = Tank().Team(); });
    }
    // There and back, since either of the two may be the first to notice.
    for (const size_t index : {0, 1, 0}) {
        Tank().SetPosition(spots.at(index)->Position());
        Match().OnSimulationTick().Run();
        EXPECT_EQ(Tank().CurrentResearchSpot().get(), spots[index]);
    }
    Tank().SetPosition(square + Vector3{0, 0, -50});
    Match().OnSimulationTick().Run();
    EXPECT_FALSE(Tank().CurrentResearchSpot());
}

TEST_F(ObjectsTest, ACommandThatWaitsForAMotorGoesWithTheModel) {
    Tell<UnitMovementMotorTarget>([](auto& m) { m.System = Common::TargetingSystem::Movement; });
    Core::IUnitTargetingController* unitAsController = Tank().MovementMotor()->ActiveController();
    Controller().StopMovement();
    Tank().MovementMotor()->LockActiveController(true);
    Tell<UnitMovementMotorTarget>([](auto& m) {
        m.System = Common::TargetingSystem::Movement;
        m.TargetingType = Common::TargetingType::Direction, m.TargetDirection = Vector3::Forward;
    });
    ChangeModel();
    Tank().MovementMotor()->TryToActivateController(*unitAsController, true);
    EXPECT_FALSE(Tank().MovementMotor()->NextCommand());
}

TEST_F(ObjectsTest, AGunThatComesIntoViewHasTheServersOrder) {
    const auto gunOf = [](const auto& unit) -> const Core::TankTurretMotor& {
        return dynamic_cast<const Core::TankTurretMotor&>(*unit.TargetingMotor(Common::TargetingSystem::Main));
    };
    Put(HostEnemy(), square + Vector3{12, 0, 0});
    const auto harrier = Host().CreateObject(nullptr, "HarrierDrone", "Harrier", square, {}, Tank().Team());
    const auto gun = dynamic_cast<Server::ServerUnit&>(*harrier).TargetingMotor(Common::TargetingSystem::Main);
    gun->SetTargetUnit(HostEnemy());  // still waits when the new unit is seen
    player.Wait(0.5f);
    const auto& order = gunOf(*Match().Find<ClientUnit>(harrier->InstanceId())).CurrentCommand();
    ASSERT_TRUE(order);
    EXPECT_EQ(order->TargetUnit, HostEnemy().InstanceId());

    Put(HostEnemy(), square + Vector3{35, 0, 40});
    const auto enemyGun = HostEnemy().TargetingMotor(Common::TargetingSystem::Main);
    enemyGun->SetTargetDirection(HostEnemy().Forward() * -1);
    player.Wait(2);
    enemyGun->InterruptCommand();
    player.Wait(2);
    Put(HostEnemy(), square + Vector3{12, 0, 0});
    EXPECT_NEAR(gunOf(OnClient(HostEnemy())).Rotation(), gunOf(HostEnemy()).Rotation(), 1) << "the order has ended";
}

TEST_F(ObjectsTest, TheDroneIsCloakedWithWhateverModelItsTankHas) {
    Tell<TankConfiguration>([](auto& m) { m.DroneModelId = "DroneModel003"; });
    player.Wait(0.1f);
    const SceneObject& drone = Engine::Require(SceneObject::Find("Drone(" + Tank().Name() + ")"));
    const auto material = [&] { return drone.GetComponentInChildren<Engine::MeshRenderer>()->SharedMaterial(); };
    const auto plain = material();
    const Ref<Core::UnitMaterialManager> oldModel = Tank().ModelObject()->GetComponent<Core::UnitMaterialManager>();
    ChangeModel();

    Tell<TankAttributes>([](auto& m) { m.InHideout = true; });
    const auto cloaked = material();
    EXPECT_NE(cloaked, plain);
    Tell<TankAttributes>([](auto& m) { m.InHideout = false; });
    oldModel->ExchangeMaterials(cloaked);  // as its next owner might
    EXPECT_EQ(material(), plain);
}

TEST_F(ObjectsTest, ExplosionsAndBeamsForgetTheUnitWhenTheyGetAPoint) {
    const Vector3 start = square + Vector3{-10, 0, 0}, point = square + Vector3{-30, 0, 0};
    auto& record = Authored<Core::ExplosionSpecification>(R"(<ExplosionSpecification Velocity="100"/>)");
    const auto explosion = record.CreateClientMapObject(Match(), {"", Tank().Team(), start, {}});
    explosion->OnNetworkInstanceInitialized(9999, 0);
    ProjectileSetTarget toUnit, toPoint;
    toUnit.TargetUnit = Tank().InstanceId();
    toPoint.TargetPoint = point;
    explosion->MessageActions.ProcessEvent(toUnit);
    explosion->MessageActions.ProcessEvent(toPoint);
    player.Wait(1);
    EXPECT_LT(Distance(explosion->Position(), point), 0.1f);
    explosion->OnNetworkInstanceRemoved();

    const ClientMapObject& beam = Create("SiphonLink", start);
    Tell<LinkedEffectSetupLink>([&](auto& m) {
        m.InstanceId = beam.InstanceId(), m.SourcePosition = start;
        m.TargetObjectId = Tank().InstanceId(), m.TargetPositionOffset = {0, 5, 0};
    });
    Tell<LinkedEffectSetupLink>(
        [&](auto& m) { m.InstanceId = beam.InstanceId(), m.SourcePosition = start, m.TargetPosition = point; });
    EXPECT_EQ(Engine::Require(beam.ModelObject()->GetComponentInChildren<Engine::LineRenderer>()).Points.at(1), point);
}

TEST_F(ObjectsTest, APartThatAnEffectSwitchesOnLaterIsHiddenWithItsUnit) {
    SceneObject& effectTemplate = *Match().FindModifierSpecification("DugIn")->Effects.at(0).Effect;
    SceneObject& part = *effectTemplate.GetComponentInChildren<Renderer>()->Object();
    ASSERT_NE(&part, &effectTemplate);
    Match().WorldObjectPoolManager().ClearCache();
    part.SetActive(false);
    ClientTank& enemy = OnClient(HostEnemy());
    ASSERT_FALSE(enemy.Visible());

    // The player's tank gets the same object from the pool.
    for (ClientTank* tank : {&enemy, &Tank()}) {
        Tell<UnitModifierUpdate>([&](auto& m) { m.InstanceId = tank->InstanceId(), m.ModifierId = "DugIn"; });
        const SceneObject& effect = *tank->FindModifier("DugIn")->Effects.at(0).second;
        for (const auto* renderer : effect.GetComponentsInChildren<Renderer>(Engine::Include::Inactive))
            EXPECT_EQ(renderer->Enabled(), tank->Visible());
        Tell<UnitModifiers>([&](auto& m) { m.InstanceId = tank->InstanceId(); });
        player.Wait(3);
    }
    part.SetActive(true);
}

TEST_F(ObjectsTest, TheViewsFindWhatTheyName) {
    const auto magnifiers = Match().ThemeIntensityMagnifiers();
    const auto defences = std::span(magnifiers).subspan(Match().AllControlPoints().size());
    EXPECT_FALSE(defences.empty());
    for (const auto& defence : defences) {
        EXPECT_TRUE(dynamic_cast<ClientBaseDefense*>(defence.get()));
        EXPECT_NE(defence->Team(), Tank().Team());
    }

    Create("SiphonLink", square);
    const ClientMapObject& youngest = Create("SiphonLink", square);
    EXPECT_EQ(Match().ClientInstance(youngest.Specification()).get(), &youngest);
    EXPECT_TRUE(Match().FindUserTriggeredSkillSpecification("Recall"));
    EXPECT_FALSE(Match().FindUserTriggeredSkillSpecification("Tutorial1"));
}

}  // namespace
}  // namespace Vornholt::Game::Client
