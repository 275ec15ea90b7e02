/*
 * Writes and reads the byte-level parts of Protocol Buffers that the inline functions of the
 * header leave over: buffer growth, long varints and headers, skipped fields and texts. Writers
 * take a position and return the one after what they appended; readers do the same and throw a
 * WireError on malformed input. Texts are tested for ASCII first and checked as UTF-8 only if that
 * fails. A budget per thread limits what decoded lists may reserve.
 */
#include "net/wire/buffer.h"

#include <algorithm>

#include "net/wire/message.h"

namespace Vornholt::Net {

void FailWire(const char* reason) { throw WireError(reason); }

void FailEnum(const std::type_info& type, int64_t value) {
    throw WireError(std::to_string(value) + " is no member of " + ShortName(&type));
}

void FailSubtype(const std::type_info& type) { throw WireError("unexpected subtype: " + FullName(&type)); }

// Moves the content to a new block, so older pointers into the buffer are dead and callers go on
// from the result. Capacity at least doubles: with 250 of 256 bytes used and 20 wanted, it becomes
// 512.
uint8_t* WireWriter::Grow(uint8_t* to, size_t size) {
    const size_t used = to - data_.get();
    const size_t capacity = std::max<size_t>({256, 2 * static_cast<size_t>(end_ - data_.get()), used + size});
    std::unique_ptr<uint8_t[]> grown(new uint8_t[capacity]);
    if (used) std::memcpy(grown.get(), data_.get(), used);
    data_ = std::move(grown);
    end_ = data_.get() + capacity;
    return data_.get() + used;
}

// For 300 bytes the length is AC 02, one byte more than was reserved, so the content moves up by
// one. Room comes first because it may move the buffer, and memmove is needed because the ranges
// overlap.
uint8_t* LengthenSize(uint8_t* to, size_t size, WireWriter& writer) {
    uint8_t length[10];
    const size_t more = PutVarint(size, length) - length - 1;
    to = writer.Room(to, more);
    uint8_t* content = to - size;
    std::memmove(content + more, content, size);
    std::memcpy(content - 1, length, more + 1);
    return to + more;
}

uint8_t* PutBytes(const void* data, size_t size, uint8_t* to, WireWriter& writer) {
    // Ten bytes are the longest varint, so length and data fit without a second check.
    to = PutVarint(size, writer.Room(to, size + 10));
    if (size) std::memcpy(to, data, size);
    return to + size;
}

const uint8_t* TakeLongVarint(uint64_t& value, const uint8_t* from, const uint8_t* end) {
    value = 0;
    for (int shift = 0; shift < 70; shift += 7) {
        if (from == end) FailWire("a field is cut off");
        const uint64_t byte = *from++;
        // Seven bits per byte, lowest first: AC 02 gives 0x2C + (2 << 7) = 300.
        value |= (byte & 0x7f) << shift;
        if (byte < 0x80) return from;
    }
    FailWire("a number takes more than ten bytes");
}

const uint8_t* TakeLongHeader(uint32_t& header, const uint8_t* from, const uint8_t* end) {
    uint64_t value;
    from = TakeVarint(value, from, end);
    // Below 8 the field number would be 0. Refusing it also keeps header 0 free to mean the end of
    // the input.
    if (value < 8 || value > UINT32_MAX) FailWire("a field number is out of range");
    header = static_cast<uint32_t>(value);
    return from;
}

// Groups recurse and count towards the nesting limit, so hostile depth cannot exhaust the stack.
// An end marker outside a group falls to the default case and fails.
const uint8_t* SkipField(uint32_t header, const uint8_t* from, const uint8_t* end, int depth) {
    const auto skip = [&](size_t size) {
        if (size > static_cast<size_t>(end - from)) FailWire("a field is cut off");
        return from + size;
    };
    uint64_t ignored;
    switch (header & 7) {
        case Varint:
            return TakeVarint(ignored, from, end);
        case Fixed64:
            return skip(8);
        case LengthDelimited:
            return TakeSize(from, end);
        case Fixed32:
            return skip(4);
        case StartGroup:
            depth = OpenMessage(depth);
            for (uint32_t inner;;) {
                from = TakeHeader(inner, from, end);
                if (inner == 0) FailWire("a group has no end");
                if ((inner & 7) == EndGroup) {
                    if (inner >> 3 != header >> 3) FailWire("a group ends with another number");
                    return from;
                }
                from = SkipField(inner, from, end, depth);
            }
        default:
            FailWire("a field has an unknown or misplaced wire type");
    }
}

// Looks ahead without consuming anything, so a list can reserve once for the whole run. Three
// equal headers and then another give 3; a malformed field in the run already fails here.
size_t CountRun(uint32_t header, const uint8_t* from, const uint8_t* end, int depth) {
    size_t count = 0;
    for (uint32_t next = header; next == header; from = TakeHeader(next, from, end)) {
        from = SkipField(header, from, end, depth);
        ++count;
    }
    return count;
}

namespace {

/// The length of the UTF-8 sequence at `from`, 0 for none. Overlong forms, surrogates and what lies beyond U+10FFFF
/// are none.
size_t SequenceSize(const uint8_t* from, const uint8_t* end) {
    // Needs at least one byte. 0x80 to 0xBF only continue a sequence, and 0xC0 and 0xC1 could only
    // begin overlong forms.
    const uint8_t first = *from;
    const size_t size = first < 0x80   ? 1
                        : first < 0xc2 ? 0
                        : first < 0xe0 ? 2
                        : first < 0xf0 ? 3
                        : first < 0xf5 ? 4
                                       : 0;
    // Must precede the loop, which would otherwise read past the end.
    if (size > static_cast<size_t>(end - from)) return 0;
    for (size_t i = 1; i < size; ++i)
        if ((from[i] & 0xc0) != 0x80) return 0;
    if ((first == 0xe0 && from[1] < 0xa0) || (first == 0xed && from[1] >= 0xa0) || (first == 0xf0 && from[1] < 0x90) ||
        (first == 0xf4 && from[1] >= 0x90))
        return 0;
    return size;
}

// Gathers all bytes by OR and tests their top bits once. The last word may overlap the one before:
// 13 bytes are read as 0 to 7 and 5 to 12.
[[gnu::always_inline]] inline bool IsAscii(const uint8_t* at, const uint8_t* end) {
    uint64_t all = 0;
    const auto add = [&]<class Word>(const uint8_t* from, Word word) {
        std::memcpy(&word, from, sizeof word), all |= word;
    };
    if (end - at >= 8) {
        for (; end - at > 8; at += 8) add(at, uint64_t{});
        add(end - 8, uint64_t{});
    } else if (end - at >= 4) {
        add(at, uint32_t{});
        add(end - 4, uint32_t{});
    } else {
        while (at != end) all |= *at++;
    }
    return !(all & 0x8080808080808080);
}

/// Where the first sequence that is no UTF-8 begins, or the end.
const uint8_t* EndOfValidText(const uint8_t* at, const uint8_t* end) {
    while (at != end) {
        const size_t size = SequenceSize(at, end);
        if (size == 0) break;
        at += size;
    }
    return at;
}

// Each bad byte becomes one U+FFFD and checking resumes right after it, so a three-byte character
// cut to two bytes yields two.
[[gnu::noinline]] uint8_t* PutMended(const uint8_t* at, const uint8_t* end, uint8_t* to, WireWriter& writer) {
    std::string mended;
    for (const uint8_t* bad; (bad = EndOfValidText(at, end)) != end; at = bad + 1)
        mended.append(at, bad).append("\uFFFD");
    mended.append(at, end);
    return PutBytes(mended.data(), mended.size(), to, writer);
}

constexpr size_t unlimited = SIZE_MAX;
thread_local size_t budgetLeft = unlimited;

}  // namespace

// Assigns only after the check, so a refused text leaves the old value; a repeated field replaces
// it.
const uint8_t* TakeText(std::string& text, const uint8_t* from, const uint8_t* end) {
    const uint8_t* to = TakeSize(from, end);
    if (!IsAscii(from, to) && EndOfValidText(from, to) != to) FailWire("a text is not UTF-8");
    text = std::string(reinterpret_cast<const char*>(from), to - from);
    return to;
}

uint8_t* PutText(const std::string& text, uint8_t* to, WireWriter& writer) {
    const auto* at = reinterpret_cast<const uint8_t*>(text.data());
    if (!IsAscii(at, at + text.size())) [[unlikely]]
        return PutMended(at, at + text.size(), to, writer);
    return PutBytes(at, text.size(), to, writer);
}

// A frame of 1000 bytes may spend 1048576 + 16000 bytes. Keep one budget at a time per thread,
// since the destructor lifts the limit altogether.
DecodeBudget::DecodeBudget(size_t frameSize) { budgetLeft = (1 << 20) + 16 * frameSize; }

DecodeBudget::~DecodeBudget() { budgetLeft = unlimited; }

void DecodeBudget::Spend(size_t bytes) {
    // Compared before subtracting, as the unsigned remainder would wrap around.
    if (bytes > budgetLeft) FailWire("the lists of a message take far more memory than its size can justify");
    budgetLeft -= bytes;
}

}  // namespace Vornholt::Net
