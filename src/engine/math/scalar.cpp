#include "engine/math/scalar.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Engine {

namespace {
template <class T>
T Saturate(float value) {
    // 2 to the number of value bits is exact as a float, the largest T itself is not.
    constexpr float end = static_cast<float>(std::numeric_limits<T>::max() / 2 + 1) * 2;
    if (value >= end) return std::numeric_limits<T>::max();
    if (value > static_cast<float>(std::numeric_limits<T>::min())) return static_cast<T>(value);
    return value == value ? std::numeric_limits<T>::min() : 0;
}
}  // namespace

float Lerp(float a, float b, float factor) { return a + (b - a) * std::clamp(factor, 0.f, 1.f); }

float SmoothStep(float a, float b, float factor) {
    const float t = std::clamp(factor, 0.f, 1.f);
    return a + (b - a) * t * t * (3.f - 2.f * t);
}

// In double precision, whose last bits are lost when the result is rounded.
float ArcCosine(float cosine) { return static_cast<float>(std::acos(double{cosine})); }

float ArcTangent(float y, float x) { return static_cast<float>(std::atan2(double{y}, double{x})); }

int32_t ToInt(float value) { return Saturate<int32_t>(value); }

uint32_t ToUnsigned(float value) { return Saturate<uint32_t>(value); }

int32_t RoundToInt(float value) { return ToInt(std::nearbyint(value)); }

}  // namespace Engine
