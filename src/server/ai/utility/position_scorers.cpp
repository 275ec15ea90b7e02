/*
 * Rates one candidate position at a time: each scorer takes the bot's context and a point and
 * returns a number, keeping nothing between calls. Tests on moving units go through a predicted
 * position, while towers, bases, control points and power-up spots are measured where they stand.
 * Some scorers give a flat score for a yes or no, others read a curve, a share or a count. A
 * missing target or base gives 0, so that scorer then favours no position. Fields shows each
 * scorer's settings to a visitor, and the list at the end names the scorers to the engine.
 */
#include <algorithm>

#include "engine/math/curve.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "server/ai/utility/bot_graph.h"

// Scorers by which a bot chooses where to stand in a fight. Curves are read at a distance in metres.
namespace Vornholt::Game::Server::OptionScorer {

namespace {

// The object is moved ahead in time while the position stays fixed. A null object gives false, so
// callers may pass a target that is not set without testing it first. The comparison is strict: an
// object predicted at exactly the distance counts as outside.
bool WillBeWithin(const ServerMapObject* object, float seconds, float distance, const Vector3& position) {
    return object && Distance(PredictedPosition(*object, seconds), position) < distance;
}

/// From the position to the control point nearest to the bot that its team does not hold; none when it holds all.
std::optional<float> DistanceToNextControlPoint(const BotContext& bot, const Vector3& position) {
    // Nearness is measured from the bot and not from the position, so all positions rated for a
    // bot in the same situation refer to the same point. With open points 30 m and 50 m from the
    // bot, a position right beside the second is still measured to the first.
    const ServerControlPoint* nearest = nullptr;
    for (const auto& point : bot.MapService.All<ServerControlPoint>()) {
        // The test is for a different team, not for an enemy one. The strict comparison keeps the
        // point found first when two are equally far.
        if (point->Team() != bot.Agent->Team() && (!nearest || bot.DistanceTo(*point) < bot.DistanceTo(*nearest)))
            nearest = point.get();
    }
    if (!nearest) return std::nullopt;
    return Distance(nearest->Position(), position);
}

}  // namespace

// Enemies

struct AttackTargetAvailable final : PositionScorer {
    // Given once, however many enemies are in reach.
    float TargetAvailableScore = 1;
    // A fixed distance from the position; the bot's own attack range plays no part here.
    float AttackRangeDistance = 20;
    float PositionPredictionSec = 1;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        const auto isInReach = [&](const auto& unit) {
            return WillBeWithin(unit.get(), PositionPredictionSec, AttackRangeDistance, position);
        };
        // The search ends at the first enemy in reach, and an empty list gives 0.
        return std::ranges::any_of(bot.HostileUnitsInRange, isInReach) ? TargetAvailableScore : 0;
    }

    // Names the base and then the settings to the visitor. A new setting has to be listed here as
    // well, or the visitor does not see it.
    static void Fields(auto&& f) {
        f(Extends<AttackTargetAvailable, PositionScorer>);
        f(Member<&AttackTargetAvailable::TargetAvailableScore>);
        f(Member<&AttackTargetAvailable::AttackRangeDistance>);
        f(Member<&AttackTargetAvailable::PositionPredictionSec>);
    }
};

/// The share of the enemies' hull points that cannot reach the position.
struct AvoidEnemyUnitsTacticalPosition final : PositionScorer {
    // Widens each enemy's own range as a margin: a range of 20 is treated as 22.
    float AttackRangeMultiplier = 1.1f;
    float AvoidEnemyUnitsScore = 1;
    float MovementPredictionTimeSec = 3;

    // Weighs enemies by their hull points, so a sturdy one out of reach counts for more than a
    // weak one. With enemies of 300 and 100 hull points of which only the second can reach the
    // position, the result is 300 / 400 = 0.75 times the score.
    float Rate(const BotContext& bot, const Vector3& position) const override {
        float all = 0, outOfReach = 0;
        for (const auto& unit : bot.HostileUnitsInRange) {
            all += unit->HullPoints();
            if (!WillBeWithin(unit.get(), MovementPredictionTimeSec, unit->AttackRange() * AttackRangeMultiplier,
                              position))
                outOfReach += unit->HullPoints();
        }
        // The test keeps the division from running on a zero total. Without enemies the result is
        // 0 for each position, the same as when all of them can reach it.
        return all > 0 ? outOfReach / all * AvoidEnemyUnitsScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<AvoidEnemyUnitsTacticalPosition, PositionScorer>);
        f(Member<&AvoidEnemyUnitsTacticalPosition::AttackRangeMultiplier>);
        f(Member<&AvoidEnemyUnitsTacticalPosition::AvoidEnemyUnitsScore>);
        f(Member<&AvoidEnemyUnitsTacticalPosition::MovementPredictionTimeSec>);
    }
};

/// The mean over all of them.
struct DistanceToHostileUnits final : PositionScorer {
    // Read once per enemy at its distance to the position, so its shape decides whether closeness
    // is rewarded or punished.
    Curve DistanceScore;

    // Averages the curve values and does not read the curve at the average distance, which differs
    // as soon as the curve is not a straight line. Enemies are taken where they stand now, without
    // prediction.
    float Rate(const BotContext& bot, const Vector3& position) const override {
        float sum = 0;
        for (const auto& unit : bot.HostileUnitsInRange)
            sum += DistanceScore.Evaluate(Distance(unit->Position(), position));
        // Dividing by the number of enemies keeps the score from growing with the size of the
        // group. The empty case is caught first, as it would divide by zero.
        return bot.HostileUnitsInRange.empty() ? 0 : sum / static_cast<float>(bot.HostileUnitsInRange.size());
    }

    static void Fields(auto&& f) {
        f(Extends<DistanceToHostileUnits, PositionScorer>);
        f(Member<&DistanceToHostileUnits::DistanceScore>);
    }
};

// Rewards positions near where the bot's chosen target is expected to be. Without a target
// WillBeWithin gives false, and so the score is 0.
struct DedicatedTargetNearByTacticalPosition final : PositionScorer {
    float DedicatedTargetNearByScore = 1;
    float NearByDistance = 20;
    // The other scorers for the dedicated target that predict its position look one second ahead
    // by default; this one looks three.
    float PositionPredictionSec = 3;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        return WillBeWithin(bot.DedicatedTarget.get(), PositionPredictionSec, NearByDistance, position)
                   ? DedicatedTargetNearByScore
                   : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<DedicatedTargetNearByTacticalPosition, PositionScorer>);
        f(Member<&DedicatedTargetNearByTacticalPosition::DedicatedTargetNearByScore>);
        f(Member<&DedicatedTargetNearByTacticalPosition::NearByDistance>);
        f(Member<&DedicatedTargetNearByTacticalPosition::PositionPredictionSec>);
    }
};

// Measures with the bot's own attack range, without a margin, from the candidate position to the
// predicted target. It answers whether the bot could shoot from there, not whether it can from
// where it is now.
struct DesignatedTargetInAttackRange final : PositionScorer {
    float DedicatedTargetInAttackRangeScore = 1;
    float PositionPredictionSec = 1;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        return WillBeWithin(bot.DedicatedTarget.get(), PositionPredictionSec, bot.Agent->AttackRange(), position)
                   ? DedicatedTargetInAttackRangeScore
                   : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<DesignatedTargetInAttackRange, PositionScorer>);
        f(Member<&DesignatedTargetInAttackRange::DedicatedTargetInAttackRangeScore>);
        f(Member<&DesignatedTargetInAttackRange::PositionPredictionSec>);
    }
};

// Applies the same test with the same defaults as DesignatedTargetInAttackRange, under another
// type name and another name for the score. A change to the rule in one does not carry over to the
// other.
struct DesignatedTargetInAttackRangeTacticalPosition final : PositionScorer {
    float DesignatedTargetInAttackRangeScore = 1;
    float PositionPredictionSec = 1;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        return WillBeWithin(bot.DedicatedTarget.get(), PositionPredictionSec, bot.Agent->AttackRange(), position)
                   ? DesignatedTargetInAttackRangeScore
                   : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<DesignatedTargetInAttackRangeTacticalPosition, PositionScorer>);
        f(Member<&DesignatedTargetInAttackRangeTacticalPosition::DesignatedTargetInAttackRangeScore>);
        f(Member<&DesignatedTargetInAttackRangeTacticalPosition::PositionPredictionSec>);
    }
};

struct DistanceToDesignatedTargetTacticalPosition final : PositionScorer {
    // Scales the curve: where the curve reads 0.8, the default gives 0.4.
    float DistanceScore = 0.5f;
    Curve DistanceNormScore;

    // Uses the target's present position, unlike the range tests above. The target is tested
    // before it is dereferenced, and without one the score is 0.
    float Rate(const BotContext& bot, const Vector3& position) const override {
        return bot.DedicatedTarget
                   ? DistanceScore * DistanceNormScore.Evaluate(Distance(bot.DedicatedTarget->Position(), position))
                   : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<DistanceToDesignatedTargetTacticalPosition, PositionScorer>);
        f(Member<&DistanceToDesignatedTargetTacticalPosition::DistanceScore>);
        f(Member<&DistanceToDesignatedTargetTacticalPosition::DistanceNormScore>);
    }
};

// Works the other way round from most tests here: one tower that reaches the position takes the
// whole score away, and with no enemy towers each position earns it.
struct OutOfRangeOfControlTowers final : PositionScorer {
    float OutOfRangeScore = 1;
    // Keeps a margin outside the real range: a tower that reaches 30 m is treated as reaching 33
    // m.
    float ControlTowerAttackRangeMultiplier = 1.1f;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        const auto reaches = [&](const auto& tower) {
            return Distance(tower->Position(), position) < tower->AttackRange() * ControlTowerAttackRangeMultiplier;
        };
        return std::ranges::any_of(bot.EnemyControlTowers, reaches) ? 0 : OutOfRangeScore;
    }

    static void Fields(auto&& f) {
        f(Extends<OutOfRangeOfControlTowers, PositionScorer>);
        f(Member<&OutOfRangeOfControlTowers::OutOfRangeScore>);
        f(Member<&OutOfRangeOfControlTowers::ControlTowerAttackRangeMultiplier>);
    }
};

// Whether the enemy base repels or attracts is up to the curve, which is read at the position's
// distance from it. Without a known base the score is 0.
struct AvoidEnemyBaseTacticalPosition final : PositionScorer {
    Curve DistanceScore;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        return bot.EnemyHomeBase ? DistanceScore.Evaluate(Distance(bot.EnemyHomeBase->Position(), position)) : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<AvoidEnemyBaseTacticalPosition, PositionScorer>);
        f(Member<&AvoidEnemyBaseTacticalPosition::DistanceScore>);
    }
};

// Friends

struct TeamNearBy final : PositionScorer {
    // Inclusive, unlike the limit in WillBeWithin: a unit at exactly 8 m counts.
    float NearByDistance = 8;
    // Added for each unit, so the score has no upper limit of its own: three units near the
    // position give 3.
    float ScorePerUnit = 1;
    float MovementPredictionTimeSec = 1;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        const auto isNear = [&](const auto& unit) {
            // Dereferences the unit without the null test that WillBeWithin makes, so the list
            // must hold no null entries.
            return Distance(PredictedPosition(*unit, MovementPredictionTimeSec), position) <= NearByDistance;
        };
        return ScorePerUnit * static_cast<float>(std::ranges::count_if(bot.FriendlyUnitsInRange, isNear));
    }

    static void Fields(auto&& f) {
        f(Extends<TeamNearBy, PositionScorer>);
        f(Member<&TeamNearBy::NearByDistance>);
        f(Member<&TeamNearBy::ScorePerUnit>);
        f(Member<&TeamNearBy::MovementPredictionTimeSec>);
    }
};

struct HumanPlayerInRange final : PositionScorer {
    float PlayerInRangeScore = 3;
    // Narrows which human team mates are asked for; the default is Any.
    Common::TankRole TankRole = Common::TankRole::Any;
    float InRangeDistance = 20;
    float PositionPredictionSec = 1;

    // One team mate in range is enough for the full score, and more do not raise it.
    float Rate(const BotContext& bot, const Vector3& position) const override {
        const auto isNear = [&](const auto& tank) {
            return WillBeWithin(tank.get(), PositionPredictionSec, InRangeDistance, position);
        };
        return std::ranges::any_of(bot.LivingHumanTeamMates(TankRole), isNear) ? PlayerInRangeScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<HumanPlayerInRange, PositionScorer>);
        f(Member<&HumanPlayerInRange::PlayerInRangeScore>);
        f(Member<&HumanPlayerInRange::TankRole>);
        f(Member<&HumanPlayerInRange::InRangeDistance>);
        f(Member<&HumanPlayerInRange::PositionPredictionSec>);
    }
};

// Gives a flat score close to an own tower. The distance is a fixed one around the tower and does
// not follow the tower's attack range.
struct FriendlyControlTowerNearByTacticalPosition final : PositionScorer {
    float NearByThreshold = 5;
    float ControlTowerNearByScore = 1;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        const auto isNear = [&](const auto& tower) { return Distance(tower->Position(), position) < NearByThreshold; };
        return std::ranges::any_of(bot.ControlTowers, isNear) ? ControlTowerNearByScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<FriendlyControlTowerNearByTacticalPosition, PositionScorer>);
        f(Member<&FriendlyControlTowerNearByTacticalPosition::NearByThreshold>);
        f(Member<&FriendlyControlTowerNearByTacticalPosition::ControlTowerNearByScore>);
    }
};

// Compares the position's distance to the home base with the bot's own. For a bot 100 m from its
// base, positions at 99 m and at 40 m both get 0.25, while one at exactly 100 m gets 0: the gain
// in distance does not matter, only that there is one.
struct TowardsHomeBaseTacticalPositionScorer final : PositionScorer {
    float TowardsHomeBaseScore = 0.25f;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        return bot.HomeBase && Distance(bot.HomeBase->Position(), position) < bot.DistanceTo(*bot.HomeBase)
                   ? TowardsHomeBaseScore
                   : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<TowardsHomeBaseTacticalPositionScorer, PositionScorer>);
        f(Member<&TowardsHomeBaseTacticalPositionScorer::TowardsHomeBaseScore>);
    }
};

// Places

struct DistanceToAgentScorerVector3 final : PositionScorer {
    Curve ScoreCurve;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        return ScoreCurve.Evaluate(Distance(bot.Agent->Position(), position));
    }

    static void Fields(auto&& f) {
        f(Extends<DistanceToAgentScorerVector3, PositionScorer>);
        f(Member<&DistanceToAgentScorerVector3::ScoreCurve>);
    }
};

struct DistanceToControlPoint final : PositionScorer {
    float InRangeScore = 100;
    float ControlPointRadius = 5;
    // Negative, because it is added for each metre beyond the radius.
    float ScorePerUnitDistance = -0.1f;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        const auto distance = DistanceToNextControlPoint(bot, position);
        // The team holds all points, so there is nothing to draw the bot.
        if (!distance) return 0;
        // Full score inside the radius, then a straight decline that stops at 0. With the
        // defaults, 25 m gives 100 + 20 * -0.1 = 98, and 0 is reached at 1005 m.
        return *distance <= ControlPointRadius
                   ? InRangeScore
                   : std::max(0.f, InRangeScore + (*distance - ControlPointRadius) * ScorePerUnitDistance);
    }

    static void Fields(auto&& f) {
        f(Extends<DistanceToControlPoint, PositionScorer>);
        f(Member<&DistanceToControlPoint::InRangeScore>);
        f(Member<&DistanceToControlPoint::ControlPointRadius>);
        f(Member<&DistanceToControlPoint::ScorePerUnitDistance>);
    }
};

// Refers to the same control point as DistanceToControlPoint but gives a flat score with no
// decline: at 20 m it is still full, beyond that it is 0.
struct InControlPointRangeScorer final : PositionScorer {
    float InRangeScore = 1;
    float ControlPointRadius = 20;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        const auto distance = DistanceToNextControlPoint(bot, position);
        // The optional is tested before it is read; none means that no point is left to take.
        return distance && *distance <= ControlPointRadius ? InRangeScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<InControlPointRangeScorer, PositionScorer>);
        f(Member<&InControlPointRangeScorer::InRangeScore>);
        f(Member<&InControlPointRangeScorer::ControlPointRadius>);
    }
};

// Leaves it to the map service to decide what is a hideout; the bot's state has no influence.
struct InHideoutTacticalPosition final : PositionScorer {
    float InHideoutScore = 1;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        return bot.MapService.TestPositionInHideout(position) ? InHideoutScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<InHideoutTacticalPosition, PositionScorer>);
        f(Member<&InHideoutTacticalPosition::InHideoutScore>);
    }
};

/// Counts the more, the more hull and energy the bot lacks.
struct PowerUpDistance final : PositionScorer {
    Curve DistanceScore;

    float Rate(const BotContext& bot, const Vector3& position) const override {
        // The two lacks are multiplied, so a bot with either value full has no need at all. With
        // energy at 0.2 and hull at 0.5 the need is 0.8 * 0.5 = 0.4.
        const float need = (1 - bot.Agent->NormEnergyPoints()) * (1 - bot.Agent->NormHullPoints());
        float sum = 0;
        // Spots add up, so a position near several of them can beat one close to a single spot.
        for (const auto& spot : bot.PowerUps)
            sum += need * DistanceScore.Evaluate(Distance(spot->Position(), position));
        return sum;
    }

    static void Fields(auto&& f) {
        f(Extends<PowerUpDistance, PositionScorer>);
        f(Member<&PowerUpDistance::DistanceScore>);
    }
};

// Outside their own definitions the scorers are named in this file only here, so a new one has to
// be added to the list.
static_assert(
    Engine::Registered<AttackTargetAvailable, AvoidEnemyUnitsTacticalPosition, DistanceToHostileUnits,
                       DedicatedTargetNearByTacticalPosition, DesignatedTargetInAttackRange,
                       DesignatedTargetInAttackRangeTacticalPosition, DistanceToDesignatedTargetTacticalPosition,
                       OutOfRangeOfControlTowers, AvoidEnemyBaseTacticalPosition, TeamNearBy, HumanPlayerInRange,
                       FriendlyControlTowerNearByTacticalPosition, TowardsHomeBaseTacticalPositionScorer,
                       DistanceToAgentScorerVector3, DistanceToControlPoint, InControlPointRangeScorer,
                       InHideoutTacticalPosition, PowerUpDistance>);

}  // namespace Vornholt::Game::Server::OptionScorer
