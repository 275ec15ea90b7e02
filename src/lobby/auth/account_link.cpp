#include "lobby/auth/account_link.h"

#include <algorithm>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/render/sprite.h"
#include "lobby/auth/account_conflict.h"
#include "lobby/auth/sign_in_services.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_link.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Common::LinkRequestResult;
namespace Texts = StaticStringResource;

namespace {

static_assert(Engine::Registered<AccountLinkViewModel, ConnectAccountViewModel>);

/// An answer does not say which request it answers, so only the latest request waits.
Engine::Subscription pendingLink;

void ShowFailure() {
    using PopUp = UI::GenericMessagePopUpViewModel;
    UI::ShowPopUp(std::make_shared<PopUp>(Texts::FailureHeader(), Texts::FailureLoginFailed(),
                                          Texts::GenericPopUpPositiveButtonOK(), PopUp::ClosePopUp, "", nullptr));
}

void ProcessLinkResponse(const FromLobby::RequestLinkResponse& response, AuthenticationMethod method,
                         const std::function<void()>& onLinked) {
    if (response.Result == LinkRequestResult::Success) return AddAuthenticationMethod(method, onLinked);
    if (method == AuthenticationMethod::GameCenter) SignInServices::Current().CachedGameCenterSignature.reset();

    const auto &other = response.OverridingAccountInformation, &own = response.RequesterAccountInformation;
    if (response.Result == LinkRequestResult::AuthMethodAlreadyInUse && other && own)
        return ShowAccountConflict(*other, *own, onLinked);
    ShowFailure();
    Logger::Get("LinkResponseProcessor")
        .Error(Engine::Format("Failed to link client with {0} with result: {1}", method, response.Result));
}

Ref<Engine::Sprite> IconOf(AuthenticationMethod method) {
    const UI::LoginSprites& icons = UI::MetaGameInterfaceResources::Instance()->LoginIcons;
    if (method == AuthenticationMethod::Facebook) return icons.FacebookIcon;
    if (method == AuthenticationMethod::Google) return icons.GoogleIcon;
    return method == AuthenticationMethod::GameCenter ? icons.GameCenterIcon : icons.GuestIcon;
}

}  // namespace

bool LinkCommand::CanExecute() { return !ClientContext::Current().IsInRunningMatch && IsOfferedOnThisDevice(method_); }

void LinkCommand::Execute() {
    ObtainCredential(method_, SignInPurpose::Link,
                     [method = method_, onLinked = onLinked_](const Credential& credential) {
                         const auto lobby = ClientContext::Current().Lobby();
                         if (credential.Result == Credential::Outcome::Cancelled) return;
                         if (credential.Result == Credential::Outcome::Failed || !lobby) return ShowFailure();
                         pendingLink = Data().RequestLinkResponse.Subscribe([=](const auto& response) {
                             pendingLink.Reset();
                             ProcessLinkResponse(*response, method, onLinked);
                         });
                         lobby->Send(credential.Into<ToLobby::RequestLink>(method));
                     });
}

void AddAuthenticationMethod(AuthenticationMethod method, const std::function<void()>& onLinked) {
    Engine::Require(Data().AccountInformation).RegisteredAuthenticationMethods.push_back(method);
    CachedPrefs::Authentication::SetStoredAuthenticationMethod(method);
    if (onLinked) onLinked();
    UI::ShowPopUp(std::make_shared<UI::RegularMessagePopUpViewModel>(
        Texts::SuccessHeader(), Texts::AccountConflictConfirmSuccess(), Texts::GenericPopUpPositiveButtonContinue()));
}

std::shared_ptr<AccountLinkViewModel> AccountLinkViewModel::Create(AuthenticationMethod method) {
    auto row = std::make_shared<AccountLinkViewModel>();
    row->ConnectionProviderName = Engine::NameOf(method);
    row->DisplayName = AuthenticationMethodString::ConvertAuthenticationMethodToStaticString(method);
    row->Icon = IconOf(method);
    row->LinkAccountCommand = std::make_shared<LinkCommand>(method, [weak = std::weak_ptr(row)] {
        if (const auto linked = weak.lock()) linked->NotifyViewModelChanged();
    });
    return row;
}

bool AccountLinkViewModel::AccountLinked() const {
    const auto& account = Data().AccountInformation;
    const auto isThisOne = [this](AuthenticationMethod method) {
        return Engine::NameOf(method) == ConnectionProviderName;
    };
    return account && std::ranges::any_of(account->RegisteredAuthenticationMethods, isThisOne);
}

std::string AuthenticationMethodString::ConvertAuthenticationMethodToStaticString(AuthenticationMethod method) {
    switch (method) {
        case AuthenticationMethod::HalvorikOffice:
            return Texts::HalvorikOffice();
        case AuthenticationMethod::Google:
            return Texts::GooglePlayGames();
        case AuthenticationMethod::GameCenter:
            return Texts::GameCenter();
        case AuthenticationMethod::Facebook:
            return Texts::Facebook();
        default:
            throw std::invalid_argument(Engine::Format("Authentication method {0} should never be converted", method));
    }
}

}  // namespace Vornholt::Game::Client
