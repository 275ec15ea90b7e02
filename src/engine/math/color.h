#pragma once

namespace Engine {

/// Red, green, blue and alpha, each 0 to 1.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    constexpr bool operator==(const Color&) const = default;
    /// Hue, saturation and value, each 0 to 1.
    static Color FromHsv(float h, float s, float v);
    void ToHsv(float& h, float& s, float& v) const;
};

Color Lerp(const Color& a, const Color& b, float factor);

}  // namespace Engine
