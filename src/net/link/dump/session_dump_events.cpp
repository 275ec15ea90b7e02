/*
 * Turns one session event into a dump record and back; the two directions are not symmetric, since
 * encoding puts the length in front and decoding expects the caller to have taken it off.
 */
#include "net/link/dump/session_dump_events.h"

#include "net/wire/codec.h"

namespace Vornholt::ConnectionSerializationProtocol {

Net::Bytes Encode(const BaseMessage& event) {
    Net::WireWriter writer;
    const uint8_t* end =
        Net::PutSized(writer.Begin(), writer, [&](uint8_t* to) { return Net::WriteFields(event, to, writer); });
    return {const_cast<const uint8_t*>(writer.Begin()), end};
}

std::shared_ptr<const BaseMessage> Decode(std::span<const uint8_t> record) {
    std::shared_ptr<BaseMessage> event;
    Net::ReadObject<BaseMessage>(event, record.data(), record.data() + record.size(), 0);
    return event;
}

}  // namespace Vornholt::ConnectionSerializationProtocol
