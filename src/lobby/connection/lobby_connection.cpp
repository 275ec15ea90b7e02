#include "lobby/connection/lobby_connection.h"

#include <algorithm>
#include <cmath>

#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "client/context/navigation.h"
#include "engine/core/log_outputs.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"
#include "net/link/generic_client.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/shop.h"

namespace Vornholt::Game::Client {

using Offer = FromLobby::ShopOfferData;

namespace {

const Logger lobbyLog = Logger::Get("LobbyConnection");

/// The price stands in the offer's own currency. Not every request has a field for battle points.
template <class Request>
Request RequestFor(const Offer& offer) {
    const auto priceIn = [&](Common::ShopCurrency currency) {
        return offer.PriceCurrency == currency ? offer.PriceValue : 0;
    };
    Request request;
    request.OfferId = offer.OfferId;
    request.ExpectedPriceBraskPoints = priceIn(Common::ShopCurrency::BraskPoints);
    if constexpr (requires { request.ExpectedPriceBattlePoints; })
        request.ExpectedPriceBattlePoints = priceIn(Common::ShopCurrency::BattlePoints);
    return request;
}

/// Pings tell the time of a clock that begins anew after so many seconds. The game time of a client that is open for
/// days would lose its milliseconds in their float.
constexpr double pingTurn = 1024;

template <class Registration>
Registration RegistrationOf(const std::string& deviceId) {
    Registration registration;
    registration.DeviceId = deviceId;
    return registration;
}

}  // namespace

LobbyConnection::LobbyConnection(std::shared_ptr<Net::GenericClient> lobbyClient)
    : lobbyClient_(std::move(lobbyClient)) {
    AddAccountHandlers();
    AddProgressionHandlers();
    AddSocialHandlers();
    AddNoticeHandlers();
    On<FromLobby::LobbyPingResponse>([this](const auto& answer) {
        constexpr float sampleWeight = 0.2f;
        const double seconds = std::remainder(Engine::Time::GameTime() - answer->ClientTimeSec, pingTurn);
        // The answer is read in a fixed step, whose time can lie before that of the frame that asked.
        const float sample = std::max(seconds, 0.0) * 1000;
        ping_ = (ping_ + sample * sampleWeight) / (1 + sampleWeight);
        Data().LobbyPingResponse.Set(answer);
    });
    On<FromLobby::BuyOfferResult>([this](const auto& result) {
        isPurchasePending_ = false;
        // It has heard the result by then, also when another pop-up has replaced it.
        const auto waiting = std::exchange(purchasePopUp_, nullptr);
        Data().BuyOfferResult.Set(result);
        // The balances came while the purchase was pending, and buy buttons were asked only then.
        const UI::IScreenSwitcher* screens = ClientContext::Current().ScreenSwitcher;
        if (const auto screen = screens ? screens->CurrentScreen() : nullptr) screen->NotifyViewModelChanged();
    });

    lobbyClient_->EventActions.SetAction<Net::MessageReceivedEventArgs>(
        [this](const Net::MessageReceivedEventArgs& event) {
            // The message was decoded for this client alone, so the data context may change it.
            OnLobbyMessageReceived(
                std::static_pointer_cast<FromLobby::BaseMessage>(std::const_pointer_cast<Net::Message>(event.Message)));
        });
}

LobbyConnection::~LobbyConnection() { lobbyClient_->EventActions.SetAction<Net::MessageReceivedEventArgs>(nullptr); }

void LobbyConnection::Send(std::shared_ptr<const ToLobby::BaseMessage> message) {
    ++sentMessages_[Net::TypeOf(*message)];
    lobbyClient_->Send(std::move(message));
}

void LobbyConnection::SendPing() {
    ToLobby::LobbyPing ping;
    ping.ClientTimeSec = std::fmod(Engine::Time::GameTime(), pingTurn);
    Send(std::move(ping));
}

void LobbyConnection::OnLobbyMessageReceived(const std::shared_ptr<FromLobby::BaseMessage>& message) {
    Dispatch(message);
    ClientContext& context = ClientContext::Current();
    // Handled once more after the match, the answer to a ping would seem to have taken as long.
    const bool isTimed = dynamic_cast<const FromLobby::LobbyPingResponse*>(message.get());
    if (context.IsInRunningMatch && !isTimed) context.DelayedLobbyMessages.push_back(message);
}

void LobbyConnection::Dispatch(const std::shared_ptr<FromLobby::BaseMessage>& message) {
    const Net::MessageType type = Net::TypeOf(*message);
    ++receivedMessages_[type];
    const auto handler = handlers_.find(type);
    if (handler == handlers_.end() || (inMatchMode_ && handler->second.When == Modes::Lobby)) return;

    const Engine::LogContext logContext(Net::ShortName(type));
    try {
        handler->second.Handle(message);
    } catch (const std::exception& failure) {
        lobbyLog.Error("error while processing lobby agent message", failure);
        throw;
    }
}

void LobbyConnection::ProcessPendingMessages() {
    if (lobbyClient_->ConnectionState() != Net::ClientConnectionState::Connected) return;
    for (const auto& message : std::exchange(ClientContext::Current().DelayedLobbyMessages, {})) {
        try {
            Dispatch(message);
        } catch (const std::exception&) {
            // It has been logged, and the messages behind it must not be lost with it.
        }
    }
}

template <class Request>
void LobbyConnection::Purchase(Request request, std::shared_ptr<UI::IScreenViewModel> successForwardScreen) {
    if (std::exchange(isPurchasePending_, true)) return;  // a second tap would pay once more
    const auto popUps = ClientContext::Current().PopUpManager;
    const auto& newPopUp = LobbyShell::Current().WaitForPurchasePopUp;
    if (popUps && newPopUp) {
        purchasePopUp_ = newPopUp(std::move(successForwardScreen));
        popUps->ShowPopUp(purchasePopUp_);
    }
    Send(std::move(request));
}

void LobbyConnection::PurchaseTankOffer(const Offer& offer,
                                        std::shared_ptr<UI::IScreenViewModel> successForwardScreen) {
    Purchase(RequestFor<ToLobby::UserBuyTank>(offer), std::move(successForwardScreen));
}
void LobbyConnection::PurchaseTankDesignOffer(const Offer& offer) {
    Purchase(RequestFor<ToLobby::UserBuyTankDesign>(offer));
}
void LobbyConnection::PurchaseDroneModelOffer(const Offer& offer) {
    Purchase(RequestFor<ToLobby::UserBuyDrone>(offer));
}
void LobbyConnection::PurchaseSupplyOffer(const Offer& offer) { Purchase(RequestFor<ToLobby::UserBuySupply>(offer)); }
void LobbyConnection::PurchaseComponentOffer(const Offer& offer) {
    Purchase(RequestFor<ToLobby::UserBuyComponent>(offer));
}
void LobbyConnection::PurchaseModuleOffer(const Offer& offer) { Purchase(RequestFor<ToLobby::UserBuyModule>(offer)); }
void LobbyConnection::PurchasePremiumOffer(const Offer& offer) { Purchase(RequestFor<ToLobby::UserBuyPremium>(offer)); }
void LobbyConnection::PurchaseBattlePointsOffer(const Offer& offer) {
    Purchase(RequestFor<ToLobby::UserBuyBattlePoints>(offer));
}

void LobbyConnection::PurchaseDroneSlot(int64_t offerId, int32_t expectedPriceBattlePoints, const std::string& tankId) {
    ToLobby::UserBuyAdditionalDroneSlot request;
    request.OfferId = offerId;
    request.TankId = tankId;
    request.ExpectedPriceBattlePoints = expectedPriceBattlePoints;
    Purchase(std::move(request));
}

void LobbyConnection::AcquirePushNotificationId() {
    const auto onPushIdLoaded = [weak = weak_from_this()](const Engine::PhoneServices::PushId& id) {
        if (!id.Succeeded) return lobbyLog.Error("Failed to acquire PushNotificationId. " + id.Text);
        lobbyLog.Debug("PushNotificationId successfully acquired.");
        const auto lobby = weak.lock();
        if (!lobby) return;
        const Engine::RuntimePlatform platform = Engine::Device::Current().Platform;
        if (platform == Engine::RuntimePlatform::Android)
            lobby->Send(RegistrationOf<ToLobby::GCMPushDeviceId>(id.DeviceId));
        if (platform == Engine::RuntimePlatform::IOS)
            lobby->Send(RegistrationOf<ToLobby::APNSPushDeviceId>(id.DeviceId));
    };
    lobbyLog.Debug("Acquiring PushNotificationId...");
    try {
        Engine::PhoneServices::Current().RequestPushId(onPushIdLoaded);
    } catch (const std::exception& failure) {
        lobbyLog.Error("Failed to acquire push notification device id.", failure);
    }
}

}  // namespace Vornholt::Game::Client
