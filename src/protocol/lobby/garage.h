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

    static void List(auto&& f) {
        f(1, "TankId", &RecommendedUpgrades::TankId);
        f(2, "Slot1UpgradeId", &RecommendedUpgrades::Slot1UpgradeId);
        f(3, "Slot2UpgradeId", &RecommendedUpgrades::Slot2UpgradeId);
        f(4, "Slot3UpgradeId", &RecommendedUpgrades::Slot3UpgradeId);
        f(5, "Slot4UpgradeId", &RecommendedUpgrades::Slot4UpgradeId);
        f(6, "Slot5UpgradeId", &RecommendedUpgrades::Slot5UpgradeId);
        f(7, "Slot6UpgradeId", &RecommendedUpgrades::Slot6UpgradeId);
    }
};

namespace GameClientToLobbyAgent {

struct InstallComponents : BaseMessage {
    Text TankId;
    Text UpgradeId;
    Text ComponentId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "TankId", &InstallComponents::TankId);
        f(2, "UpgradeId", &InstallComponents::UpgradeId);
        f(3, "ComponentId", &InstallComponents::ComponentId);
        f(4, "IsConfirmed", &InstallComponents::IsConfirmed);
    }
};

struct RemoveComponent : BaseMessage {
    Text TankId;
    Text UpgradeId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "TankId", &RemoveComponent::TankId);
        f(2, "UpgradeId", &RemoveComponent::UpgradeId);
        f(4, "IsConfirmed", &RemoveComponent::IsConfirmed);
    }
};

struct UpgradeComponent : BaseMessage {
    Text TankId;
    Text UpgradeId;
    Text RecipeId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "TankId", &UpgradeComponent::TankId);
        f(2, "UpgradeId", &UpgradeComponent::UpgradeId);
        f(4, "RecipeId", &UpgradeComponent::RecipeId);
        f(5, "IsConfirmed", &UpgradeComponent::IsConfirmed);
    }
};

struct InstallModule : BaseMessage {
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;
    Text ModuleId;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "TankId", &InstallModule::TankId);
        f(2, "DroneSlotIndex", &InstallModule::DroneSlotIndex);
        f(3, "ModuleSlotIndex", &InstallModule::ModuleSlotIndex);
        f(4, "ModuleId", &InstallModule::ModuleId);
        f(5, "IsConfirmed", &InstallModule::IsConfirmed);
    }
};

struct RemoveModule : BaseMessage {
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "TankId", &RemoveModule::TankId);
        f(2, "DroneSlotIndex", &RemoveModule::DroneSlotIndex);
        f(3, "ModuleSlotIndex", &RemoveModule::ModuleSlotIndex);
        f(4, "IsConfirmed", &RemoveModule::IsConfirmed);
    }
};

struct CraftComponent : BaseMessage {
    Text RecipeId;
    /// How many times to run the recipe.
    int32_t Amount = 0;

    static void Fields(auto&& f) {
        f(1, "RecipeId", &CraftComponent::RecipeId);
        f(2, "Amount", &CraftComponent::Amount);
    }
};

/// Back to the tank's defaults.
struct ResetUserRecommendation : BaseMessage {
    Text TankId;

    static void Fields(auto&& f) { f(1, "TankId", &ResetUserRecommendation::TankId); }
};

struct SetUserRecommendation : BaseMessage, RecommendedUpgrades {
    static void Fields(auto&& f) { List(f); }
};

struct RequestUserRecommendations : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

using InstallComponentResult = PaidChangeResult;
using RemoveComponentResult = PaidChangeResult;
using UpgradeComponentResult = PaidChangeResult;
using InstallModuleResult = PaidChangeResult;
using RemoveModuleResult = PaidChangeResult;

struct InstallComponentResponse : BaseMessage {
    InstallComponentResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    Text UpgradeId;
    Text ComponentId;

    static void Fields(auto&& f) {
        f(1, "Result", &InstallComponentResponse::Result);
        f(2, "BattlePointCost", &InstallComponentResponse::BattlePointCost);
        f(3, "TankId", &InstallComponentResponse::TankId);
        f(4, "UpgradeId", &InstallComponentResponse::UpgradeId);
        f(5, "ComponentId", &InstallComponentResponse::ComponentId);
    }
};

struct RemoveComponentResponse : BaseMessage {
    RemoveComponentResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    Text UpgradeId;

    static void Fields(auto&& f) {
        f(1, "Result", &RemoveComponentResponse::Result);
        f(2, "BattlePointCost", &RemoveComponentResponse::BattlePointCost);
        f(3, "TankId", &RemoveComponentResponse::TankId);
        f(4, "UpgradeId", &RemoveComponentResponse::UpgradeId);
    }
};

struct UpgradeComponentResponse : BaseMessage {
    UpgradeComponentResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    Text UpgradeId;
    Text RecipeId;

    static void Fields(auto&& f) {
        f(1, "Result", &UpgradeComponentResponse::Result);
        f(2, "BattlePointCost", &UpgradeComponentResponse::BattlePointCost);
        f(3, "TankId", &UpgradeComponentResponse::TankId);
        f(4, "UpgradeId", &UpgradeComponentResponse::UpgradeId);
        f(5, "RecipeId", &UpgradeComponentResponse::RecipeId);
    }
};

struct InstallModuleResponse : BaseMessage {
    InstallModuleResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;
    Text ModuleId;

    static void Fields(auto&& f) {
        f(1, "Result", &InstallModuleResponse::Result);
        f(2, "BattlePointCost", &InstallModuleResponse::BattlePointCost);
        f(3, "TankId", &InstallModuleResponse::TankId);
        f(4, "DroneSlotIndex", &InstallModuleResponse::DroneSlotIndex);
        f(5, "ModuleSlotIndex", &InstallModuleResponse::ModuleSlotIndex);
        f(6, "ModuleId", &InstallModuleResponse::ModuleId);
    }
};

struct RemoveModuleResponse : BaseMessage {
    RemoveModuleResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    int32_t DroneSlotIndex = 0;
    int32_t ModuleSlotIndex = 0;

    static void Fields(auto&& f) {
        f(1, "Result", &RemoveModuleResponse::Result);
        f(2, "BattlePointCost", &RemoveModuleResponse::BattlePointCost);
        f(3, "TankId", &RemoveModuleResponse::TankId);
        f(4, "DroneSlotIndex", &RemoveModuleResponse::DroneSlotIndex);
        f(5, "ModuleSlotIndex", &RemoveModuleResponse::ModuleSlotIndex);
    }
};

struct IngredientData {
    Text ComponentId;
    int32_t Amount = 0;

    static void Fields(auto&& f) {
        f(1, "ComponentId", &IngredientData::ComponentId);
        f(2, "Amount", &IngredientData::Amount);
    }
};

struct CraftingRecipeData {
    Text Id;
    std::vector<IngredientData> Input;
    std::vector<IngredientData> Output;
    /// What the player gets back when the produced component is removed from a tank.
    std::vector<IngredientData> RefundRemove;
    std::vector<IngredientData> RefundUpgrade;

    std::string ToString() const { return Id.value_or(""); }

    static void Fields(auto&& f) {
        f(1, "Id", &CraftingRecipeData::Id);
        f(2, "Input", &CraftingRecipeData::Input);
        f(3, "Output", &CraftingRecipeData::Output);
        f(4, "RefundRemove", &CraftingRecipeData::RefundRemove);
        f(5, "RefundUpgrade", &CraftingRecipeData::RefundUpgrade);
    }
};

struct CraftingRecipes : BaseMessage {
    std::vector<CraftingRecipeData> Recipes;

    static void Fields(auto&& f) { f(1, "Recipes", &CraftingRecipes::Recipes); }
};

/// How many of a component the player owns.
struct CraftingComponentData {
    Text CraftingComponentId;
    int32_t Stock = 0;

    static void Fields(auto&& f) {
        f(1, "CraftingComponentId", &CraftingComponentData::CraftingComponentId);
        f(2, "Stock", &CraftingComponentData::Stock);
    }
};

struct CraftingResponse : BaseMessage {
    bool Success = false;

    static void Fields(auto&& f) { f(1, "Success", &CraftingResponse::Success); }
};

struct UserRecommendation : RecommendedUpgrades {
    static void Fields(auto&& f) { List(f); }
};

struct UserRecommendations : BaseMessage {
    std::vector<UserRecommendation> Recommendations;

    static void Fields(auto&& f) { f(1, "Recommendations", &UserRecommendations::Recommendations); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
