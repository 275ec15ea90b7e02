/*
 * Drives GenericServer and GenericClient over real loopback sockets and checks what a TCP link
 * must do when a peer is silent, rude, deaf or too quick. The fixture turns the events of both
 * sides into counters and texts, and its Pump calls ProcessEvents on both until a condition over
 * them holds. Peers that must misbehave are raw TcpStream objects, which go around the client and
 * its protocol. Their completions can run on another thread, hence the atomics, while received
 * messages wait for the next ProcessEvents.
 */
#include "net/link/network_connection.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/core/time.h"
#include "net/link/test_certificate.h"
#include "net/link/test_protocol.h"
#include "net/link/transport.h"
#include "net/wire/serializer.h"

// What is particular to TCP, plain and inside TLS.
namespace Vornholt::Net::Test {
namespace {

struct ConnectedPlayer {};

class Tcp : public testing::TestWithParam<Transport> {
protected:
    // Only wires up handlers; nothing listens until a test calls Start or StartAndConnect, so a
    // test can still set Timeout or subscribe to more events first.
    Tcp() {
        joined = server.OnClientAdded.Subscribe([this](const auto&, const AWSProxyString*) { ++players; });
        left = server.OnClientLost.Subscribe([this](const auto&, const Failure& failure) {
            --players;
            lastLoss = TextOf(failure);
        });
        // The answer is Echo(1) whatever the message said, as IsAlive counts answers and does not
        // look into them.
        answers = server.OnClientMessageReceived.Subscribe(
            [this](const auto& player, const auto&) { server.Send(player, Echo(1)); });
        client->EventActions.SetAction<MessageReceivedEventArgs>([this](const MessageReceivedEventArgs&) { ++echoes; });
        // Takes the base type of three events, so `end` holds the text of the latest one and stays
        // empty as long as none of them has come.
        const auto onEnd = [this](const ConnectionEndedEventArgs& event) { end = TextOf(event.Exception); };
        client->EventActions.SetAction<ConnectionFailedEventArgs>(onEnd);
        client->EventActions.SetAction<ConnectionLostEventArgs>(onEnd);
        client->EventActions.SetAction<ConnectionExceptionEventArgs>(onEnd);
    }

    bool Pump(const std::function<bool()>& done) {
        return PumpUntil(
            [this] {
                server.ProcessEvents();
                client->ProcessEvents();
            },
            done);
    }
    /// The client still gets answers.
    bool IsAlive() {
        // The count is taken before sending, so an echo handled earlier cannot pass for the
        // answer.
        const int before = echoes;
        client->Send(Say(1));
        return Pump([&] { return echoes > before; });
    }
    void StartAndConnect() {
        Start(server, GetParam());
        Connect(*client, GetParam(), server.LocalEndPoint().Port);
        // Client and server learn of the link separately, so both must agree before a test goes
        // on; `players == 1` is the baseline the tests later return to.
        ASSERT_TRUE(
            Pump([this] { return client->ConnectionState() == ClientConnectionState::Connected && players == 1; }));
    }

    // Members are destroyed from the bottom up: the fixture lets go of the client first, then of
    // the subscriptions, and last of the server these belong to.
    GenericServer<ConnectedPlayer> server{serverProtocol};
    Engine::Subscription joined, left, answers;
    int players = 0;
    std::string lastLoss;
    std::shared_ptr<GenericClient> client = std::make_shared<GenericClient>(NewConnection(Transport::Tcp));
    int echoes = 0;
    std::string end;
};

INSTANTIATE_TEST_SUITE_P(All, Tcp, testing::Values(Transport::Tcp, Transport::Tls),
                         [](const auto& test) { return NameOf(test.param); });

TEST_P(Tcp, LosesASilentClientAndKeepsATalkingOne) {
    // From here the steady clock moves only when the test moves it, so a slow machine cannot cause
    // a time out by itself.
    double now = 1000;
    Engine::Clock::SetSteady(now);
    server.Timeout = 20;  // the real period of its checks; how long nobody talked is up to the clock
    StartAndConnect();
    // Five steps of 0.019 s make 0.095 s, far over the limit of 20 ms, but each IsAlive lets the
    // client talk in between. It survives only if the silence is counted from its last message and
    // not from the start.
    for (int i = 0; i < 5; ++i) {
        EXPECT_TRUE(IsAlive());
        Engine::Clock::SetSteady(now += 0.019);
        // Real time for at least one of the server's checks, which come every 20 ms, to see the
        // clock that was just moved.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    EXPECT_TRUE(IsAlive());
    // 21 ms after the last word, one more than the limit, so the next check must drop the client.
    Engine::Clock::SetSteady(now += 0.021);
    EXPECT_TRUE(Pump([this] { return players == 0; }));
    // Gives the real clock back; the setting is global and would otherwise reach the tests that
    // follow.
    Engine::Clock::SetSteady(std::nullopt);
    EXPECT_EQ(lastLoss, "time out");
    EXPECT_TRUE(Pump([this] { return end == "read result with zero bytes"; })) << end;
}

TEST_P(Tcp, CanSendAClientAwayThatHasNotSaidAByte) {
    std::string address;
    // Removes the client while it is being accepted, before a message or a TLS handshake could
    // have told anything about it. The address must be known even then.
    const auto accepted = server.OnClientAccepted.Subscribe([&](const auto& player, const Connection& link) {
        address = link.RemoteEndPoint().Address;
        server.RemoveClient(player);
    });
    Start(server, GetParam());
    std::atomic<bool> connected = false, ended = false;
    const auto peer =
        TcpStream::Connect("127.0.0.1", server.LocalEndPoint().Port, [&](const Failure&) { connected = true; });
    EXPECT_TRUE(Pump([&] { return connected.load(); }));
    Bytes buffer(1);
    // The peer sends nothing, so this read can only complete because the server ends the link.
    peer->BeginRead(buffer, [&](size_t, const Failure&) { ended = true; });
    EXPECT_TRUE(Pump([&] { return ended.load(); }));
    EXPECT_EQ(address, "127.0.0.1");
    EXPECT_EQ(players, 0);
}

TEST_P(Tcp, PaysForABadPeerWithThatPeerAlone) {
    StartAndConnect();
    const std::vector<Bytes> nonsense = {
        {},                                          // says nothing and leaves
        {0x05, 0x0A},                                // leaves in the middle
        {0xFF, 0xFF, 0xFF, 0xFF, 0x7F, 1, 2, 3},     // a frame without end
        {0xFF, 0xFF, 0xFF, 0x7F},                    // too long
        {0x03, 0xFF, 0xFF, 0xFF},                    // no message
        {0x16, 0x03, 0x01, 0x00, 0x05, 0x01, 0x00},  // the beginning of a TLS handshake
        Bytes(5000, 0x2A),
    };
    for (const Bytes& data : nonsense) {
        std::atomic<bool> written = false;
        const auto peer = TcpStream::Connect("127.0.0.1", server.LocalEndPoint().Port, [](const Failure&) {});
        peer->BeginWrite(std::make_shared<Bytes>(data), [&](const Failure&) { written = true; });
        EXPECT_TRUE(Pump([&] { return written.load(); }));
        // Asked while the bad peer is still connected, so its bytes must not block the good client
        // either.
        EXPECT_TRUE(IsAlive());
        peer->Close();
        // A peer may have been counted as a player on connecting. Going back to 1 shows that the
        // server has dropped it and that the next round starts from the same state.
        EXPECT_TRUE(Pump([this] { return players == 1; }));
    }
    // The good client has seen no end event in any of the rounds.
    EXPECT_EQ(end, "");
}

TEST_P(Tcp, DropsAPeerThatDoesNotRead) {
    if (GetParam() == Transport::Tls) return;  // the handshake makes every peer read
    StartAndConnect();
    std::shared_ptr<ConnectedPlayer> deaf;
    const auto meet = server.OnClientAdded.Subscribe([&](const auto& player, const AWSProxyString*) { deaf = player; });
    // Nothing calls BeginRead on this stream, so what the server sends fills the buffers of the
    // system and then piles up in the server.
    const auto stream = TcpStream::Connect("127.0.0.1", server.LocalEndPoint().Port, [](const Failure&) {});
    ASSERT_TRUE(Pump([&] { return deaf != nullptr; }));

    const auto flood = Echo(0, std::string(100000, 'x'));
    EXPECT_TRUE(Pump([&] {
        // Ten messages of 100000 characters queue about 1 MB in each pass, until the server gives
        // up on the peer and only the fixture's client is left.
        for (int i = 0; i < 10; ++i) server.Send(deaf, flood);
        return players == 1;
    }));
    EXPECT_EQ(lastLoss, "the peer does not read what it is sent");
    EXPECT_TRUE(IsAlive());
    stream->Close();
}

TEST_P(Tcp, LetsAPeerWaitThatSendsFasterThanItIsHandled) {
    if (GetParam() == Transport::Tls) return;
    StartAndConnect();
    int handled = 0;
    const auto count = server.OnClientMessageReceived.Subscribe([&](const auto&, const auto&) { ++handled; });
    const auto stream = TcpStream::Connect("127.0.0.1", server.LocalEndPoint().Port, [](const Failure&) {});
    ASSERT_TRUE(Pump([&] { return players == 2; }));

    constexpr int messages = 300;
    // Encoded once and written 300 times, about 30 MB in all, so the sender is well ahead of the
    // limit checked below.
    const auto encoded = ToServerSerializer.Encode(*Say(1, std::string(100000, 'x')));
    int left = messages;
    // Each completion starts the next write, so there is one write at a time and `left` needs no
    // lock. The pointer shares ownership of `encoded` but points at its Frame, which keeps the
    // bytes alive during the write.
    const std::function<void(const Failure&)> writeNext = [&](const Failure&) {
        if (left-- > 0) stream->BeginWrite({encoded, &encoded->Frame}, writeNext);
    };
    writeNext(nullptr);
    // The empty step is the point: without ProcessEvents no message is handled, and yet bytes
    // arrive until the server stops reading.
    EXPECT_TRUE(PumpUntil([] {}, [&] { return server.BytesReceived() > 8'000'000; }));
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    // With 30 MB on offer, staying under 10 MB after another 100 ms shows that reading has paused
    // and not just become slow.
    EXPECT_LT(server.BytesReceived(), 10'000'000) << "nobody has handled anything yet";
    // Handling must start the reading again, or the count would stay short of 300.
    EXPECT_TRUE(Pump([&] { return handled == messages; }));
    stream->Close();
}

TEST_P(Tcp, DeliversTheLastWordsToASlowPeerThatStillTalks) {
    if (GetParam() == Transport::Tls) return;
    StartAndConnect();
    std::shared_ptr<ConnectedPlayer> slow;
    const auto meet = server.OnClientAdded.Subscribe([&](const auto& player, const AWSProxyString*) { slow = player; });
    const auto stream = TcpStream::Connect("127.0.0.1", server.LocalEndPoint().Port, [](const Failure&) {});
    ASSERT_TRUE(Pump([&] { return slow != nullptr; }));

    const auto result = Echo(0, std::string(1'500'000, 'x'));
    server.Send(slow, result);
    // Follows the send at once, so most of the 1.5 MB is still on its way when the player is
    // removed.
    server.RemoveClient(slow);
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // by now the server has let go
    std::atomic<bool> written = false, ended = false;
    // The peer talks to a server that has let it go. A socket closed with unread input makes TCP
    // send a reset, which can cost the peer data it has not read yet, so the server has to keep
    // taking these bytes in.
    stream->BeginWrite(std::make_shared<Bytes>(100000, 0), [&](const Failure&) { written = true; });
    EXPECT_TRUE(Pump([&] { return written.load(); }));

    size_t received = 0;
    Bytes buffer(100000);
    const ByteStream::ReadCompletion onRead = [&](size_t size, const Failure& failure) {
        received += size;
        // Size 0 is the orderly end of the stream. `received` is a plain number, which works
        // because it is written before `ended` is set and read after `ended` was seen.
        if (size == 0 || failure) {
            ended = true;
        } else {
            stream->BeginRead(buffer, onRead);
        }
    };
    stream->BeginRead(buffer, onRead);
    EXPECT_TRUE(Pump([&] { return ended.load(); }));
    EXPECT_EQ(received, ToClientSerializer.Encode(*result)->Frame.size());
    stream->Close();
}

TEST_P(Tcp, LetsOtherThreadsSendWhileAMessageIsHandled) {
    StartAndConnect();
    const auto sent = std::make_shared<std::atomic<bool>>(false);
    bool handled = false;
    client->EventActions.SetAction<MessageReceivedEventArgs>([&](const MessageReceivedEventArgs&) {
        // Say(2) brings an echo of its own; only the first one may start a thread and wait.
        if (std::exchange(handled, true)) return;
        // Detached, because a join would hang for good if Send blocked. The thread therefore owns
        // its shares of `client` and `sent` and can outlive the test.
        std::thread([client = client, sent] {
            client->Send(Say(2));
            *sent = true;
        }).detach();
        // Waits inside the handler without pumping: if handling held a lock that Send needs, this
        // would run out after ten seconds.
        EXPECT_TRUE(PumpUntil([] {}, [&] { return sent->load(); }));
    });
    client->Send(Say(1));
    EXPECT_TRUE(Pump([&] { return handled; }));
}

TEST(Tls, AcceptsThePinnedCertificateAlone) {
    GenericServer<ConnectedPlayer> server(serverProtocol);
    Start(server, Transport::Tls);
    const struct {
        std::shared_ptr<const Certificate> Pinned;
        // The first certificate is a valid one but not the server's, the second is none at all.
        std::string Reason;
    } cases[] = {{NewCertificate(), "certificate verify failed"}, {nullptr, "no certificate to expect"}};
    for (const auto& wrong : cases) {
        GenericClient client(NewConnection(Transport::Tls));
        std::string end;
        bool established = false;
        const auto onEnd = [&](const ConnectionEndedEventArgs& event) { end = TextOf(event.Exception); };
        client.EventActions.SetAction<ConnectionFailedEventArgs>(onEnd);
        client.EventActions.SetAction<ConnectionExceptionEventArgs>(onEnd);
        client.EventActions.SetAction<ConnectionEstablishedEventArgs>(
            [&](const ConnectionEstablishedEventArgs&) { established = true; });
        client.ReferenceSslCertificate = wrong.Pinned;
        // Called directly, as the helper Connect would replace a missing certificate with the
        // server's and so spoil the second case.
        client.ConnectSSL("127.0.0.1", server.LocalEndPoint().Port);
        EXPECT_TRUE(PumpUntil(
            [&] {
                server.ProcessEvents();
                client.ProcessEvents();
            },
            [&] { return end != ""; }));
        EXPECT_THAT(end, testing::HasSubstr(wrong.Reason));
        EXPECT_FALSE(established);
        EXPECT_EQ(client.ConnectionState(), ClientConnectionState::Closed);
    }
}

TEST(Server, TriesATakenPortOnceASecond) {
    GenericServer<ConnectedPlayer> holder(serverProtocol), waiting(serverProtocol);
    Start(holder, Transport::Tcp);
    // The first server got a port chosen by the system, so this one is known to be usable before
    // `other` takes it.
    const EndPoint port = holder.LocalEndPoint();
    int failures = 0;
    // Starts again on each failure without a pause, so the limit on the tries has to come from the
    // server itself.
    const auto restart = waiting.OnException.Subscribe([&](const Failure&) {
        ++failures;
        waiting.Start(port);
    });
    // Within the process a port has one server of a protocol only, so another one must hold it.
    NetworkListener other;
    holder.Stop();
    other.Start(port, [](const auto&) {});
    waiting.Start(port);
    EXPECT_TRUE(PumpUntil([&] { waiting.ProcessEvents(); }, [&] { return failures > 0; }));
    const auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < 30; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        waiting.ProcessEvents();
    }
    const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - begin;
    // One failure is there already, and each full second may add one. After 0.3 s the limit is
    // 1.3, so a second failure is too many; on a slow machine that took 2.5 s, three would pass.
    EXPECT_LE(failures, 1 + elapsed.count());

    other.Stop();
    GenericClient client(NewConnection(Transport::Tcp));
    EXPECT_TRUE(PumpUntil(
        [&] {
            waiting.ProcessEvents();
            client.ProcessEvents();
            // Repeated in each pass, since the port opens only with the next try of `waiting` and
            // an earlier attempt finds nobody there.
            client.Connect("127.0.0.1", port.Port);
        },
        [&] { return client.ConnectionState() == ClientConnectionState::Connected; }));
}

TEST(Server, RefusesAPortThatAnotherServerOfTheProcessHolds) {
    GenericServer<ConnectedPlayer> first(serverProtocol), second(serverProtocol);
    Start(first, Transport::Intern);
    // Both ask for the one fixed port that Start uses for Intern. The refusal must leave `second`
    // fit to start later.
    EXPECT_THROW(Start(second, Transport::Intern), NetworkException);
    first.Stop();
    EXPECT_NO_THROW(Start(second, Transport::Intern));
}

}  // namespace
}  // namespace Vornholt::Net::Test
