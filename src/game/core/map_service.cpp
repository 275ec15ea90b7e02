#include "game/core/map_service.h"

#include <algorithm>
#include <limits>

namespace Vornholt::Game::Core {

namespace {

template <class T>
T Saturate(float value) {
    if (std::isnan(value)) return 0;
    // The largest T rounds up as a float, so it must be met before the cast.
    if (value >= static_cast<float>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
    if (value <= static_cast<float>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
    return static_cast<T>(value);
}

}  // namespace

uint32_t IMapService::ConvertSecondsToTicksUnsigned(float seconds) const {
    return Saturate<uint32_t>(TicksPerSec() * seconds);
}

uint32_t IMapService::TickIn(float seconds) const {
    const uint32_t now = CurrentTick();
    return now + std::min(ConvertSecondsToTicksUnsigned(seconds), std::numeric_limits<uint32_t>::max() - now);
}

int32_t IMapService::ConvertSecondsToTicks(float seconds) const { return Saturate<int32_t>(TicksPerSec() * seconds); }

}  // namespace Vornholt::Game::Core
