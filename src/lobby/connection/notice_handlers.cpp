// What the lobby announces: maintenance, restrictions, the way to the forum, the end of the login.
#include "client/context/base_client_main.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "engine/services/phone.h"
#include "lobby/connection/lobby_connection.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/connection.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::Game::Client {

using MessagePopUp = UI::GenericMessagePopUpViewModel;
namespace Texts = StaticStringResource;

namespace {

bool UserIsGuest() {
    return CachedPrefs::Authentication::StoredAuthenticationMethod() == Common::AuthenticationMethod::Guest;
}

const bool fillsShell = [] {
    LobbyShell::Current().Interface = []() -> const InterfaceSettings& {
        return UI::UserInterfaceResources::Instance()->Interface;
    };
    LobbyShell::Current().MessagePopUp = [](std::string title, std::string text, bool isError) {
        return std::make_shared<MessagePopUp>(std::move(title), std::move(text), Texts::GenericPopUpPositiveButtonOK(),
                                              MessagePopUp::ClosePopUp, isError);
    };
    LobbyShell::Current().ShowModalFailure = [](const std::string& text) {
        UI::GenericPopUp::Current().ShowModalFailure(text);
    };
    return true;
}();

void OpenPage(const std::string& address) {
    if (!address.empty()) Engine::PhoneServices::Current().OpenAddress(address);
}

void OfferForum(const FromLobby::RequestForumTokenResponse& response) {
    using Result = FromLobby::RequestForumTokenResponse::ResultType;
    const std::string address = response.RedirectUrl.value_or("");
    if (response.Result == Result::Success) return OpenPage(address);

    const ClientContext& context = ClientContext::Current();
    if (!context.PopUpManager) return;
    const bool isReadOnly = response.Result == Result::CanNotPost;
    const std::string& text = !isReadOnly     ? Texts::FailureServiceNotAvailable()
                              : UserIsGuest() ? Texts::OpenForumMessageReadOnlyContentGuest()
                                              : Texts::OpenForumMessageReadOnlyContent();
    const auto openAllTheSame = [address](MessagePopUp& popUp) {
        OpenPage(address);
        popUp.Close();
    };
    context.PopUpManager->ShowPopUp(
        std::make_shared<MessagePopUp>(isReadOnly ? Texts::OpenForumMessageReadOnlyHeader() : Texts::FailureHeader(),
                                       text, Texts::GenericPopUpPositiveButtonOK(), openAllTheSame,
                                       Texts::GenericPopUpNegativeButtonCancel(), MessagePopUp::ClosePopUp));
}

}  // namespace

void LobbyConnection::UpdateMaintenancePopUp() {
    const ClientContext& context = ClientContext::Current();
    const auto screen = context.ScreenSwitcher ? context.ScreenSwitcher->CurrentScreen() : nullptr;
    if (context.IsInRunningMatch || (screen && screen->ScreenId() == UI::ScreenId::WaitForMatch)) return;

    if (!MaintenanceModeOn) {
        if (const auto popUp = std::exchange(maintenancePopup_, nullptr)) popUp->Close();
    } else if (context.PopUpManager) {
        if (!maintenancePopup_) {
            maintenancePopup_ = std::make_shared<MessagePopUp>(
                Texts::MaintenanceMessageReadOnlyHeader(), Texts::MaintenanceMessageReadOnlyContent(),
                context.NewsPageUrl.empty() ? "" : Texts::MaintenanceMessageNewsButtonContent(),
                [](MessagePopUp&) { OpenPage(ClientContext::Current().NewsPageUrl); }, "", nullptr);
        }
        context.PopUpManager->ShowPopUp(maintenancePopup_);
    }
}

void LobbyConnection::AddNoticeHandlers() {
    On<FromLobby::ForceMaintenance>(
        [this](const auto& notice) {
            MaintenanceModeOn = notice->MaintenanceActive;
            UpdateMaintenancePopUp();
        },
        Modes::LobbyAndMatch);
    On<FromLobby::NotifyRestriction>([](const auto& notice) {
        if (notice->Restriction == Common::AccountRestriction::CannotCommunicate)
            LobbyShell::Current().ShowMessage(Texts::FailureHeader(), Texts::FailureCannotCommunicateRestriction(),
                                              true);
    });
    On<FromLobby::RequestForumTokenResponse>([](const auto& response) { OfferForum(*response); });
    On<FromLobby::ForceLogout>([](const auto&) { ClientMain::ReconnectConnections(); });
}

}  // namespace Vornholt::Game::Client
