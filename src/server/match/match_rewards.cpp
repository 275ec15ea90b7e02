#include "server/match/match_rewards.h"

#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/math/scalar.h"
#include "game/core/items/permanent_modifier_specification.h"

namespace Vornholt::Game::Server {

using Common::RewardTitle;
using ToLobbyCore::PlayerResult;

namespace {

/// One reward that a player may earn. A counted one is given `Count` times, and its entry tells the count.
struct Earning {
    RewardTitle Title;
    const RewardGroup& Reward;
    bool IsEarned;
    std::optional<int32_t> Count = {};
};

void AddToTotals(PlayerResult& result, const RewardGroup& reward) {
    result.GainedExperiencePoints += reward.XP;
    result.GainedProfilePoints += reward.PrP;
    result.GainedBattlePoints += reward.BP;
    result.GainedRatingPoints += reward.Rating;
}

void AddEntry(PlayerResult& result, RewardTitle title, const RewardGroup& reward, int32_t counter) {
    AddToTotals(result, reward);
    result.RewardList.push_back({.RewardTitle = {},
                                 .RewardTitleId = title,
                                 .XPPoints = reward.XP,
                                 .BPPoints = reward.BP,
                                 .ProfilePoints = reward.PrP,
                                 .GenericCounter = counter});
}

void AddMatchReward(PlayerResult& result, const GameModeRewards& mode, const Earning& earning) {
    if (!earning.IsEarned) return;
    const auto scaled = [&](int32_t value, float factor) {
        return Engine::ToInt(std::ceil(static_cast<float>(int64_t{value} * earning.Count.value_or(1)) * factor));
    };
    const RewardGroup& reward = earning.Reward;
    AddEntry(result, earning.Title,
             {scaled(reward.XP, mode.ExperiencePointsFactor), scaled(reward.PrP, mode.ProfilePointsFactor),
              scaled(reward.BP, mode.BattlePointsFactor), scaled(reward.Rating, mode.RatingFactor)},
             earning.Count.value_or(0));
}

Earning Stacked(RewardTitle title, const RewardGroup& reward, int64_t amount, const RewardStacks& stacks) {
    const int64_t beyond = amount - stacks.BaseValue;
    const int64_t count = stacks.AmountPerStack > 0 ? beyond / stacks.AmountPerStack + 1 : stacks.StackCap;
    return {title, reward, beyond >= 0, static_cast<int32_t>(std::min<int64_t>(count, stacks.StackCap))};
}

/// Whether nobody in the match did better. Among equals the last player has it.
bool HasTheMost(std::span<const Performance> players, const Performance& player, float Performance::*figure) {
    const Performance* best = nullptr;
    for (const Performance& other : players) {
        if (!best || other.*figure >= best->*figure) best = &other;
    }
    return best == &player && player.*figure > 0;
}

/// No team mate is better; all equals are best.
template <class IsBetter>
bool IsBestOfTeam(std::span<const Performance> players, const Performance& player, int32_t Performance::*figure,
                  IsBetter isBetter) {
    return Common::Teams::IsPlayerTeam(player.Team) && std::ranges::none_of(players, [&](const Performance& other) {
               return other.Team == player.Team && isBetter(other.*figure, player.*figure);
           });
}

std::vector<Earning> PerformanceRewards(const MatchRewards& match, const Performance& player) {
    const MatchRewardData& rules = match.Rules;
    const auto leadsTeamIn = [&](int32_t Performance::*figure) {
        return player.*figure > 0 && IsBestOfTeam(match.Players, player, figure, std::greater());
    };
    const bool won = player.Team == match.WinningTeam;
    int32_t enemyTowers = 0;  // those that the enemy has destroyed
    for (const Performance& other : match.Players) {
        if (other.Team == Common::TeamExtensions::GetEnemyTeam(player.Team)) enemyTowers = other.TowersDestroyedByTeam;
    }

    using enum RewardTitle;
    return {
        {FirstStrike, rules.FirstStrike, player.FirstStrike},
        {ReaperKilled, rules.ReaperKilled, player.ReaperKilled},
        {MostDamageDealt, rules.MostDamageDealt, HasTheMost(match.Players, player, &Performance::DamageDealt)},
        {MostDamageReceived, rules.MostDamageReceived, HasTheMost(match.Players, player, &Performance::DamageReceived)},
        {MostKillsOnTeam, rules.MostKillsOnTeam, leadsTeamIn(&Performance::Kills)},
        {MostAssistsOnTeam, rules.MostAssistsOnTeam, leadsTeamIn(&Performance::Assists)},
        {FewestDeathsOnTeam, rules.FewestDeathOnTeam,
         IsBestOfTeam(match.Players, player, &Performance::Deaths, std::less())},
        {PerfectMatch, rules.PerfectMatch, player.Deaths == 0},
        {TeamWipe, rules.TeamWipe, player.Victims == match.Places / 2},
        {Survivor, rules.Survivor, player.Survivor},
        {Revenge, rules.Revenge, player.Revenge},
        {FirstTowerDestroyed, rules.FirstTowerDestroyed, player.FirstTowerDestroyed},
        {Killstreak, rules.PerKillStreak, player.BiggestKillStreak >= rules.PerKillStreakBaseValue,
         std::min(player.BiggestKillStreak, rules.PerKillStreakCap)},
        {TankKills, rules.PerKill, player.Kills > 0, std::min(player.Kills, rules.PerKillCap)},
        {KillAssists, rules.PerAssist, player.Assists > 0, std::min(player.Assists, rules.PerAssistCap)},
        {TowersDestroyed, rules.PerTowerDestroyed, player.TowersDestroyedByTeam > 0, player.TowersDestroyedByTeam},
        Stacked(PlayerRepairedSummedHitpoints, rules.PerDamageRepaired, player.HitpointsRepaired,
                rules.DamageRepairedStacks),
        Stacked(DamageTaken, rules.PerDamageTaken, Engine::ToInt(player.DamageReceived), rules.DamageTakenStacks),
        {PlayerCleansed, rules.PerPlayerCleansed, player.PlayersCleansed > 0,
         std::min(player.PlayersCleansed, rules.PerPlayerCleansedCap)},
        {CloseDefeat, rules.CloseDefeat, !won && player.TowersDestroyedByTeam == enemyTowers},
        {SuperiorWin, rules.SuperiorWin,
         won && enemyTowers == 0 && match.DurationSec <= rules.SuperiorWinTimeLimitInSeconds},
    };
}

/// None when all weights are 0.
const Core::ComponentRewardList* DrawByWeight(const std::vector<Core::ComponentRewardList>& lists) {
    int32_t weights = 0;
    for (const auto& list : lists) weights += list.Weight;
    int32_t drawn = Engine::Random::Game().Range(1, weights + 1);
    for (const auto& list : lists) {
        if ((drawn -= list.Weight) <= 0) return &list;
    }
    return nullptr;
}

}  // namespace

void MatchRewards::Give(const Performance& player, PlayerResult& result) const {
    AddMatchReward(result, Mode, {RewardTitle::MatchPlayed, {Rules.Base.XP, Rules.Base.PrP, Rules.Base.BP, 0}, true});
    AddMatchReward(result, Mode, {RewardTitle::MatchWon, Rules.Victory, player.Team == WinningTeam});
    // The two bonuses are the same in every game mode.
    if (IsSimulated) {
        AddToTotals(result, Rules.SimulatedBonus);
    } else {
        if (player.IsFirstMatch) {
            AddEntry(result, RewardTitle::FirstCombat, Rules.FirstCombat, 0);
            result.RewardList.back().RewardTitle = "First Combat";
        }
        for (const Earning& earning : PerformanceRewards(*this, player)) AddMatchReward(result, Mode, earning);
    }
    result.GainedComponentIds = CalculateRewards(result.GainedExperiencePoints, Mode.RewardContainers);
}

std::optional<GameModeRewards> RewardsOfGameMode(const MatchRewardData& rules, Common::GameMode mode, size_t humans) {
    using enum Common::GameMode;
    switch (mode) {
        case Tutorial1:
        case Tutorial2:
        case Tutorial3:
            return rules.gameModeTutorial;
        case Solo:
            return rules.gameModeSolo;
        case Coop:
            return humans == 1 ? rules.gameModeSolo : rules.gameModeCoop;
        case RankedPvp:
            return rules.gameModeRankedPVP;
        case NormalPvp:
            return rules.gameModeUnrankedPVP;
        case Simulated:
            return GameModeRewards{.RewardContainers = rules.gameModeUnrankedPVP.RewardContainers};
        case TestMatch:
            return GameModeRewards();
        default:
            return std::nullopt;
    }
}

std::map<std::string, int32_t> CalculateRewards(int64_t experience, std::span<const Core::RewardContainer> containers) {
    Engine::Random& random = Engine::Random::Game();
    std::map<std::string, int32_t> drops;
    for (const Core::RewardContainer& container : containers) {
        if (experience < container.ExperienceThreshold || random.Range(0.f, 1.f) > container.Probability) continue;
        const auto* list = DrawByWeight(container.Container->RewardList);
        if (!list || list->Components.empty() || list->Amount < 1) continue;
        drops[list->Components[random.Range(0, static_cast<int32_t>(list->Components.size()))]->Id] += list->Amount;
    }
    return drops;
}

}  // namespace Vornholt::Game::Server
