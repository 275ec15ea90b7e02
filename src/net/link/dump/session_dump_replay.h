#pragma once

#include "net/link/base_server.h"
#include "net/link/dump/session_dump_reader.h"

namespace Vornholt::Net {

/// Raises on a server what the recorded clients did. They have no connection: nothing can be sent to them.
class SessionDumpReplay {
public:
    SessionDumpReplay(BaseServer& server, std::shared_ptr<SessionDumpReaderComponent> reader);

    /// False for who is not one of the replayed clients.
    bool RemoveClient(const void* client);
    void RemoveAllClients();

private:
    struct Client {
        BaseServer::Identity Name;
        std::shared_ptr<const AWSProxyString> ProxyString;
        bool IsAdded = false;
    };

    void Add(Client& client);
    void Lose(Client& client, const Failure& exception);
    /// The handler of the events of one class, which name a client that has been accepted; others are ignored.
    template <class TEvent>
    void SetClientAction(void (SessionDumpReplay::*action)(Client&, const TEvent&));

    void Replay(Client& client, const Serializer& protocol, const std::optional<Bytes>& message,
                void (BaseServer::*fire)(const BaseServer::Identity&, const BaseServer::MessagePointer&));
    void OnProxyString(Client& client, const ConnectionSerializationProtocol::ProxyStringEvent& event);
    void OnSSLStreamEstablished(Client& client,
                                const ConnectionSerializationProtocol::SSLStreamEstablishedEvent& event);
    template <class TEvent>
    void OnEnd(Client& client, const TEvent& event);
    void OnMessageReceived(Client& client, const ConnectionSerializationProtocol::MessageReceivedEvent& event);
    void OnMessageSent(Client& client, const ConnectionSerializationProtocol::MessageSentEvent& event);

    BaseServer& server_;
    const std::shared_ptr<SessionDumpReaderComponent> reader_;
    Engine::Subscription subscription_;
    ActionSwitch<ConnectionSerializationProtocol::BaseMessage> sessionDumpActions_;
    std::map<std::string, Client> clients_;  // by recorded id; they stay after their end
};

}  // namespace Vornholt::Net
