#include "dev/devlobby/lobby_fixture.h"
#include "engine/services/json.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_link.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/missions.h"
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
    /// The second drone of a tank.
    int64_t FirstDroneSlotOffer() {
        client->Send(FromClient::RequestUserAcquisitionData());
        return client->Expect<ToClient::UserAcquisitionClientData>().AdditionalDroneSlots.at(0).OfferIdBattlePoints;
    }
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
    const int64_t firstSlot = FirstDroneSlotOffer();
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
    EXPECT_EQ(Buy(slot(firstSlot + 1, "Tank024", 2'000)), InternalError) << "the first one comes first";
    EXPECT_EQ(Buy(slot(-1, "Tank024", -1'000)), InternalError);
    EXPECT_EQ(Buy(slot(firstSlot, "Tank001", 1'000)), InternalError) << "a free tank is not his own";
    EXPECT_EQ(Buy(slot(firstSlot, "Tank024", 0)), InvalidPrice);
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

template <class TRequest>
TRequest OnTank(const std::string& tankId) {
    TRequest request;
    request.TankId = tankId;
    if constexpr (requires { request.IsConfirmed; }) request.IsConfirmed = true;
    return request;
}

FromClient::InstallComponents Installation(const std::string& tankId, const std::string& itemId,
                                           const std::string& componentId) {
    auto request = OnTank<FromClient::InstallComponents>(tankId);
    request.UpgradeId = itemId;
    request.ComponentId = componentId;
    return request;
}

FromClient::UpgradeComponent Upgrade(const std::string& itemId, const std::string& recipeId) {
    auto request = OnTank<FromClient::UpgradeComponent>("Tank024");
    request.UpgradeId = itemId;
    request.RecipeId = recipeId;
    return request;
}

FromClient::InstallModule Module(int32_t droneSlot, int32_t moduleSlot, const std::string& moduleId) {
    auto request = OnTank<FromClient::InstallModule>("Tank024");
    request.DroneSlotIndex = droneSlot;
    request.ModuleSlotIndex = moduleSlot;
    request.ModuleId = moduleId;
    return request;
}

TEST_F(EconomyTest, AComponentIsInstalledUpgradedAndGivesItsPiecesBack) {
    const std::string tier1 = "ComponentTier01Variant03", tier2 = "ComponentTier02Variant03", item = "SensorArray";
    Purse().EditTank("Tank024").Experience.Level = 5;
    Purse().BattlePoints = 400;
    Purse().Components.Add(tier1, 3);
    client->Send(Installation("Tank024", item, tier1));
    EXPECT_EQ(client->ExpectLast<ToClient::UserConfigs>().Configs.at(0).ComponentId, tier1);

    auto upgrade = Upgrade(item, tier2);
    upgrade.IsConfirmed = false;
    const auto offer = Ask<ToClient::UpgradeComponentResponse>(upgrade);
    EXPECT_EQ(offer.Result, PaidChangeResult::ConfirmationRequired);
    EXPECT_EQ(offer.BattlePointCost, 400);
    EXPECT_EQ(offer.RecipeId, tier2);
    EXPECT_EQ(Ask<ToClient::UpgradeComponentResponse>(Upgrade(item, tier2)).Result, PaidChangeResult::Success);
    EXPECT_EQ(client->Stored().Components.CountOf(tier1), 0);

    auto removal = OnTank<FromClient::RemoveComponent>("Tank024");
    removal.UpgradeId = item;
    EXPECT_EQ(Ask<ToClient::RemoveComponentResponse>(removal).Result, PaidChangeResult::Success);
    EXPECT_EQ(client->Stored().Components.CountOf(tier1), 2);
    EXPECT_TRUE(client->Stored().FittedComponents.empty());
}

TEST_F(EconomyTest, TheMatchGetsWhatIsFitted) {
    Account& account = Purse();
    account.BattlePoints = 1'400;
    account.EditTank("Tank024").Experience.Level = 15;
    account.FittedComponents = {{"Tank024", "SensorArray", "ComponentTier01Variant01"},
                                {"Tank001", "SensorArray", "ComponentTier01Variant02"}};
    FromClient::UserBuyAdditionalDroneSlot slot;
    slot.OfferId = FirstDroneSlotOffer();
    slot.TankId = "Tank024";
    slot.ExpectedPriceBattlePoints = 1'000;
    EXPECT_EQ(Buy(slot), PurchaseResult::Success);
    EXPECT_EQ(Ask<ToClient::InstallModuleResponse>(Module(1, 0, "Module001")).Result, PaidChangeResult::Success);
    EXPECT_EQ(account.BattlePoints, 0);

    FromClient::RequestMatch request("Tank024", Common::Team::Team01);
    request.SelectedGameMode = Common::GameMode::Solo;
    request.SelelectedTankDesign = "Tank024Tier01Design01";
    client->Send(request);
    const auto match = client->ExpectLast<ToClient::LocalBeginMatch>().BeginMatch;
    const auto& entry = match->Players.at(0);
    EXPECT_EQ(entry.TankDesignId, "Tank024Tier01Design01");
    ASSERT_EQ(entry.UpgradeConfigs.size(), 1);
    EXPECT_EQ(entry.UpgradeConfigs[0].ComponentId, "ComponentTier01Variant01");
    ASSERT_EQ(entry.AvailableDrones.size(), 2);
    EXPECT_EQ(entry.AvailableDrones[0].ModuleIds, std::vector<std::string>(3));
    EXPECT_EQ(entry.AvailableDrones[1].ModuleIds[0], "Module001");
}

TEST_F(EconomyTest, ARefusedChangeInTheGarageChangesNothing) {
    const std::string tier1 = "ComponentTier01Variant03", tier2 = "ComponentTier02Variant03";
    Account& account = Purse();
    account.BattlePoints = 100'000;
    account.EditTank("Tank024").Experience.Level = 4;  // tier 1, one module, four ability points
    account.EditTank("Tank024").SkillLevels = {3, 0, 0, 0};
    account.FittedComponents = {{"Tank024", "SensorArray", tier1}};
    account.Components.Add(tier1, 5);
    account.Components.Add(tier2, 5);
    const std::string before = StoredText();

    for (const auto& installation :
         {Installation("Tank005", "SensorArray", tier1), Installation("Tank024", "RepairKit", tier1),
          Installation("Tank024", "Nothing", tier1), Installation("Tank024", "SensorArray", tier2),
          Installation("Tank024", "SensorArray", "ComponentTier01Variant04"), Installation("", "", "")})
        client->Send(installation);
    for (const auto& upgrade : {Upgrade("SensorArray", tier2), Upgrade("SensorArray", "ComponentTier03Variant03"),
                                Upgrade("SensorArray", tier1), Upgrade("MaterialExtractor", tier2), Upgrade("", "")})
        EXPECT_EQ(Ask<ToClient::UpgradeComponentResponse>(upgrade).Result, PaidChangeResult::InternalError);
    for (const auto& module : {Module(0, 1, "Module001"), Module(0, -1, "Module001"), Module(0, 3, "Module001"),
                               Module(1, 0, "Module001"), Module(-1, 0, "Module001"), Module(0, 0, "Gold")})
        EXPECT_EQ(Ask<ToClient::InstallModuleResponse>(module).Result, PaidChangeResult::InternalError);
    EXPECT_EQ(Ask<ToClient::RemoveModuleResponse>(OnTank<FromClient::RemoveModule>("Tank024")).Result,
              PaidChangeResult::InternalError);

    using SkillResponse = ToClient::RequestTankSkillLevelUpResponse;
    using enum SkillResponse::ResultCode;
    const std::tuple<const char*, int, SkillResponse::ResultCode> skills[] = {
        {"Tank024", 0, MaxLevelReached},
        {"Tank024", 1, TankLevelRequirementsNotMet},
        {"Tank024", 4, InternalError},
        {"Tank005", 1, InternalError}};
    for (const auto& [tank, skill, result] : skills) {
        auto request = OnTank<FromClient::RequestTankSkillLevelUp>(tank);
        request.Skill = Common::AbilityIndex(skill);
        request.LevelUpConfirmed = true;
        EXPECT_EQ(Ask<SkillResponse>(request).Result, result) << tank << skill;
    }

    const std::tuple<const char*, int, const char*, std::string> drones[] = {
        {"Tank005", 0, "", "Rex"},   {"Tank024", 1, "", "Rex"},
        {"Tank024", -1, "", "Rex"},  {"Tank024", 0, "DroneModel005", "Rex"},
        {"Tank024", 0, "", "Rex\n"}, {"Tank024", 0, "", std::string(33, 'x')}};
    for (const auto& [tank, slot, model, name] : drones) {
        auto request = OnTank<FromClient::SaveTankDrone>(tank);
        request.DroneSlot = slot;
        request.DroneModelId = model;
        request.DroneName = name;
        client->Send(request);
    }
    auto recommendation = OnTank<FromClient::SetUserRecommendation>("Tank024");
    recommendation.Slot1UpgradeId = recommendation.Slot2UpgradeId = "SensorArray";
    EXPECT_TRUE(Ask<ToClient::UserRecommendations>(recommendation).Recommendations.empty());
    client->ExpectNothing();
    EXPECT_EQ(StoredText(), before);
}

TEST_F(EconomyTest, AGuidedTutorialGivesWhatItsPurchaseCosts) {
    const auto ask = [&](FromClient::TutorialGiftType type) {
        FromClient::RequestTutorialGift request;
        request.GiftType = type;
        EXPECT_EQ(Ask<ToClient::TutorialGiftResponse>(request).TutorialGiftResult,
                  ToClient::TutorialGiftResult::SUCCESS);
    };
    const std::string component = "ComponentTier01Variant02";
    Purse().BattlePoints = 700;
    Purse().Components.Add(component, 3);
    for (int round = 0; round < 2; ++round) {
        ask(FromClient::TutorialGiftType::SkillUpgradeGift);
        EXPECT_EQ(client->Stored().BattlePoints, 1200);
        ask(FromClient::TutorialGiftType::ItemUpgradeGift);
        EXPECT_EQ(client->Stored().Components.CountOf(component), 4) << "and none of his own is taken";
        EXPECT_EQ(client->Stored().Components.CountOf("ComponentTier01Variant01"), 0);
    }

    // He has spent it on something else, and the tutorial comes again the next day.
    Purse().BattlePoints = 200;
    ++Purse().Day;
    for (int round = 0; round < 2; ++round) {
        ask(FromClient::TutorialGiftType::SkillUpgradeGift);
        EXPECT_EQ(client->Stored().BattlePoints, 500);
    }
    Purse().BattlePoints = 1200;
    Purse().FindDrone("Tank024", 0)->ModuleIds[0] = "Module001";
    ask(FromClient::TutorialGiftType::ModuleGift);
    EXPECT_EQ(client->Stored().BattlePoints, 1200);
}

TEST_F(EconomyTest, OtherTanksAreFreeInTheNextWeek) {
    const auto isAllowed = [&](const std::string& tankId) {
        client->RequestMatch(Common::GameMode::Solo, tankId);
        return client->Expect<ToClient::MatchMakeResponse>().Status == Status::INPROGRESS;
    };
    client->Send(FromClient::RequestFreeTankRoster());
    const auto free = client->Expect<ToClient::FreeTankRoster>().TankIds;
    ASSERT_EQ(free.size(), 2);
    EXPECT_FALSE(isAllowed("Tank005"));
    client->Send(FromClient::Alive());
    client->ExpectLast<ToClient::AliveResponse>();

    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(7 * 24 * 60 * 60));
    const auto next = client->Expect<ToClient::FreeTankRoster>().TankIds;
    for (const std::string& id : next) EXPECT_EQ(std::ranges::count(free, id), 0);
    EXPECT_FALSE(isAllowed(free[0]));
    EXPECT_TRUE(isAllowed(next[0]));
}

TEST_F(EconomyTest, ComponentsInAFreeTankComeBackWhenItsWeekIsOver) {
    client->Send(FromClient::RequestFreeTankRoster());
    const std::string freeTank = client->ExpectLast<ToClient::FreeTankRoster>().TankIds.at(0);
    const std::string component = "ComponentTier03Variant01";
    Purse().FittedComponents = {{freeTank, "SensorArray", component}, {"Tank024", "SensorArray", component}};
    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(7 * 24 * 60 * 60));
    const auto stock = client->ExpectLast<ToClient::UserAcquisitionClientData>().CraftingComponents;
    EXPECT_EQ(std::ranges::find(stock, component, &ToClient::CraftingComponentData::CraftingComponentId)->Stock, 1);
    const auto configs = client->Expect<ToClient::UserConfigs>().Configs;
    ASSERT_EQ(configs.size(), 1);
    EXPECT_EQ(configs[0].TankId, "Tank024");
}

TEST_F(EconomyTest, ASignInMethodMovesOnlyAfterTheConflictWasShown) {
    using Common::LinkRequestResult;
    using Common::OverrideAccountRequestResult;
    Lobby().Settings().DevSignIn = true;
    ScriptedClient other(Lobby());
    FromClient::RequestLogin login;
    login.AuthenticationMethod = Common::AuthenticationMethod::Google;
    login.OAuthToken = "dev:ada";
    other.Send(login);
    const int64_t otherId = other.Expect<ToClient::RequestLoginResponse>().AccountId;

    FromClient::RequestOverrideAccount move;
    move.AccountIdToOverride = otherId;
    move.AuthenticationMethodToOverride = login.AuthenticationMethod;
    move.AccountIdToKeep = client->AccountId;
    const auto tryMove = [&] { return Ask<ToClient::RequestOverrideAccountResponse>(move).Result; };
    EXPECT_EQ(tryMove(), OverrideAccountRequestResult::AccountAuthMethodToOverrideNotFound);

    FromClient::RequestLink link;
    link.AuthenticationMethod = login.AuthenticationMethod;
    link.OAuthToken = "ada";
    EXPECT_EQ(Ask<ToClient::RequestLinkResponse>(link).Result, LinkRequestResult::InvalidAuthToken);
    link.OAuthToken = login.OAuthToken;
    const auto conflict = Ask<ToClient::RequestLinkResponse>(link);
    EXPECT_EQ(conflict.Result, LinkRequestResult::AuthMethodAlreadyInUse);
    EXPECT_EQ(conflict.OverridingAccountInformation->AccountId, otherId);
    EXPECT_EQ(tryMove(), OverrideAccountRequestResult::Success);
    EXPECT_EQ(Ask<ToClient::RequestLinkResponse>(link).Result, LinkRequestResult::Success);
}

}  // namespace
}  // namespace Vornholt::Dev
