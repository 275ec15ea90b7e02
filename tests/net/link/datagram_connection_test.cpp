#include <gmock/gmock.h>

#include <random>

#include "engine/core/time.h"
#include "net/link/test_protocol.h"
#include "net/link/transport.h"
#include "net/transport/datagram_transport.h"
#include "net/wire/serializer.h"

// One bad peer beside a good one.
namespace Vornholt::Net::Test {
namespace {

struct DatagramPlayer {
    std::vector<int32_t> Numbers;
};

class DatagramServer : public testing::Test {
protected:
    DatagramServer() {
        Engine::Clock::SetSteady(now);
        joined = server.OnClientAdded.Subscribe(
            [this](const auto& player, const AWSProxyString*) { players.push_back(player); });
        left = server.OnClientLost.Subscribe([this](const auto& player, const Failure& failure) {
            std::erase(players, player);
            lastLoss = TextOf(failure);
        });
        received = server.OnClientMessageReceived.Subscribe([](const auto& player, const auto& message) {
            player->Numbers.push_back(static_cast<const ToServer::Say&>(*message).Number);
        });
        good.EventActions.SetAction<MessageReceivedEventArgs>([this](const MessageReceivedEventArgs& event) {
            heard = static_cast<const ToClient::Echo&>(*event.Message).Number;
        });
        Start(server, Transport::Datagram);
        Connect(good, Transport::Datagram, server.LocalEndPoint().Port);
        EXPECT_TRUE(Pump([&] { return good.ConnectionState() == ClientConnectionState::Connected; }));
    }

    ~DatagramServer() override { Engine::Clock::SetSteady(std::nullopt); }

    bool Pump(const std::function<bool()>& done) {
        return PumpUntil(
            [&] {
                Engine::Clock::SetSteady(now += 0.005);  // no time-out because this machine has other things to do
                if (badListens) bad.Receive();
                Pass([&] {
                    server.ProcessEvents();
                    good.ProcessEvents();
                });
            },
            done);
    }

    /// A connection of the bad transport with the server.
    int32_t ConnectBad() {
        const size_t before = players.size();
        const int32_t connection = bad.Connect(badHost, server.LocalEndPoint());
        EXPECT_TRUE(Pump([&] { return players.size() > before; }));
        return connection;
    }

    double now = 1000;
    GenericServer<DatagramPlayer> server{serverProtocol};
    Engine::Subscription joined, left, received;
    std::vector<std::shared_ptr<DatagramPlayer>> players;
    std::string lastLoss;
    GenericClient good{NewConnection(Transport::Datagram)};
    int32_t heard = 0;

    DatagramTransport bad;
    bool badListens = true;
    const int32_t badHost = bad.AddHost({"127.0.0.1", 0});
};

TEST_F(DatagramServer, ServesOthersWhileOnePeerHearsNothing) {
    ConnectBad();
    badListens = false;
    server.Send(players[1], Echo(1, std::string(1000000, 'x')));
    EXPECT_TRUE(Pump([] { return true; }));
    server.Send(players[0], Echo(7, std::string(5000, 'x')));
    EXPECT_TRUE(Pump([&] { return heard == 7; }));
    EXPECT_EQ(players.size(), 2u);
}

TEST_F(DatagramServer, DropsAPeerThatLetsTooMuchWait) {
    ConnectBad();
    badListens = false;
    for (int i = 0; i < 9; ++i) server.Send(players[1], Echo(1, std::string(1000000, 'x')));
    EXPECT_TRUE(Pump([&] { return players.size() == 1; }));
    EXPECT_EQ(lastLoss, "the peer does not read what it is sent");
}

TEST_F(DatagramServer, PaysForABadFrameWithThatPeerAlone) {
    const Bytes frame = ToServerSerializer.Encode(*Say(3, "three"))->Frame;
    Bytes longer = frame;
    longer.push_back(0);
    const std::vector<Bytes> nonsense = {
        longer,
        {},
        {0x80},
        {0xFF, 0xFF, 0xFF, 0xFF, 0x7F},
        {0xFF, 0xFF, 0xFF, 0x7F},
        {0x80, 0x80, 0x80, 0x80, 0x80, 0x80, 0x01},
        {0x03, 0xFF, 0xFF, 0xFF},
    };
    for (const Bytes& message : nonsense) {
        const int32_t connection = ConnectBad();
        bad.Send(badHost, connection, frame);
        const auto player = players[1];
        EXPECT_TRUE(Pump([&] { return player->Numbers.size() == 1; }));
        bad.Send(badHost, connection, message);
        EXPECT_TRUE(Pump([&] { return players.size() == 1; }));
        EXPECT_NE(lastLoss, "");
    }
    server.Send(players[0], Echo(8));
    EXPECT_TRUE(Pump([&] { return heard == 8; }));
}

TEST_F(DatagramServer, SurvivesFramesCutAndMixedAtRandom) {
    std::mt19937 random(5);
    const Bytes frame = ToServerSerializer.Encode(*Say(3, std::string(3000, 'x')))->Frame;
    for (int round = 0; round < 50; ++round) {
        const int32_t connection = ConnectBad();
        for (int piece = 0; piece < 30; ++piece) {
            const size_t begin = random() % 3 ? 0 : random() % frame.size();
            bad.Send(badHost, connection,
                     std::span(frame).subspan(begin, std::min<size_t>(random() % 481, frame.size() - begin)));
        }
        EXPECT_TRUE(Pump([&] { return players.size() == 1; }));
    }
    server.Send(players[0], Echo(9));
    EXPECT_TRUE(Pump([&] { return heard == 9; }));
}

}  // namespace
}  // namespace Vornholt::Net::Test
