#pragma once

#include <memory>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "server/match/game_server.h"

namespace Vornholt::Game::Server {

class LobbyCoreLink;
class ServerMapService;
class SessionRecording;
class SessionReplay;

/// The host of one match, on the object "_Server" of the scene "ServerMap": in a game server, and in the client for a
/// local match. It builds the match when its scene starts, drives it in every fixed step, and ends it with the scene.
class ServerMapMain final : public Component {
public:
    static constexpr int Order = -100;

    /// Ticks of the match per fixed step. Physics and bots keep their own pace, so only 1 replays a match exactly.
    int32_t sessionDumpPlaybackSpeed = 1;

    ServerMapMain();
    ~ServerMapMain() override;

    /// Fails when no match is hosted.
    static ServerMapMain& Current();
    static bool IsHostingMatch();

    /// The match service and its server; none before the scene has started.
    ServerMapService* MapService() const { return service_.get(); }
    const GameServer* Endpoint() const { return gameServer_.get(); }

    // How the connections of the clients are doing. All fail before the scene has started.
    int32_t LastEventQueueSize() const;
    int32_t ClientPendingMessages() const;
    int64_t GameServerBytesReceived() const;
    int64_t GameServerBytesSent() const;

    // For developers.
    void FakeStartMatch();
    void FakeEndMatch();
    void SimulateRegularEndMatch();

    void OnWake() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnFrame() override;
    void OnQuit() override;
    void OnDestroy() override;

    static void Fields(auto&& f) { f(Member<&ServerMapMain::sessionDumpPlaybackSpeed>); }

private:
    void BeginRecording();
    void CreateGameServer();
    void Host();
    void Step();
    void OnServerReset();

    std::unique_ptr<SessionRecording> recording_;
    std::unique_ptr<SessionReplay> replay_;
    std::unique_ptr<GameServer> gameServer_;
    std::unique_ptr<LobbyCoreLink> lobbyCore_;
    std::unique_ptr<ServerMapService> service_;
    Engine::Subscription replayedLobbyMessages_;
};

}  // namespace Vornholt::Game::Server
