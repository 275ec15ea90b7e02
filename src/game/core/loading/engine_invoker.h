#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "engine/core/routine.h"

namespace Vornholt::Game::Core {

/// Brings work of other threads onto the main thread. A callback outlives its poster, so it holds what it needs
/// by `Ref` or weak pointer.
class EngineInvoker {
public:
    static EngineInvoker& Current();

    /// From any thread. On the main thread the callback runs at once, else at the start of the next frame, in the order
    /// posted.
    void Invoke(std::function<void()> callback);

private:
    EngineInvoker();
    void Drain();

    std::mutex mutex_;
    std::vector<std::function<void()>> delayedActions_;
};

/// Lets a routine wait until other code signals completion.
class SimpleCustomYieldInstruction final : public Engine::Waitable {
public:
    void Finish() { finish_ = true; }
    bool KeepWaiting() override { return !finish_; }

private:
    bool finish_ = false;
};

}  // namespace Vornholt::Game::Core
