// What the lobby says of the login, the account and its garage.
#include <stdexcept>

#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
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
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

namespace {

FromLobby::AccountInformation& Account() { return Engine::Require(Data().AccountInformation); }

void StoreAccount(const std::shared_ptr<FromLobby::AccountInformation>& account) {
    ClientContext& context = Context();
    DataContext& data = context.DataContext;
    // Unsaved settings belong to the account that is known so far: at the login of another one, that is none.
    CachedPrefs::LoadServerSettings(account->UserSettings.value_or(""));
    data.AccountInformation.Set(account);
    context.EnableFpsLimit = CachedPrefs::Game::EnableFpsLimit();
    // From now on these come by themselves.
    data.ProfileLevel.Set(std::move(account->ProfileLevel));
    data.UserCurrency.Set(std::move(account->UserCurrency));
    data.HandleUserTanks(std::move(account->UserTanks));
    data.UserDrones.Set(std::move(account->UserDrones));
    data.UserConfigs.Set(std::move(account->UserConfigs));

    if (account->ReturnedInWeekOne) LogAttributionTrackingEvent(AttributionTrackingEvents::ReturnedWeek1);
    if (const auto& finished = account->PendingFinishedMatch) {
        ToLobby::MatchFinishedAck acknowledgement;
        acknowledgement.AccountId = finished->AccountId;
        acknowledgement.MatchId = finished->MatchId;
        SendToLobby(std::move(acknowledgement));
    }
}

void Rename(const FromLobby::ChangeUsernameResponse& response) {
    if (!response.NewUsername) return;
    SetUsername(Account(), *response.NewUsername);
    Data().AccountInformation.Raise();
    Data().HandleUserRename(response.OldUsername.value_or(""), *response.NewUsername);
}

/// Whoever holds the record of the balances sees the new ones.
void StoreBalances(int32_t battlePoints, int32_t braskPoints) {
    auto& stored = Data().UserCurrency;
    const auto balances = stored ? stored.Latest() : std::make_shared<FromLobby::UserCurrency>();
    balances->BattlePoints = battlePoints;
    balances->BraskPoints = braskPoints;
    stored.Set(balances);
}

void ForgetDesignsThatAreNotOwned(const FromLobby::UserAcquisitionClientData& owned) {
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
    // Login and session
    Store(&LobbyData::PreLoginChecksResponse);
    Store(&LobbyData::RegionData);
    Store(&LobbyData::ServiceToResolveSuspension);
    On<FromLobby::RequestLoginResponse>([](const auto& response) {
        if (response->Result == Common::LoginRequestResult::Success) {
            Data().BeginSession(response->AccountId);
            Context().LoginTime = Engine::Clock::UtcNow();
        }
        Data().RequestLoginResponse.Set(response);
    });
    On<FromLobby::LoginResponse>(
        [](const auto&) { throw std::logic_error("Never will we get this LoginResponse message again!!!"); });
    On<FromLobby::GlobalServerData>([](const auto& rules) {
        Data().GlobalServerData.Set(rules);
        Data().ShopData.Set(std::move(rules->ShopData));
    });

    // The account
    On<FromLobby::AccountInformation>(StoreAccount);
    Store(&LobbyData::RequestLinkResponse);
    Store(&LobbyData::RequestOverrideAccountResponse);
    Store(&LobbyData::UserProfile);
    On<FromLobby::AccountCreationResponse>([](const auto& response) {
        if (response->accountCreationResult == FromLobby::AccountCreationResult::SUCCESS)
            AnalyticsEvent::UserSignup(AuthorizationNetworkOf(response->AuthenticationProvider),
                                       response->Username.value_or(""));
        Data().AccountCreationResponse.Set(response);
    });
    On<FromLobby::UpgradeAccountResponse>([](const auto& response) {
        if (response->upgradeAccountResult == FromLobby::UpgradeAccountResult::SUCCESS)
            AnalyticsEventExtensions::UpgradeAccount(response->Username.value_or(""),
                                                     Engine::NameOf(response->authenticationProvider));
        Data().UpgradeAccountResponse.Set(response);
    });
    On<FromLobby::ChangeUsernameResponse>([](const auto& response) {
        if (response->changeUsernameResult == FromLobby::ChangeUsernameResult::SUCCESS) Rename(*response);
        Data().ChangeUsernameResponse.Set(response);
    });

    // What it owns and can buy
    Store(&LobbyData::ShopData);
    Store(&LobbyData::FreeTankRoster);
    On<FromLobby::UserCurrency>(
        [](const auto& balances) { StoreBalances(balances->BattlePoints, balances->BraskPoints); });
    On<FromLobby::UserPremiumData>([](const auto& premium) {
        Account().PremiumExpirationDate = premium->PremiumExpirationDate;
        Data().UserPremiumData.Set(premium);
    });
    On<FromLobby::UserAcquisitionClientData>([](const auto& owned) {
        StoreBalances(owned->BattlePoints, owned->BraskPoints);
        Data().UserAcquisitionClientData.Set(owned);
        ForgetDesignsThatAreNotOwned(*owned);
        CachedPrefs::Save();
        Data().UserAcquisitionClientData.Raise();
    });

    // The garage
    On<FromLobby::UserTanks>([](const auto& tanks) { Data().HandleUserTanks(tanks); });
    Store(&LobbyData::UserDrones);
    Store(&LobbyData::UserConfigs);
    Store(&LobbyData::UserRecommendations);
    Store(&LobbyData::RequestTankSkillLevelUpResponse);
    Store(&LobbyData::RemoveComponentResponse);
    Store(&LobbyData::UpgradeComponentResponse);
    Store(&LobbyData::InstallModuleResponse);
    Store(&LobbyData::RemoveModuleResponse);
}

}  // namespace Vornholt::Game::Client
