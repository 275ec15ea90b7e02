/*
 * Asks for confirmation and only then requests the removal of a friend. Nothing is changed
 * locally.
 */
#include "lobby/social/remove_friend_command.h"

#include "client/context/i_lobby.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/social.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::Game::Client {

void RemoveFriendCommand::Execute() {
    namespace Texts = StaticStringResource;
    using PopUp = UI::GenericMessagePopUpViewModel;
    // Holds its own copy of the name, so it does not depend on this command still existing when
    // the button is pressed.
    const auto remove = [name = fullUserName_](PopUp& popUp) {
        ToLobby::UninviteUserRequest request;
        request.Username = name;
        SendToLobby(std::move(request));
        popUp.Close();
    };
    // Cuts at the last dot for display only: "Ann.B.12" is shown as "Ann.B", while the request
    // carries the full name. A name without a dot is shown whole.
    const std::string shownName = fullUserName_.substr(0, fullUserName_.rfind('.'));
    UI::ShowPopUp(std::make_shared<PopUp>(
        Texts::ConfirmRemoveFriendHeading(), Texts::ConfirmRemoveFriendContentFormatUsername(shownName),
        Texts::GenericPopUpPositiveButtonOK(), remove, Texts::GenericPopUpNegativeButtonCancel(), PopUp::ClosePopUp));
}

}  // namespace Vornholt::Game::Client
