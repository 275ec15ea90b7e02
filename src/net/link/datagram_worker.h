#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "net/transport/byte_stream.h"
#include "net/transport/datagram_transport.h"

namespace Vornholt::Net {

class DatagramConnection;

/// The one owner of the process's datagram transport. It has no thread: while a match uses it, the game thread calls
/// `ProcessEvents` and `ProcessSendEvents` in every frame and fixed step. Everything else but `AddSendEvent` belongs to
/// the game thread as well.
class DatagramWorker {
public:
    static DatagramWorker& Instance();

    /// Hands everything that has arrived to its connection.
    void ProcessEvents();
    /// Sends the queued frames, long ones in pieces. A connection whose peer is slow waits alone.
    void ProcessSendEvents();

    using AcceptHandler = std::function<void(int32_t connectionId)>;
    /// Opens a socket. A server gives a handler for the clients that connect to it, which adds a listener for each.
    int32_t AddHost(const EndPoint& local, AcceptHandler onAccept = nullptr);
    void RemoveHost(int32_t hostId);

    /// From now on the connection gets what the transport reports for these ids.
    void AddListener(int32_t hostId, int32_t connectionId, std::weak_ptr<DatagramConnection> listener);
    void RemoveListener(int32_t hostId, int32_t connectionId);

    /// Queues one frame. From any thread.
    void AddSendEvent(int32_t hostId, int32_t connectionId, SharedBytes frame);

    DatagramTransport& Transport() { return transport_; }

private:
    using Ids = std::pair<int32_t, int32_t>;  // host and connection
    struct Frame {
        Ids To;
        SharedBytes Data;
        size_t Sent = 0;
    };

    DatagramError Send(Frame& frame);
    void Fail(Ids ids, const std::string& text);

    DatagramTransport transport_;
    std::map<int32_t, AcceptHandler> acceptHandlers_;  // by host
    std::map<Ids, std::weak_ptr<DatagramConnection>> listeners_;
    std::deque<Frame> frames_;

    std::mutex mutex_;
    std::vector<Frame> queued_;  // by send threads
};

}  // namespace Vornholt::Net
