#pragma once

#include <asio/io_context.hpp>

namespace Vornholt::Net {

/// The threads on which sockets and timers complete. Each runs a context of its own, so that everything of one socket
/// happens on one thread, one thing after the other, and needs no lock. Includes Asio: for source files only.
class IoThreads {
public:
    /// The context for a new socket or timer.
    static asio::io_context& Next();
};

}  // namespace Vornholt::Net
