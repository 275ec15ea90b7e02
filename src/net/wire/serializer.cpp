/*
 * Carries messages to and from roots through two indexes over the same rows: by tag for reading,
 * by exact type for writing. The constructor fills both, and afterwards they are only read. Encode
 * lets Write build the root in a buffer of its thread and then puts the length in front; Decode
 * hands the bytes to Read, which picks a row for each field. Roots inside other messages enter at
 * Write and Read directly.
 */
#include "net/wire/serializer.h"

#include <algorithm>
#include <bit>
#include <stdexcept>
#include <utility>

#include "net/wire/buffer.h"

namespace Vornholt::Net {

namespace {

/// A send thread keeps its buffer, but not one that a single huge message has blown up.
constexpr size_t keptCapacity = 1 << 16;

thread_local WireWriter scratch;

}  // namespace

Serializer::Serializer(MessageType base, std::shared_ptr<Message> (*bare)(), const std::vector<MessageRows>& rows)
    : base_(base), bare_(bare) {
    // Only the addresses of the rows are kept, so the arrays behind the lists must outlive the
    // serializer.
    for (const auto& slice : rows)
        for (const MessageRow& row : slice) rows_.push_back(&row);
    // Ascending order puts the greatest tag last, which sizes byTag_, and lets the lowest tag of a
    // class claim its type slot first.
    std::ranges::sort(rows_, {}, &MessageRow::Tag);

    byTag_.resize(rows_.back()->Tag + 1);
    // A power of two, so that SlotOf can wrap with a mask: 25 rows give 128 slots. Subtypes take
    // slots too, and a free one must remain, since the search for an unlisted type ends only
    // there.
    byType_.resize(std::bit_ceil(4 * rows_.size()));
    for (const MessageRow* row : rows_) {
        if (const MessageRow* other = std::exchange(byTag_[row->Tag], row)) {
            throw std::invalid_argument(FullName(other->Type) + " and " + FullName(row->Type) + " have the same tag, " +
                                        std::to_string(row->Tag));
        }
        std::vector<MessageType> types{row->Type};
        row->AddSubtypes(types);
        for (MessageType type : types) {
            TypeSlot& slot = const_cast<TypeSlot&>(SlotOf(type));
            // A class under two tags keeps the lower one.
            if (!slot.first) slot = {type, row};
        }
    }
}

const Serializer::TypeSlot& Serializer::SlotOf(MessageType type) const {
    // Type information is aligned to eight bytes and lies close together.
    size_t at = reinterpret_cast<uintptr_t>(type) >> 3;
    for (const size_t mask = byType_.size() - 1;; ++at) {
        const TypeSlot& slot = byType_[at & mask];
        if (slot.first == type || !slot.first) return slot;
    }
}

uint8_t* Serializer::Write(const Message& message, uint8_t* to, WireWriter& writer) const {
    const MessageRow* row = SlotOf(TypeOf(message)).second;
    if (!row) {
        if (bare_ && TypeOf(message) == base_) return to;
        FailSubtype(typeid(message));
    }
    to = PutVarint(row->Tag << 3 | LengthDelimited, writer.Room(to, 16));
    return PutSized(to, writer, [&](uint8_t* at) { return row->Write(message, at, writer); });
}

std::shared_ptr<const EncodedMessage> Serializer::Encode(const Message& message) const {
    const ICacheableMessage* cache = message.Cacheable();
    if (cache)
        if (auto bytes = cache->CachedBytes.load()) return bytes;

    // The length of the root is known last, so it goes in front of it, behind a gap.
    constexpr size_t gap = 5;
    uint8_t* const begin = scratch.Room(scratch.Begin(), gap);
    uint8_t* const end = Write(message, begin + gap, scratch);
    // Begin is asked again because writing may have moved the buffer.
    const uint8_t* root = scratch.Begin() + gap;
    uint8_t length[10];
    const size_t prefixSize = PutVarint(end - root, length) - length;
    // A root of 300 bytes has a length of two bytes, copied to offset 3, right before the root at
    // 5; the frame is then 302 bytes long.
    std::memcpy(scratch.Begin() + gap - prefixSize, length, prefixSize);

    const auto encoded = std::make_shared<EncodedMessage>();
    encoded->Frame.assign(root - prefixSize, static_cast<const uint8_t*>(end));
    encoded->PrefixSize = prefixSize;
    if (encoded->Frame.size() > keptCapacity) scratch = {};
    if (cache) cache->CachedBytes.store(encoded);
    return encoded;
}

std::shared_ptr<Message> Serializer::Decode(std::span<const uint8_t> root) const {
    const DecodeBudget budget(root.size());
    std::shared_ptr<Message> message;
    Read(message, root.data(), root.data() + root.size(), 0);
    return message;
}

std::shared_ptr<Message> Serializer::Bare() const {
    if (!bare_) throw WireError("a root holds no known message, and " + FullName(base_) + " cannot be created");
    return bare_();
}

void Serializer::Read(std::shared_ptr<Message>& held, const uint8_t* from, const uint8_t* end, int depth) const {
    for (uint32_t header; from = TakeHeader(header, from, end), header;) {
        const uint32_t tag = header >> 3;
        const MessageRow* row = tag < byTag_.size() ? byTag_[tag] : nullptr;
        if (!row || (header & 7) != LengthDelimited) {
            if (!held) held = Bare();
            from = SkipField(header, from, end, depth);
            continue;
        }
        // The same tag again adds to the message; another one takes its place, the bare root's too.
        if (held) {
            // Compared by class, not by tag: a message whose class has two tags goes on being
            // filled, and so does a subtype held under the row of its base.
            const MessageRow* heldRow = SlotOf(TypeOf(*held)).second;
            if (!heldRow || heldRow->Type != row->Type) held = nullptr;
        }
        const uint8_t* to = TakeSize(from, end);
        row->Read(held, from, to, OpenMessage(depth));
        from = to;
    }
    if (!held) held = Bare();
}

}  // namespace Vornholt::Net
