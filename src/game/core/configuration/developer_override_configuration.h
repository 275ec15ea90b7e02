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
        f(Member<&ClientOverrideSettings::OverrideClientSettings>);
        f(Member<&ClientOverrideSettings::GameServerHostClient>);
        f(Member<&ClientOverrideSettings::GameServerPortClient>);
        f(Member<&ClientOverrideSettings::OneTimeTokenClient>);
        f(Member<&ClientOverrideSettings::enableProtocolLogClient>);
        f(Member<&ClientOverrideSettings::RunAsTestBotDev>);
        f(Member<&ClientOverrideSettings::TargetFps>);
        f(Member<&ClientOverrideSettings::GameServerTimeoutMilliSec>);
        f(Member<&ClientOverrideSettings::GameServerConnectionRetryCount>);
        f(Member<&ClientOverrideSettings::LobbyAgentTimeout>);
        f(Member<&ClientOverrideSettings::Spectator>);
        f(Member<&ClientOverrideSettings::ClientRegion>);
        f(Member<&ClientOverrideSettings::EnableMusic>);
        f(Member<&ClientOverrideSettings::FixQualityLevel>);
        f(Member<&ClientOverrideSettings::ForceIgnoreAssetBundles>);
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
        f(Member<&ServerOverrideSettings::enableProtocolLogServer>);
        f(Member<&ServerOverrideSettings::OverrideServerSettings>);
        f(Member<&ServerOverrideSettings::PlayMode>);
        f(Member<&ServerOverrideSettings::HistoricDataSampleIntervalSec>);
        f(Member<&ServerOverrideSettings::HistoricDataSampleCount>);
        f(Member<&ServerOverrideSettings::AfkTimeout>);
        f(Member<&ServerOverrideSettings::AfkTimeoutWarning>);
        f(Member<&ServerOverrideSettings::DisconnectedTimeout>);
        f(Member<&ServerOverrideSettings::NoPlayersTimeout>);
        f(Member<&ServerOverrideSettings::WaitingForPlayersTimeout>);
        f(Member<&ServerOverrideSettings::PreparationPhaseTimeout>);
        f(Member<&ServerOverrideSettings::MaxMatchLengthSec>);
        f(Member<&ServerOverrideSettings::AssistTimeSpanSec>);
        f(Member<&ServerOverrideSettings::DefenseTimeSpanSec>);
        f(Member<&ServerOverrideSettings::NetworkVisibilityCollisionRange>);
        f(Member<&ServerOverrideSettings::BaseRespawnTime>);
        f(Member<&ServerOverrideSettings::RespawnPenaltyTimeMultiplier>);
        f(Member<&ServerOverrideSettings::BaseBuybackCooldown>);
        f(Member<&ServerOverrideSettings::BuybackCooldownMultiplier>);
        f(Member<&ServerOverrideSettings::BaseBuybackCost>);
        f(Member<&ServerOverrideSettings::BuybackCostMultiplier>);
        f(Member<&ServerOverrideSettings::NoSkillCooldowns>);
        f(Member<&ServerOverrideSettings::NoSkillCosts>);
        f(Member<&ServerOverrideSettings::NoDamage>);
        f(Member<&ServerOverrideSettings::MuchMoney>);
        f(Member<&ServerOverrideSettings::TargetFps>);
        f(Member<&ServerOverrideSettings::GameClientTimeout>);
        f(Member<&ServerOverrideSettings::LobbyCoreTimeout>);
        f(Member<&ServerOverrideSettings::LobbyCoreAliveRequestIntervalMs>);
        f(Member<&ServerOverrideSettings::PlaySessionDump>);
        f(Member<&ServerOverrideSettings::SessionDumpPlaybackFile>);
        f(Member<&ServerOverrideSettings::RecordSessionDump>);
        f(Member<&ServerOverrideSettings::SessionDumpRecordingFolder>);
        f(Member<&ServerOverrideSettings::BotsUseRandomRecommendedItems>);
        f(Member<&ServerOverrideSettings::DefaultSupply>);
        f(Member<&ServerOverrideSettings::DefaultDroneModel>);
        f(Member<&ServerOverrideSettings::DefaultModules>);
        f(Member<&ServerOverrideSettings::EnableCreditsLog>);
        f(Member<&ServerOverrideSettings::DisableSpawnLocations>);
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
            f(Member<&PlayerInfo::Token>);
            f(Member<&PlayerInfo::Tank>);
            f(Member<&PlayerInfo::TankLevel>);
            f(Member<&PlayerInfo::Team>);
            f(Member<&PlayerInfo::SkillLevel1>);
            f(Member<&PlayerInfo::SkillLevel2>);
            f(Member<&PlayerInfo::SkillLevel3>);
            f(Member<&PlayerInfo::SkillLevel4>);
            f(Member<&PlayerInfo::Supply>);
            f(Member<&PlayerInfo::Module1>);
            f(Member<&PlayerInfo::Module2>);
            f(Member<&PlayerInfo::Module3>);
            f(Member<&PlayerInfo::DroneModel>);
            f(Member<&PlayerInfo::TankDesign>);
            f(Member<&PlayerInfo::UpgradeConfigs>);
            f(Member<&PlayerInfo::BotMode>);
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
        f(Member<&MorvaneSettings::TargetLatencyMs>);
        f(Member<&MorvaneSettings::EnableGameServer>);
        f(Member<&MorvaneSettings::EnableGameClient>);
        f(Member<&MorvaneSettings::EnableGameServerLobby>);
        f(Member<&MorvaneSettings::ShopEverywhere>);
        f(Member<&MorvaneSettings::ControlType>);
        f(Member<&MorvaneSettings::MusicVolume>);
        f(Member<&MorvaneSettings::SfxVolume>);
        f(Member<&MorvaneSettings::UiVolume>);
        f(Member<&MorvaneSettings::DisableBots>);
        f(Member<&MorvaneSettings::GameMode>);
        f(Member<&MorvaneSettings::TeamSize>);
        f(Member<&MorvaneSettings::UseUdp>);
        f(Member<&MorvaneSettings::Players>);
    }
};

struct DeveloperOverrideConfiguration : Engine::Asset {
    ClientOverrideSettings ClientOverrides;
    ServerOverrideSettings ServerOverrides;
    MorvaneSettings MorvaneOverrides;

    /// None in every program of the game.
    static const DeveloperOverrideConfiguration* Instance() { return nullptr; }

    static void Fields(auto&& f) {
        f(Member<&DeveloperOverrideConfiguration::ClientOverrides>);
        f(Member<&DeveloperOverrideConfiguration::ServerOverrides>);
        f(Member<&DeveloperOverrideConfiguration::MorvaneOverrides>);
    }
};

}  // namespace Vornholt::Game::Core
