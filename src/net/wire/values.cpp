/*
 * Writes and reads times, ids and float components as the fields of small messages; the length
 * around them is the caller's business. Writers return the new end and cannot grow the buffer, so
 * the caller must have made room beforehand, at most 18 bytes, for a Guid. Readers walk their
 * bytes with ForEachField, which skips what they do not know. TimeSpan and DateTime share one
 * form, a signed number and the scale of its unit, while DateTimeOffset sends plain ticks.
 */
#include "net/wire/values.h"

#include "net/wire/codec.h"

namespace Vornholt::Net {

using Engine::DateTime;

namespace {

/// The units of a time span, by their scale on the wire; the extreme values have a scale of their own.
constexpr int64_t unitTicks[] = {864'000'000'000, 36'000'000'000, 600'000'000, 10'000'000, 10'000, 1};
constexpr uint32_t extremeScale = 15;

struct ScaledSpan {
    int64_t Value = 0;
    uint32_t Scale = 0;
};

/// The largest unit that divides the span exactly.
ScaledSpan ScaleOf(int64_t ticks) {
    // Ends at the latest at the unit of one tick. 90 minutes are 54'000'000'000 ticks, which
    // neither days nor hours divide, so the result is 90 at scale 2. Zero gives 0 at scale 0, and
    // WriteSpan then writes nothing.
    uint32_t scale = 0;
    while (ticks % unitTicks[scale] != 0) ++scale;
    return {ticks / unitTicks[scale], scale};
}

uint8_t* WriteSpan(ScaledSpan span, uint8_t* to) {
    if (span.Value) {
        *to++ = 1 << 3 | Varint;
        // Zigzag keeps small negative numbers short: 90 becomes 180 and -90 becomes 179. The shift
        // is done unsigned, so no value can overflow.
        to = PutVarint(static_cast<uint64_t>(span.Value) << 1 ^ static_cast<uint64_t>(span.Value >> 63), to);
    }
    if (span.Scale) {
        *to++ = 2 << 3 | Varint;
        *to++ = static_cast<uint8_t>(span.Scale);
    }
    return to;
}

/// Calls `take(header, from)` for each field; it returns the new position, or null for a field it does not know.
template <class Take>
void ForEachField(const uint8_t* from, const uint8_t* end, int depth, Take&& take) {
    uint32_t header;
    while (from = TakeHeader(header, from, end), header) {
        const uint8_t* next = take(header, from);
        from = next ? next : SkipField(header, from, end, depth);
    }
}

/// The ticks of a span, or the given values for the extreme scale.
int64_t ReadSpan(const uint8_t* from, const uint8_t* end, int depth, int64_t smallest, int64_t largest) {
    // A field that is left out counts as 0, so a number without a scale means days.
    uint64_t value = 0, scale = 0;
    ForEachField(from, end, depth, [&](uint32_t header, const uint8_t* at) -> const uint8_t* {
        if (header == (1 << 3 | Varint)) return TakeVarint(value, at, end);
        if (header == (2 << 3 | Varint)) return TakeVarint(scale, at, end);
        return nullptr;
    });
    // Undoes the zigzag: 179 is 89 with all bits flipped, which is -90.
    const auto number = static_cast<int64_t>(value >> 1 ^ (~(value & 1) + 1));
    if (scale == extremeScale && number == 1) return largest;
    if (scale == extremeScale && number == -1) return smallest;
    int64_t ticks;
    // The scale is tested first, as it indexes the table. Scale 15 with a number other than 1 or
    // -1 fails here too.
    if (scale >= std::size(unitTicks) || __builtin_mul_overflow(number, unitTicks[scale], &ticks))
        FailWire("a time span is out of range");
    return ticks;
}

}  // namespace

uint8_t* WriteValue(const TimeSpan& span, uint8_t* to) {
    // The extremes go first, because ScaleOf would send them as plain counts of single ticks.
    if (span.Ticks == INT64_MAX) return WriteSpan({1, extremeScale}, to);
    if (span.Ticks == INT64_MIN) return WriteSpan({-1, extremeScale}, to);
    return WriteSpan(ScaleOf(span.Ticks), to);
}

void ReadValue(TimeSpan& span, const uint8_t* from, const uint8_t* end, int depth) {
    span.Ticks = ReadSpan(from, end, depth, INT64_MIN, INT64_MAX);
}

uint8_t* WriteValue(const DateTime& date, uint8_t* to) {
    if (date == DateTime::Max) return WriteSpan({1, extremeScale}, to);
    if (date == DateTime::Min) return WriteSpan({-1, extremeScale}, to);
    // Dates travel as their distance from the epoch, negative before it; the epoch itself takes no
    // bytes.
    return WriteSpan(ScaleOf(date.Ticks - DateTime::UnixEpoch.Ticks), to);
}

void ReadValue(DateTime& date, const uint8_t* from, const uint8_t* end, int depth) {
    constexpr int64_t epoch = DateTime::UnixEpoch.Ticks, largest = DateTime::Max.Ticks - epoch;
    const int64_t distance = ReadSpan(from, end, depth, -epoch, largest);
    // Tested before the sum, which therefore cannot overflow and stays between 0 and the ticks of
    // Max.
    if (distance < -epoch || distance > largest) FailWire("a date is out of range");
    date.Ticks = epoch + distance;
}

uint8_t* WriteValue(const DateTimeOffset& date, uint8_t* to) {
    if (!date.Utc.Ticks) return to;
    *to++ = 1 << 3 | Varint;
    return PutVarint(static_cast<uint64_t>(date.Utc.Ticks), to);
}

void ReadValue(DateTimeOffset& date, const uint8_t* from, const uint8_t* end, int depth) {
    ForEachField(from, end, depth, [&](uint32_t header, const uint8_t* at) -> const uint8_t* {
        if (header != (1 << 3 | Varint)) return nullptr;
        uint64_t ticks;
        at = TakeVarint(ticks, at, end);
        // Compared unsigned, so that a number too large for int64_t is refused before the cast
        // could make it negative.
        if (ticks > static_cast<uint64_t>(DateTime::Max.Ticks)) FailWire("a date is out of range");
        date.Utc.Ticks = static_cast<int64_t>(ticks);
        return at;
    });
}

uint8_t* WriteValue(const Guid& guid, uint8_t* to) {
    if (guid == Guid{}) return to;
    *to++ = 1 << 3 | Fixed64;
    std::memcpy(to, &guid.Bytes[0], 8);
    to += 8;
    *to++ = 2 << 3 | Fixed64;
    std::memcpy(to, &guid.Bytes[8], 8);
    return to + 8;
}

void ReadValue(Guid& guid, const uint8_t* from, const uint8_t* end, int depth) {
    // Cleared first, so that a half that does not travel reads as zeros.
    guid = {};
    ForEachField(from, end, depth, [&](uint32_t header, const uint8_t* at) -> const uint8_t* {
        if (header != (1 << 3 | Fixed64) && header != (2 << 3 | Fixed64)) return nullptr;
        if (end - at < 8) FailWire("a field is cut off");
        std::memcpy(&guid.Bytes[header == (1 << 3 | Fixed64) ? 0 : 8], at, 8);
        return at + 8;
    });
}

void ReadFloats(std::span<float> values, const uint8_t* from, const uint8_t* end, int depth) {
    ForEachField(from, end, depth, [&](uint32_t header, const uint8_t* at) -> const uint8_t* {
        // Field n fills values[n - 1]. Numbers beyond the span are skipped, and components that do
        // not travel keep what the caller put there.
        if ((header & 7) != Fixed32 || header >> 3 > values.size()) return nullptr;
        if (end - at < 4) FailWire("a field is cut off");
        std::memcpy(&values[(header >> 3) - 1], at, 4);
        return at + 4;
    });
}

std::string Guid::ToString() const {
    // Where the bytes of the text stand; -1 for the hyphens.
    constexpr int order[] = {3, 2, 1, 0, -1, 5, 4, -1, 7, 6, -1, 8, 9, -1, 10, 11, 12, 13, 14, 15};
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (int at : order) {
        if (at < 0) {
            text += '-';
        } else {
            // The first three groups are stored with their lowest byte first. Bytes 00 to 0f in
            // order give 03020100-0504-0706-0809-0a0b0c0d0e0f.
            text += digits[Bytes[at] >> 4];
            text += digits[Bytes[at] & 15];
        }
    }
    return text;
}

}  // namespace Vornholt::Net
