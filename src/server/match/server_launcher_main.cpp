#include "server/match/server_launcher_main.h"

#include <algorithm>
#include <cctype>

#include "engine/bundles/bundle_cache.h"
#include "engine/core/engine_log.h"
#include "engine/core/field_table.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "engine/render/quality.h"
#include "engine/services/device.h"
#include "engine/services/http_request.h"
#include "engine/services/json.h"
#include "game/core/app_info.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "game/server/server_context.h"
#include "net/common/documents.h"
#include "net/link/protocol_filter.h"
#include "net/transport/address.h"
#include "net/transport/udp_socket.h"
#include "server/match/server_logs.h"

namespace Vornholt::Game::Server {

using Core::AppInfo;
using Engine::Format;
using Engine::Routine;
using Engine::Scenes;

namespace {

const Logger launcherLog = Logger::Get("ServerLauncherMain");

constexpr int indexTimeoutSec = 30;
constexpr double restartDelaySec = 5;

struct PublicInterfaceConfig {
    std::string PublicIP, LocalIP;

    static void Fields(auto&& f) {
        f(Member<&PublicInterfaceConfig::PublicIP>);
        f(Member<&PublicInterfaceConfig::LocalIP>);
    }
};

/// An address, or a name. What has only digits and dots is meant as an address.
bool IsHost(const std::string& text) {
    const auto isNamePart = [](unsigned char sign) {
        return std::isalnum(sign) || sign == '-' || sign == '_' || sign == '.';
    };
    const bool isName = std::ranges::all_of(text, isNamePart) && text.find_first_not_of("0123456789.") != text.npos;
    return isName || Net::KindOfAddress(text) >= Net::AddressKind::Loopback;
}

/// Fails for what is no address, and for one that this machine does not have.
void ExpectUsable(const std::string& localIP) try {
    Net::UdpSocket::Open({localIP, 0});
} catch (const std::exception& failure) {
    throw std::invalid_argument("LocalIP \"" + localIP + "\": " + failure.what());
}

void UsePublicInterface(ServerContext& context) try {
    if (!LoadPublicInterface(context))
        return launcherLog.Info("public_hostname not found, assuming not running on AWS.");
    launcherLog.Info("Found public_hostname, assuming running on AWS, using public hostname: " +
                     context.GameServerHost);
    InitGrayLog();
} catch (const std::exception& failure) {  // it was good when the program started, and its values still hold
    launcherLog.Error("The former addresses hold", failure);
}

/// Files in the working folder, as a machine's provisioning leaves them, come before the command line.
void FindIdentity(ServerContext& context) {
    if (const auto instanceId = Engine::TryReadFile("instanceid.txt")) {
        context.InstanceID = *instanceId;
        launcherLog.Info("Found instanceid file, using this as machine identifier: " + context.InstanceID);
    } else {
        launcherLog.Info("No instanceid.txt found.");
    }
    UsePublicInterface(context);
    if (const auto region = Engine::TryReadFile("region.txt")) {
        context.CloudRegion = *region;
        launcherLog.Info("Found region info for instance: " + context.CloudRegion);
    } else {
        if (context.CloudRegion.empty()) context.CloudRegion = "eu-central-1";
        if (context.InstanceID.empty()) context.InstanceID = "fakeLocalInstance";
    }
    if (Engine::EqualIgnoringCase(context.GameServerHost, "localhost")) {
        context.GameServerHost = Engine::Device::Current().HostName;
        launcherLog.Info("Using regular hostname: " + context.GameServerHost);
    }
    launcherLog.Info("GameServer uses instanceID: " + context.InstanceID);
    launcherLog.Info(
        Format("GameServer listens on ip: + {0} port: {1}", context.GameServerLocalIP, context.GameServerPort));
}

/// None when anything is wrong with the index.
std::vector<Common::AssetBundleData> NewerBundles(const std::string& indexText) try {
    Common::AssetBundlesData index;
    Engine::FromJson(indexText, index);
    std::erase_if(index.AssetBundles, [](const auto& bundle) {
        const bool isNull = bundle.Name.empty() && bundle.Version.empty();
        return isNull || AppInfo::ParseVersion(bundle.Version) <= AppInfo::ParseVersion(AppInfo::version());
    });
    for (const auto& bundle : index.AssetBundles) {
        if (!Engine::Digest::Parse(bundle.Hash)) throw std::invalid_argument(bundle.Hash + " is no hash");
    }
    return index.AssetBundles;
} catch (const std::exception& failure) {
    launcherLog.Error(Format("Failed to parse AssetBundlesData: {0} ", indexText), failure);
    return {};
}

/// Answers what is wrong with the bundle's assets; empty when nothing is.
std::string Adopt(const std::string& name, Engine::Bundle& bundle) try {
    ServerContext& context = ServerContext::Current();
    if (name == "server_resources") {
        for (const auto* configuration : bundle.LoadAll<ServerConfiguration>())
            context.ServerConfigurationFixed = configuration;
    } else if (name == "common_resources") {
        context.SharedResourceBundle = &bundle;
        for (const auto* resources : bundle.LoadAll<Core::SharedResources>()) context.SetSharedResources(resources);
    }
    return {};
} catch (const std::exception& failure) {
    return Engine::Describe(failure);
}

static_assert(Engine::Registered<ServerLauncherMain>);

}  // namespace

bool LoadPublicInterface(ServerContext& context) try {
    const auto text = Engine::TryReadFile("public_interface.json");
    if (!text) return false;
    PublicInterfaceConfig config;
    Engine::FromJson(*text, config);
    if (!IsHost(config.PublicIP)) throw std::invalid_argument("PublicIP \"" + config.PublicIP + "\" is no address");
    ExpectUsable(config.LocalIP);
    context.GameServerHost = config.PublicIP;
    context.GameServerLocalIP = config.LocalIP;
    return true;
} catch (const std::exception& failure) {
    throw std::invalid_argument(std::string("public_interface.json cannot be used: ") + failure.what());
}

ServerLauncherMain& ServerLauncherMain::Current() {
    const SceneObject* main = SceneObject::Find("_Main");
    auto* launcher = main ? main->GetComponent<ServerLauncherMain>() : nullptr;
    if (!launcher) throw std::runtime_error("no server launcher main found");
    return *launcher;
}

void ServerLauncherMain::OnWake() {
    Core::ILoggingConfig& logging = Core::LoggingConfig::Set(std::make_unique<LoggingServerConfig>());
    const Engine::Device& device = Engine::Device::Current();
    launcherLog.Info(Format("awake server launcher info - version: {0}, platform: {1}, device model: {2}, os: {3}",
                            AppInfo::fullVersionString(), Core::EngineCompilerInfo::TargetPlatform,
                            device.System.deviceModel, device.System.operatingSystem));
    Scenes::ReleaseUnusedAssets();
    auto& runMode = Core::CommonContext::RuntimeStartMode;
    if (runMode == Core::EditorAppMode::None) runMode = Core::EditorAppMode::Server;
    ServerContext& context = ServerContext::Current();
    launcherLog.Debug("Parse Command line args");
    try {
        context.ParseCommandLineArgs(device.Arguments);
    } catch (const std::exception& failure) {  // it was good when the program started, and its values still hold
        launcherLog.Error("Warning: No Game Server custom configuration found ! Was that intended ?", failure);
    }
    if (context.EnableProtocolLog()) Net::ProtocolFilter::IsEnabled = true;
    Engine::Loop::SetTargetFrameRate(context.Tuning().TargetFps);
    logging.DelayedInit();
}

void ServerLauncherMain::OnStart() { StartRoutine(Start()); }

void ServerLauncherMain::OnFixedStep() {
    if (lobbyCore_) lobbyCore_->Update();
}

void ServerLauncherMain::OnDestroy() { lobbyCore_ = nullptr; }

Routine ServerLauncherMain::Start() {
    ServerContext& context = ServerContext::Current();
    context.ResourceManager()->ClearCache();
    launcherLog.Info("set quality level to server");
    Engine::Quality::SetLevel(static_cast<int>(Core::CommonStatics::Server));

    co_await UpdateAssetBundles();
    if (!loadingError_.empty()) {
        launcherLog.Error("loading error: " + loadingError_);
        co_await Engine::Seconds(restartDelaySec);
        Scenes::Load("ServerLauncher");
        co_return;
    }
    FindIdentity(context);
    if (context.PlaySessionDump()) {  // the dump holds its match
        Engine::Loop::RunAtFullSpeed();
        Scenes::LoadAsync(context.MapSceneName);
    } else {
        WaitForMatch();
    }
}

void ServerLauncherMain::WaitForMatch() {
    lobbyCore_ = std::make_unique<LobbyCoreLink>(LobbyCoreClient::Shared(), LobbyCoreLink::InLauncher);
    lobbyCore_->OnEstablished = [this] { lobbyCore_->Send(std::make_shared<ToLobbyCore::LauncherReady>()); };
    lobbyCore_->MessageActions.SetAction<FromLobbyCore::BeginMatch>([](const auto& beginMatch) {
        // A match without players is the lobby core's way to retire a server.
        if (beginMatch.Players.empty()) return Engine::Loop::Quit();
        ServerContext::Current().SetMatch(std::make_shared<FromLobbyCore::BeginMatch>(beginMatch));
        Scenes::LoadAsync(ServerContext::Current().MapSceneName);
    });
    lobbyCore_->MessageActions.SetAction<FromLobbyCore::ResetMatch>([](const auto& reset) {
        if (reset.ShutdownGameServer) Engine::Loop::Quit();
    });
    if (ServerContext::Current().EnableGameServerLobby() && !lobbyCore_->Connect()) lobbyCore_->TakeOver();
}

Routine ServerLauncherMain::UpdateAssetBundles() {
    ServerContext& context = ServerContext::Current();
    context.ContentVersion = AppInfo::version();
    if (!context.AssetBundleUpdatesEnabled || context.AssetBundleUpdateUrl.empty()) co_return;

    constexpr std::string_view placeholder = "{minCompatibleVersion}";
    std::string address = context.AssetBundleUpdateUrl;
    if (const size_t at = address.find(placeholder); at != std::string::npos) {
        address.replace(at, placeholder.size(), AppInfo::minCompatibleVersion());
    }
    const auto request = std::make_shared<Engine::HttpRequest>(address, indexTimeoutSec);
    co_await request;
    if (!request->Succeeded()) {
        launcherLog.Error(Format("Failed to download assetbundles from {0} : {1}.", address, request->Error()));
        co_return;
    }

    std::string newestVersion = AppInfo::version();
    for (const Common::AssetBundleData& bundle : NewerBundles(request->Body())) {
        if (AppInfo::ParseVersion(bundle.Version) > AppInfo::ParseVersion(newestVersion))
            newestVersion = bundle.Version;
        const auto download = Engine::BundleDownload::Start(address.substr(0, address.rfind('/')) + "/" + bundle.Path,
                                                            *Engine::Digest::Parse(bundle.Hash));
        co_await download;
        loadingError_ = download->Error.empty() ? Adopt(bundle.Name, *download->Bundle) : download->Error;
        if (!loadingError_.empty()) co_return;
    }
    context.ContentVersion = newestVersion;
}

}  // namespace Vornholt::Game::Server
