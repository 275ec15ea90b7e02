/*
 * Creates the slots of a tank from the counts for each item type and searches them one after the
 * other. Searches return pointers into the deque, or null when nothing fits, and the level and
 * quantity queries turn that null into -1 and 0.
 */
#include "game/server/objects/tank_inventory.h"

#include <algorithm>

#include "game/core/items/item_configuration_specification.h"
#include "game/core/records/tank_specification.h"

namespace Vornholt::Game::Server {

using Common::ItemType;

void ServerTankInventorySlot::Clear() {
    Item = nullptr;
    Level = -1;
    Quantity = 0;
    // The subscription listens to the skill, so it is dropped before the skill is replaced.
    Consumption.Reset();
    Replace(nullptr, 0);
}

TankInventory::TankInventory(ServerUnit& tank, const Core::InventorySlots& counts) {
    using enum ItemType;
    for (const ItemType type : {Turret, Hull, Ammo, Electronics, Engine, Attachment, Consumable}) {
        // Appending to a deque leaves references to the earlier slots valid, which the shop relies
        // on when it captures a slot.
        for (int32_t made = 0; made < counts.Of(type); ++made) Slots.emplace_back(tank, type);
    }
}

ServerTankInventorySlot* TankInventory::Find(ItemType type, const Core::ItemConfigurationSpecification* item) {
    const auto found =
        std::ranges::find_if(Slots, [&](const auto& slot) { return slot.Type == type && slot.Item == item; });
    return found == Slots.end() ? nullptr : &*found;
}

const ServerTankInventorySlot* TankInventory::FirstOf(ItemType type) const {
    // The slot may be empty; a null result means that the tank has no slot of this type at all.
    const auto found = std::ranges::find(Slots, type, &ServerTankInventorySlot::Type);
    return found == Slots.end() ? nullptr : &*found;
}

const ServerTankInventorySlot* TankInventory::FindById(ItemType type, std::string_view itemId) const {
    const auto found = std::ranges::find_if(
        Slots, [&](const auto& slot) { return slot.Type == type && slot.Item && slot.Item->Id == itemId; });
    return found == Slots.end() ? nullptr : &*found;
}

std::vector<const Core::ItemConfigurationSpecification*> TankInventory::GetOwnedItems() const {
    std::vector<const Core::ItemConfigurationSpecification*> items;
    for (const ServerTankInventorySlot& slot : Slots) {
        if (slot.Item) items.push_back(slot.Item);
    }
    return items;
}

int32_t TankInventory::GetItemLevel(ItemType type, std::string_view itemId) const {
    const auto* slot = FindById(type, itemId);
    return slot ? slot->Level : -1;
}

int32_t TankInventory::GetItemQuantity(ItemType type, std::string_view itemId) const {
    const auto* slot = FindById(type, itemId);
    return slot ? slot->Quantity : 0;
}

}  // namespace Vornholt::Game::Server
