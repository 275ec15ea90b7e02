/*
 * Checks that the window is drawn again when something visible has changed and left alone
 * otherwise. The tests paint the window in a signal colour, run a frame and look whether the
 * colour survived. The main test walks through a list of changes to one scene, each building on
 * the state that the former one left. The others cover textures that are unpacked in the meantime
 * and a window that was uncovered.
 */
#include <SDL2/SDL.h>

#include <array>
#include <chrono>
#include <fstream>
#include <functional>
#include <iterator>
#include <thread>

#include "engine/core/scene_object.h"
#include "engine/device/gl.h"
#include "engine/device/window_events.h"
#include "engine/device/window_fixture.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/shown_later.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Engine {

namespace {

class InterfaceFrameTest : public WindowTest {
protected:
    /// What the latest frame that was drawn has left in the window.
    static std::vector<Pixel> Shown() {
        std::vector<Pixel> pixels(size_t(Screen::Width) * size_t(Screen::Height));
        gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
        gl.ReadPixels(0, 0, Screen::Width, Screen::Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        // Alpha is made equal everywhere, so that pictures are compared by colour alone.
        for (Pixel& pixel : pixels) pixel.A = 255;
        return pixels;
    }
    /// Fills the window with a colour that stays if nothing is drawn.
    static bool DrawsNextFrame() {
        // The clear has to reach the whole window, so its own framebuffer is bound and the
        // scissor, which would limit the clear, is off.
        gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
        gl.Disable(GL_SCISSOR_TEST);
        gl.ClearColor(1, 0, 1, 1);
        gl.Clear(GL_COLOR_BUFFER_BIT);
        Step();
        // One corner pixel is enough while a drawn frame covers the window with its background.
        // Magenta must therefore not be the colour that a scene shows there.
        return Shown()[0] != Pixel{255, 0, 255, 255};
    }

    /// From the middle of its parent.
    template <class T>
    static T& Add(const char* name, SceneObject* parent, const Rect& place) {
        auto& rectangle = Rectangle::Of(*SceneObject::Create(name, parent));
        rectangle.SetAnchoredPosition({place.X, place.Y});
        rectangle.SetSizeDelta({place.Width, place.Height});
        return *rectangle.Object()->AddComponent<T>();
    }
};

}  // namespace

TEST_F(InterfaceFrameTest, EveryChangeIsDrawnAndNothingElse) {
    auto* camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    // With an empty mask the camera gives only its background. A camera that sees the world is
    // drawn every frame, which would hide whether the interface asked for it.
    camera->LayerMask = 0;
    SceneObject* screen = SceneObject::Create("Screen");
    screen->AddComponent<Canvas>();
    auto& group = Add<CanvasGroup>("Group", screen, {-20, 10, 200, 100});
    auto& image = Add<Image>("Image", group.Object(), {-60, 0, 50, 50});
    auto& text = Add<Text>("Text", group.Object(), {20, 0, 100, 50});
    text.SetContent("one");
    auto& picture = Add<RawImage>("Picture", screen, {110, 10, 60, 60});
    // Has no pixels yet, and is held by pointer so that it can be destroyed and replaced between
    // two frames.
    auto photo = std::make_unique<Texture>("Photo", 1, 1);
    Material grey;
    grey.Shader = Shader::Find("GreyScale");
    auto& above = Add<Canvas>("Above", screen, {-80, 20, 20, 20});
    above.Object()->AddComponent<Image>()->SetColor({0, 0, 1, 1});
    // Stays unseen until the mask of the camera is opened further down.
    SceneObject* box = SceneObject::Create("Box");
    box->SetPosition({0, 0, 10});
    box->AddComponent<MeshRenderer>()->Size = {4, 4, 4};

    const Color red{1, 0, 0, 1};
    const Rect half{0, 0, 1, 0.5f};
    const Vector2 place{-55, 5}, size{40, 60};
    const std::array green{Pixel{0, 255, 0, 255}}, blue{Pixel{0, 0, 255, 255}};
    // The order counts: a canvas is hidden before it comes back, and the texture goes before
    // another takes its place. A new entry must alter at least one pixel of the picture that its
    // predecessors left, or the first check of the loop fails.
    const struct {
        const char* Name;
        std::function<void()> Make;
    } changes[] = {
        {"a colour", [&] { image.SetColor(red); }},
        {"a text", [&] { text.SetContent("two"); }},
        {"a text of new glyphs", [&] { text.SetContent("Жук"); }},
        {"a place", [&] { Rectangle::Of(*image.Object()).SetAnchoredPosition(place); }},
        {"a size", [&] { Rectangle::Of(*image.Object()).SetSizeDelta(size); }},
        {"the alpha of a group", [&] { group.SetAlpha(0.5f); }},
        {"the scale of a canvas", [&] { screen->GetComponent<Canvas>()->SetScaleFactor(1.1f); }},
        {"a canvas that goes below the others", [&] { above.SetSortingOrder(-1); }},
        {"a canvas that goes above the others", [&] { above.SetSortingOrder(1); }},
        {"a canvas that is hidden", [&] { above.SetEnabled(false); }},
        {"a canvas that comes back", [&] { above.SetEnabled(true); }},
        {"an object that is switched off", [&] { image.Object()->SetActive(false); }},
        {"an object that is switched on", [&] { image.Object()->SetActive(true); }},
        {"a texture that arrives", [&] { picture.SetTexture(photo.get()); }},
        {"new pixels of a texture", [&] { photo->SetPixels(green); }},
        {"a texture that is gone", [&] { photo = nullptr; }},
        {"a texture in its place",
         [&] {
             // Has the name and size of the texture that was just destroyed and may even get its
             // address, so neither can serve to tell that the picture is new. Blue instead of
             // green makes a stale one visible.
             photo = std::make_unique<Texture>("Photo", 1, 1);
             photo->SetPixels(blue);
             picture.SetTexture(photo.get());
         }},
        {"a material", [&] { image.SetMaterial(&grey); }},
        {"the shader of a material", [&] { grey.Shader = Shader::Find("Transparent"); }},
        {"the colour of a camera", [&] { camera->Background = red; }},
        {"the part of the window that a camera fills", [&] { camera->Viewport = half; }},
        {"a camera that sees the world", [&] { camera->LayerMask = -1; }},
        {"a camera that sees it no more", [&] { camera->LayerMask = 0; }},
        {"a camera that is switched off", [&] { camera->SetEnabled(false); }},
        {"the size of the window", [] { SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 300, 160); }},
    };
    // Gives the first change a finished picture to differ from.
    Step();
    for (const auto& change : changes) {
        const std::vector<Pixel> before = Shown();
        change.Make();
        Step();
        const std::vector<Pixel> shown = Shown();
        // After a change of the window's size the two vectors differ in length, which also counts
        // as different.
        EXPECT_TRUE(shown != before) << change.Name;
        // What the change alone caused to be drawn must match a capture pixel for pixel, so that
        // nothing stale remains.
        EXPECT_TRUE(shown == Window::Capture().Pixels) << change.Name;
        Step();  // in which the layout may settle
        // Nothing has changed by now, so a frame is expected only while the camera sees the world.
        EXPECT_EQ(DrawsNextFrame(), camera->LayerMask != 0) << change.Name;
        // A skipped frame leaves the window magenta, and this capture comes before the next round
        // reads its starting picture.
        Window::Capture();
    }
}

TEST_F(InterfaceFrameTest, TexturesAreUnpackedWhileNothingIsDrawn) {
    const std::string path = testing::TempDir() + "/later.png";
    WritePicture({1, 1, {{255, 0, 0, 255}}}, path);
    std::ifstream file(path, std::ios::binary);
    // The texture receives the bytes of the file as they are, still packed, so that unpacking is
    // left for later.
    Texture texture("Later", 1, 1, std::string(std::istreambuf_iterator<char>(file), {}));
    SceneObject::Create("Later")->AddComponent<ShownLater>()->Texture = &texture;

    // Static, because a lambda that is to become a plain GL function pointer cannot capture. The
    // count is set to 0 separately since the initialisation of a static happens once, even if the
    // test is repeated.
    static int unpacked;
    static const auto generate = gl.GenerateMipmap;
    unpacked = 0;
    gl.GenerateMipmap = [](GLenum target) { ++unpacked, generate(target); };
    Step();
    // Waits for at most 1000 times 5 ms, about five seconds. Each turn also runs a frame, and none
    // of these may draw.
    for (int i = 0; i < 1000 && unpacked == 0; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_FALSE(DrawsNextFrame());
    }
    // The pointer table outlives the test, so the real function goes back before the check.
    gl.GenerateMipmap = generate;
    EXPECT_EQ(unpacked, 1);
}

TEST_F(InterfaceFrameTest, AWindowThatWasUncoveredIsDrawnAgain) {
    // Two frames let the window come to rest; otherwise the first check could meet a frame that
    // was still due.
    Step(2);
    EXPECT_FALSE(DrawsNextFrame());
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_EXPOSED;
    // The event goes straight to its reader, so the test does not depend on what a window manager
    // sends.
    ReadWindowEvent(SDL_GL_GetCurrentWindow(), event);
    EXPECT_TRUE(DrawsNextFrame());
    // One exposure asks for one frame, not for drawing without end.
    EXPECT_FALSE(DrawsNextFrame());
}

}  // namespace Engine
