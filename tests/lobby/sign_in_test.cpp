// Logins and links through the services of a phone, whose answers the test gives.
#include "client/context/context_fixture.h"
#include "engine/core/scene_object.h"
#include "engine/services/device.h"
#include "lobby/auth/account_link.h"
#include "lobby/auth/authentication_manager.h"
#include "lobby/auth/login_buttons.h"
#include "lobby/auth/sign_in_services.h"
#include "lobby/session/launcher_popup_view.h"
#include "protocol/lobby/account_link.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Stored = CachedPrefs::Authentication;
using enum AuthenticationMethod;

namespace {

/// Nobody is signed in yet. Each service asks the player, who agrees unless the test says otherwise.
struct Phone final : SignInServices {
    // When set, each sign-in is refused. Google's caller learns this only as false, while the
    // other two services pass the error on.
    std::optional<Error> Refusal;
    /// Google's answer waits here.
    std::function<void(const std::string&)> LateToken;
    bool AnswersLate = false;
    int Signatures = 0, SignOuts = 0;

    bool IsGoogleConnected() const override { return false; }
    void ConnectGoogle(const std::function<void(bool)>& answer) override { answer(!Refusal); }
    void LoadGoogleToken(const std::function<void(const std::string&)>& answer) override {
        // The cast to void gives both branches the same type, as the assignment alone would yield
        // a function object.
        AnswersLate ? void(LateToken = answer) : answer("google");
    }
    void ClearGoogleDefaultAccount() override { ++SignOuts; }

    void InitializeGameCenter(const Done& done) override { done(Refusal); }
    // Numbers the signatures, so a test can tell a fresh one from one that is used again.
    void RetrieveGameCenterSignature(const SignatureAnswer& answer) override {
        answer({.UserId = "signature " + std::to_string(++Signatures)}, {});
    }

    std::optional<std::string> FacebookAccessToken() const override { return facebookToken_; }
    void LogInToFacebook(const Done& done) override {
        // The token outlives the login, so a later link can find it through FacebookAccessToken
        // without asking the player again.
        if (!Refusal) facebookToken_ = "facebook";
        done(Refusal);
    }

private:
    std::optional<std::string> facebookToken_;
};

// Works for login and link requests alike, as both name these fields the same. A Game Center
// signature is looked for first, then a token, then the office user; a request with none of them
// gives an empty text.
template <class Request>
std::string CredentialOf(const Request& request) {
    if (request.GameCenterLoginData) return *request.GameCenterLoginData->UserId;
    return request.OAuthToken ? *request.OAuthToken : request.HalvorikOfficeUser.value_or("");
}

/// The player is in the lobby, and what he sends goes no further than `lobby`.
class SignInTest : public testing::Test {
protected:
    SignInTest() {
        player.EnterLobby();
        // Has to follow EnterLobby, so that the recorder is the lobby in place when the test sends
        // something.
        ClientContext::Current().SetLobby(lobby);
        // Hands the ownership of the phone to the services. The reference in the fixture is valid
        // only while this phone stays installed.
        SignInServices::Install(std::unique_ptr<SignInServices>(&phone));
        popups = SceneObject::Create()->AddComponent<LauncherPopupView>();
    }

    // Returns the command so that a test can keep it alive until the lobby's response arrives. The
    // callback counts the logins that have ended.
    std::shared_ptr<BaseLoginCommand> LogInWith(AuthenticationMethod method) {
        const auto login = std::make_shared<BaseLoginCommand>(
            method, BaseLoginCommand::Setup{lobby, popups, [this] { ++endedLogins; }});
        login->Execute();
        return login;
    }
    // Puts the response straight into the data context, where the subscribers of link answers find
    // it; no connection takes part.
    void AnswerLink(Common::LinkRequestResult result) {
        const auto response = std::make_shared<FromLobby::RequestLinkResponse>();
        response->Result = result;
        ClientContext::Current().DataContext.RequestLinkResponse.Set(response);
    }

    TestPlayer player;
    Phone& phone = *new Phone;
    const std::shared_ptr<RecordingLobby> lobby = std::make_shared<RecordingLobby>();
    Ref<LauncherPopupView> popups;
    int endedLogins = 0;
};

}  // namespace

TEST_F(SignInTest, EachMethodSendsItsCredentialForALoginAndForALink) {
    const std::tuple<AuthenticationMethod, UI::Command, std::string> cases[] = {
        {Google, std::make_shared<GoogleLinkCommand>(), "google"},
        {GameCenter, std::make_shared<GamecenterLinkCommand>(), "signature 1"},
        {Facebook, std::make_shared<FacebookLinkCommand>(), "facebook"},
        {HalvorikOffice, std::make_shared<HalvorikLinkCommand>(), Engine::Device::Current().UserName}};
    for (const auto& [method, link, credential] : cases) {
        SCOPED_TRACE(credential);
        const auto login = LogInWith(method);
        const auto loginRequest = lobby->Take<ToLobby::RequestLogin>().at(0);
        EXPECT_EQ(std::pair(loginRequest.AuthenticationMethod, CredentialOf(loginRequest)),
                  std::pair(method, credential));
        EXPECT_FALSE(loginRequest.GuestToken);
        // The method is stored only when the lobby has responded. From the second round on, this
        // also shows that the method stored in the round before is gone by now.
        EXPECT_EQ(Stored::StoredAuthenticationMethod(), None);
        ClientContext::Current().DataContext.RequestLoginResponse.Set(
            std::make_shared<FromLobby::RequestLoginResponse>());
        EXPECT_EQ(Stored::StoredAuthenticationMethod(), method);

        // For Game Center the link must again carry "signature 1": the signature from the login is
        // used once more instead of asking for a second.
        link->Execute();
        const auto linkRequest = lobby->Take<ToLobby::RequestLink>().at(0);
        EXPECT_EQ(std::pair(linkRequest.AuthenticationMethod, CredentialOf(linkRequest)),
                  std::pair(method, credential));
    }
}

TEST_F(SignInTest, ACancelledSignInEndsTheLoginWithoutRequestOrPopUp) {
    player.ExpectError("Player Disconnected");
    phone.Refusal = {.Cancelled = true};
    // These are the three methods that ask a service of the phone, so they are the ones a player
    // can cancel.
    for (const AuthenticationMethod method : {Google, GameCenter, Facebook}) LogInWith(method);
    EXPECT_EQ(endedLogins, 3);
    EXPECT_TRUE(lobby->Take<ToLobby::RequestLogin>().empty());
    EXPECT_FALSE(popups->ShowsPopup());
    EXPECT_EQ(phone.SignOuts, 1) << "Google asks for an account again";
}

TEST_F(SignInTest, OnlyANewGuestLeavesHisTokenOut) {
    const BaseLoginCommand::Setup setup{lobby, popups, {}};
    std::make_shared<GuestLoginCommand>(setup)->Execute();
    std::make_shared<NewGuestLoginCommand>(setup)->Execute();
    // Requests are recorded in the order of sending: index 0 is the known guest, who sends his
    // stored token, and index 1 the new one.
    const auto requests = lobby->Take<ToLobby::RequestLogin>();
    EXPECT_EQ(requests.at(0).GuestToken, Stored::GuestToken());
    EXPECT_EQ(requests.at(1).GuestToken, std::nullopt);
}

TEST_F(SignInTest, AnAnswerCountsForTheLatestLinkOnlyAndARefusedSignatureIsNotSentAgain) {
    player.ExpectError("Failed to link client");
    // The command is a temporary and already gone when the answer is set, so handling the answer
    // cannot depend on it.
    GamecenterLinkCommand().Execute();
    AnswerLink(Common::LinkRequestResult::InvalidAuthToken);
    GamecenterLinkCommand().Execute();
    // The first link used signature 1, which was refused. A count of 2 shows that the second link
    // fetched a new one.
    EXPECT_EQ(phone.Signatures, 2);

    // The second Game Center link is still unanswered here. The success that follows must register
    // Facebook alone and leave Game Center out.
    FacebookLinkCommand().Execute();
    AnswerLink(Common::LinkRequestResult::Success);
    EXPECT_THAT(ClientContext::Current().DataContext.AccountInformation->RegisteredAuthenticationMethods,
                testing::ElementsAre(Guest, Facebook));
    EXPECT_EQ(Stored::StoredAuthenticationMethod(), Facebook);
}

TEST_F(SignInTest, NoAccountCommandRunsDuringAMatch) {
    const ConnectAccountViewModel row("Facebook", std::make_shared<ConnectAccountCommand>(), nullptr);
    const UI::Command commands[] = {row.ConnectAccountCommand, std::make_shared<FacebookLinkCommand>(),
                                    std::make_shared<LoginCommand>(), std::make_shared<LogoutCommand>()};
    for (const bool isInMatch : {true, false}) {
        ClientContext::Current().IsInRunningMatch = isInMatch;
        for (const UI::Command& command : commands) EXPECT_EQ(command->CanExecute(), !isInMatch);
    }
    // Clearing limits the check to the next Execute. The flag is false by now, so the command may
    // run, yet it sends no request by itself.
    lobby->Sent.clear();
    row.ConnectAccountCommand->Execute();
    EXPECT_TRUE(lobby->Sent.empty());
}

TEST_F(SignInTest, AProviderAsksItsServiceOnceAndIgnoresAnAnswerAfterItsDisconnection) {
    AuthenticationManager& manager = AuthenticationManager::Instance();
    std::vector<std::optional<std::string>> tokens;
    const auto note = [&](const auto& login) {
        // The cast to a reference throws if the provider delivers anything other than a Google
        // login.
        tokens.push_back(dynamic_cast<ToLobby::GoogleLogin&>(*login).OAuthToken);
    };
    phone.AnswersLate = true;
    manager.StartAuthentication(Common::AuthenticationProviderType::Google, note);
    // Taking the callback out leaves the slot empty, so the check below can see whether the second
    // start asked the service again.
    const auto answer = std::exchange(phone.LateToken, nullptr);
    manager.StartAuthentication(std::nullopt, note);
    EXPECT_FALSE(phone.LateToken);
    // Two starts have waited for this answer, yet it is noted once.
    answer("first");

    // The first answer has completed the earlier request, so this start asks Google again and
    // fills LateToken.
    manager.StartAuthentication(std::nullopt, note);
    manager.Disconnect();
    // Arrives after the disconnection and must not be noted, so "first" remains the only token.
    phone.LateToken("second");
    EXPECT_THAT(tokens, testing::ElementsAre("first"));
    EXPECT_EQ(phone.SignOuts, 1);
}

}  // namespace Vornholt::Game::Client
