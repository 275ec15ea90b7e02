#pragma once

#include <memory>

#include "engine/core/component.h"
#include "game/core/engine_names.h"

namespace Vornholt::Net {
class GenericClient;
struct ConnectionEndedEventArgs;
}  // namespace Vornholt::Net

namespace Vornholt::Game::Client {

class LobbyConnection;

/// Keeps the link to the lobby agent across all scenes: connects whenever it is closed, and handles what arrives in the
/// fixed step. A link lost outside a match starts the client anew; a match goes on without it. The driver of a new
/// launcher scene replaces the old one.
class LobbyClientDriver final : public Component {
public:
    bool IsLobbyConnected() const;
    Net::GenericClient& LobbyClient() const { return *lobbyClient_; }
    LobbyConnection& Connection() const { return *connection_; }

    void OnWake() override;
    void OnFixedStep() override;
    void OnQuit() override;
    void OnDestroy() override;

    static void Fields(auto&&) {}

private:
    void Connect();
    bool LoadCertificate();
    Engine::Routine KeepAlive();
    void OnEstablished();
    void OnLost(const Net::ConnectionEndedEventArgs& event);
    void OnException(const Net::ConnectionEndedEventArgs& event);
    void RestartClient();

    std::shared_ptr<Net::GenericClient> lobbyClient_;
    /// Stays, and keeps receiving, when the client context has let go of it.
    std::shared_ptr<LobbyConnection> connection_;
    Engine::RoutineHandle keepAlive_;
    bool wasEstablished_ = false;  // since the last connect
    bool missedCertificate_ = false;
    /// In game time: while there is no lobby, it tries once a second.
    double nextConnect_ = 0;
};

}  // namespace Vornholt::Game::Client
