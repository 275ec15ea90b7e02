/*
 * Rates candidates for a bot, one property at a time: each scorer's Rate takes the bot's context
 * and one candidate and returns a number. Those built on TargetScorer rate destructible objects,
 * and those built on UnitScorer rate units. Many return a configured score on a match and 0
 * otherwise, while others return a value that grows or shrinks with hull, modifiers or history.
 * Rate is const and keeps nothing between calls, so candidates can be rated in any order. Fields
 * exposes the configured values in the same way for both families.
 */
#include <algorithm>

#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_base.h"
#include "server/ai/utility/bot_graph.h"

// Scorers by which a bot chooses whom to attack, and on which friend to use a skill.
namespace Vornholt::Game::Server::OptionScorer {

using TargetScorer = ObjectScorer<ServerDestructibleObject>;
using UnitScorer = ObjectScorer<ServerUnit>;

struct IsControlTower final : TargetScorer {
    bool Not = false;
    // With this default the scorer has no effect until a score is set, since both outcomes give 0.
    float IsControlTowerScore = 0;

    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        // The comparison with Not works as an exclusive or: with Not set, everything except
        // control towers gets the score. The same pattern recurs in the other scorers that have a
        // Not field.
        return candidate.Is<ServerControlTower>() != Not ? IsControlTowerScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsControlTower, TargetScorer>);
        f(Member<&IsControlTower::Not>);
        f(Member<&IsControlTower::IsControlTowerScore>);
    }
};

struct IsCreep final : TargetScorer {
    bool Not = false;
    float CreepScore = 0;

    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        // Tests the ServerCreep type, whereas IsMarchingCreep tests ServerMarchingCreep and has no
        // Not field to invert it.
        return candidate.Is<ServerCreep>() != Not ? CreepScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsCreep, TargetScorer>);
        f(Member<&IsCreep::Not>);
        f(Member<&IsCreep::CreepScore>);
    }
};

struct IsMarchingCreep final : TargetScorer {
    float MarchingCreepScore = 1;

    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        return candidate.Is<ServerMarchingCreep>() ? MarchingCreepScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsMarchingCreep, TargetScorer>);
        f(Member<&IsMarchingCreep::MarchingCreepScore>);
    }
};

struct IsDedicatedTarget final : TargetScorer {
    bool Not = false;
    float IsDedicatedTargetScore = 1;

    float Rate(const BotContext& bot, const ServerDestructibleObject& candidate) const override {
        // Compares addresses, so only the very same object matches. Without a dedicated target the
        // pointer is null and equals no candidate: each then gets 0, or the full score if Not is
        // set.
        return (&candidate == bot.DedicatedTarget.get()) != Not ? IsDedicatedTargetScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsDedicatedTarget, TargetScorer>);
        f(Member<&IsDedicatedTarget::Not>);
        f(Member<&IsDedicatedTarget::IsDedicatedTargetScore>);
    }
};

struct IsPreferredTarget final : TargetScorer {
    bool Not = false;
    float PreferredTargetScore = 1;

    float Rate(const BotContext& bot, const ServerDestructibleObject& candidate) const override {
        // The preference itself is decided by the context. This scorer only turns the answer into
        // a score.
        return bot.Prefers(candidate) != Not ? PreferredTargetScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsPreferredTarget, TargetScorer>);
        f(Member<&IsPreferredTarget::Not>);
        f(Member<&IsPreferredTarget::PreferredTargetScore>);
    }
};

/// The enemy's base target, while it can be harmed.
struct IsEnemyBase final : TargetScorer {
    bool Not = false;
    float IsEnemyBaseScore = 0;

    float Rate(const BotContext& bot, const ServerDestructibleObject& candidate) const override {
        const auto* target = candidate.As<ServerBaseTarget>();
        // The null check must come first, since the cast yields null for anything but a base
        // target. Not inverts the whole test, so it then rewards creeps and towers, and also an
        // enemy base target that cannot be harmed at the moment.
        return (target && bot.IsEnemy(*target) && target->IsVulnerable()) != Not ? IsEnemyBaseScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsEnemyBase, TargetScorer>);
        f(Member<&IsEnemyBase::Not>);
        f(Member<&IsEnemyBase::IsEnemyBaseScore>);
    }
};

struct HasModifier final : TargetScorer {
    std::string ModifierId;
    float HasModifierScore = 0;

    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        // Presence alone counts, so the score does not grow with the number or strength of the
        // modifiers.
        return candidate.HasModifier(ModifierId) ? HasModifierScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<HasModifier, TargetScorer>);
        f(Member<&HasModifier::ModifierId>);
        f(Member<&HasModifier::HasModifierScore>);
    }
};

struct IndividualTankId final : TargetScorer {
    std::string TankId;
    float TankIdScore = 1;

    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        // The type is tested before the id, so an object that is not a tank scores 0 even if its
        // specification id equals TankId.
        return candidate.Is<ServerTank>() && candidate.SpecificationId() == TankId ? TankIdScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IndividualTankId, TargetScorer>);
        f(Member<&IndividualTankId::TankId>);
        f(Member<&IndividualTankId::TankIdScore>);
    }
};

struct HasTankRole final : TargetScorer {
    float SupportScore = 1;
    float PredatorScore = 1;
    float HighTechScore = 1;
    float TitanScore = 1;

    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        const auto* tank = candidate.As<ServerTank>();
        // Anything that is not a tank is treated as having no role and falls through to the
        // default, as does a tank whose role has no case here. A new role therefore scores 0 until
        // it gets a field and a case.
        switch (tank ? tank->TankRole() : Common::TankRole::None) {
            case Common::TankRole::Support:
                return SupportScore;
            case Common::TankRole::Predator:
                return PredatorScore;
            case Common::TankRole::HighTech:
                return HighTechScore;
            case Common::TankRole::Titan:
                return TitanScore;
            default:
                return 0;
        }
    }

    static void Fields(auto&& f) {
        f(Extends<HasTankRole, TargetScorer>);
        f(Member<&HasTankRole::SupportScore>);
        f(Member<&HasTankRole::PredatorScore>);
        f(Member<&HasTankRole::HighTechScore>);
        f(Member<&HasTankRole::TitanScore>);
    }
};

/// A tower whose fire the bot's own creeps draw.
struct ControlTowerWithCreepsInRange final : TargetScorer {
    float ControlTowerScore = 1;
    // Compared with a whole count, so a fraction acts like the next whole number: 1.5 asks for two
    // creeps. At 0 or below, a tower qualifies without any creep.
    float MinCreepCount = 2;

    float Rate(const BotContext& bot, const ServerDestructibleObject& candidate) const override {
        const auto* tower = candidate.As<ServerControlTower>();
        if (!tower) return 0;
        // Counts creeps among the friends in range of the bot, measured against the tower's attack
        // range. A creep standing under the tower but absent from the bot's list is not counted.
        const auto creeps =
            std::ranges::count_if(bot.FriendlyUnitsInRange, [&](const std::shared_ptr<ServerUnit>& unit) {
                return unit->Is<ServerMarchingCreep>() &&
                       Distance(unit->Position(), tower->Position()) < tower->AttackRange();
            });
        // All or nothing: with the defaults one creep gives 0, while two and five both give 1.
        return static_cast<float>(creeps) >= MinCreepCount ? ControlTowerScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<ControlTowerWithCreepsInRange, TargetScorer>);
        f(Member<&ControlTowerWithCreepsInRange::ControlTowerScore>);
        f(Member<&ControlTowerWithCreepsInRange::MinCreepCount>);
    }
};

struct LowHullPoints final : TargetScorer {
    float NormScore = 1;

    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        // Grows linearly as the hull shrinks. With NormScore 2, a candidate at a quarter of its
        // hull gets 2 * 0.75 = 1.5, and one at full hull gets 0.
        return NormScore * (1 - candidate.NormHullPoints());
    }

    static void Fields(auto&& f) {
        f(Extends<LowHullPoints, TargetScorer>);
        f(Member<&LowHullPoints::NormScore>);
    }
};

struct NormHullPoints final : TargetScorer {
    float Rate(const BotContext&, const ServerDestructibleObject& candidate) const override {
        // The opposite slope of LowHullPoints and without a factor, so the healthier candidate
        // rates higher.
        return candidate.NormHullPoints();
    }

    static void Fields(auto&& f) { f(Extends<NormHullPoints, TargetScorer>); }
};

// Friends

struct NormHullPointsUnit final : UnitScorer {
    float Rate(const BotContext&, const ServerUnit& candidate) const override { return candidate.NormHullPoints(); }

    static void Fields(auto&& f) { f(Extends<NormHullPointsUnit, UnitScorer>); }
};

struct MissingNormHullPoints final : UnitScorer {
    // A unit at 0.25 of its hull gets 0.75, so the one with the largest missing share comes first,
    // not the one missing the most points.
    float Rate(const BotContext&, const ServerUnit& candidate) const override { return 1 - candidate.NormHullPoints(); }

    static void Fields(auto&& f) { f(Extends<MissingNormHullPoints, UnitScorer>); }
};

struct IsHumanPlayer final : UnitScorer {
    float IsHumanPlayerScore = 1;

    float Rate(const BotContext&, const ServerUnit& candidate) const override {
        const auto* tank = candidate.As<ServerTank>();
        // A creep or other unit that is not a tank gives a null pointer and scores 0, the same as
        // a bot's tank.
        return tank && !tank->IsBot() ? IsHumanPlayerScore : 0;
    }

    static void Fields(auto&& f) {
        f(Extends<IsHumanPlayer, UnitScorer>);
        f(Member<&IsHumanPlayer::IsHumanPlayerScore>);
    }
};

/// How many modifiers the enemy has put on it.
struct NegativeEffects final : UnitScorer {
    float Rate(const BotContext& bot, const ServerUnit& candidate) const override {
        return static_cast<float>(std::ranges::count_if(candidate.Modifiers(), [&](const auto& modifier) {
            // A modifier without a source is skipped before the source is dereferenced. Each
            // modifier counts by itself, so two from the same enemy give 2.
            return modifier->Source && bot.IsEnemy(*modifier->Source);
        }));
    }

    static void Fields(auto&& f) { f(Extends<NegativeEffects, UnitScorer>); }
};

/// The hull, energy and tokens that it would win by being put back to a sample of its history; 0 is the oldest.
struct GainOnHistoricalReset final : UnitScorer {
    int32_t historicalDataIndex = 5;

    float Rate(const BotContext&, const ServerUnit& candidate) const override {
        const ServerMapPlayer* owner = candidate.Owner();
        // Units without an owner have no history, and a history still too short gives 0, as if
        // nothing were to be gained. The cast turns a negative index into a huge one, so the same
        // test rejects it.
        if (!owner || static_cast<size_t>(historicalDataIndex) >= owner->History.size()) return 0;
        const ServerMapPlayerHistoricData& then = owner->History[historicalDataIndex];
        // The three differences are added without weights, and any of them may be negative. From
        // 500 hull and 150 energy back to 800 and 100, with equal tokens, the result is 300 - 50 +
        // 0 = 250. A unit that is better off now gets a negative rating.
        return (then.hullPoints - candidate.HullPoints()) + (then.energyPoints - candidate.EnergyPoints()) +
               (then.tokens - candidate.Tokens());
    }

    static void Fields(auto&& f) {
        f(Extends<GainOnHistoricalReset, UnitScorer>);
        f(Member<&GainOnHistoricalReset::historicalDataIndex>);
    }
};

// Scorers from both families belong in this one list, which a new scorer has to join by hand to be
// checked at compile time.
static_assert(Engine::Registered<IsControlTower, IsCreep, IsMarchingCreep, IsDedicatedTarget, IsPreferredTarget,
                                 IsEnemyBase, HasModifier, IndividualTankId, HasTankRole, ControlTowerWithCreepsInRange,
                                 LowHullPoints, NormHullPoints, NormHullPointsUnit, MissingNormHullPoints,
                                 IsHumanPlayer, NegativeEffects, GainOnHistoricalReset>);

}  // namespace Vornholt::Game::Server::OptionScorer
