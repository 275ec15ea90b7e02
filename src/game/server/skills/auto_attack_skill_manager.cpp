/*
 * Lets a unit's turret follow a target and starts the attack graph when an aim is finished.
 * `SetTarget` and `SetAutoAttackEnabled` decide what is wanted; the rest is driven by the turret
 * motor, which calls back here when it is acquired, is lost, fails to aim or has aimed. The turret
 * is shared with other controllers such as skills, so losing it means queueing again, not
 * stopping. Unit and target are held weakly and must be locked anew in every callback.
 */
#include "game/server/skills/auto_attack_skill_manager.h"

#include "game/core/common_statics.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_unit.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "game/server/skills/start_tasks.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Server {

namespace {
const SkillManagerEntry<AutoAttackSkillManager, Core::AutoAttackSkillSpecification> autoAttackSkillManagerEntry;
}

AutoAttackSkillManager::AutoAttackSkillManager(const Core::AutoAttackSkillSpecification& specification,
                                               const std::shared_ptr<ServerMapObject>& source)
    : ServerEventTriggeredSkill(specification, source), specification_(specification) {}

void AutoAttackSkillManager::OnAttach(ServerMapObject& actor) {
    // The base runs the attach graph first. Until the two fields below are set, `TurretMotor`
    // returns null, so a call to `SetAutoAttackEnabled` from that graph has no effect.
    ServerEventTriggeredSkill::OnAttach(actor);
    sourceUnit_ = actor.Shared<ServerUnit>();
    attached_ = true;
}

void AutoAttackSkillManager::OnDetach(ServerMapObject& actor) {
    // Must come before `attached_` is cleared: afterwards `TurretMotor` returns null and this
    // controller would stay registered with the motor.
    if (Core::UnitTargetingMotor* turret = TurretMotor()) turret->RemoveController(*this);
    attached_ = false;
    ServerEventTriggeredSkill::OnDetach(actor);
}

Core::UnitTargetingMotor* AutoAttackSkillManager::TurretMotor() const {
    const auto unit = attached_ ? sourceUnit_.lock() : nullptr;
    return unit ? unit->TargetingMotor(specification_.Turret).get() : nullptr;
}

ServerDestructibleObject* AutoAttackSkillManager::Target() const { return target_.lock().get(); }

void AutoAttackSkillManager::SetTarget(ServerDestructibleObject* target) {
    // Setting the same target again leaves running attacks on.
    if (target == Target()) return;
    // The old subscription goes first, or the death of the former target would clear the new one.
    targetDeath_.Reset();
    // The message sent from here still carries the old target's id, because `target_` changes on
    // the next line.
    StoreEnabled(false);
    target_ = target ? target->Shared<ServerDestructibleObject>() : nullptr;
    if (target) {
        targetDeath_ = target->OnDeath.Subscribe([this](auto&) { SetTarget(nullptr); });
    } else if (Core::UnitTargetingMotor* turret = TurretMotor()) {
        // While a skill is the active controller, its aim is left alone and this manager merely
        // leaves the queue.
        if (turret->ActiveController() == this) turret->SetTargetNone();
        turret->RemoveController(*this);
    }
}

void AutoAttackSkillManager::SetAutoAttackEnabled(bool enabled) {
    Core::UnitTargetingMotor* turret = TurretMotor();
    if (enabled == autoAttackEnabled_ || !turret) return;
    const auto unit = sourceUnit_.lock();
    // Refused before anything is stored, so `autoAttackEnabled_` stays false. A unit without an
    // owner skips this check, and enabling without a target is allowed.
    if (enabled && Target() && Target()->Team() == unit->Team() && unit->Owner()) {
        return unit->SendToOwner(std::make_shared<ToClient::ShowSystemMessage>(ToClient::SystemMessage::InvalidTarget));
    }
    turret->TryToActivateController(*this, enabled);
    StoreEnabled(enabled);
}

void AutoAttackSkillManager::ResumeAutoAttacks() {
    Core::UnitTargetingMotor* turret = TurretMotor();
    if (!autoAttackEnabled_ || !turret) return;
    // A skill that still aims would be lost. It gives the turret back when it fires.
    const bool isSkillAiming = dynamic_cast<ServerUserTriggeredSkill*>(turret->ActiveController());
    turret->TryToActivateController(*this, !isSkillAiming);
}

void AutoAttackSkillManager::StoreEnabled(bool enabled) {
    autoAttackEnabled_ = enabled;
    // Sent even if the flag keeps its value, which is how a change of target reaches the player
    // while attacks are off.
    TellOwner();
}

void AutoAttackSkillManager::TellOwner() const {
    const auto unit = sourceUnit_.lock();
    if (!unit || !unit->Owner() || unit->Destroyed()) return;
    const int32_t targetId = Target() ? Target()->InstanceId() : Core::CommonStatics::InvalidInstanceId;
    unit->SendToOwner(std::make_shared<ToClient::UnitAutoAttack>(unit->InstanceId(), targetId, autoAttackEnabled_));
}

// ---- The turret ----

void AutoAttackSkillManager::OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) {
    if (const auto target = target_.lock()) motor.SetTargetUnit(*target);
}

void AutoAttackSkillManager::OnTargetingMotorLost(Core::UnitTargetingMotor& motor) {
    // Passing false lines up behind the new controller instead of taking the turret back from it.
    // A motor that is no longer the unit's turret does not match and is not rejoined.
    if (&motor == TurretMotor()) motor.TryToActivateController(*this, false);
}

void AutoAttackSkillManager::OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor& motor) {
    // The target is kept, so attacks can be switched on again without choosing it anew.
    if (&motor == TurretMotor()) StoreEnabled(false);
}

void AutoAttackSkillManager::OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor& motor) {
    const auto target = target_.lock();
    if (!target || &motor != TurretMotor()) return;
    // Not null here: `TurretMotor` has just reached the motor through this same unit.
    const auto unit = sourceUnit_.lock();
    if (target->UntargetableByAutoAttacks()) {
        unit->SendToOwner(std::make_shared<ToClient::ShowSystemMessage>(ToClient::SystemMessage::ImmuneToAttacks));
    } else if (autoAttackEnabled_ && mapService_.CurrentTick() >= cooldownFinishedTick_ && unit->IsAlive() &&
               !unit->AutoAttacksDisabled() && !unit->IsAutoAttackPaused() && target->IsAlive()) {
        Attack(*unit, target);
    }
}

void AutoAttackSkillManager::Attack(ServerUnit& unit, const std::shared_ptr<ServerDestructibleObject>& target) {
    // Set before the graph starts, so that an aim finishing while it runs meets the new cooldown.
    // If `TickIn` gives 120, an aim finished at tick 119 is ignored and one at 120 fires.
    cooldownFinishedTick_ = mapService_.TickIn(unit.AttackDelay());
    const SkillTarget aim{.TargetUnit = target};
    const auto root = CreateRoot(specification_.AutoAttackTask.Get());
    // Listeners hear of the attack before its first task runs. `CreateRoot` throws without a
    // graph, so in that case they hear nothing.
    unit.FireAutoAttackEvent(specification_, aim);
    SetDefaultInputs(*root, {.SourceUnit = Source(), .SourceTargetingSystem = specification_.Turret, .Target = aim});
    root->Start();
}

}  // namespace Vornholt::Game::Server
