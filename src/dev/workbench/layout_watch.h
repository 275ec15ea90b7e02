#pragma once

#include <cstdint>

namespace Vornholt::Dev {

/// Shows the changed layouts of the open screens and pop-ups, which stay as they are otherwise. An example begins anew.
void ReloadLayouts();

/// Notices that a file of a layout was written.
class LayoutWatch {
public:
    LayoutWatch();
    bool HasChanged();

private:
    /// Another one whenever a file is written, replaced or removed.
    static uint64_t SumOfTimes();
    uint64_t known_;
};

}  // namespace Vornholt::Dev
