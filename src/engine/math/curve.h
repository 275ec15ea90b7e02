#pragma once

#include <vector>

#include "engine/math/color.h"

namespace Engine {

/// Cubic Hermite between its keys, the end values outside of them, 0 when empty.
struct Curve {
    struct Key {
        float Time = 0, Value = 0, InTangent = 0, OutTangent = 0;
    };
    std::vector<Key> Keys;  // ascending in time

    float Evaluate(float time) const;
    bool Empty() const { return Keys.empty(); }
};

/// Colour and alpha over time, each with keys of their own, linear between them.
struct Gradient {
    struct ColorKey {
        float Time = 0;
        Color Value;
    };
    struct AlphaKey {
        float Time = 0, Value = 1;
    };
    std::vector<ColorKey> Colors;
    std::vector<AlphaKey> Alphas;

    Color Evaluate(float time) const;
};

}  // namespace Engine
