/*
 * Declares two directions of messages, the serializer of each and short helpers that build them. A
 * message type lists its fields by number in Fields, and its base names the serializer it belongs
 * to. From the two bases come the protocols that the client's and the server's links are made
 * with.
 */
#pragma once

#include "net/link/connection.h"
#include "net/wire/fields.h"

/// A small protocol, spoken by the tests of the links.
namespace Vornholt::Net::Test {

extern const Serializer ToServerSerializer;
extern const Serializer ToClientSerializer;

namespace ToServer {

struct BaseMessage : Message {
    // A reference, so it can be constexpr although the serializer itself is defined elsewhere and
    // built when the program starts.
    static constexpr const Serializer& Protocol = ToServerSerializer;
};

struct Say : BaseMessage {
    int32_t Number = 0;
    std::string Text;
    static void Fields(auto&& f) {
        f(1, Member<&Say::Number>);
        f(2, Member<&Say::Text>);
    }
    // The protocol log shows this text, which is how a test recognises its message there.
    std::string ToString() const override { return Text; }
};

struct Wave : BaseMessage {
    static void Fields(auto&&) {}
};

}  // namespace ToServer

namespace ToClient {

struct BaseMessage : Message, ICacheableMessage {
    static constexpr const Serializer& Protocol = ToClientSerializer;
    // Lets a message keep its encoded bytes, so that sending one Echo to several clients encodes
    // it once.
    const ICacheableMessage* Cacheable() const override { return this; }
};

struct Echo : BaseMessage {
    int32_t Number = 0;
    std::string Text;
    static void Fields(auto&& f) {
        f(1, Member<&Echo::Number>);
        f(2, Member<&Echo::Text>);
    }
};

}  // namespace ToClient

// Each side names first what it receives and then what it sends, so the two lines mirror each
// other.
inline constexpr LinkProtocol clientProtocol = ProtocolOf<ToClient::BaseMessage, ToServer::BaseMessage>;
inline constexpr LinkProtocol serverProtocol = ProtocolOf<ToServer::BaseMessage, ToClient::BaseMessage>;

// Gives the message out as const: it may be shared by several sends and, within one process, by
// both sides.
template <class T>
std::shared_ptr<const Message> Make(int32_t number, std::string text = {}) {
    auto message = std::make_shared<T>();
    message->Number = number;
    message->Text = std::move(text);
    return message;
}
inline std::shared_ptr<const Message> Say(int32_t number, std::string text = {}) {
    return Make<ToServer::Say>(number, std::move(text));
}
inline std::shared_ptr<const Message> Echo(int32_t number, std::string text = {}) {
    return Make<ToClient::Echo>(number, std::move(text));
}

/// Runs `step` until `done`, for ten seconds at most. Gives the last answer of `done`.
bool PumpUntil(const std::function<void()>& step, const std::function<bool()>& done);

}  // namespace Vornholt::Net::Test
