#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>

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
// GCC 12 can destroy a capturing lambda twice when it is written inside an expression with co_await: name it first.
namespace Engine {

class Component;

/// Something a routine can wait for: asked once per frame, the first time at once.
class Waitable {
public:
    virtual ~Waitable() = default;
    virtual bool KeepWaiting() = 0;
};

class Routine {
public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : coroutine_(std::exchange(other.coroutine_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(coroutine_, other.coroutine_);
        return *this;
    }
    ~Routine();

    /// Lets a routine wait for another one, which runs under the same owner.
    auto operator co_await() &&;

private:
    friend struct RoutineAccess;
    explicit Routine(Coroutine coroutine) : coroutine_(coroutine) {}
    Coroutine coroutine_;
};

struct RoutineState;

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
