#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace Vornholt::Game::Core {

/// Records list what depends on a level, counted from 0. The last entry holds for all levels beyond; null below 0 and
/// when there is none.
template <class T>
const T* AtLevel(const std::vector<T>& levels, int32_t level) {
    if (level < 0 || levels.empty()) return nullptr;
    return &levels[std::min<size_t>(level, levels.size() - 1)];
}

}  // namespace Vornholt::Game::Core
