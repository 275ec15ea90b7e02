#pragma once

#include <optional>
#include <string>

#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/recommended_item_finder.h"
#include "ui/hud/hud_names.h"

// What the shop and the quick-buy box both need to know of items.
namespace Vornholt::UI {

using MatchItem = Game::Core::ItemConfigurationSpecification;
using Recommendation = Common::RecommendedItemFinder::RecommendedItemData;

/// The item with the player's own components, where he has built some in.
const MatchItem& Customized(const MatchItem& item, const ClientTank& tank);

/// What the tank should buy next with so many credits, or the one after that.
std::optional<Recommendation> NextRecommendation(const ClientTank& tank, float credits, bool skipOne);

/// What a level gives: that of its component, else its ability.
std::string DescriptionOf(const Game::Core::ItemLevelConfigurationSpecification& level);

/// Shows the icon, and on the slider the tier of the item's first component.
void ShowItem(const MatchItem* item, Engine::Image& icon, Engine::Slider& tier);

}  // namespace Vornholt::UI
