#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/navigation/navigation.h"
#include "game/core/motors/geometry_util.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_captureable_object.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/server_context.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "server/ai/utility/bot_graph.h"

// The actions with which a bot drives and aims.
namespace Vornholt::Game::Server {

using Core::NavMeshLayerMask;
using Engine::Format;
using Engine::Navigation;

namespace {

Core::IMovementMotor& MotorOf(const BotContext& bot) { return Engine::Require(bot.Agent->MovementMotor()); }

void Stop(BotContext& bot) {
    bot.Errand = {};
    // Every order goes out to the clients.
    const Core::MotorCommandPtr order = MotorOf(bot).NextCommand();
    if (order && order->TargetingType != Common::TargetingType::None) MotorOf(bot).SetTargetNone();
}

/// Units never give way to each other, and paths know only of those at rest. So a bot that is told to drive and gets
/// nowhere steps aside for a moment, and plans anew from there. True while it does.
bool Evade(BotContext& bot, const Vector3& heading) {
    constexpr float leastHeadway = 1.5f, patienceSec = 1.5f, evasionSec = 1, evasionDistance = 7;
    const IServerMapService& service = bot.MapService;
    const uint32_t now = service.CurrentTick(), patience = service.ConvertSecondsToTicksUnsigned(patienceSec);
    const Vector3 here = bot.Agent->Position();
    auto& headway = bot.Headway;

    const bool hasRested = now - std::exchange(headway.LastOrderTick, now) > patience;
    if (now < headway.EvadingUntilTick) return true;
    if (hasRested || Distance(here, headway.Position) > leastHeadway || bot.Agent->Immobilized()) {
        headway.Position = here;
        headway.SinceTick = now;
    }
    if (now - headway.SinceTick < patience) return false;

    const Quaternion aside = Quaternion::AngleAxis(Engine::Random::Game().Range(70.f, 290.f), Vector3::Up);
    const Vector3 place = here + aside * heading.Flat().Normalized() * evasionDistance;
    bot.Route = {};
    MotorOf(bot).SetTargetPoint(
        Navigation::Sample(place, evasionDistance, NavMeshLayerMask::DefaultLayerMask).value_or(place));
    headway.SinceTick = headway.EvadingUntilTick = service.TickIn(evasionSec);
    return true;
}

void DriveTowards(BotContext& bot, const Vector3& point) {
    const Vector3 heading = point - bot.Agent->Position();
    if (!Evade(bot, heading)) MotorOf(bot).SetTargetDirection(heading);
}

/// True when the bot has passed the first of the corners ahead, or has all but reached it: it would lie behind long
/// before the bot thinks again.
bool HasPassedCorner(const Vector3& here, const std::vector<Vector3>& corners) {
    constexpr float cornerReached = 1.5f;
    if (Distance(corners[0].Flat(), here.Flat()) < cornerReached) return true;
    return Distance(here, corners[1]) < Distance(corners[0], corners[1]) &&
           !Navigation::Raycast(here, corners[1], NavMeshLayerMask::DefaultLayerMask).Stopped;
}

/// The corners that lie ahead on the way to the goal; none when there is no path. The bot keeps to a path
/// that it has found for two seconds, then it looks again for those who have come to rest on it.
const std::vector<Vector3>& FindRoute(BotContext& bot, const Vector3& goal) {
    constexpr float keptSec = 2;
    auto& route = bot.Route;
    const Vector3 here = bot.Agent->Position();
    if (route.Goal != goal || route.Corners.empty() || bot.MapService.CurrentTick() >= route.UntilTick) {
        route.Goal = goal;
        route.UntilTick = bot.MapService.TickIn(keptSec);
        if (Navigation::Path(here, goal, NavMeshLayerMask::DefaultLayerMask, route.Corners) && route.Corners.size() > 1)
            route.Corners.erase(route.Corners.begin());  // where it stands
    }
    while (route.Corners.size() > 1 && HasPassedCorner(here, route.Corners)) route.Corners.erase(route.Corners.begin());
    return route.Corners;
}

/// Heads for the next corner of the path to the goal, and on its last stretch stops at `end`, or at the goal. False
/// when there is no path.
bool FollowPath(BotContext& bot, const Vector3& goal, std::optional<Vector3> end = {}) {
    const auto& corners = FindRoute(bot, goal);
    if (corners.empty()) return false;
    const Vector3 here = bot.Agent->Position();
    if (corners.size() > 1) {
        DriveTowards(bot, corners[0]);
    } else if (const Vector3 last = end.value_or(corners[0]); !Evade(bot, last - here)) {
        MotorOf(bot).SetTargetPoint(last);
    }
    return true;
}

struct FollowPathToStrategicPosition final : Engine::AIAction {
    float AtWaypointThreshold = 3;

    /// A failure is logged, and the unit keeps its last order.
    void Execute(Engine::AIContext& context) const override {
        auto* bot = dynamic_cast<BotContext*>(&context);
        try {
            const ServerMapObject* target = Engine::Require(bot).SelectedStrategicTarget.get();
            if (!target || bot->DistanceTo(*target) < AtWaypointThreshold) return Stop(*bot);
            NavigateToTargetPosition(*bot, target->Position());
        } catch (const std::exception& failure) {
            LogFailure(bot, failure);
        }
    }

    static void Fields(auto&& f) { f(Member<&FollowPathToStrategicPosition::AtWaypointThreshold>); }

private:
    static void NavigateToTargetPosition(BotContext& bot, const Vector3& target) {
        constexpr float widestSearch = 10'000;
        for (float radius = 5; radius <= widestSearch; radius *= 2) {
            if (const auto ground = Navigation::Sample(target, radius, NavMeshLayerMask::DefaultLayerMask)) {
                FollowPath(bot, ground->Flat(), target);
                return;
            }
        }
    }

    static void LogFailure(const BotContext* bot, const std::exception& failure) {
        static const Logger log = Logger::Get("FollowPathToStrategicPosition");
        log.Error(Format("AI FAILURE in match of type {0}", ServerContext::Current().PlayMode()), failure);
        if (!bot) return log.Error("FollowPathToStrategicPosition called without context.");

        log.Error(Format("Agent = {0}", bot->Agent->Name()));
        const Core::IMovementMotor* motor = bot->Agent->MovementMotor();
        log.Error(motor ? Format("Agent.MovementMotor = {0}", Engine::FullName(typeid(*motor)))
                        : "Agent does not have a MovementMotor");
        const auto& target = bot->SelectedStrategicTarget;
        log.Error(target ? Format("SelectedStrategicTarget = {0}", target->Name())
                         : "FollowPathToStrategicPosition called without SelectedStrategicTarget.");
    }
};

struct StopMovement final : BotAction {
    void Act(BotContext& bot) const override { Stop(bot); }

    static void Fields(auto&&) {}
};

struct ApproachClosestEnemyTank final : BotAction {
    void Act(BotContext& bot) const override {
        const auto closest = std::ranges::min_element(bot.EnemyTanksInRange, {},
                                                      [&](const auto& tank) { return bot.DistanceTo(*tank); });
        if (closest != bot.EnemyTanksInRange.end()) DriveTowards(bot, (*closest)->Position());
    }

    static void Fields(auto&&) {}
};

struct ApproachDedicatedTarget final : BotAction {
    bool TanksOnly = false;

    void Act(BotContext& bot) const override {
        const ServerDestructibleObject* target = bot.DedicatedTarget.get();
        if (target && (!TanksOnly || target->Is<ServerTank>())) DriveTowards(bot, target->Position());
    }

    static void Fields(auto&& f) { f(Member<&ApproachDedicatedTarget::TanksOnly>); }
};

/// Drives to the objective that `ObjectiveToTakeNearBy` finds at the same distance, and stays there until it is taken.
struct TakeObjective final : BotAction {
    float NearByThreshold = 30;

    void Act(BotContext& bot) const override {
        constexpr float inside = 5;  // the smallest objective reaches 6 m
        const auto objective = bot.ObjectiveToTake(NearByThreshold);
        if (!objective) return;
        if (bot.DistanceTo(*objective) < inside) return Stop(bot);
        FollowPath(bot, objective->Position());
    }

    static void Fields(auto&& f) { f(Member<&TakeObjective::NearByThreshold>); }
};

/// Drives to the nearest power-up that it can reach.
struct PickUpPowerUp final : BotAction {
    /// Metres that are added for one that lies further towards the enemy.
    float TowardsEnemyBaseDistanceMalus = 25;
    bool IgnoreInRangeOfHostileControlTower = true;

    void Act(BotContext& bot) const override {
        auto spots = OptionsAmong<ServerPowerUpSpot>(bot.PowerUps, [&](const ServerPowerUpSpot& spot) {
            return !IgnoreInRangeOfHostileControlTower || !bot.IsUnderEnemyTower(spot.Position());
        });
        std::ranges::stable_sort(spots, {}, [&](const ServerPowerUpSpot* spot) {
            if (bot.IsBoundFor(*spot)) return 0.f;
            const ServerMapObject* enemyBase = bot.EnemyHomeBase.get();
            const bool isAhead =
                enemyBase && Distance(spot->Position(), enemyBase->Position()) < bot.DistanceTo(*enemyBase);
            return bot.DistanceTo(*spot) + (isAhead ? TowardsEnemyBaseDistanceMalus : 0);
        });
        for (const ServerPowerUpSpot* spot : spots) {
            if (!FollowPath(bot, spot->Position(), spot->Position())) continue;
            constexpr float patienceSec = 2;  // for what comes in between, such as a step aside
            bot.Errand = {spot, bot.MapService.TickIn(patienceSec)};
            return;
        }
    }

    static void Fields(auto&& f) {
        f(Member<&PickUpPowerUp::TowardsEnemyBaseDistanceMalus>);
        f(Member<&PickUpPowerUp::IgnoreInRangeOfHostileControlTower>);
    }
};

void Attack(const BotContext& bot, ServerDestructibleObject* target) {
    const auto attack = bot.Agent->AutoAttack();
    if (!attack || (attack->Target() == target && attack->AutoAttackEnabled() == (target != nullptr))) return;
    bot.Agent->OrderAttack(target, target != nullptr);
}

/// Shoots at the best target in attack range, or holds its fire.
struct TacticalAttack final : BotChoice<ServerDestructibleObject*> {
    /// Shoots also at neutral creeps that have done nothing.
    bool IncludeCreeps = false;

    void Act(BotContext& bot) const override {
        // A tutorial keeps its pupil from harm, and shall look dangerous all the same.
        const bool isTutorial = Common::GameModeExtensions::IsTutorial(bot.MapService.GameMode());
        auto targets = OptionsAmong<ServerDestructibleObject>(bot.HostileUnitsInRange, [&](const ServerUnit& unit) {
            return bot.IsInAttackRange(unit) && !unit.UntargetableByAutoAttacks() && (isTutorial || !unit.Invincible());
        });
        for (const auto& creep : bot.NeutralCreeps) {
            if (IncludeCreeps && bot.IsInAttackRange(*creep) && std::ranges::count(targets, creep.get()) == 0)
                targets.push_back(creep.get());
        }
        Attack(bot, GetBest(bot, targets));
    }

    static void Fields(auto&& f) {
        f(Extends<TacticalAttack, BotChoice>);
        f(Member<&TacticalAttack::IncludeCreeps>);
    }
};

struct StopAutoAttack final : BotAction {
    void Act(BotContext& bot) const override { Attack(bot, nullptr); }

    static void Fields(auto&&) {}
};

static_assert(
    Engine::Registered<TacticalMovement, FollowPathToStrategicPosition, StopMovement, ApproachClosestEnemyTank,
                       ApproachDedicatedTarget, TakeObjective, PickUpPowerUp, TacticalAttack, StopAutoAttack>);

}  // namespace

void TacticalMovement::Act(BotContext& bot) const {
    if (!bot.DedicatedTarget || bot.TravelPositions.empty()) return;
    const Vector3 best = GetBest(bot, bot.TravelPositions);
    // An earlier order would carry the bot away from the best place.
    if (Distance(best, bot.Agent->Position()) <= atDestinationThreshold) return Stop(bot);
    FollowPath(bot, best);
}

}  // namespace Vornholt::Game::Server
