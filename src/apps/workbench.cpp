#include <filesystem>
#include <iostream>
#include <optional>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/logging_client_config.h"
#include "dev/devlobby/dev_lobby.h"
#include "dev/workbench/dev_scenes.h"
#include "dev/workbench/layout_watch.h"
#include "dev/workbench/lobby_mock.h"
#include "engine/core/loop.h"
#include "engine/core/time.h"
#include "engine/device/sound.h"
#include "engine/device/window.h"
#include "engine/services/device.h"
#include "engine/services/preferences.h"
#include "engine/services/secret_store.h"

using namespace Vornholt;
using Engine::Loop;

namespace {

void PrintScenes() {
    std::cout
        << "workbench [SCENE]\nShows a screen with sample data, or an example. A layout that you change is shown at "
           "once.\n\n";
    for (const Dev::DevScene& scene : Dev::DevScenes())
        std::cout << "  " << scene.Name << std::string(18 - scene.Name.size(), ' ') << scene.Shows << '\n';
    std::cout << std::flush;
}

/// For preferences and accounts, which nobody needs afterwards.
struct TemporaryFolder {
    std::string Path = (std::filesystem::temp_directory_path() / "workbench-XXXXXX").string();

    TemporaryFolder() {
        if (!mkdtemp(Path.data())) throw std::runtime_error("No folder for temporary files");
    }
    ~TemporaryFolder() { std::filesystem::remove_all(Path); }
};

}  // namespace

int main(int count, char** arguments) try {
    const std::string name = count > 1 ? arguments[1] : "menu";
    if (count == 1 || name == "--help") PrintScenes();
    if (name == "--help") return 0;
    const Dev::DevScene* scene = Dev::FindDevScene(name);
    if (!scene) throw std::invalid_argument("There is no scene " + name + ". ./play dev lists all.");

    const TemporaryFolder folder;
    Engine::Device& device = Engine::Device::Current();
    device.PersistentDataFolder = folder.Path;
    device.RunsInEditor = true;
    Game::Client::LoggingClientConfig::Install();
    Engine::Preferences::Open(folder.Path + "/preferences");
    Engine::SecretStore::Install(std::make_unique<Engine::SecretStore>(folder.Path + "/secrets"));

    Dev::DevLobbySettings settings;
    settings.AgentPort = settings.CorePort = 0;
    settings.DataFile = folder.Path + "/lobby.db";
    std::optional<Dev::DevLobby> lobby(settings);
    std::optional<Dev::LobbyMock> players(*lobby);
    players->SignIn();
    auto& context = Game::Client::ClientContext::Current();
    context.LobbyAgentHost = "127.0.0.1";
    context.LobbyAgentPort = lobby->AgentPort();
    context.LobbyAgentUseSSL = false;

    Engine::Window::Open({.Title = "Workbench: " + name, .SparesProcessor = true});
    Engine::Sound::Open();
    Loop::AddStep(Loop::Stage::Completions, [&] {
        if (players) players->Step();
    });
    Loop::AddStep(Loop::Stage::FrameEnd, [watch = Dev::LayoutWatch(), next = 0.]() mutable {
        constexpr double pause = 0.3;
        if (Engine::Clock::Steady() < next) return;
        next = Engine::Clock::Steady() + pause;
        if (watch.HasChanged()) Dev::ReloadLayouts();
    });
    Dev::OpenDevScene(*scene);
    Loop::Run();
    players.reset();
    lobby.reset();
    Game::Client::ClientContext::Reset();
    Engine::Sound::Close();
    Engine::Window::Close();
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
