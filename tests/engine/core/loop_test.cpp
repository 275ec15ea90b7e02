#include "engine/core/loop.h"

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
        SceneObject::Create()->AddComponent<Clockwork>();
    }
};

}  // namespace

TEST_F(LoopTest, MakesTheFixedStepsThatAreDue) {
    const struct {
        double Seconds;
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

TEST_F(LoopTest, RunsOneFramePerStepUntilItQuits) {
    Loop::SetTargetFrameRate(-1);
    Loop::Run();
    Loop::SetTargetFrameRate(60);
    EXPECT_EQ(fixedSteps, 3);
    EXPECT_EQ(frames, -1);
    EXPECT_EQ(SceneObject::FindComponent<Clockwork>(), nullptr);
}

}  // namespace Engine
