#pragma once

#include "net/wire/fields.h"
#include "protocol/match/instance_message.h"

namespace Vornholt {

extern const Net::Serializer VornholtGameServerToGameClientProtocolSerializer;

namespace GameServerGameClientProtocol::GameServerToGameClient {

/// What the game server says to a match client. Most of it goes to many clients, so a message keeps its encoding.
struct BaseMessage : Net::Message, Net::ICacheableMessage {
    static constexpr const Net::Serializer& Protocol = VornholtGameServerToGameClientProtocolSerializer;

    const Net::ICacheableMessage* Cacheable() const override { return this; }
};

/// A text that can be absent, which is not the same as empty.
using Text = std::optional<std::string>;

}  // namespace GameServerGameClientProtocol::GameServerToGameClient
}  // namespace Vornholt
