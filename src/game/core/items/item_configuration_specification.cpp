/*
 * Works out what an item's levels cost, which of them a tank owns and which skill they bring.
 * `OnLoaded` must run first: it gives each level its index and a pointer back to its item, and
 * ownership and prices are found through these. `NumOwned` is the base of both the price still to
 * pay and the selling price. `Customize` makes a separate item whose levels point to the copy.
 */
#include "game/core/items/item_configuration_specification.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/math/scalar.h"
#include "engine/render/sprite.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/items/recommended_item_finder.h"
#include "game/core/loading/common_context.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<ItemConfigurationSpecification>);
}

int32_t ItemLevelConfigurationSpecification::NumOwned(const Common::IInventoryAccess& inventory) const {
    if (!ItemConfig) return 0;
    // With one item held at level 2, levels 0 to 2 each give 1 and level 3 gives 0. A quantity of
    // zero ends the test before the level is asked for.
    const int32_t quantity = inventory.GetItemQuantity(ItemConfig->Type, ItemConfig->Id);
    return quantity && inventory.GetItemLevel(ItemConfig->Type, ItemConfig->Id) >= Level ? quantity : 0;
}

float ItemLevelConfigurationSpecification::AccumulatedPrice(const Common::IInventoryAccess& inventory) const {
    float price = 0;
    // With prices 100, 200 and 300 and only level 0 owned, level 2 comes to 300 + 200 = 500.
    // Without an item the loop starts at -1 and the price is 0.
    for (int32_t level = ItemConfig ? Level : -1; level >= 0; --level) {
        const ItemLevelConfigurationSpecification& below = ItemConfig->Levels[level];
        if (below.NumOwned(inventory) < 1) price += below.Price;
    }
    return price;
}

float ItemLevelConfigurationSpecification::SellPrice(const Common::IInventoryAccess& inventory,
                                                     float sellPriceMultiplier) const {
    // Two owned at a price of 50 and a multiplier of 0.5 bring 50; a level not owned brings 0.
    return float(NumOwned(inventory)) * (Price * sellPriceMultiplier);
}

bool ItemLevelConfigurationSpecification::operator==(const ItemLevelConfigurationSpecification& other) const {
    // A level without a specification equals only itself. Components are not compared, which lets
    // a customized level match its original.
    return this == &other || (ItemSpecification && other.ItemSpecification && Level == other.Level &&
                              ItemSpecification->Id == other.ItemSpecification->Id);
}

void ItemConfigurationSpecification::OnLoaded() {
    CatalogueRecord::OnLoaded();
    for (size_t i = 0; i < Levels.size(); ++i) {
        Levels[i].Level = int32_t(i);
        // Points into this very object, so a plain copy of `Levels` would still refer to the old
        // item.
        Levels[i].ItemConfig = this;
    }
}

Ref<Engine::Sprite> ItemConfigurationSpecification::Icon() const {
    return CommonContext::Current().GetSpriteFromBundle(icon);
}

float ItemConfigurationSpecification::UpgradeLevel() const {
    if (Levels.empty() || !Levels[0].ComponentSpecification) throw std::logic_error(Id + " has no first component");
    return float(Levels[0].ComponentSpecification->Level);
}

int32_t ItemConfigurationSpecification::Price() const {
    int32_t price = 0;
    // Converted level by level, not at the end: 10.5 twice gives 20, not 21.
    for (const auto& level : Levels) price += Engine::ToInt(level.Price);
    return price;
}

int32_t ItemConfigurationSpecification::SellPrice(const Common::IInventoryAccess& inventory,
                                                  float sellPriceMultiplier) const {
    int32_t price = 0;
    // An item held at level 2 is paid for levels 0, 1 and 2, since `NumOwned` counts each of them.
    for (const auto& level : Levels) price += Engine::ToInt(level.SellPrice(inventory, sellPriceMultiplier));
    return price;
}

const UserTriggeredSkillSpecification* ItemConfigurationSpecification::GetActivateableSkill(int32_t level) const {
    // A level beyond the last is brought down to the last. The size is made signed before 1 is
    // taken off, so an empty list starts at -1 and yields none.
    for (int32_t i = std::min(level, int32_t(Levels.size()) - 1); i >= 0; --i) {
        const auto& specification = Levels[i].ItemSpecification;
        if (specification && specification->ActivateableSkill) return specification->ActivateableSkill.Get();
    }
    return nullptr;
}

std::unique_ptr<ItemConfigurationSpecification> ItemConfigurationSpecification::Customize(
    std::span<const ComponentSpecification* const> customComponents) const {
    auto copy = std::make_unique<ItemConfigurationSpecification>();
    copy->Id = Id;
    copy->BaseName = BaseName;
    copy->icon = icon;
    copy->Type = Type;
    copy->DefaultConfiguration = false;
    // Brings the level numbers along, so the copy needs no `OnLoaded`.
    copy->Levels = Levels;
    for (size_t i = 0; i < Levels.size(); ++i) {
        // Without this the levels would ask the original for prices and would dangle once it is
        // gone. The copy stays at its address when the `unique_ptr` moves, so the pointer holds.
        copy->Levels[i].ItemConfig = copy.get();
        // The list may be shorter than the levels or have null entries.
        if (i < customComponents.size() && customComponents[i]) {
            copy->Levels[i].ComponentSpecification = customComponents[i];
        }
    }
    return copy;
}

void ItemConfigurationSpecification::InternPreload(PreloadPass& pass) const {
    for (const auto& level : Levels) {
        // A level may lack a specification; components are not preloaded here.
        if (level.ItemSpecification) level.ItemSpecification->Preload(pass);
    }
}

}  // namespace Vornholt::Game::Core
