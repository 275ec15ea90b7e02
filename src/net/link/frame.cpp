/*
 * Decodes the varint length in front of a frame and adds the prefix to it, refusing lengths beyond
 * the limit before a body is looked at.
 */
#include "net/link/frame.h"

#include "net/transport/failure.h"

namespace Vornholt::Net {

FrameHeader ReadFrameHeader(std::span<const uint8_t> data, size_t frameLimit) {
    uint64_t length = 0;
    for (size_t i = 0; i < data.size(); ++i) {
        // Seven bits per byte, lowest first: AC 02 gives 44 + 256 = 300, hence sizes 2 and 302.
        length |= static_cast<uint64_t>(data[i] & 0x7f) << 7 * i;
        if (i == 4 && (data[i] & 0x80 || length > INT32_MAX)) {
            throw NetworkException(FailureKind::Other, "a frame's length has more than 31 bits");
        }
        if (data[i] & 0x80) continue;
        const FrameHeader header{i + 1, i + 1 + static_cast<size_t>(length)};
        if (header.FrameSize > frameLimit) {
            throw NetworkException(FailureKind::InvalidOperation, "max buffer size reached!");
        }
        return header;
    }
    return {};
}

}  // namespace Vornholt::Net
