#include "game/core/loading/engine_invoker.h"

#include "engine/core/event.h"
#include "engine/core/loop.h"

namespace Vornholt::Game::Core {

EngineInvoker::EngineInvoker() {
    Engine::Loop::AddStep(Engine::Loop::Stage::Completions, [this] { Drain(); });
}

EngineInvoker& EngineInvoker::Current() {
    static auto& current = *new EngineInvoker;  // threads may still post while the process ends
    return current;
}

void EngineInvoker::Invoke(std::function<void()> callback) {
    if (Engine::IsMainThread()) {
        callback();
        return;
    }
    const std::lock_guard lock(mutex_);
    delayedActions_.push_back(std::move(callback));
}

void EngineInvoker::Drain() {
    std::vector<std::function<void()>> due;
    {
        const std::lock_guard lock(mutex_);
        due.swap(delayedActions_);
    }
    // Outside the lock: a callback may wait for a thread that is just posting one.
    for (const auto& action : due) Engine::Guarded(action);
}

}  // namespace Vornholt::Game::Core
