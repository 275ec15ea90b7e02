#pragma once

#include <initializer_list>
#include <span>
#include <vector>

#include "net/wire/message.h"

namespace Vornholt::Net {

class WireWriter;

/// One message of a protocol: its tag in the root and its compiled field list. Made by `Tag<T>(number)` of codec.h.
struct MessageRow {
    uint32_t Tag;
    MessageType Type;
    /// Appends the fields at `to` and returns the new end.
    uint8_t* (*Write)(const Message& message, uint8_t* to, WireWriter& writer);
    /// Reads the fields in [from, end) into the message held, or into a new one.
    void (*Read)(std::shared_ptr<Message>& held, const uint8_t* from, const uint8_t* end, int depth);
    /// The subtypes, which travel under this tag as well.
    void (*AddSubtypes)(std::vector<MessageType>& types);
};

/// The rows of one source file.
using MessageRows = std::initializer_list<MessageRow>;

/// One direction of a protocol. Its root message holds a single field, whose number is the tag of the message inside.
/// It has no state: any number of threads may use it at once.
class Serializer {
public:
    /// `bare` creates the root class itself, which stands for a root without a known tag; null where that is an error.
    Serializer(MessageType base, std::shared_ptr<Message> (*bare)(), const std::vector<MessageRows>& rows);

    /// The frame of a message: encoded now, or taken from the message if it has been encoded before.
    std::shared_ptr<const EncodedMessage> Encode(const Message& message) const;
    /// A root without its length. Everything wrong with it throws a `WireError`.
    std::shared_ptr<Message> Decode(std::span<const uint8_t> root) const;

    /// Reading and writing of roots inside of other messages.
    uint8_t* Write(const Message& message, uint8_t* to, WireWriter& writer) const;
    void Read(std::shared_ptr<Message>& held, const uint8_t* from, const uint8_t* end, int depth) const;

    /// All rows by tag, for tests and tools.
    const std::vector<const MessageRow*>& Rows() const { return rows_; }

private:
    using TypeSlot = std::pair<MessageType, const MessageRow*>;

    /// The slot of a type, or the free one where it belongs.
    const TypeSlot& SlotOf(MessageType type) const;
    std::shared_ptr<Message> Bare() const;

    MessageType base_;
    std::shared_ptr<Message> (*bare_)();
    std::vector<const MessageRow*> rows_;
    std::vector<const MessageRow*> byTag_;
    /// Open addressing over the address of the type.
    std::vector<TypeSlot> byType_;
};

}  // namespace Vornholt::Net
