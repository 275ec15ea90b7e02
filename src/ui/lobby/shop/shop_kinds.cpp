/*
 * Holds one row for each kind of thing that the shop sells, made of functions that read the id,
 * texts, order and ownership and send the purchase, so that callers need no switch over
 * categories. KindOf finds the row of a category, and ShopKinds hands out the whole table. The
 * functions read the lobby's data and the records when they are called. Many of them go back
 * through ShopItem, whose Id and Texts ask the same row again, so IdIn and Texts are the base on
 * which the others stand.
 */
#include "ui/lobby/shop/shop_kinds.h"

#include <algorithm>

#include "client/context/levels.h"
#include "net/common/tank_meta_data.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/shop_item.h"

namespace Vornholt::UI {

using Common::ShopCategory;
using FromLobby::ShopOfferData;
using ShopTexts = Game::Client::StringResourceData;

namespace {

// The table holds plain function pointers, so the record class and the id member come in as
// template arguments. The cast gives null for a record of another class, and that is how
// ItemsOnSale finds out that an entry does not fit the kind. The result points into the record and
// must not outlive it.
template <class Record, std::string Record::*id>
const std::string* IdInRecord(const ShopEntryData& entry) {
    const auto* record = dynamic_cast<const Record*>(&entry);
    return record ? &(record->*id) : nullptr;
}

// Here the shop entry id itself serves as the id of the thing; the cast only checks the class of
// the record.
const std::string* IdOfPackage(const ShopEntryData& entry) {
    return dynamic_cast<const ShopEntryDataBattlePoints*>(&entry) ? &entry.ShopEntryId : nullptr;
}

template <class Record>
ShopTexts TextsInRecord(const ShopItem& item) {
    // A cast to a reference throws on a wrong class instead of giving null. Items from ItemsOnSale
    // have already passed the IdIn check for the same class.
    const auto& record = dynamic_cast<const Record&>(*item.Entry);
    return {NLS::Localize(record.TitleString), NLS::Localize(record.DescriptionString)};
}

bool IsTankOwned(std::string_view id) {
    // A tank without user data counts as not owned.
    const auto* tank = Data().FindUserTankData(id);
    return tank && tank->IsOwned;
}

bool IsDesignOwned(std::string_view id) {
    // A design that is listed but not unlocked is not owned yet.
    return std::ranges::any_of(Data().UserAcquisitionClientData->TankDesigns,
                               [&](const auto& design) { return design.TankDesignId == id && design.IsUnlocked; });
}

bool IsDroneOwned(std::string_view id) {
    return std::ranges::any_of(Data().UserAcquisitionClientData->Drones,
                               [&](const auto& drone) { return drone.DroneId == id && drone.IsUnlocked; });
}

/// For a tank that the player cannot drive.
bool IsDesignLocked(const std::string& id) {
    const std::string tankId = Records().GetTankForSkin(id);
    const auto& roster = Data().FreeTankRoster;
    // Either owning the tank or finding it in the free roster unlocks its designs. While there is
    // no roster, ownership alone decides.
    return !IsTankOwned(tankId) && !(roster && std::ranges::count(roster->TankIds, tankId));
}

std::string ShopDescription(const ShopItem& item) { return item.Texts().DescriptionText; }

ShopOrder OrderByTitle(const ShopItem& item) { return {0, item.Texts().Title}; }

/// Designs follow their tanks.
ShopOrder OrderByTank(const ShopItem& design) {
    // Kept from the first call on, because this function runs once for each design in every new
    // listing.
    static const auto tanks = Common::TankMetaData::AllTanks();
    const std::string tankId = Records().GetTankForSkin(design.Id());
    // The place is the index of the tank, so designs of the third tank get 2. A tank that is not
    // found gets the length of the list, which puts its designs last. The text stays empty, so
    // designs of one tank compare as equal.
    return {std::ranges::find(tanks, tankId, &Common::TankMetaData::TankId) - tanks.begin(), ""};
}

// With the string as a template argument this becomes a plain function that fits the table, and
// the text is looked up when a title is asked for.
template <const NLS::StaticString& title>
std::string FixedTitle(const ShopItem&) {
    return title();
}

std::string BuyWhat(const std::string& what) { return Strings::PurchaseTitleFormatWhatever(what); }

/// Tells the player from which level on he can use components, until he has reached it.
std::string LevelForComponents() {
    // The level is compared as it is but shown with one added: with a requirement of 4, a player
    // at 3 gets a text with 5, and a player at 4 gets no note.
    const int32_t level = ItemCustomizationProfileLevelRequirement();
    if (Data().GetPlayerProfileLevel() >= level) return {};
    return Engine::FormatLocal(NLS::Localize("ui.shop.components"), level + 1);
}

// Serves the kinds that open no screen of their own after the purchase, so the maker is ignored.
// The method to call is a template argument because a lambda that captured it could not become a
// function pointer.
template <void (ILobby::*buy)(const ShopOfferData&)>
void BuyOffer(const ShopOfferData& offer, const ScreenTable::Maker&) {
    (Lobby().*buy)(offer);
}

// The maker runs now, while the offer is handed over, and not when the lobby has answered. An
// empty maker passes null.
void BuyTank(const ShopOfferData& offer, const ScreenTable::Maker& afterwards) {
    Lobby().PurchaseTankOffer(offer, afterwards ? afterwards() : nullptr);
}

// A field that a row leaves out takes its default from ShopKind, while those of type Needed have
// no default and must be given. The lambdas must not capture anything, or they would not convert
// to function pointers.
constexpr ShopKind shopKinds[] = {
    {.Category = ShopCategory::Tanks,
     .IdIn = IdInRecord<ShopEntryDataTank, &ShopEntryDataTank::TankId>,
     .Texts = [](const ShopItem& tank) -> ShopTexts {
         // Only the name differs from tank to tank; the second text is the same for all, and
         // Summary gives the tank's own description.
         return {NLS::Localize(Records().GetTankNameId(tank.Id())),
                 Strings::VornholtShopTanksConfirmationDescriptionContent()};
     },
     .IsOwned = IsTankOwned,
     .IsKnown = [](const std::string& id) { return Records().GetTankSpecification(id) != nullptr; },
     .Order = OrderByTitle,
     .Summary = [](const ShopItem& tank) { return NLS::Localize(Records().GetTankDescriptionId(tank.Id())); },
     .PurchaseTitle = FixedTitle<Strings::PurchaseTitleTank>,
     .Model = [](const std::string& id) -> HangarModel {
         // The hangar model is named by a design, so a tank is shown in its default one.
         return {.TankDesignId = Records().GetDefaultSkinForTank(id)};
     },
     .Buy = BuyTank},
    {.Category = ShopCategory::TankDesigns,
     .IdIn = IdInRecord<ShopEntryDataTankDesign, &ShopEntryDataTankDesign::SkinId>,
     .Texts = [](const ShopItem& design) -> ShopTexts {
         return {NLS::Localize(Records().GetSkinNameId(design.Id())),
                 Strings::VornholtShopTankDesignsConfirmationDescriptionContent()};
     },
     .IsOwned = IsDesignOwned,
     .IsLocked = IsDesignLocked,
     .IsKnown =
         [](const std::string& id) { return Records().GetTankSpecification(Records().GetTankForSkin(id)) != nullptr; },
     .Order = OrderByTank,
     .Summary =
         [](const ShopItem& design) {
             // The name of the tank that the design belongs to, since the title names only the
             // design.
             return NLS::Localize(Records().GetTankNameId(Records().GetTankForSkin(design.Id())));
         },
     .PurchaseTitle = FixedTitle<Strings::PurchaseTitleTankDesign>,
     .Model = [](const std::string& id) -> HangarModel { return {.TankDesignId = id}; },
     .AsksFirst = true,
     .Buy = BuyOffer<&ILobby::PurchaseTankDesignOffer>},
    {.Category = ShopCategory::Drones,
     .IdIn = IdInRecord<ShopEntryDataDrone, &ShopEntryDataDrone::DroneId>,
     .Texts = [](const ShopItem& drone) -> ShopTexts {
         return {Records().GetDroneName(drone.Id()), Strings::VornholtShopDronesConfirmationDescriptionContent()};
     },
     .IsOwned = IsDroneOwned,
     .Order = [](const ShopItem& drone) -> ShopOrder {
         // The lower price comes first, and the title decides between equal prices: a drone for
         // 300 stands before one for 500, whatever their names.
         return {drone.Offer.PriceValue, drone.Texts().Title};
     },
     .Summary = [](const ShopItem&) { return std::string(); },
     .HasFilter = false,
     .PurchaseTitle = FixedTitle<Strings::PurchaseTitleDroneModel>,
     .Model = [](const std::string& id) -> HangarModel { return {.DroneId = id}; },
     .AsksFirst = true,
     .Buy = BuyOffer<&ILobby::PurchaseDroneModelOffer>},
    {.Category = ShopCategory::Supplies,
     .IdIn = IdInRecord<ShopEntryDataSupply, &ShopEntryDataSupply::SupplyId>,
     .Texts = [](const ShopItem& supply) { return Records().GetSupplyStringResources(supply.Id()); },
     .Order = OrderByTitle,
     .Summary = ShopDescription,
     .PurchaseTitle = FixedTitle<Strings::PurchaseTitleSupply>,
     .Buy = BuyOffer<&ILobby::PurchaseSupplyOffer>},
    {.Category = ShopCategory::Components,
     .IdIn = IdInRecord<ShopEntryDataComponent, &ShopEntryDataComponent::ComponentId>,
     .Texts = [](const ShopItem& component) { return Records().GetComponentStringResources(component.Id()); },
     .Order = [](const ShopItem& component) -> ShopOrder {
         // All packs of one component share its title, so the id of the shop entry sets their
         // order instead.
         return {0, component.Entry->ShopEntryId};
     },
     .Summary = ShopDescription,
     // They are sold in packs of several sizes, and no filter shows all of them.
     .FirstFilter = Common::FilterAttribute::BundleNoBundle,
     .PurchaseTitle = FixedTitle<Strings::PurchaseTitleComponent>,
     .Note = LevelForComponents,
     .Buy = BuyOffer<&ILobby::PurchaseComponentOffer>},
    {.Category = ShopCategory::Modules,
     .IdIn = IdInRecord<ShopEntryDataModule, &ShopEntryDataModule::ModuleId>,
     .Texts = [](const ShopItem& module) { return Records().GetModuleStringResources(module.Id()); },
     .Summary = ShopDescription,
     .PurchaseTitle = [](const ShopItem& module) { return BuyWhat(module.Texts().Title); },
     .Buy = BuyOffer<&ILobby::PurchaseModuleOffer>},
    {.Category = ShopCategory::Premium,
     .IdIn = IdInRecord<ShopEntryDataPremium, &ShopEntryDataPremium::PremiumId>,
     .Texts = TextsInRecord<ShopEntryDataPremium>,
     .Summary = ShopDescription,
     .PackagesTitle = &Strings::PremiumTitle,
     .PurchaseTitle = [](const ShopItem&) { return BuyWhat(Strings::PremiumTitle()); },
     .AsksFirst = true,
     .NeedsBalance = true,
     .Buy = BuyOffer<&ILobby::PurchasePremiumOffer>},
    {.Category = ShopCategory::BattlePoints,
     .IdIn = IdOfPackage,
     .Texts = TextsInRecord<ShopEntryDataBattlePoints>,
     .Summary = ShopDescription,
     .PackagesTitle = &Strings::VornholtBattlePointsTitle,
     .PurchaseTitle = [](const ShopItem&) { return BuyWhat(Strings::VornholtBattlePointsTitle()); },
     .AsksFirst = true,
     .NeedsBalance = true,
     .Buy = BuyOffer<&ILobby::PurchaseBattlePointsOffer>},
};

// The ranges must also have the same length, so a row missing at the end fails here just like one
// in the wrong place.
static_assert(std::ranges::equal(
                  shopKinds, std::span(Engine::MembersOf<ShopCategory>).subspan(1),  // but `None`
                  {}, [](const ShopKind& kind) { return int64_t(kind.Category); }, &Engine::EnumMember::Value),
              "each kind needs its row, in the order of ShopCategory");

}  // namespace

// The table is constant and lives for the whole run, so references to its rows may be kept.
std::span<const ShopKind> ShopKinds() { return shopKinds; }

const ShopKind& KindOf(ShopCategory category) {
    // `None` has no row and throws just like a number outside the enum.
    const auto* kind = std::ranges::find(shopKinds, category, &ShopKind::Category);
    if (kind == std::end(shopKinds)) throw std::invalid_argument(Engine::Format("The shop sells no {0}", category));
    return *kind;
}

}  // namespace Vornholt::UI
