/*
 * Turns what the bot perceives into commands with priorities. The map behaviours propose drives
 * and attacks; the skill behaviours pick a method by type, which filters the targets, checks the
 * range and works out an aim. `Consider` must name the skill, and `Weigh` the object, before a
 * priority is evaluated, since its inputs read them from shared fields. Nothing here decides
 * between commands: they are collected in `commands_`, where `Merge` sorts them.
 */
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

// No angle exceeds infinity, so the check against the limit never rejects a target.
constexpr float anyAngle = std::numeric_limits<float>::infinity();

float RangeOf(const ServerUserTriggeredSkill& skill) { return skill.Specification().GetRange(skill.Level()); }

}  // namespace

float SimpleBot::Weigh(const Priority& priority, const std::shared_ptr<ServerMapObject>& object) {
    if (object) Consider(object);
    // An expression that yields 0.5 becomes priority 50, comparable with the fixed 100 of the uses
    // that have no expression.
    return task_->GetVariableValue(priority, 0) * referencePriority;
}

void SimpleBot::Consider(const ServerUserTriggeredSkill& skill) {
    activeSkillSpec_ = &skill.Specification();
    activeSkillLevel_ = skill.Level();
}

void SimpleBot::Propose(float priority, Actor actor, std::string_view what, const ServerMapObject* object) {
    commands_.push_back({priority, std::move(actor), {}});
    if (loggingEnabled_) commands_.back().Description = std::string(what) + (object ? object->Name() : "");
}

void SimpleBot::ProposeSkill(float priority, SkillActor use, std::string_view how, const ServerMapObject* object) {
    // Refers into the specification, not into `use`, and so outlasts the move below.
    const std::string& name = use.SkillManager->Specification().Name.ResourceString;
    Propose(priority, std::move(use), loggingEnabled_ ? Engine::Format("skill {0} => {1}", name, how) : "", object);
}

void SimpleBot::DoMapBehaviors() {
    const auto driveTo = [](const auto& goal, float range, FreeSpotSearch search = FreeSpotSearch::None) {
        return MovementActor{.TargetUnit = goal, .TargetRange = range, .FreeSpotSearchMode = search};
    };
    const float attackRange = tank_->AttackRange();

    Propose(Weigh(specification_.EscapePrioritySpecification), driveTo(seen_.FriendlyBase, 10, FreeSpotSearch::Random),
            "low health => go to base");
    for (const auto& objective : mapService_.All<ServerCaptureableObject>()) {
        Propose(Weigh(specification_.CapturePrioritySpecification, objective),
                driveTo(objective, 10, FreeSpotSearch::Random), "capture ", objective.get());
    }
    for (const Unit& enemy : seen_.Targetable) {
        if (IsFriend(*enemy)) continue;
        // Noted for enemies out of attack range too. This is what keeps them in `Known` after they
        // drop out of sight, until the memory runs out.
        memorizedUnits_[enemy->InstanceId()] = mapService_.CurrentTick();
        const float priority = Weigh(specification_.AutoAttackPrioritySpecification, enemy);
        // With a range of 25, an enemy at 20 passes (400 <= 625) and gets both an attack and a
        // drive. They share a priority but do not compete, being of different kinds.
        if (SquaredDistanceTo(*enemy) <= attackRange * attackRange)
            Propose(priority, AutoAttackActor{enemy, true}, "auto attack => attack ", enemy.get());
        Propose(priority, driveTo(enemy, std::min(attackRange, 10.f)), "attack => drive into range ", enemy.get());
    }
    for (const Unit& fellow : seen_.Targetable) {
        // The bot's own tank can be among the targetable units and must not be told to follow
        // itself.
        if (!IsFriend(*fellow) || fellow == tank_) continue;
        Propose(Weigh(specification_.SupportPrioritySpecification, fellow), driveTo(fellow, std::min(attackRange, 5.f)),
                "support => drive into range ", fellow.get());
    }
    for (const auto& spot : mapService_.All<ServerPowerUpSpot>()) {
        if (spot->HasPowerUp())
            Propose(Weigh(specification_.PowerUpPrioritySpecification, spot), driveTo(spot, 0), "powerup ", spot.get());
    }
}

void SimpleBot::DoSkillBehaviors(const Skill& skill) {
    if (!skill) return;
    Consider(*skill);
    for (const Core::SkillBehaviorType type : activeSkillSpec_->BehaviorTypes) {
        // Caught per type, so one failing behaviour does not stop the skill's others or the rest
        // of the decision. Commands it had proposed before it threw stay in the list.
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
    // No expression is weighed here: the need itself is the condition, and the use gets the full
    // 100.
    const auto useIf = [&](bool isNeeded) {
        if (isNeeded) ProposeSkill(referencePriority, {skill}, "activate");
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
            // Remembered for `PioneerMaintenanceBeamCancel`. If the cancelling behaviour comes
            // first in the order of skills, it sees the answer of the decision before.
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
            // Without the first test, a tank that has no energy at all would satisfy 0 <= 0 and
            // ask for the item at each decision.
            return useIf(tank_->MaxEnergyPoints() > 0 && tank_->EnergyPoints() <= tank_->MaxEnergyPoints() / 3);
        case PioneerGrapplingHook:
            return DoGrapplingHookBehavior(skill);
        case PioneerMaintenanceBeamCancel:
            // The cancel is held back only while there is someone to heal and the bot's own hull
            // is damaged; in all other cases it is proposed at 100.
            if (hasHealTarget_ && tank_->HullPoints() != tank_->MaxHullPoints()) return;
            return Propose(referencePriority, SkillActor{skill});
    }
}

/// Skills are too good for anything less than a tank or the strongest sentries. None while the skill is not ready.
SimpleBot::Units SimpleBot::SkillTargets(const Skill& skill) const {
    // A copy, since the filter must not thin out `Targetable` for the behaviours that follow.
    Units targets = seen_.Targetable;
    std::erase_if(targets, [&](const Unit& unit) {
        const bool isWorthIt =
            unit->Is<ServerTank>() || (unit->Is<ServerSentry>() && unit->As<ServerSentry>()->Level() > 2);
        // Readiness is tested per unit, which empties the list for a skill that is not ready;
        // callers that loop over it need no check of their own.
        return !skill->Ready() || !isWorthIt ||
               !skill->Specification().UnitTargetingFilter.IsValidTarget(*tank_, *unit);
    });
    return targets;
}

SimpleBot::Unit SimpleBot::DoUnitSkillBehavior(const Skill& skill, const Priority& priority) {
    // An empty priority turns the behaviour off, here and in the other methods that take one.
    if (!priority) return nullptr;
    for (const Unit& target : SkillTargets(skill)) {
        if (SquaredDistanceTo(*target) > RangeOf(*skill) * RangeOf(*skill)) continue;
        ProposeSkill(Weigh(priority, target), {.SkillManager = skill, .TargetInstance = target}, "cast ", target.get());
        // The first fitting unit ends the search, so at most one command results; the return value
        // tells the caller that there was a target.
        return target;
    }
    return nullptr;
}

void SimpleBot::DoAreaSkillBehavior(const Skill& skill, const Priority& priority, float rangeFactor) {
    if (!priority) return;
    // The impact radius counts because the aim may fall short of the target. With range 20, radius
    // 5 and factor 1 the reach is 25: for a target at 24 the aim lies at 20, and the remaining 4
    // are within the radius.
    const float reach = (RangeOf(*skill) + skill->Specification().GetImpactRadius(skill->Level())) * rangeFactor;
    for (const Unit& target : SkillTargets(skill)) {
        const Vector3 offset = (target->Position() - tank_->Position()).Flat();
        if (offset.Magnitude() > reach) continue;
        const Vector3 aim = tank_->Position() + offset.Normalized() * std::min(RangeOf(*skill), offset.Magnitude());
        ProposeSkill(Weigh(priority, target), {.SkillManager = skill, .TargetPosition = aim}, "attack ", target.get());
    }
}

void SimpleBot::DoImmediateAreaSkillBehavior(const Skill& skill, Core::SkillBehaviorType type) {
    const Priority priority = specification_.GetSkillPrioritySpecification(type);
    // Not going through `SkillTargets`, this has to test readiness and the targeting filter
    // itself. The impact radius does not extend the range here, as the aim is the unit's own
    // place.
    if (!priority || !skill->Ready()) return;
    for (const Unit& target : seen_.Targetable) {
        if (!skill->Specification().UnitTargetingFilter.IsValidTarget(*tank_, *target)) continue;
        if (SquaredDistanceTo(*target) > RangeOf(*skill) * RangeOf(*skill)) continue;
        ProposeSkill(Weigh(priority, target), {.SkillManager = skill, .TargetPosition = target->Position()}, "attack ",
                     target.get());
    }
}

void SimpleBot::DoDirectionSkillBehavior(const Skill& skill, const Priority& priority, float rangeFactor,
                                         float angleLimit) {
    if (!priority) return;
    for (const Unit& target : SkillTargets(skill)) {
        const Vector3 offset = (target->Position() - tank_->Position()).Flat();
        // A target on the very same spot gives no direction to normalise; the tank's own heading
        // stands in.
        const Vector3 direction = offset == Vector3::Zero ? tank_->Forward() : offset.Normalized();
        if (offset.Magnitude() > RangeOf(*skill) * rangeFactor) continue;
        if (Core::MovementHelper::GetYRotation(tank_->Forward(), direction) > angleLimit) continue;
        ProposeSkill(Weigh(priority, target), {.SkillManager = skill, .TargetDirection = direction}, "attack ");
    }
}

void SimpleBot::DoDirectSkillBehavior(const Skill& skill, const Priority& priority) {
    // Weighed without an object: inputs about one refer to whichever was weighed last.
    if (priority && skill->Ready()) ProposeSkill(Weigh(priority), {skill}, "activate");
}

void SimpleBot::DoAreaMovementSkillBehavior(const Skill& skill, const Priority& priority) {
    const Core::IMovementMotor* motor = tank_->MovementMotor();
    if (!priority || !skill->Ready() || !motor || !motor->IsMoving()) return;
    // Saves the skill for longer ways: at range 30, a goal 14 away is left to plain driving, one
    // at 15 is not.
    if (motor->MovementTargetDistance() < RangeOf(*skill) / 2) return;
    const Vector3 goal = tank_->Position() + motor->MovementTargetDirection() * motor->MovementTargetDistance();
    ProposeSkill(Weigh(priority), {.SkillManager = skill, .TargetPosition = goal}, "move to position ");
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
            // Friends may come after the victim in the list, so the loop runs to its end before
            // either result is used.
            hasHelp |= distance < tank_->AttackRange();
        } else if (distance < RangeOf(*skill) && other->MovementMotor() &&
                   other->MovementMotor()->NormVelocityMagnitude() < 0.1f) {
            if (!weakest || other->HullPoints() < weakest->HullPoints()) weakest = other;
        }
    }
    if (!hasHelp || !weakest) return;
    Propose(referencePriority,
            SkillActor{.SkillManager = skill, .TargetDirection = weakest->Position() - tank_->Position()});
}

}  // namespace Vornholt::Game::Server
