/*
 * Makes random tokens and their hashes, converts between bytes and hexadecimal digits, and
 * prepares foreign text for the log. Tokens, hashes and escapes all get their digits from `ToHex`.
 */
#include "dev/devlobby/tokens.h"

#include <openssl/rand.h>
#include <openssl/sha.h>

#include <charconv>
#include <stdexcept>

namespace Vornholt::Dev {

Net::Guid NewGuid() {
    Net::Guid guid;
    // `RAND_bytes` returns 1 only on success. Throwing on anything else keeps a predictable or
    // half-filled value from becoming a token.
    if (RAND_bytes(guid.Bytes.data(), int(guid.Bytes.size())) != 1) throw std::runtime_error("no random numbers");
    return guid;
}

std::string NewToken() { return ToHex(NewGuid().Bytes); }

std::string HashOf(std::string_view token) {
    std::array<uint8_t, SHA256_DIGEST_LENGTH> hash;
    SHA256(reinterpret_cast<const uint8_t*>(token.data()), token.size(), hash.data());
    return ToHex(hash);
}

std::string ToHex(std::span<const uint8_t> bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    for (const uint8_t byte : bytes) text += {digits[byte >> 4], digits[byte & 15]};
    return text;
}

std::vector<uint8_t> FromHex(std::string_view text) {
    std::vector<uint8_t> bytes;
    for (; !text.empty(); text.remove_prefix(2)) {
        // Both characters must be consumed: for "4g" the parser stops after the 4, which throws,
        // as does a single digit left at the end.
        if (text.size() < 2 ||
            std::from_chars(text.data(), text.data() + 2, bytes.emplace_back(), 16).ptr != text.data() + 2)
            throw std::invalid_argument("expected hexadecimal digits");
    }
    return bytes;
}

std::string Printable(std::string_view text) {
    constexpr size_t longest = 300;
    std::string line;
    // The cut counts bytes of the input. An escape takes four characters, so the line can grow to
    // 1200.
    for (const uint8_t character : text.substr(0, longest)) {
        if (character < ' ' || character == 0x7f) {
            line += "\\x" + ToHex({&character, 1});
        } else {
            line += char(character);
        }
    }
    return line;
}

}  // namespace Vornholt::Dev
