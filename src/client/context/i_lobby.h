#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>

#include "client/context/lobby_messages.h"
#include "engine/core/event.h"

namespace Vornholt::UI {
class IScreenViewModel;
}

namespace Vornholt::Game::Client {

/// Carries the very message that the data context holds, so a listener may keep it.
template <class Message>
using LobbyEvent = Engine::Event<const std::shared_ptr<Message>&>;

/// The client's road to the lobby agent: requests go out through `Send`, answers are stored in the data context and
/// then raised here. Main thread only.
///
///     answered_ = lobby.UserProfile.Subscribe([this](const auto& profile) { Show(*profile); });
///     lobby.Send(ToLobby::RequestRewardStatus());
struct ILobby {
    virtual ~ILobby() = default;

    LobbyEvent<FromLobby::PurchasePostBattleBoostResponse> PurchasePostBattleBoostResponse;
    LobbyEvent<FromLobby::AccountCreationResponse> AccountCreationResponse;
    LobbyEvent<FromLobby::UpgradeAccountResponse> UpgradeAccountResponse;
    LobbyEvent<FromLobby::ChangeUsernameResponse> ChangeUsernameResponse;
    /// Does not come: the connection refuses this answer of the older login.
    LobbyEvent<FromLobby::LoginResponse> LoginResponse;
    LobbyEvent<FromLobby::PreLoginChecksResponse> PreCheckResponse;
    LobbyEvent<FromLobby::MatchMakeResponse> MatchMakeResponse;
    LobbyEvent<FromLobby::BuyOfferResult> BuyOfferResult;
    LobbyEvent<FromLobby::MatchFinished> MatchFinished;
    LobbyEvent<FromLobby::ReportNameViolationResponse> ReportNameViolationResponse;
    LobbyEvent<FromLobby::LobbyPingResponse> LobbyPingResponse;
    LobbyEvent<FromLobby::LeaderboardData> LeaderboardData;
    LobbyEvent<FromLobby::RewardStatus> RewardStatus;
    LobbyEvent<FromLobby::ProfileLevel> ProfileLevel;
    LobbyEvent<FromLobby::ChatMessage> ChatMessage;
    LobbyEvent<FromLobby::UserProfile> UserProfile;
    LobbyEvent<FromLobby::UserPremiumData> UserPremiumData;
    /// Twice for each message: before and after the chosen designs were checked against it.
    LobbyEvent<FromLobby::UserAcquisitionClientData> UserAcquisitionClientData;
    LobbyEvent<FromLobby::FreeTankRoster> FreeTankRoster;
    LobbyEvent<FromLobby::ReconnectMatchData> ReconnectMatchData;
    LobbyEvent<FromLobby::UserTanks> UserTanks;
    LobbyEvent<FromLobby::ProfileLevelUp> ProfileLevelUp;
    LobbyEvent<FromLobby::RequestLoginResponse> RequestLoginResponse;
    LobbyEvent<FromLobby::RequestLinkResponse> RequestLinkResponse;
    LobbyEvent<FromLobby::RequestOverrideAccountResponse> RequestOverrideAccountResponse;
    LobbyEvent<FromLobby::AccountInformation> AccountInformation;
    LobbyEvent<FromLobby::GlobalServerData> GlobalServerData;
    LobbyEvent<FromLobby::ActiveMatchData> ActiveMatchData;
    LobbyEvent<FromLobby::RegionData> RegionData;
    LobbyEvent<FromLobby::ServiceToResolveSuspension> ServiceToResolveSuspension;
    LobbyEvent<FromLobby::ShopData> ShopData;
    LobbyEvent<FromLobby::UserConfigs> UserConfigs;
    LobbyEvent<FromLobby::UserCurrency> UserCurrency;
    LobbyEvent<FromLobby::ProfileRewards> ProfileRewardReceived;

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

    // Each purchase shows a waiting pop-up until `BuyOfferResult` comes.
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

    /// The smoothed round trip of `LobbyPing`, in milliseconds.
    virtual float Ping() const = 0;
    bool MaintenanceModeOn = false;
};

}  // namespace Vornholt::Game::Client
