/*
 * Leads a connection from connect to close and hands its events to the owner. What the connection
 * raises is collected and reaches OnConnectionEvent within ProcessEvents; there internActions_
 * first moves connectionState_ on, then PassOn calls the owner's EventActions. With a pinned
 * certificate a TLS handshake comes between the established connection and OnReady. Unless
 * ProcessEvents is called, a connect gets no further than Connecting.
 */
#include "net/link/generic_client.h"

#include "net/link/engine_synchronization_context.h"

namespace Vornholt::Net {

GenericClient::GenericClient(std::shared_ptr<Connection> connection)
    : context_(std::make_shared<EngineSynchronizationContext>()), connection_(std::move(connection)) {
    CollectEvents();

    internActions_.SetAction<ConnectionEstablishedEventArgs>([this](const ConnectionEstablishedEventArgs& event) {
        {
            const std::lock_guard lock(mutex_);
            if (connectionState_ != ClientConnectionState::Connecting) return;  // closed since
            // The owner is told nothing yet: with TLS, OnReady waits for
            // SSLStreamEstablishedEventArgs and then reports the same event as a plain connect.
            if (pinnedCertificate_) return connection_->StartSSLAuthenticateAsClient(pinnedCertificate_);
        }
        OnReady(event);
    });
    internActions_.SetAction<SSLStreamEstablishedEventArgs>(
        [this](const SSLStreamEstablishedEventArgs& event) { OnReady(ConnectionEstablishedEventArgs(event.Sender)); });
    const auto onEnd = [this](const ConnectionEventArgs& event) {
        {
            const std::lock_guard lock(mutex_);
            // Set before the owner hears of the end, so that its handler can connect again at
            // once; Start ignores calls in any other state.
            connectionState_ = ClientConnectionState::Closed;
        }
        PassOn(event);
    };
    internActions_.SetAction<ConnectionFailedEventArgs>(onEnd);
    internActions_.SetAction<ConnectionLostEventArgs>(onEnd);
    internActions_.SetAction<ConnectionExceptionEventArgs>(onEnd);
    internActions_.SetDefaultAction([this](const ConnectionEventArgs& event) { PassOn(event); });
}

GenericClient::~GenericClient() { connection_->Close(); }

void GenericClient::Connect(const std::string& host, int32_t port) { Start(host, port, nullptr); }

void GenericClient::ConnectSSL(const std::string& host, int32_t port) {
    if (ReferenceSslCertificate) return Start(host, port, ReferenceSslCertificate);
    const std::lock_guard lock(mutex_);
    if (connectionState_ != ClientConnectionState::Closed) return;
    // Logins would travel in clear over the plain connection that is possible without it.
    eventQueue_->AddEvent(std::make_shared<ConnectionFailedEventArgs>(
        connection_, MakeFailure(FailureKind::MissingArgument, "no certificate to expect from the server")));
}

void GenericClient::Start(const std::string& host, int32_t port, std::shared_ptr<const Certificate> certificate) {
    const std::lock_guard lock(mutex_);
    if (connectionState_ != ClientConnectionState::Closed) return;
    // Closed before the collector is replaced, so that whatever closing raises does not land in
    // the new queue.
    connection_->Close();
    CollectEvents();
    pinnedCertificate_ = std::move(certificate);
    connectionState_ = ClientConnectionState::Connecting;
    try {
        connection_->Connect(host, port);
    } catch (...) {
        // The state stays Connecting until ProcessEvents reaches this event and onEnd sets Closed;
        // a further Connect before that does nothing.
        eventQueue_->AddEvent(std::make_shared<ConnectionFailedEventArgs>(connection_, std::current_exception()));
    }
}

void GenericClient::CollectEvents() {
    eventQueue_ = std::make_shared<ConnectionEventCollector>(
        context_, [this](const ConnectionEventArgs& event) { OnConnectionEvent(event); });
    eventQueue_->Register(*connection_);
}

void GenericClient::Close() {
    const std::lock_guard lock(mutex_);
    // An establishment still in the queue finds this state and is dropped, so a closed client does
    // not come up afterwards.
    connectionState_ = ClientConnectionState::Closed;
    connection_->Close();
}

void GenericClient::Send(std::shared_ptr<const Message> message) {
    const std::lock_guard lock(mutex_);
    if (connectionState_ == ClientConnectionState::Connected) connection_->Write(std::move(message));
}

// The copy keeps the context alive during the call, since a handler may drop the client and
// context_ with it.
void GenericClient::ProcessEvents() { std::shared_ptr(context_)->ProcessEvents(); }

int32_t GenericClient::LastEventQueueSize() const { return context_->LastEventQueueSize(); }

ClientConnectionState GenericClient::ConnectionState() const {
    const std::lock_guard lock(mutex_);
    return connectionState_;
}

void GenericClient::OnConnectionEvent(const ConnectionEventArgs& event) {
    const auto alive = weak_from_this().lock();  // a handler may drop the client
    internActions_.ProcessEvent(event);
}

void GenericClient::OnReady(const ConnectionEventArgs& event) {
    {
        const std::lock_guard lock(mutex_);
        if (connectionState_ != ClientConnectionState::Connecting) return;
        connection_->BeginReceive();
        // Set before PassOn, so that a Send from the owner's established handler is not dropped.
        connectionState_ = ClientConnectionState::Connected;
    }
    PassOn(event);
}

void GenericClient::PassOn(const ConnectionEventArgs& event) {
    try {
        EventActions.ProcessEvent(event);
    } catch (...) {
        const Failure failure = std::current_exception();
        // Closed before the second call, so that the handler already finds the client closed when
        // it learns of its own failure.
        Close();
        try {
            EventActions.ProcessEvent(ConnectionExceptionEventArgs(event.Sender, failure));
        } catch (...) {
            // The handler has had its chance.
        }
    }
}

}  // namespace Vornholt::Net
