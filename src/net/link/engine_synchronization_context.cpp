#include "net/link/engine_synchronization_context.h"

#include <iterator>

namespace Vornholt::Net {

void EngineSynchronizationContext::Post(std::function<void()> callback) {
    const std::lock_guard lock(mutex_);
    posted_.push_back(std::move(callback));
}

void EngineSynchronizationContext::ProcessEvents() {
    for (int32_t count = 0;; ++count) {
        if (ready_.empty()) {
            const std::lock_guard lock(mutex_);
            ready_.insert(ready_.end(), std::move_iterator(posted_.begin()), std::move_iterator(posted_.end()));
            posted_.clear();
        }
        if (ready_.empty() || count == MostAtOnce) {
            lastEventQueueSize_ = count;
            return;
        }
        const auto callback = std::move(ready_.front());
        ready_.pop_front();
        callback();
    }
}

}  // namespace Vornholt::Net
