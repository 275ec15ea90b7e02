#pragma once

#include <algorithm>
#include <deque>

#include "game/core/objects/i_destructible_object.h"
#include "game/server/objects/server_modifiable_object.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
enum class CombatMessageType : int32_t;
}

namespace Vornholt::Game::Server {

/// An object with a hull. `SetHullPoints` is the only way to death and revival.
class ServerDestructibleObject : public ServerModifiableObject, public virtual Core::IDestructibleObject {
public:
    ServerDestructibleObject(const Core::DestructibleObjectSpecification& specification, const ObjectOrigin& origin);

    Engine::Event<ServerDestructibleObject&> OnRevive, OnDeath, OnHullPointsChanged;
    /// With the killer, for the kinds of object whose death pays a reward.
    Engine::Event<ServerDestructibleObject&, ServerMapObject&> OnKilled;
    /// The hull loses the damage only after `OnDamage`.
    Engine::Event<ServerDestructibleObject&, const DamageEventArgs&> OnBeforeDamage, OnDamage, OnDamageBlocked;
    Engine::Event<ServerDestructibleObject&, const RepairEventArgs&> OnRepair;
    /// In every tick in which it lives and is anchored.
    Engine::Event<ServerDestructibleObject&> OnAnchored;

    float SummedDamageReceived = 0, SummedDamageDealt = 0;

    const Core::DestructibleObjectSpecification& Specification() const override { return base_; }
    std::string SpecificationName() const final { return base_.Name.ResourceString; }

    // Attributes: the value of its record with what the modifiers give.
    // clang-format off
    float MaxHullPoints() const final                        { return base_.MaxHullPoints + mod_.InreasedHullPoints; }
    float Armor() const final                                { return base_.Armor + mod_.InreasedArmor; }
    float Shield() const final                               { return base_.Shield + mod_.InreasedShield; }
    float Ricochet() const final                             { return 1 - (1 - base_.Ricochet) * (1 - mod_.InreasedRicochet); }
    float HullRepair() const final                           { return std::max(0.f, base_.HullRepair + mod_.InreasedHullRepair); }
    float AttackableRadius() const final                     { return base_.AttackableRadius; }
    float AutoAttackVulnerabilityMultiplier() const final    { return 1 + mod_.AutoAttackVulnerabilityMultiplier; }
    float BasicDamageVulnerabilityMultiplier() const final   { return 1 + mod_.BasicDamageVulnerabilityMultiplier; }
    float AbilityDamageVulnerabilityMultiplier() const final { return 1 + mod_.AbilityDamageVulnerabilityMultiplier; }
    float PureDamageVulnerabilityMultiplier() const final    { return 1 + mod_.PureDamageVulnerabilityMultiplier; }
    bool Protected() const final                             { return base_.Protected || mod_.Protected; }
    bool InvincibleAgainstBasicDamage() const override       { return base_.InvincibleAgainstBasicDamage || mod_.InvincibleAgainstBasicDamage; }
    bool InvincibleAgainstAbilityDamage() const override     { return base_.InvincibleAgainstAbilityDamage || mod_.InvincibleAgainstAbilityDamage; }
    bool InvincibleAgainstPureDamage() const override        { return base_.InvincibleAgainstPureDamage || mod_.InvincibleAgainstPureDamage; }
    bool InvincibleAgainstDischarge() const override         { return base_.InvincibleAgainstDischarge || mod_.InvincibleAgainstDischarge; }
    bool UntargetableByAutoAttacks() const final             { return base_.UntargetableByAutoAttacks || mod_.UntargetableByAutoAttacks; }
    bool UntargetableByHostileSkills() const final           { return base_.UntargetableByHostileSkills || mod_.UntargetableByHostileSkills; }
    bool UntargetableByFriendlySkills() const final          { return base_.UntargetableByFriendlySkills || mod_.UntargetableByFriendlySkills; }
    bool ProjectileDisjointing() const final                 { return mod_.ProjectileDisjointing; }
    bool IgnoredByNpcs() const final                         { return base_.IgnoredByNpcs; }
    bool Unmoveable() const final                            { return base_.Unmoveable || mod_.Unmoveable; }
    bool Anchored() const final                              { return mod_.Anchored; }
    bool ImmuneAgainstCrits() const final                    { return base_.ImmuneAgainstCrits; }
    // clang-format on
    /// Whether none of the three types of damage hurts it.
    bool Invincible() const final;

    // Hull
    float HullPoints() const final { return hullPoints_; }
    float NormHullPoints() const { return hullPoints_ / MaxHullPoints(); }
    bool IsAlive() const final { return hullPoints_ > 0 && !Destroyed(); }
    bool IsDead() const final { return !IsAlive(); }
    /// Clamped. Reaching 0 runs the whole death, rewards included, inside this call.
    void SetHullPoints(float hullPoints);
    /// Answers what the hull has lost.
    float AddDamage(const Cause& cause, const RawDamage& damage);
    /// Answers what the hull has gained.
    float Repair(const Cause& cause, float value);
    /// Shows that a hit bounced off; the caller has decided that and applies no damage.
    void OnRicochet(ServerMapObject* source);
    /// What happened to the object within the assist span, oldest first.
    const std::deque<CombatHistoryEntry>& CombatHistory() const { return combatHistory_; }

    // Respawn
    bool EnableRespawn() const { return enableRespawnOverride_.value_or(base_.EnableRespawn); }
    void SetEnableRespawn(bool enable) { enableRespawnOverride_ = enable; }
    uint32_t RespawnTick() const final { return respawnTick_; }
    /// Its colliders and navigation obstacles are switched on; false while it is dead.
    bool Active() const { return active_; }

    std::shared_ptr<Core::MovementForce> MovementForce() const final { return movementForce_; }
    /// None ends the present force. Ignored while the object cannot be moved, or its force cannot be interrupted.
    void ApplyMovementForce(std::shared_ptr<Core::MovementForce> force);

    void AddModifier(const Core::IModifierSpecification& modifier, ServerMapObject& source, int32_t level = 0,
                     int32_t stacks = 1) override;
    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;
    bool PlayAnimation(Core::AnimatorType animatorType, const std::string& trigger, float speed = 1,
                       const std::string& speedParameter = {}) override;
    void Destroy() override;
    void OnNetworkInstanceReconnect(ServerMapClient& client) override;

protected:
    void OnTick() override;
    void OnNetworkSync() override;
    void OnNetworkVisibilityChanged(Clients clients, bool networkVisible) override;
    void OnAttributesChanged(const Core::UnitAttributeModifier& before, bool stacksAdded) override;
    void InternOnDestroyEvent() override;

    /// Overrides settle the kill first, then call their base.
    virtual void InternOnDeathEvent();
    /// Plans the respawn.
    virtual void HandleRespawn();
    virtual void InternOnRespawnEvent();

    void SetActive(bool active);
    void SetRespawn(uint32_t tick, float remainingSeconds);
    /// Adds a second's worth of hull when the next step is due. True when the hull changed.
    bool RegenerateHull(float perSecond);
    MessageToClient CreateDestructibleObjectState(bool instantChange) const;
    CombatHistoryEntry& Record(CombatHistoryEntry::Kind what, const Cause& cause, float amount);
    struct CombatText {
        ToClient::CombatMessageType Type;
        float Value = 0;
        bool Critical = false;
        bool ToOwner = true;
    };
    /// For this object's player, and for the player whose tank is the source if he sees this object.
    void ShowCombatText(const CombatText& text, const ServerMapObject* source) const;

private:
    bool BlocksDamage(Common::DamageType type) const;
    float ReducedDamage(const RawDamage& damage, const ServerUnit* attacker) const;
    void Drain(ServerUnit& attacker, const Cause& cause, float amount);
    void TickAlive();
    void RaiseRepair(const RepairEventArgs& args);
    void CreditRepairSupporters();
    void SwitchColliders();
    MessageToClient MovementForceMessage() const;

    const Core::DestructibleObjectSpecification& base_;
    float hullPoints_;
    bool stateChanged_ = true;  // to be sent at the next network sync
    bool active_ = true;
    uint32_t nextRepairTick_ = 0;
    std::deque<CombatHistoryEntry> combatHistory_;
    std::optional<bool> enableRespawnOverride_;
    uint32_t respawnTick_ = 0;
    float remainingRespawnTime_ = 0;
    std::shared_ptr<Core::MovementForce> movementForce_;
    Engine::Subscription assistModifiers_;
};

}  // namespace Vornholt::Game::Server
