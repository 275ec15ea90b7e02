/*
 * Registers the two base motor messages; the derived ones have no row of their own, since the
 * Fields of the bases list them as subtypes.
 */
#include "protocol/match/server_to_client/motors.h"

#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

constinit const Net::MessageRows motorsRows = {
    Tag<UnitTargetingMotorSynchronization>(14),
    Tag<UnitTargetingMotorTarget>(121),
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
