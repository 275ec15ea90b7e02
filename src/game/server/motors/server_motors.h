#pragma once

#include "game/server/motors/i_server_unit_targeting_motor.h"
#include "game/server/objects/object_kinds.h"

namespace Vornholt::Game::Server {

/// For the system `None`, which needs no link on the model. All other motors are made by their links.
std::shared_ptr<IServerUnitTargetingMotor> CreateServerTankNoneMotor(ServerUnit& unit);

}  // namespace Vornholt::Game::Server
