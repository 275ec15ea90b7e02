/*
 * Runs coroutines as routines that wait across frames. Starting one wraps it in a shared state,
 * lists it and runs it at once up to its first wait; each later pass over the list asks which
 * waits are due at the given moment and resumes those. The awaiters only note in the state what is
 * waited for or which coroutine is innermost, and the loop in `Run` does all the resuming.
 * `BeginFrame` has to come before the pass for `Frame`, since a wait begun in the current frame is
 * not yet due there.
 */
#include "engine/core/routine.h"

#include <exception>
#include <thread>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/scheduler.h"

namespace Engine {

/// A started routine with all the routines it waits for.
struct RoutineState {
    Component* Owner;
    Routine Outermost;
    Routine::Coroutine Innermost;          // none once the outermost has ended
    const RoutineWait* Waiting = nullptr;  // stands in the frame of the innermost
    uint64_t WaitingSince = 0;             // the frame
    std::exception_ptr Failure;            // on its way to the routine that goes on next
    bool Running = false, Stopped = false;

    RoutineState(Routine routine, Component* owner)
        : Owner(owner), Outermost(std::move(routine)), Innermost(Outermost.coroutine_) {
        // The coroutine is still suspended at its start here; its first `co_await` already reads
        // `State`.
        Innermost.promise().State = this;
    }

    void Enter(const Routine& inner, Routine::Coroutine outer) {
        Innermost = inner.coroutine_;
        Innermost.promise().State = this;
        Innermost.promise().Outer = outer;
    }
    bool HasEnded() const { return !Outermost.coroutine_; }
    bool IsDue(RoutineWait::Moment moment);
    void Run();
    void Stop();
    void ThrowFailure() {
        if (Failure) std::rethrow_exception(std::exchange(Failure, nullptr));
    }
    void LogFailure();
};

namespace {

struct SchedulerState {
    std::vector<std::shared_ptr<RoutineState>> Routines;  // in the order started
    uint64_t Frame = 0;
    double GameTime = 0;
};

SchedulerState& TheScheduler() {
    static auto& state = *new SchedulerState;
    return state;
}

const std::thread::id mainThread = std::this_thread::get_id();

}  // namespace

bool IsMainThread() { return std::this_thread::get_id() == mainThread; }

// ---- Waits ----

RoutineWait NextFrame() { return {}; }

RoutineWait EndOfFrame() { return {RoutineWait::Moment::FrameEnd}; }

RoutineWait Seconds(double seconds) {
    // With game time 10, `Seconds(2)` waits while the time is below 12 and is due at 12. It does
    // not ask at once, so even zero seconds last until a later frame.
    return {RoutineWait::Moment::Frame, false,
            [end = TheScheduler().GameTime + seconds] { return TheScheduler().GameTime < end; }};
}

RoutineWait Until(std::function<bool()> condition) {
    return {RoutineWait::Moment::Frame, true, [condition = std::move(condition)] { return !condition(); }};
}

Routine::promise_type::WaitAwaiter Routine::promise_type::await_transform(std::shared_ptr<Waitable> waitable) {
    return {*State,
            {RoutineWait::Moment::Completions, true, [waitable] { return waitable && waitable->KeepWaiting(); }}};
}

bool Routine::promise_type::WaitAwaiter::await_ready() const {
    // A stopped routine suspends even when its condition already holds; otherwise it would run on
    // past the wait.
    return !State.Stopped && What.AskAtOnce && !What.KeepWaiting();
}

void Routine::promise_type::WaitAwaiter::await_suspend(Coroutine) const {
    // Points into the awaiter in the coroutine's frame, so `Run` clears it before it resumes.
    State.Waiting = &What;
    State.WaitingSince = Engine::TheScheduler().Frame;
}

void Routine::promise_type::WaitAwaiter::await_resume() const { State.ThrowFailure(); }

void Routine::promise_type::RoutineAwaiter::await_suspend(Coroutine outer) const { State.Enter(Inner, outer); }

void Routine::promise_type::RoutineAwaiter::await_resume() const { State.ThrowFailure(); }

void Routine::promise_type::EndAwaiter::await_suspend(Coroutine ended) const noexcept {
    // The outermost has no `Outer`, so `Innermost` becomes null and the loop in `Run` ends.
    ended.promise().State->Innermost = ended.promise().Outer;
}

// Thrown again by `await_resume` in the outer routine, or logged by `Run` when there is none.
void Routine::promise_type::unhandled_exception() { State->Failure = std::current_exception(); }

// ---- Running ----

bool RoutineState::IsDue(RoutineWait::Moment moment) {
    if (!Waiting || Waiting->When != moment) return false;
    // A wait begun in frame 7 is first due in frame 8. The other moments have no such limit and
    // can come in the same frame.
    if (moment == RoutineWait::Moment::Frame && WaitingSince == TheScheduler().Frame) return false;
    if (!Waiting->KeepWaiting) return true;
    bool due = true;
    Running = true;  // the question may stop the routine, whose frame holds it
    try {
        due = !Waiting->KeepWaiting();
    } catch (...) {
        // `due` is still true, so the routine resumes and the failure is thrown at its `co_await`.
        Failure = std::current_exception();
    }
    Running = false;
    if (Stopped) Stop();
    return due && !Stopped;
}

void RoutineState::Run() {
    Running = true;
    Waiting = nullptr;
    // One step after the other instead of one inside the other: a routine may await thousands that end at once.
    while (Innermost && !Waiting && !Stopped) Innermost.resume();
    Running = false;
    if (!Innermost) LogFailure();
    if (!Innermost || Stopped) Stop();
}

void RoutineState::Stop() {
    Stopped = true;
    // A frame cannot be destroyed while it executes; `Run` and `IsDue` call this again once they
    // have cleared `Running`.
    if (Running) return;
    Waiting = nullptr;
    // Its destructors may do anything, also stop it again.
    const Routine ended = std::move(Outermost);
}

void RoutineState::LogFailure() {
    try {
        ThrowFailure();
    } catch (...) {
        LogCaught(Owner ? "routine of " + Describe(*Owner) : "detached routine");
    }
}

void RoutineHandle::Stop() {
    if (state_) state_->Stop();
}

bool RoutineHandle::IsRunning() const { return state_ && !state_->Stopped; }

RoutineHandle Scheduler::Start(Routine routine, Component* owner) {
    auto state = std::make_shared<RoutineState>(std::move(routine), owner);
    TheScheduler().Routines.push_back(state);
    // Runs before the caller has the handle. The local pointer keeps the state alive whatever
    // happens to the list meanwhile.
    state->Run();
    return RoutineHandle(state);
}

void Scheduler::BeginFrame(double gameTime) {
    ++TheScheduler().Frame;
    TheScheduler().GameTime = gameTime;
}

void Scheduler::Resume(RoutineWait::Moment moment) {
    auto& routines = TheScheduler().Routines;
    // Those started on the way wait at the end of the list and are not due before the next pass.
    for (size_t i = 0, count = routines.size(); i < count; ++i) {
        const std::shared_ptr<RoutineState>& candidate = routines[i];
        if (!candidate->IsDue(moment)) continue;
        const auto routine = routines[i];  // the list may move
        routine->Run();
    }
    std::erase_if(routines, [](const auto& routine) { return routine->HasEnded(); });
}

void Scheduler::Stop(const Component& owner) {
    auto& routines = TheScheduler().Routines;
    for (size_t i = 0; i < routines.size(); ++i) {
        // The copy keeps the state alive while destructors in the frame run, which may start
        // routines and move the list.
        if (routines[i]->Owner == &owner) std::shared_ptr(routines[i])->Stop();
    }
}

void Scheduler::Reset() {
    TheScheduler().GameTime = 0;
    std::vector<std::shared_ptr<RoutineState>> all;
    // Emptied first, so that a routine started by a destructor joins the new list and not the one
    // walked here.
    all.swap(TheScheduler().Routines);
    for (const auto& routine : all) routine->Stop();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (IsExpired() || !object_->IsActive()) {
        static const Logger log = Logger::Get("Routine");
        log.Error("Inactive, so its routine does not start: " + Describe(*this));
        return {};
    }
    // Set before the start, because the routine runs at once and may call `StopRoutines` itself.
    hasRoutines_ = true;
    return Scheduler::Start(std::move(routine), this);
}

void Component::StopRoutines() {
    if (std::exchange(hasRoutines_, false)) Scheduler::Stop(*this);
}

RoutineHandle StartDetached(Routine routine) { return Scheduler::Start(std::move(routine), nullptr); }

namespace {

Routine CallAfter(double seconds, std::function<void()> callback) {
    co_await Seconds(seconds);
    callback();
}

}  // namespace

void After(double seconds, std::function<void()> callback) { StartDetached(CallAfter(seconds, std::move(callback))); }

}  // namespace Engine
