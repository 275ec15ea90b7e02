#pragma once

#include <memory>
#include <vector>

#include "game/core/map_service.h"

namespace Vornholt::Game::Core {

class ArenaUnit;

/// A match without rules and without network: a clock, and the units that move by it.
class ArenaMatch final : public IMapService {
public:
    ~ArenaMatch() override;

    /// Gets the next instance id.
    std::shared_ptr<ArenaUnit> Add(SceneObject& object);
    /// One tick of all units, in the order in which they came.
    void Step();

    uint32_t CurrentTick() const override { return tick_; }
    float SecondsPerTick() const override;
    Engine::CallbackSet<>& OnSimulationTick() override { return onSimulationTick_; }
    std::shared_ptr<IGenericNetworkInstance> FindInstance(int32_t instanceId) const override;

    // An arena has neither.
    IMap& Map() const override;
    Core::WorldObjectPoolManager& WorldObjectPoolManager() const override;

private:
    uint32_t tick_ = 100;
    std::vector<std::shared_ptr<ArenaUnit>> units_;
    Engine::CallbackSet<> onSimulationTick_;
};

}  // namespace Vornholt::Game::Core
