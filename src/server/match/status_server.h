#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/services/http_listener.h"

namespace Vornholt::Game::Server {

/// A web page with the last thousand lines of the log, between matches. It asks for no login and listens on all
/// addresses, so no program starts it by itself.
class StatusServer {
public:
    virtual ~StatusServer() = default;

    /// Logs an error when the port is taken; 0 lets the system choose.
    void Start(uint16_t port);
    /// Once per frame: answers one request.
    void Update();

    uint16_t Port() const { return listener_ ? listener_->Port() : 0; }
    /// One message per line, the oldest first.
    virtual std::string GetRecentEngineLog() const;

private:
    struct RecentLog;
    std::string Answer() const;

    std::shared_ptr<RecentLog> recentLog_;
    std::shared_ptr<void> logSubscription_;
    std::unique_ptr<Engine::HttpListener> listener_;
};

}  // namespace Vornholt::Game::Server
