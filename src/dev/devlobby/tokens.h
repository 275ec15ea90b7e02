#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "net/wire/values.h"

namespace Vornholt::Dev {

/// 128 bits that nobody can guess, as hexadecimal digits.
std::string NewToken();
Net::Guid NewGuid();
/// SHA-256: what is stored in the place of a token.
std::string HashOf(std::string_view token);

std::string ToHex(std::span<const uint8_t> bytes);
/// Throws for anything but pairs of hexadecimal digits.
std::vector<uint8_t> FromHex(std::string_view text);

/// A stranger's text as one line of the log: cut short, with control characters escaped.
std::string Printable(std::string_view text);

}  // namespace Vornholt::Dev
