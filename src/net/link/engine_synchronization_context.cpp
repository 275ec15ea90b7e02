/*
 * Collects calls under a mutex and runs them without it, so a callback may post again. Calls
 * beyond the share of their lane are set aside for the next round.
 */
#include "net/link/engine_synchronization_context.h"

#include <iterator>
#include <unordered_map>

namespace Vornholt::Net {

void EngineSynchronizationContext::Post(std::function<void()> callback, Lane lane) {
    const std::lock_guard lock(mutex_);
    posted_.push_back({std::move(callback), lane});
}

bool EngineSynchronizationContext::TakePosted() {
    const std::lock_guard lock(mutex_);
    ready_.insert(ready_.end(), std::move_iterator(posted_.begin()), std::move_iterator(posted_.end()));
    posted_.clear();
    return !ready_.empty();
}

void EngineSynchronizationContext::ProcessEvents() {
    // Postponed calls go to the front, ahead of newer ones of their lane.
    ready_.insert(ready_.begin(), std::move_iterator(postponed_.begin()), std::move_iterator(postponed_.end()));
    postponed_.clear();
    std::unordered_map<const void*, int32_t> runByLane;
    int32_t count = 0;
    TakePosted();
    // Once calls are postponed, a source is faster than the owner: taking more of it might never end.
    while (!ready_.empty() || (postponed_.empty() && TakePosted())) {
        Call call = std::move(ready_.front());
        ready_.pop_front();
        // The count lasts for the whole call: with a share of 2, the third call of a source is
        // postponed, even if it was posted meanwhile.
        if (++runByLane[call.In.Source] > call.In.MostAtOnce) {
            postponed_.push_back(std::move(call));
            continue;
        }
        ++count;
        call.Callback();
    }
    lastEventQueueSize_ = count;
}

}  // namespace Vornholt::Net
