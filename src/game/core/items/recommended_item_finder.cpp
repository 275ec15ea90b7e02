/*
 * Builds a list of candidates in order of preference, then returns the first affordable one, or
 * the second with skipOne. Nothing is returned when too few qualify.
 */
#include "game/core/items/recommended_item_finder.h"

#include <algorithm>
#include <vector>

#include "game/core/items/item_configuration_specification.h"

namespace Vornholt::Common {

std::optional<RecommendedItemFinder::RecommendedItemData> RecommendedItemFinder::FindNext(
    std::span<const Item* const> heldItems, std::span<const Item* const> recommendedItems,
    const IInventoryAccess& inventory, float credits, bool skipOne) {
    std::vector<RecommendedItemData> candidates;
    const auto add = [&](const Item* item, int32_t nextLevel) {
        if (!std::ranges::count(candidates, item, &RecommendedItemData::ItemSpec))
            candidates.push_back({item, nextLevel});
    };
    for (const Item* item : heldItems) add(item, inventory.GetItemLevel(item->Type, item->Id) + 1);
    // Sorted before the recommended items are added, so those stay behind all held ones and keep
    // their given order.
    std::ranges::stable_sort(candidates, std::greater(), &RecommendedItemData::NextLevel);
    for (const Item* item : recommendedItems) {
        if (!std::ranges::count(heldItems, item->Type, &Item::Type)) add(item, 0);
    }

    for (const RecommendedItemData& candidate : candidates) {
        const auto& levels = candidate.ItemSpec->Levels;
        // Levels count from 0: an item with three levels held at level 2 has NextLevel 3 and is
        // skipped as complete.
        if (candidate.NextLevel >= int32_t(levels.size()) || !(credits >= levels[candidate.NextLevel].Price)) continue;
        if (!skipOne) return candidate;
        skipOne = false;
    }
    return {};
}

}  // namespace Vornholt::Common
