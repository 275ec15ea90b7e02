#pragma once

#include <string>
#include <vector>

#include "game/core/configuration/server_tuning.h"
#include "game/core/records/npc_specifications.h"
#include "game/server/match_reward_data.h"
#include "game/server/ulmor_utility_ai_configuration.h"

namespace Vornholt::Game::Server {

/// The tuning of all matches: the asset "ServerConfigurationFixed". Times are seconds unless they say otherwise. Read
/// what an override may replace through `ServerContext`.
struct ServerConfiguration : Asset, Core::ServerTuning {
    /// The scene object of every server map object is made from it.
    Ref<SceneObject> MapObjectObjectTemplate;
    float ComboTimeSpanSec = 30;
    int32_t IncludeInCaptureThresholdSec = 60;
    int32_t MaxRespawnTime = 45;

    Server::MatchRewardData MatchRewardData;
    KillRewardData KillReward;
    /// The share of experience and battle points that a premium account gets on top.
    float PremiumBonus = 0.5f;
    std::vector<Core::CreepType> CreepTypesWithMissionAssist;

    /// What each team buys by itself, in this order.
    std::vector<Core::ResearchSkillSpecificationLink> ResearchAutoBuyList;
    Core::ModifierSpecificationLink ItemCompletedModifier;

    Ref<const Server::UlmorUtilityAIConfiguration> UlmorUtilityAIConfiguration;
    // On all credits that a bot gains.
    float BotInGameCreditsFactorNormalPvp = 1;
    float BotInGameCreditsFactorCoop = 0.5f;
    float BotInGameCreditsFactorSolo = 0.5f;

    bool PlaySessionDump = false;
    std::string SessionDumpPlaybackFile;

    /// Milliseconds of silence after which the link to the lobby is lost; -1 for never.
    int32_t LobbyCoreTimeout = -1;

    // An asset may name these, but they change nothing. Only overrides and the configuration file start a recording.
    int32_t ResultsAcknowledgedTimeout = 20;
    int32_t ControlPointCaptureReward = 250, ControlPointDefenseReward = 100;
    bool RecordSessionDump = false;
    std::string SessionDumpRecordingFolder;

    static void Fields(auto&& f) {
        f(Extends<ServerConfiguration, Core::ServerTuning>);
        f(Member<&ServerConfiguration::MapObjectObjectTemplate>);
        f(Member<&ServerConfiguration::ComboTimeSpanSec>);
        f(Member<&ServerConfiguration::IncludeInCaptureThresholdSec>);
        f(Member<&ServerConfiguration::MaxRespawnTime>);
        f(Member<&ServerConfiguration::MatchRewardData>);
        f(Member<&ServerConfiguration::KillReward>);
        f(Member<&ServerConfiguration::PremiumBonus>);
        f(Member<&ServerConfiguration::CreepTypesWithMissionAssist>);
        f(Member<&ServerConfiguration::ResearchAutoBuyList>);
        f(Member<&ServerConfiguration::ItemCompletedModifier>);
        f(Member<&ServerConfiguration::UlmorUtilityAIConfiguration>);
        f(Member<&ServerConfiguration::BotInGameCreditsFactorNormalPvp>);
        f(Member<&ServerConfiguration::BotInGameCreditsFactorCoop>);
        f(Member<&ServerConfiguration::BotInGameCreditsFactorSolo>);
        f(Member<&ServerConfiguration::PlaySessionDump>);
        f(Member<&ServerConfiguration::SessionDumpPlaybackFile>);
        f(Member<&ServerConfiguration::ResultsAcknowledgedTimeout>);
        f(Member<&ServerConfiguration::LobbyCoreTimeout>);
        f(Member<&ServerConfiguration::ControlPointCaptureReward>);
        f(Member<&ServerConfiguration::ControlPointDefenseReward>);
        f(Member<&ServerConfiguration::RecordSessionDump>);
        f(Member<&ServerConfiguration::SessionDumpRecordingFolder>);
    }
};

}  // namespace Vornholt::Game::Server
