/*
 * Turns a model's link into a motor for the server or the client by passing the link to that
 * side's factory table, so that this code needs no motor class of either side.
 */
#include "game/core/motors/motor_links.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/motors/animation_overwriter.h"

namespace Vornholt::Game::Core {

namespace {
// The build stops here if one of these link classes does not meet `Registered`.
static_assert(Engine::Registered<TankMovementSpecificationLink>);
static_assert(Engine::Registered<AtlasDroneMovementSpecificationLink>);
static_assert(Engine::Registered<TankTurretMotorSpecificationLink>);
}  // namespace

std::shared_ptr<Server::IServerUnitTargetingMotor> UnitTargetingMotorSpecificationLink::CreateServerTargetingMotor(
    Server::ServerMapObject& mapObject) const {
    return ServerTargetingMotors::Create(*this, mapObject);
}

std::shared_ptr<Client::IClientUnitTargetingMotor> UnitTargetingMotorSpecificationLink::CreateClientTargetingMotor(
    Client::ClientMapObject& mapObject) const {
    return ClientTargetingMotors::Create(*this, mapObject);
}

}  // namespace Vornholt::Game::Core
