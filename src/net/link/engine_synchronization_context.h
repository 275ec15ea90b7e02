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
    /// The calls of one source, such as a connection. A lane that floods delays only itself.
    struct Lane {
        const void* Source;
        int32_t MostAtOnce;
    };
    static constexpr Lane CommonLane{nullptr, 10000};

    /// From any thread; never waits for the owner.
    void Post(std::function<void()> callback, Lane lane = CommonLane);

    /// Runs everything posted in its order, also what is posted meanwhile, but of each lane no more than its share: the
    /// rest of that lane waits for the next call. A callback that throws ends the call; those behind it wait too.
    void ProcessEvents();

    /// How many callbacks the last complete `ProcessEvents` ran.
    int32_t LastEventQueueSize() const { return lastEventQueueSize_; }

private:
    struct Call {
        std::function<void()> Callback;
        Lane In;
    };

    bool TakePosted();

    std::deque<Call> ready_;
    std::vector<Call> postponed_;
    int32_t lastEventQueueSize_ = 0;

    std::mutex mutex_;
    std::vector<Call> posted_;
};

}  // namespace Vornholt::Net
