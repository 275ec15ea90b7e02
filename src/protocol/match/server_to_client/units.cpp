#include "protocol/match/server_to_client/units.h"

#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

constinit const Net::MessageRows unitsRows = {
    Tag<UnitAttributes>(6),         Tag<CreateUnit>(8), Tag<TankAttributes>(11), Tag<DestroyUnit>(117),
    Tag<GlobalTankAttributes>(150),
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
