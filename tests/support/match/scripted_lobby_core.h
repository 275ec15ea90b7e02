#pragma once

#include "net/link/generic_server.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {

/// A lobby core for one game server that says what the test tells it to, on a loopback port.
class ScriptedLobbyCore : public Inbox {
public:
    ScriptedLobbyCore() {
        subscriptions_[0] = server_.OnClientAdded.Subscribe([this](const auto& link, auto) { gameServer_ = link; });
        subscriptions_[1] = server_.OnClientMessageReceived.Subscribe([this](const auto& link, const auto& message) {
            Messages.push_back(message);
            if (dynamic_cast<const ToLobbyCore::Alive*>(message.get()))
                server_.Send(link, std::make_shared<FromLobbyCore::AliveResponse>());
        });
        server_.Start({"127.0.0.1", 0});
    }

    int32_t Port() const { return server_.LocalEndPoint().Port; }
    void ProcessEvents() { server_.ProcessEvents(); }
    template <class T>
    void Send(T message) {
        server_.Send(gameServer_, std::make_shared<T>(std::move(message)));
    }
    void Stop() { server_.Stop(); }
    void StartAgain() { server_.Start(Net::EndPoint(server_.LocalEndPoint())); }

private:
    struct Link {};
    Net::GenericServer<Link> server_{Net::ProtocolOf<ToLobbyCore::BaseMessage, FromLobbyCore::BaseMessage>};
    std::shared_ptr<Link> gameServer_;
    Engine::Subscription subscriptions_[2];
};

}  // namespace Vornholt::Game::Server
