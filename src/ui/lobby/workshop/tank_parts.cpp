/*
 * Answers what is built into a tank's items, what could follow it and what a swap would change.
 * Built-in components come from the user's configs; ItemOf passes the component found there to
 * ItemWith, which has the item assembled for it. ComponentOf and CompareFigures then work on such
 * assembled items, while tiers, recipes and stock are looked up in the game records and lobby
 * data.
 */
#include "ui/lobby/workshop/tank_parts.h"

#include <map>

#include "client/context/client_context.h"
#include "client/context/user_tank.h"
#include "game/core/loading/cached_resource_loader.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

using Game::Core::AttributeType;
using Game::Core::FloatAttributeModifierEntry;

namespace {

// The result points into UserConfigs, so use it at once and do not keep it across an update of
// that data.
const FromLobby::ConfigData* FindBuiltIn(std::string_view tankId, std::string_view itemId) {
    const auto& built = Data().UserConfigs;
    if (!built) return nullptr;
    const auto found = std::ranges::find_if(
        built->Configs, [&](const auto& config) { return config.TankId == tankId && config.UpgradeId == itemId; });
    return found == built->Configs.end() ? nullptr : &*found;
}

using Figures = std::map<AttributeType, FloatAttributeModifierEntry>;

// Sums the values per attribute over all levels: three levels with 10 each give 30. One negative
// entry marks the whole sum as negative. The item must not be null.
Figures FiguresOf(const TankItem& item) {
    Figures figures;
    for (const auto& level : item->Levels) {
        if (!level.ComponentSpecification) continue;
        for (const auto& entry : level.ComponentSpecification->FloatAttributeModifiers) {
            FloatAttributeModifierEntry& sum = figures[entry.Attribute];
            sum.FixValue += entry.FixValue;
            sum.Negative |= entry.Negative;
        }
    }
    return figures;
}

}  // namespace

const ComponentSpecification* UpgradeExtensions::GetNextTier(const ComponentSpecification* currentTier) {
    if (!currentTier) return nullptr;
    for (const auto* component : Context().ResourceManager().Components()) {
        // The next tier has the same type and a level exactly one higher, so a gap in the levels
        // ends the search with null.
        if (component && component->Type == currentTier->Type && component->Level == currentTier->Level + 1)
            return component;
    }
    return nullptr;
}

const FromLobby::CraftingRecipeData* UpgradeExtensions::GetRecipe(const ComponentSpecification* resultComponent) {
    const auto recipes = Data().CraftingRecipes();
    if (!resultComponent || !recipes) return nullptr;
    for (const auto& recipe : recipes->Recipes) {
        const auto& made = recipe.Output;
        // Only a recipe that makes exactly one piece of this component and nothing else counts.
        // One that yields two pieces, or a second component, is passed over.
        if (made.size() == 1 && made[0].Amount == 1 && made[0].ComponentId == resultComponent->Id) return &recipe;
    }
    return nullptr;
}

TankItem ItemOf(std::string_view tankId, std::string_view itemId) {
    const auto* builtIn = FindBuiltIn(tankId, itemId);
    // A missing config and a config without a component are treated alike: both ask for the item
    // as delivered.
    return ItemWith(itemId, builtIn ? builtIn->ComponentId.value_or("") : "");
}

TankItem ItemWith(std::string_view itemId, std::string_view componentId) {
    FromLobby::ConfigData config;
    config.UpgradeId = itemId;
    config.ComponentId = componentId;
    return Game::Client::GetItemConfig(config);
}

const ComponentSpecification* ComponentOf(const TankItem& item) {
    return item && !item->Levels.empty() ? item->Levels[0].ComponentSpecification.Get() : nullptr;
}

bool HasBuiltIn(std::string_view tankId, std::string_view itemId) {
    const auto* builtIn = FindBuiltIn(tankId, itemId);
    // A config entry alone proves nothing, since its component may be absent or empty.
    return builtIn && !builtIn->ComponentId.value_or("").empty();
}

bool IsTierOpen(std::string_view tankId, int32_t tier) {
    const auto& rules = Data().GlobalServerData;
    const auto* tank = Data().FindUserTankData(tankId);
    // The tier is a zero-based index into the level requirements. With requirements 1, 5 and 9,
    // tier 1 opens at tank level 5, and tier 3 stays closed. Missing rules or tank data also count
    // as closed.
    if (!rules || !tank || tier < 0 || tier >= std::ssize(rules->ComponentTankLevelRequirements)) return false;
    return rules->ComponentTankLevelRequirements[size_t(tier)] <= tank->TankLevel;
}

int32_t StockOf(std::string_view componentId) {
    for (const auto& component : Data().UserAcquisitionClientData->CraftingComponents)
        if (component.CraftingComponentId == componentId) return component.Stock;
    return 0;
}

std::vector<std::shared_ptr<TankSkillInfoAttribute>> CompareFigures(const TankItem& item, const TankItem& next) {
    Figures now = FiguresOf(item), then = FiguresOf(next);
    // Attributes that only the next item has need an entry here to get a row. The reverse case is
    // met below, where then[attribute] creates an empty entry. If the item has only A at 10 and
    // the next only B at 5, the rows read A from 10 to 0 and B from 0 to 5.
    for (const auto& [attribute, figure] : then) now.try_emplace(attribute);
    std::vector<std::shared_ptr<TankSkillInfoAttribute>> rows;
    for (const auto& [attribute, figure] : now) {
        const FloatAttributeModifierEntry& changed = then[attribute];
        // A drop counts as a drawback even if the new value is not negative in itself: going from
        // 30 to 20 sets the flag, while 20 to 30 does not. The flag affects only the next value;
        // the current one keeps its own sign.
        const bool isDrawback = changed.Negative || changed.FixValue < figure.FixValue;
        const auto row = std::make_shared<TankSkillInfoAttribute>();
        std::tie(row->Name, row->CurrentValue) =
            UserInterfaceHelper::FloatAttributeModifierToPair(attribute, figure.FixValue, figure.Negative);
        row->NextValue =
            UserInterfaceHelper::FloatAttributeModifierToPair(attribute, changed.FixValue, isDrawback).second;
        rows.push_back(row);
    }
    return rows;
}

}  // namespace Vornholt::UI
