#include <ranges>

#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "hud_fixture.h"
#include "ui/hud/skill_button.h"
#include "ui/hud/skill_button_view.h"
#include "ui/hud/switch_control_command.h"
#include "ui/hud/virtual_joystick.h"

namespace Vornholt::UI {
namespace {

using Engine::Input;
using Engine::Navigation;

constexpr int allAreas = -1;

bool IsClear(const Vector3& from, const Vector3& to) { return !Navigation::Raycast(from, to, allAreas).Stopped; }

bool IsRoomy(const Vector3& place) {
    return Navigation::Sample(place, 0.5f, allAreas) && IsClear(place - Vector3{3, 0, 0}, place + Vector3{3, 0, 0}) &&
           IsClear(place - Vector3{0, 0, 3}, place + Vector3{0, 0, 3});
}

class ControlsTest : public HandsFixture {
protected:
    void SetUp() override {
        PlayInPeace();
        ChooseControls(GetParam().Controls);
    }

    /// The nearest such place to the square.
    static Vector3 FindPlace(const std::function<bool(const Vector3&)>& suits) {
        for (float distance = 0; distance < 60; distance += 2) {
            for (float degrees = 0; degrees < 360; degrees += 15) {
                const Vector3 place = square + Quaternion::AngleAxis(degrees, Vector3::Up) * Vector3{distance, 0, 0};
                if (suits(place)) return place;
            }
        }
        throw std::logic_error("The map has no such place");
    }
    /// With nothing in the way to the west.
    static Vector3 Field() {
        return FindPlace([](const Vector3& place) {
            return std::ranges::all_of(std::views::iota(0, 8), [&](int i) {
                return IsRoomy(place - Vector3{3.f * float(i), 0, 0});
            });
        });
    }

    /// The first skill, at the enemy to the west.
    void Aim() {
        if (!HasStick()) {
            Use("SkillButton1", "1");
            return Click(OnScreen(HostEnemy().Position()));
        }
        const float range = HostTank().Skills()[0].Skill()->Specification().GetRange(0);
        const float share = Distance(HostTank().Position(), HostEnemy().Position()) / range;
        player.Press("SkillButton1", Pointer());
        player.MoveBy({-200, 0}, Pointer());
        const float stickPixels =
            player.PlaceOf(player.WaitFor("Stick")).X - player.PlaceOf(player.WaitFor("StickKnob")).X;
        player.MoveBy({200 - stickPixels * std::min(share, 1.f), 0}, Pointer());
        player.Picture("aim-" + HostTank().Skills()[0].Skill()->Specification().Id);
        player.Release(Pointer());
    }
};

TEST_P(ControlsTest, HeKillsABot) {
    Put(HostTank(), Field());
    Put(HostEnemy(), Field() + Vector3{-16, 0, 0});
    HostEnemy().SetHullPoints(200);
    HasStick() ? Use("AttackButton", "Q") : Click(OnScreen(HostEnemy().Position()));
    player.WaitUntil([] { return HostTank().Kills() == 1; }, 20, "the kill");
    player.WaitForText("FIRST");
    player.WaitForText("1 / 0 / 0");
}

TEST_P(ControlsTest, HeDrivesRoundAWall) {
    const Vector3 way{0, 0, -16};
    std::vector<Vector3> corners;
    const Vector3 start = FindPlace([&](const Vector3& place) {
        return IsRoomy(place) && IsRoomy(place + way) && !IsClear(place, place + way) &&
               Navigation::Path(place, place + way, allAreas, corners) && corners.size() < 7;
    });
    Put(HostTank(), start);
    player.Wait(1);
    if (!HasStick()) Click(OnScreen(start + way));
    if (HasStick() && !HasKeys()) player.Press("VirtualJoystick");
    Vector2 deflection;
    player.WaitUntil(
        [&] {
            Navigation::Path(*Navigation::Sample(Tank().Position(), 4, allAreas), start + way, allAreas, corners);
            const auto next = std::ranges::find_if(corners, [](auto& c) { return Distance(c, Tank().Position()) > 2; });
            if (next == corners.end() || Distance(HostTank().Position(), start + way) < 3) return true;
            const Vector3 heading = (*next - Tank().Position()).Normalized();
            if (HasStick() && HasKeys()) {
                for (const auto& [key, share] :
                     {std::pair{"W", heading.Z}, {"S", -heading.Z}, {"D", heading.X}, {"A", -heading.X}})
                    Input::SetKey(key, share > 0.38f);
            } else if (HasStick()) {
                const Vector2 wanted{80 * heading.X, 80 * heading.Z};
                player.MoveBy(wanted - std::exchange(deflection, wanted));
            }
            return false;
        },
        20, "the arrival");
    EXPECT_LT(Distance(HostTank().Position(), start + way), 4);
}

TEST_P(ControlsTest, ASkillOfEveryTargetingKindLands) {
    const Vector3 field = Field();
    bool isHit = false;
    const auto hits = HostEnemy().OnDamage.Subscribe([&](auto&, const auto& hit) { isHit |= !hit.IsAutoAttack; });
    const struct {
        const char* Skill;
        bool NeedsAim;
        float EnemyDistance;
    } rows[] = {{"Tank002Quake", false, 7},       // Direct
                {"Tank024Tremor", true, 18},      // Area
                {"Tank024SiegeRound", true, 18},  // Direction
                {"Tank006Siphon", true, 14},      // Unit
                {"Tank002Charge", true, 11}};     // AreaRangeOnly
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Skill);
        GiveSkill(row.Skill);
        HostEnemy().SetHullPoints(HostEnemy().MaxHullPoints());
        Put(HostTank(), field);
        Put(HostEnemy(), field + Vector3{-row.EnemyDistance, 0, 0});
        isHit = false;
        // The left thumb rests on the stick all the while.
        const bool holdsStick = HasStick() && !HasKeys();
        if (holdsStick) player.Press("VirtualJoystick"), player.MoveBy({-40, 0}), player.MoveBy({40, 0});
        row.NeedsAim ? Aim() : Use("SkillButton1", "1");
        player.WaitUntil([&] { return isHit; }, 4, row.Skill);
        if (holdsStick) player.Release();
        player.Wait(5);
    }
}

TEST_P(ControlsTest, HeCeasesFireWhileASkillIsWoundUp) {
    const Vector3 field = Field();
    for (const char* skill : {"Tank002Quake", "Tank001Meltdown", "Tank007Killshot", "Tank001Spray"}) {
        SCOPED_TRACE(skill);
        GiveSkill(skill);
        HostEnemy().SetHullPoints(HostEnemy().MaxHullPoints());
        Put(HostTank(), field);
        Put(HostEnemy(), field + Vector3{-10, 0, 0});
        HasStick() ? Use("AttackButton", "Q") : Click(OnScreen(HostEnemy().Position()));
        player.WaitFor("CancelAttackButton");
        HostTank().ActivateUnitSkill(*HostTank().Skills()[0].Skill(), Vector3{-1, 0, 0}, HostEnemy().InstanceId(),
                                     HostEnemy().Position());
        player.WaitUntil([] { return HostTank().HasModifier("Braced"); }, 2, "the wind-up");
        player.Wait(0.1f);
        EXPECT_FALSE(player.Sees("RecallButton")) << "he would go home";
        Use("CancelAttackButton", "C");
        player.Wait(2);
        EXPECT_FALSE(HostTank().AutoAttack()->AutoAttackEnabled());
        EXPECT_TRUE(player.Sees("RecallButton"));
    }
}

INSTANTIATE_TEST_SUITE_P(, ControlsTest, HandsFixture::AllHands(), HandsFixture::NameOf);

using AttackOrderTest = HudFixture;

TEST_F(AttackOrderTest, AnOrderToAttackATowerEndsWithTheTank) {
    PlayInPeace();
    const auto tower = std::ranges::find_if(Match().AllUnits(), [](const auto& unit) {
        return unit->Team() == HostEnemy().Team() && unit->SpecificationId() == "TowerDefense";
    });
    for (const bool isUnderWay : {false, true}) {
        Controller().SetSelectedUnit(*tower);
        if (isUnderWay) HostTank().SetHullPoints(0);  // the client has not heard of it
        Controller().AttackSelectedUnit();
        player.Wait(0.5f);
        if (!isUnderWay) GetKilled();
        player.WaitUntil([] { return Tank().IsAlive(); }, 60, "the respawn");
        player.Wait(1);
        EXPECT_TRUE(player.Sees("RecallButton")) << isUnderWay;
    }
}

TEST_F(AttackOrderTest, ATankByTouchFollowsATargetThatFleesDuringItsWindUp) {
    PlayInPeace();
    ChooseControls(ControlType::Touch);
    GiveSkill("Tank002Quake");
    Put(HostEnemy(), square + Vector3{-10, 0, 0});
    player.TapAt(OnScreen(HostEnemy().Position()));
    player.WaitFor("CancelAttackButton");
    player.PressKey("1");
    player.WaitUntil([] { return HostTank().HasModifier("Braced"); }, 2, "the wind-up");
    HostEnemy().SetPosition(square + Vector3{-34, 0, 0});
    player.Wait(4);
    EXPECT_LT(HostTank().Position().X, square.X - 3);
    EXPECT_TRUE(player.Sees("CancelAttackButton"));
}

TEST_F(AttackOrderTest, WhoCeasesFireWhileHisTargetDiesDoesNotAttackTheNextOne) {
    PlayInPeace(2);
    const auto enemies = Host().GetTanksOfTeam(HostEnemy().Team());
    Put(*enemies[0], square + Vector3{-12, 0, 0});
    Put(*enemies[1], square + Vector3{-12, 0, 8});
    for (const bool ceases : {true, false}) {
        Controller().SetSelectedUnit(Match().Find<Game::Client::ClientTank>(enemies[ceases]->InstanceId()));
        Controller().AttackSelectedUnit();
        player.WaitFor("CancelAttackButton");
        enemies[ceases]->SetHullPoints(0);  // the client has not heard of it
        if (ceases) Controller().StopAttacking();
        player.Wait(0.5f);
        EXPECT_NE(HostTank().AutoAttack()->AutoAttackEnabled(), ceases);
        player.WaitUntil([&] { return enemies[ceases]->IsAlive(); }, 60, "the respawn");
        Put(*enemies[ceases], square + Vector3{-12, 0, 0});
    }
}

TEST_F(AttackOrderTest, ADoubleTapOnTheSelectedEnemyAttacksHim) {
    PlayInPeace();
    CachedPrefs::Controls::AttackDoubleTapEnabled.Set(true);
    Put(HostEnemy(), square + Vector3{-15, 0, 0});
    for (const ControlType type : {ControlType::Touch, ControlType::Thumb}) {
        ChooseControls(type);
        Controller().SetSelectedUnit(Match().Find<Game::Client::ClientTank>(HostEnemy().InstanceId()));
        for (int tap = 0; tap < 2; ++tap) player.TapAt(OnScreen(HostEnemy().Position())), player.Wait(0.1f);
        player.Wait(0.5f);
        EXPECT_TRUE(HostTank().AutoAttack()->AutoAttackEnabled()) << int(type);
        Controller().StopAttacking();
        player.Wait(0.5f);
    }
}

using SkillButtonTest = HudFixture;

TEST_F(SkillButtonTest, ATapAimsWithinRangeInEveryDirection) {
    PlayInPeace();
    for (int degrees = 5; degrees < 360; degrees += 50) {
        GiveSkill("Tank005Skip");
        HostTank().SetRotation(Quaternion::AngleAxis(float(degrees), Vector3::Up));
        Put(HostTank(), square + Vector3{10, 0, 10});
        player.Tap("SkillButton1");
        player.WaitUntil([] { return !HostTank().Skills()[0].Skill()->Ready(); }, 3, "the skill");
    }
}

TEST_F(SkillButtonTest, ThePadsStickPushedUpAimsNorth) {
    PlayInPeace();
    for (const ControlType type : {ControlType::Thumb, ControlType::Touch}) {
        ChooseControls(type);
        GiveSkill("Tank024Tremor");
        player.Wait(0.5f);
        Input::SetAxis("RightVertical", 1);
        Input::SetKey("PadLeftShoulder", true);
        player.Wait(1);
        EXPECT_GT(Controller().ImpactMarker->Position().Z, Tank().Position().Z + 20);
        Input::SetKey("PadLeftShoulder", false);
        player.WaitUntil([] { return !HostTank().Skills()[0].Skill()->Ready(); }, 3, "the skill");
        Input::ReleaseAll();
    }
}

TEST_F(SkillButtonTest, AShortPressOfThePadUsesASkillOnTheSelectedEnemy) {
    PlayInPeace();
    for (const ControlType type : {ControlType::Thumb, ControlType::Touch}) {
        SCOPED_TRACE(int(type));
        ChooseControls(type);
        GiveSkill("Tank006Siphon");
        const float range = HostTank().Skills()[0].Skill()->Specification().GetRange(0);
        Put(HostEnemy(), square - Vector3{range + 5, 0, 0});
        Controller().SetSelectedUnit(Match().Find<Game::Client::ClientTank>(HostEnemy().InstanceId()));
        player.PressKey("PadLeftShoulder", 0.1f);
        EXPECT_TRUE(player.Reads("too far away"));
        Put(HostEnemy(), square - Vector3{range - 5, 0, 0});
        player.PressKey("PadLeftShoulder", 0.1f);
        player.WaitUntil([] { return !HostTank().Skills()[0].Skill()->Ready(); }, 3, "the skill");
    }
}

TEST_F(SkillButtonTest, WhoHammersOnAButtonUsesTheSkill) {
    PlayInPeace();
    for (const char* skill : {"Tank002Quake", "Tank006Siphon"}) {  // Direct, and a Unit skill for enemies only
        GiveSkill(skill);
        Put(HostEnemy(), square + Vector3{-7, 0, 0});
        Controller().SetSelectedUnit(Match().Find<Game::Client::ClientTank>(HostEnemy().InstanceId()));
        player.Wait(0.5f);
        for (int taps = 0; taps < 2; ++taps) player.Tap("SkillButton1");
        player.WaitUntil([] { return !HostTank().Skills()[0].Skill()->Ready(); }, 3, skill);
        player.Wait(2);
    }
}

TEST_F(SkillButtonTest, WhoHammersOnRecallGoesHome) {
    PlayInPeace();
    for (const float pause : {0.f, 0.1f, 0.25f, 0.4f}) {
        for (const bool byKey : {false, true}) {
            Put(HostTank(), square);
            for (int tap = 0; tap < 7; ++tap, player.Wait(pause)) {
                byKey ? player.PressKey("B") : player.Tap("RecallButton");
            }
            player.Wait(0.5f);
            EXPECT_TRUE(HostTank().HasModifier("Recalling")) << pause << byKey;
            player.PressKey("W", 0.5f);
            player.Wait(0.5f);
            EXPECT_FALSE(HostTank().HasModifier("Recalling"));
        }
    }
}

TEST_F(SkillButtonTest, WhoFleesFromAFightRecallsByKeyOrPad) {
    PlayInPeace();
    for (const ControlType type : {ControlType::Thumb, ControlType::Touch}) {
        ChooseControls(type);
        for (const auto& [key, seconds] : {std::pair{"B", 0.f}, {"PadStart", 0.1f}, {"PadStart", 0.4f}}) {
            SCOPED_TRACE(Engine::Format("{0} {1} {2}", type, key, seconds));
            Put(HostTank(), square);
            Put(HostEnemy(), square + Vector3{-30, 0, 0});  // so that his tank follows him
            Controller().SetSelectedUnit(Match().Find<Game::Client::ClientTank>(HostEnemy().InstanceId()));
            Controller().AttackSelectedUnit();
            player.WaitFor("CancelAttackButton");
            player.PressKey(key, seconds);
            player.Wait(2);
            EXPECT_TRUE(HostTank().HasModifier("Recalling"));
            EXPECT_TRUE(player.Sees("RecallButton"));
            player.PressKey("W", 0.5f);
            player.Wait(0.5f);
        }
    }
}

/// With "Point and go".
class DriveUpTest : public HudFixture {
protected:
    void SetUp() override {
        PlayInPeace(2);
        ChooseControls(ControlType::Touch);
        const auto team = Host().GetTanksOfTeam(Tank().Team());
        mate = team[team[0].get() == &HostTank()];
    }

    /// At a tank that stands so many metres too far to the west.
    void Use(const std::string& skill, ServerTank& target, float metresTooFar = 7) {
        GiveSkill(skill);
        HostTank().SetTokens(100);  // heat
        Put(HostTank(), square);
        Put(target, square - Vector3{Skill().Specification().GetRange(0) + metresTooFar, 0, 0});
        player.PressKey("1");
        player.PressAt(OnScreen(target.Position()));
        player.Release();
    }
    bool IsUsedWithin(float seconds) {
        for (; seconds > 0 && Skill().Ready(); seconds -= 0.1f) player.Wait(0.1f);
        return !Skill().Ready();
    }
    static Game::Server::ServerUserTriggeredSkill& Skill() { return *HostTank().Skills()[0].Skill(); }

    std::shared_ptr<ServerTank> mate;
};

TEST_F(DriveUpTest, AnAimBeginsWithTheFirstTapOnTheButton) {
    GiveSkill("Tank024Tremor");
    Put(HostEnemy(), square - Vector3{10, 0, 0});
    player.Tap("SkillButton1");
    player.TapAt(OnScreen(HostEnemy().Position()));
    EXPECT_TRUE(IsUsedWithin(2));
    EXPECT_FALSE(Controller().AttackedUnit() || Controller().GetActiveSkillButton());

    GiveSkill("Tank001Pool");
    player.Wait(0.5f);
    player.TapTwice("SkillButton1");
    EXPECT_TRUE(IsUsedWithin(2)) << "at his own place";
    EXPECT_FALSE(Controller().GetActiveSkillButton());

    GiveSkill("Tank006Siphon");  // for enemies only
    player.Wait(0.5f);
    player.TapTwice("SkillButton1");
    player.Wait(0.5f);
    EXPECT_TRUE(Controller().GetActiveSkillButton());
}

TEST_F(DriveUpTest, AnAimOutlastsASkillWithoutAimThatWasTappedJustBefore) {
    GiveSkill("Tank002Quake");
    player.Wait(0.5f);
    player.Tap("SkillButton1");
    player.Tap("SkillButton3");  // Tremor
    EXPECT_TRUE(IsUsedWithin(2));
    EXPECT_TRUE(Controller().GetActiveSkillButton());
}

TEST_F(DriveUpTest, ASkillOnWhatIsOutOfReachIsUsedOnArrival) {
    for (const char* skill :
         {"Tank008Embers", "Tank006Siphon", "Tank009Harrier", "Tank024Tremor", "Tank001Pool", "Tank005TimeWell"}) {
        Use(skill, HostEnemy());
        EXPECT_TRUE(IsUsedWithin(4)) << skill;
    }
    Put(HostEnemy(), square + Vector3{0, 0, 25});
    for (const char* skill : {"Tank006Firewall", "Tank009RepairBeam", "Tank009Station"}) {
        Use(skill, *mate);
        EXPECT_TRUE(IsUsedWithin(4)) << skill;
    }
    player.Wait(2);
    Use("Tank008Embers", *mate);
    EXPECT_FALSE(IsUsedWithin(1));
    EXPECT_LT(Distance(HostTank().Position(), square), 0.5f) << "he would drive up for nothing";
}

TEST_F(DriveUpTest, ARockInTheWayKeepsNeitherTheSkillNorTheGunSilent) {
    const struct {
        const char* Skill;
        Vector3 Stand, Target;
        bool IsWithinReach;  // from anywhere
    } rows[] = {{"Tank001Pool", {293.3f, 0, 217.8f}, {322.9f, 0, 232.0f}, true},
                {"Tank005TimeWell", {151.7f, 0, 218.8f}, {147.8f, 0, 191.3f}, true},
                {"Tank005TimeWell", {194.9f, 0, 248.2f}, {182.3f, 0, 273.4f}, false}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Stand.X);
        GiveSkill(row.Skill);
        Put(HostEnemy(), row.Stand + (row.Stand - row.Target).Normalized() * 8);
        Put(HostTank(), row.Stand);
        player.Wait(1);
        player.TapAt(OnScreen(HostEnemy().Position()));
        player.WaitFor("CancelAttackButton");
        player.PressKey("1");
        player.TapAt(OnScreen(row.Target));
        EXPECT_EQ(player.Reads("too far away"), !row.IsWithinReach);
        EXPECT_EQ(IsUsedWithin(4), row.IsWithinReach);
        player.Wait(2);
        HostEnemy().SetHullPoints(HostEnemy().MaxHullPoints());
        player.Wait(3);
        EXPECT_LT(HostEnemy().HullPoints(), HostEnemy().MaxHullPoints());
    }
}

TEST_F(DriveUpTest, ARidgeBeforeTheTargetIsNoReasonToDriveAroundIt) {
    GiveSkill("Tank024Barrage");
    Put(HostTank(), {185.7f, 0, 142.9f});
    player.Wait(1);
    player.PressKey("1");
    player.TapAt(OnScreen({156.4f, 0, 131.0f}));
    EXPECT_TRUE(IsUsedWithin(4)) << "three metres ahead it is near enough";
}

TEST_F(DriveUpTest, AnotherOrderOrTheTargetsDeathGivesTheSkillUp) {
    const std::function<void()> ends[] = {
        [&] {
            player.TapAt(OnScreen(square + Vector3{0, 0, 8}));
        },
        [&] { player.PressKey("W", 0.5f); },
        [&] { HostEnemy().SetHullPoints(0); },
    };
    for (const char* skill : {"Tank008Embers", "Tank024Tremor"}) {
        for (const auto& end : ends) {
            SCOPED_TRACE(Engine::Format("{0} {1}", skill, &end - ends));
            Use(skill, HostEnemy(), 10);
            player.Wait(0.5f);
            end();
            // The ground stays where it is, whoever has died there.
            const bool isAimedAtGround = Skill().Specification().TargetingType == Game::Core::SkillTargetingType::Area;
            EXPECT_EQ(IsUsedWithin(4), isAimedAtGround && HostEnemy().IsDead());
            player.WaitUntil([] { return HostEnemy().IsAlive(); }, 60);
        }
    }
}

TEST_F(SkillButtonTest, AnAimByTouchEndsWithTheTank) {
    PlayInPeace();
    ChooseControls(ControlType::Touch);
    player.PressKey("1");
    ASSERT_TRUE(Controller().GetActiveSkillButton());
    GetKilled();
    EXPECT_FALSE(Controller().GetActiveSkillButton());
    player.PressKey("1");
    EXPECT_FALSE(Controller().GetActiveSkillButton());
}

TEST_F(SkillButtonTest, KeysAndPadRestWhileAnythingLiesOverTheMatch) {
    PlayInPeace();
    GiveSkill("Tank002Quake");
    const auto expectRest = [&] {
        player.PressKey("1");
        player.PressKey("PadLeftShoulder", 0.1f);
        player.PressKey("A", 1);
        EXPECT_TRUE(HostTank().Skills()[0].Skill()->Ready());
        EXPECT_LT(Distance(HostTank().Position(), square), 0.5f);
    };
    player.Tap("ShopButton");
    player.WaitFor("ShopWindow");
    expectRest();
    player.Tap("ShopCloseButton");
    Open("SettingsButton");
    expectRest();
    player.Tap("SettingsCloseButton");
    HudManager::Current().OnSkipTutorial();
    player.Wait(0.5f);
    expectRest();
    player.PressKey("Escape");
    player.TapText("No");
    player.Wait(0.5f);
    player.PressKey("1");
    player.WaitUntil([] { return !HostTank().Skills()[0].Skill()->Ready(); }, 3, "the skill");
}

TEST_F(SkillButtonTest, ATriggerThatIsLetGoInTheShopFiresNothing) {
    PlayInPeace();
    int taps = 0;
    const auto tapped =
        player.WaitFor("SkillButton3").GetComponent<SkillButton>()->OnSingleTap.Subscribe([&] { ++taps; });
    Input::SetAxis("LeftTrigger", 1);
    player.Wait(0.1f);
    player.Tap("ShopButton");
    player.WaitFor("ShopWindow");
    Input::SetAxis("LeftTrigger", 0);
    player.Wait(0.1f);
    player.Tap("ShopCloseButton");
    player.Wait(0.5f);
    EXPECT_EQ(taps, 0);
}

TEST_F(SkillButtonTest, TheTargetButtonsWorkWithEveryControlType) {
    PlayInPeace();
    CachedPrefs::Game::ShowSelectionButtons.Set(true);
    Put(HostEnemy(), square + Vector3{-15, 0, 0});
    for (const ControlType type : {ControlType::Touch, ControlType::Thumb}) {
        ChooseControls(type);
        player.Wait(0.5f);
        player.Picture(Engine::Format("target-buttons-{0}", type));
        player.Tap("SelectEnemy");
        EXPECT_EQ(Controller().SelectedUnit().get(), &OnClient(HostEnemy()));
        player.Tap("SelectFriend");
        EXPECT_EQ(Controller().SelectedUnit().get(), &Tank());
    }
}

TEST_F(SkillButtonTest, AButtonThatVanishesForgetsItsTapAndItsAim) {
    PlayInPeace();
    SceneObject& button = player.WaitFor("SkillButton1");
    const auto blink = [&] {
        button.SetActive(false);
        button.SetActive(true);
    };
    const auto isReady = [] { return HostTank().Skills()[0].Skill()->Ready(); };

    GiveSkill("Tank024Tremor");
    player.Wait(0.5f);
    player.Press("SkillButton1");
    player.MoveBy({-60, 0});
    ASSERT_TRUE(player.Sees("Stick") && Controller().ImpactMarker->ActiveSelf());
    blink();
    EXPECT_FALSE(player.Sees("Stick") || Controller().ImpactMarker->ActiveSelf());
    player.Release();
    player.Wait(2);
    EXPECT_TRUE(isReady());

    GiveSkill("Tank002Quake");
    player.Wait(0.5f);
    player.Tap("SkillButton1");
    blink();
    player.Tap("SkillButton1");
    player.WaitUntil([&] { return !isReady(); }, 2, "the second tap, as a single one");

    // The scene may end while he aims.
    GiveSkill("Tank024Tremor");
    player.Wait(0.5f);
    player.Press("SkillButton1");
    player.MoveBy({-60, 0});
}

TEST_F(SkillButtonTest, AnAimOnTheMapThatIsCalledOffLeavesNoMarkers) {
    PlayInPeace();
    ChooseControls(ControlType::Touch);
    GiveSkill("Tank024Tremor");
    player.Wait(0.5f);
    const auto showsMarkers = [] {
        return Controller().RangeMarker->ActiveSelf() || Controller().ImpactMarker->ActiveSelf();
    };

    player.PressKey("1");
    player.Wait(0.5f);
    player.PressAt(OnScreen(Tank().Position() + Vector3{-8, 0, 0}));
    player.MoveBy({-60, 0});
    ASSERT_TRUE(Controller().ImpactMarker->ActiveSelf());
    player.PressKey("1");
    player.Wait(0.5f);
    player.Release();
    player.Wait(0.5f);
    EXPECT_FALSE(showsMarkers());

    player.PressKey("1");
    player.Wait(0.5f);
    ASSERT_TRUE(showsMarkers());
    ChooseControls(ControlType::Thumb);
    EXPECT_FALSE(showsMarkers());
}

TEST_F(SkillButtonTest, AnotherWindowThatComesToTheFrontCastsNothing) {
    PlayInPeace();
    // Aimed with a finger, about to be tapped, and aimed on the map.
    for (const auto& [skill, type] : {std::pair{"Tank024Tremor", ControlType::Thumb},
                                      {"Tank002Quake", ControlType::Thumb},
                                      {"Tank024Tremor", ControlType::Touch}}) {
        ChooseControls(type);
        GiveSkill(skill);
        player.Wait(0.5f);
        if (type == ControlType::Touch) player.PressKey("1");
        type == ControlType::Touch ? player.PressAt(OnScreen(square + Vector3{-8, 0, 0}))
                                   : player.Press("SkillButton1");
        if (skill == std::string("Tank024Tremor")) player.MoveBy({-60, 0});
        Input::ReleaseAll();
        Engine::Loop::SetFocused(false);
        player.Wait(1);
        EXPECT_TRUE(HostTank().Skills()[0].Skill()->Ready()) << skill << int(type);
        EXPECT_FALSE(Controller().ImpactMarker->ActiveSelf());
        Engine::Loop::SetFocused(true);
        player.Release();
    }
}

TEST_F(SkillButtonTest, AnAimEndsWithTheMatch) {
    PlayInPeace();
    GiveSkill("Tank024Tremor");
    player.Wait(0.5f);
    player.Press("SkillButton1");
    player.MoveBy({-60, 0});
    ASSERT_TRUE(Controller().ImpactMarker->ActiveSelf());
    Win();
    EXPECT_FALSE(Controller().ImpactMarker->ActiveSelf());
}

TEST_F(SkillButtonTest, InTheClassicTypeADragFromTheButtonAimsAtTheGroundUnderTheFinger) {
    PlayInPeace();
    SwitchControlCommand(ControlType::Classic).Execute();
    GiveSkill("Tank024Tremor");
    Put(HostEnemy(), square + Vector3{-15, 0, 0});
    auto& view = *player.WaitFor("SkillButton1").GetComponent<SkillButtonView>();
    view.DebugVisualization = Instantiate(*view.Icon->Object(), view.Object())->GetComponent<Engine::Image>();

    player.Press("SkillButton1");
    EXPECT_EQ(view.DebugVisualization->Color(), (Color{0, 1, 0}));
    player.MoveBy(OnScreen(HostEnemy().Position()) - player.PlaceOf(*view.Object()));
    EXPECT_EQ(view.DebugVisualization->Color(), (Color{1, 0, 0}));
    player.Release();
    EXPECT_FALSE(view.DebugVisualization->IsActive());
    player.WaitUntil([] { return HostEnemy().HullPoints() < HostEnemy().MaxHullPoints(); }, 4, "the hit");
}

TEST_F(SkillButtonTest, AFingerThatDrivesLetsGoWhenAnotherOneSwitchesTheControls) {
    PlayInPeace();
    for (const auto& [from, to] :
         {std::pair{ControlType::Thumb, ControlType::Touch}, {ControlType::Touch, ControlType::Thumb}}) {
        ChooseControls(from);
        Put(HostTank(), square);
        from == ControlType::Thumb ? player.Press("VirtualJoystick", 1)
                                   : player.PressAt(OnScreen(square - Vector3{8, 0, 0}), 1);
        player.MoveBy({-80, 0}, 1);
        player.Wait(1.5f);
        SwitchControlCommand(to).Execute();
        player.Release(1);
        player.Wait(1);
        const Vector3 place = HostTank().Position();
        player.Wait(1);
        EXPECT_GT(Distance(place, square), 1);
        EXPECT_LT(Distance(place, HostTank().Position()), 0.1f);
    }
}

TEST_F(SkillButtonTest, AnAimWithTheStickEndsWhenAnotherFingerSwitchesTheControls) {
    PlayInPeace();
    GiveSkill("Tank024Tremor");
    player.Wait(0.5f);
    player.Press("SkillButton1", 1);
    player.MoveBy({-60, 0}, 1);
    ASSERT_TRUE(player.Sees("Stick") && Controller().ImpactMarker->ActiveSelf());
    SwitchControlCommand(ControlType::Touch).Execute();
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("Stick") || Controller().ImpactMarker->ActiveSelf());
    player.Release(1);
    player.Tap("SkillButton1");
    EXPECT_TRUE(Controller().GetActiveSkillButton());
}

TEST_F(SkillButtonTest, AStickThatIsHeldWhenItIsFixedReturnsToItsPlace) {
    PlayInPeace();
    const Engine::Rectangle& stick = *VirtualJoystick::Current().Background;
    const Vector2 place = stick.AnchoredPosition();
    player.Press("VirtualJoystick", 1);
    player.MoveBy({-80, 60}, 1);
    ASSERT_NE(stick.AnchoredPosition(), place);
    Open("SettingsButton");
    player.Tap("ControlsTab");
    player.Tap("FixedVirtualStick");
    player.Release(1);
    EXPECT_EQ(stick.AnchoredPosition(), place);
}

TEST_F(SkillButtonTest, AStickHeldWhileTheShopIsOpenDrivesOnAfterwards) {
    PlayInPeace();
    player.Press("VirtualJoystick", 1);
    player.MoveBy({-80, 0}, 1);
    player.Tap("ShopButton");
    player.WaitFor("ShopWindow");
    player.Wait(1);
    const Vector3 place = HostTank().Position();
    player.Wait(0.5f);
    EXPECT_LT(Distance(place, HostTank().Position()), 0.1f);
    player.Tap("ShopCloseButton");
    player.WaitUntil([&] { return Distance(place, HostTank().Position()) > 2; }, 5, "the drive");
}

TEST_F(SkillButtonTest, APalmBesideTheThumbDoesNotTakeTheStick) {
    PlayInPeace();
    const Vector3 west{-1, 0, 0}, east{1, 0, 0};
    const auto& direction = VirtualJoystick::Current().Direction();
    constexpr int thumb = 1, palm = 2;
    const auto putDown = [&](int finger, Vector2 way) {
        player.Press("VirtualJoystick", finger);
        player.MoveBy(way, finger);
        player.MoveBy(way, finger);
    };
    putDown(thumb, {-60, 0});
    ASSERT_EQ(direction, west);
    putDown(palm, {60, 0});
    EXPECT_EQ(direction, west);
    player.Release(palm);
    EXPECT_EQ(direction, west);
    putDown(palm, {60, 0});
    player.Release(thumb);
    player.MoveBy({60, 0}, palm);
    EXPECT_EQ(direction, Vector3::Zero) << "the tank would drive on when he lets go";
    putDown(thumb, {60, 0});
    EXPECT_EQ(direction, east) << "a palm that lies there is no thumb";
    player.Release(palm);
    player.MoveBy({-100, 0}, thumb);
    ASSERT_EQ(direction, Vector3::Zero) << "the thumb rests in the middle";
    putDown(palm, {60, 0});
    EXPECT_EQ(direction, Vector3::Zero) << "the tank would drive by itself";
    player.MoveBy({-60, 0}, thumb);
    EXPECT_EQ(direction, west);
}

TEST_F(SkillButtonTest, APalmThatCameFirstAndSlidLeavesTheStickToTheThumb) {
    PlayInPeace();
    const float& steeredEast = VirtualJoystick::Current().Direction().X;
    constexpr int thumb = 1, palm = 2;
    for (const auto& [isFixed, liftsThumbFirst] :
         {std::pair{false, false}, {false, true}, {true, false}, {true, true}}) {
        SCOPED_TRACE(Engine::Format("{0} {1}", isFixed, liftsThumbFirst));
        CachedPrefs::Controls::VirtualJoystickFixed.Set(isFixed);
        player.Press("VirtualJoystick", palm);
        for (int slides = 0; slides < 2; ++slides) player.MoveBy({16, 0}, palm);
        ASSERT_GT(steeredEast, 0);
        player.Press("VirtualJoystick", thumb);
        player.MoveBy({-160, 0}, thumb);
        player.MoveBy({16, 0}, palm);
        EXPECT_LT(steeredEast, 0);
        player.Release(liftsThumbFirst ? thumb : palm);
        player.MoveBy({16, 0}, liftsThumbFirst ? palm : thumb);
        EXPECT_EQ(steeredEast < 0, !liftsThumbFirst);
        player.Release(liftsThumbFirst ? palm : thumb);
        EXPECT_EQ(steeredEast, 0);
    }

    for (const int finger : {palm, thumb}) {
        player.Press("VirtualJoystick", finger);
        player.MoveBy({finger == palm ? 32.f : -16.f, 0}, finger);
    }
    player.Release(palm);
    player.MoveBy({-160, 0}, thumb);
    EXPECT_LT(steeredEast, 0) << "the palm was lifted before the thumb had moved much";
}

TEST_F(SkillButtonTest, TheSupplyCountsItsUsesByKeyAndByTap) {
    EnterChangedMatch(1, [](MatchSetup& setup) { setup.Players.at(0).SupplyId = "Supply001"; });
    EXPECT_EQ(player.TextOf("SupplyButton/Stacks"), "3");
    player.Tap("SupplyButton");
    player.WaitUntil([] { return HostTank().HasModifier("Shielded"); }, 2, "the shield");
    player.Wait(0.5f);
    player.Picture("supply");
    EXPECT_EQ(player.TextOf("SupplyButton/Stacks"), "2");
    player.WaitUntil([&] { return !player.Sees("SupplyButton/Cooldown"); }, 60);
    player.PressKey("F");
    player.WaitUntil([&] { return player.TextOf("SupplyButton/Stacks") == "1"; }, 2, "the second use");
}

TEST_F(SkillButtonTest, TheKeyThatAButtonShowsWorksIt) {
    PlayInPeace();
    for (const char* name : {"SkillButton1", "SkillButton2", "SkillButton3", "SkillButton4", "AccessoryButton1",
                             "AccessoryButton2", "SupplyButton"}) {
        SceneObject& object = *HudManager::Current().Object()->FindDescendant(name);
        const std::string key = object.FindDescendant("KeyHint")
                                    ->GetComponentInChildren<Engine::Text>(Engine::Include::Inactive)
                                    ->Content();
        EXPECT_EQ(object.GetComponent<SkillButton>()->DebugKey, key);
    }

    Put(HostEnemy(), square + Vector3{-15, 0, 0});
    player.PressKey(player.TextOf("AttackButton/KeyHint"));
    player.WaitFor("CancelAttackButton");
    player.PressKey(player.TextOf("CancelAttackButton/KeyHint"));
    player.WaitFor("RecallButton");
    Put(HostEnemy(), square + Vector3{0, 0, 60});
    player.Wait(2);
    player.PressKey(player.TextOf("RecallButton/KeyHint"));
    player.WaitFor("ChannelingBar");
    player.Picture("recall");
    const Vector3 base = Host().GetSpawnLocationForTeam(Tank().Team())->Position();
    player.WaitUntil([&] { return Distance(HostTank().Position(), base) < 30; }, 15, "the recall");
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("ChannelingBar"));
}

TEST_F(SkillButtonTest, KeysAreNamedAsOnThePlayersKeyboard) {
    PlayInPeace();
    std::array<std::string, 26> french;
    french['Q' - 'A'] = "A";
    Input::SetLabels(french);
    EXPECT_EQ(player.TextOf("AttackButton/KeyHint"), "A");
    Input::SetLabels({});
    EXPECT_EQ(player.TextOf("AttackButton/KeyHint"), "Q");
}

TEST_F(SkillButtonTest, ALongPressExplainsTheSkillAndDoesNotUseIt) {
    PlayInPeace();
    GiveSkill("Tank024DigIn");
    player.Wait(0.5f);
    player.Press("SkillButton1");
    player.WaitForText("Stands still for 4 s");
    player.Wait(0.5f);
    player.Picture("skill-tooltip");
    player.Release();
    player.Wait(1);
    EXPECT_FALSE(player.Reads("Stands still"));
    EXPECT_TRUE(HostTank().Skills()[0].Skill()->Ready());
}

}  // namespace

}  // namespace Vornholt::UI
