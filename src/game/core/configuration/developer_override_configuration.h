#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "game/core/common_statics.h"
#include "game/core/records/links.h"
#include "net/common/match.h"
#include "net/common/team.h"

// What a developer changes for his own runs. A program for players has no such configuration, and all is as the
// configurations of client and server say.
namespace Vornholt::Game::Core {

struct ClientOverrideSettings {
    bool OverrideClientSettings = false;
    std::string GameServerHostClient = "127.0.0.1";
    int32_t GameServerPortClient = 7100;
    std::string OneTimeTokenClient = "DevTicket";
    bool enableProtocolLogClient = true;
    bool RunAsTestBotDev = false;
    int32_t TargetFps = -1;
    int32_t GameServerTimeoutMilliSec = -1;
    int32_t GameServerConnectionRetryCount = 3;
    int32_t LobbyAgentTimeout = -1;
    bool Spectator = false;
    std::string ClientRegion;
    bool EnableMusic = true;
    CommonStatics::QualitySettingsLevel FixQualityLevel = CommonStatics::None;
    bool ForceIgnoreAssetBundles = false;

    static void Fields(auto&& f) {
        f("OverrideClientSettings", &ClientOverrideSettings::OverrideClientSettings);
        f("GameServerHostClient", &ClientOverrideSettings::GameServerHostClient);
        f("GameServerPortClient", &ClientOverrideSettings::GameServerPortClient);
        f("OneTimeTokenClient", &ClientOverrideSettings::OneTimeTokenClient);
        f("enableProtocolLogClient", &ClientOverrideSettings::enableProtocolLogClient);
        f("RunAsTestBotDev", &ClientOverrideSettings::RunAsTestBotDev);
        f("TargetFps", &ClientOverrideSettings::TargetFps);
        f("GameServerTimeoutMilliSec", &ClientOverrideSettings::GameServerTimeoutMilliSec);
        f("GameServerConnectionRetryCount", &ClientOverrideSettings::GameServerConnectionRetryCount);
        f("LobbyAgentTimeout", &ClientOverrideSettings::LobbyAgentTimeout);
        f("Spectator", &ClientOverrideSettings::Spectator);
        f("ClientRegion", &ClientOverrideSettings::ClientRegion);
        f("EnableMusic", &ClientOverrideSettings::EnableMusic);
        f("FixQualityLevel", &ClientOverrideSettings::FixQualityLevel);
        f("ForceIgnoreAssetBundles", &ClientOverrideSettings::ForceIgnoreAssetBundles);
    }
};

/// Replaces the server's settings of the same names.
struct ServerOverrideSettings {
    bool enableProtocolLogServer = false;
    bool OverrideServerSettings = false;
    Common::GamePlayMode PlayMode = Common::GamePlayMode::Domination;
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
    float NetworkVisibilityCollisionRange = 25;
    int32_t BaseRespawnTime = 3;
    float RespawnPenaltyTimeMultiplier = 1;
    int32_t BaseBuybackCooldown = 5;
    float BuybackCooldownMultiplier = 1;
    int32_t BaseBuybackCost = 200;
    float BuybackCostMultiplier = 1;
    bool NoSkillCooldowns = false;
    bool NoSkillCosts = false;
    bool NoDamage = false;
    bool MuchMoney = false;
    int32_t TargetFps = -1;
    int32_t GameClientTimeout = -1;
    int64_t LobbyCoreTimeout = -1;
    int64_t LobbyCoreAliveRequestIntervalMs = -1;
    bool PlaySessionDump = false;
    std::string SessionDumpPlaybackFile;
    bool RecordSessionDump = false;
    std::string SessionDumpRecordingFolder;
    bool BotsUseRandomRecommendedItems = false;
    SupplySpecificationLink DefaultSupply;
    TankDroneSpecificationLink DefaultDroneModel;
    std::vector<ModuleSpecificationLink> DefaultModules;
    bool EnableCreditsLog = true;
    bool DisableSpawnLocations = false;

    static void Fields(auto&& f) {
        f("enableProtocolLogServer", &ServerOverrideSettings::enableProtocolLogServer);
        f("OverrideServerSettings", &ServerOverrideSettings::OverrideServerSettings);
        f("PlayMode", &ServerOverrideSettings::PlayMode);
        f("HistoricDataSampleIntervalSec", &ServerOverrideSettings::HistoricDataSampleIntervalSec);
        f("HistoricDataSampleCount", &ServerOverrideSettings::HistoricDataSampleCount);
        f("AfkTimeout", &ServerOverrideSettings::AfkTimeout);
        f("AfkTimeoutWarning", &ServerOverrideSettings::AfkTimeoutWarning);
        f("DisconnectedTimeout", &ServerOverrideSettings::DisconnectedTimeout);
        f("NoPlayersTimeout", &ServerOverrideSettings::NoPlayersTimeout);
        f("WaitingForPlayersTimeout", &ServerOverrideSettings::WaitingForPlayersTimeout);
        f("PreparationPhaseTimeout", &ServerOverrideSettings::PreparationPhaseTimeout);
        f("MaxMatchLengthSec", &ServerOverrideSettings::MaxMatchLengthSec);
        f("AssistTimeSpanSec", &ServerOverrideSettings::AssistTimeSpanSec);
        f("DefenseTimeSpanSec", &ServerOverrideSettings::DefenseTimeSpanSec);
        f("NetworkVisibilityCollisionRange", &ServerOverrideSettings::NetworkVisibilityCollisionRange);
        f("BaseRespawnTime", &ServerOverrideSettings::BaseRespawnTime);
        f("RespawnPenaltyTimeMultiplier", &ServerOverrideSettings::RespawnPenaltyTimeMultiplier);
        f("BaseBuybackCooldown", &ServerOverrideSettings::BaseBuybackCooldown);
        f("BuybackCooldownMultiplier", &ServerOverrideSettings::BuybackCooldownMultiplier);
        f("BaseBuybackCost", &ServerOverrideSettings::BaseBuybackCost);
        f("BuybackCostMultiplier", &ServerOverrideSettings::BuybackCostMultiplier);
        f("NoSkillCooldowns", &ServerOverrideSettings::NoSkillCooldowns);
        f("NoSkillCosts", &ServerOverrideSettings::NoSkillCosts);
        f("NoDamage", &ServerOverrideSettings::NoDamage);
        f("MuchMoney", &ServerOverrideSettings::MuchMoney);
        f("TargetFps", &ServerOverrideSettings::TargetFps);
        f("GameClientTimeout", &ServerOverrideSettings::GameClientTimeout);
        f("LobbyCoreTimeout", &ServerOverrideSettings::LobbyCoreTimeout);
        f("LobbyCoreAliveRequestIntervalMs", &ServerOverrideSettings::LobbyCoreAliveRequestIntervalMs);
        f("PlaySessionDump", &ServerOverrideSettings::PlaySessionDump);
        f("SessionDumpPlaybackFile", &ServerOverrideSettings::SessionDumpPlaybackFile);
        f("RecordSessionDump", &ServerOverrideSettings::RecordSessionDump);
        f("SessionDumpRecordingFolder", &ServerOverrideSettings::SessionDumpRecordingFolder);
        f("BotsUseRandomRecommendedItems", &ServerOverrideSettings::BotsUseRandomRecommendedItems);
        f("DefaultSupply", &ServerOverrideSettings::DefaultSupply);
        f("DefaultDroneModel", &ServerOverrideSettings::DefaultDroneModel);
        f("DefaultModules", &ServerOverrideSettings::DefaultModules);
        f("EnableCreditsLog", &ServerOverrideSettings::EnableCreditsLog);
        f("DisableSpawnLocations", &ServerOverrideSettings::DisableSpawnLocations);
    }
};

ENUM(MorvaneControlType, int32_t, Touch, Thumb);

/// Client and server in one process.
struct MorvaneSettings {
    struct PlayerInfo {
        std::string Token;
        TankSpecificationLink Tank;
        int32_t TankLevel = 0;
        Common::Team Team = Common::Team::TeamNeutral;
        int32_t SkillLevel1 = 0, SkillLevel2 = 0, SkillLevel3 = 0, SkillLevel4 = 0;
        SupplySpecificationLink Supply;
        ModuleSpecificationLink Module1, Module2, Module3;
        TankDroneSpecificationLink DroneModel;
        TankDesignSpecificationLink TankDesign;
        std::vector<ItemConfigurationSpecificationLink> UpgradeConfigs;
        Common::BotMode BotMode = Common::BotMode::None;

        static void Fields(auto&& f) {
            f("Token", &PlayerInfo::Token);
            f("Tank", &PlayerInfo::Tank);
            f("TankLevel", &PlayerInfo::TankLevel);
            f("Team", &PlayerInfo::Team);
            f("SkillLevel1", &PlayerInfo::SkillLevel1);
            f("SkillLevel2", &PlayerInfo::SkillLevel2);
            f("SkillLevel3", &PlayerInfo::SkillLevel3);
            f("SkillLevel4", &PlayerInfo::SkillLevel4);
            f("Supply", &PlayerInfo::Supply);
            f("Module1", &PlayerInfo::Module1);
            f("Module2", &PlayerInfo::Module2);
            f("Module3", &PlayerInfo::Module3);
            f("DroneModel", &PlayerInfo::DroneModel);
            f("TankDesign", &PlayerInfo::TankDesign);
            f("UpgradeConfigs", &PlayerInfo::UpgradeConfigs);
            f("BotMode", &PlayerInfo::BotMode);
        }
    };

    float TargetLatencyMs = 0;
    bool EnableGameServer = true;
    bool EnableGameClient = true;
    bool EnableGameServerLobby = false;
    bool ShopEverywhere = false;
    MorvaneControlType ControlType = MorvaneControlType::Touch;
    float MusicVolume = 1, SfxVolume = 1, UiVolume = 1;
    bool DisableBots = false;
    Common::GameMode GameMode = Common::GameMode::RankedPvp;
    int32_t TeamSize = 4;
    bool UseUdp = false;
    std::vector<PlayerInfo> Players;

    static void Fields(auto&& f) {
        f("TargetLatencyMs", &MorvaneSettings::TargetLatencyMs);
        f("EnableGameServer", &MorvaneSettings::EnableGameServer);
        f("EnableGameClient", &MorvaneSettings::EnableGameClient);
        f("EnableGameServerLobby", &MorvaneSettings::EnableGameServerLobby);
        f("ShopEverywhere", &MorvaneSettings::ShopEverywhere);
        f("ControlType", &MorvaneSettings::ControlType);
        f("MusicVolume", &MorvaneSettings::MusicVolume);
        f("SfxVolume", &MorvaneSettings::SfxVolume);
        f("UiVolume", &MorvaneSettings::UiVolume);
        f("DisableBots", &MorvaneSettings::DisableBots);
        f("GameMode", &MorvaneSettings::GameMode);
        f("TeamSize", &MorvaneSettings::TeamSize);
        f("UseUdp", &MorvaneSettings::UseUdp);
        f("Players", &MorvaneSettings::Players);
    }
};

struct DeveloperOverrideConfiguration : Engine::Asset {
    ClientOverrideSettings ClientOverrides;
    ServerOverrideSettings ServerOverrides;
    MorvaneSettings MorvaneOverrides;

    /// None in every program of the game.
    static const DeveloperOverrideConfiguration* Instance() { return nullptr; }

    static void Fields(auto&& f) {
        f("ClientOverrides", &DeveloperOverrideConfiguration::ClientOverrides);
        f("ServerOverrides", &DeveloperOverrideConfiguration::ServerOverrides);
        f("MorvaneOverrides", &DeveloperOverrideConfiguration::MorvaneOverrides);
    }
};

}  // namespace Vornholt::Game::Core
