#pragma once

#include "net/link/base_server.h"

namespace Vornholt::Net {

/// The listening side of a protocol. `TConnection` is the owner's own record of a client: the server creates one for
/// each, names the client by it in every event, and takes it as the name in every call.
///
///     GenericServer<Session> server(ProtocolOf<GameClientToLobbyAgent::BaseMessage,
///     LobbyAgentToGameClient::BaseMessage>); server.OnClientMessageReceived.Add(this, &Lobby::OnMessage);   // (const
///     std::shared_ptr<Session>&, message) server.Start({"127.0.0.1", 7102});
template <class TConnection>
class GenericServer : public BaseServer {
public:
    using Client = std::shared_ptr<TConnection>;

    explicit GenericServer(LinkProtocol protocol, bool expectProxyString = false,
                           std::shared_ptr<SessionDumpWriterComponent> sessionDumpWriter = nullptr)
        : BaseServer(protocol, expectProxyString, std::move(sessionDumpWriter)) {}

    /// Before all else: a client has come, and begins its handshakes if there are any. It can be removed from now on.
    Engine::Event<const Client&, const Connection&> OnClientAccepted;
    /// With the proxy string of a client that came through a proxy, else null.
    Engine::Event<const Client&, const AWSProxyString*> OnClientAdded;
    /// Not raised for clients that the owner removes.
    Engine::Event<const Client&, const Failure&> OnClientLost;
    /// A handler that throws loses the client.
    Engine::Event<const Client&, const std::shared_ptr<const Message>&> OnClientMessageReceived;
    Engine::Event<const Client&, const std::shared_ptr<const Message>&> OnClientMessageSent;

    /// From any thread. Dropped when the client is not there any more.
    void Send(const Client& target, std::shared_ptr<const Message> message) {
        BaseServer::Send(target.get(), std::move(message));
    }
    /// Tells the addresses of both ends. Null when the client is not there any more.
    std::shared_ptr<const Connection> LinkOf(const Client& client) const { return BaseServer::LinkOf(client.get()); }
    void RemoveClient(const Client& client) { Remove(client.get()); }

private:
    static Client Typed(const Identity& client) { return std::static_pointer_cast<TConnection>(client); }

    Identity CreateClientIdentifier() override { return std::make_shared<TConnection>(); }
    void FireOnClientAccepted(const Identity& client, const Connection& link) override {
        OnClientAccepted.Raise(Typed(client), link);
    }
    void FireOnClientAdded(const Identity& client, const AWSProxyString* proxyString) override {
        OnClientAdded.Raise(Typed(client), proxyString);
    }
    void FireOnClientLost(const Identity& client, const Failure& exception) override {
        OnClientLost.Raise(Typed(client), exception);
    }
    void FireOnClientMessageReceived(const Identity& client, const MessagePointer& message) override {
        OnClientMessageReceived.Raise(Typed(client), message);
    }
    void FireOnClientMessageSent(const Identity& client, const MessagePointer& message) override {
        OnClientMessageSent.Raise(Typed(client), message);
    }
};

}  // namespace Vornholt::Net
