/*
 * Turns recorded events into the calls with which a server announces its clients, their messages
 * and their end. Each event from the reader is dispatched by its class, and those about a client
 * are first matched to the entry that its accept event made. `IsAdded` tracks whether the server
 * currently counts the client as present, so that additions and losses stay paired.
 */
#include "net/link/dump/session_dump_replay.h"

#include "net/wire/serializer.h"

namespace Vornholt::Net {

using namespace ConnectionSerializationProtocol;

namespace {

// A recorded end without exception text becomes a null failure.
Failure Recorded(const Text& exception) { return exception ? MakeFailure(FailureKind::Other, *exception) : nullptr; }

}  // namespace

SessionDumpReplay::SessionDumpReplay(BaseServer& server, std::shared_ptr<SessionDumpReaderComponent> reader)
    : server_(server), reader_(std::move(reader)) {
    if (!reader_) return;  // then it is an ordinary server
    subscription_ = reader_->OnSessionDumpEvent.Subscribe(
        [this](const SessionDumpReader::EventPointer& event) { sessionDumpActions_.ProcessEvent(*event); });

    sessionDumpActions_.SetAction<AcceptEvent>([this](const AcceptEvent& event) {
        Client& client = clients_[event.Id.value_or("")] = {server_.CreateClientIdentifier(), nullptr};
        // A client is announced at the last step of its set-up: here if the server expects neither
        // proxy string nor certificate, after the proxy string if it has no certificate, and
        // otherwise once the SSL stream stands.
        if (!server_.expectProxyString_ && !server_.certificate_) Add(client);
    });
    sessionDumpActions_.SetAction<ListenerExceptionEvent>(
        [this](const ListenerExceptionEvent& event) { server_.OnException.Raise(Recorded(event.Exception)); });
    SetClientAction(&SessionDumpReplay::OnProxyString);
    SetClientAction(&SessionDumpReplay::OnSSLStreamEstablished);
    SetClientAction(&SessionDumpReplay::OnEnd<ConnectionLostEvent>);
    SetClientAction(&SessionDumpReplay::OnEnd<ConnectionExceptionEvent>);
    SetClientAction(&SessionDumpReplay::OnMessageReceived);
    SetClientAction(&SessionDumpReplay::OnMessageSent);
}

// `TEvent` is deduced from the signature of the handler, so one call both picks the event class
// and binds the method. `OnEnd` is itself a template and has to be named with its class.
template <class TEvent>
void SessionDumpReplay::SetClientAction(void (SessionDumpReplay::*action)(Client&, const TEvent&)) {
    sessionDumpActions_.SetAction<TEvent>([this, action](const TEvent& event) {
        const auto client = clients_.find(event.Id.value_or(""));
        if (client != clients_.end()) (this->*action)(client->second, event);
    });
}

void SessionDumpReplay::OnProxyString(Client& client, const ProxyStringEvent&) {
    client.ProxyString = std::make_shared<AWSProxyString>();
    if (!server_.certificate_) Add(client);
}

void SessionDumpReplay::OnSSLStreamEstablished(Client& client, const SSLStreamEstablishedEvent&) { Add(client); }

template <class TEvent>
void SessionDumpReplay::OnEnd(Client& client, const TEvent& event) {
    Lose(client, Recorded(event.Exception));
}

void SessionDumpReplay::OnMessageReceived(Client& client, const MessageReceivedEvent& event) {
    Replay(client, server_.protocol_.Incoming, event.Message, &BaseServer::FireOnClientMessageReceived);
}

void SessionDumpReplay::OnMessageSent(Client& client, const MessageSentEvent& event) {
    Replay(client, server_.protocol_.Outgoing, event.Message, &BaseServer::FireOnClientMessageSent);
}

// `fire` selects the received or the sent side, and `protocol` has to be the serializer of that
// same direction. An exception, whether from decoding or from a handler of the message, ends this
// client alone and does not reach the reader.
void SessionDumpReplay::Replay(Client& client, const Serializer& protocol, const std::optional<Bytes>& message,
                               void (BaseServer::*fire)(const BaseServer::Identity&,
                                                        const BaseServer::MessagePointer&)) {
    try {
        (server_.*fire)(client.Name, protocol.Decode(message.value_or(Bytes())));
    } catch (...) {
        Lose(client, std::current_exception());
    }
}

void SessionDumpReplay::Add(Client& client) {
    // The flag is set before the server is told, so a handler that removes the client at once
    // finds it present.
    if (std::exchange(client.IsAdded, true)) {
        throw NetworkException(FailureKind::InvalidOperation, "the client of a session dump comes twice");
    }
    server_.FireOnClientAdded(client.Name, client.ProxyString.get());
}

void SessionDumpReplay::Lose(Client& client, const Failure& exception) {
    // The flag is cleared first, so a second end, such as a recorded one after a failed message,
    // raises nothing.
    if (std::exchange(client.IsAdded, false)) server_.FireOnClientLost(client.Name, exception);
}

bool SessionDumpReplay::RemoveClient(const void* client) {
    for (auto& [id, candidate] : clients_) {
        // Also false for a replayed client that is no longer present; `GenericSessionDumpServer`
        // then hands the call to `BaseServer`.
        if (candidate.Name.get() == client) return std::exchange(candidate.IsAdded, false);
    }
    return false;
}

void SessionDumpReplay::RemoveAllClients() {
    // No loss is raised for these clients, and an end recorded later stays silent as well.
    for (auto& [id, client] : clients_) client.IsAdded = false;
}

}  // namespace Vornholt::Net
