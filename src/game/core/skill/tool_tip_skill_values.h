/*
 * Holds the rows of a skill's tooltip as loadable data: what each row is about, and the text of
 * its value. A skill points to such an asset through SkillSpecification::SkillValues, which is
 * typed as a plain Asset, so a reader has to cast it back to ToolTipSkillValues. The rows carry no
 * label text themselves, only a type that tells which label is meant.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"

namespace Vornholt::Game::Core {

// No enumerator is given a number here, so a new one in the middle shifts all that follow; adding
// at the end leaves the existing numbers alone.
ENUM(SkillDescriptionValueType, int32_t, Armor, HullPoints, EnergyPoints, AttackDamage, Shield, Ricochet,
     ArmorPenetration, ShieldPenetration, AttackSpeed, AttackRange, DriveSpeed, HullRepair, EnergyRecharge,
     CriticalHitChance, CriticalDamage, HullDrain, EnergyDrain, AbilityMultiplier, CooldownReduction, SightRadius,
     BasicDamageVulnerability, AbilityDamageVulnerability, PureDamageVulnerability, AutoAttackDamageVulnerability,
     BasicDamageReduction, AbilityDamageReduction, PureDamageReduction, AutoAttackDamageReduction, DamageType, Damage,
     InitialDamage, DamagePerSecond, DamagePerStack, Repair, RepairPerSecond, Recharge, RechargePerSecond, Discharge,
     DischargePerSecond, MaximumStacks, Duration, Range, BonusCredits, ArmorPerStack, DamagePerArmor, Chance,
     BaseDamage, AttackDamageReflection, AttackDamagePerCharge, HullPointsPerCharge, HullRepairPerCharge,
     ShieldPerCharge, Lifetime, DamageBonus, AttackDamagePerKill, RewindTime, DamageVulnerability,
     DamageVulnerabilityPerYellowSignature, DisableDuration, DurationPerBlueSignature, DamagePerRedSignature,
     MaximumSignatures, ChannelingTime, EnergyCostsPerSecond, CastDelay, MinimumDamage, MaximumDamage, ArmorPerScrap,
     HeatedDuration, SingleBarrel, DoubleBarrel, QuadBarrel, HeatPerAttack, HullPointDamage, AttackSpeedPerStack,
     DamagePerMissile, MissileCount, SearchRadius, DamageReduction, HullPointThreshold, EnergyPointThreshold, Cooldown,
     SplashDamage, DamagePerEnergyPoint, DamagePerWave, NumberOfWaves, ResonanceDamage, EnergyCosts, DischargeDamage,
     SplashRadius, LeapCount, LeapDistance, HullPointCost, TransferRatio, DriveSpeedOnLowHP, Radius, ResourceCost,
     ShieldStrength, HeatDissipation, DurationPerStack, ShieldReductionPerStack);

/// One labelled row of a skill's tooltip.
struct SkillDescriptionData {
    // A row whose data names no type keeps Armor, the first enumerator; there is no value that
    // means unset.
    SkillDescriptionValueType type = SkillDescriptionValueType::Armor;
    std::string value{};         // may hold the skill's variables and formulas
    std::string resourceType{};  // what a `ResourceCost` row is paid in; set by code
    bool showOnlyInLobby = false;

    // resourceType is not among the fields, so it is not described to the loader and stays empty
    // until code fills it.
    static void Fields(auto&& f) {
        f(Engine::Member<&SkillDescriptionData::type>);
        f(Engine::Member<&SkillDescriptionData::value>);
        f(Engine::Member<&SkillDescriptionData::showOnlyInLobby>);
    }
};

/// The rows of a skill's tooltip. nls/skill_value_texts.h puts them into words.
struct ToolTipSkillValues final : Engine::Asset {
    std::vector<SkillDescriptionData> skillValues;

    static void Fields(auto&& f) { f(Engine::Member<&ToolTipSkillValues::skillValues>); }
};

}  // namespace Vornholt::Game::Core
