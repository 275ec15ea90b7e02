#include "ui/hud/shop_items.h"

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "game/client/objects/client_tank.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

const MatchItem& Customized(const MatchItem& item, const ClientTank& tank) {
    const auto custom = tank.CustomItemConfigurations().find(item.Id);
    return custom == tank.CustomItemConfigurations().end() ? item : *custom->second;
}

std::optional<Recommendation> NextRecommendation(const ClientTank& tank, float credits, bool skipOne) {
    constexpr size_t upgradeSlots = 6;
    std::vector<const MatchItem*> owned, recommended = tank.CustomRecommendations();
    for (const auto& [type, slots] : tank.Inventory()) {
        for (const auto& slot : slots) {
            if (!slot->Empty()) owned.push_back(slot->ItemConfigurationSpecification);
        }
    }
    if (recommended.size() != upgradeSlots) {
        recommended.clear();
        for (const auto& link : tank.Specification().RecommendedItems) recommended.push_back(link.Get());
    }
    return Common::RecommendedItemFinder::FindNext(owned, recommended, tank, credits, skipOne);
}

std::string DescriptionOf(const Game::Core::ItemLevelConfigurationSpecification& level) {
    std::string text = level.ComponentSpecification ? level.ComponentSpecification->DescriptionString()
                                                    : level.ItemSpecification->DescriptionString();
    text.erase(text.find_last_not_of('\n') + 1);
    return text;
}

void ShowItem(const MatchItem* item, Engine::Image& icon, Engine::Slider& tier) {
    ShowIcon(icon, item ? item->Icon() : nullptr);
    const float level = item && item->IsEditable() ? item->UpgradeLevel() : 0;
    tier.Object()->SetActive(level > 0);
    tier.SetValue(level);
}

}  // namespace Vornholt::UI
