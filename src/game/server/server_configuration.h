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

    // An asset may name these, but they change nothing. Only overrides and the configuration file start a recording.
    int32_t ResultsAcknowledgedTimeout = 20, LobbyCoreTimeout = -1;
    int32_t ControlPointCaptureReward = 250, ControlPointDefenseReward = 100;
    Core::SupplySpecificationLink DefaultSupply;
    bool RecordSessionDump = false;
    std::string SessionDumpRecordingFolder;

    static void Fields(auto&& f) {
        f(Member<&ServerConfiguration::MapObjectObjectTemplate>);
        f(Member<&ServerConfiguration::HistoricDataSampleIntervalSec>);
        f(Member<&ServerConfiguration::HistoricDataSampleCount>);
        f(Member<&ServerConfiguration::AfkTimeout>);
        f(Member<&ServerConfiguration::AfkTimeoutWarning>);
        f(Member<&ServerConfiguration::DisconnectedTimeout>);
        f(Member<&ServerConfiguration::NoPlayersTimeout>);
        f(Member<&ServerConfiguration::WaitingForPlayersTimeout>);
        f(Member<&ServerConfiguration::PreparationPhaseTimeout>);
        f(Member<&ServerConfiguration::MaxMatchLengthSec>);
        f(Member<&ServerConfiguration::AssistTimeSpanSec>);
        f(Member<&ServerConfiguration::DefenseTimeSpanSec>);
        f(Member<&ServerConfiguration::ComboTimeSpanSec>);
        f(Member<&ServerConfiguration::IncludeInCaptureThresholdSec>);
        f(Member<&ServerConfiguration::NetworkVisibilityCollisionRange>);
        f(Member<&ServerConfiguration::BaseRespawnTime>);
        f(Member<&ServerConfiguration::RespawnPenaltyTimeMultiplier>);
        f(Member<&ServerConfiguration::MaxRespawnTime>);
        f(Member<&ServerConfiguration::BaseBuybackCooldown>);
        f(Member<&ServerConfiguration::BuybackCooldownMultiplier>);
        f(Member<&ServerConfiguration::BaseBuybackCost>);
        f(Member<&ServerConfiguration::BuybackCostMultiplier>);
        f(Member<&ServerConfiguration::MatchRewardData>);
        f(Member<&ServerConfiguration::KillReward>);
        f(Member<&ServerConfiguration::PremiumBonus>);
        f(Member<&ServerConfiguration::CreepTypesWithMissionAssist>);
        f(Member<&ServerConfiguration::ResearchAutoBuyList>);
        f(Member<&ServerConfiguration::DefaultDroneModel>);
        f(Member<&ServerConfiguration::DefaultModules>);
        f(Member<&ServerConfiguration::ItemCompletedModifier>);
        f(Member<&ServerConfiguration::UlmorUtilityAIConfiguration>);
        f(Member<&ServerConfiguration::BotInGameCreditsFactorNormalPvp>);
        f(Member<&ServerConfiguration::BotInGameCreditsFactorCoop>);
        f(Member<&ServerConfiguration::BotInGameCreditsFactorSolo>);
        f(Member<&ServerConfiguration::TargetFps>);
        f(Member<&ServerConfiguration::GameClientTimeout>);
        f(Member<&ServerConfiguration::LobbyCoreAliveRequestIntervalMs>);
        f(Member<&ServerConfiguration::PlaySessionDump>);
        f(Member<&ServerConfiguration::SessionDumpPlaybackFile>);
        f(Member<&ServerConfiguration::ResultsAcknowledgedTimeout>);
        f(Member<&ServerConfiguration::LobbyCoreTimeout>);
        f(Member<&ServerConfiguration::ControlPointCaptureReward>);
        f(Member<&ServerConfiguration::ControlPointDefenseReward>);
        f(Member<&ServerConfiguration::DefaultSupply>);
        f(Member<&ServerConfiguration::RecordSessionDump>);
        f(Member<&ServerConfiguration::SessionDumpRecordingFolder>);
    }
};

}  // namespace Vornholt::Game::Server
