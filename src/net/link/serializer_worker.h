#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Vornholt::Net {

/// Works off jobs one after the other on a thread of its own: encoding and writing, away from the main thread.
class SerializerWorker {
public:
    /// The one that serves all connections of the process.
    static SerializerWorker& ForConnections();

    SerializerWorker() = default;
    ~SerializerWorker() { Shutdown(); }

    /// From any thread.
    void Add(std::function<void()> job);
    /// Works off what waits, then ends the thread. A job added later runs at once, on the caller's thread.
    void Shutdown();

private:
    void Run();

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<std::function<void()>> jobs_;
    bool isShutDown_ = false;
    std::thread thread_{[this] { Run(); }};
};

}  // namespace Vornholt::Net
