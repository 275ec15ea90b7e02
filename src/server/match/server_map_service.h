#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>

#include "engine/core/log_throttle.h"
#include "game/core/common_statics.h"
#include "game/core/records/map_specification.h"
#include "game/server/i_server_map_service.h"
#include "server/match/game_server.h"
#include "server/match/lobby_core_link.h"

namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {
struct EmotePing;
struct InstantMatchFinishRequest;
struct Login;
struct SetControlPointState;
}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer

namespace Vornholt::Game::Server {

class ServerBaseTarget;
class ServerContext;
struct IServerSkillManager;

/// Runs one match, from waiting for its players to the acknowledged result. Each section has a source file.
class ServerMapService final : public IServerMapService {
    using Team = Common::Team;
    using State = Common::ServerMapState;
    using Connection = GameServer::Client;
    using Entry = ServerMapPlayer::Entry;

public:
    // server_map_service.cpp: life, clock and tick

    /// Plays the `BeginMatch` of the server context.
    ServerMapService(Core::IMap& map, GameServer& gameServer, LobbyCoreLink& lobbyCore);
    ~ServerMapService() override;

    /// Listens, sets the match up and waits for the players.
    void Start(const Net::EndPoint& localEndPoint, bool enableLobbyCore);
    /// On all addresses of the machine.
    void Start(int32_t port, bool enableLobbyCore) { Start({"0.0.0.0", port}, enableLobbyCore); }
    /// In any state. Nothing of the match is left.
    void Stop();
    /// Call `Tick`, then `FixedStep`, once per fixed step. The tick stands still once the match is over.
    void Tick();
    void FixedStep();

    /// The match is over and reported: the host may drop it. Raised at every state check until it does.
    Engine::Event<> OnServerReset;
    /// Raises `OnServerReset` at once, in any state, when the match has no human player.
    void TryServerReset();
    /// The lobby core has done with the match, which ends if it still runs.
    void Reset(const FromLobbyCore::ResetMatch& message);
    /// The lobby core wants the process to end in place of the next match.
    bool ShutdownRequested() const { return shutdownRequested_; }

    Core::IMap& Map() const override { return map_; }
    Core::WorldObjectPoolManager& WorldObjectPoolManager() const override { return *pool_; }
    uint32_t CurrentTick() const override { return currentTick_; }
    float SecondsPerTick() const override { return Engine::Time::StepLength(); }
    Engine::CallbackSet<>& OnSimulationTick() override { return onSimulationTick_; }
    Engine::DateTime UtcNow() const override;
    const FromLobbyCore::BeginMatch& BeginMatch() const override { return beginMatch_; }
    const std::vector<std::unique_ptr<ServerMapClient>>& Clients() const override { return clients_; }
    const std::vector<ServerMapPlayer*>& ConnectedPlayers() const override { return players_; }
    using IServerMapService::SendTo;
    void SendTo(const ServerMapClient* client, const MessageToClient& message) override;
    bool TestPositionInHideout(const Vector3& position) const override;

    // match_phases.cpp

    State GameState() const override { return gameState_; }
    float CurrentPhaseTimeSec() const override;
    uint32_t GetPhaseStartTick() const override;
    uint32_t PreparationPhaseStartTick() const override { return preparationPhaseStartTick_; }
    uint32_t InMatchStartTick() const override { return inMatchStartTick_; }
    void StartPreparationPhase() override;
    void StartMatch() override;

    // match_results.cpp

    void FinishMatch(Common::MatchEndReason endReason) override;
    std::shared_ptr<const ToLobbyCore::MatchResult> MatchResult() const override { return matchResult_; }

    // absent_players.cpp

    bool IsGameAbandoned() const override { return isGameAbandoned_; }
    /// Ends the player's connection as if it were lost; his token is no good any more.
    void KickPlayer(const std::string& token);
    /// Ends all connections and takes every client out of the match, bots too. The tanks stay.
    void KickPlayers();
    /// Takes the connection's client out of the match. The connection stays open, and the tank where it is.
    void OnPlayerLogout(Connection connection);

    // match_setup.cpp, bot_players.cpp

    SceneObject* GetSpawnLocationForTeam(Team team) override;
    SceneObject* GetSpawnLocationForCreeps(Team team) override;
    void AddBot(const std::string& tankId, Team team, int32_t tankLevel, std::vector<int32_t> skillLevels,
                int32_t moduleSlotCount, Common::BotMode botMode) override;
    void InstallAI(ServerTank& tank) override;
    /// The tank stops where it stands.
    void UninstallAI(ServerTank& tank);

    // team_economy.cpp

    void ManipulateDominationPoints(Team team, float value) override;
    float GetDominationPoints(Team team) const override;
    void AddResearchPoints(Team team, float points, ResearchPointsChangeContext context,
                           const ServerTank* tank = nullptr) override;
    float GetResearchPoints(Team team) const override;
    bool IsResearchMaxLevel(Team team) const override;
    void AddSentryCount(Team team, int32_t count) override;
    int32_t GetSentryCount(Team team) const override;
    void AddSentryLevel(Team team, int32_t level) override;
    int32_t GetSentryLevel(Team team) const override;
    void SetCapturableObjectLevel(Common::CapturableObjectType type, Team team, int32_t level) override;
    int32_t GetCapturableObjectLevel(Common::CapturableObjectType type, Team team) const override;

private:
    static inline const Logger log = Logger::Get("ServerMapService");

    void UpdateHistoricData();
    void Synchronize();
    void OnLobbyConnectionEstablished();
    void OnGameServerException(const Net::Failure& failure);
    void RestartGameServer();
    /// Tells the lobby core to send the players, once they can come.
    void AnnounceMatch();
    double SecondsSince(Engine::DateTime earlier) const { return UtcNow().SecondsSince(earlier); }

    ServerContext& context_;
    Core::IMap& map_;
    GameServer& gameServer_;
    LobbyCoreLink& lobbyCore_;
    FromLobbyCore::BeginMatch beginMatch_;
    /// None when the game mode changes nothing on this map.
    const Core::MapSpecification::GameModeSpecification* const gameMode_;
    Ref<SceneObject> poolRoot_;
    std::unique_ptr<Core::WorldObjectPoolManager> pool_;
    Engine::CallbackSet<> onSimulationTick_;
    std::vector<Engine::Subscription> subscriptions_;
    const Engine::DateTime startUtc_ = Engine::Clock::UtcNow();
    uint64_t fixedSteps_ = 0;
    uint32_t currentTick_ = 100, nextSyncTick_ = 0, nextHistoricDataTick_ = 0;
    Net::EndPoint localEndPoint_;
    std::optional<Engine::DateTime> nextGameServerRestart_;
    bool gameServerFailedBefore_ = false, shutdownRequested_ = false;

    // match_phases.cpp
    void SetGameState(State state);
    void StoreGameState(State state);
    void EnterPreparationPhase();
    void CheckGameState();
    void CheckWaitingForPlayers();
    void CheckPreparationPhase();
    void CheckVictory();
    void CheckAbortConditions();
    void TransmitResults();
    bool ClientsMayStillLackTheEnd() const;
    bool HasPassed(uint32_t startTick, int32_t seconds) const;
    int32_t PreparationPhaseTimeout() const;
    MessageToClient GetStartPhasePackage() const;

    State gameState_ = State::InitPhase;
    uint32_t waitingForPlayersStartTick_ = 0, preparationPhaseStartTick_ = 0, inMatchStartTick_ = 0;
    Engine::DateTime phaseStartUtc_;  // of the last phase before the end

    // match_results.cpp
    Team DecideWinner(Common::MatchEndReason endReason) const;
    void AddPlayerResults(ToLobbyCore::MatchResult& match) const;

    std::shared_ptr<const ToLobbyCore::MatchResult> matchResult_;

    // client_messages.cpp
    void SetClientMessageActions();
    void OnClientAdded(const Connection& connection);
    void OnClientMessage(const Connection& connection, const Net::Message& message);
    void ForwardToInstance(const Connection& connection, const Net::Message& message);
    void OnEmotePing(const ServerMapClient& sender, const FromClient::EmotePing& request);
    void OnSetControlPointState(const FromClient::SetControlPointState& request);
    void OnInstantMatchFinishRequest(const ServerMapPlayer& sender,
                                     const FromClient::InstantMatchFinishRequest& request);
    bool HasRight(Common::DevelopmentRights right) const;
    /// Without an event.
    void CloseConnection(Connection connection);
    void ForgetConnection(const Connection& connection);
    void CloseAnonymousConnections();

    Net::ActionSwitch<Net::Message, const Connection> clientMessageActions_;
    Engine::LogThrottle failedMessages_, wrongLogins_, comingsAndGoings_{20};
    std::vector<Connection> connections_;  // the open ones, the oldest first

    // login.cpp
    void OnLogin(const Connection& connection, const FromClient::Login& login);
    void LogInSpectator(const Connection& connection, const Entry& entry);
    void LogInPlayer(const Connection& connection, size_t entryIndex, const std::string& name);
    static std::shared_ptr<ToClient::TankConfiguration> ConfigurationOf(const Entry& entry);
    ServerMapPlayer& CreateHumanPlayer(size_t entryIndex, const std::string& name);
    /// With a tank at the team's next spawn point.
    ServerMapPlayer& AddPlayer(size_t entryIndex, const std::string& name, const Core::TankSpecification& tank,
                               std::shared_ptr<const ToClient::TankConfiguration> configuration);
    /// What every login is answered with.
    void SendWelcome(ServerMapClient& client);
    void SetPlayerDrone(ServerMapPlayer& player, int32_t drone);
    void AddDrone(ToClient::TankConfiguration& configuration, const FromLobbyCore::BeginMatch::Drone& drone) const;
    /// None for an entry that nobody plays yet.
    ServerMapPlayer* PlayerOf(size_t entryIndex) const;
    std::vector<ServerMapPlayer*> HumanPlayers() const;

    std::vector<std::unique_ptr<ServerMapClient>> clients_;
    std::vector<ServerMapPlayer*> players_;
    std::map<size_t, ServerMapPlayer*> playersByEntry_;
    std::set<std::string> revokedTokens_;
    int32_t lastClientId_ = 0;

    // absent_players.cpp
    /// The player is not idle at this moment.
    void MarkActive(ServerMapPlayer& player) const;
    void NoteCommand(ServerMapPlayer& player, const Net::Message& message) const;
    void OnClientLost(const Connection& connection, const Net::Failure& failure);
    /// His team hears of it, and from now on he has `DisconnectedTimeout` to return.
    void MarkAway(ServerMapPlayer& player) const;
    void CheckAfk(ServerMapPlayer& player);
    void CheckAllPlayersAfkOrConnectionLost();
    /// Whether a player may still come who was not here yet. The lobby core kicks those who will not.
    bool IsAnybodyAwaited() const;
    /// Tells the lobby core of each who has not come.
    void ReportMissingPlayers() const;
    void ReplaceMissingPlayers();
    void Dismiss(const ServerMapClient& client);

    bool isGameAbandoned_ = false;
    /// Clients that were taken out of the match: their tanks still name them as owners.
    std::vector<std::unique_ptr<ServerMapClient>> formerClients_;

    // match_setup.cpp, bot_players.cpp
    using SpawnQueues = std::map<Team, std::deque<Ref<SceneObject>>>;
    void InitGameMode();
    void SpawnSceneObjects();
    void Preload();
    void FillTeamsWithBots();
    void SpawnBot(size_t entryIndex);
    /// False when there was none.
    bool DestroyAI(const ServerTank& tank);

    std::shared_ptr<IServerSkillManager> gameModeBehavior_;
    /// Kept here, since a destroyed one may leave the registry.
    std::vector<std::shared_ptr<ServerBaseTarget>> baseTargets_;
    std::map<int32_t, Ref<SceneObject>> installedAIs_;  // by the tank's instance id
    MessageToClient preloadMessage_;
    SpawnQueues spawnLocations_, creepSpawnLocations_;

    // team_economy.cpp
    struct TeamEconomy {
        float ResearchPoints = 0;
        int32_t ResearchesBought = 0;
        /// Points as a share of the next research's price.
        float ResearchProgress = 0;
        float DominationPoints = 0;
        int32_t SentryCount = 0, SentryLevel = 0;
        std::array<int32_t, 3> CapturableObjectLevels{};
    };
    void OpenEconomy();
    void UpdateEconomy();
    void BuyNextResearch(Team team);
    void SendEconomy();
    const TeamEconomy& EconomyOf(Team team) const;
    /// None outside of the state `InMatch`, and for what is no team.
    TeamEconomy* EconomyToChange(Team team);
    float SumOfDominationPools(Team team) const;
    void SetDominationPoints(Team team, float points);

    /// Empty before the preparation phase, then one for each team.
    std::vector<TeamEconomy> economies_;
    uint32_t nextResearchPointsTick_ = 0, nextCreditsTick_ = 0;
};

}  // namespace Vornholt::Game::Server
