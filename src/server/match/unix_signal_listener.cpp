#include "server/match/unix_signal_listener.h"

#include <csignal>
#include <cstring>

#include "engine/core/log.h"

namespace Vornholt::Game::Server {

UnixSignalListener::UnixSignalListener()
    : watcher_({SIGINT, SIGTERM, SIGQUIT, SIGUSR1, SIGHUP}, [this](int signal) {
          arrived_.Post([this, signal] {
              Engine::Logger::Get("UnixSignalComponent").Info(std::string("Got signal: ") + strsignal(signal));
              OnUnixSignal.Raise(signal);
          });
      }) {}

}  // namespace Vornholt::Game::Server
