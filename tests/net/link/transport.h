#pragma once

#include "net/link/child_process.h"
#include "net/link/generic_client.h"
#include "net/link/generic_server.h"

/// One name for each way to link a client and a server.
namespace Vornholt::Net::Test {

enum class Transport { Tcp, Tls, Intern, Datagram, UdpStream };
std::string NameOf(Transport transport);

/// All of them speak `test_protocol.h`. A server over TLS shows `ServerCertificate()`.
void Start(BaseServer& server, Transport transport);
std::shared_ptr<Connection> NewConnection(Transport transport);
void Connect(GenericClient& client, Transport transport, int32_t port);

/// Answers each `Say` with the same as an `Echo`.
class EchoServer : public GenericServer<int> {
public:
    EchoServer();

private:
    Engine::Subscription answers_;
};

/// How to reach a server in a `ChildProcess`, which prints it.
struct Address {
    int32_t Port = 0;
    std::shared_ptr<const Certificate> ServerCertificate;

    static void Print(const BaseServer& server);
    static Address Read(ChildProcess& server);
};

/// One pass of what a game loop does with its links, for server and clients alike.
void Pass(const std::function<void()>& processEvents);

}  // namespace Vornholt::Net::Test
