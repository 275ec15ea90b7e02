#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <vector>

namespace Vornholt::Net {

/// Brings calls from any thread to the thread of its owner.
class EngineSynchronizationContext {
public:
    /// From any thread; never waits for the owner.
    void Post(std::function<void()> callback);

    /// Runs everything posted, also what is posted meanwhile. A callback that throws ends the call; those behind it
    /// wait for the next one.
    void ProcessEvents();

    /// How many callbacks the last complete `ProcessEvents` ran.
    int32_t LastEventQueueSize() const { return lastEventQueueSize_; }

private:
    std::deque<std::function<void()>> ready_;
    int32_t lastEventQueueSize_ = 0;

    std::mutex mutex_;
    std::vector<std::function<void()>> posted_;
};

}  // namespace Vornholt::Net
