#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/time.h"
#include "game/core/map_service.h"
#include "game/core/records/links.h"
#include "game/server/server_map_player.h"
#include "game/server/server_network_instance_manager.h"
#include "net/common/combat.h"
#include "net/common/match.h"

namespace Vornholt::Game::Core {
class UnitEffectLink;
}

namespace Vornholt::Game::Server {

class ServerControlPoint;
class ServerDestructibleObject;
class ServerMapObject;
class ServerMarchingCreep;
class ServerPowerUpSpot;
class ServerTank;
class ServerUnit;

ENUM(ResearchPointsChangeContext, int32_t, BaseRate, ResearchStation, KillReward, Purchase);

/// One match, as its objects, skills and bots see it. `ServerMapService` (server/match) runs it.
struct IServerMapService : Core::IMapService {
    /// The match of this process; fails when there is none. For code that was not handed its match.
    static IServerMapService& Current();

    // Phases

    virtual Common::ServerMapState GameState() const = 0;
    /// Old state, new state. `GameState` still answers the old one.
    Engine::Event<Common::ServerMapState, Common::ServerMapState> GameStateChanged;
    /// Before the players' results are built.
    Engine::Event<> OnMatchFinishing;
    /// In every tenth tick, after `OnSimulationTick`: objects send what has changed.
    Engine::CallbackSet<> OnNetworkSync;

    /// The match clock: the UTC time of the start plus the fixed steps since. Match logic reads no other.
    virtual Engine::DateTime UtcNow() const = 0;
    virtual float CurrentPhaseTimeSec() const = 0;
    virtual uint32_t GetPhaseStartTick() const = 0;
    virtual uint32_t PreparationPhaseStartTick() const = 0;
    virtual uint32_t InMatchStartTick() const = 0;

    virtual void StartPreparationPhase() = 0;
    virtual void StartMatch() = 0;
    virtual void FinishMatch(Common::MatchEndReason endReason) = 0;
    /// None until the match is finished.
    virtual std::shared_ptr<const ToLobbyCore::MatchResult> MatchResult() const = 0;

    /// The lobby's set-up, with the bots that the game mode has added.
    virtual const FromLobbyCore::BeginMatch& BeginMatch() const = 0;
    Common::GameMode GameMode() const { return BeginMatch().GameMode; }
    /// A human player is idle.
    virtual bool IsGameAbandoned() const = 0;

    bool FirstStrikeOccured = false;
    bool FirstTowerDestroyedOccured = false;
    bool FirstControlPointCaptured = false;
    /// No team wipe is announced before this time of the match clock.
    Engine::DateTime nextTeamWipeCooldown;

    // Participants, in order of id

    /// At a human's first login.
    Engine::Event<ServerMapPlayer&> OnPlayerJoined;
    /// Players and spectators.
    virtual const std::vector<std::unique_ptr<ServerMapClient>>& Clients() const = 0;
    /// All players: also bots, and humans whose connection is lost.
    virtual const std::vector<ServerMapPlayer*>& ConnectedPlayers() const = 0;
    std::vector<ServerMapPlayer*> GetPlayersOfTeam(Common::Team team) const;
    std::vector<ServerMapClient*> GetClientsOfTeam(Common::Team team) const;
    /// None for a spectator's id; fails for an id that nobody has.
    ServerMapPlayer* FindPlayerById(int32_t clientId) const;
    bool IsBotsOnlyTeam(Common::Team team) const;
    /// The oldest sample first; none for an id that is no player's.
    const std::deque<ServerMapPlayerHistoricData>* GetHistoricalDataOfPlayer(int32_t clientId) const;
    std::string GetPlayersAfkStatusString() const;

    /// Appends a bot's entry to the set-up without spawning it.
    virtual void AddBot(const std::string& tankId, Common::Team team, int32_t tankLevel,
                        std::vector<int32_t> skillLevels, int32_t moduleSlotCount, Common::BotMode botMode) = 0;
    /// The utility AI drives the tank from now on.
    virtual void InstallAI(ServerTank& tank) = 0;

    // Sending. Bots and clients whose connection is gone get nothing, and predicates are not asked about bots.

    using ClientFilter = std::function<bool(const ServerMapClient&)>;
    /// Nothing for none.
    virtual void SendTo(const ServerMapClient* client, const MessageToClient& message) = 0;
    void SendTo(Common::Team team, const MessageToClient& message);
    void SendTo(std::span<ServerMapClient* const> clients, const MessageToClient& message);
    void SendToAll(const MessageToClient& message);
    void SendToAllIf(const MessageToClient& message, const ClientFilter& predicate);
    void SendToAllIfElse(const MessageToClient& messageIf, const MessageToClient& messageElse,
                         const ClientFilter& predicate);
    void SendToOthers(const ServerMapClient* self, const MessageToClient& message);
    void SendToOthers(const ServerMapClient* self, std::span<ServerMapClient* const> clients,
                      const MessageToClient& message);
    void SendToOthersIf(const ServerMapClient* self, const MessageToClient& message, const ClientFilter& predicate);

    // Objects

    /// Creates the object, registers it and gives it the map's modifier. Fails without a specification.
    std::shared_ptr<ServerMapObject> CreateObject(ServerMapPlayer* owner,
                                                  const Core::MapObjectSpecification* specification,
                                                  const std::string& name, const Vector3& position,
                                                  const Quaternion& rotation, Common::Team team,
                                                  const std::shared_ptr<ServerMapObject>& creator = nullptr);
    std::shared_ptr<ServerMapObject> CreateObject(ServerMapPlayer* owner, const std::string& specificationId,
                                                  const std::string& name, const Vector3& position,
                                                  const Quaternion& rotation, Common::Team team,
                                                  const std::shared_ptr<ServerMapObject>& creator = nullptr);
    /// Only registers it.
    void AddMapObject(const std::shared_ptr<ServerMapObject>& object, ServerMapPlayer* owner = nullptr);
    /// May drop the last reference to the object.
    void RemoveObject(const ServerMapObject* object);
    std::shared_ptr<ServerMapObject> FindMapObject(int32_t instanceId) const { return instances.Find(instanceId); }
    std::shared_ptr<Core::IGenericNetworkInstance> FindInstance(int32_t instanceId) const final;

    /// `All<ServerControlPoint>()`: the objects of any class or interface, without a search.
    template <class T>
    ObjectList<T> All() const {
        return instances.All<T>();
    }
    template <class T>
    std::vector<std::shared_ptr<T>> AllOfTeam(Common::Team team) const {
        std::vector<std::shared_ptr<T>> members;
        for (const auto& object : All<T>()) {
            if (object->Team() == team) members.push_back(object);
        }
        return members;
    }
    ObjectList<ServerMapObject> MapObjects() const;
    ObjectList<ServerDestructibleObject> DestructibleObjects() const;
    ObjectList<ServerUnit> Units() const;
    ObjectList<ServerTank> Tanks() const;
    std::vector<std::shared_ptr<ServerTank>> GetTanksOfTeam(Common::Team team) const;
    std::vector<std::shared_ptr<ServerMarchingCreep>> GetCreepsOfTeam(Common::Team team) const;
    ObjectList<ServerControlPoint> GetControlPoints() const;
    ObjectList<ServerPowerUpSpot> PowerUpSpots() const;

    // The map

    /// The team's spawn points one after another, then anew; none when it has none.
    virtual SceneObject* GetSpawnLocationForTeam(Common::Team team) = 0;
    virtual SceneObject* GetSpawnLocationForCreeps(Common::Team team) = 0;
    virtual bool TestPositionInHideout(const Vector3& position) const = 0;
    const Core::ComponentSpecification* FindComponentSpecification(std::string_view componentId) const;
    const Core::UnitEffectLink* FindUnitEffectLink(std::string_view effectId) const;
    float GlobalMaxAttackSpeed() const;
    bool UseDominationPointPool() const;
    bool AutoBuyDisabled() const;

    // The teams' economy. It changes only in the state `InMatch`, and reads 0 before the preparation phase and for what
    // is no team.

    Engine::Event<> OnSentryCountChanged;
    virtual void ManipulateDominationPoints(Common::Team team, float value) = 0;
    virtual float GetDominationPoints(Common::Team team) const = 0;
    /// The tank is named in the credits log.
    virtual void AddResearchPoints(Common::Team team, float points, ResearchPointsChangeContext context,
                                   const ServerTank* tank = nullptr) = 0;
    virtual float GetResearchPoints(Common::Team team) const = 0;
    virtual bool IsResearchMaxLevel(Common::Team team) const = 0;
    virtual void AddSentryCount(Common::Team team, int32_t count) = 0;
    virtual int32_t GetSentryCount(Common::Team team) const = 0;
    virtual void AddSentryLevel(Common::Team team, int32_t level) = 0;
    virtual int32_t GetSentryLevel(Common::Team team) const = 0;
    virtual void SetCapturableObjectLevel(Common::CapturableObjectType type, Common::Team team, int32_t level) = 0;
    virtual int32_t GetCapturableObjectLevel(Common::CapturableObjectType type, Common::Team team) const = 0;
    /// The count or level that a research of this type raises; -1 for a research that raises none.
    int32_t GetCurrentNumUpgrade(Common::ResearchType type, Common::Team team) const;

protected:
    /// It is the `Current` one while it lives.
    IServerMapService();
    ~IServerMapService() override;

    ServerNetworkInstanceManager instances;
};

}  // namespace Vornholt::Game::Server
