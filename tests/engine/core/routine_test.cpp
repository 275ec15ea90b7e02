/*
 * Checks when routines start, go on and end. Starting one runs it to its first wait, and
 * Loop::Frame then carries it on from wait to wait. The fixture's counters show how far a routine
 * came and when its frame was destroyed. Coroutine lambdas are kept in named locals, since a
 * coroutine refers to the captures in its lambda and holds no copy.
 */
#include <stdexcept>

#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

struct Owner : Component {};

/// Notes when the frame of a routine goes.
struct Ending {
    int& Count;
    ~Ending() { ++Count; }
};

struct RoutineTest : TestWorld {
    Owner* owner = SceneObject::Create("owner")->AddComponent<Owner>();
    int steps = 0, endings = 0;

    Routine Count(RoutineWait (*wait)()) {
        // As a local of the coroutine it dies with the frame, also when the routine is stopped in
        // the middle of a wait.
        const Ending ending{endings};
        for (;;) {
            ++steps;
            co_await wait();
        }
    }
    Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("expected");
    }
};

}  // namespace

TEST_F(RoutineTest, RunsAtOnceUpToItsFirstWaitThenOncePerFrame) {
    owner->StartRoutine(Count(NextFrame));
    EXPECT_EQ(steps, 1);
    owner->SetEnabled(false);  // does not stop it
    Loop::Frame(0);
    Loop::Frame(0);
    EXPECT_EQ(steps, 3);
}

TEST_F(RoutineTest, EndsForGoodWithItsObjectsActivity) {
    const RoutineHandle routine = owner->StartRoutine(Count(NextFrame));
    owner->Object()->SetActive(false);
    EXPECT_EQ(endings, 1);
    EXPECT_FALSE(routine.IsRunning());
    // On an inactive object the body does not begin at all: steps is still 1 below.
    EXPECT_FALSE(owner->StartRoutine(Count(NextFrame)).IsRunning());
    owner->Object()->SetActive(true);
    Loop::Frame(0);
    EXPECT_EQ(steps, 1);

    owner->StartRoutine(Count(EndOfFrame));
    Destroy(owner);
    EXPECT_EQ(endings, 2);
}

TEST_F(RoutineTest, StopsItselfAtItsNextWait) {
    RoutineHandle self;
    const auto run = [&]() -> Routine {
        // By this wait StartRoutine has returned, so self is set when it is used.
        co_await NextFrame();
        // Stop does not cut off the running code: the next ++steps still happens, but the routine
        // does not come back from the wait after it, though its condition is true.
        self.Stop();
        ++steps;
        co_await Until([] { return true; });
        ++steps;
    };
    self = owner->StartRoutine(run());
    Loop::Frame(0);
    Loop::Frame(0);
    EXPECT_EQ(steps, 1);
}

TEST_F(RoutineTest, AConditionMayStopItsRoutine) {
    const auto stop = [&] {
        owner->StopRoutines();
        // The first call gives 1 > 1, false. A second call would give true and let steps become
        // 100, so the final 1 proves that a stopped routine's condition is not asked again.
        return ++steps > 1;
    };
    const auto run = [&]() -> Routine {
        const Ending ending{endings};
        co_await NextFrame();
        co_await Until(stop);
        steps = 100;
    };
    owner->StartRoutine(run());
    Loop::Frame(0);
    EXPECT_EQ(endings, 1);
    EXPECT_EQ(steps, 1);
}

TEST_F(RoutineTest, AFailureReachesTheWaitingRoutine) {
    std::string caught;
    const auto wait = [&]() -> Routine {
        try {
            // Fail throws one frame later, and the exception comes out of this co_await.
            co_await Fail();
        } catch (const std::exception& failure) {
            caught = failure.what();
        }
        const auto condition = []() -> bool { throw std::runtime_error("condition"); };
        try {
            co_await Until(condition);
        } catch (const std::exception& failure) {
            caught += failure.what();
        }
    };
    const RoutineHandle routine = owner->StartRoutine(wait());
    EXPECT_TRUE(routine.IsRunning());
    Loop::Frame(0);
    EXPECT_EQ(caught, "expectedcondition");
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(RoutineTest, AFailureNobodyWaitsForEndsOnlyTheRoutine) {
    const RoutineHandle failing = owner->StartRoutine(Fail());
    owner->StartRoutine(Count(NextFrame));
    Loop::Frame(0);
    EXPECT_FALSE(failing.IsRunning());
    EXPECT_EQ(steps, 2);
}

TEST_F(RoutineTest, WaitsForGameTimeButAtLeastAFrame) {
    const auto run = [&](double seconds) -> Routine {
        co_await Seconds(seconds);
        ++steps;
    };
    StartDetached(run(0));
    StartDetached(run(1));
    EXPECT_EQ(steps, 0);
    // Zero seconds still take a frame; the other routine needs 0.5 + 0.5 = 1 s.
    Loop::Frame(0.5);
    EXPECT_EQ(steps, 1);
    Loop::Frame(0.5);
    EXPECT_EQ(steps, 2);
}

TEST_F(RoutineTest, WaitsForThousandsThatEndAtOnce) {
    const auto nothing = []() -> Routine { co_return; };
    const auto run = [&]() -> Routine {
        // Waits that end at once must not nest on the stack, or 100,000 of them could overflow it.
        for (; steps < 100'000; ++steps) co_await nothing();
    };
    EXPECT_FALSE(owner->StartRoutine(run()).IsRunning());
    EXPECT_EQ(steps, 100'000);
}

TEST_F(RoutineTest, CallsBackAfterATimeThoughItsObjectIsGone) {
    After(1, [&] { ++steps; });
    DestroyNow(owner->Object());
    Loop::Frame(0.5);
    EXPECT_EQ(steps, 0);
    Loop::Frame(0.5);
    Loop::Frame(1);
    EXPECT_EQ(steps, 1);
}

}  // namespace Engine
