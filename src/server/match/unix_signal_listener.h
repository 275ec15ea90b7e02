#pragma once

#include <optional>

#include "engine/core/event.h"
#include "engine/services/signal_watcher.h"
#include "net/link/engine_synchronization_context.h"

namespace Vornholt::Game::Server {

/// While it runs, SIGINT, SIGTERM, SIGQUIT, SIGUSR1 and SIGHUP do not end the process but come as an event.
class UnixSignalListener {
public:
    /// Does nothing while it runs.
    void Start();
    void Stop() { watcher_.reset(); }

    /// Raised within `ProcessEvents`.
    Engine::Event<int> OnUnixSignal;
    void ProcessEvents() { arrived_.ProcessEvents(); }

private:
    Net::EngineSynchronizationContext arrived_;
    std::optional<Engine::SignalWatcher> watcher_;
};

}  // namespace Vornholt::Game::Server
