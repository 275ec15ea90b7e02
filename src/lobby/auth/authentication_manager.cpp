#include "lobby/auth/authentication_manager.h"

#include <stdexcept>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/device.h"
#include "lobby/auth/sign_in_services.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Engine::RuntimePlatform;
using Provider = AuthenticationManager::Provider;

namespace {

const Logger log = Logger::Get("AuthenticationManager");

AuthenticationMethod MethodOf(Provider provider) {
    if (provider == Provider::Facebook)
        throw std::logic_error("This is part of the deprecated methond of doing logins.");
    if (const auto method = Engine::FromName<AuthenticationMethod>(Engine::NameOf(provider))) return *method;
    throw std::logic_error(Engine::Format("There is no authentication provider {0}.", provider));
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

void AuthenticationManager::StartAuthentication() {
    if (running_) return log.Warn("Authentication already running");
    NewLogin = nullptr;
    authProvider_ = GetCurrentProvider();
    ClientContext::Current().LogAttributionTrackingEvent(AttributionTrackingEvents::AuthenticationInitiated);
    log.Debug(Engine::Format("Starting local authentication using provider: {0}", authProvider_));

    const AuthenticationMethod method = MethodOf(*authProvider_);
    const auto officeName =
        method == AuthenticationMethod::HalvorikOffice ? std::exchange(LoginName, {}) : std::nullopt;
    running_ = std::make_shared<bool>();
    ObtainCredential(method, SignInPurpose::Login,
                     [this, officeName, running = std::weak_ptr(running_)](const Credential& credential) {
                         if (!running.expired()) OnAuthenticated(LoginOf(credential, officeName));
                     });
}

void AuthenticationManager::OnAuthenticated(std::shared_ptr<ToLobby::Login> login) {
    NewLogin = login;
    running_ = nullptr;
    AuthenticationFinished.Raise();
    if (login) ClientContext::Current().LogAttributionTrackingEvent(AttributionTrackingEvents::AuthenticationFinished);
    log.Debug(Engine::Format("Finished local authentication. Successful: {0}", login != nullptr));
}

void AuthenticationManager::Disconnect() {
    if (std::exchange(authProvider_, {}) == Provider::Google) SignInServices::Current().ClearGoogleDefaultAccount();
    NewLogin = nullptr;
    running_ = nullptr;
}

}  // namespace Vornholt::Game::Client
