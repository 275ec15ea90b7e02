#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "net/transport/failure.h"

namespace Vornholt::Net {

using Bytes = std::vector<uint8_t>;
/// Bytes on their way to one or many receivers; nobody changes them any more.
using SharedBytes = std::shared_ptr<const Bytes>;

/// A peer that stops reading loses its connection with an I/O failure once more than this waits to be sent to it.
inline std::atomic<size_t> MaxUnsentBytes = 8 * 1024 * 1024;

/// What frames are read from and written to. Any thread may call it.
class ByteStream {
public:
    /// The failure is null on success.
    using Completion = std::function<void(const Failure& failure)>;
    /// Zero bytes without a failure: the other side ended the stream.
    using ReadCompletion = std::function<void(size_t size, const Failure& failure)>;

    virtual ~ByteStream() = default;

    /// One read at a time; the buffer must live until it completes.
    virtual void BeginRead(std::span<uint8_t> buffer, ReadCompletion done) = 0;
    /// Writes go out whole and in the order begun, also while earlier ones are pending.
    virtual void BeginWrite(SharedBytes bytes, Completion done) = 0;
    /// What is pending completes with a failure of kind closed.
    virtual void Close() = 0;
};

}  // namespace Vornholt::Net
