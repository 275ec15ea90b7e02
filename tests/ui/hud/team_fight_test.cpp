/*
 * Crowds tanks and damage numbers together and checks that the HUD stays readable and cheap to
 * draw. Tanks are moved on the host, and after a wait the health bars are measured on the client
 * in pixels. Damage numbers are handed straight to the message controller, so their values, motion
 * and places do not depend on real hits. Overlap of rectangles is the measure for both bars and
 * numbers.
 */
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/overlap.h"
#include "engine/ui/text.h"
#include "hud_fixture.h"
#include "ui/hud/combat_message.h"
#include "ui/hud/combat_message_controller.h"
#include "ui/hud/combi_health_bar.h"

namespace Vornholt::UI {
namespace {

using Engine::Rect;
using FromServer::CombatMessageType;

class TeamFightTest : public HudFixture {
protected:
    static SceneObject& PartOf(const Game::Client::ClientTank& tank, std::string_view name) {
        return Engine::Require(HealthBarOf(tank).Object()->FindDescendant(name));
    }
    // A name that is still fading counts as shown, since any alpha above zero will do.
    static bool ShowsName(const Game::Client::ClientTank& tank) {
        return PartOf(tank, "PlayerName").GetComponent<Engine::CanvasGroup>()->Alpha() > 0;
    }

    /// In pixels.
    static Rect HullBarOf(const Game::Client::ClientTank& tank) {
        // Corners 0 and 2 lie opposite each other, so their difference on the screen is the size
        // of the bar.
        const auto corners = Engine::Rectangle::Of(PartOf(tank, "Hull")).WorldCorners();
        const Vector2 low = OnScreen(corners[0]), size = OnScreen(corners[2]) - low;
        return {low.X, low.Y, size.X, size.Y};
    }

    static void Tell(const Game::Client::ClientTank& tank, CombatMessageType type, float value, bool critical = false) {
        CombatMessageController::Current().ShowCombatMessage(tank.UnitObject(),
                                                             {tank.InstanceId(), value, type, critical});
    }
    // Finds the numbers below the controller. The pointers are good only for a short look, so the
    // tests fetch them anew after waiting.
    static std::vector<CombatMessage*> Flying() {
        return CombatMessageController::Current().Object()->GetComponentsInChildren<CombatMessage>();
    }
};

TEST_F(TeamFightTest, InAHeapNoBarCoversAnotherAndOnlyNamesWithRoomAreShown) {
    PlayInPeace(4);
    int place = 0;
    for (const auto& tank : Host().Tanks()) {
        // Three tanks to a row, 4 apart, with 2 between the rows. Place 5 gets the offset 8 and 2,
        // as 5 / 3 is an integer division.
        tank->SetPosition(square + Vector3{4.f * float(place % 3), 0, 2.f * float(place / 3)});
        ++place;
    }
    player.Wait(1.5f);
    player.Picture("heap");
    const auto& tanks = Match().AllTanks();
    for (const auto& tank : tanks) {
        // Bars may move to make room for each other, but not so far that nobody can tell whose
        // they are.
        EXPECT_LT(HullBarOf(*tank).Y - OnScreen(tank->Position()).Y, 200) << "the bar has strayed from its tank";
        for (const auto& other : tanks) EXPECT_TRUE(tank == other || !Overlap(HullBarOf(*tank), HullBarOf(*other)));
    }
    EXPECT_LE(std::ranges::count_if(tanks, [](const auto& tank) { return ShowsName(*tank); }), 2);

    // Away from the heap the enemy has room again, so his name must return.
    Put(HostEnemy(), square + Vector3{-16, 0, 0});
    EXPECT_TRUE(ShowsName(OnClient(HostEnemy())));
}

TEST_F(TeamFightTest, TheBarOfAnEnemyInTheFarNorthStaysBelowTheTopBar) {
    PlayInPeace();
    // Corner 0 is a lower one, so this is the bottom edge of the top bar.
    const float topBar = Engine::Rectangle::Of(player.WaitFor("InvisibleMatchStatsButton")).WorldCorners()[0].Y;
    // Goes north in small steps until the spot is less than 20 pixels below the top bar. A health
    // bar above a tank there would reach into it if nothing held it back.
    Vector3 place = square;
    while (OnScreen(place).Y < topBar - 20) place.Z += 0.25f;
    Put(HostEnemy(), place);
    player.Picture("far-north");
    const Rect bar = HullBarOf(OnClient(HostEnemy()));
    EXPECT_LE(bar.Y + bar.Height, topBar);
}

TEST_F(TeamFightTest, ABarFromThePoolShowsNoDamageOfItsFormerUnit) {
    PlayInPeace();
    CombiHealthBar& bar = HealthBarOf(Tank());
    const auto showsDamage = [&] {
        // The bar needs a moment to take in the new hull points.
        player.Wait(0.05f);
        return Engine::Require(bar.Object()->FindDescendant("Chunk")).GetComponent<Engine::Image>()->Enabled();
    };
    Tank().SetHullPoints(900);
    ASSERT_TRUE(showsDamage());
    // The new unit has fewer hull points than the former one. The bar must not take this
    // difference for damage when it changes hands.
    OnClient(HostEnemy()).SetHullPoints(300);
    bar.Init(OnClient(HostEnemy()), "Other", false);
    EXPECT_FALSE(showsDamage());
}

TEST_F(TeamFightTest, QuickHitsAddUpAndNoNumberCoversAnother) {
    PlayInPeace();
    // The sum is 100.5, and the fraction is dropped only at the end.
    for (const float damage : {20.5f, 30.f, 50.f}) Tell(Tank(), CombatMessageType::Damage, damage);
    EXPECT_EQ(player.TextOf("CombatMessages"), "100");
    // A critical hit is not added to the running sum but gets a number of its own, here 123.
    Tell(Tank(), CombatMessageType::Damage, 123.9f, true);
    EXPECT_THAT(player.TextOf("CombatMessages"), testing::StartsWith("100 123"));

    size_t most = 0;
    for (int hit = 0; hit < 60; ++hit) {
        // Every fourth hit is a repair and every seventh is critical, so different kinds of
        // numbers fly at once.
        Tell(Tank(), hit % 4 ? CombatMessageType::Damage : CombatMessageType::Repair, 80, hit % 7 == 0);
        player.Wait(0.06f);
        const auto texts = Flying();
        most = std::max(most, texts.size());
        for (const auto* text : texts) {
            for (const auto* other : texts) ASSERT_TRUE(text == other || !Overlap(text->Place(), other->Place()));
        }
    }
    // With fewer than three numbers in the air the check for overlaps would say little.
    EXPECT_GE(most, 3u);
}

TEST_F(TeamFightTest, EachMotionOfANumberTakesItsCourse) {
    using enum CombatMessage::textMovement;
    // The expected values hold for the speed, gravity and age set below. For fallingDownParabel,
    // 150 * 0.5 * cos 60 gives 37.5, and 150 * 0.5 * sin 60 - 250 * 0.5 * 0.5 gives about 2.45.
    const struct {
        CombatMessage::textMovement Motion;
        Vector2 Displacement;  // after half a second, thrown at 60 degrees
        float Scale;
    } cases[] = {{fallingDownNormal, {0, -25}, 1},
                 {raisingUpNormal, {0, 37.5f}, 1},
                 {fallingDownParabel, {37.5f, 2.45f}, 1},
                 {raisingUpParabel, {-18.75f, 30.02f}, 1},
                 {scaleDown, {0, 0}, 2.25f},
                 {scaleUp, {0, 0}, 0.75f}};
    PlayInPeace();
    for (const auto& row : cases) {
        SCOPED_TRACE(Engine::NameOf(row.Motion));
        Tell(Tank(), CombatMessageType::Damage, 10);
        CombatMessage& text = *Flying().at(0);
        // Overwrites what the message came with, so that the course depends on these numbers
        // alone.
        text.LifeTimeSec = 4, text.Velocity = 150, text.Gravity = 250, text.Offset = {};
        text.Movement = row.Motion;
        // Both angles are 60, which leaves no choice of direction.
        text.CalculateScreenPosition(0, 0, 0, 0, 60, 60);
        player.WaitUntil([&] { return text.Age() > 0.49f; });
        EXPECT_LT((Engine::Rectangle::Of(*text.Object()).AnchoredPosition() - row.Displacement).Magnitude(), 0.1f);
        EXPECT_NEAR(text.Object()->LocalScale().X, row.Scale, 0.01f);
        // Clears the number away, so that the next round's Flying().at(0) is a new one and the
        // next 10 is not added to this one.
        CombatMessageController::Current().HideCombatMessages(Tank().UnitObject());
    }
}

/// With PICTURES=folder it leaves a picture of every second.
TEST_F(TeamFightTest, EightBotsInOnePlaceCostNoMoreThan25DrawCalls) {
    Play(4);
    // The player's tank gets an AI as well, which makes it the eighth bot.
    Host().InstallAI(HostTank());
    player.Wait(20);  // until the creeps come
    float x = 236;
    for (const auto& tank : Host().Tanks()) {
        tank->SetPosition({x += 2.5f, 0.05f, tank->Team() == Common::Team::Team01 ? 221.f : 229.f});
    }
    for (int second = 0; second < 8; ++second) {
        player.Wait(1);
        player.Picture(Engine::Format("team-fight-{0}", second));
        // The limit holds for every second of the fight, not for the average.
        EXPECT_LE(DrawCalls(), 25u) << second;
    }
}

}  // namespace

}  // namespace Vornholt::UI
