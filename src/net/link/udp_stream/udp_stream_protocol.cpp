#include "net/link/udp_stream/udp_stream_protocol.h"

#include "net/wire/codec.h"

namespace Vornholt::UdpStreamProtocol {

namespace {

constinit const Net::MessageRows rows = {
    Net::Tag<ClientHello>(1), Net::Tag<ServerHello>(2), Net::Tag<Packet>(3),  Net::Tag<PacketAck>(4),
    Net::Tag<Bye>(5),         Net::Tag<Ping>(6),        Net::Tag<PingAck>(7),
};

std::string TextOf(const std::optional<int32_t>& number) { return number ? std::to_string(*number) : ""; }

}  // namespace

const Net::Serializer VornholtUdpStreamSerializer = Net::SerializerOf<BaseMessage>({rows});

std::string Packet::ToString() const { return "Packet seq(" + TextOf(seqNr) + ") ack(" + TextOf(ackNr) + ")"; }
std::string PacketAck::ToString() const { return "PacketAck ack(" + TextOf(AckNr) + ")"; }

}  // namespace Vornholt::UdpStreamProtocol
