#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "dev/devlobby/account_store.h"
#include "engine/services/device.h"
#include "lobby/auth/account_link.h"
#include "lobby/auth/authentication_manager.h"
#include "lobby/auth/login_buttons.h"
#include "lobby/auth/sign_in_services.h"
#include "lobby/connection/lobby_connection.h"
#include "lobby/session/launcher_popup_view.h"
#include "lobby/social/remove_friend_command.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_link.h"
#include "protocol/lobby/social.h"
#include "support/player/test_player.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Stored = CachedPrefs::Authentication;
namespace Texts = StaticStringResource;

namespace {

/// A phone on which the player is signed in everywhere.
struct SignedIn final : SignInServices {
    // Doubles as the user id, so each signature differs from the last and a test can see how often
    // one was asked for.
    int Signatures = 0;

    std::optional<std::string> FacebookAccessToken() const override { return "token"; }
    bool IsGameCenterInitialized() const override { return true; }
    bool IsGameCenterPlayerAuthenticated() const override { return true; }
    void RetrieveGameCenterSignature(const SignatureAnswer& answer) override {
        answer({.UserId = std::to_string(++Signatures)}, {});
    }
};

// The services now belong to SignInServices, so the reference holds only until others are
// installed.
SignedIn& SignIn() {
    SignInServices::Install(std::make_unique<SignedIn>());
    return static_cast<SignedIn&>(SignInServices::Current());
}

// Needs a lobby in the context, so the player must have entered it. The cast throws if the lobby
// is of another class.
LobbyConnection& Connection() { return dynamic_cast<LobbyConnection&>(*ClientContext::Current().Lobby()); }

bool HasSentOverride() { return Connection().SentMessages().contains(Net::TypeOf<ToLobby::RequestOverrideAccount>()); }

/// Asks for a link, and answers in the lobby's place that another account has the method.
std::shared_ptr<AccountLinkViewModel> RunIntoConflict(std::optional<Common::LinkRequestAccountInformation> other) {
    // The command runs first, so the answer meets a request that was really made. The requester is
    // the same guest each time and only the other account varies; with nullopt the lobby reports a
    // conflict without saying whose account it is.
    SignIn();
    const auto row = AccountLinkViewModel::Create(AuthenticationMethod::Facebook);
    row->LinkAccountCommand->Execute();
    const auto response = std::make_shared<FromLobby::RequestLinkResponse>();
    response->Result = Common::LinkRequestResult::AuthMethodAlreadyInUse;
    response->RequesterAccountInformation = {.AccountId = 1, .Username = "Guest.1", .BattlePoints = 20000};
    response->OverridingAccountInformation = std::move(other);
    Connection().OnLobbyMessageReceived(response);
    return row;
}

}  // namespace

TEST(Login, OffersTheMethodsOfThePlatform) {
    using enum Core::AppPlatform;
    using enum Core::AppPublishingType;
    // Gives the texts in the order of the buttons, which ElementsAre checks as well.
    const auto buttons = [](Core::AppPlatform platform, Core::AppPublishingType type) {
        std::vector<std::string> texts;
        for (const auto& button : LoginIconViewModels::Create(platform, type, {}, {}))
            texts.push_back(button->LoginMethodText);
        return texts;
    };
    using testing::ElementsAre;
    EXPECT_THAT(buttons(Android, Public),
                ElementsAre(Texts::Facebook(), Texts::GooglePlayGames(), Texts::ExistingGuest()));
    // Office alone adds nothing on iOS, while on Windows it comes with the office login and a new
    // guest. Platform and publishing type therefore have to be looked at together.
    EXPECT_THAT(buttons(iOS, Office), ElementsAre(Texts::Facebook(), Texts::GameCenter(), Texts::ExistingGuest()));
    EXPECT_THAT(buttons(Windows, Office),
                ElementsAre(Texts::Facebook(), Texts::ExistingGuest(), Texts::HalvorikOffice(), Texts::NewGuest()));
}

TEST(Login, NoProviderIsShownWithoutItsService) {
    TestPlayer player;
    // Asked anew at each call, because the same check serves the login choice and both rounds of
    // the settings.
    const auto seesProvider = [&] { return player.Reads(Texts::Facebook()) || player.Reads(Texts::GooglePlayGames()); };
    player.EnterLobby();
    LogoutCommand().Execute();
    player.Tap("OkButton");
    player.WaitFor("LoginChoice");
    player.Wait(0.5f);
    player.Picture("login-choice");
    EXPECT_FALSE(seesProvider());

    player.EnterLobby();
    // The round without services must come first, as SignIn installs them for good and nothing
    // here takes them away again.
    for (const bool isInstalled : {false, true}) {
        if (isInstalled) SignIn();
        player.Tap("SettingsButton");
        player.Tap("AccountTab");
        player.Picture(isInstalled ? "account-with-links" : "account");
        EXPECT_EQ(seesProvider(), isInstalled);
        EXPECT_EQ(player.Sees("LoginButton"), isInstalled) << "a guest alone has no other account to use";
        player.Tap("SettingsCloseButton");
    }
}

TEST(Login, AServiceThatFailsSaysSoAndTheChoiceComesBack) {
    TestPlayer player;
    // The plain base class stands for a device on which no provider works.
    SignInServices::Install(std::make_unique<SignInServices>());
    player.ExpectError("Facebook Login Error");
    player.Start();
    player.TapText(Texts::Facebook());
    player.WaitForText(Texts::FailureServiceNotAvailable());
    // The error must not be a dead end: dismissing it brings back a choice from which the player
    // can still get into the lobby.
    player.Tap("ActionButton");
    player.EnterLobby();
}

TEST(Login, ARefusedSignatureIsNotSentAgain) {
    TestPlayer player;
    player.ExpectError("InvalidGameCenterLoginData");
    // Installed once, outside the loop, so the counter runs on over both starts: 1 after the
    // first, 2 after the second. Any repeat during the long wait would push it higher.
    SignedIn& services = SignIn();
    for (int start = 1; start <= 2; ++start) {
        player.Start();
        Stored::SetStoredAuthenticationMethod(AuthenticationMethod::GameCenter);
        player.WaitForText(Texts::FailureLoginFailed());
        player.Wait(40);  // longer than the time-out of an attempt
        EXPECT_EQ(services.Signatures, start);
        player.Tap("ActionButton");
        player.WaitFor("LoginChoice");
        player.Quit();
    }
}

TEST(Login, LoggingOutAsksAgainAndTheGuestFindsHisAccount) {
    TestPlayer player;
    player.EnterLobby();
    LogoutCommand().Execute();
    // Cancelling must leave the stored method alone, or the next start would ask again.
    player.Tap("CancelButton");
    EXPECT_EQ(Stored::StoredAuthenticationMethod(), AuthenticationMethod::Guest);

    LogoutCommand().Execute();
    player.Tap("OkButton");
    player.WaitFor("LoginChoice");
    player.EnterLobby();
    // Still one account: had logging out lost the guest's identity, coming back would have created
    // a second.
    EXPECT_EQ(player.Lobby().Accounts().All().size(), 1u);
}

TEST(Login, UsingAnotherAccountLeadsToTheChoice) {
    TestPlayer player;
    player.EnterLobby();
    // Must come before the settings are opened, since a guest without services is not offered the
    // login button.
    SignIn();
    player.Tap("SettingsButton");
    player.Tap("AccountTab");
    player.Tap("LoginButton");
    player.Tap("OkButton");
    player.WaitFor("LoginChoice");
    EXPECT_TRUE(player.Reads(Texts::Facebook()));
    player.EnterLobby();
    EXPECT_EQ(player.Lobby().Accounts().All().size(), 1u) << "the guest's account is still his";
}

TEST(AuthenticationManager, MakesTheRecordOfTheProviderThatSuitsTheDevice) {
    TestPlayer player;
    player.LogInDirectly();
    AuthenticationManager& manager = AuthenticationManager::Instance();
    // Stores the provider, starts the authentication and hands back the login record it made. The
    // callers cast the record to the class they expect, and a wrong one throws and fails the test.
    const auto signInAs = [&](const char* provider) {
        Stored::AuthType.Set(provider);
        manager.StartAuthentication();
        return manager.NewLogin;
    };
    AuthenticationProvider::LoginName = "tester";
    EXPECT_EQ(dynamic_cast<ToLobby::HalvorikOfficeLogin&>(*signInAs("")).HalvorikUser, "tester");
    EXPECT_EQ(dynamic_cast<ToLobby::GuestLogin&>(*signInAs("Guest")).GuestId, Stored::GuestToken());
    // The throw must not leave the manager marked as running, which the next line checks.
    EXPECT_THROW(signInAs("Facebook"), std::logic_error);
    EXPECT_FALSE(manager.AuthenticationRunning());

    using enum Common::AuthenticationProviderType;
    EXPECT_THAT(manager.GetAvailableProvider(), testing::ElementsAre(Guest, Facebook));
    Engine::Device::Current().Platform = Engine::RuntimePlatform::IOS;
    EXPECT_THAT(manager.GetAvailableProvider(), testing::ElementsAre(Guest, Facebook, GameCenter));
    // The device is shared with the tests that follow, so the platform is put back. The checks
    // above are EXPECTs, so a failed one does not skip this line.
    Engine::Device::Current().Platform = Engine::RuntimePlatform::Linux;
}

TEST(AccountLink, TakesAMethodFromAnotherAccountAfterThreeQuestions) {
    TestPlayer player;
    player.EnterLobby();
    // The 90,000 seconds are 25 hours of premium time that the override would destroy, and that is
    // why its toggle has to be ticked. No bought points are given, so no toggle for them may
    // appear.
    const auto row = RunIntoConflict({{.AccountId = 2,
                                       .AuthenticationMethod = AuthenticationMethod::Facebook,
                                       .Username = "Rook.2",
                                       .ProfileLevel = 11,
                                       .CountryCode = "se",
                                       .PremiumAmountInSeconds = 90'000}});
    player.WaitForText("Rook.2");
    player.Wait(0.5f);
    player.Picture("account-conflict");
    player.Tap("OverrideButton");
    player.Tap("ContinueButton");
    player.Tap("ConfirmButton");
    player.Picture("account-conflict-confirmation");
    EXPECT_FALSE(HasSentOverride()) << "the loss of its premium time is not ticked off";
    EXPECT_FALSE(player.Sees("BraskPointsToggle"));

    // The lobby has not reported this conflict itself, so the test agrees in its place.
    const auto agreed =
        Data().RequestOverrideAccountResponse.Subscribe([](const auto& response) { response->Result = {}; });
    player.Tap("PremiumToggle");
    player.Tap("ConfirmButton");
    EXPECT_TRUE(HasSentOverride());
    Connection().OnLobbyMessageReceived(std::make_shared<FromLobby::RequestOverrideAccountResponse>());
    player.WaitForText(Texts::AccountConflictConfirmSuccess());
    // Only now, after the lobby's answer, does the row count as linked and the stored method
    // change from guest to the provider.
    EXPECT_TRUE(row->AccountLinked());
    EXPECT_EQ(Stored::StoredAuthenticationMethod(), AuthenticationMethod::Facebook);
}

TEST(AccountLink, TakesNothingFromAPaidAccountOrAnUnknownOne) {
    TestPlayer player;
    player.ExpectError("Failed to link client");
    player.EnterLobby();
    // Bought points rule out the override: the first button already leads to the support address
    // instead of the next question.
    RunIntoConflict({{.AccountId = 2, .HasBoughtBraskPoints = true}});
    player.Tap("OverrideButton");
    player.WaitForText("support@");

    RunIntoConflict(std::nullopt);
    player.WaitForText(Texts::FailureLoginFailed());
    // Checked once at the end, as the sent messages cover both conflicts.
    EXPECT_FALSE(HasSentOverride());
}

TEST(RemoveFriendCommand, AsksFirst) {
    TestPlayer player;
    player.EnterLobby();
    // Both answers are tried but a single request is expected, so cancelling sends nothing. The
    // question shows the name without the part after the dot.
    for (const char* button : {"CancelButton", "OkButton"}) {
        RemoveFriendCommand("Ann.2").Execute();
        player.WaitForText(Texts::ConfirmRemoveFriendContentFormatUsername("Ann"));
        player.Tap(button);
    }
    EXPECT_EQ(Connection().SentMessages().at(Net::TypeOf<ToLobby::UninviteUserRequest>()), 1);
}

}  // namespace Vornholt::Game::Client
