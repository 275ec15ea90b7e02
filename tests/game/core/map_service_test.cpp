#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "game/core/script/fake_match.h"

namespace Vornholt::Game::Core {

TEST(MapService, TurnsSecondsIntoWholeTicks) {
    FakeMapService service;
    service.TickLength = 0.04f;
    const float forever = std::numeric_limits<float>::infinity();
    const struct {
        float seconds;
        int32_t ticks;
        uint32_t ticksUnsigned;
    } cases[] = {{0.5f, 12, 12},
                 {0.1f, 2, 2},
                 {-1, -25, 0},
                 {NAN, 0, 0},
                 {forever, std::numeric_limits<int32_t>::max(), std::numeric_limits<uint32_t>::max()}};
    for (const auto& [seconds, ticks, ticksUnsigned] : cases) {
        EXPECT_EQ(service.ConvertSecondsToTicks(seconds), ticks) << seconds;
        EXPECT_EQ(service.ConvertSecondsToTicksUnsigned(seconds), ticksUnsigned) << seconds;
    }
    EXPECT_EQ(service.GetDeltaTicks(100, 130), -30) << "ticks do not wrap around";
    EXPECT_EQ(service.TickIn(0.5f), 112u);
    EXPECT_EQ(service.TickIn(forever), std::numeric_limits<uint32_t>::max());
}

}  // namespace Vornholt::Game::Core
