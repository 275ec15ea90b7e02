#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/context/data_context_service_impl.h"
#include "protocol/lobby/shop.h"
#include "ui/framework/shop_entry_data.h"
#include "ui/lobby/shop/shop_kinds.h"

namespace Vornholt::UI {

/// Something on sale: the lobby's offer, and the record that tells what it is and how it looks.
struct ShopItem {
    LobbyAgentGameClientProtocol::LobbyAgentToGameClient::ShopOfferData Offer;
    Ref<const ShopEntryData> Entry;

    /// What goes for all things of its kind.
    const ShopKind& Kind() const;
    /// The id of the tank, design, drone model, supply, component, module or premium time that the player gets.
    const std::string& Id() const;
    /// How many components a pack holds; 0 for all else.
    int32_t Pieces() const;
    /// Its name and what to say of it, in the player's language.
    Game::Client::StringResourceData Texts() const;
};

/// What sells a thing: `OfferOf(ShopCategory::Tanks, "Tank002")`. None while it is not on sale. Of components that come
/// in packs, the smallest pack with that many pieces, else the largest.
std::optional<ShopItem> OfferOf(Common::ShopCategory kind, std::string_view id, int32_t pieces = 0);
/// All of a kind, in the lobby's order. An offer that this client has no record for is left out.
std::vector<ShopItem> ItemsOnSale(Common::ShopCategory kind);

/// What the lobby sells under this number looks like; null for an unknown one.
Ref<Engine::Sprite> PictureOfOffer(int64_t offerId);

/// For tanks, designs and drone models. Of the other kinds a player never has enough.
bool IsOwned(Common::ShopCategory kind, std::string_view id);
/// A design for a tank that the player cannot drive is sold to others only.
bool IsLocked(const ShopItem& item);
/// Lists show a tank that the player lacks only if the shop sells it. One that it gives away does not count.
bool IsTankOnSale(std::string_view tankId);

}  // namespace Vornholt::UI
