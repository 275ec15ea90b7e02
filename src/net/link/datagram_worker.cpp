/*
 * Routes traffic between the one transport and the connections, which are found by their pair of
 * host and connection id. What arrives goes to the listener of that pair, or, when a new peer
 * connects, to the accept handler of the host. Outgoing frames are queued under the mutex and then
 * moved to a second queue that is worked through without it. A send that fails closes the
 * connection through the same listener map.
 */
#include "net/link/datagram_worker.h"

#include "engine/core/log.h"
#include "net/link/datagram_connection.h"

namespace Vornholt::Net {

namespace {

const Engine::Logger workerLog = Engine::Logger::Get("DatagramWorker");

}  // namespace

DatagramWorker& DatagramWorker::Instance() {
    static DatagramWorker& instance = *new DatagramWorker;  // send threads may still use it while the process ends
    return instance;
}

int32_t DatagramWorker::AddHost(const EndPoint& local, AcceptHandler onAccept) {
    const int32_t hostId = transport_.AddHost(local);
    // A host without a handler gets an empty function here, which is why `ProcessEvents` tests it
    // before the call.
    acceptHandlers_[hostId] = std::move(onAccept);
    return hostId;
}

void DatagramWorker::RemoveHost(int32_t hostId) {
    transport_.RemoveHost(hostId);
    acceptHandlers_.erase(hostId);
}

void DatagramWorker::AddListener(int32_t hostId, int32_t connectionId, std::weak_ptr<DatagramConnection> listener) {
    listeners_[{hostId, connectionId}] = std::move(listener);
}

void DatagramWorker::RemoveListener(int32_t hostId, int32_t connectionId) { listeners_.erase({hostId, connectionId}); }

void DatagramWorker::ProcessEvents() {
    for (;;) {
        const DatagramEvent event = transport_.Receive();
        if (event.Type == DatagramEvent::Kind::Nothing) return;
        const auto listener = listeners_.find({event.HostId, event.ConnectionId});
        // The locked pointer keeps the connection alive while it handles the event. An expired
        // listener counts as none.
        if (const auto connection = listener == listeners_.end() ? nullptr : listener->second.lock()) {
            connection->OnEvent(event);
        } else if (event.Type == DatagramEvent::Kind::Connect) {
            const auto host = acceptHandlers_.find(event.HostId);
            if (host != acceptHandlers_.end() && host->second) host->second(event.ConnectionId);
        }
    }
}

void DatagramWorker::AddSendEvent(int32_t hostId, int32_t connectionId, SharedBytes frame) {
    const std::lock_guard lock(mutex_);
    queued_.push_back({{hostId, connectionId}, std::move(frame)});
}

void DatagramWorker::ProcessSendEvents() {
    {
        const std::lock_guard lock(mutex_);
        // The lock covers only this move, so threads that queue frames do not wait while the
        // transport sends.
        frames_.insert(frames_.end(), std::move_iterator(queued_.begin()), std::move_iterator(queued_.end()));
        queued_.clear();
    }
    std::map<Ids, size_t> waiting;  // bytes held back, by connection
    // One round over the queue: the count is taken first, so a frame put back is not tried twice.
    // Once a connection is refused, its later frames are held back untried, which keeps their
    // order. With A1, B1, A2 queued and A refused, B1 goes out and A1, A2 remain.
    for (size_t count = frames_.size(); count > 0; --count) {
        Frame frame = std::move(frames_.front());
        frames_.pop_front();
        const auto held = waiting.find(frame.To);
        const DatagramError error = held == waiting.end() ? Send(frame) : DatagramError::NoResources;
        if (error == DatagramError::NoResources) {
            size_t& bytes = waiting[frame.To];
            // The full size counts, even if part of the frame has already gone out.
            bytes += frame.Data->size();
            if (bytes > MaxUnsentBytes) {
                Fail(frame.To, "the peer does not read what it is sent");
            } else {
                frames_.push_back(std::move(frame));
            }
        } else if (error > DatagramError::NoResources) {
            const std::string text = "datagram send network error " + std::to_string(static_cast<int>(error));
            workerLog.Error(text);
            Fail(frame.To, text);
        }
        // Nobody is there any more for what the remaining errors drop.
    }
}

// `Sent` outlives a refusal, so the next try resumes at the piece that was not taken. If
// `MaxMessageSize` were 1000, a frame of 2500 bytes would go as 1000, 1000 and 500; a refusal of
// the last leaves `Sent` at 2000.
DatagramError DatagramWorker::Send(Frame& frame) {
    const std::span<const uint8_t> data(*frame.Data);
    while (frame.Sent < data.size()) {
        const auto piece =
            data.subspan(frame.Sent, std::min(DatagramTransport::MaxMessageSize, data.size() - frame.Sent));
        const DatagramError error = transport_.Send(frame.To.first, frame.To.second, piece);
        if (error != DatagramError::Ok) return error;
        frame.Sent += piece.size();
    }
    return DatagramError::Ok;
}

void DatagramWorker::Fail(Ids ids, const std::string& text) {
    const auto listener = listeners_.find(ids);
    const auto connection = listener == listeners_.end() ? nullptr : listener->second.lock();
    if (connection) connection->CloseWith(MakeFailure(FailureKind::IO, text));
}

}  // namespace Vornholt::Net
