#pragma once

#include "engine/core/event.h"
#include "game/core/motors/i_unit_targeting_controller.h"
#include "game/server/skills/server_event_triggered_skill.h"

namespace Vornholt::Game::Server {

class ServerDestructibleObject;
class ServerUnit;

/// Keeps the turret on the unit's target and runs the attack's graph whenever it is aimed and the attack delay has
/// passed. When a skill takes the turret the manager waits behind it, so attacks resume by themselves.
class AutoAttackSkillManager final : public ServerEventTriggeredSkill, public Core::IUnitTargetingController {
public:
    AutoAttackSkillManager(const Core::AutoAttackSkillSpecification& specification,
                           const std::shared_ptr<ServerMapObject>& source);

    const Core::AutoAttackSkillSpecification& Specification() const override { return specification_; }
    void OnAttach(ServerMapObject& actor) override;
    void OnDetach(ServerMapObject& actor) override;

    /// None when there is none. Its death clears it.
    ServerDestructibleObject* Target() const;
    /// Another target switches the attacks off.
    void SetTarget(ServerDestructibleObject* target);
    bool AutoAttackEnabled() const { return autoAttackEnabled_; }
    void SetAutoAttackEnabled(bool enabled);
    /// The player hears whom his unit attacks, also when nothing has changed.
    void TellOwner() const;
    /// Takes the turret back if attacks are on, as after a change of the unit's model or a pause.
    void ResumeAutoAttacks();

    void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorLost(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor& motor) override;

private:
    Core::UnitTargetingMotor* TurretMotor() const;
    void StoreEnabled(bool enabled);
    void Attack(ServerUnit& unit, const std::shared_ptr<ServerDestructibleObject>& target);

    const Core::AutoAttackSkillSpecification& specification_;
    std::weak_ptr<ServerUnit> sourceUnit_;
    bool attached_ = false;
    std::weak_ptr<ServerDestructibleObject> target_;
    Engine::Subscription targetDeath_;
    bool autoAttackEnabled_ = false;
    uint32_t cooldownFinishedTick_ = 0;
};

}  // namespace Vornholt::Game::Server
