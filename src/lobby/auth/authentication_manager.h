#pragma once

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

namespace Vornholt::Game::Client {

/// The older way of signing in: it makes a `Login` record with the provider that suits the device. The launcher logs in
/// through the login commands instead; what it still uses of this is `Disconnect`.
class AuthenticationManager {
public:
    using Provider = Common::AuthenticationProviderType;
    enum class AuthenticationProviderSelectorMode { None, Show, Auto };

    static AuthenticationManager& Instance();

    /// The one that the preference "AuthType" names, else the preferred one. Fails for an unknown name.
    static Provider GetCurrentProvider();
    static Provider GetPreferredProvider();
    static std::vector<Provider> GetAvailableProvider();

    AuthenticationProviderSelectorMode AuthenticationProviderSelector = AuthenticationProviderSelectorMode::None;
    /// While it is set, the lobby driver logs out when it is destroyed.
    bool IsAuthenticated = false;
    /// Takes the place of the system's user name in the next office sign-in.
    std::optional<std::string> LoginName;

    /// Fails for the providers that this way does not know: Microsoft and Facebook.
    void StartAuthentication();
    bool AuthenticationRunning() const { return running_ != nullptr; }
    Engine::Event<> AuthenticationFinished;
    /// Of the last sign-in; empty when it failed.
    std::shared_ptr<ToLobby::Login> NewLogin;

    /// Signs out of the provider and forgets its record. The answer to a running sign-in no longer counts.
    void Disconnect();

private:
    void OnAuthenticated(std::shared_ptr<ToLobby::Login> login);

    std::optional<Provider> authProvider_;
    /// The answer of the service holds it weakly.
    std::shared_ptr<bool> running_;
};

}  // namespace Vornholt::Game::Client
