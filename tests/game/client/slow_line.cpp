#include "slow_line.h"

#include "engine/core/time.h"
#include "game/client/client_fwd.h"
#include "net/link/intern_connection.h"
#include "protocol/match/client_to_server/base_message.h"
#include "protocol/match/server_to_client/base_message.h"

namespace Vornholt::Game::Client {

SlowLine::SlowLine(int32_t serverPort)
    : clientSide_(Net::ProtocolOf<ToServer::BaseMessage, FromServer::BaseMessage>),
      serverSide_(std::make_shared<Net::GenericClient>(
          std::make_shared<Net::InternConnection>(Net::ProtocolOf<FromServer::BaseMessage, ToServer::BaseMessage>))) {
    subscriptions_.push_back(clientSide_.OnClientAdded.Subscribe([this, serverPort](const auto& client, auto*) {
        client_ = client;
        serverSide_->Connect("127.0.0.1", serverPort);
    }));
    subscriptions_.push_back(
        clientSide_.OnClientMessageReceived.Subscribe([this](auto&, const auto& message) { Hold(up_, message); }));
    serverSide_->EventActions.SetAction<Net::MessageReceivedEventArgs>(
        [this](const auto& event) { Hold(down_, event.Message); });
    clientSide_.InternOnly = true;
    clientSide_.Start({"127.0.0.1", Port});
}

void SlowLine::Disturb(double jitter, double loss) {
    jitter_ = jitter;
    loss_ = loss;
    random_.seed(1);
}

void SlowLine::Step() {
    for (Direction* direction : {&up_, &down_}) {
        std::uniform_real_distribution<> draw;
        direction->Delay = RoundTrip / 2 + jitter_ * (2 * draw(random_) - 1);
        while (draw(random_) < loss_) direction->Delay += 1.5 * RoundTrip;
    }
    clientSide_.ProcessEvents();
    serverSide_->ProcessEvents();
    if (serverSide_->ConnectionState() == Net::ClientConnectionState::Connected)
        Deliver(up_, [this](auto message) { serverSide_->Send(message); });
    Deliver(down_, [this](auto message) { clientSide_.Send(client_, message); });
}

void SlowLine::Cut() {
    clientSide_.RemoveAllClients();
    serverSide_->Close();
    up_ = down_ = {};
}

void SlowLine::Hold(Direction& direction, std::shared_ptr<const Net::Message> message) {
    direction.Waiting.emplace_back(Engine::Clock::Steady() + direction.Delay, std::move(message));
}

void SlowLine::Deliver(Direction& direction, const std::function<void(std::shared_ptr<const Net::Message>)>& send) {
    for (auto& waiting = direction.Waiting; !waiting.empty() && waiting.front().first <= Engine::Clock::Steady();) {
        send(waiting.front().second);
        waiting.pop_front();
    }
}

}  // namespace Vornholt::Game::Client
