#pragma once

#include <vector>

#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/core/ref.h"
#include "game/core/engine_names.h"
#include "net/common/skeleton_point_type.h"

// What modifiers are made of.
namespace Vornholt::Game::Core {

ENUM(AttributeType, int32_t, HullPoints, EnergyPoints, Damage, Armor, Shield, Ricochet, ArmorPenetration,
     ShieldPentration, AttackSpeed, AttackRange, DriveSpeed, TurnSpeed, TraverseSpeed, HullRepair, EnergyRecharge,
     CriticalHitChance, CriticalDamage, HullDrain, EnergyDrain, AbilityDamageMultiplier, CooldownReduction, SightRadius,
     BasicDamageVulnerabilityMultiplier, AbilityDamageVulnerabilityMultiplier, PureDamageVulnerabilityMultiplier,
     AutoAttackVulnerabilityMultiplier);

/// The flags that a modifier can set. Some stand for several, see `UnitAttributeModifier`.
ENUM(BoolAttributedModifierEntry, int32_t, Cloaked, Detector, Unmoveable, Protected, Uncovered,
     InvincibleAgainstBasicDamage, InvincibleAgainstAbilityDamage, InvincibleAgainstPureDamage,
     InvincibleAgainstDischarge, ImmutableAgainstHostileModifier, ImmutableAgainstFriendlyModifier,
     IgnoreUnitCollisions, UntargetableByAutoAttacks, UntargetableByHostileSkills, UntargetableByFriendlySkills,
     Immobilized, AutoAttacksDisabled, CastsDisabled, Detected, ProjectileDisjointing, Unhidden,
     MovementUserInputDisabled, SkillUserInputDisabled, AttackUserInputDisabled, Anchored, InterruptSkills,
     AccessoriesDisabled, RecallDisabled, Disabled, PreventCrowdControl, PreventEnemyUnitSkills, IgnoreEnemyRicochet,
     UncoveredTeam1, UnhiddenTeam1, UncoveredTeam2, UnhiddenTeam2, UncoveredAI, UnhiddenAI, InterruptRecall,
     InterruptAccessories, InterruptAll);

ENUM(ModifierNature, int32_t, Hostile, Friendly);
ENUM(ModifierCategory, int32_t, Skill, Upgrade, Module, Component, BuffDebuff);

/// A change in proportion to what the object has of an attribute, without what other such changes give.
struct FloatAttributedMultiplierEntry {
    float Multiplier = 0;
    AttributeType MultiplierAttribute = AttributeType::HullPoints;

    static void Fields(auto&& f) {
        f(Member<&FloatAttributedMultiplierEntry::Multiplier>);
        f(Member<&FloatAttributedMultiplierEntry::MultiplierAttribute>);
    }
};

/// How much each stack adds to an attribute.
struct FloatAttributeModifierEntry {
    AttributeType Attribute = AttributeType::HullPoints;
    float FixValue = 0;
    bool Negative = false;  // shown as a drawback, whatever the sign
    std::vector<FloatAttributedMultiplierEntry> MultiplierList{};

    static void Fields(auto&& f) {
        f(Member<&FloatAttributeModifierEntry::Attribute>);
        f(Member<&FloatAttributeModifierEntry::FixValue>);
        f(Member<&FloatAttributeModifierEntry::Negative>);
        f(Member<&FloatAttributeModifierEntry::MultiplierList>);
    }
};

/// Seen on the carrier as long as it has the modifier.
struct ModifierEffect {
    Ref<SceneObject> Effect;
    Common::SkeletonPointType EffectSkeletonParent = Common::SkeletonPointType::None;
    bool ApplyTankMaterials = false;  // it follows the carrier's materials, such as the cloaked one
    bool DisableAtLowQualitySetting = false;
    bool OnlyVisibleForCreator = false;  // for the player whose object carries it

    /// Whether both show the same effect at the same point.
    bool operator==(const ModifierEffect& other) const {
        return Effect.Get() == other.Effect.Get() && EffectSkeletonParent == other.EffectSkeletonParent;
    }

    static void Fields(auto&& f) {
        f(Member<&ModifierEffect::Effect>);
        f(Member<&ModifierEffect::EffectSkeletonParent>);
        f(Member<&ModifierEffect::ApplyTankMaterials>);
        f(Member<&ModifierEffect::DisableAtLowQualitySetting>);
        f(Member<&ModifierEffect::OnlyVisibleForCreator>);
    }
};

/// Seen in place of the modifier's own effects from so many stacks on, until the next entry takes over.
struct StackDependingEffectsEntry {
    int32_t MinStacks = 0;
    std::vector<ModifierEffect> Effects;

    static void Fields(auto&& f) {
        f(Member<&StackDependingEffectsEntry::MinStacks>);
        f(Member<&StackDependingEffectsEntry::Effects>);
    }
};

}  // namespace Vornholt::Game::Core
