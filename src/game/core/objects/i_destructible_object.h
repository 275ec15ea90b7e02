#pragma once

#include "game/core/objects/i_modifiable_object.h"

namespace Vornholt::Game::Core {

struct MovementForce;

/// Has hull points and can die.
struct IDestructibleObject : virtual IModifiableObject {
    virtual float HullPoints() const = 0;
    virtual float MaxHullPoints() const = 0;
    virtual float Armor() const = 0;
    virtual float Shield() const = 0;
    virtual float Ricochet() const = 0;
    virtual float HullRepair() const = 0;
    /// Metres, added to an attacker's range.
    virtual float AttackableRadius() const = 0;
    virtual float AutoAttackVulnerabilityMultiplier() const = 0;
    virtual float BasicDamageVulnerabilityMultiplier() const = 0;
    virtual float AbilityDamageVulnerabilityMultiplier() const = 0;
    virtual float PureDamageVulnerabilityMultiplier() const = 0;

    virtual bool Protected() const = 0;
    virtual bool InvincibleAgainstBasicDamage() const = 0;
    virtual bool InvincibleAgainstAbilityDamage() const = 0;
    virtual bool InvincibleAgainstPureDamage() const = 0;
    virtual bool InvincibleAgainstDischarge() const = 0;
    virtual bool Invincible() const = 0;
    virtual bool UntargetableByAutoAttacks() const = 0;
    virtual bool UntargetableByHostileSkills() const = 0;
    virtual bool UntargetableByFriendlySkills() const = 0;
    virtual bool ProjectileDisjointing() const = 0;
    virtual bool IgnoredByNpcs() const = 0;
    virtual bool IsDead() const = 0;
    virtual bool IsAlive() const = 0;
    /// Motors move no unit that is unmoveable or anchored.
    virtual bool Unmoveable() const = 0;
    virtual bool Anchored() const = 0;
    virtual bool ImmuneAgainstCrits() const = 0;

    virtual std::string SpecificationName() const = 0;
    virtual uint32_t RespawnTick() const = 0;
    /// The movement that a skill imposes on the object now, or none. Motors write its completion.
    virtual std::shared_ptr<Core::MovementForce> MovementForce() const = 0;

    IDestructibleObject* AsDestructible() final { return this; }
};

}  // namespace Vornholt::Game::Core
