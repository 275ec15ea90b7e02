#include "client/context/client_context.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/motors/unit_targeting_motor.h"
#include "game/core/visuals/unit_behaviours.h"
#include "game/server/server_context.h"
#include "protocol/lobby/match_making.h"
#include "slow_line.h"
#include "support/player/match_fixture.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::Game::Client {
namespace {

using Engine::Input;

class ConnectionTest : public MatchFixture {
protected:
    void PlayOverTheLine(int32_t teamSize) {
        player.BeforeFrame = [this] { line.Step(); };
        player.Lobby().Settings().TeamSize = teamSize;
        player.RequestMatch();
        ClientContext::Current().DataContext.MatchMakeResponse->Port = SlowLine::Port;
        player.WaitForOwnTank();
        Host().StartMatch();
        MakePeace();
    }
    ~ConnectionTest() override { player.BeforeFrame = nullptr; }

    SlowLine line{Server::ServerContext::Current().GameServerPort};
};

struct LagTest : ConnectionTest, testing::WithParamInterface<double> {
    void PlayWithLag(int32_t teamSize) {
        line.RoundTrip = 0.15;
        PlayOverTheLine(teamSize);
        line.Disturb(0.02, GetParam());  // not before: how many frames the loading takes depends on the machine
    }
};
INSTANTIATE_TEST_SUITE_P(Loss, LagTest, testing::Values(0, 0.05));

TEST_P(LagTest, TheOwnTankAnswersAtOnceAndNeverJumps) {
    PlayWithLag(1);
    player.Wait(3);
    const float tick = Match().SecondsPerTick();
    const Vector3 start = Tank().Position();
    Input::SetKey("W", true);
    Engine::Loop::Frame(0.001);  // the frame that reads the key
    player.Wait(2 * tick);
    EXPECT_GT(Distance(Tank().Position(), start), 0);
    Input::SetKey("W", false);

    float longestStep = 0;
    for (int round = 0; round < 4; ++round) {
        for (const char* key : {"W", "A", "S", "D"}) {
            Input::SetKey(key, true);
            for (int step = 0; step < 40; ++step) {
                const Vector3 before = Tank().ShownPosition();
                player.Wait(tick);
                longestStep = std::max(longestStep, Distance(before, Tank().ShownPosition()));
            }
            Input::SetKey(key, false);
        }
    }
    RecordProperty("LongestStep", std::to_string(longestStep));
    EXPECT_LT(longestStep, 2 * Tank().DriveSpeed() * tick);
    player.Wait(2);
    EXPECT_LT(Distance(Tank().Position(), HostTank().Position()), 0.2f);
}

TEST_P(LagTest, AfterAScuffleAllTanksRestWhereTheServerHasThem) {
    PlayWithLag(4);
    std::mt19937 random(7);
    const auto anyWay = [&] { return Quaternion::AngleAxis(float(random() % 360), Vector3::Up) * Vector3::Forward; };
    const Vector3 middle = square + Vector3{-5, 0, 10};
    for (int round = 0; round < 8; ++round) {
        float degrees = 0;
        for (const auto& tank : Host().Tanks()) {
            const Vector3 place = middle + Quaternion::AngleAxis(degrees += 45, Vector3::Up) * Vector3{0, 0, 10};
            tank->SetPosition(Engine::Navigation::Sample(place, 8, Core::NavMeshLayerMask::DefaultLayerMask).value());
        }
        player.Wait(1);
        for (int push = 0; push < 4; ++push) {
            for (const auto& tank : Host().Tanks()) {
                const Vector3 way = (middle + anyWay() * 3 - tank->Position()).Normalized();
                if (tank.get() == &HostTank()) {
                    Controller().MoveInDirection(way);
                } else {
                    tank->TargetingMotor(Common::TargetingSystem::Movement)->SetTargetDirection(way);
                }
            }
            player.Wait(0.7f);
        }
        Controller().StopMovement();
        for (const auto& tank : Host().Tanks()) {
            if (tank.get() != &HostTank()) tank->TargetingMotor(Common::TargetingSystem::Movement)->SetTargetNone();
        }
        player.Wait(2.5f);
        for (const auto& tank : Host().Tanks())
            EXPECT_LT(Distance(OnClient(*tank).Position(), tank->Position()), 0.2f) << round << ' ' << tank->Name();
    }
}

TEST_F(ConnectionTest, AReconnectLeavesNoDuplicateAndNoGhost) {
    PlayOverTheLine(2);
    const auto drone = Host().CreateObject(nullptr, Host().Map().GetMapObjectSpecification("RepairStation"), "Doomed",
                                           square + Vector3{8, 0, 0}, {}, Tank().Team(), HostTank().Shared());
    Put(HostEnemy(), square + Vector3{-20, 0, 0});
    ASSERT_TRUE(Match().FindInstance(drone->InstanceId()));
    const auto count = []<class T>(const T*) { return SceneObject::FindComponents<T>().size(); };
    const size_t drones = count(static_cast<Core::TankDrone*>(nullptr));
    const ClientTank* tank = &Tank();

    player.ExpectError("connection to game server lost");
    line.Cut();
    player.Wait(0.5f);
    drone->Destroy();
    HostTank().SetHullPoints(500);
    Put(HostEnemy(), square + Vector3{35, 0, 40});
    Match().RetryGameServerConnection("127.0.0.1", SlowLine::Port);
    player.Wait(2);

    EXPECT_EQ(&Tank(), tank);
    EXPECT_FALSE(HasDrawnParts(OnClient(HostEnemy())));
    EXPECT_EQ(count(static_cast<Core::TankDrone*>(nullptr)), drones);
    EXPECT_EQ(count(static_cast<ClientMapObjectLink*>(nullptr)), Match().MapObjects().size());
    ExpectSameAsOnServer();
    player.PressKey("S", 2);
    EXPECT_LT(HostTank().Position().Z, square.Z - 5);
}

}  // namespace
}  // namespace Vornholt::Game::Client
