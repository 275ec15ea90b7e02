#pragma once

#include "dev/devlobby/sessions.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/login.h"

namespace Vornholt::Dev {

struct Account;
class AccountStore;
struct Catalogue;
class MatchMaker;

/// Answers the clients. A client changes nothing when it hears of a success, so changed data goes out first and the
/// answer last; and it waits for most answers for ever, so a refusal is answered too.
class LobbyAgent {
public:
    LobbyAgent(const DevLobbySettings& settings, const Catalogue& catalogue, AccountStore& accounts, Sessions& sessions,
               MatchMaker& matches);

private:
    using Actions = Net::ActionSwitch<Net::Message, Session>;

    /// For a request of a client that has logged in. If the handler fails, the client gets the refusal.
    template <class TRequest>
    void On(std::function<void(Session&, const TRequest&)> handler, std::shared_ptr<const Net::Message> refusal = {});
    /// For a request that changes nothing: the answer is made from the account.
    template <class TRequest>
    void Tell(auto answerOf);

    void HandleConnection();
    void HandleSessionRequests();
    void HandleAccountChanges();
    void HandleMatches();
    void Dispatch(Session& session, const Net::Message& message);

    ToClient::RequestLoginResponse LogIn(Session& session, const FromClient::RequestLogin& request);
    Account& CreateAccount(std::string_view token);
    ToClient::ChangeUsernameResponse Rename(Account& account, const std::string& name);
    void Claim(Session& session, int64_t rewardId);
    Account& EditAccount(const Session& session);

    const DevLobbySettings& settings_;
    const Catalogue& catalogue_;
    AccountStore& accounts_;
    Sessions& sessions_;
    MatchMaker& matches_;

    /// The first are open to everybody; what they do not know goes to the second, after the login.
    Actions publicActions_, accountActions_;
    std::unordered_map<Net::MessageType, std::shared_ptr<const Net::Message>> refusals_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Dev
