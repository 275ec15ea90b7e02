#pragma once

#include <gtest/gtest.h>

#include "net/wire/buffer.h"
#include "net/wire/hex.h"
#include "net/wire/serializer.h"

// Tables of messages and of the roots that the other side knows, in hexadecimal. They find the wrong field numbers that
// a round trip cannot see.
namespace Vornholt::Net {

template <class T, class... Arguments>
std::shared_ptr<Message> Make(Arguments... arguments) {
    return std::make_shared<T>(arguments...);
}

template <class T>
std::shared_ptr<Message> With(void (*fill)(T&)) {
    auto message = std::make_shared<T>();
    fill(*message);
    return message;
}

struct KnownMessage {
    std::shared_ptr<Message> Object;
    std::string Bytes;
};

inline void ExpectWritten(const Serializer& protocol, const std::vector<KnownMessage>& cases) {
    for (const auto& [message, bytes] : cases) {
        const std::string name = ShortName(TypeOf(*message));
        EXPECT_EQ(ToHex(protocol.Encode(*message)->Root()), bytes) << name;
        const auto read = protocol.Decode(FromHex(bytes));
        EXPECT_EQ(TypeOf(*read), TypeOf(*message)) << name;
        EXPECT_EQ(ToHex(protocol.Encode(*read)->Root()), bytes) << name;
    }
}

/// What others may send, and the same as we would write it.
struct ForeignRoot {
    std::string Bytes;
    std::string Meaning;
};

inline void ExpectRead(const Serializer& protocol, std::span<const ForeignRoot> cases) {
    for (const auto& [bytes, meaning] : cases)
        EXPECT_EQ(ToHex(protocol.Encode(*protocol.Decode(FromHex(bytes)))->Root()), meaning) << bytes;
}

inline void ExpectRefused(const Serializer& protocol, std::span<const std::string> roots) {
    for (const std::string& bytes : roots) EXPECT_THROW(protocol.Decode(FromHex(bytes)), WireError) << bytes;
}

}  // namespace Vornholt::Net
