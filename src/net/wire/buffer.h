#pragma once

#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>

// Protocol Buffers at the level of bytes. The functions hand the position from one to the next, so that it stays in a
// register; a position kept in an object would be stored and loaded again around every byte.
namespace Vornholt::Net {

/// What is wrong with a message, read or written. It fails the whole root.
struct WireError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

[[noreturn]] void FailWire(const char* reason);
[[noreturn]] void FailEnum(const std::type_info& type, int64_t value);
[[noreturn]] void FailSubtype(const std::type_info& type);

enum WireType : uint32_t { Varint = 0, Fixed64 = 1, LengthDelimited = 2, StartGroup = 3, EndGroup = 4, Fixed32 = 5 };

/// Open sub-messages that a root may hold inside each other.
inline constexpr int MaxDepth = 100;

/// The output buffer; it grows and is used again.
class WireWriter {
public:
    uint8_t* Begin() { return data_.get(); }
    /// At least `size` bytes at `to`, which moves when the buffer grows.
    uint8_t* Room(uint8_t* to, size_t size) {
        if (static_cast<size_t>(end_ - to) >= size) [[likely]]
            return to;
        return Grow(to, size);
    }

private:
    [[gnu::noinline]] uint8_t* Grow(uint8_t* to, size_t size);

    std::unique_ptr<uint8_t[]> data_;
    uint8_t* end_ = nullptr;
};

[[gnu::always_inline]] inline uint8_t* PutVarint(uint64_t value, uint8_t* to) {
    while (value >= 0x80) {
        *to++ = static_cast<uint8_t>(value | 0x80);
        value >>= 7;
    }
    *to++ = static_cast<uint8_t>(value);
    return to;
}

/// Makes the length in front of the last `size` bytes longer than the one byte it has.
uint8_t* LengthenSize(uint8_t* to, size_t size, WireWriter& writer);

/// Writes a length and what `content` appends. Nearly every length takes one byte; longer content moves up once.
template <class Content>
[[gnu::always_inline]] inline uint8_t* PutSized(uint8_t* to, WireWriter& writer, Content&& content) {
    to = writer.Room(to, 1);
    const size_t start = to + 1 - writer.Begin();
    to = content(to + 1);
    const size_t size = to - writer.Begin() - start;
    if (size < 0x80) [[likely]] {
        writer.Begin()[start - 1] = static_cast<uint8_t>(size);
        return to;
    }
    return LengthenSize(to, size, writer);
}

uint8_t* PutBytes(const void* data, size_t size, uint8_t* to, WireWriter& writer);
/// Bytes that are no UTF-8, such as a character that was cut, travel as U+FFFD: the reader would refuse them.
uint8_t* PutText(const std::string& text, uint8_t* to, WireWriter& writer);

const uint8_t* TakeLongVarint(uint64_t& value, const uint8_t* from, const uint8_t* end);

[[gnu::always_inline]] inline const uint8_t* TakeVarint(uint64_t& value, const uint8_t* from, const uint8_t* end) {
    if (from < end && *from < 0x80) [[likely]] {
        value = *from;
        return from + 1;
    }
    return TakeLongVarint(value, from, end);
}

/// Takes a length and gives the end of what it spans, which lies within `end`.
[[gnu::always_inline]] inline const uint8_t* TakeSize(const uint8_t*& from, const uint8_t* end) {
    uint64_t size;
    from = TakeVarint(size, from, end);
    if (size > static_cast<uint64_t>(end - from)) [[unlikely]]
        FailWire("a length runs past the enclosing message");
    return from + size;
}

const uint8_t* TakeLongHeader(uint32_t& header, const uint8_t* from, const uint8_t* end);

/// The next field header, or 0 at the end.
[[gnu::always_inline]] inline const uint8_t* TakeHeader(uint32_t& header, const uint8_t* from, const uint8_t* end) {
    if (from == end) {
        header = 0;
        return from;
    }
    if (*from < 8 || *from >= 0x80) return TakeLongHeader(header, from, end);
    header = *from;
    return from + 1;
}

/// Skips the value that follows `header`.
const uint8_t* SkipField(uint32_t header, const uint8_t* from, const uint8_t* end, int depth);

/// How many fields with this header follow each other, from the value of the first one on.
size_t CountRun(uint32_t header, const uint8_t* from, const uint8_t* end, int depth);

/// Texts travel as UTF-8; anything else would fail later, in a log, a JSON file or a font.
const uint8_t* TakeText(std::string& text, const uint8_t* from, const uint8_t* end);

/// While it lives, bounds the memory that lists read on this thread may take. Two bytes on the wire make an element of
/// hundreds, so a small frame could otherwise fill the heap.
class DecodeBudget {
public:
    explicit DecodeBudget(size_t frameSize);
    ~DecodeBudget();
    DecodeBudget(const DecodeBudget&) = delete;

    static void Spend(size_t bytes);
};

inline int OpenMessage(int depth) {
    if (depth >= MaxDepth) [[unlikely]]
        FailWire("messages are nested too deeply");
    return depth + 1;
}

}  // namespace Vornholt::Net
