#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/core/loop.h"
#include "engine/device/gl.h"
#include "engine/device/painter.h"
#include "engine/device/window.h"
#include "engine/render/quality.h"
#include "support/player/match_fixture.h"

namespace Vornholt::Game::Client {
namespace {

/// A local match in which all eight tanks, led by bots, meet in the middle of the map when the creeps get there.
struct TeamFight : MatchFixture {
    TeamFight() {
        Play(4);
        Host().InstallAI(HostTank());
        player.Wait(30);
    }
    /// Also brings back who has fled or died.
    static void Gather() {
        float x = 236;
        for (const auto& tank : Host().Tanks()) {
            tank->SetHullPoints(tank->MaxHullPoints());
            tank->SetEnergyPoints(tank->MaxEnergyPoints());
            tank->SetPosition({x += 3, 0.05f, tank->Team() == Common::Team::Team01 ? 216.f : 234.f});
        }
    }
    void TestBody() override {}
};

/// Of this thread alone, so that other work on the machine does not count.
double Milliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

double TimeFrame(Engine::Painter& painter) {
    const double start = Milliseconds();
    Engine::Loop::Frame(1.0 / 60);
    painter.Step();
    painter.Draw(1280, 720);
    return Milliseconds() - start;
}

/// What a frame costs the main thread, the server's tick included, with GL functions that do nothing.
void FrameOfATeamFight(benchmark::State& state) {
    const TeamFight fight;
    Engine::LoadSilentGl();
    Engine::Painter painter;
    double longest = 0;
    int frames = 0;
    for (auto _ : state) {
        if (frames++ % 600 == 0) TeamFight::Gather();
        const double milliseconds = TimeFrame(painter);
        if (frames > 1) longest = std::max(longest, milliseconds);  // the first hands all pictures to GL
    }
    state.counters["longest ms"] = longest;
    state.counters["calls"] = painter.DrawCalls();
}
BENCHMARK(FrameOfATeamFight)->Iterations(3600)->Unit(benchmark::kMillisecond);

/// The longest frame from the first shot of a match to its end: it shows whatever is loaded during play.
void LongestFrameOfAMatch(benchmark::State& state) {
    const TeamFight match;
    Engine::LoadSilentGl();
    Engine::Painter painter;
    TimeFrame(painter);  // hands all pictures to GL
    double longest = 0;
    for (auto _ : state) {
        while (!ClientMapMain::Current().IsMatchOver()) longest = std::max(longest, TimeFrame(painter));
    }
    state.counters["longest ms"] = longest;
}
BENCHMARK(LongestFrameOfAMatch)->Iterations(1)->Unit(benchmark::kSecond);

/// The team fight, really drawn, as on a machine without graphics card.
void FrameOfATeamFightInSoftware(benchmark::State& state) {
    const TeamFight fight;
    Engine::Quality::SetLevel(7);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Engine::Window::Open({.Title = "Bench", .SparesProcessor = true});
    TeamFight::Gather();
    for (int frame = 0; frame < 25; ++frame) Engine::Loop::Frame(1.0 / 25);
    for (auto _ : state) Engine::Loop::Frame(1.0 / 25);
    Engine::Window::Close();
}
BENCHMARK(FrameOfATeamFightInSoftware)
    ->Iterations(150)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Vornholt::Game::Client
