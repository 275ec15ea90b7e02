#pragma once

#include "net/common/account.h"
#include "protocol/lobby/base_message.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct ChangeCountryCode : BaseMessage {
    Text CountryCode;
    /// Take the country from the client's address instead.
    bool ResolveFromIp = false;

    static void Fields(auto&& f) {
        f(1, Member<&ChangeCountryCode::CountryCode>);
        f(2, Member<&ChangeCountryCode::ResolveFromIp>);
    }
};

struct ChangeUsername : BaseMessage {
    /// Without the suffix of the full name.
    Text NewUsername;

    ChangeUsername() = default;
    explicit ChangeUsername(Text newUsername) : NewUsername(std::move(newUsername)) {}

    static void Fields(auto&& f) { f(1, Member<&ChangeUsername::NewUsername>); }
};

struct RequestForumToken : EmptyMessage {};

struct RequestServiceToResolveSuspension : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

ENUM(ChangeUsernameResult, int32_t, FAILURE, SUCCESS, RESTRICTED);

struct ChangeUsernameResponse : BaseMessage {
    /// Full user names, "name.suffix".
    Text OldUsername;
    Text NewUsername;
    ChangeUsernameResult changeUsernameResult{};
    std::vector<Common::ValidationError> validationErrors;

    static void Fields(auto&& f) {
        f(1, Member<&ChangeUsernameResponse::OldUsername>);
        f(2, Member<&ChangeUsernameResponse::NewUsername>);
        f(3, Member<&ChangeUsernameResponse::changeUsernameResult>);
        f(4, Member<&ChangeUsernameResponse::validationErrors>);
    }
};

struct RequestForumTokenResponse : BaseMessage {
    CLASS_ENUM(ResultType, int32_t, Success, CanNotPost, InternalError);

    ResultType Result{};
    /// Address of the forum for this player. Check it before opening it.
    Text RedirectUrl;

    static void Fields(auto&& f) {
        f(1, Member<&RequestForumTokenResponse::Result>);
        f(2, Member<&RequestForumTokenResponse::RedirectUrl>);
    }
};

struct ServiceToResolveSuspension : BaseMessage {
    bool AccountIsSuspended = false;
    /// The service through which the suspension can be resolved.
    std::optional<int64_t> ServiceId;

    static void Fields(auto&& f) {
        f(1, Member<&ServiceToResolveSuspension::AccountIsSuspended>);
        f(2, Member<&ServiceToResolveSuspension::ServiceId>);
    }
};

/// An action failed because of this restriction.
struct UserRestrictionFailure : BaseMessage {
    Common::AccountRestriction FailedRestriction{};

    static void Fields(auto&& f) { f(1, Member<&UserRestrictionFailure::FailedRestriction>); }
};

struct NotifyRestriction : BaseMessage {
    Common::AccountRestriction Restriction{};

    static void Fields(auto&& f) { f(1, Member<&NotifyRestriction::Restriction>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
