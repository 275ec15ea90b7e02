#pragma once

#include <chrono>
#include <functional>
#include <memory>

namespace Vornholt::Net {

/// Calls back on an I/O thread after each period, until it dies. A call that is already running is not waited for.
class Timer {
public:
    Timer() = default;
    Timer(std::chrono::milliseconds period, std::function<void()> call);
    Timer(Timer&&) noexcept = default;
    Timer& operator=(Timer&& other) noexcept {
        std::swap(state_, other.state_);
        return *this;
    }
    ~Timer();

    /// For a call that happens once and needs nobody to hold it.
    static void After(std::chrono::milliseconds delay, std::function<void()> call);

private:
    struct State;
    std::shared_ptr<State> state_;
};

}  // namespace Vornholt::Net
