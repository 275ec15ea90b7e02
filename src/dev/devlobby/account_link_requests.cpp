// Signing in to one account in several ways.

#include <algorithm>

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/settings.h"
#include "net/common/util.h"
#include "protocol/lobby/account_link.h"

namespace Vornholt::Dev {

namespace {

using Common::AuthenticationMethod;
using Common::LinkRequestResult;
using Common::OverrideAccountRequestResult;

/// For the player who has to choose between two accounts.
Common::LinkRequestAccountInformation SummaryOf(const Account& account, AuthenticationMethod method) {
    // Premium is told as the seconds that are left, not as a moment: an end in the past gives 0,
    // and one too far away gives INT32_MAX.
    return {.AccountId = account.Id,
            .AuthenticationMethod = method,
            .Username = account.FullName(),
            .ProfileLevel = account.Profile.Level,
            .CountryCode = account.Country,
            .LastLoginDate = {Common::Util::UnixTimestampToDateTime(account.LastLogin)},
            .AccountCreationDate = {Common::Util::UnixTimestampToDateTime(account.CreatedAt)},
            .PlayedMatchAmount = account.TotalMatches,
            .BattlePoints = account.BattlePoints,
            .BraskPoints = account.BraskPoints,
            .PremiumAmountInSeconds = int32_t(std::clamp<int64_t>(account.PremiumEnd - UnixNow(), 0, INT32_MAX))};
}

// An account has at most one identity for each method, so a second Google name replaces the first.
// The old one must go before the new one is added, or both would be erased.
void SetIdentity(Account& account, const Identity& identity) {
    std::erase_if(account.Identities, [&](const Identity& old) { return old.Method == identity.Method; });
    account.Identities.push_back(identity);
}

ToClient::RequestLinkResponse Link(LobbyAgent& agent, Session& session, const FromClient::RequestLink& request) {
    const auto identity = IdentityOf(request.AuthenticationMethod, request.OAuthToken, agent.Settings);
    // A token that names nobody is refused before the account is opened for editing.
    if (!identity) return With(&ToClient::RequestLinkResponse::Result, LinkRequestResult::InvalidAuthToken);
    Account& account = agent.Edit(session);
    const Account* owner = agent.Accounts.FindByIdentity(*identity);
    // The addresses are compared, not the contents. An identity that nobody has, or that this very
    // account has already, is simply set, so linking the same one twice does no harm.
    if (!owner || owner == &account) {
        SetIdentity(account, *identity);
        return {};
    }
    // The identity stays with its owner for now. The session remembers whose it is and by which
    // method, and Override moves nothing without this note.
    session.Conflict = {owner->Id, identity->Method};
    auto response = With(&ToClient::RequestLinkResponse::Result, LinkRequestResult::AuthMethodAlreadyInUse);
    response.OverridingAccountInformation = SummaryOf(*owner, identity->Method);
    response.RequesterAccountInformation = SummaryOf(account, identity->Method);
    return response;
}

/// Moves only what this connection was told to be in conflict.
OverrideAccountRequestResult Override(LobbyAgent& agent, Session& session,
                                      const FromClient::RequestOverrideAccount& request) {
    const Session::LinkConflict asked{request.AccountIdToOverride, request.AuthenticationMethodToOverride};
    // The note is taken out before it is checked, so it serves for one attempt. After a refusal
    // the client has to send RequestLink again.
    const auto conflict = std::exchange(session.Conflict, std::nullopt);
    // An empty note differs from whatever was asked and is refused too. The account to keep must
    // be the session's own, and the other one may have been removed since the conflict was noted.
    if (conflict != asked || request.AccountIdToKeep != session.AccountId ||
        !agent.Accounts.All().contains(asked.AccountId))
        return OverrideAccountRequestResult::AccountAuthMethodToOverrideNotFound;
    std::vector<Identity>& theirs = agent.Accounts.Edit(asked.AccountId).Identities;
    const auto identity = std::ranges::find(theirs, asked.Method, &Identity::Method);
    // The other account may have lost this identity between the two requests.
    if (identity == theirs.end()) return OverrideAccountRequestResult::AccountAuthMethodToOverrideNotFound;
    // The identity is copied before it is erased, since the erasure ends the iterator. Nothing
    // else moves: the other account keeps its tanks, points and name.
    SetIdentity(agent.Edit(session), *identity);
    theirs.erase(identity);
    return OverrideAccountRequestResult::Success;
}

}  // namespace

std::optional<Identity> IdentityOf(AuthenticationMethod method, const std::optional<std::string>& token,
                                   const DevLobbySettings& settings) {
    constexpr std::string_view beginning = "dev:";
    const bool isProvider = method == AuthenticationMethod::Google || method == AuthenticationMethod::Facebook;
    // The token must be present before its text is looked at, and something must follow the
    // beginning: "dev:tester" gives the name "tester", while "dev:" alone gives no identity.
    if (!settings.DevSignIn || !isProvider || !token || !token->starts_with(beginning) ||
        token->size() == beginning.size())
        return {};
    return Identity{method, token->substr(beginning.size())};
}

// The handlers keep a reference to the agent, so it has to outlive them.
void AnswerAccountLinkRequests(LobbyAgent& agent) {
    agent.On<FromClient::RequestLink>(
        [&agent](Session& session, const auto& request) { agent.Clients.Send(session, Link(agent, session, request)); },
        Share(With(&ToClient::RequestLinkResponse::Result, LinkRequestResult::InternalError)));
    using Response = ToClient::RequestOverrideAccountResponse;
    agent.On<FromClient::RequestOverrideAccount>(
        [&agent](Session& session, const auto& request) {
            agent.Clients.Send(session, With(&Response::Result, Override(agent, session, request)));
        },
        Share(With(&Response::Result, OverrideAccountRequestResult::AccountAuthMethodToOverrideNotFound)));
}

}  // namespace Vornholt::Dev
