#pragma once

#include <malloc.h>

#include <cstddef>

namespace Vornholt {

/// All that is allocated. Large blocks are counted apart, by a limit that the allocator moves as it runs.
inline size_t AllocatedBytes() {
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

}  // namespace Vornholt
