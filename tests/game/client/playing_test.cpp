#include <numeric>

#include "client/context/cached_prefs.h"
#include "engine/core/layers.h"
#include "engine/core/loop.h"
#include "engine/device/window.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"
#include "engine/ui/rectangle.h"
#include "game/client/control/touch_input_controller.h"
#include "game/client/control/track_unit_controller.h"
#include "game/client/objects/unit_marks.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/visuals/development_aids.h"
#include "game/core/visuals/unit_behaviours.h"
#include "protocol/match/server_to_client/motors.h"
#include "support/player/client_fixture.h"
#include "support/player/screen_objects.h"
#include "ui/hud/switch_control_command.h"

namespace Vornholt::Game::Client {
namespace {

using Engine::Input;
using Engine::Screen;

class PlayingTest : public ClientFixture {
protected:
    static void SteerByTouch() { UI::SwitchControlCommand(ControlType::Touch).Execute(); }
    static Vector3 CameraFocus() { return TrackUnitController::Current().trackingCameraTarget->Object()->Position(); }

    /// In each of so many frames per second the tank moves as far as it should, and the camera with it.
    void ExpectEvenDrive(int rate) {
        HostTank().SetRotation(Quaternion::AngleAxis(180, Vector3::Up));
        Put(HostTank(), square + Vector3{0, 0, 30});
        Input::SetKey("S", true);
        player.Wait(1.5f);
        for (int frame = 0; frame < rate; ++frame) {
            const Vector3 before = Tank().ModelObject()->Position();
            Engine::Loop::Frame(1.0 / rate);
            const float speed = Distance(before, Tank().ModelObject()->Position()) * float(rate);
            ASSERT_NEAR(speed, Tank().DriveSpeed(), 0.1f * Tank().DriveSpeed()) << rate;
            ASSERT_LT(Distance(CameraFocus().Flat(), Tank().ShownPosition().Flat()), 0.01f);
        }
        Input::SetKey("S", false);
        player.Wait(1);
    }
};

TEST_F(PlayingTest, HeDrivesAttacksAndGetsBackToTheLobby) {
    player.Lobby().Settings().TeamSize = 2;
    player.EnterMatch();
    player.Wait(1);
    player.Picture("match-start");
    EXPECT_TRUE(player.Sees("PreparationFence"));
    Host().StartMatch();
    MakePeace();

    player.PressKey("W", 1.5f);
    EXPECT_GT(HostTank().Position().Z, square.Z + 4);
    EXPECT_FALSE(player.Sees("PreparationFence"));

    Put(HostEnemy(), HostTank().Position() + Vector3{-20, 0, 5});
    player.Tap("AttackButton");
    player.WaitUntil([] { return OnClient(HostEnemy()).HullPoints() < HostEnemy().MaxHullPoints() - 150; }, 15, "hits");
    player.Picture("match-attack");

    for (const auto& target : Host().DestructibleObjects()) {
        if (target->SpecificationId() == "PowerSource" && target->Team() != Tank().Team()) target->SetHullPoints(0);
    }
    player.WaitForText("VICTORY", 15);
    player.Wait(2);
    player.Picture("match-end");
    player.Tap("LeaveMatchButton");
    player.WaitForScene("ClientLobby", 20);
    EXPECT_FALSE(ClientMapMain::FindService());
}

TEST_F(PlayingTest, EveryWayOfSteeringDrives) {
    PlayInPeace();
    const auto hold = [&](const auto& begin, const auto& end) {
        begin();
        player.Wait(2);
        end();
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"key", [&] { player.PressKey("A", 2); }},
        {"arrow", [&] { player.PressKey("Left", 2); }},
        {"pad", [&] { hold([] { Input::SetAxis("Horizontal", -1); }, [] { Input::SetAxis("Horizontal", 0); }); }},
        {"joystick",
         [&] {
             hold([&] { player.Press("VirtualJoystick"), player.MoveBy({-80, 0}); }, [&] { player.Release(); });
         }},
        {"tap",
         [&] {
             SteerByTouch(), player.TapAt(OnScreen(square + Vector3{-15, 0, 0})), player.Wait(3);
         }},
        {"drag",
         [&] {
             hold(
                 [&] {
                     player.PressAt(OnScreen(square + Vector3{-10, 0, 0})), player.MoveBy({-60, 0});
                 },
                 [&] { player.Release(); });
         }},
    };
    for (const auto& [name, steer] : ways) {
        SCOPED_TRACE(name);
        Put(HostTank(), square);
        steer();
        player.Wait(1);
        const Vector3 rest = HostTank().Position();
        EXPECT_LT(rest.X, square.X - 10);
        EXPECT_NEAR(rest.Z, square.Z, 6);
        player.Wait(1);
        EXPECT_LT(Distance(Tank().Position(), rest), 0.2f);
    }
}

TEST_F(PlayingTest, APathLeadsRoundATankThatCoversItsCorner) {
    PlayInPeace();
    Controller().MoveToPosition(square + Vector3{-23, 0, -51}, true);
    player.Wait(0.1f);
    ASSERT_GT(Controller().TravelPath().size(), 2u);
    const Vector3 goal = Controller().TravelPath().back();
    EXPECT_FALSE(Controller().IsAtPathfindingTargetLocation());
    HostEnemy().SetPosition(Controller().TravelPath().at(1));
    player.WaitUntil([&] { return Distance(Tank().Position(), goal) < 3; }, 20, "the arrival");
}

TEST_F(PlayingTest, ALateWordThatTheCommandBeforeHasEndedDoesNotEndAPath) {
    PlayInPeace();
    Controller().MoveToPosition(square + Vector3{-23, 0, -51}, true);
    const Vector3 goal = Controller().TravelPath().back();
    const auto command = [] { return Tank().MovementMotor()->CurrentCommand(); };
    player.WaitUntil([&] { return command() && command()->TargetPoint == goal; }, 20, "the last stretch");
    const Vector3 corner = Tank().Position();
    ASSERT_GT(Distance(corner, goal), 10);
    player.Wait(0.2f);  // the server has echoed the command
    Tell<FromServer::TankMovementMotorSynchronization>([&](auto& m) {
        m.System = Common::TargetingSystem::Movement, m.Position = corner, m.Rotation = Tank().Rotation();
        m.FinishedTick = m.Tick = command()->StartTick - 1;
    });
    player.WaitUntil([&] { return Distance(Tank().Position(), goal) < 3; }, 10, "the arrival");
}

TEST_F(PlayingTest, ACorrectionAcrossAWallIsAsSmoothAsAnyOther) {
    PlayInPeace();
    SceneObject* wall = SceneObject::Create("Wall");
    wall->SetLayer(Engine::Layers::EnvironmentOpaque);
    wall->SetPosition(square + Vector3{-4, 0, 0});
    wall->AddComponent<Engine::BoxCollider>()->SetSize({1, 8, 20});
    player.Wait(0.1f);
    Tank().SetPosition(square + Vector3{-8, 0, 0});
    Tell<FromServer::TankMovementMotorSynchronization>([](auto& m) {
        m.System = Common::TargetingSystem::Movement, m.Tick = Match().CurrentTick(), m.Position = square;
    });
    Vector3 before = square + Vector3{-8, 0, 0};
    for (int tick = 0; tick < 32; ++tick) {
        ASSERT_LT(Distance(before, Tank().Position()), 0.35f);
        before = Tank().Position();
        player.Wait(Match().SecondsPerTick());
    }
    EXPECT_LT(Distance(Tank().Position(), square), 0.2f);
}

TEST_F(PlayingTest, ATankRestsWhereItsStopArrivesTogetherWithItsLastState) {
    PlayInPeace();
    const Vector3 rest = square + Vector3{-15, 0, 0};
    Put(HostEnemy(), rest);
    const auto order = [](Common::TargetingType type) {
        Tell<FromServer::UnitMovementMotorTarget>([&](auto& m) {
            m.InstanceId = HostEnemy().InstanceId(), m.System = Common::TargetingSystem::Movement;
            m.TargetingType = type, m.TargetDirection = -Vector3::Forward;
        });
    };
    order(Common::TargetingType::Direction);
    player.Wait(0.6f);
    ASSERT_GT(Distance(OnClient(HostEnemy()).Position(), rest), 0.5f);
    order(Common::TargetingType::None);
    Tell<FromServer::TankMovementMotorSynchronization>([&](auto& m) {
        m.InstanceId = HostEnemy().InstanceId(), m.System = Common::TargetingSystem::Movement;
        m.Tick = Match().CurrentTick() - 15, m.Position = rest;
    });
    player.Wait(2);
    EXPECT_LT(Distance(OnClient(HostEnemy()).Position(), rest), 0.2f);
}

TEST_F(PlayingTest, NoWallKeepsATankFromWhereTheServerHasPutIt) {
    PlayInPeace();
    for (int place = 0; place < 24; ++place) {
        const Vector3 way = Quaternion::AngleAxis(float(place * 50), Vector3::Up) * Vector3{0, 0, float(3 + place * 2)};
        HostTank().SetPosition(
            Engine::Navigation::Sample(square + way, 30, Core::NavMeshLayerMask::DefaultLayerMask).value());
        player.Wait(2);
        EXPECT_LT(Distance(Tank().Position(), HostTank().Position()), 0.2f) << place;
    }
}

TEST_F(PlayingTest, TheCameraShowsEveryAttackRangeAndTanksLargeEnough) {
    PlayInPeace(4);
    SteerByTouch();
    player.Wait(0.5f);
    float tankReach = 0;
    for (const auto* tank : Match().Map().Tanks()) tankReach = std::max(tankReach, tank->AttackRange);
    float longestReach = tankReach + 3;  // with a scope
    for (const auto& unit : Match().AllUnits()) longestReach = std::max(longestReach, unit->AttackRange());

    const auto at = [](int degrees, float reach) {
        const Vector3 direction = Quaternion::AngleAxis(float(degrees), Vector3::Up) * Vector3::Forward;
        return OnScreen(Tank().Position() + direction * (reach + Tank().AttackableRadius()));
    };
    const auto cover = [](Vector2 pixel) {
        const SceneObject* uppermost = UppermostAt(pixel);
        return uppermost && uppermost->GetComponent<Engine::Rectangle>() ? PathOf(uppermost) : "";
    };
    for (int degrees = -180; degrees < 180; degrees += 5) {
        SCOPED_TRACE(degrees);
        const Vector2 edge = at(degrees, longestReach + 2);
        EXPECT_TRUE(edge.X > 0 && edge.X < Screen::Width && edge.Y > 0 && edge.Y < Screen::Height);
        // Up and down the lanes nothing hides whom a gun reaches; beside them the buttons lie.
        const bool isAhead = std::abs(degrees) < 60 || std::abs(degrees) > 160;
        EXPECT_EQ(cover(at(degrees, isAhead ? longestReach : tankReach)), "");
    }
    constexpr float shortestTank = 4.2f;
    EXPECT_GE(OnScreen(square + Vector3{shortestTank, 0, 0}).X - OnScreen(square).X, 50);
}

TEST_F(PlayingTest, APadDoesAllThatABattleNeeds) {
    PlayInPeace();
    Put(HostEnemy(), square + Vector3{-15, 0, 0});
    player.PressKey("PadB");
    EXPECT_EQ(Controller().SelectedUnit().get(), &OnClient(HostEnemy()));
    player.PressKey("PadA");
    player.WaitUntil([] { return HostEnemy().HullPoints() < HostEnemy().MaxHullPoints(); }, 5, "a hit");
    player.PressKey("PadBack");
    player.WaitUntil([] { return !Controller().AttackedUnit(); }, 1, "the end of the attack");

    // A button that is held aims with the right stick; a trigger counts as a button.
    const auto awaitCooldown = [&](size_t slot) {
        player.WaitUntil([=] { return Tank().Skills()[slot]->Skill()->CooldownFinishedTime > Match().CurrentTick(); },
                         5, "the skill");
    };
    Input::SetAxis("RightHorizontal", -1);
    player.PressKey("PadLeftShoulder", 1);
    awaitCooldown(0);
    player.Wait(2);
    HostTank().SetEnergyPoints(1e6);
    Input::SetAxis("RightTrigger", 1);
    player.Wait(1);
    Input::SetAxis("RightTrigger", 0);
    awaitCooldown(3);
    Input::SetAxis("RightHorizontal", 0);

    player.Wait(5);
    player.PressKey("PadBack");
    player.Wait(1);
    player.PressKey("PadStart");
    player.WaitUntil([] { return Tank().IsInBase(); }, 15, "the recall");
}

TEST_F(PlayingTest, AKeyThatIsReleasedWhileSteeringIsLockedStopsTheTankAfterwards) {
    PlayInPeace();
    auto& stun = const_cast<Core::ModifierSpecification&>(
        dynamic_cast<const Core::ModifierSpecification&>(*Match().FindModifierSpecification("Stunned")));
    const auto effects = std::exchange(stun.BoolAttributeModifiersLevels,
                                       Authored<Core::ModifierSpecification>(R"(<ModifierSpecification>
        <BoolAttributeModifierList Entries="MovementUserInputDisabled"/></ModifierSpecification>)")
                                           .BoolAttributeModifiersLevels);
    // Before the client has heard of the lock, and after.
    for (const float delay : {0.f, 0.5f}) {
        Put(HostTank(), square);
        Input::SetKey("S", true);
        player.Wait(0.5f);
        HostTank().AddModifier(stun, HostEnemy());
        player.Wait(delay);
        Input::SetKey("S", false);
        player.Wait(3);
        const Vector3 rest = HostTank().Position();
        player.Wait(1);
        EXPECT_EQ(HostTank().Position(), rest) << delay;
    }
    stun.BoolAttributeModifiersLevels = effects;
}

TEST_F(PlayingTest, ANewKeyEndsAPathAndTheReleaseOfAnOldOneDoesNot) {
    PlayInPeace();
    SteerByTouch();
    const auto driveWest = [&] { Controller().MoveToPosition(square + Vector3{-15, 0, 0}, true); };
    driveWest();
    player.Wait(0.5f);
    player.PressKey("D", 1);
    EXPECT_GT(HostTank().Position().X, square.X);

    Input::SetKey("D", true);
    player.Wait(0.2f);
    driveWest();
    player.Wait(0.2f);
    Input::SetKey("D", false);
    player.WaitUntil([] { return HostTank().Position().X < square.X - 12; }, 10, "the end of the path");
}

TEST_F(PlayingTest, AThumbThatRestsOnTheStickOverADeathDrivesOnAfterwards) {
    PlayInPeace();
    player.Press("VirtualJoystick");
    player.MoveBy({80, 0});
    player.Wait(0.5f);
    HostTank().SetHullPoints(0);
    player.WaitUntil([] { return Tank().IsDead(); });
    player.WaitUntil([] { return Tank().IsAlive(); }, 60, "the respawn");
    const Vector3 start = HostTank().Position();
    player.Wait(1.5f);
    EXPECT_GT(Distance(HostTank().Position(), start), 2);
}

TEST_F(PlayingTest, TheEndOfATouchDoesNotReachIntoTheNextOne) {
    PlayInPeace();
    const TouchInputController& touches = *Controller().touchInputController;
    player.TapAt({500, 400});
    player.PressAt({500, 400}, 0);
    player.PressAt({540, 400}, 1);
    player.MoveBy({200, 0}, 1);
    player.Wait(0.3f);
    EXPECT_TRUE(touches.IsTwoFingerTouch());
    player.Release(0);
    player.Release(1);
    player.Wait(0.3f);
    EXPECT_FALSE(touches.IsTwoFingerTouch());
}

TEST_F(PlayingTest, OnlyADeveloperStopsTimeByAKeyOrByMovingAWatchedObject) {
    PlayInPeace();
    SceneObject* watched = SceneObject::Create();
    watched->AddComponent<Core::BreakOnMove>();
    const auto timePasses = [&] {
        const uint32_t tick = Host().CurrentTick();
        player.Wait(0.2f);
        return Host().CurrentTick() > tick;
    };
    for (const bool isDeveloper : {true, false}) {
        Engine::Device::Current().RunsInEditor = isDeveloper;
        EXPECT_TRUE(timePasses());
        watched->SetPosition(watched->Position() + Vector3::Up);
        player.Wait(0.1f);
        for (const bool runs : {false, true, false}) {
            EXPECT_EQ(timePasses(), runs || !isDeveloper);
            player.PressKey("P");
        }
    }
}

TEST_F(PlayingTest, ATankMovesEvenlyAtAnyFrameRate) {
    PlayInPeace();
    for (const int rate : {24, 60, 144}) ExpectEvenDrive(rate);
}

TEST_F(PlayingTest, AClientThatHasBeenOpenForWeeksPlaysLikeANewOne) {
    for (const int days : {6, 14, 60}) {
        SCOPED_TRACE(days);
        Engine::Loop::Frame(days * 24.0 * 60 * 60);
        PlayInPeace();
        ExpectEvenDrive(60);
        EXPECT_LT(Match().SimulationPing(), 0.1f);
        player.Quit();
    }
}

TEST_F(PlayingTest, TheCompanionKeepsUpWithItsTank) {
    PlayInPeace();
    player.PressKey("S", 3);
    ASSERT_LT(Tank().Position().Z, square.Z - 15);
    EXPECT_TRUE(std::ranges::any_of(SceneObject::FindComponents<Core::TankDrone>(), [](const auto& drone) {
        return Distance(drone->Object()->Position().Flat(), Tank().Position().Flat()) < 7;
    }));
}

TEST_F(PlayingTest, EnemiesOutOfSightOrInAHideoutAreNotDrawn) {
    PlayInPeace();
    const Vector3 hideout = Engine::Require(SceneObject::Find("Middle Hideout Team01")).Position();
    const struct {
        Vector3 Own, Enemy;
        bool IsDrawn;
    } rows[] = {{square, square + Vector3{-20, 0, 0}, true},
                {square, square + Vector3{35, 0, 40}, false},
                {hideout + Vector3{20, 0, 0}, hideout, false},
                {hideout + Vector3{20, 0, 0}, hideout + Vector3{30, 0, 0}, true}};
    for (const auto& row : rows) {
        Put(HostTank(), row.Own);
        Put(HostEnemy(), row.Enemy);
        player.Wait(2);
        EXPECT_EQ(HasDrawnParts(OnClient(HostEnemy())), row.IsDrawn) << row.Enemy.X;
    }
}

TEST_F(PlayingTest, TwoFingersLeaveNeitherCameraNorKeysStuck) {
    PlayInPeace();
    SteerByTouch();
    CachedPrefs::Controls::AdvancedCameraEnabled.Set(true);
    player.PressAt({500, 250}, 0);
    player.MoveBy({40, 0}, 0);
    player.PressAt({580, 250}, 1);
    for (int move = 0; move < 4; ++move) player.MoveBy({40, 0}, 0), player.MoveBy({40, 0}, 1);
    EXPECT_GT(Distance(CameraFocus(), Tank().Position()), 5);

    HostTank().SetHullPoints(0);
    player.Wait(1);
    player.Picture("match-dead");
    player.Release(0);
    player.Release(1);
    player.WaitUntil([] { return Tank().IsAlive(); }, 60, "the respawn");
    player.Wait(2);
    const Vector3 spawn = Tank().Position();
    player.PressKey("W", 2);
    EXPECT_GT(Distance(Tank().Position(), spawn), 5);
    EXPECT_LT(Distance(CameraFocus(), Tank().Position()), 1);
}

TEST_F(PlayingTest, ASecondFingerEndsTheDriveOfTheFirst) {
    PlayInPeace();
    SteerByTouch();
    player.PressAt({500, 250}, 0);
    player.MoveBy({40, 0}, 0);
    player.Wait(0.5f);
    ASSERT_GT(Distance(HostTank().Position(), square), 1);
    player.PressAt({580, 250}, 1);
    player.MoveBy({10, 0}, 0);
    player.Release(0);
    player.Release(1);
    player.Wait(2);
    const Vector3 rest = HostTank().Position();
    player.Wait(1);
    EXPECT_EQ(HostTank().Position(), rest);
}

TEST_F(PlayingTest, WhoLooksAroundWithTwoFingersStillGetsWhereHeHasTapped) {
    PlayInPeace();
    SteerByTouch();
    Controller().MoveToPosition(square + Vector3{-25, 0, 0}, true);
    player.PressAt({500, 250}, 0);
    player.PressAt({560, 250}, 1);
    for (int move = 0; move < 40; ++move) player.MoveBy({5, 0}, move % 2);
    player.Release(0);
    player.Release(1);
    player.WaitUntil([] { return HostTank().Position().X < square.X - 23; }, 10, "the end of the path");
}

using LongPlayingTest = PlayingTest;

TEST_F(LongPlayingTest, SceneryHidesNoTank) {
    PlayInPeace();
    Engine::Quality::SetLevel(7);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Engine::Window::Open({"Test", Screen::Width, Screen::Height, false, false});
    const auto visiblePixels = [&](const Vector3& place) {
        Tank().SetPosition(place);
        player.Wait(0.1f);
        const Engine::Picture with = Engine::Window::Capture();
        const auto parts = Tank().ModelObject()->GetComponentsInChildren<Engine::MeshRenderer>();
        const SceneObject* ring = Tank().ModelObject()->GetComponentInChildren<UnitMarks>()->Object();
        for (auto* part : parts) part->SetEnabled(part->Object()->Parent() == ring);
        const Engine::Picture without = Engine::Window::Capture();
        for (auto* part : parts) part->SetEnabled(true);
        return std::inner_product(with.Pixels.begin(), with.Pixels.end(), without.Pixels.begin(), 0.f, std::plus(),
                                  std::not_equal_to());
    };
    const float inTheOpen = visiblePixels(square);
    ASSERT_GT(inTheOpen, 1000);

    // The camera looks north, so the worst places are those against the north side of something.
    const auto isDrivable = [](const Vector3& point) {
        return Engine::Navigation::Sample(point, 0, Core::NavMeshLayerMask::DefaultLayerMask).has_value();
    };
    int places = 0;
    for (float x = 70; x < 430; x += 12) {
        for (Vector3 place{x, square.Y, 40}; place.Z < 450; place.Z += 0.5f) {
            std::vector<Vector3> path;
            if (!isDrivable(place) || isDrivable(place - Vector3{0, 0, 0.5f}) ||
                !Engine::Navigation::Path(square, place, Core::NavMeshLayerMask::DefaultLayerMask, path) ||
                Distance(path.back(), place) > 1) {
                continue;
            }
            ++places;
            EXPECT_GT(visiblePixels(place), 0.7f * inTheOpen) << place.X << ' ' << place.Z;
        }
    }
    EXPECT_GT(places, 80);
    Engine::Window::Close();
}

TEST_F(LongPlayingTest, AWholeMatchOfBotsEndsWithTheServersState) {
    Play(4);
    Host().InstallAI(HostTank());
    const auto isOver = [] { return Host().GameState() > Common::ServerMapState::InMatch; };
    for (int seconds = 0; !isOver() && seconds < 40 * 60; ++seconds) {
        player.Wait(1);
        if (seconds % 60 == 45) player.Picture("bots-" + std::to_string(seconds / 60));
    }
    ASSERT_TRUE(isOver());
    Host().OnNetworkSync.Run();  // a server keeps the last few ticks to itself
    player.Wait(1);
    ExpectSameAsOnServer();
}

}  // namespace
}  // namespace Vornholt::Game::Client
