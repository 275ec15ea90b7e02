#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "engine/core/ref.h"
#include "game/core/modifiers/modifier_entries.h"
#include "net/common/team.h"

namespace Vornholt::Game::Server {
struct IServerSkillManager;
}

namespace Vornholt::Game::Core {

struct IMapObject;
struct IModifierSpecification;
struct ModifiableObjectSpecification;

/// A modifier that is active on an object. Objects that modify each other hold each other: the code that takes one out
/// of the match removes its modifiers.
struct ModifierAttributes {
    const IModifierSpecification& Specification;
    /// Who applied it last; none for the rules of the map.
    std::shared_ptr<IMapObject> Source;
    const int32_t Level;
    int32_t CurrentStacks = 0;
    uint32_t EndTime = 0;  // tick; 0 is never
    /// What shows it on a client. Without an object the effect is not to be seen here.
    std::vector<std::pair<ModifierEffect, Ref<SceneObject>>> Effects{};
    /// Its skill on the server, while it runs.
    std::shared_ptr<Server::IServerSkillManager> SkillManager{};
};

/// What all active modifiers of an object together add to its specification.
struct UnitAttributeModifier {
    float InreasedHullPoints = 0, InreasedEnergyPoints = 0, InreasedDamage = 0, InreasedArmor = 0, InreasedShield = 0;
    /// Chances: an object has 1 - (1 - its own) * (1 - this).
    float InreasedRicochet = 0;
    float InreasedArmorPenetration = 0, InreasedShieldPentration = 0, InreasedAttackSpeed = 0, InreasedAttackRange = 0;
    float InreasedDriveSpeed = 0, InreasedTurnSpeed = 0, InreasedTraverseSpeed = 0;
    float InreasedHullRepair = 0, InreasedEnergyRecharge = 0;
    float InreasedCriticalHitChance = 0, InreasedCriticalDamage = 0, InreasedHullDrain = 0, InreasedEnergyDrain = 0;
    float InreasedAbilityDamageMultiplier = 0, InreasedCooldownReduction = 0, InreasedSightRadius = 0;
    // Damage of the kind counts 1 + this times.
    float BasicDamageVulnerabilityMultiplier = 0, AbilityDamageVulnerabilityMultiplier = 0,
          PureDamageVulnerabilityMultiplier = 0, AutoAttackVulnerabilityMultiplier = 0;

    /// Who has which part in `InreasedHullRepair`, in the order in which they come among the modifiers.
    std::vector<std::pair<std::shared_ptr<IMapObject>, float>> IncreasedHullRepairMapObjectsWithValue;

    bool Cloaked = false, Detector = false, Detected = false, Unmoveable = false, Protected = false;
    bool InvincibleAgainstBasicDamage = false, InvincibleAgainstAbilityDamage = false,
         InvincibleAgainstPureDamage = false, InvincibleAgainstDischarge = false;
    bool PreventCrowdControl = false, PreventEnemyUnitSkills = false, ImmutableAgainstHostileModifier = false,
         ImmutableAgainstFriendlyModifier = false;
    bool IgnoreUnitCollisions = false, IgnoreEnemyRicochet = false, ProjectileDisjointing = false;
    bool UntargetableByAutoAttacks = false, UntargetableByHostileSkills = false, UntargetableByFriendlySkills = false;
    bool Immobilized = false, Anchored = false, AutoAttacksDisabled = false, CastsDisabled = false,
         AccessoriesDisabled = false, RecallDisabled = false;
    bool InterruptSkills = false, InterruptRecall = false, InterruptAccessories = false;
    bool MovementUserInputDisabled = false, SkillUserInputDisabled = false, AttackUserInputDisabled = false;
    bool UncoveredTeam1 = false, UncoveredTeam2 = false, UncoveredTeamAI = false, UncoveredTeamNeutral = false;
    bool UnhiddenTeam1 = false, UnhiddenTeam2 = false, UnhiddenTeamAI = false, UnhiddenTeamNeutral = false;

    bool IsUncovered(Common::Team team) const;
    bool IsUnhidden(Common::Team team) const;
};

struct ModifierManager {
    /// To be called when the active modifiers have changed, not in every tick.
    static UnitAttributeModifier DetermineUnitAttributeModifier(
        const ModifiableObjectSpecification& specification,
        std::span<const std::shared_ptr<ModifierAttributes>> modifiers);
};

}  // namespace Vornholt::Game::Core
