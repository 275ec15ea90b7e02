#pragma once

#include <array>
#include <string>
#include <string_view>

#include "game/core/items/item_configuration_specification.h"

// The items that a tank's driver is advised to buy in a match: those that the player has chosen, else the tank's own.
namespace Vornholt::UI {

constexpr size_t recommendedSlots = 6;
using RecommendedIds = std::array<std::string, recommendedSlots>;

/// By slot. The tank's own stand where the player has chosen none.
RecommendedIds RecommendedIdsOf(std::string_view tankId);
bool IsRecommended(std::string_view tankId, std::string_view itemId);
/// Puts the item into that slot, in the place of the one of its type.
void Recommend(const std::string& tankId, const Game::Core::ItemConfigurationSpecification& item, size_t slot);

}  // namespace Vornholt::UI
