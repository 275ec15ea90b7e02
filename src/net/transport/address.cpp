#include "net/transport/address.h"

#include <asio/ip/address.hpp>

namespace Vornholt::Net {

AddressKind KindOfAddress(const std::string& text) {
    asio::error_code error;
    const auto address = asio::ip::make_address(text, error);
    if (error) return AddressKind::None;
    return address.is_unspecified() ? AddressKind::Any
           : address.is_loopback()  ? AddressKind::Loopback
                                    : AddressKind::Ordinary;
}

}  // namespace Vornholt::Net
