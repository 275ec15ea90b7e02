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

// The commands of the settings screen. Both ask first, and then start the client anew; neither runs during a match.

/// To log in with another account.
struct LoginCommand final : UI::ICommand {
    bool CanExecute() override;
    void Execute() override;
};

/// Afterwards the launcher asks how to sign in.
struct LogoutCommand final : UI::ICommand {
    bool CanExecute() override;
    void Execute() override;
};

}  // namespace Vornholt::Game::Client
