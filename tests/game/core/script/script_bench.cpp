/*
 * Measures what the script machinery costs: starting a long chain of tasks, one tick with many
 * looping graphs, and reading a variable from far down a chain of parents. Each benchmark builds
 * its match and records before the timed loop, so the loop holds only the work to be measured. The
 * tasks themselves do next to nothing, which leaves the cost of creating, starting and finishing
 * them.
 */
#include <benchmark/benchmark.h>

#include "game/core/script/fake_match.h"

namespace Vornholt::Game::Core {

namespace {

// Each context gets a skill and an owner of its own, so graphs share no variables through them.
std::shared_ptr<SkillTaskContext> NewContext(IMapService& map) {
    return std::make_shared<SkillTaskContext>(
        "Fireball", std::make_shared<SkillExecutionContext>(map, std::make_shared<FakeSkill>()));
}

struct EmptyTaskSpecification final : InstantTaskSpecification {
    void Run(SkillTask&) const override {}
};

/// Each task is the child of the one before, as in every graph.
void StartTask(benchmark::State& state) {
    FakeMapService map;
    EmptyTaskSpecification tasks[100];
    // Ninety-nine links join the hundred records; the last has no successor and ends the chain.
    for (int i = 0; i < 99; ++i) tasks[i].NextTask = &tasks[i + 1];
    const auto context = NewContext(map);
    // Instant tasks do not wait, so the whole chain runs within this one Start, which is why an
    // iteration counts as 100 items.
    for (auto _ : state) tasks[0].CreateSkillTask({nullptr, context})->Start();
    state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(StartTask);

struct TickTaskSpecification final : AbstractNextTaskSpecification {
    // Only declared here, because its body creates a TickTask, and that class needs this one as a
    // template argument.
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;
};
struct TickTask final : TaskOf<TickTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;
    void OnStart() override { StartTicks(); }
    // Completing at the first tick starts the next task, which asks for ticks again.
    void OnTick() override { CompleteTask(); }
};
std::shared_ptr<SkillTask> TickTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<TickTask>(*this, std::move(place));
}

/// One tick of a match in which so many graphs loop over ticks.
void LoopOverTicks(benchmark::State& state) {
    FakeMapService map;
    TickTaskSpecification task;
    // The record is its own successor, so a graph goes round without end and each tick completes
    // and starts one task per graph.
    task.NextTask = &task;
    for (int i = 0; i < state.range(); ++i) task.CreateSkillTask({nullptr, NewContext(map)})->Start();
    for (auto _ : state) map.Pass();
    state.SetItemsProcessed(state.iterations() * state.range());
    // The loops do not end by themselves; they are ended here while the record they refer to still
    // exists.
    map.Scripts.End();
}
BENCHMARK(LoopOverTicks)->Arg(100);

/// Reads from the task ten steps above, where the first task of a skill leaves what it was given.
void ReadVariable(benchmark::State& state, VariableContext scope) {
    FakeMapService map;
    GenericVariableSpecification<float> specification;
    specification.Context = scope;
    const Variable<float> variable = &specification;
    const EmptyTaskSpecification record;
    std::shared_ptr<SkillTask> task;
    const auto context = NewContext(map);
    for (int i = 0; i < 10; ++i) {
        task = record.CreateSkillTask({task, context});
        // Only the first task gets the value; the loop below reads from the last.
        if (i == 0) task->SetVariableValue(variable, 1);
    }
    // The result is not used otherwise, and the compiler could drop the read.
    for (auto _ : state) benchmark::DoNotOptimize(task->GetVariableValue(variable, 0));
}
// The same chain is read for four scopes, so the figures differ only by where the variable is
// kept.
BENCHMARK_CAPTURE(ReadVariable, Task, VariableContext::Task);
BENCHMARK_CAPTURE(ReadVariable, SkillExecution, VariableContext::SkillExecution);
BENCHMARK_CAPTURE(ReadVariable, Skill, VariableContext::Skill);
BENCHMARK_CAPTURE(ReadVariable, MapObject, VariableContext::MapObject);

}  // namespace

}  // namespace Vornholt::Game::Core
