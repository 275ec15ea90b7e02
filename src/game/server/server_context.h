#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>

#include "game/core/configuration/developer_override_configuration.h"
#include "game/server/protocol_names.h"
#include "game/server/server_configuration.h"
#include "net/wire/values.h"

namespace Engine {
class Bundle;
}

namespace Vornholt::Game::Core {
class CachedResourceLoader;
struct SharedResources;
}  // namespace Vornholt::Game::Core

namespace Vornholt::Game::Server {

/// What the server side of a process knows from one match to the next: its addresses, its content, its tuning, and the
/// set-up of the match that is to be played. A game server's launcher fills it in; in the client, the lobby does.
class ServerContext {
    using Overrides = Core::ServerOverrideSettings;

public:
    /// The first call loads the built-in "SharedResources" and "ServerConfigurationFixed", and fails without them.
    static ServerContext& Current();
    /// The next `Current` begins anew. For tests.
    static void Reset();
    ~ServerContext();

    // This server, as it is announced to the lobby core.
    std::string GameServerHost = "localhost";
    std::string GameServerLocalIP = "0.0.0.0";
    int32_t GameServerPort = 7100;
    std::string CloudRegion;
    std::string InstanceID;
    std::string ContentVersion;
    /// The match runs inside the client: no socket, no lobby core.
    bool LocalServer = false;

    std::string GameServerLobbyHost = "localhost";
    int32_t GameServerLobbyPort = 7120;
    bool AssetBundleUpdatesEnabled = false;
    std::string AssetBundleUpdateUrl;
    bool EnableGameStatusServer = false;
    std::string EventLogFolder = "/srv/eventlog/";

    /// Fails, and changes nothing, when the file cannot be read or has a key that is none.
    void LoadGameServerConfig(const std::string& path);
    /// Configuration file, port, instance id and region, up to the first argument that begins with "-". Fails for a bad
    /// file, and for what is no port.
    void ParseCommandLineArgs(std::span<const std::string> arguments);

    // The match

    std::shared_ptr<const FromLobbyCore::BeginMatch> BeginMatch;
    Net::Guid MatchId;
    std::string MapSceneName = "SkirmishMap4vs4";
    Common::GamePlayMode PlayMode() const { return playMode_; }
    void SetPlayMode(Common::GamePlayMode playMode);
    /// All of the above from the lobby core's set-up.
    void SetMatch(std::shared_ptr<const FromLobbyCore::BeginMatch> beginMatch);

    // Content

    Ref<const ServerConfiguration> ServerConfigurationFixed;
    Ref<Engine::Bundle> SharedResourceBundle;
    const Ref<const Core::SharedResources>& SharedResources() const { return sharedResources_; }
    /// Makes a new `ResourceManager` of them and of `SharedResourceBundle`; none without them.
    void SetSharedResources(Ref<const Core::SharedResources> sharedResources);
    Core::CachedResourceLoader* ResourceManager() const { return resourceManager_.get(); }
    const Ref<SceneObject>& MapObjectObjectTemplate() const {
        return ServerConfigurationFixed->MapObjectObjectTemplate;
    }

    // Tuning: the overrides' value while they are active, else the fixed one.

    /// No program has either, and the configuration file cannot set them: they are for a developer's runs and tests.
    const Core::DeveloperOverrideConfiguration* DeveloperOverrides = Core::DeveloperOverrideConfiguration::Instance();
    std::optional<Core::ServerOverrideSettings> ServerOverrideSettings;
    /// The first of the two that is switched on.
    const Overrides* ActiveOverrideSettings() const;

    const Core::ServerTuning& Tuning() const {
        if (const Overrides* overrides = ActiveOverrideSettings()) return *overrides;
        return *ServerConfigurationFixed;
    }
    int64_t LobbyCoreTimeout() const;

    // Off without overrides.
    bool NoSkillCooldowns() const { return Switch(&Overrides::NoSkillCooldowns); }
    bool NoSkillCosts() const { return Switch(&Overrides::NoSkillCosts); }
    bool NoDamage() const { return Switch(&Overrides::NoDamage); }
    bool MuchMoney() const { return Switch(&Overrides::MuchMoney); }
    bool DisableSpawnLocations() const { return Switch(&Overrides::DisableSpawnLocations); }
    bool BotsUseRandomRecommendedItems() const { return Switch(&Overrides::BotsUseRandomRecommendedItems); }
    bool EnableProtocolLog() const { return Switch(&Overrides::enableProtocolLogServer); }

    // Only the developer's overrides change these.
    bool ShopEveryWhere() const;
    bool EnableGameServerLobby() const;

    // From the overrides while they are active, else from the configuration file.
    bool EnableCreditsLog() const;
    bool RecordSessionDump() const;
    std::string SessionDumpRecordingFolder() const;
    bool PlaySessionDump() const;
    std::string SessionDumpPlaybackFile() const;

private:
    ServerContext();
    void Init();

    bool Switch(bool Overrides::*overridden) const {
        const Overrides* overrides = ActiveOverrideSettings();
        return overrides && overrides->*overridden;
    }

    Common::GamePlayMode playMode_ = Common::GamePlayMode::Skirmish;
    Ref<const Core::SharedResources> sharedResources_;
    std::unique_ptr<Core::CachedResourceLoader> resourceManager_;
    bool enableCreditsLog_ = false;
    std::string recordingFolder_, playbackFile_;
};

}  // namespace Vornholt::Game::Server
