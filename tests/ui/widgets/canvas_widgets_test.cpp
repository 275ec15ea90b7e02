#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "ui/framework/layout_world.h"
#include "ui/framework/squad.h"
#include "ui/widgets/click_mask.h"
#include "ui/widgets/custom_canvas_scaler.h"
#include "ui/widgets/small_behaviours.h"
#include "ui/widgets/text_outline.h"

namespace Vornholt::UI {

using Engine::Rectangle;

class CanvasWidgetsTest : public LayoutWorld {
protected:
    /// Shows the first of two steps of a tutorial.
    template <class Step = TutorialHighlightViewModel>
    void PointAt(const std::string& name) {
        const auto step = std::make_shared<Step>();
        step->ClickableWorldObjectName = name;
        step->ShowRightMessageBox = true;
        Highlights().PushHighlight(step);
        Highlights().PushHighlight(std::make_shared<TutorialNarrationViewModel>());
        const auto* layout = Engine::Resources::Load<SceneObject>("UserInterface/Highlights/" +
                                                                  std::string(Engine::NameOf(step->HighlightId())));
        View::Show(*Instantiate(*layout, Canvas->Object()), step);
    }
    static DefaultHighlightManager& Highlights() { return ClientContext::Current().HighlightManager; }

    const std::shared_ptr<Squad> squad = std::make_shared<Squad>();
};

TEST_F(CanvasWidgetsTest, TheScalerFitsTheReferenceWidthIntoAtMost16To9AndFollowsTheWindow) {
    auto& scaler = *Canvas->Object()->AddComponent<CustomCanvasScaler>();
    scaler.MainContent = &Make("Content", {});
    scaler.LeftBorder = &Make("Left", {});
    scaler.RightBorder = &Make("Right", {});
    const struct {
        int Width, Height;
        float Scale, ContentHeight, BorderPixels;
    } screens[] = {{1334, 750, 1, 750, 0},
                   {1920, 1080, 1.439f, 750.4f, 0},
                   {2160, 1080, 1.439f, 750.4f, 120},
                   {1024, 768, 0.768f, 1000.5f, 0}};
    for (const auto& screen : screens) {
        Engine::Screen::Width = screen.Width;
        Engine::Screen::Height = screen.Height;
        Step();
        EXPECT_NEAR(Canvas->ScaleFactor(), screen.Scale, 0.001f) << screen.Width;
        EXPECT_NEAR(scaler.MainContent->Size().X, 1334, 0.1f);
        EXPECT_NEAR(scaler.MainContent->Size().Y, screen.ContentHeight, 0.1f);
        EXPECT_NEAR(scaler.LeftBorder->Size().X * screen.Scale, screen.BorderPixels, 0.1f);
        EXPECT_EQ(scaler.RightBorder->IsActive(), screen.BorderPixels > 0);
    }
    scaler.SetEnabled(false);
    EXPECT_EQ(Canvas->ScaleFactor(), 1);
    scaler.SetEnabled(true);
    EXPECT_NEAR(Canvas->ScaleFactor(), 0.768f, 0.001f);
}

TEST_F(CanvasWidgetsTest, AHighlightLetsOnlyItsObjectBeClickedAndThatEndsTheStep) {
    Canvas->Object()->AddComponent<CustomCanvasScaler>();
    squad->IsOpen = true;
    Show(R"(<object template="UserInterface/Button" name="Wanted" click="LeaveCommand" place="Right"/>
        <object template="UserInterface/Button" name="Other" click="LeaveCommand" place="Left"/>)",
         squad);
    PointAt("Wanted");
    Step(3);
    EXPECT_NEAR(Rectangle::Of(Named("RightBox")).WorldCorners()[2].X, float(Engine::Screen::Width), 60)
        << "pushed back inside";
    Click("Other");
    EXPECT_EQ(squad->Leaves, 0);
    HighlightId stepAtClick{};
    const auto listening = The<Engine::Button>("Wanted").Click.Subscribe(
        [&] { stepAtClick = Highlights().CurrentHighlight()->HighlightId(); });
    Click("Wanted");
    EXPECT_EQ(squad->Leaves, 1);
    EXPECT_EQ(stepAtClick, HighlightId::TutorialNarration) << "what the button opens must come last";
}

TEST_F(CanvasWidgetsTest, ATutorialWhoseObjectNeverComesIsAbortedAlsoWhileAnOlderOneLives) {
    Make("Old", {0, 0, 50, 50});
    PointAt("Old");
    The<ClickMask>("TutorialHighlight(Clone)").SetClickableArea("Missing");
    Step(15);
    EXPECT_FALSE(Highlights().IsHighlightQueueEmpty());
    Step(10);
    EXPECT_TRUE(Highlights().IsHighlightQueueEmpty());
}

TEST_F(CanvasWidgetsTest, ANewAreaEndsTheSearchForTheLastOne) {
    PointAt("Late");
    Make("Now", {100, 100, 50, 50});
    The<ClickMask>("TutorialHighlight(Clone)").SetClickableArea("Now");
    Make("Late", {600, 300, 50, 50});
    Step(30);
    EXPECT_EQ(MiddleOf(Named("Hole")), MiddleOf(Named("Now")));
    EXPECT_FALSE(Highlights().IsHighlightQueueEmpty());
}

TEST_F(CanvasWidgetsTest, AFreeHighlightWaitsForItsObjectAndBlocksNothingMeanwhile) {
    squad->IsOpen = true;
    Show(R"(<object template="UserInterface/Button" name="Other" click="LeaveCommand"/>)", squad);
    PointAt<TutorialFreeHighlightViewModel>("Late");
    Step(40);
    Click("Other");
    Make("Late", {0, 0, 50, 50});
    Step(2);
    Click("Other");
    EXPECT_EQ(squad->Leaves, 1);
    EXPECT_EQ(MiddleOf(Named("Hole")), MiddleOf(Named("Late")));
    Engine::Destroy(&Named("Late"));
    Step(170);
    EXPECT_TRUE(Highlights().IsHighlightQueueEmpty()) << "no pop-up that could bring it has opened for 5 s";
}

TEST_F(CanvasWidgetsTest, AScrollPositionIsBoundBothWaysAndItsEdgesFadeWithIt) {
    squad->Pilots = PilotsNamed({"a", "b"});
    AddTemplate("Test/Row", R"(<object><Rectangle Size="0 100"/><View/></object>)");
    Show(R"(<object template="UserInterface/List" elements="Pilots" row="Test/Row" size="300 240">
        <ScrollPositionBinding Position="Scrolled"/><FadeOutListItems FadeoutTop="#Top" FadeoutBottom="#Bottom"/>
        <object name="Top"><Rectangle/><CanvasGroup/></object><object name="Bottom"><Rectangle/><CanvasGroup/></object></object>)",
         squad);
    Step(2);
    auto& view = The<Engine::ScrollView>("List");
    EXPECT_FALSE(view.Vertical) << "all fits";

    squad->Pilots = PilotsNamed({"a", "b", "c", "d", "e"});
    squad->Scrolled = {0, 0};
    squad->NotifyViewModelChanged();
    Step(4);
    EXPECT_NEAR(view.NormalizedPosition().Y, 0, 0.001f) << "the end, with the rows that came in the same frame";
    view.SetNormalizedPosition({0, 0.9f});
    Step(2);
    EXPECT_NEAR(squad->Scrolled.Y, 0.9f, 0.001f);
    EXPECT_NEAR(The<Engine::CanvasGroup>("Top").Alpha(), 0.5f, 0.01f);
    EXPECT_EQ(The<Engine::CanvasGroup>("Bottom").Alpha(), 1);
}

TEST_F(CanvasWidgetsTest, TheScrollbarOfAListIsSeenOnlyWhileItScrolls) {
    squad->Pilots = PilotsNamed({"a", "b", "c", "d", "e"});
    AddTemplate("Test/Row", R"(<object><Rectangle Size="0 100"/><View/></object>)");
    Show(R"(<object template="UserInterface/List" elements="Pilots" row="Test/Row" size="300 240">
        <FadeOutScrollbars StayVisibleFor="0.5"/></object>)",
         squad);
    const auto alpha = [this] { return The<Engine::Image>("Handle").Color().A; };
    Step(40);
    EXPECT_EQ(alpha(), 0);
    The<Engine::ScrollView>("List").SetNormalizedPosition({0, 0});
    Step(2);
    EXPECT_EQ(alpha(), 1);
    Step(40);
    EXPECT_EQ(alpha(), 0);
}

TEST_F(CanvasWidgetsTest, WhatShrinksIsSmallestAtTheScreensEdges) {
    SceneObject& object = *Make("Item", {0, 0, 50, 50}).Object();
    object.AddComponent<Shrink>();
    const std::pair<float, float> sizes[] = {{-0.5f, 0.8f}, {0, 0.8f},     {0.25f, 0.9f},
                                             {0.5f, 1},     {0.75f, 0.9f}, {1, 0.8f}};
    for (const auto& [place, size] : sizes) {
        object.SetPosition({place * float(Engine::Screen::Width), 100, 0});
        Step();
        EXPECT_NEAR(object.LocalScale().X, size, 0.001f) << place;
    }
}

TEST_F(CanvasWidgetsTest, ARadialMenuRunsTheCallsOfTheChosenEntryOnceAndCloses) {
    AddTemplate("Test/Menu", R"(<object name="Menu"><Rectangle Size="300 300"/>
        <object template="UserInterface/Button" name="Button1" active="false" at="0 100"/>
        <object template="UserInterface/Button" name="Button2" active="false"/></object>)");
    Show(R"(<object name="Opener"><Rectangle/><Image/><AnimationEventForwarder/><RadialMenu ObjectTemplate="Test/Menu">
        <RadialMenuEntry Label="Go"><Click><Call Target="#Opener" Operation="OnAnimationEvent"/></Click></RadialMenuEntry>
        <RadialMenuEntry/></RadialMenu></object>)");
    int calls = 0;
    const auto counting = The<AnimationEventForwarder>("Opener").Forwarded.Subscribe([&] { ++calls; });
    Click("Opener");
    EXPECT_THAT(WordsOn(*Canvas->Object()), testing::ElementsAre("Go"));
    Tap({10, 10});
    EXPECT_THAT(WordsOn(*Canvas->Object()), testing::IsEmpty());
    Click("Opener");
    Click("Button1");
    EXPECT_EQ(calls, 1);
    EXPECT_THAT(WordsOn(*Canvas->Object()), testing::IsEmpty());
}

TEST_F(CanvasWidgetsTest, AnOutlineIsEightCopiesBehindTheGlyphsThatFadeWithThem) {
    auto& outline = *Make("Text", {}).Object()->AddComponent<TextOutline>();
    outline.SetEffectDistance({700, -2});
    std::vector<Engine::DrawList::Vertex> triangles(6);
    triangles[0].Color = {255, 255, 255, 128};
    outline.ModifyMesh(triangles);
    ASSERT_EQ(triangles.size(), 54u);
    EXPECT_EQ(triangles[0].Position, (Vector3{600, -2, 0}));
    EXPECT_NEAR(triangles[0].Color.A, 63, 1);
    EXPECT_EQ(triangles[48].Color, (Engine::Pixel{255, 255, 255, 128}));
}

}  // namespace Vornholt::UI
