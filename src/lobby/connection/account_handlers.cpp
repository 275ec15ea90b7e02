// What the lobby says of the login, the account and its garage.
#include <stdexcept>

#include "client/context/analytics.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/user_tank.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "lobby/connection/lobby_connection.h"
#include "lobby/session/change_username.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_link.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/missions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

namespace {

FromLobby::AccountInformation& Account() { return Engine::Require(Data().AccountInformation); }

/// The handler of an answer that a screen finds in the data context.
template <class Message>
auto StoreAndNotify(std::shared_ptr<Message> LobbyData::*slot, Engine::Event<> DataContext::*changed) {
    return [=](const std::shared_ptr<Message>& answer) {
        Data().*slot = answer;
        (Data().*changed).Raise();
    };
}

void Rename(const FromLobby::ChangeUsernameResponse& response) {
    if (!response.NewUsername) return;
    SetUsername(Account(), *response.NewUsername);
    Data().UsernameChanged.Raise();
    Data().HandleUserRename(response.OldUsername.value_or(""), *response.NewUsername);
}

void ForgetDesignsThatAreNotOwned(const UserAcquisitions& owned) {
    std::vector<TankDesign> chosen = CachedPrefs::Lobby::SelectedTankDesignIds();
    const auto isLocked = [&](const TankDesign& choice) {
        return std::ranges::none_of(owned.TankDesigns, [&](const FromLobby::TankDesignData& design) {
            return design.TankDesignId == choice.SkinId && design.IsUnlocked;
        });
    };
    if (std::erase_if(chosen, isLocked) > 0) CachedPrefs::Lobby::SelectedTankDesignIds.Set(std::move(chosen));
}

std::string_view AuthorizationNetworkOf(Common::AuthenticationProviderType provider) {
    using enum Common::AuthenticationProviderType;
    return provider == GameCenter || provider == Google ? Engine::NameOf(provider) : "Internal";
}

}  // namespace

void LobbyConnection::AddAccountHandlers() {
    // Login and session. The launcher stores these answers.
    Relay(PreCheckResponse);
    Relay(AccountInformation);
    Relay(GlobalServerData);
    Relay(RegionData);
    Relay(ServiceToResolveSuspension);
    On<FromLobby::RequestLoginResponse>([this](const auto& response) {
        if (response->Result == Common::LoginRequestResult::Success) {
            Data().BeginSession(response->AccountId);
            ClientContext::Current().LoginTime = Engine::Clock::UtcNow();
        }
        RequestLoginResponse.Raise(response);
    });
    On<FromLobby::LoginResponse>(
        [](const auto&) { throw std::logic_error("Never will we get this LoginResponse message again!!!"); });

    // The account
    Relay(RequestLinkResponse);
    Relay(RequestOverrideAccountResponse);
    Relay(UserProfile);
    On<FromLobby::AccountCreationResponse>([this](const auto& response) {
        if (response->accountCreationResult == FromLobby::AccountCreationResult::SUCCESS)
            AnalyticsEvent::UserSignup(AuthorizationNetworkOf(response->AuthenticationProvider),
                                       response->Username.value_or(""));
        Data().AccountCreationResponse = response;
        AccountCreationResponse.Raise(response);
    });
    On<FromLobby::UpgradeAccountResponse>([this](const auto& response) {
        if (response->upgradeAccountResult == FromLobby::UpgradeAccountResult::SUCCESS)
            AnalyticsEventExtensions::UpgradeAccount(response->Username.value_or(""),
                                                     Engine::NameOf(response->authenticationProvider));
        UpgradeAccountResponse.Raise(response);
    });
    On<FromLobby::ChangeUsernameResponse>([this](const auto& response) {
        if (response->changeUsernameResult == FromLobby::ChangeUsernameResult::SUCCESS) Rename(*response);
        ChangeUsernameResponse.Raise(response);
    });

    // What it owns
    On<FromLobby::UserCurrency>([this](const auto& balances) {
        Engine::Require(Account().UserCurrency) = *balances;
        UserCurrency.Raise(balances);
    });
    On<FromLobby::UserPremiumData>([this](const auto& premium) {
        Account().PremiumExpirationDate = premium->PremiumExpirationDate;
        UserPremiumData.Raise(premium);
    });
    On<FromLobby::UserAcquisitionClientData>([this](const auto& owned) {
        Data().UserAcquisitionClientData = owned;
        if (const auto& account = Data().AccountInformation; account && account->UserCurrency) {
            account->UserCurrency->BattlePoints = owned->BattlePoints;
            account->UserCurrency->BraskPoints = owned->BraskPoints;
        }
        UserAcquisitionClientData.Raise(owned);
        ForgetDesignsThatAreNotOwned(*owned);
        CachedPrefs::Save();
        UserAcquisitionClientData.Raise(owned);
    });
    On<FromLobby::ShopData>([this](const auto& shop) {
        Engine::Require(Data().GlobalServerData).ShopData = shop;
        ShopData.Raise(shop);
    });
    On<FromLobby::FreeTankRoster>([this](const auto& roster) {
        Data().FreeTankRoster = roster;
        FreeTankRoster.Raise(roster);
    });

    // The garage
    On<FromLobby::UserConfigs>([this](const auto& configs) {
        if (Data().AccountInformation) Account().UserConfigs = configs;
        UserConfigs.Raise(configs);
    });
    On<FromLobby::UserDrones>([](const auto& drones) {
        if (Data().AccountInformation) Account().UserDrones = drones;
        TankNotifications::UpdateUserDronesChangedNotifications();
        Data().UserDronesChanged.Raise();
    });
    On<FromLobby::AbilityPointsConfig>([](const auto&) { TankNotifications::UpdateUserDronesChangedNotifications(); });
    On<FromLobby::UserRecommendations>([](const auto& recommendations) {
        Data().UserRecommendations = recommendations;
        Data().UserRecommendationsReceived = true;
        Data().UserRecommendationsChanged.Raise();
    });
#define ANSWER(Name) On<FromLobby::Name>(StoreAndNotify(&LobbyData::Name, &DataContext::Name##Changed))
    ANSWER(RemoveComponentResponse);
    ANSWER(UpgradeComponentResponse);
    ANSWER(InstallModuleResponse);
    ANSWER(RemoveModuleResponse);
    ANSWER(RequestTankSkillLevelUpResponse);
    ANSWER(TutorialGiftResponse);
#undef ANSWER
}

}  // namespace Vornholt::Game::Client
