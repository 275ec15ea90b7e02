#pragma once

#include "dev/devlobby/community.h"
#include "dev/devlobby/sessions.h"

namespace Vornholt::Dev {

struct Account;
class AccountStore;
struct Catalogue;
struct Identity;
class MatchMaker;

/// Answers the clients. A client changes nothing when it hears of a success, so changed data goes out first and the
/// answer last; and it waits for most answers for ever, so a refusal is answered too.
///
/// The handlers stand in a source file for each subject, which adds them through the functions below this class.
class LobbyAgent {
public:
    LobbyAgent(const DevLobbySettings& settings, const Catalogue& records, AccountStore& accounts, Sessions& clients,
               MatchMaker& matches);
    LobbyAgent(const LobbyAgent&) = delete;

    const DevLobbySettings& Settings;
    const Catalogue& Records;
    AccountStore& Accounts;
    Sessions& Clients;
    MatchMaker& Matches;
    Community People;

    /// For a request of a client that has logged in. If the handler fails, the client gets the refusal.
    template <class TRequest>
    void On(std::function<void(Session&, const TRequest&)> handler, std::shared_ptr<const Net::Message> refusal = {}) {
        accountActions_.SetAction<TRequest>(std::move(handler));
        if (refusal) refusals_[Net::TypeOf<TRequest>()] = std::move(refusal);
    }
    /// Answers a request that needs no login.
    template <class TRequest>
    void OnStranger(std::function<void(Session&, const TRequest&)> handler,
                    std::shared_ptr<const Net::Message> refusal = {}) {
        publicActions_.SetAction<TRequest>(std::move(handler));
        if (refusal) refusals_[Net::TypeOf<TRequest>()] = std::move(refusal);
    }
    /// For a request that changes nothing: the answer is made from the account.
    template <class TRequest>
    void Tell(auto answerOf) {
        On<TRequest>([this, answerOf](Session& session, const TRequest&) {
            Clients.Send(session, answerOf(AccountOf(session)));
        });
    }

    /// Whether the tank is the account's own, or free at present.
    bool MayDrive(const Account& account, std::string_view tankId) const;

    /// Tells everybody what changes with the time.
    void Step();

    // The account of a session that has logged in.
    const Account& AccountOf(const Session& session) const;
    Account& Edit(const Session& session);

private:
    using Actions = Net::ActionSwitch<Net::Message, Session>;

    void Dispatch(Session& session, const Net::Message& message);

    /// The first are open to everybody; what they do not know goes to the second, after the login.
    Actions publicActions_, accountActions_;
    std::unordered_map<Net::MessageType, std::shared_ptr<const Net::Message>> refusals_;
    std::vector<Engine::Subscription> subscriptions_;
    std::vector<std::string> freeTanks_;
};

// Each adds the handlers of its subject: connection_requests.cpp and so on.
void AnswerConnectionRequests(LobbyAgent& agent);
void AnswerSessionRequests(LobbyAgent& agent);
void AnswerMatchRequests(LobbyAgent& agent);
void AnswerRewardRequests(LobbyAgent& agent);
void AnswerShopRequests(LobbyAgent& agent);
void AnswerGarageRequests(LobbyAgent& agent);
void AnswerSocialRequests(LobbyAgent& agent);
void AnswerFriendRequests(LobbyAgent& agent);
void AnswerChatRequests(LobbyAgent& agent);
void AnswerGroupRequests(LobbyAgent& agent);
void AnswerLeaderboardRequests(LobbyAgent& agent);
void AnswerAccountLinkRequests(LobbyAgent& agent);
void AnswerDeveloperRequests(LobbyAgent& agent);

/// When the week of a free tank is over, its garage is closed to whoever does not own it. So the components that he has
/// built in go back to his stock.
void EmptyLockedTanks(LobbyAgent& agent);

/// Gives the rewards of a season that is over, and begins the next one.
void EndSeasonIfDue(LobbyAgent& agent);

/// All private lines of the player, for a client that has just started.
void SendPrivateLines(LobbyAgent& agent, Session& session);
/// What the player was sent counts as read when his client shows the lobby with it.
void NotePrivateLinesSeen(LobbyAgent& agent, int64_t accountId);

/// To an invitation into a group.
void AnswerGroupInvitation(LobbyAgent& agent, Session& session, const FromClient::InvitationAcceptDecline& answer);
void EndOldInvitations(LobbyAgent& agent);
/// For a player who has logged out.
void LeaveGroups(LobbyAgent& agent, int64_t accountId);

/// Whom a sign-in service's token stands for. None for a token that is not valid here.
std::optional<Identity> IdentityOf(Common::AuthenticationMethod method, const std::optional<std::string>& token,
                                   const DevLobbySettings& settings);

}  // namespace Vornholt::Dev
