/*
 * Plays whole matches and lobbies through GenericServer and GenericClient, once for each transport
 * in the list. Each test builds a step that lets the server and then the clients process their
 * events, and repeats it with PumpUntil until a condition holds. Handlers only run inside these
 * steps, so a test can hold one side back by leaving it out. The tests cover a player who replaces
 * his own dead link, a client that keeps trying while the server is away, and a hundred short
 * matches that may not leave files or threads open.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "net/link/test_certificate.h"
#include "net/link/test_protocol.h"
#include "net/link/transport.h"

// What matches and lobbies do with their links, over every transport.
namespace Vornholt::Net::Test {
namespace {

/// Open files and threads of this process.
std::pair<ptrdiff_t, ptrdiff_t> Resources() {
    // Listing /proc/self/fd opens a file itself and so counts it too. That is the same in each
    // call, so two results can still be compared.
    const auto count = [](const char* folder) {
        return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
    };
    return {count("/proc/self/fd"), count("/proc/self/task")};
}

class Usage : public testing::TestWithParam<Transport> {};

INSTANTIATE_TEST_SUITE_P(All, Usage,
                         testing::Values(Transport::Tcp, Transport::Tls, Transport::Intern, Transport::Datagram,
                                         Transport::UdpStream),
                         [](const auto& test) { return NameOf(test.param); });

/// Says who it is and listens to the ticks of the match.
struct Player : GenericClient {
    // The token goes out as soon as the link stands, since the server knows a player by this first
    // message alone.
    Player(Transport transport, int32_t token) : GenericClient(NewConnection(transport)) {
        EventActions.SetAction<ConnectionEstablishedEventArgs>(
            [this, token](const ConnectionEstablishedEventArgs&) { Send(Say(token)); });
        EventActions.SetAction<MessageReceivedEventArgs>([this](const MessageReceivedEventArgs& event) {
            const int32_t tick = static_cast<const ToClient::Echo&>(*event.Message).Number;
            // Ticks start at 1, so a LastTick of 0 means that none was heard yet. A player may
            // join at any tick, but from then on none may be missing, repeated or out of order.
            EXPECT_TRUE(LastTick == 0 || tick == LastTick + 1) << tick << " after " << LastTick;
            LastTick = tick;
        });
        EventActions.SetAction<ConnectionLostEventArgs>([this](const ConnectionLostEventArgs&) { IsLost = true; });
    }

    int32_t LastTick = 0;
    bool IsLost = false;
};

TEST_P(Usage, APlayerReturnsToAMatchOfTen) {
    struct Link {};
    GenericServer<Link> server(serverProtocol);
    std::map<int32_t, std::shared_ptr<Link>> links;  // by token
    // A known token takes over its place: the old link is removed before the new one is stored.
    // Without that, the server would keep sending to a player who has gone.
    const auto login = server.OnClientMessageReceived.Subscribe([&](const auto& link, const auto& message) {
        auto& current = links[static_cast<const ToServer::Say&>(*message).Number];
        if (current) server.RemoveClient(current);
        current = link;
    });
    int losses = 0;
    // Only counts. A lost link stays in links, so the steps go on sending to it and the next login
    // with its token passes it to RemoveClient.
    const auto lost = server.OnClientLost.Subscribe([&](const auto&, const Failure&) { ++losses; });
    Start(server, GetParam());

    std::vector<std::shared_ptr<Player>> players;
    const auto join = [&](int32_t token) {
        players.push_back(std::make_shared<Player>(GetParam(), token));
        Connect(*players.back(), GetParam(), server.LocalEndPoint().Port);
    };
    int32_t tick = 0;
    const auto playUntil = [&](const std::function<bool()>& done) {
        // Logins are processed before the tick is sent, so a player who has just been accepted
        // gets this tick already.
        const auto step = [&] {
            server.ProcessEvents();
            const auto news = Echo(++tick);
            for (const auto& [token, link] : links) server.Send(link, news);
            for (const auto& player : players) player->ProcessEvents();
        };
        return PumpUntil([&] { Pass(step); }, done);
    };
    // Callers pass tick + 10, which is worked out before the first step, so each player has to
    // hear a tick that is sent after the call.
    const auto allHearTick = [&](int32_t wanted) {
        return playUntil([&] { return std::ranges::all_of(players, [&](auto& p) { return p->LastTick >= wanted; }); });
    };
    for (int32_t token = 0; token < 10; ++token) join(token);
    ASSERT_TRUE(allHearTick(1));

    // Nobody hears the first one any more, but nobody has noticed either.
    const auto dead = players[3];
    players.erase(players.begin() + 3);
    join(3);
    ASSERT_TRUE(allHearTick(tick + 10));
    const int32_t heardByDead = dead->LastTick;
    // Back in the list, its events are processed again and it learns that its link was removed.
    players.push_back(dead);
    EXPECT_TRUE(playUntil([&] { return dead->IsLost; }));
    // Ticks that were under way before the removal may still be heard, so the number can grow.
    EXPECT_GE(dead->LastTick, heardByDead);
    // It would never hear another tick, and allHearTick waits for everyone in players.
    players.pop_back();
    EXPECT_TRUE(allHearTick(tick + 10));
    EXPECT_EQ(losses, 0) << "the server removed the old link itself";

    // This time the server notices first.
    players.back()->Close();
    players.pop_back();
    EXPECT_TRUE(playUntil([&] { return losses == 1; }));
    join(3);
    EXPECT_TRUE(allHearTick(tick + 10));
    EXPECT_EQ(losses, 1);
}

TEST_P(Usage, ALobbyClientConnectsInEveryStepUntilTheServerIsBack) {
    // Relies on the order of Transport: Datagram and UdpStream come after the transports that
    // report a refused connection.
    if (GetParam() >= Transport::Datagram) return;  // only a time-out tells that nobody is there
    EchoServer server;
    // The server starts once only to get a free port. After Stop nobody listens there, and later
    // rounds start it on the same address.
    Start(server, GetParam());
    const EndPoint address = server.LocalEndPoint();
    server.Stop();

    const auto client = std::make_shared<GenericClient>(NewConnection(GetParam()));
    int established = 0, echoes = 0, failures = 0;
    client->EventActions.SetAction<ConnectionEstablishedEventArgs>([&](const ConnectionEstablishedEventArgs&) {
        ++established;
        // The number of the connection comes back as an echo, so an answer that belongs to an
        // earlier connection would be noticed.
        client->Send(Say(established));
    });
    client->EventActions.SetAction<MessageReceivedEventArgs>([&](const MessageReceivedEventArgs& event) {
        EXPECT_EQ(static_cast<const ToClient::Echo&>(*event.Message).Number, established);
        ++echoes;
    });
    client->EventActions.SetAction<ConnectionFailedEventArgs>([&](const ConnectionFailedEventArgs&) { ++failures; });
    const auto stepUntil = [&](const std::function<bool()>& done) {
        const auto step = [&] {
            if (client->ConnectionState() == ClientConnectionState::Closed) {
                Connect(*client, GetParam(), address.Port);
            }
            server.ProcessEvents();
            client->ProcessEvents();
        };
        return PumpUntil([&] { Pass(step); }, done);
    };

    for (int round = 1; round <= 3; ++round) {
        // Failures add up over the rounds, so the third round waits until there are at least 150.
        EXPECT_TRUE(stepUntil([&] { return failures >= 50 * round; }));
        server.Start(address, GetParam() == Transport::Tls ? ServerCertificate() : nullptr);
        EXPECT_TRUE(stepUntil([&] { return echoes == round; }));
        EXPECT_EQ(established, round);
        server.Stop();
        // The client must have noticed the stop, or the next round would begin with the old
        // connection still standing.
        EXPECT_TRUE(stepUntil([&] { return client->ConnectionState() != ClientConnectionState::Connected; }));
    }
}

TEST_P(Usage, AHundredMatchesLeaveNothingBehind) {
    std::pair<ptrdiff_t, ptrdiff_t> before;
    for (int round = 0; round <= 100; ++round) {
        EchoServer server;
        Start(server, GetParam());
        const auto client = std::make_shared<GenericClient>(NewConnection(GetParam()));
        bool answered = false;
        client->EventActions.SetAction<MessageReceivedEventArgs>(
            [&](const MessageReceivedEventArgs&) { answered = true; });
        // The client is captured by reference. A copy of the shared pointer in its own handler
        // would keep it alive for good, and its socket with it.
        client->EventActions.SetAction<ConnectionEstablishedEventArgs>(
            [&](const ConnectionEstablishedEventArgs&) { client->Send(Say(1)); });
        Connect(*client, GetParam(), server.LocalEndPoint().Port);
        const auto step = [&] {
            server.ProcessEvents();
            client->ProcessEvents();
        };
        ASSERT_TRUE(PumpUntil([&] { Pass(step); }, [&] { return answered; }));
        // Odd rounds end from the server's side and even ones from the client's, so both ways of
        // closing are covered.
        round % 2 ? server.Stop() : client->Close();
        if (round == 0) before = Resources();  // what is made at the first use stays
    }
    // Files and threads may go a little after their owners, so this polls with nothing to do
    // instead of looking once.
    EXPECT_TRUE(PumpUntil([] {}, [&] { return Resources() <= before; }))
        << Resources().first << " files and " << Resources().second << " threads after " << before.first << " and "
        << before.second;
}

}  // namespace
}  // namespace Vornholt::Net::Test
