#pragma once

#include "net/transport/tcp_stream.h"

namespace Vornholt::Net {

/// The listening side of TCP. Clients are handed over on an I/O thread.
class NetworkListener {
public:
    using AcceptHandler = std::function<void(std::shared_ptr<TcpStream> client)>;

    ~NetworkListener();

    /// Throws when it is already listening or cannot.
    void Start(const EndPoint& localEndPoint, AcceptHandler onAccept);
    void Stop();

    /// Where it listens: tells the port that the system chose for port 0.
    EndPoint LocalEndPoint() const;

private:
    struct Listening;
    std::shared_ptr<Listening> listening_;
};

}  // namespace Vornholt::Net
