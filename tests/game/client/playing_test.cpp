#include "client/context/cached_prefs.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/render/screen.h"
#include "game/client/control/track_unit_controller.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/visuals/unit_behaviours.h"
#include "support/player/match_fixture.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/skill_button_manager.h"

namespace Vornholt::Game::Client {
namespace {

using Engine::Input;
using Engine::Screen;

class PlayingTest : public MatchFixture {
protected:
    void SteerByTouch() {
        CachedPrefs::Controls::ControlType.Set(ControlType::Touch);
        UI::HudManager::Current().SkillButtonManager->SetControlMode(ControlType::Touch);
    }
    static Vector3 CameraFocus() { return TrackUnitController::Current().trackingCameraTarget->Object()->Position(); }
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
    HostEnemy().SetPosition(Controller().TravelPath().at(1));
    player.WaitUntil([&] { return Distance(Tank().Position(), goal) < 3; }, 20, "the arrival");
}

TEST_F(PlayingTest, NoWallKeepsATankFromWhereTheServerHasPutIt) {
    PlayInPeace();
    for (int place = 0; place < 30; ++place) {
        const Vector3 way = Quaternion::AngleAxis(float(place * 50), Vector3::Up) * Vector3{0, 0, float(3 + place * 2)};
        Put(HostTank(), Engine::Navigation::Sample(square + way, 30, Core::NavMeshLayerMask::DefaultLayerMask).value());
        EXPECT_LT(Distance(Tank().Position(), HostTank().Position()), 0.2f) << place;
    }
}

TEST_F(PlayingTest, TheCameraShowsEveryAttackRangeAndTanksLargeEnough) {
    PlayInPeace();
    for (const auto* tank : Match().Map().Tanks()) {
        for (int degrees = 0; degrees < 360; degrees += 15) {
            const Vector3 way = Quaternion::AngleAxis(float(degrees), Vector3::Up) * Vector3::Forward;
            const Vector2 edge = OnScreen(Tank().Position() + way * (tank->AttackRange + 4));
            EXPECT_TRUE(edge.X > 0 && edge.X < Screen::Width && edge.Y > 0 && edge.Y < Screen::Height) << tank->Id;
        }
    }
    constexpr float shortestTank = 4.2f;
    EXPECT_GE(OnScreen(square + Vector3{shortestTank, 0, 0}).X - OnScreen(square).X, 50);
}

TEST_F(PlayingTest, ATankMovesEvenlyAtAnyFrameRate) {
    PlayInPeace();
    HostTank().SetRotation(Quaternion::AngleAxis(180, Vector3::Up));
    for (const double rate : {24, 60, 144}) {
        Put(HostTank(), square + Vector3{0, 0, 30});
        Input::SetKey("S", true);
        player.Wait(1.5f);
        for (int frame = 0; frame < rate; ++frame) {
            const Vector3 before = Tank().ModelObject()->Position();
            Engine::Loop::Frame(1 / rate);
            const double speed = Distance(before, Tank().ModelObject()->Position()) * rate;
            ASSERT_NEAR(speed, Tank().DriveSpeed(), 0.1 * Tank().DriveSpeed()) << rate;
            ASSERT_LT(Distance(CameraFocus().Flat(), Tank().ShownPosition().Flat()), 0.01f);
        }
        Input::SetKey("S", false);
        player.Wait(1);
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

using LongPlayingTest = PlayingTest;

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
