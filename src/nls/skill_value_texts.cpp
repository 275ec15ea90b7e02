/*
 * Turns the value rows of a skill description into labelled, coloured text. A row's type selects a
 * label from a table, the label is translated and put in capitals, and the value gets a colour
 * tag; the pairs can be used singly or joined into one text with a line for each. Rows of an
 * undeclared type, and lobby rows outside the lobby, drop out on the way. The results are finished
 * strings, so after a change of language they must be asked for again.
 */
#include "nls/skill_value_texts.h"

#include "game/core/scene/in_lobby.h"
#include "nls/static_string_resource.h"

namespace Vornholt::NLS {

using Game::Core::SkillDescriptionData;
using Game::Core::SkillDescriptionValueType;

namespace {

using enum SkillDescriptionValueType;
namespace Texts = StaticStringResource;

// The position of a row matters, not just its content: the lookup takes the numeric value of a
// type as the index and doesn't search. `Armor` stands first and so belongs to value 0,
// `HullPoints` to value 1. A new type needs its row at the same place here as in the enum; putting
// it at the end is right only if it is last there too.
constexpr struct LabelRow {
    SkillDescriptionValueType Type;
    StaticString Label;
} labels[] = {
    {Armor, Texts::AttributeModifierArmor},
    {HullPoints, Texts::AttributeModifierHullPoints},
    {EnergyPoints, Texts::AttributeModifierEnergyPoints},
    {AttackDamage, Texts::AttributeModifierAttackDamage},
    {Shield, Texts::AttributeModifierShield},
    {Ricochet, Texts::AttributeModifierRicochet},
    {ArmorPenetration, Texts::AttributeModifierArmorPenetration},
    {ShieldPenetration, Texts::AttributeModifierShieldPenetration},
    {AttackSpeed, Texts::AttributeModifierAttackSpeed},
    {AttackRange, Texts::AttributeModifierAttackRange},
    {DriveSpeed, Texts::AttributeModifierDriveSpeed},
    {HullRepair, Texts::AttributeModifierHullRepair},
    {EnergyRecharge, Texts::AttributeModifierEnergyRecharge},
    {CriticalHitChance, Texts::AttributeModifierCriticalHitChance},
    {CriticalDamage, Texts::AttributeModifierCriticalDamage},
    {HullDrain, Texts::AttributeModifierHullDrain},
    {EnergyDrain, Texts::AttributeModifierEnergyDrain},
    {AbilityMultiplier, Texts::AttributeModifierAbilityDamageMultiplier},
    {CooldownReduction, Texts::AttributeModifierCooldownReduction},
    {SightRadius, Texts::AttributeModifierSightRadius},
    {BasicDamageVulnerability, Texts::AttributeModifierBasicDamageVulnerability},
    {AbilityDamageVulnerability, Texts::AttributeModifierAbilityDamageVulnerability},
    {PureDamageVulnerability, Texts::AttributeModifierPureDamageVulnerability},
    {AutoAttackDamageVulnerability, Texts::AttributeModifierAutoAttackDamageVulnerability},
    {BasicDamageReduction, Texts::AttributeModifierBasicDamageReduction},
    {AbilityDamageReduction, Texts::AttributeModifierAbilityDamageReduction},
    {PureDamageReduction, Texts::AttributeModifierPureDamageReduction},
    {AutoAttackDamageReduction, Texts::AttributeModifierAutoAttackDamageReduction},
    {DamageType, Texts::SkillValueDamageType},
    {Damage, Texts::SkillValueDamage},
    {InitialDamage, Texts::SkillValueDamageInitial},
    {DamagePerSecond, Texts::SkillValueDamagePerSecond},
    {DamagePerStack, Texts::SkillValueDamagePerStack},
    {Repair, Texts::SkillValueRepair},
    {RepairPerSecond, Texts::SkillValueRepairPerSecond},
    {Recharge, Texts::SkillValueRecharge},
    {RechargePerSecond, Texts::SkillValueRechargePerSecond},
    {Discharge, Texts::SkillValueDischarge},
    {DischargePerSecond, Texts::SkillValueDischargePerSecond},
    {MaximumStacks, Texts::SkillValueMaximumStacks},
    {Duration, Texts::SkillValueDuration},
    {Range, Texts::SkillValueRange},
    {BonusCredits, Texts::SkillValueBonusCredits},
    {ArmorPerStack, Texts::SkillValueArmorPerStack},
    {DamagePerArmor, Texts::SkillValueDamagePerArmor},
    {Chance, Texts::SkillValueChance},
    {BaseDamage, Texts::SkillValueBaseDamage},
    {AttackDamageReflection, Texts::SkillValueAttackDamageReflection},
    {AttackDamagePerCharge, Texts::SkillValueAttackDamagePerCharge},
    {HullPointsPerCharge, Texts::SkillValueHullPointsPerCharge},
    {HullRepairPerCharge, Texts::SkillValueHullRepairPerCharge},
    {ShieldPerCharge, Texts::SkillValueShieldPerCharge},
    {Lifetime, Texts::SkillValueLifetime},
    {DamageBonus, Texts::SkillValueDamageBonus},
    {AttackDamagePerKill, Texts::SkillValueAttackDamagePerKill},
    {RewindTime, Texts::SkillValueRewindTime},
    {DamageVulnerability, Texts::SkillValueDamageVulnerability},
    {DamageVulnerabilityPerYellowSignature, Texts::SkillValueDamageVulnerabilityPerYellowSignature},
    {DisableDuration, Texts::SkillValueDisableDuration},
    {DurationPerBlueSignature, Texts::SkillValueDurationPerBlueSignature},
    {DamagePerRedSignature, Texts::SkillValueDamagePerRedSignature},
    {MaximumSignatures, Texts::SkillValueMaximumSignatures},
    {ChannelingTime, Texts::SkillValueChannelingTime},
    {EnergyCostsPerSecond, Texts::SkillValueEnergyCostsPerSecond},
    {CastDelay, Texts::SkillValueCastDelay},
    {MinimumDamage, Texts::SkillValueMinimumDamage},
    {MaximumDamage, Texts::SkillValueMaximumDamage},
    {ArmorPerScrap, Texts::SkillValueArmorPerScrap},
    {HeatedDuration, Texts::SkillValueHeatedDuration},
    {SingleBarrel, Texts::SkillValueSingleBarrel},
    {DoubleBarrel, Texts::SkillValueDoubleBarrel},
    {QuadBarrel, Texts::SkillValueQuadBarrel},
    {HeatPerAttack, Texts::SkillValueHeatPerAttack},
    {HullPointDamage, Texts::SkillValueHullPointDamage},
    {AttackSpeedPerStack, Texts::SkillValueAttackSpeedPerStack},
    {DamagePerMissile, Texts::SkillValueDamagePerMissile},
    {MissileCount, Texts::SkillValueMissileCount},
    {SearchRadius, Texts::SkillValueSearchRadius},
    {DamageReduction, Texts::SkillValueDamageReduction},
    {HullPointThreshold, Texts::SkillValueHullPointThreshold},
    {EnergyPointThreshold, Texts::SkillValueEnergyPointThreshold},
    {Cooldown, Texts::SkillValueCooldown},
    {SplashDamage, Texts::SkillValueSplashDamage},
    {DamagePerEnergyPoint, Texts::SkillValueDamagePerEnergyPoint},
    {DamagePerWave, Texts::SkillValueDamagePerWave},
    {NumberOfWaves, Texts::SkillValueNumberOfWaves},
    {ResonanceDamage, Texts::SkillValueResonanceDamage},
    {EnergyCosts, Texts::SkillValueEnergyCosts},
    {DischargeDamage, Texts::SkillValueDischargeDamage},
    {SplashRadius, Texts::SkillValueSplashRadius},
    {LeapCount, Texts::SkillValueLeapCount},
    {LeapDistance, Texts::SkillValueLeapDistance},
    {HullPointCost, Texts::SkillValueHullPointCost},
    {TransferRatio, Texts::SkillValueTransferRatio},
    {DriveSpeedOnLowHP, Texts::SkillValueDriveSpeedOnLowHP},
    {Radius, Texts::SkillValueRadius},
    {ResourceCost, Texts::SkillValueResourceCost},
    {ShieldStrength, Texts::SkillValueShieldStrength},
    {HeatDissipation, Texts::SkillValueHeatDissipation},
    {DurationPerStack, Texts::SkillValueDurationPerStack},
    {ShieldReductionPerStack, Texts::SkillValueShieldReductionPerStack},
};
// Stops the build when the rows and the enum drift apart. Otherwise two swapped rows would compile
// and show a wrong label beside a right value.
static_assert(Engine::RowsFollowEnum(labels, &LabelRow::Type));

}  // namespace

std::optional<std::string> SkillValueTypeToLocalizedString(SkillDescriptionValueType type,
                                                           std::string_view resourceType) {
    // Must come before the index below: a number outside the enum would read beyond the table. The
    // caller gets an empty optional and can leave the row out.
    if (!Engine::IsDeclared(type)) return {};
    const StaticString& label = labels[static_cast<size_t>(type)].Label;
    // Only the label of `ResourceCost` takes an argument, the resource that is paid with. For
    // other types `resourceType` is ignored and may hold anything.
    return type == ResourceCost ? label(resourceType) : label();
}

// Keeps the order of the rows. The result can be shorter than the input, so an index into it
// doesn't lead back to the same row.
std::vector<LabelledValue> StringValues(SkillValueRows rows) {
    std::vector<LabelledValue> pairs;
    for (const SkillDescriptionData& row : rows) {
        const auto label = SkillValueTypeToLocalizedString(row.type, row.resourceType);
        // `label` is tested first, since it is dereferenced below. The lobby is asked about only
        // for rows that are limited to it; the others appear everywhere.
        if (!label || (row.showOnlyInLobby && !Game::Core::IsInLobby())) continue;
        // Capitals are made from the translated label, not from the English one. A label "Damage"
        // with the value "120" becomes "DAMAGE" and "<color=#9DD1FCFF>120</color>", so the value
        // is markup from here on and its length is no longer that of the visible text.
        pairs.emplace_back(Engine::ToUpperLocal(*label), "<color=#9DD1FCFF>" + row.value + "</color>");
    }
    return pairs;
}

// Two rows give "DAMAGE: ...", a line break, "RANGE: ..." and another line break, with the colour
// tags still around the values. The last line ends with a break too, and if no row is left the
// text is empty.
std::string ToString(SkillValueRows rows) {
    std::string text;
    for (const auto& [label, value] : StringValues(rows)) text += label + ": " + value + '\n';
    return text;
}

}  // namespace Vornholt::NLS
