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

    /// Runs everything posted, also what is posted meanwhile, up to `MostAtOnce`: a peer that sends faster than its
    /// messages are handled must not hold the owner for ever. A callback that throws ends the call; those behind it
    /// wait for the next one.
    void ProcessEvents();

    static constexpr int32_t MostAtOnce = 10000;

    /// How many callbacks the last complete `ProcessEvents` ran.
    int32_t LastEventQueueSize() const { return lastEventQueueSize_; }

private:
    std::deque<std::function<void()>> ready_;
    int32_t lastEventQueueSize_ = 0;

    std::mutex mutex_;
    std::vector<std::function<void()>> posted_;
};

}  // namespace Vornholt::Net
