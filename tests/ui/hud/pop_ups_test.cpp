#include "client/context/client_context.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_research.h"
#include "game/server/server_map_player.h"
#include "hud_fixture.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "ui/hud/minimap.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::UI {
namespace {

using testing::HasSubstr;
using HudTest = HudFixture;

TEST_F(HudTest, HeBuysAndSells) {
    PlayInPeace();
    TurnAutobuyOff();
    EXPECT_FALSE(CachedPrefs::Game::AutobuyShopItems());
    const auto levelOf = [](Common::ItemType type) { return HostTank().Inventory().FirstOf(type)->Level; };
    const auto itemLevels = [] {
        int32_t sum = 0;
        for (const auto& slot : HostTank().Inventory().Slots) sum += slot.Level + 1;
        return sum;
    };
    Put(HostTank(), Host().GetSpawnLocationForTeam(Tank().Team())->Position());
    HostTank().SetCredits(5000);

    // A retried connection finishes its login once more.
    Match().OnReconnectFinished.Raise(Match());
    player.Tap("ShopButton");
    player.Tap("TurretSlot");
    player.Tap("ShopLevel1/BuyButton");
    player.Tap("ShopLevel2/BuyButton");
    player.WaitUntil([&] { return levelOf(Common::ItemType::Turret) == 1; });
    const float credits = HostTank().Credits();
    EXPECT_LT(credits, 4800);

    player.Tap("SellButton");
    if (player.Sees("PositiveButton")) player.Tap("PositiveButton");
    player.WaitUntil([&] { return levelOf(Common::ItemType::Turret) == -1; });
    EXPECT_GT(HostTank().Credits(), credits + 100);

    player.Tap("ConsumableSlot");
    player.Tap("ConsumableOffer/BuyButton");
    player.Tap("ShopCloseButton");
    player.WaitFor("AccessoryButton2");
    EXPECT_TRUE(IsHudVisible());

    const int32_t before = itemLevels();
    player.Wait(1);
    player.Tap("QuickBuy1");
    player.Wait(1);
    EXPECT_EQ(itemLevels(), before + 1);

    HostTank().SetHullPoints(100);
    player.PressKey("E");
    player.WaitUntil([&] { return !player.Sees("AccessoryButton2"); }, 5, "the end of the consumable");
}

TEST_F(HudTest, HeChoosesADroneAlsoWhenItIsOfferedTwice) {
    player.EnterMatch();
    OfferDrones({"Wasp", "Moth"});
    OfferDrones({"Wasp", "Moth"});
    const auto rows = player.WaitFor("DroneRows").Children();
    player.TapAt(player.PlaceOf(*rows.at(1)));
    player.WaitForText("Moth");
    player.Tap("ConfirmDroneButton");
    player.Wait(0.5f);
    EXPECT_THAT(
        Host().ConnectedPlayers(),
        testing::Contains(testing::Truly([](const auto* each) { return each->Configuration->DroneName == "Moth"; })));
    EXPECT_FALSE(HudManager::Current().CurrentPopUp());
}

TEST_F(HudTest, HisPingComesBackFromTheServerAndAWrongOneShowsNothing) {
    PlayInPeace();
    for (const int32_t type : {-1, 3}) Minimap::Current().ShowEmotePing({50, 50}, type);
    EXPECT_FALSE(player.Sees("AttackPing") || player.Sees("DefendPing") || player.Sees("DangerPing"));

    const Vector2 spot = player.PlaceOf(player.WaitFor("MinimapPicture")) + Vector2{40, 30};
    player.Tap("DefendEmote");
    player.TapAt(spot);
    EXPECT_LT((player.PlaceOf(player.WaitFor("DefendPing")) - spot).Magnitude(), 2);
    player.Wait(2);
    EXPECT_LT(Distance(HostTank().Position(), square), 1);

    player.TapAt(spot);
    player.WaitUntil([] { return Distance(HostTank().Position(), square) > 10; }, 10, "the drive to the tapped place");
}

TEST_F(HudTest, HeDiesReadsTheRecapAndBuysBack) {
    PlayInPeace();
    TurnAutobuyOff();
    HostTank().SetCredits(5000);
    GenericPopUp::Current().ShowModalSuccess("Answer me");
    GetKilled();
    player.Wait(1);
    player.Tap("PositiveButton");  // the box has outlasted the recap

    player.WaitFor("DeathRecapButton");
    player.Tap("DeathRecapButton");
    EXPECT_THAT(player.TextOf("DeathRecapText"), testing::AllOf(HasSubstr("123"), HasSubstr("Bot")));
    ASSERT_GT(HostTank().GetRemainingDeathPenaltySec(), 0.6f);
    player.Tap("BuybackButton");
    player.WaitUntil([] { return HostTank().IsAlive(); }, 0.5f);
    EXPECT_LT(HostTank().Credits(), 5000);
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("DeathRecapButton"));

    GetKilled();
    player.WaitFor("BuybackCooldown");
    EXPECT_FALSE(player.Sees("BuybackButton"));
}

TEST_F(HudTest, OneTapBuysOneResearch) {
    PlayInPeace();
    const Common::Team team = Tank().Team();
    const auto spot = *Host().All<Game::Server::ServerResearchSpot>().begin();
    spot->CapturableObject()->ChangeTeam(team);
    Host().AddResearchPoints(team, 900, {});
    for (const Vector3& place : {spot->Position(), square, spot->Position()}) Put(HostTank(), place + Vector3{3, 0, 0});
    player.Picture("research");

    const auto* first =
        dynamic_cast<const Game::Core::ResearchSkillSpecification*>(Host().Map().GetSkillSpecification("Overdrive"));
    const float points = Host().GetResearchPoints(team);
    player.Tap("ResearchRow");
    player.Wait(1);
    EXPECT_NEAR(points - Host().GetResearchPoints(team), first->Price(), 2);
}

TEST_F(HudTest, TheTargetsFrameShowsEachTargetAnew) {
    PlayInPeace();
    Put(HostEnemy(), square + Vector3{-15, 0, 5});
    const auto frameOf = [&](const Game::Server::ServerMapObject& target) {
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
    EXPECT_EQ(frameOf(HostEnemy()), tank);
}

TEST_F(HudTest, MessageBoxesWaitForTheirTurn) {
    PlayInPeace();
    std::string answers;
    for (const char* question : {"First?", "Second?", "Third?", "Fourth?"})
        GenericPopUp::Current().ShowModalYesNo("Question", question, [&answers, question] { answers += question; });
    player.WaitForText("First?");
    player.Tap("NegativeButton");
    player.WaitForText("Second?");
    player.Tap("PositiveButton");
    player.WaitForText("Third?");
    HudManager::Current().CloseAllPopUps();
    player.Wait(0.5f);
    EXPECT_EQ(answers, "Second?");
    EXPECT_FALSE(player.Reads("Question"));
    EXPECT_TRUE(IsHudVisible());
}

TEST_F(HudTest, ScoreboardAndSummaryTellTheResult) {
    PlayInPeace(2);
    GetKilled();
    player.WaitUntil([] { return Tank().IsAlive(); }, 30);
    const Game::Server::Cause shot{.Source = Host().FindMapObject(HostTank().InstanceId())};
    for (const auto& enemy : Host().GetTanksOfTeam(HostEnemy().Team())) enemy->AddDamage(shot, {.Amount = 1e6});
    Open("MatchStatsButton");
    player.Wait(1.5f);
    EXPECT_THAT(player.TextOf("Scoreboard"), HasSubstr(" 2 1 0 "));
    player.Tap("StatsCloseButton");

    Win();
    player.Wait(1.5f);
    EXPECT_TRUE(player.Reads("VICTORY"));
    for (const auto& result : Host().MatchResult()->PlayerResults) {
        EXPECT_THAT(player.TextOf("SummaryTeams"),
                    HasSubstr(Engine::Format(" {0} {1} {2} {3}", result.Kills, result.Deaths, result.Assists,
                                             static_cast<int32_t>(result.AccumulatedCredits))));
    }
    player.Tap("OpenProfile");
    player.Tap("ProfileBackButton");
    player.Tap("LeaveMatchButton");
    player.WaitForScene("ClientLobby", 20);
}

TEST_F(HudTest, TheHiddenHudTakesNoTapsWhileTheMatchEnds) {
    PlayInPeace();
    const Vector2 scoreboardButton = player.PlaceOf(player.WaitFor("InvisibleMatchStatsButton"));
    Open("SurrenderButton");
    player.Tap("PositiveButton");
    player.Wait(1);
    ASSERT_FALSE(IsHudVisible());
    player.TapAt(scoreboardButton);
    EXPECT_FALSE(player.Sees("StatsCloseButton"));
    player.WaitFor("LeaveMatchButton", 20);
    player.Tap("LeaveMatchButton");
}

TEST_F(HudTest, HeGivesUpAndGetsBackToTheLobby) {
    PlayInPeace();
    Open("SurrenderButton");
    player.Tap("PositiveButton");
    player.WaitUntil([] { return Game::Client::ClientContext::Current().HideHealthBars; }, 20, "the end");
    const Vector2 hiddenButton = player.PlaceOf(*SceneObject::Find("InvisibleMatchStatsButton"));
    player.PressAt(hiddenButton);
    player.Release();
    player.WaitFor("LeaveMatchButton", 20);
    EXPECT_FALSE(player.Sees("StatsCloseButton"));
    player.Picture("given-up");
    player.Tap("LeaveMatchButton");
    player.WaitForScene("ClientLobby", 20);
}

}  // namespace

}  // namespace Vornholt::UI
