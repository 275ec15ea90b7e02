#include <benchmark/benchmark.h>

#include "game/core/modifiers/modifier_manager.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/unit_specification.h"

namespace Vornholt::Game::Core {
namespace {

/// A tank late in a match: 30 active modifiers, each with three changes, a flag, and with the argument also a change in
/// proportion to another attribute.
void Aggregate(benchmark::State& state) {
    UnitSpecification tank;
    std::vector<ModifierSpecification> specifications(30);
    std::vector<std::shared_ptr<ModifierAttributes>> active;
    for (int i = 0; ModifierSpecification & specification : specifications) {
        const auto attribute = [&](int j) { return AttributeType((i * 3 + j) % 26); };
        std::vector<FloatAttributeModifierEntry> changes{{attribute(0), 1}, {attribute(1), 2}, {attribute(2), 3}};
        if (state.range(0)) changes[0].MultiplierList = {{0.1f, attribute(5)}};
        specification.FloatAttributeModifiersLevels = {{changes}};
        specification.BoolAttributeModifiersLevels = {{{BoolAttributedModifierEntry(i++)}}};
        active.push_back(std::make_shared<ModifierAttributes>(specification, nullptr, 0, 1));
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(ModifierManager::DetermineUnitAttributeModifier(tank, active));
    }
}
BENCHMARK(Aggregate)->ArgName("multipliers")->Arg(0)->Arg(1);

}  // namespace
}  // namespace Vornholt::Game::Core
