#include "lobby/auth/sign_in_services.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"
#include "nls/static_string_resource.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using CredentialAnswer = std::function<void(const Credential&)>;
using Error = SignInServices::Error;

namespace {

const Engine::Logger signInLog = Engine::Logger::Get("SignIn");

std::unique_ptr<SignInServices> installed;

Error NotAvailable() { return {{}, StaticStringResource::FailureServiceNotAvailable()}; }

Credential Cancelled() {
    Credential credential;
    credential.Result = Credential::Outcome::Cancelled;
    return credential;
}

Credential Failed(const std::string& logLine, std::string text = {}) {
    signInLog.Error(logLine);
    Credential credential;
    credential.Result = Credential::Outcome::Failed;
    credential.ErrorText = std::move(text);
    return credential;
}

template <class Value>
Credential Granted(std::optional<Value> Credential::*field, const Value& value) {
    Credential credential;
    credential.*field = value;
    return credential;
}

void AskGoogle(const CredentialAnswer& answer) {
    const auto loadToken = [answer] {
        SignInServices::Current().LoadGoogleToken([answer](const std::string& token) {
            answer(token.empty() ? Failed("Invalid google play token received.")
                                 : Granted(&Credential::OAuthToken, token));
        });
    };
    if (SignInServices::Current().IsGoogleConnected()) return loadToken();
    SignInServices::Current().ConnectGoogle([=](bool connected) { connected ? loadToken() : answer(Cancelled()); });
}

void AskGameCenterForSignature(const CredentialAnswer& answer) {
    SignInServices::Current().RetrieveGameCenterSignature([answer](const auto& signature, const auto& error) {
        if (error)
            return answer(Failed(Engine::Format("GameCenter SignatureRetrieve failed with code: {0}", error->Code),
                                 error->Message));
        signInLog.Debug("GameCenter SignatureRetrieve successful");
        SignInServices::Current().CachedGameCenterSignature = signature;
        answer(Granted(&Credential::GameCenterLoginData, signature));
    });
}

void AskGameCenter(const CredentialAnswer& answer) {
    SignInServices& services = SignInServices::Current();
    if (services.CachedGameCenterSignature)
        return answer(Granted(&Credential::GameCenterLoginData, *services.CachedGameCenterSignature));

    if (!services.IsGameCenterInitialized()) {
        services.InitializeGameCenter([answer](const std::optional<Error>& error) {
            constexpr int32_t signInCancelled = 2;
            if (!error) {
                signInLog.Debug("GameCenter Authentication successful");
                return AskGameCenterForSignature(answer);
            }
            if (error->Cancelled || error->Code == signInCancelled) return answer(Cancelled());
            answer(Failed(error->Code ? Engine::Format("GameCenter Authentication failed with code: {0}", error->Code)
                                      : "GameCenter Authentication failed without error code",
                          error->Message));
        });
    } else if (services.IsGameCenterPlayerAuthenticated()) {
        AskGameCenterForSignature(answer);
    } else {
        Engine::PhoneServices::Current().OpenGameCenterSettings();
        answer(Cancelled());
    }
}

void AskFacebook(SignInPurpose purpose, const CredentialAnswer& answer) {
    const auto onLoginFinished = [=](const std::optional<Error>& error) {
        if (const auto token = SignInServices::Current().FacebookAccessToken())
            return answer(Granted(&Credential::OAuthToken, *token));
        const bool isLogin = purpose == SignInPurpose::Login;
        if (isLogin && (!error || error->Cancelled)) return answer(Cancelled());
        const std::string text = error ? error->Message : "";
        answer(Failed((isLogin ? "Facebook Login Error: " : "Facebook Login while linking Error: ") + text, text));
    };
    SignInServices::Current().InitializeFacebook([=] {
        SignInServices& services = SignInServices::Current();
        if (services.FacebookAccessToken()) {
            if (purpose == SignInPurpose::Login) return onLoginFinished({});
            services.LogOutOfFacebook();
        }
        services.LogInToFacebook(onLoginFinished);
    });
}

}  // namespace

SignInServices& SignInServices::Current() {
    static SignInServices standIn;
    return installed ? *installed : standIn;
}

void SignInServices::Install(std::unique_ptr<SignInServices> services) { installed = std::move(services); }

void SignInServices::InitializeGameCenter(const Done& done) { done(NotAvailable()); }
void SignInServices::RetrieveGameCenterSignature(const SignatureAnswer& answer) { answer({}, NotAvailable()); }
void SignInServices::LogInToFacebook(const Done& done) { done(NotAvailable()); }

bool IsOfferedOnThisDevice(AuthenticationMethod method) {
    const Engine::RuntimePlatform platform = Engine::Device::Current().Platform;
    if (method == AuthenticationMethod::Google) return installed && platform == Engine::RuntimePlatform::Android;
    if (method == AuthenticationMethod::GameCenter) return installed && platform == Engine::RuntimePlatform::IOS;
    return installed || method != AuthenticationMethod::Facebook;
}

void ObtainCredential(AuthenticationMethod method, SignInPurpose purpose, const CredentialAnswer& answer) {
    switch (method) {
        case AuthenticationMethod::Google:
            return AskGoogle(answer);
        case AuthenticationMethod::GameCenter:
            return AskGameCenter(answer);
        case AuthenticationMethod::Facebook:
            return AskFacebook(purpose, answer);
        case AuthenticationMethod::HalvorikOffice:
            return answer(Granted(&Credential::HalvorikOfficeUser, Engine::Device::Current().UserName));
        default:
            return answer({});
    }
}

}  // namespace Vornholt::Game::Client
