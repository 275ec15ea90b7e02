#pragma once

#include <deque>
#include <random>

#include "net/link/generic_client.h"
#include "net/link/generic_server.h"

namespace Vornholt::Game::Client {

/// Stands between the client and the server of a local match, and holds their messages back as a network would. It
/// keeps their order, as both transports do: a lost packet is sent again, and all behind it wait.
class SlowLine {
public:
    static constexpr int32_t Port = 7199;

    explicit SlowLine(int32_t serverPort);

    /// Seconds.
    double RoundTrip = 0;

    /// From now on packets are up to `jitter` seconds early or late, and the share `loss` of them is lost: the same
    /// ones in every run. What one side sends in a frame is one packet.
    void Disturb(double jitter, double loss);
    /// Before every frame.
    void Step();
    /// Both ends lose their connection.
    void Cut();

private:
    struct Peer {};
    struct Direction {
        std::deque<std::pair<double, std::shared_ptr<const Net::Message>>> Waiting;  // with the time of arrival
        double Delay = 0;                                                            // of this frame's packet
    };

    void Hold(Direction& direction, std::shared_ptr<const Net::Message> message);
    void Deliver(Direction& direction, const std::function<void(std::shared_ptr<const Net::Message>)>& send);

    Net::GenericServer<Peer> clientSide_;
    std::shared_ptr<Peer> client_;
    std::shared_ptr<Net::GenericClient> serverSide_;
    std::vector<Engine::Subscription> subscriptions_;
    Direction up_, down_;
    double jitter_ = 0, loss_ = 0;
    std::mt19937 random_;
};

}  // namespace Vornholt::Game::Client
