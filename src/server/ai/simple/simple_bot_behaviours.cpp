#include <algorithm>

#include "engine/core/text.h"
#include "game/core/motors/movement_helper.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_captureable_object.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/simple/simple_bot.h"

namespace Vornholt::Game::Server {

namespace {

constexpr float anyAngle = std::numeric_limits<float>::infinity();

float RangeOf(const ServerUserTriggeredSkill& skill) { return skill.Specification().GetRange(skill.Level()); }

}  // namespace

float SimpleBot::Weigh(const Priority& priority, const std::shared_ptr<ServerMapObject>& object) {
    if (object) activeMapObject_ = object;
    return task_->GetVariableValue(priority, 0) * referencePriority;
}

void SimpleBot::DoMapBehaviors() {
    const auto driveTo = [&](float priority, const auto& goal, float range,
                             FreeSpotSearch search = FreeSpotSearch::None) {
        commands_.push_back(
            {priority, MovementActor{.TargetUnit = goal, .TargetRange = range, .FreeSpotSearchMode = search}});
    };
    const float attackRange = tank_->AttackRange();

    driveTo(Weigh(specification_.EscapePrioritySpecification), seen_.FriendlyBase, 10, FreeSpotSearch::Random);
    for (const auto& objective : mapService_.All<ServerCaptureableObject>()) {
        driveTo(Weigh(specification_.CapturePrioritySpecification, objective), objective, 10, FreeSpotSearch::Random);
    }
    for (const Unit& enemy : seen_.Targetable) {
        if (IsFriend(*enemy)) continue;
        memorizedUnits_[enemy->InstanceId()] = mapService_.CurrentTick();
        const float priority = Weigh(specification_.AutoAttackPrioritySpecification, enemy);
        if (SquaredDistanceTo(*enemy) <= attackRange * attackRange)
            commands_.push_back({priority, AutoAttackActor{enemy, true}});
        driveTo(priority, enemy, std::min(attackRange, 10.f));
    }
    for (const Unit& fellow : seen_.Targetable) {
        if (IsFriend(*fellow) && fellow != tank_)
            driveTo(Weigh(specification_.SupportPrioritySpecification, fellow), fellow, std::min(attackRange, 5.f));
    }
    for (const auto& spot : mapService_.All<ServerPowerUpSpot>()) {
        if (spot->HasPowerUp()) driveTo(Weigh(specification_.PowerUpPrioritySpecification, spot), spot, 0);
    }
}

void SimpleBot::DoSkillBehaviors(const Skill& skill) {
    if (!skill) return;
    activeSkillSpec_ = &skill->Specification();
    activeSkillLevel_ = skill->Level();
    for (const Core::SkillBehaviorType type : activeSkillSpec_->BehaviorTypes) {
        try {
            DoSkillBehavior(skill, type);
        } catch (const std::exception& failure) {
            log.Error(Engine::Format("behavior exception in {0} {1}", activeSkillSpec_->Name.ResourceString, type),
                      failure);
        }
    }
}

void SimpleBot::DoSkillBehavior(const Skill& skill, Core::SkillBehaviorType type) {
    using enum Core::SkillBehaviorType;
    const Priority priority = specification_.GetSkillPrioritySpecification(type);
    const auto useIf = [&](bool isNeeded) {
        if (isNeeded) commands_.push_back({referencePriority, SkillActor{skill}});
    };
    switch (type) {
        case None:
        case ResearchUpgrade:
        case ToggleEnergyInterruptLowHullPoints:
            return;
        case AttackUnit:
        case HealUnit:
        case ProtectUnit:
        case HealArea:
        case ApplyInCombat:
        case AggressiveProtectUnit:
        case DamageAura:
            DoUnitSkillBehavior(skill, priority);
            return;
        case HealUnitIfEnoughMana:
            hasHealTarget_ = DoUnitSkillBehavior(skill, priority) != nullptr;
            return;
        case DamageArea:
        case DamageAreaIfEnoughEnergyOrInCombat:
        case PrismOrbitalRay:
            return DoAreaSkillBehavior(skill, priority, 1);
        case MeleeDamageArea:
            return DoAreaSkillBehavior(skill, priority, 0.8f);
        case DamageDirection:
            return DoDirectionSkillBehavior(skill, priority, 1, anyAngle);
        case DamageDirectionDecreasedRange:
            return DoDirectionSkillBehavior(skill, priority, 0.8f, anyAngle);
        case MeleeDamageDirection:
            return DoDirectionSkillBehavior(skill, priority, 1, 10);
        case MovementArea:
            return DoAreaMovementSkillBehavior(skill, priority);
        case ShredderFireModeSingle:
        case ShredderFireModeDouble:
        case ShredderFireModeQuad:
            // The last change of mode must have taken effect, or the bot would switch to and fro.
            if (mapService_.CurrentTick() < nextSimTick_) return;
            [[fallthrough]];
        case Escape:
        case InterruptHealArea:
        case Recall:
        case ToggleEnergyActivate:
        case ToggleEnergyInterrupt:
        case DeadeyeSteadyAim:
        case DeadeyeSteadyAimCancel:
        case BerserkerDissipate:
        case BerserkerDissipateCancel:
        case ShredderHeatManagement:
        case ShredderDeflectorShield:
            return DoDirectSkillBehavior(skill, priority);
        case ItemConsumableHeal:
            return useIf(tank_->HullPoints() <= tank_->MaxHullPoints() / 3);
        case ItemConsumableEnergySupply:
            return useIf(tank_->MaxEnergyPoints() > 0 && tank_->EnergyPoints() <= tank_->MaxEnergyPoints() / 3);
        case PioneerGrapplingHook:
            return DoGrapplingHookBehavior(skill);
        case PioneerMaintenanceBeamCancel:
            return useIf(!hasHealTarget_ || tank_->HullPoints() == tank_->MaxHullPoints());
    }
}

/// Skills are too good for anything less than a tank or the strongest sentries. None while the skill is not ready.
SimpleBot::Units SimpleBot::SkillTargets(const Skill& skill) const {
    Units targets = seen_.Targetable;
    std::erase_if(targets, [&](const Unit& unit) {
        const bool isWorthIt =
            unit->Is<ServerTank>() || (unit->Is<ServerSentry>() && unit->As<ServerSentry>()->Level() > 2);
        return !skill->Ready() || !isWorthIt ||
               !skill->Specification().UnitTargetingFilter.IsValidTarget(*tank_, *unit);
    });
    return targets;
}

SimpleBot::Unit SimpleBot::DoUnitSkillBehavior(const Skill& skill, const Priority& priority) {
    if (!priority) return nullptr;
    for (const Unit& target : SkillTargets(skill)) {
        if (SquaredDistanceTo(*target) > RangeOf(*skill) * RangeOf(*skill)) continue;
        commands_.push_back({Weigh(priority, target), SkillActor{.SkillManager = skill, .TargetInstance = target}});
        return target;
    }
    return nullptr;
}

void SimpleBot::DoAreaSkillBehavior(const Skill& skill, const Priority& priority, float rangeFactor) {
    const float reach = (RangeOf(*skill) + skill->Specification().GetImpactRadius(skill->Level())) * rangeFactor;
    for (const Unit& target : SkillTargets(skill)) {
        const Vector3 offset = (target->Position() - tank_->Position()).Flat();
        if (offset.Magnitude() > reach) continue;
        const Vector3 aim = tank_->Position() + offset.Normalized() * std::min(RangeOf(*skill), offset.Magnitude());
        commands_.push_back({Weigh(priority, target), SkillActor{.SkillManager = skill, .TargetPosition = aim}});
    }
}

void SimpleBot::DoDirectionSkillBehavior(const Skill& skill, const Priority& priority, float rangeFactor,
                                         float angleLimit) {
    for (const Unit& target : SkillTargets(skill)) {
        const Vector3 offset = (target->Position() - tank_->Position()).Flat();
        const Vector3 direction = offset == Vector3::Zero ? tank_->Forward() : offset.Normalized();
        if (offset.Magnitude() > RangeOf(*skill) * rangeFactor) continue;
        if (Core::MovementHelper::GetYRotation(tank_->Forward(), direction) > angleLimit) continue;
        commands_.push_back({Weigh(priority, target), SkillActor{.SkillManager = skill, .TargetDirection = direction}});
    }
}

void SimpleBot::DoDirectSkillBehavior(const Skill& skill, const Priority& priority) {
    if (skill->Ready()) commands_.push_back({Weigh(priority), SkillActor{skill}});
}

void SimpleBot::DoAreaMovementSkillBehavior(const Skill& skill, const Priority& priority) {
    const Core::IMovementMotor* motor = tank_->MovementMotor();
    if (!skill->Ready() || !motor || !motor->IsMoving() || motor->MovementTargetDistance() < RangeOf(*skill) / 2)
        return;
    const Vector3 goal = tank_->Position() + motor->MovementTargetDirection() * motor->MovementTargetDistance();
    commands_.push_back({Weigh(priority), SkillActor{.SkillManager = skill, .TargetPosition = goal}});
}

/// Pulls the weakest enemy tank that stands still, when a friend is there to help with it.
void SimpleBot::DoGrapplingHookBehavior(const Skill& skill) {
    const ServerTank* weakest = nullptr;
    bool hasHelp = false;
    for (const Unit& unit : seen_.Targetable) {
        const auto* other = unit->As<ServerTank>();
        if (!other || other == tank_.get()) continue;
        const float distance = Distance(other->Position(), tank_->Position());
        if (IsFriend(*other)) {
            hasHelp |= distance < tank_->AttackRange();
        } else if (distance < RangeOf(*skill) && other->MovementMotor() &&
                   other->MovementMotor()->Velocity().Magnitude() < 1) {
            if (!weakest || other->HullPoints() < weakest->HullPoints()) weakest = other;
        }
    }
    if (!hasHelp || !weakest) return;
    commands_.push_back({referencePriority, SkillActor{.SkillManager = skill,
                                                       .TargetDirection = weakest->Position() - tank_->Position()}});
}

}  // namespace Vornholt::Game::Server
