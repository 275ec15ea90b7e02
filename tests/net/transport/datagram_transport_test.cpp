/*
 * Runs DatagramTransport over real loopback sockets with a clock that the tests step themselves,
 * so minutes of traffic, resends and time-outs pass without waiting. Each Pass moves the clock,
 * lets a BadNetwork forward packets if there is one, and then collects events from the transport
 * until it reports Nothing. Await repeats this until the wanted event appears and keeps the others
 * for later calls. A second transport that is no longer polled plays the dead or deaf peer. The
 * tests check order and delay under loss, time-outs, full queues, garbage from strangers and who
 * gives way when all places are taken.
 */
#include "net/transport/datagram_transport.h"

#include <gmock/gmock.h>

#include <asio/io_context.hpp>
#include <asio/ip/udp.hpp>
#include <cstring>
#include <map>
#include <random>

#include "engine/core/time.h"
#include "net/transport/udp_socket.h"

namespace Vornholt::Net {
namespace {

using asio::ip::udp;
using Kind = DatagramEvent::Kind;

/// Stands between a client and a server and does to their packets what the internet does.
class BadNetwork {
public:
    explicit BadNetwork(const EndPoint& server) {
        // The server's address is known from the start. The client's is learned in Take, from the
        // first packet that reaches front_.
        back_.Peer = {asio::ip::make_address(server.Address), static_cast<uint16_t>(server.Port)};
    }

    // A client connects to this address instead of the server's, so that its packets pass through
    // here.
    EndPoint Address() const { return {"127.0.0.1", front_.Socket.local_endpoint().port()}; }

    void Pass() {
        // Both directions are read before anything is sent, so a packet without delay leaves in
        // the same call in which it was taken.
        Take(front_, back_);
        Take(back_, front_);
        for (Side* side : {&front_, &back_}) {
            // upper_bound includes packets that are due exactly now. The multimap keeps equal
            // times in the order of insertion, so packets that are on time do not overtake each
            // other.
            const auto due = side->Coming.upper_bound(Engine::Clock::Steady());
            for (auto packet = side->Coming.begin(); packet != due; packet = side->Coming.erase(packet)) {
                side->Socket.send_to(asio::buffer(packet->second), side->Peer);
            }
        }
    }

    double Delay = 0;                           // seconds, one way
    unsigned Lost = 10, Late = 10, Twice = 10;  // per cent
    // Counts both directions, acknowledgements too, and also the packets that are then lost.
    int Taken = 0;

private:
    struct Side {
        explicit Side(asio::io_context& context) : Socket(context, udp::endpoint(asio::ip::address_v4::loopback(), 0)) {
            Socket.non_blocking(true);
        }

        udp::socket Socket;
        udp::endpoint Peer;
        std::multimap<double, std::vector<uint8_t>> Coming;  // by the time when it is there
    };

    void Take(Side& from, Side& to) {
        std::vector<uint8_t> packet(1024);
        asio::error_code error;
        // The sockets do not block, so an empty one gives an error and size 0, which ends the
        // loop. The sender is stored in from.Peer, which is where answers go later.
        while (const size_t size = from.Socket.receive_from(asio::buffer(packet), from.Peer, 0, error)) {
            ++Taken;
            const double due = Engine::Clock::Steady() + Delay;
            const std::vector<uint8_t> data(packet.begin(), packet.begin() + ptrdiff_t(size));
            const unsigned chance = random_() % 100;
            // One number from 0 to 99 decides. With the defaults, 0 to 9 is lost, 10 to 19 comes 4
            // ms late, 90 to 99 comes twice, and the rest passes unchanged.
            if (chance < Lost) continue;
            to.Coming.emplace(chance < Lost + Late ? due + 0.004 : due, data);  // behind the next ones
            if (chance >= 100 - Twice) to.Coming.emplace(due, data);
        }
    }

    asio::io_context context_;
    Side front_{context_}, back_{context_};
    // The fixed seed gives the same sequence of random numbers in each run.
    std::mt19937 random_{7};
};

/// Steps the clock itself: the waits of the transport cost no time.
class Datagrams : public testing::Test {
protected:
    Datagrams() { Engine::Clock::SetSteady(now); }
    ~Datagrams() override { Engine::Clock::SetSteady(std::nullopt); }

    /// Passes until there is such an event; others are kept for their host.
    DatagramEvent Await(int32_t host, Kind kind) {
        // Events kept from earlier passes are searched first, so the clock may not move at all.
        // The limit of 20000 passes of 0.01 s is 200 s on the stepped clock.
        for (int pass = 0; pass < 20000; ++pass) {
            for (auto& event : events) {
                if (event.HostId != host || event.Type != kind) continue;
                DatagramEvent found = std::move(event);
                // The event is removed by its address, so one that looks the same stays. The loop
                // must end here, since erasing moves the elements it runs over.
                std::erase_if(events, [&](const DatagramEvent& other) { return &other == &event; });
                return found;
            }
            Pass();
        }
        ADD_FAILURE() << "no such event";
        return {};
    }
    void Pass(double seconds = 0.01) {
        // The clock moves first, so what the network finds due at the new time still arrives in
        // this pass.
        Engine::Clock::SetSteady(now += seconds);
        if (between) between();
        for (DatagramEvent event = transport.Receive(); event.Type != Kind::Nothing; event = transport.Receive()) {
            events.push_back(std::move(event));
        }
    }

    double now = 1000;
    DatagramTransport transport;
    // The hosts are added while the fixture is being built, so transport has to be declared before
    // them. Port 0 lets the system choose a free one.
    int32_t server = transport.AddHost({"127.0.0.1", 0});
    int32_t client = transport.AddHost({"127.0.0.1", 0});
    std::vector<DatagramEvent> events;
    std::function<void()> between;
};

TEST_F(Datagrams, ArriveOnceAndInOrderOverABadNetwork) {
    constexpr uint32_t count = 2000;
    BadNetwork network(transport.LocalEndPoint(server));
    between = [&] { network.Pass(); };
    const int32_t toServer = transport.Connect(client, network.Address());
    const int32_t toClient = Await(server, Kind::Connect).ConnectionId;
    Await(client, Kind::Connect);

    struct Direction {
        int32_t Host, Connection, Receiver;
        uint32_t Sent = 0, Received = 0;
    } directions[] = {{client, toServer, server}, {server, toClient, client}};
    for (int pass = 0; pass < 1000000 && directions[0].Received + directions[1].Received < 2 * count; ++pass) {
        for (Direction& way : directions) {
            uint8_t message[100] = {};
            std::memcpy(message, &way.Sent, sizeof way.Sent);
            // The transport may refuse a message for the moment. Sent then stays as it is, and the
            // same number is tried again in the next pass.
            if (way.Sent < count && transport.Send(way.Host, way.Connection, message) == DatagramError::Ok) ++way.Sent;
        }
        Pass(0.001);
        for (const DatagramEvent& event : events) {
            ASSERT_EQ(event.Type, Kind::Data) << NameOf(event.Error);
            ASSERT_EQ(event.Data.size(), 100u);
            // The comparison serves as the index: what arrives at the client belongs to the second
            // direction, anything else to the first.
            Direction& way = directions[event.HostId == client];
            uint32_t number;
            std::memcpy(&number, event.Data.data(), sizeof number);
            // Numbers have to come without a gap, so this one check finds lost, repeated and
            // swapped messages alike.
            ASSERT_EQ(number, way.Received++);
        }
        events.clear();
    }
    EXPECT_EQ(directions[0].Received, count);
    EXPECT_EQ(directions[1].Received, count);
    EXPECT_TRUE(transport.RoundTripMs(client, toServer));
}

TEST_F(Datagrams, CarryABattleOverALongWay) {
    const struct {
        double RoundTrip;
        unsigned Lost;  // per cent
        double Latest;  // seconds from the send to the arrival
    } lines[] = {{0.1, 0, 0.1}, {0.25, 0, 0.2}, {0.25, 5, 1.2}, {0.5, 2, 1.5}};
    for (const auto& line : lines) {
        SCOPED_TRACE(testing::Message() << line.RoundTrip << " s, " << line.Lost << " % lost");
        BadNetwork network(transport.LocalEndPoint(server));
        network.Delay = line.RoundTrip / 2;
        network.Lost = line.Lost;
        network.Late = network.Twice = 0;
        // The function refers to the network of this round, so each round has to set it again
        // before the next pass.
        between = [&] { network.Pass(); };
        transport.Connect(client, network.Address());
        const int32_t toClient = Await(server, Kind::Connect).ConnectionId;
        Await(client, Kind::Connect);

        // The connecting is over, so its events and packets do not count in the measurement.
        events.clear();
        network.Taken = 0;
        double latest = 0;
        // 32 steps per second for 60 seconds are 1920 steps with 10 messages each, 19200 in all.
        constexpr int steps = 32 * 60, messagesPerStep = 10;
        for (int step = 0; step < steps; ++step) {
            for (int i = 0; i < messagesPerStep; ++i) {
                uint8_t message[60] = {};
                // Each message carries the time when it was sent, from which its age is worked out
                // on arrival.
                std::memcpy(message, &now, sizeof now);
                ASSERT_EQ(transport.Send(server, toClient, message), DatagramError::Ok) << "at step " << step;
            }
            // Two polls of 1/64 s make up one step. Ages are taken after both, so what came in the
            // first poll counts as 1/64 s older than it was.
            for (int poll = 0; poll < 2; ++poll) Pass(1 / 64.);
            for (const DatagramEvent& event : events) {
                double sentAt;
                std::memcpy(&sentAt, event.Data.data(), sizeof sentAt);
                latest = std::max(latest, now - sentAt);
            }
            events.clear();
        }
        EXPECT_LT(latest, line.Latest);
        // Allows 24000 packets for 19200 messages, in both directions together. Repeating
        // everything once would go far beyond that.
        EXPECT_LT(network.Taken, 1.25 * steps * messagesPerStep) << "what has arrived is not sent again";
        // The farewell has to arrive while this round's network still exists, and the next round
        // uses the same two hosts.
        transport.Disconnect(server, toClient);
        Await(client, Kind::Disconnect);
    }
}

TEST_F(Datagrams, TellOfADeadPeerAfterFiveSecondsAndOfAFarewellAtOnce) {
    DatagramTransport dying;
    const int32_t host = dying.AddHost({"127.0.0.1", 0});
    dying.Connect(host, transport.LocalEndPoint(server));
    const int32_t staying = transport.Connect(client, transport.LocalEndPoint(server));
    // Three events are expected: two connections at the server and one at the client. The event of
    // dying comes out of its own Receive and is dropped. After this loop nobody polls dying any
    // more, so it falls silent.
    for (int pass = 0; pass < 1000 && events.size() < 3; ++pass) {
        dying.Receive();
        Pass();
    }
    ASSERT_EQ(events.size(), 3u);
    events.clear();

    const double before = now;
    // The staying client shares the polled transport, so the silence can only end the other
    // connection.
    EXPECT_EQ(Await(server, Kind::Disconnect).Error, DatagramError::Timeout);
    EXPECT_NEAR(now - before, 5, 0.2);
    transport.Disconnect(client, staying);
    EXPECT_EQ(Await(server, Kind::Disconnect).Error, DatagramError::Ok);
    // The side that said farewell has given up the connection as well, so its number is no longer
    // valid there.
    EXPECT_EQ(transport.Send(client, staying, {}), DatagramError::WrongConnection);
}

TEST_F(Datagrams, FillTheQueueOfOneConnectionAlone) {
    DatagramTransport deaf;
    const int32_t host = deaf.AddHost({"127.0.0.1", 0});
    deaf.Connect(host, transport.LocalEndPoint(server));
    while (events.empty()) {
        deaf.Receive();
        Pass();
    }
    const int32_t toDeaf = events[0].ConnectionId;
    events.clear();
    transport.Connect(client, transport.LocalEndPoint(server));
    const int32_t toClient = Await(server, Kind::Connect).ConnectionId;

    const uint8_t message[DatagramTransport::MaxMessageSize + 1] = {};
    const std::span whole(message, DatagramTransport::MaxMessageSize);
    // The deaf peer is not polled any more and confirms nothing, so messages pile up until the
    // queue is full. The limit of 10000 only keeps the loop from running forever.
    int queued = 0;
    while (queued < 10000 && transport.Send(server, toDeaf, whole) == DatagramError::Ok) ++queued;
    EXPECT_EQ(transport.Send(server, toDeaf, whole), DatagramError::NoResources);
    EXPECT_EQ(transport.Send(server, toClient, whole), DatagramError::Ok);
    // The whole array is one byte longer than the largest message allowed.
    EXPECT_EQ(transport.Send(server, toClient, message), DatagramError::MessageTooLong);
    EXPECT_EQ(Await(client, Kind::Data).Data.size(), DatagramTransport::MaxMessageSize);
}

TEST_F(Datagrams, SurviveStrangersAndForgeries) {
    transport.Connect(client, transport.LocalEndPoint(server));
    const int32_t toClient = Await(server, Kind::Connect).ConnectionId;
    Await(client, Kind::Connect);

    // A stranger answers a challenge that he never got, and sends everything else he can think of.
    const auto stranger = UdpSocket::Open({"127.0.0.1", 0});
    std::mt19937 random(3);
    for (int i = 0; i < 20000; ++i) {
        const auto packet = std::make_shared<Bytes>(random() % 600);
        for (uint8_t& byte : *packet) byte = static_cast<uint8_t>(random());
        // A random first byte would be below 10 in only 10 of 256 cases; the remainder puts it
        // there in each packet that has one.
        if (!packet->empty()) packet->front() %= 10;
        stranger->BeginSend(packet, transport.LocalEndPoint(i % 2 ? server : client), [](const Failure&) {});
        // Regular passes empty the sockets, so that the garbage is read instead of dropped by the
        // system when their buffers are full.
        if (i % 100 == 0) Pass(0.001);
    }
    for (int i = 0; i < 100; ++i) Pass(0.001);
    // Neither a new connection nor data nor a disconnect may come of it. The passes take about 0.3
    // s on the clock, far less than the five seconds of a time-out.
    EXPECT_TRUE(events.empty());
    stranger->Close();

    const uint8_t message[] = {1, 2, 3};
    EXPECT_EQ(transport.Send(server, toClient, message), DatagramError::Ok);
    EXPECT_THAT(Await(client, Kind::Data).Data, testing::ElementsAre(1, 2, 3));
}

TEST_F(Datagrams, OneSocketHoldsOnePlace) {
    transport.Connect(client, transport.LocalEndPoint(server));
    const int32_t first = Await(server, Kind::Connect).ConnectionId;
    EXPECT_EQ(transport.RemoteEndPoint(server, first), transport.LocalEndPoint(client));
    // The same host connects once more from the same socket, so the server ends the first
    // connection instead of keeping two.
    transport.Connect(client, transport.LocalEndPoint(server));
    EXPECT_EQ(Await(server, Kind::Disconnect).ConnectionId, first);
}

TEST_F(Datagrams, WhenAllPlacesAreTakenTheOldestStrangerOfTheBusiestAddressGivesWay) {
    const uint8_t welcome[] = {1};
    std::vector<int32_t> places;
    for (int socket = 0; socket < 65; ++socket) {
        transport.Connect(transport.AddHost({"127.0.0.1", 0}), transport.LocalEndPoint(server));
        places.push_back(Await(server, Kind::Connect).ConnectionId);
        // A connection to which the server has sent something no longer counts as a stranger. That
        // protects the oldest place, so the second oldest has to go.
        if (socket == 0) transport.Send(server, places[0], welcome);
    }
    EXPECT_EQ(Await(server, Kind::Disconnect).ConnectionId, places[1]);
    // One more poll without moving the clock brings out anything still waiting. No other place may
    // have been given up.
    Pass(0);
    EXPECT_TRUE(std::ranges::none_of(events, [&](const auto& event) { return event.HostId == server; }));
}

}  // namespace
}  // namespace Vornholt::Net
