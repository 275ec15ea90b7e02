#include "dev/devlobby/lobby_fixture.h"
#include "engine/services/json.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/shop.h"

namespace Vornholt::Dev {
namespace {

using Common::PurchaseResult;
using ToClient::PaidChangeResult;

/// A player in the first week of a year, in which Acid and Cyberjack are free.
struct EconomyTest : DevLobbyTest {
    std::optional<ScriptedClient> client;
    ToClient::ShopData shop;

    EconomyTest() {
        Lobby().Settings().FreeTanks = "week";
        client.emplace(Lobby()).LogIn().Send(FromClient::RequestGlobalServerData());
        shop = *client->Expect<ToClient::GlobalServerData>().ShopData;
    }

    Account& Purse() { return Lobby().Accounts().Edit(client->AccountId); }
    std::string StoredText() const { return Engine::ToJson(client->Stored()); }

    ToClient::ShopOfferData OfferOf(const std::string& entryId) const {
        return *std::ranges::find(shop.OfferData, entryId, &ToClient::ShopOfferData::ShopEntryId);
    }
    /// A request as the client makes it, at another price if need be.
    template <class TRequest>
    TRequest Purchase(const std::string& entryId, int32_t tip = 0) const {
        const auto offer = OfferOf(entryId);
        TRequest request;
        request.OfferId = offer.OfferId;
        if (offer.PriceCurrency == Common::ShopCurrency::BraskPoints) {
            if constexpr (requires { request.ExpectedPriceBraskPoints; })
                request.ExpectedPriceBraskPoints = offer.PriceValue + tip;
        } else if constexpr (requires { request.ExpectedPriceBattlePoints; }) {
            request.ExpectedPriceBattlePoints = offer.PriceValue + tip;
        }
        return request;
    }
    /// All that the lobby says until the answer.
    template <class TAnswer>
    TAnswer Ask(auto request) {
        client->Send(std::move(request));
        return client->ExpectLast<TAnswer>();
    }
    PurchaseResult Buy(auto request) { return Ask<ToClient::BuyOfferResult>(std::move(request)).PurchaseResult; }
};

TEST_F(EconomyTest, SellsWhatTheClientSeesAndStoresItWithThePrice) {
    Purse().BattlePoints = 10'000;
    Purse().BraskPoints = 1'000;
    const std::string design = "Tank001Tier02Design01";
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyTank>("Tank001")), PurchaseResult::Success);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyDrone>("DroneModel005")), PurchaseResult::Success);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuySupply>("Supply001")), PurchaseResult::Success);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyPremium>("PremiumSubscription7Days")), PurchaseResult::Success);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyBattlePoints>("BattlePoints1000")), PurchaseResult::Success);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyComponent>("ComponentTier01Variant02x005")), PurchaseResult::Success);

    const Account account = AfterAKill(client->AccountId);
    EXPECT_EQ(account.BattlePoints, 10'000 - 9'000 - 100 + 1'000 - 1'400);
    EXPECT_EQ(account.BraskPoints, 1'000 - 100 - 200 - 50);
    EXPECT_TRUE(account.TankOf("Tank001").IsOwned);
    EXPECT_EQ(account.DroneModels, std::vector<std::string>{"DroneModel005"});
    EXPECT_EQ(account.Supplies.CountOf("Supply001"), 1);
    EXPECT_EQ(account.Components.CountOf("ComponentTier01Variant02"), 5);
    EXPECT_EQ(account.PremiumEnd, UnixNow() + 7 * 24 * 60 * 60);
}

TEST_F(EconomyTest, TellsABoughtTankBeforeTheAnswer) {
    Purse().BattlePoints = 3'000;
    client->Send(Purchase<FromClient::UserBuyTank>("Tank002"));
    const auto tanks = client->Expect<ToClient::UserTanks>().Tanks;
    EXPECT_TRUE(std::ranges::find(tanks, "Tank002", &ToClient::UserTankData::TankId)->IsOwned);
    EXPECT_EQ(client->Expect<ToClient::UserDrones>().Drones.back().TankId, "Tank002");
    EXPECT_EQ(client->Expect<ToClient::UserAcquisitionClientData>().BattlePoints, 0);
    EXPECT_EQ(client->Expect<ToClient::BuyOfferResult>().PurchaseResult, PurchaseResult::Success);
}

TEST_F(EconomyTest, ARefusedPurchaseChangesNothing) {
    Purse().BattlePoints = 8'999;
    Purse().BraskPoints = 99;
    const auto slot = [](int64_t id, const std::string& tankId, int32_t price) {
        FromClient::UserBuyAdditionalDroneSlot request;
        request.OfferId = id;
        request.TankId = tankId;
        request.ExpectedPriceBattlePoints = price;
        return request;
    };
    const std::string before = StoredText();
    using enum PurchaseResult;
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyTank>("Tank001")), InsufficientBalance);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyTank>("Tank002", -1)), InvalidPrice);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyTank>("Supply001")), InternalError);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuySupply>("Tank002")), InternalError);
    EXPECT_EQ(Buy(Purchase<FromClient::UserBuyDrone>("DroneModel001")), InsufficientBalance);
    for (const int64_t id : {int64_t{0}, int64_t{-1}, int64_t{1} << 40, int64_t{std::ssize(shop.OfferData)} + 1}) {
        FromClient::UserBuyTank request;
        request.OfferId = id;
        EXPECT_EQ(Buy(request), InternalError) << id;
        FromClient::UserBuyModule module;
        module.OfferId = id;
        EXPECT_EQ(Buy(module), InternalError) << id;
    }
    EXPECT_EQ(Buy(slot(2, "Tank024", 2'000)), InternalError) << "the first one comes first";
    EXPECT_EQ(Buy(slot(-1, "Tank024", -1'000)), InternalError);
    EXPECT_EQ(Buy(slot(1, "Tank001", 1'000)), InternalError) << "a free tank is not his own";
    EXPECT_EQ(Buy(slot(1, "Tank024", 0)), InvalidPrice);
    EXPECT_EQ(StoredText(), before);
}

TEST_F(EconomyTest, NothingIsBoughtTwice) {
    Purse().BattlePoints = Purse().BraskPoints = 100'000;
    const auto tank = Purchase<FromClient::UserBuyTank>("Tank002");
    const auto drone = Purchase<FromClient::UserBuyDrone>("DroneModel001");
    EXPECT_EQ(Buy(tank), PurchaseResult::Success);
    EXPECT_EQ(Buy(drone), PurchaseResult::Success);
    const std::string before = StoredText();
    EXPECT_EQ(Buy(tank), PurchaseResult::InternalError);
    EXPECT_EQ(Buy(drone), PurchaseResult::InternalError);
    EXPECT_EQ(StoredText(), before);
}

}  // namespace
}  // namespace Vornholt::Dev
