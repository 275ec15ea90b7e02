#include <csignal>
#include <cstdlib>
#include <iostream>

#include "engine/core/loop.h"
#include "engine/core/scenes.h"
#include "engine/services/descriptor_limit.h"
#include "game/core/loading/common_context.h"
#include "game/server/server_context.h"
#include "server/match/server_launcher_main.h"
#include "server/match/server_logs.h"
#include "server/match/session_dump.h"
#include "server/match/unix_signal_listener.h"

using namespace Vornholt::Game;

int main(int count, char** arguments) try {
    if (count > 1 && std::string_view(arguments[1]) == "--help") {
        std::cout << "gameserver [CONFIG.json [PORT [INSTANCE [REGION]]]]\n"
                     "Hosts the matches that a lobby core gives it, one after another. See docs/operating.md.\n";
        return 0;
    }
    // Each connection takes a descriptor, and so does each asset while it is read.
    Engine::RaiseDescriptorLimit();
    Core::CommonContext::RuntimeStartMode = Core::EditorAppMode::Server;
    Core::LoggingConfig::Set(std::make_unique<Server::LoggingServerConfig>());

    Server::UnixSignalListener signals;
    signals.Start();
    const auto quitting = signals.OnUnixSignal.Subscribe([](int signal) {
        if (signal == SIGTERM || signal == SIGINT || signal == SIGQUIT) Engine::Loop::Quit();
    });
    Engine::Loop::AddStep(Engine::Loop::Stage::Completions, [&] { signals.ProcessEvents(); });

    auto& context = Server::ServerContext::Current();  // fails here, where it ends the program, without the assets
    if (const char* folder = std::getenv("EVENT_LOG_FOLDER")) context.EventLogFolder = folder;
    // The launcher reads them again after each match. Here a mistake ends the program, before it costs a match.
    context.ParseCommandLineArgs(std::vector<std::string>(arguments, arguments + count));
    Server::LoadPublicInterface(context);
    if (context.PlaySessionDump()) Server::SessionReplay();
    Engine::Scenes::Load("ServerLauncher");
    Engine::Loop::Run();
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
