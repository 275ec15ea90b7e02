/*
 * Checks the calendar arithmetic of DateTime at both ends of its range, its conversion to local
 * time, and a Clock that can be stopped. The zone and the set clock are state of the whole
 * process, so each test that changes them puts them back.
 */
#include "engine/core/time.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace Engine {
namespace {

TEST(DateTime, IsSplitAndJoinedOverItsWholeRange) {
    const struct {
        // Days of the week count from Sunday as 0: 1 January 1970 was a Thursday, which is 4.
        int year, month, day, hour, minute, second, dayOfWeek;
    } cases[] = {
        {1, 1, 1, 0, 0, 0, 1}, {1970, 1, 1, 0, 0, 0, 4}, {2024, 2, 29, 15, 4, 5, 4}, {9999, 12, 31, 23, 59, 59, 5}};
    for (const auto& c : cases) {
        const auto parts = DateTime::FromDate(c.year, c.month, c.day, c.hour, c.minute, c.second).Split();
        EXPECT_EQ(parts.Year, c.year);
        EXPECT_EQ(parts.Month, c.month);
        EXPECT_EQ(parts.Day, c.day);
        EXPECT_EQ(parts.Hour, c.hour);
        EXPECT_EQ(parts.Minute, c.minute);
        EXPECT_EQ(parts.Second, c.second);
        EXPECT_EQ(parts.DayOfWeek, c.dayOfWeek);
    }
    EXPECT_EQ(DateTime::FromDate(1970, 1, 1), DateTime::UnixEpoch);
    EXPECT_EQ(DateTime::Max.Split().Millisecond, 999);
}

TEST(DateTime, NeverLeavesItsRange) {
    EXPECT_EQ(DateTime::Max.AddSeconds(1), DateTime::Max);
    // The number of seconds is far beyond any integer type, so the limit has to be applied before
    // a conversion could overflow.
    EXPECT_EQ(DateTime::Min.AddSeconds(-1e30), DateTime::Min);
    // Half a second before the epoch is 500 ms into the second before it, not -500 ms.
    EXPECT_EQ(DateTime::UnixEpoch.AddSeconds(-0.5).Split().Millisecond, 500);
}

TEST(DateTime, FollowsTheLocalZoneAndItsSummer) {
    // POSIX turns the sign round: CET-1 is one hour ahead of UTC. Summer time lasts from the last
    // Sunday of March to that of October. The C library takes up the new zone with tzset.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    EXPECT_EQ(DateTime::FromDate(2024, 1, 31, 23, 30).ToLocal(), DateTime::FromDate(2024, 2, 1, 0, 30));
    EXPECT_EQ(DateTime::FromDate(2024, 7, 1, 12).ToLocal(), DateTime::FromDate(2024, 7, 1, 14));
    unsetenv("TZ");
    tzset();
}

TEST(Clock, StandsStillWhenSet) {
    Clock::SetUtc(DateTime::FromDate(2024, 3, 2));
    Clock::SetSteady(5'000'000.25);
    EXPECT_EQ(Clock::UtcNow().Split().Year, 2024);
    // 5,000,000.25 s are 5,000,000,250 ms, more than 32 bits hold, so the counter wraps round to
    // 705,032,954.
    EXPECT_EQ(Clock::Milliseconds(), static_cast<uint32_t>(5'000'000'250));
    // An empty value lets the clock run again.
    Clock::SetUtc({});
    Clock::SetSteady({});
    EXPECT_GT(Clock::UtcNow(), DateTime::FromDate(2025, 1, 1));
    const double before = Clock::Steady();
    EXPECT_GE(Clock::Steady(), before);
}

}  // namespace
}  // namespace Engine
