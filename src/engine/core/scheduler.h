#pragma once

#include "engine/core/routine.h"

namespace Engine {

/// Resumes the routines that are due, in the order in which they were started. For the loop and the life cycle.
class Scheduler {
public:
    /// Waits that began in a frame are over in a later one at the earliest.
    static void BeginFrame(double gameTime);
    static void Resume(RoutineWait::Moment moment);

    /// `owner` is null for a detached routine.
    static RoutineHandle Start(Routine routine, Component* owner);
    /// Ends all routines of a component; their destructors run inside the call.
    static void Stop(const Component& owner);
    static void Reset();
};

}  // namespace Engine
