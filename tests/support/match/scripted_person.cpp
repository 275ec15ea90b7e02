/*
 * Turns simple orders into the messages of one client: the state of the match is read straight
 * from the server's objects, and the actions go out through client_.Command. Fighting starts with
 * NearestEnemy, whose find goes on to Attack and UseSkills. Driving goes from DriveTo, which keeps
 * a path in corners_, to Steer, which sends the movement. heading_ holds the last heading sent, by
 * which Steer drops repeats and DriveTo tells a halted tank from a stuck one. A single call to
 * DriveTo only sets the heading to the next corner, so it must be repeated until the tank arrives.
 */
#include "support/match/scripted_person.h"

#include <algorithm>

#include "engine/navigation/navigation.h"
#include "game/core/motors/geometry_util.h"
#include "game/server/objectives/server_base.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/client_to_server/instance_messages.h"

namespace Vornholt::Game::Server {

using Core::SkillTargetingType;
using Engine::Navigation;

namespace {

// Measured to the edge of the other: 10 metres between the centres and a radius of 3 leave 7.
// Negative when the tank stands inside that radius.
float GapTo(const ServerTank& tank, const ServerDestructibleObject& other) {
    return Distance(tank.Position(), other.Position()) - other.AttackableRadius();
}

bool Undoes(const ServerUserTriggeredSkill& skill) {
    return std::ranges::count(skill.Specification().BehaviorTypes, Core::SkillBehaviorType::DeadeyeSteadyAimCancel) > 0;
}

// Only a price in energy is checked, and having exactly the price is enough. A skill with another
// type of cost passes whatever it costs.
bool CanPay(const ServerTank& tank, const ServerUserTriggeredSkill& skill) {
    const Core::UserTriggeredSkillSpecification& record = skill.Specification();
    return record.CostType != Core::ResourceType::Energy || record.GetCosts(skill.Level()) <= tank.EnergyPoints();
}

}  // namespace

// ---- Seeing

std::shared_ptr<ServerDestructibleObject> ScriptedPerson::NearestEnemy(
    float distance, const std::function<bool(const ServerDestructibleObject&)>& counts) const {
    const ServerTank& tank = Tank();
    std::shared_ptr<ServerDestructibleObject> nearest;
    for (const auto& object : tank.MapService().DestructibleObjects()) {
        if (!Common::TeamExtensions::IsEnemyPlayerTeam(object->Team(), tank.Team()) || object->IsDead() ||
            !object->IsVisible(tank.Team()) || object->UntargetableByAutoAttacks() || GapTo(tank, *object) > distance ||
            !counts(*object))
            continue;
        // The limit shrinks to the nearest gap so far, so one comparison serves for range and for
        // nearness. From a limit of 30, an enemy at 20 lowers it to 20, and one at 25 is then
        // passed over. At an equal gap the later object wins.
        distance = GapTo(tank, *object);
        nearest = object;
    }
    return nearest;
}

// ---- Driving

void ScriptedPerson::Steer(const Vector3& heading) {
    constexpr float leastTurn = 5;  // degrees; a thumb is no finer
    const bool isHalt = heading == Vector3::Zero;
    // A dropped turn leaves heading_ as it was, so small turns add up: 3 degrees are not sent, but
    // 3 more make 6 against the last heading sent, and those are. A halt is compared exactly,
    // since a zero vector has no direction to measure an angle from.
    if (Tank().IsDead() || (isHalt ? heading_ == heading : Engine::Angle(heading, heading_) < leastTurn)) return;
    heading_ = heading;
    FromClient::UnitMovementMotorCommand command;
    command.System = Common::TargetingSystem::Movement;
    command.TargetingType = isHalt ? Common::TargetingType::None : Common::TargetingType::Direction;
    if (!isHalt) command.TargetDirection = heading;
    command.IsNewCommand = true;
    command.StartTick = Tank().MapService().CurrentTick() + 1;
    client_.Command(command);
}

void ScriptedPerson::Halt() {
    // Without corners the next DriveTo plans anew, even to the same goal.
    corners_.clear();
    Steer({});
}

void ScriptedPerson::DriveTo(const Vector3& place, float nearEnough) {
    constexpr float planSec = 2, patienceSec = 1.5f, evasionSec = 1, leastHeadway = 1.5f, cornerReached = 2;
    const int areas = Core::NavMeshLayerMask::DefaultLayerMask;
    const double now = Engine::Time::FixedTime();
    const Vector3 here = Tank().Position();
    // Height is ignored here, so a goal on a slope counts as reached from below. This test comes
    // before the evasion, so a tank that arrives while it turns aside still halts.
    if (Tank().IsDead() || Distance(here.Flat(), place.Flat()) <= nearEnough) return Halt();

    // Tanks do not give way to each other: who is stuck turns aside for a moment.
    if (now < evadesUntil_) return;
    // Headway is measured from the last noted place, not from the last call, so a slow tank is not
    // taken for a stuck one as long as it gains 1.5 metres within 1.5 seconds. A halted tank
    // restarts the clock, or it would seem stuck as soon as it set off.
    if (heading_ == Vector3::Zero || Distance(here, lastPlace_) > leastHeadway) {
        lastPlace_ = here;
        hasMovedAt_ = now;
    } else if (now - hasMovedAt_ > patienceSec) {
        // Both times lie at the end of the evasion. Stuck at second 10, the tank ignores new plans
        // until 11, and can count as stuck again only after 12.5.
        evadesUntil_ = hasMovedAt_ = now + evasionSec;
        planAgainAt_ = 0;
        const bool toTheLeft = Tank().InstanceId() % 2;
        // A little more than a right angle, so the tank also backs off slightly. The side depends
        // on the id alone and is the same every time.
        return Steer(Quaternion::AngleAxis(toTheLeft ? -100.f : 100.f, Vector3::Up) * heading_);
    }

    if (corners_.empty() || goal_ != place || now >= planAgainAt_) {
        // Without a path the tank keeps its last heading, and goal_ and planAgainAt_ stay as they
        // were.
        if (!Navigation::Path(here, place, areas, corners_)) return;
        goal_ = place;
        planAgainAt_ = now + planSec;
    }
    // The last corner is never dropped: corners_[0] is read below, and nearEnough, not
    // cornerReached, decides on arrival.
    while (corners_.size() > 1 && Distance(here.Flat(), corners_[0].Flat()) < cornerReached)
        corners_.erase(corners_.begin());
    Steer((corners_[0] - here).Flat().Normalized());
}

void ScriptedPerson::DriveHome() {
    for (const auto& base : Tank().MapService().AllOfTeam<ServerBase>(Tank().Team())) DriveTo(base->Position(), 8);
}

// ---- Fighting

void ScriptedPerson::Attack(const ServerDestructibleObject& target) {
    const auto& attack = Tank().AutoAttack();
    // The same target is ordered again if its attack has been switched off in the meantime.
    if (attack->Target() == &target && attack->AutoAttackEnabled()) return;
    FromClient::ActivateUnitAutoAttack request;
    request.TargetInstanceId = target.InstanceId();
    request.EnableAutoAttacks = true;
    client_.Command(request);
}

void ScriptedPerson::UseSkills(const ServerDestructibleObject& enemy) {
    const ServerTank& tank = Tank();
    for (const UnitSkillSlot& slot : tank.Skills()) {
        const auto& skill = slot.Skill();
        if (!skill || !skill->Ready() || Undoes(*skill) || !CanPay(tank, *skill)) continue;
        const Core::UserTriggeredSkillSpecification& record = skill->Specification();
        const SkillTargetingType type = record.TargetingType;
        if (type == SkillTargetingType::Passive) continue;

        const float range = record.GetRange(skill->Level());
        // The enemy is the candidate unless the type says otherwise. A Direct skill has only the
        // tank itself, at distance 0. A Unit skill adds the tanks of the own team, and its filter
        // then decides whether friend or enemy stays.
        std::vector<const ServerDestructibleObject*> targets{&enemy};
        if (type == SkillTargetingType::Direct) targets = {&tank};
        if (type == SkillTargetingType::Unit) {
            for (const auto& friendly : tank.MapService().GetTanksOfTeam(tank.Team()))
                targets.push_back(friendly.get());
            std::erase_if(targets, [&](const auto* object) {
                return object->IsDead() || !record.UnitTargetingFilter.IsValidTarget(tank, *object);
            });
        }
        // From centre to centre, unlike GapTo: a large enemy whose edge is in range may still be
        // too far for a skill.
        std::erase_if(targets,
                      [&](const auto* object) { return Distance(tank.Position(), object->Position()) > range; });
        if (targets.empty()) continue;
        // The lowest NormHullPoints wins: of friends at 0.8 and 0.3, the second one. The list must
        // not be empty here, which the line above ensures.
        const ServerDestructibleObject* target =
            *std::ranges::min_element(targets, {}, &ServerDestructibleObject::NormHullPoints);
        const Vector3 offset = target->Position() - tank.Position();

        FromClient::ActivateUnitSkill request;
        request.SkillId = record.Id;
        if (type == SkillTargetingType::Direction) {
            request.TargetDirection = offset;
        } else {
            request.TargetPosition = target->Position();
            request.TargetInstanceId = target->InstanceId();
        }
        return client_.Command(request);  // two at once would take the turret from each other
    }
}

std::shared_ptr<ServerDestructibleObject> ScriptedPerson::AttackNearBy() {
    const float range = Tank().AttackRange();
    // Any tank in range goes before everything else, even a tank at 9 metres before another object
    // at 3.
    auto enemy = NearestEnemy<ServerTank>(range);
    if (!enemy) enemy = NearestEnemy(range);
    if (enemy) Attack(*enemy);
    return enemy;
}

bool ScriptedPerson::FightNearBy() {
    const auto enemy = AttackNearBy();
    // The enemy comes from the range of the gun, so a skill that reaches farther waits until
    // someone is within that range.
    if (enemy) UseSkills(*enemy);
    return enemy != nullptr;
}

void ScriptedPerson::BuyAsRecommended() {
    // The flag is read from the server's tank, so the request is repeated until the server has set
    // it.
    if (Tank().AutobuyShopItems) return;
    FromClient::SetAutobuyShopItems request;
    request.Autobuy = true;
    client_.Command(request);
}

}  // namespace Vornholt::Game::Server
