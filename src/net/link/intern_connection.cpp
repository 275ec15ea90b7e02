/*
 * Joins two ends within one process by letting each raise events on the other. A server registers
 * an accept handler; a client's Connect looks it up and calls it, and the handler has to pair the
 * ends through the other Connect before it returns. From then on Write and Close work through the
 * weak remote_ pointers. There is no lock here, so both ends and the registry must stay on one
 * thread.
 */
#include "net/link/intern_connection.h"

#include <map>
#include <utility>

#include "net/wire/serializer.h"

namespace Vornholt::Net {

namespace {

struct Listener {
    const void* Server;
    InternServer::AcceptHandler OnAccept;
};

/// By port and by what the server reads, so that servers of different protocols never meet.
std::map<std::pair<int32_t, const Serializer*>, Listener>& Listeners() {
    static std::map<std::pair<int32_t, const Serializer*>, Listener> listeners;
    return listeners;
}

}  // namespace

void InternServer::RegisterServer(int32_t port, LinkProtocol protocol, const void* server, AcceptHandler onAccept) {
    // An existing entry is left as it is: a server that registers again keeps its first handler.
    const auto [listener, isNew] = Listeners().try_emplace({port, &protocol.Incoming}, Listener{server, onAccept});
    if (!isNew && listener->second.Server != server) {
        throw NetworkException(FailureKind::InvalidOperation,
                               "a server of this process listens to port " + std::to_string(port) + " already");
    }
}

void InternServer::DeregisterServer(int32_t port, LinkProtocol protocol, const void* server) {
    const auto found = Listeners().find({port, &protocol.Incoming});
    if (found != Listeners().end() && found->second.Server == server) Listeners().erase(found);
}

void InternConnection::Connect(const std::string&, int32_t port) {
    try {
        // What the client writes is what the server reads. The key compares addresses, so both
        // must use the same Serializer object.
        const auto listener = Listeners().find({port, &protocol_.Outgoing});
        if (listener == Listeners().end()) {
            throw NetworkException(FailureKind::Other, "no server at port " + std::to_string(port));
        }
        listener->second.OnAccept(std::static_pointer_cast<InternConnection>(shared_from_this()));
        // Only the server's Connect sets remote_, so it is still empty if the handler returned
        // without pairing, and expired if the server's end is gone already.
        if (remote_.expired()) throw NetworkException(FailureKind::Other, "the server refused");
    } catch (...) {
        return Raise<ConnectionFailedEventArgs>(
            MakeFailure(FailureKind::General, "Connect in InternConnection failed", std::current_exception()));
    }
    // A server that closes while accepting finds this still false, so the client gets only the
    // failed connect and no loss in addition.
    isUp_ = true;
    Raise<ConnectionEstablishedEventArgs>();
}

void InternConnection::Connect(const std::shared_ptr<InternConnection>& client) {
    remote_ = client;
    isUp_ = true;
    client->remote_ = std::static_pointer_cast<InternConnection>(shared_from_this());
}

void InternConnection::StartSSLAuthenticateAsClient(std::shared_ptr<const Certificate>) {
    Raise<SSLStreamEstablishedEventArgs>();
}
void InternConnection::StartSSLAuthenticateAsServer(std::shared_ptr<const Certificate>) {
    Raise<SSLStreamEstablishedEventArgs>();
}
void InternConnection::BeginReceiveProxyString() {
    Raise<ProxyStringEventArgs>(std::make_shared<AWSProxyString>(AWSProxyString{"TCP4", "0.0.0.0", 0, "0.0.0.0", 0}));
}

void InternConnection::Write(std::shared_ptr<const Message> message) {
    const auto remote = remote_.lock();
    if (!remote) return;
    // The other side gets its event before this side is told that the message is sent.
    remote->Raise<MessageReceivedEventArgs>(
        ThroughCodec ? protocol_.Outgoing.Decode(protocol_.Outgoing.Encode(*message)->Root()) : message);
    Raise<MessageSentEventArgs>(std::move(message));
}

void InternConnection::Close() {
    const auto remote = remote_.lock();
    remote_.reset();
    isUp_ = false;
    if (!remote) return;
    // Both ends are parted before the event goes out, so a handler that answers with Close finds
    // no remote and the calls end there. This side raises nothing for its own close.
    remote->remote_.reset();
    if (std::exchange(remote->isUp_, false))
        remote->Raise<ConnectionLostEventArgs>(MakeFailure(FailureKind::Closed, "closed"));
}

}  // namespace Vornholt::Net
