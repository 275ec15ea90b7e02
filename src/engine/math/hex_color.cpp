#include "engine/math/hex_color.h"

#include <charconv>
#include <cstdint>

namespace Engine {

std::optional<Color> ParseHexColor(std::string_view text) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if (text.size() == 7) bits = bits << 8 | 0xff;
    const auto channel = [&](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
    return Color{channel(24), channel(16), channel(8), channel(0)};
}

}  // namespace Engine
