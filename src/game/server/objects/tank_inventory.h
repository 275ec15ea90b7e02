#pragma once

#include <deque>
#include <vector>

#include "game/core/items/recommended_item_finder.h"
#include "game/server/objects/unit_skill_slot.h"

namespace Vornholt::Game::Core {
struct InventorySlots;
}

namespace Vornholt::Game::Server {

/// Holds one item of its type, and the skill that the item brings.
struct ServerTankInventorySlot : UnitSkillSlot {
    ServerTankInventorySlot(ServerUnit& tank, Common::ItemType type) : UnitSkillSlot(tank), Type(type) {}

    const Common::ItemType Type;
    const Core::ItemConfigurationSpecification* Item = nullptr;
    int32_t Level = -1;  // the highest that the tank owns
    int32_t Quantity = 0;
    /// Uses the item up when its skill is activated.
    Engine::Subscription Consumption;

    bool Empty() const { return Item == nullptr; }
    /// Detaches its skill.
    void Clear();
};

/// The item slots of a tank, ordered by type.
struct TankInventory final : Common::IInventoryAccess {
    TankInventory(ServerUnit& tank, const Core::InventorySlots& counts);

    std::deque<ServerTankInventorySlot> Slots;

    /// The first slot of the type that holds the item; with no item, the first empty one. None when there is none.
    ServerTankInventorySlot* Find(Common::ItemType type, const Core::ItemConfigurationSpecification* item);
    const ServerTankInventorySlot* FirstOf(Common::ItemType type) const;
    std::vector<const Core::ItemConfigurationSpecification*> GetOwnedItems() const;
    /// -1 for an item that no slot holds.
    int32_t GetItemLevel(Common::ItemType type, std::string_view itemId) const override;
    int32_t GetItemQuantity(Common::ItemType type, std::string_view itemId) const override;

private:
    const ServerTankInventorySlot* FindById(Common::ItemType type, std::string_view itemId) const;
};

}  // namespace Vornholt::Game::Server
