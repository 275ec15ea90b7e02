#pragma once

#include "net/transport/byte_stream.h"
#include "net/transport/end_point.h"

namespace Vornholt::Net {

/// The first address of a name. Waits for the look-up; throws when there is none.
std::string ResolveAddress(const std::string& host);

/// A plain UDP socket. Any thread may call it; completions come on its I/O thread, never inside the call.
class UdpSocket {
public:
    /// A failure ends one receive, not the socket, unless it is of kind closed.
    using ReceiveHandler =
        std::function<void(std::span<const uint8_t> datagram, const EndPoint& sender, const Failure& failure)>;

    /// Bound to any free port by default. Throws when it cannot open.
    static std::shared_ptr<UdpSocket> Open(const EndPoint& local = {"0.0.0.0", 0});
    virtual ~UdpSocket() = default;

    /// Resolves the name and makes its first address the peer of sends without a receiver.
    virtual void BeginConnect(const std::string& host, int32_t port, ByteStream::Completion done) = 0;
    /// One receive at a time.
    virtual void BeginReceive(ReceiveHandler done) = 0;
    /// To the receiver, or with an empty address to the connected peer.
    virtual void BeginSend(SharedBytes datagram, const EndPoint& receiver, ByteStream::Completion done) = 0;
    /// What is pending completes with a failure of kind closed.
    virtual void Close() = 0;

    virtual EndPoint LocalEndPoint() const = 0;
};

}  // namespace Vornholt::Net
