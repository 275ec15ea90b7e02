// The shop, through its real buttons and from the real lobby.
#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {
namespace {

using Common::FilterAttribute;
using Common::ShopCategory;

class Shop : public testing::Test {
protected:
    void OpenPurchase(ShopCategory kind, std::string_view id) {
        OpenPurchaseScreenCommand(kind, id)->Execute();
        player.WaitFor("BuyButton");
    }
    void Give(int32_t battlePoints, int32_t braskPoints) {
        player.Account().BattlePoints = battlePoints;
        player.Account().BraskPoints = braskPoints;
        Lobby().Send(ToLobby::RequestUserAcquisitionData());
        player.WaitUntil([&] {
            return Records().GetBattlePointsBalance() == battlePoints &&
                   Records().GetBraskPointsBalance() == braskPoints;
        });
    }
    /// What all his points are worth to the test: each kind counts once.
    int32_t Spent() { return startingPoints - player.Account().BattlePoints - player.Account().BraskPoints; }

    static constexpr int32_t startingPoints = 200'000;
    LobbyPlayer player;
};

TEST_F(Shop, ATankIsSeenInTheHangarBoughtAndOwned) {
    Give(3'000, 0);
    player.Tap("ShopButton");
    player.WaitFor("VornholtShop/Tank002");
    player.Picture("shop_tanks");
    player.Tap("VornholtShop/Tank002");
    player.WaitFor("PurchaseTankScreen");
    player.Wait(0.5f);
    player.Picture("buy_tank");
    player.Tap("BuyButton");
    player.WaitForText("Good hunting!");
    EXPECT_TRUE(player.Sees("GenericMessage/Picture"));
    EXPECT_EQ(player.Account().BattlePoints, 0);
    EXPECT_TRUE(player.Account().TankOf("Tank002").IsOwned);
    player.TapText("OK");
    player.WaitFor("PurchaseTankScreen/Owned");
    EXPECT_FALSE(player.Sees("BuyButton"));
    player.Tap("NavigationBackButton");
    player.WaitFor("VornholtShop/Tank001");
    EXPECT_FALSE(player.Sees("VornholtShop/Tank002"));
}

TEST_F(Shop, ATankFromTheFreeWeekKeepsItsLevelWhenItIsBoughtLaterAndStaysAfterARestart) {
    Give(9'000, 0);
    player.Lobby().Settings().FreeTanks = "week";
    player.WaitUntil([] { return Data().FreeTankRoster->TankIds.size() == 2; });
    const std::string tankId = Data().FreeTankRoster->TankIds.at(0);
    player.Account().EditTank(tankId).Experience.Level = 1;
    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(7 * 24 * 3600));
    player.WaitUntil([&] { return std::ranges::count(Data().FreeTankRoster->TankIds, tankId) == 0; });
    player.Tap("PlaySoloButton");
    player.Tap("Tanks/" + tankId);
    player.WaitForText("You do not own this tank yet.");
    player.Tap("NavigationBackButton");

    OpenPurchase(ShopCategory::Tanks, tankId);
    player.Tap("BuyButton");
    player.WaitForText("Good hunting!");
    player.Quit();
    player.StopLobby();
    player.StartLobby();
    player.Start();
    player.EnterLobby();
    EXPECT_TRUE(IsOwned(ShopCategory::Tanks, tankId));
    EXPECT_EQ(Data().FindUserTankData(tankId)->TankLevel, 1);
    Engine::Clock::SetUtc({});
}

TEST_F(Shop, SuppliesAreBoughtOneAfterTheOtherAndGoIntoTheNextMatch) {
    Give(200, 0);
    OpenPurchase(ShopCategory::Supplies, "Supply002");
    for (const int32_t count : {1, 2}) {
        player.Tap("BuyButton");
        player.TapText("OK");
        EXPECT_EQ(player.Account().Supplies.CountOf("Supply002"), count);
    }
    Screens().Home();
    player.AskForMatch("PlayPvpButton", "Tank024");
    player.WaitFor("WaitForMatch");
    EXPECT_EQ(Context().MatchMakeRequest->SelelectedSupply, "Supply002");
}

TEST_F(Shop, WhoLacksBattlePointsIsLedToThePackagesAndBack) {
    Give(2'900, 25);
    OpenPurchase(ShopCategory::Tanks, "Tank002");
    player.Tap("BuyButton");
    player.WaitForText("Go to the shop now?");
    player.TapText("OK");
    player.WaitFor("GenericPurchaseScreen");
    player.Wait(0.3f);
    player.Picture("packages");
    player.Tap("BattlePoints500");
    player.WaitFor("PurchaseConfirmationScreen");
    player.Picture("buy_package");
    player.Tap("BuyButton");
    player.WaitForText("Buy this for 25 Brask Points?");
    player.TapText("Yes");
    player.WaitForText("Good hunting!");
    player.TapText("OK");
    EXPECT_TRUE(player.Reads("You do not have enough Brask Points."));
    for (const char* screen : {"GenericPurchaseScreen", "PurchaseTankScreen"}) {
        player.Tap("NavigationBackButton");
        player.WaitFor(screen);
    }
    player.Tap("BuyButton");
    player.WaitForText("Good hunting!");
    EXPECT_EQ(player.Account().BattlePoints, 400);
}

TEST_F(Shop, MissingComponentsComeInTheSmallestPackThatIsLargeEnough) {
    for (const auto& [missing, pieces] : {std::pair{1, 1}, {2, 5}, {26, 100}, {150, 100}})
        EXPECT_EQ(OfferOf(ShopCategory::Components, "ComponentTier01Variant02", missing)->Pieces(), pieces);
}

TEST_F(Shop, TheIconOfABalancePulsesWhenItGrows) {
    const auto isLarge = [&] { return player.WaitFor("CurrencyPanel/BattlePoints/Symbol").LocalScale().X > 1.3f; };
    Give(100, 0);
    player.Wait(0.15f);
    EXPECT_FALSE(isLarge());
    Give(600, 0);
    player.WaitUntil(isLarge, 1);
    player.WaitUntil([&] { return !isLarge(); }, 1);
}

TEST_F(Shop, WhoLacksBraskPointsIsToldSo) {
    Give(0, 99);
    OpenPurchase(ShopCategory::Drones, "DroneModel001");
    player.Tap("BuyButton");
    player.WaitForText("That did not work");
    EXPECT_EQ(player.Account().BraskPoints, 99);
}

constexpr struct {
    ShopCategory Kind;
    const char* Id;
    int32_t Price;
} wares[] = {{ShopCategory::Tanks, "Tank002", 3'000},
             {ShopCategory::TankDesigns, "Tank024Tier02Design01", 150},
             {ShopCategory::Drones, "DroneModel002", 100},
             {ShopCategory::Supplies, "Supply001", 100},
             {ShopCategory::Components, "ComponentTier01Variant01", 300},
             {ShopCategory::Premium, "PremiumSubscription1Day", 40},
             {ShopCategory::BattlePoints, "BattlePoints500", 25 - 500}};

TEST_F(Shop, TwoTapsAtOnceBuyOneOfEach) {
    Give(startingPoints / 2, startingPoints / 2);
    int32_t price = 0;
    for (const auto& ware : wares) {
        SCOPED_TRACE(ware.Id);
        OpenPurchase(ware.Kind, ware.Id);
        player.Wait(0.3f);
        player.Picture(Engine::Format("buy_{0}", ware.Kind));
        EXPECT_EQ(player.Reads("from player level 4 on"), ware.Kind == ShopCategory::Components);
        player.TapTwice("BuyButton");
        player.WaitUntil([&] { return player.Reads("Good hunting!") || player.Reads("Buy this for"); });
        if (player.Reads("Buy this for")) player.TapTwice("OkButton");
        player.WaitForText("Good hunting!");
        player.Wait(0.3f);
        price += ware.Price;
        EXPECT_EQ(Spent(), price);
        player.Tap("NeutralButton");
        Screens().Home();
        player.WaitFor("MainScreen");
    }
}

TEST_F(Shop, NothingIsBoughtBehindAPopUpThatHidesTheWaitForTheLastPurchase) {
    Give(startingPoints, 0);
    const auto supply = std::make_shared<PurchaseOfferCommand>(*OfferOf(ShopCategory::Supplies, "Supply001"));
    supply->Execute();
    ShowError(Strings::FailureHeader, Strings::InternalErrorText);
    EXPECT_FALSE(supply->CanExecute());
    supply->Execute();
    player.WaitForText("Good hunting!");
    EXPECT_EQ(Spent(), 100);
    EXPECT_TRUE(supply->CanExecute());
}

TEST_F(Shop, APriceThatTheLobbyHasChangedIsNotPaid) {
    Give(startingPoints / 2, startingPoints / 2);
    for (auto& offer : Data().ShopData->OfferData) offer.PriceValue -= 1;
    for (const auto& ware : wares) {
        SCOPED_TRACE(ware.Id);
        OpenPurchase(ware.Kind, ware.Id);
        player.Tap("BuyButton");
        if (player.Reads("Buy this for")) player.Tap("OkButton");
        player.WaitForText("The price has changed.");
        player.Tap("NeutralButton");
        Screens().Home();
        player.WaitFor("MainScreen");
    }
    EXPECT_EQ(Spent(), 0);
}

TEST_F(Shop, TheRewardScreenOffersPremiumOnce) {
    player.SkipToResult({.PlayerState = Common::MatchPlayerState::Lost});
    player.Tap("SkipButton");
    player.Picture("reward_premium");
    player.Tap("GetPremiumButton");
    player.WaitFor("GenericPurchaseScreen/PremiumSubscription1Day");
    player.Tap("NavigationBackButton");
    player.WaitFor("MatchReward");
    EXPECT_FALSE(player.Sees("GetPremiumButton"));
}

TEST_F(Shop, AnOfferThatThisClientDoesNotKnowIsLeftOut) {
    player.ExpectError("ShopEntry Unheard does not have a corresponging ShopDataEntry");
    auto& offers = Data().ShopData->OfferData;
    const size_t tanks = ItemsOnSale(ShopCategory::Tanks).size();
    offers.insert(offers.begin(), {.ShopCategory = ShopCategory::Tanks, .ShopEntryId = "Unheard", .PriceValue = 1});
    EXPECT_EQ(ItemsOnSale(ShopCategory::Tanks).size(), tanks);
    EXPECT_FALSE(OpenPurchaseScreenCommand(ShopCategory::Tanks, "Unheard")->CanExecute());
}

TEST_F(Shop, EachDepartmentKeepsItsFilterAndPage) {
    player.Tap("ShopButton");
    player.WaitFor("VornholtShop/Tank002");
    player.Tap("VornholtShop/TitanButtonSkin");
    player.WaitUntil([&] { return !player.Sees("VornholtShop/Tank001"); });
    for (const char* department : {"TankDesigns", "Drones", "Supplies", "Components", "Premium"}) {
        player.Tap(Engine::Format("Categories/{0}", department));
        player.WaitFor(Engine::Format("Department/{0}", department));
        player.Wait(0.3f);
        player.Picture(Engine::Format("shop_{0}", department));
    }
    player.Tap("Categories/Tanks");
    player.WaitFor("VornholtShop/Tank002");
    EXPECT_FALSE(player.Sees("VornholtShop/Tank001"));
}

}  // namespace
}  // namespace Vornholt::UI
