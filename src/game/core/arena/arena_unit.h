/*
 * Provides a unit that motors can move and aim without a match around it. The getters for driving,
 * aiming, life and visibility read `Now` at each call, so a value written there counts from the
 * next read, with no setter or notification. Most of the remaining interface answers with
 * constants that stand for a plain unit without modifiers, energy or attacks. Motors come from a
 * model through SetUpMotors, which must run before Motor is asked for one.
 */
#pragma once

#include <map>
#include <vector>

#include "engine/math/curve.h"
#include "game/core/models/model_components.h"
#include "game/core/motors/i_movement_motor.h"
#include "game/core/objects/i_unit.h"
#include "game/core/objects/map_object_base.h"

namespace Vornholt::Game::Core {

/// A unit without server, client and specification, to drive about: for the developers' arena and for tests. What a
/// match would make of its specification, modifiers and skills, others write into `Now`.
class ArenaUnit final : public MapObjectBase, public virtual IUnit {
public:
    // The defaults describe a living, visible unit that nothing holds in place. Each flag stands
    // alone: setting Immobilized, for example, changes neither Anchored nor Unmoveable.
    struct Condition {
        float DriveSpeed = 12, TurnSpeed = 120, TraverseSpeedDPS = 180;
        float AttackRange = 30, AttackableRadius = 0;
        // Braking may be twice as strong as speeding up. At the full limits, a speed of 12 takes
        // 12 / 15 = 0.8 to reach and 12 / 30 = 0.4 to lose.
        float MaxAccelerationMagnitudeMoS2 = 15, MaxDecelerationMagnitudeMoS2 = 30;
        bool Immobilized = false, Anchored = false, Unmoveable = false, IgnoreUnitCollisions = false;
        bool IsDead = false, IsVisible = true;
        // Null by default, which means no force. The type needs its Core:: here because the member
        // has the same name.
        std::shared_ptr<Core::MovementForce> MovementForce;
    };
    Condition Now;
    // Pointers to these elements become invalid when the vector grows, so fill it before holding
    // on to a point.
    std::vector<SkeletonPoint> Skeleton;

    explicit ArenaUnit(SceneObject& object);

    /// The motors that a model asks for, in place of the old ones. The model belongs below the unit's object.
    void SetUpMotors(const SceneObject& model, IMapService& mapService);
    void DropMotors();
    // Throws std::out_of_range if there is no motor for this system, as before SetUpMotors. The
    // reference does not keep the motor alive, so do not hold it across a change of motors.
    UnitTargetingMotor& Motor(Common::TargetingSystem system) const { return *motors_.at(system); }
    void SimulateNextTick(uint32_t tick);

    Vector3 Position() const override;
    void SetPosition(const Vector3& position) override;
    // Derived from the rotation at each call, so SetRotation is enough to change it, and there is
    // no second direction to keep in step.
    Vector3 Forward() const override { return Rotation() * Vector3::Forward; }
    Quaternion Rotation() const override;
    void SetRotation(const Quaternion& rotation) override;
    SceneObject* UnitObject() const override { return object_.Get(); }
    const SkeletonPoint* FindSkeletonPoint(Common::SkeletonPointType type) const override;
    // Null as long as no movement motor is set, so callers have to test it. The pointer does not
    // own the motor.
    IMovementMotor* MovementMotor() const override { return movementMotor_.get(); }

    float DriveSpeed() const override { return Now.DriveSpeed; }
    float TurnSpeed() const override { return Now.TurnSpeed; }
    float TraverseSpeedDPS() const override { return Now.TraverseSpeedDPS; }
    float AttackRange() const override { return Now.AttackRange; }
    float AttackableRadius() const override { return Now.AttackableRadius; }
    float MaxAccelerationMagnitudeMoS2() const override { return Now.MaxAccelerationMagnitudeMoS2; }
    float MaxDecelerationMagnitudeMoS2() const override { return Now.MaxDecelerationMagnitudeMoS2; }
    bool Immobilized() const override { return Now.Immobilized; }
    bool Anchored() const override { return Now.Anchored; }
    bool Unmoveable() const override { return Now.Unmoveable; }
    bool IgnoreUnitCollisions() const override { return Now.IgnoreUnitCollisions; }
    bool IsDead() const override { return Now.IsDead; }
    // Derived from the same flag as IsDead, so the two cannot contradict each other. Hull points
    // play no part: they stay at 1 for a dead unit too.
    bool IsAlive() const override { return !Now.IsDead; }
    // The team is ignored: the unit is visible to all teams or to none.
    bool IsVisible(Common::Team) const override { return Now.IsVisible; }
    // Returns a shared pointer, so a force in use survives when `Now` gets another one.
    std::shared_ptr<Core::MovementForce> MovementForce() const override { return Now.MovementForce; }

    // What an arena does without.
    const std::string& SpecificationId() const override;
    const MapObjectSpecification& Specification() const override;
    const std::string& Name() const override;
    VariableStorage& Variables() override;
    // Variables returns a reference and so cannot answer "none"; this is how a caller learns that
    // there are none to use.
    bool HasVariables() const override { return false; }
    float SightRadius() const override { return 0; }
    // Infinity, so that a comparison of any finite age with it never finds the unit expired.
    float LifeTimeSec() const override { return std::numeric_limits<float>::infinity(); }
    // These answers are independent of Now.IsVisible, which alone decides what IsVisible returns.
    bool IsUnhidden(Common::Team) const override { return false; }
    bool AnyUnhidden() const override { return false; }
    bool AnyUncovered() const override { return false; }
    bool Cloaked() const override { return false; }
    bool Detector() const override { return false; }
    bool Detected() const override { return false; }
    bool IsUncovered(Common::Team) const override { return false; }

    bool PreventCrowdControl() const override { return false; }
    bool PreventEnemyUnitSkills() const override { return false; }
    bool ImmutableAgainstHostileModifier() const override { return false; }
    bool ImmutableAgainstFriendlyModifier() const override { return false; }
    bool InterruptSkills() const override { return false; }
    bool CanHideInHideout() const override { return false; }
    // An empty span, so loops over the modifiers do nothing, in agreement with HasModifier.
    std::span<const std::shared_ptr<ModifierAttributes>> Modifiers() const override { return {}; }
    bool HasModifier(std::string_view) const override { return false; }
    // Effects hang on the unit's own object for every type of point; Skeleton is not consulted.
    SceneObject* GetEffectParent(Common::SkeletonPointType) const override { return object_.Get(); }

    // Constant, so damage leaves no trace here; to make the unit dead, set Now.IsDead. One of one
    // also keeps the ratio at 1, without a division by zero.
    float HullPoints() const override { return 1; }
    float MaxHullPoints() const override { return 1; }
    float Armor() const override { return 0; }
    float Shield() const override { return 0; }
    float Ricochet() const override { return 0; }
    float HullRepair() const override { return 0; }
    // One is neutral for a factor: damage of 100 stays 100. Zero here would cancel all damage.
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
    bool ImmuneAgainstCrits() const override { return false; }
    std::string SpecificationName() const override { return {}; }
    uint32_t RespawnTick() const override { return 0; }

    float EnergyPoints() const override { return 0; }
    float MaxEnergyPoints() const override { return 0; }
    // A constant rather than a quotient: with 0 of 0 points, a division would give NaN.
    float NormEnergyPoints() const override { return 0; }
    float Tokens() const override { return 0; }
    float MaxTokens() const override { return 0; }
    bool ShowTokenResource() const override { return false; }
    const Gradient& TokenColor() const override;
    float Damage() const override { return 0; }
    float ArmorPenetration() const override { return 0; }
    float ShieldPentration() const override { return 0; }
    // The attack values are plain zeros, so code that divides by an attack time or speed has to
    // handle zero before it is given this unit.
    float BaseAttackTime() const override { return 0; }
    float AttackDelay() const override { return 0; }
    float AttackSpeed() const override { return 0; }
    float MaxAttackSpeed() const override { return 0; }
    float EnergyRecharge() const override { return 0; }
    float CriticalHitChance() const override { return 0; }
    float CriticalDamage() const override { return 0; }
    float HullDrain() const override { return 0; }
    float EnergyDrain() const override { return 0; }
    // Zero, unlike the vulnerability factors above, which are 1: whatever is multiplied by it
    // becomes 0, in line with a Damage of 0.
    float AbilityDamageMultiplier() const override { return 0; }
    float CooldownReduction() const override { return 0; }
    bool IgnoreEnemyRicochet() const override { return false; }
    bool AutoAttacksDisabled() const override { return false; }
    bool CastsDisabled() const override { return false; }
    bool SkillUserInputDisabled() const override { return false; }
    bool RecallDisabled() const override { return false; }
    bool InterruptRecall() const override { return false; }

private:
    // Const, so the unit stays with one object for life; UnitObject and GetEffectParent both hand
    // it out.
    const Engine::Ref<SceneObject> object_;
    std::map<Common::TargetingSystem, std::shared_ptr<UnitTargetingMotor>> motors_;
    // Shares ownership with the entry in motors_, so the motor ends only when both have let go of
    // it.
    std::shared_ptr<IMovementMotor> movementMotor_;  // one of them
};

}  // namespace Vornholt::Game::Core
