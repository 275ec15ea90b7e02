/*
 * Drives an Animator by frames of given lengths and checks its current state, the events it raises
 * and where it puts the parts of a model. AnimatorTest builds a set of two states, which a test
 * may change before Load hands it to the animator. Events reach Listener through the two
 * AnimationOperation constants and end in the shared list heard. Heard returns that list and
 * empties it, so an expectation covers only what came since the last call.
 */
#include "engine/animation/animator.h"

#include "engine/animation/animation_operation.h"
#include "engine/assets/memory_store.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

std::vector<std::string> heard;

struct Listener : Component {
    void OnAnimationCallback(const std::string& text) {
        heard.push_back(text);
        if (text == "fail") throw std::runtime_error("a listener failed");
        if (text == "off") Object()->SetActive(false);
    }
    void LoadMap() { heard.push_back("LoadMap"); }
};
static_assert(Registered<Listener>);
// Ties the name that an event carries to the method it calls. LoadMap takes no text, so its event
// can leave the text out.
const AnimationOperation callback("OnAnimationCallback", &Listener::OnAnimationCallback);
const AnimationOperation loadMap("LoadMap", &Listener::LoadMap);

Owned<AnimationState> State(std::string name, float length, std::vector<AnimationEvent> events = {}) {
    auto state = std::make_unique<AnimationState>();
    state->Name = std::move(name);
    state->Length = length;
    state->Events = std::move(events);
    return state;
}

class AnimatorTest : public TestWorld {
protected:
    /// "Idle", and "Open", started by the trigger "Opens" and followed by "Idle".
    AnimatorTest() {
        set_.States.push_back(State("Idle", 0));
        // The later event stands first, yet the tests hear LoadMap before late: the times decide
        // the order, not the places in the list.
        set_.States.push_back(State("Open", 1, {{0.75f, "OnAnimationCallback", "late"}, {0, "LoadMap"}}));
        open_ = set_.States.back().get();
        open_->On = "Opens";
        open_->Next = "Idle";
        object_ = SceneObject::Create("hatch");
        object_->AddComponent<Listener>();
        animator_ = object_->AddComponent<Animator>();
    }
    ~AnimatorTest() override {
        // Runs while set_ still exists, whose address the animator was given. The list is cleared
        // afterwards and so loses whatever was heard during the reset, too.
        Loop::Reset();
        heard.clear();
    }

    void Load() {
        for (auto& state : set_.States) state->OnLoaded();
        set_.OnLoaded();
        animator_->SetSet(&set_);
    }
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    std::string CurrentName() { return animator_->CurrentState() ? animator_->CurrentState()->Name : ""; }
    using Texts = std::vector<std::string>;

    AnimationSet set_;
    AnimationState* open_;
    SceneObject* object_;
    Animator* animator_;
};

}  // namespace

TEST_F(AnimatorTest, ActsOnATriggerAtTheNextAdvance) {
    Load();
    animator_->SetTrigger("Opens");
    animator_->SetTrigger("Unknown");
    EXPECT_EQ(CurrentName(), "Idle");
    // Takes Open to 0.5, past LoadMap at 0 but short of late at 0.75. The next half second reaches
    // the length of 1 and leads on to Idle.
    Loop::Frame(0.5);
    EXPECT_EQ(CurrentName(), "Open");
    EXPECT_EQ(Heard(), (Texts{"LoadMap"}));
    Loop::Frame(0.5);
    EXPECT_EQ(CurrentName(), "Idle");
    EXPECT_EQ(Heard(), (Texts{"late"}));
    Loop::Frame(5);
    EXPECT_EQ(Heard(), Texts{});
}

TEST_F(AnimatorTest, RaisesEachEventOnceAlsoOverALongFrame) {
    open_->Loop = true;
    open_->Events = {{0.5f, "OnAnimationCallback", "half"}, {1, "OnAnimationCallback", "end"}};
    Load();
    animator_->Play("Open");
    // With a length of 1, 2.25 seconds pass 0.5, 1, 1.5 and 2, so both events come twice, the one
    // at the very end included. The next 0.25 reaches 2.5.
    Loop::Frame(2.25);
    EXPECT_EQ(Heard(), (Texts{"half", "end", "half", "end"}));
    Loop::Frame(0.25);
    EXPECT_EQ(Heard(), (Texts{"half"}));
}

TEST_F(AnimatorTest, GoesThroughSeveralStatesInOneFrame) {
    open_->Next = "Close";
    set_.States.push_back(State("Close", 1, {{0.5f, "OnAnimationCallback", "closing"}}));
    set_.States.back()->Next = "Idle";
    Load();
    // Starts Open at 0.5, behind LoadMap. The frame spends half a second there, passing late at
    // 0.75, and the other half in Close, where it just reaches closing.
    animator_->Play("Open", 0, 0.5f);
    Loop::Frame(1);
    EXPECT_EQ(CurrentName(), "Close");
    EXPECT_EQ(Heard(), (Texts{"late", "closing"}));
}

TEST_F(AnimatorTest, SurvivesStatesThatFollowEachOtherForEver) {
    set_.States.front()->Next = "Again";
    set_.States.push_back(State("Again", 0));
    set_.States.back()->Next = "Idle";
    Load();
    // Both states have a length of 0 and use up no time, so the test passes if the frame returns
    // at all.
    Loop::Frame(1);
}

TEST_F(AnimatorTest, GoesOnAfterAFailingListenerAndStopsWhenSwitchedOff) {
    open_->Events = {{0.1f, "OnAnimationCallback", "fail"},
                     {0.2f, "OnAnimationCallback", "off"},
                     {0.3f, "OnAnimationCallback", "never"}};
    Load();
    animator_->Play("Open");
    // The exception must neither leave the frame nor hold back the event at 0.2. That one
    // deactivates the object, and the event at 0.3 is not raised.
    Loop::Frame(1);
    EXPECT_EQ(Heard(), (Texts{"fail", "off"}));
    object_->SetActive(true);
    EXPECT_EQ(CurrentName(), "Idle");
}

TEST_F(AnimatorTest, FollowsParametersAndTheirSpeed) {
    open_->On = "";
    open_->Next = "";
    open_->SpeedParameter = "Speed";
    open_->Transitions.push_back({.To = "Idle", .When = "Moving", .Is = AnimationTransition::Comparison::Equal});
    set_.States.front()->Transitions.push_back({.To = "Open", .When = "Moving"});
    Load();
    animator_->SetBool("Moving", true);
    animator_->SetFloat("Speed", 0.5f);
    // At speed 0.5 this second takes Open only to 0.5. The next half second adds 0.25 and lands
    // exactly on late at 0.75.
    Loop::Frame(1);
    EXPECT_EQ(CurrentName(), "Open");
    EXPECT_EQ(Heard(), (Texts{"LoadMap"}));
    Loop::Frame(0.5);
    EXPECT_EQ(Heard(), (Texts{"late"}));
    animator_->SetBool("Moving", false);
    Loop::Frame(0.1);
    EXPECT_EQ(CurrentName(), "Idle");
}

TEST_F(AnimatorTest, MovesAPartAwayFromItsOwnPlaceAndBack) {
    SceneObject* door = SceneObject::Create("door", SceneObject::Create("frame", object_));
    door->SetLocalPosition({0, 1, 0});
    open_->Tracks.push_back({.Child = "door", .Smooth = false});
    open_->Tracks.back().SetKeyText("0 0 0 0; 1 2 0 0");
    Load();
    animator_->Play("Open");
    // Halfway between the keys (0, 0, 0) and (2, 0, 0) lies (1, 0, 0), which is added to the
    // door's own (0, 1, 0).
    Loop::Frame(0.5);
    EXPECT_EQ(door->LocalPosition(), (Vector3{1, 1, 0}));
    animator_->PlaybackMode = true;
    // PlaybackMode keeps the pose as it is. Once it is off, a whole second leads past the end of
    // Open into Idle, which has no track, and the door returns to its own place.
    Loop::Frame(0.25);
    EXPECT_EQ(door->LocalPosition(), (Vector3{1, 1, 0}));
    animator_->PlaybackMode = false;
    Loop::Frame(1);
    EXPECT_EQ(door->LocalPosition(), (Vector3{0, 1, 0}));

    animator_->PosesModel = false;
    animator_->Play("Open");
    Loop::Frame(0.5);
    EXPECT_EQ(door->LocalPosition(), (Vector3{0, 1, 0}));
}

TEST_F(AnimatorTest, RefusesAWayIntoAMissingState) {
    open_->Next = "Nowhere";
    EXPECT_THROW(set_.OnLoaded(), std::invalid_argument);
}

TEST_F(AnimatorTest, ASimpleAnimationPlaysRewindsAndStops) {
    auto* simple = object_->AddComponent<SimpleAnimation>();
    simple->Clip = open_;
    Load();
    EXPECT_TRUE(simple->IsPlaying());
    Loop::Frame(0.8);
    simple->Stop();
    EXPECT_FALSE(simple->IsPlaying());
    Heard();
    simple->Rewind();
    simple->Play();
    Loop::Frame(1);
    EXPECT_FALSE(simple->IsPlaying());
    EXPECT_EQ(Heard(), (Texts{"LoadMap", "late"}));
}

TEST_F(AnimatorTest, ReadsASetFromAFile) {
    const auto files = std::make_shared<MemoryStore>(std::map<std::string, std::string>{
        {"Hatch.xml", R"(
            <AnimationSet>
              <AnimationState Name="Closed"/>
              <AnimationState Name="Opening" On="HatchAnimation" Length="2" Next="Closed">
                <AnimationEvent Time="1.5" Text="Opened"/>
                <AnimationTrack Child="hatch" Property="Rotation" Keys="0 0 0 0; 1.5 -70 0 0; 2 0 0 0"/>
              </AnimationState>
            </AnimationSet>)"},
        {"Model.xml", R"(<template><object><Listener/><Animator Set="Hatch"/></object></template>)"},
        {"Bad.xml", R"(<AnimationSet><AnimationState Next="Nowhere">
                         <AnimationTrack Keys="1 2 3"/></AnimationState></AnimationSet>)"}});
    SceneObject* copy = Instantiate(*files->Load<SceneObject>("Model"));
    copy->GetComponent<Animator>()->SetTrigger("HatchAnimation");
    // The event names no method and still reaches OnAnimationCallback. Its time of 1.5 is reached
    // exactly, before Opening ends at 2.
    Loop::Frame(1.5);
    EXPECT_EQ(Heard(), (Texts{"Opened"}));
    EXPECT_EQ(files->MistakesIn("Bad").size(), 1u);
}

}  // namespace Engine
