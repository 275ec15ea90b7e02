#pragma once

#include <map>
#include <mutex>

#include "engine/core/event.h"
#include "engine/core/pool_timer.h"
#include "net/link/action_switch.h"
#include "net/link/connection.h"
#include "net/link/udp_stream/udp_stream_deserializer.h"
#include "net/transport/network_listener.h"

namespace Vornholt::Net {

class SessionDumpWriterComponent;
class UdpConnection;

/// All of a server but the type by which its owner names a client: see `GenericServer`.
class BaseServer {
public:
    virtual ~BaseServer();

    // How clients arrive, read by `Start`: over TCP, or with one of these over the datagram transport or the reliable
    // UDP stream; and always from within the process, with `InternOnly` from there alone.
    bool UseUdp = false;
    bool UseUdpStream = false;
    bool InternOnly = false;

    /// Milliseconds without a message after which a client accepted from now on is lost; -1 for never.
    int64_t Timeout = -1;
    /// For the clients accepted from now on: see `Connection::MessagesPerStep`.
    int32_t MessagesPerStep = 256;
    /// A setting that owners keep here; sending does not depend on it.
    double TargetLatencyMs = 0;

    /// With a certificate every client goes through TLS. A transport that does not open, because the port is taken, is
    /// reported to `OnException`; the owner may then start again at once, since a further failure is reported no sooner
    /// than a second after the last one.
    void Start(const EndPoint& localEndPoint, std::shared_ptr<const Certificate> certificate = nullptr);
    /// Closes every client without an event. The server can be started again.
    virtual void Stop();
    /// Tells the port that the system chose for port 0.
    const EndPoint& LocalEndPoint() const { return localEndPoint_; }
    /// Whether clients can come: not before `Start`, nor while the port is taken.
    bool IsListening() const;
    /// Why the last `Start` has not opened the port; null when it has.
    const Failure& OpeningFailure() const { return openingFailure_; }

    void RemoveAllClients();

    /// In every fixed step, on the main thread. All events are raised in here, but for those of clients of this
    /// process.
    void ProcessEvents();
    int32_t LastEventQueueSize() const;

    // Sums over the current clients.
    int64_t BytesReceived() const;
    int64_t BytesSent() const;
    int32_t PendingMessages() const;

    Engine::Event<const Failure&> OnException;

protected:
    /// Messages and events of clients are also written to the session dump, if there is a writer.
    explicit BaseServer(LinkProtocol protocol, bool expectProxyString = false,
                        std::shared_ptr<SessionDumpWriterComponent> sessionDumpWriter = nullptr);

    using Identity = std::shared_ptr<void>;
    using MessagePointer = std::shared_ptr<const Message>;

    virtual Identity CreateClientIdentifier() = 0;
    virtual void FireOnClientAccepted(const Identity& client, const Connection& link) = 0;
    virtual void FireOnClientAdded(const Identity& client, const AWSProxyString* proxyString) = 0;
    virtual void FireOnClientLost(const Identity& client, const Failure& exception) = 0;
    virtual void FireOnClientMessageReceived(const Identity& client, const MessagePointer& message) = 0;
    virtual void FireOnClientMessageSent(const Identity& client, const MessagePointer& message) = 0;

    void Send(const void* client, std::shared_ptr<const Message> message);
    /// Null when the client is not there any more.
    std::shared_ptr<Connection> LinkOf(const void* client) const;
    virtual void Remove(const void* client);

    const LinkProtocol protocol_;
    const bool expectProxyString_;
    std::shared_ptr<const Certificate> certificate_;

private:
    friend class SessionDumpReplay;

    /// From its accept to its end.
    struct Client {
        std::shared_ptr<Connection> Link;
        Identity Name;
        std::shared_ptr<const AWSProxyString> ProxyString;
        std::string DumpId;
    };

    void OpenTransport();
    /// A function for any thread, which calls on the owner's thread, unless the server was stopped meanwhile.
    template <class T>
    std::function<void(T)> OnOwnersThread(void (BaseServer::*operation)(const T&));
    void OnListenerException(const Failure& failure);
    void OnAccept(const std::shared_ptr<TcpStream>& stream);
    void OnUdpReceived(const UdpStreamDeserializer::Datagram& datagram);

    template <class TLink, class... TPeer>
    void Accept(const std::shared_ptr<TLink>& link, const TPeer&... peer);
    void AddClient(Client& client);
    void LoseClient(Client& client, const Failure& exception);
    /// Closes the client without an event. False when it had not been added.
    bool CloseClient(const Client& client);

    void SetClientActions();
    void HandleMessage(Client& client, const MessagePointer& message, const char* step,
                       void (BaseServer::*fire)(const Identity&, const MessagePointer&));
    /// Writes an event of this client into the session dump, if there is one.
    template <class TRecord, class TFill>
    void Record(const Client& client, const TFill& fill);
    template <class T>
    T Sum(T (Connection::*value)() const) const;

    const std::shared_ptr<EngineSynchronizationContext> context_;
    const std::shared_ptr<SessionDumpWriterComponent> sessionDumpWriter_;
    NetworkListener networkListener_;
    EndPoint localEndPoint_;
    int32_t datagramHostId_ = -1;
    std::shared_ptr<UdpSocket> udpSocket_;
    std::map<EndPoint, std::weak_ptr<UdpConnection>> udpClientConnections_;
    Failure openingFailure_;
    Engine::PoolTimer failureReport_;
    double nextFailureReport_ = 0;

    std::shared_ptr<ConnectionEventCollector> clientEventQueue_;
    ActionSwitch<ConnectionEventArgs, Client> clientEventActions_;
    std::map<const Connection*, std::shared_ptr<Client>> clients_;
    int32_t lastDumpId_ = 0;

    mutable std::mutex mutex_;
    std::map<const void*, std::shared_ptr<Connection>> clientConnections_;  // by identity, once they are added
};

}  // namespace Vornholt::Net
