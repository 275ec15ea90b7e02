#pragma once

#include <map>
#include <mutex>

#include "engine/core/pool_timer.h"
#include "net/link/connection.h"
#include "net/link/udp_stream/udp_stream_protocol.h"
#include "net/transport/udp_socket.h"

namespace Vornholt::Net {

/// A link over the reliable UDP stream: messages are numbered, acknowledged, sent again while that is missing, and
/// delivered in order. Each must fit into one datagram.
class UdpConnection : public Connection {
public:
    explicit UdpConnection(LinkProtocol protocol) : protocol_(protocol) {}
    ~UdpConnection() override;

    void Connect(const std::string& host, int32_t port) override;
    /// The server's side: a peer on the server's socket.
    void Connect(std::shared_ptr<UdpSocket> socket, const EndPoint& remote);

    void BeginReceiveProxyString() override;
    void Write(std::shared_ptr<const Message> message) override;
    /// Says farewell.
    void Close() override;
    EndPoint RemoteEndPoint() const override;
    /// Not a number before the first answer to a ping.
    float PingMs() const override;

    /// Takes one message of the UDP stream that the peer has sent.
    void OnUdpReceived(const Message& message);
    /// Nothing but a hello has come so far.
    bool IsNew() const;

    /// Milliseconds of silence before the handshake is complete, -1 for any; afterwards `Timeout` counts, by default 30
    /// s.
    std::atomic<int64_t> ConnectTimeOutMs = 60000;

private:
    using Lock = std::lock_guard<std::recursive_mutex>;

    struct Outgoing {
        std::shared_ptr<const Message> Payload;
        double LastSendAttempt = 0;
    };

    std::shared_ptr<UdpConnection> Self() { return std::static_pointer_cast<UdpConnection>(shared_from_this()); }

    void Reset(std::shared_ptr<UdpSocket> socket, const EndPoint& remote, bool isServer);
    void OnTimer();
    void OnPacket(const UdpStreamProtocol::Packet& packet);
    void OnPingAck(uint8_t pingNr);
    void SendPacket(int32_t number, Outgoing& packet);
    void Send(std::shared_ptr<const Message> message);
    void Send(std::function<std::shared_ptr<const Message>()> make);
    void InternClose();
    void Lose(FailureKind kind, const std::string& text);

    const LinkProtocol protocol_;

    mutable std::recursive_mutex mutex_;
    std::shared_ptr<UdpSocket> socket_;
    EndPoint remote_;  // empty on a client, whose socket is connected
    bool isServer_ = false;
    bool connected_ = false;
    Engine::PoolTimer udpTimer_;
    double lastTimestamp_ = 0;  // last sign of life

    // Sending. Sequence and acknowledgement numbers go side by side.
    int32_t lastSeqNr_ = -1;
    std::map<int32_t, Outgoing> outCache_;  // not acknowledged yet

    // Receiving.
    int32_t lastInSeqNr_ = -1;
    std::map<int32_t, std::shared_ptr<const Message>> inCache_;  // came before their turn

    // Milliseconds.
    int32_t srtt_ = 0, rttVar_ = 0, rto_ = 1000;
    bool firstPing_ = true;
    uint8_t lastPingNr_ = 255;
    double lastPing_ = 0;
    std::map<uint8_t, double> pingCache_;  // when each was sent
};

}  // namespace Vornholt::Net
