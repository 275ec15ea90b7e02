#pragma once

#include <functional>
#include <iosfwd>
#include <memory>

#include "net/link/dump/session_dump_events.h"

namespace Vornholt::Net {

class SerializerWorker;

/// Records a session. Encoding and writing happen on a thread of its own.
class SessionDumpWriter {
public:
    using TickDelegate = std::function<int64_t()>;

    SessionDumpWriter();
    ~SessionDumpWriter();

    void Start(std::unique_ptr<std::ostream> stream, TickDelegate currentTick);
    /// Stamps the event with the tick; drops it while the writer is not started.
    void AddSessionEvent(std::shared_ptr<ConnectionSerializationProtocol::BaseMessage> event);
    /// Waits until everything is written.
    void Close();

private:
    std::shared_ptr<std::ostream> stream_;
    TickDelegate currentTick_;
    std::unique_ptr<SerializerWorker> worker_;
};

/// One of the recorders that share a writer.
class SessionDumpWriterComponent {
public:
    SessionDumpWriterComponent(std::shared_ptr<SessionDumpWriter> writer, int64_t componentId)
        : ComponentId(componentId), writer_(std::move(writer)) {}

    void AddSessionEvent(std::shared_ptr<ConnectionSerializationProtocol::BaseMessage> event) {
        if (!writer_) return;
        event->ComponentId = ComponentId;
        writer_->AddSessionEvent(std::move(event));
    }

    const int64_t ComponentId;

private:
    const std::shared_ptr<SessionDumpWriter> writer_;
};

}  // namespace Vornholt::Net
