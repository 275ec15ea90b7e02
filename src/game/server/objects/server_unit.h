#pragma once

#include "game/core/motors/i_movement_motor.h"
#include "game/core/objects/object_kinds.h"
#include "game/server/objects/pseudo_probability.h"
#include "game/server/objects/server_destructible_object.h"
#include "game/server/objects/unit_skill_slot.h"

namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {
struct ActivateUnitAutoAttack;
struct ActivateUnitSkill;
}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
enum class SystemMessage : int32_t;
}

namespace Vornholt::Game::Core {
struct AutoAttackSkillSpecification;
struct SkillUnitSpecification;
struct UserTriggeredSkillSpecification;
}  // namespace Vornholt::Game::Core

namespace Vornholt::Game::Server {

class AutoAttackSkillManager;
struct IServerUnitTargetingMotor;
struct SkillTarget;

/// An object that drives, aims, attacks and casts. As a controller of its motors it stands for its player's client.
class ServerUnit : public ServerDestructibleObject, public virtual Core::IUnit, public Core::IUnitTargetingController {
public:
    ServerUnit(const Core::UnitSpecification& specification, const ObjectOrigin& origin);
    ~ServerUnit() override;
    void Init() override;

    Engine::Event<ServerUnit&, const ResourceEventArgs&> OnRecharge, OnDischarge, OnTokensAdded, OnTokensRemoved;
    /// With the victim.
    Engine::Event<ServerUnit&, ServerDestructibleObject&> OnKill, OnAssist;
    /// The unit has dealt damage.
    Engine::Event<ServerUnit&, const DamageEventArgs&> OnHit;
    Engine::Event<ServerUnit&, const Core::AutoAttackSkillSpecification&, const SkillTarget&> OnAutoAttack;
    Engine::Event<ServerUnit&, const Core::UserTriggeredSkillSpecification&, const SkillTarget&> OnCast;
    /// In every tick in which it moves: 1 at full speed, 0.5 on the way there, 0.25 turning on the spot; negative for
    /// backwards, or for turning left.
    Engine::Event<ServerUnit&, float> OnMove;
    /// In every tick in which `InterruptRecall` holds.
    Engine::Event<ServerUnit&> OnInterruptRecall;
    void FireAutoAttackEvent(const Core::AutoAttackSkillSpecification& skill, const SkillTarget& target) {
        OnAutoAttack.Raise(*this, skill, target);
    }
    void FireCastEvent(const Core::UserTriggeredSkillSpecification& skill, const SkillTarget& target) {
        OnCast.Raise(*this, skill, target);
    }

    const Core::UnitSpecification& Specification() const override { return base_; }

    // Attributes: the value of its record with what the modifiers give.
    // clang-format off
    float MaxEnergyPoints() const final              { return std::max(0.f, base_.EnergyPoints + mod_.InreasedEnergyPoints); }
    float EnergyRecharge() const final               { return base_.EnergyRecharge + mod_.InreasedEnergyRecharge; }
    float MaxTokens() const final                    { return base_.MaxTokens; }
    bool ShowTokenResource() const final             { return base_.ShowTokenResource; }
    const Gradient& TokenColor() const final         { return base_.TokenColor; }
    float Damage() const final                       { return base_.Damage + mod_.InreasedDamage; }
    float ArmorPenetration() const final             { return base_.ArmorPenetration + mod_.InreasedArmorPenetration; }
    float ShieldPentration() const final             { return base_.ShieldPentration + mod_.InreasedShieldPentration; }
    float BaseAttackTime() const final               { return base_.BaseAttackTime; }
    float AttackSpeed() const final                  { return std::min(base_.AttackSpeed + mod_.InreasedAttackSpeed, MaxAttackSpeed()); }
    float AttackRange() const final                  { return base_.AttackRange + mod_.InreasedAttackRange; }
    float DriveSpeed() const override                { return base_.DriveSpeed + mod_.InreasedDriveSpeed; }
    float MaxAccelerationMagnitudeMoS2() const final { return base_.MaxAccelerationMagnitudeMoS2; }
    float MaxDecelerationMagnitudeMoS2() const final { return base_.MaxDecelerationMagnitudeMoS2; }
    float TurnSpeed() const final                    { return base_.TurnSpeed + mod_.InreasedTurnSpeed; }
    float TraverseSpeedDPS() const final             { return base_.TraverseSpeedDPS + mod_.InreasedTraverseSpeed; }
    float CriticalHitChance() const final            { return base_.CriticalHitChance + mod_.InreasedCriticalHitChance; }
    float CriticalDamage() const final               { return 1 + base_.CriticalDamage + mod_.InreasedCriticalDamage; }
    float HullDrain() const final                    { return base_.HullDrain + mod_.InreasedHullDrain; }
    float EnergyDrain() const final                  { return base_.EnergyDrain + mod_.InreasedEnergyDrain; }
    float AbilityDamageMultiplier() const final      { return base_.AbilityDamageMultiplier + mod_.InreasedAbilityDamageMultiplier; }
    float CooldownReduction() const final            { return base_.CooldownReduction + mod_.InreasedCooldownReduction; }
    bool IgnoreUnitCollisions() const final          { return base_.IgnoreUnitCollisions || mod_.IgnoreUnitCollisions; }
    bool IgnoreEnemyRicochet() const final           { return base_.IgnoreEnemyRicochet || mod_.IgnoreEnemyRicochet; }
    bool Immobilized() const final                   { return mod_.Immobilized; }
    bool AutoAttacksDisabled() const final           { return mod_.AutoAttacksDisabled; }
    bool CastsDisabled() const final                 { return mod_.CastsDisabled; }
    bool SkillUserInputDisabled() const final        { return mod_.SkillUserInputDisabled; }
    bool RecallDisabled() const final                { return mod_.RecallDisabled; }
    bool InterruptRecall() const final               { return mod_.InterruptRecall; }
    Core::UnitSpecification::Role UnitRole() const   { return base_.UnitRole; }
    // clang-format on
    float MaxAttackSpeed() const final;
    /// Seconds between two automatic attacks.
    float AttackDelay() const final;
    // Each call is a roll that changes the chance of the next one.
    bool NextIsCritical() { return criticalHits_.Attempt(CriticalHitChance()); }
    bool NextIsRicochet() { return ricochets_.Attempt(Ricochet()); }

    // Energy and tokens. The four operations answer what was really added or taken.
    float EnergyPoints() const final { return energyPoints_; }
    float NormEnergyPoints() const final;
    float Tokens() const final { return tokens_; }
    void SetEnergyPoints(float energyPoints);
    void SetTokens(float tokens);
    float Recharge(const Cause& cause, float value);
    float Discharge(const Cause& cause, float value);
    float AddTokens(const Cause& cause, float value);
    float RemoveTokens(const Cause& cause, float value);

    // Skills; a unit may lack each of them.
    const std::shared_ptr<AutoAttackSkillManager>& AutoAttack() const { return autoAttack_; }
    /// Neither detaches the old one nor attaches the new one.
    void SetAutoAttack(std::shared_ptr<AutoAttackSkillManager> autoAttack) { autoAttack_ = std::move(autoAttack); }
    /// An order of the unit's player or bot, or of a skill.
    void OrderAttack(ServerDestructibleObject* target, bool enabled);
    /// No shots, while the order to attack holds and may change. Pauses may overlap: the attack goes on after the last.
    void PauseAutoAttack() { ++autoAttackPauses_; }
    void EndAutoAttackPause();
    bool IsAutoAttackPaused() const { return autoAttackPauses_ > 0; }
    const UnitSkillSlot::SkillPtr& RecallSkill() const { return recallSkill_; }
    std::deque<UnitSkillSlot>& Skills() { return skills_; }
    const std::deque<UnitSkillSlot>& Skills() const { return skills_; }
    virtual UnitSkillSlot::SkillPtr FindUnitSkill(const Core::UserTriggeredSkillSpecification& specification) const;
    /// Starts an idle skill, or interrupts one that has been running for a moment and may be interrupted.
    void ActivateUnitSkill(ServerUserTriggeredSkill& skill, std::optional<Vector3> targetDirection = {},
                           std::optional<int32_t> targetInstanceId = {}, std::optional<Vector3> targetPosition = {});
    /// Activates the recall, whose target is the unit itself.
    void ActivateRecallSkill();
    /// Above 0 while a skill runs that the unit's own actions would interrupt.
    int32_t ActiveSkillInterruptTaskCounter() const { return activeSkillInterruptTaskCounter_; }
    void SetActiveSkillInterruptTaskCounter(int32_t count) { activeSkillInterruptTaskCounter_ = std::max(0, count); }
    virtual bool HasHealingConsumable() const { return false; }

    // Motors. They come and go with the model.
    /// None when the model has no such system.
    std::shared_ptr<Core::UnitTargetingMotor> TargetingMotor(Common::TargetingSystem system) const;
    Core::IMovementMotor* MovementMotor() const final { return movementMotor_; }
    /// Carries out a command from outside as soon as no skill has locked the motor of its system.
    virtual void TryToSetExternTargetingCommand(Core::MotorCommandPtr command);

    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;
    void OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                      ServerMapPlayer* owner) override;
    void OnNetworkInstanceRemoved() override;

protected:
    void OnTick() override;
    void OnNetworkSync() override;
    void OnVisibilityChanged(Clients clients, bool visible) override;
    void OnNetworkVisibilityChanged(Clients clients, bool networkVisible) override;
    void OnUnhandledMessage(ServerMapPlayer& player, const FromClient::BaseMessage& message) override;
    void OnAttributesChanged(const Core::UnitAttributeModifier& before, bool stacksAdded) override;
    void InternOnDeathEvent() override;
    void InternOnRespawnEvent() override;
    void InternOnDestroyEvent() override;

    /// Fills the slots from its record.
    virtual void InitSkills();
    /// The record of the skill that the unit's own record names for a slot; none for an empty id.
    const Core::SkillSpecification* SkillSpecificationOfSlot(size_t slot) const;
    /// The request has been checked: its numbers are finite, and its target is one that the player's team knows.
    virtual void OnClientActivateUnitSkill(const FromClient::ActivateUnitSkill& request);
    /// Carries the request out, or answers that the unit is inhibited.
    void ActivateUnlessInhibited(ServerUserTriggeredSkill& skill, const FromClient::ActivateUnitSkill& request,
                                 bool inhibited);
    void ShowSystemMessage(ToClient::SystemMessage message) const;

private:
    struct MotorSlot;

    void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorLost(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor&) override {}
    void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor&) override {}

    void Announce(const Engine::Event<ServerUnit&, const ResourceEventArgs&>& event, const Cause& cause, float amount);
    void RegenerateEnergy();

    void CreateSkills();
    /// The unit's automatic attack, its recall and the skills of its slots, as far as it has them.
    std::vector<std::shared_ptr<IServerSkillManager>> OwnSkills() const;
    void ReceiveSkillRequest(const FromClient::ActivateUnitSkill& request);
    void OnClientActivateUnitAutoAttack(const FromClient::ActivateUnitAutoAttack& request);
    std::optional<int32_t> KnownToTeam(std::optional<int32_t> instanceId) const;
    void SyncSkills();

    std::shared_ptr<MotorSlot> FindMotor(Common::TargetingSystem system) const;
    void AddMotor(std::shared_ptr<IServerUnitTargetingMotor> motor);
    void BuildMotors();
    void DropMotors();
    void StepMotors();
    void SyncMotors();
    void ResetMotors();
    void RaiseMove();
    MessageToClient UnitAttributesMessage() const;

    const Core::UnitSpecification& base_;
    float energyPoints_, tokens_;
    bool unitStateChanged_ = true;  // energy or tokens are to be sent at the next network sync
    uint32_t nextRechargeTick_ = 0;
    PseudoProbability criticalHits_, ricochets_;

    std::shared_ptr<AutoAttackSkillManager> autoAttack_;
    int32_t autoAttackPauses_ = 0;
    UnitSkillSlot::SkillPtr recallSkill_;
    std::deque<UnitSkillSlot> skills_;
    int32_t activeSkillInterruptTaskCounter_ = 0;

    std::vector<std::shared_ptr<MotorSlot>> motors_;
    Core::IMovementMotor* movementMotor_ = nullptr;
};

/// A unit that a skill has made.
class ServerSkillUnit final : public ServerUnit, public Core::ISkillUnit {
public:
    ServerSkillUnit(const Core::SkillUnitSpecification& specification, const ObjectOrigin& origin);

    /// Lets a minion keep up with its master.
    std::optional<float> DriveSpeedOverride;
    float DriveSpeed() const override { return DriveSpeedOverride.value_or(ServerUnit::DriveSpeed()); }

private:
    bool SendCreateInstantly(Common::Team team) const override;
};

}  // namespace Vornholt::Game::Server
