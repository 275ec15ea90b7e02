/*
 * Links the client's messages to the local server through a listener and a relay, and moves them
 * on once per frame. The constructor wires both directions and, when the map is loaded, rewrites
 * the match making answer to point at the relay. Each step first brings everything that was sent
 * into the relay, then lets the relay deliver for one step length and waits for the readers, so
 * that the relay and not the speed of the threads decides when a message arrives.
 */
#include "slow_line.h"

#include <future>
#include <thread>

#include "client/context/client_context.h"
#include "engine/core/scenes.h"
#include "engine/core/time.h"
#include "game/client/client_map_main.h"
#include "game/server/server_context.h"
#include "net/link/datagram_worker.h"
#include "net/link/intern_connection.h"
#include "net/link/serializer_worker.h"
#include "protocol/lobby/match_making.h"
#include "protocol/match/client_to_server/base_message.h"
#include "protocol/match/server_to_client/base_message.h"

namespace Vornholt::Game::Client {

using namespace std::chrono_literals;

namespace {

void AwaitEncoding() {
    // Shared, because a promise cannot be copied along with the job, and because the worker may
    // still be inside set_value when the waiting side returns.
    const auto done = std::make_shared<std::promise<void>>();
    // Acts as a marker behind the messages already queued, which relies on the worker taking its
    // jobs in order.
    Net::SerializerWorker::ForConnections().Add([done] { done->set_value(); });
    done->get_future().wait();
}

/// Gives up after a while: a reader that is far ahead of its owner goes on only after the next frame.
void AwaitSockets(const std::function<bool()>& areDone) {
    const auto end = std::chrono::steady_clock::now() + 250ms;
    while (!areDone() && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(20us);
}

}  // namespace

SlowLine::SlowLine(LoopbackRelay::Transport transport)
    : listener_(Net::ProtocolOf<ToServer::BaseMessage, FromServer::BaseMessage>),
      localServer_(std::make_shared<Net::GenericClient>(
          std::make_shared<Net::InternConnection>(Net::ProtocolOf<FromServer::BaseMessage, ToServer::BaseMessage>))) {
    // The link to the local server is opened only once the client has arrived. The client is
    // stored first, since answers from the server are sent to it.
    subscriptions_.push_back(listener_.OnClientAdded.Subscribe([this](const auto& client, auto*) {
        client_ = client;
        localServer_->Connect("127.0.0.1", Server::ServerContext::Current().GameServerPort);
        localServer_->ProcessEvents();
    }));
    subscriptions_.push_back(listener_.OnClientMessageReceived.Subscribe(
        [this](auto&, const auto& message) { localServer_->Send(message); }));
    localServer_->EventActions.SetAction<Net::MessageReceivedEventArgs>(
        [this](const auto& event) { listener_.Send(client_, event.Message); });
    listener_.UseUdp = transport == LoopbackRelay::Transport::Datagrams;
    // Port 0 lets the system pick a free one. It is known only after the start, which is why the
    // relay is created afterwards and held as an optional.
    listener_.Start({"127.0.0.1", 0});
    relay_.emplace(transport, listener_.LocalEndPoint().Port);

    // By then the local server is on its way, and the client has not chosen its transport yet.
    subscriptions_.push_back(Engine::Scenes::Loaded().Subscribe([this](const Engine::Scene& scene, auto) {
        if (scene.Name() != "ClientMap") return;
        FromLobby::MatchMakeResponse& answer = *ClientContext::Current().DataContext.MatchMakeResponse;
        answer.RunLocal = false;
        answer.UseUdp = listener_.UseUdp;
        answer.IPAddress = "127.0.0.1";
        // The port of the relay, not of the listener: otherwise the client would bypass the relay.
        answer.Port = relay_->Port();
    }));
}

void SlowLine::Step() {
    if (!ClientMapMain::FindService()) return;
    CollectWhatWasSent();
    HandOverWhatArrives();
}

void SlowLine::CollectWhatWasSent() {
    // Passes the server's messages to the listener, so it must come before the wait for their
    // encoding.
    localServer_->ProcessEvents();
    AwaitEncoding();
    if (listener_.UseUdp) {
        Net::DatagramWorker::Instance().ProcessSendEvents();
    } else {
        AwaitSockets(
            [&] { return ClientMapMain::Current().GameClientPendingMessages() + listener_.PendingMessages() == 0; });
    }
    // Comes last, when the sockets have been given everything, so that this frame's messages are
    // in the relay before its time moves on.
    relay_->Take();
}

void SlowLine::HandOverWhatArrives() {
    // Copies from before the delivery, to tell whether it brought anything to wait for.
    const LoopbackRelay::Count up = relay_->Up(), down = relay_->Down();
    relay_->Deliver(Engine::Time::StepLength());
    if (listener_.UseUdp) {
        Net::DatagramWorker::Instance().ProcessEvents();
    } else if (relay_->Up().Delivered > up.Delivered || relay_->Down().Delivered > down.Delivered) {
        AwaitSockets([&] {
            // Called inside the wait, since a reader that has paused continues only when its
            // events are taken. The byte counts are running totals, so both sides must have read
            // all that was ever delivered.
            listener_.ProcessEvents();
            return listener_.BytesReceived() == relay_->Up().Delivered &&
                   ClientMapMain::Current().GameClientBytesReceived() == relay_->Down().Delivered;
        });
    }
    listener_.ProcessEvents();
}

void SlowLine::Cut() {
    relay_->Cut();
    localServer_->Close();
}

}  // namespace Vornholt::Game::Client
