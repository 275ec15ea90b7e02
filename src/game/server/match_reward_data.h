#pragma once

#include <cstdint>
#include <vector>

#include "game/core/configuration/reward_container.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Server {

/// What one reward gives: experience, profile points, battle points and rating.
struct RewardGroup {
    int32_t XP = 0, PrP = 0, BP = 0, Rating = 0;

    static void Fields(auto&& f) {
        f(Member<&RewardGroup::XP>);
        f(Member<&RewardGroup::PrP>);
        f(Member<&RewardGroup::BP>);
        f(Member<&RewardGroup::Rating>);
    }
};

/// What a game mode makes of the rewards, and which components may drop in it.
struct GameModeRewards {
    float ExperiencePointsFactor = 1, ProfilePointsFactor = 1, BattlePointsFactor = 1, RatingFactor = 1;
    std::vector<Core::RewardContainer> RewardContainers;

    static void Fields(auto&& f) {
        f(Member<&GameModeRewards::ExperiencePointsFactor>);
        f(Member<&GameModeRewards::ProfilePointsFactor>);
        f(Member<&GameModeRewards::BattlePointsFactor>);
        f(Member<&GameModeRewards::RatingFactor>);
        f(Member<&GameModeRewards::RewardContainers>);
    }
};

/// A reward that is given once at `BaseValue` and once more for each `AmountPerStack` beyond, `StackCap` times at most.
struct RewardStacks {
    int32_t BaseValue = 0, AmountPerStack = 0, StackCap = 0;

    static void Fields(auto&& f) {
        f(Member<&RewardStacks::BaseValue>);
        f(Member<&RewardStacks::AmountPerStack>);
        f(Member<&RewardStacks::StackCap>);
    }
};

/// What players earn with a match.
struct MatchRewardData {
    GameModeRewards gameModeTutorial, gameModeSolo, gameModeCoop, gameModeUnrankedPVP, gameModeRankedPVP;

    /// For playing at all; it gives no rating.
    RewardGroup Base{100, 100, 100, 0};
    RewardGroup Victory{200, 200, 200, 0};
    RewardGroup FirstCombat, FirstStrike, FirstTowerDestroyed, MostDamageDealt, MostDamageReceived, MostKillsOnTeam,
        MostAssistsOnTeam, FewestDeathOnTeam, PerfectMatch, TeamWipe, Revenge, Survivor, ReaperKilled, CloseDefeat,
        SuperiorWin;
    // A tank's `Survivor` flag: it was this low on hull and lived for so many seconds more.
    int32_t SurvivorHitpointLimit = 30;
    int32_t SurvivorTimeout = 30;
    int32_t SuperiorWinTimeLimitInSeconds = 0;

    RewardGroup PerKillStreak, PerTowerDestroyed, PerKill, PerAssist, PerDamageTaken, PerDamageRepaired,
        PerPlayerCleansed;
    int32_t PerKillStreakBaseValue = 0, PerKillStreakCap = 0, PerKillCap = 0, PerAssistCap = 0,
            PerPlayerCleansedCap = 0;
    RewardStacks DamageTakenStacks, DamageRepairedStacks;

    RewardGroup SimulatedBonus;
    /// Per cent of simulated matches that `Team02` wins.
    int32_t SimulatedWinRate = 50;

    // An asset may name these, but no reward depends on them.
    RewardGroup PerTripleKill, PerQuadKill, PerPentaKill, PerMultiKill;
    int32_t CloseDefeatLimit = 20, SuperiorWinLimit = 200;
    float MatchTimeMultiplier = 1.15f;

    static void Fields(auto&& f) {
        f(Member<&MatchRewardData::gameModeTutorial>);
        f(Member<&MatchRewardData::gameModeSolo>);
        f(Member<&MatchRewardData::gameModeCoop>);
        f(Member<&MatchRewardData::gameModeUnrankedPVP>);
        f(Member<&MatchRewardData::gameModeRankedPVP>);
        f(Member<&MatchRewardData::Base>);
        f(Member<&MatchRewardData::Victory>);
        f(Member<&MatchRewardData::FirstCombat>);
        f(Member<&MatchRewardData::FirstStrike>);
        f(Member<&MatchRewardData::FirstTowerDestroyed>);
        f(Member<&MatchRewardData::MostDamageDealt>);
        f(Member<&MatchRewardData::MostDamageReceived>);
        f(Member<&MatchRewardData::MostKillsOnTeam>);
        f(Member<&MatchRewardData::MostAssistsOnTeam>);
        f(Member<&MatchRewardData::FewestDeathOnTeam>);
        f(Member<&MatchRewardData::PerfectMatch>);
        f(Member<&MatchRewardData::TeamWipe>);
        f(Member<&MatchRewardData::Revenge>);
        f(Member<&MatchRewardData::Survivor>);
        f(Member<&MatchRewardData::ReaperKilled>);
        f(Member<&MatchRewardData::CloseDefeat>);
        f(Member<&MatchRewardData::SuperiorWin>);
        f(Member<&MatchRewardData::SurvivorHitpointLimit>);
        f(Member<&MatchRewardData::SurvivorTimeout>);
        f(Member<&MatchRewardData::SuperiorWinTimeLimitInSeconds>);
        f(Member<&MatchRewardData::PerKillStreak>);
        f(Member<&MatchRewardData::PerTowerDestroyed>);
        f(Member<&MatchRewardData::PerKill>);
        f(Member<&MatchRewardData::PerAssist>);
        f(Member<&MatchRewardData::PerDamageTaken>);
        f(Member<&MatchRewardData::PerDamageRepaired>);
        f(Member<&MatchRewardData::PerPlayerCleansed>);
        f(Member<&MatchRewardData::PerKillStreakBaseValue>);
        f(Member<&MatchRewardData::PerKillStreakCap>);
        f(Member<&MatchRewardData::PerKillCap>);
        f(Member<&MatchRewardData::PerAssistCap>);
        f(Member<&MatchRewardData::PerPlayerCleansedCap>);
        f(Member<&MatchRewardData::DamageTakenStacks>);
        f(Member<&MatchRewardData::DamageRepairedStacks>);
        f(Member<&MatchRewardData::SimulatedBonus>);
        f(Member<&MatchRewardData::SimulatedWinRate>);
        f(Member<&MatchRewardData::PerTripleKill>);
        f(Member<&MatchRewardData::PerQuadKill>);
        f(Member<&MatchRewardData::PerPentaKill>);
        f(Member<&MatchRewardData::PerMultiKill>);
        f(Member<&MatchRewardData::CloseDefeatLimit>);
        f(Member<&MatchRewardData::SuperiorWinLimit>);
        f(Member<&MatchRewardData::MatchTimeMultiplier>);
    }
};

/// The credits that a kill earns within the match.
struct KillRewardData {
    int32_t FirstStrikeReward = 100;
    float KillAssistRewardFactor = 0.5f;
    int32_t KillDominationPointsBonusCreditsPerPoint = 10;
    int32_t KillDominationPointsBonusMax = 100;
    int32_t KillStreakBonus3 = 100, KillStreakBonus4 = 200, KillStreakBonus5 = 500, KillStreakBonus6 = 1000;
    int32_t KillTankBaseReward = 100;
    int32_t KillTimeMaxBonus = 100;
    float KillTimeMaxBonusOffsetSec = 600;
    /// What an assisted kill of an NPC counts for missions.
    float NpcKillMissionSystemAssist = 1;

    /// The bounty on a tank with this streak.
    int32_t KillStreakBonus(int32_t killStreak) const;

    static void Fields(auto&& f) {
        f(Member<&KillRewardData::FirstStrikeReward>);
        f(Member<&KillRewardData::KillAssistRewardFactor>);
        f(Member<&KillRewardData::KillDominationPointsBonusCreditsPerPoint>);
        f(Member<&KillRewardData::KillDominationPointsBonusMax>);
        f(Member<&KillRewardData::KillStreakBonus3>);
        f(Member<&KillRewardData::KillStreakBonus4>);
        f(Member<&KillRewardData::KillStreakBonus5>);
        f(Member<&KillRewardData::KillStreakBonus6>);
        f(Member<&KillRewardData::KillTankBaseReward>);
        f(Member<&KillRewardData::KillTimeMaxBonus>);
        f(Member<&KillRewardData::KillTimeMaxBonusOffsetSec>);
        f(Member<&KillRewardData::NpcKillMissionSystemAssist>);
    }
};

}  // namespace Vornholt::Game::Server
