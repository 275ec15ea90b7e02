#pragma once

#include "net/wire/fields.h"

// The messages of the reliable UDP stream, one per datagram, without a length.
namespace Vornholt::UdpStreamProtocol {

extern const Net::Serializer VornholtUdpStreamSerializer;

struct BaseMessage : Net::Message {
    static constexpr const Net::Serializer& Protocol = VornholtUdpStreamSerializer;
};

// The handshake: neither side repeats its hello.
struct ClientHello : BaseMessage {
    static void Fields(auto&&) {}
};
struct ServerHello : BaseMessage {
    static void Fields(auto&&) {}
};

struct Packet : BaseMessage {
    std::optional<int32_t> seqNr;    // the place of the payload in the stream
    std::optional<int32_t> ackNr;    // asks for a `PacketAck` of this number
    std::optional<Net::Bytes> data;  // the payload: a root message of the protocol carried

    static void Fields(auto&& f) {
        f(1, Member<&Packet::seqNr>);
        f(2, Member<&Packet::ackNr>);
        f(3, Member<&Packet::data>);
    }
    std::string ToString() const override;
};

struct PacketAck : BaseMessage {
    int32_t AckNr = 0;

    static void Fields(auto&& f) { f(1, Member<&PacketAck::AckNr>); }
    std::string ToString() const override;
};

struct Bye : BaseMessage {
    static void Fields(auto&&) {}
};

struct Ping : BaseMessage {
    uint8_t PingNr = 0;
    static void Fields(auto&& f) { f(1, Member<&Ping::PingNr>); }
};
struct PingAck : BaseMessage {
    uint8_t PingNr = 0;
    static void Fields(auto&& f) { f(1, Member<&PingAck::PingNr>); }
};

}  // namespace Vornholt::UdpStreamProtocol
