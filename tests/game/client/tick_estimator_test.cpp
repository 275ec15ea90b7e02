/*
 * Feeds the estimator with samples of round trip and server tick, runs twelve steps, and counts
 * how many ticks it simulates. The first test covers the size of the deviation, the second a
 * measurement distorted by slow samples.
 */
#include "game/client/tick_estimator.h"

#include <gtest/gtest.h>

namespace Vornholt::Game::Client {
namespace {

constexpr float tick = 1.f / 32;

TEST(TickEstimatorTest, ToleratesCatchesUpWaitsOrJumps) {
    // The client is at tick 100, and takes twelve steps after the measurement.
    const struct {
        uint32_t ServerTick;
        float RoundTrip;
        int Simulated;
        // The server's tick plus half the round trip is the goal. For 100 and ten ticks that is
        // 105, so five extra ticks give 17 simulated and an end at 117. Being 2 off is tolerated,
        // 3 or 10 ahead is caught up, 3 behind is waited for, and 11 ahead is jumped: 12
        // simulated, yet the end is 123.
        uint32_t End;
    } rows[] = {{102, 0, 12, 112}, {98, 0, 12, 112}, {103, 0, 15, 115}, {100, 10 * tick, 17, 117},
                {110, 0, 22, 122}, {97, 0, 9, 109},  {111, 0, 12, 123}, {50, 0, 12, 62}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.ServerTick);
        TickEstimator estimator;
        // The third sample completes a measurement.
        for (const bool needsMore : {true, true, false})
            EXPECT_EQ(estimator.AddSample(row.RoundTrip, row.ServerTick, 5, tick), needsMore);
        int simulated = 0;
        for (int step = 0; step < 12; ++step) estimator.Step([&] { ++simulated; });

        EXPECT_EQ(simulated, row.Simulated);
        EXPECT_EQ(estimator.EstimatedTick, row.End);
        EXPECT_FLOAT_EQ(estimator.SimulationPing(), row.RoundTrip);
        EXPECT_FALSE(estimator.TakeDueMeasurement(5.9f));
        EXPECT_TRUE(estimator.TakeDueMeasurement(6));
        // Taking a due measurement uses it up, so the same time gives none again.
        EXPECT_FALSE(estimator.TakeDueMeasurement(6));
    }
}

TEST(TickEstimatorTest, ALostPacketNeitherHaltsNorRushesTheMatch) {
    // The client is right with its tick 100, unless the server's says otherwise.
    const struct {
        std::array<int, 3> RoundTrips;  // ticks
        uint32_t ServerTick;
        int Simulated;
    } rows[] = {{{6, 6, 18}, 85, 12}, {{6, 30, 6}, 97, 12}, {{18, 18, 18}, 85, 12}, {{6, 6, 8}, 105, 20}};
    for (const auto& row : rows) {
        TickEstimator estimator;
        // A first complete measurement that confirms tick 100: 97 plus half of 6.
        for (int sample = 0; sample < 3; ++sample) estimator.AddSample(6 * tick, 97, 4, tick);
        // One slow sample must not count: with 6, 30, 6 the goal stays at 97 + 3 = 100. A real
        // lead still does: 105 + 3 is 8 ahead, hence 20 simulated.
        for (const int ticks : row.RoundTrips) estimator.AddSample(float(ticks) * tick, row.ServerTick, 5, tick);
        int simulated = 0;
        for (int step = 0; step < 12; ++step) estimator.Step([&] { ++simulated; });
        EXPECT_EQ(simulated, row.Simulated) << row.ServerTick;
    }
}

}  // namespace
}  // namespace Vornholt::Game::Client
