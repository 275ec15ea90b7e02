#pragma once

#include "net/wire/fields.h"
#include "protocol/match/instance_message.h"

namespace Vornholt {

extern const Net::Serializer VornholtGameClientToGameServerProtocolSerializer;

namespace GameServerGameClientProtocol::GameClientToGameServer {

/// What a match client says to the game server.
struct BaseMessage : Net::Message {
    static constexpr const Net::Serializer& Protocol = VornholtGameClientToGameServerProtocolSerializer;

protected:
    // A root without a known message is an error in this direction.
    BaseMessage() = default;
};

}  // namespace GameServerGameClientProtocol::GameClientToGameServer
}  // namespace Vornholt
