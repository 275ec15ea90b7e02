#include <gmock/gmock.h>

#include <fstream>
#include <thread>

#include "engine/bundles/bundle_cache.h"
#include "engine/core/log_outputs.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "engine/services/http_listener.h"
#include "game/core/app_info.h"
#include "game/core/console_log.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "game/server/server_context.h"
#include "net/link/intern_connection.h"
#include "server/match/server_launcher_main.h"
#include "support/match/scripted_lobby_core.h"

namespace Vornholt::Game::Server {
namespace {

using Core::AppInfo;

/// The launcher in this process, with a lobby core and a web server that has its updates.
struct Launcher : testing::Test {
    Launcher() {
        Engine::BundleCache::Create(folder).MakeCurrent();
        context.LocalServer = false;
        context.GameServerLobbyPort = lobby.Port();
        context.AssetBundleUpdatesEnabled = true;
        context.AssetBundleUpdateUrl =
            Engine::Format("http://127.0.0.1:{0}/", web.Port()) + "{minCompatibleVersion}/index.json";
        LobbyCoreClient::Shared(std::make_shared<Net::InternConnection>(LobbyCoreClient::Protocol));
        process.AfterStep = [this] {
            lobby.ProcessEvents();
            web.Poll([this](const auto& request) { return files[request.Path]; });
        };
    }
    ~Launcher() override {
        Engine::ResetLogOutputs();
        std::filesystem::remove_all(folder);
    }

    void Publish(const std::string& name, const std::string& content) {
        files["/" + AppInfo::minCompatibleVersion() + "/" + name] = content;
    }
    /// Publishes a bundle of one asset, and answers its entry of the index.
    std::string Bundle(const std::string& name, const std::string& version, const std::string& asset) {
        const std::string content = Engine::Format("bundle {0}\n{1} {0}.asset\n\n{2}", name, asset.size(), asset);
        Publish(name + version, content);
        return Engine::Format(R"({{"Name": "{0}", "Path": "{0}{1}", "Version": "{1}", "Hash": "{2}"}})", name, version,
                              Engine::Digest::Of(content).ToString());
    }
    void PublishIndex(const std::vector<std::string>& entries) {
        Publish("index.json", R"({"AssetBundles": [)" + Engine::Join(",", entries) + "]}");
    }
    /// Downloads take real time.
    bool Await(const std::function<bool()>& condition) {
        return process.RunUntil([&] { return std::this_thread::sleep_for(std::chrono::milliseconds(1)), condition(); },
                                600);
    }
    std::string RegisteredContent() {
        EXPECT_TRUE(Await([&] { return !lobby.Received<ToLobbyCore::LauncherReady>().empty(); }));
        return lobby.Last<ToLobbyCore::RegisterGameServer>().ContentVersion.value();
    }

    const std::filesystem::path folder = testing::TempDir() + "launcher" + std::to_string(getpid());
    Engine::HttpListener web{0};
    std::map<std::string, std::string> files;
    ScriptedLobbyCore lobby;
    MatchHarness process;
    ServerContext& context = ServerContext::Current();
};

TEST_F(Launcher, TakesTheBundlesThatAreNewerThanItsBuild) {
    const auto* builtIn = context.SharedResources().Get();
    PublishIndex({Bundle("server_resources", "90.2.0", "<ServerConfiguration AfkTimeout='77'/>"), "null",
                  Bundle("common_resources", "90.1.0", "<SharedResources/>"),
                  Bundle("server_resources", AppInfo::version(), "<ServerConfiguration AfkTimeout='11'/>")});
    EXPECT_THROW(ServerLauncherMain::Current(), std::runtime_error);
    Engine::Scenes::Load("ServerLauncher");
    EXPECT_EQ(RegisteredContent(), "90.2.0");
    EXPECT_EQ(context.Tuning().AfkTimeout, 77);
    EXPECT_NE(context.SharedResources().Get(), builtIn);
    EXPECT_NO_THROW(ServerLauncherMain::Current());
}

TEST_F(Launcher, GoesOnWithItsOwnContentWhenTheIndexIsDamaged) {
    Publish("index.json", "{]");
    process.ExpectError("Failed to parse AssetBundlesData: {]");
    Engine::Scenes::Load("ServerLauncher");
    EXPECT_EQ(RegisteredContent(), AppInfo::version());
}

TEST_F(Launcher, GoesOnWithItsOwnContentWhenTheIndexIsAway) {
    context.AssetBundleUpdateUrl = "http://127.0.0.1:1/index.json";
    process.ExpectError("Failed to download assetbundles");
    Engine::Scenes::Load("ServerLauncher");
    EXPECT_EQ(RegisteredContent(), AppInfo::version());
}

TEST_F(Launcher, BeginsAnewUntilItHasABundleThatIsWhole) {
    const auto fails = [&](const std::string& why) {
        return Await([&] { return Core::ConsoleLog::Text().find(why) != std::string::npos; });
    };
    process.ExpectError("loading error: ");
    process.ExpectError("no field NoSuchField");
    PublishIndex({Bundle("server_resources", "91.0.0", "<ServerConfiguration/>")});
    Publish("server_resources91.0.0", "not what the hash says");
    Engine::Scenes::Load("ServerLauncher");
    ASSERT_TRUE(fails("loading error: "));
    PublishIndex({Bundle("server_resources", "91.0.1", "<ServerConfiguration NoSuchField='1'/>")});
    ASSERT_TRUE(fails("NoSuchField"));
    EXPECT_TRUE(lobby.Messages.empty());
    PublishIndex({Bundle("server_resources", "91.0.2", "<ServerConfiguration/>")});
    EXPECT_EQ(RegisteredContent(), "91.0.2");
}

TEST_F(Launcher, RegistersAnewWhenItsPortHasChangedSinceTheLastMatch) {
    context.AssetBundleUpdatesEnabled = false;
    for (const auto& [port, registrations] : {std::pair(7300, 1u), {7301, 1u}, {7301, 0u}}) {
        context.GameServerPort = port;
        Engine::Scenes::Load("ServerLauncher");
        ASSERT_TRUE(Await([&] { return !lobby.Received<ToLobbyCore::LauncherReady>().empty(); }));
        EXPECT_EQ(lobby.Received<ToLobbyCore::RegisterGameServer>().size(), registrations);
        lobby.Clear();
    }
}

TEST_F(Launcher, ADeveloperMayRunItWithoutLobbyCore) {
    static const Core::DeveloperOverrideConfiguration developer;
    context.DeveloperOverrides = &developer;
    context.AssetBundleUpdatesEnabled = false;
    Core::CommonContext::RuntimeStartMode = Core::EditorAppMode::Morvane;
    Engine::Scenes::Load("ServerLauncher");
    process.Run(1);
    EXPECT_TRUE(lobby.Messages.empty());
}

}  // namespace
}  // namespace Vornholt::Game::Server
