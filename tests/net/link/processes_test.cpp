/*
 * Runs the server in a child process, lets a client exchange growing messages with it, then kills
 * the child and expects the client to notice. The child is started with a filter for the same test
 * and parameter; there IsChild sends it into Serve, which prints port and certificate for the
 * parent to read. After that the two share nothing but the link.
 */
#include <gmock/gmock.h>

#include "engine/core/time.h"
#include "net/link/child_process.h"
#include "net/link/test_protocol.h"
#include "net/link/transport.h"

// Client and server as two processes, one of which dies.
namespace Vornholt::Net::Test {
namespace {

class Processes : public testing::TestWithParam<Transport> {};

INSTANTIATE_TEST_SUITE_P(All, Processes,
                         testing::Values(Transport::Tcp, Transport::Tls, Transport::Datagram, Transport::UdpStream),
                         [](const auto& test) { return NameOf(test.param); });

/// What the other process does: it answers until it is killed.
void Serve(Transport transport) {
    EchoServer server;
    Start(server, transport);
    Address::Print(server);
    // The condition is never true, so the loop ends with the kill or, if none comes, when
    // PumpUntil gives up after ten seconds. A forgotten child does not stay around.
    PumpUntil([&] { Pass([&] { server.ProcessEvents(); }); }, [] { return false; });
}

TEST_P(Processes, ExchangeMessagesUntilOneIsKilled) {
    if (ChildProcess::IsChild()) return Serve(GetParam());
    ChildProcess child({"--gtest_filter=*ExchangeMessagesUntilOneIsKilled/" + NameOf(GetParam())});
    const Address address = Address::Read(child);

    GenericClient client(NewConnection(GetParam()));
    client.ReferenceSslCertificate = address.ServerCertificate;
    int32_t last = 0;
    std::string end;
    client.EventActions.SetAction<MessageReceivedEventArgs>([&](const MessageReceivedEventArgs& event) {
        const auto& echo = static_cast<const ToClient::Echo&>(*event.Message);
        EXPECT_EQ(echo.Number, last + 1);
        last = echo.Number;
        // Each echo triggers the next message: Echo 1 sends Say 2 with one character, Echo 99
        // sends Say 100 with 99. With one message under way at a time, a lost one stops the chain
        // and a repeated one fails the check above.
        client.Send(Say(last + 1, std::string(last, 'x')));
    });
    const auto onEnd = [&](const ConnectionEndedEventArgs& event) { end = TextOf(event.Exception); };
    client.EventActions.SetAction<ConnectionLostEventArgs>(onEnd);
    client.EventActions.SetAction<ConnectionExceptionEventArgs>(onEnd);
    client.EventActions.SetAction<ConnectionEstablishedEventArgs>(
        [&](const ConnectionEstablishedEventArgs&) { client.Send(Say(1)); });
    Connect(client, GetParam(), address.Port);

    const auto pass = [&] { Pass([&] { client.ProcessEvents(); }); };
    EXPECT_TRUE(PumpUntil(pass, [&] { return last >= 100; }));
    EXPECT_EQ(end, "");

    child.Kill();
    // Without a connection of the system's only silence tells, and a test does not wait for that.
    const bool hasSocket = GetParam() == Transport::Tcp || GetParam() == Transport::Tls;
    const auto passFaster = [&] {
        // One second more in each pass, so a minute of silence takes 60 passes. PumpUntil measures
        // its own limit with the real clock and is not affected.
        if (!hasSocket) Engine::Clock::SetSteady(Engine::Clock::Steady() + 1);
        pass();
    };
    EXPECT_TRUE(PumpUntil(passFaster, [&] { return client.ConnectionState() == ClientConnectionState::Closed; }));
    Engine::Clock::SetSteady(std::nullopt);
    EXPECT_NE(end, "");
}

}  // namespace
}  // namespace Vornholt::Net::Test
