/*
 * Assigns wire numbers to the messages about drones and other acquisitions. Both tables are
 * constant-initialised, so static constructors elsewhere can already read them.
 */
#include "protocol/lobby/acquisitions.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::acquisitionsRows = {
    Tag<SaveTankDrone>(218),
    Tag<RequestUserAcquisitionData>(273),
    Tag<SetDroneConfig>(290),
    Tag<SaveTankDrone>(237),
};

constinit const Net::MessageRows LobbyAgentToGameClient::acquisitionsRows = {
    Tag<UserAcquisitionClientData>(111),
    Tag<UserDrones>(137),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
