#include "lobby/auth/login_buttons.h"

#include "client/context/base_client_main.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/core/field_table.h"
#include "engine/core/scenes.h"
#include "engine/render/sprite.h"
#include "lobby/auth/authentication_manager.h"
#include "lobby/auth/sign_in_services.h"
#include "lobby/session/launcher_popup_view.h"
#include "net/common/global_statics.h"
#include "nls/static_string_resource.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Core::AppPlatform;
namespace Texts = StaticStringResource;

namespace {

static_assert(Engine::Registered<LoginIconViewModel, AuthenticatingPopupViewModel>);

template <class Command>
std::shared_ptr<LoginIconViewModel> Button(NLS::StaticString text, const Ref<Engine::Sprite>& icon,
                                           const BaseLoginCommand::Setup& setup) {
    auto button = std::make_shared<LoginIconViewModel>();
    button->LoginMethodText = text();
    button->Icon = icon;
    button->LoginCommand = std::make_shared<Command>(setup);
    button->IsGuest = std::is_same_v<Command, GuestLoginCommand>;
    return button;
}

void Confirm(NLS::StaticString title, NLS::StaticString question, void (*action)()) {
    using PopUp = UI::GenericMessagePopUpViewModel;
    const auto closeAndAct = [action](PopUp& popUp) {
        popUp.Close();
        action();
    };
    UI::ShowPopUp(std::make_shared<PopUp>(title(), question(), Texts::GenericPopUpPositiveButtonOK(), closeAndAct,
                                          Texts::GenericPopUpNegativeButtonCancel(), PopUp::ClosePopUp));
}

Engine::Routine LogOutInLauncher() {
    co_await Engine::Scenes::LoadAsync(Common::GlobalStatics::SceneNameLauncher);
    SendToLobby(ToLobby::Logout());
}

void LogInAnew() {
    AuthenticationManager& authentication = AuthenticationManager::Instance();
    authentication.AuthenticationProviderSelector = AuthenticationManager::AuthenticationProviderSelectorMode::Auto;
    authentication.Disconnect();
    // With the method still stored the launcher would return to the same account, unasked.
    CachedPrefs::Authentication::SetStoredAuthenticationMethod(AuthenticationMethod::None);
    Engine::StartDetached(LogOutInLauncher());
}

void LogOut() {
    const AuthenticationMethod method = CachedPrefs::Authentication::StoredAuthenticationMethod();
    if (method == AuthenticationMethod::Google) SignInServices::Current().ClearGoogleDefaultAccount();
    if (method == AuthenticationMethod::Facebook) SignInServices::Current().LogOutOfFacebook();
    CachedPrefs::Authentication::SetStoredAuthenticationMethod(AuthenticationMethod::None);
    CachedPrefs::Save();
    SendToLobby(ToLobby::Logout());
    ClientMain::ReconnectConnections();
}

}  // namespace

std::vector<std::shared_ptr<LoginIconViewModel>> LoginIconViewModels::Create(AppPlatform platform,
                                                                             Core::AppPublishingType publishingType,
                                                                             const UI::LoginSprites& icons,
                                                                             const BaseLoginCommand::Setup& setup) {
    std::vector buttons{Button<FacebookLoginCommand>(Texts::Facebook, icons.FacebookIcon, setup)};
    if (platform == AppPlatform::Android)
        buttons.push_back(Button<GoogleLoginCommand>(Texts::GooglePlayGames, icons.GoogleIcon, setup));
    if (platform == AppPlatform::iOS)
        buttons.push_back(Button<GameCenterLoginCommand>(Texts::GameCenter, icons.GameCenterIcon, setup));
    buttons.push_back(Button<GuestLoginCommand>(Texts::ExistingGuest, icons.GuestIcon, setup));

    const bool isPhone = platform == AppPlatform::Android || platform == AppPlatform::iOS;
    if (publishingType == Core::AppPublishingType::Office && !isPhone) {
        buttons.push_back(Button<HalvorikOfficeLoginCommand>(Texts::HalvorikOffice, icons.GuestIcon, setup));
        buttons.push_back(Button<NewGuestLoginCommand>(Texts::NewGuest, icons.GuestIcon, setup));
    }
    return buttons;
}

bool AccountCommand::CanExecute() { return !ClientContext::Current().IsInRunningMatch; }
void LoginCommand::Execute() { Confirm(Texts::LoginConfirmationHeader, Texts::LoginConfirmationText, LogInAnew); }
void LogoutCommand::Execute() { Confirm(Texts::LogoutConfirmationHeader, Texts::LogoutConfirmationText, LogOut); }

}  // namespace Vornholt::Game::Client
