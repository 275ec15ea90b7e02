#pragma once

#include <cstdint>
#include <string>

namespace Vornholt::Net {

/// An address in its text form, and a port.
struct EndPoint {
    std::string Address;
    int32_t Port = 0;

    auto operator<=>(const EndPoint&) const = default;

    std::string ToString() const { return Address + ":" + std::to_string(Port); }
};

}  // namespace Vornholt::Net
