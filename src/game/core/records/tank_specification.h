/*
 * Describes a player tank as a unit with further data for screens, bots and item slots. The
 * general values come from `UnitSpecification`; what is declared here is added to them. `Fields`
 * names the members for the field table, and `InventorySlots::Of` depends on those names to find a
 * count.
 */
#pragma once

#include "game/core/records/unit_specification.h"
#include "game/core/skill/i_tooltip_provider.h"

namespace Vornholt::Game::Core {

/// For the tank screens, each 0 to 10.
struct TankStats {
    // The range is a convention of the data; nothing here clamps to it.
    float Attack = 0, Durability = 0, Ability = 0, Support = 0, Difficulty = 0;

    static void Fields(auto&& f) {
        f(Member<&TankStats::Attack>);
        f(Member<&TankStats::Durability>);
        f(Member<&TankStats::Ability>);
        f(Member<&TankStats::Support>);
        f(Member<&TankStats::Difficulty>);
    }
};

/// How many slots a tank has for items of each type.
struct InventorySlots {
    int32_t Turret = 1, Hull = 1, Ammo = 1, Electronics = 1, Engine = 1, Attachment = 1, Consumable = 1;

    // Finds the member that has the same name as the item type. A type without such a member has 0
    // slots.
    int32_t Of(Common::ItemType type) const;

    // `Of` searches this list by name and reads the result as `int32_t`. A renamed member would
    // therefore yield 0, and each one listed must keep that type.
    static void Fields(auto&& f) {
        f(Member<&InventorySlots::Turret>);
        f(Member<&InventorySlots::Hull>);
        f(Member<&InventorySlots::Ammo>);
        f(Member<&InventorySlots::Electronics>);
        f(Member<&InventorySlots::Engine>);
        f(Member<&InventorySlots::Attachment>);
        f(Member<&InventorySlots::Consumable>);
    }
};

/// A tank that players drive.
struct TankSpecification final : UnitSpecification, UI::ITooltipProvider {
    float MinDriveSpeed = 0;
    Ref<Engine::Sprite> MiniMapIcon;
    // True unless the record says otherwise, so a new tank starts out as a developer tank.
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

    // `Icon` is inherited and gives the `IconTexture` of the record, not `MiniMapIcon`.
    Engine::Sprite* TooltipIcon() const override { return Icon(); }
    std::string NameString() const override;
    std::string DescriptionString() const override;

    static void Fields(auto&& f) {
        f(Extends<TankSpecification, UnitSpecification>);
        f(Member<&TankSpecification::MinDriveSpeed>);
        f(Member<&TankSpecification::MiniMapIcon>);
        f(Member<&TankSpecification::DeveloperTank>);
        f(Member<&TankSpecification::RewardTank>);
        f(Member<&TankSpecification::AvailableForRotation>);
        f(Member<&TankSpecification::BotTank>);
        f(Member<&TankSpecification::Drone>);
        f(Member<&TankSpecification::Stats>);
        f(Member<&TankSpecification::RecommendedItems>);
        f(Member<&TankSpecification::AdditionalBotItems>);
        f(Member<&TankSpecification::Inventory>);
        f(Member<&TankSpecification::TankTier>);
        f(Member<&TankSpecification::SortIndex>);
    }
};

}  // namespace Vornholt::Game::Core
