#pragma once

#include <concepts>
#include <map>
#include <optional>
#include <vector>

#include "dev/devlobby/limits.h"
#include "dev/devlobby/protocols.h"
#include "net/common/account.h"
#include "net/link/generic_server.h"

namespace Vornholt::Dev {

struct DevLobbySettings;

/// Throws with the cause when the server could not open its port.
void ExpectListening(const Net::BaseServer& server);

/// One client's connection.
struct Session : std::enable_shared_from_this<Session> {
    /// None before the login.
    std::optional<int64_t> AccountId;
    std::string ClientAddress;
    /// On the steady clock; none before its first message.
    std::optional<double> LastHeard;
    double ConnectedAt = 0;
    /// How many messages have come since when.
    int32_t RecentMessages = 0;
    double CountedSince = 0;
    /// The client has all answers of its start, and can take what it has not asked for.
    bool IsReady = false;
    /// What waits for that.
    std::vector<std::shared_ptr<const Net::Message>> Withheld;

    /// What the client says of itself; for the log.
    std::string ClientVersion;

    /// A sign-in method that belongs to another account, as the client was told last.
    struct LinkConflict {
        int64_t AccountId = 0;
        Common::AuthenticationMethod Method{};

        bool operator==(const LinkConflict&) const = default;
    };
    std::optional<LinkConflict> Conflict;

    /// The guest's token of the account that was made for this connection: it gets no second one.
    std::optional<std::string> NewAccountToken;
};

/// The port of the clients, and who is connected to it.
class Sessions {
public:
    /// Throws when the port cannot be opened.
    explicit Sessions(const DevLobbySettings& settings);

    int32_t Port() const { return server_.LocalEndPoint().Port; }
    size_t Count() const { return sessions_.size(); }
    /// Raises the events, and closes connections that are silent.
    void Step();

    Engine::Event<Session&, const Net::Message&> OnMessage;
    /// With the id of an account that is no longer logged in.
    Engine::Event<int64_t> OnLoggedOut;

    /// Null when the account is not logged in.
    Session* Find(int64_t accountId) const;
    /// Whether its player has gone: a client that loses the link to its match logs out too, but only to begin anew. Who
    /// plays on since before this process began has not gone.
    bool HasLeft(int64_t accountId) const;
    /// The accounts whose clients can take what they have not asked for.
    std::vector<int64_t> Ready() const;
    /// Whether the client reads what it is sent. Else the lobby would have to keep it all.
    bool KeepsUp(int64_t accountId) const;
    /// To be asked before each line of the log that the client can cause. What one account or one address may write is
    /// limited, however often it connects.
    bool MayLog(const Session& session);
    /// Ends the login; the connection stays.
    void LogOut(Session& session);
    void Close(Session& session);

    /// The message goes out with the next `SendAnswers`.
    void Send(Session& session, std::shared_ptr<const Net::Message> message);
    void Send(Session& session, std::derived_from<ToClient::BaseMessage> auto message) {
        Send(session, Share(std::move(message)));
    }
    /// For what the client has not asked for. Dropped when the account is not logged in.
    void Notify(int64_t accountId, std::shared_ptr<const Net::Message> message);
    /// Sends to all who are logged in what they have not asked for.
    void NotifyAll(const std::shared_ptr<const Net::Message>& message);
    void SetReady(Session& session);
    /// To be called when all that the messages tell is stored: a client never hears of what a crash could undo.
    void SendAnswers();

private:
    using Server = Net::GenericServer<Session>;

    /// Connections without a login share some places. The address that takes most of them gives one up.
    void MakeRoomForStrangers();

    Server server_;
    std::vector<Server::Client> sessions_;
    /// When an account was last logged out, on the steady clock.
    std::map<int64_t, double> loggedOutAt_;
    std::vector<std::pair<Server::Client, std::shared_ptr<const Net::Message>>> answers_;
    ActivityLimits logLines_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Dev
