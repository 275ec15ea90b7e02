/*
 * Fills the wide map object interfaces with constant, neutral answers, so that a derived struct
 * overrides only what it needs. Each layer builds on the one before, from a mere map object
 * through something destructible and a unit to a tank. Some answers are derived from others
 * through virtual calls, such as Forward from Rotation and the ids from Name, so overriding the
 * source changes them as well. The interfaces are virtual bases: a struct that adds another
 * interface with the same virtual base shares one copy of it, and the answers given here serve
 * both.
 */
#pragma once

#include <limits>
#include <stdexcept>
#include <string>

#include "engine/math/curve.h"
#include "game/core/objects/i_tank.h"
#include "game/core/objects/map_object_base.h"

// Map objects without server, client and specification, for the developers' arena and for tests. What they answer is
// dull; whoever cares overrides it, and says what else they are:
//
//     struct Camper : PlainUnit, ICreep {};
namespace Vornholt::Game::Core {

// Setters discard their argument, so a position written here is not read back. Whoever needs a
// place overrides getter and setter together, as ArenaUnit does.
struct PlainMapObject : MapObjectBase {
    const std::string& Name() const override { return nobody; }
    // Goes through the virtual Name, so a type with a name of its own has that as its id too.
    const std::string& SpecificationId() const override { return Name(); }
    // A reference cannot be empty and there is nothing to refer to, hence the exception.
    const MapObjectSpecification& Specification() const override { throw std::logic_error("It has no specification"); }
    VariableStorage& Variables() override { throw std::logic_error("It has no variables"); }
    // Lets a caller find out beforehand that Variables would throw.
    bool HasVariables() const override { return false; }
    Vector3 Position() const override { return {}; }
    void SetPosition(const Vector3&) override {}
    // Follows an overridden Rotation by itself; ArenaUnit gets its direction this way.
    Vector3 Forward() const override { return Rotation() * Vector3::Forward; }
    Quaternion Rotation() const override { return {}; }
    void SetRotation(const Quaternion&) override {}
    // Visible to every team, although the finer questions about being unhidden or uncovered are
    // answered with no. They are independent constants, so a test that cares must override each.
    bool IsVisible(Common::Team) const override { return true; }
    float SightRadius() const override { return 0; }
    // Larger than any finite time, so no comparison finds the life used up.
    float LifeTimeSec() const override { return std::numeric_limits<float>::infinity(); }
    bool IsUnhidden(Common::Team) const override { return false; }
    bool AnyUnhidden() const override { return false; }
    bool AnyUncovered() const override { return false; }
    bool Cloaked() const override { return false; }
    bool Detector() const override { return false; }
    bool Detected() const override { return false; }
    bool IsUncovered(Common::Team) const override { return false; }
    SceneObject* UnitObject() const override { return nullptr; }

private:
    // Static, so that the references which Name returns stay valid beyond the object, and inline,
    // so that the header can define it without a source file.
    static inline const std::string nobody;
};

// Amounts that add up are 0 and factors are 1, so neither changes a calculation: a damage of 40
// times 1 stays 40. The object has no protection and nothing is forbidden to it or to others.
struct PlainDestructibleObject : PlainMapObject, virtual IDestructibleObject {
    bool PreventCrowdControl() const override { return false; }
    bool PreventEnemyUnitSkills() const override { return false; }
    bool ImmutableAgainstHostileModifier() const override { return false; }
    bool ImmutableAgainstFriendlyModifier() const override { return false; }
    bool InterruptSkills() const override { return false; }
    bool CanHideInHideout() const override { return false; }
    // An empty span, in keeping with HasModifier, which denies every name. Override both if there
    // are to be modifiers.
    std::span<const std::shared_ptr<ModifierAttributes>> Modifiers() const override { return {}; }
    bool HasModifier(std::string_view) const override { return false; }
    // Null means that there is no such point, so callers have to check.
    const SkeletonPoint* FindSkeletonPoint(Common::SkeletonPointType) const override { return nullptr; }
    // Ignores the type of point and gives the object itself. That is null here, but a type that
    // overrides UnitObject gets its own object.
    SceneObject* GetEffectParent(Common::SkeletonPointType) const override { return UnitObject(); }

    float HullPoints() const override { return 1; }
    // Equal to HullPoints and not 0, so the share of hull left is 1 / 1 and can be computed.
    float MaxHullPoints() const override { return 1; }
    float Armor() const override { return 0; }
    float Shield() const override { return 0; }
    float Ricochet() const override { return 0; }
    float HullRepair() const override { return 0; }
    float AttackableRadius() const override { return 0; }
    float AutoAttackVulnerabilityMultiplier() const override { return 1; }
    float BasicDamageVulnerabilityMultiplier() const override { return 1; }
    float AbilityDamageVulnerabilityMultiplier() const override { return 1; }
    float PureDamageVulnerabilityMultiplier() const override { return 1; }
    bool Protected() const override { return false; }
    bool InvincibleAgainstBasicDamage() const override { return false; }
    bool InvincibleAgainstAbilityDamage() const override { return false; }
    bool InvincibleAgainstPureDamage() const override { return false; }
    bool InvincibleAgainstDischarge() const override { return false; }
    bool Invincible() const override { return false; }
    bool UntargetableByAutoAttacks() const override { return false; }
    bool UntargetableByHostileSkills() const override { return false; }
    bool UntargetableByFriendlySkills() const override { return false; }
    bool ProjectileDisjointing() const override { return false; }
    bool IgnoredByNpcs() const override { return false; }
    // Separate from IsAlive: a type that can die must override both, or it would be dead and alive
    // at once.
    bool IsDead() const override { return false; }
    bool IsAlive() const override { return true; }
    bool Unmoveable() const override { return false; }
    bool Anchored() const override { return false; }
    bool ImmuneAgainstCrits() const override { return false; }
    std::string SpecificationName() const override { return Name(); }
    uint32_t RespawnTick() const override { return 0; }
    std::shared_ptr<Core::MovementForce> MovementForce() const override { return nullptr; }
};

// A unit that neither moves nor does damage: speeds of driving and turning, accelerations, range
// and damage are all 0 until a derived type says otherwise.
struct PlainUnit : PlainDestructibleObject, virtual IUnit {
    float EnergyPoints() const override { return 0; }
    float MaxEnergyPoints() const override { return 0; }
    // A constant rather than a quotient, which would be 0 / 0 with the values above. Whoever
    // overrides the energy has to override this too.
    float NormEnergyPoints() const override { return 0; }
    float Tokens() const override { return 0; }
    float MaxTokens() const override { return 0; }
    bool ShowTokenResource() const override { return false; }
    // Returned by reference, so it needs a member that lives as long as the unit.
    const Gradient& TokenColor() const override { return tokenColor_; }
    float Damage() const override { return 0; }
    float ArmorPenetration() const override { return 0; }
    float ShieldPentration() const override { return 0; }
    // The attack timings are 1 instead of 0, so that a division by one of them stays finite.
    float BaseAttackTime() const override { return 1; }
    float AttackDelay() const override { return 1; }
    float AttackSpeed() const override { return 1; }
    float MaxAttackSpeed() const override { return 1; }
    float AttackRange() const override { return 0; }
    float DriveSpeed() const override { return 0; }
    float MaxAccelerationMagnitudeMoS2() const override { return 0; }
    float MaxDecelerationMagnitudeMoS2() const override { return 0; }
    float TurnSpeed() const override { return 0; }
    float TraverseSpeedDPS() const override { return 0; }
    float EnergyRecharge() const override { return 0; }
    float CriticalHitChance() const override { return 0; }
    float CriticalDamage() const override { return 0; }
    float HullDrain() const override { return 0; }
    float EnergyDrain() const override { return 0; }
    float AbilityDamageMultiplier() const override { return 1; }
    float CooldownReduction() const override { return 0; }
    bool IgnoreUnitCollisions() const override { return false; }
    bool IgnoreEnemyRicochet() const override { return false; }
    bool Immobilized() const override { return false; }
    bool AutoAttacksDisabled() const override { return false; }
    bool CastsDisabled() const override { return false; }
    bool SkillUserInputDisabled() const override { return false; }
    bool RecallDisabled() const override { return false; }
    bool InterruptRecall() const override { return false; }
    // Null, since a plain unit has no motors; callers must be ready for that.
    IMovementMotor* MovementMotor() const override { return nullptr; }

private:
    Gradient tokenColor_;
};

// Stands for a connected human player without credits, kills or level, whose input is not
// restricted.
struct PlainTank : PlainUnit, virtual ITank {
    bool PlayerIsConnected() const override { return true; }
    bool IsBot() const override { return false; }
    float Credits() const override { return 0; }
    float AccumulatedCredits() const override { return 0; }
    // Like the country code below, this repeats Name, because a reference to some lasting string
    // is needed.
    const std::string& TankId() const override { return Name(); }
    const std::string& PlayerCountryCode() const override { return Name(); }
    // The value-initialized role, not one chosen for a purpose; override it where the role
    // matters.
    Common::TankRole TankRole() const override { return {}; }
    uint32_t BuybackCooldowntick() const override { return 0; }
    uint32_t BuybackCost() const override { return 0; }
    int32_t Level() const override { return 0; }
    int32_t Kills() const override { return 0; }
    int32_t Deaths() const override { return 0; }
    int32_t Assists() const override { return 0; }
    bool AccessoriesDisabled() const override { return false; }
    bool InterruptAccessories() const override { return false; }
    bool MovementUserInputDisabled() const override { return false; }
    bool AttackUserInputDisabled() const override { return false; }
};

}  // namespace Vornholt::Game::Core
