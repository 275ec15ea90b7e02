#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>

#include "client/context/lobby_messages.h"

namespace Vornholt::UI {
class IScreenViewModel;
}

namespace Vornholt::Game::Client {

/// The client's road to the lobby agent. What it answers is found, and heard, in the data context. Main thread only.
struct ILobby {
    virtual ~ILobby() = default;

    /// During a match only a few messages are handled; all wait for `ProcessPendingMessages`. Switch to match mode
    /// before `IsInRunningMatch` is set, and back after it is cleared.
    virtual void SwitchToLobbyMode() = 0;
    virtual void SwitchToMatchMode() = 0;
    virtual void ProcessPendingMessages() = 0;

    /// Dropped without a word while the link is down.
    virtual void Send(std::shared_ptr<const ToLobby::BaseMessage> message) = 0;
    template <class Message>
    requires std::is_base_of_v<ToLobby::BaseMessage, Message>
    void Send(Message message) { Send(std::make_shared<const Message>(std::move(message))); }

    // Each purchase shows a waiting pop-up until its `BuyOfferResult` comes.
    virtual bool IsPurchasePending() const = 0;
    virtual void PurchaseTankOffer(const FromLobby::ShopOfferData& offer,
                                   std::shared_ptr<UI::IScreenViewModel> successForwardScreen = {}) = 0;
    virtual void PurchaseTankDesignOffer(const FromLobby::ShopOfferData& offer) = 0;
    virtual void PurchaseDroneModelOffer(const FromLobby::ShopOfferData& offer) = 0;
    virtual void PurchaseSupplyOffer(const FromLobby::ShopOfferData& offer) = 0;
    virtual void PurchaseComponentOffer(const FromLobby::ShopOfferData& offer) = 0;
    virtual void PurchaseModuleOffer(const FromLobby::ShopOfferData& offer) = 0;
    virtual void PurchasePremiumOffer(const FromLobby::ShopOfferData& offer) = 0;
    virtual void PurchaseBattlePointsOffer(const FromLobby::ShopOfferData& offer) = 0;
    virtual void PurchaseDroneSlot(int64_t offerId, int32_t expectedPriceBattlePoints, const std::string& tankId) = 0;

    /// Asks for an answer, from which `Ping` knows the round trip.
    virtual void SendPing() = 0;
    /// The smoothed round trip in milliseconds.
    virtual float Ping() const = 0;
    bool MaintenanceModeOn = false;
};

/// By the lobby of the client context. Without one the message is dropped, as it is while the link is down.
void SendToLobby(std::shared_ptr<const ToLobby::BaseMessage> message);
template <class Message>
requires std::is_base_of_v<ToLobby::BaseMessage, Message>
void SendToLobby(Message message) { SendToLobby(std::make_shared<const Message>(std::move(message))); }

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::ILobby;
using Game::Client::SendToLobby;
}  // namespace Vornholt::UI
