#pragma once

#include <functional>
#include <memory>

#include "client/context/command.h"
#include "client/context/i_lobby.h"
#include "engine/core/event.h"
#include "engine/core/routine.h"
#include "game/core/engine_names.h"
#include "net/common/account.h"

namespace Vornholt::Game::Client {

class LauncherPopupView;
struct Credential;

/// Logs in at the lobby with one method: obtains the credential, sends it, and shows a refusal. It calls back when it
/// has ended either way; the stored authentication method tells how, since that is `None` until the login succeeds.
class BaseLoginCommand : public UI::ICommand {
public:
    struct Setup {
        std::shared_ptr<ILobby> Lobby;
        Ref<LauncherPopupView> Popups;
        std::function<void()> LoginDoneCallback;
    };

    BaseLoginCommand(Common::AuthenticationMethod method, Setup setup) : method_(method), setup_(std::move(setup)) {}

    bool CanExecute() override;
    void Execute() override;
    /// One attempt, up to its end or the time-out. An answer that comes later is still handled.
    Engine::Routine ExecuteWithTimeout(float timeoutSeconds);

protected:
    /// Without it the lobby makes a new guest account.
    bool sendsGuestToken_ = true;

private:
    void OnCredential(const Credential& credential);
    void OnRequestLoginResponse(const FromLobby::RequestLoginResponse& response);
    void ShowErrorPopup(const std::string& text);
    void Finish();

    const Common::AuthenticationMethod method_;
    const Setup setup_;
    enum class State { Idle, AwaitsCredential, AwaitsResponse, ShowsFailure, Finished } state_ = State::Idle;
    Engine::Subscription response_;
};

template <Common::AuthenticationMethod Method>
struct LoginCommandOf : BaseLoginCommand {
    explicit LoginCommandOf(Setup setup) : BaseLoginCommand(Method, std::move(setup)) {}
};

using GuestLoginCommand = LoginCommandOf<Common::AuthenticationMethod::Guest>;
using HalvorikOfficeLoginCommand = LoginCommandOf<Common::AuthenticationMethod::HalvorikOffice>;
using GoogleLoginCommand = LoginCommandOf<Common::AuthenticationMethod::Google>;
using GameCenterLoginCommand = LoginCommandOf<Common::AuthenticationMethod::GameCenter>;
using FacebookLoginCommand = LoginCommandOf<Common::AuthenticationMethod::Facebook>;

struct NewGuestLoginCommand final : GuestLoginCommand {
    explicit NewGuestLoginCommand(Setup setup) : GuestLoginCommand(std::move(setup)) { sendsGuestToken_ = false; }
};

}  // namespace Vornholt::Game::Client
