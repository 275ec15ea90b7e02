#include <algorithm>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/achievement_specification.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/skills/consumable_skill.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "server/match/match_rewards.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Server {

using Common::MatchEndReason;
using Common::MatchPlayerState;
using ToLobbyCore::PlayerResult;

namespace {

MatchPlayerState DetermineMatchPlayerState(const ToLobbyCore::MatchResult& match, Common::Team team, bool tookPart) {
    switch (match.EndReason) {
        case MatchEndReason::Forced:
        case MatchEndReason::AbortMatch:
        case MatchEndReason::GrandTimeout:
            return MatchPlayerState::Aborted;
        case MatchEndReason::MissingPlayers:
            return tookPart ? MatchPlayerState::Aborted : MatchPlayerState::Unconnected;
        default:
            return team == match.WinningTeam ? MatchPlayerState::Won : MatchPlayerState::Lost;
    }
}

Performance PerformanceOf(const ServerMapPlayer& player) {
    const ServerTank& tank = *player.Tank;
    const TankStatistics& statistics = tank.Statistics;
    return {
        .Team = player.BeginMatchEntry.TeamId,
        .IsFirstMatch = player.BeginMatchEntry.IsFirstMatch,
        .Kills = tank.Kills(),
        .Deaths = tank.Deaths(),
        .Assists = tank.Assists(),
        .BiggestKillStreak = statistics.BiggestKillStreak,
        .TowersDestroyedByTeam = statistics.TowersDestroyedByTeam,
        .DamageDealt = tank.SummedDamageDealt,
        .DamageReceived = tank.SummedDamageReceived,
        .HitpointsRepaired = statistics.PlayerRepairedSummedHitpoints,
        .PlayersCleansed = statistics.PlayerCleansed,
        .Victims = statistics.VictimTankIds.size(),
        .FirstStrike = statistics.FirstStrike,
        .ReaperKilled = statistics.ReaperKilled,
        .Survivor = statistics.Survivor,
        .Revenge = statistics.Revenge,
        .FirstTowerDestroyed = statistics.FirstTowerDestroyed,
    };
}

std::map<Common::ItemType, ToLobbyCore::ItemConfigData> GetItemConfigurationsPerPlayer(const ServerTank& tank) {
    std::map<Common::ItemType, ToLobbyCore::ItemConfigData> items;
    for (const ServerTankInventorySlot& slot : tank.Inventory().Slots) {
        const auto* item = slot.Item;
        if (!item || &slot != tank.Inventory().FirstOf(slot.Type)) continue;
        const auto componentOf = [&](size_t level) -> std::optional<std::string> {
            if (level >= item->Levels.size()) return std::nullopt;
            const auto& component = item->Levels[level].ComponentSpecification;
            return component ? component->Id : "";
        };
        items[slot.Type] = {item->Id, componentOf(1), componentOf(2), componentOf(3), slot.Level};
    }
    return items;
}

/// The player keeps a supply of which he has used nothing.
bool IsUntouched(const ServerTank& tank, const std::optional<std::string>& supplyId) {
    const auto* supply = dynamic_cast<const ConsumableSkill*>(tank.Supply().Skill().get());
    return supply && supply->Specification().Id == supplyId &&
           Engine::ToInt(supply->StacksLeft()) == Engine::ToInt(supply->Specification().MaxStacks);
}

void Report(const ServerMapPlayer& player, PlayerResult& result) {
    const ServerTank& tank = *player.Tank;
    tank.AcquireMissionResults(result.MissionResults);
    result.ItemConfigurationData = GetItemConfigurationsPerPlayer(tank);
    result.TankId = tank.TankId();
    result.Kills = tank.Kills();
    result.Deaths = tank.Deaths();
    result.Assists = tank.Assists();
    result.AccumulatedCredits = tank.AccumulatedCredits();
    result.WasAfk = player.AfkStatus.IsAfk;
    for (const auto* achievement : tank.Statistics.ReceivedAchievements)
        result.GainedAchievementIds.push_back(achievement->Id);
    result.SupplyId = player.BeginMatchEntry.SupplyId;
    if (!IsUntouched(tank, result.SupplyId)) result.ConsumedSupplyId = result.SupplyId;
    result.WasConnectedAtMatchEnd = tank.PlayerIsConnected();
    const std::vector<std::string>& modules = player.Configuration->Modules;
    if (modules.size() > 0) result.Module1Id = modules[0];
    if (modules.size() > 1) result.Module2Id = modules[1];
    if (modules.size() > 2) result.Module3Id = modules[2];
    result.WasPremium = player.HasPremium();
    result.GameClientConnectionStats = player.GameClientConnectionStats;
}

void LogGains(const Logger& log, const std::string& playerName, const PlayerResult& result) {
    log.Debug(Engine::Format("User {0} gained {1} experience points.", playerName, result.GainedExperiencePoints));
    for (const auto& [componentId, amount] : result.GainedComponentIds)
        log.Debug(Engine::Format("User {0} got reward component: {1} {2}", playerName, componentId, amount));
}

}  // namespace

void ServerMapService::FinishMatch(MatchEndReason endReason) {
    log.Info(Engine::Format("Match finished: {0}", endReason));
    if (matchResult_ || gameState_ >= State::MatchFinished) return;

    const auto result = std::make_shared<ToLobbyCore::MatchResult>();
    matchResult_ = result;
    result->EndReason = endReason;
    result->BeginUtc = phaseStartUtc_;
    result->EndUtc = UtcNow();
    result->GameServerHostName = result->GameServerIpAddress = context_.GameServerHost;
    result->GameServerPort = context_.GameServerPort;
    result->Mode = GameMode();
    result->PlayMode = context_.PlayMode();
    result->WinningTeam = DecideWinner(endReason);
    SetGameState(State::MatchFinished);
    OnMatchFinishing.RaiseGuarded();

    // Whatever goes wrong here, the clients must hear of the end.
    Engine::Guarded([&] { AddPlayerResults(*result); });
    SendToAll(GetStartPhasePackage());
}

Common::Team ServerMapService::DecideWinner(MatchEndReason endReason) const {
    Engine::Random& random = Engine::Random::Game();
    if (GameMode() == Common::GameMode::Simulated) {
        const int32_t winRate = context_.ServerConfigurationFixed->MatchRewardData.SimulatedWinRate;
        return random.Range(0, 100) < winRate ? Team::Team02 : Team::Team01;
    }
    if (endReason != MatchEndReason::EndMatch) return Team::TeamInvalid;
    const auto byLot = [&] { return Common::Teams::PlayerTeams[random.Range(0, 2)]; };

    if (context_.PlayMode() == Common::GamePlayMode::Domination) {
        const float first = GetDominationPoints(Team::Team01), second = GetDominationPoints(Team::Team02);
        if (first <= 0 && second <= 0) return byLot();
        return first > second ? Team::Team01 : Team::Team02;
    }
    const auto hasFallen = [&](Team team) {
        return std::ranges::any_of(
            baseTargets_, [&](const auto& target) { return target->Team() == team && target->HullPoints() <= 0; });
    };
    if (hasFallen(Team::Team01)) return hasFallen(Team::Team02) ? byLot() : Team::Team02;
    return hasFallen(Team::Team02) ? Team::Team01 : Team::TeamInvalid;
}

void ServerMapService::AddPlayerResults(ToLobbyCore::MatchResult& match) const {
    const std::vector<Entry>& entries = beginMatch_.Players;
    std::vector<Performance> performances;
    std::map<size_t, size_t> performanceOfEntry;
    for (const auto& [index, player] : playersByEntry_) {
        if (player->AfkStatus.IsAfk) continue;
        performanceOfEntry[index] = performances.size();
        performances.push_back(PerformanceOf(*player));
    }

    const ServerConfiguration& configuration = *context_.ServerConfigurationFixed;
    const auto humans = entries.size() - std::ranges::count_if(entries, &Entry::IsBot);
    const auto mode = RewardsOfGameMode(configuration.MatchRewardData, GameMode(), humans);
    if (!mode) log.Error("game mode not supported");
    std::optional<MatchRewards> rewards;
    if (mode && match.EndReason == MatchEndReason::EndMatch && GameMode() != Common::GameMode::Tutorial1) {
        rewards.emplace(MatchRewards{configuration.MatchRewardData, *mode, performances, entries.size(),
                                     match.WinningTeam, match.EndUtc.SecondsSince(match.BeginUtc),
                                     GameMode() == Common::GameMode::Simulated});
    }

    for (size_t index = 0; index < entries.size(); ++index) {
        const Entry& entry = entries[index];
        const ServerMapPlayer* player = PlayerOf(index);
        PlayerResult& result = match.PlayerResults.emplace_back();
        result.PlayerToken = entry.OneTimeToken;
        result.AccountId = entry.AccountId;
        result.PlayerTeam = entry.TeamId;
        result.PlayerState = DetermineMatchPlayerState(match, entry.TeamId, player != nullptr);
        result.TankId = entry.TankId;
        result.WasInGroup = entry.IsInGroup;
        if (!player) continue;
        if (!player->IsBot() && !player->HasLoggedIn) {  // only a bot has played for him
            result.PlayerState = MatchPlayerState::Unconnected;
            continue;
        }
        Engine::Guarded([&] {
            Report(*player, result);
            if (rewards && !result.WasAfk) {
                rewards->Give(performances[performanceOfEntry.at(index)], result);
                LogGains(log, player->PlayerName, result);
            }
            const auto boost = [&](int64_t points) {
                return Engine::ToInt(static_cast<float>(points) * configuration.PremiumBonus);
            };
            result.BoostExperiencePoints = boost(result.GainedExperiencePoints);
            result.BoostBattlePoints = boost(result.GainedBattlePoints);
        });
    }
}

}  // namespace Vornholt::Game::Server
