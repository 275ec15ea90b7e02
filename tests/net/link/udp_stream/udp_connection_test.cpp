/*
 * Checks the wire form of the protocol's messages and how a server-side UdpConnection orders,
 * repeats, measures and ends. The fixture hands packets straight to OnUdpReceived, while a real
 * loopback socket, peer, reads what the connection sends back. What peer reads is posted to the
 * context that the collector also uses, so a test has to Pump before it looks at answers or pings.
 * The clock stands still until a test sets it, so resends, pings and time-outs come due at chosen
 * moments.
 */
#include "net/link/udp_stream/udp_connection.h"

#include <gmock/gmock.h>

#include <cmath>

#include "engine/core/time.h"
#include "net/link/engine_synchronization_context.h"
#include "net/link/test_protocol.h"
#include "net/link/udp_stream/udp_stream_deserializer.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net::Test {
namespace {

using namespace UdpStreamProtocol;
using testing::ElementsAre;
using testing::IsEmpty;

// The parameter takes its type from the field of T, which the compiler cannot deduce, so callers
// have to name T, as in Numbered<Ping>(0).
template <class T>
T Numbered(decltype(T::PingNr) number) {
    T message;
    message.PingNr = number;
    return message;
}

Bytes RootOf(const Serializer& protocol, const Message& message) {
    const auto encoded = protocol.Encode(message);
    return {encoded->Root().begin(), encoded->Root().end()};
}

TEST(UdpStreamProtocol, LeavesOutZerosAndKeepsPresentOnes) {
    Packet packet;
    packet.seqNr = 0;
    packet.ackNr = 1;
    PacketAck ack;
    const struct {
        // A reference bound in this braced list keeps its temporary alive as long as the array, so
        // ClientHello() and the others can still be used in the loop.
        const Message& Content;
        Bytes Encoded;
    } cases[] = {
        {ClientHello(), {0x0A, 0x00}},
        {ServerHello(), {0x12, 0x00}},
        {packet, {0x1A, 0x04, 0x08, 0x00, 0x10, 0x01}},
        {ack, {0x22, 0x00}},
        {Bye(), {0x2A, 0x00}},
        {Numbered<Ping>(0), {0x32, 0x00}},
        {Numbered<PingAck>(0), {0x3A, 0x00}},
        {Numbered<PingAck>(255), {0x3A, 0x03, 0x08, 0xFF, 0x01}},
    };
    // In the last case 3A is field 7 with a length, 03 counts three bytes, 08 is field 1 as a
    // varint, and 255 becomes FF 01. The Packet case writes its sequence number 0 as 08 00 because
    // that number was set, while PingNr 0 is left out.
    for (const auto& [content, encoded] : cases) {
        EXPECT_EQ(RootOf(VornholtUdpStreamSerializer, content), encoded) << content.ToString();
        EXPECT_EQ(typeid(*VornholtUdpStreamSerializer.Decode(encoded)), typeid(content));
    }
    // A Packet without fields must come back with seqNr absent, which is not the same as the 0
    // that was written above.
    EXPECT_FALSE(static_cast<const Packet&>(*VornholtUdpStreamSerializer.Decode({{0x1A, 0x00}})).seqNr);
    EXPECT_EQ(packet.ToString(), "Packet seq(0) ack(1)");
}

/// A server's connection whose peer is the test.
class UdpStream : public testing::Test {
protected:
    UdpStream() {
        Engine::Clock::SetSteady(1000);
        collector->Register(*connection);
        const auto note = [this, context = context](const UdpStreamDeserializer::Datagram& datagram) {
            // The text is made before posting; the counters change when Pump runs the posted
            // function. The prefix "Packet" also matches "PacketAck", so answers holds both kinds.
            context->Post([this, text = datagram.Content->ToString()] {
                if (text.ends_with(".Ping")) ++pings;
                if (text.starts_with("Packet")) answers.push_back(text);
            });
        };
        std::make_shared<UdpStreamDeserializer>(peer, note)->BeginDeserialize();
        connection->Connect(socket, peer->LocalEndPoint());
        connection->OnUdpReceived(ClientHello());
    }
    // The fixed clock is shared beyond this fixture, so it has to be released here or later tests
    // would stand still in time.
    ~UdpStream() override {
        connection->Close();
        peer->Close();
        socket->Close();
        Engine::Clock::SetSteady(std::nullopt);
    }

    // Sequence number and content are the same, so the numbers in messages show directly in which
    // order packets were delivered.
    void Receive(int32_t number) {
        Packet packet;
        packet.seqNr = packet.ackNr = number;
        packet.data = RootOf(ToServerSerializer, *Say(number));
        connection->OnUdpReceived(packet);
    }
    bool Pump(const std::function<bool()>& done) {
        return PumpUntil([this] { context->ProcessEvents(); }, done);
    }

    std::shared_ptr<EngineSynchronizationContext> context = std::make_shared<EngineSynchronizationContext>();
    std::shared_ptr<ConnectionEventCollector> collector =
        std::make_shared<ConnectionEventCollector>(context, [this](const ConnectionEventArgs& event) {
            if (const auto* received = dynamic_cast<const MessageReceivedEventArgs*>(&event)) {
                messages.push_back(static_cast<const ToServer::Say&>(*received->Message).Number);
            } else if (const auto* ended = dynamic_cast<const ConnectionEndedEventArgs*>(&event)) {
                end = TextOf(ended->Exception);
            }
        });
    std::shared_ptr<UdpSocket> socket = UdpSocket::Open({"127.0.0.1", 0}), peer = UdpSocket::Open({"127.0.0.1", 0});
    std::shared_ptr<UdpConnection> connection = std::make_shared<UdpConnection>(serverProtocol);
    std::vector<int32_t> messages;
    std::vector<std::string> answers;
    int pings = 0;
    std::string end;
};

TEST_F(UdpStream, DeliversInOrderAndAcknowledgesEverything) {
    // 0 is delivered at once and 2 waits for 1, which then releases both. The second 2 and the
    // second 0 are acknowledged again but not delivered again, so five packets give five answers
    // and three messages.
    for (const int32_t number : {0, 2, 2, 1, 0}) Receive(number);
    EXPECT_TRUE(Pump([this] { return answers.size() == 5; }));
    EXPECT_THAT(messages, ElementsAre(0, 1, 2));
    EXPECT_THAT(answers, ElementsAre("PacketAck ack(0)", "PacketAck ack(2)", "PacketAck ack(2)", "PacketAck ack(1)",
                                     "PacketAck ack(0)"));
}

TEST_F(UdpStream, IgnoresWhatIsTooFarAhead) {
    // With 0 still awaited, 10239 is the highest number that is kept. 10240 gets no
    // acknowledgement, and 10239 gets one but cannot be delivered while the numbers before it are
    // missing.
    Receive(10240);
    Receive(10239);
    EXPECT_TRUE(Pump([this] { return !answers.empty(); }));
    EXPECT_THAT(answers, ElementsAre("PacketAck ack(10239)"));
    EXPECT_THAT(messages, IsEmpty());
}

TEST_F(UdpStream, RepeatsWhatIsNotAcknowledged) {
    connection->Write(Echo(0));
    connection->Write(Echo(1));
    EXPECT_TRUE(Pump([this] { return answers.size() == 2; }));
    PacketAck ack;
    ack.AckNr = 1;
    connection->OnUdpReceived(ack);
    ack.AckNr = 17;  // was never sent
    connection->OnUdpReceived(ack);
    // One second later the packet without an acknowledgement goes out again. Number 1 was
    // confirmed, so the third answer has to be number 0.
    Engine::Clock::SetSteady(1001);
    EXPECT_TRUE(Pump([this] { return answers.size() == 3; }));
    EXPECT_EQ(answers.back(), "Packet seq(0) ack(0)");
}

TEST_F(UdpStream, EstimatesTheRoundTrip) {
    EXPECT_TRUE(std::isnan(connection->PingMs()));
    double now = 1000;
    // The first round trip of 100 ms is taken as it is; the second one of 60 ms moves the estimate
    // halfway, to (100 + 60) / 2 = 80.
    const struct {
        double Seconds;
        float Estimate;
    } answers[] = {{0.1, 100}, {0.06, 80}};
    for (uint8_t number = 0; number < 2; ++number) {
        EXPECT_TRUE(Pump([&] { return pings == number + 1; }));
        Engine::Clock::SetSteady(now + answers[number].Seconds);
        connection->OnUdpReceived(Numbered<PingAck>(number));
        EXPECT_NEAR(connection->PingMs(), answers[number].Estimate, 1);
        Engine::Clock::SetSteady(now += 5);  // time for the next ping
    }
}

TEST_F(UdpStream, EndsForAReason) {
    const struct {
        std::function<void()> Cause;
        std::string Reason;
    } cases[] = {
        {[this] { connection->OnUdpReceived(Bye()); }, "remote side closed connection"},
        {[this] { Engine::Clock::SetSteady(Engine::Clock::Steady() + 30); }, "timeout exceeds"},
        {[this] {
             // Nothing is acknowledged, so 10240 packets stay in the buffer and the last of these
             // 10241 writes finds no room.
             for (int32_t i = 0; i <= 10240; ++i) connection->Write(Echo(i));
         },
         "output buffer full"},
    };
    for (const auto& [cause, reason] : cases) {
        // The same connection is used for each case, so it has to connect and greet again after
        // the previous end.
        connection->Connect(socket, peer->LocalEndPoint());
        connection->OnUdpReceived(ClientHello());
        end = "";
        cause();
        EXPECT_TRUE(Pump([this] { return end != ""; }));
        EXPECT_EQ(end, reason);
    }
}

}  // namespace
}  // namespace Vornholt::Net::Test
