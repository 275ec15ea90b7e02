#pragma once

#include <functional>

#include "engine/core/routine.h"
#include "engine/core/time.h"

namespace Vornholt::Game::Client {

/// Like `Until`, but for so many seconds at most. The routine asks its condition again to learn which it was.
inline Engine::RoutineWait WaitFor(std::function<bool()> condition, double timeoutSeconds) {
    return Engine::Until([condition = std::move(condition), deadline = Engine::Clock::Steady() + timeoutSeconds] {
        return condition() || Engine::Clock::Steady() >= deadline;
    });
}

}  // namespace Vornholt::Game::Client
