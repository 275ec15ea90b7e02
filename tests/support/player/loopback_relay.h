#pragma once

#include <cstdint>
#include <map>
#include <random>
#include <string>

namespace Vornholt {

/// Passes the bytes of TCP, or datagrams, between one client and a server on loopback, as a bad network would. Its
/// delays are those of the engine's `Clock`, which in a test moves with the frames: no load on the machine changes
/// them.
class LoopbackRelay {
public:
    enum class Transport { Tcp, Datagrams };

    LoopbackRelay(Transport transport, int32_t serverPort);
    ~LoopbackRelay();
    LoopbackRelay(const LoopbackRelay&) = delete;

    // Seconds. Each way takes half the round trip, and up to the jitter more or less; datagrams may so overtake others.
    double RoundTrip = 0, Jitter = 0;
    /// The share of datagrams that never arrive.
    double Loss = 0;
    std::mt19937 Random{1};

    struct Count {
        int64_t Taken = 0, Delivered = 0, Lost = 0;  // bytes, bytes, datagrams
    };
    const Count& Up() const { return up_.Counted; }
    const Count& Down() const { return down_.Counted; }
    /// For the client.
    int32_t Port() const;

    /// Takes what both sides have sent.
    void Take();
    /// Hands over what arrives within so many seconds from now.
    void Deliver(double seconds);
    /// Both sides lose their TCP connection. The client may connect again.
    void Cut();

private:
    struct Way {
        int From = -1, To = -1;                      // sockets
        std::multimap<double, std::string> Waiting;  // by the time of arrival
        Count Counted;
    };

    void AcceptClient();
    void Hold(Way& way, std::string bytes);

    const bool isTcp_;
    const int32_t serverPort_;
    const int entrance_;
    Way up_, down_;
};

}  // namespace Vornholt
