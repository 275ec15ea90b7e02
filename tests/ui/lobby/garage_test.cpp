// What a player makes of his tanks in the garage, and what comes of it in the next match.
#include <gmock/gmock.h>

#include "client/context/client_context.h"
#include "dev/devlobby/account_store.h"
#include "engine/core/scene_object.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/tanks.h"
#include "support/player/match_fixture.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

// Joins a lobby player with a match whose host side can be examined, so a test can buy something
// in the garage and then measure what it does to the tank on the server.
class Garage : public Game::Client::MatchFixture {
protected:
    // The settings come before EnterLobby, so that they are in force when the player logs in.
    Garage() {
        player.Lobby().Settings().StartBattlePoints = 20'000;
        player.Lobby().Settings().StartBraskPoints = 1000;
        player.Lobby().Settings().FreeTanks = "week";
        player.EnterLobby();
    }

    // The lobby's own record, used both to prepare a test and to check what was really saved. The
    // client does not notice a change made here until it asks for the data or logs in again.
    Dev::Account& Account() { return player.Lobby().Accounts().Edit(1); }
    /// Counted from 0.
    void BringToLevel(const std::string& tankId, int32_t level) {
        // Changes the lobby's record, then waits until the client's copy agrees; a screen opened
        // earlier could still show the old level. The client must know the tank already, since the
        // result of the search is used without a check.
        Account().EditTank(tankId).Experience.Level = level;
        Lobby().Send(ToLobby::RequestTankData());
        player.WaitUntil([&] { return Data().FindUserTankData(tankId)->TankLevel == level; });
    }
    // Starts from the main screen and ends on the details of Tank024.
    void OpenBehemoth() {
        player.Tap("GarageButton");
        player.Tap("BehemothEntryWorldObject");
        player.WaitFor("TankInventoryDetailScreen");
        player.Wait(0.3f);
    }
    // Waits for the upgrade button, so it suits only items that the player's level has opened. The
    // test with the locked LongBarrel goes this way by hand.
    void OpenComponents(std::string_view itemEntry) {
        OpenBehemoth();
        player.Tap("CombatSetupButton");
        player.Tap(itemEntry);
        player.WaitFor("UpgradeButton");
        player.Wait(0.3f);
    }
    // Replaces all fitted components by one of the first tier. Nothing is requested here; the new
    // login is what brings the changes to the client, so whatever a test sets up before this call
    // arrives with them. It ends in the lobby.
    void HaveFiringCoil() {
        Account().FittedComponents = {{"Tank024", "MaterialExtractor", "ComponentTier01Variant02"}};
        Account().EditTank("Tank024").Experience.Level = 5;
        Account().Profile.Level = 3;
        player.Quit();
        player.EnterLobby();
    }
    // Looks at the first fitted component only, whatever tank or item it belongs to, and gives an
    // empty text if there is none.
    std::string BuiltIn() {
        return Account().FittedComponents.empty() ? "" : Account().FittedComponents.front().ComponentId;
    }
    /// From a purchase screen, back to the screen that led there.
    void Buy(std::string_view button) {
        // Expects a message with OK after the purchase; Escape then leaves the purchase screen
        // itself.
        player.Tap(button);
        player.TapText("OK");
        player.PressKey("Escape");
    }
    void GoHome() {
        // The number of open screens differs from test to test, so it goes back until the main
        // screen shows. The pause lets one screen close before the next look; without it a key too
        // many could be pressed.
        while (!player.Sees("MainScreen")) {
            player.PressKey("Escape");
            player.Wait(0.3f);
        }
    }
};

TEST_F(Garage, ABoughtTankShowsItsDetailsAndDrivesInTheNextMatch) {
    // With no free tanks this one is locked, and its entry leads to the purchase instead of the
    // details.
    Data().FreeTankRoster->TankIds.clear();
    player.Tap("GarageButton");
    player.Tap("BatteringRamEntryWorldObject");
    player.Tap("BuyButton");
    player.TapText("OK");
    // Here the details open by themselves after OK, so Buy, which presses Escape, would not fit.
    player.WaitFor("TankInventoryDetailScreen");
    EXPECT_TRUE(player.Reads("Battering Ram"));
    EXPECT_TRUE(Account().TankOf("Tank002").IsOwned);
    player.Tap("NavigationBackButton");
    player.WaitFor("TankInventoryScreen");
    player.Tap("NavigationBackButton");

    player.Tap("PlaySoloButton");
    player.Tap("Tanks/Tank002");
    player.Tap("StartButton");
    player.WaitForOwnTank();
    // Asked of the tank on the host, so the choice has made its way through the lobby to the
    // server and is not just shown by the client.
    EXPECT_EQ(HostTank().SpecificationId(), "Tank002");
}

TEST_F(Garage, ATankThatIsFreeThisWeekCanBeKept) {
    // A free tank opens its details although he does not own it, and these offer to buy it for
    // good.
    Data().FreeTankRoster->TankIds = {"Tank002"};
    player.Tap("GarageButton");
    player.Tap("BatteringRamEntryWorldObject");
    player.WaitFor("BuyTankButton");
    player.Wait(0.3f);
    player.Picture("tank_free");
    player.Tap("BuyTankButton");
    Buy("BuyButton");
    player.WaitFor("TankInventoryDetailScreen");
    EXPECT_TRUE(Account().TankOf("Tank002").IsOwned);
    EXPECT_FALSE(player.Sees("BuyTankButton"));
}

TEST_F(Garage, ATankWhoseFreeWeekEndsIsLockedWhereverThePlayerIs) {
    // Raise is needed because the list is changed in place; it tells the screens that are open.
    const auto setFree = [](std::vector<std::string> tanks) {
        Data().FreeTankRoster->TankIds = std::move(tanks);
        Data().FreeTankRoster.Raise();
    };
    player.Tap("GarageButton");
    // The empty text stands for the details screen itself, where no further button is tapped. The
    // other two lead one screen deeper, and from there too he has to be brought back to the list
    // of tanks.
    for (const char* button : {"", "DroneSetupButton", "CombatSetupButton"}) {
        setFree({"Tank002"});
        player.Tap("BatteringRamEntryWorldObject");
        player.WaitFor("SkillsHighlightTarget");
        if (*button) player.Tap(button);
        player.Wait(0.3f);
        setFree({});
        player.WaitForText("The free week is over");
        player.Wait(0.3f);
        player.Picture("free_week_over");
        player.TapText("OK");
        // Each pass ends on the list, which is why the garage is opened just once, before the
        // loop. The price shows that the tank is locked again.
        player.WaitFor("TankInventoryScreen");
        EXPECT_TRUE(player.Reads("3000"));
    }
}

TEST_F(Garage, ATankAtTheHighestLevelCountsNoMorePoints) {
    BringToLevel("Tank024", Common::GlobalStatics::MaxTankLevel);
    OpenBehemoth();
    EXPECT_TRUE(player.Reads("Highest level"));
}

TEST_F(Garage, ABetterSkillIsPaidOnceAndHitsHarder) {
    // Level 1 is the second level. It brings the chance to raise a skill, hence the dot, which
    // must be gone once that is used.
    BringToLevel("Tank024", 1);
    OpenBehemoth();
    EXPECT_TRUE(player.Sees("SkillsHighlightTarget/Badge/Dot"));
    player.Picture("tank_details");
    player.Tap("SkillsHighlightTarget/Skill");
    player.WaitForText("170");
    player.Wait(0.3f);
    player.Picture("skill_upgrade");
    // Kept before the purchase, so the check does not depend on what the player starts with.
    const int32_t battlePoints = Account().BattlePoints;
    // Two quick taps must cost 500 once, not 1000, and raise the skill by one level. The wait
    // after the first success leaves a second request time to do harm, if there were one.
    player.TapTwice("SkillUpgradeButton");
    player.WaitUntil([this] { return Account().TankOf("Tank024").SkillLevels[0] == 1; });
    player.Wait(0.5f);
    player.Picture("skill_upgraded");
    EXPECT_EQ(Account().BattlePoints, battlePoints - 500);
    EXPECT_EQ(Account().TankOf("Tank024").SkillLevels[0], 1);
    player.Tap("CloseButtonHighlightArea");
    player.Wait(0.3f);
    EXPECT_FALSE(player.Sees("SkillsHighlightTarget/Badge/Dot"));
    GoHome();

    PlayInPeace();
    Put(HostEnemy(), square + Vector3{6, 0, 0});
    float damage = 0;
    // The subscription is held in a variable so that it lasts until the hit. The callback writes
    // into a local of this test.
    const auto hits = HostEnemy().OnBeforeDamage.Subscribe([&](auto&, auto& hit) { damage = hit.DamageDone; });
    HostTank().Skills()[0].Skill()->Activate({HostEnemy().Position(), Vector3{1, 0, 0}, HostEnemy().Shared()});
    player.WaitUntil([&] { return damage > 0; });
    // The enemy stands 6 away, so the bonus is 100 * 6 / 30 = 20 and the expected damage 190, give
    // or take 8. The 170 is the value that the upgrade screen promised.
    EXPECT_NEAR(damage, 170 + 100 * 6 / 30, 8);  // with the bonus for its flight
}

TEST_F(Garage, ASkillCanBeRaisedSeveralTimesInARow) {
    BringToLevel("Tank024", 5);
    OpenBehemoth();
    player.Tap("SkillsHighlightTarget/Skill");
    // The skill's window stays open, and its button has to work again after each answer. Waiting
    // for the lobby's record keeps the second tap from falling into the first request.
    for (const int32_t level : {1, 2}) {
        player.Tap("SkillUpgradeButton");
        player.WaitUntil([&] { return Account().TankOf("Tank024").SkillLevels[0] == level; });
        player.Wait(0.3f);
    }
}

TEST_F(Garage, ABoughtDesignIsWornInTheHangarAndInMatchesFromThenOn) {
    OpenBehemoth();
    player.Tap("Tank024Tier02Design01");
    player.Tap("BuyDesignButton");
    player.Tap("BuyButton");
    player.TapText("Yes");
    player.WaitForText("It is yours");
    player.TapText("OK");
    player.PressKey("Escape");
    player.WaitFor("TankInventoryDetailScreen");
    player.Tap("Tank024Tier02Design01");
    player.Tap("EquipButton");
    player.Wait(0.5f);
    player.Picture("design_equipped");
    // After a new login the design can come only from the account, not from what the client still
    // remembered.
    player.Quit();
    player.EnterLobby();
    EXPECT_EQ(DesignOf("Tank024"), "Tank024Tier02Design01");

    player.Tap("PlaySoloButton");
    player.Tap("Tanks/Tank024");
    player.Tap("StartButton");
    player.WaitForOwnTank();
    player.Picture("design_in_match");
    EXPECT_TRUE(player.Sees("Client(Tank (Guest.1001))/tent"));
}

TEST_F(Garage, ATankTakesTheModulesOfTheChosenDroneIntoAMatch) {
    BringToLevel("Tank024", 3);
    // The module and the drone slot are paid from this: 400 and 1000, so 1400 less in the end.
    // Both are confirmed with a double tap, and paying either of them twice would break the sum.
    const int32_t battlePoints = Account().BattlePoints;
    OpenBehemoth();
    EXPECT_TRUE(player.Sees("DroneSetupButton/Badge/Dot"));
    player.Tap("DroneSetupButton");
    player.WaitFor("InstallModule1Button");
    player.Wait(0.3f);
    player.Picture("drone_setup");
    player.Tap("InstallModule1Button");
    player.Tap("PositiveAttackDamage");
    player.Wait(0.2f);
    player.Picture("module_raise");
    player.Tap("PositiveNextButton");
    player.Tap("NegativeHullRepair");
    player.Wait(0.2f);
    player.Picture("module_lower");
    player.Tap("NegativeNextButton");
    player.WaitFor("InstallConfirmButton");
    player.Picture("module_confirm");
    player.TapTwice("InstallConfirmButton");
    player.WaitFor("RemoveModuleButton");

    // A slot that he does not own yet offers itself for sale when tapped.
    player.Tap("DroneSlot2WorldObject");
    player.TapTwice("OkButton");
    player.WaitForText("It is yours");
    EXPECT_FALSE(player.Sees("GenericMessage/Picture")) << "a drone slot has none";
    player.TapText("OK");
    player.WaitFor("DroneSlot3WorldObject");
    EXPECT_EQ(Account().BattlePoints, battlePoints - 400 - 1'000);
    player.Tap("ChangeDroneNameButton");
    player.Tap("NameField");
    player.Type("Moth");
    player.Tap("ChangeDroneName/OkButton");
    player.WaitFor("DroneSlot2WorldObject");
    player.WaitForText("Moth");
    player.Wait(0.3f);
    player.Picture("drones");
    GoHome();

    float damage[2], repair[2];
    // The first drone carries the module, the second, just bought, is empty. Everything else about
    // the two matches is the same, so the differences are the module's alone: 7 more damage and
    // 1.2 less repair.
    for (const size_t drone : {0, 1}) {
        Play();
        // The drones are picked by their place in the list, counted from 0, which is the order of
        // the slots.
        player.TapAt(player.PlaceOf(*player.WaitFor("DroneRows").Children().at(drone)));
        player.Tap("ConfirmDroneButton");
        player.Wait(1);
        damage[drone] = HostTank().Damage();
        repair[drone] = HostTank().HullRepair();
        player.Quit();
    }
    EXPECT_NEAR(damage[0] - damage[1], 7, 0.01f);
    EXPECT_NEAR(repair[0] - repair[1], -1.2f, 0.01f);
}

TEST_F(Garage, TheBackKeyTakesTheChoiceOfAModuleAwayWithItsScreen) {
    BringToLevel("Tank024", 3);
    OpenBehemoth();
    player.Tap("DroneSetupButton");
    player.Tap("InstallModule1Button");
    player.WaitFor("PositiveAttackDamage");
    // One key press has to close the choice and the drone screen under it, for the next thing
    // awaited is the screen before both.
    player.PressKey("Escape");
    player.WaitFor("TankInventoryDetailScreen");
    EXPECT_FALSE(player.Sees("PositiveAttackDamage"));
}

TEST_F(Garage, AnAnswerAboutAModuleThatThePlayerHasLeftAsksNothing) {
    BringToLevel("Tank024", 3);
    OpenBehemoth();
    player.Tap("DroneSetupButton");
    const auto late = std::make_shared<FromLobby::InstallModuleResponse>();
    late->Result = FromLobby::PaidChangeResult::ConfirmationRequired;
    // The answer names another tank than the one on the screen; that is how it can be told from
    // one that he is waiting for.
    late->TankId = "Tank002";
    late->ModuleId = "Module001";
    player.WaitFor("InstallModule1Button");
    Data().InstallModuleResponse.Set(late);
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("InstallConfirmButton"));

    player.Tap("InstallModule1Button");
    player.Tap("PositiveAttackDamage");
    player.Tap("PositiveNextButton");
    player.Tap("NegativeHullRepair");
    // The foreign answer is set right after the release, while the player's own request is under
    // way. The question that follows must still be about his own module, or confirming it would
    // not fill the slot checked at the end.
    player.Press("NegativeNextButton");
    player.Release();
    Data().InstallModuleResponse.Set(late);
    player.WaitFor("InstallConfirmButton");
    player.Tap("InstallConfirmButton");
    player.WaitFor("RemoveModuleButton");
    EXPECT_EQ(Account().FindDrone("Tank024", 0)->ModuleIds[0].empty(), false);
}

TEST_F(Garage, OneQuestionComesBeforeAModuleIsRemovedHoweverOftenThePlayerTaps) {
    BringToLevel("Tank024", 3);
    // A drone has three places for modules, and an empty text marks a free one. The record is
    // changed directly, so he logs in again to see it.
    Account().Drones = {{.TankId = "Tank024", .ModuleIds = {"Module001", "", ""}}};
    player.Quit();
    player.EnterLobby();
    OpenBehemoth();
    player.Tap("DroneSetupButton");
    int32_t questions = 0;
    // Counts all answers to removals. The double tap may bring one question and the confirmation
    // one result, which makes 2; a second request from the double tap would make it 3.
    const auto answers = Data().RemoveModuleResponse.Subscribe([&](const auto&) { ++questions; });
    player.TapTwice("RemoveModuleButton");
    player.Tap("RemoveConfirmButton");
    player.WaitFor("InstallModule1Button");
    EXPECT_EQ(questions, 2) << "and the answer to the confirmed request";
}

TEST_F(Garage, DronesAreSoldOnlyForTanksThatThePlayerOwns) {
    const auto& free = Data().FreeTankRoster->TankIds;
    // The first free tank other than the player's own Tank024. It is copied, so it stays valid if
    // the roster changes. The roster must hold such a tank, which the setting in the fixture
    // provides for.
    const std::string borrowed = *std::ranges::find_if(free, [](const auto& id) { return id != "Tank024"; });
    for (const std::string& tankId : {borrowed, std::string("Tank024")}) {
        OpenScreen(ScreenId::DroneConfigScreen, tankId)->Execute();
        player.WaitFor("DroneSlot1WorldObject");
        player.Wait(0.3f);
        EXPECT_EQ(player.Sees("DroneSlot2WorldObject"), tankId == "Tank024");
        player.PressKey("Escape");
    }
}

TEST_F(Garage, ABetterComponentCountsOnceItsItemIsBoughtInAMatch) {
    Account().Profile.Level = 3;
    BringToLevel("Tank024", 2);
    // Buys the item in a match and reads the damage on the host, then returns to the lobby. Both
    // measurements buy the same item, so its own share cancels out and only the component is left.
    const auto damageInMatch = [this] {
        Play();
        HostTank().SetCredits(5000);
        EXPECT_TRUE(HostTank().BuySellItem("MaterialExtractor", 2, true));
        const float damage = HostTank().Damage();
        player.Quit();
        player.EnterLobby();
        return damage;
    };
    // Has to be measured before anything is built in, as the value to compare with.
    const float asDelivered = damageInMatch();

    OpenComponents("MaterialExtractorWorldObject");
    player.Picture("components");
    player.Tap("UpgradeButton");
    player.WaitFor("BuyIngredientButton");
    player.Wait(0.3f);
    EXPECT_TRUE(player.Reads("+16.5"));
    player.Picture("component_missing");
    // The component is not in stock, so it is bought first. Buy comes back to the upgrade, which
    // can then go ahead.
    player.Tap("BuyIngredientButton");
    player.Picture("component_purchase");
    Buy("BuyButton");
    player.Tap("UpgradeComponentButton");
    player.WaitFor("RemoveComponentButton");
    EXPECT_EQ(BuiltIn(), "ComponentTier01Variant02");
    player.Wait(0.3f);
    player.Picture("component_installed");
    GoHome();
    // The component adds 6.5 on top of what the item gives in both matches.
    EXPECT_NEAR(damageInMatch() - asDelivered, 6.5f, 0.01f);
}

TEST_F(Garage, AnUpgradeAsksAgainAfterEachPurchaseThatItNeeds) {
    // One piece where the upgrade needs two, and too few points for all of it. These lines stand
    // before HaveFiringCoil because its new login carries them to the client.
    Account().Components.Add("ComponentTier01Variant02", 1);
    Account().BattlePoints = 400;
    HaveFiringCoil();
    OpenComponents("MaterialExtractorWorldObject");
    player.Tap("UpgradeButton");
    player.WaitForText("1 / 2");
    player.Tap("BuyIngredientButton");
    Buy("BuyButton");
    player.WaitForText("2 / 2");
    player.Picture("component_upgrade");
    // Of the 400 points 300 went for the missing piece. The upgrade costs 400 and only 100 are
    // left, so this tap leads to the packages instead.
    player.Tap("UpgradeComponentButton");
    player.TapText("OK");  // to the packages of Battle Points
    player.Tap("BattlePoints500");
    player.Tap("BuyButton");
    player.TapText("Yes");
    player.TapText("OK");
    // Two screens have to be left: the purchase of points and the earlier one under it. After that
    // the upgrade is open again and must know the new balance.
    player.PressKey("Escape");
    player.WaitFor("GenericPurchaseScreen");
    player.PressKey("Escape");
    player.TapTwice("UpgradeComponentButton");
    player.WaitForText("Firing Coil 2");
    player.Wait(0.5f);
    EXPECT_EQ(BuiltIn(), "ComponentTier02Variant02");
    // In figures: 400 - 300 = 100, + 500 = 600, - 400 = 200. A second payment from the double tap
    // would show here.
    EXPECT_EQ(Account().BattlePoints, 400 - 300 + 500 - 400);
    EXPECT_EQ(Account().Components.CountOf("ComponentTier01Variant02"), 0);

    player.Tap("RemoveComponentButton");
    player.WaitFor("RemoveConfirmButton");
    player.Wait(0.3f);
    player.Picture("component_removal");
    // Reads as the name "Firing Coil 1" and the number 2: removing the second tier gives back the
    // two pieces of the first that went into it. The double tap below must not give them back
    // twice.
    EXPECT_EQ(player.TextOf("Refund"), "Firing Coil 1 2");
    player.TapTwice("RemoveConfirmButton");
    player.WaitFor("AddComponentButton");
    EXPECT_EQ(BuiltIn(), "");
    EXPECT_EQ(Account().Components.CountOf("ComponentTier01Variant02"), 2);
}

TEST_F(Garage, ALateAnswerAboutAnotherItemIsNotTakenForThePrice) {
    HaveFiringCoil();
    // A second item with a component of a higher tier, so that the lobby has something to answer
    // about another item of the same tank.
    Account().FittedComponents.push_back({"Tank024", "LongBarrel", "ComponentTier02Variant02"});
    BringToLevel("Tank024", 9);
    OpenComponents("MaterialExtractorWorldObject");
    auto& shell = dynamic_cast<ActivatedViewModel&>(*Context().PopUpManager);
    bool hasAsked = false;
    const auto asks = shell.PropertyChanged.Subscribe([&] {
        // The flag is touched only when a popup is open, because || stops at the first true
        // condition. The first change with an open popup thus sends the foreign request, and later
        // ones return early.
        if (!Context().PopUpManager->GetActivePopup() || std::exchange(hasAsked, true)) return;
        ToLobby::UpgradeComponent earlier;
        earlier.TankId = "Tank024";
        earlier.UpgradeId = "LongBarrel";
        earlier.RecipeId = "ComponentTier03Variant02";
        Lobby().Send(earlier);
    });
    player.Tap("UpgradeButton");
    player.WaitFor("UpgradeComponentButton");
    // 400 is the price of going from the first tier to the second, the player's own question. The
    // answer about LongBarrel must not replace it.
    EXPECT_EQ(player.TextOf("UpgradeComponentButton"), "Upgrade 400");
}

TEST_F(Garage, AQuestionAboutAComponentGoesWithItsScreen) {
    HaveFiringCoil();
    OpenComponents("MaterialExtractorWorldObject");
    player.Tap("RemoveComponentButton");
    player.WaitFor("RemoveConfirmButton");
    // As with modules, a single key press has to take away the question together with the screen
    // that asked it.
    player.PressKey("Escape");
    player.WaitFor("TankInventoryDetailScreen");
    EXPECT_FALSE(player.Sees("RemoveConfirmButton"));
}

TEST_F(Garage, AChangeThatTheLobbyRefusesIsTold) {
    HaveFiringCoil();
    OpenComponents("MaterialExtractorWorldObject");
    // Taken from the lobby's record only. The client still shows the component and asks to remove
    // it, and the lobby has nothing to remove.
    Account().FittedComponents.clear();
    player.Tap("RemoveComponentButton");
    player.WaitForText("That did not work");
}

TEST_F(Garage, ARecommendedItemTakesThePlaceThatItIsGiven) {
    OpenBehemoth();
    player.Tap("CombatSetupButton");
    player.Tap("LongBarrelWorldObject");
    player.WaitForText("Opens at player level 4");
    EXPECT_FALSE(player.Sees("UpgradeButton"));
    // The item is still locked for this player and cannot be upgraded, but it can be recommended
    // all the same.
    player.Tap("SetAsRecommendedButton");
    // Slots count from 0, so 4 is the fifth place.
    const auto tapSlot = [this](size_t slot) {
        player.TapAt(player.PlaceOf(*player.WaitFor("RecommendedUpgrades").Children().at(slot)));
    };
    tapSlot(4);
    player.WaitFor("LongBarrelWorldObject/Recommended");
    // MaterialExtractor held the fifth place and is pushed out by LongBarrel; the other five stay
    // where they were, as the saved list shows.
    EXPECT_FALSE(player.Sees("MaterialExtractorWorldObject/Recommended"));
    EXPECT_THAT(Account().Recommendations.at(0).ItemIds,
                testing::ElementsAre("PiercingShells", "TwinTurbine", "LayeredPlating", "SensorArray", "LongBarrel",
                                     "FieldWorkshop"));
    // The choice of a place is over, so a tap on a slot now leads to the item in it.
    // PiercingShells in the first slot belongs to another group, hence the new title.
    tapSlot(0);
    EXPECT_EQ(player.TextOf("ScreenTitle"), "AMMO");
    player.Tap("TurretButton");
    // The reset brings the delivered list back, and with it the mark on the item that had been
    // pushed out.
    player.Tap("ResetRecommendationButton");
    player.WaitFor("MaterialExtractorWorldObject/Recommended");
}

}  // namespace
}  // namespace Vornholt::UI
