/*
 * Builds the catalogue from the game's assets: tanks, designs, components and items are read from
 * the records first, and the offers are then derived from those lists and the price tables. An
 * offer's id is its position, so the order in which `OffersOf` appends decides the ids. The
 * lookups are linear searches that return pointers into the lists, which hold as long as the lists
 * are not changed. `FreeTanksOf` computes the weekly choice from the week's number and the order
 * of the tanks, and keeps no state.
 */
#include "dev/devlobby/catalogue.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "dev/devlobby/prices.h"
#include "dev/devlobby/rules.h"
#include "engine/assets/asset_store.h"
#include "engine/assets/resources.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "net/common/tank_meta_data.h"

namespace Vornholt::Dev {

namespace {

using Common::ShopCategory;
using Common::ShopCurrency;
using Records = Game::Core::CachedResourceLoader;

template <class T>
const T* FindById(const std::vector<T>& list, std::string_view id) {
    const auto found = std::ranges::find(list, id, &T::Id);
    return found == list.end() ? nullptr : &*found;
}

std::vector<Catalogue::Tank> TanksOf(Records& records) {
    std::vector<Catalogue::Tank> tanks;
    for (const Common::TankMetaData& tank : Common::TankMetaData::AllTanks()) {
        if (tank.IsDeveloperTank || !std::ranges::count(records.SharedResources().TankIds, tank.TankId)) continue;
        // The cast gives null for a record of another kind, and the tank is then listed without a
        // drone model.
        const auto* record =
            dynamic_cast<const Game::Core::TankSpecification*>(records.GetMapObjectSpecification(tank.TankId));
        tanks.push_back({.Id = std::string(tank.TankId),
                         .Role = Engine::FromName<Common::TankRole>(tank.TankRole).value(),
                         .Tier = tank.TankTier,
                         .ForBots = tank.BotTank,
                         .InRotation = tank.IsAvailableForRotation,
                         .DroneModelId = record && record->Drone ? record->Drone->Id : ""});
    }
    return tanks;
}

std::vector<Catalogue::Design> DesignsOf(Records& records) {
    using enum Catalogue::Design::Source;
    std::vector<Catalogue::Design> designs;
    for (const std::string& id : records.SharedResources().TankDesignIds) {
        const auto& design = Engine::Require(records.GetTankDesignSpecification(id));
        if (!design.Tank) continue;
        // Designs of the first tier are earned.
        const std::string& tank = design.Tank->Id;
        // The default flag is asked first and wins over the name. For a tank with the id `Abc`, a
        // design `AbcTier01Red` is a reward and `AbcTier02Red` goes to the shop.
        const auto source = design.IsDefaultSkin ? Default : id.starts_with(tank + "Tier01") ? Reward : Shop;
        designs.push_back({id, tank, source});
    }
    return designs;
}

std::vector<Catalogue::Component> ComponentsOf(Records& records) {
    using Specification = Game::Core::ComponentSpecification;
    // Collected in full before the second loop, because the search for a lower tier may lead to a
    // component further down the list.
    std::vector<const Specification*> all;
    for (const std::string& id : records.SharedResources().ComponentIds)
        all.push_back(&Engine::Require(records.GetComponentSpecification(id)));

    std::vector<Catalogue::Component> components;
    for (const Specification* component : all) {
        const auto ofTier = [&](int32_t tier) {
            const auto found = std::ranges::find_if(
                all, [&](const auto* other) { return other->Type == component->Type && other->Level == tier; });
            return found == all.end() ? "" : (*found)->Id;
        };
        // A component of level 3 gets the ids of its type's levels 2 and 1. One of level 1 looks
        // for level 0, which leaves `LowerId` empty if there is none, and finds level 1 for
        // `BasicId`.
        components.push_back({component->Id, component->Level, ofTier(component->Level - 1), ofTier(1)});
    }
    return components;
}

std::vector<Catalogue::Item> ItemsOf(Records& records) {
    std::vector<Catalogue::Item> items;
    for (const std::string& id : records.SharedResources().DefaultItemConfigurationsIds) {
        const auto& item = Engine::Require(records.GetItemConfiguration(id));
        if (!item.IsEditable() || item.DevConfiguration) continue;
        const auto* component = item.Levels.empty() ? nullptr : item.Levels.front().ComponentSpecification.Get();
        items.push_back({id, item.Type, component ? component->Id : ""});
    }
    return items;
}

/// Rows end with a semicolon, and each begins with the code.
std::vector<std::string> LanguageCodes() {
    std::vector<std::string> codes;
    const auto* list = Engine::Resources::Load<Engine::TextAsset>("Localization/AvailableLanguages");
    // Without the asset the text is empty and there are no languages, which also leaves the chat
    // without global channels.
    std::istringstream rows(list ? list->Text : "");
    // `std::ws` skips the line break after a semicolon, so `en,English;` and `de,German;` on two
    // lines give `en` and `de`. After the last semicolon it runs into the end of the text,
    // `getline` fails, and no empty code is added. A row without a comma counts as a code in full.
    for (std::string row; std::getline(rows >> std::ws, row, ';');) codes.push_back(row.substr(0, row.find(',')));
    return codes;
}

std::vector<Offer> OffersOf(const Catalogue& catalogue) {
    std::vector<Offer> offers;
    // For goods sold by the piece, the entry and the record have the same id. The offers further
    // down that differ in amount need entry ids of their own.
    const auto sell = [&](ShopCategory category, const std::string& id, int32_t price, ShopCurrency currency) {
        offers.push_back({category, id, id, 1, price, currency});
    };
    for (const Catalogue::Tank& tank : catalogue.Tanks) {
        // The first tank is not for sale. Tier 1 takes the first price, and `at` throws for a tier
        // that has none, so a gap in the prices shows when the catalogue is loaded.
        if (tank.Id != FirstTankId)
            sell(ShopCategory::Tanks, tank.Id, Prices::Tanks.at(size_t(tank.Tier - 1)), ShopCurrency::BattlePoints);
    }
    for (const Catalogue::Design& design : catalogue.Designs) {
        if (design.From == Catalogue::Design::Source::Shop)
            sell(ShopCategory::TankDesigns, design.Id, Prices::TankDesign, ShopCurrency::BraskPoints);
    }
    for (const std::string& id : catalogue.DroneModelIds)
        sell(ShopCategory::Drones, id, Prices::DroneModel, ShopCurrency::BraskPoints);
    for (const std::string& id : catalogue.SupplyIds)
        sell(ShopCategory::Supplies, id, Prices::Supply, ShopCurrency::BattlePoints);
    for (const Catalogue::Component& component : catalogue.Components) {
        // Higher tiers are not on sale; they keep their place in `Components` without an offer.
        if (component.Tier != 1) continue;
        for (const auto& [pieces, price] : Prices::Components) {
            offers.push_back({ShopCategory::Components, Engine::Format("{0}x{1:000}", component.Id, pieces),
                              component.Id, pieces, price, ShopCurrency::BattlePoints});
        }
    }
    for (const auto& [days, price] : Prices::PremiumDays) {
        // One day gives `PremiumSubscription1Day`, three would give `PremiumSubscription3Days`.
        // There is no record behind it, so `GoodsId` is empty and `Amount` holds the days.
        offers.push_back({ShopCategory::Premium,
                          Engine::Format("PremiumSubscription{0}Day{1}", days, days > 1 ? "s" : ""), "", days, price,
                          ShopCurrency::BraskPoints});
    }
    for (const auto& [points, price] : Prices::BattlePoints) {
        offers.push_back({ShopCategory::BattlePoints, Engine::Format("BattlePoints{0}", points), "", points, price,
                          ShopCurrency::BraskPoints});
    }
    return offers;
}

}  // namespace

Catalogue Catalogue::Load() {
    const auto shared = Engine::Resources::Load<Game::Core::SharedResources>("SharedResources");
    if (!shared) throw std::runtime_error("The game's assets were not found.");

    // Needed during loading alone: the catalogue takes copies of the ids and values and keeps no
    // pointer to a record.
    Records records(shared, nullptr);
    Catalogue catalogue{.Tanks = TanksOf(records),
                        .Designs = DesignsOf(records),
                        .Components = ComponentsOf(records),
                        .Items = ItemsOf(records),
                        .SupplyIds = shared->SupplyIds,
                        .ModuleIds = shared->ModuleIds,
                        .DroneModelIds = shared->TankDroneIds,
                        .Languages = LanguageCodes()};
    // Has to come last, since `OffersOf` reads the lists filled above.
    catalogue.Offers = OffersOf(catalogue);
    return catalogue;
}

const Catalogue::Tank* Catalogue::FindTank(std::string_view id) const { return FindById(Tanks, id); }
const Catalogue::Design* Catalogue::FindDesign(std::string_view id) const { return FindById(Designs, id); }
const Catalogue::Component* Catalogue::FindComponent(std::string_view id) const { return FindById(Components, id); }

const Catalogue::Item* Catalogue::FindItem(std::string_view id) const { return FindById(Items, id); }

// The id is compared in 64 bits before it becomes an index, so no large number is cut down to a
// valid one. With 40 offers, 1 gives the first and 40 the last, while 0 and 41 give null.
const Offer* Catalogue::FindOffer(int64_t offerId) const {
    return 1 <= offerId && offerId <= std::ssize(Offers) ? &Offers[size_t(offerId - 1)] : nullptr;
}

int32_t Catalogue::OfferIdOf(ShopCategory category, std::string_view entryId) const {
    const auto found = std::ranges::find_if(
        Offers, [&](const Offer& offer) { return offer.Category == category && offer.EntryId == entryId; });
    return found == Offers.end() ? 0 : int32_t(found - Offers.begin()) + 1;
}

// With six tanks in rotation, week 8 starts at index 2 (8 modulo 6). The search for the second
// begins half a list further, at 5, and goes on to 0, 1 and so on until the role differs. It may
// come round to the first tank, but that one has the same role and is not paired with itself.
std::vector<std::string> Catalogue::FreeTanksOf(int64_t week) const {
    std::vector<const Tank*> rotation;
    for (const Tank& tank : Tanks)
        if (tank.InRotation && tank.Id != FirstTankId) rotation.push_back(&tank);
    // An empty rotation would make the modulo below divide by zero.
    if (rotation.empty()) return {};
    // The second one comes from the other half of the list, so that no tank is free for two weeks.
    const size_t first = size_t(week) % rotation.size();
    for (size_t step = 0; step < rotation.size(); ++step) {
        const Tank& second = *rotation[(first + rotation.size() / 2 + step) % rotation.size()];
        if (second.Role != rotation[first]->Role) return {rotation[first]->Id, second.Id};
    }
    // All tanks in rotation share one role, so the week has a single free tank.
    return {rotation[first]->Id};
}

}  // namespace Vornholt::Dev
