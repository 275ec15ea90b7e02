/*
 * Runs the server side of the links: it takes clients from TCP, a UDP stream, the datagram
 * transport or the same process, and leads them all through Accept. A client passes the optional
 * proxy string, then optional TLS, then AddClient, after which its messages reach the FireOnClient
 * hooks. Links report through clientEventQueue_, whose handler finds the client and dispatches by
 * event class, so the owner has to keep calling ProcessEvents. clients_ holds each accepted link
 * and has no lock; clientConnections_ holds only added clients and is guarded by mutex_.
 */
#include "net/link/base_server.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "net/link/datagram_connection.h"
#include "net/link/datagram_worker.h"
#include "net/link/dump/session_dump_writer.h"
#include "net/link/engine_synchronization_context.h"
#include "net/link/intern_connection.h"
#include "net/link/network_connection.h"
#include "net/link/serializer_worker.h"
#include "net/link/udp_stream/udp_connection.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net {

using namespace ConnectionSerializationProtocol;

namespace {

const Engine::Logger serverLog = Engine::Logger::Get("GenericServer");

// The result is a copy, so a dump record does not depend on the lifetime of the encoded object.
Bytes RootBytes(const Serializer& protocol, const Message& message) {
    const auto encoded = protocol.Encode(message);
    return {encoded->Root().begin(), encoded->Root().end()};
}

}  // namespace

BaseServer::BaseServer(LinkProtocol protocol, bool expectProxyString,
                       std::shared_ptr<SessionDumpWriterComponent> sessionDumpWriter)
    : protocol_(protocol),
      expectProxyString_(expectProxyString),
      context_(std::make_shared<EngineSynchronizationContext>()),
      sessionDumpWriter_(std::move(sessionDumpWriter)) {
    SetClientActions();
}

// Stop closes the clients through CloseClient, so FireOnClientLost is not called during
// destruction. After an earlier Stop this does nothing.
BaseServer::~BaseServer() { BaseServer::Stop(); }

// A null certificate means that clients are added without a TLS step.
void BaseServer::Start(const EndPoint& localEndPoint, std::shared_ptr<const Certificate> certificate) {
    localEndPoint_ = localEndPoint;
    certificate_ = std::move(certificate);
    // The queue also marks the server as started: Stop and IsListening test it, and callbacks from
    // OnOwnersThread expire with it. It must exist before OpenTransport, or those callbacks would
    // count as expired from the beginning.
    if (!clientEventQueue_) {
        clientEventQueue_ =
            std::make_shared<ConnectionEventCollector>(context_, [this](const ConnectionEventArgs& event) {
                // An event that arrives after its client was removed finds no entry and is
                // dropped.
                const auto found = clients_.find(event.Sender.get());
                if (found == clients_.end()) return;
                const auto client = found->second;  // a handler may remove it
                clientEventActions_.ProcessEvent(*client, event);
            });
    }
    if (!InternOnly) OpenTransport();
    // Comes after OpenTransport, which replaces localEndPoint_ by the bound address: when port 0
    // was asked for, the system picks the port, and the registration needs the real one. Stop
    // deregisters under the same port.
    InternServer::RegisterServer(localEndPoint_.Port, protocol_, this, [this](const auto& client) {
        Accept(std::make_shared<InternConnection>(protocol_), client);
    });
}

bool BaseServer::IsListening() const {
    if (InternOnly) return clientEventQueue_ != nullptr;
    return datagramHostId_ != -1 || udpSocket_ || networkListener_.LocalEndPoint().Port != 0;
}

// Opens one transport: UseUdp wins over UseUdpStream, and TCP is the rest. The two UDP branches
// skip what is already open, so another call after a failure tries again.
void BaseServer::OpenTransport() {
    openingFailure_ = nullptr;
    try {
        if (UseUdp) {
            DatagramWorker& worker = DatagramWorker::Instance();
            if (datagramHostId_ == -1) {
                datagramHostId_ = worker.AddHost(localEndPoint_, [this](int32_t connectionId) {
                    Accept(std::make_shared<DatagramConnection>(protocol_), datagramHostId_, connectionId);
                });
            }
            localEndPoint_ = worker.Transport().LocalEndPoint(datagramHostId_);
        } else if (UseUdpStream) {
            if (!udpSocket_) {
                udpSocket_ = UdpSocket::Open(localEndPoint_);
                std::make_shared<UdpStreamDeserializer>(udpSocket_, OnOwnersThread(&BaseServer::OnUdpReceived))
                    ->BeginDeserialize();
            }
            localEndPoint_ = udpSocket_->LocalEndPoint();
        } else {
            networkListener_.Start(localEndPoint_, OnOwnersThread(&BaseServer::OnAccept));
            localEndPoint_ = networkListener_.LocalEndPoint();
        }
    } catch (const NetworkException&) {
        // A NetworkException reaches the caller of Start. Other failures are kept in
        // openingFailure_ and reported later, and Start goes on to register the in-process server.
        throw;
    } catch (...) {
        openingFailure_ = std::current_exception();
        const double now = Engine::Clock::Steady();
        // Spaces the due times of reports at least 1 apart. With nextFailureReport_ at 11 and now
        // at 10.3, the pause is 0.7 and the mark moves to 12.
        const double pause = std::max(0.0, nextFailureReport_ - now);
        nextFailureReport_ = now + pause + 1;
        failureReport_ = Engine::PoolTimer::Once(pause, [report = OnOwnersThread(&BaseServer::OnListenerException),
                                                         failure = openingFailure_] { report(failure); });
    }
}

// Wraps a method for use by other threads: the call is posted to context_ and runs there. The weak
// pointer is tested when the work runs, not when it is posted, so work still waiting after Stop
// does not touch this object. A wrapper from before a Stop stays dead after the next Start.
template <class T>
std::function<void(T)> BaseServer::OnOwnersThread(void (BaseServer::*operation)(const T&)) {
    return [this, operation, context = context_, running = std::weak_ptr(clientEventQueue_)](T argument) {
        context->Post([this, operation, running, argument = std::move(argument)] {
            if (!running.expired()) (this->*operation)(argument);
        });
    };
}

void BaseServer::OnListenerException(const Failure& failure) {
    if (sessionDumpWriter_) {
        auto event = std::make_shared<ListenerExceptionEvent>();
        event->Exception = FullTextOf(failure);
        sessionDumpWriter_->AddSessionEvent(std::move(event));
    }
    OnException.Raise(failure);
}

// The order matters: the sources of new clients close first, then the clients, and only then the
// host that their links use.
void BaseServer::Stop() {
    if (!clientEventQueue_) return;
    InternServer::DeregisterServer(localEndPoint_.Port, protocol_, this);
    networkListener_.Stop();
    RemoveAllClients();
    if (datagramHostId_ != -1) DatagramWorker::Instance().RemoveHost(std::exchange(datagramHostId_, -1));
    clientEventQueue_ = nullptr;
    if (udpSocket_) {  // after the farewells have left
        // The exchange empties udpSocket_ at once, so a later Start opens a new socket while the
        // old one still waits for the worker to close it.
        SerializerWorker::ForConnections().Add([socket = std::exchange(udpSocket_, nullptr)] { socket->Close(); });
    }
}

void BaseServer::OnAccept(const std::shared_ptr<TcpStream>& stream) {
    Accept(std::make_shared<NetworkConnection>(protocol_), stream);
}

// All UDP stream clients share one socket and are told apart by sender address. The map holds weak
// pointers, so clients_ and not this map decides how long a link lives. A datagram other than a
// hello from an unknown sender is dropped.
void BaseServer::OnUdpReceived(const UdpStreamDeserializer::Datagram& datagram) {
    auto link = udpClientConnections_[datagram.Sender].lock();
    const bool isHello = dynamic_cast<const UdpStreamProtocol::ClientHello*>(datagram.Content.get());
    if (isHello && !(link && link->IsNew())) {  // the network may bring the same hello twice
        const auto former = clients_.find(link.get());
        if (former != clients_.end()) {
            // The copied pointer keeps the Client alive, since LoseClient erases the map entry and
            // still needs the name afterwards.
            LoseClient(*std::shared_ptr(former->second), MakeFailure(FailureKind::IO, "the client has come again"));
        }
        link = std::make_shared<UdpConnection>(protocol_);
        udpClientConnections_[datagram.Sender] = link;
        Accept(link, udpSocket_, datagram.Sender);
    }
    // A new link gets its own hello here as well, after Accept has connected it.
    if (link) link->OnUdpReceived(*datagram.Content);
    // Also removes the empty entry that the look-up above creates for an unknown sender.
    std::erase_if(udpClientConnections_, [](const auto& connection) { return connection.second.expired(); });
}

template <class TLink, class... TPeer>
void BaseServer::Accept(const std::shared_ptr<TLink>& link, const TPeer&... peer) {
    const auto client = std::make_shared<Client>();
    client->Link = link;
    client->DumpId = std::to_string(++lastDumpId_);
    Record<AcceptEvent>(*client, [](AcceptEvent&) {});
    clients_.emplace(link.get(), client);
    // Registered before Connect, so that events raised while connecting already have a receiver.
    clientEventQueue_->Register(*link);
    try {
        link->Timeout = Timeout;
        link->MessagesPerStep = MessagesPerStep;
        link->Connect(peer...);
        client->Name = CreateClientIdentifier();
        FireOnClientAccepted(client->Name, *link);
        // The hook may have removed the client; going on would start a link that is already
        // closed.
        if (!clients_.contains(link.get())) return;
        // The proxy string precedes TLS on the wire, so it is read first. The handlers in
        // SetClientActions take up the remaining steps when it has arrived.
        if (expectProxyString_) {
            link->BeginReceiveProxyString();
        } else if (certificate_) {
            link->StartSSLAuthenticateAsServer(certificate_);
        } else {
            AddClient(*client);
        }
    } catch (const std::exception& exception) {
        serverLog.Error("exception while accepting a client", exception);
        LoseClient(*client, std::current_exception());
    }
}

void BaseServer::AddClient(Client& client) {
    {
        // The lock ends before the hook runs, because a hook that calls Send takes mutex_ again.
        // The entry is made first so that such a Send finds the link.
        const std::lock_guard lock(mutex_);
        clientConnections_[client.Name.get()] = client.Link;
    }
    client.Link->BeginReceive();
    FireOnClientAdded(client.Name, client.ProxyString.get());
}

// Reports the loss only if the client was in clientConnections_: one that fails during the proxy
// or TLS step goes unreported, and a second call for the same client reports nothing.
void BaseServer::LoseClient(Client& client, const Failure& exception) {
    if (CloseClient(client)) FireOnClientLost(client.Name, exception);
}

// The caller must hold a shared pointer to the client, because erase drops the map's share and the
// name is read after it. Returns whether the client had been added.
bool BaseServer::CloseClient(const Client& client) {
    const auto link = client.Link;
    clients_.erase(link.get());
    bool wasAdded;
    {
        const std::lock_guard lock(mutex_);
        wasAdded = clientConnections_.erase(client.Name.get()) > 0;
    }
    // Closed last and outside the lock: with both entries gone, events that follow from closing
    // find no client.
    link->Close();
    return wasAdded;
}

void BaseServer::SetClientActions() {
    const auto onEnd = [this](Client& client, const ConnectionEndedEventArgs& event) {
        Record<ConnectionLostEvent>(client, [&](ConnectionLostEvent& record) {
            if (event.Exception) record.Exception = FullTextOf(event.Exception);
        });
        LoseClient(client, event.Exception);
    };
    // ActionSwitch matches the exact class only, so the shared handler is set for both classes;
    // setting it for their base would catch neither.
    clientEventActions_.SetAction<ConnectionLostEventArgs>(onEnd);
    clientEventActions_.SetAction<ConnectionExceptionEventArgs>(onEnd);

    clientEventActions_.SetAction<ProxyStringEventArgs>([this](Client& client, const ProxyStringEventArgs& event) {
        Record<ProxyStringEvent>(client,
                                 [&](ProxyStringEvent& record) { record.ProxyString = event.ProxyString->ToString(); });
        client.ProxyString = event.ProxyString;
        // Takes the same choice as Accept does without a proxy string. The string stays in the
        // client until AddClient passes it to the hook.
        certificate_ ? client.Link->StartSSLAuthenticateAsServer(certificate_) : AddClient(client);
    });
    clientEventActions_.SetAction<SSLStreamEstablishedEventArgs>(
        [this](Client& client, const SSLStreamEstablishedEventArgs&) {
            Record<SSLStreamEstablishedEvent>(client, [](SSLStreamEstablishedEvent&) {});
            AddClient(client);
        });

    clientEventActions_.SetAction<MessageReceivedEventArgs>(
        [this](Client& client, const MessageReceivedEventArgs& event) {
            // Recorded before the hook runs, so a message whose handling throws is in the dump
            // too.
            Record<MessageReceivedEvent>(client, [&](MessageReceivedEvent& record) {
                record.Message = RootBytes(protocol_.Incoming, *event.Message);
            });
            HandleMessage(client, event.Message, "OnMessageReceived", &BaseServer::FireOnClientMessageReceived);
        });
    clientEventActions_.SetAction<MessageSentEventArgs>([this](Client& client, const MessageSentEventArgs& event) {
        HandleMessage(client, event.Message, "OnMessageSent", &BaseServer::FireOnClientMessageSent);
    });
}

// An exception from a hook costs only this client its connection; the server goes on with the
// others.
void BaseServer::HandleMessage(Client& client, const MessagePointer& message, const char* step,
                               void (BaseServer::*fire)(const Identity&, const MessagePointer&)) {
    try {
        (this->*fire)(client.Name, message);
    } catch (const std::exception& exception) {
        serverLog.Error(std::string("Exception in ") + step, exception);
        LoseClient(client, std::current_exception());
    }
}

// fill runs only when a dump is written, so costly work such as encoding a message belongs inside
// it.
template <class TRecord, class TFill>
void BaseServer::Record(const Client& client, const TFill& fill) {
    if (!sessionDumpWriter_) return;
    auto record = std::make_shared<TRecord>();
    record->Id = client.DumpId;
    fill(*record);
    sessionDumpWriter_->AddSessionEvent(std::move(record));
}

// The key is the address of the client's identity object. The shared pointer is copied under the
// lock, so the link outlives a removal on another thread while the caller uses it.
std::shared_ptr<Connection> BaseServer::LinkOf(const void* client) const {
    const std::lock_guard lock(mutex_);
    const auto found = clientConnections_.find(client);
    return found == clientConnections_.end() ? nullptr : found->second;
}

// A message to a client that is not yet added or already gone is dropped silently.
void BaseServer::Send(const void* client, std::shared_ptr<const Message> message) {
    if (const auto link = LinkOf(client)) link->Write(std::move(message));
}

// Searches clients_, so it also finds clients still in the proxy or TLS step. FireOnClientLost is
// not called, as the caller asked for the removal.
void BaseServer::Remove(const void* client) {
    for (const auto& [link, record] : clients_) {
        if (record->Name.get() != client) continue;
        CloseClient(*std::shared_ptr(record));
        // CloseClient has erased the entry the loop stands on, so the loop must not go on.
        return;
    }
}

void BaseServer::RemoveAllClients() {
    while (!clients_.empty()) CloseClient(*std::shared_ptr(clients_.begin()->second));
}

// The copy keeps the context alive if a handler destroys this server during the call.
void BaseServer::ProcessEvents() { std::shared_ptr(context_)->ProcessEvents(); }

int32_t BaseServer::LastEventQueueSize() const { return context_->LastEventQueueSize(); }

// Counts only clients now in clientConnections_, so the byte totals fall when a client leaves.
template <class T>
T BaseServer::Sum(T (Connection::*value)() const) const {
    const std::lock_guard lock(mutex_);
    T sum = 0;
    for (const auto& [name, link] : clientConnections_) sum += (link.get()->*value)();
    return sum;
}

int64_t BaseServer::BytesReceived() const { return Sum(&Connection::BytesReceived); }
int64_t BaseServer::BytesSent() const { return Sum(&Connection::BytesSent); }
int32_t BaseServer::PendingMessages() const { return Sum(&Connection::PendingMessageToSend); }

}  // namespace Vornholt::Net
