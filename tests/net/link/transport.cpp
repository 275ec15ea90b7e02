/*
 * Maps each Transport to the server settings, connection class and connect call it needs, so that
 * one test body can run over all of them. It also holds the echo server, the text by which a child
 * process tells its address, and the order of one pass over the links.
 */
#include "net/link/transport.h"

#include <iostream>
#include <iterator>
#include <sstream>

#include "net/link/datagram_connection.h"
#include "net/link/datagram_worker.h"
#include "net/link/intern_connection.h"
#include "net/link/network_connection.h"
#include "net/link/test_certificate.h"
#include "net/link/test_protocol.h"
#include "net/link/udp_stream/udp_connection.h"

namespace Vornholt::Net::Test {

std::string NameOf(Transport transport) {
    // Indexed by the value of the enum, so the names must keep its order.
    constexpr const char* names[] = {"Tcp", "Tls", "Intern", "Datagram", "UdpStream"};
    return names[static_cast<int>(transport)];
}

void Start(BaseServer& server, Transport transport) {
    server.InternOnly = transport == Transport::Intern;
    server.UseUdp = transport == Transport::Datagram;
    server.UseUdpStream = transport == Transport::UdpStream;
    // Port 0 lets the system choose a free one, so callers must ask LocalEndPoint afterwards.
    // Intern has a fixed number instead, and two Intern servers therefore collide.
    server.Start({"127.0.0.1", server.InternOnly ? 7100 : 0},
                 transport == Transport::Tls ? ServerCertificate() : nullptr);
}

std::shared_ptr<Connection> NewConnection(Transport transport) {
    switch (transport) {
        case Transport::Tcp:
        case Transport::Tls:
            // The same class for both; whether TLS is used is decided in Connect.
            return std::make_shared<NetworkConnection>(clientProtocol);
        case Transport::Intern:
            return std::make_shared<InternConnection>(clientProtocol);
        case Transport::Datagram:
            return std::make_shared<DatagramConnection>(clientProtocol);
        case Transport::UdpStream:
            return std::make_shared<UdpConnection>(clientProtocol);
    }
    return nullptr;
}

void Connect(GenericClient& client, Transport transport, int32_t port) {
    // A certificate set before stays, as with one read from a child process.
    if (!client.ReferenceSslCertificate) client.ReferenceSslCertificate = ServerCertificate();
    transport == Transport::Tls ? client.ConnectSSL("127.0.0.1", port) : client.Connect("127.0.0.1", port);
}

EchoServer::EchoServer() : GenericServer(serverProtocol) {
    answers_ = OnClientMessageReceived.Subscribe([this](const Client& client, const auto& message) {
        // The cast is unchecked, so clients of this server may send nothing but Say.
        const auto& say = static_cast<const ToServer::Say&>(*message);
        Send(client, Echo(say.Number, say.Text));
    });
}

void Address::Print(const BaseServer& server) {
    std::cout << "\nport " << server.LocalEndPoint().Port << "\ncertificate ";
    // Bytes go out as decimal numbers, because as characters they could break the line. The name
    // is qualified since the member ServerCertificate hides the function.
    for (const int byte : Test::ServerCertificate()->Raw()) std::cout << byte << ' ';
    // Flushes, as the parent is waiting for this line.
    std::cout << std::endl;
}

Address Address::Read(ChildProcess& server) {
    // Reads in the order in which Print writes. The certificate comes without its key, which a
    // client does not need.
    const int32_t port = std::stoi(server.Read("port "));
    std::istringstream text(server.Read("certificate "));
    const std::vector<int> raw{std::istream_iterator<int>(text), {}};
    return {port, std::make_shared<Certificate>(Bytes(raw.begin(), raw.end()))};
}

void Pass(const std::function<void()>& processEvents) {
    // The worker has a turn before and after the handlers, so what they send can leave in the same
    // pass.
    DatagramWorker::Instance().ProcessEvents();
    processEvents();
    DatagramWorker::Instance().ProcessSendEvents();
}

}  // namespace Vornholt::Net::Test
