#pragma once

#include <compare>
#include <cstdint>
#include <optional>

namespace Engine {

/// A moment, or a moment on a local clock: steps of 100 ns since 0001-01-01 00:00, up to the end of year 9999.
struct DateTime {
    int64_t Ticks = 0;

    static constexpr int64_t TicksPerMillisecond = 10'000, TicksPerSecond = 10'000'000;
    static const DateTime Min, Max, UnixEpoch;

    constexpr auto operator<=>(const DateTime&) const = default;

    static DateTime FromDate(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    struct Parts {
        int Year, Month, Day, Hour, Minute, Second, Millisecond;
        int DayOfWeek;  // Sunday is 0
    };
    Parts Split() const;

    /// Stays within the years 1 to 9999.
    DateTime AddSeconds(double seconds) const;
    double SecondsSince(DateTime earlier) const { return double(Ticks - earlier.Ticks) / TicksPerSecond; }
    /// From UTC to the clock on the player's wall, with the offset that holds at that moment.
    DateTime ToLocal() const;
    /// How far the local clock is ahead of UTC at this moment of UTC.
    int LocalOffsetMinutes() const;
};

inline constexpr DateTime DateTime::Min{0}, DateTime::Max{3'155'378'975'999'999'999},
    DateTime::UnixEpoch{621'355'968'000'000'000};

/// The clocks of the machine. Tests set them and need no waiting.
class Clock {
public:
    static DateTime UtcNow();
    /// Seconds of a clock that never jumps, for deadlines inside the process.
    static double Steady();
    /// Milliseconds of the steady clock; wraps, so only differences mean something.
    static uint32_t Milliseconds();

    /// Stops the clock at this moment; without one it runs again.
    static void SetUtc(std::optional<DateTime> now);
    static void SetSteady(std::optional<double> seconds);
    /// Stops both clocks so many seconds after what they show now.
    static void Advance(double seconds);
};

/// The clocks of the game, in seconds, on the main thread. They stand still between the passes of the loop, which alone
/// sets them. Keep a moment in a double: after a week a float counts in sixteenths of a second. A span fits a float.
class Time {
public:
    /// Since the start; during a fixed step that of the step.
    static double GameTime() { return gameTime_; }
    /// Length of this frame; during a fixed step the step length.
    static float FrameTime() { return static_cast<float>(frameTime_); }
    /// The time of the latest fixed step.
    static double FixedTime() { return fixedTime_; }
    static float StepLength() { return static_cast<float>(stepLength_); }

    static void Set(double gameTime, double frameTime) { gameTime_ = gameTime, frameTime_ = frameTime; }
    static void SetFixedTime(double seconds) { fixedTime_ = seconds; }
    static void SetStepLength(double seconds) { stepLength_ = seconds; }

private:
    static inline double gameTime_ = 0, frameTime_ = 0, fixedTime_ = 0, stepLength_ = 1.0 / 32;
};

}  // namespace Engine
