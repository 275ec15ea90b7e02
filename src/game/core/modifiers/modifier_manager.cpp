/*
 * Sums up what all active modifiers do to an object in one UnitAttributeModifier. Two tables,
 * indexed by enum value, translate the entries of the modifier specifications into members of that
 * result. A first pass sets flags and adds the fixed changes; a second, needed only if some entry
 * has multipliers, works out shares of the object's own values plus those fixed changes and merges
 * them at the end. Nothing is kept between calls.
 */
#include "game/core/modifiers/modifier_manager.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>

#include "game/core/modifiers/modifier_specification.h"
#include "game/core/objects/i_map_object.h"
#include "game/core/records/unit_specification.h"

namespace Vornholt::Game::Core {

namespace {

using Modified = UnitAttributeModifier;
using Object = ModifiableObjectSpecification;
using Unit = UnitSpecification;

/// What an object is, each kind with the attributes of the ones before.
enum Kind { Modifiable, Destructible, Movable };

// A type without a specialisation counts as the lowest kind. A further specification class with
// attributes of its own needs one, or they would be read on objects that lack them.
template <class Specification>
constexpr Kind KindOf = Modifiable;
template <>
constexpr Kind KindOf<DestructibleObjectSpecification> = Destructible;
template <>
constexpr Kind KindOf<UnitSpecification> = Movable;

struct Attribute {
    AttributeType Type;
    float Modified::*Increase;
    /// The least kind of object that has the attribute; for all others it is nothing.
    Kind Least = Destructible;
    /// What the object has of itself. Without it the attribute is a factor, which is 1.
    float Object::*Own = nullptr;

    constexpr Attribute(AttributeType type, float Modified::*factor) : Type(type), Increase(factor) {}
    // A member pointer such as &Unit::Armor has the type of the class that declares the member,
    // which need not be Unit itself. Specification is thus the declaring class, and Least follows
    // from it without standing in the table. The cast lets all rows share one pointer type, but
    // Own may then be applied only to an object whose kind is at least Least.
    template <class Specification>
    constexpr Attribute(AttributeType type, float Modified::*increase, float Specification::*own)
        : Type(type), Increase(increase), Least(KindOf<Specification>), Own(static_cast<float Object::*>(own)) {}
};

constexpr Attribute attributes[] = {
    {AttributeType::HullPoints, &Modified::InreasedHullPoints, &Unit::HullPoints},
    {AttributeType::EnergyPoints, &Modified::InreasedEnergyPoints, &Unit::EnergyPoints},
    {AttributeType::Damage, &Modified::InreasedDamage, &Unit::Damage},
    {AttributeType::Armor, &Modified::InreasedArmor, &Unit::Armor},
    {AttributeType::Shield, &Modified::InreasedShield, &Unit::Shield},
    {AttributeType::Ricochet, &Modified::InreasedRicochet, &Unit::Ricochet},
    {AttributeType::ArmorPenetration, &Modified::InreasedArmorPenetration, &Unit::ArmorPenetration},
    {AttributeType::ShieldPentration, &Modified::InreasedShieldPentration, &Unit::ShieldPentration},
    {AttributeType::AttackSpeed, &Modified::InreasedAttackSpeed, &Unit::AttackSpeed},
    {AttributeType::AttackRange, &Modified::InreasedAttackRange, &Unit::AttackRange},
    {AttributeType::DriveSpeed, &Modified::InreasedDriveSpeed, &Unit::DriveSpeed},
    {AttributeType::TurnSpeed, &Modified::InreasedTurnSpeed, &Unit::TurnSpeed},
    {AttributeType::TraverseSpeed, &Modified::InreasedTraverseSpeed, &Unit::TraverseSpeedDPS},
    {AttributeType::HullRepair, &Modified::InreasedHullRepair, &Unit::HullRepair},
    {AttributeType::EnergyRecharge, &Modified::InreasedEnergyRecharge, &Unit::EnergyRecharge},
    {AttributeType::CriticalHitChance, &Modified::InreasedCriticalHitChance, &Unit::CriticalHitChance},
    {AttributeType::CriticalDamage, &Modified::InreasedCriticalDamage, &Unit::CriticalDamage},
    {AttributeType::HullDrain, &Modified::InreasedHullDrain, &Unit::HullDrain},
    {AttributeType::EnergyDrain, &Modified::InreasedEnergyDrain, &Unit::EnergyDrain},
    {AttributeType::AbilityDamageMultiplier, &Modified::InreasedAbilityDamageMultiplier,
     &Unit::AbilityDamageMultiplier},
    {AttributeType::CooldownReduction, &Modified::InreasedCooldownReduction, &Unit::CooldownReduction},
    {AttributeType::SightRadius, &Modified::InreasedSightRadius, &Unit::SightRadius},
    {AttributeType::BasicDamageVulnerabilityMultiplier, &Modified::BasicDamageVulnerabilityMultiplier},
    {AttributeType::AbilityDamageVulnerabilityMultiplier, &Modified::AbilityDamageVulnerabilityMultiplier},
    {AttributeType::PureDamageVulnerabilityMultiplier, &Modified::PureDamageVulnerabilityMultiplier},
    {AttributeType::AutoAttackVulnerabilityMultiplier, &Modified::AutoAttackVulnerabilityMultiplier},
};
// RowOf takes the enum value as an index, so a row out of enum order would change the wrong
// attribute.
static_assert(Engine::RowsFollowEnum(attributes, &Attribute::Type));

using Flag = BoolAttributedModifierEntry;

// An entry can set up to seven members, as Disabled does. Unused places are null and come last,
// because the loop that sets the flags stops at the first null.
struct FlagRow {
    Flag Entry;
    std::array<bool Modified::*, 7> Sets;
};

constexpr FlagRow flags[] = {
    {Flag::Cloaked, {&Modified::Cloaked}},
    {Flag::Detector, {&Modified::Detector}},
    {Flag::Unmoveable, {&Modified::Unmoveable}},
    {Flag::Protected, {&Modified::Protected}},
    {Flag::Uncovered,
     {&Modified::UncoveredTeam1, &Modified::UncoveredTeam2, &Modified::UncoveredTeamAI,
      &Modified::UncoveredTeamNeutral}},
    {Flag::InvincibleAgainstBasicDamage, {&Modified::InvincibleAgainstBasicDamage}},
    {Flag::InvincibleAgainstAbilityDamage, {&Modified::InvincibleAgainstAbilityDamage}},
    {Flag::InvincibleAgainstPureDamage, {&Modified::InvincibleAgainstPureDamage}},
    {Flag::InvincibleAgainstDischarge, {&Modified::InvincibleAgainstDischarge}},
    {Flag::ImmutableAgainstHostileModifier, {&Modified::ImmutableAgainstHostileModifier}},
    {Flag::ImmutableAgainstFriendlyModifier, {&Modified::ImmutableAgainstFriendlyModifier}},
    {Flag::IgnoreUnitCollisions, {&Modified::IgnoreUnitCollisions}},
    {Flag::UntargetableByAutoAttacks, {&Modified::UntargetableByAutoAttacks}},
    {Flag::UntargetableByHostileSkills, {&Modified::UntargetableByHostileSkills}},
    {Flag::UntargetableByFriendlySkills, {&Modified::UntargetableByFriendlySkills}},
    {Flag::Immobilized, {&Modified::Immobilized}},
    {Flag::AutoAttacksDisabled, {&Modified::AutoAttacksDisabled}},
    {Flag::CastsDisabled, {&Modified::CastsDisabled}},
    {Flag::Detected, {&Modified::Detected}},
    {Flag::ProjectileDisjointing, {&Modified::ProjectileDisjointing}},
    {Flag::Unhidden,
     {&Modified::UnhiddenTeam1, &Modified::UnhiddenTeam2, &Modified::UnhiddenTeamAI, &Modified::UnhiddenTeamNeutral}},
    {Flag::MovementUserInputDisabled, {&Modified::MovementUserInputDisabled}},
    {Flag::SkillUserInputDisabled, {&Modified::SkillUserInputDisabled}},
    {Flag::AttackUserInputDisabled, {&Modified::AttackUserInputDisabled}},
    {Flag::Anchored, {&Modified::Anchored}},
    {Flag::InterruptSkills, {&Modified::InterruptSkills}},
    {Flag::AccessoriesDisabled, {&Modified::AccessoriesDisabled}},
    {Flag::RecallDisabled, {&Modified::RecallDisabled}},
    {Flag::Disabled,
     {&Modified::AutoAttacksDisabled, &Modified::CastsDisabled, &Modified::Immobilized, &Modified::AccessoriesDisabled,
      &Modified::RecallDisabled, &Modified::InterruptSkills, &Modified::InterruptRecall}},
    {Flag::PreventCrowdControl, {&Modified::PreventCrowdControl}},
    {Flag::PreventEnemyUnitSkills, {&Modified::PreventEnemyUnitSkills}},
    {Flag::IgnoreEnemyRicochet, {&Modified::IgnoreEnemyRicochet}},
    {Flag::UncoveredTeam1, {&Modified::UncoveredTeam1}},
    {Flag::UnhiddenTeam1, {&Modified::UnhiddenTeam1}},
    {Flag::UncoveredTeam2, {&Modified::UncoveredTeam2}},
    {Flag::UnhiddenTeam2, {&Modified::UnhiddenTeam2}},
    {Flag::UncoveredAI, {&Modified::UncoveredTeamAI}},
    {Flag::UnhiddenAI, {&Modified::UnhiddenTeamAI}},
    {Flag::InterruptRecall, {&Modified::InterruptRecall}},
    {Flag::InterruptAccessories, {&Modified::InterruptAccessories}},
    {Flag::InterruptAll, {&Modified::InterruptSkills, &Modified::InterruptRecall, &Modified::InterruptAccessories}},
};
static_assert(Engine::RowsFollowEnum(flags, &FlagRow::Entry));

template <class Row, size_t Size, class Entry>
const Row& RowOf(const Row (&rows)[Size], Entry entry, const char* kind) {
    // The cast turns a negative value into a very large one, so that one comparison rejects both
    // ends. For an attribute of -1 the message is "float modifier not supported: -1".
    if (static_cast<size_t>(entry) < Size) return rows[static_cast<size_t>(entry)];
    throw std::logic_error(kind + (" modifier not supported: " + std::to_string(static_cast<int32_t>(entry))));
}

const Attribute& RowOf(AttributeType attribute) { return RowOf(attributes, attribute, "float"); }

void Add(Modified& to, AttributeType attribute, float value) {
    float& increase = to.*RowOf(attribute).Increase;
    // Ricochet is a chance, so changes combine through the chance that none of them applies: 0.2
    // and 0.5 give 1 - 0.8 * 0.5 = 0.6, not 0.7. From the initial 0, the first value is taken as
    // it is.
    increase = attribute == AttributeType::Ricochet ? 1 - (1 - increase) * (1 - value) : increase + value;
}

/// Adds what comes from one modifier; who repairs is noted in the result.
void Add(Modified& to, Modified& result, AttributeType attribute, float value, const ModifierAttributes& modifier) {
    Add(to, attribute, value);
    // Repair without a source still counts in the total, but nobody is listed for it. Otherwise
    // each source has one entry: 5 and then 3 from the same object are noted as 8.
    if (attribute != AttributeType::HullRepair || !modifier.Source) return;
    auto& sources = result.IncreasedHullRepairMapObjectsWithValue;
    const auto known = std::ranges::find(sources, modifier.Source, [](const auto& entry) { return entry.first; });
    if (known != sources.end()) {
        known->second += value;
    } else {
        sources.emplace_back(modifier.Source, value);
    }
}

/// What the multipliers of one entry give on an object with these fixed changes.
float Multiplied(const FloatAttributeModifierEntry& entry, const Object& object, Kind kind, const Modified& fixed,
                 float stacks) {
    // For attributes other than Ricochet, an own value of 100, a fixed increase of 20, a
    // multiplier of 0.1 and 2 stacks give 0.1 * (100 + 20) * 2 = 24.
    float sum = 0;
    for (const FloatAttributedMultiplierEntry& part : entry.MultiplierList) {
        const Attribute& attribute = RowOf(part.MultiplierAttribute);
        // This has to come before Own is read: an object of a lower kind does not have the member,
        // and reading it would be undefined behaviour. Such a part adds nothing.
        if (kind < attribute.Least) continue;
        const float own = attribute.Own ? object.*attribute.Own : 1, increase = fixed.*attribute.Increase;
        sum += part.MultiplierAttribute == AttributeType::Ricochet
                   ? part.Multiplier * (1 - (1 - own) * (1 - increase * stacks))
                   : part.Multiplier * (own + increase) * stacks;
    }
    return sum;
}

bool OfTeam(const Modified& modified, Common::Team team, std::array<bool Modified::*, 4> flagOfTeam) {
    // The team's number picks the member, so both callers must list the four in the order of the
    // values of Common::Team. A number past the fourth gives false.
    const auto index = static_cast<size_t>(team);
    return index < flagOfTeam.size() && modified.*flagOfTeam[index];
}

}  // namespace

bool UnitAttributeModifier::IsUncovered(Common::Team team) const {
    return OfTeam(*this, team,
                  {&Modified::UncoveredTeamNeutral, &Modified::UncoveredTeamAI, &Modified::UncoveredTeam1,
                   &Modified::UncoveredTeam2});
}

bool UnitAttributeModifier::IsUnhidden(Common::Team team) const {
    return OfTeam(*this, team,
                  {&Modified::UnhiddenTeamNeutral, &Modified::UnhiddenTeamAI, &Modified::UnhiddenTeam1,
                   &Modified::UnhiddenTeam2});
}

// Every pointer in the span must be set, since it is dereferenced. Without modifiers the result is
// all zeros and false. Apart from float rounding, the order of the modifiers decides only the
// order of the repair sources.
UnitAttributeModifier ModifierManager::DetermineUnitAttributeModifier(
    const ModifiableObjectSpecification& specification,
    std::span<const std::shared_ptr<ModifierAttributes>> modifiers) {
    Modified result;
    bool hasMultipliers = false;
    for (const auto& modifier : modifiers) {
        for (const auto flag : modifier->Specification.GetBoolAttributeModifiers(modifier->Level)) {
            for (bool Modified::*member : RowOf(flags, flag, "bool").Sets) {
                if (!member) break;
                // Flags are never taken back, so one modifier is enough to set one, whatever its
                // number of stacks.
                result.*member = true;
            }
        }
        const auto stacks = float(modifier->CurrentStacks);
        for (const auto& entry : modifier->Specification.GetFloatAttributeModifiers(modifier->Level)) {
            hasMultipliers |= !entry.MultiplierList.empty();
            // Stacks scale the value before it is merged: 3 stacks of 10 Damage add 30. The result
            // is passed twice because in this pass it takes both the increase and the repair
            // source.
            Add(result, result, entry.Attribute, entry.FixValue * stacks, *modifier);
        }
    }
    if (!hasMultipliers) return result;

    // Multipliers scale the fixed changes of all modifiers, but not each other.
    const Kind kind = dynamic_cast<const UnitSpecification*>(&specification)                 ? Movable
                      : dynamic_cast<const DestructibleObjectSpecification*>(&specification) ? Destructible
                                                                                             : Modifiable;
    // Kept apart so that no share enters the base of another. With Damage 100, a fixed 50 and
    // multipliers of 0.1 and 0.2 on Damage at one stack each, the shares are 15 and 30 in either
    // order, and the final increase is 95.
    Modified proportional;
    for (const auto& modifier : modifiers) {
        const auto stacks = float(modifier->CurrentStacks);
        for (const auto& entry : modifier->Specification.GetFloatAttributeModifiers(modifier->Level)) {
            if (entry.MultiplierList.empty()) continue;
            // Of the result, only the list of repair sources is written here. Its increases stay
            // as the first pass left them, so Multiplied reads the same values for each modifier.
            Add(proportional, result, entry.Attribute, Multiplied(entry, specification, kind, result, stacks),
                *modifier);
        }
    }
    for (const Engine::EnumMember& member : Engine::MembersOf<AttributeType>) {
        const auto attribute = static_cast<AttributeType>(member.Value);
        // This Add notes no repair sources: the loop above has entered them already, and a second
        // time would double their share. A plain sum would not do, as Ricochet needs its chance
        // rule here too.
        Add(result, attribute, proportional.*RowOf(attribute).Increase);
    }
    return result;
}

}  // namespace Vornholt::Game::Core
