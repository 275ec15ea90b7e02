/*
 * Rates one map object at a time as a goal for the bot. Candidates can be of different kinds, so
 * scorers meant for one kind test for it first and give 0 to the rest, while distance scorers take
 * any object. Some ask whether the candidate is an enemy, others merely whether its team differs
 * from the bot's, and the two are not interchangeable. Scores come from the present state of the
 * world, without predicted positions, and nothing is kept between calls.
 */
#include <algorithm>

#include "engine/math/curve.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_control_point.h"
#include "server/ai/utility/bot_graph.h"

// Scorers by which a bot chooses where on the map to go. Curves are read at a distance in metres.
namespace Vornholt::Game::Server::OptionScorer {

using StrategicScorer = ObjectScorer<ServerMapObject>;

// Rates by the bot's own distance to the candidate; the curve decides whether near or far goals
// are preferred.
struct DistanceToAgentScorerMapObject final : StrategicScorer {
    Curve ScoreCurve;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        return ScoreCurve.Evaluate(bot.DistanceTo(candidate));
    }

    static void Fields(auto&& f) {
        f(Extends<DistanceToAgentScorerMapObject, StrategicScorer>);
        f(Member<&DistanceToAgentScorerMapObject::ScoreCurve>);
    }
};

// Measures from the enemy base to the candidate, so where the bot stands makes no difference.
// Without a known enemy base the score is 0.
struct DistanceToHostileBase final : StrategicScorer {
    Curve DistanceScore;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        return bot.EnemyHomeBase ? DistanceScore.Evaluate(Distance(bot.EnemyHomeBase->Position(), candidate.Position()))
                                 : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<DistanceToHostileBase, StrategicScorer>);
        f(Member<&DistanceToHostileBase::DistanceScore>);
    }
};

struct AttackableControlTower final : StrategicScorer {
    // With the default of 0 the scorer has no effect until a value is set.
    float ControlTowerScore = 0;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        return candidate.Is<ServerControlTower>() && bot.IsEnemy(candidate) ? ControlTowerScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<AttackableControlTower, StrategicScorer>);
        f(Member<&AttackableControlTower::ControlTowerScore>);
    }
};

struct AttackableEnemyBase final : StrategicScorer {
    float ServerBaseTargetScore = 0;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        // Null for other kinds of object, so it is tested before the team and the vulnerability
        // are asked for.
        const auto* target = candidate.As<ServerBaseTarget>();
        // An enemy base target that cannot be damaged at present earns nothing, which keeps the
        // bot from being drawn to it too early.
        return target && bot.IsEnemy(*target) && target->IsVulnerable() ? ServerBaseTargetScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<AttackableEnemyBase, StrategicScorer>);
        f(Member<&AttackableEnemyBase::ServerBaseTargetScore>);
    }
};

struct IsIsolatedEnemyScorer final : StrategicScorer {
    float IsIsolatedEnemyScore = 1;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        // Compares addresses, so the candidate must be the very same object as one in the list.
        const auto isCandidate = [&](const auto& tank) { return tank.get() == &candidate; };
        // Testing the kind first spares the search for isolated enemies when the candidate is no
        // tank.
        return candidate.Is<ServerTank>() && std::ranges::any_of(bot.IsolatedEnemies(), isCandidate)
                   ? IsIsolatedEnemyScore
                   : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsIsolatedEnemyScorer, StrategicScorer>);
        f(Member<&IsIsolatedEnemyScorer::IsIsolatedEnemyScore>);
    }
};

/// The pull of the own base on a bot that needs repair or energy. The three scores add up.
struct HomeBaseScorer final : StrategicScorer {
    float LowHPNormThreshold = 0.5f;
    float LowHPScore = 1;
    // Meant to lie below LowHPNormThreshold: a hull under both thresholds earns both scores, so
    // CriticalHPScore comes on top of LowHPScore.
    float CriticalHPNormThreshold = 0.2f;
    float CriticalHPScore = 3;
    float LowEnergyThreshold = 0.25f;
    float LowEnergyScore = 1;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        const ServerUnit& unit = *bot.Agent;
        // Other kinds of object and bases of other teams get nothing, whatever state the bot is
        // in.
        if (!candidate.Is<ServerBase>() || candidate.Team() != unit.Team()) return 0;
        // The hull limits are inclusive and the energy limit is not. Hull at 0.2 with energy at
        // 0.25 gives 3 + 1 + 0 = 4; hull at 0.4 with energy at 0.1 gives 0 + 1 + 1 = 2.
        return (unit.NormHullPoints() <= CriticalHPNormThreshold ? CriticalHPScore : 0) +
               (unit.NormHullPoints() <= LowHPNormThreshold ? LowHPScore : 0) +
               (unit.NormEnergyPoints() < LowEnergyThreshold ? LowEnergyScore : 0);
    }

    static void Fields(auto&& f) {
        f(Extends<HomeBaseScorer, StrategicScorer>);
        f(Member<&HomeBaseScorer::LowHPNormThreshold>);
        f(Member<&HomeBaseScorer::LowHPScore>);
        f(Member<&HomeBaseScorer::CriticalHPNormThreshold>);
        f(Member<&HomeBaseScorer::CriticalHPScore>);
        f(Member<&HomeBaseScorer::LowEnergyThreshold>);
        f(Member<&HomeBaseScorer::LowEnergyScore>);
    }
};

/// A camp with a creep that the bot can defeat, while it is short of credits.
struct CreepCamp final : StrategicScorer {
    // Inclusive: a bot with exactly 1500 credits still looks for camps.
    float LowCreditsThreshold = 1500;
    float LowCreditsScore = 1;
    float CreepAreaRadius = 10;
    float MaximumCreepStrength = 1;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        // Kind and credits are settled first, so creeps are searched only for a camp that could
        // score.
        if (!candidate.Is<ServerCreepCamp>() || bot.Credits() > LowCreditsThreshold) return 0;
        // Strength is judged creep by creep and not for the camp as a whole: one weak creep within
        // the radius is enough, even with stronger ones beside it.
        const auto isPrey = [&](const auto& creep) {
            return creep->EstimatedStrengthForAI() <= MaximumCreepStrength &&
                   Distance(creep->Position(), candidate.Position()) < CreepAreaRadius;
        };
        return std::ranges::any_of(bot.NeutralCreeps, isPrey) ? LowCreditsScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<CreepCamp, StrategicScorer>);
        f(Member<&CreepCamp::LowCreditsThreshold>);
        f(Member<&CreepCamp::LowCreditsScore>);
        f(Member<&CreepCamp::CreepAreaRadius>);
        f(Member<&CreepCamp::MaximumCreepStrength>);
    }
};

// The team

struct HumanPlayerInArea final : StrategicScorer {
    float HumanPlayerInAreaScore = 3;
    float InAreaDistance = 30;
    Common::TankRole TankRole = Common::TankRole::Any;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        const auto isThere = [&](const auto& tank) {
            return Distance(tank->Position(), candidate.Position()) < InAreaDistance;
        };
        return std::ranges::any_of(bot.LivingHumanTeamMates(TankRole), isThere) ? HumanPlayerInAreaScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<HumanPlayerInArea, StrategicScorer>);
        f(Member<&HumanPlayerInArea::HumanPlayerInAreaScore>);
        f(Member<&HumanPlayerInArea::InAreaDistance>);
        f(Member<&HumanPlayerInArea::TankRole>);
    }
};

/// No other tank of the team is bound for that place. Creeps do not count: they are bound for every tower.
struct UniqueStrategicPositionScorer final : StrategicScorer {
    // Places are compared by distance and not by identity, so two different objects less than 20 m
    // apart count as the same goal.
    float SamePositionTolerance = 20;
    float IsUniqueScore = 0.5f;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        const auto goesThere = [&](const BotContext* other) {
            // May be null for a bot that has not chosen a goal yet; such a bot claims no place.
            const ServerMapObject* goal = other->SelectedStrategicTarget.get();
            return goal && other->Agent->Is<ServerTank>() &&
                   Distance(goal->Position(), candidate.Position()) < SamePositionTolerance;
        };
        // The score is for the absence of a rival, so it is also given when no team mate has a
        // goal.
        return std::ranges::any_of(bot.TeamBotContexts(), goesThere) ? 0 : IsUniqueScore;
    }

    static void Fields(auto&& f) {
        f(Extends<UniqueStrategicPositionScorer, StrategicScorer>);
        f(Member<&UniqueStrategicPositionScorer::SamePositionTolerance>);
        f(Member<&UniqueStrategicPositionScorer::IsUniqueScore>);
    }
};

// Domination

struct NearbyCapturableControlPoint final : StrategicScorer {
    float CaptureScore = 1;
    float NearbyDistance = 30;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        // A different team is enough, so the point need not belong to an enemy.
        const bool isToTake = candidate.Is<ServerControlPoint>() && candidate.Team() != bot.Agent->Team();
        // Strictly nearer than the limit, measured from the bot; beyond it the score drops to 0 at
        // once.
        return isToTake && bot.DistanceTo(candidate) < NearbyDistance ? CaptureScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<NearbyCapturableControlPoint, StrategicScorer>);
        f(Member<&NearbyCapturableControlPoint::CaptureScore>);
        f(Member<&NearbyCapturableControlPoint::NearbyDistance>);
    }
};

// Concerns a point that the bot's team still holds while an enemy team is capturing it. Once the
// point is lost, this scorer gives 0 for it.
struct DefendableControlPointScorer final : StrategicScorer {
    float MaxDistance = 100;
    float IsDefendableControlPointScore = 3;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        const auto* point = candidate.As<ServerControlPoint>();
        const bool isAttacked = point && point->Team() == bot.Agent->Team() && bot.IsEnemy(point->CapturingTeam());
        // Inclusive, unlike the limit in NearbyCapturableControlPoint.
        return isAttacked && bot.DistanceTo(candidate) <= MaxDistance ? IsDefendableControlPointScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<DefendableControlPointScorer, StrategicScorer>);
        f(Member<&DefendableControlPointScorer::MaxDistance>);
        f(Member<&DefendableControlPointScorer::IsDefendableControlPointScore>);
    }
};

/// What the team does not hold, or holds with the enemy near it.
struct CaptureableObjectValueScorer final : StrategicScorer {
    float IsNotOwnedScore = 1;
    float IsDefendableScore = 0.75f;
    float IsDefendableEnemyRangeThreshold = 100;

    float Rate(const BotContext& bot, const ServerMapObject& candidate) const override {
        // Settled before any look at threats: what the team does not hold gets the full score,
        // with or without enemies around.
        if (candidate.Team() != bot.Agent->Team()) return IsNotOwnedScore;
        // Null for an own object that cannot be captured; enemies near it can then still mark it
        // as threatened.
        const auto* objective = candidate.As<ServerCaptureableObject>();
        const auto isNear = [&](const auto& tank) {
            return Distance(tank->Position(), candidate.Position()) <= IsDefendableEnemyRangeThreshold;
        };
        // Either sign is enough: an enemy team capturing the object, or a visible enemy player
        // within the threshold. An own object with neither gets 0, so with the defaults the order
        // is 1 for not held, 0.75 for threatened and 0 for quiet.
        const bool isThreatened = (objective && bot.IsEnemy(objective->CapturingTeam())) ||
                                  std::ranges::any_of(bot.VisisbleEnemyPlayers(), isNear);
        return isThreatened ? IsDefendableScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<CaptureableObjectValueScorer, StrategicScorer>);
        f(Member<&CaptureableObjectValueScorer::IsNotOwnedScore>);
        f(Member<&CaptureableObjectValueScorer::IsDefendableScore>);
        f(Member<&CaptureableObjectValueScorer::IsDefendableEnemyRangeThreshold>);
    }
};

// As with the other scorers, a new one has to be added to this list, the one place in the file
// that names them all.
static_assert(Engine::Registered<DistanceToAgentScorerMapObject, DistanceToHostileBase, AttackableControlTower,
                                 AttackableEnemyBase, IsIsolatedEnemyScorer, HomeBaseScorer, CreepCamp,
                                 HumanPlayerInArea, UniqueStrategicPositionScorer, NearbyCapturableControlPoint,
                                 DefendableControlPointScorer, CaptureableObjectValueScorer>);

}  // namespace Vornholt::Game::Server::OptionScorer
