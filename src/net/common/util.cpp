/*
 * Converts between Unix time and DateTime, strips white space and parses version numbers. The time
 * functions share one scheme: ticks count from the start of year 1, so the Unix epoch is added or
 * subtracted to change the origin.
 */
#include "net/common/util.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>

namespace Vornholt::Common {

using Engine::DateTime;

DateTime Util::UnixTimestampToDateTime(int64_t seconds) {
    constexpr int64_t epoch = DateTime::UnixEpoch.Ticks / DateTime::TicksPerSecond;
    // The bounds are checked before the sum and the product, so neither can overflow; -epoch
    // itself is allowed and gives tick 0.
    if (seconds < -epoch || seconds > DateTime::Max.Ticks / DateTime::TicksPerSecond - epoch)
        throw std::out_of_range("the time lies outside of the years 1 to 9999");
    return {(seconds + epoch) * DateTime::TicksPerSecond};
}

int64_t Util::DateTimeToUnixTimestamp(DateTime utc) {
    constexpr int64_t epoch = DateTime::UnixEpoch.Ticks / DateTime::TicksPerSecond;
    const int64_t seconds = utc.Ticks / DateTime::TicksPerSecond;
    // Doubling the rest finds the half without fractions: 2.5 seconds stay at 2 and 3.5 become 4,
    // because on a half only an odd second moves up.
    const int64_t twiceTheRest = utc.Ticks % DateTime::TicksPerSecond * 2;
    const bool up = twiceTheRest > DateTime::TicksPerSecond ||
                    (twiceTheRest == DateTime::TicksPerSecond && (seconds - epoch) % 2 != 0);
    return seconds - epoch + up;
}

std::string Util::DateTimeToUnixTimestampWithMilliseconds(DateTime utc) {
    const int64_t milliseconds = (utc.Ticks - DateTime::UnixEpoch.Ticks) / DateTime::TicksPerMillisecond;
    char rest[8];
    // The padding matters: 12045 milliseconds give "12" and ".045", not ".45".
    std::snprintf(rest, sizeof rest, ".%03d", std::abs(static_cast<int>(milliseconds % 1000)));
    return std::to_string(milliseconds / 1000) + rest;
}

std::string Extensions::RemoveWhitespace(std::string_view text) {
    constexpr std::string_view spaces[] = {"\t",     "\n",     "\v",     "\f",     "\r",     " ",      "\u0085",
                                           "\u00a0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003", "\u2004",
                                           "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200a", "\u2028",
                                           "\u2029", "\u202f", "\u205f", "\u3000"};
    std::string result;
    while (!text.empty()) {
        size_t skipped = 0;
        // No entry is the beginning of another, so at most one matches. Other bytes are copied
        // singly, which cuts no UTF-8 character, since its later bytes cannot start an entry.
        for (std::string_view space : spaces)
            if (text.starts_with(space)) skipped = space.size();
        if (!skipped) result += text.front();
        text.remove_prefix(skipped ? skipped : 1);
    }
    return result;
}

std::array<int32_t, 3> VersionHelper::ParseVersion(std::string_view text) {
    std::array<int32_t, 3> version;
    const char* at = text.data();
    const char* const end = at + text.size();
    for (int32_t& number : version) {
        // The first number has no dot before it. Testing for the end first keeps the read inside
        // the text.
        if (&number != version.data() && (at == end || *at++ != '.'))
            throw std::invalid_argument("three numbers expected");
        const auto [to, error] = std::from_chars(at, end, number);
        if (error != std::errc() || (to != end && *to != '.')) throw std::invalid_argument("a version number expected");
        at = to;
    }
    return version;
}

}  // namespace Vornholt::Common
