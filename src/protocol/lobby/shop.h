/*
 * Carries the shop's offers and the player's balances to the client, and purchases back to the
 * lobby agent. ShopData lists the offers; a purchase takes the id and price from one of them, and
 * BuyOfferResult names the same id with the outcome. The purchase messages differ in the
 * currencies they can express and in their field numbers, so a list of fields can't be copied from
 * one to another unchecked.
 */
#pragma once

#include "net/common/shop.h"
#include "protocol/lobby/base_message.h"

// A purchase names the offer and the price that the player was shown, in the currency of the offer; the other price
// stays 0. The agent answers each one with BuyOfferResult.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

// An offer at 500 battle points is sent with ExpectedPriceBattlePoints 500 and
// ExpectedPriceBraskPoints 0.
struct UserBuyTank : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    // The numbers run 1, 3, 4. They belong to the wire format, so closing the gap on one side
    // would make the two sides disagree.
    static void Fields(auto&& f) {
        f(1, Member<&UserBuyTank::OfferId>);
        f(3, Member<&UserBuyTank::ExpectedPriceBraskPoints>);
        f(4, Member<&UserBuyTank::ExpectedPriceBattlePoints>);
    }
};

struct UserBuyTankDesign : BaseMessage {
    int64_t OfferId = 0;
    // The sole price field: this message can't express a price in battle points.
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UserBuyTankDesign::OfferId>);
        f(2, Member<&UserBuyTankDesign::ExpectedPriceBraskPoints>);
    }
};

struct UserBuyDrone : BaseMessage {
    int64_t OfferId = 0;
    // As with designs, a drone's price can be given in Brask points alone.
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UserBuyDrone::OfferId>);
        f(2, Member<&UserBuyDrone::ExpectedPriceBraskPoints>);
    }
};

struct UserBuySupply : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    // Brask points come before battle points here; UserBuyModule has them the other way round.
    static void Fields(auto&& f) {
        f(1, Member<&UserBuySupply::OfferId>);
        f(2, Member<&UserBuySupply::ExpectedPriceBraskPoints>);
        f(3, Member<&UserBuySupply::ExpectedPriceBattlePoints>);
    }
};

struct UserBuyComponent : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UserBuyComponent::OfferId>);
        f(2, Member<&UserBuyComponent::ExpectedPriceBraskPoints>);
        f(3, Member<&UserBuyComponent::ExpectedPriceBattlePoints>);
    }
};

struct UserBuyModule : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBattlePoints = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    // Field 2 is battle points and field 3 is Brask points, the reverse of UserBuySupply and
    // UserBuyComponent. Swapping them would put a price into the wrong currency.
    static void Fields(auto&& f) {
        f(1, Member<&UserBuyModule::OfferId>);
        f(2, Member<&UserBuyModule::ExpectedPriceBattlePoints>);
        f(3, Member<&UserBuyModule::ExpectedPriceBraskPoints>);
    }
};

struct UserBuyPremium : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UserBuyPremium::OfferId>);
        f(2, Member<&UserBuyPremium::ExpectedPriceBraskPoints>);
    }
};

// Battle points are what is bought here, so the price has a field for Brask points alone.
struct UserBuyBattlePoints : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedPriceBraskPoints = 0;

    // The price has number 3 here, while UserBuyPremium, with the same members, has it at 2.
    static void Fields(auto&& f) {
        f(1, Member<&UserBuyBattlePoints::OfferId>);
        f(3, Member<&UserBuyBattlePoints::ExpectedPriceBraskPoints>);
    }
};

struct UserBuyAdditionalDroneSlot : BaseMessage {
    int64_t OfferId = 0;
    // Says which tank gets the slot, since the purchase needs more than the offer to tell.
    Text TankId;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UserBuyAdditionalDroneSlot::OfferId>);
        f(2, Member<&UserBuyAdditionalDroneSlot::TankId>);
        f(3, Member<&UserBuyAdditionalDroneSlot::ExpectedPriceBattlePoints>);
    }
};

/// Not sent by the client.
struct UserBuyOffer : BaseMessage {
    int64_t OfferId = 0;
    int32_t ExpectedBraskPointsPrice = 0;
    int32_t ExpectedBattlePointsPrice = 0;
    // False by default, so a sender has to set it on purpose to confirm.
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&UserBuyOffer::OfferId>);
        f(2, Member<&UserBuyOffer::ExpectedBraskPointsPrice>);
        f(3, Member<&UserBuyOffer::ExpectedBattlePointsPrice>);
        f(4, Member<&UserBuyOffer::IsConfirmed>);
    }
};

// Has no fields; the tag alone makes the request.
struct RequestShopData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct ShopOfferData {
    // Narrower than the int64_t OfferId of the purchases and results: copying it there is
    // lossless, the way back narrows.
    int32_t OfferId = 0;
    Common::ShopCategory ShopCategory{};
    /// Id of what is sold: a tank, design, drone model, supply, component, module, or a package.
    Text ShopEntryId;
    // A single amount, whose meaning depends on PriceCurrency. A purchase has to put it into the
    // expected price field of that currency.
    int32_t PriceValue = 0;
    Common::ShopCurrency PriceCurrency{};

    static void Fields(auto&& f) {
        f(1, Member<&ShopOfferData::OfferId>);
        f(2, Member<&ShopOfferData::ShopCategory>);
        f(3, Member<&ShopOfferData::ShopEntryId>);
        f(4, Member<&ShopOfferData::PriceValue>);
        f(5, Member<&ShopOfferData::PriceCurrency>);
    }
};

struct ShopData : BaseMessage {
    std::vector<ShopOfferData> OfferData;

    static void Fields(auto&& f) { f(1, Member<&ShopData::OfferData>); }
};

struct UserCurrency : BaseMessage {
    // Whole balances of both currencies in one message, with battle points as field 1.
    int32_t BattlePoints = 0;
    int32_t BraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UserCurrency::BattlePoints>);
        f(2, Member<&UserCurrency::BraskPoints>);
    }
};

struct UserPremiumData : BaseMessage {
    // Not optional, so the message can't express the lack of a date by leaving it unset.
    Net::DateTimeOffset PremiumExpirationDate;

    static void Fields(auto&& f) { f(1, Member<&UserPremiumData::PremiumExpirationDate>); }
};

// OfferId lets the client tell which purchase is answered when more than one is under way.
struct BuyOfferResult : BaseMessage {
    int64_t OfferId = 0;
    Common::PurchaseResult PurchaseResult{};

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&BuyOfferResult::OfferId>);
        f(2, Member<&BuyOfferResult::PurchaseResult>);
    }
};

struct UserBuyOfferResponse : BaseMessage {
    // Nested, so that it doesn't clash with the ResultType of UserBuyTankDesignResult, which is a
    // different type with other members.
    CLASS_ENUM(ResultType, int32_t, Success, ServiceNotAvailable, ConfirmationPending, InsufficientBalance);

    ResultType Result{};
    int64_t OfferId = 0;
    Text OfferName;
    int32_t PriceBattePoints = 0;
    int32_t PriceBraskPoints = 0;

    // Battle points come before Brask points here, while UserBuyOffer has Brask points first.
    static void Fields(auto&& f) {
        f(1, Member<&UserBuyOfferResponse::Result>);
        f(2, Member<&UserBuyOfferResponse::OfferId>);
        f(3, Member<&UserBuyOfferResponse::OfferName>);
        f(4, Member<&UserBuyOfferResponse::PriceBattePoints>);
        f(5, Member<&UserBuyOfferResponse::PriceBraskPoints>);
    }
};

struct UserBuyTankDesignResult : BaseMessage {
    CLASS_ENUM(ResultType, int32_t, Success, Failure);

    // The message names no offer, so it can't tell by itself which design the result is for.
    ResultType Result{};

    static void Fields(auto&& f) { f(1, Member<&UserBuyTankDesignResult::Result>); }
};

// Has no fields: its arrival is the whole news. The date comes separately, in UserPremiumData.
struct PremiumExpired : EmptyMessage {};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
