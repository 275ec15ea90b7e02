/*
 * Plays short scenes in a running match and checks that the windows and displays of the HUD show
 * what the host holds and do what the player asks. He acts on the client, while the host's tanks,
 * towers and points are set and read directly; a change needs a moment to get from one side to the
 * other, hence the many waits. Scenes of PopUpsTest run once for each way of control, those of
 * HudTest once. Pop-ups are stacked in the one HudManager, and the HUD returns when the last has
 * closed.
 */
#include <set>

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "engine/assets/resources.h"
#include "engine/input/input.h"
#include "engine/render/light.h"
#include "engine/ui/image.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/loading/common_context.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_research.h"
#include "game/server/server_map_player.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "hud_fixture.h"
#include "nls/nls_string_resource.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/hud/attributes_pop_up.h"
#include "ui/hud/combi_health_bar.h"
#include "ui/hud/drone_selection.h"
#include "ui/hud/match_stats_view_model.h"
#include "ui/hud/minimap.h"
#include "ui/hud/minimap_icon.h"
#include "ui/hud/unit_frame.h"
#include "ui/hud/virtual_joystick.h"
#include "ui/widgets/generic_pop_up.h"
#include "ui/widgets/list_view.h"

namespace Vornholt::UI {
namespace {

using testing::HasSubstr;
using HudTest = HudFixture;

// Scenes that have to work whichever way he controls the game. They act through the fixture's
// Click and Use instead of tapping directly, so none of them needs a branch for the controls.
class PopUpsTest : public HandsFixture {
protected:
    void SetUp() override {
        PlayInPeace();
        ChooseControls(GetParam().Controls);
    }
};

TEST_P(PopUpsTest, HeBuysAndSells) {
    // Purchases made by themselves would upset the credits and levels that are counted below.
    TurnAutobuyOff();
    EXPECT_FALSE(CachedPrefs::Game::AutobuyShopItems());
    // Levels count from 0, and an empty slot has -1: after ShopLevel1 and ShopLevel2 the turret is
    // at 1, after the sale at -1.
    const auto levelOf = [](Common::ItemType type) { return HostTank().Inventory().FirstOf(type)->Level; };
    const auto itemLevels = [] {
        int32_t sum = 0;
        // The added 1 makes an empty slot count 0, so a new item and a raised level both add
        // exactly one.
        for (const auto& slot : HostTank().Inventory().Slots) sum += slot.Level + 1;
        return sum;
    };
    Put(HostTank(), Host().GetSpawnLocationForTeam(Tank().Team())->Position());
    HostTank().SetCredits(5000);

    // A retried connection finishes its login once more.
    Match().OnReconnectFinished.Raise(Match());
    Click("ShopButton");
    Click("TurretSlot");
    for (const char* gain : {"REPAIR BY HITS", "DAMAGE"})  // the item's own, and its component's
        EXPECT_NE(player.TextOf("ShopLevel1").find(gain), std::string::npos) << gain;
    Click("ShopLevel1/BuyButton");
    Click("ShopLevel2/BuyButton");
    // The host carries out the purchase, so its inventory follows the click with a delay.
    player.WaitUntil([&] { return levelOf(Common::ItemType::Turret) == 1; });
    const float credits = HostTank().Credits();
    EXPECT_LT(credits, 4800);

    Click("SellButton");
    // The sale may ask a question first. If none is shown, the click has already been enough.
    if (player.Sees("PositiveButton")) Click("PositiveButton");
    player.WaitUntil([&] { return levelOf(Common::ItemType::Turret) == -1; });
    EXPECT_GT(HostTank().Credits(), credits + 100);

    Click("ConsumableSlot");
    Click("ConsumableOffer/BuyButton");
    Click("ShopCloseButton");
    player.WaitFor("AccessoryButton2");
    EXPECT_TRUE(IsHudVisible());

    const int32_t before = itemLevels();
    player.Wait(1);
    // Read before the click, because afterwards the button may offer something else.
    const std::string offer = player.TextOf("QuickBuy1");
    Click("QuickBuy1");
    player.Wait(1);
    EXPECT_EQ(itemLevels(), before + 1);
    // Emptiness is asked first, so that Item is read only for a filled slot. The offer has to
    // begin with the name of something he now owns.
    EXPECT_TRUE(std::ranges::any_of(HostTank().Inventory().Slots, [&](const auto& slot) {
        return !slot.Empty() && offer.starts_with(NLS::Localize(slot.Item->BaseName));
    })) << offer;
    // The label may lag a little behind the host's credits, hence the tolerance.
    EXPECT_NEAR(std::stof(player.TextOf("OwnCredits")), HostTank().Credits(), 25);

    HostTank().SetHullPoints(100);
    Use("AccessoryButton2", "E");
    player.WaitUntil([&] { return !player.Sees("AccessoryButton2"); }, 5, "the end of the consumable");
}

TEST_P(PopUpsTest, HeChoosesADroneAlsoWhenItIsOfferedTwice) {
    OfferDrones({"Wasp", "Moth"});
    OfferDrones({"Wasp", "Moth"});
    // The rows follow the order of the offer, so index 1 is the Moth.
    const auto rows = player.WaitFor("DroneRows").Children();
    Click(player.PlaceOf(*rows.at(1)));
    player.WaitForText("Moth");
    DroneSelection::Current().DroneList->OnItemSelected.Raise(-1);  // a cleared selection is no choice
    Click("ConfirmDroneButton");
    player.Wait(0.5f);
    EXPECT_THAT(
        Host().ConnectedPlayers(),
        testing::Contains(testing::Truly([](const auto* each) { return each->Configuration->DroneName == "Moth"; })));
    // One confirmation has to settle both offers; a second window left behind would still be the
    // current pop-up.
    EXPECT_FALSE(HudManager::Current().CurrentPopUp());
}

TEST_P(PopUpsTest, HisPingComesBackFromTheServerAndAWrongOneShowsNothing) {
    // There are three kinds of ping, and these two numbers lie just outside them on either side.
    for (const int32_t type : {-1, 3}) Minimap::Current().ShowEmotePing({50, 50}, type);
    EXPECT_FALSE(player.Sees("AttackPing") || player.Sees("DefendPing") || player.Sees("DangerPing"));

    // Away from the middle of the minimap, so that a ping drawn at a default place would be
    // noticed.
    const Vector2 spot = player.PlaceOf(player.WaitFor("MinimapPicture")) + Vector2{40, 30};
    Click("DefendEmote");
    Click(spot);
    EXPECT_LT((player.PlaceOf(player.WaitFor("DefendPing")) - spot).Magnitude(), 2);
    player.Wait(2);
    // The click placed a ping and must not have been taken as an order to drive as well.
    EXPECT_LT(Distance(HostTank().Position(), square), 1);

    // The emote is used up by one click, so the same spot is now an ordinary order.
    Click(spot);
    player.WaitUntil([] { return Distance(HostTank().Position(), square) > 10; }, 10, "the drive to the tapped place");
}

TEST_P(PopUpsTest, HeDiesReadsTheRecapAndBuysBack) {
    TurnAutobuyOff();
    HostTank().SetCredits(5000);
    // Opened before his death, so that the recap arrives while another box is still waiting for
    // its answer.
    GenericPopUp::Current().ShowModalSuccess("Answer me");
    GetKilled();
    player.Wait(1);
    Click("PositiveButton");  // the box has outlasted the recap

    player.WaitFor("DeathRecapButton");
    Click("DeathRecapButton");
    EXPECT_THAT(player.TextOf("DeathRecapText"), testing::AllOf(HasSubstr("123"), HasSubstr("Bot")));
    // The scene darkens while he is dead, and has to be back at exactly 0 after the buyback.
    EXPECT_GT(Engine::Light::Sun()->Dusk, 0.5f);
    // More than 0.6 s are left, so a return within the 0.5 s below can only come from the buyback
    // and not from the end of the penalty.
    ASSERT_GT(HostTank().GetRemainingDeathPenaltySec(), 0.6f);
    Click("BuybackButton");
    player.WaitUntil([] { return HostTank().IsAlive(); }, 0.5f);
    EXPECT_LT(HostTank().Credits(), 5000);
    player.Wait(0.6f);
    EXPECT_FALSE(player.Sees("DeathRecapButton"));
    EXPECT_EQ(Engine::Light::Sun()->Dusk, 0);

    // The second death falls into the cooldown of the first buyback, so a countdown takes the
    // place of the button.
    GetKilled();
    player.WaitFor("BuybackCooldown");
    EXPECT_FALSE(player.Sees("BuybackButton"));
}

INSTANTIATE_TEST_SUITE_P(, PopUpsTest, HandsFixture::AllHands(), HandsFixture::NameOf);

TEST_F(HudTest, OneTapBuysOneResearch) {
    PlayInPeace();
    const Common::Team team = Tank().Team();
    const auto spot = *Host().All<Game::Server::ServerResearchSpot>().begin();
    spot->CapturableObject()->ChangeTeam(team);
    Host().AddResearchPoints(team, 900, {});
    // He comes, leaves and comes back, so the offers are shown anew and not just for the first
    // time.
    for (const Vector3& place : {spot->Position(), square, spot->Position()}) Put(HostTank(), place + Vector3{3, 0, 0});
    player.Picture("research");
    EXPECT_EQ(player.TextOf("ResearchLevel"), "Max. level") << "the team can pay for all that it buys by itself";
    // Standing to the east puts the point left of him on the screen, on the side where the list
    // is.
    Put(HostTank(), spot->Position() + Vector3{10, 0, 0});
    player.Picture("research-from-the-east");
    // Corner 2 is the upper right one, so its X is where the list ends. The western rim of the
    // point, 10 away from its middle, has to lie to the right of that.
    const float listsEdge = Engine::Rectangle::Of(player.WaitFor("ResearchOffers")).WorldCorners()[2].X;
    EXPECT_LT(listsEdge, OnScreen(spot->Position() - Vector3{10, 0, 0}).X) << "the list covers the control point";

    // The price belongs to the derived specification, hence the cast.
    const auto* first =
        dynamic_cast<const Game::Core::ResearchSkillSpecification*>(Host().Map().GetSkillSpecification("Overdrive"));
    const float points = Host().GetResearchPoints(team);
    player.Tap("ResearchRow");
    player.Wait(1);
    // One tap may take the price once. The tolerance leaves room for points that come in during
    // the second of waiting.
    EXPECT_NEAR(points - Host().GetResearchPoints(team), first->Price(), 2);

    HostTank().SetHullPoints(0);
    player.Wait(1);
    EXPECT_FALSE(player.Sees("ResearchRow"));
}

// With these controls a tap on the ground is an order to drive. The place tapped is 27 west of the
// point, and if the list took the tap, the tank would stay where it is.
TEST_F(HudTest, WhereClicksSteerTheResearchIsNotInTheWay) {
    PlayInPeace();
    ChooseControls(ControlType::Touch);
    const auto spot = *Host().All<Game::Server::ServerResearchSpot>().begin();
    spot->CapturableObject()->ChangeTeam(Tank().Team());
    Put(HostTank(), spot->Position());
    player.WaitFor("ResearchRow");
    player.Picture("research-by-touch");
    player.TapAt(OnScreen(spot->Position() - Vector3{27, 0, 0}));
    player.WaitUntil([&] { return Distance(HostTank().Position(), spot->Position()) > 10; }, 5, "the drive");
}

TEST_F(HudTest, TheCaptureBarFollowsTheCaptureInWhichHeTakesPart) {
    PlayInPeace();
    const Vector3 point = (*Host().All<Game::Server::ServerControlPoint>().begin())->Position();
    // A marker whose image is switched off counts as 0, wherever it was left. His own side moves
    // to the left, below 0, and the enemy's to the right.
    const auto offsetOf = [&](const char* marker) {
        SceneObject& object = player.WaitFor(marker);
        return object.GetComponent<Engine::Image>()->Enabled() ? object.LocalPosition().X : 0;
    };
    EXPECT_FALSE(player.Sees("CaptureBar"));
    Put(HostTank(), point + Vector3{4, 0, 0});
    player.Wait(3);
    player.Picture("capture");
    EXPECT_NEAR(offsetOf("OwnCapture"), -65, 25);  // half of the way
    EXPECT_EQ(offsetOf("EnemyCapture"), 0);

    // At 20 away he takes no part any more, and the bar has to be gone at once.
    Put(HostTank(), point + Vector3{0, 0, 20});
    EXPECT_FALSE(player.Sees("CaptureBar"));
    Put(HostEnemy(), point + Vector3{4, 0, 0});
    player.Wait(5);
    // The enemy has been capturing alone for 5 s. When he joins, the bar has to show the progress
    // already made rather than start from nothing.
    Put(HostTank(), point + Vector3{-6, 0, 0});
    EXPECT_GT(offsetOf("EnemyCapture"), 0);
}

// The scene needs the short time in which the drone window is there but his tank is not. A row
// filled then can get its icon only when the tank has been created, and by then the row may have
// been destroyed.
TEST_F(HudTest, ARowOfADroneWaitsForTheTankOnlyWhileItLives) {
    player.RequestMatch();
    player.WaitUntil([] { return Game::Client::ClientMapMain::FindService() && SceneObject::Find("DroneSelection"); },
                     30);
    ASSERT_FALSE(Match().PlayerTank());
    // The rows are given its address and use it again when the tank arrives, so it has to outlive
    // them.
    const DroneSelection::Drone drone;
    const auto addRow = [&] {
        SceneObject* row =
            Instantiate(*DroneSelection::Current().DroneList->ListItemObjectTemplate, HudManager::Current().Object());
        // Filled twice, as happens to a row that is used again. That must not leave it waiting
        // twice.
        for (int times = 0; times < 2; ++times) row->GetComponent<AbstractListItem>()->PopulateUI(&drone);
        return row;
    };
    Destroy(addRow());  // were it called, it would fail
    auto& icon = *addRow()->FindDescendant("Icon")->GetComponent<Engine::Image>();
    // Emptied so that a sprite found later can only have been set by the arrival of the tank.
    icon.SetSprite(nullptr);
    player.WaitForOwnTank();
    EXPECT_TRUE(icon.Sprite());
    icon.SetSprite(nullptr);
    // Raised once more by hand: a row that has been served no longer listens, so the icon stays
    // empty.
    Match().OnPlayerTankCreated.Raise(Match(), Tank());
    EXPECT_FALSE(icon.Sprite());
}

TEST_F(HudTest, TheTargetsFrameShowsEachTargetAnew) {
    PlayInPeace();
    Put(HostEnemy(), square + Vector3{-15, 0, 5});
    const auto frameOf = [&](const Game::Server::ServerMapObject& target) {
        // The host's object and the client's are different ones that share the InstanceId.
        Controller().SetSelectedUnit(Match().Find<Game::Client::ClientDestructibleObject>(target.InstanceId()));
        player.Wait(0.2f);
        return player.TextOf("TargetInfoFrame");
    };
    const std::string tank = frameOf(HostEnemy());
    EXPECT_THAT(tank, HasSubstr("Bot"));
    for (const auto& base : Host().DestructibleObjects()) {
        if (base->SpecificationId() == "PowerSource" && base->Team() == Tank().Team()) {
            EXPECT_NE(frameOf(*base), tank);
        }
    }
    // Back at the first target, the text has to be the same as before, with nothing left over from
    // the base.
    EXPECT_EQ(frameOf(HostEnemy()), tank);
}

TEST_F(HudTest, ATowersFrameTellsWhyShellsDoSoLittleToIt) {
    PlayInPeace();
    const auto towers = Host().AllOfTeam<Game::Server::ServerControlTower>(HostEnemy().Team());
    ASSERT_FALSE(towers.empty());
    Game::Server::ServerControlTower& tower = *towers.front();
    Controller().SetSelectedUnit(Match().Find<Game::Client::ClientDestructibleObject>(tower.InstanceId()));
    player.Wait(0.5f);
    const std::string steps = player.TextOf("TargetModifiers");
    player.Picture("entrenched-tower");
    // Opens the details, reads them and closes them again. The wait at the end matters, because
    // the next call taps the frame, which an open pop-up would hide.
    const auto reduction = [&] {
        player.Tap("TargetInfoFrame");
        player.WaitForText("ENTRENCHED");
        player.Picture("entrenched-tower-details");
        const std::string text = player.TextOf("ModifierInfo");
        player.PressKey("Escape");
        player.WaitUntil([] { return !HudManager::Current().CurrentPopUp(); });
        return text;
    };
    const std::string atFirst = reduction();
    // The number has to begin with 1 to 9, so a reduction of 0% does not pass.
    EXPECT_THAT(atFirst, testing::ContainsRegex("Takes [1-9][0-9.]*% less damage"));
    // Takes one step away. Both the figures at the frame and the text of the details have to
    // follow.
    tower.RemoveModifier("Entrenched", 1);
    player.Wait(0.5f);
    player.Picture("entrenched-tower-later");
    EXPECT_NE(player.TextOf("TargetModifiers"), steps);
    EXPECT_NE(reduction(), atFirst);
}

TEST_F(HudTest, AClickOnAnEffectExplainsItAndADragDrives) {
    PlayInPeace();
    ChooseControls(ControlType::Touch);
    for (const std::string id : {"Boosted", "Slowed"}) {
        const auto* effect = Engine::Resources::Load<Game::Core::ModifierSpecification>("GameData/Modifiers/" + id);
        HostTank().AddModifier(Engine::Require(effect), HostTank(), 1);
    }
    // With himself as the target, both rows of icons show the same effects, and one expectation
    // serves for both.
    Controller().SetSelectedUnit(Match().PlayerTank());
    player.Wait(0.5f);
    for (const char* icons : {"PlayerModifiers", "TargetModifiers"}) {
        // The second icon belongs to the effect added second, Slowed.
        player.TapAt(player.PlaceOf(*player.WaitFor(icons).Children().at(1)));
        player.Picture(icons);
        EXPECT_THAT(player.TextOf("ModifierText"), HasSubstr("SLOWED"));
        player.PressKey("Escape");
        player.Wait(0.5f);
    }
    // With these controls a click on the ground drives, so neither the clicks on the icons nor the
    // closing may have got through to it.
    EXPECT_LT(Distance(HostTank().Position(), square), 0.1f);

    ChooseControls(ControlType::Thumb);
    // Here the press becomes a drag, and a drag belongs to the joystick even if it began on an
    // icon.
    player.PressAt(player.PlaceOf(*player.WaitFor("TargetModifiers").Children().at(1)));
    player.MoveBy({60, 0});
    player.MoveBy({60, 0});
    EXPECT_EQ(VirtualJoystick::Current().Direction(), Vector3(1, 0, 0)) << "a thumb that came down on an effect";
}

TEST_F(HudTest, TheOwnFrameShowsEnergyAlsoWhereTokensTakeItsPlace) {
    Play(1, "Tank008");
    HostTank().SetTokens(100);
    player.Wait(1);
    player.Picture("frame-with-tokens");
    EXPECT_EQ(player.TextOf("PlayerInfoFrame/EnergyText"), "100 / 100");
    // The label shows whole points, cut off and not rounded, hence the conversion to int.
    EXPECT_EQ(player.TextOf("OwnEnergy"), std::to_string(int(Tank().EnergyPoints())));
}

TEST_F(HudTest, TheOwnFrameOpensNoEmptyListOfEffects) {
    PlayInPeace();
    ASSERT_FALSE(Tank().Modifiers().empty()) << "those of its components, which the list leaves out";
    player.Tap("PlayerInfoFrame");
    EXPECT_FALSE(HudManager::Current().CurrentPopUp());
}

// He is given one point of three. The set keeps each color once, so 2 means that his point stands
// out and the other two look alike.
TEST_F(HudTest, TheTopBarTellsWhoHoldsTheControlPoints) {
    PlayInPeace();
    (*Host().All<Game::Server::ServerControlPoint>().begin())->ChangeTeam(Tank().Team());
    player.Wait(1);
    std::set<std::string> colors;
    for (const char* letter : {"A", "B", "C"}) {
        const SceneObject& holder = player.WaitFor(Engine::Format("ControlPoint{0}/Holder", letter));
        colors.insert(Game::Client::ToHexString(holder.GetComponent<Engine::Image>()->Color()));
    }
    EXPECT_EQ(colors.size(), 2);
    // Points are a matter of Domination, and in this mode their display stays hidden.
    EXPECT_FALSE(player.Sees("OwnPoints"));
}

TEST_F(HudTest, TheShopOpensWithItsAdviceAndWithoutAnyAtTheFirstSlot) {
    PlayInPeace();
    HostTank().SetCredits(450);
    TurnAutobuyOff();
    player.Tap("ShopButton");
    player.WaitFor("ShopWindow");
    player.Picture("shop-at-the-start");
    EXPECT_FALSE(player.Sees("ConsumableSlot/Recommended") || player.Sees("ShopLevel1"));
    // Three characters beginning with 1 to 4, such as 300: about what 450 credits can pay.
    EXPECT_THAT(player.TextOf("AdvisedPrice"), testing::ContainsRegex("^[1-4]..$"));
    player.Tap("ShopCloseButton");
    HostTank().SetCredits(0);
    // Below 50 instead of exactly 0, since credits may come in before the client has heard of the
    // change.
    player.WaitUntil([] { return Tank().Credits() < 50; });
    player.Tap("ShopButton");
    player.WaitFor("ShopLevel1");
    // With nothing to advise, the shop shows the levels of a slot in place of the hint.
    EXPECT_FALSE(player.Sees("ShopHint"));
}

TEST_F(HudTest, WhatIsOnTheScreenFollowsAChangeOfLanguage) {
    PlayInPeace();
    HostTank().SetCredits(5000);
    Put(HostEnemy(), square + Vector3{-15, 0, 0});
    Controller().SetSelectedUnit(Match().Find<Game::Client::ClientTank>(HostEnemy().InstanceId()));
    // Opened once before the change, so that the window already exists with English words and has
    // to be relabelled, not just built in Russian.
    player.Tap("ShopButton");
    player.Tap("TurretSlot");
    player.Tap("ShopCloseButton");
    CachedPrefs::Language::SelectedLanguageCode.Set("ru");
    player.PressKey("B");
    player.WaitFor("ChannelingBar");
    // One Latin letter is enough to fail, which also catches ids that were not translated.
    const auto isRussian = testing::Not(testing::ContainsRegex("[A-Za-z]"));
    for (const char* part : {"ChannelingText", "QuickBuy1", "TargetInfoFrame"}) {
        EXPECT_THAT(player.TextOf(part), isRussian) << part;
    }
    EXPECT_THAT(WordsOn(*HealthBarOf(OnClient(HostEnemy())).Object()), isRussian);
    player.Tap("ShopButton");
    player.WaitFor("ShopWindow");
    EXPECT_THAT(player.TextOf("ShopWindow"), isRussian);
}

TEST_F(HudTest, ATapOnAPortraitLetsTheCameraFollowThatTank) {
    PlayInPeace(2);
    // Two a side, so there is an ally. The assertion makes sure that the first portrait is not his
    // own.
    const auto ally = UnitFrameManager::Current().BlueTeam.at(0)->Unit();
    ASSERT_TRUE(ally && !ally->Mine() && ally->Team() == Tank().Team());
    player.Tap("Ally1");
    player.WaitFor("Ally1/Followed");
    player.Wait(1.5f);
    // The middle of a screen 1280 wide is at 640, so the camera has the ally in its centre.
    EXPECT_NEAR(OnScreen(ally->Position()).X, 640, 20);
}

TEST_F(HudTest, ADragOnTheMinimapMovesTheCameraAndNotTheTank) {
    PlayInPeace();
    player.Press("MinimapPicture");
    player.MoveBy({50, 0});
    player.Wait(1);
    // While the finger is down, the view has moved so far to the right that his tank lies beyond
    // the left edge.
    EXPECT_LT(OnScreen(Tank().Position()).X, 0);
    player.Release();
    player.Wait(1);
    // Letting go ends the drag and must not count as a tap that sends the tank there.
    EXPECT_LT(Distance(HostTank().Position(), square), 1);
}

TEST_F(HudTest, ADamagedTowerKeepsTheColorOfItsSideOnTheMinimap) {
    PlayInPeace();
    for (const auto& building : Host().DestructibleObjects()) {
        if (building->SpecificationId() == "TowerDefense") building->SetHullPoints(building->MaxHullPoints() / 10);
    }
    player.Wait(1);
    player.Picture("match-damaged-towers");
    int damaged = 0;
    for (const auto* icon : player.WaitFor("MapObjectIcons").GetComponentsInChildren<Ping>()) {
        // The towers were set to a tenth of their hull, so a bar more than half full belongs to
        // something undamaged.
        if (icon->Icon->FillAmount() > 0.5f) continue;
        ++damaged;
        const Color& lost = icon->Background->Color();
        // Behind the lost part there still has to be enough red or blue to tell the side.
        EXPECT_GT(std::max(lost.R, lost.B), 0.4f);
    }
    // Without the count, the loop would also pass if it had found no damaged icon at all.
    EXPECT_EQ(damaged, 6);
}

TEST_F(HudTest, AnOrderBringsTheFreeCameraBackToHisTank) {
    PlayInPeace();
    CachedPrefs::Controls::AdvancedCameraEnabled.Set(true);
    player.Drag("MinimapPicture", {50, 0});
    player.Wait(1);
    // The camera has to be away from the tank first, or its return would prove nothing.
    ASSERT_LT(OnScreen(Tank().Position()).X, 0);
    player.PressKey("W", 0.2f);
    player.Wait(1.5f);
    EXPECT_NEAR(OnScreen(Tank().Position()).X, 640, 20);
}

TEST_F(HudTest, WhoReadsTheShopIsNotIdleAndWhoLeavesItOpenIsWarnedAndToldWhyTheMatchEnds) {
    PlayInPeace();
    player.Tap("ShopButton");
    // Eight pages of 10 s are 80 s of reading, far longer than the 40 s within which an idle
    // player is warned in the next test. One tap for each page has to be enough to count as
    // present.
    for (int page = 0; page < 8; ++page) {
        player.Tap(page % 2 == 0 ? "HullSlot" : "EngineSlot");
        player.Wait(10);
        ASSERT_FALSE(player.Sees("AbsenceWarning"));
    }
    player.WaitFor("AbsenceWarning", 30);
    player.Picture("match-absence-warning");
    // The tap takes the warning away but leaves the shop open beneath it.
    player.Tap("HullSlot");
    EXPECT_FALSE(player.Sees("AbsenceWarning"));
    EXPECT_TRUE(player.Sees("ShopWindow"));

    // From here on he does nothing, until the match is ended for him and the reason is shown.
    player.WaitFor("LeaveMatchButton", 80);
    player.WaitFor("AbsenceReason");
    player.Picture("match-absence-reason");
}

TEST_F(HudTest, WhoHoldsAnythingWithoutAMoveIsThere) {
    using Engine::Input;
    PlayInPeace();
    player.WaitFor("AbsenceWarning", 40);
    // Three ways of holding something down: an axis, a key and a finger on the joystick. Each
    // takes true to begin and false to let go, and has to let go before the next one is tried.
    const std::function<void(bool)> ways[] = {
        [](bool held) { Input::SetAxis("Vertical", held ? 1 : 0); },
        [](bool held) { Input::SetKey("W", held); },
        [&](bool held) { held ? player.Press("VirtualJoystick") : player.Release(); },
    };
    for (const auto& hold : ways) {
        hold(true);
        player.Wait(0.1f);
        EXPECT_FALSE(player.Sees("AbsenceWarning"));
        // Longer than it took the warning to appear, so holding has to count the whole time and
        // not just at the moment of pressing.
        player.Wait(70);
        EXPECT_FALSE(player.Sees("AbsenceWarning") || HostTank().IsAIControlled);
        hold(false);
    }
}

// The attributes open above the statistics. Closing them brings the statistics back as the current
// pop-up, and the HUD has to wait for those as well.
TEST_F(HudTest, TheHudComesBackWithTheEndOfTheLastPopUp) {
    PlayInPeace();
    HudManager& hud = HudManager::Current();
    hud.OpenMatchStatsPopUp();
    hud.OpenAttributesPopUp();
    EXPECT_EQ(hud.CurrentPopUp(), AttributesPopUp::Current().Object());
    AttributesPopUp::Current().OnCloseClicked();
    EXPECT_EQ(hud.CurrentPopUp(), MatchStats::Current().Object());
    EXPECT_FALSE(IsHudVisible());
    player.Tap("StatsCloseButton");
    EXPECT_TRUE(IsHudVisible());
}

TEST_F(HudTest, TheBackKeyClosesWhatHeOpenedButNoQuestion) {
    PlayInPeace();
    // Tells whether something is still seen right after the key. It waits for it first, so a
    // window that had not opened yet cannot pass as closed.
    const auto outlastsTheKey = [&](const char* name) {
        player.WaitFor(name);
        player.PressKey("Escape");
        return player.Sees(name);
    };
    player.Tap("ShopButton");
    EXPECT_FALSE(outlastsTheKey("ShopWindow"));
    Open("SettingsButton");
    EXPECT_FALSE(outlastsTheKey("SettingsScreen"));
    HudManager::Current().OpenMatchStatsPopUp();
    // Puts a question above the statistics. The key must neither answer it nor reach through to
    // the window below.
    HudManager::Current().OnSkipTutorial();
    EXPECT_TRUE(outlastsTheKey("StatsCloseButton")) << "below the question";
    player.TapText("No");
    EXPECT_FALSE(outlastsTheKey("StatsCloseButton"));
    // From here on come windows that demand an answer: the choice of a drone, a message box above
    // it and the end of the match. The key has to leave them open.
    OfferDrones({"Wasp", "Moth"});
    EXPECT_TRUE(outlastsTheKey("ConfirmDroneButton"));
    GenericPopUp::Current().ShowModalSuccess("Answer me");
    EXPECT_TRUE(outlastsTheKey("PositiveButton"));
    Win();
    EXPECT_TRUE(outlastsTheKey("LeaveMatchButton"));
}

TEST_F(HudTest, MessageBoxesWaitForTheirTurn) {
    PlayInPeace();
    std::string answers;
    // Asked all at once, and shown one after another. The callback belongs to Yes, so the answers
    // record which questions were agreed to.
    for (const char* question : {"First?", "Second?", "Third?", "Fourth?"})
        GenericPopUp::Current().ShowModalYesNo("Question", question, [&answers, question] { answers += question; });
    player.WaitForText("First?");
    player.Tap("NegativeButton");
    player.WaitForText("Second?");
    player.Tap("PositiveButton");
    player.WaitForText("Third?");
    // Drops the third question, which is open, as well as the fourth, which is still waiting.
    // Neither may be answered by that.
    HudManager::Current().CloseAllPopUps();
    player.Wait(0.5f);
    EXPECT_EQ(answers, "Second?");
    EXPECT_FALSE(player.Reads("Question"));
    EXPECT_TRUE(IsHudVisible());
}

TEST_F(HudTest, TheHiddenHudTakesNoTapsWhileTheMatchEnds) {
    PlayInPeace();
    // Taken while the HUD is still visible, to tap the same place once it is hidden.
    const Vector2 scoreboardButton = player.PlaceOf(player.WaitFor("InvisibleMatchStatsButton"));
    Open("SurrenderButton");
    player.Tap("PositiveButton");
    player.Wait(1);
    // The tap below has a meaning only if the HUD is already hidden and the match has not yet
    // shown its last screen.
    ASSERT_FALSE(IsHudVisible());
    player.TapAt(scoreboardButton);
    EXPECT_FALSE(player.Sees("StatsCloseButton"));
    player.WaitFor("LeaveMatchButton", 20);
    player.Tap("LeaveMatchButton");
}

TEST_F(HudTest, TheRecapNamesBotsTowersAndSkillsInHisLanguage) {
    player.LogInDirectly();
    // Set before the match, so that the names in it are made in Russian from the start.
    CachedPrefs::Language::SelectedLanguageCode.Set("ru");
    PlayInPeace();
    const auto tower = Host().AllOfTeam<Game::Server::ServerControlTower>(HostEnemy().Team()).at(0);
    // A tower as the source together with a skill of the enemy's tank, so that the recap has to
    // put both names into one line.
    HostTank().AddDamage({.Source = tower, .Skill = HostEnemy().Skills().at(0).Skill(), .Show = true}, {.Amount = 50});
    GetKilled();
    player.WaitFor("DeathRecapButton");
    player.Tap("DeathRecapButton");
    const std::string skill = NLS::Localize(HostEnemy().Skills().at(0).Skill()->Specification().Name);
    const std::string recap = player.TextOf("DeathRecapText");
    EXPECT_THAT(recap, testing::AllOf(HasSubstr("Башня " + skill), HasSubstr("Бот ")));
    // A name or id left untranslated would bring in a Latin letter.
    EXPECT_THAT(recap, testing::Not(testing::ContainsRegex("[A-Za-z]")));
}

TEST_F(HudTest, InDominationTheTopBarShowsTheServersPoints) {
    EnterChangedMatch(4, [](MatchSetup& setup) { setup.PlayMode = Common::GamePlayMode::Domination; });
    const Common::Team own = Tank().Team(), enemy = HostEnemy().Team();
    Common::Team holder = own;
    for (const auto& point : Host().All<Game::Server::ServerControlPoint>()) {
        // The sides take turns, beginning with his own. Of three points he holds two, so his score
        // grows faster than the enemy's.
        point->ChangeTeam(holder);
        holder = Common::TeamExtensions::GetEnemyTeam(holder);
    }
    player.Wait(15);
    player.Picture("domination");
    const auto imageOf = [&](const char* name) { return player.WaitFor(name).GetComponent<Engine::Image>(); };
    EXPECT_NE(imageOf("ControlPointA/Holder")->Color(), imageOf("ControlPointB/Holder")->Color());
    // He holds one of these two points, whichever it is, so the sum does not depend on the order
    // in which the host lists them.
    EXPECT_GT(imageOf("ControlPointA/Own")->FillAmount() + imageOf("ControlPointB/Own")->FillAmount(), 0);
    EXPECT_GT(Host().GetDominationPoints(own), Host().GetDominationPoints(enemy) + 2);
    // The display may lag behind the server by a little, hence the tolerance of 2.
    EXPECT_NEAR(std::stof(player.TextOf("OwnPoints")), Host().GetDominationPoints(own), 2);
    EXPECT_NEAR(std::stof(player.TextOf("EnemyPoints")), Host().GetDominationPoints(enemy), 2);
    GetKilled();
    player.Wait(0.6f);
    player.Picture("domination-banner");
}

TEST_F(HudTest, HeGivesUpAndGetsBackToTheLobby) {
    PlayInPeace();
    Open("SurrenderButton");
    player.WaitForText("will be aborted");
    player.Tap("PositiveButton");
    // Hidden health bars are the sign that the end has begun, before the button to leave is there.
    player.WaitUntil([] { return Game::Client::ClientContext::Current().HideHealthBars; }, 20, "the end");
    const Vector2 hiddenButton = player.PlaceOf(*SceneObject::Find("InvisibleMatchStatsButton"));
    // Pressed where the statistics would open if the hidden HUD still took touches.
    player.PressAt(hiddenButton);
    player.Release();
    player.WaitFor("LeaveMatchButton", 20);
    EXPECT_FALSE(player.Sees("StatsCloseButton"));
    player.Picture("given-up");
    EXPECT_TRUE(player.Reads("MATCH ABORTED"));
    player.Tap("LeaveMatchButton");
    // The event below is raised only after the lobby has replaced the match, when nothing of the
    // HUD should be left to hear it.
    player.WaitForScene("ClientLobby", 20);
    Game::Core::CommonContext::Current().OnAssetBundlesLoaded.Raise();  // fails if a part of the HUD still listens
}

}  // namespace

}  // namespace Vornholt::UI
