#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/core/time.h"
#include "engine/device/battle.h"
#include "engine/device/painter.h"
#include "engine/render/quality.h"

namespace Engine {

/// What a picture costs the main thread, with GL functions that do nothing.
static void DrawBattle(benchmark::State& state) {
    LoadSilentGl();
    Loop::Reset();
    Quality::SetLevel(int(state.range(0)));
    const Battle battle;
    Painter painter;
    const auto frame = [&] {
        Loop::Frame(1.0 / 60);
        painter.Step();
        painter.Draw(1280, 720);
    };
    for (int i = 0; i < 90; ++i) frame();  // until the air is full of smoke
    for (auto _ : state) frame();
    state.counters["calls"] = painter.DrawCalls();
}
BENCHMARK(DrawBattle)->Arg(7)->Arg(8)->Unit(benchmark::kMillisecond);

}  // namespace Engine
