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
        f(1, Member<&LinkRequestAccountInformation::AccountId>);
        f(2, Member<&LinkRequestAccountInformation::AuthenticationMethod>);
        f(3, Member<&LinkRequestAccountInformation::Username>);
        f(4, Member<&LinkRequestAccountInformation::Rank>);
        f(5, Member<&LinkRequestAccountInformation::ProfileLevel>);
        f(6, Member<&LinkRequestAccountInformation::CountryCode>);
        f(7, Member<&LinkRequestAccountInformation::LastLoginDate>);
        f(8, Member<&LinkRequestAccountInformation::AccountCreationDate>);
        f(9, Member<&LinkRequestAccountInformation::PlayedMatchAmount>);
        f(10, Member<&LinkRequestAccountInformation::BattlePoints>);
        f(11, Member<&LinkRequestAccountInformation::BraskPoints>);
        f(12, Member<&LinkRequestAccountInformation::PremiumAmountInSeconds>);
        f(13, Member<&LinkRequestAccountInformation::HasBoughtBraskPoints>);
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
        f(1, Member<&RequestLink::AuthenticationMethod>);
        f(2, Member<&RequestLink::HalvorikOfficeUser>);
        f(3, Member<&RequestLink::OAuthToken>);
        f(4, Member<&RequestLink::GameCenterLoginData>);
    }
};

/// Moves a sign-in method away from the account that owns it now.
struct RequestOverrideAccount : BaseMessage {
    int64_t AccountIdToOverride = 0;
    Common::AuthenticationMethod AuthenticationMethodToOverride{};
    int64_t AccountIdToKeep = 0;

    static void Fields(auto&& f) {
        f(1, Member<&RequestOverrideAccount::AccountIdToOverride>);
        f(2, Member<&RequestOverrideAccount::AuthenticationMethodToOverride>);
        f(3, Member<&RequestOverrideAccount::AccountIdToKeep>);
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
        f(1, Member<&RequestLinkResponse::Result>);
        f(2, Member<&RequestLinkResponse::OverridingAccountInformation>);
        f(3, Member<&RequestLinkResponse::RequesterAccountInformation>);
    }
};

struct RequestOverrideAccountResponse : BaseMessage {
    Common::OverrideAccountRequestResult Result{};

    static void Fields(auto&& f) { f(1, Member<&RequestOverrideAccountResponse::Result>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
