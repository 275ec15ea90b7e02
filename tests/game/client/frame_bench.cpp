#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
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
    using MatchFixture::player;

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

/// The lobby's own work does not count, but without its answers the link would be lost.
double TimeFrame(TestPlayer& player, Engine::Painter& painter) {
    player.Lobby().Step();
    const double start = Milliseconds();
    Engine::Loop::Frame(1.0 / 60);
    painter.Step();
    painter.Draw(1280, 720);
    return Milliseconds() - start;
}

/// What a frame costs the main thread, the server's tick included, with GL functions that do nothing.
void FrameOfATeamFight(benchmark::State& state) {
    TeamFight fight;
    Engine::LoadSilentGl();
    Engine::Painter painter;
    double longest = 0;
    int frames = 0;
    for (auto _ : state) {
        if (frames++ % 600 == 0) TeamFight::Gather();
        const double milliseconds = TimeFrame(fight.player, painter);
        state.SetIterationTime(milliseconds / 1e3);
        if (frames > 1) longest = std::max(longest, milliseconds);  // the first hands all pictures to GL
    }
    state.counters["longest ms"] = longest;
    state.counters["calls"] = painter.DrawCalls();
}
BENCHMARK(FrameOfATeamFight)->Iterations(3600)->UseManualTime()->Unit(benchmark::kMillisecond);

/// The longest frame from the first shot of a match to its end: it shows whatever is loaded during play.
void LongestFrameOfAMatch(benchmark::State& state) {
    TeamFight match;
    Engine::LoadSilentGl();
    Engine::Painter painter;
    TimeFrame(match.player, painter);  // hands all pictures to GL
    double longest = 0;
    for (auto _ : state) {
        while (!ClientMapMain::Current().IsMatchOver()) longest = std::max(longest, TimeFrame(match.player, painter));
    }
    state.counters["longest ms"] = longest;
}
BENCHMARK(LongestFrameOfAMatch)->Iterations(1)->Unit(benchmark::kSecond);

/// Really drawn, as on a machine without graphics card: the processor time counts.
void DrawInSoftware(benchmark::State& state, TestPlayer& player) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Engine::Window::Open({.Title = "Bench", .SparesProcessor = true});
    const auto frame = [&] {
        player.Lobby().Step();
        Engine::Loop::Frame(1.0 / 60);
    };
    for (int i = 0; i < 25; ++i) frame();
    for (auto _ : state) frame();
    Engine::Window::Close();
}

void FrameOfATeamFightInSoftware(benchmark::State& state) {
    TeamFight fight;
    Engine::Quality::SetLevel(7);
    TeamFight::Gather();
    DrawInSoftware(state, fight.player);
}

void FrameOfTheLobbyInSoftware(benchmark::State& state) {
    TestPlayer player;
    player.EnterLobby();
    DrawInSoftware(state, player);
}

void InSoftware(benchmark::internal::Benchmark* benchmark) {
    benchmark->Iterations(150)->UseRealTime()->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(FrameOfATeamFightInSoftware)->Apply(InSoftware);
BENCHMARK(FrameOfTheLobbyInSoftware)->Apply(InSoftware);

/// The longest frame of a player who opens the lobby's screens for the first time, each frame really drawn.
void LongestFrameOfAFirstVisit(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Engine::Window::Open({.Title = "Bench", .SparesProcessor = true});
    TestPlayer player;
    player.EnterLobby();
    using Clock = std::chrono::steady_clock;
    static Clock::time_point start;
    static std::chrono::duration<double, std::milli> longest;
    longest = {};
    player.BeforeFrame = [] { start = Clock::now(); };
    static const bool joined = [] {
        Engine::Loop::AddStep(Engine::Loop::Stage::FrameEnd,
                              [] { longest = std::max<decltype(longest)>(longest, Clock::now() - start); });
        return true;
    }();
    static_cast<void>(joined);
    for (auto _ : state) {
        for (const char* goal :
             {"PlaySoloButton", "Nano", "NavigationBackButton", "GarageButton", "BehemothEntryWorldObject",
              "NavigationBackButton", "NavigationBackButton", "ShopButton"}) {
            player.Reads(goal) ? player.TapText(goal) : player.Tap(goal);
            player.Wait(0.5f);
        }
    }
    state.counters["longest ms"] = longest.count();
    player.BeforeFrame = nullptr;
    Engine::Window::Close();
}
BENCHMARK(LongestFrameOfAFirstVisit)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Vornholt::Game::Client
