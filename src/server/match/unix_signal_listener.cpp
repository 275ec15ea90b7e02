#include "server/match/unix_signal_listener.h"

#include <csignal>
#include <cstring>

#include "engine/core/log.h"

namespace Vornholt::Game::Server {

namespace {
const Engine::Logger signalLog = Engine::Logger::Get("UnixSignalComponent");
}

void UnixSignalListener::Start() {
    if (watcher_) return;
    signalLog.Info("Start unix signal thread");
    watcher_.emplace(std::vector{SIGINT, SIGTERM, SIGQUIT, SIGUSR1, SIGHUP}, [this](int signal) {
        arrived_.Post([this, signal] {
            signalLog.Info(std::string("Got signal: ") + strsignal(signal));
            OnUnixSignal.Raise(signal);
        });
    });
}

}  // namespace Vornholt::Game::Server
