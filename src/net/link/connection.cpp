#include "net/link/connection.h"

#include <limits>

#include "net/link/engine_synchronization_context.h"
#include "net/link/protocol_filter.h"

namespace Vornholt::Net {

namespace {

[[noreturn]] void FailNotImplemented() {
    throw NetworkException(FailureKind::InvalidOperation, "not implemented on this transport");
}

EngineSynchronizationContext::Lane LaneOf(const Connection& connection) {
    return {&connection, connection.MessagesPerStep};
}

void LogMessage(const Connection& connection, const ConnectionEventArgs& event) {
    const std::string local = connection.LocalEndPoint().ToString(), remote = connection.RemoteEndPoint().ToString();
    if (const auto* received = dynamic_cast<const MessageReceivedEventArgs*>(&event))
        return ProtocolFilter::LogIncoming(remote, local, received->Message->ToString());
    const auto* sent = dynamic_cast<const MessageSentEventArgs*>(&event);
    const bool staysInProcess = local == remote;  // then the other end has logged it
    if (sent && !staysInProcess) ProtocolFilter::LogOutgoing(local, remote, sent->Message->ToString());
}

}  // namespace

void Connection::StartSSLAuthenticateAsClient(std::shared_ptr<const Certificate>) { FailNotImplemented(); }
void Connection::StartSSLAuthenticateAsServer(std::shared_ptr<const Certificate>) { FailNotImplemented(); }
void Connection::BeginReceiveProxyString() { FailNotImplemented(); }

float Connection::PingMs() const { return std::numeric_limits<float>::quiet_NaN(); }

void Connection::AddEvent(std::shared_ptr<const ConnectionEventArgs> event) {
    if (ProtocolFilter::IsEnabled) LogMessage(*this, *event);
    if (const auto collector = collector_.lock()) collector->AddEvent(std::move(event));
}

void Connection::WhenHandled(std::function<void()> callback) {
    if (const auto collector = collector_.lock()) collector->context_->Post(std::move(callback), LaneOf(*this));
}

ConnectionEventCollector::ConnectionEventCollector(std::shared_ptr<EngineSynchronizationContext> context,
                                                   Handler onConnectionEvent)
    : context_(std::move(context)), onConnectionEvent_(std::move(onConnectionEvent)) {}

void ConnectionEventCollector::AddEvent(std::shared_ptr<const ConnectionEventArgs> event) {
    // What the owner sends does not count against its peer.
    const bool isOwn = !event->Sender || typeid(*event) == typeid(MessageSentEventArgs);
    const auto lane = isOwn ? EngineSynchronizationContext::CommonLane : LaneOf(*event->Sender);
    context_->Post(
        [collector = weak_from_this(), event = std::move(event)] {
            if (const auto alive = collector.lock()) alive->onConnectionEvent_(*event);
        },
        lane);
}

}  // namespace Vornholt::Net
