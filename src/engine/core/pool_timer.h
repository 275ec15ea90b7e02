#pragma once

#include <functional>
#include <memory>

namespace Engine {

/// Calls back on a thread of a pool, once or again and again, behind a barrier. The next period begins when a call has
/// ended. Ends with this object; ending it never waits for a call that is running, which may itself be the one to end
/// it.
class PoolTimer {
public:
    PoolTimer() = default;
    static PoolTimer Once(double seconds, std::function<void()> callback);
    static PoolTimer Every(double seconds, std::function<void()> callback);

    PoolTimer(PoolTimer&& other) noexcept = default;
    PoolTimer& operator=(PoolTimer&& other) noexcept;
    ~PoolTimer() { Cancel(); }

    void Cancel();

private:
    struct State;
    static PoolTimer Start(double seconds, bool again, std::function<void()> callback);
    std::shared_ptr<State> state_;
};

}  // namespace Engine
