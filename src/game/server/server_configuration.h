#pragma once

#include <string>
#include <vector>

#include "game/core/records/npc_specifications.h"
#include "game/server/match_reward_data.h"
#include "game/server/ulmor_utility_ai_configuration.h"

namespace Vornholt::Game::Server {

/// The tuning of all matches: the asset "ServerConfigurationFixed". Times are seconds unless they say otherwise. Read
/// what an override may replace through `ServerContext`.
struct ServerConfiguration : Asset {
    /// The scene object of every server map object is made from it.
    Ref<SceneObject> MapObjectObjectTemplate;
    float HistoricDataSampleIntervalSec = 0.5f;
    int32_t HistoricDataSampleCount = 20;

    int32_t AfkTimeout = 60;
    int32_t AfkTimeoutWarning = 30;
    int32_t DisconnectedTimeout = 120;
    int32_t NoPlayersTimeout = 180;
    int32_t WaitingForPlayersTimeout = 60;
    int32_t PreparationPhaseTimeout = 60;
    int32_t MaxMatchLengthSec = 3600;

    float AssistTimeSpanSec = 60;
    float DefenseTimeSpanSec = 60;
    float ComboTimeSpanSec = 30;
    int32_t IncludeInCaptureThresholdSec = 60;
    /// Metres within which clients know of an enemy that they do not see, so that they can predict collisions.
    float NetworkVisibilityCollisionRange = 25;

    // The multipliers count per second since the preparation phase began.
    int32_t BaseRespawnTime = 3;
    float RespawnPenaltyTimeMultiplier = 1;
    int32_t MaxRespawnTime = 45;
    int32_t BaseBuybackCooldown = 5;
    float BuybackCooldownMultiplier = 1;
    int32_t BaseBuybackCost = 200;
    float BuybackCostMultiplier = 1;

    Server::MatchRewardData MatchRewardData;
    KillRewardData KillReward;
    /// The share of experience and battle points that a premium account gets on top.
    float PremiumBonus = 0.5f;
    std::vector<Core::CreepType> CreepTypesWithMissionAssist;

    /// What each team buys by itself, in this order.
    std::vector<Core::ResearchSkillSpecificationLink> ResearchAutoBuyList;
    // For a drone that names no model, or no modules.
    Core::TankDroneSpecificationLink DefaultDroneModel;
    std::vector<Core::ModuleSpecificationLink> DefaultModules;
    Core::ModifierSpecificationLink ItemCompletedModifier;

    Ref<const Server::UlmorUtilityAIConfiguration> UlmorUtilityAIConfiguration;
    // On all credits that a bot gains.
    float BotInGameCreditsFactorNormalPvp = 1;
    float BotInGameCreditsFactorCoop = 0.5f;
    float BotInGameCreditsFactorSolo = 0.5f;

    /// -1 for one frame per fixed step.
    int32_t TargetFps = -1;
    /// Milliseconds of silence after which a client is lost; -1 for never.
    int32_t GameClientTimeout = -1;
    /// Negative for no keep-alive.
    int64_t LobbyCoreAliveRequestIntervalMs = -1;
    bool PlaySessionDump = false;
    std::string SessionDumpPlaybackFile;

    static void Fields(auto&& f) {
        f("MapObjectObjectTemplate", &ServerConfiguration::MapObjectObjectTemplate);
        f("HistoricDataSampleIntervalSec", &ServerConfiguration::HistoricDataSampleIntervalSec);
        f("HistoricDataSampleCount", &ServerConfiguration::HistoricDataSampleCount);
        f("AfkTimeout", &ServerConfiguration::AfkTimeout);
        f("AfkTimeoutWarning", &ServerConfiguration::AfkTimeoutWarning);
        f("DisconnectedTimeout", &ServerConfiguration::DisconnectedTimeout);
        f("NoPlayersTimeout", &ServerConfiguration::NoPlayersTimeout);
        f("WaitingForPlayersTimeout", &ServerConfiguration::WaitingForPlayersTimeout);
        f("PreparationPhaseTimeout", &ServerConfiguration::PreparationPhaseTimeout);
        f("MaxMatchLengthSec", &ServerConfiguration::MaxMatchLengthSec);
        f("AssistTimeSpanSec", &ServerConfiguration::AssistTimeSpanSec);
        f("DefenseTimeSpanSec", &ServerConfiguration::DefenseTimeSpanSec);
        f("ComboTimeSpanSec", &ServerConfiguration::ComboTimeSpanSec);
        f("IncludeInCaptureThresholdSec", &ServerConfiguration::IncludeInCaptureThresholdSec);
        f("NetworkVisibilityCollisionRange", &ServerConfiguration::NetworkVisibilityCollisionRange);
        f("BaseRespawnTime", &ServerConfiguration::BaseRespawnTime);
        f("RespawnPenaltyTimeMultiplier", &ServerConfiguration::RespawnPenaltyTimeMultiplier);
        f("MaxRespawnTime", &ServerConfiguration::MaxRespawnTime);
        f("BaseBuybackCooldown", &ServerConfiguration::BaseBuybackCooldown);
        f("BuybackCooldownMultiplier", &ServerConfiguration::BuybackCooldownMultiplier);
        f("BaseBuybackCost", &ServerConfiguration::BaseBuybackCost);
        f("BuybackCostMultiplier", &ServerConfiguration::BuybackCostMultiplier);
        f("MatchRewardData", &ServerConfiguration::MatchRewardData);
        f("KillReward", &ServerConfiguration::KillReward);
        f("PremiumBonus", &ServerConfiguration::PremiumBonus);
        f("CreepTypesWithMissionAssist", &ServerConfiguration::CreepTypesWithMissionAssist);
        f("ResearchAutoBuyList", &ServerConfiguration::ResearchAutoBuyList);
        f("DefaultDroneModel", &ServerConfiguration::DefaultDroneModel);
        f("DefaultModules", &ServerConfiguration::DefaultModules);
        f("ItemCompletedModifier", &ServerConfiguration::ItemCompletedModifier);
        f("UlmorUtilityAIConfiguration", &ServerConfiguration::UlmorUtilityAIConfiguration);
        f("BotInGameCreditsFactorNormalPvp", &ServerConfiguration::BotInGameCreditsFactorNormalPvp);
        f("BotInGameCreditsFactorCoop", &ServerConfiguration::BotInGameCreditsFactorCoop);
        f("BotInGameCreditsFactorSolo", &ServerConfiguration::BotInGameCreditsFactorSolo);
        f("TargetFps", &ServerConfiguration::TargetFps);
        f("GameClientTimeout", &ServerConfiguration::GameClientTimeout);
        f("LobbyCoreAliveRequestIntervalMs", &ServerConfiguration::LobbyCoreAliveRequestIntervalMs);
        f("PlaySessionDump", &ServerConfiguration::PlaySessionDump);
        f("SessionDumpPlaybackFile", &ServerConfiguration::SessionDumpPlaybackFile);
    }
};

}  // namespace Vornholt::Game::Server
