/*
 * Drives the life cycle of objects with random changes made from inside the hooks. Every hook of a
 * Vandal checks that it was allowed in the present state, then may destroy, switch, move, copy or
 * create objects, which can set off further hooks before the first returns. The test repeats this
 * for 100 seeds, and each one starts its own sequence, so a failure can be repeated from its
 * number. Resetting the loop has to leave no Vandal behind.
 */
#include <random>

#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

/// Does something random to the world in every hook, and checks that its own hooks come in order.
struct Vandal : Component {
    enum class State { New, Woken, Enabled, Disabled, Destroyed };
    static inline std::mt19937 random;
    // Both run on across seeds: depth is back at 0 whenever no hook is running, and hooks sums up
    // all runs.
    static inline int depth = 0, hooks = 0;

    State Now = State::New;
    bool Started = false;

    // A copy made by Instantiate also has to begin as New, whatever its model has been through, or
    // this check fails.
    void OnWake() override { Become(State::Woken, {State::New}); }
    void OnEnable() override { Become(State::Enabled, {State::Woken, State::Disabled}); }
    void OnDisable() override { Become(State::Disabled, {State::Enabled}); }
    // Destruction straight from Woken covers components that were never enabled; an enabled one
    // has to be disabled first.
    void OnDestroy() override { Become(State::Destroyed, {State::Woken, State::Disabled}); }
    void OnStart() override {
        EXPECT_FALSE(std::exchange(Started, true));
        EXPECT_TRUE(IsActive());
        Vandalise();
    }
    void OnFixedStep() override { Step(); }
    void OnFrame() override { Step(); }
    void OnLateFrame() override { Step(); }

    void Become(State next, std::initializer_list<State> before) {
        EXPECT_NE(std::find(before.begin(), before.end(), Now), before.end()) << int(Now) << " to " << int(next);
        // The new state is set before the vandalism, because that may call the next hook of this
        // same component.
        Now = next;
        Vandalise();
    }
    void Step() {
        // No step or frame hook may reach a component before its start or while it is inactive.
        EXPECT_TRUE(Started && IsActive());
        Vandalise();
    }

    static SceneObject* Any() {
        const auto all = SceneObject::FindComponents<Vandal>(Include::Inactive);
        return all.empty() ? nullptr : all[random() % all.size()]->Object();
    }
    static Routine Wander() {
        // Has no end of its own, so the engine has to stop it with StopRoutines or with its
        // component.
        for (;;) {
            Vandalise();
            co_await NextFrame();
        }
    }
    static void Vandalise() {
        ++hooks;
        // Limits the nesting to five acts: one begun at depth 4 raises it to 5, and hooks inside
        // it return here. A third of the remaining calls do nothing.
        if (depth > 4 || random() % 3 == 0) return;
        ++depth;
        Act();
        --depth;
    }
    static void Act() {
        SceneObject* object = Any();
        // Everything may be gone already, as earlier acts can destroy the last Vandal.
        if (!object) return;
        Vandal* vandal = object->GetComponent<Vandal>();
        switch (random() % 14) {
            case 0:
                Destroy(object);
                break;
            case 1:
                DestroyNow(object);
                break;
            case 2:
                Destroy(vandal);
                break;
            case 3:
                DestroyNow(vandal);
                break;
            case 4:
                object->SetActive(!object->ActiveSelf());
                break;
            case 5:
                vandal->SetEnabled(!vandal->Enabled());
                break;
            case 6:
                vandal->StartRoutine(Wander());
                break;
            case 7:
                vandal->StopRoutines();
                break;
            case 8:
                object->SetPosition({1, 2, 3});
                break;
            case 9:
                try {
                    // The new parent is random, so it can be the object itself or one below it,
                    // which SetParent refuses by throwing.
                    object->SetParent(Any());
                } catch (const std::invalid_argument&) {  // below itself
                }
                break;
            case 10:
                object->SetParent(nullptr);
                break;
            // Takes 11, 12 and 13, so three acts in 14 create, against four that destroy. Above 60
            // components creation pauses, or copies of whole trees could grow without bound.
            default:
                if (SceneObject::FindComponents<Vandal>(Include::Inactive).size() > 60) break;
                if (random() % 2) {
                    Instantiate(*object, random() % 2 ? Any() : nullptr);
                } else {
                    SceneObject::Create({}, Any())->AddComponent<Vandal>();
                }
        }
    }
};

}  // namespace

TEST_F(TestWorld, KeepsTheOrderOfHooksWhateverTheyDo) {
    for (unsigned seed = 0; seed < 100; ++seed) {
        Vandal::random.seed(seed);
        for (int i = 0; i < 10; ++i) SceneObject::Create()->AddComponent<Vandal>();
        Step(10);
        // Hooks keep vandalising during the reset, so objects that they create on the way have to
        // go as well.
        Loop::Reset();
        EXPECT_EQ(Vandal::Any(), nullptr) << seed;
        // Stops at the first failing seed, so that later ones do not bury its messages.
        ASSERT_FALSE(HasFailure()) << seed;
    }
    EXPECT_GT(Vandal::hooks, 10'000);
}

}  // namespace Engine
