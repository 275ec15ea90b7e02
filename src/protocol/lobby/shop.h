#pragma once

#include "net/common/shop.h"
#include "protocol/lobby/base_message.h"

// A purchase names the offer and the price that the player was shown, in the currency of the offer; the other price
// stays 0. The agent answers each one with BuyOfferResult.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct UserBuyTank : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyTank::OfferId);
        f(3, "ExpectedPriceBraskPoints", &UserBuyTank::ExpectedPriceBraskPoints);
        f(4, "ExpectedPriceBattlePoints", &UserBuyTank::ExpectedPriceBattlePoints);
    }
};

struct UserBuyTankDesign : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyTankDesign::OfferId);
        f(2, "ExpectedPriceBraskPoints", &UserBuyTankDesign::ExpectedPriceBraskPoints);
    }
};

struct UserBuyDrone : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyDrone::OfferId);
        f(2, "ExpectedPriceBraskPoints", &UserBuyDrone::ExpectedPriceBraskPoints);
    }
};

struct UserBuySupply : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuySupply::OfferId);
        f(2, "ExpectedPriceBraskPoints", &UserBuySupply::ExpectedPriceBraskPoints);
        f(3, "ExpectedPriceBattlePoints", &UserBuySupply::ExpectedPriceBattlePoints);
    }
};

struct UserBuyComponent : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyComponent::OfferId);
        f(2, "ExpectedPriceBraskPoints", &UserBuyComponent::ExpectedPriceBraskPoints);
        f(3, "ExpectedPriceBattlePoints", &UserBuyComponent::ExpectedPriceBattlePoints);
    }
};

struct UserBuyModule : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBattlePoints = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyModule::OfferId);
        f(2, "ExpectedPriceBattlePoints", &UserBuyModule::ExpectedPriceBattlePoints);
        f(3, "ExpectedPriceBraskPoints", &UserBuyModule::ExpectedPriceBraskPoints);
    }
};

struct UserBuyPremium : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyPremium::OfferId);
        f(2, "ExpectedPriceBraskPoints", &UserBuyPremium::ExpectedPriceBraskPoints);
    }
};

struct UserBuyBattlePoints : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyBattlePoints::OfferId);
        f(3, "ExpectedPriceBraskPoints", &UserBuyBattlePoints::ExpectedPriceBraskPoints);
    }
};

struct UserBuyAdditionalDroneSlot : BaseMessage {
    int64_t OfferId = 0;
    Text TankId;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyAdditionalDroneSlot::OfferId);
        f(2, "TankId", &UserBuyAdditionalDroneSlot::TankId);
        f(3, "ExpectedPriceBattlePoints", &UserBuyAdditionalDroneSlot::ExpectedPriceBattlePoints);
    }
};

/// Not sent by the client.
struct UserBuyOffer : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedBraskPointsPrice = 0;
    int32_t ExpectedBattlePointsPrice = 0;
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "OfferId", &UserBuyOffer::OfferId);
        f(2, "ExpectedBraskPointsPrice", &UserBuyOffer::ExpectedBraskPointsPrice);
        f(3, "ExpectedBattlePointsPrice", &UserBuyOffer::ExpectedBattlePointsPrice);
        f(4, "IsConfirmed", &UserBuyOffer::IsConfirmed);
    }
};

struct RequestShopData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct ShopOfferData {
    int32_t OfferId = 0;
    Common::ShopCategory ShopCategory{};
    /// Id of what is sold: a tank, design, drone model, supply, component, module, or a package.
    Text ShopEntryId;
    int32_t PriceValue = 0;
    Common::ShopCurrency PriceCurrency{};

    static void Fields(auto&& f) {
        f(1, "OfferId", &ShopOfferData::OfferId);
        f(2, "ShopCategory", &ShopOfferData::ShopCategory);
        f(3, "ShopEntryId", &ShopOfferData::ShopEntryId);
        f(4, "PriceValue", &ShopOfferData::PriceValue);
        f(5, "PriceCurrency", &ShopOfferData::PriceCurrency);
    }
};

struct ShopData : BaseMessage {
    std::vector<ShopOfferData> OfferData;

    static void Fields(auto&& f) { f(1, "OfferData", &ShopData::OfferData); }
};

struct UserCurrency : BaseMessage {
    int32_t BattlePoints = 0;
    int32_t BraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "BattlePoints", &UserCurrency::BattlePoints);
        f(2, "BraskPoints", &UserCurrency::BraskPoints);
    }
};

struct UserPremiumData : BaseMessage {
    Net::DateTimeOffset PremiumExpirationDate;

    static void Fields(auto&& f) { f(1, "PremiumExpirationDate", &UserPremiumData::PremiumExpirationDate); }
};

struct BuyOfferResult : BaseMessage {
    int64_t OfferId = 0;
    Common::PurchaseResult PurchaseResult{};

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, "OfferId", &BuyOfferResult::OfferId);
        f(2, "PurchaseResult", &BuyOfferResult::PurchaseResult);
    }
};

struct UserBuyOfferResponse : BaseMessage {
    CLASS_ENUM(ResultType, int32_t, Success, ServiceNotAvailable, ConfirmationPending, InsufficientBalance);

    ResultType Result{};
    int64_t OfferId = 0;
    Text OfferName;
    int32_t PriceBattePoints = 0;
    int32_t PriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "Result", &UserBuyOfferResponse::Result);
        f(2, "OfferId", &UserBuyOfferResponse::OfferId);
        f(3, "OfferName", &UserBuyOfferResponse::OfferName);
        f(4, "PriceBattePoints", &UserBuyOfferResponse::PriceBattePoints);
        f(5, "PriceBraskPoints", &UserBuyOfferResponse::PriceBraskPoints);
    }
};

struct UserBuyTankDesignResult : BaseMessage {
    CLASS_ENUM(ResultType, int32_t, Success, Failure);

    ResultType Result{};

    static void Fields(auto&& f) { f(1, "Result", &UserBuyTankDesignResult::Result); }
};

struct PremiumExpired : EmptyMessage {};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
