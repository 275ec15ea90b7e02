#include "lobby/auth/authentication_manager.h"

#include <stdexcept>

#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/device.h"
#include "lobby/auth/sign_in_services.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Engine::RuntimePlatform;
using Provider = AuthenticationManager::Provider;

namespace {

const Logger authenticationLog = Logger::Get("AuthenticationManager");

AuthenticationMethod MethodOf(Provider provider) {
    if (const auto method = Engine::FromName<AuthenticationMethod>(Engine::NameOf(provider))) return *method;
    throw std::logic_error(Engine::Format("There is no authentication provider {0}.", provider));
}

void RefuseFacebook(AuthenticationMethod method) {
    if (method == AuthenticationMethod::Facebook)
        throw std::logic_error("This is part of the deprecated methond of doing logins.");
}

std::shared_ptr<ToLobby::Login> LoginOf(const Credential& credential, const std::optional<std::string>& officeName) {
    if (credential.Result != Credential::Outcome::Granted) return nullptr;
    if (credential.HalvorikOfficeUser)
        return std::make_shared<ToLobby::HalvorikOfficeLogin>(officeName ? officeName : credential.HalvorikOfficeUser);
    if (credential.OAuthToken) return std::make_shared<ToLobby::GoogleLogin>(credential.OAuthToken);
    if (const auto& proof = credential.GameCenterLoginData) {
        return std::make_shared<ToLobby::GameCenterLogin>(proof->UserId, proof->PublicKeyUrl,
                                                          proof->Signature.value_or(Net::Bytes()),
                                                          proof->Salt.value_or(Net::Bytes()), proof->Timestamp);
    }
    const std::string token = CachedPrefs::Authentication::GuestToken();
    return token.empty() ? nullptr : std::make_shared<ToLobby::GuestLogin>(token);
}

}  // namespace

AuthenticationProvider::AuthenticationProvider(Provider type) : method_(MethodOf(type)) {}

void AuthenticationProvider::Authenticate() {
    RefuseFacebook(method_);
    if (isAuthenticating_) return;
    isAuthenticating_ = std::make_shared<bool>();
    const auto officeName =
        method_ == AuthenticationMethod::HalvorikOffice ? std::exchange(LoginName, {}) : std::nullopt;
    const auto report = [this, officeName, signIn = std::weak_ptr(isAuthenticating_)](const Credential& credential) {
        if (signIn.expired()) return;
        isAuthenticating_ = nullptr;
        Authenticated.Raise(LoginOf(credential, officeName));
    };
    ObtainCredential(method_, SignInPurpose::Login, report);
}

void AuthenticationProvider::Disconnect() {
    RefuseFacebook(method_);
    if (method_ == AuthenticationMethod::Google) SignInServices::Current().ClearGoogleDefaultAccount();
    isAuthenticating_ = nullptr;
}

AuthenticationManager& AuthenticationManager::Instance() {
    static AuthenticationManager instance;
    return instance;
}

Provider AuthenticationManager::GetCurrentProvider() {
    const std::string& name = CachedPrefs::Authentication::AuthType();
    if (name.empty()) return GetPreferredProvider();
    if (const auto provider = Engine::FromName<Provider>(name)) return *provider;
    throw std::invalid_argument("Unknown AuthenticationProviderType: " + name);
}

Provider AuthenticationManager::GetPreferredProvider() {
    const RuntimePlatform platform = Engine::Device::Current().Platform;
    if (platform == RuntimePlatform::IOS) return Provider::GameCenter;
    return platform == RuntimePlatform::Android ? Provider::Google : Provider::HalvorikOffice;
}

std::vector<Provider> AuthenticationManager::GetAvailableProvider() {
    const RuntimePlatform platform = Engine::Device::Current().Platform;
    std::vector<Provider> providers{Provider::Guest, Provider::Facebook};
    if (platform != RuntimePlatform::Linux && platform != RuntimePlatform::MacOSX)
        providers.push_back(GetPreferredProvider());
    return providers;
}

std::shared_ptr<AuthenticationProvider> AuthenticationManager::GetAuthProvider(Provider type) {
    return std::make_shared<AuthenticationProvider>(type);
}

void AuthenticationManager::StartAuthentication() {
    if (std::exchange(authenticationRunning_, true)) return authenticationLog.Warn("Authentication already running");
    NewLogin = nullptr;
    try {
        StartAuthentication(GetCurrentProvider(), [this](const auto& login) { OnAuthenticated(login); });
    } catch (const std::exception&) {
        // A sign-in that could not begin must not block the next one, nor fail again in `Disconnect`.
        authenticationRunning_ = false;
        authProvider_ = nullptr;
        throw;
    }
}

void AuthenticationManager::StartAuthentication(std::optional<Provider> type, AuthenticationCallback callback) {
    LogAttributionTrackingEvent(AttributionTrackingEvents::AuthenticationInitiated);
    if (type) {
        authenticationLog.Debug(Engine::Format("Starting local authentication using provider: {0}", *type));
        authProvider_ = GetAuthProvider(*type);
    }
    const auto provider = authProvider_;  // the callback may disconnect it
    if (!provider) return;
    authenticated_ = provider->Authenticated.Subscribe(std::move(callback));
    provider->Authenticate();
}

void AuthenticationManager::OnAuthenticated(const std::shared_ptr<ToLobby::Login>& login) {
    NewLogin = login;
    authenticationRunning_ = false;
    AuthenticationFinished.Raise();
    if (login) LogAttributionTrackingEvent(AttributionTrackingEvents::AuthenticationFinished);
    authenticationLog.Debug(Engine::Format("Finished local authentication. Successful: {0}", login != nullptr));
}

void AuthenticationManager::Disconnect() {
    NewLogin = nullptr;
    authenticationRunning_ = false;
    if (const auto provider = std::exchange(authProvider_, nullptr)) provider->Disconnect();
}

}  // namespace Vornholt::Game::Client
