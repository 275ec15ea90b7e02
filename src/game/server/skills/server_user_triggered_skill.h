#pragma once

#include <optional>

#include "engine/core/event.h"
#include "game/core/motors/i_unit_targeting_controller.h"
#include "game/server/skills/server_event_triggered_skill.h"
#include "game/server/skills/skill_target.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct UnitSkillState;
}

namespace Vornholt::Game::Server {

class ServerUnit;

ENUM(UserTriggeredSkillState, int32_t, Idle, Active, ActiveInterruptable);

/// A skill that a player or a bot activates. An activation is checked, waits for the turret where it must, pays its
/// costs and runs the graph; the cooldown starts when the graph has finished.
class ServerUserTriggeredSkill : public ServerEventTriggeredSkill, public Core::IUnitTargetingController {
public:
    using UnitSkillState = GameServerGameClientProtocol::GameServerToGameClient::UnitSkillState;

    ServerUserTriggeredSkill(const Core::UserTriggeredSkillSpecification& specification,
                             const std::shared_ptr<ServerMapObject>& source);

    const Core::UserTriggeredSkillSpecification& Specification() const override { return specification_; }
    void SetLevel(int32_t level) override;
    void OnAttach(ServerMapObject& actor) override;
    void OnDetach(ServerMapObject& actor) override;

    /// The unit's player is told of a refusal. A target with a value that is not finite is ignored.
    void Activate(const SkillTarget& target);
    /// Fires the interruption event of the running graph.
    void Interrupt();
    /// After each start of the graph.
    Engine::Event<ServerUserTriggeredSkill&> OnActivation;

    /// Still `Idle` while the skill waits for its turret.
    UserTriggeredSkillState State() const { return state_; }
    /// Idle, and the cooldown is over.
    bool Ready() const;
    virtual bool IsDisabled() const;
    bool IsInterruptableByUser() const { return state_ == UserTriggeredSkillState::ActiveInterruptable; }
    /// The seconds since the tap before this one, or since the start of its graph.
    float NoteTap();
    /// Does nothing while the skill is idle.
    void SetIsInterruptableByUser(bool interruptable);
    /// The first tick in which it can be activated again.
    uint32_t CooldownFinishedTime() const { return cooldownFinishedTime_; }
    void SetCooldownFinishedTime(uint32_t tick);

    bool StateMessageChanged() const { return stateMessageChanged_; }
    /// For the owning player. Clears `StateMessageChanged`.
    virtual std::shared_ptr<UnitSkillState> StateMessage();

    void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorLost(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor& motor) override;

protected:
    /// All checks have passed.
    virtual void StartActivationTask(const SkillTarget& target);
    /// None before the skill is attached to a unit.
    std::shared_ptr<ServerUnit> SourceUnit() const { return sourceUnit_.lock(); }

    bool stateMessageChanged_ = true;

private:
    Core::UnitTargetingMotor* TurretMotor() const;
    bool CanAct(const ServerUnit* unit) const;
    bool IsInRange(const SkillTarget& target) const;
    bool IsInRange(const SkillTarget& target, const Vector3& from) const;
    bool NeedsTurret(const SkillTarget& target) const;
    void OnNextMovementChanged(Core::UnitTargetingMotor& motor);
    void AbandonTarget();
    void StartSkill();
    void PayCosts(ServerUnit& unit);
    void StartCooldown();
    void SetState(UserTriggeredSkillState state);

    const Core::UserTriggeredSkillSpecification& specification_;
    std::weak_ptr<ServerUnit> sourceUnit_;
    bool attached_ = false;
    std::optional<SkillTarget> activeSkillTarget_;  // accepted, but its graph has not started
    Engine::Subscription movementChanges_;          // while it waits for the turret
    std::weak_ptr<Core::SkillTask> activeTask_;
    UserTriggeredSkillState state_ = UserTriggeredSkillState::Idle;
    uint32_t lastTapTick_ = 0, cooldownFinishedTime_ = 0;
};

}  // namespace Vornholt::Game::Server
