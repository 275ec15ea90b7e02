#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "net/common/tank.h"

namespace Vornholt::Game::Core {
struct ItemConfigurationSpecification;
}

namespace Vornholt::Common {

/// What a tank holds in its slots. The server and the clients each have their own inventory behind it.
struct IInventoryAccess {
    virtual ~IInventoryAccess() = default;
    /// The item's level in the first slot of the type that holds it; fails when no slot does.
    virtual int32_t GetItemLevel(ItemType type, std::string_view itemId) const = 0;
    /// How many pieces the first slot of the type that holds the item has; 0 when no slot does.
    virtual int32_t GetItemQuantity(ItemType type, std::string_view itemId) const = 0;
};

/// Says what a tank should buy next: for the shop and for those who let it buy by itself.
struct RecommendedItemFinder {
    using Item = Game::Core::ItemConfigurationSpecification;

    struct RecommendedItemData {
        const Item* ItemSpec;
        int32_t NextLevel;
    };

    /// The first that the credits can pay, or the second one: among the items that the tank holds, those of the highest
    /// level first, then among the recommended ones of which it has nothing of the same type.
    static std::optional<RecommendedItemData> FindNext(std::span<const Item* const> heldItems,
                                                       std::span<const Item* const> recommendedItems,
                                                       const IInventoryAccess& inventory, float credits, bool skipOne);
};

}  // namespace Vornholt::Common
