/*
 * Checks that pool timers call back off the main thread, repeat, and can be cancelled from inside
 * or during a call, with promises ordering the threads.
 */
#include "engine/core/pool_timer.h"

#include <gtest/gtest.h>

#include <future>

#include "engine/core/routine.h"

namespace Engine {

TEST(PoolTimer, CallsBackOnAnotherThread) {
    std::promise<bool> onMain;
    const PoolTimer timer = PoolTimer::Once(0.001, [&] { onMain.set_value(IsMainThread()); });
    EXPECT_FALSE(onMain.get_future().get());
}

TEST(PoolTimer, RepeatsUntilItEndsItself) {
    std::promise<void> ready, third;
    PoolTimer timer;
    int calls = 0;
    // The first call may come before the assignment to timer is done, so each call waits until
    // ready is set.
    timer = PoolTimer::Every(0.001, [&, go = ready.get_future().share()] {
        go.wait();
        if (++calls < 3) return;
        timer.Cancel();
        third.set_value();
    });
    ready.set_value();
    third.get_future().wait();
    EXPECT_EQ(calls, 3);
}

TEST(PoolTimer, EndingNeverWaitsForARunningCall) {
    std::promise<void> running, cancelled, done;
    PoolTimer timer = PoolTimer::Once(0, [&] {
        running.set_value();
        cancelled.get_future().wait();
        done.set_value();
    });
    running.get_future().wait();
    // The callback goes on only after Cancel has returned, so a Cancel that waited for it would
    // hang here.
    timer.Cancel();
    cancelled.set_value();
    // Keeps the promises alive until the callback has reached its last use of them.
    done.get_future().wait();
}

}  // namespace Engine
