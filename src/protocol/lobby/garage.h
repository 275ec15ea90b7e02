/*
 * Carries changes to a tank's components and drone modules, the crafting of components, and the
 * player's recommended upgrades. A change request and its response share their ids and slots, so
 * the client can tell which item a price or result belongs to. Crafting works from the recipes in
 * CraftingRecipes: CraftComponent names one by id, and CraftingResponse reports the outcome.
 * Recommendations are set or reset by the client and come back in UserRecommendations, with
 * RecommendedUpgrades as the common slot list.
 */
#pragma once

#include "protocol/lobby/base_message.h"
#include "protocol/lobby/paid_change_result.h"

// What is fitted to a tank. Each change is asked for twice: unconfirmed, to which the agent answers
// ConfirmationRequired with the price, then confirmed. UpgradeId names an item of the tank, by its item configuration;
// slots count from 0.
namespace Vornholt::LobbyAgentGameClientProtocol {

/// What the player has picked for the six slots of a tank.
struct RecommendedUpgrades {
    Text TankId;
    /// Item configurations; absent or empty: the tank's default for the slot.
    Text Slot1UpgradeId;
    Text Slot2UpgradeId;
    Text Slot3UpgradeId;
    Text Slot4UpgradeId;
    Text Slot5UpgradeId;
    Text Slot6UpgradeId;

    // SetUserRecommendation and UserRecommendation pass their visitor on to this list, so a change
    // here alters both directions at once. The tank id takes number 1, which gives slot n the
    // number n + 1: slot 3 has 4.
    static void List(auto&& f) {
        f(1, Member<&RecommendedUpgrades::TankId>);
        f(2, Member<&RecommendedUpgrades::Slot1UpgradeId>);
        f(3, Member<&RecommendedUpgrades::Slot2UpgradeId>);
        f(4, Member<&RecommendedUpgrades::Slot3UpgradeId>);
        f(5, Member<&RecommendedUpgrades::Slot4UpgradeId>);
        f(6, Member<&RecommendedUpgrades::Slot5UpgradeId>);
        f(7, Member<&RecommendedUpgrades::Slot6UpgradeId>);
    }
};

namespace GameClientToLobbyAgent {

// IsConfirmed starts as false, so a request on which nobody sets it only asks for the price. To go
// through with the change, send the same ids again with true.
struct InstallComponents : BaseMessage {
    Text TankId;
    Text UpgradeId;
    Text ComponentId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&InstallComponents::TankId>);
        f(2, Member<&InstallComponents::UpgradeId>);
        f(3, Member<&InstallComponents::ComponentId>);
        f(4, Member<&InstallComponents::IsConfirmed>);
    }
};

// No component is named, so the item alone has to determine what is removed. The list leaves out
// number 3; closing the gap would change the number under which IsConfirmed is known.
struct RemoveComponent : BaseMessage {
    Text TankId;
    Text UpgradeId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&RemoveComponent::TankId>);
        f(2, Member<&RemoveComponent::UpgradeId>);
        f(4, Member<&RemoveComponent::IsConfirmed>);
    }
};

// Number 3 is left out here, too. RecipeId has number 4 here but 5 in UpgradeComponentResponse, so
// numbers cannot be carried over from one list to the other.
struct UpgradeComponent : BaseMessage {
    Text TankId;
    Text UpgradeId;
    Text RecipeId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&UpgradeComponent::TankId>);
        f(2, Member<&UpgradeComponent::UpgradeId>);
        f(4, Member<&UpgradeComponent::RecipeId>);
        f(5, Member<&UpgradeComponent::IsConfirmed>);
    }
};

// A module's place takes two indexes, the drone slot and the module slot. Both default to 0, which
// is a real slot and not a mark for unset, so fill in both before sending.
struct InstallModule : BaseMessage {
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;
    Text ModuleId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&InstallModule::TankId>);
        f(2, Member<&InstallModule::DroneSlotIndex>);
        f(3, Member<&InstallModule::ModuleSlotIndex>);
        f(4, Member<&InstallModule::ModuleId>);
        f(5, Member<&InstallModule::IsConfirmed>);
    }
};

struct RemoveModule : BaseMessage {
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&RemoveModule::TankId>);
        f(2, Member<&RemoveModule::DroneSlotIndex>);
        f(3, Member<&RemoveModule::ModuleSlotIndex>);
        f(4, Member<&RemoveModule::IsConfirmed>);
    }
};

// There is no IsConfirmed and so no price round as with the changes to a tank. Amount counts runs,
// not pieces: if a recipe turns 3 of one component into 2 of another, an Amount of 4 takes 12 and
// gives 8. The default 0 asks for no run at all.
struct CraftComponent : BaseMessage {
    Text RecipeId;
    /// How many times to run the recipe.
    int32_t Amount = 0;

    static void Fields(auto&& f) {
        f(1, Member<&CraftComponent::RecipeId>);
        f(2, Member<&CraftComponent::Amount>);
    }
};

/// Back to the tank's defaults.
struct ResetUserRecommendation : BaseMessage {
    Text TankId;

    static void Fields(auto&& f) { f(1, Member<&ResetUserRecommendation::TankId>); }
};

// Holds the picks for the whole tank, not for one slot. To change slot 2 alone, send the present
// picks of the other five as well, since an absent one means the tank's default.
struct SetUserRecommendation : BaseMessage, RecommendedUpgrades {
    static void Fields(auto&& f) { List(f); }
};

struct RequestUserRecommendations : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// The ids repeat those of the request, so the client can build the confirmed InstallComponents
// from this answer alone.
struct InstallComponentResponse : BaseMessage {
    PaidChangeResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    Text UpgradeId;
    Text ComponentId;

    static void Fields(auto&& f) {
        f(1, Member<&InstallComponentResponse::Result>);
        f(2, Member<&InstallComponentResponse::BattlePointCost>);
        f(3, Member<&InstallComponentResponse::TankId>);
        f(4, Member<&InstallComponentResponse::UpgradeId>);
        f(5, Member<&InstallComponentResponse::ComponentId>);
    }
};

struct RemoveComponentResponse : BaseMessage {
    PaidChangeResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    Text UpgradeId;

    static void Fields(auto&& f) {
        f(1, Member<&RemoveComponentResponse::Result>);
        f(2, Member<&RemoveComponentResponse::BattlePointCost>);
        f(3, Member<&RemoveComponentResponse::TankId>);
        f(4, Member<&RemoveComponentResponse::UpgradeId>);
    }
};

struct UpgradeComponentResponse : BaseMessage {
    PaidChangeResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    Text UpgradeId;
    Text RecipeId;

    static void Fields(auto&& f) {
        f(1, Member<&UpgradeComponentResponse::Result>);
        f(2, Member<&UpgradeComponentResponse::BattlePointCost>);
        f(3, Member<&UpgradeComponentResponse::TankId>);
        f(4, Member<&UpgradeComponentResponse::UpgradeId>);
        f(5, Member<&UpgradeComponentResponse::RecipeId>);
    }
};

// Result and cost come first in the list, so the numbers are shifted against InstallModule: TankId
// is 3 here and 1 there.
struct InstallModuleResponse : BaseMessage {
    PaidChangeResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;
    Text ModuleId;

    static void Fields(auto&& f) {
        f(1, Member<&InstallModuleResponse::Result>);
        f(2, Member<&InstallModuleResponse::BattlePointCost>);
        f(3, Member<&InstallModuleResponse::TankId>);
        f(4, Member<&InstallModuleResponse::DroneSlotIndex>);
        f(5, Member<&InstallModuleResponse::ModuleSlotIndex>);
        f(6, Member<&InstallModuleResponse::ModuleId>);
    }
};

struct RemoveModuleResponse : BaseMessage {
    PaidChangeResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;

    static void Fields(auto&& f) {
        f(1, Member<&RemoveModuleResponse::Result>);
        f(2, Member<&RemoveModuleResponse::BattlePointCost>);
        f(3, Member<&RemoveModuleResponse::TankId>);
        f(4, Member<&RemoveModuleResponse::DroneSlotIndex>);
        f(5, Member<&RemoveModuleResponse::ModuleSlotIndex>);
    }
};

struct IngredientData {
    Text ComponentId;
    int32_t Amount = 0;

    static void Fields(auto&& f) {
        f(1, Member<&IngredientData::ComponentId>);
        f(2, Member<&IngredientData::Amount>);
    }
};

struct CraftingRecipeData {
    Text Id;
    std::vector<IngredientData> Input;
    std::vector<IngredientData> Output;
    /// What the player gets back when the produced component is removed from a tank.
    std::vector<IngredientData> RefundRemove;
    // Separate from RefundRemove, so an upgrade can give back other amounts than a removal.
    std::vector<IngredientData> RefundUpgrade;

    // An absent id gives an empty string, so the caller cannot tell it from an id that is empty.
    std::string ToString() const { return Id.value_or(""); }

    static void Fields(auto&& f) {
        f(1, Member<&CraftingRecipeData::Id>);
        f(2, Member<&CraftingRecipeData::Input>);
        f(3, Member<&CraftingRecipeData::Output>);
        f(4, Member<&CraftingRecipeData::RefundRemove>);
        f(5, Member<&CraftingRecipeData::RefundUpgrade>);
    }
};

struct CraftingRecipes : BaseMessage {
    std::vector<CraftingRecipeData> Recipes;

    static void Fields(auto&& f) { f(1, Member<&CraftingRecipes::Recipes>); }
};

/// How many of a component the player owns.
struct CraftingComponentData {
    Text CraftingComponentId;
    int32_t Stock = 0;

    static void Fields(auto&& f) {
        f(1, Member<&CraftingComponentData::CraftingComponentId>);
        f(2, Member<&CraftingComponentData::Stock>);
    }
};

// Names neither recipe nor amount, so the client has to remember which CraftComponent this
// answers.
struct CraftingResponse : BaseMessage {
    bool Success = false;

    static void Fields(auto&& f) { f(1, Member<&CraftingResponse::Success>); }
};

// The same list as in SetUserRecommendation but without BaseMessage: it is an element of
// UserRecommendations, not a message by itself.
struct UserRecommendation : RecommendedUpgrades {
    static void Fields(auto&& f) { List(f); }
};

struct UserRecommendations : BaseMessage {
    std::vector<UserRecommendation> Recommendations;

    static void Fields(auto&& f) { f(1, Member<&UserRecommendations::Recommendations>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
