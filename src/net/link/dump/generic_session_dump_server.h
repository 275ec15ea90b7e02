#pragma once

#include "net/link/dump/session_dump_replay.h"
#include "net/link/generic_server.h"

namespace Vornholt::Net {

/// A server that also raises what the clients of a session dump did, each event when the reader reaches it: the match
/// runs again as it was recorded. It needs the proxy and certificate settings of the recording server.
template <class TConnection>
class GenericSessionDumpServer : public GenericServer<TConnection> {
public:
    GenericSessionDumpServer(LinkProtocol protocol, bool expectProxyString,
                             std::shared_ptr<SessionDumpReaderComponent> sessionDumpReader)
        : GenericServer<TConnection>(protocol, expectProxyString), replay_(*this, std::move(sessionDumpReader)) {}

    void Stop() override {
        BaseServer::Stop();
        replay_.RemoveAllClients();
    }

private:
    void Remove(const void* client) override {
        if (!replay_.RemoveClient(client)) BaseServer::Remove(client);
    }

    SessionDumpReplay replay_;
};

}  // namespace Vornholt::Net
