#include "engine/core/time.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <limits>

namespace Engine {

namespace {

using Span = std::chrono::duration<int64_t, std::ratio<1, DateTime::TicksPerSecond>>;

constexpr int64_t runningUtc = -1;
constexpr double runningSteady = -std::numeric_limits<double>::infinity();
std::atomic stoppedUtc = runningUtc;
std::atomic stoppedSteady = runningSteady;

DateTime Clamped(int64_t ticks) { return {std::clamp(ticks, DateTime::Min.Ticks, DateTime::Max.Ticks)}; }

}  // namespace

DateTime DateTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
    const std::chrono::sys_days date = std::chrono::year(year) / month / day;
    const int64_t seconds = date.time_since_epoch().count() * 86400LL + hour * 3600 + minute * 60 + second;
    return Clamped(UnixEpoch.Ticks + seconds * TicksPerSecond);
}

DateTime::Parts DateTime::Split() const {
    const Span sinceEpoch(Ticks - UnixEpoch.Ticks);
    const auto day = std::chrono::floor<std::chrono::days>(std::chrono::sys_time<Span>(sinceEpoch));
    const std::chrono::year_month_day date(day);
    const int64_t rest = (sinceEpoch - day.time_since_epoch()).count();
    const int seconds = static_cast<int>(rest / TicksPerSecond);
    return {int(date.year()),
            int(unsigned(date.month())),
            int(unsigned(date.day())),
            seconds / 3600,
            seconds / 60 % 60,
            seconds % 60,
            static_cast<int>(rest / TicksPerMillisecond % 1000),
            int(std::chrono::weekday(day).c_encoding())};
}

DateTime DateTime::AddSeconds(double seconds) const {
    const double sum = double(Ticks) + seconds * TicksPerSecond;
    if (!(sum > 0)) return Min;
    if (sum >= double(Max.Ticks)) return Max;
    return Clamped(Ticks + std::llround(seconds * TicksPerSecond));
}

int DateTime::LocalOffsetMinutes() const {
    const std::time_t seconds = (Ticks - UnixEpoch.Ticks) / TicksPerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    return static_cast<int>(local.tm_gmtoff / 60);
}

DateTime DateTime::ToLocal() const { return Clamped(Ticks + LocalOffsetMinutes() * 60 * TicksPerSecond); }

DateTime Clock::UtcNow() {
    if (const int64_t stopped = stoppedUtc; stopped != runningUtc) return {stopped};
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return {DateTime::UnixEpoch.Ticks + std::chrono::duration_cast<Span>(now).count()};
}

double Clock::Steady() {
    if (const double stopped = stoppedSteady; stopped != runningSteady) return stopped;
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

uint32_t Clock::Milliseconds() { return static_cast<uint32_t>(std::llround(std::floor(Steady() * 1000))); }

void Clock::SetUtc(std::optional<DateTime> now) { stoppedUtc = now ? now->Ticks : runningUtc; }

void Clock::SetSteady(std::optional<double> seconds) { stoppedSteady = seconds.value_or(runningSteady); }

void Clock::Advance(double seconds) {
    SetUtc(UtcNow().AddSeconds(seconds));
    SetSteady(Steady() + seconds);
}

}  // namespace Engine
