/*
 * Buys and sells items in a running match and checks the credits, the inventory, the tank's values
 * and what the client is told. Most tests go through Trade, which sends the request as Anna's
 * client and answers the net cost, while the automatic purchase and the configurations are called
 * on the tank directly. The fixture's tank is the one that the helpers act on, so a test that
 * reassigns it redirects them as well. Consumables need EnterBase first.
 */
#include <ranges>

#include "engine/core/log_outputs.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/objects/battle_fixture.h"
#include "game/server/server_context.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/tank_setup.h"

namespace Vornholt::Game::Server {

using Common::ItemType;
using ToClient::SystemMessage;

class ShopTest : public BattleTest {
protected:
    ShopTest() {
        match.Play();
        tank = &anna.Tank();
        tank->SetCredits(10000);
        plating = match.Service().Map().GetItemConfiguration("LayeredPlating");
        kit = match.Service().Map().GetItemConfiguration("RepairKit");
    }

    /// Answers what it has cost.
    float Trade(const std::string& itemId, int32_t level, bool buy) {
        // Credits that arrive by themselves during the two steps raise both numbers, so the
        // difference leaves only what the trade moved. The result is positive for a purchase,
        // negative for a sale and 0 for a refusal.
        const float before = tank->Credits() - tank->AccumulatedCredits();
        FromClient::BuySellItem request;
        request.ItemId = itemId;
        request.Level = level;
        request.Buy = buy;
        anna.Command(request);
        match.Step(2);
        return std::round(before - (tank->Credits() - tank->AccumulatedCredits()));
    }
    float Price(int level) const { return plating->Levels.at(level).Price; }
    // Reads the last inventory that was sent to Anna and not the server's own, so the match must
    // have stepped since the change.
    ToClient::InventorySlot Slot(ItemType type) const {
        return anna.Last<ToClient::TankItems>(anna.TankId()).Inventory.at(type).at(0);
    }
    // The modifier alone makes the shop treat the tank as being at its base; the tank does not
    // move.
    void EnterBase() { tank->AddModifier(*match.Service().Map().MapSpecification().BaseRepairModifier, *tank); }

    ServerTank* tank;
    const Core::ItemConfigurationSpecification *plating, *kit;
};

TEST_F(ShopTest, AnItemIsBoughtLevelByLevelAndSoldForHalf) {
    const float plainHull = tank->MaxHullPoints();
    EXPECT_EQ(Trade(plating->Id, 0, true), Price(0));
    // A request beyond the last level buys up to that level, here 3, and the level already owned
    // is not paid for again.
    EXPECT_EQ(Trade(plating->Id, 99, true), Price(1) + Price(2) + Price(3));
    EXPECT_EQ(Slot(ItemType::Hull).Level, 3);
    EXPECT_GT(tank->MaxHullPoints(), plainHull);
    EXPECT_EQ(tank->Statistics.Upgrades.UpgradesCompleted, 1u);

    // Selling to level 0 takes the whole item away, so the refund covers all four levels and not
    // just the top one.
    EXPECT_EQ(Trade(plating->Id, 0, false), -(Price(0) + Price(1) + Price(2) + Price(3)) / 2);
    EXPECT_EQ(Slot(ItemType::Hull).ItemId, std::nullopt);
    EXPECT_EQ(tank->MaxHullPoints(), plainHull);
}

TEST_F(ShopTest, SellingAnItemAndBuyingItBackNeitherRepairsNorChargesNorReadiesItsAbility) {
    tank->SetHullPoints(tank->MaxHullPoints() / 2);
    tank->SetEnergyPoints(tank->MaxEnergyPoints() / 2);
    // Each item is bought to level 3 and then sold whole. The share of hull and energy must stay
    // at one half, so neither the higher maximum nor its loss may work as a repair or a charge.
    for (const std::string& item : {plating->Id, std::string("Reactor")}) {
        for (const bool buy : {true, false}) Trade(item, buy ? 3 : 0, buy);
    }
    EXPECT_NEAR(tank->NormHullPoints(), 0.5, 0.01);
    EXPECT_NEAR(tank->NormEnergyPoints(), 0.5, 0.02);

    const auto& workshop = *match.Service().Map().GetItemConfiguration("FieldWorkshop");
    const auto& repairs = *workshop.GetActivateableSkill(3);
    Trade(workshop.Id, 3, true);
    tank->ActivateUnitSkill(*tank->FindUnitSkill(repairs));
    // Sold and bought again right after its use, the ability must still be waiting, so the
    // cooldown has to outlive the item.
    for (const bool buy : {false, true}) Trade(workshop.Id, buy ? 3 : 0, buy);
    EXPECT_FALSE(tank->FindUnitSkill(repairs)->Ready());
}

TEST_F(ShopTest, ALevelThatLeadsTheWrongWayOrAnItemThatIsNoneDoesNothing) {
    Trade(plating->Id, 1, true);
    // The tank owns the plating at level 1. Selling must lead below that level and buying above
    // it, so 3 and 2 fail as sales, and 0 and 1 as purchases. The others are an item that is not
    // owned, ids that name no item, and a kit bought away from the base.
    const struct {
        std::string ItemId;
        int32_t Level;
        bool Buy;
    } cheats[] = {{plating->Id, 3, false}, {plating->Id, 2, false},   {plating->Id, 0, true},
                  {plating->Id, 1, true},  {"TwinTurbine", 0, false}, {"../Maps/Nothing", 0, true},
                  {"", 0, true},           {kit->Id, 0, true}};
    for (const auto& [itemId, level, buy] : cheats) {
        EXPECT_EQ(Trade(itemId, level, buy), 0) << itemId << level;
        EXPECT_EQ(tank->Inventory().GetItemLevel(ItemType::Hull, plating->Id), 1);
        EXPECT_EQ(tank->Inventory().GetOwnedItems().size(), 1u);
    }
}

TEST_F(ShopTest, SaysWhyItRefuses) {
    const auto lastRefusal = [&] { return anna.Last<ToClient::ShowSystemMessage>().Message; };
    EnterBase();
    // Runs once more than the stack can hold, so that the last purchase is the refused one.
    for (int32_t unit = 0; unit <= kit->MaxQuantitiy; ++unit) Trade(kit->Id, 0, true);
    EXPECT_EQ(Slot(ItemType::Consumable).Quantity, kit->MaxQuantitiy);
    EXPECT_EQ(lastRefusal(), SystemMessage::ShopStackFull);
    Trade("EnergyCell", 0, true);
    EXPECT_EQ(lastRefusal(), SystemMessage::ShopNoFreeSlot);
    // The gap of 100 leaves room for the credits that come in while Trade steps the match.
    tank->SetCredits(Price(0) - 100);
    Trade(plating->Id, 0, true);
    EXPECT_EQ(lastRefusal(), SystemMessage::ShopNotEnoughCredits);
}

TEST_F(ShopTest, AConsumableLeavesItsSlotWithItsLastUse) {
    EnterBase();
    Trade(kit->Id, 0, true);
    EXPECT_TRUE(tank->HasHealingConsumable());
    FromClient::ActivateUnitSkill use;
    use.SkillId = kit->GetActivateableSkill(0)->Id;
    use.TargetInstanceId = anna.TankId();
    anna.Command(use);
    match.Step(3);
    EXPECT_TRUE(tank->HasModifier("Repairing"));
    EXPECT_EQ(Slot(ItemType::Consumable).ItemId, std::nullopt);
    EXPECT_FALSE(tank->HasHealingConsumable());
}

TEST_F(ShopTest, TheAutomaticPurchaseSpendsWhatItCanAndReportsIt) {
    const auto& first = *tank->Specification().RecommendedItems.at(0);
    const float price = first.Levels[0].Price + first.Levels[1].Price;
    tank->SetCredits(price);
    tank->PerformAutobuyShopItems();
    // The second call has nothing left to spend and must not send a report of its own, which the
    // count of 1 below relies on.
    tank->PerformAutobuyShopItems();
    match.Step();
    EXPECT_EQ(tank->Inventory().GetItemLevel(first.Type, first.Id), 1);
    ASSERT_EQ(anna.Received<ToClient::AutobuyShopItemsReport>().size(), 1u);
    EXPECT_EQ(anna.Last<ToClient::AutobuyShopItemsReport>().CreditsSpent, price);
}

TEST_F(ShopTest, ABotAtHomeBuysARepairKitFromWhatIsLeft) {
    // Must come before SetCredits and EnterBase, since both are to act on the bot.
    tank = match.Spawn("Tank024", Team::Team01, Yard(5))->As<ServerTank>();
    tank->SetCredits(kit->Levels[0].Price);
    EnterBase();
    tank->PerformAutobuyShopItems();
    EXPECT_TRUE(tank->HasHealingConsumable());
}

TEST_F(ShopTest, TheAutomaticPurchaseFollowsThePlayersOwnChoice) {
    ToClient::TankConfiguration chosen;
    for (const auto& item : tank->Specification().RecommendedItems | std::views::reverse)
        chosen.RecommendedUpgrades.push_back(item->Id);
    tank->SetTankConfiguration(chosen);
    const auto& first = *tank->Specification().RecommendedItems.back();
    // Enough for one level of one item. The list was reversed, so the money must go to the item
    // that the specification recommends last.
    tank->SetCredits(first.Levels[0].Price);
    tank->PerformAutobuyShopItems();
    EXPECT_EQ(tank->Inventory().GetItemLevel(first.Type, first.Id), 0);
}

TEST_F(ShopTest, ANewConfigurationKeepsTheItemsUnlessTheirComponentsChange) {
    ToClient::TankConfiguration configuration;
    configuration.ModuleSlotCount = 2;
    // With two slots, Module002 in the third place still takes effect, while Module001 in the
    // fourth does not.
    configuration.Modules = {"", "Nothing", "Module002", "Module001"};
    configuration.SkillLevels = {0, 2};
    tank->SetTankConfiguration(configuration);
    // Taken after the modules are in place, so that later comparisons show the effect of the
    // plating alone.
    const float plainHull = tank->MaxHullPoints();
    EXPECT_TRUE(tank->HasModifier("Module002"));
    EXPECT_FALSE(tank->HasModifier("Module001"));
    EXPECT_EQ(tank->Skills().at(1).Skill()->Level(), 2);

    Trade(plating->Id, 1, true);
    const float platedHull = tank->MaxHullPoints();
    tank->SetTankConfiguration(configuration);
    EXPECT_EQ(tank->MaxHullPoints(), platedHull);

    // A different component for an owned item empties the inventory, whereas setting the same
    // configuration again above left it alone.
    configuration.UpgradeConfigs = {{plating->Id, 0, "ComponentTier01Variant02"}};
    tank->SetTankConfiguration(configuration);
    EXPECT_THAT(tank->Inventory().GetOwnedItems(), testing::IsEmpty());
    EXPECT_EQ(tank->MaxHullPoints(), plainHull);
    Trade(plating->Id, 0, true);
    EXPECT_TRUE(tank->HasModifier("ComponentTier01Variant02"));
}

// Does not build on ShopTest, whose constructor already starts the match: the rights and the
// players' setup have to be in place before Play.
class DevelopmentItems : public BattleTest, public testing::WithParamInterface<bool> {};

TEST_P(DevelopmentItems, AreSoldOnlyInAMatchWithTheRightCustomisedOrNot) {
    const bool hasRight = GetParam();
    if (hasRight) match.Setup.DevelopmentRights = Common::DevelopmentRights::EnableDevelopmentItems;
    match.Setup.Players[1].UpgradeConfigs = {{"LayeredPlating", "ComponentTier01Variant02"}};
    match.Play();
    // The game has no such item, so one is marked for the moment.
    auto& item = const_cast<Core::ItemConfigurationSpecification&>(
        *match.Service().Map().GetItemConfiguration("LayeredPlating"));
    item.DevConfiguration = true;
    for (ServerTank* tank : {&anna.Tank(), &bert.Tank()}) {
        tank->SetCredits(10000);
        EXPECT_EQ(tank->BuySellItem(item.Id, 0, true), hasRight);
    }
    // The specification belongs to the map and not to this test, so the mark must be taken back.
    // The checks above use EXPECT, which lets a failing run still get here.
    item.DevConfiguration = false;
    EXPECT_EQ(bert.Tank().HasModifier("ComponentTier01Variant02"), hasRight);
}
INSTANTIATE_TEST_SUITE_P(, DevelopmentItems, testing::Bool());

TEST_F(ShopTest, APlayersNameCannotForgeTheCreditsLog) {
    auto& overrides = ServerContext::Current().ServerOverrideSettings.emplace();
    overrides.OverrideServerSettings = overrides.EnableCreditsLog = true;
    std::vector<std::string> lines;
    Engine::AddLogOutput({"%message", {CurrencyLogFilter(CurrencyFilterOption::PassThrough)}, [&](auto& line) {
                              lines.push_back(line);
                          }});
    anna.Player().PlayerName = "a;b\nc";
    tank->SetCredits(0);
    tank->AddCredits(12.5f, CreditsChangeContext::Skill, "found");
    Logger::Get("Other").Info("no currency");
    // The output holds a reference to lines, so it has to be gone before that vector is.
    Engine::ResetLogOutputs();
    // The semicolon and the line break in the name have become spaces, so the fields keep their
    // number and the entry stays on one line. The filter has dropped the message of the other
    // logger.
    EXPECT_THAT(lines, testing::ElementsAre(testing::EndsWith(";a b c;1;Team01;Behemoth;12.5;12.5;Skill;found")));
}

}  // namespace Vornholt::Game::Server
