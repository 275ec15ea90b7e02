/*
 * Fills the bot's lists of units, objects and positions, and picks its targets from them. The
 * results live in the BotContext, where they stay until an action replaces them, since the actions
 * themselves keep no state. A graph has to run ScanUnits before PickDedicatedTargetAction, which
 * chooses among the hostile units found, and UpdateStrategicTargets before
 * PickStrategicTargetAction. The movement and attack actions then work from these lists and
 * targets.
 */
#include <algorithm>

#include "engine/core/random.h"
#include "engine/navigation/navigation.h"
#include "engine/render/debug_draw.h"
#include "game/core/motors/geometry_util.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/server_context.h"
#include "server/ai/utility/bot_graph.h"

// The actions with which a bot looks around and chooses its targets.
namespace Vornholt::Game::Server {

namespace {

// Replaces the list with the objects of class T on the whole map that pass the test. Clearing
// first keeps repeated scans from piling up entries.
template <class T, class Test>
void Collect(BotContext::List<T>& found, const IServerMapService& service, Test test) {
    found.clear();
    for (const auto& object : service.All<T>()) {
        if (test(*object)) found.push_back(object);
    }
}

struct ScanUnits final : BotAction {
    // Limits only the scan of the surroundings; towers, power-ups and creeps are gathered from the
    // whole map. The member hides the function of the same name, hence the qualified call below.
    float Distance = 0;

    void Act(BotContext& bot) const override {
        ScanSurroundings(bot);
        const Common::Team team = bot.Agent->Team();
        bot.ScannedEnemyPlayers = bot.VisisbleEnemyPlayers();
        Collect(bot.ControlTowers, bot.MapService,
                [&](const auto& tower) { return tower.IsAlive() && tower.Team() == team; });
        // UpdateStrategicTargets copies this list for marching creeps, so their graph needs this
        // scan first.
        Collect(bot.EnemyControlTowers, bot.MapService,
                [&](const auto& tower) { return tower.IsAlive() && bot.IsEnemy(tower); });
        Collect(bot.PowerUps, bot.MapService, [](const auto& spot) { return spot.HasPowerUp(); });
        Collect(bot.NeutralCreeps, bot.MapService, [](const auto& creep) { return creep.IsAlive(); });
    }

    // BotAction has no fields of its own, so no Extends is needed here, unlike in the choices.
    static void Fields(auto&& f) { f(Member<&ScanUnits::Distance>); }

private:
    // Sorts the visible objects within range into lists that overlap: an enemy tank ends up among
    // the attackable objects, the hostile units and the enemy tanks.
    void ScanSurroundings(BotContext& bot) const {
        bot.AttackableObjects.clear();
        bot.HostileUnitsInRange.clear();
        bot.FriendlyUnitsInRange.clear();
        bot.EnemyTanksInRange.clear();
        const Common::Team team = bot.Agent->Team();
        const Vector3 here = bot.Agent->Position();
        for (const auto& object : bot.MapService.DestructibleObjects()) {
            // An object at exactly the scan distance still counts.
            if (!object->IsVisible(team) || Engine::Distance(here, object->Position()) > Distance) continue;
            const auto unit = As<ServerUnit>(object);
            if (object->Team() == team) {
                if (unit) bot.FriendlyUnitsInRange.push_back(unit);
                // Members of the own team stop here, even those that are no units, and so never
                // reach the lists of targets below.
                continue;
            }
            bot.AttackableObjects.push_back(object);
            // A creep that is no enemy counts as hostile only while it attacks the bot's team.
            // Until then it is merely attackable.
            const auto* creep = object->As<ServerCreep>();
            if (unit && (bot.IsEnemy(*unit) || (creep && creep->IsAttackingTeam(team))))
                bot.HostileUnitsInRange.push_back(unit);
            if (object->Is<ServerTank>() && bot.IsEnemy(*object))
                bot.EnemyTanksInRange.push_back(As<ServerTank>(object));
        }
    }
};

/// Adds drivable points in a ring around the bot to its travel positions.
struct ScanForPositions final : BotAction {
    /// Begins anew, with the place where the bot stands.
    bool ClearPositions = false;
    // The random offset is added to this distance, so the points do not lie exactly on the ring.
    float Radius = 0;
    int32_t ScanSampleCount = 0;
    float RandomOffest = 1;
    // How far from a candidate the navigation may look for ground.
    float SampleTolerance = 0;

    void Act(BotContext& bot) const override {
        const Vector3 origin = bot.Agent->Position();
        // Without clearing, new points join the old ones. Several rings can thus be combined when
        // only the first action clears.
        if (ClearPositions) bot.TravelPositions = {origin};
        // Guards the division below. As it follows the clearing, a count of 0 can still leave the
        // bot's own place as the only position.
        if (ScanSampleCount < 1) return;
        // Spreads the samples evenly over the circle: 8 samples give steps of 45 degrees, starting
        // where the bot faces.
        const Quaternion step = Quaternion::AngleAxis(360.f / static_cast<float>(ScanSampleCount), Vector3::Up);
        Vector3 direction = bot.Agent->Forward();
        for (int32_t sample = 0; sample < ScanSampleCount; ++sample, direction = step * direction) {
            const Vector3 candidate =
                origin + direction * Radius + Engine::Random::Game().InUnitSphere() * RandomOffest;
            const auto ground =
                Engine::Navigation::Sample(candidate, SampleTolerance, Core::NavMeshLayerMask::DefaultLayerMask);
            // Candidates without ground nearby are dropped, so fewer points than samples may be
            // added.
            if (ground) bot.TravelPositions.push_back(*ground);
        }
    }

    static void Fields(auto&& f) {
        f(Member<&ScanForPositions::ClearPositions>);
        f(Member<&ScanForPositions::Radius>);
        f(Member<&ScanForPositions::ScanSampleCount>);
        f(Member<&ScanForPositions::RandomOffest>);
        f(Member<&ScanForPositions::SampleTolerance>);
    }
};

// Chooses by the kind of agent: tanks and marching creeps get a new list, and for any other unit
// the list stays as it was.
struct UpdateStrategicTargets final : BotAction {
    void Act(BotContext& bot) const override {
        auto& targets = bot.StrategicTargets;
        if (bot.Agent->Is<ServerTank>()) {
            Collect(targets, bot.MapService,
                    [&](const ServerMapObject& object) { return IsStrategicTarget(bot, object); });
            // Has to follow Collect, which empties the list.
            std::ranges::copy(bot.IsolatedEnemies(), std::back_inserter(targets));
        } else if (bot.Agent->Is<ServerMarchingCreep>()) {
            targets.assign(bot.EnemyControlTowers.begin(), bot.EnemyControlTowers.end());
            if (bot.EnemyHomeBaseTarget) targets.insert(targets.begin(), bot.EnemyHomeBaseTarget);
        }
    }

    static void Fields(auto&&) {}

private:
    // The order of the tests matters. A base is settled first, in every mode, and only the own one
    // counts. In Domination only captureable objects are added. Otherwise living towers of any
    // team, enemy base targets and, if the bot's flag allows, creep camps count.
    static bool IsStrategicTarget(const BotContext& bot, const ServerMapObject& object) {
        if (object.Is<ServerBase>()) return object.Team() == bot.Agent->Team();
        if (ServerContext::Current().PlayMode() == Common::GamePlayMode::Domination)
            return object.Is<ServerCaptureableObject>();
        if (const auto* tower = object.As<ServerControlTower>()) return tower->IsAlive();
        if (object.Is<ServerBaseTarget>()) return bot.IsEnemy(object);
        return object.Is<ServerCreepCamp>() && bot.IncludeCreepCampsInStrategicTargets;
    }
};

// The flag stays on the bot until this action sets it again, and takes effect at the next
// UpdateStrategicTargets of a tank.
struct SetIncludeCreepCampsInStrategicTargets final : BotAction {
    bool IncludeCreepCamps = false;

    void Act(BotContext& bot) const override { bot.IncludeCreepCampsInStrategicTargets = IncludeCreepCamps; }

    static void Fields(auto&& f) { f(Member<&SetIncludeCreepCampsInStrategicTargets::IncludeCreepCamps>); }
};

// Leaves the choice to the tower itself. On any other agent it throws, so that a graph given to
// the wrong kind of unit does not go unnoticed.
struct UpdateControlTowerPreferredTargets final : BotAction {
    void Act(BotContext& bot) const override {
        auto* tower = bot.Agent->As<ServerControlTower>();
        if (!tower)
            throw std::logic_error("Tried to execute action 'UpdateControlTowerPreferredTargets' on non Control Tower");
        tower->UpdatePreferredTargets();
    }

    static void Fields(auto&&) {}
};

// The counterpart for marching creeps, with the same demand on the agent.
struct UpdateMarchingCreepPreferredTargets final : BotAction {
    void Act(BotContext& bot) const override {
        auto* creep = bot.Agent->As<ServerMarchingCreep>();
        if (!creep)
            throw std::logic_error(
                "Tried to execute action 'UpdateMarchingCreepPreferredTargets' on non Marching Creep");
        creep->UpdatePreferredTargets();
    }

    static void Fields(auto&&) {}
};

struct PickDedicatedTargetAction final : BotChoice<ServerDestructibleObject*> {
    void Act(BotContext& bot) const override {
        ServerDestructibleObject* best = GetBest(bot, OptionsAmong<ServerDestructibleObject>(bot.HostileUnitsInRange));
        // With no hostile unit the old target is dropped, and TacticalMovement and
        // ApproachDedicatedTarget then give no orders.
        bot.DedicatedTarget = best ? best->Shared<ServerDestructibleObject>() : nullptr;
    }

    static void Fields(auto&& f) { f(Extends<PickDedicatedTargetAction, BotChoice>); }
};

// PickStrategicTargetAction is declared in the header but registered here, next to the other
// choices of targets.
static_assert(
    Engine::Registered<ScanUnits, ScanForPositions, UpdateStrategicTargets, SetIncludeCreepCampsInStrategicTargets,
                       UpdateControlTowerPreferredTargets, UpdateMarchingCreepPreferredTargets,
                       PickDedicatedTargetAction, PickStrategicTargetAction>);

}  // namespace

// Lets the scorers choose among the strategic targets. With none to choose, the selection is
// cleared, which makes FollowPathToStrategicPosition stop the bot.
void PickStrategicTargetAction::Act(BotContext& bot) const {
    ServerMapObject* best = GetBest(bot, OptionsAmong<ServerMapObject>(bot.StrategicTargets));
    bot.SelectedStrategicTarget = best ? best->Shared() : nullptr;
    if (best) Engine::DebugDraw::Line(bot.Agent->Position(), best->Position(), {1, 0, 1}, 2);
}

}  // namespace Vornholt::Game::Server
