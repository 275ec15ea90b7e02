#pragma once

#include <iosfwd>

#include "engine/core/event.h"
#include "net/link/dump/session_dump_events.h"

namespace Vornholt::Net {

/// Plays a session dump back, at the pace of its owner.
class SessionDumpReader {
public:
    using EventPointer = std::shared_ptr<const ConnectionSerializationProtocol::BaseMessage>;

    SessionDumpReader();
    ~SessionDumpReader();

    void Open(std::unique_ptr<std::istream> stream);
    /// Raises everything recorded up to this tick, in the order of the file. Throws for a damaged record.
    void ProcessSessionEvents(int64_t tick);

    Engine::Event<const EventPointer&> OnSessionDumpEvent;

private:
    EventPointer ReadNext();

    std::unique_ptr<std::istream> stream_;
    EventPointer lastMessage_;  // read already, but of a later tick
};

/// Passes on what the recorder of the same id has written.
class SessionDumpReaderComponent {
public:
    SessionDumpReaderComponent(std::shared_ptr<SessionDumpReader> reader, int64_t componentId);

    const int64_t ComponentId;
    Engine::Event<const SessionDumpReader::EventPointer&> OnSessionDumpEvent;

private:
    const std::shared_ptr<SessionDumpReader> reader_;
    Engine::Subscription subscription_;
};

}  // namespace Vornholt::Net
