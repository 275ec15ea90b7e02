/*
 * Runs callbacks after a delay on a pool of four threads. A `PoolTimer` shares its `State` with
 * the handlers under way, so the state may outlive it. Starting and cancelling post to the strand
 * of the state, where its timer is touched, while an atomic flag stops calls that have not begun.
 */
#include "engine/core/pool_timer.h"

#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/strand.hpp>
#include <asio/thread_pool.hpp>
#include <atomic>
#include <chrono>
#include <utility>

#include "engine/core/event.h"

namespace Engine {

namespace {

// Never destroyed: its end would wait for running calls.
asio::thread_pool& Pool() {
    static auto& pool = *new asio::thread_pool(4);
    return pool;
}

}  // namespace

struct PoolTimer::State : std::enable_shared_from_this<State> {
    const std::chrono::duration<double> Delay;
    const bool Again;
    const std::function<void()> Callback;
    std::atomic<bool> Cancelled = false;
    asio::steady_timer Timer{asio::make_strand(Pool())};  // touched on its strand only

    State(double seconds, bool again, std::function<void()> callback)
        : Delay(seconds), Again(again), Callback(std::move(callback)) {}

    void Wait() {
        Timer.expires_after(std::chrono::duration_cast<asio::steady_timer::duration>(Delay));
        Timer.async_wait([self = shared_from_this()](const auto&) {
            // Cancelling the timer also brings the handler here, so the flag decides, not the
            // error code.
            if (self->Cancelled) return;
            Guarded(self->Callback);
            // Asked again, since the callback may have cancelled its own timer.
            if (self->Again && !self->Cancelled) self->Wait();
        });
    }
};

PoolTimer PoolTimer::Start(double seconds, bool again, std::function<void()> callback) {
    PoolTimer timer;
    timer.state_ = std::make_shared<State>(seconds, again, std::move(callback));
    asio::post(timer.state_->Timer.get_executor(), [state = timer.state_] { state->Wait(); });
    return timer;
}

PoolTimer PoolTimer::Once(double seconds, std::function<void()> callback) {
    return Start(seconds, false, std::move(callback));
}

PoolTimer PoolTimer::Every(double seconds, std::function<void()> callback) {
    return Start(seconds, true, std::move(callback));
}

// The former timer moves into `other` and runs until that ends: at once for a temporary, later for
// a named object.
PoolTimer& PoolTimer::operator=(PoolTimer&& other) noexcept {
    std::swap(state_, other.state_);
    return *this;
}

void PoolTimer::Cancel() {
    // Null by default, after a move and after an earlier `Cancel`.
    if (!state_) return;
    state_->Cancelled = true;
    // The callback, and what it holds, must not stay until its time has come.
    asio::post(state_->Timer.get_executor(), [state = state_] { state->Timer.cancel(); });
    state_ = nullptr;
}

}  // namespace Engine
