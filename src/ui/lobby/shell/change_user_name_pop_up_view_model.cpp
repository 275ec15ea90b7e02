#include "ui/lobby/shell/change_user_name_pop_up_view_model.h"

#include "client/context/data_context.h"
#include "engine/core/field_table.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_settings.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

using FromLobby::ChangeUsernameResult;

namespace {

static_assert(Engine::Registered<ChangeUserNamePopUpViewModel>);

std::string ErrorTextOf(const FromLobby::ChangeUsernameResponse& answer) {
    std::vector<std::string> lines;
    if (answer.changeUsernameResult == ChangeUsernameResult::RESTRICTED) {
        lines.push_back(StaticStringResource::ChangeUserNameErrorTextRestricted());
    }
    if (!answer.validationErrors.empty()) {
        lines.push_back(UserInterfaceHelper::GetValidationErrorString(answer.validationErrors.front()));
    }
    const std::string text = Engine::Join("\n", lines);
    return text.empty() ? StaticStringResource::ChangeUserNameErrorTextFailure() : text;
}

}  // namespace

void ChangeUserNamePopUpViewModel::OnActivate() {
    WhileActive(Data().ChangeUsernameResponse, [this](const auto& answer) { OnAnswer(*answer); });
    ConfirmedUserName.reset();
    oldUserName_ = NewUserName;
    isWaitingForAnswer_ = false;
    NotifyViewModelChanged();
}

Command ChangeUserNamePopUpViewModel::ChangeUserNameCommand() {
    return MakeCommand([this] { Rename(); }, [this] { return !isWaitingForAnswer_; });
}

void ChangeUserNamePopUpViewModel::Rename() {
    isWaitingForAnswer_ = true;
    NotifyViewModelChanged();
    if (NewUserName == oldUserName_) return Close();
    ToLobby::ChangeUsername request;
    request.NewUsername = NewUserName;
    lobby_->Send(request);
}

void ChangeUserNamePopUpViewModel::OnAnswer(const FromLobby::ChangeUsernameResponse& answer) {
    isWaitingForAnswer_ = false;
    const bool succeeded = answer.changeUsernameResult == ChangeUsernameResult::SUCCESS;
    ChangeUserNameErrorMessage = succeeded ? "" : ErrorTextOf(answer);
    if (succeeded) {
        ConfirmedUserName = answer.NewUsername;
        Close();
    }
    NotifyViewModelChanged();
}

}  // namespace Vornholt::UI
