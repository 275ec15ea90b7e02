#pragma once

#include "net/transport/byte_stream.h"
#include "net/transport/certificate.h"
#include "net/transport/end_point.h"

namespace Vornholt::Net {

/// A TCP connection, at first plain, inside TLS after a handshake. Everything completes on its I/O thread, never inside
/// the call.
class TcpStream : public ByteStream {
public:
    /// Resolves the name and tries its addresses in order.
    static std::shared_ptr<TcpStream> Connect(const std::string& host, int32_t port, Completion done);

    /// The TLS handshake; nothing may be read or written before it completes. A client accepts exactly this
    /// certificate, a server shows it.
    virtual void Authenticate(TlsSide side, std::shared_ptr<const Certificate> certificate, Completion done) = 0;

    /// Known once connected.
    virtual const EndPoint& LocalEndPoint() const = 0;
    virtual const EndPoint& RemoteEndPoint() const = 0;
};

}  // namespace Vornholt::Net
