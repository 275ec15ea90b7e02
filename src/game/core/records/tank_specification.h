#pragma once

#include "game/core/records/unit_specification.h"
#include "game/core/skill/i_tooltip_provider.h"

namespace Vornholt::Game::Core {

/// For the tank screens, each 0 to 10.
struct TankStats {
    float Attack = 0, Durability = 0, Ability = 0, Support = 0, Difficulty = 0;

    static void Fields(auto&& f) {
        f("Attack", &TankStats::Attack);
        f("Durability", &TankStats::Durability);
        f("Ability", &TankStats::Ability);
        f("Support", &TankStats::Support);
        f("Difficulty", &TankStats::Difficulty);
    }
};

/// How many slots a tank has for items of each type.
struct InventorySlots {
    int32_t Turret = 1, Hull = 1, Ammo = 1, Electronics = 1, Engine = 1, Attachment = 1, Consumable = 1;

    int32_t Of(Common::ItemType type) const;

    static void Fields(auto&& f) {
        f("Turret", &InventorySlots::Turret);
        f("Hull", &InventorySlots::Hull);
        f("Ammo", &InventorySlots::Ammo);
        f("Electronics", &InventorySlots::Electronics);
        f("Engine", &InventorySlots::Engine);
        f("Attachment", &InventorySlots::Attachment);
        f("Consumable", &InventorySlots::Consumable);
    }
};

/// A tank that players drive.
struct TankSpecification final : UnitSpecification, UI::ITooltipProvider {
    float MinDriveSpeed = 0;
    Ref<Engine::Sprite> MiniMapIcon;
    bool DeveloperTank = true;
    bool RewardTank = false;
    bool AvailableForRotation = true;  // the table of tanks decides, as for the tier
    bool BotTank = false;              // bots may drive it
    TankDroneSpecificationLink Drone;
    TankStats Stats;
    std::vector<ItemConfigurationSpecificationLink> RecommendedItems;  // one for each upgrade slot
    std::vector<ItemConfigurationSpecificationLink> AdditionalBotItems;
    InventorySlots Inventory;
    int32_t TankTier = 0;
    int32_t SortIndex = 0;

    Engine::Sprite* TooltipIcon() const override { return Icon(); }
    std::string NameString() const override { return Name.ResourceString; }
    std::string DescriptionString() const override { return Description.ResourceString; }

    static void Fields(auto&& f) {
        f(Extends<TankSpecification, UnitSpecification>);
        f("MinDriveSpeed", &TankSpecification::MinDriveSpeed);
        f("MiniMapIcon", &TankSpecification::MiniMapIcon);
        f("DeveloperTank", &TankSpecification::DeveloperTank);
        f("RewardTank", &TankSpecification::RewardTank);
        f("AvailableForRotation", &TankSpecification::AvailableForRotation);
        f("BotTank", &TankSpecification::BotTank);
        f("Drone", &TankSpecification::Drone);
        f("Stats", &TankSpecification::Stats);
        f("RecommendedItems", &TankSpecification::RecommendedItems);
        f("AdditionalBotItems", &TankSpecification::AdditionalBotItems);
        f("Inventory", &TankSpecification::Inventory);
        f("TankTier", &TankSpecification::TankTier);
        f("SortIndex", &TankSpecification::SortIndex);
    }
};

}  // namespace Vornholt::Game::Core
