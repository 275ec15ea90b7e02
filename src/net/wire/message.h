#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <typeinfo>
#include <vector>

// What the transports know of a message. How to write one: fields.h.
namespace Vornholt::Net {

class Message;
class Serializer;

/// Names the exact class of a message: one pointer to compare, hash or switch by. A program links each class once, so
/// the address of its type information is unique.
using MessageType = const std::type_info*;

template <class T>
constexpr MessageType TypeOf() {
    return &typeid(T);
}
inline MessageType TypeOf(const Message& message);

/// "Vornholt.LobbyCoreGameServerProtocol.GameServerToLobbyCore.Alive"
std::string FullName(MessageType type);
/// "Alive"
std::string ShortName(MessageType type);

/// An encoded message. It never changes, so any number of sends may share it.
struct EncodedMessage {
    /// The varint length of the root, then the root.
    std::vector<uint8_t> Frame;
    size_t PrefixSize = 0;

    std::span<const uint8_t> Root() const { return std::span(Frame).subspan(PrefixSize); }
};

/// Keeps the encoding of a message that goes to many receivers. Send threads may meet the same message at once: both
/// encode it, to equal bytes, and the later store stays.
struct ICacheableMessage {
    mutable std::atomic<std::shared_ptr<const EncodedMessage>> CachedBytes;

    ICacheableMessage() = default;
    /// A copy is made to be changed, so it starts without bytes.
    ICacheableMessage(const ICacheableMessage&) {}
    ICacheableMessage& operator=(const ICacheableMessage&) {
        CachedBytes.store(nullptr);
        return *this;
    }
};

/// Base of everything that travels as a root. Once handed to a send a message is a `std::shared_ptr<const …>` and never
/// changes; for other values make a new one.
class Message {
public:
    virtual ~Message() = default;
    /// For logs: the full class name, where a message has no text of its own. Tokens never appear in it.
    virtual std::string ToString() const { return FullName(TypeOf(*this)); }
    virtual const ICacheableMessage* Cacheable() const { return nullptr; }

protected:
    Message() = default;
    Message(const Message&) = default;
    Message& operator=(const Message&) = default;
};

inline MessageType TypeOf(const Message& message) { return &typeid(message); }

}  // namespace Vornholt::Net
