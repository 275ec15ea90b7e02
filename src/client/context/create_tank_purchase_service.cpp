#include "client/context/create_tank_purchase_service.h"

#include <stdexcept>

#include "engine/core/field_table.h"

namespace Vornholt::Game::Client {

namespace {
const Engine::Register<CreateTankPurchaseService> registered;
}

void CreateTankPurchaseService::OnStart() { throw std::logic_error("Unknown Tank Purchase Service Type detected."); }

}  // namespace Vornholt::Game::Client
