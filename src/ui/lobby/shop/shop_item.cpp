/*
 * Joins the lobby's offers with the client's own records by shop entry id and answers questions
 * about the pairs. ItemsOnSale does the join; OfferOf, PictureOfOffer and IsTankOnSale search a
 * fresh list from it, so their answers hold for the offers of that moment. What depends on the
 * kind of a thing is left to its row in the table of kinds.
 */
#include "ui/lobby/shop/shop_item.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/core/log.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::ShopCategory;

namespace {

const Logger shopLog = Logger::Get("VornholtShop");

const std::vector<Ref<const ShopEntryData>>& Catalogue() { return MetaGameInterfaceResources::Instance()->ShopEntries; }

/// Once for each id: lists are made anew at every refresh.
void LogUnknownOffer(const std::string& shopEntryId) {
    static std::set<std::string> logged;
    if (!logged.insert(shopEntryId).second) return;
    shopLog.Error(Engine::Format(
        "ShopEntry {0} does not have a corresponging ShopDataEntry defined in UserInterfaceResources.", shopEntryId));
}

}  // namespace

const ShopKind& ShopItem::Kind() const { return KindOf(Offer.ShopCategory); }

// IdIn may give null, but ItemsOnSale lets in only entries for which it does not.
const std::string& ShopItem::Id() const { return *Kind().IdIn(*Entry); }

int32_t ShopItem::Pieces() const {
    const auto* pack = dynamic_cast<const ShopEntryDataComponent*>(Entry.Get());
    return pack ? pack->Amount : 0;
}

Game::Client::StringResourceData ShopItem::Texts() const { return Kind().Texts(*this); }

std::optional<ShopItem> OfferOf(ShopCategory kind, std::string_view id, int32_t pieces) {
    // The lowest is the best. Packs that are too small come last, the largest of them first.
    const auto rank = [pieces](const ShopItem& item) {
        // For 10 pieces, packs of 5, 20 and 50 rank as max - 5, 20 and 50, so 20 wins. For 100
        // pieces all are too small, and 50 has the lowest rank with max - 50.
        return item.Pieces() >= pieces ? item.Pieces() : std::numeric_limits<int32_t>::max() - item.Pieces();
    };
    std::optional<ShopItem> best;
    // The strict comparison keeps the first of several items with equal rank.
    for (ShopItem& item : ItemsOnSale(kind))
        if (item.Id() == id && (!best || rank(item) < rank(*best))) best = std::move(item);
    return best;
}

std::vector<ShopItem> ItemsOnSale(ShopCategory kind) {
    std::vector<ShopItem> items;
    for (auto& offer : Records().GetShopOffers(kind)) {
        const auto entry = std::ranges::find_if(
            Catalogue(), [&](const auto& record) { return record->ShopEntryId == offer.ShopEntryId; });
        // A record whose class does not fit the kind is treated like a missing one.
        if (entry != Catalogue().end() && KindOf(kind).IdIn(**entry)) {
            items.push_back({std::move(offer), *entry});
        } else {
            LogUnknownOffer(offer.ShopEntryId.value_or(""));
        }
    }
    return items;
}

Ref<Engine::Sprite> PictureOfOffer(int64_t offerId) {
    // The number alone does not tell the kind, so the departments are searched in turn until one
    // has it.
    for (const ShopKind& kind : ShopKinds()) {
        for (const ShopItem& item : ItemsOnSale(kind.Category))
            if (item.Offer.OfferId == offerId) return item.Entry->Image;
    }
    return nullptr;
}

bool IsOwned(ShopCategory kind, std::string_view id) { return KindOf(kind).IsOwned(id); }

bool IsLocked(const ShopItem& item) { return item.Kind().IsLocked(item.Id()); }

bool IsTankOnSale(std::string_view tankId) {
    return std::ranges::any_of(ItemsOnSale(ShopCategory::Tanks),
                               [&](const ShopItem& item) { return item.Id() == tankId && item.Offer.PriceValue >= 1; });
}

}  // namespace Vornholt::UI
