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
    /// When the newest of them was written.
    static int64_t LatestChange();
    int64_t known_;
};

}  // namespace Vornholt::Dev
