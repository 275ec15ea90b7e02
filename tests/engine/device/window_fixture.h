#pragma once

#include <cstdlib>

#include "engine/device/window.h"
#include "engine/math/vector.h"
#include "engine/test_world.h"

namespace Engine {

/// A window that nobody sees, drawn by the processor where there is no graphics card.
class WindowTest : public TestWorld {
protected:
    static void SetUpTestSuite() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        if (PictureFolder())
            Window::Open({"Test", 1280, 720});
        else
            Window::Open({"Test", 320, 180});
    }
    static void TearDownTestSuite() { Window::Close(); }

    static void Open(int width, int height) {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Window::Open({"Test", width, height});
    }

    /// The latest frame. Whoever wants to see it names a folder in PICTURES.
    static Picture Capture(const std::string& name) {
        Picture picture = Window::Capture();
        if (const char* folder = PictureFolder()) WritePicture(picture, folder + ("/" + name + ".png"));
        return picture;
    }

    /// The place is given in shares of the picture, from the lower left.
    static Color ColorAt(const Picture& picture, Vector2 place) {
        const Pixel& pixel = picture.At(int(place.X * float(picture.Width)), int(place.Y * float(picture.Height)));
        return {float(pixel.R) / 255, float(pixel.G) / 255, float(pixel.B) / 255, 1};
    }

private:
    static const char* PictureFolder() { return std::getenv("PICTURES"); }
};

/// Drivers round differently, and smooth edges in their own ways.
inline bool IsAbout(const Color& a, const Color& b, float tolerance = 0.04f) {
    return std::abs(a.R - b.R) < tolerance && std::abs(a.G - b.G) < tolerance && std::abs(a.B - b.B) < tolerance;
}

inline void PrintTo(const Color& color, std::ostream* out) { *out << color.R << ' ' << color.G << ' ' << color.B; }

}  // namespace Engine
