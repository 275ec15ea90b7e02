/*
 * Plays a whole tutorial match through the client by taps, drags, keys and screen texts, once with
 * each way of control, and a third time with interruptions and a skip at the end. The steps form
 * one fixed script. Begin has to come first, since it sets the flag by which the later helpers
 * choose between stick and touch. Read then holds the script until the text of the next lesson
 * appears, so a step that the game has not accepted fails there. Checks that need the server's
 * state, such as an enemy's hull, go through Host.
 */
#include "client/context/cached_prefs.h"
#include "engine/render/screen.h"
#include "engine/ui/image.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "support/player/match_fixture.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::Game::Client {
namespace {

class TutorialTest : public MatchFixture {
protected:
    // Leaves the question about the controls open while it tries a key and the menu, and answers
    // it only when both have proved to have no effect.
    void Begin(ControlType controlType) {
        byTouch_ = controlType == ControlType::Touch;
        player.WaitForText("Welcome, commander");
        player.Wait(0.5f);
        player.Picture("tutorial-welcome");
        player.TapText("Continue");
        player.Wait(0.5f);
        player.Picture("tutorial-controls");
        const Vector3 place = Tank().Position();
        player.PressKey("Escape");
        player.PressKey("W", 0.5f);
        EXPECT_LT(Distance(Tank().Position(), place), 0.01f) << "the question comes first";
        player.TapAt(player.PlaceOf(player.WaitFor("MenuButton")));
        player.Wait(0.6f);
        // The menu's buttons lie beyond the right edge while it is closed, so an X above the
        // screen width means that the tap did not open it.
        EXPECT_GT(player.PlaceOf(player.WaitFor("MatchStatsButton")).X, Engine::Screen::Width)
            << "and so does the menu";
        player.Tap(byTouch_ ? "ChooseTouch" : "ChooseThumb");
    }

    // The extra 0.6 seconds let the text settle before the picture is taken. The suffix keeps the
    // runs apart: "drive" becomes "tutorial-drive-touch" in one and "tutorial-drive-thumb" in the
    // other.
    void Read(const std::string& quest, const std::string& picture, float seconds = 10) {
        player.WaitForText(quest, seconds);
        player.Wait(0.6f);
        player.Picture("tutorial-" + picture + (byTouch_ ? "-touch" : "-thumb"));
    }

    /// With the stick, or by tapping the ground a little ahead.
    void DriveTo(const Vector3& goal) {
        // Within 4 units counts as arrived. After 80 orders of 0.4 seconds, about 32 seconds, it
        // gives up without a failure of its own, and a later step has to notice.
        for (int order = 0; order < 80 && Distance(Tank().Position(), goal) > 4; ++order) {
            const Vector3 way = (goal - Tank().Position()).Flat();
            if (byTouch_) {
                // With 30 units to go it taps 12 ahead, with 5 to go the goal itself, so it does
                // not order the tank past it.
                player.TapAt(OnScreen(Tank().Position() + way.Normalized() * std::min(way.Magnitude(), 12.f)));
            } else {
                // The stick is pressed anew in each round, because the direction changes as the
                // tank moves; X and Z on the ground become X and Y on the screen.
                player.Press("VirtualJoystick");
                player.MoveBy(Vector2{way.X, way.Z}.Normalized() * 80);
            }
            player.Wait(0.4f);
            if (!byTouch_) player.Release();
        }
    }

    // Searches from the back, so of several objects with one name, such as the crawlers, it gives
    // the last in the list. It throws if there is none, or if the object can't be destroyed.
    static ClientDestructibleObject& Named(std::string_view name) {
        const auto& objects = Match().MapObjects();
        const auto found =
            std::find_if(objects.rbegin(), objects.rend(), [&](auto& one) { return one->Name() == name; });
        if (found == objects.rend()) throw std::runtime_error("There is no " + std::string(name));
        return dynamic_cast<ClientDestructibleObject&>(**found);
    }

    // Returns a copy, so DriveTo keeps its goal even if the mark moves or vanishes on arrival.
    static Vector3 Mark() {
        const auto& objects = Match().MapObjects();
        const auto mark = std::ranges::find(objects, "TutorialMark", &ClientMapObject::SpecificationId);
        if (mark == objects.end()) throw std::runtime_error("There is no mark");
        return (*mark)->Position();
    }

    void Attack(std::string_view name) {
        // The name counts only by touch. With the stick the choice of the target is left to the
        // game, so the tank must already stand near the right one.
        byTouch_ ? player.TapAt(OnScreen(Named(name).Position() + Vector3::Up)) : player.Tap("AttackButton");
    }

    /// By the second enemy, who finds him again.
    void DieOnce() {
        // The place is kept before death because the tank comes back elsewhere; putting it there
        // again lets the lesson go on beside the enemy. With one hull point the next hit kills,
        // but he must already be shooting, or the five seconds run out.
        const Vector3 place = HostTank().Position();
        HostTank().SetHullPoints(1);
        player.WaitUntil([] { return HostTank().IsDead(); }, 5, "the last shot");
        player.WaitFor("DeathRecapButton");
        player.Tap("DeathRecapButton");
        player.WaitForText("Battering Ram Stub Gun hit you");
        player.WaitUntil([] { return Tank().IsAlive(); }, 60, "the respawn");
        Put(HostTank(), place);
    }

    void PlayThrough(ControlType controlType) {
        player.Lobby().Settings().Tutorial = true;
        player.BeNewcomer();
        player.Start();
        player.WaitForOwnTank();
        Begin(controlType);

        Read("Drive into the green circle", "drive");
        DriveTo(Mark());
        Read("Drive to the gate", "gate");
        DriveTo(Mark());
        Read("Destroy the enemy tank", "attack");
        DriveTo(Named("Middle Tower Team01").Position() + Vector3{7, 0, 10});
        // DriveTo may stop 4 units from its goal, so the tank ends 14 to 22 units from where the
        // enemy stood.
        DriveTo(Named("Acid").Position() + Vector3{0, 0, -18});
        player.Picture("tutorial-enemy");
        // The highlight object stays in the scene and only its image is switched, so finding the
        // object says nothing yet.
        const auto isButtonMarked = [&] {
            return player.WaitFor("TutorialHighlight(Clone)").GetComponent<Engine::Image>()->Enabled();
        };
        EXPECT_TRUE(isButtonMarked());
        player.Drag("MinimapPicture", {30, 40});
        player.Wait(0.5f);
        EXPECT_FALSE(isButtonMarked()) << "the enemy is out of the picture, so the button does nothing";
        DriveTo(Named("Acid").Position() + Vector3{0, 0, -12});
        EXPECT_TRUE(dynamic_cast<ClientTank&>(Named("Acid")).IsBot()) << "he passes for a player who has left";
        Attack("Acid");
        Read("Fire the Siege Round", "skill", 20);
        player.Tap("AttackButton");
        player.Wait(0.5f);
        EXPECT_FALSE(Controller().AttackedUnit()) << "the button is locked in this lesson";
        // By touch the skill still needs a tap on its target, which follows below; with the stick
        // the drag already gives the direction.
        byTouch_ ? player.Tap("SkillButton1") : player.Drag("SkillButton1", {0, 70});
        player.Wait(0.5f);
        if (byTouch_) Attack("Battering Ram");
        Read("Finish him off", "finish");
        // Client and server know the tank by the same instance id. The server's object is needed
        // to see whether he shoots back.
        const auto enemy = Host().FindMapObject(Named("Battering Ram").InstanceId());
        const auto& tank = Engine::Require(enemy->As<Server::ServerTank>());
        player.WaitUntil([&] { return tank.AutoAttack()->AutoAttackEnabled(); }, 5, "the enemy's answer");
        // Taken once he fights back and before the long wait, so that any gain in hull during that
        // minute shows up below.
        const float hull = tank.HullPoints();
        if (!byTouch_) DieOnce();
        player.Wait(60);
        EXPECT_GT(HostTank().HullPoints(), 600) << "he is told to read what his skills do";
        EXPECT_LE(tank.HullPoints(), hull) << "the enemy mends while he reads";
        Attack("Battering Ram");
        Read("recall to your base", "recall", 20);
        EXPECT_EQ(Tank().Kills(), 2) << "a tower has helped";
        player.Tap("RecallButton");
        Read("Open the shop", "shop", 15);
        Host().AddResearchPoints(Tank().Team(), 1000, Server::ResearchPointsChangeContext::KillReward);
        player.Wait(0.5f);
        EXPECT_FALSE(player.Reads("Researched")) << "the tutorial says nothing of it";
        EXPECT_TRUE(player.Sees("TutorialMask"));
        // Only the touch run hesitates, so only there the mask is gone before the shop is opened;
        // the stick run goes on at once and still finds it.
        if (byTouch_) player.Wait(6);  // who hesitates gets all controls back
        EXPECT_EQ(player.Sees("TutorialMask"), !byTouch_);
        player.TapAt(player.PlaceOf(player.WaitFor("ShopButton")));
        EXPECT_FALSE(player.Sees("TutorialMask"));
        player.Tap("TurretSlot");
        player.Picture("tutorial-in-shop");
        player.Tap("ShopLevel1/BuyButton");
        player.Wait(4);
        EXPECT_TRUE(player.Sees("ShopWindow")) << "it is his to close";
        player.Tap("ShopCloseButton");
        Read("three towers", "goal", 15);
        Read("Destroy the tower", "tower");
        player.Wait(3);
        if (!byTouch_) {
            // Named gives the last crawler in the list, so another id after 45 seconds means that
            // new ones keep coming.
            const int32_t first = Named("Crawler").InstanceId();
            player.Wait(45);
            EXPECT_NE(Named("Crawler").InstanceId(), first) << "who comes late finds no crawlers to follow";
        }
        DriveTo(Named("Middle Tower Team02").Position() + Vector3{-4, 0, -14});
        Attack("Middle Tower Team02");
        Read("Its shield is down", "source", 40);
        DriveTo(Tank().Position() + Vector3{-2, 0, 30});
        DriveTo(Named("Power Source Team02").Position() + Vector3{0, 0, -14});
        Attack("Power Source Team02");
        Read("VICTORY", "victory", 40);
        RecordProperty("Seconds", int(Host().CurrentTick() / Host().TicksPerSec()));
        player.WaitFor("RedPlayers/PlayerRow");
        player.Picture("tutorial-result");
        EXPECT_EQ(player.TextOf("RedPlayers/Rows"), "Acid Bot Acid 0 1 0 0 Battering Ram Bot Battering Ram 0 1 0 0");
        player.Tap("LeaveMatchButton");
        player.WaitForScene("ClientLobby", 20);
        EXPECT_TRUE(CachedPrefs::Lobby::SkipTutorial());
        EXPECT_EQ(CachedPrefs::Controls::ControlType(), controlType);
        player.Tap("SupplyDropCloseButton");  // his first gift
        player.WaitForText("Your first battle is won");
    }

private:
    bool byTouch_ = false;
};

TEST_F(TutorialTest, IsCompletedWithTheStick) { PlayThrough(ControlType::Thumb); }

TEST_F(TutorialTest, IsCompletedByTouch) { PlayThrough(ControlType::Touch); }

TEST_F(TutorialTest, GoesOnAfterAnotherPopUpAndAfterDeathAndCanBeSkipped) {
    player.RequestMatch("Tank024", Common::GameMode::Tutorial1);
    // The service is looked for first, because Match() can only be asked once there is a match.
    player.WaitUntil([] { return ClientMapMain::FindService() && Match().PlayerTank(); }, 20);
    player.WaitFor("MenuButton");
    player.Tap("InvisibleMatchStatsButton");
    UI::GenericPopUp::Current().OpenText("In the way", "", UI::PositiveButton::OK, UI::NegativeButton::None,
                                         [](bool) { UI::GenericPopUp::Current().Close(); });
    // The pop-up stays open for four seconds before it is closed. Begin then waits for the
    // welcome, which must still come.
    player.Wait(4);
    player.TapText("OK");
    Begin(ControlType::Thumb);
    player.Tap("StatsCloseButton");

    Read("Drive into the green circle", "drive");
    HostTank().SetHullPoints(0);
    // Without this second the client might still show the tank alive, and the wait for the respawn
    // would end before the death.
    player.Wait(1);
    player.WaitUntil([] { return Tank().IsAlive(); }, 60, "the respawn");
    player.Wait(1);
    player.PressKey("W", 10);
    Read("Destroy the enemy tank", "attack");  // straight ahead he meets both marks

    player.Tap("SkipTutorialButton");
    player.TapText("Yes");
    player.WaitForScene("ClientLobby", 20);
    EXPECT_TRUE(CachedPrefs::Lobby::SkipTutorial());
}

}  // namespace
}  // namespace Vornholt::Game::Client
