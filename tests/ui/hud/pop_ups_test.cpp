#include "client/context/client_context.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_research.h"
#include "game/server/server_context.h"
#include "game/server/server_map_player.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "hud_fixture.h"
#include "nls/nls_string_resource.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "ui/hud/minimap.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::UI {
namespace {

using testing::HasSubstr;
using HudTest = HudFixture;

class PopUpsTest : public HandsFixture {
protected:
    void SetUp() override {
        PlayInPeace();
        ChooseControls(GetParam().Controls);
    }
};

TEST_P(PopUpsTest, HeBuysAndSells) {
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
    Click("ShopButton");
    Click("TurretSlot");
    for (const char* gain : {"HULL DRAIN", "DAMAGE"})  // the item's own, and its component's
        EXPECT_NE(player.TextOf("ShopLevel1").find(gain), std::string::npos) << gain;
    Click("ShopLevel1/BuyButton");
    Click("ShopLevel2/BuyButton");
    player.WaitUntil([&] { return levelOf(Common::ItemType::Turret) == 1; });
    const float credits = HostTank().Credits();
    EXPECT_LT(credits, 4800);

    Click("SellButton");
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
    Click("QuickBuy1");
    player.Wait(1);
    EXPECT_EQ(itemLevels(), before + 1);

    HostTank().SetHullPoints(100);
    Use("AccessoryButton2", "E");
    player.WaitUntil([&] { return !player.Sees("AccessoryButton2"); }, 5, "the end of the consumable");
}

TEST_P(PopUpsTest, HeChoosesADroneAlsoWhenItIsOfferedTwice) {
    OfferDrones({"Wasp", "Moth"});
    OfferDrones({"Wasp", "Moth"});
    const auto rows = player.WaitFor("DroneRows").Children();
    Click(player.PlaceOf(*rows.at(1)));
    player.WaitForText("Moth");
    Click("ConfirmDroneButton");
    player.Wait(0.5f);
    EXPECT_THAT(
        Host().ConnectedPlayers(),
        testing::Contains(testing::Truly([](const auto* each) { return each->Configuration->DroneName == "Moth"; })));
    EXPECT_FALSE(HudManager::Current().CurrentPopUp());
}

TEST_P(PopUpsTest, HisPingComesBackFromTheServerAndAWrongOneShowsNothing) {
    for (const int32_t type : {-1, 3}) Minimap::Current().ShowEmotePing({50, 50}, type);
    EXPECT_FALSE(player.Sees("AttackPing") || player.Sees("DefendPing") || player.Sees("DangerPing"));

    const Vector2 spot = player.PlaceOf(player.WaitFor("MinimapPicture")) + Vector2{40, 30};
    Click("DefendEmote");
    Click(spot);
    EXPECT_LT((player.PlaceOf(player.WaitFor("DefendPing")) - spot).Magnitude(), 2);
    player.Wait(2);
    EXPECT_LT(Distance(HostTank().Position(), square), 1);

    Click(spot);
    player.WaitUntil([] { return Distance(HostTank().Position(), square) > 10; }, 10, "the drive to the tapped place");
}

TEST_P(PopUpsTest, HeDiesReadsTheRecapAndBuysBack) {
    TurnAutobuyOff();
    HostTank().SetCredits(5000);
    GenericPopUp::Current().ShowModalSuccess("Answer me");
    GetKilled();
    player.Wait(1);
    Click("PositiveButton");  // the box has outlasted the recap

    player.WaitFor("DeathRecapButton");
    Click("DeathRecapButton");
    EXPECT_THAT(player.TextOf("DeathRecapText"), testing::AllOf(HasSubstr("123"), HasSubstr("Bot")));
    ASSERT_GT(HostTank().GetRemainingDeathPenaltySec(), 0.6f);
    Click("BuybackButton");
    player.WaitUntil([] { return HostTank().IsAlive(); }, 0.5f);
    EXPECT_LT(HostTank().Credits(), 5000);
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("DeathRecapButton"));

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
    for (const Vector3& place : {spot->Position(), square, spot->Position()}) Put(HostTank(), place + Vector3{3, 0, 0});
    player.Picture("research");

    const auto* first =
        dynamic_cast<const Game::Core::ResearchSkillSpecification*>(Host().Map().GetSkillSpecification("Overdrive"));
    const float points = Host().GetResearchPoints(team);
    player.Tap("ResearchRow");
    player.Wait(1);
    EXPECT_NEAR(points - Host().GetResearchPoints(team), first->Price(), 2);

    HostTank().SetHullPoints(0);
    player.Wait(1);
    EXPECT_FALSE(player.Sees("ResearchRow"));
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

/// The parameter says whether he wins.
class ResultTest : public HudFixture, public testing::WithParamInterface<bool> {};

TEST_P(ResultTest, ScoreboardAndSummaryTellTheResult) {
    PlayInPeace(2);
    GetKilled();
    player.WaitUntil([] { return Tank().IsAlive(); }, 30);
    const Game::Server::Cause shot{.Source = Host().FindMapObject(HostTank().InstanceId())};
    for (const auto& enemy : Host().GetTanksOfTeam(HostEnemy().Team())) enemy->AddDamage(shot, {.Amount = 1e6});
    Open("MatchStatsButton");
    player.Wait(1.5f);
    EXPECT_THAT(player.TextOf("Scoreboard"), HasSubstr(" 2 1 0 "));
    player.Tap("StatsCloseButton");

    const bool wins = GetParam();
    wins ? Win() : Lose();
    player.Wait(1.5f);
    player.Picture(wins ? "victory" : "defeat");
    EXPECT_EQ(Host().MatchResult()->WinningTeam == Tank().Team(), wins);
    EXPECT_EQ(player.Reads("VICTORY"), wins);
    EXPECT_EQ(player.Reads("DEFEAT"), !wins);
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

INSTANTIATE_TEST_SUITE_P(, ResultTest, testing::Bool(), [](const auto& test) { return test.param ? "Won" : "Lost"; });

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

TEST_F(HudTest, TheRecapNamesBotsTowersAndSkillsInHisLanguage) {
    player.LogInDirectly();
    CachedPrefs::Language::SelectedLanguageCode.Set("ru");
    PlayInPeace();
    const auto tower = Host().AllOfTeam<Game::Server::ServerControlTower>(HostEnemy().Team()).at(0);
    HostTank().AddDamage({.Source = tower, .Skill = HostEnemy().Skills().at(0).Skill(), .Show = true}, {.Amount = 50});
    GetKilled();
    player.WaitFor("DeathRecapButton");
    player.Tap("DeathRecapButton");
    const std::string skill = NLS::Localize(HostEnemy().Skills().at(0).Skill()->Specification().Name);
    const std::string recap = player.TextOf("DeathRecapText");
    EXPECT_THAT(recap, testing::AllOf(HasSubstr("Башня " + skill), HasSubstr("Бот ")));
    EXPECT_THAT(recap, testing::Not(testing::ContainsRegex("[A-Za-z]")));
}

TEST_F(HudTest, InDominationTheTopBarShowsTheServersPoints) {
    // The stand-in of the lobby offers only skirmishes.
    player.Lobby().Settings().TeamSize = 4;
    player.RequestMatch();
    auto& server = Game::Server::ServerContext::Current();
    auto setup = Engine::Require(server.BeginMatch);
    setup.PlayMode = Game::Client::ClientContext::Current().PlayMode = Common::GamePlayMode::Domination;
    server.SetMatch(std::make_shared<decltype(setup)>(setup));
    player.WaitForOwnTank();
    Host().StartMatch();
    MakePeace();

    const Common::Team own = Tank().Team(), enemy = HostEnemy().Team();
    Common::Team holder = own;
    for (const auto& point : Host().All<Game::Server::ServerControlPoint>()) {
        point->ChangeTeam(holder);
        holder = Common::TeamExtensions::GetEnemyTeam(holder);
    }
    player.Wait(15);
    player.Picture("domination");
    EXPECT_GT(Host().GetDominationPoints(own), Host().GetDominationPoints(enemy) + 2);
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
    player.WaitUntil([] { return Game::Client::ClientContext::Current().HideHealthBars; }, 20, "the end");
    const Vector2 hiddenButton = player.PlaceOf(*SceneObject::Find("InvisibleMatchStatsButton"));
    player.PressAt(hiddenButton);
    player.Release();
    player.WaitFor("LeaveMatchButton", 20);
    EXPECT_FALSE(player.Sees("StatsCloseButton"));
    player.Picture("given-up");
    EXPECT_TRUE(player.Reads("MATCH ABORTED"));
    player.Tap("LeaveMatchButton");
    player.WaitForScene("ClientLobby", 20);
}

}  // namespace

}  // namespace Vornholt::UI
