#pragma once

#include <string>

#include "engine/device/picture_file.h"

namespace Engine {

/// The window of the application. While it is open the loop draws into it, and touch, keys and the system reach the
/// game through `Input`, `Screen`, `Device` and `PhoneServices`.
class Window {
public:
    struct Settings {
        std::string Title;
        int Width = 1280, Height = 720;
        bool FullScreen = false;
        /// Tests switch it off: all state is kept as ever, but only `Capture` draws.
        bool DrawsEveryFrame = true;
        /// A machine without graphics card then draws as at quality level 7, whatever the level is.
        bool SparesProcessor = false;
    };
    /// Throws when there is no OpenGL ES 3.0. Without a display it draws where nobody sees it.
    static void Open(const Settings& settings);
    static void Close();

    /// The latest frame.
    static Picture Capture();
    /// In how few calls that frame was drawn.
    static int DrawCalls();
};

}  // namespace Engine
