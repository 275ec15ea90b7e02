#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "dev/devlobby/account_store.h"
#include "engine/assets/asset_store.h"
#include "engine/core/loop.h"
#include "engine/core/scenes.h"
#include "engine/services/preferences.h"
#include "lobby/connection/lobby_connection.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/rewards.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

namespace Texts = StaticStringResource;

namespace {

/// Writes NAME.pem and NAME.key, and answers the first as the client pins it.
std::unique_ptr<Engine::TextAsset> NewCertificate(const std::string& name) {
    const std::string command =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -subj /CN=lobby -out '" + name +
        ".pem' -keyout '" + name + ".key' 2> /dev/null";
    EXPECT_EQ(std::system(command.c_str()), 0);
    auto certificate = std::make_unique<Engine::TextAsset>();
    std::getline(std::ifstream(name + ".pem"), certificate->Text, '\0');
    return certificate;
}

}  // namespace

TEST(Launcher, MakesAGuestAccountAndComesBackToItUnasked) {
    TestPlayer player;
    player.Start();
    player.Picture("launcher");
    player.WaitForScene("ClientLobby", 2);
    const std::string name = ClientContext::Current().GetFullPlayerName();
    EXPECT_TRUE(name.starts_with("Guest."));
    CachedPrefs::Game::AutobuyShopItems.Set(false);
    CachedPrefs::Save();
    player.Wait(1);
    player.Picture("lobby");

    player.Kill();
    player.Start();
    player.WaitForScene("ClientLobby", 2);
    EXPECT_EQ(ClientContext::Current().GetFullPlayerName(), name);
    EXPECT_FALSE(CachedPrefs::Game::AutobuyShopItems());
    EXPECT_EQ(player.Lobby().Accounts().All().size(), 1u);
}

TEST(Launcher, SaysThatTheLobbyIsAwayAndTriesAgain) {
    TestPlayer player;
    player.ExpectError("LobbyConnection");
    player.EnterLobby();
    player.StopLobby();
    player.WaitForText(Texts::ClientLauncherConnectingToLobbyFailed());
    player.Picture("launcher-without-lobby");
    const int attempts = player.ErrorsWith("OnLobbyConnectionFailed");
    player.Wait(2);
    EXPECT_EQ(player.ErrorsWith("OnLobbyConnectionFailed"), attempts) << "it has given up";

    player.StartLobby();
    player.Tap("RetryButton");
    player.WaitForScene("ClientLobby");
}

TEST(Launcher, TellsEachVerdictOfTheLobbyAndTriesAgain) {
    const std::pair<int32_t, std::string> cases[] = {{1, Texts::NewVersionAvailable()},
                                                     {2, Texts::NewVersionAvailable()},
                                                     {3, "refers to itself"},
                                                     {4, Texts::MaintenanceMessageReadOnlyContent()}};
    for (const auto& [verdict, text] : cases) {
        TestPlayer player;
        player.ExpectError("refers to itself");
        player.Configuration().ReviewLobbyAgent = player.Configuration().PublicLobbyAgents[0];
        player.Lobby().Settings().PreCheckResult = verdict;
        player.Start();
        player.WaitForText(text);
        player.Picture("launcher-verdict-" + std::to_string(verdict));

        player.Lobby().Settings().PreCheckResult = 0;
        player.Tap("RetryButton");
        player.WaitForScene("ClientLobby");
    }
}

TEST(Launcher, GetsOverDamagedPreferences) {
    TestPlayer player;
    player.ExpectError("Unknown AuthenticationMethod");
    player.ExpectError("are damaged");
    std::ofstream(player.Folder() + "/preferences") << "\xff\xfe{{{ not what was written";
    player.Start();
    Engine::Preferences::Set("StoredAuthenticationMethod", "Pigeon");
    player.WaitForText("Pigeon");
    player.Tap("RetryButton");
    player.EnterLobby();
}

TEST(Launcher, SpeaksOnlyToTheLobbyWithThePinnedCertificate) {
    TestPlayer player;
    player.ExpectError("OnLobbyConnectionFailed");
    player.ExpectError("LobbyAgentSslCertificate");
    player.ExpectError("OnAuthenticateAsServer");
    const auto own = NewCertificate(player.Folder() + "/own"), other = NewCertificate(player.Folder() + "/other");
    player.StartLobby([&](Dev::DevLobbySettings& lobby) {
        lobby.Certificate = player.Folder() + "/own.pem";
        lobby.PrivateKey = player.Folder() + "/own.key";
    });
    player.Configuration().PublicLobbyAgents[0].UseSSL = true;
    player.Configuration().LobbyConnectionRetryCount = 1;

    player.Start();
    for (Engine::TextAsset* next : {other.get(), own.get()}) {
        player.WaitForText(Texts::ClientLauncherConnectingToLobbyFailed());
        player.Configuration().LobbyAgentSslCertificate = next;
        player.Tap("RetryButton");
    }
    player.EnterLobby();
    EXPECT_EQ(player.ErrorsWith("LobbyAgentSslCertificate"), 1);
}

TEST(Launcher, AsksForANameUntilTheLobbyTakesOne) {
    TestPlayer player;
    player.Lobby().Settings().ForceNameChange = true;
    player.Start();
    player.Tap("NameField");
    player.Type("Ro");
    player.Tap("EnterNameButton");
    player.WaitUntil([&] { return player.Sees("NameError") && !player.TextOf("NameError").empty(); });
    player.Picture("launcher-name");
    EXPECT_EQ(player.TextOf("NameField"), "Ro");

    player.Tap("NameField");
    player.Type("ok");
    player.Tap("EnterNameButton");
    player.WaitForScene("ClientLobby");
    EXPECT_TRUE(ClientContext::Current().GetFullPlayerName().starts_with("Rook."));
}

TEST(Launcher, OffersANewStartWhenTheSessionStaysIncomplete) {
    TestPlayer player;
    player.ExpectError("1 missing packages");
    player.Start();
    // The last of the answers finds nobody who counts it.
    const auto lobby = ClientContext::Current().Lobby();
    const auto dropping = lobby->RegionData.Subscribe([&](const auto&) { lobby->RewardStatus.Clear(); });
    player.WaitForText(Texts::FailureLoginFailed(), 31);
    player.Tap("ActionButton");
    player.WaitForScene("ClientLobby");
}

TEST(Launcher, GivesUpOnALobbyWhoseAnswerEndsEveryLink) {
    TestPlayer player;
    player.ExpectError("unreadable");
    player.Start();
    ClientContext& context = ClientContext::Current();
    Engine::Subscription failing;
    const auto spoil = [&] {
        failing =
            context.Lobby()->PreCheckResponse.Subscribe([](const auto&) { throw std::runtime_error("unreadable"); });
    };
    Engine::Subscription following = context.LobbyChanged.Subscribe(spoil);
    spoil();
    player.WaitForText(Texts::ClientLauncherConnectingToLobbyFailed());

    following.Reset();
    player.Tap("RetryButton");
    player.EnterLobby();
}

TEST(Launcher, ReachesALobbyThatCanBeUsedWhateverTheSessionLeavesOut) {
    const auto empty = []<class Message>(LobbyEvent<Message> ILobby::*answer) {
        SCOPED_TRACE(Net::ShortName(Net::TypeOf<Message>()));
        TestPlayer player;
        player.ExpectError("");
        player.Start();
        const auto emptying =
            (*ClientContext::Current().Lobby().*answer).Subscribe([](const auto& message) { *message = {}; });
        CachedPrefs::Lobby::TutorialStartedCounter.Set(3);
        player.EnterLobby();
        player.Tap("PlayButton");
        player.WaitForScene("MapLoader");
    };
    empty(&ILobby::AccountInformation);
    empty(&ILobby::GlobalServerData);
    empty(&ILobby::UserAcquisitionClientData);
    empty(&ILobby::RewardStatus);
}

TEST(Launcher, StartsTheTutorialThreeTimes) {
    TestPlayer player;
    player.Lobby().Settings().Tutorial = true;
    for (int start = 1; start <= 4; ++start) {
        player.Start();
        player.WaitForScene(start <= 3 ? "MapLoader" : "ClientLobby");
        EXPECT_EQ(ClientContext::Current().Tutorial1Running, start <= 3);
        player.Kill();
    }
}

TEST(LobbyMain, ShowsASuspensionAnnouncesASeasonAndLeavesTheQueueAtAPause) {
    TestPlayer player;
    player.LogInDirectly();
    ClientContext& context = ClientContext::Current();
    context.ServiceToResolveSuspension = 5;
    Engine::Scenes::Load("ClientLobby");
    player.WaitForText(Texts::AccountSuspendedContent());
    player.Tap("OkButton");

    ILobbyMain::Find()->ScheduleNewSeasonNotification(2.0 / 3600);
    player.Wait(1.5f);
    EXPECT_EQ(context.NotificationManager.GetNotifications("Leaderboard"), 0);
    player.Wait(1);
    EXPECT_EQ(context.NotificationManager.GetNotifications("Leaderboard"), 1);

    Engine::Loop::SetPaused(true);
    Engine::Loop::SetPaused(false);
    EXPECT_EQ(
        dynamic_cast<LobbyConnection&>(*context.Lobby()).SentMessages().at(Net::TypeOf<ToLobby::AbortMatchMaking>()),
        1);
}

}  // namespace Vornholt::Game::Client
