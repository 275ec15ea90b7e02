/*
 * Checks how Loop turns elapsed time into fixed steps and frames. A Clockwork component counts its
 * calls in globals, which the fixture zeroes before each test, and asks to quit in its third
 * frame. Tests either drive frames by hand with Loop::Frame or let Loop::Run go on until that
 * quit. Step length and target frame rate are put back after use, because later tests share them.
 */
#include "engine/core/loop.h"

#include <thread>

#include "engine/core/engine_log.h"
#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

int fixedSteps, frames;
float stepTime, frameTime;

struct Clockwork : Component {
    void OnFixedStep() override {
        ++fixedSteps;
        stepTime = Time::GameTime();
        EXPECT_EQ(Time::FrameTime(), Time::StepLength());
    }
    void OnFrame() override {
        if (++frames == 3) Loop::Quit();
        frameTime = Time::GameTime();
    }
    void OnQuit() override { frames = -1; }
};

struct LoopTest : TestWorld {
    LoopTest() {
        fixedSteps = frames = 0;
        stepTime = frameTime = 0;
        SceneObject::Create()->AddComponent<Clockwork>();
    }
};

}  // namespace

TEST_F(LoopTest, MakesTheFixedStepsThatAreDue) {
    const struct {
        double Seconds;
        // With steps of 1/32 s, 0.02 is too short, 0.04 holds one step and 0.0625 completes the
        // second. 0.25 s makes 8 steps, and 10 s makes no more than 8; the rest is dropped, as the
        // next 0.03125 makes just one.
        int Steps;
    } cases[] = {{0.02, 0}, {0.02, 1}, {0.0225, 1}, {0.25, 8}, {10, 8}, {0.03125, 1}};
    for (const auto& [seconds, steps] : cases) {
        fixedSteps = 0;
        Loop::Frame(seconds);
        EXPECT_EQ(fixedSteps, steps) << seconds;
        EXPECT_LE(stepTime, frameTime);
        EXPECT_GT(stepTime, frameTime - Time::StepLength());
    }
}

TEST_F(LoopTest, AStepOfAnyLengthComesWithItsFrame) {
    // These lengths have no exact binary form, yet their rounded sums must not push a step into
    // the next frame.
    for (const double length : {0.05, 1 / 30., 0.01}) {
        Loop::Reset();
        SceneObject::Create()->AddComponent<Clockwork>();
        Time::SetStepLength(length);
        fixedSteps = 0;
        for (int i = 1; i <= 100; ++i) {
            Loop::Frame(length);
            ASSERT_EQ(fixedSteps, i) << length;
        }
    }
    Time::SetStepLength(1 / 32.);
}

TEST_F(LoopTest, TellsWhatItSkips) {
    struct Sleeper : Component {
        // Sleeping 20 ms against steps of 1 ms puts Run about 20 steps behind, which it has to
        // tell.
        void OnStart() override { std::this_thread::sleep_for(std::chrono::milliseconds(20)); }
    };
    std::vector<std::string> told;
    const auto subscription = EngineLog::Subscribe([&](const auto& text, const auto&, auto) { told.push_back(text); });
    Loop::Frame(1);
    EXPECT_EQ(told.size(), 1u);

    SceneObject::Create()->AddComponent<Sleeper>();
    Time::SetStepLength(0.001);
    Loop::SetTargetFrameRate(-1);
    // The frame above has counted one already; from zero, Run gets three.
    frames = 0;
    Loop::Run();
    Loop::SetTargetFrameRate(60);
    Time::SetStepLength(1 / 32.);
    EXPECT_GE(told.size(), 2u);
}

TEST_F(LoopTest, RunsOneFramePerStepUntilItQuits) {
    Loop::SetTargetFrameRate(-1);
    Loop::Run();
    Loop::SetTargetFrameRate(60);
    EXPECT_EQ(fixedSteps, 3);
    EXPECT_EQ(frames, -1);
    EXPECT_EQ(SceneObject::FindComponent<Clockwork>(), nullptr);
}

TEST(LoopByHand, MovesTheClockWithItsFrames) {
    Loop::Frame(0);
    const double steady = Clock::Steady();
    const DateTime utc = Clock::UtcNow();
    // 40 * 0.25 = 10 s pass on both clocks, however little real time the loop takes.
    for (int i = 0; i < 40; ++i) Loop::Frame(0.25);
    EXPECT_NEAR(Clock::Steady() - steady, 10, 1e-6);
    EXPECT_EQ(Clock::UtcNow().SecondsSince(utc), 10);
    Loop::Reset();
}

}  // namespace Engine
