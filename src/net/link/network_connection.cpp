/*
 * Carries messages over TCP with callbacks that may come at any time. Each connect creates a Link,
 * which the callbacks remember; under mutex_ they compare it with link_ and give up if it has been
 * replaced. Reading is a chain in which each message handled by OnMessageDeserialized asks for the
 * next through ReadOn. Writing goes through a worker that encodes, then the stream, then
 * OnMessageSerialized. InternClose detaches the link at once but lets pending writes finish in
 * closing_. After connecting, and after TLS if wanted, the owner must call BeginReceive to get
 * messages.
 */
#include "net/link/network_connection.h"

#include "engine/core/log_throttle.h"
#include "engine/core/time.h"
#include "net/link/begin_wire_stream_deserializer.h"
#include "net/link/serializer_worker.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net {

namespace {

const Engine::Logger connectionLog = Engine::Logger::Get("NetworkConnection");
// Shared by all connections, so that failures spread over many of them are throttled together.
Engine::LogThrottle failedHandshakes;

/// How long a closed connection may take for what was written before; a peer that reads nothing would hold it for ever.
constexpr double longestFarewell = 10;

constexpr int64_t mostUnhandledBytes = 8 * 1024 * 1024;

}  // namespace

NetworkConnection::~NetworkConnection() { InternClose(); }

NetworkConnection::LinkPointer NetworkConnection::NewLink() {
    if (link_) throw NetworkException(FailureKind::InvalidOperation, "already has a socket");
    link_ = std::make_shared<Link>();
    return link_;
}

void NetworkConnection::Connect(const std::string& host, int32_t port) {
    const std::lock_guard lock(mutex_);
    const LinkPointer link = NewLink();
    // Set before the watch starts: counted from 0, the silence could exceed the timeout at the
    // first check.
    link->LastAlive = Engine::Clock::Steady();
    if (ConnectTimeout != -1) WatchSilence<ConnectionFailedEventArgs>(link, ConnectTimeout);
    link->Stream = TcpStream::Connect(host, port, [self = Self(), link](const Failure& failure) {
        const std::lock_guard lock(self->mutex_);
        if (link != self->link_) return;
        if (!failure) return self->Establish(link);
        // Detached before the event goes out, so that a new Connect in answer to it does not meet
        // the old socket.
        self->InternClose();
        self->Raise<ConnectionFailedEventArgs>(failure);
    });
}

void NetworkConnection::Connect(std::shared_ptr<TcpStream> accepted) {
    if (!accepted) throw NetworkException(FailureKind::MissingArgument, "socket is null");
    const std::lock_guard lock(mutex_);
    const LinkPointer link = NewLink();
    link->Stream = std::move(accepted);
    Establish(link);
}

void NetworkConnection::Establish(const LinkPointer& link) {
    // Ends the watch over the connect. With a Timeout of -1 nothing would replace it, and it would
    // later report a failed connect on an established link.
    link->TimeoutTimer = {};
    link->LastAlive = Engine::Clock::Steady();
    link->Local = link->Stream->LocalEndPoint();
    link->Remote = link->Stream->RemoteEndPoint();
    if (Timeout != -1) WatchSilence<ConnectionLostEventArgs>(link, Timeout);
    Raise<ConnectionEstablishedEventArgs>();
}

template <class TEvent>
void NetworkConnection::WatchSilence(const LinkPointer& link, int64_t timeout) {
    // The silence is noticed up to about one interval late: a timeout of 10000 ms is checked every
    // 1.25 s and so takes effect after 10 to 11.25 s.
    constexpr int checksPerTimeout = 8;
    // The link owns this timer, so the callback holds it weakly; otherwise the two would keep each
    // other alive.
    link->TimeoutTimer =
        Engine::PoolTimer::Every(static_cast<double>(timeout) / 1000 / checksPerTimeout,
                                 [weakSelf = WeakSelf(), weakLink = std::weak_ptr(link), timeout] {
                                     const auto self = weakSelf.lock();
                                     const LinkPointer link = weakLink.lock();
                                     if (!self || !link) return;
                                     const std::lock_guard lock(self->mutex_);
                                     // While the owner is behind, nothing is read, so the silence
                                     // is ours and not the peer's.
                                     if (link != self->link_ || link->AwaitsOwner ||
                                         (Engine::Clock::Steady() - link->LastAlive) * 1000 < timeout)
                                         return;
                                     self->InternClose();
                                     self->Raise<TEvent>(MakeFailure(FailureKind::TimeOut, "time out"));
                                 });
}

void NetworkConnection::StartSSLAuthenticateAsClient(std::shared_ptr<const Certificate> pinned) {
    Authenticate(TlsSide::Client, std::move(pinned));
}

void NetworkConnection::StartSSLAuthenticateAsServer(std::shared_ptr<const Certificate> own) {
    Authenticate(TlsSide::Server, std::move(own));
}

void NetworkConnection::Authenticate(TlsSide side, std::shared_ptr<const Certificate> certificate) {
    const std::lock_guard lock(mutex_);
    if (!link_) return;
    link_->Stream->Authenticate(
        side, std::move(certificate), [self = Self(), link = link_, side](const Failure& failure) {
            // Done outside the lock and before the link is compared, so a failure is logged even
            // if the link was closed meanwhile.
            if (failure && side == TlsSide::Server)
                failedHandshakes.Log(connectionLog, Engine::LogLevel::Error,
                                     "Exception in OnAuthenticateAsServer " + FullTextOf(failure));
            const std::lock_guard lock(self->mutex_);
            if (link != self->link_) return;
            if (!failure) return self->Raise<SSLStreamEstablishedEventArgs>();
            self->InternClose();
            self->Raise<ConnectionExceptionEventArgs>(failure);
        });
}

void NetworkConnection::BeginReceiveProxyString() {
    const std::lock_guard lock(mutex_);
    if (!link_) return;
    InternClose();
    Raise<ConnectionExceptionEventArgs>(MakeFailure(FailureKind::Other, "no reader for proxy strings"));
}

void NetworkConnection::BeginReceive() {
    const std::lock_guard lock(mutex_);
    if (!link_) return;
    // One reader per link; a second call only asks it for the next message.
    if (!link_->Reader) {
        link_->Reader = std::make_shared<BeginWireStreamDeserializer>(
            link_->Stream, protocol_.Incoming,
            [weakSelf = WeakSelf(), weakLink = std::weak_ptr(link_)](std::shared_ptr<const Message> message,
                                                                     const Failure& failure) {
                const auto self = weakSelf.lock();
                const LinkPointer link = weakLink.lock();
                if (self && link) self->OnMessageDeserialized(link, std::move(message), failure);
            },
            protocol_.IncomingFrameLimit);
    }
    link_->Reader->BeginDeserialize();
}

void NetworkConnection::OnMessageDeserialized(const LinkPointer& link, std::shared_ptr<const Message> message,
                                              const Failure& failure) {
    const std::lock_guard lock(mutex_);
    if (link != link_) return;
    if (failure) return CloseAfter(failure);
    // Only a complete message counts as a sign of life, so one frame must arrive whole within the
    // timeout.
    link->LastAlive = Engine::Clock::Steady();
    // Raised before ReadOn, so that this message is among those WhenHandled waits for.
    Raise<MessageReceivedEventArgs>(std::move(message));
    ReadOn(link);
}

void NetworkConnection::ReadOn(const LinkPointer& link) {
    ++link->UnhandledMessages;
    // No more is read ahead than one step of the owner handles: no peer shall fill our memory.
    link->AwaitsOwner = link->UnhandledMessages >= MessagesPerStep ||
                        link->Reader->BytesReceived() - link->BytesHandled >=
                            std::min<int64_t>(protocol_.IncomingFrameLimit, mostUnhandledBytes);
    if (!link->AwaitsOwner) return link->Reader->BeginDeserialize();
    WhenHandled([weakSelf = WeakSelf(), weakLink = std::weak_ptr(link)] {
        const auto self = weakSelf.lock();
        const LinkPointer link = weakLink.lock();
        if (!self || !link) return;
        const std::lock_guard lock(self->mutex_);
        if (link != self->link_) return;
        link->AwaitsOwner = false;
        link->UnhandledMessages = 0;
        link->BytesHandled = link->Reader->BytesReceived();
        // The pause must not count as silence, or the next check could drop a peer that was merely
        // not being read.
        link->LastAlive = Engine::Clock::Steady();
        link->Reader->BeginDeserialize();
    });
}

void NetworkConnection::Write(std::shared_ptr<const Message> message) {
    const std::lock_guard lock(mutex_);
    if (!link_) return;
    // Counted before the worker starts, so that InternClose also waits for messages that are not
    // encoded yet.
    ++link_->PendingMessageToSend;
    SerializerWorker::ForConnections().Add([self = Self(), link = link_, message = std::move(message)] {
        try {
            const auto encoded = self->protocol_.Outgoing.Encode(*message);
            // The pointer refers to the frame but shares ownership of the whole encoded message,
            // which keeps the bytes alive during the write.
            link->Stream->BeginWrite({encoded, &encoded->Frame},
                                     [self, link, message, size = encoded->Frame.size()](const Failure& failure) {
                                         self->OnMessageSerialized(link, message, size, failure);
                                     });
        } catch (...) {
            // An encoding failure takes the path of a failed write: the message is counted off and
            // the link closes.
            self->OnMessageSerialized(link, message, 0, std::current_exception());
        }
    });
}

void NetworkConnection::OnMessageSerialized(const LinkPointer& link, const std::shared_ptr<const Message>& message,
                                            size_t size, const Failure& failure) {
    const std::lock_guard lock(mutex_);
    --link->PendingMessageToSend;
    if (link != link_) {
        // A detached link closes its stream after its last write or its first failure. With three
        // writes pending, two successes return here and the third goes on to close.
        if (!failure && link->PendingMessageToSend > 0) return;
        link->Stream->Close();
        // By now closing_ may hold a later link, which must stay.
        if (link == closing_) closing_ = nullptr;
        return;
    }
    if (failure) return CloseAfter(failure);
    link->BytesSent += static_cast<int64_t>(size);
    Raise<MessageSentEventArgs>(message);
}

void NetworkConnection::CloseAfter(const Failure& failure) {
    InternClose();
    switch (KindOf(failure)) {
        case FailureKind::Closed:
            return;  // the echo of our own close
        case FailureKind::IO:
            return Raise<ConnectionLostEventArgs>(failure);
        default:
            return Raise<ConnectionExceptionEventArgs>(failure);
    }
}

void NetworkConnection::Close() {
    const std::lock_guard lock(mutex_);
    InternClose();
}

void NetworkConnection::InternClose() {
    if (!link_) return;
    if (link_->PendingMessageToSend == 0) {
        // There is no stream yet if the connect ended before TcpStream::Connect returned one.
        if (link_->Stream) link_->Stream->Close();
    } else {
        // Only one detached link is kept: closing another with writes pending cuts the older one
        // off.
        if (closing_) closing_->Stream->Close();
        closing_ = link_;
        // Replaces the silence watch. It holds the stream alone, since holding the link would make
        // a cycle with the timer inside it.
        link_->TimeoutTimer = Engine::PoolTimer::Once(longestFarewell, [stream = link_->Stream] { stream->Close(); });
    }
    link_ = nullptr;
}

EndPoint NetworkConnection::LocalEndPoint() const {
    const std::lock_guard lock(mutex_);
    return link_ ? link_->Local : EndPoint();
}

EndPoint NetworkConnection::RemoteEndPoint() const {
    const std::lock_guard lock(mutex_);
    return link_ ? link_->Remote : EndPoint();
}

// The counters belong to the link: they start anew with each connect and read 0 without one, this
// one also until BeginReceive.
int64_t NetworkConnection::BytesReceived() const {
    const std::lock_guard lock(mutex_);
    return link_ && link_->Reader ? link_->Reader->BytesReceived() : 0;
}

int64_t NetworkConnection::BytesSent() const {
    const std::lock_guard lock(mutex_);
    return link_ ? link_->BytesSent : 0;
}

int32_t NetworkConnection::PendingMessageToSend() const {
    const std::lock_guard lock(mutex_);
    return link_ ? link_->PendingMessageToSend : 0;
}

}  // namespace Vornholt::Net
