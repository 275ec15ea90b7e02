#pragma once

#include <functional>
#include <memory>
#include <thread>

namespace Vornholt::Net {

/// Works off jobs one after the other on a thread of its own: encoding and writing, away from the main thread. One
/// serves all connections of its owner.
class SerializerWorker {
public:
    SerializerWorker();
    ~SerializerWorker();

    /// From any thread.
    void Add(std::function<void()> job);
    /// Works off what waits, then ends the thread. A job added later runs at once, on the caller's thread.
    void Shutdown();

private:
    struct Queue;
    const std::shared_ptr<Queue> queue_;
    std::thread thread_;
};

}  // namespace Vornholt::Net
