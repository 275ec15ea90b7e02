/*
 * Reads a session dump record by record and raises each event once its tick is due. It reads one
 * event ahead and keeps that one if it is too early; components then filter the events by id.
 */
#include "net/link/dump/session_dump_reader.h"

#include <istream>

#include "net/link/frame.h"
#include "net/transport/failure.h"

namespace Vornholt::Net {

SessionDumpReader::SessionDumpReader() = default;
SessionDumpReader::~SessionDumpReader() = default;

void SessionDumpReader::Open(std::unique_ptr<std::istream> stream) { stream_ = std::move(stream); }

void SessionDumpReader::ProcessSessionEvents(int64_t tick) {
    while (stream_) {
        if (!lastMessage_) lastMessage_ = ReadNext();
        // With ticks 5, 5 and 8 in the file, a call for 6 raises two events and holds the third.
        if (!lastMessage_ || lastMessage_->Tick > tick) return;
        // The move empties `lastMessage_`, so the next round reads on.
        const EventPointer event = std::move(lastMessage_);
        OnSessionDumpEvent.Raise(event);
    }
}

SessionDumpReader::EventPointer SessionDumpReader::ReadNext() {
    Bytes data;
    FrameHeader header;
    while (header.PrefixSize == 0) {
        const int next = stream_->get();
        if (next == std::istream::traits_type::eof()) {
            stream_->clear();  // the file may still grow
            if (data.empty()) return nullptr;
            throw NetworkException(FailureKind::IO, "the session dump ends within a record");
        }
        data.push_back(static_cast<uint8_t>(next));
        header = ReadFrameHeader(data);
    }
    // `FrameSize` includes the prefix: a body of 300 bytes has a prefix of 2, and 302 - 2 gives
    // 300.
    data.resize(header.FrameSize - header.PrefixSize);
    if (!stream_->read(reinterpret_cast<char*>(data.data()), static_cast<std::streamsize>(data.size()))) {
        throw NetworkException(FailureKind::IO, "the session dump ends within a record");
    }
    return ConnectionSerializationProtocol::Decode(data);
}

SessionDumpReaderComponent::SessionDumpReaderComponent(std::shared_ptr<SessionDumpReader> reader, int64_t componentId)
    : ComponentId(componentId),
      reader_(std::move(reader)),
      subscription_(reader_->OnSessionDumpEvent.Subscribe([this](const SessionDumpReader::EventPointer& event) {
          if (event->ComponentId == ComponentId) OnSessionDumpEvent.Raise(event);
      })) {}

}  // namespace Vornholt::Net
