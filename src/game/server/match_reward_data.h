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
        f("XP", &RewardGroup::XP);
        f("PrP", &RewardGroup::PrP);
        f("BP", &RewardGroup::BP);
        f("Rating", &RewardGroup::Rating);
    }
};

/// What a game mode makes of the rewards, and which components may drop in it.
struct GameModeRewards {
    float ExperiencePointsFactor = 1, ProfilePointsFactor = 1, BattlePointsFactor = 1, RatingFactor = 1;
    std::vector<Core::RewardContainer> RewardContainers;

    static void Fields(auto&& f) {
        f("ExperiencePointsFactor", &GameModeRewards::ExperiencePointsFactor);
        f("ProfilePointsFactor", &GameModeRewards::ProfilePointsFactor);
        f("BattlePointsFactor", &GameModeRewards::BattlePointsFactor);
        f("RatingFactor", &GameModeRewards::RatingFactor);
        f("RewardContainers", &GameModeRewards::RewardContainers);
    }
};

/// A reward that is given once at `BaseValue` and once more for each `AmountPerStack` beyond, `StackCap` times at most.
struct RewardStacks {
    int32_t BaseValue = 0, AmountPerStack = 0, StackCap = 0;

    static void Fields(auto&& f) {
        f("BaseValue", &RewardStacks::BaseValue);
        f("AmountPerStack", &RewardStacks::AmountPerStack);
        f("StackCap", &RewardStacks::StackCap);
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

    static void Fields(auto&& f) {
        f("gameModeTutorial", &MatchRewardData::gameModeTutorial);
        f("gameModeSolo", &MatchRewardData::gameModeSolo);
        f("gameModeCoop", &MatchRewardData::gameModeCoop);
        f("gameModeUnrankedPVP", &MatchRewardData::gameModeUnrankedPVP);
        f("gameModeRankedPVP", &MatchRewardData::gameModeRankedPVP);
        f("Base", &MatchRewardData::Base);
        f("Victory", &MatchRewardData::Victory);
        f("FirstCombat", &MatchRewardData::FirstCombat);
        f("FirstStrike", &MatchRewardData::FirstStrike);
        f("FirstTowerDestroyed", &MatchRewardData::FirstTowerDestroyed);
        f("MostDamageDealt", &MatchRewardData::MostDamageDealt);
        f("MostDamageReceived", &MatchRewardData::MostDamageReceived);
        f("MostKillsOnTeam", &MatchRewardData::MostKillsOnTeam);
        f("MostAssistsOnTeam", &MatchRewardData::MostAssistsOnTeam);
        f("FewestDeathOnTeam", &MatchRewardData::FewestDeathOnTeam);
        f("PerfectMatch", &MatchRewardData::PerfectMatch);
        f("TeamWipe", &MatchRewardData::TeamWipe);
        f("Revenge", &MatchRewardData::Revenge);
        f("Survivor", &MatchRewardData::Survivor);
        f("ReaperKilled", &MatchRewardData::ReaperKilled);
        f("CloseDefeat", &MatchRewardData::CloseDefeat);
        f("SuperiorWin", &MatchRewardData::SuperiorWin);
        f("SurvivorHitpointLimit", &MatchRewardData::SurvivorHitpointLimit);
        f("SurvivorTimeout", &MatchRewardData::SurvivorTimeout);
        f("SuperiorWinTimeLimitInSeconds", &MatchRewardData::SuperiorWinTimeLimitInSeconds);
        f("PerKillStreak", &MatchRewardData::PerKillStreak);
        f("PerTowerDestroyed", &MatchRewardData::PerTowerDestroyed);
        f("PerKill", &MatchRewardData::PerKill);
        f("PerAssist", &MatchRewardData::PerAssist);
        f("PerDamageTaken", &MatchRewardData::PerDamageTaken);
        f("PerDamageRepaired", &MatchRewardData::PerDamageRepaired);
        f("PerPlayerCleansed", &MatchRewardData::PerPlayerCleansed);
        f("PerKillStreakBaseValue", &MatchRewardData::PerKillStreakBaseValue);
        f("PerKillStreakCap", &MatchRewardData::PerKillStreakCap);
        f("PerKillCap", &MatchRewardData::PerKillCap);
        f("PerAssistCap", &MatchRewardData::PerAssistCap);
        f("PerPlayerCleansedCap", &MatchRewardData::PerPlayerCleansedCap);
        f("DamageTakenStacks", &MatchRewardData::DamageTakenStacks);
        f("DamageRepairedStacks", &MatchRewardData::DamageRepairedStacks);
        f("SimulatedBonus", &MatchRewardData::SimulatedBonus);
        f("SimulatedWinRate", &MatchRewardData::SimulatedWinRate);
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
        f("FirstStrikeReward", &KillRewardData::FirstStrikeReward);
        f("KillAssistRewardFactor", &KillRewardData::KillAssistRewardFactor);
        f("KillDominationPointsBonusCreditsPerPoint", &KillRewardData::KillDominationPointsBonusCreditsPerPoint);
        f("KillDominationPointsBonusMax", &KillRewardData::KillDominationPointsBonusMax);
        f("KillStreakBonus3", &KillRewardData::KillStreakBonus3);
        f("KillStreakBonus4", &KillRewardData::KillStreakBonus4);
        f("KillStreakBonus5", &KillRewardData::KillStreakBonus5);
        f("KillStreakBonus6", &KillRewardData::KillStreakBonus6);
        f("KillTankBaseReward", &KillRewardData::KillTankBaseReward);
        f("KillTimeMaxBonus", &KillRewardData::KillTimeMaxBonus);
        f("KillTimeMaxBonusOffsetSec", &KillRewardData::KillTimeMaxBonusOffsetSec);
        f("NpcKillMissionSystemAssist", &KillRewardData::NpcKillMissionSystemAssist);
    }
};

}  // namespace Vornholt::Game::Server
