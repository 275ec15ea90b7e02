/*
 * Answers yes-or-no questions about what surrounds a bot, each through a small struct whose Holds
 * reads the BotContext and changes nothing in it. The tunable limits are plain fields with
 * defaults, and Fields lists them together with the base type. Enemy counts go through one shared
 * helper, while the conditions about targets and places measure the distance to a single object or
 * search a list in the context. Where the target or base that a condition needs is absent, Holds
 * returns false before anything is dereferenced. No condition calls another or keeps state between
 * calls, so their order does not matter.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_captureable_object.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "server/ai/utility/condition.h"

// Conditions about what is around the bot: enemies, friends, towers and its targets.
namespace Vornholt::Game::Server::ContextualScorer {

namespace {

// Walks only HostileUnitsInRange, so a distance beyond the reach of that list finds no further
// units. A unit at exactly the given distance is not counted. With tanksOnly set, the type test
// runs first and spares other units the distance check.
int32_t HostileUnitsWithin(const BotContext& bot, float distance, bool tanksOnly) {
    return static_cast<int32_t>(
        std::ranges::count_if(bot.HostileUnitsInRange, [&](const std::shared_ptr<ServerUnit>& unit) {
            return (!tanksOnly || unit->Is<ServerTank>()) && bot.DistanceTo(*unit) < distance;
        }));
}

}  // namespace

struct EnemiesInRange final : InvertibleCondition {
    bool Holds(const BotContext& bot) const override { return !bot.HostileUnitsInRange.empty(); }

    // Passes the visitor the type with its base, then one Member for each field of its own. A
    // field added to a condition needs its own Member line, or the visitor does not see it.
    static void Fields(auto&& f) { f(Extends<EnemiesInRange, InvertibleCondition>); }
};

struct HostileUnitsInAttackRange final : Condition {
    bool Holds(const BotContext& bot) const override {
        // The attack range is asked of the agent on each call, so a change in that range counts
        // from the next evaluation on.
        return HostileUnitsWithin(bot, bot.Agent->AttackRange(), false) > 0;
    }

    static void Fields(auto&& f) { f(Extends<HostileUnitsInAttackRange, Condition>); }
};

// Differs from HostileUnitsInAttackRange in that the number of units matters: with the defaults a
// single enemy within attack range is not enough.
struct EnemyUnitsInAttackRange final : InvertibleCondition {
    int32_t MinUnitCount = 2;
    int32_t MaxUnitCount = 100;
    bool CountTanksOnly = false;

    bool Holds(const BotContext& bot) const override {
        const int32_t count = HostileUnitsWithin(bot, bot.Agent->AttackRange(), CountTanksOnly);
        // Both limits are inclusive. With 2 and 100, one unit fails and two hold. A minimum of 0
        // also holds with no enemy there, and a minimum above the maximum can never hold.
        return MinUnitCount <= count && count <= MaxUnitCount;
    }

    static void Fields(auto&& f) {
        f(Extends<EnemyUnitsInAttackRange, InvertibleCondition>);
        f(Member<&EnemyUnitsInAttackRange::MinUnitCount>);
        f(Member<&EnemyUnitsInAttackRange::MaxUnitCount>);
        f(Member<&EnemyUnitsInAttackRange::CountTanksOnly>);
    }
};

// Uses the same inclusive count limits as EnemyUnitsInAttackRange, but with a fixed radius in
// place of the agent's attack range, so it does not depend on the agent's weapon.
struct EnemyUnitsNearBy final : Condition {
    float NearByThreshold = 10;
    int32_t MinUnitCount = 2;
    int32_t MaxUnitCount = 100;
    bool CountTanksOnly = false;

    bool Holds(const BotContext& bot) const override {
        const int32_t count = HostileUnitsWithin(bot, NearByThreshold, CountTanksOnly);
        return MinUnitCount <= count && count <= MaxUnitCount;
    }

    static void Fields(auto&& f) {
        f(Extends<EnemyUnitsNearBy, Condition>);
        f(Member<&EnemyUnitsNearBy::NearByThreshold>);
        f(Member<&EnemyUnitsNearBy::MinUnitCount>);
        f(Member<&EnemyUnitsNearBy::MaxUnitCount>);
        f(Member<&EnemyUnitsNearBy::CountTanksOnly>);
    }
};

/// The arc reaches so many degrees to either side.
struct EnemyUnitsInForwardArc final : Condition {
    float ArcDegrees = 60;
    int32_t Distance = 15;
    bool CountTanksOnly = false;

    bool Holds(const BotContext& bot) const override {
        // The cosine of the half angle lets the loop compare dot products instead of computing an
        // angle for each unit. 60 degrees gives 0.5: an enemy 45 degrees off the nose has about
        // 0.71 and is inside, one at 90 degrees has 0 and is outside. A wider angle gives a
        // smaller edge, so the test below asks for a larger value than the edge.
        const float edge = std::cos(ArcDegrees * std::numbers::pi_v<float> / 180);
        return std::ranges::any_of(bot.HostileUnitsInRange, [&](const std::shared_ptr<ServerUnit>& unit) {
            // The three tests must hold for the same unit. A tank behind the bot and a creep in
            // front of it do not add up to a match when only tanks count.
            return (!CountTanksOnly || unit->Is<ServerTank>()) &&
                   bot.DistanceTo(*unit) < static_cast<float>(Distance) &&
                   Dot(bot.Agent->Forward(), (unit->Position() - bot.Agent->Position()).Normalized()) > edge;
        });
    }

    static void Fields(auto&& f) {
        f(Extends<EnemyUnitsInForwardArc, Condition>);
        f(Member<&EnemyUnitsInForwardArc::ArcDegrees>);
        f(Member<&EnemyUnitsInForwardArc::Distance>);
        f(Member<&EnemyUnitsInForwardArc::CountTanksOnly>);
    }
};

ENUM(SummationType, int32_t, Number, HullPoints, NormHullPoints);

/// The strength of the friends around, the bot included, divided by that of the enemies. Without enemies it is above
/// all.
struct FriendsOverEnemiesThreshold final : Condition {
    ComparisonType ThresholdComparison = ComparisonType::Above;
    SummationType ThresholdSummation = SummationType::Number;
    float ThresholdValue = 0.5f;
    float ValueControlTower = 2;
    float ValueTank = 1;
    float ValueSentry = 1;
    float ValueMarchingCreep = 1;

    bool Holds(const BotContext& bot) const override {
        // Sums weight times amount over one list. Both sides go through this same lambda, so
        // weights and summation mode are the same for friends and enemies, and an empty list gives
        // 0.
        const auto strengthOf = [&](const BotContext::List<ServerUnit>& units) {
            float sum = 0;
            for (const auto& unit : units) {
                // The first matching type decides the weight, so the order matters if a unit could
                // match more than one. Units of no listed type weigh 1, and no field changes that.
                const float weight = unit->Is<ServerTank>()            ? ValueTank
                                     : unit->Is<ServerSentry>()        ? ValueSentry
                                     : unit->Is<ServerControlTower>()  ? ValueControlTower
                                     : unit->Is<ServerMarchingCreep>() ? ValueMarchingCreep
                                                                       : 1;
                // Number adds the bare weight, so a badly damaged unit counts as much as a fresh
                // one. The other two modes scale the weight by hull: a tank of weight 1 at half
                // hull adds 0.5 under NormHullPoints.
                sum += weight * (ThresholdSummation == SummationType::Number       ? 1
                                 : ThresholdSummation == SummationType::HullPoints ? unit->HullPoints()
                                                                                   : unit->NormHullPoints());
            }
            return sum;
        };
        const float enemies = strengthOf(bot.HostileUnitsInRange);
        // Keeps the division below from running with a zero divisor. The result then depends on
        // the comparison alone: true for Above whatever ThresholdValue is, false otherwise.
        // Enemies whose weights or hull sum to zero also end up here, not just an empty list.
        if (enemies == 0) return ThresholdComparison == ComparisonType::Above;
        // With the defaults, the bot and one marching creep make 2, and an enemy tower, tank and
        // creep make 2 + 1 + 1 = 4, so 0.5 is compared with the threshold.
        return IsAtOrBeyond(strengthOf(bot.FriendlyUnitsInRange) / enemies, ThresholdComparison, ThresholdValue);
    }

    static void Fields(auto&& f) {
        f(Extends<FriendsOverEnemiesThreshold, Condition>);
        f(Member<&FriendsOverEnemiesThreshold::ThresholdComparison>);
        f(Member<&FriendsOverEnemiesThreshold::ThresholdSummation>);
        f(Member<&FriendsOverEnemiesThreshold::ThresholdValue>);
        f(Member<&FriendsOverEnemiesThreshold::ValueControlTower>);
        f(Member<&FriendsOverEnemiesThreshold::ValueTank>);
        f(Member<&FriendsOverEnemiesThreshold::ValueSentry>);
        f(Member<&FriendsOverEnemiesThreshold::ValueMarchingCreep>);
    }
};

// Targets

struct DedicatedTargetNearBy final : Condition {
    float NearByThreshold = 25;

    bool Holds(const BotContext& bot) const override {
        return bot.DedicatedTarget && bot.DistanceTo(*bot.DedicatedTarget) < NearByThreshold;
    }

    static void Fields(auto&& f) {
        f(Extends<DedicatedTargetNearBy, Condition>);
        f(Member<&DedicatedTargetNearBy::NearByThreshold>);
    }
};

struct DedicatedTankTargetHPThreshold final : Comparing {
    float NormHullPointsThreshold = 0.5f;

    bool Holds(const BotContext& bot) const override {
        // A missing target, or one that is not a tank, gives false for either direction of the
        // comparison. A low-hull rule therefore does not fire on a damaged tower.
        const ServerDestructibleObject* target = bot.DedicatedTarget.get();
        return target && target->Is<ServerTank>() &&
               IsBeyond(target->NormHullPoints(), Comparison, NormHullPointsThreshold);
    }

    static void Fields(auto&& f) {
        f(Extends<DedicatedTankTargetHPThreshold, Comparing>);
        f(Member<&DedicatedTankTargetHPThreshold::NormHullPointsThreshold>);
    }
};

struct DistanceToStrategicTargetThreshold final : Comparing {
    float ThresholdValue = 10;

    // Without a selected target there is no distance to compare, so the result is false even when
    // the comparison asks for a short distance.
    bool Holds(const BotContext& bot) const override {
        return bot.SelectedStrategicTarget &&
               IsBeyond(bot.DistanceTo(*bot.SelectedStrategicTarget), Comparison, ThresholdValue);
    }

    static void Fields(auto&& f) {
        f(Extends<DistanceToStrategicTargetThreshold, Comparing>);
        f(Member<&DistanceToStrategicTargetThreshold::ThresholdValue>);
    }
};

struct StrategicTargetIsHomeBase final : Condition {
    bool Holds(const BotContext& bot) const override {
        // Compares positions rather than pointers, so a different object standing less than 1 from
        // the home base counts as the base too.
        return bot.SelectedStrategicTarget && bot.HomeBase &&
               Distance(bot.SelectedStrategicTarget->Position(), bot.HomeBase->Position()) < 1;
    }

    static void Fields(auto&& f) { f(Extends<StrategicTargetIsHomeBase, Condition>); }
};

// Places

struct IsNearHomeBase final : Condition {
    bool Not = false;
    // Inside this struct the name hides the free function Distance, so a call to that function
    // here would not compile. Holds uses bot.DistanceTo instead.
    float Distance = 0;

    bool Holds(const BotContext& bot) const override {
        // Not flips only the distance test, not the check for a base: without a home base the
        // result is false either way. With Distance left at 0 no distance is smaller, so the
        // condition is false, or true if Not is set.
        return bot.HomeBase && (bot.DistanceTo(*bot.HomeBase) < Distance) != Not;
    }

    static void Fields(auto&& f) {
        f(Extends<IsNearHomeBase, Condition>);
        f(Member<&IsNearHomeBase::Not>);
        f(Member<&IsNearHomeBase::Distance>);
    }
};

struct FriendlyBaseTargetNearBy final : InvertibleCondition {
    float NearByThreshold = 10;

    bool Holds(const BotContext& bot) const override {
        return bot.HomeBaseTarget && bot.DistanceTo(*bot.HomeBaseTarget) < NearByThreshold;
    }

    static void Fields(auto&& f) {
        f(Extends<FriendlyBaseTargetNearBy, InvertibleCondition>);
        f(Member<&FriendlyBaseTargetNearBy::NearByThreshold>);
    }
};

struct FriendlyControlTowerNearBy final : Condition {
    float NearByThreshold = 10;

    bool Holds(const BotContext& bot) const override {
        // One tower strictly closer than the threshold is enough. An empty tower list gives false.
        return std::ranges::any_of(bot.ControlTowers,
                                   [&](const auto& tower) { return bot.DistanceTo(*tower) < NearByThreshold; });
    }

    static void Fields(auto&& f) {
        f(Extends<FriendlyControlTowerNearBy, Condition>);
        f(Member<&FriendlyControlTowerNearBy::NearByThreshold>);
    }
};

struct IsInHostileControlTowerRange final : InvertibleCondition {
    bool Holds(const BotContext& bot) const override { return bot.IsUnderEnemyTower(bot.Agent->Position()); }

    static void Fields(auto&& f) { f(Extends<IsInHostileControlTowerRange, InvertibleCondition>); }
};

/// A tower in range prefers the bot, since the bot has hurt a tank there.
struct IsTargetedByControlTower final : InvertibleCondition {
    bool Holds(const BotContext& bot) const override {
        return std::ranges::any_of(bot.EnemyControlTowers, [&](const auto& tower) {
            // Here the edge of the range is included, unlike the strict distance tests of the
            // other conditions. Range and preference must both come from the same tower.
            return bot.DistanceTo(*tower) <= tower->AttackRange() &&
                   std::ranges::count(tower->PreferredTargets(), bot.Agent) > 0;
        });
    }

    static void Fields(auto&& f) { f(Extends<IsTargetedByControlTower, InvertibleCondition>); }
};

/// An objective that its team does not hold, without a rock in between.
struct ObjectiveToTakeNearBy final : Condition {
    float NearByThreshold = 30;

    // ObjectiveToTake does the search within the given distance, and only whether it found
    // something is used here.
    bool Holds(const BotContext& bot) const override { return bot.ObjectiveToTake(NearByThreshold) != nullptr; }

    static void Fields(auto&& f) {
        f(Extends<ObjectiveToTakeNearBy, Condition>);
        f(Member<&ObjectiveToTakeNearBy::NearByThreshold>);
    }
};

/// However far away it lies.
struct PowerUpInRange final : Condition {
    bool ExcludeTowardsEnemnyBase = false;
    bool IgnoreInRangeOfHostileControlTower = true;

    bool Holds(const BotContext& bot) const override {
        // The home base is needed to tell which spots lie ahead, so without one the result is
        // false even if ExcludeTowardsEnemnyBase is off.
        return bot.HomeBase && std::ranges::any_of(bot.PowerUps, [&](const auto& spot) {
                   if (IgnoreInRangeOfHostileControlTower && bot.IsUnderEnemyTower(spot->Position())) return false;
                   // A spot is ahead when it lies farther from the home base than the bot does.
                   // With the bot at 40 from the base, a spot at 50 is ahead and one at 30 is not,
                   // even if the one at 30 is the farther from the bot.
                   const bool isAhead =
                       Distance(spot->Position(), bot.HomeBase->Position()) > bot.DistanceTo(*bot.HomeBase);
                   // A spot ahead is still accepted when the bot is bound for it, so passing this
                   // test once and setting out does not by itself rule the spot out.
                   return spot->HasPowerUp() && !(ExcludeTowardsEnemnyBase && isAhead && !bot.IsBoundFor(*spot));
               });
    }

    static void Fields(auto&& f) {
        f(Extends<PowerUpInRange, Condition>);
        f(Member<&PowerUpInRange::ExcludeTowardsEnemnyBase>);
        f(Member<&PowerUpInRange::IgnoreInRangeOfHostileControlTower>);
    }
};

// The list is kept by hand: a new condition is checked at compile time only once it is named here.
static_assert(
    Engine::Registered<EnemiesInRange, HostileUnitsInAttackRange, EnemyUnitsInAttackRange, EnemyUnitsNearBy,
                       EnemyUnitsInForwardArc, FriendsOverEnemiesThreshold, DedicatedTargetNearBy,
                       DedicatedTankTargetHPThreshold, DistanceToStrategicTargetThreshold, StrategicTargetIsHomeBase,
                       IsNearHomeBase, FriendlyBaseTargetNearBy, FriendlyControlTowerNearBy,
                       IsInHostileControlTowerRange, IsTargetedByControlTower, ObjectiveToTakeNearBy, PowerUpInRange>);

}  // namespace Vornholt::Game::Server::ContextualScorer
