// A tank's credits, and the items that it buys with them.
#include "engine/math/scalar.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/catalogue.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/debug_log.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/tank_setup.h"

namespace Vornholt::Game::Server {

using Common::ItemType;
using ToClient::SystemMessage;

namespace {

// Trades run through BuySellItem, whether a client asks or the automatic purchase does.
// FindItemForSale picks the record, PlanTrade checks and prices the trade without touching credits
// or slot, and CarryOut then changes credits, modifiers, slot and skill together. An item at level
// 2 carries the modifiers of levels 0, 1 and 2, so trades work on ranges of levels. Two memories
// outlast a slot's content: itemCooldowns_ for its skill, and soldItems_, which keeps the
// automatic purchase from buying back what the player sold.
const Logger shopLog = Logger::Get("ServerTank");

constexpr int32_t maxAutomaticPurchases = 35;
constexpr size_t upgradeSlots = 6;

float BotCreditsFactor(Common::GameMode mode) {
    const ServerConfiguration& configuration = *ServerContext::Current().ServerConfigurationFixed;
    switch (mode) {
        case Common::GameMode::NormalPvp:
            return configuration.BotInGameCreditsFactorNormalPvp;
        case Common::GameMode::Coop:
            return configuration.BotInGameCreditsFactorCoop;
        case Common::GameMode::Solo:
            return configuration.BotInGameCreditsFactorSolo;
        default:
            return 1;
    }
}

}  // namespace

void ServerTank::AddCredits(float amount, CreditsChangeContext context, std::string_view comment) {
    // Scaled first, so that the balance, the statistics and the log agree on the amount.
    if (IsBot()) amount *= BotCreditsFactor(MapService().GameMode());
    credits_ += amount;
    Statistics.AccumulatedCredits += amount;
    if (context == CreditsChangeContext::Kill) Statistics.KillCredits += amount;
    if (context == CreditsChangeContext::KillAssist) Statistics.KillAssistCredits += amount;
    if (context == CreditsChangeContext::ControlPointDefense) Statistics.ControlPointDefenseCredits += amount;
    LogCurrencyChange(
        {CurrencyLogType::Credits, CurrentTick(), this, Team(), amount, credits_, Engine::NameOf(context), comment});
}

// --- Buying and selling

/// A purchase or a sale that has passed all checks.
struct ServerTank::Trade {
    const ServerTank::Item& Item;
    ServerTankInventorySlot& Slot;
    bool Buy;
    // What the slot holds afterwards; a level of -1 is nothing.
    int32_t Level, Quantity;
    // How many units of each of these levels change hands.
    int32_t FirstLevel, LastLevel, Units;
    // Not negative by direction: CarryOut decides whether it is taken or paid.
    float Price = 0;
};

bool ServerTank::BuySellItem(std::string_view itemId, int32_t level, bool buy) {
    const Item* item = FindItemForSale(itemId);
    // A living tank can buy consumables only in its base. A dead one can buy them anywhere, and
    // sales are not restricted.
    if (!item || (buy && item->Type == ItemType::Consumable && IsAlive() && !IsInBase())) return false;
    const std::optional<Trade> trade = PlanTrade(*item, level, buy);
    if (!trade) return false;
    CarryOut(*trade);
    MapService().SendToAll(InventoryMessage());
    return true;
}

const ServerTank::Item* ServerTank::FindItemForSale(std::string_view itemId) const {
    const Item* item = nullptr;
    try {
        item = MapService().Map().GetItemConfiguration(itemId);
    } catch (const Core::MissingRecordError&) {
        return nullptr;
    }
    if (!item || item->Levels.empty()) return nullptr;
    // The catalogue's record decides: a customised copy has lost the mark.
    if (item->DevConfiguration &&
        !Common::DevelopmentRightsExtension::Contains(MapService().BeginMatch().DevelopmentRights,
                                                      Common::DevelopmentRights::EnableDevelopmentItems)) {
        return nullptr;
    }
    const auto custom = customItemConfigurations_.find(itemId);
    // The customised copy takes the record's place from here on. The slot stores its address, by
    // which inventory_.Find recognises it later.
    return custom == customItemConfigurations_.end() ? item : custom->second.get();
}

// Requests that make no sense end in an empty result without a word; those that fail on space,
// stack or credits also show the player a message.
std::optional<ServerTank::Trade> ServerTank::PlanTrade(const Item& item, int32_t level, bool buy) {
    const auto refuse = [&](SystemMessage reason) {
        LogDebug(shopLog, "{0}({1}) cannot {2} {3}: {4}", Name(), SpecificationName(), buy ? "buy" : "sell",
                 item.Name(), Engine::NameOf(reason));
        ShowSystemMessage(reason);
        return std::nullopt;
    };
    ServerTankInventorySlot* slot = inventory_.Find(item.Type, &item);
    if (!slot) {
        // Covers the sale of an item that the tank does not hold, and a type for which it has no
        // slots.
        if (!buy || !inventory_.FirstOf(item.Type)) return {};
        slot = inventory_.Find(item.Type, nullptr);
        if (!slot) return refuse(SystemMessage::ShopNoFreeSlot);
    }

    // The level comes from a client: a sale must lead down, and a purchase must not.
    const int32_t owned = slot->Level;
    // A sale names the lowest level to give up, so its target is one below. For an item with three
    // levels, buying level 7 aims at 2, selling level 1 leaves 0, and selling level 0 leaves -1,
    // which is nothing.
    const int32_t target = std::clamp(level, 0, static_cast<int32_t>(item.Levels.size()) - 1) - (buy ? 0 : 1);
    // Buying the level already owned is allowed and adds units. An empty slot has level -1, so a
    // purchase there always passes.
    if (buy ? target < owned : target >= owned) return {};

    // Units starts as the whole stock, because a change of level applies to every unit held.
    Trade trade{item, *slot, buy, target, slot->Quantity, 0, 0, slot->Quantity};
    if (slot->Empty() || target == owned) {
        // New units, which pay for every level up to theirs.
        trade.Units = std::min(item.MaxQuantitiy - slot->Quantity, item.InitialQuantity);
        trade.Quantity += trade.Units;
        trade.LastLevel = target;
    } else {
        // Going up from 0 to 2 trades levels 1 and 2, and so does going down from 2 to 0. The
        // level that remains is not part of it.
        trade.FirstLevel = std::min(owned, target) + 1;
        trade.LastLevel = std::max(owned, target);
    }
    if (trade.Units <= 0) return refuse(SystemMessage::ShopStackFull);

    const float share = buy ? 1 : MapService().Map().MapSpecification().SellPriceMultiplier;
    for (int32_t traded = trade.FirstLevel; traded <= trade.LastLevel; ++traded) {
        // Two units of levels priced 100 and 150 cost 500; with a sale multiplier of 0.5 they
        // bring 250.
        trade.Price += static_cast<float>(trade.Units) * item.Levels[traded].Price * share;
    }
    if (buy && trade.Price > credits_) return refuse(SystemMessage::ShopNotEnoughCredits);
    return trade;
}

void ServerTank::CarryOut(const Trade& trade) {
    credits_ += trade.Buy ? -trade.Price : trade.Price;
    // The shares must be read before the modifiers change the maxima. At 500 of 1000 points, a new
    // maximum of 1200 gives 600.
    const float hullShare = NormHullPoints(), maxHullPoints = MaxHullPoints();
    const float energyShare = NormEnergyPoints(), maxEnergyPoints = MaxEnergyPoints();
    ChangeItemModifiers(trade.Item, trade.FirstLevel, trade.LastLevel, trade.Units, trade.Buy);
    if (trade.Buy) {
        Statistics.Upgrades.BoughtUpgrade(Engine::ToUnsigned(trade.Price), trade.Level);
        const auto& completed = ServerContext::Current().ServerConfigurationFixed->ItemCompletedModifier;
        if (completed && trade.Level == UpgradeAcquisitionStats::MaxUpgradeLevel) AddModifier(*completed, *this);
    }
    // Otherwise an item that is sold and bought back would repair the tank, or charge it.
    if (MaxHullPoints() != maxHullPoints) SetHullPoints(hullShare * MaxHullPoints());
    if (MaxEnergyPoints() != maxEnergyPoints) SetEnergyPoints(energyShare * MaxEnergyPoints());
    LogDebug(shopLog, "{0}({1}) {2} {3} level {4} quantity {5} price {6}", Name(), SpecificationName(),
             trade.Buy ? "bought" : "sold", trade.Item.Name(), trade.Level, trade.Quantity, trade.Price);

    ServerTankInventorySlot& slot = trade.Slot;
    // Has to happen while the slot still holds its old skill, which Clear or UpdateItemSkill may
    // remove.
    KeepCooldown(slot);
    if (trade.Level < 0) {
        slot.Clear();
        return;
    }
    slot.Item = &trade.Item;
    slot.Quantity = trade.Quantity;
    // The exchange stores the new level before UpdateItemSkill reads it, and tells whether it has
    // changed.
    UpdateItemSkill(slot, std::exchange(slot.Level, trade.Level) != trade.Level);
}

void ServerTank::ChangeItemModifiers(const Item& item, int32_t firstLevel, int32_t lastLevel, int32_t stacks,
                                     bool add) {
    // Both ends are included, and a first level above the last one changes nothing.
    for (int32_t level = firstLevel; level <= lastLevel; ++level) {
        const std::array<const Core::IModifierSpecification*, 2> modifiers{
            item.Levels[level].ItemSpecification.Get(), item.Levels[level].ComponentSpecification.Get()};
        for (const auto* modifier : modifiers) {
            if (!modifier) continue;
            if (add) {
                AddModifier(*modifier, *this, 1, stacks);
            } else {
                RemoveModifier(modifier->Id, stacks);
            }
        }
    }
}

void ServerTank::UpdateItemSkill(ServerTankInventorySlot& slot, bool levelChanged) {
    const auto* wanted = slot.Item->GetActivateableSkill(slot.Level);
    const auto* present = slot.Skill() ? &slot.Skill()->Specification() : nullptr;
    // When only the quantity has changed, the skill and its subscription stay as they are.
    if (wanted == present && !levelChanged) return;
    slot.Consumption.Reset();
    slot.Replace(wanted, slot.Level);
    // A level without a skill ends here; wanted is null then and must not be read below.
    if (!slot.Skill()) return;
    // Cooldowns are kept by skill id, so an item that is sold and bought again resumes its wait.
    if (const auto kept = itemCooldowns_.find(wanted->Id); kept != itemCooldowns_.end())
        slot.Skill()->SetCooldownFinishedTime(kept->second);
    if (slot.Item->ConsumeQuantity > 0)
        slot.Consumption = slot.Skill()->OnActivation.Subscribe([this, &slot](auto&) { Consume(slot); });
}

/// For the next item that brings the slot's skill.
void ServerTank::KeepCooldown(const ServerTankInventorySlot& slot) {
    const ServerUserTriggeredSkill* skill = slot.Skill().get();
    if (!skill) return;
    // A skill that is not idle is charged its full cooldown from now, so selling the item in
    // mid-use does not avoid the wait.
    itemCooldowns_[skill->Specification().Id] =
        skill->State() == UserTriggeredSkillState::Idle
            ? skill->CooldownFinishedTime()
            : MapService().TickIn(skill->Specification().GetCooldownSec(skill->Level()));
}

/// The modifiers of the item's levels stay.
void ServerTank::Consume(ServerTankInventorySlot& slot) {
    slot.Quantity -= slot.Item->ConsumeQuantity;
    if (slot.Quantity <= 0) {
        // The cooldown is read from the skill, so it must be kept before Clear detaches it.
        KeepCooldown(slot);
        slot.Clear();
    }
    SendToOwner(InventoryMessage());
}

void ServerTank::ClearInventory() {
    // A tank without items sends no message.
    if (inventory_.GetOwnedItems().empty()) return;
    for (ServerTankInventorySlot& slot : inventory_.Slots) {
        if (slot.Empty()) continue;
        // Takes off all levels up to the present one. Unlike a sale, this pays no credits and
        // keeps no cooldown.
        ChangeItemModifiers(*slot.Item, 0, slot.Level, slot.Quantity, false);
        slot.Clear();
    }
    MapService().SendToAll(InventoryMessage());
}

void ServerTank::OnClientBuySellItem(const FromClient::BuySellItem& request) {
    const std::string id = request.ItemId.value_or("");
    // A refused request leaves soldItems_ unchanged.
    if (!BuySellItem(id, request.Level, request.Buy)) return;
    soldItems_.erase(id);
    // Selling a single level is enough to set the mark; a later purchase by the player lifts it.
    if (!request.Buy) soldItems_.insert(id);
}

void ServerTank::OnShopStatus(bool isOpen) {
    const auto& modifier = MapService().Map().MapSpecification().ShopOpenModifier;
    if (!modifier) return;
    if (isOpen) {
        AddModifier(*modifier, *this, 1);
    } else {
        RemoveModifier(modifier->Id, 1);
    }
}

bool ServerTank::HasHealingConsumable() const {
    // Looks at the first consumable slot only.
    const auto* slot = inventory_.FirstOf(ItemType::Consumable);
    return slot && slot->Skill() &&
           std::ranges::count(slot->Skill()->Specification().BehaviorTypes,
                              Core::SkillBehaviorType::ItemConsumableHeal) > 0;
}

MessageToClient ServerTank::InventoryMessage() const {
    auto message = NewMessage<ToClient::TankItems>();
    message->Credits = credits_;
    // Empty slots are sent too, with level -1, quantity 0 and no id, so that entries keep the
    // order of the slots.
    for (const ServerTankInventorySlot& slot : inventory_.Slots) {
        ToClient::InventorySlot& entry = message->Inventory[slot.Type].emplace_back();
        if (slot.Item) entry.ItemId = slot.Item->Id;
        entry.Level = slot.Level;
        entry.Quantity = slot.Quantity;
    }
    return message;
}

// --- The automatic purchase

std::vector<const ServerTank::Item*> ServerTank::ItemsToAutobuy() const {
    std::vector<const Item*> items;
    if (CustomRecommendedItems) {
        items = *CustomRecommendedItems;
    } else if (configuration_) {  // what the player has chosen in the garage
        for (const std::string& id : configuration_->RecommendedUpgrades) {
            if (const Item* item = FindItemForSale(id)) items.push_back(item);
        }
    }
    // A list of any other length is dropped as a whole. If one of six chosen ids is not for sale,
    // five remain and the tank's own recommendations are used.
    if (items.size() != upgradeSlots) {
        items.clear();
        for (const auto& item : base_.RecommendedItems) items.push_back(item.Get());
    }
    if (IsBot()) {
        for (const auto& item : base_.AdditionalBotItems) {
            // Bots get these only while they hold none of them.
            if (item && inventory_.GetItemQuantity(item->Type, item->Id) == 0) items.push_back(item.Get());
        }
    }
    const bool inBase = IsInBase();
    std::erase_if(items, [&](const Item* item) {
        // Outside the base a living tank would be refused a consumable, and one refusal ends the
        // whole automatic purchase.
        return !item || soldItems_.contains(item->Id) || (item->Type == ItemType::Consumable && !inBase);
    });
    return items;
}

void ServerTank::PerformAutobuyShopItems() {
    const std::vector<const Item*> wanted = ItemsToAutobuy();
    int32_t count = 0;
    float spent = 0;
    while (count < maxAutomaticPurchases) {
        // Asked again after each purchase, since the inventory and the credits have changed. The
        // list of wanted items is made once.
        const auto next =
            Common::RecommendedItemFinder::FindNext(inventory_.GetOwnedItems(), wanted, inventory_, credits_, false);
        // A refusal changes nothing that the search depends on, so going on could propose the same
        // item again.
        if (!next || !BuySellItem(next->ItemSpec->Id, next->NextLevel, true)) {
            LogDebug(shopLog, "{0}({1}) buys no more with {2} credits: {3}", Name(), SpecificationName(), credits_,
                     next ? next->ItemSpec->Id + " is refused" : "all that it wants is complete or dearer");
            break;
        }
        ++count;
        spent += next->ItemSpec->Levels[next->NextLevel].Price;
    }
    if (count == 0) return;
    auto report = std::make_shared<ToClient::AutobuyShopItemsReport>();
    report->Count = count;
    report->CreditsSpent = Engine::RoundToInt(spent);
    SendToOwner(report);
}

}  // namespace Vornholt::Game::Server
