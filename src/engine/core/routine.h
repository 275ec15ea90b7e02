#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <utility>

// Routines wait and resume across frames, on the main thread:
//
//     Routine Door::OpenSlowly() {
//         co_await NextFrame();
//         co_await Seconds(2);                          // game time, at least until the next frame
//         co_await Until([this] { return unlocked_; }); // tested once per frame, the first time at once
//         co_await Scenes::Load("Garden", LoadMode::Additive);
//         co_await Creak();                             // another routine; its failure arrives here
//         co_await EndOfFrame();
//     }
//     door->StartRoutine(door->OpenSlowly());
//
// A routine copies its parameters but not what they refer to: whatever is passed by reference, and a lambda that is
// itself a routine with captures, must live until the routine ends.
//
// GCC 12 can destroy a capturing lambda twice when it is written inside an expression with co_await: name it first.
namespace Engine {

class Component;
struct RoutineState;

/// Something a routine can wait for: asked once per frame, the first time at once. Failures of the question arrive in
/// the routine.
class Waitable {
public:
    virtual ~Waitable() = default;
    virtual bool KeepWaiting() = 0;
};

/// What a routine waits for; made by the functions below.
struct RoutineWait {
    /// The place in a frame where the routine goes on (loop.h).
    enum class Moment { Completions, Frame, FrameEnd };

    Moment When = Moment::Frame;
    bool AskAtOnce = false;
    std::function<bool()> KeepWaiting;  // none: until the moment comes
};

RoutineWait NextFrame();
RoutineWait EndOfFrame();
RoutineWait Seconds(double seconds);
RoutineWait Until(std::function<bool()> condition);

class Routine {
public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : coroutine_(std::exchange(other.coroutine_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(coroutine_, other.coroutine_);
        return *this;
    }
    ~Routine() {
        if (coroutine_) coroutine_.destroy();
    }

private:
    friend struct RoutineState;
    explicit Routine(Coroutine coroutine) : coroutine_(coroutine) {}
    Coroutine coroutine_;
};

/// What the compiler asks of a coroutine. The state belongs to the outermost routine and knows the innermost one, which
/// alone runs or waits.
struct Routine::promise_type {
    struct WaitAwaiter {
        RoutineState& State;
        RoutineWait What;

        bool await_ready() const;
        void await_suspend(Coroutine) const;
        void await_resume() const;
    };
    struct RoutineAwaiter {
        RoutineState& State;
        Routine Inner;

        bool await_ready() const { return false; }
        void await_suspend(Coroutine outer) const;
        void await_resume() const;
    };
    struct EndAwaiter {
        bool await_ready() const noexcept { return false; }
        void await_suspend(Coroutine ended) const noexcept;
        void await_resume() const noexcept {}
    };

    RoutineState* State = nullptr;  // set when it starts
    Coroutine Outer;                // goes on when this one ends

    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    EndAwaiter final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();

    WaitAwaiter await_transform(RoutineWait wait) { return {*State, std::move(wait)}; }
    /// The routine keeps what it waits for alive; none is nothing to wait for.
    WaitAwaiter await_transform(std::shared_ptr<Waitable> waitable);
    RoutineAwaiter await_transform(Routine inner) { return {*State, std::move(inner)}; }
};

/// Stops or watches a started routine; dropping the handle changes nothing. Stopping an ended one does nothing; a
/// routine that stops itself runs on to its next wait.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : state_(std::move(state)) {}

    void Stop();
    bool IsRunning() const;

private:
    std::shared_ptr<RoutineState> state_;
};

/// Runs without an owner, until it ends.
RoutineHandle StartDetached(Routine routine);

/// Calls back on the main thread after so many seconds of game time, up to a day.
void After(double seconds, std::function<void()> callback);

bool IsMainThread();

}  // namespace Engine
