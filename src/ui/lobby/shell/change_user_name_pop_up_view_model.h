#pragma once

#include <optional>
#include <string>

#include "client/context/i_lobby.h"
#include "client/context/navigation.h"

namespace Vornholt::UI {

/// Asks the lobby for another name. The opener sets `NewUserName` first and reads `ConfirmedUserName` when it closes.
class ChangeUserNamePopUpViewModel final : public PopUp<PopUpId::ChangeUsername> {
public:
    explicit ChangeUserNamePopUpViewModel(std::shared_ptr<Game::Client::ILobby> lobby) : lobby_(std::move(lobby)) {}

    std::string NewUserName, ChangeUserNameErrorMessage;
    std::optional<std::string> ConfirmedUserName;

    Command ChangeUserNameCommand();

    static void Fields(auto&& f) {
        using Self = ChangeUserNamePopUpViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::NewUserName>);
        f(Member<&Self::ChangeUserNameErrorMessage>);
        f(Member<&Self::ChangeUserNameCommand>);
    }

private:
    void OnActivate() override;
    void Rename();
    void OnAnswer(const FromLobby::ChangeUsernameResponse& answer);

    const std::shared_ptr<Game::Client::ILobby> lobby_;
    std::string oldUserName_;
    bool isWaitingForAnswer_ = false;
};

}  // namespace Vornholt::UI
