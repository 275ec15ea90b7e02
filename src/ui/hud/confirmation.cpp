#include "ui/hud/confirmation.h"

#include "client/context/client_context.h"
#include "nls/static_string_resource.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::UI {

void AskForConfirmation(std::string title, std::string question, std::function<void()> onYes) {
    const auto confirm = [onYes = std::move(onYes)](GenericMessagePopUpViewModel& popUp) {
        onYes();
        popUp.Close();
    };
    const auto popUp = std::make_shared<GenericMessagePopUpViewModel>(
        std::move(title), std::move(question), StaticStringResource::GenericPopUpPositiveButtonYes(), confirm,
        StaticStringResource::GenericPopUpNegativeButtonNo(), GenericMessagePopUpViewModel::ClosePopUp);
    popUp->HasBackground = !ClientContext::Current().PopUpManager;
    ShowPopUp(popUp);
}

}  // namespace Vornholt::UI
