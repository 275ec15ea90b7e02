#include "game/server/objects/kill_handler.h"

#include "engine/math/scalar.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/objects/debug_log.h"
#include "game/server/objects/kill_evaluation.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/effects.h"

namespace Vornholt::Game::Server {

using Common::TeamExtensions;
using Common::UnitType;
using ToClient::CombatMessageType;

namespace {

const Logger killLog = Logger::Get("KillHandler");

const KillRewardData& Rewards() { return ServerContext::Current().ServerConfigurationFixed->KillReward; }

const std::string& GetUnitName(const ServerMapObject& object) {
    return object.Owner() ? object.Owner()->PlayerName : object.Name();
}

/// More for a tank on a streak, late in the match, and of the team that leads.
int32_t CalculateTankKillReward(const ServerTank& victim) {
    const IServerMapService& match = victim.MapService();
    const KillRewardData& rewards = Rewards();
    const float lateness = std::min(1.f, match.CurrentPhaseTimeSec() / rewards.KillTimeMaxBonusOffsetSec);
    const float timeBonus = static_cast<float>(rewards.KillTimeMaxBonus) * std::max(0.f, lateness);
    const float lead = match.GetDominationPoints(victim.Team()) -
                       match.GetDominationPoints(TeamExtensions::GetEnemyTeam(victim.Team()));
    const float dominationBonus =
        std::min(std::max(0.f, lead) * static_cast<float>(rewards.KillDominationPointsBonusCreditsPerPoint),
                 static_cast<float>(rewards.KillDominationPointsBonusMax));
    return rewards.KillTankBaseReward + rewards.KillStreakBonus(victim.Statistics.KillStreak) +
           Engine::RoundToInt(timeBonus) + Engine::RoundToInt(dominationBonus);
}

/// The credits float up from an object, for the tank's player alone.
void Pay(ServerTank& tank, float credits, CreditsChangeContext context, const ServerMapObject& shownAt) {
    tank.AddCredits(credits, context);
    tank.MapService().SendTo(tank.Driver(), std::make_shared<ToClient::CombatInfo>(shownAt.InstanceId(), credits,
                                                                                   CombatMessageType::Credits, false));
}

UnitType NonTankKillerType(const ServerMapObject& killer) {
    if (killer.Is<ServerControlTower>()) return UnitType::Tower;
    return killer.Is<ServerCreep>() || killer.Is<ServerMarchingCreep>() ? UnitType::Creep : UnitType::None;
}

class KillHandler {
public:
    KillHandler(ServerDestructibleObject& victim, int32_t credits, int32_t researchPoints = 0)
        : match_(victim.MapService()),
          victim_(victim),
          victimTank_(victim.As<ServerTank>()),
          kill_(EvaluateKill(victim)),
          killer_(*kill_.Killer),
          credits_(credits),
          researchPoints_(researchPoints) {}

    void HandleKill() {
        if (victimTank_) CheckForTeamWipe();
        ServerTank* killerTank = killer_.As<ServerTank>();
        if (killerTank && killer_.Team() != victim_.Team()) {
            HandleRegularKill(*killerTank);
        } else if (&killer_ == victimTank_) {
            LogDebug(killLog, "Player {0} suicided.", GetUnitName(victim_));
            match_.SendToAll(PlayerKilled(UnitType::None));
        } else if (killerTank) {
            LogDebug(killLog, "Player {0} was killed by his team mate {1}.", GetUnitName(victim_),
                     GetUnitName(killer_));
            match_.SendToAll(PlayerKilled(UnitType::Tank));
        } else if (TeamExtensions::IsEnemyPlayerTeam(killer_.Team(), victim_.Team())) {
            if (!victim_.Is<ServerMarchingCreep>()) HandleKillerIsUnit();
        } else if (victimTank_) {
            LogDebug(killLog, "Player {0} was killed by {1}.", GetUnitName(victim_), GetUnitName(killer_));
            match_.SendToAll(PlayerKilled(UnitType::None));
        }

        victim_.OnKilled.Raise(victim_, killer_);
        if (victim_.Owner() && match_.GameState() != Common::ServerMapState::MatchFinished)
            victim_.SendToOwner(DeathRecapMessage(victim_));
    }

private:
    void CheckForTeamWipe() {
        const bool byEnemyTank = killer_.Is<ServerTank>() && killer_.Team() != victim_.Team();
        if (!byEnemyTank || match_.UtcNow() < match_.nextTeamWipeCooldown) return;
        if (match_.GameMode() == Common::GameMode::Tutorial1) return;
        if (std::ranges::any_of(match_.GetTanksOfTeam(victim_.Team()), &ServerTank::IsAlive)) return;

        const Core::MapSpecification& map = match_.Map().MapSpecification();
        if (const auto& modifier = map.TeamWipeModifier) {
            for (const auto& tank : match_.GetTanksOfTeam(killer_.Team())) tank->AddModifier(*modifier, *tank);
            for (const auto& creep : match_.GetCreepsOfTeam(killer_.Team())) creep->AddModifier(*modifier, *creep);
        }
        auto message = std::make_shared<ToClient::TeamWipe>();
        message->KillerTeam = killer_.Team();
        match_.SendToAll(message);
        match_.nextTeamWipeCooldown = match_.UtcNow().AddSeconds(map.TeamWipeCoolDown);
    }

    /// By a tank of another team.
    void HandleRegularKill(ServerTank& killer) {
        if (victimTank_) {
            CountTankKill(killer, *victimTank_);
        } else {
            CountNpcKill(killer);
        }
        const auto context = victimTank_ ? CreditsChangeContext::Kill : CreditsChangeContext::SkillUnit;
        Pay(killer, static_cast<float>(credits_), context, victim_);

        const float assistPool = static_cast<float>(credits_) * Rewards().KillAssistRewardFactor;
        if (victimTank_) {
            for (const auto& assistant : kill_.Assistants) {
                ++assistant->Statistics.Assists;
                assistant->OnAssist.Raise(*assistant, victim_);
                Pay(*assistant, assistPool / static_cast<float>(kill_.Assistants.size()),
                    CreditsChangeContext::KillAssist, victim_);
            }
        }
        WriteRegularKillLog(killer, assistPool);
        PayResearchPoints(&killer);
    }

    void CountTankKill(ServerTank& killer, ServerTank& victim) {
        killer.AddKill(victim);
        killer.OnKill.Raise(killer, victim);

        const auto message = PlayerKilled(UnitType::Tank);
        message->CreditsReward = credits_;
        message->KillStreak = killer.Statistics.KillStreak;
        message->KillCombo = killer.KillCombo();
        message->FirstStrike = !std::exchange(match_.FirstStrikeOccured, true);
        match_.SendToAll(message);
        if (message->FirstStrike) {
            Pay(killer, static_cast<float>(Rewards().FirstStrikeReward), CreditsChangeContext::Kill, killer);
            killer.Statistics.FirstStrike = true;
            LogDebug(killLog, "Player {0} ({1}) received FirstStrike reward {2}", GetUnitName(killer),
                     killer.SpecificationName(), Rewards().FirstStrikeReward);
        }

        // It is a revenge only with the very next kill.
        if (killer.Statistics.LastKiller == victim.InstanceId()) {
            killer.Statistics.Revenge = true;
        } else {
            killer.Statistics.LastKiller = 0;
        }
        victim.ResetTankKillValue();
    }

    void CountNpcKill(ServerTank& killer) {
        killer.Statistics.NpcKills.NpcKilled(victim_, 1);
        for (const auto& assistant : kill_.Assistants)
            assistant->Statistics.NpcKills.NpcKilled(victim_, Rewards().NpcKillMissionSystemAssist);

        if (const auto* creep = victim_.As<ServerCreep>(); creep && creep->IsBoss()) {
            for (ServerTank* tank : PlayersTanks(killer.Team())) tank->Statistics.ReaperKilled = true;
        }
        if (victim_.Is<ServerControlTower>()) {
            if (!match_.FirstTowerDestroyedOccured && killer.Statistics.TowersDestroyedByTeam == 0)
                killer.Statistics.FirstTowerDestroyed = match_.FirstTowerDestroyedOccured = true;
            CountAndAnnounceTower();
        }
    }

    /// By a tower, a creep, a sentry or a skill's unit of the other team, whose players share the reward.
    void HandleKillerIsUnit() {
        const std::vector<ServerTank*> tanks = PlayersTanks(killer_.Team());
        const int32_t share = tanks.empty() ? 0 : credits_ / static_cast<int32_t>(tanks.size());
        LogDebug(killLog, "{0}{1} was killed by {2}. {3} shared income for team {4}", victimTank_ ? "Player " : "",
                 GetUnitName(victim_), GetUnitName(killer_), share, killer_.Team());
        if (victimTank_) {
            const auto message = PlayerKilled(NonTankKillerType(killer_));
            message->CreditsReward = credits_;
            match_.SendToAll(message);
            victimTank_->ResetTankKillValue();
        }
        if (victim_.Is<ServerControlTower>()) CountAndAnnounceTower();
        for (ServerTank* tank : tanks)
            Pay(*tank, static_cast<float>(share), CreditsChangeContext::Miscellaneous, *tank);
        PayResearchPoints(nullptr);
    }

    void CountAndAnnounceTower() {
        for (ServerTank* tank : PlayersTanks(TeamExtensions::GetEnemyTeam(victim_.Team())))
            ++tank->Statistics.TowersDestroyedByTeam;
        const auto message = NewAnnouncement<ToClient::TowerDestroyed>();
        message->CreditsReward = credits_;
        message->VictimTeam = victim_.Team();
        match_.SendToAll(message);
    }

    void PayResearchPoints(const ServerTank* tank) {
        const auto points = static_cast<float>(researchPoints_);
        match_.AddResearchPoints(killer_.Team(), points, ResearchPointsChangeContext::KillReward, tank);
        match_.SendTo(killer_.Team(), std::make_shared<ToClient::CombatInfo>(victim_.InstanceId(), points,
                                                                             CombatMessageType::ResearchPoints, false));
    }

    void WriteRegularKillLog(const ServerTank& killer, float assistPool) const {
        if (!killLog.IsEnabled(Engine::LogLevel::Debug)) return;
        std::vector<std::string> names;
        for (const auto& assistant : kill_.Assistants) names.push_back(GetUnitName(*assistant));
        const std::string_view format =
            !victimTank_    ? "{0} was killed by {2} ({3}) assisted by {4} - KillReward: {5} - AssistReward: {6}"
            : names.empty() ? "Player {0} ({1}) was killed by {2} ({3}) - KillReward: {5}"
                            : "Player {0} ({1}) was killed by {2} ({3}) assisted by {4} - KillReward: {5} - "
                              "AssistReward: {6}";
        killLog.Debug(Engine::Format(format, GetUnitName(victim_), victim_.SpecificationName(), GetUnitName(killer),
                                     killer.SpecificationName(), Engine::Join(",", names), credits_, assistPool));
    }

    template <class Message>
    std::shared_ptr<Message> NewAnnouncement() const {
        auto message = std::make_shared<Message>();
        message->KillerSpecificationId = killer_.SpecificationId();
        message->KillerTeam = killer_.Team();
        message->KillerId = killer_.InstanceId();
        message->VictimSpecificationId = victim_.SpecificationId();
        return message;
    }

    std::shared_ptr<ToClient::PlayerKilled> PlayerKilled(UnitType killerType) const {
        auto message = NewAnnouncement<ToClient::PlayerKilled>();
        message->KillerType = killerType;
        message->VictimId = victim_.InstanceId();
        return message;
    }

    /// Without the tanks that skills have made.
    std::vector<ServerTank*> PlayersTanks(Common::Team team) const {
        std::vector<ServerTank*> tanks;
        for (const ServerMapPlayer* player : match_.GetPlayersOfTeam(team)) {
            if (player->Tank) tanks.push_back(player->Tank.get());
        }
        return tanks;
    }

    IServerMapService& match_;
    ServerDestructibleObject& victim_;
    ServerTank* const victimTank_;  // none for other victims
    const KillEvaluation kill_;
    ServerMapObject& killer_;
    const int32_t credits_, researchPoints_;
};

}  // namespace

void HandleTankKill(ServerTank& victim) { KillHandler(victim, CalculateTankKillReward(victim)).HandleKill(); }

void HandleNpcKill(ServerNpc& victim) {
    KillHandler(victim, victim.CreditsReward(), victim.ResearchPointsReward()).HandleKill();
}

void HandleMarchingCreepKill(ServerMarchingCreep& victim) { KillHandler(victim, victim.CreditsReward()).HandleKill(); }

void HandleControlTowerKill(ServerControlTower& victim) {
    KillHandler(victim, victim.CreditsReward()).HandleKill();
    const auto& linked = victim.Specification().powerUpSpot;
    if (!linked) return;
    const auto spots = victim.MapService().PowerUpSpots();
    const auto spot = std::ranges::find(spots, linked->Id, &ServerMapObject::SpecificationId);
    if (spot != spots.end()) (*spot)->Deactivate();
}

}  // namespace Vornholt::Game::Server
