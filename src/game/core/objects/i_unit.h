/*
 * Offers the combat, resource and driving values of a unit, together with flags that forbid single
 * actions. The movement motor reads driving values and flags afresh while it updates, so a changed
 * answer takes effect without a notice to the motor.
 */
#pragma once

#include "game/core/objects/i_destructible_object.h"

namespace Vornholt::Game::Core {

struct IMovementMotor;

/// Moves, attacks and uses skills.
struct IUnit : virtual IDestructibleObject {
    virtual float EnergyPoints() const = 0;
    virtual float MaxEnergyPoints() const = 0;
    virtual float NormEnergyPoints() const = 0;
    virtual float Tokens() const = 0;
    virtual float MaxTokens() const = 0;
    virtual bool ShowTokenResource() const = 0;
    virtual const Gradient& TokenColor() const = 0;

    virtual float Damage() const = 0;
    virtual float ArmorPenetration() const = 0;
    virtual float ShieldPentration() const = 0;
    virtual float BaseAttackTime() const = 0;
    virtual float AttackDelay() const = 0;
    virtual float AttackSpeed() const = 0;
    virtual float MaxAttackSpeed() const = 0;
    virtual float AttackRange() const = 0;
    /// Metres per second; 0 or less cannot drive.
    virtual float DriveSpeed() const = 0;
    virtual float MaxAccelerationMagnitudeMoS2() const = 0;
    // Must be above 0 for a unit that moves, since the motor divides the speed by it to find the
    // stopping point.
    virtual float MaxDecelerationMagnitudeMoS2() const = 0;
    /// Degrees per second, of the hull and of the turret.
    virtual float TurnSpeed() const = 0;
    virtual float TraverseSpeedDPS() const = 0;
    virtual float EnergyRecharge() const = 0;
    virtual float CriticalHitChance() const = 0;
    virtual float CriticalDamage() const = 0;
    virtual float HullDrain() const = 0;
    virtual float EnergyDrain() const = 0;
    virtual float AbilityDamageMultiplier() const = 0;
    virtual float CooldownReduction() const = 0;

    // While true, the motor switches its own collider off and skips pushing the unit out of
    // others.
    virtual bool IgnoreUnitCollisions() const = 0;
    virtual bool IgnoreEnemyRicochet() const = 0;
    // Holds the unit still, except during a forced movement.
    virtual bool Immobilized() const = 0;
    virtual bool AutoAttacksDisabled() const = 0;
    virtual bool CastsDisabled() const = 0;
    virtual bool SkillUserInputDisabled() const = 0;
    virtual bool RecallDisabled() const = 0;
    virtual bool InterruptRecall() const = 0;

    virtual IMovementMotor* MovementMotor() const = 0;

    IUnit* AsUnit() final { return this; }
};

}  // namespace Vornholt::Game::Core
