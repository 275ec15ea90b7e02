/*
 * Checks how scenes are loaded, replaced and unloaded. Requests to Scenes are carried out in the
 * next Loop::Frame, where the source set by the fixture creates the objects of a scene. Main
 * components and subscriptions write into one global list of hooks, and tests compare the order of
 * its entries. Taking the list empties it, which separates the hooks of one phase from those of
 * the next.
 */
#include "engine/core/scenes.h"

#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

using Hooks = std::vector<std::string>;
Hooks hooks;
Hooks TakeHooks() { return std::exchange(hooks, {}); }

struct Main : Component {
    void Note(const char* hook) { hooks.push_back(Object()->Scene()->Name() + " " + hook); }
    void OnWake() override { Note("wakes"); }
    void OnStart() override {
        Note("starts");
        // The new object joins the scene of its creator even when another scene is active. It has
        // no Main, so it adds no hooks.
        EXPECT_EQ(SceneObject::Create()->Scene(), Object()->Scene());
    }
    void OnDestroy() override { Note("ends"); }
};

/// Every scene but "missing" holds two objects.
struct ScenesTest : TestWorld {
    ScenesTest() {
        hooks.clear();
        Scenes::SetSource([](std::string_view name) {
            // Thrown before an object is made, so a failed load has nothing to clear away.
            if (name == "missing") throw std::runtime_error("expected: no such scene");
            SceneObject::Create("one")->AddComponent<Main>();
            SceneObject::Create("two")->AddComponent<Main>();
        });
    }
    ~ScenesTest() override { Scenes::SetSource({}); }
};

}  // namespace

TEST_F(ScenesTest, OpensStepByStep) {
    const Subscription loaded =
        Scenes::Loaded().Subscribe([](const Scene& scene, LoadMode) { hooks.push_back(scene.Name() + " loaded"); });
    const auto load = Scenes::Load("garden", LoadMode::Additive);
    const Subscription completed = load->Completed.Subscribe([] { hooks.push_back("completed"); });
    const auto wait = [&]() -> Routine {
        co_await load;
        hooks.push_back("routine");
    };
    StartDetached(wait());
    // Nothing has happened yet, so subscribing after the Load call is still in time.
    EXPECT_EQ(TakeHooks(), Hooks{});
    EXPECT_FALSE(Scenes::IsLoaded("garden"));

    Loop::Frame(0);
    // The loaded event, the completion and the waiting routine come after the objects wake but
    // before they start.
    EXPECT_EQ(TakeHooks(), (Hooks{"garden wakes", "garden wakes", "garden loaded", "completed", "routine",
                                  "garden starts", "garden starts"}));
    EXPECT_TRUE(load->Done && Scenes::IsLoaded("garden"));
    EXPECT_NE(Scenes::Active(), Scenes::Find("garden"));
}

TEST_F(ScenesTest, OpensSeveralInTheOrderAsked) {
    Scenes::Load("server", LoadMode::Additive);
    Scenes::Load("client", LoadMode::Additive);
    Loop::Frame(0);
    // The first scene starts before the second one wakes, although both open in the same frame.
    EXPECT_EQ(TakeHooks(), (Hooks{"server wakes", "server wakes", "server starts", "server starts", "client wakes",
                                  "client wakes", "client starts", "client starts"}));
}

TEST_F(ScenesTest, ASingleLoadReplacesAllThatIsNotKept) {
    Scenes::Load("lobby");
    Loop::Frame(0);
    TakeHooks();
    Ref<SceneObject> kept = SceneObject::Create("kept"), old = SceneObject::Find("one");
    Scenes::KeepAlive(kept.Get());
    Hooks changes;
    const Subscription changed = Scenes::ActiveChanged().Subscribe(
        [&](Scene* from, Scene* to) { changes.push_back(from->Name() + " to " + to->Name()); });

    const auto load = Scenes::Load("match");
    // A second request for a pending load gets the same operation, so the hooks below come from
    // one load.
    EXPECT_EQ(Scenes::Load("match"), load);
    EXPECT_TRUE(old);  // the code behind the call goes on with living objects
    Loop::Frame(0);
    EXPECT_EQ(TakeHooks(),
              (Hooks{"lobby ends", "lobby ends", "match wakes", "match wakes", "match starts", "match starts"}));
    // The reference old turned empty when its object was destroyed with lobby; KeepAlive spared
    // the other object.
    EXPECT_TRUE(kept && !old);
    EXPECT_EQ(changes, Hooks{"lobby to match"});
    EXPECT_FALSE(Scenes::IsLoaded("lobby"));
}

TEST_F(ScenesTest, NewObjectsBelongToTheActiveScene) {
    Scenes::Load("lobby");
    Scenes::Load("match", LoadMode::Additive);
    Loop::Frame(0);
    Scene *lobby = Scenes::Find("lobby"), *match = Scenes::Find("match");
    EXPECT_EQ(SceneObject::Create()->Scene(), lobby);
    Scenes::SetActive(match);
    EXPECT_EQ(SceneObject::Create()->Scene(), match);
    // The active scene is the one that goes, so lobby has to become active again.
    Scenes::Unload("match");
    Loop::Frame(0);
    EXPECT_EQ(Scenes::Active(), lobby);
    EXPECT_THROW(Scenes::SetActive(nullptr), std::invalid_argument);
}

TEST_F(ScenesTest, AFailedLoadCostsNothingAndReachesTheRoutine) {
    Ref<SceneObject> object = SceneObject::Create();
    std::string failure;
    const auto wait = [&]() -> Routine {
        try {
            co_await Scenes::Load("missing");
        } catch (const std::exception& caught) {
            failure = caught.what();
        }
    };
    StartDetached(wait());
    Loop::Frame(0);
    // A load that succeeds in this mode would have replaced the object; the failure left it alive.
    EXPECT_TRUE(object);
    EXPECT_EQ(failure, "expected: no such scene");
}

TEST_F(ScenesTest, DoesTheLatestThatWasAsked) {
    Scenes::Load("garden", LoadMode::Additive);
    Scenes::Unload("garden");
    Scenes::Load("garden", LoadMode::Additive);
    Scenes::Unload("garden");
    Loop::Frame(0);
    // Of four requests made before one frame, the last one wins.
    EXPECT_FALSE(Scenes::IsLoaded("garden"));
}

TEST_F(ScenesTest, UnloadsOnceHoweverOftenAsked) {
    Scenes::Load("garden", LoadMode::Additive);
    Loop::Frame(0);
    TakeHooks();
    Scenes::Unload("garden");
    Scenes::Unload("garden");
    Loop::Frame(0);
    // The scene is gone already; the request still completes, and no further hooks run.
    const auto late = Scenes::Unload("garden");
    Loop::Frame(0);
    EXPECT_TRUE(late->Done);
    EXPECT_EQ(TakeHooks(), (Hooks{"garden ends", "garden ends"}));
}

}  // namespace Engine
