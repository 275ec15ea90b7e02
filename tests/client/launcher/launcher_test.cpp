/*
 * Follows the client from its start to a usable lobby and breaks one step at a time: the
 * connection, its certificate, the lobby's verdict on the client, the login, the name and the
 * session data. A typical test announces the errors it will cause, waits for the message on the
 * screen, repairs the cause, presses the button offered and expects the lobby scene. The later
 * tests turn to the lobby itself, with its notices, pauses, low memory and connection display.
 * Several switch the connection to match mode, in which it passes no answers on, to imitate a
 * silent lobby.
 */
#include <cstdlib>
#include <fstream>

#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/context_fixture.h"
#include "client/context/lobby_shell.h"
#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/services/phone.h"
#include "engine/ui/image.h"
#include "game/core/app_info.h"
#include "lobby/connection/lobby_connection.h"
#include "lobby/session/launcher_popup_view.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/rewards.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

namespace Texts = StaticStringResource;

namespace {

/// Writes NAME.pem and NAME.key, and answers the first as the client pins it.
std::unique_ptr<Engine::TextAsset> NewCertificate(const std::string& name) {
    // Makes a self-signed certificate. -nodes leaves the key without a passphrase, so the lobby
    // can load it unattended, and the quotes let the path contain spaces.
    const std::string command =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -subj /CN=lobby -out '" + name +
        ".pem' -keyout '" + name + ".key' 2> /dev/null";
    // What openssl prints is discarded, so its exit code is the one sign of a failure, such as a
    // missing openssl.
    EXPECT_EQ(std::system(command.c_str()), 0);
    auto certificate = std::make_unique<Engine::TextAsset>();
    // Reads the whole file, line breaks included, because the null character given as the
    // delimiter does not occur in PEM text.
    std::getline(std::ifstream(name + ".pem"), certificate->Text, '\0');
    return certificate;
}

/// From now on the lobby and the client speak TLS. Answers the lobby's certificate.
std::unique_ptr<Engine::TextAsset> SwitchToTls(TestPlayer& player) {
    // Lies in the player's own folder, apart from the files of other tests.
    const std::string name = player.Folder() + "/own";
    auto certificate = NewCertificate(name);
    player.StartLobby([&](Dev::DevLobbySettings& lobby) {
        lobby.Certificate = name + ".pem";
        lobby.PrivateKey = name + ".key";
    });
    // Both sides have to change together: a client speaking in the clear could not reach a lobby
    // that now expects TLS. The certificate is not pinned here; that is left to the caller.
    player.Configuration().PublicLobbyAgents[0].UseSSL = true;
    return certificate;
}

/// In the clear, and over TLS with a pinned certificate.
class LobbyLink : public testing::TestWithParam<bool> {
protected:
    LobbyLink() {
        if (GetParam()) certificate = SwitchToTls(player);
        // In the clear there is no certificate, and this sets a null pointer.
        player.Configuration().LobbyAgentSslCertificate = certificate.get();
        // A handshake is cut off when the launcher starts over.
        player.ExpectError("OnAuthenticateAsServer");
    }

    TestPlayer player;
    // Owns the certificate, of which the configuration holds a bare pointer; it has to live as
    // long as the player connects.
    std::unique_ptr<Engine::TextAsset> certificate;
};

// Runs each LobbyLink test twice, and the names tell which of the two failed.
INSTANTIATE_TEST_SUITE_P(Launcher, LobbyLink, testing::Bool(),
                         [](const auto& usesTls) { return usesTls.param ? "Tls" : "Clear"; });

}  // namespace

TEST_P(LobbyLink, SaysThatTheLobbyIsAwayAndTriesAgain) {
    player.ExpectError("LobbyConnection");
    player.EnterLobby();
    player.StopLobby();
    player.WaitForText(Texts::ClientLauncherConnectingToLobbyFailed());
    player.Picture("launcher-without-lobby");
    EXPECT_FALSE(player.Sees("LoadingProgress"));
    const int attempts = player.ErrorsWith("OnLobbyConnectionFailed");
    // The bound leaves room for two errors beyond the configured retries: with a count of 1, at
    // most three are accepted.
    EXPECT_LE(attempts, player.Configuration().LobbyConnectionRetryCount + 2) << "one a second";
    player.Wait(2);
    // At one attempt a second, a launcher that was still trying would have added to the count
    // during these two seconds.
    EXPECT_EQ(player.ErrorsWith("OnLobbyConnectionFailed"), attempts) << "it has given up";

    // The lobby has to be back before the button is pressed, or the new round would fail like the
    // last.
    player.StartLobby();
    player.Tap("RetryButton");
    player.WaitForScene("ClientLobby");
}

TEST_P(LobbyLink, TellsEachVerdictOfTheLobbyAndTriesAgain) {
    const std::pair<int32_t, std::string> cases[] = {{1, Texts::NewVersionAvailable()},
                                                     {2, Texts::NewVersionAvailable()},
                                                     {3, "refers to itself"},
                                                     {4, Texts::MaintenanceMessageReadOnlyContent()}};
    player.ExpectError("refers to itself");
    // With the review agent equal to the public one, verdict 3 sends the client to the lobby it is
    // already speaking to. That has to end in an error and not in a circle.
    player.Configuration().ReviewLobbyAgent = player.Configuration().PublicLobbyAgents[0];
    for (const auto& [verdict, text] : cases) {
        player.Lobby().Settings().PreCheckResult = verdict;
        player.Start();
        player.WaitForText(text);
        player.Picture("launcher-verdict-" + std::to_string(verdict));
        // Verdicts 1 and 2 ask for a new version and offer a second button; 3 and 4 leave just the
        // retry.
        EXPECT_EQ(player.Sees("ActionButton"), verdict < 3) << "there is no page with news";
        EXPECT_EQ(player.TextOf("Version"), Core::AppInfo::publicVersionShort());

        // 0 lets the client pass. It is set before the retry, which asks the lobby for its verdict
        // again.
        player.Lobby().Settings().PreCheckResult = 0;
        player.Tap("RetryButton");
        player.WaitForScene("ClientLobby");
        // Ends the session, so the next verdict meets a fresh start.
        player.Quit();
    }
}

TEST(Launcher, GoesToTheReviewAgentWhenTheLobbySaysSo) {
    TestPlayer player;
    player.Configuration().ReviewLobbyAgent = player.Configuration().PublicLobbyAgents[0];
    // Another name for the same machine: the one lobby of the test answers under both, and the
    // host name reveals that the client has moved on.
    player.Configuration().ReviewLobbyAgent.Address = "localhost";
    player.Lobby().Settings().PreCheckResult = 3;
    player.Start();
    player.WaitUntil([] { return ClientContext::Current().LobbyAgentHost == "localhost"; });
    // The same lobby is asked again under its new name. The verdict has to be lifted once the host
    // has changed, or it would send the client to the review agent a second time.
    player.Lobby().Settings().PreCheckResult = 0;
    player.WaitForScene("ClientLobby");
}

TEST(Launcher, OffersARetryWhenNoVerdictComes) {
    TestPlayer player;
    player.ExpectError("PreLoginCheckResult timeout.");
    player.Start();
    ClientContext::Current().Lobby()->SwitchToMatchMode();  // it passes no answer on
    // The wait has to outlast the launcher's own limit for the verdict.
    player.WaitForText("PreLoginCheckResult timeout.", 32);
    player.Picture("launcher-no-verdict");
    // The test never switches back to lobby mode, so the retry itself has to bring a connection
    // that passes answers on.
    player.Tap("RetryButton");
    player.WaitForScene("ClientLobby");
}

TEST(Launcher, ShowsOnlyItsLatestPopUp) {
    TestPlayer player;
    player.Lobby().Settings().PreCheckResult = 4;
    player.Start();
    player.WaitForText(Texts::MaintenanceMessageReadOnlyContent());
    // Raised while the maintenance message is still open; the new pop-up has to replace it, not
    // join it.
    SceneObject::FindComponent<LauncherPopupView>()->ShowFailure("Something else", [] {});
    player.WaitForText("Something else");
    EXPECT_FALSE(player.Reads(Texts::MaintenanceMessageReadOnlyContent()));
}

TEST(Launcher, SpeaksOnlyToTheLobbyWithThePinnedCertificate) {
    TestPlayer player;
    player.ExpectError("OnLobbyConnectionFailed");
    player.ExpectError("LobbyAgentSslCertificate");
    player.ExpectError("OnAuthenticateAsServer");
    const auto own = SwitchToTls(player), other = NewCertificate(player.Folder() + "/other");
    // Keeps the rounds that must fail short.
    player.Configuration().LobbyConnectionRetryCount = 1;

    player.Start();
    // Three rounds: the start with the certificate already configured, then a foreign one, then
    // the lobby's own. The first two must fail; the pin for the next round is set before its
    // retry.
    for (Engine::TextAsset* next : {other.get(), own.get()}) {
        player.WaitForText(Texts::ClientLauncherConnectingToLobbyFailed());
        player.Configuration().LobbyAgentSslCertificate = next;
        player.Tap("RetryButton");
    }
    player.EnterLobby();
    // Though two rounds fail, just one error may name the setting.
    EXPECT_EQ(player.ErrorsWith("LobbyAgentSslCertificate"), 1);
}

TEST(Launcher, AsksForANameUntilTheLobbyTakesOne) {
    TestPlayer player;
    player.Lobby().Settings().ForceNameChange = true;
    player.Start();
    player.Tap("NameField");
    player.Type("Ro");
    player.Tap("EnterNameButton");
    // The refusal is awaited as a visible error with a text, since the label alone could be there
    // and empty.
    player.WaitUntil([&] { return player.Sees("NameError") && !player.TextOf("NameError").empty(); });
    player.Picture("launcher-name");
    EXPECT_EQ(player.TextOf("NameField"), "Ro");

    player.Tap("NameField");
    // Typing adds to what the refused attempt left in the field: "Ro" and "ok" make "Rook", the
    // name checked at the end.
    player.Type("ok");
    const auto lobby = ClientContext::Current().Lobby();
    lobby->SwitchToMatchMode();  // it passes no answer on
    player.Tap("EnterNameButton");
    // The field disappears while the answer is awaited, and comes back when none arrives in time.
    EXPECT_FALSE(player.Sees("NameField"));
    player.WaitFor("NameField", 31);

    // From here on answers get through again. The name still stands in the field, so pressing the
    // button is enough.
    lobby->SwitchToLobbyMode();
    player.Tap("EnterNameButton");
    player.WaitForScene("ClientLobby");
    EXPECT_TRUE(Data().FullUsername().starts_with("Rook."));
}

TEST(Launcher, OffersANewStartWhenTheSessionStaysIncomplete) {
    TestPlayer player;
    player.ExpectError("1 missing packages");
    player.Start();
    // The last of the answers finds nobody who counts it.
    Engine::Subscription dropping = Data().RegionData.Subscribe([](const auto&) { Data().RewardStatus.Clear(); });
    // With one answer uncounted the session never becomes complete, so the launcher has to give up
    // by itself within this time.
    player.WaitForText(Texts::FailureLoginFailed(), 31);
    // Must end before the new attempt, which would otherwise lose the same answer again.
    dropping.Reset();
    player.Tap("ActionButton");
    player.WaitForScene("ClientLobby");
}

TEST(Launcher, GivesUpOnALobbyWhoseAnswerEndsEveryLink) {
    TestPlayer player;
    player.ExpectError("unreadable");
    player.Start();
    // The exception strikes while the answer is being delivered and ends that link. Each new link
    // opens well and then fails at the same point, so the launcher must not take an opened
    // connection for a success and try forever.
    Engine::Subscription failing =
        Data().PreLoginChecksResponse.Subscribe([](const auto&) { throw std::runtime_error("unreadable"); });
    player.WaitForText(Texts::ClientLauncherConnectingToLobbyFailed());

    failing.Reset();
    player.Tap("RetryButton");
    player.EnterLobby();
}

TEST(Launcher, ReachesALobbyThatCanBeUsedWhateverTheSessionLeavesOut) {
    // Runs a whole session with one answer emptied. The message type follows from the member
    // passed in, and the trace names it when a check fails.
    const auto empty = []<class Message>(Answer<Message> LobbyData::*answer) {
        SCOPED_TRACE(Net::ShortName(Net::TypeOf<Message>()));
        TestPlayer player;
        player.ExpectError("");
        player.Start();
        // Empties the shared message in place, so those who read it later see default values. The
        // variable keeps the subscription alive through the login.
        const auto emptying = (Data().*answer).Subscribe([](const auto& message) { *message = {}; });
        // Three tutorial starts are the limit, so the client goes on to the lobby even if the
        // emptied data would call for the tutorial.
        CachedPrefs::Lobby::TutorialStartedCounter.Set(3);
        player.EnterLobby();
        // Seeing the lobby is not enough; it must also lead into a match.
        player.Tap("PlayButton");
        player.WaitForScene("MapLoader");
    };
    empty(&LobbyData::AccountInformation);
    empty(&LobbyData::GlobalServerData);
    empty(&LobbyData::UserAcquisitionClientData);
    empty(&LobbyData::RewardStatus);
}

TEST(Launcher, StartsTheTutorialThreeTimes) {
    TestPlayer player;
    player.Lobby().Settings().Tutorial = true;
    // The count of starts has to survive Kill: starts 1 to 3 lead into the tutorial, the fourth to
    // the lobby.
    for (int start = 1; start <= 4; ++start) {
        player.Start();
        player.WaitForScene(start <= 3 ? "MapLoader" : "ClientLobby");
        EXPECT_EQ(ClientContext::Current().Tutorial1Running, start <= 3);
        player.Kill();
    }
}

TEST(ObbDownloader, GoesStraightOnToItsNextScene) {
    TestPlayer player;
    player.EnterLobby();
    SceneObject* holder = SceneObject::Create();
    // Inactive while it is being set up, so the component does not begin before it knows its next
    // scene.
    holder->SetActive(false);
    // The component is found by its name and its field through the type's table, so its class need
    // not be known here. Both names must match the registered ones, or a null pointer is followed.
    const Engine::Type& type = *Engine::Type::Find("ObbDownloader");
    *static_cast<std::string*>(type.Fields().Find("followUpScene")->In(holder->AddComponent(type))) = "ClientLauncher";
    holder->SetActive(true);
    player.WaitForScene("ClientLauncher");
}

TEST(LobbyMain, ShowsASuspensionAnnouncesASeasonAndLeavesTheQueueAtAPause) {
    TestPlayer player;
    player.LogInDirectly();
    ClientContext& context = ClientContext::Current();
    const auto suspension = std::make_shared<FromLobby::ServiceToResolveSuspension>();
    suspension->AccountIsSuspended = true;
    suspension->ServiceId = 5;
    // Stored before the lobby scene loads: the scene has to notice an answer that came before it,
    // not just one that arrives later.
    context.DataContext.ServiceToResolveSuspension.Set(suspension);
    Engine::Scenes::Load("ClientLobby");
    player.WaitForText(Texts::AccountSuspendedContent());
    player.Tap("OkButton");

    // The time is given in hours, so 2.0 / 3600 means two seconds: no notification after 1.5
    // seconds, one after 2.5.
    ILobbyMain::Find()->ScheduleNewSeasonNotification(2.0 / 3600);
    player.Wait(1.5f);
    EXPECT_EQ(context.NotificationManager.GetNotifications("Leaderboard"), 0);
    player.Wait(1);
    EXPECT_EQ(context.NotificationManager.GetNotifications("Leaderboard"), 1);

    // Pausing and returning at once must ask the lobby just once to leave the queue.
    Engine::Loop::SetPaused(true);
    Engine::Loop::SetPaused(false);
    EXPECT_EQ(
        dynamic_cast<LobbyConnection&>(*context.Lobby()).SentMessages().at(Net::TypeOf<ToLobby::AbortMatchMaking>()),
        1);
}

TEST(LobbyMain, ShowsTheLobbysNoticesAndStartsAnewWhenLoggedOut) {
    TestPlayer player;
    player.EnterLobby();
    const auto connection = std::dynamic_pointer_cast<LobbyConnection>(ClientContext::Current().Lobby());
    // The first notice opens the maintenance message, the second has to take it away again.
    for (const bool isActive : {true, false}) {
        const auto notice = std::make_shared<FromLobby::ForceMaintenance>();
        notice->MaintenanceActive = isActive;
        // Handed straight to the connection, as if the lobby had sent it.
        connection->OnLobbyMessageReceived(notice);
        player.Wait(0.5f);
        EXPECT_EQ(player.Reads(Texts::MaintenanceMessageReadOnlyContent()), isActive);
    }

    const auto forum = std::make_shared<FromLobby::RequestForumTokenResponse>();
    forum->Result = FromLobby::RequestForumTokenResponse::ResultType::CanNotPost;
    forum->RedirectUrl = "https://forum.example/";
    connection->OnLobbyMessageReceived(forum);
    player.WaitForText(Texts::OpenForumMessageReadOnlyContentGuest());
    player.Tap("OkButton");
    // The phone services record their calls, so the last one shows that the button opened the
    // address from the answer.
    EXPECT_EQ(Engine::PhoneServices::Current().Calls().back(), "OpenAddress https://forum.example/");

    connection->OnLobbyMessageReceived(std::make_shared<FromLobby::ForceLogout>());
    // The logout leads back to the launcher, which then logs in again without a tap.
    player.WaitForScene("ClientLauncher");
    player.WaitForScene("ClientLobby");
}

TEST(LobbyMain, CanBePlayedFromAfterTheDeviceRanLowOnMemory) {
    TestPlayer player;
    player.EnterLobby();
    // Remembered because earlier messages may already have been counted; the low memory must add
    // exactly one.
    const int32_t warnings = ClientContext::Current().CountSentLogMessages;
    Engine::PhoneServices::Current().OnLowMemory.Raise();
    EXPECT_EQ(ClientContext::Current().CountSentLogMessages, warnings + 1);
    // What was given up for lack of memory has to be available again for a match to start.
    player.Tap("PlayButton");
    player.WaitForOwnTank();
}

TEST(ConnectionStatus, ShowsThePingAndOneOfFourQualities) {
    // The limits belong to the better quality: 100 is still Good, 200 still Medium, 300 still
    // Poor. The quality goes by the exact value and the text by whole milliseconds, so 100.4 is
    // Medium but reads "100 ms". NAN, which is no number, counts as Bad and shows no text.
    const struct {
        float ping;
        const char *quality, *text;
    } cases[] = {{100, "Good", "100 ms"}, {100.4f, "Medium", "100 ms"}, {200, "Medium", "200 ms"},
                 {201, "Poor", "201 ms"}, {300, "Poor", "300 ms"},      {301, "Bad", "301 ms"},
                 {NAN, "Bad", ""}};
    TestPlayer player;
    player.EnterLobby();
    const auto lobby = std::make_shared<RecordingLobby>();
    // Replaced after the lobby was entered, which needs the real connection; from here on the test
    // sets the ping.
    ClientContext::Current().SetLobby(lobby);
    for (const auto& [ping, quality, text] : cases) {
        lobby->PingMilliseconds = ping;
        // Lets the display update before it is read.
        player.Wait(0.1f);
        std::string shown;
        // Joins the names of the enabled images, so two qualities shown at once fail just as none
        // does.
        for (const auto* image : player.Find("ConnectionStatus")->GetComponentsInChildren<Engine::Image>())
            if (image->Enabled()) shown += image->Object()->Name();
        EXPECT_EQ(shown, quality) << ping;
        EXPECT_EQ(player.TextOf("ConnectionStatus"), text);
    }
}

}  // namespace Vornholt::Game::Client
