#pragma once

#include <string>

namespace Vornholt::Net {

/// What the text form of an address tells of it. A name is none.
enum class AddressKind { None, Any, Loopback, Ordinary };

AddressKind KindOfAddress(const std::string& text);

}  // namespace Vornholt::Net
