/*
 * Describes the values a developer can set for the client, for the server and for both in one
 * process, gathered in one asset. The structs only hold data: whoever reads them has to look at
 * the switches and apply the values. Access starts at `Instance()`, which returns a null pointer,
 * so a caller must test it before reading any override. Each struct also names its members to a
 * visitor through a static `Fields`, and a member and its line there have to be kept in step.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "game/core/common_statics.h"
#include "game/core/configuration/server_tuning.h"
#include "game/core/records/links.h"
#include "net/common/match.h"
#include "net/common/team.h"

// What a developer changes for his own runs. A program for players has no such configuration, and all is as the
// configurations of client and server say.
namespace Vornholt::Game::Core {

// `OverrideClientSettings` is a field like the others; nothing in the struct makes the remaining
// values depend on it, so the reader has to test it.
struct ClientOverrideSettings {
    bool OverrideClientSettings = false;
    std::string GameServerHostClient = "127.0.0.1";
    // Wider than a port: only values up to 65535 survive a conversion to 16 bits.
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
    // `None` is -1 and so counts as true; test for a fixed level by comparing with `None`, not
    // with zero.
    CommonStatics::QualitySettingsLevel FixQualityLevel = CommonStatics::None;
    bool ForceIgnoreAssetBundles = false;

    // Static, because `f` receives pointers to members and needs no object. It takes any visitor
    // and is therefore a template that has to stay in the header. `f` learns of a new member only
    // when a line for it is added here.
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
struct ServerOverrideSettings : ServerTuning {
    bool enableProtocolLogServer = false;
    bool OverrideServerSettings = false;
    Common::GamePlayMode PlayMode = Common::GamePlayMode::Domination;
    bool NoSkillCooldowns = false;
    bool NoSkillCosts = false;
    bool NoDamage = false;
    bool MuchMoney = false;
    // 64 bits wide, unlike the client's timeouts, so assigning it to one of those could cut it.
    int64_t LobbyCoreTimeout = -1;
    // Switch and path are separate fields, here and for recording, so a path can stay in place
    // while its switch is off. A switch turned on without a path leaves the string empty.
    bool PlaySessionDump = false;
    std::string SessionDumpPlaybackFile;
    bool RecordSessionDump = false;
    std::string SessionDumpRecordingFolder;
    bool BotsUseRandomRecommendedItems = false;
    bool EnableCreditsLog = true;
    bool DisableSpawnLocations = false;

    static void Fields(auto&& f) {
        // The lines below list only what this struct declares itself. Without the base named here
        // the visitor would hear nothing of inherited settings such as `AfkTimeout` or
        // `TargetFps`.
        f(Extends<ServerOverrideSettings, ServerTuning>);
        f(Member<&ServerOverrideSettings::enableProtocolLogServer>);
        f(Member<&ServerOverrideSettings::OverrideServerSettings>);
        f(Member<&ServerOverrideSettings::PlayMode>);
        f(Member<&ServerOverrideSettings::NoSkillCooldowns>);
        f(Member<&ServerOverrideSettings::NoSkillCosts>);
        f(Member<&ServerOverrideSettings::NoDamage>);
        f(Member<&ServerOverrideSettings::MuchMoney>);
        f(Member<&ServerOverrideSettings::LobbyCoreTimeout>);
        f(Member<&ServerOverrideSettings::PlaySessionDump>);
        f(Member<&ServerOverrideSettings::SessionDumpPlaybackFile>);
        f(Member<&ServerOverrideSettings::RecordSessionDump>);
        f(Member<&ServerOverrideSettings::SessionDumpRecordingFolder>);
        f(Member<&ServerOverrideSettings::BotsUseRandomRecommendedItems>);
        f(Member<&ServerOverrideSettings::EnableCreditsLog>);
        f(Member<&ServerOverrideSettings::DisableSpawnLocations>);
    }
};

// Has to stand before `MorvaneSettings`, where the default of `ControlType` uses it.
ENUM(MorvaneControlType, int32_t, Touch, Thumb);

/// Client and server in one process.
struct MorvaneSettings {
    // One entry of `Players`, with the tank and equipment of that player.
    struct PlayerInfo {
        std::string Token;
        TankSpecificationLink Tank;
        int32_t TankLevel = 0;
        // An entry that names no team stays neutral; it is not put into a team by its place in the
        // list.
        Common::Team Team = Common::Team::TeamNeutral;
        // Four named fields and not an array, so a loop over the skills has to name each of them,
        // and so does `Fields`. The three modules are built the same way.
        int32_t SkillLevel1 = 0, SkillLevel2 = 0, SkillLevel3 = 0, SkillLevel4 = 0;
        SupplySpecificationLink Supply;
        ModuleSpecificationLink Module1, Module2, Module3;
        TankDroneSpecificationLink DroneModel;
        TankDesignSpecificationLink TankDesign;
        // Unlike skills and modules this has no fixed length, and it is empty by default.
        std::vector<ItemConfigurationSpecificationLink> UpgradeConfigs;
        Common::BotMode BotMode = Common::BotMode::None;

        // Describes one entry only; the list itself is named in the `Fields` of `MorvaneSettings`.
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
    // Server and client are switched separately and both start on, so turning one off leaves the
    // other in the process.
    bool EnableGameServer = true;
    bool EnableGameClient = true;
    bool EnableGameServerLobby = false;
    bool ShopEverywhere = false;
    MorvaneControlType ControlType = MorvaneControlType::Touch;
    float MusicVolume = 1, SfxVolume = 1, UiVolume = 1;
    bool DisableBots = false;
    Common::GameMode GameMode = Common::GameMode::RankedPvp;
    // Counts players, not teams; that it equals `MaxNumTeams` is no link between the two, and
    // changing one leaves the other as it is.
    int32_t TeamSize = 4;
    bool UseUdp = false;
    // Empty by default. Nothing here ties its length to `TeamSize`, so code that fills teams from
    // it must cope with fewer or more entries.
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

// Holds its three parts by value, so pointers into them are good only as long as the asset lives.
struct DeveloperOverrideConfiguration : Engine::Asset {
    ClientOverrideSettings ClientOverrides;
    ServerOverrideSettings ServerOverrides;
    MorvaneSettings MorvaneOverrides;

    /// None in every program of the game.
    static const DeveloperOverrideConfiguration* Instance() { return nullptr; }

    // Names the parts as whole members; what is inside each is described by that part's own
    // `Fields`.
    static void Fields(auto&& f) {
        f(Member<&DeveloperOverrideConfiguration::ClientOverrides>);
        f(Member<&DeveloperOverrideConfiguration::ServerOverrides>);
        f(Member<&DeveloperOverrideConfiguration::MorvaneOverrides>);
    }
};

}  // namespace Vornholt::Game::Core
