/*
 * Turns a decision of the bot into the use of a skill or a purchase. For most actions
 * WithSkill::Act finds the skill by its id, asks the action's Aim for a target and activates the
 * skill with it; an Aim that returns none ends the action without effect. Actions built on
 * BotChoice score candidates first, and two of them also hold the scores against a threshold.
 * Recall, self-heal and autobuy stand apart from this path and carry no settings.
 */
#include <algorithm>

#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/utility/bot_graph.h"

// The actions with which a bot uses its skills and buys. Whether a skill then starts is up to the skill.
namespace Vornholt::Game::Server {

// Says how a score is held against the threshold in TriggerSkillOnFriendlyUnit. Above and Below
// both include the threshold itself, and None lets any score pass.
ENUM(ScoreThresholdComparisonType, int32_t, Above, Below, None);

namespace {

using Skill = ServerUserTriggeredSkill;

// Range depends on the skill's present level, so it is asked for anew at each use.
float RangeOf(const Skill& skill) { return skill.Specification().GetRange(skill.Level()); }

/// Fit for a skill of any way of aiming.
SkillTarget AimAt(const BotContext& bot, ServerMapObject& target) {
    return {target.Position(), (target.Position() - bot.Agent->Position()).Normalized(), target.Shared()};
}

// Shortens the way to the point to what the skill can reach; a range of 50 gives a limit of 49.95.
// The direction is taken from the full way, and no unit is set.
SkillTarget AimTowards(const BotContext& bot, const Skill& skill, const Vector3& point) {
    // A hair less, or rounding would put half of the points out of range.
    const Vector3 reached = MoveTowards(bot.Agent->Position(), point, RangeOf(skill) * 0.999f);
    return {.TargetPoint = reached, .TargetDirection = (point - bot.Agent->Position()).Normalized()};
}

/// An action that uses the skill of this id, and does nothing for a bot without it.
template <class Base>
struct WithSkill : Base {
    // Resolved at each Act, so no pointer to a skill is kept between uses.
    std::string SkillId;

    /// None when the skill is not to be used now.
    virtual std::optional<SkillTarget> Aim(BotContext& bot, const Skill& skill) const = 0;

    // Final, so that derived actions supply only Aim, and the order of finding the skill, holding
    // it and activating it stays the same for all.
    void Act(BotContext& bot) const final {
        Skill* skill = bot.FindSkill(SkillId);
        if (!skill) return;
        const auto alive = skill->shared_from_this();  // the last use of a consumable takes it from its slot
        if (const auto target = Aim(bot, *skill)) skill->Activate(*target);
    }

    // Derived actions name WithSkill as their base and do not list SkillId again.
    static void Fields(auto&& f) {
        f(Extends<WithSkill, Base>);
        f(Member<&WithSkill::SkillId>);
    }
};

/// The option with the highest score among those whose score passes the test; none when none does.
template <class Option, class Test>
Option* BestThatPasses(const BotChoice<Option*>& choice, BotContext& bot, const std::vector<Option*>& options,
                       Test test) {
    std::vector<std::pair<Option*, float>> scores;
    choice.GetAllScores(bot, options, scores);
    // Failing scores go before the best is sought, since the highest of all may be the one that
    // fails. With scores 5, 2 and 1 and a test for at most 3, the 5 is dropped and the option with
    // 2 is chosen.
    std::erase_if(scores, [&](const auto& scored) { return !test(scored.second); });
    // Among equal scores the first option wins. If nothing is left the search gives the end, which
    // becomes null.
    const auto best = std::ranges::max_element(scores, {}, &std::pair<Option*, float>::second);
    return best == scores.end() ? nullptr : best->first;
}

// For skills that need no aim. An empty target is still a target, so the skill is activated
// whenever the bot has it.
struct TriggerSimpleSkillAction final : WithSkill<BotAction> {
    std::optional<SkillTarget> Aim(BotContext&, const Skill&) const override { return SkillTarget(); }

    static void Fields(auto&& f) { f(Extends<TriggerSimpleSkillAction, WithSkill>); }
};

// Uses the target that the bot has already settled on, so nothing is scored here. Distance is not
// tested either.
struct TriggerSkillOnDedicatedTarget final : WithSkill<BotAction> {
    bool TanksOnly = true;

    std::optional<SkillTarget> Aim(BotContext& bot, const Skill&) const override {
        ServerDestructibleObject* target = bot.DedicatedTarget.get();
        // The null test has to come first, as the kind of the target is asked only after it.
        if (!target || (TanksOnly && !target->Is<ServerTank>())) return std::nullopt;
        return AimAt(bot, *target);
    }

    static void Fields(auto&& f) {
        f(Extends<TriggerSkillOnDedicatedTarget, WithSkill>);
        f(Member<&TriggerSkillOnDedicatedTarget::TanksOnly>);
    }
};

/// At what the bot shoots at, when that would hit at least two.
struct TriggerOffensiveAreaOfEffetSkill final : WithSkill<BotAction> {
    std::optional<SkillTarget> Aim(BotContext& bot, const Skill& skill) const override {
        // The bot may have no auto attack, and the auto attack may have no target; both lead to
        // none.
        ServerDestructibleObject* target = bot.Agent->AutoAttack() ? bot.Agent->AutoAttack()->Target() : nullptr;
        if (!target) return std::nullopt;
        const float radius = skill.Specification().GetImpactRadius(skill.Level());
        const auto isHit = [&](const auto& unit) { return Distance(unit->Position(), target->Position()) <= radius; };
        // The target lies at distance 0 from itself, so when it is in the list it is one of the
        // two, and a single other enemy within the impact radius is enough.
        if (std::ranges::count_if(bot.HostileUnitsInRange, isHit) < 2) return std::nullopt;
        return AimAt(bot, *target);
    }

    static void Fields(auto&& f) { f(Extends<TriggerOffensiveAreaOfEffetSkill, WithSkill>); }
};

struct TriggerSkillOnHostileTarget final : WithSkill<BotChoice<ServerDestructibleObject*>> {
    float ScoreThreshold = 0;
    ComparisonType Comparison = ComparisonType::Above;
    bool TanksOnly = true;

    std::optional<SkillTarget> Aim(BotContext& bot, const Skill& skill) const override {
        // Kind and range are tested before scoring, so an enemy out of range with a high score
        // cannot displace one that can be hit.
        const auto inRange =
            OptionsAmong<ServerDestructibleObject>(bot.HostileUnitsInRange, [&](const ServerUnit& unit) {
                return (!TanksOnly || unit.Is<ServerTank>()) && bot.DistanceTo(unit) < RangeOf(skill);
            });
        auto* target = BestThatPasses(*this, bot, inRange,
                                      [&](float score) { return IsBeyond(score, Comparison, ScoreThreshold); });
        if (!target) return std::nullopt;
        return AimAt(bot, *target);
    }

    static void Fields(auto&& f) {
        f(Extends<TriggerSkillOnHostileTarget, WithSkill>);
        f(Member<&TriggerSkillOnHostileTarget::ScoreThreshold>);
        f(Member<&TriggerSkillOnHostileTarget::Comparison>);
        f(Member<&TriggerSkillOnHostileTarget::TanksOnly>);
    }
};

/// The bot itself is among the candidates.
struct TriggerSkillOnFriendlyUnit final : WithSkill<BotChoice<ServerUnit*>> {
    float ScoreThreshold = 0;
    ScoreThresholdComparisonType ScoreThresholdComparison = ScoreThresholdComparisonType::Above;
    bool TanksOnly = true;

    std::optional<SkillTarget> Aim(BotContext& bot, const Skill& skill) const override {
        const auto inRange = OptionsAmong<ServerUnit>(bot.FriendlyUnitsInRange, [&](const ServerUnit& unit) {
            return (!TanksOnly || unit.Is<ServerTank>()) && bot.DistanceTo(unit) < RangeOf(skill);
        });
        ServerUnit* target = BestThatPasses(*this, bot, inRange, [&](float score) {
            using enum ScoreThresholdComparisonType;
            // With the defaults a score of exactly 0 passes and -1 does not. Even with Below,
            // BestThatPasses takes the highest of the scores that pass, not the lowest.
            return ScoreThresholdComparison == None ||
                   (ScoreThresholdComparison == Above ? score >= ScoreThreshold : score <= ScoreThreshold);
        });
        if (!target) return std::nullopt;
        return AimAt(bot, *target);
    }

    static void Fields(auto&& f) {
        f(Extends<TriggerSkillOnFriendlyUnit, WithSkill>);
        f(Member<&TriggerSkillOnFriendlyUnit::ScoreThreshold>);
        f(Member<&TriggerSkillOnFriendlyUnit::ScoreThresholdComparison>);
        f(Member<&TriggerSkillOnFriendlyUnit::TanksOnly>);
    }
};

/// At the best enemy tank in sight, however far.
struct TriggerTargetUnitSkillAction final : WithSkill<BotChoice<ServerDestructibleObject*>> {
    std::optional<SkillTarget> Aim(BotContext& bot, const Skill& skill) const override {
        // Tested before the choice, which spares scoring the tanks for a skill that cannot start
        // yet.
        if (!skill.Ready()) return std::nullopt;
        ServerDestructibleObject* target = GetBest(bot, OptionsAmong<ServerDestructibleObject>(bot.EnemyTanksInRange));
        // Sets the unit alone, without point or direction. When the choice gives null, the skill
        // is still activated, with no unit set.
        return SkillTarget{.TargetUnit = target ? target->Shared() : nullptr};
    }

    static void Fields(auto&& f) { f(Extends<TriggerTargetUnitSkillAction, WithSkill>); }
};

struct TriggerSkillOnStrategicTargetPosition final : WithSkill<BotAction> {
    /// A graph may set it as on the other skill actions; a place is aimed at whatever stands there.
    bool TanksOnly = true;

    std::optional<SkillTarget> Aim(BotContext& bot, const Skill& skill) const override {
        if (!bot.SelectedStrategicTarget) return std::nullopt;
        // A place out of range is not refused: the skill is aimed as far along the way as it
        // reaches.
        return AimTowards(bot, skill, bot.SelectedStrategicTarget->Position());
    }

    static void Fields(auto&& f) {
        f(Extends<TriggerSkillOnStrategicTargetPosition, WithSkill>);
        f(Member<&TriggerSkillOnStrategicTargetPosition::TanksOnly>);
    }
};

// Scores the bot's travel positions and aims at the best one, cut to the skill's range by
// AimTowards. There is no threshold.
struct TriggerSkillOnTravelPosition final : WithSkill<BotChoice<Vector3>> {
    std::optional<SkillTarget> Aim(BotContext& bot, const Skill& skill) const override {
        return AimTowards(bot, skill, GetBest(bot, bot.TravelPositions));
    }

    static void Fields(auto&& f) { f(Extends<TriggerSkillOnTravelPosition, WithSkill>); }
};

// Takes the recall skill from the bot's unit instead of looking up an id, and does nothing if
// there is none or it is not ready.
struct TriggerRecallSkill final : BotAction {
    void Act(BotContext& bot) const override {
        const auto recall = bot.Agent->RecallSkill();
        if (recall && recall->Ready()) recall->Activate({});
    }

    static void Fields(auto&&) {}
};

struct TriggerSelfHealSkill final : BotAction {
    void Act(BotContext& bot) const override {
        // Takes the first skill that heals its user and is ready, in the order of the list,
        // without comparing how much each one heals.
        for (Skill* skill : bot.AvailableSkills()) {
            if (skill->Specification().AIClass != Core::AIClassType::HealSelf || !skill->Ready()) continue;
            // Held for the same reason as in WithSkill::Act: using up a consumable may remove it
            // from its slot.
            const auto alive = skill->shared_from_this();
            // Returning here limits the action to one heal, and the loop does not go on over
            // skills that the activation may have changed.
            return skill->Activate({.TargetUnit = bot.Agent});
        }
    }

    static void Fields(auto&&) {}
};

struct PerformAutobuy final : BotAction {
    void Act(BotContext& bot) const override {
        // Shopping belongs to tanks; for any other unit the cast gives null and nothing is bought.
        if (auto* tank = bot.Agent->As<ServerTank>()) tank->PerformAutobuyShopItems();
    }

    static void Fields(auto&&) {}
};

// The actions sit in an unnamed namespace, so other source files cannot name them. A new action
// has to be added here.
static_assert(
    Engine::Registered<TriggerSimpleSkillAction, TriggerSkillOnDedicatedTarget, TriggerOffensiveAreaOfEffetSkill,
                       TriggerSkillOnHostileTarget, TriggerSkillOnFriendlyUnit, TriggerTargetUnitSkillAction,
                       TriggerSkillOnStrategicTargetPosition, TriggerSkillOnTravelPosition, TriggerRecallSkill,
                       TriggerSelfHealSkill, PerformAutobuy>);

}  // namespace

}  // namespace Vornholt::Game::Server
