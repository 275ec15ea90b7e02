#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "game/client/client_network_instance_manager.h"
#include "game/client/message_events.h"
#include "game/client/tick_estimator.h"
#include "game/core/map_service.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "net/link/action_switch.h"

namespace Vornholt::Game::Core {
struct UserTriggeredSkillSpecification;
}

namespace Vornholt::Net {
class GenericClient;
}

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct CreateUnit;
struct LoginResult;
struct ResearchState;
struct TimeSyncResponse;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

class MatchFlow;

/// The match as this client knows it. It logs in at the game server, handles each message or hands it to the object
/// that it is for, and keeps the estimate of the server's tick. `ClientMapMain` owns and drives it.
class ClientMapService final : public Core::IMapService {
public:
    template <class T>
    using List = ClientNetworkInstanceManager::List<T>;

    ClientMapService(Core::IMap& map, std::shared_ptr<Net::GenericClient> gameClient);
    ~ClientMapService() override;

    /// For every object that was created, tank or not, with its instance id.
    Engine::Event<ClientMapObject&, int32_t> OnTankInstantiateNotification;
    Engine::Event<ClientMapService&, ClientTank&> OnPlayerTankCreated;
    /// At the end of every login, also of the first.
    Engine::Event<ClientMapService&> OnReconnectFinished;
    /// Once, with the winner.
    Engine::Event<Common::Team> OnMatchOver;
    Engine::Event<> OnMapFinished, OnConnectionFailure, OnConnectionLost;
    /// For each message of that class, after this service and the object that it names have handled it. The HUD listens
    /// here to whatever only has to be shown.
    template <class Message>
    Engine::Event<const Message&>& OnMessage() {
        return messageEvents_.Of<Message>();
    }
    /// In every frame while the match runs, with its seconds.
    Engine::CallbackSet<float> OnRenderUpdate;
    /// After every such frame, with the length of a fixed step.
    Engine::Event<float> OnRenderLateUpdate;
    Engine::CallbackSet<>& OnSimulationTick() override { return onSimulationTick_; }

    // --- The connection

    void Start(const std::string& host, int32_t port, const std::string& userName, const std::string& oneTimeToken);
    void RetryGameServerConnection(const std::string& host, int32_t port);
    void Stop();
    /// Dropped while there is no connection.
    void Send(std::shared_ptr<const ToServer::BaseMessage> message);
    /// A failure is logged and costs this message alone.
    void Receive(const FromServer::BaseMessage& message);
    /// Milliseconds, as the transport measures them; not a number when it does not.
    float NetworkPing() const;

    // --- The player, known after the login

    int32_t ClientId() const { return clientId_; }
    Common::Team PlayerTeam() const { return playerTeam_; }
    Common::GameMode GameMode() const { return gameMode_; }
    /// None when the mode changes nothing on this map.
    const Core::MapSpecification::GameModeSpecification* GameModeSpecification() const {
        return gameModeSpecification_;
    }
    bool AutobuyShopItems = false;
    /// None until the server has created it.
    const std::shared_ptr<ClientTank>& PlayerTank() const { return playerTank_; }

    // --- Time

    uint32_t EstimatedTick() const { return ticks_.EstimatedTick; }
    void SetEstimatedTick(uint32_t tick) { ticks_.EstimatedTick = tick; }
    uint32_t CurrentTick() const override { return EstimatedTick(); }
    float SecondsPerTick() const override;
    /// Round-trip time in seconds.
    float SimulationPing() const { return ticks_.SimulationPing(); }
    float TicksToSeconds(int64_t ticks) const { return static_cast<float>(ticks) * SecondsPerTick(); }
    using IMapService::GetDeltaTicks;
    /// How long ago that tick was; negative while it lies ahead.
    int32_t GetDeltaTicks(uint32_t serverTick) const { return static_cast<int32_t>(EstimatedTick() - serverTick); }
    float GetDeltaTimeSeconds(uint32_t serverTick) const { return TicksToSeconds(GetDeltaTicks(serverTick)); }

    // --- Objects

    std::shared_ptr<Core::IGenericNetworkInstance> FindInstance(int32_t instanceId) const override;
    /// None also without an id.
    template <class T>
    std::shared_ptr<T> Find(std::optional<int32_t> instanceId) const {
        return instanceId ? std::dynamic_pointer_cast<T>(instances_.Find(*instanceId)) : nullptr;
    }
    const List<ClientMapObject>& MapObjects() const { return instances_.MapObjects(); }
    const List<ClientUnit>& AllUnits() const { return instances_.AllUnits(); }
    const List<ClientTank>& AllTanks() const { return instances_.AllTanks(); }
    const List<ClientCaptureableObject>& AllCapturableObjects() const { return instances_.AllCapturableObjects(); }
    const List<ClientControlPoint>& AllControlPoints() const { return instances_.AllControlPoints(); }
    /// All control towers of the match, even those that were removed.
    const List<ClientControlTower>& ClientControlTowers() const { return controlTowers_; }
    /// Where the music may grow more intense: all control points, then the defences of the other side's base.
    List<ClientMapObject> ThemeIntensityMagnifiers() const;
    /// The youngest object of a record such as a hideout's or a barrier's, or none. Records outlive the match, so they
    /// do not keep it themselves.
    std::shared_ptr<ClientMapObject> ClientInstance(const Core::MapObjectSpecification& record) const;
    /// Fails for an owner that never had an object.
    const std::string& GetPlayerNameById(int32_t ownerId) const { return playerNames_.at(ownerId); }

    Core::WorldObjectPoolManager& WorldObjectPoolManager() const override { return *pool_; }

    // --- The records that messages name

    Core::IMap& Map() const override { return map_; }
    auto* FindUnitEffectLink(std::string_view id) const { return map_.GetUnitEffectLink(id); }
    auto* FindTankDroneSpecificationLink(std::string_view id) const { return map_.GetTankDroneSpecification(id); }
    auto* FindTankDesignSpecificationLink(std::string_view id) const { return map_.GetTankDesignSpecification(id); }
    auto* FindModifierSpecification(std::string_view id) const { return map_.GetModifierSpecification(id); }
    auto* FindSupplySpecifcation(std::string_view id) const { return map_.GetSupplySpecification(id); }
    auto* FindDefaultItemConfiguration(std::string_view id) const { return map_.GetItemConfiguration(id); }
    auto* FindComponentSpecification(std::string_view id) const { return map_.GetComponentSpecification(id); }
    auto* GetUnitModel(std::string_view id) const { return map_.GetModel(id); }
    /// None for a skill of another kind.
    const Core::UserTriggeredSkillSpecification* FindUserTriggeredSkillSpecification(std::string_view id) const;

    // --- The state of the match

    float ResearchPoints = 0;
    int32_t SentryCount = 0, SentryLevel = 0, ControlPointLevel = 0, ObserverSpotLevel = 0, ResearchStationLevel = 0;
    /// Rounded up.
    int32_t GetTeamDominationPoints(Common::Team team) const;
    bool UseDominationPointPool() const {
        return !gameModeSpecification_ || gameModeSpecification_->UseDominationPointPools;
    }
    float GlobalMaxAttackSpeed() const { return map_.MapSpecification().GlobalMaxAttackSpeed; }
    /// The player leaves the finished match for the lobby.
    void FinishMap();

    // --- For `ClientMapMain`

    /// Before the messages of a fixed step are handled.
    void BeginFixedStep();
    void Tick();
    void RenderUpdate(float seconds);
    void RenderLateUpdate(float seconds) { OnRenderLateUpdate.Raise(seconds); }
    void OnLowMemory();

private:
    void HandleConnectionEvents();
    void HandleMessages();
    void OnConnectionEstablished();
    void OnLoginResult(const FromServer::LoginResult& message);
    void OnLoginFinished();
    void OnResearchState(const FromServer::ResearchState& message);
    void ForwardToInstance(const FromServer::BaseMessage& message);
    /// Since this match began: requests carry a float, which would be too coarse for the game time of an old client.
    float Seconds() const;
    void RequestTimeSync();
    void OnTimeSyncResponse(const FromServer::TimeSyncResponse& message);

    // unit_creation.cpp
    void OnCreateUnit(const FromServer::CreateUnit& message);
    void RemoveUnannouncedInstances();

    Core::IMap& map_;
    const std::shared_ptr<Net::GenericClient> gameClient_;
    const std::unique_ptr<Core::WorldObjectPoolManager> pool_;
    Net::ActionSwitch<FromServer::BaseMessage> messageActions_;
    MessageEvents<FromServer::BaseMessage> messageEvents_;
    std::string userName_, userToken_;

    int32_t clientId_ = 0;
    Common::Team playerTeam_ = Common::Team::TeamNeutral;
    Common::GameMode gameMode_ = Common::GameMode::Tutorial1;
    const Core::MapSpecification::GameModeSpecification* gameModeSpecification_ = nullptr;
    std::array<float, 4> dominationPoints_{};  // by team

    const double createdAt_;  // game time
    TickEstimator ticks_;
    Engine::CallbackSet<> onSimulationTick_;

    ClientNetworkInstanceManager instances_;
    /// Known from an earlier connection, and not yet announced again on this one.
    std::set<int32_t> unannounced_;
    std::map<int32_t, std::string> playerNames_;
    std::shared_ptr<ClientTank> playerTank_;
    List<ClientControlTower> controlTowers_;

    std::unique_ptr<MatchFlow> flow_;
};

}  // namespace Vornholt::Game::Client
