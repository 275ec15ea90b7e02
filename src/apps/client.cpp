#include "engine/core/loop.h"
#include "engine/core/scenes.h"
#include "engine/device/sound.h"
#include "engine/device/window.h"
#include "engine/render/quality.h"

int main(int, char**) {
    Engine::Quality::SetLevel(8);
    Engine::Window::Open({"Vornholt"});
    Engine::Sound::Open();
    Engine::Scenes::Load("TestArena");
    Engine::Loop::Run();
    Engine::Sound::Close();
    Engine::Window::Close();
}
