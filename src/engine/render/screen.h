#pragma once

namespace Engine {

/// The size of the window in pixels. The device sets it, and so may tests.
struct Screen {
    static inline int Width = 1280, Height = 720;
    static inline float DotsPerInch = 0;  // 0: unknown
};

}  // namespace Engine
