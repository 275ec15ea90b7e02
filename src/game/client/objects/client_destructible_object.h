/*
 * Mirrors on the client a map object that has hull points, can die and can come back. Its combat
 * values are worked out at every call from two sources, the fixed specification and `modified_`,
 * the result that the base class rebuilds whenever modifiers change, so nothing here has to be
 * refreshed after such a change. Hull points, the respawn tick and the movement force are stored
 * instead. Life and death follow from the hull points alone.
 */
#pragma once

#include "game/client/objects/client_modifiable_object.h"
#include "game/core/objects/i_destructible_object.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct ApplyMovementForce;
struct DestructibleObjectState;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

/// It begins with 0 hull points, so its first state from the server is a revive.
class ClientDestructibleObject : public ClientModifiableObject, public virtual Core::IDestructibleObject {
public:
    ClientDestructibleObject(ClientMapService& mapService, const Core::DestructibleObjectSpecification& specification);

    Engine::Event<ClientDestructibleObject&> OnRevive, OnDeath;

    const Core::DestructibleObjectSpecification& Specification() const override { return specification_; }
    std::string SpecificationName() const override;
    Engine::Sprite* IconTexture() const { return specification_.IconTexture.Get(); }
    /// The scale of a marker that lies around it.
    const Vector3& IndicatorScaleValue() const { return specification_.IndicatorScaleValue; }

    float HullPoints() const override { return hullPoints_; }
    /// Dies or revives when the value passes 0.
    void SetHullPoints(float hullPoints);
    // No separate flag for death exists that could disagree with the hull points. Exactly 0 counts
    // as dead.
    bool IsDead() const override { return hullPoints_ <= 0; }
    bool IsAlive() const override { return !IsDead(); }
    // By default a unit drawn as a mere `VisibleDummy` has no bar, since `Visible()` holds in the
    // highest state alone.
    virtual bool ShowsHealthBar() const { return Visible(); }
    uint32_t RespawnTick() const override { return respawnTick_; }
    std::shared_ptr<Core::MovementForce> MovementForce() const override { return movementForce_; }

    // Bonuses are added flat: 500 from the specification and 100 from modifiers make 600.
    float MaxHullPoints() const override { return specification_.MaxHullPoints + modified_.InreasedHullPoints; }
    float Armor() const override { return specification_.Armor + modified_.InreasedArmor; }
    float Shield() const override { return specification_.Shield + modified_.InreasedShield; }
    // Joins the two shares so that together they cannot pass 1: 0.2 and 0.5 make 1 - 0.8 * 0.5 =
    // 0.6, not 0.7. This holds as long as both lie between 0 and 1.
    float Ricochet() const override { return 1 - (1 - specification_.Ricochet) * (1 - modified_.InreasedRicochet); }
    float HullRepair() const override {
        // Modifiers may outweigh the base value, and the floor keeps the repair from going
        // negative: 5 with -8 gives 0, not -3.
        return std::max(specification_.HullRepair + modified_.InreasedHullRepair, 0.f);
    }
    float AttackableRadius() const override { return specification_.AttackableRadius; }
    // Modifiers hold the difference from 1, so 0 leaves the damage as it is and 0.25 adds a
    // quarter. The three multipliers below work likewise.
    float AutoAttackVulnerabilityMultiplier() const override { return 1 + modified_.AutoAttackVulnerabilityMultiplier; }
    float BasicDamageVulnerabilityMultiplier() const override {
        return 1 + modified_.BasicDamageVulnerabilityMultiplier;
    }
    float AbilityDamageVulnerabilityMultiplier() const override {
        return 1 + modified_.AbilityDamageVulnerabilityMultiplier;
    }
    float PureDamageVulnerabilityMultiplier() const override { return 1 + modified_.PureDamageVulnerabilityMultiplier; }

    // Either source is enough, here and in the flags below that join both: a modifier can grant
    // such a flag, but cannot take away one that the specification sets.
    bool Protected() const override { return specification_.Protected || modified_.Protected; }
    bool InvincibleAgainstBasicDamage() const override {
        return specification_.InvincibleAgainstBasicDamage || modified_.InvincibleAgainstBasicDamage;
    }
    bool InvincibleAgainstAbilityDamage() const override {
        return specification_.InvincibleAgainstAbilityDamage || modified_.InvincibleAgainstAbilityDamage;
    }
    bool InvincibleAgainstPureDamage() const override {
        return specification_.InvincibleAgainstPureDamage || modified_.InvincibleAgainstPureDamage;
    }
    bool InvincibleAgainstDischarge() const override {
        return specification_.InvincibleAgainstDischarge || modified_.InvincibleAgainstDischarge;
    }
    bool UntargetableByAutoAttacks() const override {
        return specification_.UntargetableByAutoAttacks || modified_.UntargetableByAutoAttacks;
    }
    bool UntargetableByHostileSkills() const override {
        return specification_.UntargetableByHostileSkills || modified_.UntargetableByHostileSkills;
    }
    bool UntargetableByFriendlySkills() const override {
        return specification_.UntargetableByFriendlySkills || modified_.UntargetableByFriendlySkills;
    }
    bool Unmoveable() const override { return specification_.Unmoveable || modified_.Unmoveable; }
    bool Invincible() const override {
        // Discharge is left out, so an object that is invincible by this test may still be open to
        // it.
        return InvincibleAgainstBasicDamage() && InvincibleAgainstPureDamage() && InvincibleAgainstAbilityDamage();
    }
    // This flag and the next come from modifiers alone, the two after them from the specification
    // alone.
    bool ProjectileDisjointing() const override { return modified_.ProjectileDisjointing; }
    bool Anchored() const override { return modified_.Anchored; }
    bool IgnoredByNpcs() const override { return specification_.IgnoredByNpcs; }
    bool ImmuneAgainstCrits() const override { return specification_.ImmuneAgainstCrits; }

    void DropReferences() override;

protected:
    virtual bool HideOnDeath() const { return true; }
    virtual void InternOnDeathEvent();

    void UpdateActivationState() override;
    void ApplyActivationState() override;

private:
    void OnDestructibleObjectState(const FromServer::DestructibleObjectState& message);
    void OnApplyMovementForce(const FromServer::ApplyMovementForce& message);
    void ShowDeathExplosion();

    // A reference, not a copy, so the specification must outlive the object. It is kept under its
    // full type, which spares the getters a cast.
    const Core::DestructibleObjectSpecification& specification_;
    float hullPoints_ = 0;
    uint32_t respawnTick_ = 0;
    // Null until a force is set, so callers of `MovementForce()` must check. Shared ownership lets
    // them keep a force that has been replaced here.
    std::shared_ptr<Core::MovementForce> movementForce_;
};

}  // namespace Vornholt::Game::Client
