#pragma once

#include <cstdint>
#include <vector>

namespace Engine {

/// Makes heard what `AudibleWorld` tells of. Without a sound device there is silence and nothing else changes.
class Sound {
public:
    static void Open();
    static void Close();

    /// The next seconds of the mix, left and right in turn, at `Rate`. From the first call on the device is silent, and
    /// the mix moves on only here: tests hear exactly what belongs to their frames.
    static std::vector<int16_t> Capture(double seconds);
    static constexpr int Rate = 44100;
};

}  // namespace Engine
