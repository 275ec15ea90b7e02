#pragma once

#include <atomic>
#include <mutex>

#include "net/link/frame.h"
#include "net/transport/byte_stream.h"
#include "net/wire/message.h"

namespace Vornholt::Net {

class Serializer;

/// Reads the frames of a stream. It has no end of its own: its owner closes the stream.
class BeginWireStreamDeserializer : public std::enable_shared_from_this<BeginWireStreamDeserializer> {
public:
    /// Either a message or a failure, on the thread that completed the read.
    using ResultHandler = std::function<void(std::shared_ptr<const Message> message, const Failure& failure)>;

    BeginWireStreamDeserializer(std::shared_ptr<ByteStream> stream, const Serializer& inputProtocol,
                                ResultHandler onMessageDeserializationResult, size_t frameLimit = MaxFrameSize);

    /// Asks for one more message. Within the result handler it only takes note: the next message follows once the
    /// handler has returned, so that a full buffer needs no recursion.
    void BeginDeserialize();

    int64_t BytesReceived() const { return bytesReceived_; }

private:
    void Run();
    /// Hands on the frame at the front of the buffer. False when it has to be read first.
    bool TakeFrame();
    void ReadMore(size_t frameSize);
    void OnRead(size_t size, const Failure& failure);

    const std::shared_ptr<ByteStream> stream_;
    const Serializer& inputProtocol_;
    const ResultHandler onResult_;
    const size_t frameLimit_;
    std::atomic<int64_t> bytesReceived_ = 0;

    // Belongs to the thread that runs, or to the read on its way.
    Bytes buffer_;
    size_t begin_ = 0, end_ = 0;  // what has been received and not yet handed on

    std::mutex mutex_;
    bool busy_ = false;  // running or reading
    bool requested_ = false;
};

}  // namespace Vornholt::Net
