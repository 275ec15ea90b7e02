#include "server/match/server_map_main.h"

#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "game/core/scene/map_main.h"
#include "game/server/server_context.h"
#include "net/link/datagram_worker.h"
#include "server/match/server_map_service.h"
#include "server/match/session_dump.h"

namespace Vornholt::Game::Server {

using Common::MatchEndReason;
using Engine::Scenes;

namespace {

static_assert(Engine::Registered<ServerMapMain>);
const Logger mapLog = Logger::Get("ServerMapMain");

/// Play needs two or three. A client that sends more waits.
constexpr int32_t messagesPerClientAndStep = 16;

}  // namespace

ServerMapMain::ServerMapMain() = default;
ServerMapMain::~ServerMapMain() = default;

ServerMapMain& ServerMapMain::Current() {
    static Ref<ServerMapMain> current;
    if (!current) {
        if (const SceneObject* server = SceneObject::Find("_Server")) current = server->GetComponent<ServerMapMain>();
    }
    if (!current) throw std::runtime_error("no game map server component found");
    return *current;
}

bool ServerMapMain::IsHostingMatch() { return SceneObject::Find("_Server") != nullptr; }

void ServerMapMain::OnWake() {
    Scenes::ReleaseUnusedAssets();
    if (!SceneObject::Find("_Main")) Scenes::Load(ServerContext::Current().MapSceneName, Engine::LoadMode::Additive);
}

void ServerMapMain::OnStart() {
    try {
        Host();
    } catch (const std::exception& failure) {
        mapLog.Error("The match cannot be hosted.", failure);
        // A game server that stayed here would be lost to the lobby core for good.
        if (service_) {
            service_->FinishMatch(MatchEndReason::AbortMatch);
        } else if (!ServerContext::Current().LocalServer) {
            OnServerReset();
        }
    }
}

void ServerMapMain::BeginRecording() try {
    const ServerContext& context = ServerContext::Current();
    recording_ =
        std::make_unique<SessionRecording>(context.SessionDumpRecordingFolder(), Engine::Require(context.BeginMatch),
                                           [this] { return service_ ? service_->CurrentTick() : 0; });
} catch (const std::exception& failure) {
    mapLog.Error("The match is played without a recording.", failure);
}

void ServerMapMain::CreateGameServer() {
    const ServerContext& context = ServerContext::Current();
    if (context.PlaySessionDump()) {
        replay_ = std::make_unique<SessionReplay>();
        gameServer_ = replay_->CreateGameServer();
    } else {
        if (context.RecordSessionDump()) BeginRecording();
        gameServer_ = recording_ ? recording_->CreateGameServer() : std::make_unique<GameServer>(GameServerProtocol);
    }
    gameServer_->Timeout = context.Tuning().GameClientTimeout;
    gameServer_->MessagesPerStep = messagesPerClientAndStep;
    gameServer_->InternOnly = context.LocalServer || replay_;
    gameServer_->UseUdp = Engine::Require(context.BeginMatch).UseUdp;
}

void ServerMapMain::Host() {
    const ServerContext& context = ServerContext::Current();
    CreateGameServer();
    lobbyCore_ = std::make_unique<LobbyCoreLink>(LobbyCoreClient::Shared(), LobbyCoreLink::InMatch);
    service_ = std::make_unique<ServerMapService>(Core::MapMain::Current(), *gameServer_, *lobbyCore_);
    service_->OnServerReset.Add(this, &ServerMapMain::OnServerReset);

    // What changes the match belongs into its recording.
    lobbyCore_->MessageActions.SetAction<FromLobbyCore::KickPlayer>([this](const auto& kick) {
        if (recording_) recording_->Add(kick);
        service_->KickPlayer(kick.OneTimeToken.value_or(""));
    });
    lobbyCore_->MessageActions.SetAction<FromLobbyCore::ResetMatch>([this](const auto& reset) {
        if (recording_ && !service_->MatchResult()) recording_->Add(reset);
        service_->Reset(reset);
    });
    if (replay_) {
        replayedLobbyMessages_ = replay_->OnLobbyMessage.Subscribe(
            [this](const auto& message) { lobbyCore_->MessageActions.ProcessEvent(message); });
    }

    mapLog.Info(Engine::Format("start server map service local endpoint{0}:{1} udp: {2}", context.GameServerLocalIP,
                               context.GameServerPort, gameServer_->UseUdp));
    if (gameServer_->InternOnly) {  // a local match or a replay: no address, no lobby core
        service_->Start(context.GameServerPort, false);
    } else {
        service_->Start({context.GameServerLocalIP, context.GameServerPort}, context.EnableGameServerLobby());
    }
}

void ServerMapMain::OnFixedStep() {
    if (!service_) return;
    for (int32_t pass = 0; pass < sessionDumpPlaybackSpeed; ++pass) Step();

    if (replay_ && service_->MatchResult() && !ServerContext::Current().LocalServer) {
        mapLog.Info("replay finished: " + service_->MatchResult()->ToString());
        OnServerReset();
        SetEnabled(false);
    }
}

void ServerMapMain::Step() {
    if (replay_) replay_->PlayUntil(service_->CurrentTick());
    if (gameServer_->UseUdp) Net::DatagramWorker::Instance().ProcessEvents();
    gameServer_->ProcessEvents();
    lobbyCore_->Update();
    // A tick that fails every time must not keep the state check from ending the match.
    Engine::Guarded([this] { service_->Tick(); });
    service_->FixedStep();
    if (gameServer_->UseUdp) Net::DatagramWorker::Instance().ProcessSendEvents();
}

void ServerMapMain::OnFrame() {
    if (!gameServer_ || !gameServer_->UseUdp) return;
    Net::DatagramWorker::Instance().ProcessEvents();
    Net::DatagramWorker::Instance().ProcessSendEvents();
}

void ServerMapMain::OnServerReset() {
    mapLog.Info("OnServerReset: got server reset signal, loading server launcher scene");
    const ServerContext& context = ServerContext::Current();
    if (context.LocalServer) {
        Scenes::Unload("ServerMap");
    } else if (context.PlaySessionDump() || (service_ && service_->ShutdownRequested())) {
        Engine::Loop::Quit();
    } else {
        Scenes::Load("ServerLauncher");
    }
}

void ServerMapMain::OnQuit() { mapLog.Info("Server is being shut down externally !"); }

void ServerMapMain::OnDestroy() {
    mapLog.Info("stopping server map service");
    if (service_) Engine::Guarded([this] { service_->Stop(); });
    // Now, not with this component's memory: the next scene may want the port and the lobby core within this frame.
    service_ = nullptr;
    lobbyCore_ = nullptr;
    gameServer_ = nullptr;
    recording_ = nullptr;
}

int32_t ServerMapMain::LastEventQueueSize() const { return Engine::Require(Endpoint()).LastEventQueueSize(); }
int32_t ServerMapMain::ClientPendingMessages() const { return Engine::Require(Endpoint()).PendingMessages(); }
int64_t ServerMapMain::GameServerBytesReceived() const { return Engine::Require(Endpoint()).BytesReceived(); }
int64_t ServerMapMain::GameServerBytesSent() const { return Engine::Require(Endpoint()).BytesSent(); }

void ServerMapMain::FakeStartMatch() { Engine::Require(service_.get()).StartMatch(); }

void ServerMapMain::FakeEndMatch() {
    if (service_) service_->FinishMatch(MatchEndReason::Forced);
}

void ServerMapMain::SimulateRegularEndMatch() {
    if (service_) service_->FinishMatch(MatchEndReason::EndMatch);
}

}  // namespace Vornholt::Game::Server
