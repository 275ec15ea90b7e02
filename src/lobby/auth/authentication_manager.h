#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/context/lobby_messages.h"
#include "engine/core/event.h"
#include "net/common/account.h"

namespace Vornholt::LobbyAgentGameClientProtocol::GameClientToLobbyAgent {
struct Login;
}

// The older way of signing in, which makes a `Login` record. The launcher logs in through the login commands instead;
// what the client still uses of this is `Disconnect`.
namespace Vornholt::Game::Client {

/// With the record of a sign-in; empty when it failed.
using AuthenticationCallback = std::function<void(const std::shared_ptr<ToLobby::Login>&)>;

/// Signs in at the service of one provider type. Facebook knows only the newer way: both operations fail for it.
class AuthenticationProvider {
public:
    /// Takes the place of the system's user name in the next office sign-in.
    static inline std::optional<std::string> LoginName;

    /// Fails for a type without a service, such as Microsoft.
    explicit AuthenticationProvider(Common::AuthenticationProviderType type);

    /// Once for each sign-in, perhaps within `Authenticate`.
    Engine::Event<const std::shared_ptr<ToLobby::Login>&> Authenticated;

    /// Has no effect while a sign-in runs.
    void Authenticate();
    /// The answer to a running sign-in no longer counts.
    void Disconnect();

private:
    const Common::AuthenticationMethod method_;
    /// Exists while a sign-in runs. The answer of the service holds it weakly.
    std::shared_ptr<bool> isAuthenticating_;
};

/// Picks the provider that suits the device, and keeps the record of its sign-in.
class AuthenticationManager {
public:
    using Provider = Common::AuthenticationProviderType;
    enum class AuthenticationProviderSelectorMode { None, Show, Auto };

    static AuthenticationManager& Instance();

    /// The one that the preference "AuthType" names, else the preferred one. Fails for an unknown name.
    static Provider GetCurrentProvider();
    static Provider GetPreferredProvider();
    static std::vector<Provider> GetAvailableProvider();
    static std::shared_ptr<AuthenticationProvider> GetAuthProvider(Provider type);
    /// No provider has any.
    static std::optional<std::map<std::string, std::string>> GetAdditionalInfo() { return {}; }

    AuthenticationProviderSelectorMode AuthenticationProviderSelector = AuthenticationProviderSelectorMode::None;
    /// While it is set, the lobby driver logs out when it is destroyed.
    bool IsAuthenticated = false;

    /// With the current provider; the outcome is `NewLogin`.
    void StartAuthentication();
    /// Without a type the provider of the last sign-in stays.
    void StartAuthentication(std::optional<Provider> type, AuthenticationCallback callback);
    bool AuthenticationRunning() const { return authenticationRunning_; }
    Engine::Event<> AuthenticationFinished;
    /// What the last sign-in gave; empty when it failed.
    std::shared_ptr<ToLobby::Login> NewLogin;

    /// Signs out of the provider and forgets its record. The answer to a running sign-in no longer counts.
    void Disconnect();

private:
    void OnAuthenticated(const std::shared_ptr<ToLobby::Login>& login);

    std::shared_ptr<AuthenticationProvider> authProvider_;
    Engine::Subscription authenticated_;
    bool authenticationRunning_ = false;
};

}  // namespace Vornholt::Game::Client
