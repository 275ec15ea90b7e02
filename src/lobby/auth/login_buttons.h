#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/context/generic_view_model.h"
#include "game/core/app_info.h"
#include "lobby/auth/login_commands.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {
struct LoginSprites;
}

namespace Vornholt::Game::Client {

/// One way to sign in.
struct LoginIconViewModel final : UI::GenericViewModel {
    std::string LoginMethodText;
    Ref<Engine::Sprite> Icon;
    UI::Command LoginCommand;
    bool IsGuest = false;

    static void Fields(auto&& f) {
        f(Engine::Extends<LoginIconViewModel, GenericViewModel>);
        f(Member<&LoginIconViewModel::LoginMethodText>);
        f(Member<&LoginIconViewModel::Icon>);
        f(Member<&LoginIconViewModel::LoginCommand>);
        f(Member<&LoginIconViewModel::IsGuest>);
    }
};

struct LoginIconViewModels {
    /// The ways that the platform offers, in the order of their buttons.
    static std::vector<std::shared_ptr<LoginIconViewModel>> Create(Core::AppPlatform platform,
                                                                   Core::AppPublishingType publishingType,
                                                                   const UI::LoginSprites& icons,
                                                                   const BaseLoginCommand::Setup& setup);
};

/// The launcher's question how the player wants to sign in.
struct AuthenticatingPopupViewModel final : UI::GenericViewModel {
    std::vector<std::shared_ptr<LoginIconViewModel>> LoginButtons;

    static void Fields(auto&& f) {
        f(Engine::Extends<AuthenticatingPopupViewModel, GenericViewModel>);
        f(Member<&AuthenticatingPopupViewModel::LoginButtons>);
    }
};

/// A command of the settings screen. None runs during a match.
struct AccountCommand : UI::ICommand {
    bool CanExecute() override;
};

/// Asks first, and then starts the client anew, where the player chooses how to sign in.
struct LoginCommand final : AccountCommand {
    void Execute() override;
};

/// Like `LoginCommand`, and also signs out of the provider.
struct LogoutCommand final : AccountCommand {
    void Execute() override;
};

/// Does nothing: the link commands connect accounts.
struct ConnectAccountCommand final : AccountCommand {
    void Execute() override {}
};

}  // namespace Vornholt::Game::Client
