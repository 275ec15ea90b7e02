/*
 * Makes a player with a forced name change choose a name, and splits full names into the two parts
 * the account keeps. `Run` repeats one round: show the pop-up, wait until it is closed, send the
 * name, wait for the answer. A single view model serves all rounds, so the typed name and the last
 * error are there when the pop-up returns.
 */
#include "lobby/session/change_username.h"

#include "client/context/client_context.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "lobby/session/launcher_popup_view.h"
#include "lobby/session/wait_for.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_settings.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/view.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::Game::Client {

void SetUsername(FromLobby::AccountInformation& account, std::string_view fullName) {
    // "Ann.B.1234" gives the prefix "Ann" and the suffix "1234"; the middle part is in neither.
    // Without a dot `rfind` gives `npos`, and adding 1 wraps it to 0, the start of the name.
    account.UsernamePrefix = fullName.substr(0, fullName.find('.'));
    account.UsernameSuffix = fullName.substr(fullName.rfind('.') + 1);
}

std::string ForceEnterUserName::GetPresetUsername(std::string_view currentName) {
    return std::string(Engine::EqualIgnoringCase(currentName, Common::GlobalStatics::GuestUsername) ? "" : currentName);
}

Engine::Routine ForceEnterUserName::Run(float answerTimeoutSec) {
    ClientContext& context = ClientContext::Current();
    const auto account = context.DataContext.AccountInformation.Latest();
    const auto entry = std::make_shared<UI::EnterNamePopupViewModel>();
    entry->NewUserName = GetPresetUsername(Engine::Require(account).UsernamePrefix.value_or(""));
    // Closing the pop-up is the whole confirmation: `isConfirmed` watches only for that, and the
    // name is then read from `entry`.
    entry->EnterUserNameCommand = std::make_shared<UI::GenericCommand>([popups = PopupView] { popups->ClosePopup(); });
    const auto isConfirmed = [this] { return !PopupView->ShowsPopup(); };

    while (context.ForceNameChange) {
        PopupView->ShowPopup(*LauncherUserInterfaceResources::Instance().enterNamePopup, entry);
        co_await Engine::Until(isConfirmed);

        // Declared anew in each round, so the answer to an earlier name cannot pass for the answer
        // to this one.
        std::shared_ptr<FromLobby::ChangeUsernameResponse> response;
        const auto isAnswered = [&] { return response != nullptr; };
        // Subscribed before the request goes out, so that no answer is missed. The subscription
        // ends with the round, before the `response` it writes to.
        const Engine::Subscription answers =
            context.DataContext.ChangeUsernameResponse.Subscribe([&](const auto& answer) { response = answer; });
        Lobby->Send(ToLobby::ChangeUsername(entry->NewUserName));
        co_await WaitFor(isAnswered, answerTimeoutSec);
        // `ForceNameChange` is still set here, so the loop asks again with the name as typed.
        if (!response) continue;

        context.ForceNameChange = response->changeUsernameResult != FromLobby::ChangeUsernameResult::SUCCESS;
        if (response->NewUsername) SetUsername(*account, *response->NewUsername);
        const auto& errors = response->validationErrors;
        // Only the first error is shown; an answer without errors clears the text of the round
        // before.
        entry->ChangeUserNameErrorMessage =
            errors.empty() ? "" : UI::UserInterfaceHelper::GetValidationErrorString(errors.front());
    }
}

}  // namespace Vornholt::Game::Client
