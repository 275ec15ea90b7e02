#include "lobby/auth/login_commands.h"

#include <stdexcept>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "game/core/loading/common_context.h"
#include "lobby/auth/sign_in_services.h"
#include "lobby/session/launcher_popup_view.h"
#include "lobby/session/wait_for.h"
#include "net/common/global_statics.h"
#include "nls/static_string_resource.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Stored = CachedPrefs::Authentication;

namespace {

Logger LogOf(AuthenticationMethod method) { return Logger::Get(Engine::Format("{0}LoginCommand", method)); }

struct LogTexts {
    AuthenticationMethod Method;
    const char *Success, *Refusal;
};

const LogTexts& LogTextsOf(AuthenticationMethod method) {
    using enum AuthenticationMethod;
    static constexpr LogTexts texts[] = {
        {Guest, "Successfully logged in guest.", "Failed to login client. {0}"},
        {HalvorikOffice, "Successfully logged in with halvorikOffice Account",
         "Failed to login client using halvorikOfficeAccount {0}"},
        {Google, "Successfully logged in with google play.", "Failed to login client using google play. {0}"},
        {GameCenter, "Successfully logged in guest using game center login.", "Failed to login client. {0}"},
        {Facebook, "Successfully logged in guest using facebook login.", "Failed to login client via Facebook. {0}"},
    };
    for (const LogTexts& row : texts)
        if (row.Method == method) return row;
    throw std::invalid_argument(Engine::Format("Unknown AuthenticationMethod: {0}.", method));
}

}  // namespace

bool BaseLoginCommand::CanExecute() { return IsOfferedOnThisDevice(method_); }

void BaseLoginCommand::Execute() {
    const auto alive = shared_from_this();  // the pop-up that is closed may hold the last pointer
    setup_.Popups->ClosePopup();
    Stored::SetStoredAuthenticationMethod(AuthenticationMethod::None);
    state_ = State::AwaitsCredential;
    ObtainCredential(method_, SignInPurpose::Login, [self = Ref(this)](const Credential& credential) {
        // When several attempts wait for the service, the first answer counts.
        if (self && self->state_ == State::AwaitsCredential) self->OnCredential(credential);
    });
}

Engine::Routine BaseLoginCommand::ExecuteWithTimeout(float timeoutSeconds) {
    Execute();
    // The player may take his time over a failure.
    const auto hasEnded = [this] { return state_ == State::Finished || state_ == State::ShowsFailure; };
    const auto isRead = [this] { return state_ != State::ShowsFailure; };
    co_await WaitFor(hasEnded, timeoutSeconds);
    co_await Engine::Until(isRead);
}

void BaseLoginCommand::OnCredential(const Credential& credential) {
    if (credential.Result == Credential::Outcome::Failed) return ShowErrorPopup(credential.ErrorText);
    if (credential.Result == Credential::Outcome::Cancelled) {
        if (method_ == AuthenticationMethod::Google) {
            LogOf(method_).Error("GoogleLoginCommand:  Player Disconnected.");
            SignInServices::Current().ClearGoogleDefaultAccount();
        }
        return Finish();
    }

    auto request = credential.Into<ToLobby::RequestLogin>(method_);
    if (method_ == AuthenticationMethod::Guest && sendsGuestToken_) request.GuestToken = Stored::GuestToken();
    request.ClientType = Common::GlobalStatics::GetClientType(Core::EngineCompilerInfo::TargetPlatform);
    request.OperatingSystem = Engine::Device::Current().System.operatingSystem;

    state_ = State::AwaitsResponse;
    response_ =
        Data().RequestLoginResponse.Subscribe([this](const auto& response) { OnRequestLoginResponse(*response); });
    setup_.Lobby->Send(std::move(request));
}

void BaseLoginCommand::OnRequestLoginResponse(const FromLobby::RequestLoginResponse& response) {
    response_.Reset();
    if (response.Result != Common::LoginRequestResult::Success) {
        if (method_ == AuthenticationMethod::GameCenter) SignInServices::Current().CachedGameCenterSignature.reset();
        LogOf(method_).Error(Engine::Format(LogTextsOf(method_).Refusal, response.Result));
        return ShowErrorPopup({});
    }

    // An answer without token must not cost the account that the stored one opens.
    if (method_ == AuthenticationMethod::Guest && !response.GuestToken.value_or("").empty())
        Stored::SetGuestToken(*response.GuestToken);
    Stored::SetStoredAuthenticationMethod(method_);
    ClientContext::Current().ForceNameChange = response.ForceNameChange;
    const char* success = LogTextsOf(method_).Success;
    method_ == AuthenticationMethod::Google ? LogOf(method_).Info(success) : LogOf(method_).Debug(success);
    Finish();
}

void BaseLoginCommand::ShowErrorPopup(const std::string& text) {
    state_ = State::ShowsFailure;
    setup_.Popups->ShowFailure(text.empty() ? StaticStringResource::FailureLoginFailed() : text, [self = Ref(this)] {
        if (!self) return;
        self->setup_.Popups->ClosePopup();
        self->Finish();
    });
}

void BaseLoginCommand::Finish() {
    state_ = State::Finished;
    if (setup_.LoginDoneCallback) setup_.LoginDoneCallback();
}

}  // namespace Vornholt::Game::Client
