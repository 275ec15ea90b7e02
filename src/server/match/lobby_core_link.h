#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "game/server/protocol_names.h"
#include "net/link/generic_client.h"
#include "protocol/lobbycore/messages.h"

namespace Vornholt::Game::Server {

/// The process's one connection to the lobby core. It stays open from the launcher through the match and back.
class LobbyCoreClient final : public Net::GenericClient {
public:
    using GenericClient::GenericClient;

    static constexpr Net::LinkProtocol Protocol = Net::ProtocolOf<FromLobbyCore::BaseMessage, ToLobbyCore::BaseMessage>;

    /// Kept on the persistent object "_LobbyCoreClientContainer". The first call makes it: over this connection, or
    /// over TCP.
    static std::shared_ptr<LobbyCoreClient> Shared(std::shared_ptr<Net::Connection> connection = nullptr);

    /// Where the lobby core sends players, since the last registration.
    Net::EndPoint RegisteredAddress;
};

/// The use of that connection by the launcher or by a match, for as long as the link lives: it registers the server
/// after each connect, tries again five seconds after each failure, and sends the keep-alive.
class LobbyCoreLink {
public:
    /// The log tells by its words which of the two was using the connection.
    struct Wording {
        const char *Connecting, *Established, *MessageContext;
    };
    static constexpr Wording InLauncher{"connecting to lobby core {0}:{1}", "lobby core connection established",
                                        "message"};
    static constexpr Wording InMatch{"connect lobby core ({0},{1})", "connection to lobby core established",
                                     "lobby core message: "};

    LobbyCoreLink(std::shared_ptr<LobbyCoreClient> client, const Wording& wording);
    ~LobbyCoreLink();
    LobbyCoreLink(const LobbyCoreLink&) = delete;
    LobbyCoreLink& operator=(const LobbyCoreLink&) = delete;

    /// After the server has registered.
    std::function<void()> OnEstablished;
    /// A handler that fails costs the connection. Messages without a handler are ignored.
    Net::ActionSwitch<Net::Message> MessageActions;

    /// False when the connection is open, or being opened, already.
    bool Connect();
    /// For a connection that is open from the match before: tells the lobby core of a new address of this server.
    void TakeOver();
    /// Dropped while there is no connection.
    void Send(std::shared_ptr<const ToLobbyCore::BaseMessage> message);
    /// In every fixed step: runs the handlers, and what is due.
    void Update();

private:
    void Register();
    void OnMessage(const Net::Message& message);
    template <class TEvent>
    void ReconnectAfter(const char* what);

    const std::shared_ptr<LobbyCoreClient> client_;
    const Wording wording_;
    // Seconds of fixed steps since the link was made.
    double now_ = 0, nextAliveRequest_ = 0;
    std::optional<double> nextConnect_;
    /// Why the last attempt to connect failed. The same reason again is no news, and is not logged.
    std::string lastFailure_;
    /// Why the lobby core sends the server away at each attempt. That is logged once; empty when it keeps the server.
    std::string refusal_;
};

}  // namespace Vornholt::Game::Server
