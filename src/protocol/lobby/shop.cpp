/*
 * Gives the shop messages their wire tags, with purchases and the request for shop data in one
 * table, and results, offers and balances in the other.
 */
#include "protocol/lobby/shop.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::shopRows = {
    Tag<UserBuyModule>(208),       Tag<UserBuyAdditionalDroneSlot>(209),
    Tag<UserBuySupply>(210),       Tag<UserBuyOffer>(211),
    Tag<UserBuyComponent>(213),    Tag<UserBuyTankDesign>(214),
    Tag<UserBuyDrone>(215),        Tag<UserBuyTank>(250),
    Tag<RequestShopData>(265),     Tag<UserBuyPremium>(266),
    Tag<UserBuyBattlePoints>(268), Tag<UserBuyOffer>(240),
};

constinit const Net::MessageRows LobbyAgentToGameClient::shopRows = {
    Tag<BuyOfferResult>(112),  Tag<PremiumExpired>(142),
    Tag<UserPremiumData>(144), Tag<UserBuyTankDesignResult>(155),
    Tag<ShopData>(170),        Tag<UserBuyOfferResponse>(171),
    Tag<UserCurrency>(174),
};

// The part labelled Success shows the PurchaseResult value and not a yes or no, so read the value
// and not the label.
std::string LobbyAgentToGameClient::BuyOfferResult::ToString() const {
    return Engine::Format("BuyOfferResult {{ OfferId = {0}, Success = {1}  }}", OfferId, PurchaseResult);
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
