#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// Tells files apart by their content: the first half of SHA-256. `sha256sum FILE | cut -c1-32` gives the same text.
struct Digest {
    std::array<uint8_t, 16> Bytes{};

    auto operator<=>(const Digest&) const = default;

    static Digest Of(std::string_view content);
    /// 32 hexadecimal digits, of either case; none for anything else.
    static std::optional<Digest> Parse(std::string_view text);
    std::string ToString() const;
};

}  // namespace Engine
