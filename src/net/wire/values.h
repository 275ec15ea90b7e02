#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <string>

#include "engine/core/time.h"

// Values that travel in a record of their own, beside `Engine::DateTime`.
namespace Vornholt::Net {

/// Steps of 100 ns.
struct TimeSpan {
    int64_t Ticks = 0;

    auto operator<=>(const TimeSpan&) const = default;
};

/// A moment of UTC. The other side may hold it with an offset, which never travels.
struct DateTimeOffset {
    Engine::DateTime Utc;

    auto operator<=>(const DateTimeOffset&) const = default;
};

struct Guid {
    /// The first group and the two after it are little-endian.
    std::array<uint8_t, 16> Bytes{};

    auto operator<=>(const Guid&) const = default;
    /// "00112233-4455-6677-8899-aabbccddeeff"
    std::string ToString() const;
};

}  // namespace Vornholt::Net
