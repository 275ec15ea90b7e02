// Purchases. Each checks everything first, then takes the price and gives the goods.

#include <algorithm>

#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/free_tanks.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/prices.h"

namespace Vornholt::Dev {

namespace {

using Common::PurchaseResult;
using Common::ShopCategory;
using Common::ShopCurrency;

/// Requests name a price only in the currencies that their goods can cost.
int32_t ExpectedPrice(const auto& request, ShopCurrency currency) {
    if (currency == ShopCurrency::BraskPoints) {
        if constexpr (requires { request.ExpectedPriceBraskPoints; }) return request.ExpectedPriceBraskPoints;
    } else {
        if constexpr (requires { request.ExpectedPriceBattlePoints; }) return request.ExpectedPriceBattlePoints;
    }
    return 0;
}

PurchaseResult Pay(int32_t& balance, int32_t price) {
    if (balance < price) return PurchaseResult::InsufficientBalance;
    balance -= price;
    return PurchaseResult::Success;
}

/// Most goods are bought once.
bool MayBuy(const LobbyAgent& agent, const Account& account, const Offer& offer) {
    switch (offer.Category) {
        case ShopCategory::Tanks:
            return !account.TankOf(offer.GoodsId).IsOwned;
        case ShopCategory::TankDesigns: {
            const Catalogue::Design* design = agent.Records.FindDesign(offer.GoodsId);
            return design && !HasDesign(account, *design) && agent.MayDrive(account, design->TankId);
        }
        case ShopCategory::Drones:
            return std::ranges::count(account.DroneModels, offer.GoodsId) == 0;
        default:
            return true;
    }
}

void Give(LobbyAgent& agent, Session& session, Account& account, const Offer& offer) {
    switch (offer.Category) {
        case ShopCategory::Tanks:
            account.AddTank(offer.GoodsId);
            agent.Clients.Send(session, UserTanksOf(account, agent.Records));
            return agent.Clients.Send(session, DronesOf(account));
        case ShopCategory::TankDesigns:
            return account.Designs.push_back(offer.GoodsId);
        case ShopCategory::Drones:
            return account.DroneModels.push_back(offer.GoodsId);
        case ShopCategory::Supplies:
            return account.Supplies.Add(offer.GoodsId, offer.Amount);
        case ShopCategory::Components:
            return account.Components.Add(offer.GoodsId, offer.Amount);
        case ShopCategory::Premium:
            account.AddPremiumDays(offer.Amount);
            return agent.Clients.Send(session, PremiumOf(account));
        case ShopCategory::BattlePoints:
            return AddTo(account.BattlePoints, offer.Amount);
        default:
            throw std::logic_error("Nobody can buy " + offer.EntryId);
    }
}

void AnswerPurchase(LobbyAgent& agent, Session& session, int64_t offerId, PurchaseResult result) {
    if (result == PurchaseResult::Success)
        agent.Clients.Send(session, AcquisitionsOf(agent.AccountOf(session), agent.Records));
    ToClient::BuyOfferResult answer;
    answer.OfferId = offerId;
    answer.PurchaseResult = result;
    agent.Clients.Send(session, answer);
}

std::shared_ptr<const Net::Message> Refusal() {
    return Share(With(&ToClient::BuyOfferResult::PurchaseResult, PurchaseResult::InternalError));
}

template <class TRequest>
void Sell(LobbyAgent& agent, ShopCategory category) {
    const auto buy = [&agent, category](Session& session, const TRequest& request) {
        const Offer* offer = agent.Records.FindOffer(request.OfferId);
        if (!offer || offer->Category != category) return PurchaseResult::InternalError;
        if (ExpectedPrice(request, offer->Currency) != offer->Price) return PurchaseResult::InvalidPrice;
        Account& account = agent.Edit(session);
        if (!MayBuy(agent, account, *offer)) return PurchaseResult::InternalError;
        const bool isInBrask = offer->Currency == ShopCurrency::BraskPoints;
        const PurchaseResult result = Pay(isInBrask ? account.BraskPoints : account.BattlePoints, offer->Price);
        if (result == PurchaseResult::Success) Give(agent, session, account, *offer);
        return result;
    };
    agent.On<TRequest>(
        [&agent, buy](Session& session, const TRequest& request) {
            AnswerPurchase(agent, session, request.OfferId, buy(session, request));
        },
        Refusal());
}

PurchaseResult BuyDroneSlot(LobbyAgent& agent, Session& session,
                            const FromClient::UserBuyAdditionalDroneSlot& request) {
    const std::string tankId = request.TankId.value_or("");
    Account& account = agent.Edit(session);
    const AccountTank tank = account.TankOf(tankId);
    const int32_t slot = tank.BoughtDroneSlots + 1;
    if (!tank.IsOwned || request.OfferId != agent.Records.DroneSlotOfferId(slot) || slot >= DroneSlots)
        return PurchaseResult::InternalError;
    if (request.ExpectedPriceBattlePoints != Prices::DroneSlot * slot) return PurchaseResult::InvalidPrice;
    const PurchaseResult result = Pay(account.BattlePoints, Prices::DroneSlot * slot);
    if (result == PurchaseResult::Success) {
        account.EditTank(tankId).BoughtDroneSlots = slot;
        // The client offers the next slot only when each bought one has a drone.
        account.Drones.push_back({.TankId = tankId, .Slot = slot});
        agent.Clients.Send(session, DronesOf(account));
    }
    return result;
}

}  // namespace

void AnswerShopRequests(LobbyAgent& agent) {
    Sell<FromClient::UserBuyTank>(agent, ShopCategory::Tanks);
    Sell<FromClient::UserBuyTankDesign>(agent, ShopCategory::TankDesigns);
    Sell<FromClient::UserBuyDrone>(agent, ShopCategory::Drones);
    Sell<FromClient::UserBuySupply>(agent, ShopCategory::Supplies);
    Sell<FromClient::UserBuyComponent>(agent, ShopCategory::Components);
    Sell<FromClient::UserBuyModule>(agent, ShopCategory::Modules);
    Sell<FromClient::UserBuyPremium>(agent, ShopCategory::Premium);
    Sell<FromClient::UserBuyBattlePoints>(agent, ShopCategory::BattlePoints);
    agent.On<FromClient::UserBuyAdditionalDroneSlot>(
        [&agent](Session& session, const auto& request) {
            AnswerPurchase(agent, session, request.OfferId, BuyDroneSlot(agent, session, request));
        },
        Refusal());
}

}  // namespace Vornholt::Dev
