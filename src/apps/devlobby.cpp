#include <atomic>
#include <chrono>
#include <csignal>
#include <iostream>
#include <thread>

#include "dev/devlobby/dev_lobby.h"
#include "engine/core/event.h"
#include "engine/core/log_outputs.h"
#include "engine/services/descriptor_limit.h"
#include "engine/services/device.h"
#include "engine/services/signal_watcher.h"

int main(int, char**) try {
    std::atomic<bool> running = true;
    const Engine::SignalWatcher signals({SIGINT, SIGTERM, SIGHUP}, [&](int) { running = false; });
    Engine::RaiseDescriptorLimit();
    Engine::AddLogOutput({.Filters = {}, .Write = [](const std::string& line) { std::cout << line << std::flush; }});

    const std::span arguments(Engine::Device::Current().Arguments);
    Vornholt::Dev::DevLobby lobby(Vornholt::Dev::DevLobbySettings::FromArguments(arguments.subspan(1)));
    std::cout << "AgentPort=" << lobby.AgentPort() << " CorePort=" << lobby.CorePort() << std::endl;
    while (running) {
        Engine::Guarded([&] { lobby.Step(); });
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
