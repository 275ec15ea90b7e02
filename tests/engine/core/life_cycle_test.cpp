#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

std::vector<std::string> calls;

struct Witness : Component {
    void Note(const char* hook) { calls.push_back(Object()->Name() + "." + hook); }
    void OnWake() override { Note("wake"); }
    void OnEnable() override { Note("enable"); }
    void OnDisable() override { Note("disable"); }
    void OnStart() override { Note("start"); }
    void OnFixedStep() override { Note("fixed"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDestroy() override { Note("destroy"); }
};

class LifeCycleTest : public TestWorld {
protected:
    /// What was called since the last question.
    static std::vector<std::string> Calls() { return std::exchange(calls, {}); }
    ~LifeCycleTest() override {
        Loop::Reset();
        calls.clear();
    }
    using Names = std::vector<std::string>;
};

}  // namespace

TEST_F(LifeCycleTest, WakesInsideTheCreatingCallAndStartsBeforeTheFirstStep) {
    SceneObject* object = SceneObject::Create("a");
    object->AddComponent<Witness>();
    EXPECT_EQ(Calls(), (Names{"a.wake", "a.enable"}));
    Step();
    EXPECT_EQ(Calls(), (Names{"a.start", "a.fixed", "a.frame", "a.late"}));
    Destroy(object);
    EXPECT_EQ(Calls(), Names{});
    Step();
    EXPECT_EQ(Calls(), (Names{"a.disable", "a.destroy"}));
}

}  // namespace Engine
