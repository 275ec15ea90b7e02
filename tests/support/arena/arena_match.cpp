/*
 * Drives the arena's units by a shared tick counter and hands them out by instance id. Step moves
 * the units first and then runs the tick callbacks, which therefore see all units at their new
 * places.
 */
#include "support/arena/arena_match.h"

#include <stdexcept>

#include "engine/core/time.h"
#include "support/arena/arena_unit.h"

namespace Vornholt::Game::Core {

ArenaMatch::~ArenaMatch() {
    // Units that aim at each other hold each other.
    for (const auto& unit : units_) unit->DropMotors();
}

std::shared_ptr<ArenaUnit> ArenaMatch::Add(SceneObject& object) {
    auto unit = std::make_shared<ArenaUnit>(object);
    units_.push_back(unit);
    // Ids start at 1, since the unit is already in the list: the first is 1 and lies at index 0.
    unit->SetInstanceId(int32_t(units_.size()));
    return unit;
}

void ArenaMatch::Step() {
    ++tick_;
    for (const auto& unit : units_) unit->SimulateNextTick(tick_);
    onSimulationTick_.Run();
}

float ArenaMatch::SecondsPerTick() const { return Engine::Time::StepLength(); }

// Zero, negative and unassigned ids give null. With three units, id 3 finds index 2 and id 4
// nothing.
std::shared_ptr<IGenericNetworkInstance> ArenaMatch::FindInstance(int32_t instanceId) const {
    const bool isKnown = instanceId > 0 && size_t(instanceId) <= units_.size();
    return isKnown ? units_[instanceId - 1] : nullptr;
}

IMap& ArenaMatch::Map() const { throw std::logic_error("An arena has no map"); }

Core::WorldObjectPoolManager& ArenaMatch::WorldObjectPoolManager() const {
    throw std::logic_error("An arena has no pool");
}

}  // namespace Vornholt::Game::Core
