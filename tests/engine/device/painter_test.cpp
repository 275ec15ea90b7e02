/*
 * Draws small scenes in a real window and compares the colours at chosen places with what shapes,
 * shaders, lights, cameras and effects should give. PainterTest sets up a camera, and its helpers
 * add shapes and take pictures. A test changes the scene, calls Draw, which runs a frame and then
 * captures, and reads the colours. Places are shares of the window, counted from the bottom left.
 * Several tests run at quality 7 and 8, because shadows differ between these levels.
 */
#include <algorithm>

#include "engine/core/scene_object.h"
#include "engine/device/gl.h"
#include "engine/device/painter.h"
#include "engine/device/sprites.h"
#include "engine/device/window_fixture.h"
#include "engine/render/camera.h"
#include "engine/render/debug_draw.h"
#include "engine/render/draw_list.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/services/device.h"

namespace Engine {

namespace {
// The background differs clearly from red and green, so a place that no shape covers can be told
// apart.
constexpr Color black{0, 0, 0, 1}, red{0.8f, 0.1f, 0.1f, 1}, green{0.1f, 0.7f, 0.2f, 1},
    background{0.2f, 0.3f, 0.4f, 1};
constexpr Vector2 middle{0.5f, 0.5f};
}  // namespace

/// A camera 10 m before the origin, which looks ahead.
class PainterTest : public WindowTest {
protected:
    PainterTest() {
        Quality::SetLevel(7);
        camera_ = AddCamera({0, 0, -10});
    }
    // The list is shared and holds plain pointers, which may lead to a list on the stack of a test
    // that has ended.
    ~PainterTest() override { DrawList::Shown().clear(); }

    static Camera* AddCamera(const Vector3& position) {
        SceneObject* object = SceneObject::Create("Camera");
        object->SetPosition(position);
        auto* camera = object->AddComponent<Camera>();
        camera->Background = background;
        return camera;
    }
    // Each shape gets a material of its own, so a test can change one without touching the others.
    MeshRenderer* AddShape(MeshRenderer::Form shape, const Color& color, const char* shader,
                           const Vector3& position = {}) {
        SceneObject* object = SceneObject::Create("Shape");
        object->SetPosition(position);
        auto* renderer = object->AddComponent<MeshRenderer>();
        renderer->Shape = shape;
        renderer->Size = {4, 4, 4};
        auto& material = materials_.emplace_back(std::make_unique<Material>());
        material->Shader = Shader::Find(shader);
        material->Color = color;
        renderer->SetMaterial(material.get());
        return renderer;
    }
    static Picture Draw(const std::string& name = "test") {
        Step();
        return Capture(name);
    }

    Camera* camera_;
    // Renderers keep plain pointers to these. Holding each material by pointer keeps its address
    // when the vector grows.
    std::vector<std::unique_ptr<Material>> materials_;
};

TEST_F(PainterTest, TheWorldFillsTheWindowAlsoWithFewerPixels) {
    // The choice is made when a window opens, so it has to be closed and opened again. The scene
    // stays.
    const auto open = [](bool sparesProcessor) {
        Window::Close();
        Window::Open({.Title = "Test", .Width = 320, .Height = 180, .SparesProcessor = sparesProcessor});
    };
    AddShape(MeshRenderer::Form::Box, red, "Unlit");
    open(true);
    const Picture picture = Draw("spared");
    open(false);
    const Picture full = Draw();
    // The middle, two opposite corners of the box, a place to the side and the ends of the window
    // would show a world that is shifted, badly stretched or fills only a part.
    for (const Vector2 place : {middle, Vector2{0.58f, 0.65f}, {0.42f, 0.35f}, {0.65f, 0.5f}, {0, 0}, {0.99f, 0.99f}}) {
        EXPECT_TRUE(IsAbout(ColorAt(picture, place), ColorAt(full, place))) << place.X << " " << place.Y;
    }
}

TEST_F(PainterTest, TheWorldKeepsItsPlaceWhenItGetsFewerPixelsStill) {
    AddShape(MeshRenderer::Form::Box, red, "Unlit");
    const Picture full = Draw();
    // Separate from the painter of the window, so that its setting does not reach other tests.
    Painter painter;
    painter.DrawsCheaply = true;
    // SparePixels runs after each pass, so the four pictures are drawn after 0, 1, 2 and 3
    // reductions.
    for (int times = 0; times < 4; ++times, painter.SparePixels()) {
        painter.Draw(full.Width, full.Height);
        // Copied for its size; the pixels are overwritten by the next call.
        Picture picture = full;
        gl.ReadPixels(0, 0, full.Width, full.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
        for (const Vector2 place : {middle, Vector2{0.58f, 0.65f}, {0.42f, 0.35f}, {0.65f, 0.5f}, {0.99f, 0.99f}}) {
            EXPECT_TRUE(IsAbout(ColorAt(picture, place), ColorAt(full, place))) << times << ": " << place.X;
        }
    }
}

TEST_F(PainterTest, DrawsEveryShapeInItsOutline) {
    using Form = MeshRenderer::Form;
    // FillsCorner and FillsTop tell the outlines apart: a sphere reaches the top of its square but
    // not the corner, a box reaches both.
    const struct {
        Form Shape;
        bool FillsCorner, FillsTop;
    } cases[] = {{Form::Box, true, true},      {Form::Sphere, false, true}, {Form::Cylinder, true, true},
                 {Form::Capsule, false, true}, {Form::Cone, false, true},   {Form::Plane, false, false},
                 {Form::Ring, false, false}};
    const Vector2 corner{0.58f, 0.65f}, top{0.5f, 0.65f};  // of a square of 4 m, nearly
    for (const auto& c : cases) {
        const MeshRenderer* shape = AddShape(c.Shape, red, "Unlit");
        const Picture picture = Draw();
        const std::string name(NameOf(c.Shape));
        // The camera is level with these shapes and sees them from the edge, so they must not
        // cover the middle.
        const bool isFlat = c.Shape == Form::Plane || c.Shape == Form::Ring;
        EXPECT_EQ(IsAbout(ColorAt(picture, middle), red), !isFlat) << name;
        EXPECT_EQ(IsAbout(ColorAt(picture, corner), red), c.FillsCorner) << name;
        EXPECT_EQ(IsAbout(ColorAt(picture, top), red), c.FillsTop) << name;
        shape->Object()->SetRotation(Quaternion::Euler(-90, 0, 0));
        if (isFlat) {
            // The place is near the rim instead of in the middle, so that the same check holds for
            // the plane and the ring.
            EXPECT_TRUE(IsAbout(ColorAt(Draw(), {0.5f, 0.665f}), red)) << name << " from above";
        }
        DestroyNow(shape->Object());
    }
}

TEST_F(PainterTest, SmallRoundShapesKeepTheirSize) {
    using Form = MeshRenderer::Form;
    // A circle fills pi / 4 = 0.785 of the square around it, and the triangle of a cone half of
    // it.
    const struct {
        Form Shape;
        float Share;  // of the square around it
    } cases[] = {{Form::Sphere, 0.785f}, {Form::Capsule, 0.785f}, {Form::Cylinder, 1}, {Form::Cone, 0.5f}};
    for (const auto& c : cases) {
        // The camera stands at -10, so the shapes are 20 m and 60 m away, and the second looks
        // three times smaller. A coarser mesh for distant shapes must not make them shrink.
        for (const float away : {10.f, 50.f}) {
            const MeshRenderer* shape = AddShape(c.Shape, red, "Unlit", {0, 0, away});
            // The width of 4 m at this distance in pixels, taken from the camera so that the test
            // holds for any size of the window.
            const float side = camera_->WorldToScreen({4, 0, away}).X - camera_->WorldToScreen({0, 0, away}).X;
            const Picture picture = Draw();
            // Red shows as 204 in this channel and the background as 51, so 130 lies about halfway
            // and edge pixels count by their larger share.
            const auto count = std::ranges::count_if(picture.Pixels, [](Pixel pixel) { return pixel.R > 130; });
            EXPECT_NEAR(float(count) / (side * side), c.Share, 0.12f) << NameOf(c.Shape) << " of " << side << " pixels";
            DestroyNow(shape->Object());
        }
    }
}

TEST_F(PainterTest, ShadersMixWithWhatLiesBehind) {
    const Color half{red.R, red.G, red.B, 0.5f};
    // Unlit ignores the alpha. Transparent gives the mean of both colours, for red (0.8 + 0.1) / 2
    // = 0.45. Additive adds the halved colour to what is there: 0.1 + 0.4 = 0.5.
    const struct {
        const char* Shader;
        Color Expected;
    } cases[] = {{"Unlit", red},
                 {"Transparent", Lerp(green, red, 0.5f)},
                 {"Additive", {green.R + red.R / 2, green.G + red.G / 2, green.B + red.B / 2, 1}}};
    // Its front is at z = 3, behind the boxes under test, which end at 2.
    AddShape(MeshRenderer::Form::Box, green, "Unlit", {0, 0, 5});
    for (const auto& c : cases) {
        const MeshRenderer* shape = AddShape(MeshRenderer::Form::Box, half, c.Shader);
        const Color seen = ColorAt(Draw(), middle);
        EXPECT_TRUE(IsAbout(seen, c.Expected)) << c.Shader << ": " << testing::PrintToString(seen);
        DestroyNow(shape->Object());
    }
    const MeshRenderer* ghost = AddShape(MeshRenderer::Form::Box, red, "Cloaked");
    const Color seen = ColorAt(Draw("cloaked"), middle);
    // The cloaked box must let the green through and only tint it towards blue, without showing
    // its own red.
    EXPECT_TRUE(seen.G > green.G - 0.1f && seen.B > green.B + 0.05f) << testing::PrintToString(seen);
    DestroyNow(ghost->Object());
    AddShape(MeshRenderer::Form::Box, red, "GreyScale");
    const Color grey = ColorAt(Draw(), middle);
    // Equal channels suffice as proof, since red without the shader would give 0.8 and 0.1.
    EXPECT_NEAR(grey.R, grey.G, 0.02f);
}

TEST_F(PainterTest, TheSunLightsOneSideAndThrowsShadows) {
    SceneObject* sun = SceneObject::Create("Sun");
    sun->AddComponent<Light>();
    // Nearly straight down: over the 6 m from roof to ground the shadow moves by about 6 * 0.2 =
    // 1.2 m and stays below the roof.
    sun->SetRotation(Quaternion::LookRotation({0, -1, 0.2f}));
    camera_->Object()->SetPlacement({0, 12, -12}, Quaternion::Euler(45, 0, 0));
    MeshRenderer* ground = AddShape(MeshRenderer::Form::Box, {0.6f, 0.6f, 0.6f, 1}, "Lit", {0, -0.5f, 0});
    ground->Size = {40, 1, 40};
    MeshRenderer* roof = AddShape(MeshRenderer::Form::Box, red, "Lit", {0, 6, 0});
    roof->Size = {5, 0.5f, 5};

    // The view to the middle passes the height of the roof at about z = -6, well before its edge
    // at -2.5, so the shaded ground is not hidden.
    const Vector2 below{0.5f, 0.45f}, beside{0.15f, 0.45f};
    for (const int quality : {7, 8}) {
        Quality::SetLevel(quality);
        const Picture picture = Draw("sun" + std::to_string(quality));
        const float difference = ColorAt(picture, beside).G - ColorAt(picture, below).G;
        // Compares both ways: the shadow must be there at level 8 and must be missing at level 7.
        EXPECT_EQ(difference > 0.1f, quality == 8) << difference;
    }
}

TEST_F(PainterTest, LampsShineOnWhatIsNearUntilTheyFade) {
    Quality::SetLevel(8);
    // Without strength the sun adds nothing, so the picture before the flash is a steady base to
    // compare with.
    SceneObject::Create("Sun")->AddComponent<Light>()->Intensity = 0;
    MeshRenderer* wall = AddShape(MeshRenderer::Form::Box, {0.6f, 0.6f, 0.6f, 1}, "Lit");
    wall->Size = {30, 30, 1};
    const Color before = ColorAt(Draw(), middle);

    SceneObject* flash = SceneObject::Create("Flash");
    // The wall begins at z = -0.5, so the lamp is 1.5 m from it and well within its range of 4 m.
    flash->SetPosition({0, 0, -2});
    auto* light = flash->AddComponent<Light>();
    light->Intensity = 5;
    light->Range = 4;
    light->Color = {1, 0, 0, 1};
    light->Fade = 0.5f;
    const Picture lit = Draw("lamp");
    EXPECT_GT(ColorAt(lit, middle).R, before.R + 0.2f);
    EXPECT_TRUE(IsAbout(ColorAt(lit, {0.9f, 0.5f}), ColorAt(lit, {0.1f, 0.5f}))) << "out of its reach";
    EXPECT_LT(ColorAt(lit, {0.9f, 0.5f}).R, before.R + 0.05f);
    // Lets the fade of half a second run out.
    Step(16);
    EXPECT_TRUE(IsAbout(ColorAt(Draw(), middle), before));

    light->Range = 0;  // a second sun
    // Without a fade the light shines again, although its former fade has ended.
    light->Fade = 0;
    EXPECT_GT(ColorAt(Draw(), {0.9f, 0.5f}).R, before.R + 0.2f);
}

TEST_F(PainterTest, CamerasShareTheScreenByDepthAndLayer) {
    constexpr int hidden = 20;
    AddShape(MeshRenderer::Form::Box, red, "Unlit");
    // Stands before the red box, so it would cover the middle if the first camera ignored its
    // mask.
    AddShape(MeshRenderer::Form::Box, green, "Unlit", {0, 0, -3})->Object()->SetLayer(hidden);
    camera_->LayerMask = ~(1 << hidden);
    Camera* map = AddCamera({0, 0, -10});
    // The greater depth puts this camera on top of the first one.
    map->Depth = 1;
    map->Viewport = {0.6f, 0.6f, 0.4f, 0.4f};
    map->LayerMask = 1 << hidden;
    for (const int quality : {7, 8}) {
        Quality::SetLevel(quality);
        const Picture picture = Draw("cameras" + std::to_string(quality));
        EXPECT_TRUE(IsAbout(ColorAt(picture, middle), red, 0.08f));
        // The viewport reaches from 0.6 to 1, so 0.8 is its middle, where its box is. At 0.62,
        // near its edge, its own background shows.
        EXPECT_TRUE(IsAbout(ColorAt(picture, {0.8f, 0.8f}), green, 0.08f));
        EXPECT_TRUE(IsAbout(ColorAt(picture, {0.62f, 0.8f}), background, 0.08f));
    }
}

TEST_F(PainterTest, TheRenderQueueComesBeforeTheDistance) {
    MeshRenderer* near = AddShape(MeshRenderer::Form::Box, red, "Transparent", {0, 0, -2});
    AddShape(MeshRenderer::Form::Box, green, "Transparent", {0, 0, 4});
    // Both boxes have full alpha, so what is drawn last is what is seen. With equal queues the
    // farther one goes first.
    EXPECT_TRUE(IsAbout(ColorAt(Draw(), middle), red));
    // The lower queue moves the near box to the front of the order. The farther green then covers
    // it, which works only because transparent shapes leave no depth behind.
    near->SharedMaterial()->RenderQueue = 2600;
    EXPECT_TRUE(IsAbout(ColorAt(Draw(), middle), green));
}

TEST_F(PainterTest, UnitsDarkenTheGroundWithoutRealShadows) {
    camera_->Object()->SetPlacement({0, 12, -12}, Quaternion::Euler(45, 0, 0));
    // The fixture stays at quality 7, where the sun throws no shadows, so a darker middle can come
    // only from the blob.
    AddShape(MeshRenderer::Form::Plane, {0.6f, 0.6f, 0.6f, 1}, "Unlit")->Size = {40, 1, 40};
    SceneObject::Create("Unit")->AddComponent<BlobShadow>();
    const Picture picture = Draw("blob");
    EXPECT_LT(ColorAt(picture, middle).G, ColorAt(picture, {0.2f, 0.5f}).G - 0.2f);
}

TEST_F(PainterTest, GoneTexturesAreReleased) {
    Draw();  // what earlier tests left
    // Static, since the function that takes the place of the GL one must not capture.
    static int released;
    static const auto release = gl.DeleteTextures;
    released = 0;
    gl.DeleteTextures = [](GLsizei count, const GLuint* names) {
        released += count;
        release(count, names);
    };
    auto photo = std::make_unique<Texture>("Photo", 64, 64);
    // As the target of a camera the texture is really used by GL, so there is something to
    // release.
    camera_->Target = photo.get();
    Draw();
    EXPECT_EQ(released, 0);
    photo = nullptr;
    Draw();
    EXPECT_EQ(released, 1);
    // Other tests use the same table of functions.
    gl.DeleteTextures = release;
}

TEST_F(PainterTest, ABurstComesOnce) {
    auto* sparks = SceneObject::Create("Sparks")->AddComponent<ParticleSystem>();
    sparks->Burst = 5;
    sparks->Rate = 0;
    Loop::Frame(0);  // as when it appears in the middle of a frame
    Step(2);
    SpriteBuffer sprites;
    ParticleCloud::Of(*sparks).Draw(*sparks, {}, {}, sprites);
    // Each particle has four corners, so five give 20; a burst that came twice would give 40.
    EXPECT_EQ(sprites.Vertices.size(), 5u * 4);
}

TEST_F(PainterTest, DrawsEqualShapesInOneCall) {
    // Ten shades and 200 separate materials: neither may split the call, so the colour has to
    // travel with each shape.
    for (int i = 0; i < 200; ++i) {
        AddShape(MeshRenderer::Form::Box, {float(i % 10) / 10, 0.5f, 0.5f, 1}, "Lit",
                 {float(i % 20 - 10), float(i / 20 - 5), 9});
    }
    Draw();
    EXPECT_EQ(Window::DrawCalls(), 1);
}

TEST_F(PainterTest, ACameraDrawsIntoATextureThatAListShows) {
    Texture photo("Photo", 64, 64);
    // The scene of the photo lies 100 m to the side, so the main camera does not see it directly.
    Camera* photographer = AddCamera({100, 0, -10});
    photographer->Target = &photo;
    photographer->Background = green;
    // Spans heights from 0 to 4 m while the camera looks from 0, so red fills only the upper half.
    // A photo that is upside down would be noticed.
    AddShape(MeshRenderer::Form::Box, red, "Unlit", {100, 2, 0});

    DrawList list;
    const Pixel white{255, 255, 255, 255};
    const float width = float(Screen::Width), height = float(Screen::Height);
    list.Vertices = {{{0, 0, 0}, {0, 0}, white},
                     {{width, 0, 0}, {1, 0}, white},
                     {{width, height, 0}, {1, 1}, white},
                     {{0, height, 0}, {0, 1}, white}};
    list.Indices = {0, 1, 2, 0, 2, 3};
    // Six indices from the first one, cut off at three quarters of the width, which is why 0.9
    // must show the background.
    list.Batches = {{&photo, nullptr, Rect{0, 0, width * 0.75f, height}, 0, 6}};
    for (const int quality : {7, 8}) {
        Quality::SetLevel(quality);
        Step();
        // Set between the frame and the capture. The helper Draw would not do, as it runs the
        // frame itself and leaves no room for this.
        DrawList::Shown() = {&list};
        const Picture picture = Capture("photo" + std::to_string(quality));
        EXPECT_TRUE(IsAbout(ColorAt(picture, {0.5f, 0.6f}), red)) << "the upper half";
        EXPECT_TRUE(IsAbout(ColorAt(picture, {0.5f, 0.3f}), green)) << "below it";
        EXPECT_TRUE(IsAbout(ColorAt(picture, {0.9f, 0.5f}), background, 0.08f)) << "clipped";
    }
}

TEST_F(PainterTest, TextStandsInTheWorld) {
    SceneObject* object = SceneObject::Create("Text");
    auto* text = object->AddComponent<TextMesh>();
    text->Text = "I<color=#ffffff>I</color>";  // two strokes beside the middle
    text->Size = 8;
    text->Color = red;
    const Picture picture = Draw("text");
    // Strokes are thin, so the row is searched in small steps; in a window of 320 pixels 0.003 is
    // just under one pixel.
    const auto find = [&](float from, float to, const Color& color) {
        for (float x = from; x < to; x += 0.003f) {
            if (IsAbout(ColorAt(picture, {x, 0.5f}), color)) return true;
        }
        return false;
    };
    // Red to the left and white to the right show that the text is centred and that the tag
    // changes the colour without taking up room.
    EXPECT_TRUE(find(0.3f, 0.5f, red));
    EXPECT_TRUE(find(0.5f, 0.7f, {1, 1, 1, 1}));
}

TEST_F(PainterTest, DevelopersSeeWhatTheyNotedDown) {
    struct Developer : Component {
        void OnFrame() override {
            DebugDraw::Line({-3, 0, 0}, {3, 0, 0}, red);
            DebugDraw::WireBox({}, {4, 4, 4}, red);
            DebugDraw::Sphere({}, 1, green);
            DebugDraw::Label({float(Screen::Width) / 2, float(Screen::Height) * 0.9f}, "MMM", green, 24);
        }
    };
    camera_->Object()->SetTag("MainCamera");
    SceneObject::Create("Developer")->AddComponent<Developer>();
    // Outside the editor the notes leave no trace.
    EXPECT_TRUE(IsAbout(ColorAt(Draw(), middle), background));

    Device::Current().RunsInEditor = true;
    const Picture picture = Draw("debug");
    // Put back before the checks, because the device is shared by all tests.
    Device::Current().RunsInEditor = false;
    EXPECT_TRUE(IsAbout(ColorAt(picture, middle), green));
    // Just left of the sphere, where the line comes out from behind it.
    EXPECT_TRUE(IsAbout(ColorAt(picture, {0.44f, 0.5f}), red));
    bool hasLabel = false;
    // The middle of the letters may fall into a gap, so one bright place in the strip is enough.
    for (float x = 0.48f; x < 0.52f; x += 0.002f) hasLabel |= ColorAt(picture, {x, 0.9f}).G > background.G + 0.2f;
    EXPECT_TRUE(hasLabel);
}

TEST_F(PainterTest, ParticlesLinesAndTrailsAreSeen) {
    SceneObject* object = SceneObject::Create("Effect");
    auto* smoke = object->AddComponent<ParticleSystem>();
    smoke->StartColor = red;
    smoke->StartSize = {3, 3};
    // Without speed the 30 particles stay on top of each other and cover the middle.
    smoke->Speed = {0, 0};
    smoke->Burst = 30;
    EXPECT_GT(ColorAt(Draw("particles"), middle).R, 0.6f);
    Destroy(smoke);
    EXPECT_TRUE(IsAbout(ColorAt(Draw(), middle), background));

    auto* line = object->AddComponent<LineRenderer>();
    line->Points = {{-3, 0, 0}, {3, 0, 0}};
    line->StartColor = line->EndColor = red;
    EXPECT_TRUE(IsAbout(ColorAt(Draw("line"), middle), red));

    // Clear on the left and white on the right, so the line is redder on its right side.
    Texture halves("Halves", 2, 1);
    constexpr Pixel clear{255, 255, 255, 0}, white{255, 255, 255, 255};
    halves.SetPixels(std::array{clear, white});
    Material scrolling;
    scrolling.Shader = Shader::Find("Transparent");
    scrolling.SetTexture("_MainTex", &halves);
    line->SetMaterial(&scrolling);
    const Vector2 left{0.45f, 0.5f}, right{0.55f, 0.5f};
    EXPECT_GT(ColorAt(Draw(), right).R, ColorAt(Draw(), left).R + 0.1f);
    // Half a width turns the texture round: the left of the line now reads the white half, and the
    // right wraps to the clear one.
    scrolling.SetTextureOffset("_MainTex", {0.5f, 0});
    EXPECT_GT(ColorAt(Draw(), left).R, ColorAt(Draw(), right).R + 0.1f);
    Destroy(line);

    auto* trail = object->AddComponent<TrailRenderer>();
    trail->StartColor = trail->EndColor = red;
    // One step per metre from -5 to 5, since a trail is formed from where its object was in
    // successive frames.
    for (int i = 0; i <= 10; ++i) {
        object->SetPosition({float(i - 5), 0, 0});
        Step();
    }
    EXPECT_TRUE(IsAbout(ColorAt(Draw("trail"), middle), red));
    object->SetActive(false);
    // Moved by 3 m while switched off, with a frame in between. Points kept from before would
    // still draw through the middle.
    object->SetPosition({0, 3, 0});
    Step();
    object->SetActive(true);
    EXPECT_TRUE(IsAbout(ColorAt(Draw(), middle), background)) << "a reused effect begins anew";
}

}  // namespace Engine
