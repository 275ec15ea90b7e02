#pragma once

#include <atomic>

#include "net/transport/byte_stream.h"
#include "net/transport/certificate.h"
#include "net/transport/end_point.h"

namespace Vornholt::Net {

/// A TCP connection, at first plain, inside TLS after a handshake. Everything completes on its I/O thread, never inside
/// the call.
class TcpStream : public ByteStream {
public:
    /// A peer that stops reading loses its connection with an I/O failure once more than this waits to be sent to it.
    static inline std::atomic<size_t> MaxUnsentBytes = 8 * 1024 * 1024;

    /// Resolves the name and tries its addresses in order.
    static std::shared_ptr<TcpStream> Connect(const std::string& host, int32_t port, Completion done);

    /// The handshake; nothing may be read or written before it completes. The client accepts exactly this certificate.
    virtual void AuthenticateAsClient(std::shared_ptr<const Certificate> pinned, Completion done) = 0;
    virtual void AuthenticateAsServer(std::shared_ptr<const Certificate> own, Completion done) = 0;

    /// Known once connected.
    virtual const EndPoint& LocalEndPoint() const = 0;
    virtual const EndPoint& RemoteEndPoint() const = 0;
};

}  // namespace Vornholt::Net
