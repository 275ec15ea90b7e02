/*
 * Keeps up the sentries of one control point. Each tick, UpdateUnits exchanges outdated sentries
 * while the group is inactive, clears out the dead, carries on the build and then runs the part
 * that all groups share. Both builds and exchanges end in SpawnSentry, which takes the
 * specification for the owning team's current level and marks the point for sync. Apart from the
 * tick, damage to a tank of the point's team can turn the awake group on the attacker.
 */
#include "engine/physics/collider.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/npc_controller.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/debug_log.h"
#include "game/server/objects/server_tank.h"

namespace Vornholt::Game::Server {

namespace {

const Logger sentryLog = Logger::Get("SentryController");

/// A level beyond the map's list has the last entry.
const Core::SentrySpecification* SentryOfTeam(const ServerControlPoint& point) {
    const auto& sentries = point.MapService().Map().MapSpecification().SentryObjectTemplates;
    // The clamp below needs at least one entry. With three entries, level 5 gives index 2 and a
    // negative level gives index 0.
    if (sentries.empty()) return nullptr;
    const int32_t level = point.MapService().GetSentryLevel(point.Team());
    return sentries[std::clamp(level, 0, static_cast<int32_t>(sentries.size()) - 1)].Get();
}

}  // namespace

SentryController::SentryController(ServerControlPoint& point)
    : NpcController(point, true, point.Specification().SentryActivationCollider->Radius(),
                    point.Specification().SentryRangeCollider->Radius()),
      point_(point) {
    subscriptions_.push_back(point.MapService().OnPlayerJoined.Subscribe([this](ServerMapPlayer& player) {
        subscriptions_.push_back(player.Tank->OnDamage.Subscribe(
            [this](const auto& tank, const DamageEventArgs& damage) { OnTankDamage(tank, damage); }));
    }));
}

void SentryController::UpdateUnits() {
    if (!UnitsActive()) UpgradeSentries();
    // The dead go before HasFreeSlots counts the units, or a lost sentry would hold its slot for
    // this tick.
    if (DestroyUnitsIf(&ServerNpc::IsDead) > 0) point_.RequireSync();
    // While one of these conditions fails, secondsToBuild_ keeps its remainder, and the build
    // later goes on from there.
    if (point_.Team() != Common::Team::TeamNeutral && point_.CaptureLevel() == 0 && HasFreeSlots()) Build();
    UpdateGroup();
}

void SentryController::UpgradeSentries() {
    const Core::SentrySpecification* best = Units().empty() ? nullptr : SentryOfTeam(point_);
    if (!best) return;
    // Only those that have folded in: the end of any other would be taken for a kill.
    const auto isOutdated = [&](const ServerNpc& sentry) {
        return sentry.IsAlive() && !sentry.ActiveNpc() && sentry.Level() < best->Level;
    };
    // Each sentry removed gets one attempt at a successor, without build time. If no hatch is
    // free, the slot stays open for Build.
    for (size_t replaced = DestroyUnitsIf(isOutdated); replaced > 0; --replaced) SpawnSentry();
}

bool SentryController::HasFreeSlots() const {
    return std::cmp_less(Units().size(), point_.MapService().GetSentryCount(point_.Team()));
}

void SentryController::Build() {
    // The tick that starts a build already counts: 10 s at 0.5 s per tick end on the 20th call. A
    // duration of 0 spawns in the same call.
    if (secondsToBuild_ == 0) secondsToBuild_ = point_.SentryBuildDurationSec();
    secondsToBuild_ -= point_.MapService().SecondsPerTick();
    if (secondsToBuild_ <= 0) BuildSentryImmediately();
}

void SentryController::BuildSentryImmediately() {
    if (!HasFreeSlots()) return;
    // Ends a running build too, so the next one starts with the full duration, even if the spawn
    // finds no free hatch.
    secondsToBuild_ = 0;
    SpawnSentry();
}

void SentryController::SpawnSentry() {
    std::span<const Ref<SceneObject>> hatches;
    // Without a hatch manager the span stays empty, so nothing spawns and no sync is asked for.
    if (const Core::HatchManager* manager = point_.HatchManager()) hatches = manager->SpawnPoints;
    if (Spawn(SentryOfTeam(point_), hatches)) point_.RequireSync();
}

void SentryController::ResetSentries() {
    LogDebug(sentryLog, "{0} sentries reset", point_.Name());
    secondsToBuild_ = 0;
    StandDown();
}

void SentryController::OnTankDamage(const ServerMapObject& tank, const DamageEventArgs& damage) {
    const auto& attacker = damage.SourceUnit;
    // The first attacker holds: as long as highPrioTarget_ is set, later ones do not draw the
    // group away.
    if (!UnitsActive() || highPrioTarget_ || tank.Team() != point_.Team()) return;
    if (!attacker || !attacker->Is<ServerTank>() || attacker->Team() == tank.Team() || !IsOnLeash(attacker->Position()))
        return;
    LogDebug(sentryLog, "{0} sentries high prio target", point_.Name());
    SetTarget(attacker);
    highPrioTarget_ = true;
}

}  // namespace Vornholt::Game::Server
