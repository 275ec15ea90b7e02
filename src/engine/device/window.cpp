#include "engine/device/window.h"

#include <SDL2/SDL.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/time.h"
#include "engine/device/gl.h"
#include "engine/device/interface_frame.h"
#include "engine/device/painter.h"
#include "engine/device/window_events.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"

namespace Engine {

namespace {

struct WindowState {
    SDL_Window* Window = nullptr;
    SDL_GLContext Context = nullptr;
    std::unique_ptr<Engine::Painter> Painter;
    bool DrawsEveryFrame = true;
    bool IsOffscreen = false;
    uint32_t FramesWithoutFocus = 0;
    std::optional<InterfaceFrame> Shown;  // none: cameras saw something
    std::chrono::steady_clock::time_point FrameStart;
    bool HasUnshownPicture = false;
    int LatePictures = 0;  // more than came in time
};

WindowState& TheWindow() {
    static auto& state = *new WindowState;
    return state;
}

const Logger& WindowLog() {
    static const Logger log = Logger::Get("Window");
    return log;
}

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error(what + ": " + SDL_GetError()); }

void StartVideo(bool isDriverChosen) {
    constexpr Uint32 systems = SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER;
    if (SDL_Init(systems) == 0) return;
    if (!isDriverChosen) {  // newer versions of the library draw without a display only when they are told to
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        if (SDL_Init(systems) == 0) return;
    }
    Fail("No window can be opened");
}

/// Not at once: the log of the start would carry it away.
Routine TellOfNoDisplay() {
    co_await Seconds(10);
    WindowLog().Warn("There is no display, so nobody sees the pictures. Ctrl+C ends the program");
}

/// What the window's library can do of a phone's services.
class WindowServices final : public PhoneServices {
public:
    void KeepScreenOn(bool on) override {
        PhoneServices::KeepScreenOn(on);
        on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }

protected:
    void ShowPage(const std::string& address) override {
        PhoneServices::ShowPage(address);
        if (SDL_OpenURL(address.c_str()) != 0) WindowLog().Warn("No page opens: " + std::string(SDL_GetError()));
    }
};

bool FitsOnScreen(const Window::Settings& settings) {
    constexpr int titleBar = 40;  // at most
    SDL_Rect room;
    return SDL_GetDisplayUsableBounds(0, &room) != 0 ||
           (settings.Width <= room.w && settings.Height + titleBar <= room.h);
}

void DescribeGraphics() {
    const auto text = [](GLenum name) {
        const GLubyte* value = gl.GetString(name);
        return std::string(value ? reinterpret_cast<const char*>(value) : "");
    };
    const auto number = [](GLenum name) {
        GLint value = 0;
        gl.GetIntegerv(name, &value);
        return value;
    };
    SystemInfo& system = Device::Current().System;
    system.graphicsDeviceName = text(GL_RENDERER);
    system.graphicsDeviceType = "OpenGLES3";
    system.graphicsDeviceVendor = text(GL_VENDOR);
    system.graphicsDeviceVersion = text(GL_VERSION);
    system.graphicsShaderLevel = 35;
    system.maxTextureSize = number(GL_MAX_TEXTURE_SIZE);
    system.npotSupport = "Full";
    system.supportedRenderTargetCount = number(GL_MAX_DRAW_BUFFERS);
    system.supports3DTextures = system.supportsImageEffects = system.supportsInstancing = true;
    system.supportsRenderTextures = system.supportsShadows = true;
    system.supportsStencil = 1;
    WindowLog().Info(system.graphicsDeviceVersion + ", " + system.graphicsDeviceName);
}

void ShowPicture(WindowState& state) {
    SDL_GL_SwapWindow(state.Window);
    state.HasUnshownPicture = false;
    // Without a display the swap never waits, and frames would pile up in the driver.
    if (state.IsOffscreen) gl.Finish();
}

/// Waits for a picture that the processor draws, at most until the next frame is due.
bool IsDrawnInTime(const WindowState& state) {
    using namespace std::chrono;
    const int rate = Loop::TargetFrameRate();
    const duration<double> length(rate > 0 ? 1.0 / rate : Time::StepLength());
    const auto left = duration_cast<nanoseconds>(state.FrameStart + length - steady_clock::now());
    const GLsync drawn = gl.FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    const GLenum result =
        gl.ClientWaitSync(drawn, GL_SYNC_FLUSH_COMMANDS_BIT, GLuint64(std::max(left.count(), nanoseconds::rep{0})));
    gl.DeleteSync(drawn);
    return result != GL_TIMEOUT_EXPIRED;
}

void DrawFrame() {
    WindowState& state = TheWindow();
    if (!state.Window || SDL_GetWindowFlags(state.Window) & SDL_WINDOW_MINIMIZED) return;
    if (state.HasUnshownPicture) ShowPicture(state);
    state.Painter->Step();
    if (!state.DrawsEveryFrame) return;
    // Nobody plays in a lobby behind another window. A match may be watched on a second screen.
    constexpr int restingFrames = 4;
    if (!HasFocus() && !Painter::ShowsWorld() && ++state.FramesWithoutFocus % restingFrames != 0) return;
    std::optional<InterfaceFrame> frame = InterfaceFrame::Current();
    if (!HasLostPicture() && frame && frame == state.Shown) return;
    state.Painter->Draw(Screen::Width, Screen::Height);
    state.Shown = std::move(frame);
    // The threads that fill a late picture go on beside the game's next frame.
    state.HasUnshownPicture = state.Painter->DrawsCheaply && !IsDrawnInTime(state);
    if (!state.HasUnshownPicture) ShowPicture(state);

    constexpr int mostLatePictures = 30;
    state.LatePictures = std::max(state.LatePictures + (state.HasUnshownPicture ? 1 : -1), 0);
    if (state.LatePictures <= mostLatePictures) return;
    state.Painter->SparePixels();
    state.LatePictures = 0;
}

/// Once per process; the steps rest while no window is open.
void JoinLoop() {
    static const bool joined = [] {
        Loop::AddStep(Loop::Stage::Input, [] {
            TheWindow().FrameStart = std::chrono::steady_clock::now();
            if (TheWindow().Window) ReadWindowEvents(TheWindow().Window);
        });
        Loop::AddStep(Loop::Stage::Draw, DrawFrame);
        return true;
    }();
    static_cast<void>(joined);
}

/// A software renderer allocates and frees megabytes in every frame. Handed back to the system each time, they would
/// have to be faulted in again.
void KeepFreedMemory() {
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 128 << 20);
}

}  // namespace

void Window::Open(const Settings& settings) {
    WindowState& state = TheWindow();
    if (state.Window) throw std::logic_error("The window is open already");

    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    // Desktops list the window under this name, on Wayland too. By default it is that of the program's file.
    setenv("SDL_VIDEO_X11_WMCLASS", settings.Title.c_str(), false);
    const bool isDriverChosen = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    StartVideo(isDriverChosen);
    state.DrawsEveryFrame = settings.DrawsEveryFrame;
    state.IsOffscreen = SDL_GetCurrentVideoDriver() == std::string_view("offscreen");
    if (state.IsOffscreen && state.DrawsEveryFrame && !isDriverChosen) StartDetached(TellOfNoDisplay());
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_LoadLibrary(nullptr);  // and holds it, see Close
    // A window that is too large would lose its lower edge, so it fills what the desktop leaves to it.
    const Uint32 size = settings.FullScreen      ? SDL_WINDOW_FULLSCREEN_DESKTOP
                        : FitsOnScreen(settings) ? 0
                                                 : SDL_WINDOW_MAXIMIZED;
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | size;
    state.Window = SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                    settings.Width, settings.Height, flags);
    if (!state.Window) Fail("No window can be opened");
    state.Context = SDL_GL_CreateContext(state.Window);
    if (!state.Context) Fail("There is no OpenGL ES 3.0");
    SDL_GL_SetSwapInterval(1);
    LoadGl(SDL_GL_GetProcAddress);

    SDL_GL_GetDrawableSize(state.Window, &Screen::Width, &Screen::Height);
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(state.Window), &Screen::DotsPerInch, nullptr, nullptr) != 0) {
        Screen::DotsPerInch = 0;
    }
    SDL_StopTextInput();
    ReadKeyLabels();
    DescribeGraphics();
    PhoneServices::Install(std::make_unique<WindowServices>());
    state.Painter = std::make_unique<Painter>();
    const bool drawsWithProcessor = Device::Current().System.graphicsDeviceName.find("llvmpipe") != std::string::npos;
    state.Painter->DrawsCheaply = settings.SparesProcessor && drawsWithProcessor;
    if (drawsWithProcessor) KeepFreedMemory();
    JoinLoop();
}

void Window::Close() {
    WindowState& state = TheWindow();
    if (!state.Window) return;
    state.Painter = nullptr;
    state.Shown = {};
    PhoneServices::Install(nullptr);
    SDL_GL_DeleteContext(state.Context);
    SDL_DestroyWindow(state.Window);
    state.Window = nullptr;
    state.HasUnshownPicture = false;
    // The library stays: some drivers do not survive being unloaded in good order.
}

Picture Window::Capture() {
    TheWindow().Painter->Draw(Screen::Width, Screen::Height);  // what was shown is no longer there to be read
    Picture picture{Screen::Width, Screen::Height, {}};
    picture.Pixels.resize(size_t(picture.Width) * size_t(picture.Height));
    gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
    gl.ReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    for (Pixel& pixel : picture.Pixels) pixel.A = 255;
    return picture;
}

int Window::DrawCalls() { return TheWindow().Painter->DrawCalls(); }

}  // namespace Engine
