#pragma once

#include "game/client/objects/client_destructible_object.h"
#include "game/client/objects/client_skills.h"
#include "game/core/motors/i_unit_targeting_controller.h"
#include "game/core/objects/i_unit.h"

namespace Vornholt::Game::Core {
class TrackAnimator;
struct MotorCommand;
}  // namespace Vornholt::Game::Core

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct UnitAttributes;
struct UnitAutoAttack;
struct UnitSkillState;
struct UnitTargetingMotorSynchronization;
struct UnitTargetingMotorTarget;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

struct IClientUnitTargetingMotor;

/// Moves, attacks and has skills. It steps its motors in every tick, hands them what the server says of them, and sends
/// the commands that were made on this side.
class ClientUnit : public ClientDestructibleObject, public virtual Core::IUnit, private Core::IUnitTargetingController {
public:
    ClientUnit(ClientMapService& mapService, const Core::UnitSpecification& specification);
    ~ClientUnit() override;

    /// The server's word on the automatic attack: the target or none, and whether the attack is on.
    Engine::Event<ClientUnit&, const std::shared_ptr<ClientDestructibleObject>&, bool> OnRemoteAutoAttackTargetChanged;

    const Core::UnitSpecification& Specification() const override { return specification_; }
    const std::shared_ptr<ClientAutoAttackSkill>& AutoAttack() const { return autoAttack_; }
    const std::shared_ptr<ClientUserTriggeredSkill>& RecallSkill() const { return recallSkill_; }
    /// One for each skill that the record names, from creation on.
    const std::vector<std::shared_ptr<ClientUnitSkillSlot>>& Skills() const { return skills_; }
    bool IsAttacking() const { return isAttacking_; }
    bool IsVisibleOnScreen() const;

    /// None when the model has no motor for that system.
    Core::UnitTargetingMotor* TargetingMotor(Common::TargetingSystem system) const;
    Core::IMovementMotor* MovementMotor() const override { return movementMotor_; }
    void MoveToDirection(const Vector3& direction);
    void StopMovement();

    // The model is drawn between the poses of the last two fixed steps.
    /// Before a fixed step: the model goes back to the simulated pose.
    void BeginFixedStep();
    /// From 0, the pose before the last step, to 1, the pose after it.
    void ShowBetweenSteps(float share);
    /// Whatever it does, its tracks and its engine rest.
    void ShowStanding() const;
    Vector3 ShownPosition() const override { return Position() + shownOffset_; }

    float EnergyPoints() const override { return energyPoints_; }
    float MaxEnergyPoints() const override { return specification_.EnergyPoints + modified_.InreasedEnergyPoints; }
    float NormEnergyPoints() const override { return MaxEnergyPoints() == 0 ? 1 : energyPoints_ / MaxEnergyPoints(); }
    float Tokens() const override { return tokens_; }
    float MaxTokens() const override { return specification_.MaxTokens; }
    bool ShowTokenResource() const override { return specification_.ShowTokenResource; }
    const Gradient& TokenColor() const override { return specification_.TokenColor; }
    bool ShowResourceBar() const { return specification_.ShowResourceBar; }

    float MaxAttackSpeed() const override;
    float AttackSpeed() const override;
    float AttackDelay() const override;
    float BaseAttackTime() const override { return specification_.BaseAttackTime; }
    float MaxAccelerationMagnitudeMoS2() const override { return specification_.MaxAccelerationMagnitudeMoS2; }
    float MaxDecelerationMagnitudeMoS2() const override { return specification_.MaxDecelerationMagnitudeMoS2; }
    float Damage() const override { return specification_.Damage + modified_.InreasedDamage; }
    float ArmorPenetration() const override {
        return specification_.ArmorPenetration + modified_.InreasedArmorPenetration;
    }
    float ShieldPentration() const override {
        return specification_.ShieldPentration + modified_.InreasedShieldPentration;
    }
    float AttackRange() const override { return specification_.AttackRange + modified_.InreasedAttackRange; }
    float DriveSpeed() const override { return specification_.DriveSpeed + modified_.InreasedDriveSpeed; }
    float TurnSpeed() const override { return specification_.TurnSpeed + modified_.InreasedTurnSpeed; }
    float EnergyRecharge() const override { return specification_.EnergyRecharge + modified_.InreasedEnergyRecharge; }
    float CriticalHitChance() const override {
        return specification_.CriticalHitChance + modified_.InreasedCriticalHitChance;
    }
    float HullDrain() const override { return specification_.HullDrain + modified_.InreasedHullDrain; }
    float EnergyDrain() const override { return specification_.EnergyDrain + modified_.InreasedEnergyDrain; }
    float AbilityDamageMultiplier() const override {
        return specification_.AbilityDamageMultiplier + modified_.InreasedAbilityDamageMultiplier;
    }
    float CooldownReduction() const override {
        return specification_.CooldownReduction + modified_.InreasedCooldownReduction;
    }
    float TraverseSpeedDPS() const override {
        return specification_.TraverseSpeedDPS + modified_.InreasedTraverseSpeed;
    }
    float CriticalDamage() const override {
        return specification_.CriticalDamage + 1 + modified_.InreasedCriticalDamage;
    }

    bool IgnoreUnitCollisions() const override {
        return specification_.IgnoreUnitCollisions || modified_.IgnoreUnitCollisions;
    }
    bool IgnoreEnemyRicochet() const override {
        return specification_.IgnoreEnemyRicochet || modified_.IgnoreEnemyRicochet;
    }
    bool Immobilized() const override { return modified_.Immobilized; }
    bool AutoAttacksDisabled() const override { return modified_.AutoAttacksDisabled; }
    bool CastsDisabled() const override { return modified_.CastsDisabled; }
    bool SkillUserInputDisabled() const override { return modified_.SkillUserInputDisabled; }
    bool RecallDisabled() const override { return modified_.RecallDisabled; }
    bool InterruptRecall() const override { return modified_.InterruptRecall; }

    void Create(const Core::MapObjectSetup& setup) override;
    void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) override;
    void OnNetworkInstanceRemoved() override;
    void DropReferences() override;

protected:
    /// Fills the skill slots at creation.
    virtual void InitSkills();
    virtual void OnUnitSkillState(const FromServer::UnitSkillState& message);
    /// Attached to this unit; none without a record, and for a skill that no player triggers.
    std::shared_ptr<ClientUserTriggeredSkill> CreateSkill(const Core::SkillSpecification* skill, int32_t level);
    /// Whether its own side sees it half transparent.
    virtual bool LooksCloaked() const { return Cloaked(); }
    void SwitchCloakedMaterial(bool cloaked);

    /// The model, so that effects move as smoothly as it does.
    SceneObject* EffectRoot() const override { return modelObject_ ? ModelObject() : UnitObject(); }
    void OnAttributesChanged() override { SwitchCloakedMaterial(LooksCloaked()); }
    void InternChangeModel(SceneObject* modelTemplate) override;
    void ReleaseModel() override;
    void InternOnDeathEvent() override;

    std::vector<const Core::SkillSpecification*> skillSpecs_;  // by slot; none for an empty id

private:
    struct MotorEntry {
        std::shared_ptr<IClientUnitTargetingMotor> Motor;
        Engine::Subscription NextTargetChanged{};
        /// From the server; waits until the unit is the motor's active controller.
        std::shared_ptr<Core::MotorCommand> PendingCommand{};
    };

    void OnUnitAttributes(const FromServer::UnitAttributes& message);
    void OnUnitAutoAttack(const FromServer::UnitAutoAttack& message);

    // client_unit_motors.cpp
    void HandleMotorMessages();
    void CreateMotors();
    void DropMotors();
    void RestModel();
    MotorEntry* FindMotor(Common::TargetingSystem system);
    void OnSimulationTick();
    void Animate();
    void SendNextCommand(Core::UnitTargetingMotor& motor);
    void OnMotorTarget(const FromServer::UnitTargetingMotorTarget& message);
    void OnMotorSynchronization(const FromServer::UnitTargetingMotorSynchronization& message);
    void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorLost(Core::UnitTargetingMotor&) override {}
    void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor&) override {}
    void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor&) override {}

    const Core::UnitSpecification& specification_;
    std::shared_ptr<ClientAutoAttackSkill> autoAttack_;
    std::shared_ptr<ClientUserTriggeredSkill> recallSkill_;
    std::vector<std::shared_ptr<ClientUnitSkillSlot>> skills_;
    float energyPoints_ = 0, tokens_ = 0;
    bool isAttacking_ = false;

    std::vector<MotorEntry> motors_;                 // in the order of the model
    Core::IMovementMotor* movementMotor_ = nullptr;  // one of them
    Ref<Core::TrackAnimator> trackAnimator_;

    Vector3 modelPositionAtRest_;  // below the unit object
    Quaternion modelRotationAtRest_;
    Vector3 shownOffset_;  // from the unit's position
    Vector3 positionBeforeStep_;
    Quaternion rotationBeforeStep_;
    bool isShownElsewhere_ = false;
};

}  // namespace Vornholt::Game::Client
