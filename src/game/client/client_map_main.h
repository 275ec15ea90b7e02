#pragma once

#include <memory>
#include <optional>

#include "client/context/base_client_main.h"
#include "engine/core/event.h"
#include "game/client/client_fwd.h"

namespace Vornholt::Net {
class GenericClient;
}

namespace Vornholt::Game::Client {

/// The main component of the scene "ClientMap". It chooses the transport that the match making asks for, creates the
/// match client and drives it from the loop, and at the end leads back to the lobby.
class ClientMapMain final : public BaseClientMain<ClientMapMain> {
public:
    ClientMapMain();
    ~ClientMapMain() override;

    /// The match client of the loaded scene; none outside a match, and before the main component has started.
    static Client::ClientMapService* FindService();

    /// None before it has started.
    Client::ClientMapService* ClientMapService() const { return service_.get(); }
    bool IsMatchOver() const;
    int32_t LastEventQueueSize() const;
    int64_t GameClientBytesReceived() const;
    int64_t GameClientBytesSent() const;
    /// Handed to the transport, and not yet written.
    int32_t GameClientPendingMessages() const;

    void LoadLobbyScene();

    void OnWake() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override;
    void OnLowMemory() override;

    static void Fields(auto&& f) { f(Engine::Extends<ClientMapMain, ClientMain>); }

private:
    Engine::Routine StartClientMapService();
    void OnMapFinished();
    void OnConnectionFailure();
    void RetryOrGiveUp();
    void OnConnectionLost();

    std::shared_ptr<Net::GenericClient> gameClient_;
    std::unique_ptr<Client::ClientMapService> service_;
    bool usesDatagrams_ = false;
    int32_t gameServerConnectionAttempts_ = 0;
    /// Since when the game server has not been reached, by the steady clock; none while it is.
    std::optional<double> unreachedSince_;
    Engine::Subscription serverReached_;
};

}  // namespace Vornholt::Game::Client
