/*
 * Stores the first result of a load and runs the callbacks waiting for it.
 */
#include "game/core/loading/loader_request.h"

namespace Vornholt::Game::Core {

void LoadState::Complete(const Result& result) {
    if (std::exchange(loaded_, true)) return;
    target_ = result.Target;
    pointer_ = result.Pointer;
    // The list is emptied first; a callback added meanwhile runs at once, as loaded_ is already
    // set.
    for (const auto& callback : std::exchange(waiting_, {})) callback();
}

void LoadState::ContinueWith(std::function<void()> callback) {
    if (!callback) return;
    loaded_ ? callback() : waiting_.push_back(std::move(callback));
}

}  // namespace Vornholt::Game::Core
