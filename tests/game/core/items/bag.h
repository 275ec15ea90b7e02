/*
 * Gives tests an inventory whose slots they fill by hand. Both questions go through one linear
 * search by type and id, so if two slots hold the same item, the first counts.
 */
#pragma once

#include <stdexcept>
#include <vector>

#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/recommended_item_finder.h"

namespace Vornholt::Game::Core {

/// An inventory in one row.
struct Bag final : Common::IInventoryAccess {
    // The item is only pointed to, must outlive the bag and must not be null.
    struct Slot {
        const ItemConfigurationSpecification* Item;
        int32_t Level, Quantity = 1;
    };
    std::vector<Slot> Slots;

    // Throws for an item that is not held, because 0 is a real level; a quantity can simply be 0.
    int32_t GetItemLevel(Common::ItemType type, std::string_view itemId) const override {
        if (const Slot* slot = Find(type, itemId)) return slot->Level;
        throw std::logic_error("no slot holds it");
    }
    int32_t GetItemQuantity(Common::ItemType type, std::string_view itemId) const override {
        const Slot* slot = Find(type, itemId);
        return slot ? slot->Quantity : 0;
    }

private:
    const Slot* Find(Common::ItemType type, std::string_view itemId) const {
        for (const Slot& slot : Slots) {
            if (slot.Item->Type == type && slot.Item->Id == itemId) return &slot;
        }
        return nullptr;
    }
};

}  // namespace Vornholt::Game::Core
