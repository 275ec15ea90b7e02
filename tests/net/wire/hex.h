/*
 * Turns bytes into spaced hexadecimal text and back, so that tests can compare and print them.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace Vornholt::Net {

/// "08 96 01"
inline std::string ToHex(std::span<const uint8_t> bytes) {
    std::string text;
    for (uint8_t byte : bytes) {
        constexpr char digits[] = "0123456789ABCDEF";
        if (!text.empty()) text += ' ';
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

inline std::vector<uint8_t> FromHex(const std::string& text) {
    std::vector<uint8_t> bytes;
    // Each byte takes three characters with its space: "08 96 01" is read at 0, 3 and 6. A lone
    // last digit is ignored.
    for (size_t at = 0; at + 1 < text.size(); at += 3)
        bytes.push_back(static_cast<uint8_t>(std::stoi(text.substr(at, 2), nullptr, 16)));
    return bytes;
}

}  // namespace Vornholt::Net
