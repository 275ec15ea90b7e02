/*
 * Checks the controls built on top of pointers and rectangles: buttons, toggles, sliders, scroll
 * views, input fields and animated elements. Simple ones are put together in code, those with
 * several parts are written as XML, loaded from a store in memory and copied onto the canvas. The
 * tests act through taps, drags, keys or setters and compare both the state of the control and
 * what its listeners were told, because a value that did not change must not be told again.
 */
#include <gmock/gmock.h>

#include "engine/animation/animation_operation.h"
#include "engine/assets/memory_store.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_world.h"

namespace Engine {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class WidgetTest : public UiWorld {
protected:
    /// A copy of an authored object.
    SceneObject& Author(const std::string& text) {
        // A store for every call, as all of them use the same name for their object.
        stores_.push_back(std::make_shared<MemoryStore>(std::map<std::string, std::string>{{"Widget.xml", text}}));
        // A misspelt attribute is reported here and not as a puzzling result further down.
        EXPECT_THAT(stores_.back()->MistakesIn("Widget"), IsEmpty());
        // The tests work on a copy below the canvas, not on the loaded object itself.
        return *Instantiate(*stores_.back()->Load<SceneObject>("Widget"), Canvas->Object());
    }
    template <class T>
    T& MakeWidget(const Rect& place = {0, 0, 100, 40}) {
        return *MakeImage<T>("widget", place).template GetComponent<T>();
    }

private:
    // Keeps the stores, and with them what was loaded, until the test is over.
    std::vector<std::shared_ptr<MemoryStore>> stores_;
};

struct Listener : Component {
    std::string Heard;
    void Hear(const std::string& text) { Heard += text + ";"; }
};
// Makes the method known under a name, by which the calls of a button or slider find it.
const AnimationOperation hear("HearInTest", &Listener::Hear);

}  // namespace

TEST_F(WidgetTest, ChangesAreToldWhoeverMadeThemAndOnlyOnce) {
    auto& toggle = MakeWidget<Toggle>();
    std::vector<bool> states;
    const Subscription a = toggle.Changed.Subscribe([&](bool on) { states.push_back(on); });
    toggle.SetOn(true);
    toggle.SetOn(true);
    // The silent change does happen, so the SetOn(false) after it finds nothing to do. The tap
    // then switches from off to on, which is the second "true".
    toggle.SetSilently(false);
    toggle.SetOn(false);
    Tap({50, 20});
    EXPECT_THAT(states, ElementsAre(true, true));

    auto& slider = MakeWidget<Slider>();
    std::vector<float> values;
    const Subscription b = slider.Changed.Subscribe([&](float value) { values.push_back(value); });
    slider.SetMaximum(100);
    slider.SetValue(30);
    slider.SetValue(30);
    slider.SetSilently(80);
    // Told is the value after limiting: 500 becomes 100, lowering the maximum pulls that down to
    // 50, and a value that is no number becomes the minimum, 0. The 80 in between is not told, and
    // neither is the new maximum at first, as the value stays 0.
    slider.SetValue(500);
    slider.SetMaximum(50);
    slider.SetValue(std::nanf(""));
    EXPECT_THAT(values, ElementsAre(30, 100, 50, 0));

    auto& field = MakeWidget<InputField>();
    std::vector<std::string> texts;
    const Subscription c = field.Changed.Subscribe([&](const std::string& text) { texts.push_back(text); });
    field.SetContent("a");
    field.SetContent("a");
    field.SetSilently("b");
    // The content is already "b" from the silent change, so this is not told.
    field.SetContent("b");
    field.SetContent("");
    EXPECT_THAT(texts, ElementsAre("a", ""));
}

TEST_F(WidgetTest, AButtonCallsWhatTheLayoutSaysAndWhatCodeAdds) {
    auto& button = MakeWidget<Button>();
    auto* listener = SceneObject::Create("listener")->AddComponent<Listener>();
    // An object, the name of an operation and the text it is given, as a layout would store it.
    // These calls come before the subscribers.
    button.Click.Calls.push_back({listener->Object(), "HearInTest", "layout"});
    const Subscription added = button.Click.Subscribe([&] { listener->Hear("code"); });
    Tap({50, 20});
    EXPECT_EQ(std::exchange(listener->Heard, ""), "layout;code;");
    // Removes only what code has subscribed; the calls of the layout stay.
    button.Click.Clear();
    Tap({50, 20});
    EXPECT_EQ(std::exchange(listener->Heard, ""), "layout;");

    button.SetInteractable(false);
    Tap({50, 20});
    EXPECT_EQ(listener->Heard, "");

    // Without a text of its own a call gets the new value.
    auto& slider = MakeWidget<Slider>();
    slider.Changed.Calls.push_back({listener->Object(), "HearInTest", ""});
    slider.SetValue(0.25f);
    EXPECT_EQ(listener->Heard, "0.25;");
}

TEST_F(WidgetTest, AControlShowsItsState) {
    struct Watched : Button {
        std::vector<LookState> Shown;
        void ShowState(LookState state) override {
            // The base class does the actual work; this only writes down the order of states.
            Button::ShowState(state);
            Shown.push_back(state);
        }
    };
    auto& button = MakeWidget<Watched>();
    using enum Control::LookState;
    button.PressedColor = {1, 0, 0, 1};
    Sprite held("held", nullptr, {});
    button.PressedSprite = &held;
    // A finger enters and presses in the same frame, so the control is highlighted first and
    // pressed right after.
    Touch({50, 20});
    const auto& image = *button.Object()->GetComponent<Image>();
    EXPECT_EQ(image.Tint(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(image.OverrideSprite(), &held);
    // Leaving while pressed shows the normal look, but the press is remembered: on its return the
    // control is pressed again, not just highlighted.
    Touch({500, 20});
    Touch({50, 20});
    // The release shows "Highlighted" for the finger still above it, then "Normal" because a
    // lifted finger is nowhere.
    Lift();
    EXPECT_EQ(image.OverrideSprite(), nullptr);
    button.SetInteractable(false);
    EXPECT_THAT(button.Shown,
                ElementsAre(Normal, Highlighted, Pressed, Normal, Pressed, Highlighted, Normal, Disabled));
}

TEST_F(WidgetTest, OneToggleOfAGroupIsOn) {
    auto* group = SceneObject::Create("group")->AddComponent<ToggleGroup>();
    auto &a = MakeWidget<Toggle>({0, 0, 100, 40}), &b = MakeWidget<Toggle>({100, 0, 100, 40});
    a.SetGroup(group);
    b.SetGroup(group);
    Tap({50, 20});
    EXPECT_EQ(group->Active(), &a);
    // Without AllowNone a second tap on the active toggle changes nothing.
    Tap({50, 20});
    EXPECT_EQ(group->Active(), &a) << "only another one switches it off";
    Tap({150, 20});
    EXPECT_EQ(group->Active(), &b);
    EXPECT_FALSE(a.IsOn());
    group->AllowNone = true;
    Tap({150, 20});
    EXPECT_EQ(group->Active(), nullptr);

    // Silence concerns the listeners only. The group still keeps to one, so switching on b turns a
    // off.
    a.SetSilently(true);
    b.SetSilently(true);
    EXPECT_FALSE(a.IsOn());
    auto& late = MakeWidget<Toggle>();
    // It is on before it joins. The newcomer wins and the one that was on goes off.
    late.SetOn(true);
    late.SetGroup(group);
    EXPECT_EQ(group->Active(), &late);
    EXPECT_FALSE(b.IsOn());
}

TEST_F(WidgetTest, ASliderFollowsTheFinger) {
    // The slider begins at x = 100 and its way is 10 shorter on each side, so it runs from 110 to
    // 310. The value 12.5 is a quarter of the range from 10 to 20 and fills 50 of these 200.
    const SceneObject& object = Author(R"(<template><object>
        <Rectangle Anchor="BottomLeft" Position="100 0" Size="220 40"/><Image/>
        <Slider Fill="#fill" Handle="#handle" Minimum="10" Maximum="20" Step="2.5" Value="12.5"/>
        <object name="way"><Rectangle Anchor="Fill" Size="-20 0"/>
          <object name="fill"><Rectangle Anchor="Fill" Size="0 0"/></object>
          <object name="handle"><Rectangle Size="20 40"/></object>
        </object></object></template>)");
    auto& slider = *object.GetComponent<Slider>();
    EXPECT_EQ(slider.FillRectangle()->Size().X, 50);
    // (210 - 110) / 200 is one half, which gives 15, a whole number of steps from the minimum.
    Touch({210, 20});
    EXPECT_EQ(slider.Value(), 15);
    // Far outside of the slider the finger still holds it, and the value stops at the maximum.
    Touch({500, 300});
    EXPECT_EQ(slider.Value(), 20);
    EXPECT_EQ(slider.FillRectangle()->Size().X, 200);
    Lift();
    slider.SetInteractable(false);
    // This place would mean the minimum, 10, if the slider still listened.
    Tap({110, 20});
    EXPECT_EQ(slider.Value(), 20);
}

TEST_F(WidgetTest, AScrollViewMovesItsContent) {
    const SceneObject& object = Author(R"(<template><object>
        <Rectangle Anchor="BottomLeft" Size="200 100"/><Image/>
        <ScrollView Content="#rows" Viewport="#view" VerticalScrollbar="#bar"/>
        <object name="view"><Rectangle Anchor="Fill" Size="0 0"/><Viewport/>
          <object name="rows"><Rectangle Anchor="FillTop" Size="0 300"/></object>
        </object>
        <object name="bar"><Rectangle Anchor="FillRight" Size="10 0"/><Image/><Scrollbar Handle="#handle"/>
          <object name="handle"><Rectangle Anchor="Fill" Size="0 0"/></object>
        </object></object></template>)");
    auto& view = *object.GetComponent<ScrollView>();
    const Rectangle& handle = *object.FindDescendant("handle")->GetComponent<Rectangle>();
    std::vector<float> heights;
    const Subscription subscription = view.Moved.Subscribe([&](float, float y) { heights.push_back(y); });
    Step();
    // Of 300 rows 100 are visible, so there are 200 to scroll. The normalized position is 1 at the
    // top and 0 at the bottom.
    EXPECT_FLOAT_EQ(view.NormalizedPosition().Y, 1) << "it begins at the top";
    // The handle takes the visible share of the bar: 100 * 100 / 300.
    EXPECT_NEAR(handle.Size().Y, 33.3f, 0.1f);
    EXPECT_THAT(heights, IsEmpty());

    view.SetPositionAlong(Axis::Vertical, 0.25f);
    // A quarter from the bottom is three quarters from the top: 0.75 * 200 = 150.
    EXPECT_FLOAT_EQ(view.Content()->AnchoredPosition().Y, 150);
    EXPECT_THAT(heights, ElementsAre(testing::FloatEq(0.25f)));
    // A further frame at the same place must not tell the move a second time.
    Step();
    EXPECT_EQ(heights.size(), 1u);

    // By hand, over the end, from where it springs back.
    Touch({50, 20});
    Touch({50, 50});
    EXPECT_FLOAT_EQ(view.Content()->AnchoredPosition().Y, 180);
    // The finger asks for 150 + 380 = 530, which is 330 beyond the end at 200. The limits allow an
    // excess between 20 and 100 only.
    Touch({50, 400});
    EXPECT_LT(view.NormalizedPosition().Y, -0.1f);
    EXPECT_GT(view.NormalizedPosition().Y, -0.5f) << "it gives way less and less";
    Lift();
    // Enough frames for the spring to come to rest exactly at the end.
    Step(64);
    EXPECT_FLOAT_EQ(view.NormalizedPosition().Y, 0);

    Input::SetPointer(Input::Mouse, {50, 20}, false);
    Input::TurnWheel({0, 1});
    Step();
    // One notch upwards moves the content back by 60, from 200 to 140.
    EXPECT_FLOAT_EQ(view.Content()->AnchoredPosition().Y, 140);

    // The handle now reaches from about 20 to 53, so y = 10 is below it. It centres itself there
    // as far as the bar allows, which is the very bottom.
    Touch({195, 10});
    EXPECT_FLOAT_EQ(view.NormalizedPosition().Y, 0) << "beside the handle: it comes";
    Touch({195, 500});
    EXPECT_FLOAT_EQ(view.NormalizedPosition().Y, 1);
    Lift();

    // Content shorter than the view leaves nothing to scroll: the position is 1 and the handle
    // fills the bar.
    view.Content()->SetSizeDelta({0, 50});
    Step(64);
    EXPECT_FLOAT_EQ(view.NormalizedPosition().Y, 1) << "all of it is visible";
    EXPECT_FLOAT_EQ(handle.Size().Y, 100);
}

TEST_F(WidgetTest, TheEndsOfAScrollViewHoldItsContentOrNot) {
    const struct {
        const char* Ends;
        // The content starts at its left end and the finger pulls it 100 to the right. An elastic
        // end lets 43 of that through and returns to 0, a firm one does not move, and an open one
        // stays at 100.
        float Pulled, Later;  // from where the finger wants it, 100 beyond the end
    } cases[] = {{"Elastic", 43, 0}, {"Firm", 0, 0}, {"Open", 100, 100}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Ends);
        // Inertia is off, so any movement after the release comes from the end itself.
        SceneObject& object = Author(R"(<template><object><Rectangle Anchor="BottomLeft" Size="200 100"/><Image/>
            <ScrollView Horizontal="true" Vertical="false" Inertia="false" Content="#pages" Viewport="#view" Ends=")" +
                                     std::string(c.Ends) + R"("/>
            <object name="view"><Rectangle Anchor="Fill" Size="0 0"/>
              <object name="pages"><Rectangle Anchor="Left" Size="500 60"/></object>
            </object></object></template>)");
        const Rectangle& pages = *object.GetComponent<ScrollView>()->Content();
        Touch({50, 50});
        // Also 40 upwards, which must have no effect as only the horizontal axis scrolls.
        Touch({150, 90});
        EXPECT_NEAR(pages.AnchoredPosition().X, c.Pulled, 1);
        Lift();
        Step(64);
        EXPECT_NEAR(pages.AnchoredPosition().X, c.Later, 1);
        EXPECT_EQ(pages.AnchoredPosition().Y, 0) << "where it does not scroll, it stays as authored";
        // The next case puts its view in the same place.
        DestroyNow(&object);
    }
}

TEST_F(WidgetTest, AnInputFieldIsWrittenInto) {
    auto& field = MakeWidget<InputField>();
    EXPECT_TRUE(field.Object()->FindChild("widget Input Caret"));
    std::vector<std::string> ended;
    const Subscription subscription = field.Ended.Subscribe([&](const std::string& text) { ended.push_back(text); });
    const auto type = [](const char* text) {
        Input::Type(text);
        Step();
    };
    type("nobody listens");
    EXPECT_EQ(field.Content(), "");
    Tap({50, 20});
    EXPECT_TRUE(Input::IsTextWanted());
    // Backspace removes the q. Letters of several bytes count as one, both here and for the caret
    // below.
    type("Танкq\b");
    EXPECT_EQ(field.Content(), "Танк");
    // The caret goes between the last two letters. Backspace then takes the one before it and
    // delete the one behind it, and the typing goes on at that place. Tags are kept as ordinary
    // text.
    Input::SetKey("Left", true);
    Step();
    Input::SetKey("Left", false);
    type(
        "\b\x7f"
        "g<b>");
    EXPECT_EQ(field.Content(), "Таg<b>");
    EXPECT_THAT(ended, IsEmpty());
    // The line break ends the input in the middle of what was typed: the text up to it is told
    // once, the rest goes nowhere.
    type("!\nlost");
    EXPECT_THAT(ended, ElementsAre("Таg<b>!"));
    EXPECT_FALSE(Input::IsTextWanted());

    Tap({50, 20});
    Tap({500, 300});
    EXPECT_EQ(ended.size(), 2u) << "touching something else ends it";
}

TEST_F(WidgetTest, AnInputFieldThatBeginsBeforeItsTextComesIsWrittenOnBehindIt) {
    auto& field = MakeWidget<InputField>();
    field.Begin();
    // The caret stood in an empty field. It must move behind the new text, otherwise backspace
    // would find nothing to delete and the "o" would come first.
    field.SetSilently("Carla");
    Input::Type("\bo");
    Step();
    EXPECT_EQ(field.Content(), "Carlo");
}

TEST_F(WidgetTest, TappingFromOneInputFieldIntoAnotherKeepsTextInputOn) {
    for (const float x : {0.f, 300.f}) MakeImage<InputField>("field", {x, 0, 200, 40});
    for (const float x : {50.f, 350.f}) {
        // Press and release fall into one frame. With the second tap one field ends and the other
        // begins, and the ending of the first must not switch off the text input that the second
        // has just asked for.
        Input::SetPointer(0, {x, 20}, true);
        Lift({x, 20}, 0);
    }
    EXPECT_TRUE(Input::IsTextWanted());
}

TEST_F(WidgetTest, AnAnimatedElementFadesAndKeepsItsAnchor) {
    // Keys are a time followed by the value, so the position is {-10, 0, 0} from time 0 on. It is
    // meant relative to the anchor.
    SceneObject& object = Author(R"(<template><object><Rectangle Anchor="TopRight" Size="100 100"/><Image/>
        <Animator><Set><AnimationSet><AnimationState Length="10">
          <AnimationTrack Property="Scale" Keys="0 1; 10 2"/>
          <AnimationTrack Property="Position" Keys="0 -10 0 0"/>
          <AnimationTrack Property="Alpha" Keys="0 0.25"/>
        </AnimationState></AnimationSet></Set></Animator></object></template>)");
    Step(2);
    // The upper right corner moves in the middle of the animation. The element has to follow it
    // and stay 10 to its left, while the scale goes on changing.
    Screen::Width = 800;
    Step(3);
    EXPECT_EQ(Rectangle::Of(object).AnchoredPosition(), Vector2(-10, 0));
    EXPECT_EQ(object.GetComponent<Image>()->Color().A, 0.25f);
}

}  // namespace Engine
