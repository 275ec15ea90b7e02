#pragma once

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/core/time.h"

namespace Engine {

/// An empty world before and after every test.
class TestWorld : public testing::Test {
protected:
    TestWorld() { Loop::Reset(); }
    ~TestWorld() override { Loop::Reset(); }

    /// Passes of the loop with one fixed step each.
    static void Step(int count = 1) {
        for (int i = 0; i < count; ++i) Loop::Frame(Time::StepLength());
    }
};

}  // namespace Engine
