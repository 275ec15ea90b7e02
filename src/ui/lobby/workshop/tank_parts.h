#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/context/command.h"
#include "client/context/lobby_messages.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "protocol/lobby/garage.h"

// The components that a player builds into the items of his tanks. One that is built in serves the first three levels
// of its item; as delivered, these may have different ones.
namespace Vornholt::UI {

struct TankSkillInfoAttribute;

using Game::Core::ComponentSpecification;
using TankItem = std::shared_ptr<const Game::Core::ItemConfigurationSpecification>;

struct UpgradeExtensions {
    /// Null at the highest tier.
    static const ComponentSpecification* GetNextTier(const ComponentSpecification* currentTier);
    /// Null for a component that is not made out of others.
    static const FromLobby::CraftingRecipeData* GetRecipe(const ComponentSpecification* resultComponent);
};

/// As it is in that tank. Null for an unknown item.
TankItem ItemOf(std::string_view tankId, std::string_view itemId);
/// With that component, or as delivered without one.
TankItem ItemWith(std::string_view itemId, std::string_view componentId);
/// The component of its first level, which stands for the item. Null without item.
const ComponentSpecification* ComponentOf(const TankItem& item);
/// False while it is as delivered.
bool HasBuiltIn(std::string_view tankId, std::string_view itemId);

/// Whether the tank's level allows components of that tier.
bool IsTierOpen(std::string_view tankId, int32_t tier);
int32_t StockOf(std::string_view componentId);

/// What the components of the item add to a tank that has bought all its levels, and what those of `next` would add.
std::vector<std::shared_ptr<TankSkillInfoAttribute>> CompareFigures(const TankItem& item, const TankItem& next);

/// What the pop-ups `UpgradeComponent`, `InitialUpgradeComponent` and `RemoveComponent` ask the player.
struct ComponentChange {
    /// The item before and after it.
    TankItem Current, Next;
    std::vector<FromLobby::IngredientData> Ingredients, Refund;
    int32_t BattlePointCost = 0;
    Command Confirm;
};

}  // namespace Vornholt::UI
