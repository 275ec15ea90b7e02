#include "engine/bundles/digest.h"

#include <openssl/sha.h>

#include <algorithm>
#include <charconv>

namespace Engine {

Digest Digest::Of(std::string_view content) {
    std::array<uint8_t, SHA256_DIGEST_LENGTH> whole;
    SHA256(reinterpret_cast<const uint8_t*>(content.data()), content.size(), whole.data());
    Digest digest;
    std::copy_n(whole.begin(), digest.Bytes.size(), digest.Bytes.begin());
    return digest;
}

std::optional<Digest> Digest::Parse(std::string_view text) {
    Digest digest;
    if (text.size() != 2 * digest.Bytes.size()) return {};
    for (uint8_t& byte : digest.Bytes) {
        const auto [end, error] = std::from_chars(text.data(), text.data() + 2, byte, 16);
        if (error != std::errc() || end != text.data() + 2) return {};
        text.remove_prefix(2);
    }
    return digest;
}

std::string Digest::ToString() const {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    for (const uint8_t byte : Bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

}  // namespace Engine
