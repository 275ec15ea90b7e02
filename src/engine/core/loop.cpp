/*
 * Drives the program in passes over one shared `LoopState`. `Run` takes the seconds from the real
 * clock, while `Frame` gets them from its caller; both hand them to `Pass`. That adds them to the
 * game time and runs the registered steps of each stage in between the calls to `LifeCycle`,
 * `Scheduler` and `Scenes`. `FixedSteps` lets the fixed time catch up with the game time in equal
 * steps. `InFrame` keeps passes and resets from nesting.
 */
#include "engine/core/loop.h"

#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/life_cycle.h"
#include "engine/core/log.h"
#include "engine/core/scenes.h"
#include "engine/core/scheduler.h"
#include "engine/core/time.h"

namespace Engine {

namespace {

constexpr int mostFixedSteps = 8;

struct LoopState {
    // One list for each value of `Loop::Stage`, so a new stage needs a larger array.
    std::array<std::vector<std::function<void()>>, 8> Steps;
    double GameTime = 0, FixedTime = 0;
    int TargetFrameRate = 60;
    bool FullSpeed = false;
    bool TimeStopped = false;
    bool InFrame = false;
    // Atomic because `Quit` may come from another thread.
    std::atomic<bool> Quitting = false;
};

LoopState& TheLoop() {
    static auto& state = *new LoopState;
    return state;
}

const Logger& Log() {
    static const Logger log = Logger::Get("Loop");
    return log;
}

void RunSteps(Loop::Stage stage) {
    for (const auto& step : TheLoop().Steps[static_cast<size_t>(stage)]) Guarded(step);
}

void WarnOfSkipped(double steps) {
    Log().Warn("Too slow, skipped " + std::to_string(static_cast<int64_t>(steps)) + " fixed steps");
}

void FixedSteps() {
    LoopState& state = TheLoop();
    const double length = Time::StepLength();
    constexpr double rounding = 1e-6;  // frames that add up to a step may miss it by so much
    // With steps of 0.02 s and a lag of 0.05 s, two are due; the remaining 0.01 s stays in the
    // difference and counts in the next pass.
    double due = std::floor((state.GameTime - state.FixedTime + rounding) / length);
    if (due > mostFixedSteps) {
        WarnOfSkipped(due - mostFixedSteps);
        // With 11 steps due, the fixed time jumps over 3 and the other 8 run. Without the jump the
        // lag would come back in the next pass.
        state.FixedTime += (due - mostFixedSteps) * length;
        due = mostFixedSteps;
    }
    for (int step = 0; step < due; ++step) {
        state.FixedTime += length;
        Time::SetFixedTime(state.FixedTime);
        // Hooks in a step see its own time and length; `Pass` puts the frame's time back
        // afterwards.
        Time::Set(state.FixedTime, length);
        // Asked again in each step, so that what one step creates is started before the next.
        LifeCycle::Start();
        LifeCycle::FixedStep();
        RunSteps(Loop::Stage::Contacts);
    }
}

}  // namespace

void Loop::Pass(double seconds) {
    LoopState& state = TheLoop();
    // The inner one would free objects whose hooks are still running in the outer one.
    if (state.InFrame) throw std::logic_error("A pass of the loop inside another one");
    state.InFrame = true;
    if (state.TimeStopped) seconds = 0;
    state.GameTime += seconds;
    Time::Set(state.GameTime, seconds);

    Scheduler::BeginFrame(state.GameTime);
    Scenes::Update();
    RunSteps(Stage::Completions);
    Scheduler::Resume(RoutineWait::Moment::Completions);

    RunSteps(Stage::Input);
    LifeCycle::Start();

    FixedSteps();
    Time::Set(state.GameTime, seconds);

    RunSteps(Stage::Pointers);
    LifeCycle::Frame();
    Scheduler::Resume(RoutineWait::Moment::Frame);

    RunSteps(Stage::Animation);

    LifeCycle::LateFrame();
    RunSteps(Stage::Layout);
    RunSteps(Stage::Draw);

    RunSteps(Stage::FrameEnd);
    Scheduler::Resume(RoutineWait::Moment::FrameEnd);
    LifeCycle::RemoveDestroyed();
    state.InFrame = false;
}

void Loop::AddStep(Stage stage, std::function<void()> step) {
    TheLoop().Steps[static_cast<size_t>(stage)].push_back(std::move(step));
}

void Loop::Frame(double seconds) {
    Clock::Advance(seconds);
    Pass(seconds);
}

void Loop::Run() {
    LoopState& state = TheLoop();
    using Clock = std::chrono::steady_clock;
    using Duration = std::chrono::duration<double>;
    auto before = Clock::now(), next = before;
    while (!state.Quitting) {
        if (state.FullSpeed) {
            Pass(Time::StepLength());
            continue;
        }
        const bool oneFramePerStep = state.TargetFrameRate <= 0;
        const double length = oneFramePerStep ? Time::StepLength() : 1.0 / state.TargetFrameRate;
        // Counted from the last planned time, not from now, so that waking late once does not
        // delay all later passes.
        next += std::chrono::duration_cast<Clock::duration>(Duration(length));
        std::this_thread::sleep_until(next);

        const auto now = Clock::now();
        const double steps = Duration(now - next).count() / Time::StepLength();
        if (steps > mostFixedSteps) {  // no use in chasing that
            // At other rates the measured time goes into `Pass`, where `FixedSteps` does the
            // warning itself.
            if (oneFramePerStep) WarnOfSkipped(steps);
            next = now;
        }
        // The exact length makes one fixed step fall due per pass, however inexact the sleep was.
        Pass(oneFramePerStep ? length : Duration(now - before).count());
        before = now;
    }
    LifeCycle::Quit();
    Reset();
}

void Loop::Quit() { TheLoop().Quitting = true; }

int Loop::TargetFrameRate() { return TheLoop().TargetFrameRate; }
void Loop::SetTargetFrameRate(int framesPerSecond) { TheLoop().TargetFrameRate = framesPerSecond; }

void Loop::RunAtFullSpeed() { TheLoop().FullSpeed = true; }

void Loop::SetPaused(bool paused) { LifeCycle::Pause(paused); }
void Loop::SetFocused(bool focused) { LifeCycle::Focus(focused); }

bool Loop::IsTimeStopped() { return TheLoop().TimeStopped; }
void Loop::SetTimeStopped(bool stopped) { TheLoop().TimeStopped = stopped; }

// Registered steps and the target frame rate stay, as steps are added only once per process.
void Loop::Reset() {
    LoopState& state = TheLoop();
    if (state.InFrame) throw std::logic_error("A reset inside a pass of the loop");
    Scheduler::Reset();
    Scenes::Reset();
    LifeCycle::RemoveDestroyed();
    Scheduler::Reset();  // what the last hooks began
    state.GameTime = state.FixedTime = 0;
    // `Quitting` must be cleared, or the next `Run` would end before its first pass.
    state.Quitting = state.FullSpeed = state.TimeStopped = false;
    Time::Set(0, 0);
    Time::SetFixedTime(0);
    Clock::SetUtc({});
    Clock::SetSteady({});
}

}  // namespace Engine
