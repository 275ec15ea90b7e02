/*
 * Starting this service always throws, and the build fails unless `CreateTankPurchaseService` is
 * registered with the engine.
 */
#include "client/context/create_tank_purchase_service.h"

#include <stdexcept>

#include "engine/core/field_table.h"

namespace Vornholt::Game::Client {

namespace {
static_assert(Engine::Registered<CreateTankPurchaseService>);
}

void CreateTankPurchaseService::OnStart() { throw std::logic_error("Unknown Tank Purchase Service Type detected."); }

}  // namespace Vornholt::Game::Client
