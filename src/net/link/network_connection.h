#pragma once

#include <mutex>

#include "engine/core/pool_timer.h"
#include "net/link/connection.h"
#include "net/transport/tcp_stream.h"

namespace Vornholt::Net {

class BeginWireStreamDeserializer;

/// A link over TCP, inside TLS where its owner asks for it. One object serves any number of connects, one at a time.
class NetworkConnection : public Connection {
public:
    explicit NetworkConnection(LinkProtocol protocol) : protocol_(protocol) {}
    ~NetworkConnection() override;

    /// Throws "already has a socket" while connecting or connected.
    void Connect(const std::string& host, int32_t port) override;
    /// The server's side.
    void Connect(std::shared_ptr<TcpStream> accepted);

    void StartSSLAuthenticateAsClient(std::shared_ptr<const Certificate> pinned) override;
    void StartSSLAuthenticateAsServer(std::shared_ptr<const Certificate> own) override;
    void BeginReceiveProxyString() override;
    void BeginReceive() override;
    void Write(std::shared_ptr<const Message> message) override;
    void Close() override;

    EndPoint LocalEndPoint() const override;
    EndPoint RemoteEndPoint() const override;
    int64_t BytesReceived() const override;
    int64_t BytesSent() const override;
    int32_t PendingMessageToSend() const override;

    /// Milliseconds from the name look-up to the established connection; -1 for no limit but the system's.
    std::atomic<int64_t> ConnectTimeout = -1;

private:
    /// One socket from connect to close. Whatever completes for another link than the current one comes too late.
    struct Link {
        std::shared_ptr<TcpStream> Stream;
        EndPoint Local, Remote;  // once established
        std::shared_ptr<BeginWireStreamDeserializer> Reader;
        int32_t PendingMessageToSend = 0;
        int64_t BytesSent = 0;
        double LastAlive = 0;
        int32_t UnhandledMessages = 0;  // since the owner last caught up
        int64_t BytesHandled = 0;
        bool AwaitsOwner = false;
        Engine::PoolTimer TimeoutTimer;
    };
    using LinkPointer = std::shared_ptr<Link>;

    std::shared_ptr<NetworkConnection> Self() {
        return std::static_pointer_cast<NetworkConnection>(shared_from_this());
    }
    /// For what the link itself holds on to, since the connection holds the link.
    std::weak_ptr<NetworkConnection> WeakSelf() { return Self(); }

    LinkPointer NewLink();
    void Establish(const LinkPointer& link);
    /// Ends the link with this event when nothing has been received for so long.
    template <class TEvent>
    void WatchSilence(const LinkPointer& link, int64_t timeout);
    void Authenticate(TlsSide side, std::shared_ptr<const Certificate> certificate);

    void OnMessageDeserialized(const LinkPointer& link, std::shared_ptr<const Message> message, const Failure& failure);
    /// Asks for the next message, unless the owner is too far behind with the last ones.
    void ReadOn(const LinkPointer& link);
    void OnMessageSerialized(const LinkPointer& link, const std::shared_ptr<const Message>& message, size_t size,
                             const Failure& failure);
    /// After a failed read or write.
    void CloseAfter(const Failure& failure);
    void InternClose();

    const LinkProtocol protocol_;

    /// Re-entrant: a write that fails at once reports it within the call.
    mutable std::recursive_mutex mutex_;
    LinkPointer link_;
    LinkPointer closing_;  // still writes what was pending when it was closed
};

}  // namespace Vornholt::Net
