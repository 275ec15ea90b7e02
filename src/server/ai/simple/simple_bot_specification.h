#pragma once

#include "game/core/script/variable_specification.h"
#include "game/core/skill/skill_specification.h"
#include "server/ai/simple/i_bot.h"

namespace Vornholt::Game::Server {

/// What a priority can ask about the bot's own tank, about the object that it weighs (`Target…`, `Is…`, `Distance`),
/// and about the skill that it considers. Most answers lie between 0 and 1; see `SimpleBot::GetInput`.
ENUM(SimpleBotInput, int32_t, None, HullPoints, Distance, ResearchPriority, IsControlPoint, IsResearchStation,
     IsObserverSpot, IsCaptured, IsContested, IsNotCaptured, TargetHullPoints, MissingTargetHullPoints,
     MissingHullPoints, DistanceToBasePerc, CriticalHullPoints, TargetPreference, SkillPreference, Energy,
     MissingEnergy, SquadHullPoints, MissingSquadHullPoints, FixedOne, Random, IsEnemy, IsFriendly, IsInAttackRange,
     IsSentry, IsCreep, IsCreepBoss, IsSkillUnit, IsTank, IsSupporter, EnemySquadHullpoints, IsCloakedAndNotDetected,
     SquadCombatValue, ActivationRadius, TargetUnderAttack, TargetIsMovementTarget, TargetIsAttacker,
     DistanceToEnemyBasePerc, DistanceToBase, DistanceToEnemyBase, TargetCombatValue, IsEnemySquadPresent,
     IsEnemySquadPresentOnTarget, IsInBase, TargetWasRecentMovementTarget, TargetPreferenceMultiplierCommander,
     IsCommanderOrderTarget, RemainingPointsOwn, RemainingPointsEnemy, RemainingPoints, GlobalRemainingPointsOwn,
     GlobalRemainingPointsEnemy, GlobalRemainingPoints, TargetMovementSpeed, DistanceToEnemySquadPerc, Tokens,
     SkillImpactDistanceToEnemySquadPerc);

/// The character of a simple bot: for each thing that it can do, an expression that says how much it wants to. What has
/// no expression, or one that gives 0 or less, it does not do.
struct SimpleBotSpecification final : Asset, IBotSpecification {
    using Priority = Core::Variable<float>;

    struct SkillPriorityOutput {
        Core::SkillBehaviorType BehaviorType = Core::SkillBehaviorType::None;
        Priority PrioritySpecification;

        static void Fields(auto&& f) {
            f(Member<&SkillPriorityOutput::BehaviorType>);
            f(Member<&SkillPriorityOutput::PrioritySpecification>);
        }
    };
    struct ResearchPriority {
        Core::ResearchSkillSpecificationLink Research;
        float Priority = 0;

        static void Fields(auto&& f) {
            f(Member<&ResearchPriority::Research>);
            f(Member<&ResearchPriority::Priority>);
        }
    };

    Priority CapturePrioritySpecification, EscapePrioritySpecification, AutoAttackPrioritySpecification,
        SupportPrioritySpecification, PowerUpPrioritySpecification;
    std::vector<SkillPriorityOutput> SkillPriorities;
    std::vector<ResearchPriority> ResearchPriorities;
    Core::CreepSpecificationLink BossCreepSpecification;
    Core::ModifierSpecificationLink RecallModifier;

    // Metres.
    float SquadDistance = 30, ActivationRadius = 60;
    /// For so long it reckons with an enemy that it sees no more.
    float MemoryDurationS = 5;
    /// What all other objects count while a commander's order stands.
    float NonCommanderOrderTargetMultiplier = 0.8f;
    // By level of difficulty; the last one holds for all beyond. Delays are drawn between x and y.
    std::vector<float> AiIntervalS;
    std::vector<Vector2> ActorDelayS;

    /// Fails when the list of researches has one twice, or an entry without one.
    void OnLoaded() override;
    float GetBotIntervalS(int32_t level) const override;
    float GetActorDelayS(int32_t level) const override;
    const Core::ModifierSpecification* RecallModifierSpecification() const override { return RecallModifier.Get(); }
    /// The first one for this behaviour; none when there is none.
    Priority GetSkillPrioritySpecification(Core::SkillBehaviorType type) const;
    float GetResearchPriority(const Core::SkillSpecification* skill) const;

    static void Fields(auto&& f) {
        f(Member<&SimpleBotSpecification::CapturePrioritySpecification>);
        f(Member<&SimpleBotSpecification::EscapePrioritySpecification>);
        f(Member<&SimpleBotSpecification::AutoAttackPrioritySpecification>);
        f(Member<&SimpleBotSpecification::SupportPrioritySpecification>);
        f(Member<&SimpleBotSpecification::PowerUpPrioritySpecification>);
        f(Member<&SimpleBotSpecification::SkillPriorities>);
        f(Member<&SimpleBotSpecification::ResearchPriorities>);
        f(Member<&SimpleBotSpecification::BossCreepSpecification>);
        f(Member<&SimpleBotSpecification::RecallModifier>);
        f(Member<&SimpleBotSpecification::SquadDistance>);
        f(Member<&SimpleBotSpecification::ActivationRadius>);
        f(Member<&SimpleBotSpecification::MemoryDurationS>);
        f(Member<&SimpleBotSpecification::NonCommanderOrderTargetMultiplier>);
        f(Member<&SimpleBotSpecification::AiIntervalS>);
        f(Member<&SimpleBotSpecification::ActorDelayS>);
    }
};

using SimpleBotSpecificationLink = Ref<const SimpleBotSpecification>;

}  // namespace Vornholt::Game::Server
