/*
 * Stamps events on the caller's thread and leaves encoding and writing to a worker, whose tasks
 * share the stream.
 */
#include "net/link/dump/session_dump_writer.h"

#include <ostream>

#include "engine/core/log.h"
#include "net/link/serializer_worker.h"

namespace Vornholt::Net {

SessionDumpWriter::SessionDumpWriter() = default;
SessionDumpWriter::~SessionDumpWriter() { Close(); }

void SessionDumpWriter::Start(std::unique_ptr<std::ostream> stream, TickDelegate currentTick) {
    stream_ = std::move(stream);
    currentTick_ = std::move(currentTick);
    worker_ = std::make_unique<SerializerWorker>();
}

void SessionDumpWriter::AddSessionEvent(std::shared_ptr<ConnectionSerializationProtocol::BaseMessage> event) {
    if (!worker_) return;
    // The tick is taken now, because the match may have moved on by the time the worker encodes
    // the event.
    event->Tick = currentTick_ ? currentTick_() : 0;
    worker_->Add([stream = stream_, event = std::move(event)] {
        const Bytes record = ConnectionSerializationProtocol::Encode(*event);
        stream->write(reinterpret_cast<const char*>(record.data()), static_cast<std::streamsize>(record.size()));
        stream->flush();  // the message that brings the program down is the one that is wanted
    });
}

void SessionDumpWriter::Close() {
    if (!worker_) return;
    // The worker has to finish before the stream is flushed and checked, or the check would miss
    // late records. A second call, as from the destructor, returns above.
    worker_->Shutdown();
    worker_ = nullptr;
    if (!stream_->flush()) Engine::Logger::Get("SessionDumpWriter").Error("the session dump is not complete");
    stream_ = nullptr;
}

}  // namespace Vornholt::Net
