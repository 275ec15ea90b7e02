#pragma once

#include "net/common/account.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/login.h"

namespace Vornholt::Common {

/// What the player needs to know to choose between two accounts.
struct LinkRequestAccountInformation {
    int64_t AccountId = 0;
    Common::AuthenticationMethod AuthenticationMethod{};
    std::optional<std::string> Username;
    int32_t Rank = 0;
    /// Counts from 0.
    int32_t ProfileLevel = 0;
    std::optional<std::string> CountryCode;
    Net::DateTimeOffset LastLoginDate;
    Net::DateTimeOffset AccountCreationDate;
    int32_t PlayedMatchAmount = 0;
    int32_t BattlePoints = 0;
    int32_t BraskPoints = 0;
    /// What is left of it.
    int32_t PremiumAmountInSeconds = 0;
    bool HasBoughtBraskPoints = false;

    static void Fields(auto&& f) {
        f(1, "AccountId", &LinkRequestAccountInformation::AccountId);
        f(2, "AuthenticationMethod", &LinkRequestAccountInformation::AuthenticationMethod);
        f(3, "Username", &LinkRequestAccountInformation::Username);
        f(4, "Rank", &LinkRequestAccountInformation::Rank);
        f(5, "ProfileLevel", &LinkRequestAccountInformation::ProfileLevel);
        f(6, "CountryCode", &LinkRequestAccountInformation::CountryCode);
        f(7, "LastLoginDate", &LinkRequestAccountInformation::LastLoginDate);
        f(8, "AccountCreationDate", &LinkRequestAccountInformation::AccountCreationDate);
        f(9, "PlayedMatchAmount", &LinkRequestAccountInformation::PlayedMatchAmount);
        f(10, "BattlePoints", &LinkRequestAccountInformation::BattlePoints);
        f(11, "BraskPoints", &LinkRequestAccountInformation::BraskPoints);
        f(12, "PremiumAmountInSeconds", &LinkRequestAccountInformation::PremiumAmountInSeconds);
        f(13, "HasBoughtBraskPoints", &LinkRequestAccountInformation::HasBoughtBraskPoints);
    }
};

}  // namespace Vornholt::Common

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

/// Adds a sign-in method to the account of this connection. The same data as in RequestLogin, under other numbers.
struct RequestLink : BaseMessage {
    Common::AuthenticationMethod AuthenticationMethod{};
    Text HalvorikOfficeUser;
    Text OAuthToken;
    std::optional<GameClientToLobbyAgent::GameCenterLoginData> GameCenterLoginData;

    static void Fields(auto&& f) {
        f(1, "AuthenticationMethod", &RequestLink::AuthenticationMethod);
        f(2, "HalvorikOfficeUser", &RequestLink::HalvorikOfficeUser);
        f(3, "OAuthToken", &RequestLink::OAuthToken);
        f(4, "GameCenterLoginData", &RequestLink::GameCenterLoginData);
    }
};

/// Moves a sign-in method away from the account that owns it now.
struct RequestOverrideAccount : BaseMessage {
    int64_t AccountIdToOverride = 0;
    Common::AuthenticationMethod AuthenticationMethodToOverride{};
    int64_t AccountIdToKeep = 0;

    static void Fields(auto&& f) {
        f(1, "AccountIdToOverride", &RequestOverrideAccount::AccountIdToOverride);
        f(2, "AuthenticationMethodToOverride", &RequestOverrideAccount::AuthenticationMethodToOverride);
        f(3, "AccountIdToKeep", &RequestOverrideAccount::AccountIdToKeep);
    }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct RequestLinkResponse : BaseMessage {
    Common::LinkRequestResult Result{};
    /// The account that the sign-in method belongs to now.
    std::optional<Common::LinkRequestAccountInformation> OverridingAccountInformation;
    /// The account that asked.
    std::optional<Common::LinkRequestAccountInformation> RequesterAccountInformation;

    static void Fields(auto&& f) {
        f(1, "Result", &RequestLinkResponse::Result);
        f(2, "OverridingAccountInformation", &RequestLinkResponse::OverridingAccountInformation);
        f(3, "RequesterAccountInformation", &RequestLinkResponse::RequesterAccountInformation);
    }
};

struct RequestOverrideAccountResponse : BaseMessage {
    Common::OverrideAccountRequestResult Result{};

    static void Fields(auto&& f) { f(1, "Result", &RequestOverrideAccountResponse::Result); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
