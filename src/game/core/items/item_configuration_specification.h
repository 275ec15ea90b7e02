#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"
#include "game/core/records/nls_resource.h"
#include "net/common/tank.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::Common {
struct IInventoryAccess;
}

namespace Vornholt::Game::Core {

struct ItemConfigurationSpecification;

/// One level of an item, with what the tank gets for it.
struct ItemLevelConfigurationSpecification {
    ItemLevelSpecificationLink ItemSpecification;
    ComponentSpecificationLink ComponentSpecification;
    float Price = 0;  // credits, beside those of the levels below
    int32_t Level = 0;
    const ItemConfigurationSpecification* ItemConfig = nullptr;  // to which it belongs

    /// How many the tank has of this level; one that it holds at a higher level counts.
    int32_t NumOwned(const Common::IInventoryAccess& inventory) const;
    /// What is still to be paid up to this level.
    float AccumulatedPrice(const Common::IInventoryAccess& inventory) const;
    /// The multiplier is that of the map.
    float SellPrice(const Common::IInventoryAccess& inventory, float sellPriceMultiplier) const;

    /// Equal levels of one item are equal, even between the item and its customized copy.
    bool operator==(const ItemLevelConfigurationSpecification& other) const;

    static void Fields(auto&& f) {
        f(Member<&ItemLevelConfigurationSpecification::ItemSpecification>);
        f(Member<&ItemLevelConfigurationSpecification::ComponentSpecification>);
        f(Member<&ItemLevelConfigurationSpecification::Price>);
    }
};

/// An item that tanks buy during a match, level by level. Compared by identity.
struct ItemConfigurationSpecification final : CatalogueRecord {
    NLSStaticStringResource BaseName;
    Ref<Engine::Sprite> icon;
    /// Only for matches with the right to development items. Customized copies have it not, so the shop asks
    /// the record of the same id.
    bool DevConfiguration = false;
    bool DefaultConfiguration = true;  // false for customized copies
    Common::ItemType Type = Common::ItemType::None;
    std::vector<ItemLevelConfigurationSpecification> Levels;
    int32_t InitialQuantity = 1;  // of one purchase
    int32_t MaxQuantitiy = 1;
    int32_t ConsumeQuantity = 0;  // of one use
    int32_t SortIndex = 0;        // in the shop

    /// Numbers the levels.
    void OnLoaded() override;

    const std::string& Name() const { return BaseName.ResourceString; }
    /// The picture of that name from the bundles, else the one of the record.
    Ref<Engine::Sprite> Icon() const;
    bool IsEditable() const { return Type != Common::ItemType::Consumable; }
    /// The tier of the first component. Fails for an item without it.
    float UpgradeLevel() const;
    /// All levels together, each without its fraction.
    int32_t Price() const;
    int32_t SellPrice(const Common::IInventoryAccess& inventory, float sellPriceMultiplier) const;
    /// The skill of the highest level up to this one that brings any; none when no level does.
    const UserTriggeredSkillSpecification* GetActivateableSkill(int32_t level) const;

    /// A copy with the player's own components, one for each level. Where there is none the level keeps its own. Only
    /// levels, name, icon and type come with it.
    std::unique_ptr<ItemConfigurationSpecification> Customize(
        std::span<const ComponentSpecification* const> customComponents) const;

    static void Fields(auto&& f) {
        f(Extends<ItemConfigurationSpecification, CatalogueRecord>);
        f(Member<&ItemConfigurationSpecification::BaseName>);
        f("Icon", &ItemConfigurationSpecification::icon);
        f(Member<&ItemConfigurationSpecification::DevConfiguration>);
        f(Member<&ItemConfigurationSpecification::Type>);
        f(Member<&ItemConfigurationSpecification::Levels>);
        f(Member<&ItemConfigurationSpecification::InitialQuantity>);
        f(Member<&ItemConfigurationSpecification::MaxQuantitiy>);
        f(Member<&ItemConfigurationSpecification::ConsumeQuantity>);
        f(Member<&ItemConfigurationSpecification::SortIndex>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

}  // namespace Vornholt::Game::Core
