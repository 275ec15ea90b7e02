/*
 * Plays matches over a relay that can delay, lose or cut the traffic between client and server.
 * Both ends run in the test's own process, so a test changes the server's objects directly and
 * then compares them with the client's copies. The lag tests run over both transports and check
 * movement; the others cut the line and check what the player sees, in most cases after coming
 * back. The relay only moves when the player's frame hook steps it, so it has to be hooked up
 * before anything is awaited from the server.
 */
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/motors/unit_targeting_motor.h"
#include "game/core/visuals/unit_behaviours.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/consumable_skill.h"
#include "protocol/match/server_to_client/announcements.h"
#include "slow_line.h"
#include "support/player/match_fixture.h"
#include "ui/hud/hud_manager.h"

namespace Vornholt::Game::Client {
namespace {

using Engine::Input;

using enum LoopbackRelay::Transport;

class ConnectionTest : public MatchFixture {
protected:
    // The team size has to be set before the match is requested. The hook comes before the wait
    // for the tank, since that wait runs the frames in which the relay passes messages on.
    void PlayOver(LoopbackRelay::Transport transport, int32_t teamSize) {
        player.Lobby().Settings().TeamSize = teamSize;
        player.RequestMatch("Tank006");
        line.emplace(transport);
        player.BeforeFrame = [this] { line->Step(); };
        player.WaitForOwnTank();
        Host().StartMatch();
        MakePeace();
    }
    // The line is destroyed before the base class and its player, so a later frame must not find a
    // hook that still steps it.
    ~ConnectionTest() override { player.BeforeFrame = nullptr; }

    /// Both ends notice it.
    void LoseConnection() {
        // Announced before the cut, because the error arises during the wait that follows.
        player.ExpectError("connection to game server lost");
        line->Cut();
        player.Wait(0.5f);
    }
    void ComeBack() {
        // Goes to the relay's port and not to the server's own, so the new connection runs over
        // the same line.
        Match().RetryGameServerConnection("127.0.0.1", line->Relay().Port());
        player.Wait(2);
    }

    // Empty until a test has chosen the transport; losing the connection and coming back both need
    // it filled.
    std::optional<SlowLine> line;
};

struct LagTest : ConnectionTest, testing::WithParamInterface<LoopbackRelay::Transport> {
    /// Other patterns of delay and loss come with `--gtest_shuffle --gtest_repeat=N`.
    void PlayWithLag(int32_t teamSize) {
        PlayOver(GetParam(), teamSize);
        LoopbackRelay& relay = line->Relay();
        relay.RoundTrip = 0.15;
        relay.Jitter = 0.02;
        relay.Loss = 0.05;
        // The seed is 1 in a plain run, so delay and loss are drawn from the same sequence each
        // time. With shuffling it is the test run's own seed, which can be given again to repeat a
        // failure.
        relay.Random.seed(GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() : 1);
        player.Wait(3);
        ASSERT_GE(Match().SimulationPing(), 0.14f);
    }
};
INSTANTIATE_TEST_SUITE_P(, LagTest, testing::Values(Tcp, Datagrams),
                         [](const auto& row) { return row.param == Tcp ? "OverTcp" : "OverDatagrams"; });

// The time allowed is counted in ticks and not in round trips, so the key's effect must show
// without a long wait for the server. Forward and back alternate, and the pause after each round
// lets the tank come to rest; otherwise leftover motion would pass for an answer.
TEST_P(LagTest, TheOwnTankAnswersWithinTwoTicks) {
    PlayWithLag(1);
    for (int round = 0; round < 8; ++round) {
        const char* key = round % 2 ? "S" : "W";
        const Vector3 start = Tank().Position();
        Input::SetKey(key, true);
        Engine::Loop::Frame(0.001);  // the frame that reads the key
        player.Wait(2 * Match().SecondsPerTick());
        EXPECT_GT(Distance(Tank().Position(), start), 0) << round;
        player.Wait(0.5f);
        Input::SetKey(key, false);
        player.Wait(2.3f);
    }
}

// Measures the shown position tick by tick, for that is where a correction would be seen as a
// jump. A step may be 2.5 times what the tank drives in a tick. The distance driven must exceed
// 60, since a tank that stood still would pass the limit too.
TEST_P(LagTest, TheOwnTankNeverJumps) {
    PlayWithLag(1);
    const float tick = Match().SecondsPerTick();
    float longestStep = 0, driven = 0;
    for (int round = 0; round < 3; ++round) {
        for (const char* key : {"W", "S", "A", "D"}) {
            Input::SetKey(key, true);
            for (int step = 0; step < 56; ++step) {
                const Vector3 before = Tank().ShownPosition();
                player.Wait(tick);
                longestStep = std::max(longestStep, Distance(before, Tank().ShownPosition()));
                driven += Distance(before, Tank().ShownPosition());
            }
            Input::SetKey(key, false);
        }
    }
    RecordProperty("LongestStep", std::to_string(longestStep));
    EXPECT_GT(driven, 60);
    EXPECT_EQ(line->Relay().Up().Lost > 0, GetParam() == Datagrams);
    EXPECT_LT(longestStep, 2.5f * Tank().DriveSpeed() * tick);
    player.Wait(3);
    EXPECT_LT(Distance(Tank().Position(), HostTank().Position()), 0.2f);
}

// Eight tanks start on a ring, 45 degrees apart, and are pushed four times towards random points 3
// from its middle, so that they get in each other's way. The own tank is steered through the
// client's controller, the others directly on the server. The pushes have a fixed seed of their
// own.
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
        player.Wait(3.5f);  // also when the last message is lost several times
        for (const auto& tank : Host().Tanks())
            EXPECT_LT(Distance(OnClient(*tank).Position(), tank->Position()), 0.2f) << round << ' ' << tank->Name();
    }
}

// While the line is cut, an object vanishes, the own hull points change and the enemy moves from
// 20 to about 53 away. The client hears of none of it until it is back, and must then correct its
// existing objects without building second ones.
TEST_F(ConnectionTest, AReconnectLeavesNoDuplicateAndNoGhost) {
    PlayOver(Tcp, 2);
    const auto drone = Host().CreateObject(nullptr, Host().Map().GetMapObjectSpecification("RepairStation"), "Doomed",
                                           square + Vector3{8, 0, 0}, {}, Tank().Team(), HostTank().Shared());
    Put(HostEnemy(), square + Vector3{-20, 0, 0});
    ASSERT_TRUE(Match().FindInstance(drone->InstanceId()));
    // The argument is a null pointer that only carries the type to count.
    const auto count = []<class T>(const T*) { return SceneObject::FindComponents<T>().size(); };
    const size_t drones = count(static_cast<Core::TankDrone*>(nullptr));
    const ClientTank* tank = &Tank();

    LoseConnection();
    drone->Destroy();
    HostTank().SetHullPoints(500);
    Put(HostEnemy(), square + Vector3{35, 0, 40});
    ComeBack();

    EXPECT_EQ(&Tank(), tank);
    EXPECT_FALSE(HasDrawnParts(OnClient(HostEnemy())));
    EXPECT_EQ(count(static_cast<Core::TankDrone*>(nullptr)), drones);
    // One link for each known map object: a leftover or a double would make the numbers differ.
    EXPECT_EQ(count(static_cast<ClientMapObjectLink*>(nullptr)), Match().MapObjects().size());
    ExpectSameAsOnServer();
    UI::HudManager::Current().CloseAllPopUps();  // the message of the loss
    // The key has to move the server's tank, which shows that input gets through the new
    // connection.
    player.PressKey("S", 2);
    EXPECT_LT(HostTank().Position().Z, square.Z - 5);
}

void ExpectSame(const ClientUnitSkillSlot& onClient, const Server::UnitSkillSlot& onServer) {
    ASSERT_TRUE(onClient.Skill() && onServer.Skill());
    const ClientUserTriggeredSkill& copy = *onClient.Skill();
    const Server::ServerUserTriggeredSkill& original = *onServer.Skill();
    SCOPED_TRACE(original.Specification().Id);
    EXPECT_EQ(copy.Specification().Id, original.Specification().Id);
    EXPECT_EQ(copy.Level, original.Level());
    EXPECT_EQ(int(copy.State), int(original.State()));
    EXPECT_EQ(copy.CooldownFinishedTime, original.CooldownFinishedTime());
    // The cast of the client's copy is to a reference, so it throws if that skill is no
    // consumable.
    if (const auto* supply = dynamic_cast<const Server::ConsumableSkill*>(&original)) {
        EXPECT_EQ(dynamic_cast<const ClientConsumableSkillManager&>(copy).StacksLeft(), supply->StacksLeft());
    }
}

// Items, supply, stacks and cooldowns change while the tank is dead, and the buttons are compared
// once it lives again. They are compared a second time after a reconnect, during which the enemy
// was put 8 away to be attacked.
TEST_F(ConnectionTest, AfterADeathAndAfterAReconnectHisButtonsTellTheTruth) {
    PlayOver(Tcp, 1);
    Server::ServerTank& tank = HostTank();
    const auto kit = [&]() -> const auto& { return *tank.Inventory().FirstOf(Common::ItemType::Consumable); };
    const auto expectTruth = [&] {
        for (size_t slot = 0; slot < 4; ++slot) ExpectSame(*Tank().Skills().at(slot), tank.Skills().at(slot));
        ExpectSame(*Tank().Supplys().at(0), tank.Supply());
        ExpectSame(*Tank().Inventory().at(Common::ItemType::Consumable).at(0), kit());
    };
    tank.SetHullPoints(0);
    tank.SetCredits(10'000);
    ASSERT_TRUE(tank.BuySellItem("RepairKit", 0, true));
    tank.Supply().Replace(Host().Map().GetSkillSpecification("Supply001"), 0);
    dynamic_cast<Server::ConsumableSkill&>(*tank.Supply().Skill()).SetStacksLeft(2);
    kit().Skill()->SetCooldownFinishedTime(Host().TickIn(300));
    for (auto& slot : tank.Skills()) slot.Skill()->SetCooldownFinishedTime(Host().TickIn(300));
    player.WaitUntil([&] { return tank.IsAlive(); }, 20);
    player.Wait(0.5f);
    expectTruth();

    Put(tank, square);
    LoseConnection();
    Put(HostEnemy(), tank.Position() + Vector3{8, 0, 0});  // for the bot in his seat
    ComeBack();
    expectTruth();
    // Without this attack on the server, the next check would have nothing to compare with.
    ASSERT_EQ(tank.AutoAttack()->Target(), &HostEnemy());
    EXPECT_EQ(Controller().AttackedUnit().get(), &OnClient(HostEnemy())) << "he can call it off";
}

// The warning is handed straight to the client, so nobody has to idle until the server sends it.
TEST_F(ConnectionTest, WhoIsTakenOutForIdlingReadsThatInPlaceOfTheWarning) {
    PlayOver(Tcp, 1);
    FromServer::ShowSystemMessage warning;
    warning.Message = FromServer::SystemMessage::AfkWarning;
    Match().Receive(warning);
    player.WaitFor("AbsenceWarning");
    LoseConnection();
    player.WaitForText("Connection lost");
    EXPECT_FALSE(player.Sees("AbsenceWarning"));
}

// Does the steps of PlayOver by itself, because the line has to be cut before the match is
// started.
TEST_F(ConnectionTest, TheLossOfTheServerWhileTheMatchLoadsIsSeen) {
    player.RequestMatch("Tank006");
    line.emplace(Tcp);
    player.BeforeFrame = [this] { line->Step(); };
    player.WaitUntil([] { return ClientMapMain::FindService() && Match().PlayerTank(); }, 60);
    player.ExpectError("connection to game server lost");
    line->Cut();
    player.WaitForText("Connection lost");
    player.TapText("OK");  // nothing covers it
}

}  // namespace
}  // namespace Vornholt::Game::Client
