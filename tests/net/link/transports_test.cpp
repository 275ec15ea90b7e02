/*
 * Runs the same checks of order, logging, closing, failure and fairness over the five transports.
 * The fixture starts a server for the parameter, keeps the list of players as they join and are
 * lost, and records the numbers that arrive on each side. A test makes its clients with NewClient,
 * so that Pump serves them too, and then compares these records. Where a transport cannot keep a
 * promise or words a failure differently, the test says so by a condition on the parameter.
 */
#include <gmock/gmock.h>

#include <mutex>

#include "engine/core/time.h"
#include "net/link/protocol_filter.h"
#include "net/link/test_protocol.h"
#include "net/link/transport.h"

// What holds over every transport.
namespace Vornholt::Net::Test {
namespace {

using testing::ElementsAre;

struct TransportPlayer {
    std::vector<int32_t> Numbers;
};

struct TestClient : GenericClient {
    explicit TestClient(Transport transport) : GenericClient(NewConnection(transport)) {
        // The client receives nothing but Echo from this server, so the cast needs no check. A
        // test that sets its own action for messages must not count on Numbers.
        EventActions.SetAction<MessageReceivedEventArgs>([this](const MessageReceivedEventArgs& event) {
            Numbers.push_back(static_cast<const ToClient::Echo&>(*event.Message).Number);
        });
        EventActions.SetAction<ConnectionLostEventArgs>([this](const ConnectionLostEventArgs&) { ++Losses; });
    }

    std::vector<int32_t> Numbers;
    int Losses = 0;
};

class Transports : public testing::TestWithParam<Transport> {
protected:
    Transports() {
        added = server.OnClientAdded.Subscribe(
            [this](const auto& player, const AWSProxyString*) { players.push_back(player), ++joined; });
        // Players are kept in the order of joining, and erasing one moves those behind it forward.
        // An index into `players` is therefore good only until the next loss.
        lost =
            server.OnClientLost.Subscribe([this](const auto& player, const Failure&) { std::erase(players, player); });
        received = server.OnClientMessageReceived.Subscribe([](const auto& player, const auto& message) {
            player->Numbers.push_back(static_cast<const ToServer::Say&>(*message).Number);
        });
        // Comes after the subscriptions, so no client can join unseen.
        Start(server, GetParam());
    }

    std::shared_ptr<TestClient> NewClient() { return clients.emplace_back(std::make_shared<TestClient>(GetParam())); }

    void Connect(TestClient& client) {
        // `joined` only grows, unlike the size of `players`, so a new join shows even if an
        // earlier player is lost in the same pass.
        const int before = joined;
        // Qualified, because this method hides the free function of the same name.
        Net::Test::Connect(client, GetParam(), server.LocalEndPoint().Port);
        EXPECT_TRUE(
            Pump([&] { return client.ConnectionState() == ClientConnectionState::Connected && joined > before; }));
    }

    bool Pump(const std::function<bool()>& done) {
        const auto processEvents = [this] {
            server.ProcessEvents();
            // Only clients from NewClient are in this list; one made otherwise would never get its
            // events.
            for (const auto& client : clients) client->ProcessEvents();
        };
        return PumpUntil([&] { Pass(processEvents); }, done);
    }

    GenericServer<TransportPlayer> server{serverProtocol};
    Engine::Subscription added, lost, received;
    std::vector<std::shared_ptr<TransportPlayer>> players;
    int joined = 0;
    std::vector<std::shared_ptr<TestClient>> clients;
};

INSTANTIATE_TEST_SUITE_P(All, Transports,
                         testing::Values(Transport::Tcp, Transport::Tls, Transport::Intern, Transport::Datagram,
                                         Transport::UdpStream),
                         [](const auto& test) { return NameOf(test.param); });

TEST_P(Transports, CarryMessagesOfAnySizeInOrderBothWays) {
    const auto client = NewClient();
    Connect(*client);
    const int32_t largest = GetParam() == Transport::UdpStream ? 60000 : 300000;  // a UDP packet holds 64 KiB
    const std::vector<int32_t> sizes = {0, 10, 477, 478, 1000, largest, 1};
    for (const int32_t size : sizes) {
        // The number repeats the size, so the lists compared at the end tell both that nothing is
        // missing and that nothing has overtaken. The 1 behind the largest message is there to
        // catch a small one that slips past a big one.
        client->Send(Say(size, std::string(size, 'x')));
        server.Send(players[0], Echo(size, std::string(size, 'x')));
    }
    EXPECT_TRUE(Pump([&] { return players[0]->Numbers.size() == 7 && client->Numbers.size() == 7; }));
    EXPECT_EQ(players[0]->Numbers, sizes);
    EXPECT_EQ(client->Numbers, sizes);
}

TEST_P(Transports, LogEachMessageInOneLineInEachProcess) {
    const auto client = NewClient();
    Connect(*client);
    std::vector<std::string> expected = {";IN;two lines"}, lines;
    // Server and client share this process and its log. Where the message leaves through a real
    // link both sides note it, within the process only the receiver does.
    if (GetParam() != Transport::Intern) expected.push_back(";OUT;two lines");  // to what could be another process
    // Lines can be written by other threads than the one that pumps, so writing and counting take
    // the same lock.
    std::mutex mutex;
    const auto write = [&](const std::string& line) {
        const std::lock_guard lock(mutex);
        // Drops what comes before the second semicolon: "a;b;IN;two lines" becomes ";IN;two
        // lines". The line break in the text must have turned into a space by then.
        lines.push_back(line.substr(line.find(';', line.find(';') + 1)));
    };
    Engine::AddLogOutput({"%message", {ProtocolFilter::Create(ProtocolFilter::ProtocolPassThrough)}, write});
    ProtocolFilter::IsEnabled = true;
    client->Send(Say(1, "two\nlines"));
    EXPECT_TRUE(Pump([&] {
        const std::lock_guard lock(mutex);
        return lines.size() == expected.size();
    }));
    ProtocolFilter::IsEnabled = false;
    Engine::ResetLogOutputs();
    // The two lines may come in either order.
    EXPECT_THAT(lines, testing::UnorderedElementsAreArray(expected));
}

TEST_P(Transports, DeliverWhatWasWrittenBeforeTheClose) {
    if (GetParam() == Transport::Datagram || GetParam() == Transport::UdpStream) return;  // closed is closed
    const auto client = NewClient();
    Connect(*client);
    // Keeps the player alive, as the list is empty by the time its messages are counted.
    const auto player = players[0];
    for (int32_t i = 0; i < 100; ++i) client->Send(Say(i, std::string(10000, 'x')));
    // Called with about 1 MB just handed over and no pass in between, so the close must wait for
    // the data. The server in turn must handle all 100 messages before it reports the loss.
    client->Close();
    EXPECT_TRUE(Pump([&] { return players.empty(); }));
    EXPECT_EQ(player->Numbers.size(), 100u);
}

TEST_P(Transports, TellTheOtherSideOfAClose) {
    const auto leaving = NewClient(), removed = NewClient(), staying = NewClient();
    for (const auto& client : clients) Connect(*client);
    // Taken by index while the order is still that of connecting; once the first player is erased,
    // the third has another place.
    const auto stays = players[2];

    leaving->Close();
    server.RemoveClient(players[1]);
    EXPECT_TRUE(Pump([&] { return players.size() == 2 && removed->Losses == 1; }));
    EXPECT_EQ(removed->ConnectionState(), ClientConnectionState::Closed);
    EXPECT_EQ(leaving->Losses, 0) << "whoever closes hears nothing of it";

    // The remaining link must still work after its neighbours have gone.
    staying->Send(Say(1));
    EXPECT_TRUE(Pump([&] { return stays->Numbers.size() == 1; }));
    server.Stop();
    EXPECT_TRUE(Pump([&] { return staying->Losses == 1; }));
}

TEST_P(Transports, LetAClientComeAgain) {
    const auto client = NewClient();
    // The one client object is used for three links in a row, so Close has to leave it ready for
    // another Connect.
    for (int32_t round = 1; round <= 3; ++round) {
        Connect(*client);
        client->Send(Say(round));
        // The newest player, since the one of the round before may not have been erased yet. Each
        // join makes a fresh player: in round 2 its list is {2} and not {1, 2}.
        const auto player = players.back();
        EXPECT_TRUE(Pump([&] { return !player->Numbers.empty(); }));
        EXPECT_THAT(player->Numbers, ElementsAre(round));
        client->Close();
    }
}

TEST_P(Transports, StayClosedWhenClosedWhileConnecting) {
    const auto client = NewClient();
    Net::Test::Connect(*client, GetParam(), server.LocalEndPoint().Port);
    // Only the server is served, so the client does not yet know that it has been accepted. For
    // TLS the condition holds at once and a single pass is made.
    EXPECT_TRUE(PumpUntil([&] { Pass([&] { server.ProcessEvents(); }); },
                          [&] { return joined == 1 || GetParam() == Transport::Tls; }));
    client->Close();
    // Any news of the connection still waiting is handled now and must not open the client again.
    client->ProcessEvents();
    EXPECT_EQ(client->ConnectionState(), ClientConnectionState::Closed);
}

TEST_P(Transports, ReportAServerThatIsNotThere) {
    // Read before Stop, while the server still has its address.
    const int32_t port = server.LocalEndPoint().Port;
    server.Stop();
    const auto client = NewClient();
    std::string failure;
    const auto onEnd = [&](const ConnectionEndedEventArgs& event) { failure = TextOf(event.Exception); };
    client->EventActions.SetAction<ConnectionFailedEventArgs>(onEnd);
    client->EventActions.SetAction<ConnectionLostEventArgs>(onEnd);
    client->EventActions.SetAction<ConnectionExceptionEventArgs>(onEnd);
    // A plain Connect for TLS as well: with nobody listening it fails before a handshake, hence
    // the same text as for Tcp.
    client->Connect("127.0.0.1", port);
    EXPECT_EQ(client->ConnectionState(), ClientConnectionState::Connecting);

    // Relies on the order of the enum: Datagram and those after it have no socket that reports a
    // refusal, so only time tells. The jump comes after Connect, so the attempt has already begun
    // and is suddenly 60 seconds old.
    if (GetParam() >= Transport::Datagram) Engine::Clock::SetSteady(Engine::Clock::Steady() + 60);
    EXPECT_TRUE(Pump([&] { return client->ConnectionState() == ClientConnectionState::Closed; }));
    Engine::Clock::SetSteady(std::nullopt);
    const std::map<Transport, std::string> texts = {{Transport::Tcp, "OnConnected failed"},
                                                    {Transport::Tls, "OnConnected failed"},
                                                    {Transport::Intern, "Connect in InternConnection failed"},
                                                    {Transport::Datagram, "network error Timeout"},
                                                    {Transport::UdpStream, "timeout exceeds"}};
    // Compares the whole text, so a failure for some other reason does not pass.
    EXPECT_EQ(failure, texts.at(GetParam()));
}

TEST(Intern, ReportsARefusalOnce) {
    GenericServer<TransportPlayer> server(serverProtocol);
    const auto refuse = server.OnClientAdded.Subscribe(
        [](const auto&, const AWSProxyString*) { throw std::runtime_error("the match is over"); });
    Start(server, Transport::Intern);
    TestClient client(Transport::Intern);
    int failures = 0;
    client.EventActions.SetAction<ConnectionFailedEventArgs>([&](const ConnectionFailedEventArgs&) { ++failures; });
    Connect(client, Transport::Intern, server.LocalEndPoint().Port);
    // The server is never served here, so the refusal has to reach the client through its own
    // calls alone.
    client.ProcessEvents();
    EXPECT_EQ(failures, 1);
    // A link that never came about must not be reported as lost too.
    EXPECT_EQ(client.Losses, 0);
}

TEST_P(Transports, LoseAClientWhoseMessageCannotBeHandled) {
    // Runs in addition to the fixture's handler. What it throws must end the link of the sender
    // and not escape from ProcessEvents into the test.
    const auto breaking = server.OnClientMessageReceived.Subscribe([](const auto&, const auto& message) {
        if (static_cast<const ToServer::Say&>(*message).Number == 13) throw std::runtime_error("bad luck");
    });
    const auto unlucky = NewClient(), other = NewClient();
    Connect(*unlucky);
    Connect(*other);
    unlucky->Send(Say(13));
    EXPECT_TRUE(Pump([&] { return players.size() == 1 && unlucky->Losses == 1; }));
    other->Send(Say(7));
    // After the loss the other client has moved to index 0.
    EXPECT_TRUE(Pump([&] { return players[0]->Numbers.size() == 1; }));
}

TEST_P(Transports, CloseAClientWhoseHandlerThrows) {
    const auto client = NewClient();
    std::string failure;
    // The error happens on the client's side this time: its own handler throws, the client must
    // report that text and close, and the server must lose the player.
    client->EventActions.SetAction<MessageReceivedEventArgs>(
        [](const MessageReceivedEventArgs&) { throw std::runtime_error("not understood"); });
    client->EventActions.SetAction<ConnectionExceptionEventArgs>(
        [&](const ConnectionExceptionEventArgs& event) { failure = TextOf(event.Exception); });
    Connect(*client);
    server.Send(players[0], Echo(1));
    EXPECT_TRUE(Pump([&] { return players.empty(); }));
    EXPECT_EQ(failure, "not understood");
    EXPECT_EQ(client->ConnectionState(), ClientConnectionState::Closed);
}

TEST_P(Transports, EncodeABroadcastOnce) {
    const auto first = NewClient(), second = NewClient();
    Connect(*first);
    Connect(*second);
    const auto news = Echo(5, "news");
    server.Send(players[0], news);
    EXPECT_TRUE(Pump([&] { return first->Numbers.size() == 1; }));
    // Taken once the first client has its message, so the encoding is done. The same pointer after
    // the second send means that the bytes were used again.
    const auto encoded = news->Cacheable()->CachedBytes.load();
    server.Send(players[1], news);
    EXPECT_TRUE(Pump([&] { return second->Numbers.size() == 1; }));
    EXPECT_EQ(news->Cacheable()->CachedBytes.load(), encoded);
    EXPECT_EQ(encoded == nullptr, GetParam() == Transport::Intern) << "within the process nothing is encoded";
}

TEST_P(Transports, AFloodDelaysOnlyItsSender) {
    // At ten messages a step, the 500 of the flooder need at least 50 passes.
    server.MessagesPerStep = 10;
    const auto flooder = NewClient(), honest = NewClient();
    Connect(*flooder);
    Connect(*honest);
    constexpr size_t flood = 500;
    for (size_t i = 0; i < flood; ++i) flooder->Send(Say(static_cast<int32_t>(i)));
    honest->Send(Say(1));
    size_t handled = 0, mostInOneStep = 0;
    EXPECT_TRUE(Pump([&] {
        const size_t now = players[0]->Numbers.size();
        // The condition is asked once after each step, so the growth since the last call is what
        // one step handled. With 20 before and 30 now, exchange stores 30, gives back 20, and the
        // difference is 10.
        mostInOneStep = std::max(mostInOneStep, now - std::exchange(handled, now));
        return now == flood && !players[1]->Numbers.empty();
    }));
    EXPECT_LE(mostInOneStep, 10u);
    // The numbers were sent in rising order, so a sorted list means that spreading them over many
    // steps has not mixed them up.
    EXPECT_TRUE(std::ranges::is_sorted(players[0]->Numbers));
}

}  // namespace
}  // namespace Vornholt::Net::Test
