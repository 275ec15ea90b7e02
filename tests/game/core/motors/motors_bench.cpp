/*
 * Times a tank's tick with moving aims: the movement motor gets a new direction at intervals while
 * the Main and None motors hold one target unit, and the runs with physics 0 first clear
 * UseCharacterController.
 */
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "game/core/motors/driving_ground.h"

namespace Vornholt::Game::Core {
namespace {

/// All motors of a tank that turns and aims, without the physics of its moves.
void TankTick(benchmark::State& state) {
    Engine::Loop::Reset();
    {
        // Match and units live in this inner block so that they are gone before the second Reset
        // runs.
        ArenaMatch match;
        const auto tank = PutUnit(match, {}), target = PutUnit(match, {30, 0, 30});
        SceneObject& model = *tank->UnitObject();
        if (!state.range(0)) model.GetComponent<TankMovementSpecificationLink>()->UseCharacterController = false;
        tank->SetUpMotors(model, match);
        for (const auto system : {Common::TargetingSystem::Main, Common::TargetingSystem::None}) {
            tank->Motor(system).SetTargetUnit(*target);
        }
        uint32_t tick = 100;
        for (auto _ : state) {
            // Tick 112 gives side 1, tick 128 gives -1, so the wanted direction swings over every
            // 16 ticks.
            if (tick % 16 == 0) {
                const float side = tick % 32 ? 1.f : -1.f;
                tank->MovementMotor()->SetTargetDirection({side, 0, 0.5f});
            }
            tank->SimulateNextTick(++tick);
        }
    }
    Engine::Loop::Reset();
}
BENCHMARK(TankTick)->ArgName("physics")->Arg(0)->Arg(1);

}  // namespace
}  // namespace Vornholt::Game::Core
