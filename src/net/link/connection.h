#pragma once

#include <atomic>
#include <functional>

#include "net/link/connection_events.h"
#include "net/link/frame.h"
#include "net/transport/certificate.h"
#include "net/transport/end_point.h"

namespace Vornholt::Net {

class ConnectionEventCollector;
class EngineSynchronizationContext;
class Serializer;

/// What one side of a link reads and writes.
struct LinkProtocol {
    const Serializer& Incoming;
    const Serializer& Outgoing;
    /// A peer that announces a longer frame loses its connection.
    size_t IncomingFrameLimit = MaxFrameSize;
};

/// `ProtocolOf<LobbyAgentToGameClient::BaseMessage, GameClientToLobbyAgent::BaseMessage>`
template <class TIn, class TOut>
inline constexpr LinkProtocol ProtocolOf{TIn::Protocol, TOut::Protocol};

/// One end of a link, whatever carries it. Nothing here throws at its caller but misuse; everything that happens is
/// raised as an event and reaches the owner through a `ConnectionEventCollector`.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    virtual ~Connection() = default;

    /// The client's side: the result is an established or a failed event.
    virtual void Connect(const std::string& host, int32_t port) = 0;
    /// Handshakes after the connection is up; they end in `SSLStreamEstablishedEventArgs`.
    virtual void StartSSLAuthenticateAsClient(std::shared_ptr<const Certificate> pinned);
    virtual void StartSSLAuthenticateAsServer(std::shared_ptr<const Certificate> own);
    virtual void BeginReceiveProxyString();
    /// Starts to read messages.
    virtual void BeginReceive() {}

    /// The message must not change any more. Without a peer it is dropped.
    virtual void Write(std::shared_ptr<const Message> message) = 0;
    /// What was written before still goes out. No event follows, and the connection can be used again.
    virtual void Close() = 0;

    virtual EndPoint LocalEndPoint() const { return {"0.0.0.0", 0}; }
    virtual EndPoint RemoteEndPoint() const { return {"0.0.0.0", 0}; }
    virtual int64_t BytesReceived() const { return 0; }
    virtual int64_t BytesSent() const { return 0; }
    /// Messages written that the transport has not yet taken.
    virtual int32_t PendingMessageToSend() const { return 0; }
    /// The round trip in milliseconds; not a number where the transport does not measure it.
    virtual float PingMs() const;

    /// Milliseconds without a received message after which the connection is lost; -1 for never. To be set before the
    /// connection is up.
    std::atomic<int64_t> Timeout = -1;
    /// How many messages of the peer one `ProcessEvents` handles; a peer that sends more has to wait. To be set before
    /// the connection is up.
    int32_t MessagesPerStep = 10000;

protected:
    template <class TEvent, class... TArgs>
    void Raise(TArgs&&... args) {
        AddEvent(std::make_shared<TEvent>(shared_from_this(), std::forward<TArgs>(args)...));
    }

    /// Calls back on the owner's thread, once all events raised until now have been handled.
    void WhenHandled(std::function<void()> callback);

private:
    friend class ConnectionEventCollector;
    void AddEvent(std::shared_ptr<const ConnectionEventArgs> event);

    std::weak_ptr<ConnectionEventCollector> collector_;
};

/// Brings the events of connections from the threads where they happen to the thread of their owner.
class ConnectionEventCollector : public std::enable_shared_from_this<ConnectionEventCollector> {
public:
    using Handler = std::function<void(const ConnectionEventArgs& event)>;

    /// Events that still wait when the collector dies are dropped.
    ConnectionEventCollector(std::shared_ptr<EngineSynchronizationContext> context, Handler onConnectionEvent);

    /// Before anything can happen on the connection.
    void Register(Connection& connection) { connection.collector_ = weak_from_this(); }
    void AddEvent(std::shared_ptr<const ConnectionEventArgs> event);

private:
    friend class Connection;
    const std::shared_ptr<EngineSynchronizationContext> context_;
    const Handler onConnectionEvent_;
};

}  // namespace Vornholt::Net
