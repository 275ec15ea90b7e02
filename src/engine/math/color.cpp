#include "engine/math/color.h"

#include <algorithm>
#include <cmath>

namespace Engine {

Color Color::FromHsv(float h, float s, float v) {
    const float sector = (h - std::floor(h)) * 6.f;
    // Each channel is a trapezium over the hue, shifted by a third of the circle.
    const auto channel = [=](float shift) {
        const float at = std::fmod(sector + shift, 6.f);
        return v - v * s * std::clamp(std::min(at, 4.f - at), 0.f, 1.f);
    };
    return {channel(5), channel(3), channel(1), 1};
}

void Color::ToHsv(float& h, float& s, float& v) const {
    v = std::max({R, G, B});
    const float range = v - std::min({R, G, B});
    s = v > 0 ? range / v : 0;
    if (range <= 0)
        h = 0;
    else if (v == R)
        h = (G - B) / range / 6.f;
    else if (v == G)
        h = (2.f + (B - R) / range) / 6.f;
    else
        h = (4.f + (R - G) / range) / 6.f;
    if (h < 0) h += 1;
}

Color Lerp(const Color& a, const Color& b, float factor) {
    const float t = std::clamp(factor, 0.f, 1.f);
    return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t};
}

}  // namespace Engine
