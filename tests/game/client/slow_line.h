#pragma once

#include "net/link/generic_client.h"
#include "net/link/generic_server.h"
#include "support/player/loopback_relay.h"

namespace Vornholt::Game::Client {

/// Makes the client of a local match reach its server over real sockets, so that a test has a bad network and still
/// sees both sides:
///
///     client <-> relay <-> a listener as a game server has it <-> (no sockets, no delay) <-> the local server
///
/// The threads of the transports finish their work between two frames, however long the machine takes for that.
class SlowLine {
public:
    /// After the match making has answered, and before the match is loaded.
    explicit SlowLine(LoopbackRelay::Transport transport);

    LoopbackRelay& Relay() { return *relay_; }
    /// Before every frame.
    void Step();
    /// Both ends lose their connection.
    void Cut();

private:
    struct Peer {};

    void CollectWhatWasSent();
    void HandOverWhatArrives();

    Net::GenericServer<Peer> listener_;
    std::shared_ptr<Peer> client_;
    std::shared_ptr<Net::GenericClient> localServer_;
    std::optional<LoopbackRelay> relay_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Game::Client
