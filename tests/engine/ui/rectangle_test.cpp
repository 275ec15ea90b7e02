/*
 * Checks how a Rectangle gets its place from its parent, its anchor, its position and its size,
 * and that the other views of that place agree: offsets, world corners, the object's own position
 * and points of the screen. Most tests change one value and read another without a frame in
 * between, so derived values must be current at once. Only a new screen size is given a frame to
 * arrive. The expected numbers are plain arithmetic on a canvas where one unit is one pixel.
 */
#include "engine/render/camera.h"
#include "engine/ui/ui_world.h"

namespace Engine {

using RectangleTest = UiWorld;
using Place = Rectangle::Place;

TEST_F(RectangleTest, FollowsItsParentByItsAnchors) {
    // The position is that of the rectangle's own corner or middle that matches the anchor.
    // TopLeft with {10, -20} and a height of 30 has its lower edge at 100 - 20 - 30 = 50. Along a
    // filled axis the size is a difference to the parent: -20 gives 180 of 200 and 280 of 300,
    // with 10 free on either side.
    const struct {
        Place Anchor;
        Vector2 Position, Size;
        Rect Expected;  // in a parent of 200 x 100, and when it is 300 x 100
        Rect Wider;
    } cases[] = {
        {Place::TopLeft, {10, -20}, {50, 30}, {10, 50, 50, 30}, {10, 50, 50, 30}},
        {Place::BottomRight, {0, 0}, {50, 30}, {150, 0, 50, 30}, {250, 0, 50, 30}},
        {Place::Center, {0, 10}, {50, 30}, {75, 45, 50, 30}, {125, 45, 50, 30}},
        {Place::FillTop, {0, 0}, {-20, 30}, {10, 70, 180, 30}, {10, 70, 280, 30}},
        {Place::Fill, {0, 0}, {-20, -10}, {10, 5, 180, 90}, {10, 5, 280, 90}},
    };
    Rectangle& parent = Make("parent", {100, 100, 200, 100});
    Rectangle& child = Rectangle::Of(*SceneObject::Create("child", parent.Object()));
    for (const auto& c : cases) {
        // The case before left the parent 300 wide.
        parent.SetSizeDelta({200, 100});
        child.SetAnchor(c.Anchor);
        child.SetAnchoredPosition(c.Position);
        child.SetSizeDelta(c.Size);
        EXPECT_EQ(child.Anchor(), c.Anchor);
        EXPECT_EQ(child.BoundsIn(*parent.Object()), c.Expected) << int(c.Anchor);
        parent.SetSizeDelta({300, 100});
        EXPECT_EQ(child.BoundsIn(*parent.Object()), c.Wider) << int(c.Anchor);
    }
}

TEST_F(RectangleTest, OffsetsAreTheCorners) {
    Rectangle& rectangle = Make("", {100, 100, 200, 100});
    rectangle.SetPivot({0.5f, 0.5f});
    // Around a pivot in the middle, {200, 150} puts the lower left corner at 200 - 100 and 150 -
    // 50.
    rectangle.SetAnchoredPosition({200, 150});
    EXPECT_EQ(rectangle.LowerLeftOffset(), (Vector2{100, 100}));
    // Moving one corner leaves the opposite one where it is, so the size changes: first to 250 x
    // 140, then to 50 x 40.
    rectangle.SetLowerLeftOffset({50, 60});
    EXPECT_EQ(rectangle.UpperRightOffset(), (Vector2{300, 200}));
    rectangle.SetUpperRightOffset({100, 100});
    EXPECT_EQ(rectangle.Size(), (Vector2{50, 40}));
    EXPECT_EQ(rectangle.WorldCorners()[2], (Vector3{100, 100, 0}));
}

TEST_F(RectangleTest, ItsPositionAndThatOfTheObjectAreOne) {
    Rectangle& parent = Make("parent", {100, 100, 200, 100});
    Rectangle& child = Rectangle::Of(*SceneObject::Create("child", parent.Object()));
    child.SetAnchor(Place::TopRight);
    // The upper right corner of the parent is at {300, 200}, which makes this {-50, -50} from the
    // anchor. When the parent grows by 100 the anchor moves to 400 and the object to 350.
    child.Object()->SetPosition({250, 150, 0});
    EXPECT_EQ(child.AnchoredPosition(), (Vector2{-50, -50}));
    parent.SetSizeDelta({300, 100});
    EXPECT_EQ(child.Object()->Position(), (Vector3{350, 150, 0}));

    // Under another parent it stays where it is in the world, or where it is between its anchors.
    Rectangle& other = Make("other", {0, 0, 1000, 200});
    // The new anchor is at {1000, 200}. Staying at {350, 150} in the world takes an anchored
    // position of 350 - 1000 = -650.
    child.Object()->SetParent(other.Object(), Keep::World);
    EXPECT_EQ(child.AnchoredPosition(), (Vector2{-650, -50}));
    // Now the -650 is kept and the world position gives way: 400 - 650 = -250.
    child.Object()->SetParent(parent.Object(), Keep::Local);
    EXPECT_EQ(child.AnchoredPosition(), (Vector2{-650, -50}));
    EXPECT_EQ(child.Object()->Position(), (Vector3{-250, 150, 0}));
}

TEST_F(RectangleTest, OnAnOverlayCanvasWorldUnitsArePixels) {
    Canvas->SetScaleFactor(2);
    const Rectangle& root = Rectangle::Of(*Canvas->Object());
    // The canvas has 1000 / 2 by 500 / 2 units and is scaled by 2, so its corner is still that of
    // the screen. Likewise {10 + 30, 20 + 40} ends up at {80, 120}.
    EXPECT_EQ(root.Size(), (Vector2{500, 250}));
    EXPECT_EQ(Canvas->Object()->LocalScale().X, 2);
    EXPECT_EQ(root.WorldCorners()[2], (Vector3{1000, 500, 0}));
    EXPECT_EQ(Make("", {10, 20, 30, 40}).WorldCorners()[2], (Vector3{80, 120, 0}));

    Screen::Width = 800;
    Step();
    EXPECT_EQ(root.Size(), (Vector2{400, 250}));
}

TEST_F(RectangleTest, TellsOnceWhenItsSizeChanges) {
    Rectangle& parent = Make("parent", {0, 0, 200, 100});
    Rectangle& child = Rectangle::Of(*SceneObject::Create("child", parent.Object()));
    child.SetAnchor(Place::Fill);
    int changes = 0;
    const Subscription subscription = child.DimensionsChanged.Subscribe([&] { ++changes; });
    parent.SetSizeDelta({300, 100});
    EXPECT_EQ(changes, 1);
    // The same size again, or a move without a new size, must stay silent.
    parent.SetSizeDelta({300, 100});
    parent.SetAnchoredPosition({50, 50});
    EXPECT_EQ(changes, 1);
}

TEST_F(RectangleTest, CopiesLieWhereTheirOriginalDoes) {
    Rectangle& original = Make("original", {10, 20, 30, 40});
    const SceneObject* copy = Instantiate(*original.Object(), Canvas->Object());
    EXPECT_EQ(copy->GetComponent<Rectangle>()->BoundsIn(*Canvas->Object()), original.BoundsIn(*Canvas->Object()));
}

TEST_F(RectangleTest, PointsOfTheScreenReachARectangleInTheWorld) {
    SceneObject* eye = SceneObject::Create("Eye");
    eye->SetPosition({0, 0, -10});
    auto* camera = eye->AddComponent<Camera>();
    Rectangle& sign = Rectangle::Of(*SceneObject::Create("Sign"));
    sign.SetSizeDelta({2, 1});
    sign.Object()->SetRotation(Quaternion::Euler(0, 30, 0));
    // Corner 2 is the upper right one, which is {1, 0.5} from the middle of a 2 x 1 sign. The way
    // to the screen and back has to undo both perspective and the turn by 30 degrees.
    const Vector3 corner = sign.WorldCorners()[2];
    const Vector3 seen = camera->WorldToScreen(corner);
    const auto point = sign.ToLocal({seen.X, seen.Y}, camera);
    ASSERT_TRUE(point);
    EXPECT_NEAR(point->X, 1, 1e-3f);
    EXPECT_NEAR(point->Y, 0.5f, 1e-3f);
    // Five pixels to the right are already outside, five to the left and down are inside.
    EXPECT_FALSE(sign.Contains({seen.X + 5, seen.Y}, camera));
    EXPECT_TRUE(sign.Contains({seen.X - 5, seen.Y - 5}, camera));
}

}  // namespace Engine
