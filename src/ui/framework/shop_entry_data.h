/*
 * Holds the shop's categories and entries as plain records that describe themselves: a static
 * `Fields` hands each listed member to a visitor, without needing an instance. `ShopCategoryData`
 * stands alone. `ShopEntryData` carries what the kinds of entry share, and each final struct below
 * adds what its kind needs. Those structs pass `Engine::Extends` first and then only their own
 * members, so the visitor learns of the shared ones through the base. Nothing here checks an id;
 * one that is not set stays empty.
 */
#pragma once

#include <string>

#include "engine/core/asset.h"
#include "engine/render/sprite.h"
#include "game/core/engine_names.h"
#include "net/common/shop.h"
#include "nls/nls_string_resource.h"

// The lobby names an offer only by an id and a price. What it is and how it looks stands in these records.
namespace Vornholt::UI {

struct ShopCategoryData {
    NLS::NLSStringResource titleStringResource;
    Ref<Engine::Sprite> icon, selectedIcon;
    // The member hides its type's name within the struct, hence the `Common::` in front of the
    // type.
    Common::ShopCategory ShopCategory = Common::ShopCategory::None;
    Ref<SceneObject> ShopCategoryEntriesControlObjectTemplate;  // the filter is part of it

    // A member that is missing from this list stays unknown to the visitor, so a new one needs a
    // line here too.
    static void Fields(auto&& f) {
        using Self = ShopCategoryData;
        f(Member<&Self::titleStringResource>);
        f(Member<&Self::icon>);
        f(Member<&Self::selectedIcon>);
        f(Member<&Self::ShopCategory>);
        f(Member<&Self::ShopCategoryEntriesControlObjectTemplate>);
    }
};

struct ShopEntryData : Asset {
    std::string ShopEntryId;
    Ref<Engine::Sprite> Image;
    // An entry that sets no filter keeps `None`.
    Common::FilterAttribute FilterAttribute = Common::FilterAttribute::None;

    static void Fields(auto&& f) {
        using Self = ShopEntryData;
        f(Member<&Self::ShopEntryId>);
        f(Member<&Self::Image>);
        f(Member<&Self::FilterAttribute>);
    }
};

struct ShopEntryDataTank final : ShopEntryData {
    std::string TankId;

    static void Fields(auto&& f) {
        // The derived type comes first, then its base. Without this line the visitor would get
        // `TankId` but hear nothing of `ShopEntryId`, `Image` and `FilterAttribute`.
        f(Engine::Extends<ShopEntryDataTank, ShopEntryData>);
        f(Member<&ShopEntryDataTank::TankId>);
    }
};

struct ShopEntryDataTankDesign final : ShopEntryData {
    std::string SkinId;

    static void Fields(auto&& f) {
        f(Engine::Extends<ShopEntryDataTankDesign, ShopEntryData>);
        f(Member<&ShopEntryDataTankDesign::SkinId>);
    }
};

struct ShopEntryDataDrone final : ShopEntryData {
    std::string DroneId;

    static void Fields(auto&& f) {
        f(Engine::Extends<ShopEntryDataDrone, ShopEntryData>);
        f(Member<&ShopEntryDataDrone::DroneId>);
    }
};

struct ShopEntryDataSupply final : ShopEntryData {
    std::string SupplyId;

    static void Fields(auto&& f) {
        f(Engine::Extends<ShopEntryDataSupply, ShopEntryData>);
        f(Member<&ShopEntryDataSupply::SupplyId>);
    }
};

struct ShopEntryDataModule final : ShopEntryData {
    std::string ModuleId;

    static void Fields(auto&& f) {
        f(Engine::Extends<ShopEntryDataModule, ShopEntryData>);
        f(Member<&ShopEntryDataModule::ModuleId>);
    }
};

struct ShopEntryDataComponent final : ShopEntryData {
    std::string ComponentId;
    // Zero unless the record sets it, so an entry for a single component has to say 1.
    int32_t Amount = 0;

    static void Fields(auto&& f) {
        f(Engine::Extends<ShopEntryDataComponent, ShopEntryData>);
        f(Member<&ShopEntryDataComponent::ComponentId>);
        f(Member<&ShopEntryDataComponent::Amount>);
    }
};

struct ShopEntryDataPremium final : ShopEntryData {
    std::string PremiumId;
    // This kind brings its own texts, where the kinds above carry only ids.
    NLS::NLSStringResource TitleString, DescriptionString;

    static void Fields(auto&& f) {
        f(Engine::Extends<ShopEntryDataPremium, ShopEntryData>);
        f(Member<&ShopEntryDataPremium::PremiumId>);
        f(Member<&ShopEntryDataPremium::TitleString>);
        f(Member<&ShopEntryDataPremium::DescriptionString>);
    }
};

struct ShopEntryDataBattlePoints final : ShopEntryData {
    // There is no id of its own here: `ShopEntryId` from the base is the only one.
    NLS::NLSStringResource TitleString, DescriptionString;

    static void Fields(auto&& f) {
        f(Engine::Extends<ShopEntryDataBattlePoints, ShopEntryData>);
        f(Member<&ShopEntryDataBattlePoints::TitleString>);
        f(Member<&ShopEntryDataBattlePoints::DescriptionString>);
    }
};

}  // namespace Vornholt::UI
