#include "engine/core/loop.h"

#include <array>
#include <cmath>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/life_cycle.h"
#include "engine/core/log.h"
#include "engine/core/scenes.h"
#include "engine/core/scheduler.h"
#include "engine/core/time.h"

namespace Engine {

namespace {

const Logger& Log() {
    static const Logger log = Logger::Get("Loop");
    return log;
}

constexpr int maxFixedSteps = 8;

struct LoopState {
    std::array<std::vector<std::function<void()>>, 8> Steps;
    double GameTime = 0, FixedTime = 0;
    int TargetFrameRate = 60;
    bool InFrame = false;
};

LoopState& State() {
    static auto& state = *new LoopState;
    return state;
}

void RunSteps(Loop::Stage stage) {
    for (const auto& step : State().Steps[static_cast<size_t>(stage)]) Guarded(step);
}

}  // namespace

void Loop::AddStep(Stage stage, std::function<void()> step) {
    State().Steps[static_cast<size_t>(stage)].push_back(std::move(step));
}

void Loop::Frame(double seconds) {
    LoopState& state = State();
    const double step = Time::StepLength();
    state.GameTime += seconds;

    Time::Set(state.GameTime, seconds);
    Scheduler::BeginFrame(state.GameTime);
    Scenes::Update();
    RunSteps(Stage::Completions);
    Scheduler::Resume(Wait::Moment::Completions);
    RunSteps(Stage::Input);
    LifeCycle::Start();

    double due = std::floor((state.GameTime - state.FixedTime) / step);
    if (due > maxFixedSteps) {
        Log().Warn("Dropped " + std::to_string(static_cast<long>(due) - maxFixedSteps) + " fixed steps");
        state.FixedTime += (due - maxFixedSteps) * step;
        due = maxFixedSteps;
    }
    for (int i = 0; i < due; ++i) {
        state.FixedTime += step;
        Time::SetFixedTime(state.FixedTime);
        Time::Set(state.FixedTime, step);
        LifeCycle::Start();
        LifeCycle::FixedStep();
        RunSteps(Stage::Contacts);
    }
    Time::Set(state.GameTime, seconds);

    RunSteps(Stage::Pointers);
    LifeCycle::Frame();
    Scheduler::Resume(Wait::Moment::Frame);
    RunSteps(Stage::Animation);
    LifeCycle::LateFrame();
    RunSteps(Stage::Layout);
    RunSteps(Stage::Picture);
    RunSteps(Stage::FrameEnd);
    Scheduler::Resume(Wait::Moment::FrameEnd);
    LifeCycle::RemoveDestroyed();
}

void Loop::Reset() {
    Scheduler::StopAll();
    Scenes::Reset();
    LifeCycle::RemoveDestroyed();
    Scheduler::StopAll();
    LoopState& state = State();
    state.GameTime = state.FixedTime = 0;
    Time::Set(0, 0);
    Time::SetFixedTime(0);
}

}  // namespace Engine
