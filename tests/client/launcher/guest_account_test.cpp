// A guest's token is his whole account: how he gets it, and all that must not cost it.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "dev/devlobby/account_store.h"
#include "engine/services/preferences.h"
#include "lobby/auth/sign_in_services.h"
#include "lobby/connection/lobby_connection.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/login.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

using Stored = CachedPrefs::Authentication;
using testing::HasSubstr;
using testing::Not;

namespace {

class GuestAccount : public testing::Test {
protected:
    // The cast to a reference throws if the context holds some other kind of lobby, so a test
    // cannot go on with the wrong one.
    static LobbyConnection& Connection() { return dynamic_cast<LobbyConnection&>(*ClientContext::Current().Lobby()); }

    /// Answers the token.
    std::string PlayOnce() {
        player.EnterLobby();
        const std::string token = Stored::GuestToken();
        player.Quit();
        return token;
    }
    /// In match mode the connection passes no answer on.
    void StartAndMissAllAnswersToTheLogin() {
        player.Start();
        // The answer to the pre-login checks comes just before the login, so switching here lets
        // the checks pass and loses what follows. The connection stays in match mode until a test
        // switches it back.
        missing = Data().PreLoginChecksResponse.Subscribe([this](const auto&) {
            Connection().SwitchToMatchMode();
            missing.Reset();  // only this time
        });
    }
    std::string File(const std::string& name) const {
        std::string text;
        // With a null character as the delimiter, getline reads the whole file and not just its
        // first line. A file that does not exist gives an empty string.
        std::getline(std::ifstream(player.Folder() + "/" + name), text, '\0');
        return text;
    }
    size_t Accounts() { return player.Lobby().Accounts().All().size(); }

    TestPlayer player;
    // Declared after the player and so destroyed before him: the subscription ends while he still
    // exists.
    Engine::Subscription missing;
};

}  // namespace

TEST_F(GuestAccount, IsMadeUnaskedAndFoundAgainAfterACrash) {
    player.Start();
    player.Picture("launcher");
    player.WaitForScene("ClientLobby", 2);
    const std::string name = Data().FullUsername();
    EXPECT_TRUE(name.starts_with("Guest."));
    CachedPrefs::Game::AutobuyShopItems.Set(false);
    // Kill stands for a crash, so the setting has to be written beforehand to be found again.
    CachedPrefs::Save();
    player.Wait(1);
    player.Picture("lobby");

    player.Kill();
    player.Start();
    player.WaitForScene("ClientLobby", 2);
    EXPECT_EQ(Data().FullUsername(), name);
    EXPECT_FALSE(CachedPrefs::Game::AutobuyShopItems());
    // A second account would mean that the token was lost and a new guest made.
    EXPECT_EQ(Accounts(), 1u);
}

TEST_F(GuestAccount, IsNotMadeUnaskedWhereAProviderCouldBeChosen) {
    // With sign-in services installed the player has a choice, so the client must wait for it
    // instead of making a guest.
    SignInServices::Install(std::make_unique<SignInServices>());
    player.Start();
    player.Wait(2);
    EXPECT_EQ(Accounts(), 0u);
    player.ChooseGuest();
    player.WaitForScene("ClientLobby");
}

TEST_F(GuestAccount, IsAskedForOnlyOnceWhenTheLobbyRefuses) {
    player.ExpectError("AccountCreationLimitExceeded");
    while (Accounts() < Dev::AccountStore::MaxAccounts) player.Lobby().Accounts().Create("taken").TotalMatches = 1;
    player.Start();
    player.WaitForText(StaticStringResource::FailureLoginFailed());
    player.Tap("ActionButton");
    player.WaitFor("LoginChoice");
    // One error means one request: after the refusal the client offers the choice and does not ask
    // again by itself.
    EXPECT_EQ(player.ErrorsWith("AccountCreationLimitExceeded"), 1);
}

TEST_F(GuestAccount, IsOfferedWhenTheFirstLoginGetsNoAnswer) {
    StartAndMissAllAnswersToTheLogin();
    // No answer will come, so the wait has to outlast the client's own patience with the login.
    player.WaitFor("LoginChoice", 32);
    Connection().SwitchToLobbyMode();
    player.EnterLobby();
}

TEST_F(GuestAccount, ASilentLoginIsRepeatedAndItsRefusalShownOnce) {
    player.ExpectError("Failed to login client");
    // Leaves a stored token behind, which makes the next login a silent one.
    PlayOnce();
    StartAndMissAllAnswersToTheLogin();
    player.Wait(65);
    // The first request and two repeats fit into the 65 seconds.
    EXPECT_EQ(Connection().SentMessages().at(Net::TypeOf<ToLobby::RequestLogin>()), 3);

    const auto refusal = std::make_shared<FromLobby::RequestLoginResponse>();
    refusal->Result = Common::LoginRequestResult::InternalError;
    // Needed before the refusal is delivered, since in match mode the connection would drop it.
    Connection().SwitchToLobbyMode();
    Connection().OnLobbyMessageReceived(refusal);
    EXPECT_EQ(player.ErrorsWith("Failed to login client"), 1);
    player.Tap("ActionButton");
    player.EnterLobby();
    EXPECT_EQ(Accounts(), 1u);
}

TEST_F(GuestAccount, KeepsItsTokenWhenAnAnswerHasNone) {
    const std::string token = PlayOnce();
    player.Start();
    // The change is made in the shared answer itself, so later readers find no token either. The
    // subscription lasts as long as this variable.
    const auto emptying = Data().RequestLoginResponse.Subscribe([](const auto& answer) { answer->GuestToken = ""; });
    player.EnterLobby();
    EXPECT_EQ(Stored::GuestToken(), token);
}

TEST_F(GuestAccount, OutlastsDamagedPreferences) {
    player.ExpectError("Unknown AuthenticationMethod");
    player.ExpectError("are damaged");
    PlayOnce();
    // Damages the preferences alone; the token lies in the secrets, which is why the same account
    // is found at the end.
    std::ofstream(player.Folder() + "/preferences") << "\xff\xfe{{{ not what was written";
    player.Start();
    // Set after the start, which has to cope with the damaged file first. The unknown method must
    // then lead to a message and a retry, not to a new account.
    Engine::Preferences::Set("StoredAuthenticationMethod", "Pigeon");
    player.WaitForText("Pigeon");
    player.Tap("RetryButton");
    player.EnterLobby();
    EXPECT_EQ(Accounts(), 1u);
}

TEST_F(GuestAccount, MovesItsTokenOutOfThePreferencesOfAnEarlierVersionOnceThatIsSafe) {
    player.ExpectError("The secrets cannot be written");
    const std::string token = PlayOnce(), secrets = player.Folder() + "/secrets";
    // Recreates the earlier state: no secrets file, and the token among the preferences.
    std::filesystem::remove(secrets);
    std::ofstream(player.Folder() + "/preferences")
        << R"({"StoredAuthenticationMethod": "Guest", "GuestToken": ")" << token << "\"}";

    // A directory of that name makes the writing fail. The token must then stay in the
    // preferences, as that is its one remaining copy.
    std::filesystem::create_directory(secrets + ".new");  // where the file would be written
    EXPECT_EQ(PlayOnce(), token);
    EXPECT_THAT(File("preferences"), HasSubstr(token));

    // The way is free again, so this run writes the secrets and afterwards removes the token from
    // the preferences.
    std::filesystem::remove(secrets + ".new");
    EXPECT_EQ(PlayOnce(), token);
    EXPECT_THAT(File("preferences"), Not(HasSubstr(token)));
    EXPECT_THAT(File("secrets"), HasSubstr(token));
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(secrets).permissions(), perms::owner_read | perms::owner_write);
}

TEST_F(GuestAccount, BeginsAnewWithDamagedSecretsAndDoesNotLogThem) {
    player.ExpectError("are damaged");
    const std::string token = PlayOnce();
    // The closing quote and brace are left out, so the text cannot be parsed though it holds the
    // whole token. An error that quoted the file would give the token away, which the last check
    // rules out.
    std::ofstream(player.Folder() + "/secrets") << R"({"GuestToken": ")" << token;
    player.EnterLobby();
    EXPECT_EQ(player.ErrorsWith("are damaged"), 1);
    EXPECT_EQ(player.ErrorsWith(token), 0);
}

}  // namespace Vornholt::Game::Client
