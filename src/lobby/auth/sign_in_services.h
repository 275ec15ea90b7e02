#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "client/context/lobby_messages.h"
#include "protocol/lobby/login.h"

namespace Vornholt::Game::Client {

/// The sign-in services of a phone. This one stands in where there are none: every request fails at once. Whoever has
/// the real ones derives from it. Answers come on the main thread, perhaps within the call.
class SignInServices {
public:
    struct Error {
        std::optional<int32_t> Code;
        std::string Message;
        bool Cancelled = false;  // by the player
    };
    using Done = std::function<void(const std::optional<Error>& error)>;

    static SignInServices& Current();
    /// With nothing, back to the stand-in.
    static void Install(std::unique_ptr<SignInServices> services);
    virtual ~SignInServices() = default;

    virtual bool IsGoogleConnected() const { return true; }
    virtual void ConnectGoogle(const std::function<void(bool connected)>& answer) { answer(false); }
    /// The ID token of the current account, for the deployment's server client id; empty when there is none.
    virtual void LoadGoogleToken(const std::function<void(const std::string& token)>& answer) { answer({}); }
    /// The next connection asks for an account again.
    virtual void ClearGoogleDefaultAccount() {}

    virtual bool IsGameCenterInitialized() const { return false; }
    virtual bool IsGameCenterPlayerAuthenticated() const { return false; }
    /// Signs the player in.
    virtual void InitializeGameCenter(const Done& done);
    using SignatureAnswer = std::function<void(const ToLobby::GameCenterLoginData&, const std::optional<Error>&)>;
    virtual void RetrieveGameCenterSignature(const SignatureAnswer& answer);
    /// The last good signature, used again until the lobby refuses it.
    std::optional<ToLobby::GameCenterLoginData> CachedGameCenterSignature;

    /// Answers at once when it has been done before.
    virtual void InitializeFacebook(const std::function<void()>& done) { done(); }
    /// None while nobody is logged in.
    virtual std::optional<std::string> FacebookAccessToken() const { return {}; }
    virtual void LogInToFacebook(const Done& done);
    virtual void LogOutOfFacebook() {}
};

/// What proves the player to the lobby, or why there is nothing.
struct Credential {
    enum class Outcome { Granted, Cancelled, Failed };

    Outcome Result = Outcome::Granted;
    /// What the service tells the player about a failure; often empty.
    std::string ErrorText;

    std::optional<std::string> HalvorikOfficeUser, OAuthToken;
    std::optional<ToLobby::GameCenterLoginData> GameCenterLoginData;

    /// A request for a login or a link, with this credential in it.
    template <class Request>
    Request Into(Common::AuthenticationMethod method) const {
        Request request;
        request.AuthenticationMethod = method;
        request.HalvorikOfficeUser = HalvorikOfficeUser;
        request.OAuthToken = OAuthToken;
        request.GameCenterLoginData = GameCenterLoginData;
        return request;
    }
};

/// A link asks the player anew who he is at Facebook; a login takes whoever is logged in.
enum class SignInPurpose { Login, Link };

/// Outside providers need installed services. Google exists on Android only, Game Center on iPhones.
bool IsOfferedOnThisDevice(Common::AuthenticationMethod method);

/// Takes the method's service through its steps and answers once. A guest needs no service and is granted at once.
void ObtainCredential(Common::AuthenticationMethod method, SignInPurpose purpose,
                      const std::function<void(const Credential&)>& answer);

}  // namespace Vornholt::Game::Client
