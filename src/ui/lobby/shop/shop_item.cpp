#include "ui/lobby/shop/shop_item.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/core/log.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::ShopCategory;

namespace {

const Logger shopLog = Logger::Get("VornholtShop");

/// Null for a record of another kind.
template <class Record, std::string Record::*id>
const std::string* ItemIdIn(const ShopEntryData& entry) {
    const auto* record = dynamic_cast<const Record*>(&entry);
    return record ? &(record->*id) : nullptr;
}

const std::string* PackageIdIn(const ShopEntryData& entry) {
    return dynamic_cast<const ShopEntryDataBattlePoints*>(&entry) ? &entry.ShopEntryId : nullptr;
}

constexpr struct {
    ShopCategory Kind;
    const std::string* (*IdIn)(const ShopEntryData&);
} shopKinds[] = {
    {ShopCategory::Tanks, ItemIdIn<ShopEntryDataTank, &ShopEntryDataTank::TankId>},
    {ShopCategory::TankDesigns, ItemIdIn<ShopEntryDataTankDesign, &ShopEntryDataTankDesign::SkinId>},
    {ShopCategory::Drones, ItemIdIn<ShopEntryDataDrone, &ShopEntryDataDrone::DroneId>},
    {ShopCategory::Supplies, ItemIdIn<ShopEntryDataSupply, &ShopEntryDataSupply::SupplyId>},
    {ShopCategory::Components, ItemIdIn<ShopEntryDataComponent, &ShopEntryDataComponent::ComponentId>},
    {ShopCategory::Modules, ItemIdIn<ShopEntryDataModule, &ShopEntryDataModule::ModuleId>},
    {ShopCategory::Premium, ItemIdIn<ShopEntryDataPremium, &ShopEntryDataPremium::PremiumId>},
    {ShopCategory::BattlePoints, PackageIdIn},
};

const std::string* ItemIdIn(const ShopEntryData& entry, ShopCategory kind) {
    for (const auto& row : shopKinds)
        if (row.Kind == kind) return row.IdIn(entry);
    return nullptr;
}

const std::vector<Ref<const ShopEntryData>>& Catalogue() { return MetaGameInterfaceResources::Instance()->ShopEntries; }

/// Once for each id: lists are made anew at every refresh.
void LogUnknownOffer(const std::string& shopEntryId) {
    static std::set<std::string> logged;
    if (!logged.insert(shopEntryId).second) return;
    shopLog.Error(Engine::Format(
        "ShopEntry {0} does not have a corresponging ShopDataEntry defined in UserInterfaceResources.", shopEntryId));
}

template <class Record>
Game::Client::StringResourceData TextsIn(const ShopEntryData& entry) {
    const auto& record = dynamic_cast<const Record&>(entry);
    return {NLS::Localize(record.TitleString), NLS::Localize(record.DescriptionString)};
}

}  // namespace

const std::string& ShopItem::Id() const { return *ItemIdIn(*Entry, Offer.ShopCategory); }

int32_t ShopItem::Pieces() const {
    const auto* pack = dynamic_cast<const ShopEntryDataComponent*>(Entry.Get());
    return pack ? pack->Amount : 0;
}

Game::Client::StringResourceData ShopItem::Texts() const {
    switch (Offer.ShopCategory) {
        case ShopCategory::Tanks:
            return {NLS::Localize(Records().GetTankNameId(Id())),
                    Strings::VornholtShopTanksConfirmationDescriptionContent()};
        case ShopCategory::TankDesigns:
            return {NLS::Localize(Records().GetSkinNameId(Id())),
                    Strings::VornholtShopTankDesignsConfirmationDescriptionContent()};
        case ShopCategory::Drones:
            return {Records().GetDroneName(Id()), Strings::VornholtShopDronesConfirmationDescriptionContent()};
        case ShopCategory::Supplies:
            return Records().GetSupplyStringResources(Id());
        case ShopCategory::Components:
            return Records().GetComponentStringResources(Id());
        case ShopCategory::Modules:
            return Records().GetModuleStringResources(Id());
        case ShopCategory::Premium:
            return TextsIn<ShopEntryDataPremium>(*Entry);
        default:
            return TextsIn<ShopEntryDataBattlePoints>(*Entry);
    }
}

std::optional<ShopItem> OfferOf(ShopCategory kind, std::string_view id, int32_t pieces) {
    // The lowest is the best. Packs that are too small come last, the largest of them first.
    const auto rank = [pieces](const ShopItem& item) {
        return item.Pieces() >= pieces ? item.Pieces() : std::numeric_limits<int32_t>::max() - item.Pieces();
    };
    std::optional<ShopItem> best;
    for (ShopItem& item : ItemsOnSale(kind))
        if (item.Id() == id && (!best || rank(item) < rank(*best))) best = std::move(item);
    return best;
}

std::vector<ShopItem> ItemsOnSale(ShopCategory kind) {
    std::vector<ShopItem> items;
    for (auto& offer : Records().GetShopOffers(kind)) {
        const auto entry = std::ranges::find_if(
            Catalogue(), [&](const auto& record) { return record->ShopEntryId == offer.ShopEntryId; });
        if (entry != Catalogue().end() && ItemIdIn(**entry, kind)) {
            items.push_back({std::move(offer), *entry});
        } else {
            LogUnknownOffer(offer.ShopEntryId.value_or(""));
        }
    }
    return items;
}

Ref<Engine::Sprite> PictureOfOffer(int64_t offerId) {
    for (const auto& row : shopKinds) {
        for (const ShopItem& item : ItemsOnSale(row.Kind))
            if (item.Offer.OfferId == offerId) return item.Entry->Image;
    }
    return nullptr;
}

bool IsOwned(ShopCategory kind, std::string_view id) {
    const auto& acquired = *Data().UserAcquisitionClientData;
    switch (kind) {
        case ShopCategory::Tanks: {
            const auto* tank = Data().FindUserTankData(id);
            return tank && tank->IsOwned;
        }
        case ShopCategory::TankDesigns:
            return std::ranges::any_of(acquired.TankDesigns, [&](const auto& design) {
                return design.TankDesignId == id && design.IsUnlocked;
            });
        case ShopCategory::Drones:
            return std::ranges::any_of(acquired.Drones,
                                       [&](const auto& drone) { return drone.DroneId == id && drone.IsUnlocked; });
        default:
            return false;
    }
}

bool IsLocked(const ShopItem& item) {
    if (item.Offer.ShopCategory != ShopCategory::TankDesigns) return false;
    const std::string tankId = Records().GetTankForSkin(item.Id());
    const auto& roster = Data().FreeTankRoster;
    return !IsOwned(ShopCategory::Tanks, tankId) && !(roster && std::ranges::count(roster->TankIds, tankId));
}

bool IsTankOnSale(std::string_view tankId) {
    return std::ranges::any_of(ItemsOnSale(ShopCategory::Tanks),
                               [&](const ShopItem& item) { return item.Id() == tankId && item.Offer.PriceValue >= 1; });
}

}  // namespace Vornholt::UI
