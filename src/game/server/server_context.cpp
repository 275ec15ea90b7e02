/*
 * Holds the server-side settings of a process and decides which source a value comes from. The
 * first `Current` loads the built-in assets; the configuration file, the command line and the
 * match set-up then write over the members. The accessors at the end choose anew at each call
 * between active overrides and the configuration file or fixed asset, so a change of overrides
 * shows at once.
 */
#include "game/server/server_context.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/assets/resources.h"
#include "engine/bundles/bundle.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/services/json.h"
#include "game/core/app_info.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/scene/match_side.h"
#include "game/server/i_server_map_service.h"

namespace Vornholt::Game::Server {

namespace {

const Logger contextLog = Logger::Get("ServerContext");

// The pointer is allocated and never freed, so the context is not destroyed at exit while other
// static objects may still use it.
std::unique_ptr<ServerContext>& Instance() {
    static auto& instance = *new std::unique_ptr<ServerContext>;
    return instance;
}

// Runs during static initialisation and hands over a function instead of a loader: no asset is
// loaded yet, and after a `Reset` the next call finds the new loader.
const bool sideIsKnownToMaps = [] {
    Core::MatchSide::Server.ResourceManager = []() -> Core::IResourceLoader& {
        return Engine::Require(ServerContext::Current().ResourceManager());
    };
    Core::MatchSide::Server.MapService = IServerMapService::Current;
    return true;
}();

struct Address {
    std::string address;
    int32_t listeningport = 0;

    static void Fields(auto&& f) {
        f(Member<&Address::address>);
        f(Member<&Address::listeningport>);
    }
};

/// The configuration file of a game server.
struct GameServerConfig {
    Address gameserver, lobbycore;
    bool enablestatusserver = false;
    std::string updateurl;
    bool enablecreditslog = false;
    std::string recordsessionsto, replaysession;

    static void Fields(auto&& f) {
        f(Member<&GameServerConfig::gameserver>);
        f(Member<&GameServerConfig::lobbycore>);
        f(Member<&GameServerConfig::enablestatusserver>);
        f(Member<&GameServerConfig::updateurl>);
        f(Member<&GameServerConfig::enablecreditslog>);
        f(Member<&GameServerConfig::recordsessionsto>);
        f(Member<&GameServerConfig::replaysession>);
    }
};

int32_t CheckPort(int32_t port) {
    if (port < 0 || port > UINT16_MAX) throw std::invalid_argument("There is no port " + std::to_string(port) + ".");
    return port;
}

int32_t ParsePort(const std::string& text) {
    int32_t port = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    // The number must fill the whole text: "7100x" stops short of the end, and an empty text gives
    // an error. "-1" does parse and is refused by `CheckPort`.
    if (error != std::errc() || end != text.data() + text.size()) {
        throw std::invalid_argument("The game port \"" + text + "\" is no number.");
    }
    return CheckPort(port);
}

/// A misspelt one would leave its setting as it is, without a word.
void RefuseUnknownKeys(const nlohmann::json& given, const nlohmann::json& known) {
    for (const auto& [key, value] : given.items()) {
        if (!known.contains(key)) throw std::invalid_argument("there is no setting \"" + key + "\"");
        if (value.is_object()) RefuseUnknownKeys(value, known[key]);
    }
}

}  // namespace

ServerContext::ServerContext() = default;
// Defined here because destroying `resourceManager_` needs the full `CachedResourceLoader`, which
// the header only declares.
ServerContext::~ServerContext() = default;

ServerContext& ServerContext::Current() {
    if (!Instance()) {
        Instance().reset(new ServerContext);
        Instance()->Init();
    }
    return *Instance();
}

void ServerContext::Reset() { Instance() = nullptr; }

void ServerContext::Init() {
    ContentVersion = Core::AppInfo::version();
    SetSharedResources(Engine::Resources::Load<Core::SharedResources>("SharedResources"));
    if (!sharedResources_) throw std::runtime_error("no unit specifications found");
    ServerConfigurationFixed = Engine::Resources::Load<ServerConfiguration>("ServerConfigurationFixed");
    if (!ServerConfigurationFixed) throw std::runtime_error("no fixed server settings found");
}

void ServerContext::SetSharedResources(Ref<const Core::SharedResources> sharedResources) {
    sharedResources_ = std::move(sharedResources);
    // Reads the member, since the parameter has been moved from. The old loader is destroyed, so a
    // pointer taken earlier from `ResourceManager` must be fetched again.
    resourceManager_ = sharedResources_
                           ? std::make_unique<Core::CachedResourceLoader>(sharedResources_, SharedResourceBundle)
                           : nullptr;
}

void ServerContext::SetPlayMode(Common::GamePlayMode playMode) {
    playMode_ = playMode;
    if (playMode == Common::GamePlayMode::Domination) {
        contextLog.Warn("Map4vs4 (Domination mode) currently not supported, using SkirmishMap4vs4 instead");
    }
    // Every mode gets this scene, yet `PlayMode` keeps answering the mode that was given,
    // Domination included.
    MapSceneName = "SkirmishMap4vs4";
}

// The set-up must not be null. It is moved into the member last because the lines before still
// read from it.
void ServerContext::SetMatch(std::shared_ptr<const FromLobbyCore::BeginMatch> beginMatch) {
    MatchId = beginMatch->MatchId;
    SetPlayMode(beginMatch->PlayMode);
    BeginMatch = std::move(beginMatch);
}

void ServerContext::LoadGameServerConfig(const std::string& path) try {
    // What the file leaves out stays as it is.
    GameServerConfig config{{"", GameServerPort},
                            {GameServerLobbyHost, GameServerLobbyPort},
                            EnableGameStatusServer,
                            AssetBundleUpdateUrl,
                            enableCreditsLog_,
                            "",
                            ""};
    const std::string text = Engine::ReadFile(path);
    Engine::FromJson(text, config);
    nlohmann::json given = nlohmann::json::parse(text);
    given.erase("ServerOverrideSettings");  // allowed, and without effect
    RefuseUnknownKeys(given, nlohmann::json::parse(Engine::ToJson(config)));
    // The refusals come before the first member is written: the lobby port is checked here without
    // being stored, and the server's own port is checked before its assignment takes place.
    CheckPort(config.lobbycore.listeningport);
    GameServerPort = CheckPort(config.gameserver.listeningport);
    EnableGameStatusServer = config.enablestatusserver;
    GameServerLobbyHost = config.lobbycore.address;
    GameServerLobbyPort = config.lobbycore.listeningport;
    AssetBundleUpdateUrl = config.updateurl;
    enableCreditsLog_ = config.enablecreditslog;
    // These two started out empty above, so a file that names neither clears what an earlier file
    // had set.
    recordingFolder_ = config.recordsessionsto;
    playbackFile_ = config.replaysession;
} catch (const std::exception& failure) {
    throw std::invalid_argument("The configuration " + path + " cannot be used: " + failure.what());
}

void ServerContext::ParseCommandLineArgs(std::span<const std::string> arguments) {
    // Index 0 is the program itself. With `server game.json 7200 -x eu` the file is loaded, the
    // port becomes 7200 and the loop ends at `-x`, so `eu` is never read. The port comes after the
    // file and wins over it; a bad port fails when the file has already taken effect.
    for (size_t index = 1; index < arguments.size() && !arguments[index].starts_with('-'); ++index) {
        const std::string& argument = arguments[index];
        if (index == 1) LoadGameServerConfig(argument);
        if (index == 2) GameServerPort = ParsePort(argument);
        if (index == 3) InstanceID = argument;
        if (index == 4) CloudRegion = argument;
    }
}

// The developer's settings come first, but only while their own switch is on. The result points
// into one of the two and must not be kept across a change to them.
const Core::ServerOverrideSettings* ServerContext::ActiveOverrideSettings() const {
    if (DeveloperOverrides && DeveloperOverrides->ServerOverrides.OverrideServerSettings)
        return &DeveloperOverrides->ServerOverrides;
    if (ServerOverrideSettings && ServerOverrideSettings->OverrideServerSettings) return &*ServerOverrideSettings;
    return nullptr;
}

// Active overrides win as a whole: a timeout they leave at its default still counts, and the
// asset's value does not show through.
int64_t ServerContext::LobbyCoreTimeout() const {
    const Overrides* overrides = ActiveOverrideSettings();
    return overrides ? overrides->LobbyCoreTimeout : ServerConfigurationFixed->LobbyCoreTimeout;
}

bool ServerContext::ShopEveryWhere() const {
    return DeveloperOverrides && DeveloperOverrides->MorvaneOverrides.ShopEverywhere;
}

// False in just one case: developer settings exist, the start mode is Morvane and their switch is
// off.
bool ServerContext::EnableGameServerLobby() const {
    return !DeveloperOverrides || Core::CommonContext::RuntimeStartMode != Core::EditorAppMode::Morvane ||
           DeveloperOverrides->MorvaneOverrides.EnableGameServerLobby;
}

bool ServerContext::EnableCreditsLog() const {
    return ActiveOverrideSettings() ? ActiveOverrideSettings()->EnableCreditsLog : enableCreditsLog_;
}

// Without active overrides, naming a folder in the configuration file is what starts a recording.
bool ServerContext::RecordSessionDump() const {
    return ActiveOverrideSettings() ? ActiveOverrideSettings()->RecordSessionDump : !recordingFolder_.empty();
}

std::string ServerContext::SessionDumpRecordingFolder() const {
    return ActiveOverrideSettings() ? ActiveOverrideSettings()->SessionDumpRecordingFolder : recordingFolder_;
}

// Here the configuration file beats the overrides: a playback file named there turns playback on
// even if active overrides say no. `SessionDumpPlaybackFile` keeps the same order, so that switch
// and file come from the same source.
bool ServerContext::PlaySessionDump() const {
    if (!playbackFile_.empty()) return true;
    const Overrides* overrides = ActiveOverrideSettings();
    return overrides ? overrides->PlaySessionDump : ServerConfigurationFixed->PlaySessionDump;
}

std::string ServerContext::SessionDumpPlaybackFile() const {
    if (!playbackFile_.empty()) return playbackFile_;
    const Overrides* overrides = ActiveOverrideSettings();
    return overrides ? overrides->SessionDumpPlaybackFile : ServerConfigurationFixed->SessionDumpPlaybackFile;
}

}  // namespace Vornholt::Game::Server
