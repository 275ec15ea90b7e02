/*
 * Keeps count of what a tank does in its match and copies part of it into the mission results.
 * Kills arrive through AddKill, which also drives streaks and combos; repairs, cleanses and low
 * hull arrive through the event handlers that WatchForStatistics sets up. The credit for a repair
 * or a cleanse goes to the counters of the helping tank, not to those of the tank whose event
 * fired. UpdateSurvivor has to be called repeatedly, since it compares the current tick with the
 * one that the hull handler noted.
 */
#include "game/server/objects/tank_statistics.h"

#include "engine/math/scalar.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objects/debug_log.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"

namespace Vornholt::Game::Server {

namespace {

const Logger statisticsLog = Logger::Get("ServerTank");

const ServerConfiguration& Configuration() { return *ServerContext::Current().ServerConfigurationFixed; }

/// Taking a harm off a friend counts, and a help off an enemy.
void CountCleanse(const ServerTank& tank, ServerMapObject& source, std::optional<Core::ModifierNature> nature) {
    LogDebug(statisticsLog, "{0} removed modifiers with nature {1} from {2}", source.Name(), nature, tank.Name());
    auto* cleanser = source.As<ServerTank>();
    const bool isFriend = source.Team() == tank.Team();
    // A removal without a nature equals neither of the two and so counts nothing.
    if (!cleanser || nature != (isFriend ? Core::ModifierNature::Hostile : Core::ModifierNature::Friendly)) return;
    LogDebug(statisticsLog, "Player {0} cleansed {1} from a modifier.", source.Name(), tank.Name());
    ++cleanser->Statistics.PlayerCleansed;
}

}  // namespace

// --- For missions

void NpcKillStats::NpcKilled(const ServerDestructibleObject& victim, float share) {
    // The tests do not exclude each other: a victim that passes several adds its share to each of
    // those counts.
    if (victim.Is<ServerControlTower>()) TowersDestroyed += share;
    if (victim.Is<ServerMarchingCreep>()) CreepsKilled += share;
    if (const auto* creep = victim.As<ServerCreep>()) {
        if (creep->Type() == Core::CreepType::Marauder) MaraudersKilled += share;
        if (creep->Type() == Core::CreepType::Reaper) ReapersKilled += share;
        if (creep->Type() == Core::CreepType::Sentinel) SentinelsKilled += share;
    }
}

std::string NpcKillStats::ToString() const {
    return Engine::Format(
        "TowersDestroyed: {0:0.0}  CreepsKilled {1:0.0}  MaraudersKilled {2:0.0}  SentinelsKilled {3:0.0}  "
        "ReapersKilled {4:0.0} ",
        TowersDestroyed, CreepsKilled, MaraudersKilled, SentinelsKilled, ReapersKilled);
}

void UpgradeAcquisitionStats::BoughtUpgrade(uint32_t price, int32_t level) {
    // Buying levels 1, 2 and 3 for 100, 200 and 300 credits gives three executed upgrades, one
    // completed and 600 credits spent.
    if (level == MaxUpgradeLevel) ++UpgradesCompleted;
    ++UpgradesExecuted;
    CreditsSpent += price;
}

std::string UpgradeAcquisitionStats::ToString() const {
    return Engine::Format(" CreditsSpent {0}  UpgradesCompleted {1}  UpgradesExecuted {2} ", CreditsSpent,
                          UpgradesCompleted, UpgradesExecuted);
}

void ServerTank::AcquireMissionResults(ToLobbyCore::MissionResults& results) const {
    results.CreditsSpent = Statistics.Upgrades.CreditsSpent;
    results.UpgradesCompleted = Statistics.Upgrades.UpgradesCompleted;
    results.UpgradesExecuted = Statistics.Upgrades.UpgradesExecuted;
    results.TowersDestroyed = Statistics.NpcKills.TowersDestroyed;
    results.CreepsKilled = Statistics.NpcKills.CreepsKilled;
    results.MaraudersKilled = Statistics.NpcKills.MaraudersKilled;
    results.ReapersKilled = Statistics.NpcKills.ReapersKilled;
    results.SentinelsKilled = Statistics.NpcKills.SentinelsKilled;
    results.DamageDealt = SummedDamageDealt;
    results.HpRepaired = static_cast<float>(Statistics.PlayerRepairedSummedHitpoints);
}

// --- Kills

void ServerTank::AddKill(ServerTank& victim) {
    ++Statistics.Kills;
    const int32_t streak = ++Statistics.KillStreak;
    Statistics.BiggestKillStreak = std::max(Statistics.BiggestKillStreak, streak);
    // With |= a flag outlasts the reset of the streak. A fifth kill in a row finds the first two
    // set already and adds PentaKill.
    Statistics.TripleKill |= streak >= 3;
    Statistics.QuadKill |= streak >= 4;
    Statistics.PentaKill |= streak >= 5;
    Statistics.MultiKill |= streak >= 6;
    // KillCombo() reads lastComboTick_, so it must run before that tick is renewed. With a span of
    // 10 seconds, kills at 0, 8 and 20 seconds give combos of 1, 2 and 1.
    killCombo_ = KillCombo() + 1;
    lastComboTick_ = CurrentTick();

    victim.Statistics.LastKiller = InstanceId();
    if (!std::ranges::count(Statistics.VictimTankIds, victim.TankId()))
        Statistics.VictimTankIds.push_back(victim.TankId());
}

int32_t ServerTank::KillCombo() const {
    const float seconds = MapService().ConvertDeltaTicksToSeconds(CurrentTick(), lastComboTick_);
    // The stored combo is not cleared when its time is over, it just reads as 0. A pause of
    // exactly the span still keeps it.
    return seconds > Configuration().ComboTimeSpanSec ? 0 : killCombo_;
}

void ServerTank::ResetTankKillValue() { Statistics.KillStreak = killCombo_ = 0; }

void ServerTank::AddAchievement(const Core::AchievementSpecification& achievement) {
    Statistics.ReceivedAchievements.push_back(&achievement);
}

// --- What happens to the tank

void ServerTank::WatchForStatistics() {
    subscriptions_.push_back(OnHullPointsChanged.Subscribe([this](auto&) {
        const auto limit = static_cast<float>(Configuration().MatchRewardData.SurvivorHitpointLimit);
        // While a tick is noted, later hits do not move it, so the time runs from the first one. A
        // blow that kills does not start it.
        if (IsAlive() && HullPoints() < limit && !lowHullSince_) lowHullSince_ = CurrentTick();
    }));
    subscriptions_.push_back(OnRepair.Subscribe([this](auto&, const RepairEventArgs& repair) {
        auto* helper = Server::As<ServerTank>(repair.Trigger.get());
        // Each repair becomes a whole number by itself, so fractions do not add up over many small
        // ones. What a tank repairs on itself is left out.
        if (helper && helper != this) helper->Statistics.PlayerRepairedSummedHitpoints += Engine::ToInt(repair.Value);
    }));
    subscriptions_.push_back(OnRemoveModifiers.Subscribe([this](auto&, ServerMapObject* source, auto nature, bool any) {
        if (source && any) CountCleanse(*this, *source, nature);
    }));
}

void ServerTank::UpdateSurvivor() {
    if (!lowHullSince_) return;
    const float seconds = MapService().ConvertDeltaTicksToSeconds(CurrentTick(), *lowHullSince_);
    if (seconds > static_cast<float>(Configuration().MatchRewardData.SurvivorTimeout)) Statistics.Survivor = true;
}

}  // namespace Vornholt::Game::Server
