// What the launcher takes from web servers: bundles, the state of the environment, news.
#include <filesystem>
#include <fstream>
#include <map>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/context_fixture.h"
#include "client/context/news.h"
#include "client/launcher/asset_bundle_initializer.h"
#include "client/launcher/aws_region_pinger.h"
#include "engine/assets/resources.h"
#include "engine/bundles/digest.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/services/device.h"
#include "engine/services/http_listener.h"
#include "engine/ui/slider.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "game/server/server_context.h"
#include "lobby/auth/sign_in_services.h"
#include "lobby/connection/lobby_connection.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/login.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

using Engine::Format;
namespace Texts = StaticStringResource;

namespace {

using Files = std::map<std::string, std::string>;

// Lays out a bundle as a line with its name, a line of size and file name for each file, an empty
// line, then the contents end to end. Files a with "xy" and b with "z" give the lines "2 a" and "1
// b" and the contents "xyz". Nothing separates the contents, so the list must keep their order.
std::string BundleOf(std::string_view name, const Files& files) {
    std::string list, contents;
    for (const auto& [file, content] : files) {
        list += Format("{0} {1}\n", content.size(), file);
        contents += content;
    }
    return Format("bundle {0}\n{1}\n{2}", name, list, contents);
}

std::string BundleOf(std::string_view name, const std::string& file, const std::string& content) {
    return BundleOf(name, {{file, content}});
}

Files ShippedTranslations() {
    Files files;
    for (const auto& file : std::filesystem::directory_iterator(Engine::Resources::Folder() / "Localization"))
        if (file.path().string().ends_with(".xlf.xml"))
            std::getline(std::ifstream(file.path()), files[file.path().filename()], '\0');
    return files;
}

std::string IndexEntry(std::string_view name, std::string_view version, std::string_view hash) {
    return Format(R"({{"Name":"{0}","Path":"{0}","Version":"{1}","Hash":"{2}"}})", name, version, hash);
}

class WebContentTest : public testing::Test {
protected:
    WebContentTest() {
        // With a provider to choose the start-up waits at the login: these bundles hold too little for a lobby.
        SignInServices::Install(std::make_unique<SignInServices>());
        player.KeepsRealTime = true;
        // The listener is served from the frame loop: before a frame, Poll runs until it has no
        // request left. Each path is noted before it is answered, and a path without a page gets
        // an empty text, because operator[] adds it.
        player.BeforeFrame = [this] {
            while (
                web.Poll([this](const auto& request) { return asked.push_back(request.Path), pages[request.Path]; })) {
            }
        };
    }

    std::string Address(std::string_view path) const { return Format("http://127.0.0.1:{0}{1}", web.Port(), path); }

    // The address keeps its placeholders for the launcher to fill in. Here they give
    // /1.5.7401/android/index.json, which is why the index is stored under folder. A second call
    // replaces the index.
    void OfferUpdates(const std::string& entries) {
        agent.DownloadHDAssets = true;
        agent.UpdateUrl = Address("/{minCompatibleVersion}/{bundleType}/index.json");
        pages[folder + "index.json"] = R"({"AssetBundles":[)" + entries + "]}";
    }

    /// Answers its entry for the index.
    std::string Serve(const std::string& name, const Files& files) {
        // The assignment stores the page and hands the same text to the digest, so the hash in the
        // index fits what is served.
        return IndexEntry(name, "1.6.0", Engine::Digest::Of(pages[folder + name] = BundleOf(name, files)).ToString());
    }

    const std::string folder = "/1.5.7401/android/";
    Engine::HttpListener web{0};
    std::map<std::string, std::string> pages;
    std::vector<std::string> asked;
    // Declared after the listener, the pages and the requests, and so destroyed before them, since
    // its BeforeFrame hook uses all three.
    TestPlayer player;
    LobbyAgentAddress& agent = player.Configuration().PublicLobbyAgents[0];
};

}  // namespace

TEST_F(WebContentTest, UsesANewerBundleButNoDamagedOne) {
    const std::string bundle =
        BundleOf("client_resources", "ClientConfigurationFixed.xml",
                 R"(<ClientConfiguration SupportEmail="new@vornholt.example" LobbyAgentAliveIntervalSec="10"/>)");
    // The entry old has the version of the installation and must not be fetched. The other is
    // newer, and its hash is that of the intact text.
    OfferUpdates(IndexEntry("old", "1.5.7401", "") + "," +
                 IndexEntry("client_resources", "1.6.0", Engine::Digest::Of(bundle).ToString()));
    std::string& served = pages[folder + "client_resources"] = bundle;
    // One byte changes, new@ to few@, so the sizes in the bundle stay right and the hash has to
    // tell the damage. The name served refers to the page in the map, so the later assignment
    // repairs it for the retry.
    served[served.find("new@")] = 'f';

    player.Start();
    player.WaitFor("RetryButton");
    player.Picture("launcher-damaged-bundle");
    ClientContext& context = ClientContext::Current();
    EXPECT_EQ(context.ClientConfigurationFixed, &player.Configuration());
    EXPECT_EQ(context.ContentVersion, "1.5.7401");

    served = bundle;
    player.Tap("RetryButton");
    player.WaitFor("LoginChoice");
    EXPECT_EQ(context.ClientConfigurationFixed->SupportEmail, "new@vornholt.example");
    EXPECT_EQ(context.ContentVersion, "1.6.0");
    EXPECT_EQ(Server::ServerContext::Current().ContentVersion, "1.6.0");
    EXPECT_EQ(std::ranges::count(asked, folder + "old"), 0);
}

TEST_F(WebContentTest, UsesNewerTextsAndServerRulesAndShowsItsProgress) {
    Files texts = ShippedTranslations();
    std::vector<std::string> shipped;
    for (const auto& [file, text] : texts) shipped.push_back(text);
    std::string& english = texts.at("VH.StaticStrings.en.xlf.xml");
    // The text must occur word for word in the English file; otherwise find gives npos and replace
    // throws.
    const std::string old = Texts::ExistingGuest();
    english.replace(english.find(old), old.size(), "Enter as visitor");
    texts["AvailableLanguages.txt"] = "no translation";
    OfferUpdates(
        Serve("client_localization", texts) + "," +
        Serve("server_resources", {{"ServerConfigurationFixed.xml", R"(<ServerConfiguration AfkTimeout="77"/>)"}}));

    player.Start();
    EXPECT_EQ(SceneObject::FindComponent<AssetBundleInitializer>()->Progress(), 0) << "no update is counted yet";
    std::vector<float> progress;
    bool sawSecondOfTwo = false;
    // The condition runs again and again until the login shows, so it also takes samples: the
    // slider's value is noted each time, and the message for the second of two updates is caught
    // even if it stands only briefly.
    player.WaitUntil([&] {
        progress.push_back(SceneObject::FindComponent<Engine::Slider>()->Value());
        sawSecondOfTwo |= player.Reads(Texts::ClientLauncherDownloadingUpdates(2, 2));
        return player.Sees("LoginChoice");
    });
    EXPECT_TRUE(player.Reads("Enter as visitor"));
    EXPECT_EQ(Server::ServerContext::Current().ServerConfigurationFixed->AfkTimeout, 77);
    EXPECT_TRUE(sawSecondOfTwo);
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_GT(progress.back(), 70);
    // The localization manager is not part of the player, so without this the changed text could
    // stay for later tests in the same process.
    NLS::NLSAdapter::LocalizationManager().ReplaceResources(shipped);
}

TEST_F(WebContentTest, TakesShippedBundlesWhereTheServerHasNothingBetter) {
    const std::string records =
        BundleOf("common_resources", "SharedResources.xml", R"(<SharedResources TankIds="Tank024"/>)");
    const std::string entries =
        IndexEntry("common_resources", "1.6.0", "") + "," + IndexEntry("pictures.hd", "1.5.7401", "");
    const std::string shipped = player.Folder() + "/shipped";
    std::filesystem::create_directories(shipped + "/1.5.7401");
    std::ofstream(shipped + "/assetbundles.json") << R"({"AssetBundles":[)" << entries << "]}";
    std::ofstream(shipped + "/common_resources") << records;
    // The index names pictures.hd, but only this .sd variant is shipped, in the folder of its
    // version. The server's page for pictures.hd is empty, so the launcher asks there in vain and
    // falls back on this file.
    std::ofstream(shipped + "/1.5.7401/pictures.sd") << BundleOf("pictures.sd", "Note.txt", "small");
    Engine::Device::Current().ShippedFilesFolder = shipped;
    OfferUpdates(entries);
    player.ExpectError("it is no bundle");  // the server has an empty page in its place

    player.Start();
    player.WaitFor("LoginChoice");
    EXPECT_EQ(ClientContext::Current().SharedResources()->TankIds.size(), 1u);
    EXPECT_EQ(Server::ServerContext::Current().SharedResources(), ClientContext::Current().SharedResources());
    EXPECT_EQ(std::ranges::count(asked, folder + "common_resources"), 0);
    EXPECT_GT(std::ranges::count(asked, folder + "pictures.hd"), 0);
    // The fallback is known by the name from the index, not by that of the variant.
    EXPECT_TRUE(Core::CommonContext::Current().HasAssetBundle("pictures.hd"));
}

TEST_F(WebContentTest, StopsWithAWayOnForEveryBadIndex) {
    player.ExpectError("");
    // No JSON, a version without numbers, and a hash that is a path instead of a digest. The last
    // has a version newer than the installation's, so the hash has to rule it out.
    const std::string entries[] = {"<html>", IndexEntry("a", "new", ""), IndexEntry("a", "2.0.0", "../../escape")};
    for (const std::string& entry : entries) {
        OfferUpdates(entry);
        &entry == entries ? player.Start() : player.Tap("RetryButton");
        player.WaitFor("RetryButton");
        EXPECT_NE(player.TextOf("LoadingStatus"), "") << entry;
    }
    EXPECT_EQ(std::ranges::count(asked, folder + "a"), 0);
}

TEST_F(WebContentTest, StopsWithAWayOnForAShippedBundleThatIsGone) {
    player.ExpectError("cannot be opened");
    const std::string entry = IndexEntry("common_resources", "1.6.0", "");
    // The index promises common_resources, yet no such file is written. As the server offers the
    // same version, the launcher turns to the shipped copy and fails to open it.
    std::ofstream(player.Folder() + "/assetbundles.json") << R"({"AssetBundles":[)" << entry << "]}";
    Engine::Device::Current().ShippedFilesFolder = player.Folder();
    OfferUpdates(entry);
    player.Start();
    player.WaitFor("RetryButton");
    EXPECT_TRUE(player.Reads("Cannot open common_resources"));
}

TEST_F(WebContentTest, StopsForAnUnreadableStateButNotForOneThatDoesNotCome) {
    player.ExpectError("EnvironmentState");
    agent.EnvironmentStateUrl = Address("/state");
    pages["/state"] = "<html>";
    player.Start();
    player.WaitFor("RetryButton");
    player.Picture("launcher-unreadable-state");
    EXPECT_EQ(player.TextOf("LoadingStatus"), Texts::ClientLauncherError("EnvironmentState is damaged."));

    // Without the hook nobody polls the listener, so the state is not answered. That must not hold
    // up the player, unlike an answer that cannot be read.
    player.BeforeFrame = nullptr;
    player.KeepsRealTime = false;
    player.Tap("RetryButton");
    player.WaitFor("LoginChoice", 4);
}

TEST_F(WebContentTest, SaysWhenTheInstallationLacksItsIndex) {
    player.ExpectError("Failed to load list of asset bundles!");
    // No assetbundles.json has been written to this folder. The failure shows no button to wait
    // for, so the test waits a fixed time.
    Engine::Device::Current().ShippedFilesFolder = player.Folder();
    player.Start();
    player.Wait(0.25f);
    EXPECT_TRUE(player.Reads(Texts::IncompleteInstallation()));
    EXPECT_FALSE(player.Sees("RetryButton"));
}

TEST_F(WebContentTest, WaitsForTheEndOfAMaintenanceAndReadsTheNews) {
    agent.EnvironmentStateUrl = Address("/state");
    agent.NewsUrl = Address("/news");
    pages["/state"] = R"({"MaintenanceMode": true})";
    pages["/news"] = R"({"entries": [{"headline": "First", "timestamp": 4102444800}, {"headline": "Second"}]})";
    player.Start();
    player.WaitForText(Texts::ClientLauncherMaintenanceMode());
    // A reference to the context's own pointer, not a copy, so the waits below see it set and
    // later cleared.
    const auto& news = ClientContext::Current().GameNews;
    player.WaitUntil([&] { return news != nullptr; });
    EXPECT_EQ(news->entries.at(1).headline, "Second");

    player.ExpectError("Cannot parse game news");
    // A state without MaintenanceMode lets the player through. Unreadable news must clear the
    // earlier ones instead of leaving them in the context.
    pages["/state"] = "{}";
    pages["/news"] = "gone";
    player.Tap("RetryButton");
    player.WaitFor("LoginChoice");
    player.WaitUntil([&] { return news == nullptr; });
}

TEST_F(WebContentTest, TellsTheLobbyOfRegionsOnlyWhenOneAnswers) {
    player.LogInDirectly();
    player.ExpectError("not implemented");
    auto* pinger = SceneObject::Create()->AddComponent<AWSRegionPinger>();
    pinger->Port = web.Port();
    // Runs one round of pings to its end and counts the reports among the sent messages. The first
    // round leaves none, so the 1 after the second is its own.
    const auto reportsAfter = [&](AWSRegionPinger::Regions regions) {
        const Engine::RoutineHandle pinging = pinger->StartRoutine(pinger->PingRegions(std::move(regions)));
        player.WaitUntil([&] { return !pinging.IsRunning(); });
        return dynamic_cast<LobbyConnection&>(*ClientContext::Current().Lobby())
            .SentMessages()
            .count(Net::TypeOf<ToLobby::CloudPingResults>());
    };
    EXPECT_EQ(reportsAfter({{"nowhere", "no host"}}), 0u);
    EXPECT_EQ(reportsAfter({{"nowhere", "no host"}, {"here", "127.0.0.1"}}), 1u);
    EXPECT_EQ(asked.size(), 3u);

    const auto lobby = std::make_shared<RecordingLobby>();
    ClientContext::Current().SetLobby(lobby);
    ClientContext::Current().FakeClientRegion = "moon";
    // Evaluates an empty result directly. The faked region is reported all the same, with a ping
    // of 20.
    pinger->EvaluateAWSRegionPing({});
    const auto faked = lobby->Take<ToLobby::CloudPingResults>().at(0);
    EXPECT_EQ(faked.BestRegion, "moon");
    EXPECT_EQ(faked.regionsByPing.at("moon"), 20);
}

}  // namespace Vornholt::Game::Client
