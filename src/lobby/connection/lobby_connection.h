#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "client/context/data_context.h"
#include "client/context/i_lobby.h"
#include "net/wire/message.h"

namespace Vornholt::Net {
class GenericClient;
}

namespace Vornholt::UI {
class IPopUpViewModel;
}

namespace Vornholt::Game::Client {

/// Hands each message of the lobby agent to its handler, which sets the answer in the data context.
/// During a match messages wait in the client context and are handled when the lobby is back.
class LobbyConnection final : public ILobby, public std::enable_shared_from_this<LobbyConnection> {
public:
    using MessageCounts = std::unordered_map<Net::MessageType, int32_t>;

    explicit LobbyConnection(std::shared_ptr<Net::GenericClient> lobbyClient);
    ~LobbyConnection() override;

    void SwitchToLobbyMode() override { inMatchMode_ = false; }
    void SwitchToMatchMode() override { inMatchMode_ = true; }
    void ProcessPendingMessages() override;

    using ILobby::Send;
    void Send(std::shared_ptr<const ToLobby::BaseMessage> message) override;
    /// A failure of the handler is logged and passed on, and the lobby client closes the link for it.
    void OnLobbyMessageReceived(const std::shared_ptr<FromLobby::BaseMessage>& message);

    bool IsPurchasePending() const override { return isPurchasePending_; }
    void PurchaseTankOffer(const FromLobby::ShopOfferData& offer,
                           std::shared_ptr<UI::IScreenViewModel> successForwardScreen) override;
    void PurchaseTankDesignOffer(const FromLobby::ShopOfferData& offer) override;
    void PurchaseDroneModelOffer(const FromLobby::ShopOfferData& offer) override;
    void PurchaseSupplyOffer(const FromLobby::ShopOfferData& offer) override;
    void PurchaseComponentOffer(const FromLobby::ShopOfferData& offer) override;
    void PurchaseModuleOffer(const FromLobby::ShopOfferData& offer) override;
    void PurchasePremiumOffer(const FromLobby::ShopOfferData& offer) override;
    void PurchaseBattlePointsOffer(const FromLobby::ShopOfferData& offer) override;
    void PurchaseDroneSlot(int64_t offerId, int32_t expectedPriceBattlePoints, const std::string& tankId) override;

    void SendPing() override;
    float Ping() const override { return ping_; }

    /// Asks the phone for its id at the push service and tells the lobby.
    void AcquirePushNotificationId();

    /// A message that is replayed after a match counts twice.
    const MessageCounts& ReceivedMessages() const { return receivedMessages_; }
    /// With those that were dropped because the link was down.
    const MessageCounts& SentMessages() const { return sentMessages_; }

private:
    enum class Modes { Lobby, LobbyAndMatch };
    struct Handler {
        std::function<void(const std::shared_ptr<FromLobby::BaseMessage>&)> Handle;
        Modes When;
    };

    template <class Message, class Handle>
    void On(Handle handle, Modes when = Modes::Lobby) {
        const auto cast = [handle](const std::shared_ptr<FromLobby::BaseMessage>& message) {
            handle(std::static_pointer_cast<Message>(message));
        };
        handlers_[Net::TypeOf<Message>()] = {cast, when};
    }
    /// For a message that is an answer and nothing else.
    template <class Message>
    void Store(Answer<Message> LobbyData::*answer, Modes when = Modes::Lobby) {
        On<Message>([answer](const auto& message) { (Data().*answer).Set(message); }, when);
    }

    // Each has a source file of its own.
    void AddAccountHandlers();
    void AddProgressionHandlers();
    void AddSocialHandlers();
    void AddNoticeHandlers();

    void Dispatch(const std::shared_ptr<FromLobby::BaseMessage>& message);
    void UpdateMaintenancePopUp();
    template <class Request>
    void Purchase(Request request, std::shared_ptr<UI::IScreenViewModel> successForwardScreen = {});

    const std::shared_ptr<Net::GenericClient> lobbyClient_;
    std::unordered_map<Net::MessageType, Handler> handlers_;
    bool inMatchMode_ = false;
    MessageCounts receivedMessages_, sentMessages_;
    float ping_ = 0;
    bool isPurchasePending_ = false;
    std::shared_ptr<UI::IPopUpViewModel> purchasePopUp_;
    std::shared_ptr<UI::IPopUpViewModel> maintenancePopup_;
};

}  // namespace Vornholt::Game::Client
