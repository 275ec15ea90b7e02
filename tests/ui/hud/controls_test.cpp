#include "engine/input/input.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "hud_fixture.h"
#include "ui/hud/skill_button.h"

namespace Vornholt::UI {
namespace {

using Engine::Input;

struct Hands {
    ControlType Controls;
    bool UsesKeysAndMouse;
};

/// Plays with fingers, or with keys and the mouse.
class ControlsTest : public HudFixture, public testing::WithParamInterface<Hands> {
protected:
    void SetUp() override {
        PlayInPeace();
        ChooseControls(GetParam().Controls);
    }

    static bool HasStick() { return GetParam().Controls == ControlType::Thumb; }
    static bool HasKeys() { return GetParam().UsesKeysAndMouse; }
    static int Pointer() { return HasKeys() ? Input::Mouse : 1; }

    void Click(Vector2 pixel) {
        player.PressAt(pixel, Pointer());
        player.Release(Pointer());
        player.Wait(0.4f);  // no second one follows
    }
    void Use(std::string_view button, std::string_view key) {
        if (!HasKeys()) return Click(player.PlaceOf(player.WaitFor(button)));
        player.PressKey(key);
        player.Wait(0.4f);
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
        const float stickPixels = player.PlaceOf(player.WaitFor("Stick")).X - player.PlaceOf(player.WaitFor("StickKnob")).X;
        player.MoveBy({200 - stickPixels * std::min(share, 1.f), 0}, Pointer());
        player.Picture("aim-" + HostTank().Skills()[0].Skill()->Specification().Id);
        player.Release(Pointer());
    }
};

TEST_P(ControlsTest, HeKillsABot) {
    Put(HostEnemy(), square + Vector3{-16, 0, 0});
    HostEnemy().SetHullPoints(200);
    HasStick() ? Use("AttackButton", "Q") : Click(OnScreen(HostEnemy().Position()));
    player.WaitUntil([] { return HostTank().Kills() == 1; }, 20, "the kill");
    player.WaitForText("FIRST");
    player.WaitForText("1 / 0 / 0");
}

TEST_P(ControlsTest, HeDrivesRoundAWall) {
    const Vector3 start{232, 0.05f, 226}, goal{220, 0.05f, 208};  // a wall of the square lies between them
    Put(HostTank(), start);
    player.Wait(1);
    if (!HasStick()) Click(OnScreen(goal));
    const struct {
        const char* Key;
        Vector2 Stick;
        std::function<bool()> IsThere;
    } legs[] = {{"A", {-80, 0}, [&] { return HostTank().Position().X < goal.X - 2; }},
                {"S", {0, -80}, [&] { return HostTank().Position().Z < goal.Z + 2; }}};
    for (const auto& leg : std::span(legs).first(HasStick() ? 2 : 0)) {
        HasKeys() ? Input::SetKey(leg.Key, true) : (player.Press("VirtualJoystick"), player.MoveBy(leg.Stick));
        player.WaitUntil(leg.IsThere, 10, leg.Key);
        HasKeys() ? Input::SetKey(leg.Key, false) : player.Release();
    }
    player.WaitUntil([&] { return Distance(HostTank().Position(), goal) < 6; }, 15, "the arrival");
}

TEST_P(ControlsTest, ASkillOfEveryTargetingKindLands) {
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
        Put(HostTank(), square);
        Put(HostEnemy(), square + Vector3{-row.EnemyDistance, 0, 0});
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

INSTANTIATE_TEST_SUITE_P(, ControlsTest,
                         testing::Values(Hands{ControlType::Thumb, false}, Hands{ControlType::Thumb, true},
                                         Hands{ControlType::Touch, false}, Hands{ControlType::Touch, true}),
                         [](const auto& test) {
                             return Engine::Format("{0}By{1}", test.param.Controls,
                                                   test.param.UsesKeysAndMouse ? "KeysAndMouse" : "Fingers");
                         });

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
