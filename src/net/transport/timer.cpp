/*
 * Runs a callback periodically or once on a clock from the I/O threads. The constructor posts the
 * first wait, and each wait that ends runs the callback and starts the next, its handler holding
 * the shared state. The destructor sets a flag and posts a cancel to the clock's executor, so the
 * state may outlive its timer.
 */
#include "net/transport/timer.h"

#include <asio/post.hpp>
#include <asio/steady_timer.hpp>

#include "net/transport/io_threads.h"

namespace Vornholt::Net {

struct Timer::State : std::enable_shared_from_this<State> {
    State(std::chrono::milliseconds period, std::function<void()> call)
        : Period(period), Call(std::move(call)), Clock(IoThreads::Next()) {}

    void Wait() {
        Clock.expires_after(Period);
        Clock.async_wait([self = shared_from_this()](const asio::error_code& error) {
            if (error || self->Stopped) return;
            self->Call();
            // Starts only after the call returns, so calls never overlap: a 100 ms period with a
            // 30 ms call repeats about every 130 ms.
            if (!self->Stopped) self->Wait();
        });
    }

    const std::chrono::milliseconds Period;
    const std::function<void()> Call;
    asio::steady_timer Clock;
    std::atomic<bool> Stopped = false;
};

Timer::Timer(std::chrono::milliseconds period, std::function<void()> call)
    : state_(std::make_shared<State>(period, std::move(call))) {
    asio::post(state_->Clock.get_executor(), [state = state_] { state->Wait(); });
}

Timer::~Timer() {
    if (!state_) return;
    state_->Stopped = true;
    asio::post(state_->Clock.get_executor(), [state = state_] { state->Clock.cancel(); });
}

void Timer::After(std::chrono::milliseconds delay, std::function<void()> call) {
    auto clock = std::make_shared<asio::steady_timer>(IoThreads::Next(), delay);
    clock->async_wait([clock, call = std::move(call)](const asio::error_code&) { call(); });
}

}  // namespace Vornholt::Net
