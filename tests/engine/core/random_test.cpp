/*
 * Checks that Random can be resumed from a seed it reported and that its values keep to their
 * ranges and come close to both ends.
 */
#include "engine/core/random.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace Engine {
namespace {

TEST(Random, GoesOnFromAnySeedItShowed) {
    Random random;
    random.SetSeed(42);
    // Moves the state on, so that the seed read next is one from within the sequence.
    random.Rotation();
    const int32_t seed = random.Seed();
    const float first = random.Range(0.f, 1.f);
    random.SetSeed(seed);
    EXPECT_EQ(random.Range(0.f, 1.f), first);
}

TEST(Random, StaysInRangeAndFillsIt) {
    Random random;
    std::set<int32_t> seen;
    float least = 9, greatest = 0, sum = 0;
    for (int i = 0; i < 10000; ++i) {
        seen.insert(random.Range(-2, 3));
        const float value = random.Range(2.f, 4.f);
        least = std::min(least, value), greatest = std::max(greatest, value), sum += value;
        EXPECT_LE(random.InUnitSphere().Magnitude(), 1.00001f);
        const Quaternion rotation = random.Rotation();
        EXPECT_NEAR(Dot(rotation, rotation), 1, 1e-5f);
    }
    // The upper bound of whole numbers is left out: 3 is not among the results.
    EXPECT_EQ(seen, (std::set<int32_t>{-2, -1, 0, 1, 2}));
    EXPECT_GE(least, 2);
    // About 10000 * 0.01 / 2 = 50 draws should fall this close to an end.
    EXPECT_LT(least, 2.01f);
    EXPECT_LE(greatest, 4);
    EXPECT_GT(greatest, 3.99f);
    EXPECT_NEAR(sum / 10000, 3, 0.05f);
    EXPECT_EQ(random.Range(7, 7), 7);
    EXPECT_EQ(random.Range(0.1f, 0.1f), 0.1f);
    // The width of this range, 2^32 - 1, does not fit in int32_t.
    EXPECT_LT(random.Range(INT32_MIN, INT32_MAX), INT32_MAX);
}

}  // namespace
}  // namespace Engine
