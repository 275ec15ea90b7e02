#pragma once

#include <mutex>

#include "net/link/action_switch.h"
#include "net/link/connection.h"

namespace Vornholt::Net {

enum class ClientConnectionState : int32_t { Connecting = 0, Connected = 1, Closed = 2 };

/// The client's end of a protocol, the same over every transport: the connection given decides.
///
///     auto client = std::make_shared<GenericClient>(std::make_shared<InternConnection>(ProtocolOf<ToClient,
///     ToServer>)); client->EventActions.SetAction<MessageReceivedEventArgs>(…); client->Connect("127.0.0.1", 7100);
///     client->ProcessEvents();   // in every fixed step, on the main thread
///
/// All other operations may be called from any thread.
class GenericClient : public std::enable_shared_from_this<GenericClient> {
public:
    explicit GenericClient(std::shared_ptr<Connection> connection);
    virtual ~GenericClient();

    /// The owner's handlers, to be set before connecting. They run within `ProcessEvents`; one that throws closes the
    /// client and gets the failure back as `ConnectionExceptionEventArgs`.
    ActionSwitch<ConnectionEventArgs> EventActions;

    /// The only certificate that `ConnectSSL` accepts from the server.
    std::shared_ptr<const Certificate> ReferenceSslCertificate;

    /// Connects, with or without encryption. Does nothing unless the client is closed; the result comes as an event.
    void Connect(const std::string& host, int32_t port);
    void ConnectSSL(const std::string& host, int32_t port);
    void Close();

    /// Drops the message while not connected.
    void Send(std::shared_ptr<const Message> message);

    void ProcessEvents();
    int32_t LastEventQueueSize() const;

    ClientConnectionState ConnectionState() const;
    /// Milliseconds, see `Connection::Timeout`; for the next connect.
    void SetTimeout(int64_t milliseconds) { connection_->Timeout = milliseconds; }
    int64_t BytesSent() const { return connection_->BytesSent(); }
    int64_t BytesReceived() const { return connection_->BytesReceived(); }
    int32_t PendingMessageToSend() const { return connection_->PendingMessageToSend(); }
    float PingMs() const { return connection_->PingMs(); }

private:
    void Start(const std::string& host, int32_t port, std::shared_ptr<const Certificate> certificate);
    /// Anew for each connect: the loss of the last connection, still in the queue, must not end the next one.
    void CollectEvents();
    void OnConnectionEvent(const ConnectionEventArgs& event);
    void OnReady(const ConnectionEventArgs& event);
    void PassOn(const ConnectionEventArgs& event);

    const std::shared_ptr<EngineSynchronizationContext> context_;
    std::shared_ptr<ConnectionEventCollector> eventQueue_;
    const std::shared_ptr<Connection> connection_;
    ActionSwitch<ConnectionEventArgs> internActions_;

    /// Taken before the connection's own lock, never after, and never held while a handler of the owner runs: that may
    /// log, and whoever writes the log may be sending it to this client from another thread. Re-entrant, since a server
    /// of this process accepts within the connect.
    mutable std::recursive_mutex mutex_;
    ClientConnectionState connectionState_ = ClientConnectionState::Closed;
    std::shared_ptr<const Certificate> pinnedCertificate_;
};

}  // namespace Vornholt::Net
