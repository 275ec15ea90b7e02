/*
 * Provides the least that script tasks need around them: a map service whose time moves only when
 * a test says so, an owner with variables, and a skill that holds that owner. Tasks wait for the
 * tick callbacks of the service, so nothing that waits goes on until Pass is called.
 */
#pragma once

#include "game/core/map_service.h"
#include "game/core/script/i_skill_manager.h"
#include "game/core/script/skill_task.h"
#include "game/core/skill/skill_specification.h"
#include "support/arena/plain_objects.h"

namespace Vornholt::Game::Core {

/// A match without map and objects; the test lets its ticks pass.
class FakeMapService final : public IMapService {
public:
    // Tests count on both values: the current timestamp reads as 100, and a wait of 0.5 seconds
    // takes five ticks.
    uint32_t Tick = 100;
    float TickLength = 0.1f;

    void Pass(int ticks = 1) {
        for (; ticks > 0; --ticks) {
            // The counter moves before the callbacks run, so in the first pass they already see
            // tick 101.
            ++Tick;
            onSimulationTick_.Run();
        }
    }

    // A script that reaches for the map or the pool fails with a clear error instead of going on
    // with an empty object.
    IMap& Map() const override { throw std::logic_error("no map"); }
    Core::WorldObjectPoolManager& WorldObjectPoolManager() const override { throw std::logic_error("no pool"); }
    uint32_t CurrentTick() const override { return Tick; }
    float SecondsPerTick() const override { return TickLength; }
    Engine::CallbackSet<>& OnSimulationTick() override { return onSimulationTick_; }
    // Every id is answered as if no such instance existed.
    std::shared_ptr<IGenericNetworkInstance> FindInstance(int32_t) const override { return nullptr; }

private:
    Engine::CallbackSet<> onSimulationTick_;
};

struct FakeMapObject final : PlainMapObject {
    VariableStorage variables;

    VariableStorage& Variables() override { return variables; }
    bool HasVariables() const override { return !variables.Empty(); }
};

// Each skill makes its own owner and shares ownership of it; the plain pointer from Owner is good
// only while something still holds that object.
struct FakeSkill final : ISkillManager {
    EventTriggeredSkillSpecification specification;
    std::shared_ptr<IMapObject> owner = std::make_shared<FakeMapObject>();
    // Nothing here sets this; a test puts a task in to make the skill and its task hold each
    // other.
    std::shared_ptr<SkillTask> activeTask;
    VariableStorage variables;

    const SkillSpecification& Specification() const override { return specification; }
    IMapObject* Owner() const override { return owner.get(); }
    VariableStorage& Variables() override { return variables; }
    bool HasVariables() const override { return !variables.Empty(); }
};

}  // namespace Vornholt::Game::Core
