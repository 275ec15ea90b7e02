/*
 * Checks what canvases hand on for drawing: the order of the quads, their batches, clips and
 * positions. Most tests paint plain rectangles and compare the string from Drawn, which runs a
 * step and gives one letter for each quad, from the lowest to the uppermost. Where the letters do
 * not tell enough, tests look into DrawList::Shown() after a step. The canvas measures 1000 by
 * 500, and Y grows upwards.
 */
#include "engine/allocations.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/ui/canvas_draw_list.h"
#include "engine/ui/crowded_screen.h"
#include "engine/ui/ui_world.h"

namespace Engine {

namespace {

class PictureTest : public UiWorld {
protected:
    /// The colours of all quads, in the order of drawing.
    static std::string Drawn() {
        Step();
        std::string colors;
        for (const DrawList* list : DrawList::Shown()) {
            for (const DrawList::Batch& batch : list->Batches) {
                // Each quad has six indices, and the vertex of the first gives the colour for all
                // of it.
                for (uint32_t i = batch.FirstIndex; i < batch.FirstIndex + batch.IndexCount; i += 6) {
                    const Pixel color = list->Vertices[list->Indices[i]].Color;
                    // The first channel that is not zero decides, so only pure colours give a
                    // clear letter; black is k.
                    colors += color.R ? 'r' : color.G ? 'g' : color.B ? 'b' : 'k';
                }
            }
        }
        return colors;
    }
    // Without a sprite of their own, painted images look alike to the batching, whatever their
    // colour.
    Image& Paint(const Rect& place, const Color& color, SceneObject* parent = nullptr) {
        auto& image = *MakeImage("", place, parent).GetComponent<Image>();
        image.SetColor(color);
        return image;
    }
    static constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
};

}  // namespace

TEST_F(PictureTest, ShowsTheScreenInPixels) {
    Canvas->SetScaleFactor(2);
    Paint({10, 20, 30, 40}, red);
    Step();
    ASSERT_EQ(DrawList::Shown().size(), 1u);
    const DrawList& list = *DrawList::Shown()[0];
    EXPECT_EQ(list.Space, nullptr);
    // Positions are multiplied by the scale factor: the corners 10, 20 and 40, 60 become 20, 40
    // and 80, 120.
    EXPECT_EQ(list.Vertices[0].Position, (Vector3{20, 40, 0}));
    EXPECT_EQ(list.Vertices[2].Position, (Vector3{80, 120, 0}));
}

TEST_F(PictureTest, EveryChangeIsSeen) {
    // Both cover the same place, so their order must never be changed by batching.
    Image &a = Paint({0, 0, 100, 100}, red), &b = Paint({0, 0, 100, 100}, green);
    EXPECT_EQ(Drawn(), "rg");
    a.Object()->SetSiblingIndex(1);
    EXPECT_EQ(Drawn(), "gr");
    a.SetColor(blue);
    EXPECT_EQ(Drawn(), "gb");
    // The tint is multiplied with the colour, which turns green into black.
    b.SetTint({0, 0, 0, 1});
    EXPECT_EQ(Drawn(), "kb");
    b.Object()->SetActive(false);
    EXPECT_EQ(Drawn(), "b");
    a.Object()->AddComponent<CanvasGroup>()->SetAlpha(0);
    // What is fully transparent gives no quads at all.
    EXPECT_EQ(Drawn(), "");
    a.Object()->GetComponent<CanvasGroup>()->SetAlpha(1);
    a.Object()->SetLocalPosition({7, 0, 0});
    Step();
    // The local position counts from the middle of the canvas: 500 + 7.
    EXPECT_EQ(DrawList::Shown()[0]->Vertices[0].Position.X, 507);
    Destroy(a.Object());
    EXPECT_EQ(Drawn(), "");
}

TEST_F(PictureTest, WhatCoversNothingJoinsAnEarlierBatch) {
    Texture texture("t", 4, 4);
    Sprite sprite("s", &texture, {});
    for (int i = 0; i < 5; ++i) {
        // The pairs are 150 apart and 100 wide, so no pair touches the next. A later red can
        // therefore join the first batch without hiding an earlier green.
        const float x = 150 * static_cast<float>(i);
        Paint({x, 0, 100, 100}, red);
        Paint({x + 10, 10, 50, 50}, green).SetSprite(&sprite);
    }
    EXPECT_EQ(Drawn(), "rrrrrggggg");
    EXPECT_EQ(DrawList::Shown()[0]->Batches.size(), 2u);
    // The green one of the second pair runs from 160 to 210 and overlaps this one from 200 on.
    // Blue would fit the batch of the reds, but there it would lie below the green, so it needs a
    // third.
    Paint({200, 20, 50, 50}, blue);  // over one of the green ones
    EXPECT_EQ(Drawn(), "rrrrrgggggb");
}

TEST_F(PictureTest, ANewLookGoesBelowWhatItDoesNotCover) {
    Texture texture("t", 4, 4);
    Sprite sprite("s", &texture, {});
    Paint({0, 0, 100, 100}, red);
    Paint({200, 0, 100, 100}, green).SetSprite(&sprite);
    Paint({200, 0, 50, 50}, blue);
    // Blue must stay above green and so cannot simply join the batch of red before it. Green moves
    // below red instead, which it does not touch, and red and blue share a batch.
    EXPECT_EQ(Drawn(), "grb");
    EXPECT_EQ(DrawList::Shown()[0]->Batches.size(), 2u);
}

TEST_F(PictureTest, AViewportClipsWhatCrossesItsEdge) {
    SceneObject& view = *Make("view", {100, 100, 200, 100}).Object();
    view.AddComponent<Viewport>();
    Paint({0, 0, 160, 50}, red, &view);
    Paint({150, 0, 100, 50}, green, &view);
    Paint({300, 0, 50, 50}, blue, &view);
    // Positions are relative to the view, which is 200 wide: red ends at 160, green crosses the
    // edge, and blue begins outside at 300 and is left out.
    EXPECT_EQ(Drawn(), "rg");
    const auto& batches = DrawList::Shown()[0]->Batches;
    ASSERT_EQ(batches.size(), 2u);
    // What lies wholly inside needs no clip, which leaves it free to share a batch with unclipped
    // images.
    EXPECT_FALSE(batches[0].Clip);
    EXPECT_EQ(batches[1].Clip, (Rect{100, 100, 200, 100}));
}

TEST_F(PictureTest, WhatAnOpaquePictureHidesIsNotDrawn) {
    Texture texture("t", 4, 4);
    Paint({0, 0, 1000, 500}, red);
    auto& whole = Make("whole", {0, 0, 1000, 500});
    auto& picture = *whole.Object()->AddComponent<RawImage>();
    picture.SetTexture(&texture);
    picture.SetColor(green);
    Paint({0, 0, 100, 100}, blue);
    EXPECT_EQ(Drawn(), "rgb") << "it may have transparent pixels";
    picture.SetOpaque(true);
    EXPECT_EQ(Drawn(), "gb");
    // Ten units at the right stay uncovered, so red must come back.
    whole.SetSizeDelta({990, 500});
    EXPECT_EQ(Drawn(), "rgb") << "a strip of what lies below can be seen";
    whole.SetSizeDelta({1000, 500});
    // Half transparent, the picture no longer hides anything, even though it is still marked as
    // opaque.
    whole.Object()->AddComponent<CanvasGroup>()->SetAlpha(0.5f);
    EXPECT_EQ(Drawn(), "rgb");
}

TEST_F(PictureTest, CanvasesLieOnEachOtherByTheirOrder) {
    Image& low = Paint({0, 0, 100, 100}, red);
    Paint({0, 0, 100, 100}, green);
    // The fixture's member Canvas hides the type of that name, so the type needs its namespace
    // here.
    auto* layer = low.Object()->AddComponent<Engine::Canvas>();
    EXPECT_EQ(Drawn(), "rg") << "among its siblings";
    layer->SetSortingOrder(1);
    EXPECT_EQ(Drawn(), "gr");
    // The image goes with its own canvas; it does not fall back to the canvas above.
    layer->SetEnabled(false);
    EXPECT_EQ(Drawn(), "g");
}

TEST_F(PictureTest, ALayerFollowsItsObject) {
    SceneObject& layer = *Make("layer", {100, 100, 100, 100}).Object();
    layer.AddComponent<Engine::Canvas>()->SetSortingOrder(1);
    Paint({0, 0, 100, 100}, red, &layer);
    const auto corner = [] {
        Step();
        return DrawList::Shown()[0]->Vertices[2].Position;
    };
    EXPECT_EQ(corner(), (Vector3{200, 200, 0}));
    layer.SetLocalScale({2, 3, 1});
    // The corner lies at 100, 100 within the layer, so scaling gives 100 + 2 * 100 = 300 and 100 +
    // 3 * 100 = 400.
    EXPECT_EQ(corner(), (Vector3{300, 400, 0}));
    layer.SetLocalRotation(Quaternion::Euler(0, 0, 90));
    // The turn by 90 degrees takes the scaled corner 200, 300 to -300, 200, so X is 100 - 300 =
    // -200.
    EXPECT_NEAR(corner().X, -200, 0.01f);
}

TEST_F(PictureTest, ACanvasInTheWorldMovesWithoutBeingDrawnAnew) {
    SceneObject* unit = SceneObject::Create("unit");
    SceneObject* bar = SceneObject::Create("bar", unit);
    // Kept inactive until the mode is set, so that it starts as a canvas in the world.
    bar->SetActive(false);
    Rectangle::Of(*bar).SetSizeDelta({4, 1});
    auto* canvas = bar->AddComponent<Engine::Canvas>();
    canvas->SetMode(Canvas::RenderMode::World);
    bar->AddComponent<Image>();
    bar->SetActive(true);
    Step();
    ASSERT_EQ(DrawList::Shown().size(), 1u);
    const DrawList& list = *DrawList::Shown()[0];
    EXPECT_EQ(list.Space, bar);
    // Vertices are relative to the bar and centred on it: a width of 4 starts at -2, a height of 1
    // at -0.5.
    EXPECT_EQ(list.Vertices[0].Position, (Vector3{-2, -0.5f, 0}));
    unit->SetPosition({10, 0, 5});
    // Only the space of the list has moved, not its vertices, so nothing has to be built again.
    EXPECT_FALSE(canvas->DrawList().WantsLayout(*canvas));
}

TEST_F(PictureTest, ACanvasCanFillTheViewOfACamera) {
    SceneObject* eye = SceneObject::Create("eye");
    eye->SetPlacement({1, 2, 3}, Quaternion::Euler(20, 30, 0));
    auto* camera = eye->AddComponent<Camera>();
    SceneObject* object = SceneObject::Create("hologram");
    object->SetActive(false);
    auto* canvas = object->AddComponent<Engine::Canvas>();
    canvas->SetMode(Canvas::RenderMode::Camera);
    canvas->SetCamera(camera);
    canvas->SetScaleFactor(2);
    // The only graphic sits on the inner canvas, so the outer one adds no list to those shown.
    SceneObject& layer = MakeImage("layer", {0, 0, 100, 100}, object);
    layer.AddComponent<Engine::Canvas>()->SetSortingOrder(1);
    object->SetActive(true);
    Step();
    const auto corners = Rectangle::Of(*object).WorldCorners();
    // Two opposite corners must land on the corners of the screen, however the camera is placed
    // and turned.
    const Vector3 lower = camera->WorldToScreen(corners[0]), upper = camera->WorldToScreen(corners[2]);
    EXPECT_NEAR(lower.X, 0, 0.1f);
    EXPECT_NEAR(lower.Y, 0, 0.1f);
    EXPECT_NEAR(upper.X, 1000, 0.1f);
    EXPECT_NEAR(upper.Y, 500, 0.1f);
    ASSERT_EQ(DrawList::Shown().size(), 1u);
    EXPECT_EQ(DrawList::Shown()[0]->Space, &layer) << "a sheet of its own is of the same kind";
    EXPECT_EQ(DrawList::Shown()[0]->Camera, camera);
}

TEST_F(PictureTest, AFrameWithoutChangesAllocatesNothing) {
    CrowdedScreen screen(*Canvas->Object());
    // The pointer rests over the interface, so the measured frame has something below it.
    Input::SetPointer(Input::Mouse, {500, 250}, false);
    // The first steps may allocate: they do the layout and let the buffers reach their size.
    Step(3);
    EXPECT_LT(DrawList::Shown()[0]->Batches.size(), 20u);
    const size_t before = allocations;
    Step();
    EXPECT_EQ(allocations, before);
}

TEST_F(PictureTest, AViewportClipsOnEveryKindOfScreenCanvas) {
    SceneObject& view = *Make("view", {100, 100, 200, 100}).Object();
    view.AddComponent<Viewport>();
    // The image has a canvas of its own while the viewport lies above that, so the clip has to
    // reach across the two.
    Paint({150, 0, 100, 50}, green, &view).Object()->AddComponent<Engine::Canvas>()->SetSortingOrder(1);
    Canvas->SetCamera(SceneObject::Create()->AddComponent<Camera>());
    for (const auto mode : {Canvas::RenderMode::Overlay, Canvas::RenderMode::Camera}) {
        Canvas->SetMode(mode);
        // Stops here if nothing is drawn, since the next line needs a list, a batch and a clip.
        ASSERT_EQ(Drawn(), "g");
        const Rect clip = DrawList::Shown().back()->Batches[0].Clip.value();
        // With a camera the clip passes through the world and back, so it is compared with room
        // for rounding.
        EXPECT_NEAR(clip.X, 100, 0.5f);
        EXPECT_NEAR(clip.Width, 200, 0.5f);
    }
}

}  // namespace Engine
