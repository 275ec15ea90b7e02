/*
 * Checks how layout groups measure their children and place them, and how a fitter adapts a group
 * to its content. The tests build a small tree and run a step, because layout waits for the end of
 * the frame unless ForceLayout asks for it at once. Widths are settled before heights are
 * measured, since the height of a paragraph depends on its width. Columns then reads the result
 * from the rectangles.
 */
#include "engine/ui/layout.h"

#include <gmock/gmock.h>

#include "engine/ui/text.h"
#include "engine/ui/ui_world.h"

namespace Engine {

namespace {

using testing::ElementsAre;
using testing::Pair;

class LayoutTest : public UiWorld {
protected:
    /// Left edge and width of the children, from the left edge of the group.
    static std::vector<std::pair<float, float>> Columns(const SceneObject& group) {
        std::vector<std::pair<float, float>> columns;
        const Rect own = group.GetComponent<Rectangle>()->Rect();
        for (const SceneObject* child : group.Children()) {
            // The origin of the group's space need not be its left edge, hence the subtraction
            // below.
            const Rect r = child->GetComponent<Rectangle>()->BoundsIn(group);
            columns.emplace_back(r.X - own.X, r.Width);
        }
        return columns;
    }
    static SceneObject& Child(SceneObject& group, Vector2 size) {
        SceneObject* child = SceneObject::Create("child", &group);
        // Until a layout takes over, the child sits in the middle of its parent: 60 in 320 starts
        // at 130.
        Rectangle::Of(*child).SetSizeDelta(size);
        return *child;
    }
};

}  // namespace

TEST_F(LayoutTest, ALineGivesWhatIsPreferredAndSharesTheRest) {
    SceneObject& group = *Make("group", {0, 0, 320, 50}).Object();
    auto* line = group.AddComponent<HorizontalLayout>();
    line->SetMargins({10, 10, 5, 5});
    line->SetSpacing(20);
    Child(group, {60, 10});
    // The element's wishes replace the width of 999, which would otherwise be the preferred one.
    auto* wide = Child(group, {999, 10}).AddComponent<LayoutElement>();
    wide->SetMinimum(Axis::Horizontal, 40);
    wide->SetPreferred(Axis::Horizontal, 120);
    EXPECT_THAT(Columns(group), ElementsAre(Pair(130, 60), Pair(-339.5f, 999))) << "before the end of the frame";
    Step();
    // The margin of 10, then 10 + 60 + 20 = 90 for the second child.
    EXPECT_THAT(Columns(group), ElementsAre(Pair(10, 60), Pair(90, 120)));
    // The height of 50 less the margins of 5 and 5.
    EXPECT_EQ(group.Children()[0]->GetComponent<Rectangle>()->Size().Y, 40) << "stretched across";

    line->SetChildAlignment(Alignment::MiddleRight);
    Step();
    // Content of 60 + 20 + 120 = 200 in an inner width of 300 leaves 100, which now goes before
    // the first child.
    EXPECT_THAT(Columns(group), ElementsAre(Pair(110, 60), Pair(190, 120)));

    wide->SetFlexible(Axis::Horizontal, 1);
    Step();
    // The same 100 now goes to the only flexible child: 120 + 100 = 220.
    EXPECT_THAT(Columns(group), ElementsAre(Pair(10, 60), Pair(90, 220)));

    // Too narrow: nobody falls below his minimum while others have something to give.
    group.GetComponent<Rectangle>()->SetSizeDelta({150, 50});
    Step();
    // 150 less margins and spacing leaves 110. The minimums are 0 and 40, so 70 remain for the 60
    // and 80 wished for beyond them; each child gets half of its wish: 30 and 40 + 40.
    EXPECT_THAT(Columns(group), ElementsAre(Pair(10, 30), Pair(60, 80)));

    group.GetComponent<Rectangle>()->SetSizeDelta({320, 50});
    wide->SetFlexible(Axis::Horizontal, -1);
    wide->SetIgnored(true);
    line->SetChildAlignment(Alignment::UpperLeft);
    Step();
    // The line had squeezed this child to 30. With room again it returns to 60, so a width set by
    // the line must not be taken for the child's own.
    EXPECT_THAT(Columns(group)[0], Pair(10, 60)) << "its own size is not forgotten";
}

TEST_F(LayoutTest, AGridBreaksItsRows) {
    SceneObject& group = *Make("grid", {0, 0, 250, 300}).Object();
    auto* grid = group.AddComponent<GridLayout>();
    grid->SetCellSize({70, 50});
    grid->SetSpacing({10, 10});
    for (int i = 0; i < 5; ++i) Child(group, {1, 1});
    group.AddComponent<ContentFitter>();
    Step();
    // Three cells take 3 * 70 + 2 * 10 = 230 of 250; a fourth would need 310. The children's own
    // size of 1 by 1 plays no part.
    EXPECT_THAT(Columns(group), ElementsAre(Pair(0, 70), Pair(80, 70), Pair(160, 70), Pair(0, 70), Pair(80, 70)));
    // Two rows: 50 + 10 + 50. The fitter changes only the height here, or the rows would break
    // differently.
    EXPECT_EQ(group.GetComponent<Rectangle>()->Size().Y, 110);
}

TEST_F(LayoutTest, AParagraphIsAsHighAsItsWidthAllows) {
    SceneObject& list = *Make("list", {0, 0, 200, 10}).Object();
    list.AddComponent<VerticalLayout>();
    list.AddComponent<ContentFitter>();
    auto* text = Child(list, {100, 100}).AddComponent<Text>();
    text->SetContent("one two three four five six seven eight nine ten eleven twelve");
    Step();
    const float narrow = list.GetComponent<Rectangle>()->Size().Y;
    EXPECT_GT(narrow, 50);
    // The old height is passed on unchanged, so it is the fitter that must bring it down to one
    // line.
    list.GetComponent<Rectangle>()->SetSizeDelta({1000, narrow});
    Step();
    EXPECT_NEAR(list.GetComponent<Rectangle>()->Size().Y, 25, 1);

    text->SetContent("one\ntwo");
    list.GetComponent<Rectangle>()->ForceLayout();
    EXPECT_NEAR(list.GetComponent<Rectangle>()->Size().Y, 50, 1) << "without waiting for the end of the frame";
}

TEST_F(LayoutTest, GroupsOfOnesOwnAreAskedForWidthsFirst) {
    // A group of one's own reports its needs with SetInput in Measure and moves its children with
    // PlaceChild in Arrange. Calls notes the order: small letters for measuring, capitals for
    // arranging.
    struct Staircase : LayoutGroup {
        std::string Calls;
        void Measure(Axis axis) override {
            Calls += axis == Axis::Horizontal ? 'w' : 'h';
            SetInput(axis, {0, 10 * static_cast<float>(Children().size()), 0});
        }
        void Arrange(Axis axis) override {
            Calls += axis == Axis::Horizontal ? 'W' : 'H';
            float start = StartOffset(axis, Input(axis).Preferred);
            for (Rectangle* child : Children()) {
                PlaceChild(*child, axis, start, 10);
                start += 10;
            }
        }
    };
    SceneObject& group = *Make("stairs", {0, 0, 100, 100}).Object();
    auto* stairs = group.AddComponent<Staircase>();
    stairs->SetChildAlignment(Alignment::LowerRight);
    Child(group, {1, 1});
    // Inactive children are missing from Children(), so only two steps of 10 are counted.
    Child(group, {1, 1}).SetActive(false);
    Child(group, {1, 1});
    Step();
    EXPECT_EQ(stairs->Calls, "wWhH");
    // The content is 20 long and is pushed to the end, to 100 - 20 = 80. Vertical offsets count
    // from the top, so the first child has its lower edge at 100 - 80 - 10 = 10.
    EXPECT_EQ(group.Children()[0]->GetComponent<Rectangle>()->BoundsIn(group), (Rect{80, 10, 10, 10}));
    EXPECT_EQ(group.Children()[2]->GetComponent<Rectangle>()->BoundsIn(group), (Rect{90, 0, 10, 10}));
    Step();
    stairs->Calls.clear();
    Step();
    EXPECT_EQ(stairs->Calls, "") << "nothing has changed";
}

TEST_F(LayoutTest, RoutinesAtTheEndOfTheFrameSeeTheNewSizes) {
    struct Reader : Component {
        float Width = 0;
        Routine Read() {
            // Layout must come before the routines that wait for the end of the frame; otherwise
            // this would read the old 50 instead of 300 - 20 = 280.
            co_await EndOfFrame();
            Width = Rectangle::Of(*Object()).Size().X;
        }
    };
    SceneObject& group = *Make("group", {0, 0, 300, 50}).Object();
    auto* line = group.AddComponent<HorizontalLayout>();
    line->SetMargins({10, 10, 0, 0});
    auto* element = Child(group, {50, 50}).AddComponent<LayoutElement>();
    element->SetFlexible(Axis::Horizontal, 1);
    auto* reader = element->Object()->AddComponent<Reader>();
    reader->StartRoutine(reader->Read());
    Step();
    EXPECT_EQ(reader->Width, 280);
}

TEST_F(LayoutTest, WhatListenersChangeMeanwhileIsLaidOutToo) {
    SceneObject& group = *Make("group", {0, 0, 200, 50}).Object();
    group.AddComponent<HorizontalLayout>();
    SceneObject& picture = Child(group, {20, 20});
    auto* frame = Child(group, {20, 20}).AddComponent<LayoutElement>();
    Rectangle& size = Rectangle::Of(picture);
    const Subscription follows =
        size.DimensionsChanged.Subscribe([&] { frame->SetPreferred(Axis::Horizontal, size.Size().Y); });
    Step(2);
    EXPECT_EQ(Rectangle::Of(*frame->Object()).Size().X, 50);
}

}  // namespace Engine
