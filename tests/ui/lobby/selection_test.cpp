// The list from which a player equips a supply or a component.

#include "engine/core/scene_object.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/match_making.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

class Selection : public testing::Test {
protected:
    void Refresh() {
        Lobby().Send(ToLobby::RequestUserAcquisitionData());
        player.Wait(0.5f);
    }

    LobbyPlayer player;
};

TEST_F(Selection, ASupplyIsChosenForTheNextMatchAndClosingKeepsTheOldOne) {
    player.Account().Supplies.Add("Supply001", 1);
    player.Account().Supplies.Add("Supply002", 5);
    Refresh();
    player.Tap("PlayPvpButton");
    player.Tap("Tanks/Tank002");
    player.Tap("SupplyButton");
    player.WaitFor("Supply001WorldObject");
    EXPECT_TRUE(player.Reads("No supply"));
    EXPECT_EQ(player.TextOf("Entries"), "1× Emergency Shield 5× Scout Drone");
    player.Tap("Supply002WorldObject");
    player.Wait(0.3f);
    player.Picture("selection_supplies");
    player.TapTwice("EquipButton");
    player.WaitFor("TankPickingScreen");
    player.Tap("SupplyButton");
    player.Tap("Supply001WorldObject");
    player.Tap("CloseButton");
    player.WaitFor("TankPickingScreen");
    player.Tap("StartButton");
    player.WaitFor("WaitForMatch");
    EXPECT_EQ(Context().MatchMakeRequest->SelelectedSupply, "Supply002");
}

TEST_F(Selection, AMissingComponentIsBoughtAndBuiltInOnceOrNotAtAll) {
    Dev::Account& account = player.Account();
    account.EditTank("Tank024").Experience.Level = 4;
    account.Profile.Level = 3;
    account.BattlePoints = 299;
    player.Quit();
    player.EnterLobby();
    for (const char* button : {"GarageButton", "BehemothEntryWorldObject", "CombatSetupButton",
                               "MaterialExtractorWorldObject", "AddComponentButton"})
        player.Tap(button);
    player.Tap("ComponentTier01Variant02WorldObject");
    EXPECT_FALSE(player.Sees("ComponentTier02Variant02WorldObject"));
    player.Wait(0.3f);
    player.Picture("selection_components");
    player.Tap("BuyAndEquipButton");
    player.WaitForText("Go to the shop now?");
    player.TapText("Cancel");
    EXPECT_TRUE(player.Sees("BuyAndEquipButton"));

    account.BattlePoints = 1'000;
    Refresh();
    player.TapTwice("BuyAndEquipButton");
    player.WaitForText("Good hunting!");
    EXPECT_EQ(player.Screen(), ScreenId::UpgradeCustomizationScreen);
    EXPECT_EQ(account.BattlePoints, 700);
    EXPECT_EQ(account.Components.CountOf("ComponentTier01Variant02"), 0);
    ASSERT_EQ(account.FittedComponents.size(), 1);
    EXPECT_EQ(account.FittedComponents[0].ComponentId, "ComponentTier01Variant02");
}

TEST_F(Selection, ComponentsThatAreNeitherInStockNorOnSaleAreListedAllTheSame) {
    Dev::Account& account = player.Account();
    account.EditTank("Tank024").Experience.Level = 5;
    account.Profile.Level = 3;
    player.Quit();
    player.EnterLobby();
    for (const char* button : {"GarageButton", "BehemothEntryWorldObject", "CombatSetupButton",
                               "MaterialExtractorWorldObject", "AddComponentButton", "Tier02Button"})
        player.Tap(button);
    player.Tap("ComponentTier02Variant02WorldObject");
    player.WaitForText("None in stock.");
    player.Wait(0.3f);
    player.Picture("selection_missing");
    EXPECT_FALSE(player.Sees("BuyAndEquipButton"));
    player.Tap("Tier03Button");
    player.WaitForText("Your tank needs a higher level for these.");
}

}  // namespace
}  // namespace Vornholt::UI
