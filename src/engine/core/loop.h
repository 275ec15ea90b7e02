#pragma once

#include <functional>

namespace Engine {

/// One pass drives everything, on the main thread:
///   1. scene changes that are due, completed operations, routines that wait for them
///   2. input; starts that are due
///   3. fixed steps, 0 to 8 (more lag is dropped with a warning): starts, `OnFixedStep`, contacts
///   4. pointer events, `OnFrame`, routines that are due
///   5. animators with their events, particles
///   6. `OnLateFrame`, layout, picture
///   7. routines waiting for the end of the frame, removal of destroyed objects
/// Within a step components run by their type's order number, then by age.
class Loop {
public:
    /// One pass by hand, as if so many seconds had gone by: tests need no waiting. From then until `Reset` the
    /// `Clock` moves only with these passes.
    static void Frame(double seconds);
    /// Passes until `Quit`, at the target rate; with a target of -1 one per fixed step, sleeping in between.
    static void Run();
    /// From any thread. The pass goes on to its end; then all components get `OnQuit`, and all objects are destroyed.
    static void Quit();

    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);
    /// From now on `Run` makes one pass per fixed step and does not sleep: for replays.
    static void RunAtFullSpeed();

    /// Where the layers above the core take part in a pass.
    enum class Stage { Completions, Input, Contacts, Pointers, Animation, Layout, Draw, FrameEnd };
    /// Stages run their steps in the order added; each has a barrier. Call it once, at start (from a static object).
    static void AddStep(Stage stage, std::function<void()> step);

    /// Pauses or focuses the application: tells all woken components.
    static void SetPaused(bool paused);
    static void SetFocused(bool focused);
    /// While it is stopped, passes take no time of the game, and so have no fixed steps.
    static bool IsTimeStopped();
    static void SetTimeStopped(bool stopped);

    /// Destroys every object and scene and forgets all waiting work, for the next test.
    static void Reset();

private:
    static void Pass(double seconds);
};

}  // namespace Engine
