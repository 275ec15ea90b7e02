#pragma once

#include <functional>

#include "net/link/udp_stream/udp_stream_protocol.h"
#include "net/transport/udp_socket.h"

namespace Vornholt::Net {

/// Reads the datagrams of one socket until that is closed. What is no message of the protocol is dropped: anybody can
/// send a datagram.
class UdpStreamDeserializer : public std::enable_shared_from_this<UdpStreamDeserializer> {
public:
    struct Datagram {
        EndPoint Sender;
        std::shared_ptr<const Message> Content;  // of `UdpStreamProtocol`
    };
    /// On the socket's I/O thread.
    using DataHandler = std::function<void(const Datagram& datagram)>;

    UdpStreamDeserializer(std::shared_ptr<UdpSocket> socket, DataHandler onDataReceived)
        : socket_(std::move(socket)), onDataReceived_(std::move(onDataReceived)) {}

    void BeginDeserialize();

private:
    const std::shared_ptr<UdpSocket> socket_;
    const DataHandler onDataReceived_;
};

}  // namespace Vornholt::Net
