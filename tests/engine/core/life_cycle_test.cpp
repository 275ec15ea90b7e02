/*
 * Pins down which hooks a component receives, in what order and inside which call. A Witness
 * writes each hook to a shared list before it runs the action a test has stored for it, so a test
 * can change the world from within a hook. TakeCalls returns the list and empties it, and each
 * comparison covers what has happened since the last one. Step runs fixed steps and a frame, while
 * Loop::Frame(0) runs a frame in which no time passes and so no fixed step.
 */
#include <functional>

#include "engine/core/scene_object.h"
#include "engine/core/scene_object_access.h"
#include "engine/core/scenes.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

using Calls = std::vector<std::string>;
Calls calls;
Calls TakeCalls() { return std::exchange(calls, {}); }

/// Notes every hook as "object.hook" and does what a test asks for inside it.
struct Witness : Component {
    std::map<std::string, std::function<void(Witness&)>> Do;

    void Note(const std::string& hook) {
        calls.push_back(Object()->Name() + "." + hook);
        // The call is noted first, so a throwing action still counts. An action must not remove
        // its own entry from Do, since it would destroy the function that is running.
        if (const auto action = Do.find(hook); action != Do.end()) action->second(*this);
    }
    void OnWake() override { Note("wake"); }
    void OnEnable() override { Note("enable"); }
    void OnDisable() override { Note("disable"); }
    void OnStart() override { Note("start"); }
    void OnFixedStep() override { Note("fixed"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDestroy() override { Note("destroy"); }
    void OnPause(bool paused) override { Note(paused ? "pause" : "resume"); }
};

/// Notes only when it starts, before everybody else.
struct Early : Component {
    // The lower number starts first, ahead of components that are older.
    static constexpr int Order = -100;
    void OnStart() override { calls.push_back(Object()->Name() + ".early start"); }
};

struct LifeCycleTest : TestWorld {
    // The list is global and may still hold calls from the test before.
    LifeCycleTest() { calls.clear(); }

    static Witness* Add(const char* name, SceneObject* parent = nullptr) {
        return SceneObject::Create(name, parent)->AddComponent<Witness>();
    }
    /// An inactive object, so that a test can prepare its components before they wake.
    static SceneObject* Asleep(const char* name, SceneObject* parent = nullptr) {
        SceneObject* object = SceneObject::Create(name, parent);
        object->SetActive(false);
        return object;
    }
};

}  // namespace

TEST_F(LifeCycleTest, WakesInsideTheCreatingCallAndStartsBeforeTheFirstStep) {
    SceneObject* object = Add("a")->Object();
    EXPECT_EQ(TakeCalls(), (Calls{"a.wake", "a.enable"}));
    Step();
    EXPECT_EQ(TakeCalls(), (Calls{"a.start", "a.fixed", "a.frame", "a.late"}));
    // Destroy only marks the object; its hooks wait for the next step, where it gets no more
    // frames.
    Destroy(object);
    EXPECT_EQ(TakeCalls(), Calls{});
    Step();
    EXPECT_EQ(TakeCalls(), (Calls{"a.disable", "a.destroy"}));
}

TEST_F(LifeCycleTest, WakesATreeFromTheTopAndStartsByOrderThenAge) {
    // A template and what hangs below it stay asleep, even through a step.
    SceneObject* template_ = SceneObjectAccess::CreateTemplate("t");
    template_->AddComponent<Witness>();
    SceneObject* child = SceneObject::Create("child", template_);
    child->AddComponent<Witness>();
    child->AddComponent<Early>();
    Step();
    EXPECT_EQ(TakeCalls(), Calls{});

    Instantiate(*template_);
    // Each component is woken and enabled in one go before its child's turn; no round of wakes
    // comes first.
    EXPECT_EQ(TakeCalls(), (Calls{"t(Clone).wake", "t(Clone).enable", "child.wake", "child.enable"}));
    Loop::Frame(0);
    // Early was added last and sits on the child, yet its order puts it first. The two witnesses
    // share one order, so the older starts first.
    EXPECT_EQ(TakeCalls(), (Calls{"child.early start", "t(Clone).start", "child.start", "t(Clone).frame", "child.frame",
                                  "t(Clone).late", "child.late"}));
    DestroyNow(template_);
}

TEST_F(LifeCycleTest, AnObjectThatDeactivatesItsChildrenKeepsThemFromWaking) {
    SceneObject* parent = Asleep("parent");
    // The parent's wake runs before the tree below is visited, so the children it switches off are
    // passed over and wake later, when activated themselves.
    parent->AddComponent<Witness>()->Do["wake"] = [](Witness& self) {
        for (SceneObject* child : self.Object()->Children()) child->SetActive(false);
    };
    SceneObject* child = Add("child", parent)->Object();
    parent->SetActive(true);
    EXPECT_EQ(TakeCalls(), (Calls{"parent.wake", "parent.enable"}));
    child->SetActive(true);
    EXPECT_EQ(TakeCalls(), (Calls{"child.wake", "child.enable"}));
}

TEST_F(LifeCycleTest, FollowsEnabledAndActiveInsideTheCall) {
    Witness* witness = Add("a");
    TakeCalls();
    witness->SetEnabled(false);
    // The component is already disabled, so switching its object off and on adds no calls.
    witness->Object()->SetActive(false);
    witness->Object()->SetActive(true);
    EXPECT_EQ(TakeCalls(), Calls{"a.disable"});
    Step();
    EXPECT_EQ(TakeCalls(), Calls{});  // not even started
    // Enabling calls the hook at once, but the missing start waits for the next frame.
    witness->SetEnabled(true);
    Loop::Frame(0);
    EXPECT_EQ(TakeCalls(), (Calls{"a.enable", "a.start", "a.frame", "a.late"}));
}

TEST_F(LifeCycleTest, AHandlerThatDestroysItsObjectRunsOnSafely) {
    Witness* witness = Add("a");
    Ref<SceneObject> object = witness->Object();
    Ref<Witness> component = witness;
    SceneObject* child = SceneObject::Create("child", witness->Object());
    witness->Do["frame"] = [&](Witness& self) {
        Destroy(self.Object());
        // References turn empty as soon as Destroy is called, also those to components and
        // children, and searches no longer find the object.
        EXPECT_FALSE(object || component || Ref<SceneObject>(child));
        EXPECT_EQ(SceneObject::Find("a"), nullptr);
        EXPECT_EQ(SceneObject::FindComponent<Witness>(Include::Inactive), nullptr);
        // The memory lives on until the hook has returned, so the handler may go on using its own
        // object.
        EXPECT_EQ(self.Object()->Name(), "a");
    };
    Loop::Frame(0);
    // No late hook follows in that frame, and the destruction comes at its end.
    EXPECT_EQ(TakeCalls(), (Calls{"a.wake", "a.enable", "a.start", "a.frame", "a.disable", "a.destroy"}));
}

TEST_F(LifeCycleTest, LateAndImmediateDestructionOfOneComponentMeet) {
    Witness* witness = Add("a");
    SceneObject* object = witness->Object();
    TakeCalls();
    Destroy(witness);
    EXPECT_EQ(object->GetComponent<Witness>(), nullptr);
    // Does not wait for the step that Destroy had planned, and the hooks run here once.
    DestroyNow(witness);
    EXPECT_EQ(TakeCalls(), (Calls{"a.disable", "a.destroy"}));
    // Neither repeated requests nor the step that serves the delayed ones may run the hooks again.
    Destroy(witness);
    DestroyNow(object);
    DestroyNow(object);
    Step();
    EXPECT_EQ(TakeCalls(), Calls{});
}

TEST_F(LifeCycleTest, WhatADyingObjectCreatesBelowItselfDiesWithIt) {
    Witness* witness = Add("a");
    Ref<SceneObject> late;
    // The new object hangs below one that is dying, so it is gone when DestroyNow returns and its
    // witness never even wakes.
    witness->Do["destroy"] = [&](Witness& self) { late = Add("late", self.Object())->Object(); };
    TakeCalls();
    DestroyNow(witness->Object());
    EXPECT_FALSE(late);
    Step();
    EXPECT_EQ(TakeCalls(), (Calls{"a.disable", "a.destroy"}));
}

TEST_F(LifeCycleTest, DestroysAfterATime) {
    Ref<SceneObject> object = SceneObject::Create();
    Destroy(object.Get(), 1);
    // 0.75 and 0.25 are exact in binary, so their sum is exactly 1, and the object goes in the
    // very frame that reaches its time.
    Loop::Frame(0.75);
    EXPECT_TRUE(object);
    Loop::Frame(0.25);
    EXPECT_FALSE(object);
}

TEST_F(LifeCycleTest, AThrowingHookChangesNothingElse) {
    const auto fail = [](Witness&) { throw std::runtime_error("expected"); };
    SceneObject* object = Asleep("a");
    // Eight components fail in one hook each, so every hook has one failure and seven witnesses
    // that must still be called.
    for (const char* hook : {"wake", "enable", "start", "fixed", "frame", "late", "disable", "destroy"}) {
        object->AddComponent<Witness>()->Do[hook] = fail;
    }
    object->SetActive(true);
    Step();
    Destroy(object);
    Step();
    const Calls all = TakeCalls();
    for (const char* hook : {"wake", "enable", "start", "fixed", "frame", "late", "disable", "destroy"}) {
        // Eight calls for each hook also show that a failed wake or start does not cost a
        // component its later hooks.
        EXPECT_EQ(std::count(all.begin(), all.end(), "a." + std::string(hook)), 8) << hook;
    }
}

TEST_F(LifeCycleTest, AStepMayCreateActivateAndDestroyAnything) {
    Witness* first = Add("first");
    Witness* second = Add("second");
    Add("third");
    // The list of components changes while the frame is walking over it: one joins, one leaves and
    // returns, and one is destroyed.
    first->Do["frame"] = [&](Witness&) {
        Add("new");
        second->SetEnabled(false);
        second->SetEnabled(true);
        DestroyNow(SceneObject::Find("third"));
    };
    Loop::Frame(0);
    TakeCalls();
    first->Do.clear();
    Loop::Frame(0);
    // The new object starts only in the frame after its creation. The component that was switched
    // off and on is called once, in its old place, and does not start again.
    EXPECT_EQ(TakeCalls(), (Calls{"new.start", "first.frame", "second.frame", "new.frame", "first.late", "second.late",
                                  "new.late"}));
}

TEST_F(LifeCycleTest, TellsOfPausesToAllThatWoke) {
    // This one woke before it was disabled, so it hears of the pause, while b has never woken and
    // hears nothing.
    Add("a")->SetEnabled(false);
    Asleep("b")->AddComponent<Witness>();
    TakeCalls();
    Loop::SetPaused(true);
    EXPECT_EQ(TakeCalls(), Calls{"a.pause"});
}

}  // namespace Engine
