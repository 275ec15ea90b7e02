#pragma once

#include <string>
#include <vector>

#include "net/common/shop.h"
#include "net/common/tank.h"

namespace Vornholt::Dev {

/// Something on sale. Prices are at least 1.
struct Offer {
    Common::ShopCategory Category{};
    /// The id of the entry that tells the client what it is.
    std::string EntryId;
    /// The id of the record; empty for premium time and points.
    std::string GoodsId;
    /// Pieces, days or points.
    int32_t Amount = 1;
    int32_t Price = 0;
    Common::ShopCurrency Currency{};
};

/// What the game has records of, and what of it is sold.
struct Catalogue {
    struct Tank {
        std::string Id;
        Common::TankRole Role{};
        /// Counts from 1.
        int32_t Tier = 0;
        /// Bots may drive it.
        bool ForBots = false;
        /// Everybody may drive it for nothing when its week comes.
        bool InRotation = false;
        /// The model of the drone that comes with it.
        std::string DroneModelId;
    };
    struct Design {
        enum class Source { Default, Reward, Shop };

        std::string Id, TankId;
        Source From{};
    };
    struct Component {
        std::string Id;
        int32_t Tier = 0;
        /// The components of the same type a tier below and in tier 1. Empty when there is none.
        std::string LowerId, BasicId;
    };

    struct Item {
        std::string Id;
        Common::ItemType Type{};
        /// The component that it is delivered with.
        std::string ComponentId;
    };

    std::vector<Tank> Tanks;
    std::vector<Design> Designs;
    std::vector<Component> Components;
    /// The items that components fit into.
    std::vector<Item> Items;
    std::vector<std::string> SupplyIds, ModuleIds, DroneModelIds;
    /// The codes of the languages in which players talk.
    std::vector<std::string> Languages;
    /// An offer's id is its position, counted from 1, and good until the end of the program.
    std::vector<Offer> Offers;

    /// Throws without the game's assets.
    static Catalogue Load();

    // Null for an unknown id.
    const Tank* FindTank(std::string_view id) const;
    const Design* FindDesign(std::string_view id) const;
    const Component* FindComponent(std::string_view id) const;
    const Item* FindItem(std::string_view id) const;
    const Offer* FindOffer(int64_t offerId) const;

    /// The offer's id; 0 when it is not on sale.
    int32_t OfferIdOf(Common::ShopCategory category, std::string_view entryId) const;
    /// Behind those of the shop: the client finds the picture of what was bought by the id alone.
    int32_t DroneSlotOfferId(int32_t slot) const { return int32_t(Offers.size()) + slot; }

    /// The tanks that are free in this week: two of different roles, and other ones in the next.
    std::vector<std::string> FreeTanksOf(int64_t week) const;
};

}  // namespace Vornholt::Dev
