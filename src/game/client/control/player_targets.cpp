#include <algorithm>

#include "client/context/cached_prefs.h"
#include "game/client/client_map_service.h"
#include "game/client/control/tank_player_controller.h"
#include "game/client/objects/client_npcs.h"
#include "game/client/objects/client_tank.h"
#include "game/core/common_statics.h"
#include "protocol/match/client_to_server/instance_messages.h"

// Which unit the player has selected, and which one his tank attacks.
namespace Vornholt::Game::Client {

using Core::CommonStatics;

namespace {

template <class Kind>
bool Is(const ClientUnit& unit) {
    return dynamic_cast<const Kind*>(&unit) != nullptr;
}

bool CanBeTargeted(const ClientDestructibleObject& unit) {
    return unit.UnitObject() && unit.Visible() && !unit.UntargetableByAutoAttacks();
}

/// Creeps that leave the player's team alone are in the way of who looks for a tank.
bool IsIdleCreep(const ClientUnit& unit, Common::Team playerTeam) {
    const auto* creep = dynamic_cast<const ClientCreep*>(&unit);
    return Is<ClientMarchingCreep>(unit) || (creep && !creep->IsAttackingTeam(playerTeam));
}

/// Lower comes first: the other player team before the wild one, then by kind, then the weakest.
std::tuple<int, int, float> EnemyRank(const ClientUnit& unit, const ClientTank& self) {
    const int team = Common::TeamExtensions::IsEnemyPlayerTeam(unit.Team(), self.Team()) ? 0
                     : unit.Team() == Common::Team::TeamAI                               ? 1
                                                                                         : 2;
    const std::array kinds{Is<ClientBaseTarget>(unit), Is<ClientTank>(unit), Is<ClientControlTower>(unit),
                           Is<ClientSkillUnit>(unit)};
    return {team, static_cast<int>(std::ranges::find(kinds, true) - kinds.begin()), unit.HullPoints()};
}

/// Lower comes first: the player's own tank, then other tanks, then the rest; among equals the weakest.
std::tuple<int, int, float> FriendRank(const ClientUnit& unit, const ClientTank& self) {
    return {!Is<ClientTank>(unit), &unit != &self, unit.HullPoints()};
}

void SendAttack(const ClientTank& tank, const ClientDestructibleObject* target) {
    auto order = std::make_shared<ToServer::ActivateUnitAutoAttack>();
    order->InstanceId = tank.InstanceId();
    order->EnableAutoAttacks = target != nullptr;
    if (target) order->TargetInstanceId = target->InstanceId();
    tank.MapService().Send(std::move(order));
}

}  // namespace

// --- The selection

void TankPlayerController::SetSelectedUnit(Target unit) {
    if (unit == selectedUnit_ || (unit && unit->UntargetableByAutoAttacks())) return;
    selectedUnit_ = std::move(unit);
    OnSelectedUnitChanged.Raise(selectedUnit_);
}

std::vector<std::shared_ptr<ClientUnit>> TankPlayerController::FindTargets(TargetingMode mode, float distanceLimit,
                                                                           bool includeCreeps) const {
    std::vector<std::shared_ptr<ClientUnit>> candidates;
    const auto tank = PlayerTank();
    const bool seeksEnemy = mode == TargetingMode::EnemyUnits;
    if (!tank || (!seeksEnemy && mode != TargetingMode::FriendlyUnits)) return candidates;
    std::ranges::copy_if(AllUnits(), std::back_inserter(candidates), [&](const auto& unit) {
        if ((unit->Team() != tank->Team()) != seeksEnemy || !CanBeTargeted(*unit) || !unit->IsVisibleOnScreen())
            return false;
        if (seeksEnemy && !includeCreeps && IsIdleCreep(*unit, tank->Team())) return false;
        return Distance(unit->Position(), tank->Position()) <= distanceLimit + unit->AttackableRadius();
    });
    std::ranges::stable_sort(candidates, {},
                             [&](const auto& unit) { return (seeksEnemy ? EnemyRank : FriendRank)(*unit, *tank); });
    return candidates;
}

void TankPlayerController::SelectNextTarget(TargetingMode mode, float distanceLimit, bool includeCreeps) {
    const auto candidates = FindTargets(mode, distanceLimit, includeCreeps);
    auto next = std::find(candidates.begin(), candidates.end(), selectedUnit_);
    if (next == candidates.end() || ++next == candidates.end()) next = candidates.begin();
    SetSelectedUnit(candidates.empty() ? nullptr : *next);
}

void TankPlayerController::DropLostTargets() {
    if (selectedUnit_ && !CanBeTargeted(*selectedUnit_)) SetSelectedUnit(nullptr);
    if (!attackedUnit_) return;
    if (!CanBeTargeted(*attackedUnit_)) StopAttacking();
    if (!attackedUnit_->UnitObject() || attackedUnit_->IsDead()) SetAttackedUnit(nullptr);
}

// --- The attack

void TankPlayerController::AttackSelectedUnit() {
    const auto tank = PlayerTank();
    if (!selectedUnit_ || !tank || tank->IsDead()) return;
    if (selectedUnit_ == attackedUnit_) return StopAttacking();
    SendAttack(*tank, selectedUnit_.get());
    OnAutoAttackActivated.Raise();
}

void TankPlayerController::StopAttacking() {
    if (attackedUnit_) SendAttack(*PlayerTank(), nullptr);
}

void TankPlayerController::SetAttackedUnit(Target unit) {
    if (unit == attackedUnit_ || (unit && (unit == PlayerTank() || unit->UntargetableByAutoAttacks()))) return;
    attackedUnit_ = std::move(unit);
    attackedUnitDied_.Reset();
    if (attackedUnit_) attackedUnitDied_ = attackedUnit_->OnDeath.Subscribe([this](auto&) { OnAttackedUnitDied(); });
}

void TankPlayerController::OnRemoteAutoAttackTargetChanged(ClientUnit& tank, const Target& target, bool enabled) {
    if (enabled && target) {
        SetSelectedUnit(target);
        SetAttackedUnit(target);
        if (CachedPrefs::Controls::ControlType() != ControlType::Thumb) FollowUnit(attackedUnit_, tank.AttackRange());
    } else if (!enabled && attackedUnit_) {
        SetAttackedUnit(nullptr);
        followedUnit_ = nullptr;
    }
}

void TankPlayerController::OnAttackedUnitDied() {
    SetSelectedUnit(nullptr);
    SetAttackedUnit(nullptr);
    SelectNextTarget(TargetingMode::EnemyUnits, PlayerTank()->AttackRange(), true);
    AttackSelectedUnit();
}

}  // namespace Vornholt::Game::Client
