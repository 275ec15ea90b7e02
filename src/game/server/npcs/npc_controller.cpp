/*
 * Leads a group of NPC units that belongs to one map object: it spawns them at free points, wakes
 * them, gives them a common target and sends them after it. `UpdateGroup` is the repeated step. At
 * rest it looks for an enemy close by; in a fight it refreshes `hostileUnits_`, chooses `target_`
 * from it and moves the units, and it puts them to rest once no opponent is left. A group that is
 * not hostile wakes through `AttackUnit` alone.
 */
#include "game/server/npcs/npc_controller.h"

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "game/core/common_statics.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objects/debug_log.h"
#include "game/server/skills/auto_attack_skill_manager.h"

namespace Vornholt::Game::Server {

namespace {
const Logger npcLog = Logger::Get("NpcController");
}

NpcController::NpcController(ServerMapObject& owner, bool hostile, float activationRadius, float movementRadius)
    : owner_(owner), hostile_(hostile), activationRadius_(activationRadius), movementRadius_(movementRadius) {}

NpcController::~NpcController() { Release(); }

void NpcController::Release() {
    // The units live on without a controller and must not keep a pointer to this one. `units_` is
    // emptied first, so `StandDown` finds no unit to aim anew, and a second call does nothing
    // more.
    for (const auto& unit : std::exchange(units_, {})) unit->Controller = nullptr;
    StandDown();
}

// --- The units

bool NpcController::Spawn(const Core::MapObjectSpecification* specification,
                          std::span<const Ref<SceneObject>> spawnPoints) {
    // A point is taken as long as a unit in `units_` came from it. With units from the first and
    // third of three points, the second is chosen; null entries are skipped.
    const auto point = std::ranges::find_if(spawnPoints, [this](const auto& candidate) {
        return candidate && !std::ranges::count(units_, candidate, &ServerNpc::SpawnPoint);
    });
    if (point == spawnPoints.end() || !specification) {
        // Warns once per controller, however often the spawn is tried again.
        if (!std::exchange(lackReported_, true))
            npcLog.Warn(owner_.Name() + " lacks a spawn point or a record for a unit");
        return false;
    }
    const auto unit = As<ServerNpc>(owner_.MapService().CreateObject(
        nullptr, specification, specification->Id, (*point)->Position(), (*point)->Rotation(), owner_.Team()));
    Engine::Require(unit).SpawnPoint = *point;
    unit->Controller = this;
    // A unit that arrives during a fight has to be aimed here, because `SetTarget` does nothing
    // while the target stays the same.
    if (unitsActive_) {
        unit->ActivateNpc();
        if (target_) Aim(*unit);
    }
    units_.push_back(unit);
    return true;
}

// The units to remove are collected first, as erasing while walking through `units_` would break
// the iteration. Each has left the group and lost its controller before `Destroy` runs, and
// `leaving` keeps it alive until then. An emptied group stands down with the next `UpdateGroup`.
size_t NpcController::DestroyUnitsIf(const std::function<bool(const ServerNpc&)>& test) {
    std::vector<std::shared_ptr<ServerNpc>> leaving;
    std::ranges::copy_if(units_, std::back_inserter(leaving), [&](const auto& unit) { return test(*unit); });
    for (const auto& unit : leaving) {
        std::erase(units_, unit);
        unit->Controller = nullptr;
        unit->Destroy();
    }
    return leaving.size();
}

// --- The fight

void NpcController::UpdateGroup() {
    if (units_.empty()) {
        StandDown();
        return;
    }
    if (!unitsActive_) {
        // The update that wakes the group ends here; opponents are gathered from the next one on.
        if (hostile_ && IsEnemyInActivationRadius()) ActivateUnits();
        return;
    }
    UpdateHostileUnits();
    if (hostileUnits_.empty()) {
        DeactivateUnits();
        return;
    }
    ChooseTarget();
    // `Approach` may drop the target for the whole group, so `target_` is tested again before each
    // unit.
    for (size_t i = 0; i < units_.size() && target_; ++i) Approach(*units_[i]);
}

void NpcController::AttackUnit(ServerUnit& attacker) {
    const auto shared = attacker.Shared<ServerUnit>();
    // For a group that is not hostile this is the one way into the list. A hostile group rebuilds
    // its list with the next update anyway.
    if (!std::ranges::count(hostileUnits_, shared)) hostileUnits_.push_back(shared);
    ActivateUnits();
}

void NpcController::ActivateUnits() {
    LogDebug(npcLog, "{0} units activated", owner_.Name());
    unitsActive_ = true;
    for (const auto& unit : units_) unit->ActivateNpc();
}

void NpcController::DeactivateUnits() {
    LogDebug(npcLog, "{0} units deactivated", owner_.Name());
    StandDown();
    for (const auto& unit : units_) unit->DeactivateNpc();
}

void NpcController::StandDown() {
    unitsActive_ = false;
    hostileUnits_.clear();
    SetTarget(nullptr);
}

// The first unit's range stands for the whole group, so mixed ranges are not told apart.
float NpcController::GetAttackRange() const { return units_.empty() ? 0 : units_.front()->AttackRange(); }

bool NpcController::IsOnLeash(const Vector3& position) const {
    // A unit at the edge of its movement radius can still shoot as far as its range. With a radius
    // of 10 and a range of 5 the leash is 15, compared as 225 to spare the root.
    const float leash = movementRadius_ + GetAttackRange();
    return (position - owner_.Position()).SqrMagnitude() <= leash * leash;
}

bool NpcController::IsEnemy(const ServerUnit& unit) const {
    return Common::TeamExtensions::IsEnemyPlayerTeam(unit.Team(), owner_.Team()) && unit.IsAlive() &&
           !unit.IgnoredByNpcs();
}

// Sight plays no part here. Keep the activation radius within the leash: with 20 against 15, an
// enemy at 18 would wake the group, and the next update would put it to rest again.
bool NpcController::IsEnemyInActivationRadius() const {
    const Vector3 center = owner_.Position();
    return std::ranges::any_of(owner_.MapService().Units(), [&](const auto& unit) {
        return IsEnemy(*unit) && (unit->Position() - center).SqrMagnitude() <= activationRadius_ * activationRadius_;
    });
}

void NpcController::UpdateHostileUnits() {
    if (hostile_) {
        hostileUnits_.clear();
        for (const auto& unit : owner_.MapService().Units()) {
            if (IsEnemy(*unit) && IsOnLeash(unit->Position())) hostileUnits_.push_back(unit);
        }
    } else {
        // Attackers are only weeded out here. One who was dropped for hiding or leaving the leash
        // must attack again to come back.
        std::erase_if(hostileUnits_, [this](const auto& unit) {
            return unit->IsDead() || !unit->IsVisible(owner_.Team()) || !IsOnLeash(unit->Position());
        });
    }
}

/// The enemy nearest to the first unit, one in sight before all others: nobody can shoot at the rest.
void NpcController::ChooseTarget() {
    const Vector3 leader = units_.front()->Position();
    // `false` sorts before `true`, so a visible enemy at a squared distance of 400 beats a hidden
    // one at 25. The list must not be empty, which `UpdateGroup` checks beforehand.
    const auto& nearest = *std::ranges::min_element(hostileUnits_, {}, [&](const auto& unit) {
        return std::pair(!unit->IsVisible(owner_.Team()), (unit->Position() - leader).SqrMagnitude());
    });
    if (nearest != target_) LogDebug(npcLog, "{0} units target changed", owner_.Name());
    SetTarget(nearest);
}

void NpcController::SetTarget(std::shared_ptr<ServerUnit> target) {
    // The same target is usually chosen again with each update; returning here leaves the running
    // attacks undisturbed.
    if (target == target_) return;
    if (!target) highPrioTarget_ = false;
    target_ = std::move(target);
    for (const auto& unit : units_) Aim(*unit);
}

void NpcController::Aim(ServerNpc& unit) const {
    const auto attack = unit.AutoAttack();
    if (!attack) return;
    attack->SetTarget(target_.get());
    attack->SetAutoAttackEnabled(target_ != nullptr);
}

void NpcController::Approach(ServerNpc& unit) {
    if (unit.IsDead() || !unit.ActiveNpc()) return;
    // An attack ends by itself while its team does not see the target, as a sentry's does that has just come out.
    if (const auto& attack = unit.AutoAttack(); attack && !attack->AutoAttackEnabled()) Aim(unit);

    const Vector3 away = unit.Position() - target_->Position();
    const float range = GetAttackRange();
    // Past this line `away` is longer than the range and so not zero, which `Normalized` relies
    // on.
    if (away.SqrMagnitude() <= range * range) return;
    // The point lies on the line from target to unit, a little inside the range. With a range of
    // 10 and an overshoot of 1, a unit 25 away is sent to a point 9 from the target.
    const Vector3 destination =
        target_->Position() + away.Normalized() * (range - Core::CommonStatics::MoveInRangeOvershoot);
    // One unit whose way leads off the leash makes the whole group give up the target. The next
    // update chooses anew.
    if (!IsOnLeash(destination)) {
        LogDebug(npcLog, "{0} units target out of range", owner_.Name());
        SetTarget(nullptr);
    } else if (Core::IMovementMotor* motor = unit.MovementMotor()) {
        motor->SetTargetPoint(destination);
    }
}

}  // namespace Vornholt::Game::Server
