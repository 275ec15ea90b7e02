#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/utility_ai/ai_graph.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_tank.h"

namespace Vornholt::Game::Server {

class BotContextContextManager;
class ServerCaptureableObject;
class ServerPowerUpSpot;

/// What one bot knows: the unit that it plays, and what its actions have found and chosen for the other actions and for
/// the scorers. The lists are as of the last `ScanUnits`.
class BotContext final : public Engine::AIContext {
public:
    template <class T>
    using List = std::vector<std::shared_ptr<T>>;

    /// Known to the other bots of its team while it lives.
    explicit BotContext(ServerUnit& agent);
    ~BotContext() override;
    BotContext(const BotContext&) = delete;

    /// Fails for a context of another kind, and names the class of the action or scorer that asks.
    static BotContext& Of(Engine::AIContext& context, const std::type_info& asker);

    /// A tank, a tower or a marching creep.
    const std::shared_ptr<ServerUnit> Agent;
    IServerMapService& MapService;
    // Each may be none.
    const std::shared_ptr<ServerMapObject> HomeBase, HomeBaseTarget, EnemyHomeBase, EnemyHomeBaseTarget;

    List<ServerDestructibleObject> AttackableObjects;
    List<ServerUnit> HostileUnitsInRange, FriendlyUnitsInRange;
    List<ServerTank> EnemyTanksInRange;
    /// The enemy tanks that the team knew of at the scan, see `IsolatedEnemies`.
    List<ServerTank> ScannedEnemyPlayers;
    // What stands on the whole map, whether or not the team sees it.
    List<ServerControlTower> ControlTowers, EnemyControlTowers;
    List<ServerPowerUpSpot> PowerUps;
    List<ServerCreep> NeutralCreeps;

    std::vector<Vector3> TravelPositions;
    List<ServerMapObject> StrategicTargets;
    bool IncludeCreepCampsInStrategicTargets = false;
    /// Whom it fights, and where it is bound for; each may be none.
    std::shared_ptr<ServerDestructibleObject> DedicatedTarget;
    std::shared_ptr<ServerMapObject> SelectedStrategicTarget;

    /// By which the movement actions notice that the unit is blocked.
    struct Headway {
        Vector3 Position;
        uint32_t SinceTick = 0, LastOrderTick = 0, EvadingUntilTick = 0;
    } Headway;

    /// The path on which it was sent last. The search for one is costly, and bots think several times a second.
    struct Route {
        Vector3 Goal;
        std::vector<Vector3> Corners;  // those ahead
        uint32_t UntilTick = 0;
    } Route;

    /// The power-up to which it is driving. Its road may lead round a rock: without this a bot would think better of it
    /// halfway, and again.
    struct Errand {
        const ServerPowerUpSpot* PowerUp = nullptr;
        uint32_t UntilTick = 0;
    } Errand;

    std::vector<const BotContext*> TeamBotContexts() const;
    List<ServerTank> LivingHumanTeamMates(Common::TankRole role) const;
    /// The scanned enemies that are network-visible to the team.
    List<ServerTank> VisisbleEnemyPlayers() const;
    /// The scanned enemies that have no known team mate near them now.
    List<ServerTank> IsolatedEnemies() const;

    float DistanceTo(const ServerMapObject& object) const { return Distance(Agent->Position(), object.Position()); }
    bool IsInAttackRange(const ServerMapObject& object) const { return DistanceTo(object) < Agent->AttackRange(); }
    /// Whether a team, or an object's team, is the other player team.
    bool IsEnemy(Common::Team team) const { return Common::TeamExtensions::IsEnemyPlayerTeam(Agent->Team(), team); }
    bool IsEnemy(const Core::IMapObject& object) const { return IsEnemy(object.Team()); }
    bool IsUnderEnemyTower(const Vector3& position) const;
    /// The nearest one that its team does not hold and to which the way is straight; none when there is none that near.
    std::shared_ptr<ServerCaptureableObject> ObjectiveToTake(float distance) const;
    bool IsBoundFor(const ServerPowerUpSpot& spot) const {
        return Errand.PowerUp == &spot && MapService.CurrentTick() < Errand.UntilTick;
    }
    /// 0 for what is no tank.
    float Credits() const;
    /// False for what is neither tower nor marching creep.
    bool Prefers(const ServerMapObject& target) const;

    /// The skills of the skill slots, the supply, the items, and the recall.
    std::vector<ServerUserTriggeredSkill*> AvailableSkills() const;
    /// The first of them with this id; none when there is none.
    ServerUserTriggeredSkill* FindSkill(std::string_view skillId) const;

private:
    Ref<BotContextContextManager> manager_;
};

/// Knows the contexts of all bots of the match. One stands in the scene "ServerMap".
class BotContextContextManager final : public Component {
public:
    std::vector<const BotContext*> BotContexts;
};

/// Without namespaces.
std::string ClassNameOf(const std::type_info& type);

/// Where the object will be if it drives on as it does.
Vector3 PredictedPosition(const ServerMapObject& object, float seconds);

/// The members of a list that pass the test, as options of an action.
template <class Option, class T, class Test>
std::vector<Option*> OptionsAmong(const BotContext::List<T>& list, Test test) {
    std::vector<Option*> options;
    for (const auto& member : list) {
        if (test(*member)) options.push_back(member.get());
    }
    return options;
}
template <class Option, class T>
std::vector<Option*> OptionsAmong(const BotContext::List<T>& list) {
    return OptionsAmong<Option>(list, [](const T&) { return true; });
}

}  // namespace Vornholt::Game::Server
