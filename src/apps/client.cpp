#include <algorithm>
#include <iostream>

#include "engine/core/loop.h"
#include "engine/core/scenes.h"
#include "engine/device/sound.h"
#include "engine/device/window.h"
#include "engine/render/quality.h"
#include "engine/services/device.h"

int main(int, char**) try {
    auto& device = Engine::Device::Current();
    device.RunsInEditor = std::ranges::find(device.Arguments, "--developer") != device.Arguments.end();
    Engine::Window::Open({"Vornholt"});
    // A machine without graphics card draws with its processor.
    const bool isFast = device.System.graphicsDeviceName.find("llvmpipe") == std::string::npos;
    Engine::Quality::SetLevel(isFast ? 8 : 7);
    Engine::Sound::Open();
    Engine::Scenes::Load("TestArena");
    Engine::Loop::Run();
    Engine::Sound::Close();
    Engine::Window::Close();
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
