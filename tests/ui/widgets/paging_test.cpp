#include "engine/ui/layout.h"
#include "ui/framework/layout_world.h"
#include "ui/framework/squad.h"
#include "ui/widgets/carousel.h"
#include "ui/widgets/horizontal_scroll_snap.h"
#include "ui/widgets/tab_controller.h"
#include "ui/widgets/tab_strips.h"

namespace Vornholt::UI {

using Engine::Rectangle;
using testing::ElementsAre;

class PagingTest : public LayoutWorld {
protected:
    /// Ten cells of 100, six on a page of 300 by 200.
    Carousel& ShowCarousel() {
        squad->Pilots = PilotsNamed({"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"});
        AddTemplate(
            "Test/Cell",
            R"(<object template="UserInterface/Value" bind="Name"><RenameWorldObjectControl Name="Name"/></object>)");
        Show(R"(<object template="UserInterface/Carousel" elements="Pilots" row="Test/Cell" page="Page" cell="100 100"
                        spacing="0 0" size="300 228"/>)",
             squad);
        Step(2);
        return The<Carousel>("Carousel");
    }
    static void DragLeft(float pixels, int frames) {
        for (int i = 0; i <= frames; ++i) Touch({640 - pixels * float(i) / float(frames), 250});
        Lift();
    }
    std::vector<float> WidthsIn(std::string_view strip) const {
        std::vector<float> widths;
        for (SceneObject* entry : Named(strip).Children()) widths.push_back(std::round(Rectangle::Of(*entry).Size().X));
        return widths;
    }

    const std::shared_ptr<Squad> squad = std::make_shared<Squad>();
};

TEST_F(PagingTest, CellsFillAPageRowByRowAndGoOnToItsRight) {
    EXPECT_EQ(ShowCarousel().ScreenCount(), 2);
    const std::pair<const char*, Vector2> cells[] = {
        {"2", {200, 0}}, {"3", {0, -100}}, {"7", {400, 0}}, {"9", {300, -100}}};
    for (const auto& [name, offset] : cells) EXPECT_EQ(MiddleOf(Named(name)) - MiddleOf(Named("0")), offset) << name;
    EXPECT_EQ(Named("Dots").Children().size(), 2u);

    Rectangle::Of(Named("Carousel")).SetSizeDelta({350, 228});
    Step(2);
    EXPECT_EQ(MiddleOf(Named("6")) - MiddleOf(Named("0")), (Vector2{350, 0})) << "a page, not three cells";

    Rectangle::Of(Named("Carousel")).SetSizeDelta({300.4f, 228});
    Step(2);
    EXPECT_EQ(Named("Dots").Children().size(), 2u) << "as many as pages, which are seldom whole pixels wide";
}

TEST_F(PagingTest, ALongOrFastDragTurnsThePageAndTellsTheViewModel) {
    Carousel& carousel = ShowCarousel();
    const struct {
        float Pixels;
        int Frames, Page;
    } drags[] = {{60, 20, 0}, {120, 20, 1}, {120, 20, 1}};
    for (const auto& drag : drags) {
        DragLeft(drag.Pixels, drag.Frames);
        Step(8);
        EXPECT_EQ(squad->Page(), drag.Page) << drag.Pixels;
        EXPECT_EQ(Rectangle::Of(Named("Pages")).AnchoredPosition().X, -300.f * float(drag.Page));
    }
    squad->SetPage(0);
    DragLeft(60, 2);
    EXPECT_EQ(carousel.CurrentScreen(), 1) << "a flick";
}

TEST_F(PagingTest, AResizedWindowShowsAWholePage) {
    ShowCarousel().JumpToScreen(1);
    Rectangle::Of(Named("Carousel")).SetSizeDelta({350, 228});
    Step(2);
    EXPECT_EQ(Rectangle::Of(Named("Pages")).AnchoredPosition().X, -350);
}

TEST_F(PagingTest, ANotificationDisturbsNeitherADragNorASnapButAJumpEndsIt) {
    Carousel& carousel = ShowCarousel();
    for (const float x : {640.f, 600.f, 560.f}) Touch({x, 250});
    const float dragged = Rectangle::Of(Named("Pages")).AnchoredPosition().X;
    EXPECT_LT(dragged, 0);
    squad->NotifyViewModelChanged();
    EXPECT_EQ(Rectangle::Of(Named("Pages")).AnchoredPosition().X, dragged);
    Lift();
    Step(8);
    carousel.JumpToScreen(0);

    carousel.SnapToNext();
    Step();
    squad->NotifyViewModelChanged();
    Step(8);
    EXPECT_EQ(squad->Page(), 1);

    carousel.SnapToPrev();
    Step();
    carousel.JumpToScreen(1);
    EXPECT_TRUE(The<Engine::CanvasGroup>("Carousel").BlocksRays());
    Step(8);
    EXPECT_EQ(Rectangle::Of(Named("Pages")).AnchoredPosition().X, -300);

    squad->Pilots.resize(3);
    squad->NotifyViewModelChanged();
    Step(3);
    EXPECT_EQ(squad->Page(), 0) << "the page is gone";
}

TEST_F(PagingTest, AScrollSnapTakesAQuickDragAsASwipeAndElseTheNearestPage) {
    Show(R"(<object name="Snap"><Rectangle Size="400 200"/><Image/>
        <ScrollView Content="#Content" Viewport="#Snap" Horizontal="true" Vertical="false" Inertia="false" Ends="Open"/>
        <HorizontalScrollSnap/><object name="Content"><Rectangle/><object/><object/><object/></object></object>)");
    auto& snap = The<HorizontalScrollSnap>("Snap");
    snap.Refresh();
    std::vector<int32_t> told;
    const auto listening = snap.ScreenChanged.Subscribe([&](int32_t screen) { told.push_back(screen); });
    DragLeft(150, 40);
    Step(60);
    EXPECT_THAT(told, testing::IsEmpty());
    DragLeft(150, 10);
    Step(60);
    EXPECT_THAT(told, ElementsAre(1));
    EXPECT_NEAR(Rectangle::Of(Named("Content")).AnchoredPosition().X, -400, 0.1f);
}

TEST_F(PagingTest, ATabBarFollowsItsIndexInBothDirectionsAndWidensTheChosenTab) {
    squad->SetPage(2);
    Show(R"(<object template="UserInterface/TabBar" bind="Page" size="600 52">
        <HorizontalLayout Spacing="0" Share="false"/>
        <TabBarControl AnimateTabSize="true">
          <Tab Name="First" Panel="#One" NotificationPath="News"/><Tab/><Tab Panel="#Three"/></TabBarControl></object>
        <object name="One"/><object name="Three"/>)",
         squad);
    Step(10);
    EXPECT_THAT(WidthsIn("TabBar"), ElementsAre(64, 64, 472));
    EXPECT_TRUE(Named("Three").IsActive() && !Named("One").IsActive());
    ClientContext::Current().NotificationManager.AddNotification("News/Unread/");
    Click("First");
    Step(10);
    EXPECT_EQ(squad->Page(), 0);
    EXPECT_THAT(WidthsIn("TabBar"), ElementsAre(472, 64, 64));
    EXPECT_TRUE(Named("One").IsActive() && !Named("Three").IsActive());
    EXPECT_THAT(WordsOn(Named("First")), testing::Contains("1"));
    squad->SetPage(9);
    EXPECT_EQ(squad->Page(), 0);
}

TEST_F(PagingTest, AnAccordionWidensTheItemOfTheSelectedTitle) {
    const auto accordion = std::make_shared<AccordionViewModel>();
    const auto itemTitled = [](const char* title) {
        const auto item = std::make_shared<AccordionItemViewModel>();
        item->Title = title;
        return item;
    };
    accordion->Items = {itemTitled("a"), itemTitled("b"), itemTitled("c")};
    accordion->SelectedItem = itemTitled("b");
    AddTemplate("Test/Item", R"(<object><Rectangle/><LayoutElement MinWidth="100"/><View/></object>)");
    Show(
        R"(<object name="Strip"><Rectangle Size="600 50"/><HorizontalLayout/><AccordionControl ItemTemplate="Test/Item"/></object>)",
        accordion);
    Step(10);
    EXPECT_THAT(WidthsIn("Strip"), ElementsAre(100, 400, 100));
    accordion->SelectCommand(accordion->Items[0])->Execute();
    Step(10);
    EXPECT_THAT(WidthsIn("Strip"), ElementsAre(400, 100, 100));
}

TEST_F(PagingTest, ATabControllerShowsThePaneOfTheHeaderThatWasClicked) {
    AddTemplate("Test/Header", R"(<object><Rectangle/><Image/><GenericButton Border="#Border" Overlay="#Overlay"/>
        <object name="Border"><Rectangle/><Image/></object><object name="Overlay"><Rectangle/><Image/></object></object>)");
    Show(R"(<object template="UserInterface/Row"><TabController Buttons="#A #B #C" TabPanes="#PaneA #PaneB #PaneC"/>
        <object template="Test/Header" name="A"/><object template="Test/Header" name="B"/>
        <object template="Test/Header" name="C"><GenericButton Interactable="false"/></object></object>
        <object name="PaneA"/><object name="PaneB"/><object name="PaneC"/>)");
    Step();
    Click("B");
    Click("C");
    EXPECT_TRUE(The<GenericButton>("B").Selected && !The<GenericButton>("A").Selected);
    EXPECT_TRUE(Named("PaneB").IsActive() && !Named("PaneA").IsActive() && !Named("PaneC").IsActive());
}

}  // namespace Vornholt::UI
