#pragma once

#include <cstdint>
#include <span>

namespace Vornholt::Net {

/// Length prefix included.
inline constexpr size_t MaxFrameSize = 10485760;

/// A frame is a varint length of one to five bytes and a root message of that many bytes.
struct FrameHeader {
    size_t PrefixSize = 0;  // 0: the prefix is not complete yet
    size_t FrameSize = 0;   // prefix included
};

/// Looks at the start of a frame. Throws for a prefix that is none and for a frame that is too long.
FrameHeader ReadFrameHeader(std::span<const uint8_t> data, size_t frameLimit = MaxFrameSize);

}  // namespace Vornholt::Net
