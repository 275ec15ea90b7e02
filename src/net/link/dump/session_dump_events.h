#pragma once

#include <span>

#include "net/wire/fields.h"

// A session dump holds what the clients of a match server did, for replay: records behind each other, each a varint
// length and one of these events.
namespace Vornholt::ConnectionSerializationProtocol {

struct AcceptEvent;
struct ConnectionExceptionEvent;
struct ConnectionLostEvent;
struct ListenerExceptionEvent;
struct MessageReceivedEvent;
struct MessageSentEvent;
struct ProxyStringEvent;
struct SSLStreamEstablishedEvent;

struct BaseMessage : Net::Message {
    int64_t ComponentId = 0;  // who recorded it: 0 the match set-up, 1 the server's clients
    int64_t Tick = 0;         // of the match, when it was recorded

    static void Fields(auto&& f) {
        f(1, Net::Subtype<AcceptEvent>);
        f(2, Net::Subtype<ConnectionExceptionEvent>);
        f(3, Net::Subtype<ConnectionLostEvent>);
        f(4, Net::Subtype<ListenerExceptionEvent>);
        f(5, Net::Subtype<MessageReceivedEvent>);
        f(6, Net::Subtype<MessageSentEvent>);
        f(7, Net::Subtype<ProxyStringEvent>);
        f(8, Net::Subtype<SSLStreamEstablishedEvent>);
        f(9998, Member<&BaseMessage::ComponentId>);
        f(9999, Member<&BaseMessage::Tick>);
    }
};

using Text = std::optional<std::string>;

// `Id` names a client for the length of the dump; in the match set-up it is the seed of the random numbers. `Exception`
// is the full text of a failure, `Message` a root message of the client's protocol without its length.

struct AcceptEvent : BaseMessage {
    Text Id;
    static void Fields(auto&& f) {
        f(Engine::Extends<AcceptEvent, BaseMessage>);
        f(1, Member<&AcceptEvent::Id>);
    }
};

struct ConnectionExceptionEvent : BaseMessage {
    Text Id;
    Text Exception;
    static void Fields(auto&& f) {
        f(Engine::Extends<ConnectionExceptionEvent, BaseMessage>);
        f(1, Member<&ConnectionExceptionEvent::Id>);
        f(2, Member<&ConnectionExceptionEvent::Exception>);
    }
};

struct ConnectionLostEvent : BaseMessage {
    Text Id;
    Text Exception;
    static void Fields(auto&& f) {
        f(Engine::Extends<ConnectionLostEvent, BaseMessage>);
        f(1, Member<&ConnectionLostEvent::Id>);
        f(2, Member<&ConnectionLostEvent::Exception>);
    }
};

struct ListenerExceptionEvent : BaseMessage {
    Text Exception;
    static void Fields(auto&& f) {
        f(Engine::Extends<ListenerExceptionEvent, BaseMessage>);
        f(1, Member<&ListenerExceptionEvent::Exception>);
    }
};

struct MessageReceivedEvent : BaseMessage {
    Text Id;
    std::optional<Net::Bytes> Message;
    static void Fields(auto&& f) {
        f(Engine::Extends<MessageReceivedEvent, BaseMessage>);
        f(1, Member<&MessageReceivedEvent::Id>);
        f(2, Member<&MessageReceivedEvent::Message>);
    }
};

struct MessageSentEvent : BaseMessage {
    Text Id;
    std::optional<Net::Bytes> Message;
    static void Fields(auto&& f) {
        f(Engine::Extends<MessageSentEvent, BaseMessage>);
        f(1, Member<&MessageSentEvent::Id>);
        f(2, Member<&MessageSentEvent::Message>);
    }
};

struct ProxyStringEvent : BaseMessage {
    Text Id;
    Text ProxyString;
    static void Fields(auto&& f) {
        f(Engine::Extends<ProxyStringEvent, BaseMessage>);
        f(1, Member<&ProxyStringEvent::Id>);
        f(2, Member<&ProxyStringEvent::ProxyString>);
    }
};

struct SSLStreamEstablishedEvent : BaseMessage {
    Text Id;
    static void Fields(auto&& f) {
        f(Engine::Extends<SSLStreamEstablishedEvent, BaseMessage>);
        f(1, Member<&SSLStreamEstablishedEvent::Id>);
    }
};

/// The whole record, its length included.
Net::Bytes Encode(const BaseMessage& event);
/// A record without its length.
std::shared_ptr<const BaseMessage> Decode(std::span<const uint8_t> record);

}  // namespace Vornholt::ConnectionSerializationProtocol
