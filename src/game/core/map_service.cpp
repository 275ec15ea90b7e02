/*
 * Converts seconds to ticks at the clock's rate.
 */
#include "game/core/map_service.h"

#include <algorithm>
#include <limits>

#include "engine/math/scalar.h"

namespace Vornholt::Game::Core {

uint32_t IMapService::ConvertSecondsToTicksUnsigned(float seconds) const {
    return Engine::ToUnsigned(TicksPerSec() * seconds);
}

uint32_t IMapService::TickIn(float seconds) const {
    const uint32_t now = CurrentTick();
    // The wait is capped at what is left above now, so the sum can't wrap: at tick 100 at most
    // 4294967195 are added.
    return now + std::min(ConvertSecondsToTicksUnsigned(seconds), std::numeric_limits<uint32_t>::max() - now);
}

int32_t IMapService::ConvertSecondsToTicks(float seconds) const { return Engine::ToInt(TicksPerSec() * seconds); }

}  // namespace Vornholt::Game::Core
