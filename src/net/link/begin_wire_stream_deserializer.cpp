#include "net/link/begin_wire_stream_deserializer.h"

#include <algorithm>
#include <utility>

#include "net/wire/serializer.h"

namespace Vornholt::Net {

namespace {

constexpr size_t initialBufferSize = 1024;

}  // namespace

BeginWireStreamDeserializer::BeginWireStreamDeserializer(std::shared_ptr<ByteStream> stream,
                                                         const Serializer& inputProtocol,
                                                         ResultHandler onMessageDeserializationResult,
                                                         size_t frameLimit)
    : stream_(std::move(stream)),
      inputProtocol_(inputProtocol),
      onResult_(std::move(onMessageDeserializationResult)),
      frameLimit_(frameLimit),
      buffer_(initialBufferSize) {}

void BeginWireStreamDeserializer::BeginDeserialize() {
    {
        const std::lock_guard lock(mutex_);
        requested_ = true;
        if (std::exchange(busy_, true)) return;
    }
    Run();
}

void BeginWireStreamDeserializer::Run() {
    do {
        const std::lock_guard lock(mutex_);
        if (!std::exchange(requested_, false)) {
            busy_ = false;
            return;
        }
    } while (TakeFrame());
}

bool BeginWireStreamDeserializer::TakeFrame() {
    std::shared_ptr<const Message> message;
    try {
        const std::span received(buffer_.data() + begin_, end_ - begin_);
        const FrameHeader frame = ReadFrameHeader(received, frameLimit_);
        if (frame.PrefixSize == 0 || received.size() < frame.FrameSize) {
            ReadMore(frame.FrameSize);
            return false;
        }
        begin_ += frame.FrameSize;
        message = inputProtocol_.Decode(received.first(frame.FrameSize).subspan(frame.PrefixSize));
    } catch (...) {
        onResult_(nullptr, std::current_exception());
        return true;
    }
    onResult_(std::move(message), nullptr);
    return true;
}

void BeginWireStreamDeserializer::ReadMore(size_t frameSize) {
    // What is there moves to the front. The buffer grows with what arrives, not with what was announced.
    std::copy(buffer_.begin() + begin_, buffer_.begin() + end_, buffer_.begin());
    end_ -= std::exchange(begin_, 0);
    if (end_ == buffer_.size()) buffer_.resize(std::min(2 * buffer_.size(), frameSize));
    stream_->BeginRead(
        std::span(buffer_).subspan(end_),
        [self = shared_from_this()](size_t size, const Failure& failure) { self->OnRead(size, failure); });
}

void BeginWireStreamDeserializer::OnRead(size_t size, const Failure& failure) {
    if (failure) return onResult_(nullptr, failure);
    if (size == 0) return onResult_(nullptr, MakeFailure(FailureKind::IO, "read result with zero bytes"));
    bytesReceived_ += static_cast<int64_t>(size);
    end_ += size;
    {
        const std::lock_guard lock(mutex_);
        requested_ = true;
    }
    Run();
}

}  // namespace Vornholt::Net
