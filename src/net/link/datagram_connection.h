#pragma once

#include "net/link/connection.h"
#include "net/transport/byte_stream.h"

namespace Vornholt::Net {

struct DatagramEvent;

/// A link over the datagram transport, which `DatagramWorker` polls. A frame travels in one datagram or in a run of
/// them. The transport itself notices a silent peer; `Timeout` plays no part.
class DatagramConnection : public Connection {
public:
    explicit DatagramConnection(LinkProtocol protocol) : protocol_(protocol) {}
    ~DatagramConnection() override;

    /// Waits for the name look-up.
    void Connect(const std::string& host, int32_t port) override;
    /// The server's side: a connection that its host has accepted.
    void Connect(int32_t hostId, int32_t connectionId);

    void Write(std::shared_ptr<const Message> message) override;
    void Close() override;
    EndPoint RemoteEndPoint() const override;
    float PingMs() const override;

    /// What the transport reports for this connection.
    void OnEvent(const DatagramEvent& event);
    void CloseWith(const Failure& failure);

private:
    void OnData(std::span<const uint8_t> datagram);
    /// Takes no more from the peer until the owner has handled what came.
    void AwaitOwner();

    const LinkProtocol protocol_;
    // Read by whatever thread writes a message.
    std::atomic<int32_t> hostId_ = -1;
    std::atomic<int32_t> connectionId_ = -1;
    bool isServer_ = false;  // the host is the server's

    Bytes frame_;  // the pieces so far
    int32_t unhandledMessages_ = 0;
};

}  // namespace Vornholt::Net
