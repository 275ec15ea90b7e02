#include "game/core/motors/motor_links.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/motors/animation_overwriter.h"

namespace Vornholt::Game::Core {

namespace {
const Engine::Register<TankMovementSpecificationLink> tank;
const Engine::Register<AtlasDroneMovementSpecificationLink> drone;
const Engine::Register<TankTurretMotorSpecificationLink> turret;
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
