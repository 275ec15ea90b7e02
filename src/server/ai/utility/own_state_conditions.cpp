/*
 * Answers yes-or-no questions about the bot's own unit, the match and the bot's skills, so that a
 * graph can weigh them. The inherited Score calls Holds and turns the result into `score` or 0;
 * for invertible conditions it first compares the result with `Not`. Holds reads its figures from
 * the bot's agent, its map service or its skills, and changes nothing in the bot. Threshold
 * conditions pass their figure to IsBeyond, which is strict, or to IsAtOrBeyond, which also
 * accepts equality. The skill conditions share the small helpers in the unnamed namespace.
 */
#include <algorithm>

#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/utility/condition.h"

// Conditions about the bot itself, its skills and the match.
namespace Vornholt::Game::Server::ContextualScorer {

// The comparison is strict: with exactly 1500 credits and the default threshold, neither Above nor
// Below holds.
struct CreditsThreshold final : Comparing {
    int32_t Threshold = 1500;

    bool Holds(const BotContext& bot) const override {
        return IsBeyond(bot.Credits(), Comparison, static_cast<float>(Threshold));
    }

    // Extends passes on the fields of the base, here `Comparison`, and Member adds the own one. A
    // field that is not named here never reaches `f`.
    static void Fields(auto&& f) {
        f(Extends<CreditsThreshold, Comparing>);
        f(Member<&CreditsThreshold::Threshold>);
    }
};

// Works on the normalized hull points, so one threshold serves units of different strength. At
// exactly the threshold it is false both ways.
struct HullPointsThreshold final : Comparing {
    float NormHullPointsThreshold = 0.5f;

    bool Holds(const BotContext& bot) const override {
        return IsBeyond(bot.Agent->NormHullPoints(), Comparison, NormHullPointsThreshold);
    }

    static void Fields(auto&& f) {
        f(Extends<HullPointsThreshold, Comparing>);
        f(Member<&HullPointsThreshold::NormHullPointsThreshold>);
    }
};

struct EnergyPointsThreshold final : Comparing {
    float NormEnergyThreshold = 0.5f;

    bool Holds(const BotContext& bot) const override {
        return IsBeyond(bot.Agent->NormEnergyPoints(), Comparison, NormEnergyThreshold);
    }

    static void Fields(auto&& f) {
        f(Extends<EnergyPointsThreshold, Comparing>);
        f(Member<&EnergyPointsThreshold::NormEnergyThreshold>);
    }
};

// The same strict test as EnergyPointsThreshold with Above built in, so it has no `Comparison`
// field. Graphs name a record by its class, so a new name here would have to be carried into them
// as well.
struct EngergyLevelAboveThreshold final : Condition {
    float NormThreshold = 0.5f;

    bool Holds(const BotContext& bot) const override { return bot.Agent->NormEnergyPoints() > NormThreshold; }

    static void Fields(auto&& f) {
        f(Extends<EngergyLevelAboveThreshold, Condition>);
        f(Member<&EngergyLevelAboveThreshold::NormThreshold>);
    }
};

// Unlike the hull and energy conditions, this one also holds at exactly the threshold.
struct TokenResourceThreshold final : Comparing {
    float ThresholdValue = 0.5f;

    bool Holds(const BotContext& bot) const override {
        const ServerUnit& unit = *bot.Agent;
        // A unit that can hold no tokens counts as 0, which avoids a division by zero. It
        // therefore passes Below 0.5 and fails Above 0.5.
        return IsAtOrBeyond(unit.MaxTokens() > 0 ? unit.Tokens() / unit.MaxTokens() : 0, Comparison, ThresholdValue);
    }

    static void Fields(auto&& f) {
        f(Extends<TokenResourceThreshold, Comparing>);
        f(Member<&TokenResourceThreshold::ThresholdValue>);
    }
};

// With `Not` it answers its score while the modifier is absent.
struct HasModifier final : InvertibleCondition {
    std::string ModifierId;

    bool Holds(const BotContext& bot) const override { return bot.Agent->HasModifier(ModifierId); }

    static void Fields(auto&& f) {
        f(Extends<HasModifier, InvertibleCondition>);
        f(Member<&HasModifier::ModifierId>);
    }
};

// The match

struct IsMatchPhase final : InvertibleCondition {
    Common::ServerMapState Phase = Common::ServerMapState::InitPhase;

    bool Holds(const BotContext& bot) const override { return bot.MapService.GameState() == Phase; }

    static void Fields(auto&& f) {
        f(Extends<IsMatchPhase, InvertibleCondition>);
        f(Member<&IsMatchPhase::Phase>);
    }
};

// Has a comparison field of its own instead of the one in Comparing, with another name and with
// Below as its default. With both defaults it holds only while the phase time is not above 0.
struct MatchTimeThreshold final : Condition {
    float ThresholdValueSeconds = 0;
    ComparisonType ThresholdComparison = ComparisonType::Below;

    bool Holds(const BotContext& bot) const override {
        return IsAtOrBeyond(bot.MapService.CurrentPhaseTimeSec(), ThresholdComparison, ThresholdValueSeconds);
    }

    static void Fields(auto&& f) {
        f(Extends<MatchTimeThreshold, Condition>);
        f(Member<&MatchTimeThreshold::ThresholdValueSeconds>);
        f(Member<&MatchTimeThreshold::ThresholdComparison>);
    }
};

/// By how many seconds the enemy's dead have longer to wait than the own team's.
struct DeathPenaltyThreshold final : Comparing {
    float PenaltyDeltaSec = 0;

    bool Holds(const BotContext& bot) const override {
        float lead = 0;
        // Enemy waiting times add to the lead and those of the own team reduce it. With enemies
        // waiting 10 and 5 seconds and a teammate 8, the lead is 7. A negative lead means that the
        // own team waits longer.
        for (const auto& tank : bot.MapService.Tanks()) {
            if (bot.IsEnemy(*tank)) lead += tank->GetRemainingDeathPenaltySec();
            if (tank->Team() == bot.Agent->Team()) lead -= tank->GetRemainingDeathPenaltySec();
        }
        // Equality counts, so the defaults, Above and 0, hold even when nobody is waiting.
        return IsAtOrBeyond(lead, Comparison, PenaltyDeltaSec);
    }

    static void Fields(auto&& f) {
        f(Extends<DeathPenaltyThreshold, Comparing>);
        f(Member<&DeathPenaltyThreshold::PenaltyDeltaSec>);
    }
};

// Skills

namespace {

using Skill = ServerUserTriggeredSkill;

// Every state but Idle counts as active, so a state added to the enum would count too.
bool IsActive(const Skill& skill) { return skill.State() != UserTriggeredSkillState::Idle; }

// Tells whether the unit has enough of the resource that the skill costs at its present level. A
// cost of 30 can be paid with exactly 30.
bool CanPay(const ServerUnit& unit, const Skill& skill) {
    const auto& costs = skill.Specification().CostLevels;
    // A level without an entry in the cost list is free. The check also protects the indexing
    // below; a negative level turns into a huge number in the cast and ends here as well.
    if (static_cast<size_t>(skill.Level()) >= costs.size()) return true;
    switch (skill.Specification().CostType) {
        case Core::ResourceType::Energy:
            return costs[skill.Level()] <= unit.EnergyPoints();
        case Core::ResourceType::Tokens:
            return costs[skill.Level()] <= unit.Tokens();
        case Core::ResourceType::HullPoints:
            return costs[skill.Level()] <= unit.HullPoints();
    }
    // A cost in any other resource counts as one that cannot be paid.
    return false;
}

// True when a skill with this id passes the test. An id that the bot does not have gives false, so
// an inverted condition then answers its score.
template <class Test>
bool AnySkill(const BotContext& bot, const std::string& skillId, Test test) {
    return std::ranges::any_of(bot.AvailableSkills(), [&](const Skill* skill) {
        return skill->Specification().Id == skillId && test(*skill);
    });
}

}  // namespace

/// The seconds that are left of all cooldowns together.
struct SkillsOnCoolDown final : Comparing {
    int32_t ThresholdSeconds = 20;

    bool Holds(const BotContext& bot) const override {
        const uint32_t now = bot.MapService.CurrentTick();
        float seconds = 0;
        // Adds up what is left of each cooldown. Two skills with 12 and 10 seconds to go make 22,
        // which is above the default of 20 although neither is so alone.
        for (const Skill* skill : bot.AvailableSkills()) {
            // Ticks are unsigned, so a cooldown that has already ended is lifted to the present
            // and adds nothing: at tick 1000, an end at 900 becomes 1000 and the difference is 0.
            seconds += bot.MapService.ConvertDeltaTicksToSeconds(std::max(skill->CooldownFinishedTime(), now), now);
        }
        return IsBeyond(seconds, Comparison, static_cast<float>(ThresholdSeconds));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillsOnCoolDown, Comparing>);
        f(Member<&SkillsOnCoolDown::ThresholdSeconds>);
    }
};

/// Any skill is running.
struct IsChanneling final : InvertibleCondition {
    // A bot without skills is not channeling.
    bool Holds(const BotContext& bot) const override {
        return std::ranges::any_of(bot.AvailableSkills(), [](const Skill* skill) { return IsActive(*skill); });
    }

    static void Fields(auto&& f) { f(Extends<IsChanneling, InvertibleCondition>); }
};

struct IsSkillActive final : InvertibleCondition {
    std::string SkillId;

    bool Holds(const BotContext& bot) const override { return AnySkill(bot, SkillId, IsActive); }

    static void Fields(auto&& f) {
        f(Extends<IsSkillActive, InvertibleCondition>);
        f(Member<&IsSkillActive::SkillId>);
    }
};

struct IsSkillReady final : InvertibleCondition {
    std::string SkillId;
    // When set, a ready skill counts only if CanPay also agrees; otherwise readiness alone
    // decides.
    bool ResourcesAvailable = true;

    bool Holds(const BotContext& bot) const override {
        return AnySkill(bot, SkillId, [&](const Skill& skill) {
            return skill.Ready() && (!ResourcesAvailable || CanPay(*bot.Agent, skill));
        });
    }

    static void Fields(auto&& f) {
        f(Extends<IsSkillReady, InvertibleCondition>);
        f(Member<&IsSkillReady::SkillId>);
        f(Member<&IsSkillReady::ResourcesAvailable>);
    }
};

// Leaves the cost out of account, unlike IsSkillReady by default, so a ready skill holds even if
// the unit cannot pay for it.
struct IsSkillReadyOrActive final : InvertibleCondition {
    std::string SkillId;

    bool Holds(const BotContext& bot) const override {
        return AnySkill(bot, SkillId, [](const Skill& skill) { return skill.Ready() || IsActive(skill); });
    }

    static void Fields(auto&& f) {
        f(Extends<IsSkillReadyOrActive, InvertibleCondition>);
        f(Member<&IsSkillReadyOrActive::SkillId>);
    }
};

// The limit follows the skill's current level. A target at exactly that range does not count.
struct DedicatedTargetInSkillRange final : Condition {
    std::string SkillId;

    bool Holds(const BotContext& bot) const override {
        const Skill* skill = bot.FindSkill(SkillId);
        return skill && bot.DedicatedTarget &&
               bot.DistanceTo(*bot.DedicatedTarget) < skill->Specification().GetRange(skill->Level());
    }

    static void Fields(auto&& f) {
        f(Extends<DedicatedTargetInSkillRange, Condition>);
        f(Member<&DedicatedTargetInSkillRange::SkillId>);
    }
};

// Measures from the bot to its target, as DedicatedTargetInSkillRange does, but against the impact
// radius at the skill's level.
struct DedicatedTargetInSkillImpactRadius final : Condition {
    std::string SkillId;

    bool Holds(const BotContext& bot) const override {
        const Skill* skill = bot.FindSkill(SkillId);
        return skill && bot.DedicatedTarget &&
               bot.DistanceTo(*bot.DedicatedTarget) < skill->Specification().GetImpactRadius(skill->Level());
    }

    static void Fields(auto&& f) {
        f(Extends<DedicatedTargetInSkillImpactRadius, Condition>);
        f(Member<&DedicatedTargetInSkillImpactRadius::SkillId>);
    }
};

// ComparisonType has no `None`, hence a separate enum, which Holds translates for IsBeyond.
ENUM(HullPointsComparisonType, int32_t, Above, Below, None);

/// With the comparison `None` no unit counts.
struct FriendlyUnitsInSkillRange final : InvertibleCondition {
    std::string SkillId;
    bool TanksOnly = false;
    HullPointsComparisonType NormHullPointsComparison = HullPointsComparisonType::None;
    // The comparison is strict: Below with 1 leaves out a unit whose normalized hull points are
    // exactly 1.
    float NormHullPointsComparisonThreshold = 1;

    bool Holds(const BotContext& bot) const override {
        const Skill* skill = bot.FindSkill(SkillId);
        // Both cases are false before inversion, so with `Not` a missing skill or the comparison
        // None yields the score.
        if (!skill || NormHullPointsComparison == HullPointsComparisonType::None) return false;
        const auto comparison =
            NormHullPointsComparison == HullPointsComparisonType::Above ? ComparisonType::Above : ComparisonType::Below;
        // Looks only through the list that ScanUnits has filled, so friends beyond the scan
        // distance are missed even if the skill reaches further. That scan does not leave out the
        // bot's own unit. Here a unit at exactly the skill range counts.
        return std::ranges::any_of(bot.FriendlyUnitsInRange, [&](const std::shared_ptr<ServerUnit>& unit) {
            return (!TanksOnly || unit->Is<ServerTank>()) &&
                   IsBeyond(unit->NormHullPoints(), comparison, NormHullPointsComparisonThreshold) &&
                   bot.DistanceTo(*unit) <= skill->Specification().GetRange(skill->Level());
        });
    }

    static void Fields(auto&& f) {
        f(Extends<FriendlyUnitsInSkillRange, InvertibleCondition>);
        f(Member<&FriendlyUnitsInSkillRange::SkillId>);
        f(Member<&FriendlyUnitsInSkillRange::TanksOnly>);
        f(Member<&FriendlyUnitsInSkillRange::NormHullPointsComparison>);
        f(Member<&FriendlyUnitsInSkillRange::NormHullPointsComparisonThreshold>);
    }
};

// Lists every condition of this namespace block by block; a new one has to be added here too.
static_assert(
    Engine::Registered<CreditsThreshold, HullPointsThreshold, EnergyPointsThreshold, EngergyLevelAboveThreshold,
                       TokenResourceThreshold, HasModifier, IsMatchPhase, MatchTimeThreshold, DeathPenaltyThreshold,
                       SkillsOnCoolDown, IsChanneling, IsSkillActive, IsSkillReady, IsSkillReadyOrActive,
                       DedicatedTargetInSkillRange, DedicatedTargetInSkillImpactRadius, FriendlyUnitsInSkillRange>);

}  // namespace Vornholt::Game::Server::ContextualScorer
