/*
 * Measures what the loop, object placement, copying and refused log lines cost. Benchmarks that
 * need objects build them in a reset loop and reset it again at the end, so that no objects are
 * left for the next one. The passes over many objects also report allocations.
 */
#include <benchmark/benchmark.h>

#include "engine/allocations.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace Engine {

namespace {

struct Quiet : Component {};

/// Asks for every step and does nothing in it.
struct Idle : Component {
    void OnFixedStep() override {}
    void OnFrame() override {}
    void OnLateFrame() override {}
};

// Builds 200 units of one root and 9 parts, 200 * 10 = 2000 objects with one component each.
template <class T>
void PassOver2000Objects(benchmark::State& state) {
    Loop::Reset();
    for (int i = 0; i < 200; ++i) {
        SceneObject* root = SceneObject::Create("unit");
        root->AddComponent<T>();
        for (int j = 0; j < 9; ++j) SceneObject::Create("part", root)->AddComponent<T>();
    }
    // A first frame outside the measurement keeps one-time work out of the times and the
    // allocation count.
    Loop::Frame(Time::StepLength());
    allocations = 0;
    for (auto _ : state) Loop::Frame(Time::StepLength());
    state.counters["allocations"] = static_cast<double>(allocations);
    Loop::Reset();
}
BENCHMARK(PassOver2000Objects<Quiet>)->Unit(benchmark::kMicrosecond);
BENCHMARK(PassOver2000Objects<Idle>)->Unit(benchmark::kMicrosecond);

void MoveAUnitAndReadItsParts(benchmark::State& state) {
    Loop::Reset();
    SceneObject* root = SceneObject::Create("unit");
    for (int i = 0; i < 9; ++i) SceneObject::Create("part", root)->SetLocalPosition({1, 0, 0});
    for (auto _ : state) {
        root->SetPosition({2, 0, 0});
        // Reading the parts inside the timing includes work that a move may leave to the next
        // read.
        for (const SceneObject* part : root->Children()) benchmark::DoNotOptimize(part->Position());
    }
    Loop::Reset();
}
BENCHMARK(MoveAUnitAndReadItsParts);

void InstantiateAndDestroyAUnit(benchmark::State& state) {
    Loop::Reset();
    SceneObject* unit = SceneObject::Create("unit");
    for (int i = 0; i < 9; ++i) SceneObject::Create("part", unit)->AddComponent<Idle>();
    for (auto _ : state) {
        Destroy(Instantiate(*unit));
        // No time passes, but the frame lets the loop deal with the destroyed copy before the next
        // one is made.
        Loop::Frame(0);
    }
    Loop::Reset();
}
BENCHMARK(InstantiateAndDestroyAUnit)->Unit(benchmark::kMicrosecond);

void LogALineThatNobodyTakes(benchmark::State& state) {
    const Logger log = Logger::Get("Benchmark");
    for (auto _ : state) log.Debug("Nobody reads this");
}
BENCHMARK(LogALineThatNobodyTakes);

}  // namespace

}  // namespace Engine
