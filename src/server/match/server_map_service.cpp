#include "server/match/server_map_service.h"

#include "engine/core/failure_context.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/render/quality.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/scene/i_map.h"
#include "game/server/objectives/hideout_manager.h"
#include "game/server/objects/server_tank.h"
#include "game/server/objects/spotting.h"
#include "game/server/server_context.h"
#include "protocol/match/server_to_client/match_flow.h"

namespace Vornholt::Game::Server {

namespace {

constexpr uint32_t syncTickDelay = 10;
constexpr uint64_t stepsPerStateCheck = 5;
constexpr double gameServerRestartDelaySec = 5;

bool IsRunning(Common::ServerMapState state) {
    using enum Common::ServerMapState;
    return state == WaitingForPlayers || state == PreparationPhase || state == InMatch;
}

}  // namespace

ServerMapService::ServerMapService(Core::IMap& map, GameServer& gameServer, LobbyCoreLink& lobbyCore)
    : context_(ServerContext::Current()),
      map_(map),
      gameServer_(gameServer),
      lobbyCore_(lobbyCore),
      beginMatch_(Engine::Require(context_.BeginMatch)),
      gameMode_(map.MapSpecification().GetGameModeSpecification(beginMatch_.GameMode)),
      poolRoot_(SceneObject::Create("ServerPool")),
      pool_(std::make_unique<Core::WorldObjectPoolManager>(poolRoot_.Get())) {
    pool_->RemoveAudioSources = Engine::Quality::Level() == static_cast<int>(Core::CommonStatics::Server);

    lobbyCore_.OnEstablished = [this] { OnLobbyConnectionEstablished(); };

    subscriptions_.push_back(
        gameServer_.OnException.Subscribe([this](const auto& failure) { OnGameServerException(failure); }));
    subscriptions_.push_back(
        gameServer_.OnClientAdded.Subscribe([this](const auto& connection, auto) { OnClientAdded(connection); }));
    subscriptions_.push_back(gameServer_.OnClientLost.Subscribe(
        [this](const auto& connection, const auto& failure) { OnClientLost(connection, failure); }));
    subscriptions_.push_back(gameServer_.OnClientMessageReceived.Subscribe(
        [this](const auto& connection, const auto& message) { OnClientMessage(connection, *message); }));
    SetClientMessageActions();
}

ServerMapService::~ServerMapService() = default;

void ServerMapService::Start(const Net::EndPoint& localEndPoint, bool enableLobbyCore) {
    localEndPoint_ = localEndPoint;
    log.Info("starting game server on port " + localEndPoint.ToString());
    gameServer_.Start(localEndPoint);
    if (enableLobbyCore) lobbyCore_.Connect();
    SetGameState(State::WaitingForPlayers);

    InitGameMode();
    for (size_t index = 0; index < beginMatch_.Players.size(); ++index) {
        if (beginMatch_.Players[index].IsBot()) SpawnBot(index);
    }
    SpawnSceneObjects();
    Preload();
    AnnounceMatch();
}

void ServerMapService::AnnounceMatch() {
    // While another program holds the port, that would get the players and their tokens.
    if (IsRunning(gameState_) && gameServer_.IsListening())
        lobbyCore_.Send(std::make_shared<ToLobbyCore::MatchReady>());
}

void ServerMapService::Stop() {
    Scripts.End();
    log.Info("Stopping game server.");
    gameServer_.Stop();
    if (gameState_ == State::ResultsTransmitted && !context_.LocalServer && matchResult_) {
        log.Warn("unacknowledged match results while stopping service");
        log.Info("Saving MatchResults: ");
        log.Info(Engine::Format("Winning Team: {0}", matchResult_->WinningTeam));
        log.Info("Detailed results: " + matchResult_->ToString());
    }
    Engine::Guarded([this] { SetGameState(State::InitPhase); });

    gameModeBehavior_ = nullptr;
    baseTargets_.clear();
    instances.RemoveAll();
    for (ServerMapPlayer* player : players_) player->Tank = nullptr;
    formerClients_.clear();
    if (poolRoot_) Engine::Destroy(poolRoot_.Get());
}

void ServerMapService::TryServerReset() {
    if (HumanPlayers().empty()) OnServerReset.Raise();
}

Engine::DateTime ServerMapService::UtcNow() const {
    return startUtc_.AddSeconds(static_cast<double>(fixedSteps_) * SecondsPerTick());
}

void ServerMapService::Tick() {
    if (!IsRunning(gameState_)) return;
    UpdateHistoricData();
    HideoutManager::UpdateData(*this);
    UpdateSpotting(*this);
    UpdateEconomy();
    {
        const Engine::FailureContext context("exception in simulation tick");
        onSimulationTick_.Run();
    }
    if (currentTick_ >= nextSyncTick_) Synchronize();
    ++currentTick_;
}

void ServerMapService::FixedStep() {
    if (fixedSteps_++ % stepsPerStateCheck != 0) return;
    CloseAnonymousConnections();
    if (nextGameServerRestart_ && *nextGameServerRestart_ <= UtcNow()) RestartGameServer();
    try {
        CheckGameState();
    } catch (const std::exception& failure) {
        log.Error("Aborting match due to exeption ", failure);
        FinishMatch(Common::MatchEndReason::AbortMatch);
    }
}

void ServerMapService::UpdateHistoricData() {
    if (currentTick_ < nextHistoricDataTick_) return;
    nextHistoricDataTick_ += ConvertSecondsToTicksUnsigned(context_.Tuning().HistoricDataSampleIntervalSec);
    for (ServerMapPlayer* player : players_) {
        const ServerTank& tank = *player->Tank;
        if (!tank.IsAlive()) {
            player->History.clear();
            continue;
        }
        player->History.push_back({tank.HullPoints(), tank.EnergyPoints(), tank.Tokens(), tank.Position()});
        if (std::ssize(player->History) > context_.Tuning().HistoricDataSampleCount) player->History.pop_front();
    }
}

void ServerMapService::Synchronize() {
    nextSyncTick_ = currentTick_ + syncTickDelay;
    const auto time = std::make_shared<ToClient::SyncGameTime>();
    time->PhaseTimeSec = CurrentPhaseTimeSec();
    SendToAll(time);
    SendEconomy();
    const Engine::FailureContext context("exception in OnNetworkSync");
    OnNetworkSync.Run();
}

void ServerMapService::SendTo(const ServerMapClient* client, const MessageToClient& message) {
    if (client && client->Connection) gameServer_.Send(client->Connection, message);
}

bool ServerMapService::TestPositionInHideout(const Vector3& position) const {
    return HideoutManager::FindActiveHideout(position) != nullptr;
}

void ServerMapService::OnLobbyConnectionEstablished() {
    AnnounceMatch();
    // In `MatchFinished` the state check is about to send it, and after the acknowledgement it would count twice.
    if (gameState_ == State::ResultsTransmitted && matchResult_) {
        log.Info("unacknowledged match results found, send them to lobby core");
        lobbyCore_.Send(matchResult_);
    }
}

void ServerMapService::Reset(const FromLobbyCore::ResetMatch& message) {
    log.Info("ResetMatch received.");
    shutdownRequested_ |= message.ShutdownGameServer;
    // The state check is about to send the result. The lobby core will answer it with another reset.
    if (gameState_ == State::MatchFinished) return;
    if (gameState_ < State::MatchFinished) FinishMatch(Common::MatchEndReason::AbortMatch);  // the players hear of it
    SetGameState(State::ResultsAcknowledged);
}

void ServerMapService::OnGameServerException(const Net::Failure& failure) {
    log.Error("game server exception: " + Net::TextOf(failure));
    if (std::exchange(gameServerFailedBefore_, true)) {
        nextGameServerRestart_ = UtcNow().AddSeconds(gameServerRestartDelaySec);
    } else {
        RestartGameServer();
    }
}

void ServerMapService::RestartGameServer() {
    nextGameServerRestart_.reset();
    log.Info("restarting game server...");
    gameServer_.Start(localEndPoint_);  // opens only what is closed; the clients stay
    AnnounceMatch();
}

}  // namespace Vornholt::Game::Server
